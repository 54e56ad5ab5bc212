// The internal state that all canvases share.
#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "base/records/problems.h"
#include "engine/canvas/animations.h"
#include "engine/canvas/instance.h"
#include "engine/canvas/interface.h"
#include "engine/canvas/language/library.h"
#include "engine/canvas/text_input.h"
#include "engine/canvas/touch.h"
#include "engine/canvas/tree/layout.h"
#include "engine/canvas/tree/node.h"
#include "engine/canvas/tree/node_text.h"
#include "engine/canvas/tree/theme.h"
#include "engine/draw/quad.h"

class Clock;
class Lifecycle;

namespace canvas {

// The internal state of one canvas.
struct Sheet {
    explicit Sheet(::Canvas& canvas) : Canvas(canvas) {}

    ::Canvas& Canvas;
    Instance Ground;  // holds only the root node, the parent of all views
    std::vector<std::unique_ptr<Instance>> Views;
    Vec2 Size;
    float Scale = 1;

    std::vector<Quad> Quads;
    bool NeedsRepaint = true;  // of the views that need one; of everything if Ground does
    bool IsResized = false;
    int Version = 0, PicturesVersion = 0, FontsVersion = 0;

    float Dimmer = 0;   // 0 to 1
    Widget DimmedView;  // the view root that the dimmer is drawn behind

    void RequestFullRepaint() { NeedsRepaint = Ground.NeedsRepaint = true; }
};

class Runtime {
public:
    explicit Runtime(Interface& owner);
    ~Runtime();

    Interface& Owner;
    Pictures& AllPictures;
    Fonts& AllFonts;
    const ::Clock& Clock;
    Lifecycle& Behaviours;

    ::Theme Theme;
    NodeStore Nodes;
    std::map<std::string, ViewClass, std::less<>> Classes;
    ViewClass PlainClass;  // for views without a class of their own
    std::unique_ptr<Library> Templates;
    TextFitter Text{AllFonts, Theme};
    canvas::Layout Layout{Text};
    const ::Texts* Texts = nullptr;
    std::vector<std::string> LoadProblems;
    std::string Buffer;  // scratch space for formatting texts

    std::vector<Sheet*> Sheets;          // by CanvasSettings::Order, as those of one mode are drawn
    std::vector<Canvas*> DrawnCanvases;  // the same list for Interface::Canvases, cached to avoid allocating
    canvas::Animations Animations{*this};
    Touches TouchInput{*this};
    canvas::TextInput TextInput{*this};
    std::vector<std::pair<std::string, Widget>> Ids;
    Widget Tip, TipTarget;
    std::vector<std::string> Folders;
    std::vector<std::pair<std::filesystem::path, std::filesystem::file_time_type>> Files;
    float SecondsSinceFileCheck = 0;
    Vec2 Screen{1080, 1920};
    SafeArea Safe;

    // --- instance.cpp: creating, updating and destroying instances
    const Prototype* FindPrototype(std::string_view name);  // builds it at its first use, and logs its errors
    std::unique_ptr<Instance> Make(const Prototype& prototype, Sheet& sheet, Node& parent, Instance* outer, bool isView,
                                   std::unique_ptr<View> view = {});
    void End(Instance& instance);

    void RequestRepaint(Node& node);
    void RequestLayout(Node& node);  // and a repaint
    void SetField(Node& node, int field, const FieldValue& value);
    void SetText(Node& node, std::string_view text);
    void SetShown(Node& node, bool shown);
    void SetFill(Node& node, float fill);
    void MoveSlider(Node& node, float fill);  // as the player does: its value and its operation follow
    void SwitchViews(Node& changed);
    void RefreshEnabled(Node& node);

    void ShowValue(Node& node, const BoundValue& value);  // of a bar, switch or text field
    void WriteBack(Node& node, const BoundValue& value);  // writes the player's input to the bound value
    static Node* LabelOf(Node& field);

    // --- poses.cpp
    void TakePose(View& view, Pose pose, std::function<void()> done, bool animated);
    void DragPose(View& view, Pose from, Pose to, float way);
    void Step();

    // --- actions.cpp
    bool TakesInput(const Node& node) const;  // false while its view is in a transition
    void Click(Node& node);
    void Run(Node& node, Act act);  // runs the node's operation
    void Run(Instance& from, const OperationCall& call, const Act& act);
    void SetOn(Node& node, bool on);
    void PlaySound(const Node& node, SoundEvent event);
    void ScrollTo(Node& node, Vec2 offset);

    // --- painting.cpp
    void Paint(Sheet& sheet);
    int PaintCount = 0;

    void LayOut(Sheet& sheet);  // only what needs it

    // --- tip.cpp: tooltips
    View* ShowTip(Node& target, std::string_view text, std::string_view templateName);
    void CloseTip();
    void PlaceTip();

    // --- refresh.cpp: another language, another theme, changed files, another shape of screen
    void RebuildViews();  // from the current templates
    void RefreshTexts();
    void ApplyOrientation();
    bool IsLandscape() const { return Screen.X > Screen.Y; }

private:
    std::unique_ptr<Instance> Rebuild(Instance& old);
    void ChooseTab(Node& tab);
    void RunBuiltIn(Instance& instance, const OperationCall& call);
    void StepDimmer(Sheet& sheet, float seconds);
};

// Appends a formatted value to the text. The separator stands between the thousands of the format #,0.
void AppendValue(std::string& text, const BoundValue& value, std::string_view format, std::string_view groupSeparator);

bool IsSeen(const Node& node);
Rect BoundsOf(const Node& node);  // in units of its canvas, as it is laid out
Vec2 ScrollRange(const Node& node);

}  // namespace canvas

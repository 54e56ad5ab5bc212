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
#include "engine/canvas/touch.h"
#include "engine/canvas/tree/layout.h"
#include "engine/canvas/tree/node.h"
#include "engine/canvas/tree/node_text.h"
#include "engine/canvas/tree/theme.h"
#include "engine/canvas/writing.h"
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
    bool IsDirty = true;  // needs a repaint; only of the views that are dirty, unless the ground is too
    bool IsResized = false;
    int Version = 0, PicturesVersion = 0, FontsVersion = 0;

    float Dimmer = 0;   // 0 to 1
    Widget DimmedView;  // the view root that the dimmer is drawn behind

    void RepaintAll() { IsDirty = Ground.IsDirty = true; }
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
    std::vector<std::string> Faults;  // of the last load
    std::string Buffer;               // scratch space for formatting texts

    std::vector<Sheet*> Sheets;          // in the order in which they are drawn
    std::vector<Canvas*> DrawnCanvases;  // the same list for Interface::Canvases, cached to avoid allocating
    canvas::Animations Animations{*this};
    Touches TouchInput{*this};
    Writing TextInput{*this};
    std::vector<std::pair<std::string, Widget>> Ids;
    Widget Tip, TipTarget;
    std::vector<std::string> Folders;
    std::vector<std::pair<std::filesystem::path, std::filesystem::file_time_type>> Files;
    float SecondsSinceFileCheck = 0;
    Vec2 Screen{1080, 1920};
    SafeArea Safe;

    // --- instance.cpp: creating, updating and destroying instances
    const Prototype* Find(std::string_view name);
    std::unique_ptr<Instance> Make(const Prototype& prototype, Sheet& sheet, Node& parent, Instance* outer, bool isView,
                                   std::unique_ptr<View> view = {});
    void End(Instance& instance);

    void Changed(Node& node);    // needs a repaint
    void MarkStale(Node& node);  // needs a new layout
    void SetField(Node& node, int field, const FieldValue& value);
    void SetText(Node& node, std::string_view text);
    void SetShown(Node& node, bool shown);
    void SetFill(Node& node, float fill);
    void MoveSlider(Node& node, float fill);  // as the player does: its value and its operation follow
    void SwitchViews(Node& changed);
    void RefreshEnabled(Node& node);

    void ShowValue(Node& node, const BoundValue& value);  // of a bar, switch or text field
    void TakeValue(Node& node, const BoundValue& value);  // writes the player's input back to the bound value
    static Node* LabelOf(Node& field);

    // --- poses.cpp
    void TakePose(View& view, Pose pose, std::function<void()> done, bool animated);
    void DragPose(View& view, Pose from, Pose to, float way);
    void Step();

    // --- actions.cpp
    bool TakesInput(const Node& node) const;  // false while its view is in a transition
    void Click(Node& node);
    void Run(Node& node, Act act);  // runs the node's operation
    void Run(Instance& from, const EventRow& event, const Act& act);
    void SetOn(Node& node, bool on);
    void Sound(const Node& node, int event);
    void Scroll(Node& node, Vec2 offset);

    // --- painting.cpp
    void Paint(Sheet& sheet);
    int Paints = 0;  // how often something was painted

    void Place(Sheet& sheet);  // lays out what is stale on it

    // --- tip.cpp: tooltips
    View* ShowTip(Node& over, std::string_view text, std::string_view templateName);
    void CloseTip();
    void PlaceTip();

    // --- renewal.cpp: another language, another theme, changed files, another shape of screen
    void Renew();  // rebuilds the open views from the current templates
    void RefreshTexts();
    void FollowScreen();
    bool IsLandscape() const { return Screen.X > Screen.Y; }

private:
    std::unique_ptr<Instance> Renewed(Instance& old);
    void ChooseTab(Node& tab);
    void RunBuiltIn(Instance& in, const EventRow& event);
    void StepDimmer(Sheet& sheet, float seconds);
};

// Appends a formatted value to the text. The separator stands between the thousands of the format #,0.
void AppendValue(std::string& text, const BoundValue& value, std::string_view format, std::string_view groupSeparator);

bool IsSeen(const Node& node);
Rect BoundsOf(const Node& node);  // in units of its canvas, as it is laid out
Vec2 ScrollRange(const Node& node);

}  // namespace canvas

/*
 * Checks interface templates by building them and gathers what is wrong as lines of text.
 * CheckTemplates first looks up the names that the templates use, then lays the templates out in
 * each given language and several screen sizes and measures the resulting nodes. Both passes read
 * the template files into a library of their own, but the layout pass also lends that library to
 * the runtime and changes its screen, which a guard object undoes at the end. FindHangingWidgets
 * stands apart: it reads the bounds of a view that exists already, and so needs one that has been
 * laid out.
 */
#include "engine/canvas/checker.h"

#include <algorithm>
#include <cmath>
#include <set>

#include "base/files/files.h"
#include "engine/canvas/language/texts.h"
#include "engine/canvas/runtime.h"
#include "engine/sound/audio.h"

namespace canvas {

namespace {

// The node must belong to an instance, since its number is an index into the locations kept by
// that instance's prototype.
std::string LocationOf(const Node& node) {
    const Prototype& prototype = *node.Instance->Prototype;
    return LocationText(prototype.NodeLocations[node.Number], prototype.Name);
}

// A sample that is plausible both as a number and as a word.
const BoundValue Sample{.Type = BoundValue::DataType::Text, .Text = "88"};

void FillWithSamples(Instance& instance) {
    for (std::size_t slot = 0; slot < instance.Values.size(); ++slot) {
        // A slot counts as shown if at least one of its dependents is a text. Slots that drive
        // only other things stay as they are.
        const bool isShown =
            std::any_of(instance.Prototype->Dependents.begin(), instance.Prototype->Dependents.end(),
                        [&](const Dependent& dependent) {
                            return dependent.Slot == slot && dependent.Target == Dependent::Table::Text;
                        });
        // A value that is already set is kept, so that the layout is measured with it and not with
        // the sample.
        if (isShown && instance.Values[slot].Type == BoundValue::DataType::Nothing)
            instance.SetValue(static_cast<std::uint16_t>(slot), Sample);
    }
    // Each list gets three rows; the callback leaves their values untouched.
    for (Instance::Rows& rows : instance.Lists)
        instance.FillRows(rows, 3, [](int, std::string_view, BoundValue&) { return true; });
    instance.ForEachInside(FillWithSamples);
}

// Reports missing texts and sounds, each at its first use.
class NameChecker {
public:
    NameChecker(const Library& library, const Texts* texts, ::Problems& problems)
        : library(library), texts(texts), problems(problems) {}

    // Arguments have no node of their own here, so they are reported where the inner template is
    // placed.
    void Check(const Prototype& prototype) {
        for (const TextRow& row : prototype.Texts) CheckText(prototype, prototype.NodeLocations[row.Node], row.Value);
        for (const InnerTemplate& inner : prototype.InnerTemplates) {
            for (const InnerTemplate::Argument& argument : inner.Arguments)
                CheckText(prototype, inner.Location, argument.Value);
        }
        // Without audio there is nothing to look sounds up in, and they are passed over. An empty
        // sound name means that the event is silent.
        Audio* const audio = Maybe<Audio>();
        for (const Node& node : prototype.Nodes) {
            for (const SoundEvent event : {SoundEvent::Press, SoundEvent::Release, SoundEvent::Refusal}) {
                const std::string& sound = library.SoundName(node.Sounds, event);
                if (audio && !sound.empty() && !audio->Find(sound))
                    Report(prototype, prototype.NodeLocations[node.Number], "sound", sound);
            }
        }
    }

private:
    // Only a value written as a key is looked up; other notations pass unchecked, as does
    // everything when there are no texts.
    void CheckText(const Prototype& prototype, const SourceLocation& at, const WrittenValue& written) {
        if (texts && written.Type == WrittenValue::Notation::Key && !texts->Find(written.Text))
            Report(prototype, at, "text", written.Text);
    }
    void Report(const Prototype& prototype, const SourceLocation& at, std::string_view what, const std::string& name) {
        // The set lasts as long as the checker, which serves all templates, so a key missing in
        // five of them gives one line.
        if (!reported.insert(name).second) return;
        problems.Add({}, 0, "{}: there is no {} '{}'", LocationText(at, prototype.Name), what, name);
    }

    const Library& library;
    const Texts* texts;
    ::Problems& problems;
    std::set<std::string> reported;
};

class LayoutChecker {
public:
    // "pixels" is the size of a unit of the canvas on the screen.
    LayoutChecker(const Sheet& sheet, float pixels, std::string where, std::set<std::string>& found)
        : sheet(sheet), where(std::move(where)), found(found), letterScale(pixels) {}

    // A view that flows is put into another one, which scrolls to it.
    void CheckView(const Node& root) { Check(root, !root.Catches && !root.Floats() && !root.Tall, false); }

private:
    static constexpr float LeastLetters = 12;  // pixels that can be read on a small laptop

    // "catches" says that the node belongs to a screen or popup, whose texts must not be cut off either.
    void Check(const Node& node, bool scrolls, bool catches) {
        // Returning here leaves out the children too.
        if (!node.TakesRoom() || node.Empty) return;
        const float outerScale = letterScale;
        // The factor builds up along the path from the root: 0.5 pixels per unit and a node scale
        // of 0.8 make 0.4 for the node and what is inside it.
        letterScale *= node.Scale.Y;
        if (node.Text && !node.Text->Text.empty()) {
            const NodeText::Fit& fit = node.Text->Fitted;
            const float share = fit.FontSize / static_cast<float>(node.FontSize);
            // A node gets at most one of these reports, the gravest first. A font of 40 fitted to
            // 30 has a share of 0.75 and is reported with 75 %, while 32 gives 0.8 and passes; the
            // limit lies at 0.795 because the share is rounded for display.
            if (fit.Overflows) {
                Report(node, "'{}' does not fit", node.Text->Text);
            } else if (share < 0.795f) {
                Report(node, "'{}' has only {} % of its size", node.Text->Text, std::lround(share * 100));
            } else if (node.Alpha > 0 && fit.FontSize * letterScale < LeastLetters - 0.1f) {
                // Invisible text is exempt. At a scale of 0.5 a font size of 20 gives 10 pixels
                // and is reported, 24 gives 12 and passes.
                Report(node, "'{}' is only {:.1f} pixels high", node.Text->Text, fit.FontSize * letterScale);
            }
        }
        // Both flags are copies, so they reach the descendants but not the siblings.
        scrolls = scrolls || node.Scrolls;
        catches = catches || node.Catches;
        // Controls must lie inside wherever they are, texts only within a screen or popup.
        // Anything that can be scrolled into sight is exempt, which includes a whole view that
        // flows.
        if ((node.Control != ControlKind::None || (node.Text && catches)) && !scrolls) {
            const Rect lies = BoundsOf(node);
            // One unit of tolerance on each side: on a sheet 1080 wide, a right edge at 1081
            // passes and one at 1082 does not.
            const bool isInside = lies.Min.X >= -1 && lies.Min.Y >= -1 && lies.Max.X <= sheet.Size.X + 1 &&
                                  lies.Max.Y <= sheet.Size.Y + 1;
            if (!isInside) Report(node, "lies partly off the screen");
        }
        for (const Node* child = node.First(); child; child = child->Next()) Check(*child, scrolls, catches);
        // Siblings must start from the parent's scale again.
        letterScale = outerScale;
    }

    template <class... Args>
    void Report(const Node& node, fmt::format_string<Args...> text, const Args&... args) {
        // The set drops equal lines, but language and size are part of each, so a misfit at two
        // sizes is told twice.
        found.insert(
            fmt::format("{}: {} ({})", LocationOf(node), fmt::vformat(text, fmt::make_format_args(args...)), where));
    }

    const Sheet& sheet;
    std::string where;
    std::set<std::string>& found;
    float letterScale;
};

// Puts the given templates in place of the runtime's own, which come back with the screen at the end.
class TemporaryTemplates {
public:
    TemporaryTemplates(Runtime& runtime, std::unique_ptr<Library> templates)
        : runtime(runtime), own(std::exchange(runtime.Templates, std::move(templates))) {}
    TemporaryTemplates(const TemporaryTemplates&) = delete;
    TemporaryTemplates& operator=(const TemporaryTemplates&) = delete;
    ~TemporaryTemplates() {
        // Glides are cleared while the temporary templates still exist; the next assignment
        // destroys those.
        runtime.Layout.Glides.clear();
        runtime.Templates = std::move(own);
        runtime.Screen = screen;
        runtime.Safe = safe;
    }

private:
    Runtime& runtime;
    std::unique_ptr<Library> own;
    // Copied when the guard is constructed, which must therefore happen before the screen or safe
    // area is changed.
    const Vec2 screen = runtime.Screen;
    const SafeArea safe = runtime.Safe;
};

using Classes = std::map<std::string, ViewClass, std::less<>>;

// Reads all templates anew, because those of the runtime report a mistake only once, when they are first built.
// Mistakes that the runtime has found while loading are not told again.
std::unique_ptr<Library> ReadAnew(const Runtime& runtime, const Classes& classes, ::Problems& problems) {
    ::Problems told;
    auto templates = std::make_unique<Library>(runtime.Theme, runtime.AllPictures);
    // The library gets the address of the map, so callers keep the map alive longer than the
    // library.
    templates->SetClasses(&classes);
    for (const auto& [file, written] : runtime.Files) {
        if (file.extension() != ".ui") continue;
        // A file that cannot be read counts as empty.
        templates->Read(file.filename().string(), ReadFile(file.string()).value_or(""), told);
    }
    // Only problems found in this step reach the caller; those from reading and from the kinds are
    // dropped with the local list.
    templates->ReadAll(problems);
    templates->CheckKinds(told);
    return templates;
}

// The names of widgets, fields, pictures, texts, sounds and members of classes.
void CheckNames(const Runtime& runtime, const std::vector<CheckedLanguage>& languages, ::Problems& problems) {
    const std::unique_ptr<Library> all = ReadAnew(runtime, runtime.Classes, problems);
    Library& templates = *all;
    if (runtime.AllPictures.Has("button-primary")) templates.CheckPictureNames();
    // Missing keys are judged by the first language alone, or by the runtime's texts if no
    // language is given.
    const ::Texts* const texts = languages.empty() ? runtime.Texts : languages[0].Texts;
    templates.SetTexts(texts, problems);
    NameChecker names(templates, texts, problems);
    for (const std::string_view name : templates.Names()) {
        if (const Prototype* prototype = templates.Find(name, problems)) names.Check(*prototype);
    }
    // Translations contain placeholders too, so each language is checked.
    for (const CheckedLanguage& language : languages) templates.SetTexts(language.Texts, problems);
    templates.CheckClasses(problems);
}

void CheckLayout(Runtime& runtime, const Prototype& prototype, std::string_view language,
                 std::set<std::string>& found) {
    const Vec2 size = runtime.Screen;
    const bool isForDesktop = runtime.Templates->Attribute(prototype.Name, "Screen") == "Desktop";
    // Of the six sizes, a desktop template is thus laid out only in the three that are wider than
    // high.
    if (isForDesktop && size.X < size.Y) return;
    Canvas canvas(runtime.Owner, {.Name = "check", .Scale = isForDesktop ? Scaler{DesktopReference} : Scaler{}});
    Sheet& sheet = *canvas.Root().Get()->Instance->Sheet;
    // Declared after the canvas, so that the view is destroyed before the sheet it lies in.
    const std::unique_ptr<Instance> view = runtime.Make(prototype, sheet, *sheet.Ground.Root, nullptr, false);
    // Samples must be in place before the layout, or the bound texts would be measured empty.
    FillWithSamples(*view);
    runtime.LayOut(sheet);
    // Pixels per unit: a screen 768 high on a sheet of 1536 units gives 0.5.
    LayoutChecker(sheet, size.Y / sheet.Size.Y, fmt::format("{}, {} x {}", language, size.X, size.Y), found)
        .CheckView(*view->Root);
    runtime.End(*view);
}

// Lays out all templates in all languages and sizes, with a class that does nothing in place of each view class, since
// those need a running game.
std::set<std::string> CheckLayouts(Runtime& runtime, const std::vector<CheckedLanguage>& languages) {
    constexpr Vec2 Sizes[] = {{1080, 1920}, {1080, 2400}, {1536, 2048}, {1366, 768}, {1920, 1080}, {2560, 1080}};
    ::Problems discarded;
    Classes idle;
    for (const auto& [name, type] : runtime.Classes) {
        // The names are kept, so that templates which name a class still find one.
        idle[name] = {.Name = name,
                      .Make = [] { return std::make_unique<View>(); },
                      .Register = [](Lifecycle& lifecycle, View& view) { lifecycle.Add(view); }};
    }
    std::unique_ptr<Library> bare = ReadAnew(runtime, idle, discarded);
    // Taken before the move below, which empties the pointer but leaves the library at its
    // address.
    Library& templates = *bare;
    const TemporaryTemplates temporary(runtime, std::move(bare));
    std::set<std::string> found;
    for (const CheckedLanguage& language : languages) {
        // Problems are discarded here because CheckNames has set the same texts and told them.
        templates.SetTexts(language.Texts, discarded);
        for (const Vec2 size : Sizes) {
            runtime.Screen = size;
            // Of the sizes above, only the one 2400 high gets a safe area at the top.
            runtime.Safe = {.Top = size.Y > 2100 ? 90.0f : 0.0f};
            for (const std::string_view name : templates.Names()) {
                const Prototype* prototype = templates.Find(name, discarded);
                if (prototype && !templates.IsPart(name)) CheckLayout(runtime, *prototype, language.Name, found);
            }
        }
    }
    return found;
}

// "panel" is the nearest background around the node. What floats may lie beside it, what scrolls is cut to its frame,
// and a slider's knob is taller than its track.
void FindHanging(const Node& node, const Node* panel, std::vector<std::string>& found) {
    if (!node.TakesRoom() || node.Empty || node.Scrolls) return;
    if (node.Floats()) panel = nullptr;
    const bool isSeen = node.Control != ControlKind::None || node.Picture;
    // Only this edge is compared: with a panel starting at 100, a node at 99 passes and one at 98
    // is reported.
    if (panel && isSeen && BoundsOf(node).Min.Y < BoundsOf(*panel).Min.Y - 1)
        found.push_back(fmt::format("{}: hangs out of its panel", LocationOf(node)));
    // Set after the comparison, so a background is measured against the panel around it and then
    // becomes the panel for its own children.
    if (node.Picture && node.Picture->Stretches && node.Control != ControlKind::Slider) panel = &node;
    for (const Node* child = node.First(); child; child = child->Next()) FindHanging(*child, panel, found);
}

}  // namespace

}  // namespace canvas

std::vector<std::string> FindHangingWidgets(const View& view) {
    std::vector<std::string> found;
    // The search starts at the root of the outermost instance, so it also covers what surrounds
    // the view.
    canvas::FindHanging(*view.Root().Get()->Instance->Outermost()->Root, nullptr, found);
    return found;
}

std::vector<std::string> CheckTemplates(Interface& interface, const std::vector<CheckedLanguage>& languages) {
    ::Problems problems;
    canvas::CheckNames(*interface.runtime, languages, problems);
    const std::set<std::string> misfits = canvas::CheckLayouts(*interface.runtime, languages);
    std::vector<std::string> all = interface.Problems();
    all.insert(all.end(), problems.Lines().begin(), problems.Lines().end());
    // The lines of the layout pass come last, sorted and without duplicates, as the set holds
    // them.
    all.insert(all.end(), misfits.begin(), misfits.end());
    return all;
}

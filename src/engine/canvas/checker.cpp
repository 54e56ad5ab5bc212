#include "engine/canvas/checker.h"

#include <algorithm>
#include <cmath>
#include <set>

#include "base/core/log.h"
#include "base/files/files.h"
#include "engine/canvas/runtime.h"
#include "engine/canvas/texts.h"
#include "engine/sound/audio.h"

namespace canvas {

namespace {

// A sample that is plausible both as a number and as a word.
const Shown Sample{.Is = Shown::Kind::Text, .Text = "88"};

void FillWithSamples(Instance& instance) {
    for (std::size_t slot = 0; slot < instance.Values.size(); ++slot) {
        const bool isShown =
            std::any_of(instance.Made->Wires.begin(), instance.Made->Wires.end(),
                        [&](const Wire& wire) { return wire.Slot == slot && wire.Goes == Wire::To::Text; });
        if (isShown) instance.SetValue(static_cast<std::uint16_t>(slot), Sample);
    }
    for (Instance::Rows& rows : instance.Lists) {
        instance.Fill(rows, 3, [](int, std::string_view, Shown&) { return true; });
        for (const auto& row : rows.All) FillWithSamples(*row);
    }
}

// Reports missing texts and sounds, each at its first use.
class NameFinder {
public:
    NameFinder(const Library& library, const Texts* texts, ::Problems& problems)
        : library(library), texts(texts), problems(problems) {}

    void Look(const Prototype& made) {
        for (const TextRow& row : made.Texts) LookAtText(made, made.Lines[row.Node], row.Says);
        for (const InnerRow& inner : made.Inner) {
            for (const InnerRow::Handed& handed : inner.Values) LookAtText(made, inner.At, handed.Says);
        }
        Audio* const audio = Maybe<Audio>();
        for (const Node& node : made.Nodes) {
            for (int event = 0; audio && event < 3; ++event) {
                const std::string& sound = library.SoundName(node.Sounds, event);
                if (!sound.empty() && !audio->Find(sound)) Report(made, made.Lines[node.Number], "sound", sound);
            }
        }
    }

private:
    void LookAtText(const Prototype& made, const Spot& at, const Given& says) {
        if (texts && says.As == Given::Form::Key && !texts->Find(says.Text)) Report(made, at, "text", says.Text);
    }
    void Report(const Prototype& made, const Spot& at, std::string_view what, const std::string& name) {
        if (!told.insert(name).second) return;
        problems.Add({}, 0, "{}:{}  {}: there is no {} '{}'", *at.File, at.Line, made.Name, what, name);
    }

    const Library& library;
    const Texts* texts;
    ::Problems& problems;
    std::set<std::string> told;
};

class Finder {
public:
    Finder(const Sheet& sheet, std::string where, std::set<std::string>& found)
        : sheet(sheet), where(std::move(where)), found(found) {}

    void Look(const Node& node, bool scrolls) {
        if (!node.TakesRoom() || node.Empty) return;
        if (node.Text && !node.Text->Text.empty()) {
            const Words::Fit& fit = node.Text->Fitted;
            const float share = fit.Size / static_cast<float>(node.LetterSize);
            if (fit.Spills) {
                Report(node, "'{}' does not fit", node.Text->Text);
            } else if (share < 0.795f) {
                Report(node, "'{}' has only {} % of its size", node.Text->Text, std::lround(share * 100));
            }
        }
        scrolls = scrolls || node.Scrolls;
        if (node.Used != Use::None && !scrolls) {
            const Rect lies = BoundsOf(node);
            const bool isInside = lies.Min.X >= -1 && lies.Min.Y >= -1 && lies.Max.X <= sheet.Size.X + 1 &&
                                  lies.Max.Y <= sheet.Size.Y + 1;
            if (!isInside) Report(node, "lies partly off the screen");
        }
        for (const Node* child = node.First(); child; child = child->Next()) Look(*child, scrolls);
    }

private:
    template <class... Args>
    void Report(const Node& node, fmt::format_string<Args...> text, const Args&... args) {
        const Prototype& made = *node.In->Made;
        const Spot& at = made.Lines[node.Number];
        found.insert(fmt::format("{}:{}  {}: {} ({})", *at.File, at.Line, made.Name,
                                 fmt::vformat(text, fmt::make_format_args(args...)), where));
    }

    const Sheet& sheet;
    std::string where;
    std::set<std::string>& found;
};

}  // namespace

}  // namespace canvas

std::vector<std::string> CheckTemplates(Interface& interface, const std::vector<CheckedLanguage>& languages) {
    using namespace canvas;
    Runtime& runtime = *interface.runtime;
    ::Problems problems;
    const ::Texts* const texts = languages.empty() ? runtime.Language : languages[0].Texts;
    runtime.Templates->ReadAll(problems);
    runtime.Templates->SetTexts(texts, problems);
    NameFinder names(*runtime.Templates, texts, problems);
    for (const std::string_view name : runtime.Templates->Names()) {
        if (const Prototype* prototype = runtime.Templates->Find(name, problems)) names.Look(*prototype);
    }
    // Translations contain placeholders too, so each language is checked.
    for (const CheckedLanguage& language : languages) runtime.Templates->SetTexts(language.Texts, problems);
    runtime.Templates->CheckClasses(problems);
    std::vector<std::string> all = interface.Problems();
    all.insert(all.end(), problems.Lines().begin(), problems.Lines().end());

    // The layout check runs without the view classes, which need a running game.
    auto bare = std::make_unique<Library>(runtime.Look, runtime.AllPictures);
    ::Problems unheard;
    for (const auto& file : runtime.Files) {
        if (file.first.extension() != ".ui") continue;
        bare->Read(file.first.filename().string(), ReadFile(file.first.string()).value_or(""), unheard);
    }
    bare->ReadAll(unheard);
    std::swap(runtime.Templates, bare);
    const Vec2 screen = runtime.Screen;
    const SafeArea safe = runtime.Safe;

    constexpr Vec2 Sizes[] = {{1080, 1920}, {1080, 2400}, {1536, 2048}, {1366, 768}, {1920, 1080}, {2560, 1080}};
    std::set<std::string> found;
    for (const CheckedLanguage& language : languages) {
        runtime.Templates->SetTexts(language.Texts, unheard);
        for (const Vec2 size : Sizes) {
            runtime.Screen = size;
            runtime.Safe = {.Top = size.Y > 2100 ? 90.0f : 0.0f};
            for (const std::string_view name : runtime.Templates->Names()) {
                const Prototype* prototype = runtime.Templates->Find(name, unheard);
                if (!prototype || runtime.Templates->IsInside(name)) continue;
                const bool isForDesktop = interface.Fact(name, "Screen") == "Desktop";
                if (isForDesktop != (size.X > size.Y)) continue;
                Canvas canvas(interface,
                              {.Name = "check", .Scale = isForDesktop ? Scaler{DesktopReference} : Scaler{}});
                Sheet& sheet = *canvas.sheet;
                const std::unique_ptr<Instance> view =
                    runtime.Make(*prototype, sheet, *sheet.Ground.Root, nullptr, false);
                FillWithSamples(*view);
                runtime.Places.Safe = {.Top = runtime.Safe.Top / sheet.Scale};
                runtime.Places.Place(*sheet.Ground.Root, sheet.Size.X, sheet.Size.Y);
                Finder(sheet, fmt::format("{}, {} x {}", language.Name, size.X, size.Y), found)
                    .Look(*view->Root, false);
                runtime.End(*view);
            }
        }
    }
    runtime.Places.Gliding.clear();
    std::swap(runtime.Templates, bare);
    runtime.Templates->SetTexts(runtime.Language, unheard);
    runtime.Screen = screen;
    runtime.Safe = safe;
    all.insert(all.end(), found.begin(), found.end());
    return all;
}

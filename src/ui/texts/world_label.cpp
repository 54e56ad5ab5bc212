/*
 * Draws a text on a canvas of its own, placed in the world at the object that owns the component.
 * The component comes from a template's "WorldLabel" settings or from ShowWorldLabel, and both
 * ways end in the same OnEnabled. The canvas exists only between OnEnabled and OnDisabled, and
 * OnLate must run only in that span because it uses the canvas unchecked.
 */
#include "ui/texts/world_label.h"

#include <optional>

#include "base/core/the.h"
#include "base/records/fields.h"
#include "engine/canvas/interface.h"
#include "engine/scene/object.h"
#include "engine/scene/templates.h"

namespace {

struct WorldLabelSettings {
    std::string LocalizeTextKey;
    std::string Text;                  // shown as it is if there is no key
    std::string Style = "WorldLabel";  // an interface template with a label called Text
    Vec2 Size{8, 2};                   // the room for the text, in world units
};
template <class F>
void Fields(F& f, WorldLabelSettings& s) {
    f("LocalizeTextKey", s.LocalizeTextKey);
    f("Text", s.Text);
    f("Style", s.Style);
    f("Size", s.Size);
}

class WorldLabel : public Component {
public:
    explicit WorldLabel(WorldLabelSettings settings) : settings(std::move(settings)) {}

    void OnEnabled() override {
        canvas.emplace(
            The<Interface>(),
            CanvasSettings{.Name = "WorldLabel", .Mode = CanvasMode::World, .Order = -1, .TakesInput = false});
        const Widget label = canvas->Make(settings.Style)["Text"];
        if (settings.LocalizeTextKey.empty()) {
            label.SetText(settings.Text);
        } else {
            label.SetKey(settings.LocalizeTextKey);
        }
        // Places the new canvas at once instead of leaving it unplaced until the next OnLate.
        OnLate();
    }

    void OnLate() override {
        constexpr float UnitsPerWorldUnit = 100;
        // Moves the canvas back by half its size and shrinks it. With Size {8, 2} the shift is
        // (-4, -1), and the canvas is 800 by 200 units at a scale of 1/100.
        const Affine centred = Affine::Placed(settings.Size * -0.5f, 0, Vec2{1, 1} / UnitsPerWorldUnit);
        canvas->SetPlacement(Owner().World() * centred, settings.Size * UnitsPerWorldUnit, {});
    }

    void OnDisabled() override { canvas.reset(); }

private:
    const WorldLabelSettings settings;
    std::optional<Canvas> canvas;
};

}  // namespace

void AddWorldLabel(Templates& templates) {
    templates.AddClass<WorldLabelSettings>("WorldLabel", [](Object& to, const auto& s) { to.Add<WorldLabel>(s); });
}

void ShowWorldLabel(Object& on, std::string text, std::string style) {
    on.Add<WorldLabel>(WorldLabelSettings{.LocalizeTextKey = {}, .Text = std::move(text), .Style = std::move(style)});
}

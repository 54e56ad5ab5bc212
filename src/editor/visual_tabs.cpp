/*
 * Lets the user edit an item's or a mask's placement through tables that say how each value is
 * read, written, limited and labelled. Setup binds a tab to a marker, and a null marker leaves it
 * idle. Refresh carries values from the placement to the widgets. In the other direction, a
 * widget's name leads through PropertyOf to its property, and Set changes a copy of the placement,
 * which Change applies. The free functions at the end reach either tab through their common base,
 * so their callers need not know the placement type.
 */
#include "editor/visual_tabs.h"

#include "app/config/config.h"
#include "app/startup/registry.h"
#include "editor/editor_config.h"
#include "editor/element_grid.h"
#include "editor/level_editor.h"
#include "editor/popups.h"
#include "editor/props.h"
#include "editor/settings_panels.h"
#include "engine/input/input.h"
#include "engine/scene/sprite_view.h"
#include "game/map/items/collectable_view.h"
#include "game/model/items/mask_data.h"
#include "ui/widgets/dropdown.h"

namespace {

// These names become the endings of widget names, as in FlipToggle, so renaming one cuts its
// widgets off from the table.
enum class Control { Slider, Toggle, Dropdown };

// The default of 0 to 1 is what Alpha uses, as it states no limits.
struct Range {
    float Min = 0, Max = 1;
};

struct Option {
    std::string Text;
    // This is the stored enumeration value, not the option's position in the list.
    int Number = 0;
};

// The widgets of a property "Angle" are AngleSlider, AngleText and, if it has a neutral value, ResetAngleButton.
template <class Info>
struct EditedProperty {
    std::string_view Name;
    ::Control Control = Control::Slider;
    // Switches and enumerations pass through float as well, so one pair of function types serves
    // every kind of control.
    float (*Get)(const Info&);
    void (*Set)(Info&, float);
    Range Limits;
    // Slider values are rounded to this many decimals before they are stored.
    int Decimals = 0;
    // Without it, Refresh looks for no reset button, and Reset would throw.
    std::optional<float> Neutral;
    // Every slider needs a label and every dropdown needs options, because both are called without
    // a null check.
    std::string (*Label)(float) = nullptr;
    std::vector<Option> (*Options)(const Info&) = nullptr;

    std::string WidgetName() const { return fmt::format("{}{}", Name, NameOf(Control)); }
};

std::string Degrees(float value) { return fmt::format("{}°", static_cast<int>(Rounded(value, 0))); }
// The cast cuts off decimals, which is enough here because sorting orders are whole numbers.
std::string Whole(float value) { return fmt::format("{}", static_cast<int>(value)); }
std::string TwoDecimals(float value) { return fmt::format("{:.2f}", value); }
std::string Percent(float value) { return fmt::format("{:.0f}%", 100 * value); }

std::vector<Option> SortingLayers(const CollectableItemInfo& item) {
    using enum SortingLayer;
    std::vector<Option> options;
    for (const SortingLayer layer : {BelowProps, Props, AboveProps, Default, AboveDefault, Flying}) {
        options.push_back({std::string(NameOf(layer)), static_cast<int>(layer)});
    }
    const int own = static_cast<int>(item.SortingLayer);
    // A layer that is no longer offered is added as an extra option. SetupDropdown looks up the
    // item's own value and would otherwise get an index past the last option.
    if (std::ranges::find(options, own, &Option::Number) == options.end()) {
        options.push_back({fmt::format("{} (old)", NameOf(item.SortingLayer)), own});
    }
    return options;
}

std::vector<Option> MaskInteractions(const CollectableItemInfo&) {
    // The setter casts these numbers to Masking, so they must match its values.
    return {{"Ignore", 0}, {"Visible in", 1}, {"Visible out", 2}};
}

// The slider turns clockwise, and the stored angle the other way.
template <class Info>
constexpr EditedProperty<Info> AngleProperty{
    .Name = "Angle",
    .Get = [](const Info& info) { return info.Angle > 180 ? 360 - info.Angle : 0 - info.Angle; },
    .Set = [](Info& info, float value) { info.Angle = 0 - value; },
    .Limits = {-180, 180},
    .Neutral = 0,
    .Label = Degrees};

// These two properties get special treatment in code, so the table and the code share the
// constants.
constexpr std::string_view OrderName = "SortingOrder", ShufflingName = "Shuffling";

// Shuffling is stored inverted: the switch is on when SkipShuffle is false. For Angle, a stored
// 270 reads as 360 - 270 = 90 on the slider. Setting the slider to 90 stores -90, which reads as
// 90 again.
constexpr EditedProperty<CollectableItemInfo> ItemProperties[] = {
    {.Name = "SortingLayers",
     .Control = Control::Dropdown,
     .Get = [](const auto& item) { return static_cast<float>(item.SortingLayer); },
     .Set = [](auto& item, float value) { item.SortingLayer = static_cast<SortingLayer>(value); },
     .Options = SortingLayers},
    {.Name = "MaskInteraction",
     .Control = Control::Dropdown,
     .Get = [](const auto& item) { return static_cast<float>(item.Mask); },
     .Set = [](auto& item, float value) { item.Mask = static_cast<Masking>(value); },
     .Options = MaskInteractions},
    {.Name = ShufflingName,
     .Control = Control::Toggle,
     .Get = [](const auto& item) { return item.SkipShuffle ? 0.0f : 1.0f; },
     .Set = [](auto& item, float value) { item.SkipShuffle = value == 0; }},
    {.Name = "Flip",
     .Control = Control::Toggle,
     .Get = [](const auto& item) { return item.Flipped ? 1.0f : 0.0f; },
     .Set = [](auto& item, float value) { item.Flipped = value != 0; }},
    AngleProperty<CollectableItemInfo>,
    {.Name = OrderName,  // its limits depend on the props around the item
     .Get = [](const auto& item) { return static_cast<float>(item.SortingOrder); },
     .Set = [](auto& item, float value) { item.SortingOrder = static_cast<int>(value); },
     .Label = Whole},
    {.Name = "Scale",
     .Get = [](const auto& item) { return item.Scale; },
     .Set = [](auto& item, float value) { item.Scale = value; },
     .Limits = {0.25f, 3},
     .Decimals = 2,
     .Neutral = 1,
     .Label = TwoDecimals},
    {.Name = "Alpha",
     .Get = [](const auto& item) { return item.Alpha; },
     .Set = [](auto& item, float value) { item.Alpha = value; },
     .Decimals = 2,
     .Label = Percent},
};

// The sliders are linear, so the neutral scale of 1 stands close to the low end, at (1 - 0.1) /
// (10 - 0.1), or about 0.09 of the way.
constexpr EditedProperty<LevelMaskInfo> MaskProperties[] = {
    {.Name = "ScaleX",
     .Get = [](const auto& mask) { return mask.Scale.X; },
     .Set = [](auto& mask, float value) { mask.Scale.X = value; },
     .Limits = {0.1f, 10},
     .Decimals = 2,
     .Neutral = 1,
     .Label = TwoDecimals},
    {.Name = "ScaleY",
     .Get = [](const auto& mask) { return mask.Scale.Y; },
     .Set = [](auto& mask, float value) { mask.Scale.Y = value; },
     .Limits = {0.1f, 10},
     .Decimals = 2,
     .Neutral = 1,
     .Label = TwoDecimals},
    AngleProperty<LevelMaskInfo>,
};

// A base that is no template, so that code holding just a widget can find its tab with a
// dynamic_cast, whichever placement the tab edits.
class SliderTab : public LevelEditorTab {
public:
    virtual Range LimitsOf(std::string_view slider) const = 0;
    // The value is in the property's own unit, not a fill from 0 to 1.
    virtual void SetSlider(std::string_view slider, float value) = 0;
};

// Shows and edits a table of properties, with one undo point for each press of the mouse button.
template <class Info, const auto& Properties>
class VisualTab : public SliderTab {
public:
    void Describe(Names& names) override { names("Edit", &VisualTab::Edit)("Reset", &VisualTab::Reset); }

    void Setup(BaseLevelEditorLDElement* element) override {
        // The cast is unchecked, so the element must be a marker of this tab's kind.
        marker = static_cast<MarkerFor<Info>*>(element);
        // The old connections are dropped even when there is no new marker. Otherwise the
        // dropdowns would keep calling Set for the previous setup.
        listening.clear();
        if (!marker) return;
        for (const EditedProperty<Info>& property : Properties) {
            if (property.Control == Control::Dropdown) SetupDropdown(property);
        }
        Refresh();
    }

    void OnFrame() override {
        // While the pointer stays down the flag survives, so a drag that applies many placements
        // records one undo point.
        if (!The<Input>().PointerIsDown()) hasRecordedUndo = false;
    }

    Range LimitsOf(std::string_view slider) const override { return PropertyOf(slider).Limits; }

    void SetSlider(std::string_view slider, float value) override {
        const EditedProperty<Info>& property = PropertyOf(slider);
        Set(property, static_cast<float>(Rounded(value, property.Decimals)));
    }

protected:
    // Takes the name of the control or of its reset button: AngleSlider and ResetAngleButton both
    // lead to Angle. The result refers to a constant table, so it may be kept.
    static const EditedProperty<Info>& PropertyOf(std::string_view widget) {
        for (const EditedProperty<Info>& property : Properties) {
            if (widget == property.WidgetName() || widget == ResetButtonOf(property)) return property;
        }
        Fail("no property has the widget '{}'", widget);
    }

    void Change(const Info& next) {
        // A drag that stays within one rounded value changes nothing and must not use up an undo
        // point.
        if (next == marker->Placement()) return;
        // The undo point is recorded before Apply, so that it holds the placement from before the
        // press. The marker must not be null here.
        if (!std::exchange(hasRecordedUndo, true)) marker->RecordUndo();
        marker->Apply(next);
    }

    void Set(const EditedProperty<Info>& property, float value) {
        if (!marker) return;
        Info next = marker->Placement();
        property.Set(next, value);
        Change(next);
        // This runs even if nothing changed, because the slider may stand between two rounded
        // values and has to be moved back onto the stored one.
        Refresh();
        if (property.Name == ShufflingName) Editor().OnShuffledItemChanged.Raise();
    }

    // Dropdowns are not updated here. Code that changes a dropdown's value by another way has to
    // call Setup, as StandAmongProps does.
    void Refresh() {
        for (const EditedProperty<Info>& property : Properties) {
            const float value = property.Get(marker->Placement());
            if (property.Control == Control::Toggle) (*this)[property.WidgetName()].SetOn(value != 0);
            if (property.Control != Control::Slider) continue;
            // The call is virtual, so the order slider is placed within its current span and not
            // within the table's limits.
            const Range limits = LimitsOf(property.WidgetName());
            (*this)[property.WidgetName()].SetFill(InverseLerp(limits.Min, limits.Max, value));
            (*this)[fmt::format("{}Text", property.Name)].SetText(property.Label(value));
            if (property.Neutral) (*this)[ResetButtonOf(property)].Show(std::abs(value - *property.Neutral) >= 1e-6f);
        }
    }

    MarkerFor<Info>* marker = nullptr;

private:
    static std::string ResetButtonOf(const EditedProperty<Info>& property) {
        return fmt::format("Reset{}Button", property.Name);
    }

    void SetupDropdown(const EditedProperty<Info>& property) {
        const std::vector<Option> options = property.Options(marker->Placement());
        const auto chosen =
            std::ranges::find(options, static_cast<int>(property.Get(marker->Placement())), &Option::Number);
        std::vector<std::string> texts;
        for (const Option& option : options) texts.push_back(option.Text);
        Dropdown& dropdown = DropdownIn(*this, property.WidgetName());
        SetOptions(dropdown, texts, static_cast<int>(chosen - options.begin()));
        // The connection is made after the options are set, so filling the dropdown does not count
        // as an edit. The options are copied into the handler because the local list ends with
        // this method.
        listening.push_back(dropdown.Changed.Connect(
            [this, &property, options](int index) { Set(property, static_cast<float>(options[index].Number)); }));
    }

    void Edit(const Act& act) {
        const EditedProperty<Info>& property = PropertyOf(act.Widget.Name());
        if (property.Control == Control::Toggle) return Set(property, act.IsOn ? 1 : 0);
        const Range limits = LimitsOf(act.Widget.Name());
        // The fill is turned into the property's unit. An angle slider at 0.75 gives -180 + 0.75 *
        // 360 = 90.
        SetSlider(act.Widget.Name(), Lerp(limits.Min, limits.Max, act.Widget.Fill()));
    }

    void Reset(const Act& act) {
        const EditedProperty<Info>& property = PropertyOf(act.Widget.Name());
        Set(property, property.Neutral.value());
    }

    std::vector<Connection> listening;  // to the dropdowns, until the next Setup
    bool hasRecordedUndo = false;
};

class PopupItemSettingsTabVisual : public VisualTab<CollectableItemInfo, ItemProperties> {
public:
    void Describe(Names& names) override {
        VisualTab::Describe(names);
        names("RaiseOrder", &PopupItemSettingsTabVisual::RaiseOrder);
        names("LowerOrder", &PopupItemSettingsTabVisual::LowerOrder);
        names("StandAmongProps", &PopupItemSettingsTabVisual::StandAmongProps);
    }

    void Setup(BaseLevelEditorLDElement* element) override {
        VisualTab::Setup(element);
        // Forgetting the spanned placement makes OnLate find the orders anew, even if the new
        // marker's placement equals the last one.
        spanned.reset();
    }

    void OnLate() override {
        // The span waits until the pointer is released, because new limits during a drag would
        // shift the scale under the pointer. After Setup the optional is empty and equals no
        // placement, so the first pass goes through.
        if (!marker || The<Input>().PointerIsDown() || spanned == marker->Placement()) return;
        spanned = marker->Placement();
        SpanOrdersAround();
        // The slider's fill depends on the limits, so it is stale once they change, even though
        // the order is the same.
        Refresh();
    }

    Range LimitsOf(std::string_view slider) const override {
        return PropertyOf(slider).Name == OrderName ? orders : VisualTab::LimitsOf(slider);
    }

private:
    // The slider reaches from behind all props around the item to in front of them. It is spanned anew after each
    // edit, so it gets finer once a new item's order is among those of the props.
    void SpanOrdersAround() {
        constexpr float Margin = 10;
        const auto own = static_cast<float>(marker->Placement().SortingOrder);
        // With an item at order 5 and props at 0 and 40, the span starts as -5 to 15 and grows to
        // -10 to 50. Without props it stays at 10 to either side.
        orders = {own - Margin, own + Margin};
        for (const SpriteView* prop : PropsTouching(Editor(), Rect::Around(marker->WorldPosition(), {2, 2}))) {
            const auto order = static_cast<float>(prop->Shown().Order);
            orders = {std::min(orders.Min, order - Margin), std::max(orders.Max, order + Margin)};
        }
    }

    void StepOrder(int by) {
        if (!marker) return;
        // The step starts from the stored order and not from the slider's fill, so it is exactly
        // one even on a very wide span.
        const auto next = static_cast<float>(marker->Placement().SortingOrder + by);
        Set(PropertyOf("SortingOrderSlider"), std::clamp(next, orders.Min, orders.Max));
    }
    void RaiseOrder() { StepOrder(1); }
    void LowerOrder() { StepOrder(-1); }

    void StandAmongProps() {
        if (!marker) return;
        CollectableItemInfo next = marker->Placement();
        next.SortingLayer = SortingLayer::Props;
        next.SortingOrder = OrderAmongProps(Editor(), marker->Collectable().GetRenderersBounds());
        // The layer and the order go into one Change, so a single undo takes back both.
        Change(next);
        Setup(marker);  // the layer's dropdown too
    }

    Range orders;
    std::optional<CollectableItemInfo> spanned;  // the placement for which `orders` was found
};

class MaskSettingsVisualTab : public VisualTab<LevelMaskInfo, MaskProperties> {
public:
    void Describe(Names& names) override {
        VisualTab::Describe(names);
        names("Grid", Grid)("Pick", &MaskSettingsVisualTab::Pick);
        names("Copy", &MaskSettingsVisualTab::Copy)("Remove", &MaskSettingsVisualTab::Remove);
    }

    void Setup(BaseLevelEditorLDElement* element) override {
        VisualTab::Setup(element);
        if (!marker) return;
        // This keeps the shape the mask had at Setup. Pick does not touch it, so ShowShapes can
        // pass both the first shape and the present one.
        firstId = marker->PlacementId();
        ShowShapes();
    }

private:
    void ShowShapes() {
        std::vector<GridElement> elements;
        for (const AssetRef<MaskData>& mask : Config<LevelEditorConfig>().MaskList->Masks) {
            elements.push_back({mask->Id, mask->Icon.Key, "#999999"});
        }
        ShowGrid(Grid, std::move(elements), firstId, marker->PlacementId());
    }

    void Pick(const Act& act) {
        if (!marker) return;
        // Only the id is replaced, so the new shape keeps the mask's scale and angle.
        LevelMaskInfo next = marker->Placement();
        next.Id = Grid[act.Row].Id;
        Change(next);
        ShowShapes();
    }

    void Copy() {
        if (marker) marker->Duplicate();
    }

    void Remove() {
        if (marker) Editor().RemoveMask(*marker);
    }

    List<GridElement> Grid;
    std::string firstId;
};

}  // namespace

std::optional<float> SliderFillFor(Widget slider, float value) {
    const auto* tab = dynamic_cast<const SliderTab*>(slider.Owner());
    // The name is tested before LimitsOf is called, because PropertyOf fails on a widget such as
    // AngleText.
    if (!tab || !slider.Name().ends_with("Slider")) return std::nullopt;
    const Range limits = tab->LimitsOf(slider.Name());
    return InverseLerp(limits.Min, limits.Max, value);
}

void RefineSlider(Widget slider, float value) {
    const std::optional<float> fill = SliderFillFor(slider, value);
    // The tolerance is a part of the whole span. Across 200000 orders, 1e-5 comes to 2, so a value
    // within about two orders of the slider's place is set exactly, and one further off is
    // ignored.
    if (!fill || std::abs(*fill - slider.Fill()) > 1e-5f) return;
    static_cast<SliderTab*>(slider.Owner())->SetSlider(slider.Name(), value);
}

void AddVisualTabs(Registry& registry) {
    registry.AddView<PopupItemSettingsTabVisual>("PopupItemSettingsTabVisual");
    registry.AddView<MaskSettingsVisualTab>("MaskSettingsVisualTab");
}

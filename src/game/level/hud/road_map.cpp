/*
 * Keeps the road's markers in the plain vector `elements` and passes it to the bound list with
 * Show after each change. Init sets how many markers there are, and the other setters work on
 * those.
 */
#include "game/level/hud/road_map.h"

#include "base/records/fields.h"

using enum RoadMapElement::ElementType;

void RoadMapElement::SetMode(ElementType type, const std::string& completedColor) {
    Type = type;
    IsActive = type == Active;
    IsCompleted = type == Completed;
    Color = IsCompleted ? completedColor : IsActive ? "marigold" : "off";
    Ink = IsCompleted ? "white" : IsActive ? "inkDeep" : "offInk";
}

// `Elements` is the bound list and `elements` the data behind it, so a change to the vector needs
// a Show to reach the screen.
void RoadMapLayout::Describe(Names& names) {
    names("Elements", Elements)("Filled", Filled)("MainColor", MainColor)("HasElements", HasElements);
}

void RoadMapLayout::Init(int count, std::string color) {
    MainColor = std::move(color);
    elements.clear();
    for (int i = 0; i < count; ++i) {
        RoadMapElement& element = elements.emplace_back();
        element.Number = std::to_string(i + 1);
        element.SetMode(Uncompleted, MainColor);
    }
    HasElements = count > 0;
    Filled = 0;
    Elements.Show(elements);
}

// With a count of 0 this empties the list, clears HasElements and Filled, and keeps the colour.
void RoadMapLayout::DestroyElements() { Init(0, MainColor); }

void RoadMapLayout::SetActiveElementIndex(int index, float wayToNext) {
    const int count = static_cast<int>(elements.size());
    for (int i = 0; i < count; ++i) {
        elements[i].SetMode(i < index ? Completed : i == index ? Active : Uncompleted, MainColor);
    }
    // The markers stand in the middle of equal cells.
    if (index >= 0 && index < count)
        Filled = (static_cast<float>(index) + 0.5f + wayToNext) / static_cast<float>(count);
    Elements.Show(elements);
}

void RoadMapLayout::SetMilestoneAmount(int index, int amount, std::string number) {
    // Throws if there is no marker at `index`, so Init must come first. An amount of 0 or less
    // keeps the earlier one.
    RoadMapElement& element = elements.at(index);
    if (amount > 0) element.MilestoneAmount = amount;
    element.Number = std::move(number);
    Elements.Show(elements);
}

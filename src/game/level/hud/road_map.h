// A horizontal road of markers with a line that fills up to the current one: an event's levels, or a month's
// milestones. Its owner drives it, as Part<RoadMapLayout>() or through a derived class.
#pragma once

#include <string>
#include <vector>

#include "ui/views/ui_view.h"

struct RoadMapElement {
    enum class ElementType { Completed, Active, Uncompleted };

    ElementType Type = ElementType::Uncompleted;
    std::string Number;      // written on the marker
    std::string Color, Ink;  // of the marker in its state, and of what is written on it
    bool IsActive = false, IsCompleted = false;
    int MilestoneAmount = 0;  // a month's marker shows "Win N" below it if this is above 0

    void SetMode(ElementType type, const std::string& completedColor);
};

class RoadMapLayout : public UiView {
public:
    void Describe(Names& names) override;

    // Replaces the markers by pending ones. The colour is the theme's name for one, or "#RRGGBB".
    void Init(int count, std::string color);
    void DestroyElements();

    // An index past the last marker completes them all and leaves the line as it was. `wayToNext`, from 0 to 1, extends
    // the line towards the next marker.
    void SetActiveElementIndex(int index, float wayToNext = 0);
    void SetMilestoneAmount(int index, int amount, std::string number);

    const std::vector<RoadMapElement>& Markers() const { return elements; }
    float FilledShare() const { return Filled; }

private:
    List<RoadMapElement> Elements;
    Value<float> Filled;
    Value<std::string> MainColor{"lagoon"};
    Value<bool> HasElements{false};
    std::vector<RoadMapElement> elements;
};

template <class F>
void Fields(F& f, RoadMapElement& e) {
    f("Number", e.Number);
    f("Color", e.Color);
    f("Ink", e.Ink);
    f("IsActive", e.IsActive);
    f("IsCompleted", e.IsCompleted);
    f("MilestoneAmount", e.MilestoneAmount);
}

// The Journey tab: a card for each restaurant, with a node for each of its days.
#pragma once

#include <string>

#include "ui/views/ui_view.h"

class Registry;

// One star of a day, on a node or in the day's result. The tooltip is optional.
class JourneyStarView : public UiView {
public:
    void Describe(Names& names) override;
    void Setup(bool fill, const std::string& toolTipText, bool punchScale);

private:
    void OnClickToolTip();

    Value<bool> IsFilled;
    Value<std::string> ToolTipTxt;
    bool isToolTipOpen = false;
    Scope animations{"star", Life};
};

void RegisterJourneyTab(Registry& registry);

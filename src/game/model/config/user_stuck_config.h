// The hint for a player who has found nothing for a while. A section of content/config/Trovara.json.
#pragma once

struct UserStuckConfig {
    int StuckUserTestGroup = 0;
    int InactivityTimeToShowHintInSeconds = 0;
    int HintShowTimeInSeconds = 0;
    int PostponeHintTimeInSeconds = 0;
};

template <class F>
void Fields(F& f, UserStuckConfig& c) {
    f("StuckUserTestGroup", c.StuckUserTestGroup).Under("User Stuck").Remote();
    f("InactivityTimeToShowHintInSeconds", c.InactivityTimeToShowHintInSeconds).Remote();
    f("HintShowTimeInSeconds", c.HintShowTimeInSeconds).Remote();
    f("PostponeHintTimeInSeconds", c.PostponeHintTimeInSeconds).Remote();
}

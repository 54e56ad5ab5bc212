// The rewarded video that the list of items offers. A section of content/config/Trovara.json.
#pragma once

// With these defaults both switches are off, so no offer is requested.
struct RvOfferConfig {
    bool RvButtonOnBottomBarEnabled = false;
    // Compared with the offers that already exist or are requested, so 0 permits none after a
    // find.
    int RvButtonOnBottomBarMaxActiveCount = 0;
    int RvButtonBottomBarSeconds = 0;
    // Has an effect only while RvButtonOnBottomBarEnabled is on too.
    bool RvOfferButtonInEventsEnabled = false;
    // Measured from the start of the level by the UTC clock.
    int RvOfferButtonShowAfterXSecondsInEvents = 0;
    int RvOfferButtonTotalActiveSecondsInEvents = 0;
    int TargetIndexForRvOption = 0;
};

template <class F>
void Fields(F& f, RvOfferConfig& c) {
    f("RvButtonOnBottomBarEnabled", c.RvButtonOnBottomBarEnabled).Under("RV Offer on Items List").Remote();
    f("RvButtonOnBottomBarMaxActiveCount", c.RvButtonOnBottomBarMaxActiveCount).Remote();
    f("RvButtonBottomBarSeconds", c.RvButtonBottomBarSeconds).Remote();
    f("RvOfferButtonInEventsEnabled", c.RvOfferButtonInEventsEnabled).Remote();
    f("RvOfferButtonShowAfterXSecondsInEvents", c.RvOfferButtonShowAfterXSecondsInEvents).Remote();
    f("RvOfferButtonTotalActiveSecondsInEvents", c.RvOfferButtonTotalActiveSecondsInEvents).Remote();
    f("TargetIndexForRvOption", c.TargetIndexForRvOption);
}

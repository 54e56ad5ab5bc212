// Where and when the player is offered to remove the ads. A section of content/config/Trovara.json.
#pragma once

// Two groups: the first two switches belong to "NoAds Experiment", the rest to "NoAds Popup".
// Fields names the two headings.
struct NoAdsConfig {
    bool NoAdsGameplay = false;
    bool BetterNoAdsButton = false;

    bool NoAdsPopupEnabled = false;
    int NoAdsPopupShowAfterXItemsCollected = 0;
    int NoAdsPopupShowAfterXInterstitialsShown = 0;
    bool ShouldNoAdsPopupRemindMultipleTimes = false;
    int NoAdsPopupRemindMultipleTimesInterstitialInterval = 0;
};

// Every field is marked Remote, so the whole offer can be tuned without new content. Keep the mark
// when adding a field that should be tuned in the same way.
template <class F>
void Fields(F& f, NoAdsConfig& c) {
    f("NoAdsGameplay", c.NoAdsGameplay).Under("NoAds Experiment").Remote();
    f("BetterNoAdsButton", c.BetterNoAdsButton).Remote();
    f("NoAdsPopupEnabled", c.NoAdsPopupEnabled).Under("NoAds Popup").Remote();
    f("NoAdsPopupShowAfterXItemsCollected", c.NoAdsPopupShowAfterXItemsCollected).Remote();
    f("NoAdsPopupShowAfterXInterstitialsShown", c.NoAdsPopupShowAfterXInterstitialsShown).Remote();
    f("ShouldNoAdsPopupRemindMultipleTimes", c.ShouldNoAdsPopupRemindMultipleTimes).Remote();
    f("NoAdsPopupRemindMultipleTimesInterstitialInterval", c.NoAdsPopupRemindMultipleTimesInterstitialInterval)
        .Remote();
}

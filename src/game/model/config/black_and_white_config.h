// The black-and-white mode. A section of content/config/Trovara.json.
#pragma once

// With the defaults both switches are off and all counts are 0.
struct BlackAndWhiteConfig {
    bool IsBlackAndWhiteMainModeActive = false;
    bool IsBlackAndWhiteMapsStatic = false;
    int BlackAndWhiteUnlockItemCollectCount = 0;
    int BlackAndWhiteSurfacingPopupItemCollectRequirement = 0;
    int BlackAndWhiteSurfacingPopupTotalShowCount = 0;
    int BlackAndWhiteItemCollectCountForExistingUser = 0;
};

// The fields are tied to the JSON by name, so a new member also needs a line here.
template <class F>
void Fields(F& f, BlackAndWhiteConfig& c) {
    f("IsBlackAndWhiteMainModeActive", c.IsBlackAndWhiteMainModeActive).Under("BlackAndWhite").Remote();
    f("IsBlackAndWhiteMapsStatic", c.IsBlackAndWhiteMapsStatic).Remote();
    f("BlackAndWhiteUnlockItemCollectCount", c.BlackAndWhiteUnlockItemCollectCount).Remote();
    f("BlackAndWhiteSurfacingPopupItemCollectRequirement", c.BlackAndWhiteSurfacingPopupItemCollectRequirement)
        .Remote();
    // This count and the next are not marked Remote, unlike the four fields above, so do not
    // expect a remote value to change them.
    f("BlackAndWhiteSurfacingPopupTotalShowCount", c.BlackAndWhiteSurfacingPopupTotalShowCount);
    f("BlackAndWhiteItemCollectCountForExistingUser", c.BlackAndWhiteItemCollectCountForExistingUser);
}

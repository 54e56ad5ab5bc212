// What the player sees of premium maps: their panel, banners, card and popups. content/interface/premium.ui lays them
// out.
#pragma once

#include "base/tasks/task.h"
#include "game/economy/world_cards/level_grid_element.h"
#include "ui/modals/modal_stage_view.h"

struct PremiumMapData;

class UILockProgressView : public UiView {
public:
    void Describe(Names& names) override { names("IsLockActive", IsLockActive)("Progress", Progress); }

    void SetLockActive(bool isActive) { IsLockActive = isActive; }
    void SetNormalizedProgress(float share) { Progress = share; }

private:
    Value<bool> IsLockActive;
    Value<float> Progress;
};

// Presents one premium map. The first line of its template chooses what it shows, by the attributes
// PremiumMapImageTypeToUse, UIUseDescription, UIUseProgressBar, UIUseBuyIAPButton and TrackingLocationID.
class UIPremiumMapInfoView : public UiView {
public:
    void Describe(Names& names) override;

    void UpdateUI(const PremiumMapData* map);
    void SetDiscountLabel(const PremiumMapData& map);  // keeps the old text until the store is ready
    void SetPopUpTitle(bool isTriggered);
    void TryAnimateDiscountTag();

private:
    void OnLinked() override;
    void ShowPurchase(const PremiumMapData& map);
    Task<> CountDown(Scope& scope);
    std::string Attribute(std::string_view name) const;

    const PremiumMapData* shown = nullptr;
    Scope counting{"premium offer"};
    Value<std::string> PremiumMapName, Title, PremiumMapImage, DescriptionText, PremiumItemIcon,
        PremiumItemToUnlockText;
    Value<std::string> DiscountLabel, TimeLeft;
    Value<float> ProgressBar;
    Value<bool> HasDescription, HasProgressBar, IsPurchaseOffered, HasDiscountTag, IsTagPulsing;
};

// The banner of the home screen. Whoever places it calls RefreshUI.
class UIPremiumMapBannerUnlockableView : public UiView {
public:
    void Describe(Names& names) override;
    void RefreshUI(bool isActive, const PremiumMapData* map);

private:
    void OpenMap();

    const PremiumMapData* shown = nullptr;
    Value<bool> IsActive;
};

// Keeps the banner in the Home page's slot up to date.
class PremiumMapHomeBanner : public UiView {
    void OnLinked() override;
};

// Slides in over the map when a premium item was received.
class UIPremiumMapBannerView : public UiView {
    void OnLinked() override;
};

class PremiumLevelGridElement : public HomeLevelGridElement {
public:
    void Describe(Names& names) override;

private:
    void OnLinked() override;
    void RefreshLevelPanel(bool isUnlocked) override;
    void LoadLevel() override;
    void Refuse() override;
};

// Also the class of "EndOfContentPopup".
class PremiumMapIapPopup : public ModalStageView {
    void OnLinked() override;
    void Refresh();
};

class PremiumMapUnlockedPopup : public ModalStageView {
public:
    void Describe(Names& names) override;

private:
    void OnLinked() override;
    void OnShown() override;
    void PlayNow();

    Value<std::string> Text;
};

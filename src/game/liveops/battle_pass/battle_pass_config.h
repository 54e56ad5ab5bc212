// What is authored of a pass: its rules, its levels and its theme.
#pragma once

#include <string>
#include <vector>

#include "base/math/math.h"
#include "base/records/asset_ref.h"
#include "base/records/choice.h"
#include "game/liveops/battle_pass/reward_kinds.h"

class Problems;
class View;
struct Picture;
struct ProductData;

// Entry L of a pass is the step from level L to level L + 1: what it costs, and what it unlocks.
struct BattlePassInstanceLevelConfiguration {
    int LevelUpCost = 1;
    Choice<IBattlePassRewardConfiguration> FreeBattlePassRewardConfiguration, PremiumBattlePassRewardConfiguration;
};

struct BattlePassSettingsConfiguration {
    std::string EventId;
    std::vector<BattlePassInstanceLevelConfiguration> BattlePassInstanceLevelConfigurations;

    int RewardsLevelCount() const { return static_cast<int>(BattlePassInstanceLevelConfigurations.size()); }
    int GetLevelUpCost(int levelIndex) const {
        return BattlePassInstanceLevelConfigurations.at(levelIndex).LevelUpCost;
    }
};

// A local notification that is scheduled when the pass starts.
struct BattlePassNotifications {
    std::string TrackingID;
    int ID = 0;
    std::string TitleKey, BodyKey;
    float DeliveryTimeInHours = 0;  // after the start, or before the end
    bool TimeIsCalculatedBySubtractingToTheEndDate = false;
    bool IsRelatedToTheLastChance = false;    // the end is that of the last chance
    float CancelIfPlayerOpensAppInHours = 0;  // above 0: a player who returns later than this does not get it
    bool CancelIfPlayerPurchasesInApp = false;
};

struct BattlePassThemeConfiguration {
    virtual ~BattlePassThemeConfiguration() = default;

    std::vector<Choice<BattlePassRewardData>> RewardsData;  // one for each kind of reward in use
    AssetRef<View> RewardsRowViewTemplate, LastRewardRowViewTemplate;
    bool OverrideLastRewardRowView = false;
    std::string EarnMoreTokensKey = "BattlePass.Notifications.EarnMoreTokens";
    std::string AlreadyClaimedKey = "BattlePass.Notifications.AlreadyClaimed";
    std::string UnavailableKey = "BattlePass.Notifications.RewardUnavailable";
    std::string GoldenTicketLockedRewardKey = "BattlePass.Notifications.GoldenTicketLocked";

    bool NotificationsEnabled = true;
    std::vector<BattlePassNotifications> NotificationsList;

    AssetRef<Picture> TokensSprite;
    AssetRef<Picture> TokensSpriteAsset;  // the small token that stands beside a text
    Color TokensLevelProgressColor{1, 1, 1, 1};
    bool TutorialEnabled = true;
    int CountdownMinutesTillUrgency = 59;
    bool ShowIntroPopupOnFirstActive = true;

    AssetRef<ProductData> GetAllRewardsIapProduct;
    std::vector<AssetRef<ProductData>> PreviousGetAllRewardsIapProducts;
    bool ShowGetAllRewardsIapSuccessPopup = true;
    AssetRef<View> GetAllRewardsIapSuccessPopupRef;

    AssetRef<ProductData> TokensBoosterIapProduct;

    bool ExtraDurationEnabled = false, ShowExtraDurationPurchasedPopup = false;
    int ExtraDurationSeconds = 0;
    int ExtraDurationCutoffAfterEndSeconds = 0;  // for how long after the end it is offered
    AssetRef<ProductData> ExtraDurationIap;
    AssetRef<View> ExtraDurationPopupRef, ExtraDurationPurchasedPopupRef;

    // Without the ticket on sale, each premium reward costs a rewarded video.
    bool GoldenTicketEnabled = false, ShowGoldenTicketPurchasedPopup = false;
    AssetRef<ProductData> GoldenTicketIap;
    AssetRef<View> GoldenTicketPopupRef, GoldenTicketPurchasedPopupRef;

    // The names of its templates.
    virtual std::string IntroPopup() const { return "BattlePassIntroPopup"; }
    virtual std::string InstructionPopup() const { return "BattlePassInstructionPopup"; }
    virtual std::string MainScreenPopup() const { return "BattlePassMainScreen"; }
    virtual std::string OfferPopup() const { return "BattlePassOfferPopup"; }
    virtual std::string TokensBoosterPopup() const { return "BattlePassTokensBoosterPopup"; }
    virtual std::string ReachedRewardsPopup() const { return "BattlePassReachedRewardsPopup"; }

    std::vector<const ProductData*> Products() const;  // all that are set, also the previous ones
};

// A game derives the configuration of each pass from it, and lists the fields there with their remote keys.
struct IBattlePassConfig {
    virtual ~IBattlePassConfig() = default;

    bool BattlePassEnabled = false;
    int InitialBattlePassLevel = 0;

    bool LastChanceEnabled = false;
    int LastChanceDurationSeconds = 0;  // counted from the end date

    bool TokensBoosterEnabled = false;
    int TokensBoosterMultiplier = 0, TokensBoosterDurationSeconds = 0;

    bool HasLimitedDateRange = false;  // the pass may start only between the two dates
    std::string StartDate, EndDate;    // "MM/dd/yyyy", at midnight
    int DurationSeconds = 0;

    AssetRef<BattlePassThemeConfiguration> ThemeConfig;
    ::BattlePassSettingsConfiguration BattlePassSettingsConfiguration;

    bool ReceiveTokensFromLevelComplete = false;

    bool StartOnCompletedLevels = false;
    int BattlePassStartLevel = 0;  // the threshold of the start conditions
    int BattlePassIntroPopupShowLevelOffset = 0;

    // Read and shown, but without an effect.
    int TokenFromLevelComplete = 0;
};

// For the content check; `file` is that of the configuration.
void CheckBattlePass(const IBattlePassConfig& config, const std::string& file, Problems& problems);

template <class F>
void Fields(F& f, BattlePassInstanceLevelConfiguration& l) {
    f("LevelUpCost", l.LevelUpCost);
    f("FreeBattlePassRewardConfiguration", l.FreeBattlePassRewardConfiguration);
    f("PremiumBattlePassRewardConfiguration", l.PremiumBattlePassRewardConfiguration);
}

template <class F>
void Fields(F& f, BattlePassSettingsConfiguration& s) {
    f("EventId", s.EventId);
    f("BattlePassInstanceLevelConfigurations", s.BattlePassInstanceLevelConfigurations);
}

template <class F>
void Fields(F& f, BattlePassNotifications& n) {
    f("TrackingID", n.TrackingID);
    f("ID", n.ID);
    f("TitleKey", n.TitleKey);
    f("BodyKey", n.BodyKey);
    f("DeliveryTimeInHours", n.DeliveryTimeInHours);
    f("TimeIsCalculatedBySubtractingToTheEndDate", n.TimeIsCalculatedBySubtractingToTheEndDate);
    f("IsRelatedToTheLastChance", n.IsRelatedToTheLastChance);
    f("CancelIfPlayerOpensAppInHours", n.CancelIfPlayerOpensAppInHours);
    f("CancelIfPlayerPurchasesInApp", n.CancelIfPlayerPurchasesInApp);
}

template <class F>
void Fields(F& f, BattlePassThemeConfiguration& t) {
    f("RewardsData", t.RewardsData);
    f("RewardsRowViewTemplate", t.RewardsRowViewTemplate);
    f("OverrideLastRewardRowView", t.OverrideLastRewardRowView);
    f("LastRewardRowViewTemplate", t.LastRewardRowViewTemplate);
    f("EarnMoreTokensKey", t.EarnMoreTokensKey);
    f("AlreadyClaimedKey", t.AlreadyClaimedKey);
    f("UnavailableKey", t.UnavailableKey);
    f("NotificationsEnabled", t.NotificationsEnabled);
    f("NotificationsList", t.NotificationsList);
    f("GetAllRewardsIapProduct", t.GetAllRewardsIapProduct);
    f("PreviousGetAllRewardsIapProducts", t.PreviousGetAllRewardsIapProducts);
    f("ShowGetAllRewardsIapSuccessPopup", t.ShowGetAllRewardsIapSuccessPopup);
    f("GetAllRewardsIapSuccessPopupRef", t.GetAllRewardsIapSuccessPopupRef);
    f("TokensBoosterIapProduct", t.TokensBoosterIapProduct);
    f("TokensSprite", t.TokensSprite);
    f("TokensSpriteAsset", t.TokensSpriteAsset);
    f("TokensLevelProgressColor", t.TokensLevelProgressColor);
    f("TutorialEnabled", t.TutorialEnabled);
    f("CountdownMinutesTillUrgency", t.CountdownMinutesTillUrgency);
    f("ShowIntroPopupOnFirstActive", t.ShowIntroPopupOnFirstActive);
    f("ExtraDurationEnabled", t.ExtraDurationEnabled);
    f("ExtraDurationSeconds", t.ExtraDurationSeconds);
    f("ExtraDurationCutoffAfterEndSeconds", t.ExtraDurationCutoffAfterEndSeconds);
    f("ExtraDurationPopupRef", t.ExtraDurationPopupRef);
    f("ExtraDurationIap", t.ExtraDurationIap);
    f("ShowExtraDurationPurchasedPopup", t.ShowExtraDurationPurchasedPopup);
    f("ExtraDurationPurchasedPopupRef", t.ExtraDurationPurchasedPopupRef);
    f("GoldenTicketEnabled", t.GoldenTicketEnabled);
    f("GoldenTicketPopupRef", t.GoldenTicketPopupRef);
    f("GoldenTicketIap", t.GoldenTicketIap);
    f("ShowGoldenTicketPurchasedPopup", t.ShowGoldenTicketPurchasedPopup);
    f("GoldenTicketPurchasedPopupRef", t.GoldenTicketPurchasedPopupRef);
    f("GoldenTicketLockedRewardKey", t.GoldenTicketLockedRewardKey);
}

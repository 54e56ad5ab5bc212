// Offers with a date, such as Black Friday. One starts at a find, once, and runs until its date's period ends or its
// pack is bought. The dates are in the device's local time.
#pragma once

#include <optional>
#include <vector>

#include "ecs/feature.h"
#include "game/economy/offers/offer_pack.h"
#include "game/model/modes/game_mode.h"

struct TimeLimitedOfferConfigData : OfferPackData {
    Color BackgroundColor{1, 1, 1, 1}, TextColor{0, 0, 0, 1};
};

struct TimeLimitedOfferData {
    virtual ~TimeLimitedOfferData() = default;

    std::string Id;
    AssetRef<TimeLimitedOfferConfigData> OfferConfig;
    BoolRcValueReference IsEnabled = false;
    IntRcValueReference Duration = 0;  // seconds

    virtual std::optional<DateTime> TryGetExpireDate() const = 0;
    virtual bool IsActiveAndRunning() const;
    virtual bool CheckIfNeedsToBeActivated() const = 0;
    bool IsCompleted() const;
    bool IsBought() const;
};

// It can start before its start date, which only fixes its end.
struct TimeLimitedOfferBlackFridayData : TimeLimitedOfferData {
    IntRcValueReference TotalRequiredItemCollected = 0;
    StringRcValueReference StartDateRequirement;  // day first: "24/11/2028 00:00"

    std::optional<DateTime> TryGetExpireDate() const override;
    bool IsActiveAndRunning() const override;
    bool CheckIfNeedsToBeActivated() const override;

private:
    mutable std::optional<DateTime> startCacheDate;  // a later change of the date takes effect in the next run
};

// content/config/TrovaraTimeLimitedOffer.json. The offers refer to its remote values by their keys.
struct TrovaraTimeLimitedOfferConfig {
    std::vector<AssetRef<TimeLimitedOfferData>> TimeLimitedOffers;
    bool IsBlackFridayActive = false;
    std::string BlackFridayStartDate;
    int BlackFridayDuration = 0, BlackFridayCollectedItemCount = 0;
    std::vector<GameMode> GameModesWithOfferButton;
};

struct EnabledTimeLimitedOffers {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "EnabledTimeLimitedOffers", .Unique = true};
    std::vector<const TimeLimitedOfferData*> Value;
};

// One entity for each running offer.
struct ActiveTimeLimitedOffer {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "ActiveTimeLimitedOffer", .Events = {{On::Added, 4}, {On::Removed, 5}}};
    std::string Id;
    DateTime ActiveUntil;
};

struct TimeLimitedOfferMenuButton {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "TimeLimitedOfferMenuButton", .Events = {{On::Added, 251}, {On::Removed, 252}}};
    std::string Id;
};

namespace TimeLimitedOfferService {

std::vector<const TimeLimitedOfferData*> GetAllActiveTimeLimitedOffers();  // those that are enabled
std::vector<const TimeLimitedOfferData*> GetAllActiveAndRunningTimeLimitedOffers();
const TimeLimitedOfferData* TryGetTimeLimitedOfferWithId(std::string_view id);
std::optional<TimeSpan> TimeLeft(const TimeLimitedOfferData& offer);  // nothing unless it runs
void StopTimeLimitedOffer(const std::string& id);
void ShowTimeLimitedOfferPopupView(const TimeLimitedOfferData& offer);

}  // namespace TimeLimitedOfferService

// Reads "24/11/2028", with an optional "18:30" or "18:30:00", or a date of the ISO form.
std::optional<DateTime> ParseDayFirst(const std::string& text);

class TimeLimitedOfferFeature : public Feature {
public:
    TimeLimitedOfferFeature();
};

template <class F>
void Fields(F& f, TimeLimitedOfferConfigData& c) {
    Fields(f, static_cast<OfferPackData&>(c));
    f("BackgroundColor", c.BackgroundColor);
    f("TextColor", c.TextColor);
}
template <class F>
void Fields(F& f, TimeLimitedOfferBlackFridayData& d) {
    f("Id", d.Id);
    f("OfferConfig", d.OfferConfig);
    f("IsEnabled", d.IsEnabled);
    f("Duration", d.Duration);
    f("TotalRequiredItemCollected", d.TotalRequiredItemCollected);
    f("StartDateRequirement", d.StartDateRequirement);
}
template <class F>
void Fields(F& f, TrovaraTimeLimitedOfferConfig& c) {
    f("TimeLimitedOffers", c.TimeLimitedOffers);
    f("IsBlackFridayActive", c.IsBlackFridayActive).Remote();
    f("BlackFridayStartDate", c.BlackFridayStartDate).Remote();
    f("BlackFridayDuration", c.BlackFridayDuration).Remote();
    f("BlackFridayCollectedItemCount", c.BlackFridayCollectedItemCount).Remote();
    f("GameModesWithOfferButton", c.GameModesWithOfferButton);
}

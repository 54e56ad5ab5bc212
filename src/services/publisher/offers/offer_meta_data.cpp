/*
 * Builds the request for an offer from three sources: the figures the game passes in, the
 * publisher's stored counters and the offer history. It only reads them and copies the values, so
 * the request does not change when they do later.
 */
#include "services/publisher/offers/offer_meta_data.h"

#include "services/publisher/counters.h"

Orrivant::OfferMetaDataRequest Orrivant::FillOfferMetaDataRequest(const OfferMetaData& metaData,
                                                                  const OfferHistory& history) {
    using namespace MetaDataUtils;
    OfferMetaDataRequest request;
    // The trigger point, currencies, inventory, products and subscription are sent from this copy.
    request.Game = metaData;
    request.Level = {.Current = CurrentLevel.Get(),
                     .LastPlayed = LastLevel.Get(),
                     .State = LastLevelState.Get(),
                     .Status = LastXLevelsFailCount.Get(),
                     .CurrentId = CurrentLevelId.Get(),
                     .LastId = LastLevelId.Get()};
    // The game's totals are repeated here because the Fields function of the statistics reads them
    // from its own Game member. Playtime is not named, so it stays 0 until the caller sets it.
    request.TotalStats = {.Game = metaData.Total,
                          .InterstitialCount = TotalInterstitialCount.Get(),
                          .RewardedCount = TotalRewardedCount.Get(),
                          .LevelStartCount = LevelStartCount.Get(),
                          .LevelCompleteCount = LevelCompleteCount.Get(),
                          .SessionCount = TotalSessionCount.Get(),
                          .AdLtv = TotalAdLtv.Get()};
    // Holds the offers of this session only, while the request's own list below goes back across
    // sessions.
    request.SessionStats = {.Game = metaData.Session,
                            .InterstitialCount = SessionInterstitialCount.Get(),
                            .RewardedCount = SessionRewardedCount.Get(),
                            .LevelStartCount = SessionLevelStartCount.Get(),
                            .LevelCompleteCount = SessionLevelCompleteCount.Get(),
                            .DailySessionCount = DailySessionCount.Get(),
                            .AdLtv = GetSessionAdLtv(),
                            .ListOfOffers = history.GetSessionOfferList(),
                            .FailCount = SessionLevelFailCount.Get(),
                            .RecurringFailCount = SessionLevelRecurringFailCount.Get()};
    request.Offers = history.GetOfferList();
    request.FirstOfferTimestamps = history.GetFirstOfferTimestamps();
    request.PurchasedOffers = history.GetPurchasedOffers();
    request.OfferCounts = history.GetOfferCounts();
    return request;
}

/*
 * Tracks each request to rate, then either asks the store for its own review dialog or opens the
 * store page. Only the organic path sets the stored flag that IsAppRated reads; a request by the
 * player leaves it as it is.
 */
#include "ui/rating/app_rating.h"

#include "app/tracking/tracking.h"
#include "engine/device/device.h"
#include "engine/store/store.h"
#include "engine/store/values.h"
#include "ui/loading/async_loading.h"

static constexpr std::string_view RatedKey = "Fendral.AppRating.IsAppRated";

static void Track(std::string trigger) {
    The<Tracking>().TrackEvent("TrackRate: " + trigger, "rate", {{"trigger", trigger}});
}

Task<> AppRatingService::RateOrganically(Scope& scope, std::string trigger, bool doStoreFallback) {
    Track(std::move(trigger));
    if (The<Device>().HasStorePage) {
        // The overlay lives until the end of this block, so it covers the wait for the store's
        // reply and is gone before the flag is set.
        const LoadingOverlay overlay{{.IsCancelable = true}};
        if (!co_await The<Device>().Ask(scope, Party::Store, "a review") && doStoreFallback) UpdateApp();
    }
    SetFlag(The<Store>(), RatedKey, true);
}

bool AppRatingService::IsAppRated() const { return GetFlag(The<Store>(), RatedKey); }

void AppRatingService::RateUserInitiated(std::string trigger) {
    Track(std::move(trigger));
    UpdateApp();
}

void AppRatingService::UpdateApp() {
    Device& phone = The<Device>();
    phone.OpenLink("market://details?id=" + std::string(phone.App.Identifier));
}

/*
 * Runs organic rating against a simulated device whose store reply is chosen for each case, with
 * and without the fallback and the store. It checks the state once right after the call and again
 * after the reply, then lets the player ask for the store page directly.
 */
#include "ui/rating/app_rating.h"

#include <gtest/gtest.h>

#include "app/tracking/tracking.h"
#include "base/files/temporary_folder.h"
#include "ecs/contexts.h"
#include "engine/device/device.h"
#include "engine/store/store.h"
#include "ui/loading/async_loading.h"

namespace {

using Lines = std::vector<std::string>;

TEST(AppRating, TheStoreAsksOrItsPageOpens) {
    struct Case {
        Reply reply;
        bool doStoreFallback;
        Lines journal;
        bool hasStore = true;
    };
    const std::string page = "open market://details?id=com.vantide.trovara";
    // The last case has no store, so its reply is never asked for and the journal stays empty.
    const Case cases[] = {
        {Reply::Yes, true, {"asked Store for a review: yes"}},
        {Reply::No, true, {"asked Store for a review: no", page}},
        {Reply::No, false, {"asked Store for a review: no"}},
        {Reply::Yes, true, {}, false},
    };
    for (const Case& c : cases) {
        // A new folder for each case keeps the rated flag of one case from reaching the next.
        const TemporaryFolder folder;
        Provided<Clock> clock;
        Provided<Tasks> tasks{clock};
        Provided<Journal> journal;
        Provided<Device> device{journal, false};
        const Provided<Store> store{folder.Path};
        const Provided<Tracking> tracking;
        const Contexts contexts;
        Scope scope("test");
        AppRatingService service;

        device.HasStorePage = c.hasStore;
        device.Replies[Party::Store] = c.reply;
        const Task<> rated = service.RateOrganically(scope, "area_2_unlocked", c.doStoreFallback);
        // The task runs up to its first wait within the call itself, so the overlay is already
        // there. Without a store nothing is awaited, and the flag is set by the time the call
        // returns.
        EXPECT_EQ(The<AppContext>().Has<AsyncLoading>(), c.hasStore);
        EXPECT_EQ(service.IsAppRated(), !c.hasStore);
        clock.Advance(1);
        tasks.RunTurn();
        EXPECT_FALSE(rated.IsRunning());
        EXPECT_FALSE(The<AppContext>().Has<AsyncLoading>());
        // A new service sees the flag too, because it is kept in the store and not in the object.
        EXPECT_TRUE(AppRatingService().IsAppRated());
        EXPECT_EQ(journal.Lines(), c.journal);

        service.RateUserInitiated("settings_menu");
        EXPECT_EQ(journal.Lines().back(), page);
    }
}

}  // namespace

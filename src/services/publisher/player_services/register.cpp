/*
 * Makes the publisher's services reachable for a tester. It registers the offer screen, a print of
 * the storage's state and two debug pages. The options of the first page act on the sample game or
 * directly on a service, and they look their target up when they run, so building the page needs
 * none of these objects. Long tasks are started and forgotten, which lets the panel go on at once.
 */
#include "services/publisher/player_services/register.h"

#include "app/debug/debug_page.h"
#include "app/startup/registry.h"
#include "services/publisher/offers/offer_screen.h"
#include "services/publisher/platform_bridge.h"
#include "services/publisher/player_services/player_services.h"
#include "services/publisher/player_services/retry_sample.h"

namespace {

// The model is null until it is loaded.
std::string PrintStorage() {
    const OrrivantStorageManager& storage = The<OrrivantStorageManager>();
    // Doubled braces stand for single ones in the format, so a storage that is not loaded prints
    // as {"version":3,"model":null,"collectibles":0}.
    return fmt::format(R"({{"version":{},"model":{},"collectibles":{}}})", storage.Snapshot().Version,
                       storage.IsStorageLoaded() ? WriteJson(The<SampleGame>().Model) : "null",
                       storage.GetPendingCollectiblesCount());
}

// Runs with the text that the tester types in.
DebugOption TextOption(const char* name, void (SampleGame::*run)(const std::string&)) {
    return {.Name = name,
            .Value = {[] { return std::string(); }, [run](const std::string& text) { (The<SampleGame>().*run)(text); }},
            .ClosesPanel = true};
}

void AskForAgeRange() {
    AgeRangeManager& ageRange = The<AgeRangeManager>();
    // During the cooldown no request is made, and the skipped event is sent in its place.
    ageRange.IsUnavailableCooldownActive() ? ageRange.SendAgeRangeSkippedEvent() : ageRange.RequestAgeRange();
}

std::string AgeRangeText() {
    const AgeRangeManager& ageRange = The<AgeRangeManager>();
    // A request that is done but has no result shows as "failed", which keeps it apart from one
    // that is still open.
    return ageRange.IsRequestDone() ? ageRange.LastResult().value_or("failed") : "not received";
}

DebugPage PlayerServicesPage() {
    return {"Publisher",
            {{.Name = "Load storage", .Run = [] { The<SampleGame>().LoadStorage(true); }, .ClosesPanel = true},
             {.Name = "Load storage without popups", .Run = [] { The<SampleGame>().LoadStorage(false); }},
             {.Name = "Add level", .Run = [] { ++The<SampleGame>().Model.Level; }},
             {.Name = "Save storage", .Run = [] { The<OrrivantStorageManager>().SaveStorage(); }},
             {.Name = "Claim collectible", .Run = [] { The<OrrivantStorageManager>().ClaimNextCollectible(); }},
             {.Name = "Storage test", .Run = [] { The<SampleGame>().StorageTest().Forget(); }, .ClosesPanel = true},
             TextOption("Ask for offer", &SampleGame::AskForOffer),
             {.Name = "Delete offer pictures",
              .Run = [] { The<OrrivantLiveOpsManager>().Assets().DeleteAllAssets().Forget(); }},
             {.Name = "Open web store", .Run = [] { The<SampleGame>().OpenWebStore(); }},
             TextOption("Buy on the web", &SampleGame::BuyOnTheWeb),
             // On the desktop the checkout opens in a browser, which cannot tell the game that it was closed.
             {.Name = "Close web view", .Run = [] { The<OrrivantAndroid>().Receive("OnWebViewClosed", "user"); }},
             {.Name = "Ask for age range", .Run = AskForAgeRange},
             {.Name = "Age range", .Value = AgeRangeText}}};
}

}  // namespace

void RegisterPlayerServices(Registry& registry) {
    registry.AddView<OfferScreen>(OfferScreen::Template);
    registry.AddPrint("storage", PrintStorage);
    registry.AddDebugPage(PlayerServicesPage);
    registry.AddDebugPage(RetrySample);
}

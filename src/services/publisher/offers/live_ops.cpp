/*
 * Runs an offer from the game's question to the closed screen. A request asks the server; if the
 * answer is to be shown, it is stored and announced through the core's OnOfferUIFetched, which
 * leads back to DisplayOfferUI. That fills the texts, builds the screen and connects its buttons.
 * Taps go to the listener, and closing by the player or by the game ends in RemoveScreen.
 * Separately, the pictures and purchase options are fetched once the core's opening response is
 * used, and the listener hears when both are ready.
 */
#include "services/publisher/offers/live_ops.h"

#include "engine/canvas/interface.h"
#include "services/publisher/device_facts.h"
#include "services/publisher/offers/offer_screen.h"
#include "services/publisher/orrivant.h"
#include "services/publisher/orrivant_core.h"
#include "services/publisher/orrivant_log.h"

using namespace Orrivant;

namespace {

constexpr std::string_view Filter = "LIVEOPS-ORRIVANT", UiFilter = "OFFERUI", ReadyFilter = "OFFEUI";

// Asked anew at each use and false by default, so nothing is requested until the remote value
// turns the tool on.
bool IsToolEnabled() { return The<RemoteValues>().Get("live_ops_tool_enabled", false); }

void SendOfferEvent(std::string_view type, const OfferParameters& offer, std::string_view closeReason = {}) {
    Event(type, The<MonitoringUtils>().GetCurrentLevel().Level,
          Params()
              .Set("userSegment", offer.UserSegment)
              .Set("iapItemName", offer.IapItemName)
              .Set(offer.OfferName, offer.TriggerPoint)
              .Set("closeReason", closeReason));
}

// The template writes a line break as a backslash and an n.
std::string WithLineBreaks(std::string text) {
    // Two characters become one, and the search goes on from the same place: the eight characters
    // of Buy\nnow become seven.
    for (std::size_t at = 0; (at = text.find("\\n", at)) != std::string::npos;) text.replace(at, 2, "\n");
    return text;
}

}  // namespace

OrrivantLiveOpsManager::OrrivantLiveOpsManager(Engine& engine, OrrivantCore& core)
    : core(core), assets(engine), canvas(The<Interface>(), {.Name = "DynamicCanvas", .Order = 1000}) {
    // The handlers use this object, so they are bound to life. It is the last member and is thus
    // destroyed first, while the others still exist.
    core.OnOpenResponseUsed.Connect(life, [this] { RetrieveOfferAssetUrls(life).Forget(); });
    core.OnOfferUIFetched.Connect(life, [this] { DisplayOfferUI(); });
    OnDismissOfferUI.Connect(life, [this] { RemoveScreen(); });
    OnOfferClosed.Connect(life, [this] { EnablePurchaseButtons(); });
    core.OnRealSessionStarted.Connect(life, [this] { history.StartRealSession(); });
    The<OrrivantAndroid>().Callback("ReceiveLocalizedPrice").Connect(life, [this](const std::string& prices) {
        ReceiveLocalizedPrice(prices);
    });
}

// --- Getting ready

void OrrivantLiveOpsManager::SetOfferListener(IOfferListener* listener) {
    offerListener = listener;
    // A listener set after everything has arrived would otherwise miss the news.
    TriggerLiveOpsReady();
}

void OrrivantLiveOpsManager::TriggerLiveOpsReady() const {
    // Called from each place that can complete the set, in whichever order they come. Once all
    // three hold, a further call, such as for new prices, notifies the listener again.
    if (offerListener && isOfferAssetsReady && isOfferProductsReady) offerListener->OnLiveOpsReady();
}

Task<> OrrivantLiveOpsManager::RetrieveOfferAssetUrls(Scope& scope) {
    OrrivantLog::Log(Filter, "RetrieveOfferAssetUrls is Called");
    if (!IsToolEnabled()) co_return;
    const auto response = co_await core.Post<OfferUiUrls>(scope, Endpoint::OfferAssets, BaseData{});
    if (!response.Data) co_return OrrivantLog::Log(UiFilter, "Could not retrieve URL's: " + response.ErrorMessage);

    assets.SetPurchaseOptions(response.Data->PurchaseOptions);
    // Options in this answer are enough to sell from; without them, readiness waits for
    // ReceiveLocalizedPrice. The listener is not told yet, as the pictures are still to come.
    if (!response.Data->PurchaseOptions.empty()) isOfferProductsReady = true;
    co_await assets.DownloadAndCacheOfferAssets(*response.Data);
    isOfferAssetsReady = true;
    OrrivantLog::Log(ReadyFilter, "Offer assets ready.");
    TriggerLiveOpsReady();
}

void OrrivantLiveOpsManager::ReceiveLocalizedPrice(const std::string& concatenatedPrices) {
    OrrivantLog::Log(Filter, "ReceiveLocalizedPrice is Called");
    OrrivantLog::Log(Filter, concatenatedPrices);
    // Stored before the listener is told, so that it finds the prices in place.
    assets.AddLocalizedPrices(concatenatedPrices);
    isOfferProductsReady = true;
    OrrivantLog::Log(ReadyFilter, "Offer products ready.");
    TriggerLiveOpsReady();
}

// --- Asking

void OrrivantLiveOpsManager::IsOfferEligibleToShow(OfferMetaData metaData, Callback callback) {
    // Checked before the tool's switch, so a missing callback shows up even while the tool is off.
    if (!callback) Fail<ArgumentError>("IsOfferEligibleToShow callback cannot be null!");
    if (!IsToolEnabled()) return OrrivantLog::Log("<OFFER>", "Live-Ops Tool Disabled");
    OrrivantLog::Log("OFFER", "Checking offer eligibility: " + metaData.TriggerPoint);
    OfferGenerateRequest(life, std::move(metaData), std::move(callback)).Forget();
}

Task<> OrrivantLiveOpsManager::OfferGenerateRequest(Scope& scope, OfferMetaData metaData, Callback callback) {
    OrrivantLog::Log(Filter, "OfferGenerateRequest is Called");
    OfferMetaDataRequest request = FillOfferMetaDataRequest(metaData, history);
    // A clock set back during the session would give a negative time, which counts as 0. The total
    // then equals TimeSpend().
    request.SessionStats.Playtime = std::max<std::int64_t>(Timestamp() - core.RealSessionId(), 0);
    request.TotalStats.Playtime = core.TimeSpend() + request.SessionStats.Playtime;

    const float timeOut = The<RemoteValues>().Get("offer_time_out", 3.0f);
    const auto response = co_await core.Post<Offer>(scope, Endpoint::Offers, std::move(request), {.TimeOut = timeOut});
    if (response.IsError()) co_return callback(nullptr);
    if (!response.Data) co_return;
    // Also called for an offer that is not to be shown. The pointer leads into this coroutine's
    // response, so the callback must copy what it wants to keep. GetCurrentOfferResponse still
    // gives the previous offer at this point.
    callback(&*response.Data);
    if (!response.Data->Show) co_return;
    // The offer, its trigger point and its fields must all be stored before the signal, because
    // DisplayOfferUI reads them.
    currentOfferResponse = response.Data;
    responseTriggerPoint = metaData.TriggerPoint;
    SetTemplateFields(*response.Data);
    core.OnOfferUIFetched.Raise();
}

void OrrivantLiveOpsManager::SetTemplateFields(const Offer& offer) {
    if (!offer.TemplateFields) return;
    // With the offer's name in the key, field "title" of offer "starter" is kept as
    // "starter_title". An answer for another offer can thus arrive without changing the fields of
    // the one on the screen.
    for (const auto& [key, value] : *offer.TemplateFields) templateFieldsCache[offer.OfferName + "_" + key] = value;
}

const std::string* OrrivantLiveOpsManager::FindTemplateField(const std::string& componentName) const {
    // Goes by currentOffer and not by the latest response, so currentOffer must be set before
    // FillInTexts runs.
    const auto found = templateFieldsCache.find(currentOffer.OfferName + "_" + componentName);
    return found == templateFieldsCache.end() ? nullptr : &found->second;
}

// --- The screen

void OrrivantLiveOpsManager::DisplayOfferUI() {
    if (!currentOfferResponse) return;
    // The newer response stays stored, but currentOffer and the purchase options still belong to
    // the open screen.
    if (screen) return OrrivantLog::Log(UiFilter, "There is already a shown offer!");
    const Offer& offer = *currentOfferResponse;
    const std::string& triggerPoint = responseTriggerPoint;
    // This also empties IapItemName, to which FillInTexts appends.
    currentOffer = {.UserSegment = offer.Segment, .OfferName = offer.OfferName, .TriggerPoint = triggerPoint};
    currentPurchaseOptions.clear();

    try {
        const OfferUIData design = FillInTexts(offer);
        screen = &canvas.Make<OfferScreen>(OfferScreen::Template);
        screen->CreateComponents(design, assets);
    } catch (const std::exception& error) {
        OrrivantLog::Log(
            UiFilter, fmt::format("UI Couldn't be shown in trigger point: {} Reason: {}", triggerPoint, error.what()));
        Event("offerui_not_shown", -1, Params().Set("error", error.what()).Set("trigger_point", triggerPoint));
        // FillInTexts fails before there is a screen, CreateComponents after it. A half-built
        // screen is removed here, or it would block later offers.
        if (screen) canvas.End(*std::exchange(screen, nullptr));
        return;
    }
    screen->OnPurchaseTapped.Connect(life, [this](const std::string& name) { PurchaseAction(name); });
    screen->OnCloseTapped.Connect(life, [this] { CloseAction(); });
    if (offerListener) offerListener->OnLiveOpsOfferShown(currentPurchaseOptions);
    OfferShownEvent(offer);
}

// Returns the offer's design with its final texts, and notes the purchase options whose prices it shows. Throws if the
// offer cannot be shown.
OfferUIData OrrivantLiveOpsManager::FillInTexts(const Offer& offer) {
    // An offer without a template gets a default design, which must still pass the container test
    // below.
    OfferUIData design = offer.Template.value_or(OfferUIData{});
    if (!(design.Container.Width >= 1 && design.Container.Height >= 1)) Fail("The template has no container.");

    for (ComponentData& component : design.Components) {
        if (component.Type != "text") continue;
        const std::string* const field = FindTemplateField(component.Name);
        if (!field) Fail("Dynamic field is missing: {}", component.Name);
        const std::string& value = *field;

        if (component.Name.find("@price") != std::string::npos) {
            // For a price, the field holds the name of a purchase option instead of a text.
            // Options "a" and "b" give the item name "a, b".
            currentOffer.IapItemName += (currentOffer.IapItemName.empty() ? "" : ", ") + value;
            if (const PurchaseOption* option = assets.FindOption(value)) {
                currentPurchaseOptions.push_back(*option);
                component.Characters = assets.PriceOf(*option);
            }
        } else if (!value.empty()) {
            // An empty field keeps the characters of the template.
            component.Characters = value;
        }
        component.Characters = WithLineBreaks(std::move(component.Characters));
    }
    return design;
}

void OrrivantLiveOpsManager::PurchaseAction(const std::string& componentName) {
    if (!screen) return;
    // The field under the button's own component name tells which option it buys.
    const std::string* const optionName = FindTemplateField(componentName);
    const PurchaseOption* const option = optionName ? assets.FindOption(*optionName) : nullptr;
    if (!option) return OrrivantLog::LogError(UiFilter, "There is no purchase option for the button " + componentName);
    // Disabled before the listener is called: it may finish at once and call OfferClosedEvent,
    // which enables them. In the other order they would stay disabled.
    screen->SetPurchaseButtonsEnabled(false);
    if (offerListener) offerListener->OnLiveOpsOfferPurchaseRequested(*option);
}

void OrrivantLiveOpsManager::EnablePurchaseButtons() const {
    // RemoveScreen raises OnOfferClosed after the screen is gone, so there may be none here.
    if (screen) screen->SetPurchaseButtonsEnabled(true);
}

void OrrivantLiveOpsManager::CloseAction() {
    // Told here and not in RemoveScreen, so that a dismissal by the game does not come back to the
    // listener as one by the player.
    if (screen && offerListener) offerListener->OnLiveOpsOfferDismissed(currentPurchaseOptions);
    RemoveScreen();
}

// Goes through the signal, so other listeners hear of it too; the constructor connected
// RemoveScreen to it.
void OrrivantLiveOpsManager::DismissOfferUI() { OnDismissOfferUI.Raise(); }

void OrrivantLiveOpsManager::RemoveScreen() {
    if (!screen) return OrrivantLog::LogError(UiFilter, "No canvas to destroy.");
    canvas.End(*std::exchange(screen, nullptr));  // first, because a listener of the event may dismiss it again
    // currentOffer is kept after the screen is gone, so CurrentOffer still describes it for a
    // later purchase event.
    OfferClosedEvent(currentOffer);
}

// --- Events

void OrrivantLiveOpsManager::OfferShownEvent(const Offer& offer) {
    // Recorded once the screen is up, so an offer that failed to display is not in the history
    // that later requests are filled from.
    history.AddOffer(offer);
    history.AddFirstOffer(offer, currentOffer.TriggerPoint);
    SendOfferEvent("orrivant_offer_shown", currentOffer);
}

void OrrivantLiveOpsManager::OfferAcceptedEvent(const OfferParameters& offer) {
    // Notes the purchase and reports it, but leaves the screen open; the game closes it with
    // DismissOfferUI.
    history.AddPurchasedOffer(offer.OfferName);
    SendOfferEvent("orrivant_offer_purchased", offer);
}

void OrrivantLiveOpsManager::OfferCanceledEvent(std::string_view closeReason, const OfferParameters& offer) const {
    SendOfferEvent("orrivant_offer_canceled", offer, closeReason);
}

void OrrivantLiveOpsManager::OfferClosedEvent(const OfferParameters& offer) {
    SendOfferEvent("orrivant_offer_closed", offer);
    // Enables the buttons through the handler connected in the constructor. The screen itself is
    // not removed here.
    OnOfferClosed.Raise();
}

/*
 * Plays the part of the mediation SDK on the desktop and writes what happens to the journal. Load
 * runs a simulated auction and keeps the resulting ad in the unit's entry; Show takes it out
 * again, plays a TestAd and raises the format's callbacks in a fixed order. Loads wait until
 * InitializeSdk has finished. The script command `ad-network` fills the table of answers, which
 * both the auction and the showing consult. Banners go their own way: they stay loaded while shown
 * and live on a separate canvas.
 */
#include "services/ads/ad_network_on_desk.h"

#include <fmt/ranges.h>

#include <cmath>

#include "app/config/config.h"
#include "app/hub/app_paused_service.h"
#include "app/startup/registry.h"
#include "engine/device/device.h"
#include "engine/script/script_player.h"
#include "engine/sound/audio.h"
#include "services/ads/ambro_kit.h"
#include "services/ads/banner_room.h"
#include "services/ads/manager/ad_unit_ids.h"
#include "services/publisher/params.h"
#include "services/publisher/parent_publisher.h"

namespace {

// The first is the time of the SDK's start and of a normal load; the second replaces it for loads
// while the device's reply for ads is Later.
constexpr double AnswerSeconds = 0.5, SlowAnswerSeconds = 10;

// InScripts is the name in commands, answers and the journal; InKit is the one that goes out in
// AdInfo::Format.
struct FormatNames {
    std::string_view InScripts, InKit;
};
// Indexed by the value of AdFormat, so the rows must keep the order of that enum, and a new format
// needs a row here.
constexpr FormatNames FormatNameRows[] = {
    {"interstitial", "INTER"}, {"rewarded", "REWARDED"}, {"banner", "BANNER"}, {"app-open", "APPOPEN"}};
const FormatNames& NamesOf(AdFormat format) { return FormatNameRows[static_cast<std::size_t>(format)]; }

// Each name needs a picture "ad-NAME" and a text "@TestAd.NAME", which TestAd::Play puts together.
constexpr std::string_view Creatives[] = {"lemonade", "boots", "cocoa"};

// Turns a configured unit id into the short name that scripts use, the same set SetAnswerCommand
// accepts. Formats other than interstitial and rewarded have one unit, "single", and an id that
// matches nothing gets that name as well.
std::string_view UnitName(AdFormat format, std::string_view id) {
    if (format != AdFormat::Interstitial && format != AdFormat::Rewarded) return "single";
    const FormatUnitIds& ids =
        format == AdFormat::Rewarded ? Config<AdUnitIds>().Rewarded : Config<AdUnitIds>().Interstitial;
    for (const TierUnitIds* tiers : {&ids.Tiers, &ids.TestTiers}) {
        if (id == tiers->High) return "high";
        if (id == tiers->Mid) return "mid";
        if (id == tiers->Normal) return "normal";
    }
    return id == ids.PostbidA ? "a" : id == ids.PostbidB ? "b" : id == ids.PostbidC ? "c" : "single";
}

void Note(std::string_view what, AdFormat format, std::string_view id) {
    The<Journal>().Write("ads: {} {} {}", what, NamesOf(format).InScripts, UnitName(format, id));
}

// Covers the screen and silences the game until it has counted down or is skipped.
class TestAd : public View {
public:
    void Describe(Names& names) override {
        names("Picture", Picture)("Slogan", Slogan)("Seconds", SecondsLeft)("Share", Share);
        names("Skip", &TestAd::Skip)("Visit", &TestAd::Visit);
    }

    // Returns whether it was watched to its end. Time in the background does not count.
    Task<bool> Play(std::string creative) {
        constexpr double Duration = 3;
        Picture = "ad-" + creative;
        Slogan = "@TestAd." + creative;
        The<Audio>().Pause();
        // Silences the game again at each change of the app's pause, so that coming back from the
        // background does not leave its sound playing under the ad.
        The<AppPausedService>().PauseChanged.Connect(Life, [](bool) { The<Audio>().Pause(); });
        for (double played = 0; played < Duration && !isSkipped;) {
            // Rounded up, so the countdown starts at 3 and does not show 0 while the ad still
            // runs: at 2.1 seconds played it reads 1, with a share of 0.7.
            SecondsLeft = static_cast<int>(std::ceil(Duration - played));
            Share = static_cast<float>(played / Duration);
            co_await NextFrame();
            // Unscaled time keeps the ad running when the game's time is slowed or stopped. The
            // cap makes one very long frame, as after a stay in the background, count for no more
            // than LargestDelta.
            played += std::min<double>(The<Clock>().UnscaledDelta(), Clock::LargestDelta);
        }
        The<Audio>().Resume();
        co_return !isSkipped;
    }

    Signal<> Visited;

private:
    // Only sets the flag; the loop in Play sees it at its next check and then cleans up as after a
    // full run.
    void Skip() { isSkipped = true; }
    // A visit does not end the ad: Play goes on counting, and each tap raises the signal again.
    void Visit() { Visited.Raise(); }

    Value<std::string> Picture, Slogan;
    Value<int> SecondsLeft;
    Value<float> Share;
    bool isSkipped = false;
};

// Never bids, so whoever asks has to go on without a header bid. The answer comes a frame later,
// not inside the call.
class HeaderBidderOnDesk : public HeaderBidder {
public:
    void Initialize(std::string_view, const std::vector<std::string>&) override {}
    Task<Bid> RequestBid(Scope&, std::string, int, int) override {
        co_await NextFrame();
        co_return {.IsSuccessful = false, .Text = "no bid"};
    }
};

class ParentPublisherOnDesk : public IQuellmarPublishingOrrivantAdapter {
public:
    void Init() override { Write("started", QuellmarGameId + " " + TemblaUserId); }
    void LogAttributionInitializedEvent() override { Write("attribution", "started"); }
    void LogShowTosEvent() override { Write("terms", "shown"); }
    void LogAcceptTosEvent() override { Write("terms", "accepted"); }
    void LogGameEconomyEvent(const GameEconomyRecord& record) override {
        Write("economy",
              fmt::format("{} {} {} {} {}", record.Source, record.Type, record.Amount, record.Before, record.After));
    }

    void LogAdLoadEvent(std::string_view adUnitId) override { Write("ad load", adUnitId); }
    void LogAdLoadedEvent(std::string_view, const AdInfo& ad) override { Write("ad loaded", ad.CreativeIdentifier); }
    void LogAdLoadedDetailsEvent(std::string_view, AdFormat format, const AdInfo& ad) override {
        Write("ad details", Details(format, ad));
    }
    void LogAdLoadFailedEvent(std::string_view, const ErrorInfo& error) override {
        Write("ad load failed", error.CodeName());
    }
    void LogAdClickEvent(std::string_view, const AdInfo& ad) override { Write("ad click", ad.CreativeIdentifier); }
    void LogAdFailedEvent(std::string_view, const AdInfo&, const ErrorInfo& error) override {
        Write("ad display failed", error.CodeName());
    }
    void LogAdImpressionEvent(std::string_view, AdFormat format, const AdInfo& ad) override {
        Write("ad impression", Details(format, ad));
    }

private:
    static std::string Details(AdFormat format, const AdInfo& ad) {
        return fmt::format("{} {} {} {}", NameOf(format), ad.AdUnitIdentifier, ad.NetworkName, ad.Revenue);
    }
    static void Write(std::string_view what, std::string_view details) {
        The<Journal>().Write("parent publisher: {} {}", what, details);
    }
};

// ad-network FORMAT ANSWER [ECPM] [UNIT]
bool SetAnswerCommand(ScriptCall& call) {
    // Gives the position of a word among the choices and fails the script, listing them, if it is
    // not there.
    const auto indexOf = [&](std::size_t word, std::initializer_list<std::string_view> choices) {
        const std::string listed = fmt::to_string(fmt::join(choices, ", "));
        const auto found = std::ranges::find(choices, call.Word(word, listed));
        if (found == choices.end()) Fail<ScriptError>("'{}' is none of {}", call.Word(word, listed), listed);
        return found - choices.begin();
    };
    // Only checks the word; the position is dropped because answers are stored under the name
    // itself. "board" has no row in FormatNameRows and is used by callers that pass the name to
    // AnswerFor or RunAuction directly.
    indexOf(0, {"interstitial", "rewarded", "banner", "app-open", "board"});
    // The position is cast straight to Kind, so the words must stay in the order of that enum:
    // "no-fill" is at 1, which is NoFill.
    SimulatedAnswer answer{
        static_cast<SimulatedAnswer::Kind>(indexOf(1, {"fill", "no-fill", "fails-to-show", "silent"}))};
    std::size_t next = 2;
    // The price may be left out. In "rewarded fill 4.5 high" the third word is read as the price
    // and the fourth as the unit; in "rewarded no-fill high" the third is no number, so it is left
    // to be read as the unit.
    if (next < call.Count() && FromText(call.Word(next, "the eCPM"), answer.Ecpm)) ++next;
    std::string unit;
    if (next < call.Count()) {
        indexOf(next, {"single", "high", "mid", "normal", "a", "b", "c"});
        unit = call.Word(next, "the unit");
    }
    The<AdNetworkOnDesk>().SetAnswer(call.Word(0, "the format"), unit, answer);
    return true;
}

}  // namespace

// The order matters: each Provide comes after the object it refers to, so it is built later and
// destroyed earlier.
struct AdNetworkOnDesk::Companions {
    HeaderBidderOnDesk Bidder;
    ParentPublisherOnDesk Parent;
    const std::unique_ptr<AmbroKit> Boards = MakeAmbroKitOnDesk();
    Provide<AmbroKit> BoardsHere{*Boards};
    Provide<HeaderBidder> BidderHere{Bidder};
    Provide<IQuellmarPublishingOrrivantAdapter> ParentHere{Parent};
};

// An app-open ad covers the splash screen, but not the publisher's questions.
AdNetworkOnDesk::AdNetworkOnDesk()
    : companions(std::make_unique<Companions>()),
      adCanvas(The<Interface>(), {.Name = "Ads", .Order = 1500}),
      bannerCanvas(The<Interface>(), {.Name = "Banner", .Order = BannerRoom::CanvasOrder + 1}) {}

// Defined here because Companions is incomplete in the header, where unique_ptr could not delete
// it.
AdNetworkOnDesk::~AdNetworkOnDesk() = default;

void AdNetworkOnDesk::SetAnswer(const std::string& format, const std::string& unit, SimulatedAnswer answer) {
    // An answer for the whole format replaces the earlier ones for its units; otherwise AnswerFor
    // would still find those first. An answer set for one unit afterwards takes precedence again.
    if (unit.empty()) std::erase_if(answers, [&](const auto& entry) { return entry.first.first == format; });
    answers[{format, unit}] = answer;
}

SimulatedAnswer AdNetworkOnDesk::AnswerFor(std::string_view format, std::string_view unit) const {
    // Looks for the unit first, then for the whole format. With neither set, the default answer
    // fills at an eCPM of 10.
    for (const std::string_view name : {unit, std::string_view()}) {
        const auto found = answers.find({std::string(format), std::string(name)});
        if (found != answers.end()) return found->second;
    }
    return {};
}

// --- Settings

void AdNetworkOnDesk::SetUserId(std::string_view) { The<Journal>().Write("mediation: the user id is set"); }
void AdNetworkOnDesk::SetDoNotSell(bool doNotSell) { The<Journal>().Write("mediation: do not sell {}", doNotSell); }
void AdNetworkOnDesk::SetHasUserConsent(bool consent) { The<Journal>().Write("mediation: consent {}", consent); }
void AdNetworkOnDesk::ShowMediationDebugger() { The<Journal>().Write("mediation: debugger"); }

void AdNetworkOnDesk::SetSegmentCollection(const std::vector<MediationSegment>& segments) {
    for (const MediationSegment& segment : segments) {
        The<Journal>().Write("mediation: segment {} {}", segment.Id,
                             fmt::to_string(fmt::join(segment.Categories, ",")));
    }
}

void AdNetworkOnDesk::SetExtraParameter(std::string_view key, std::string_view value) {
    The<Journal>().Write("mediation: {}={}", key, value);
}

void AdNetworkOnDesk::SetExtraParameter(AdFormat format, const std::string& unit, std::string_view key,
                                        std::string_view value) {
    // The price floor is the one parameter that matters here; other keys are ignored. It stays
    // with the unit for later loads, and LoadUnit reads it when the auction starts.
    if (key == Config<AdUnitIds>().PriceFloorKey) FromText(value, units[{format, unit}].Floor);
}

void AdNetworkOnDesk::TrackEvent(std::string_view name, const Params& parameters) {
    The<Journal>().Write("mediation: event {} {}", name, parameters.ToString());
}

void AdNetworkOnDesk::InitializeSdk() { Initialize(life).Forget(); }

Task<> AdNetworkOnDesk::Initialize(Scope&) {
    co_await Seconds(AnswerSeconds, Time::Real);
    // Set before the signal, so a Load made by one of its handlers finds the network ready.
    isInitialized = true;
    SdkInitialized.Raise();
}

// --- Loading

Task<std::optional<double>> AdNetworkOnDesk::RunAuction(Scope&, std::string format, std::string unit, double floor) {
    Device& device = The<Device>();
    const SimulatedAnswer answer = The<AdNetworkOnDesk>().AnswerFor(format, unit);
    // The answer and the reply are fixed when the request is made, so a script that changes them
    // during the wait affects only later loads. The network state is read after the wait, so
    // losing the connection meanwhile makes the load fail.
    const Reply reply = device.Replies[Party::Ads];
    The<Journal>().Write("ads: load {} {}{}", format, unit, floor > 0 ? fmt::format(" floor={:.2f}", floor) : "");
    co_await Seconds(reply == Reply::Later ? SlowAnswerSeconds : AnswerSeconds, Time::Real);

    // The floor may equal the price: at an eCPM of 10, a floor of 10 fills and one of 12 does not.
    // FailsToShow and Silent do fill here, as they take effect only when the ad is to be shown.
    const bool fills = answer.Type != SimulatedAnswer::Kind::NoFill && floor <= answer.Ecpm && reply != Reply::No &&
                       device.Network != NetworkKind::None;
    The<Journal>().Write("ads: {} {} {}", fills ? "loaded" : "failed", format, unit);
    co_return fills ? std::optional(answer.Ecpm) : std::nullopt;
}

void AdNetworkOnDesk::Load(AdFormat format, const std::string& unit) { LoadUnit(life, format, unit).Forget(); }

Task<> AdNetworkOnDesk::LoadUnit(Scope& scope, AdFormat format, std::string id) {
    // The reference is held across the waits below. That works because a std::map does not move
    // its entries and DestroyBanner resets the entry instead of erasing it.
    Unit& unit = units[{format, id}];
    // A second request during a load returns without a signal of its own; the outcome of the first
    // serves both.
    if (std::exchange(unit.IsLoading, true)) co_return;
    co_await Until([this] { return isInitialized; });
    // Taken after the wait for the SDK, so the latency covers the auction alone, about 500 ms for
    // a normal answer.
    const double start = The<Clock>().UnscaledTime();
    const std::optional<double> ecpm = co_await RunAuction(scope, std::string(NamesOf(format).InScripts),
                                                           std::string(UnitName(format, id)), unit.Floor);
    const auto latency = static_cast<int>(std::lround((The<Clock>().UnscaledTime() - start) * 1000));
    // Cleared before the signals, so a handler of LoadFailed or Loaded can start the next load at
    // once. The previous ad stays ready during a load but is dropped here even if the load fails.
    unit.IsLoading = false;
    unit.Loaded.reset();
    if (!ecpm) {
        On(format).LoadFailed.Raise({.AdUnitIdentifier = id,
                                     .Code = ErrorInfo::ErrorCode::NoFill,
                                     .Message = "No fill",
                                     .AdLoadFailureInfo = "No network has an ad at this price",
                                     .LatencyMillis = latency});
        co_return;
    }
    const bool isBanner = format == AdFormat::Banner;
    // An eCPM is the price of a thousand impressions, so 10 gives a revenue of 0.01 for this one.
    // The creatives take turns across all the full-screen formats; a banner does not advance the
    // counter.
    const AdInfo ad{
        .AdUnitIdentifier = id,
        .Format = std::string(NamesOf(format).InKit),
        .NetworkName = "Test network",
        .NetworkPlacement = "test",
        .Placement = isBanner ? bannerPlacement : "",
        .CreativeIdentifier = std::string(isBanner ? "banner" : Creatives[creatives++ % std::size(Creatives)]),
        .Revenue = *ecpm / 1000,
        .RevenuePrecision = "exact",
        .LatencyMillis = latency};
    // Stored before the signal, so IsReady is already true for its handlers and they may call
    // Show.
    unit.Loaded = ad;
    On(format).Loaded.Raise(ad);
}

bool AdNetworkOnDesk::IsReady(AdFormat format, const std::string& unit) const {
    // Uses find, so asking about an unknown unit adds no entry. An ad that is ready can still fail
    // to show, depending on the answer.
    const auto found = units.find({format, unit});
    return found != units.end() && found->second.Loaded;
}

// --- Showing

void AdNetworkOnDesk::Tell(std::string_view what, AdFormat format, const AdInfo& ad,
                           Signal<const AdInfo&> AdCallbacks::* callback) {
    // The journal line comes first, so it stands before anything the handlers write.
    Note(what, format, ad.AdUnitIdentifier);
    (On(format).*callback).Raise(ad);
}

void AdNetworkOnDesk::Show(AdFormat format, const std::string& unit) {
    // Takes the ad out of the unit at once, so one load gives one show; a second call before the
    // next load ends in DisplayFailed.
    ShowUnit(life, format, unit, std::exchange(units[{format, unit}].Loaded, std::nullopt)).Forget();
}

Task<> AdNetworkOnDesk::ShowUnit(Scope&, AdFormat format, std::string id, std::optional<AdInfo> ad) {
    const SimulatedAnswer::Kind answer = AnswerFor(NamesOf(format).InScripts, UnitName(format, id)).Type;
    // Puts the callbacks after the return of Show, so the caller is not called back from within
    // its own call.
    co_await NextFrame();
    // The silent case raises nothing at all, and its ad is used up. Without an ad there is a
    // failure even then.
    if (ad && answer == SimulatedAnswer::Kind::Silent) co_return;
    // A full-screen ad that is already up also makes this one fail, and since Show has taken the
    // ad out, the unit has to load again.
    if (!ad || answer == SimulatedAnswer::Kind::FailsToShow || !showing.empty()) {
        Note("failed", format, id);
        const ErrorInfo error{.AdUnitIdentifier = id, .Message = ad ? "The ad could not be shown" : "No ad is ready"};
        On(format).DisplayFailed.Raise(error, ad.value_or(AdInfo{}));
        co_return;
    }

    showing = NamesOf(format).InScripts;
    TestAd& view = adCanvas.Make<TestAd>("TestAd");
    view.Visited.Connect(view.Life, [this, format, ad] { Tell("clicked", format, *ad, &AdCallbacks::Clicked); });
    Tell("show", format, *ad, &AdCallbacks::Displayed);
    // Paid as soon as it is displayed, so an ad that is skipped has earned its revenue too.
    Tell("paid", format, *ad, &AdCallbacks::RevenuePaid);
    const bool isWatched = co_await view.Play(ad->CreativeIdentifier);
    adCanvas.End(view);
    // Cleared before the last callbacks, so their handlers already see the screen as free.
    showing = {};
    // Raised before Hidden, so whoever waits for the close knows by then whether there was a
    // reward. Skipping gives none.
    if (isWatched && format == AdFormat::Rewarded) On(format).ReceivedReward.Raise(*ad);
    Tell("closed", format, *ad, &AdCallbacks::Hidden);
}

// --- The banner

void AdNetworkOnDesk::CreateBanner(const std::string& unit) { LoadUnit(bannerLife, AdFormat::Banner, unit).Forget(); }

void AdNetworkOnDesk::SetBannerBackgroundColor(const std::string&, Color color) {
    // Kept for the next ShowBanner, which tints the view it makes.
    bannerColor = color;
    The<Journal>().Write("banner on {}", ToText(color));
}

void AdNetworkOnDesk::ShowBanner(const std::string& unit) {
    const std::optional<AdInfo>& ad = units[{AdFormat::Banner, unit}].Loaded;
    // Without an ad, with a banner already up or with any answer but Fill, this returns without a
    // callback. The ad is not taken out of the unit, so after HideBanner it can be shown, and paid
    // for, again.
    if (!ad || bannerView || AnswerFor("banner", "single").Type != SimulatedAnswer::Kind::Fill) return;
    bannerView = &bannerCanvas.Make("TestBanner");
    (*bannerView)["Background"].SetTint(bannerColor);
    (*bannerView)["Banner"].Clicked().Connect(
        bannerView->Life, [this, ad](const Act&) { Tell("clicked", AdFormat::Banner, *ad, &AdCallbacks::Clicked); });
    Note("show", AdFormat::Banner, unit);
    // Runs under life, which DestroyBanner leaves alone, and with its own copy of the ad, since
    // the unit may be reset before the next frame.
    PayForBanner(life, *ad).Forget();
}

Task<> AdNetworkOnDesk::PayForBanner(Scope&, AdInfo ad) {
    co_await NextFrame();
    Tell("paid", AdFormat::Banner, ad, &AdCallbacks::RevenuePaid);
}

void AdNetworkOnDesk::HideBanner(const std::string& unit) {
    if (!bannerView) return;
    // The pointer is cleared before the view ends, so IsBannerVisible is false by then. The unit
    // keeps its ad.
    bannerCanvas.End(*std::exchange(bannerView, nullptr));
    Note("closed", AdFormat::Banner, unit);
}

void AdNetworkOnDesk::DestroyBanner(const std::string& unit) {
    HideBanner(unit);
    bannerLife.Reopen();
    // Resets the floor, the ad and IsLoading together. A load that was stopped halfway would leave
    // IsLoading set, and the next CreateBanner would then return without loading.
    units[{AdFormat::Banner, unit}] = {};
}

// The command reaches the network through The<AdNetworkOnDesk>, so the network must exist by the
// time a script uses it.
void RegisterAdNetworkOnDesk(Registry& registry) {
    registry.AddView<TestAd>();
    registry.AddCommand("ad-network", SetAnswerCommand);
}

/*
 * Shows a panel that plays trailers of other games in turn and, on a visit, reports the interest
 * and opens the store page of the game on show. Refresh is the hub: it runs when the view is
 * enabled and when ads are switched on or off, decides whether there is an offer, and starts the
 * trailer loop and the fly-in. Both run in the scope `playing`, and currentEntry links them to
 * Visit, which takes the entry whose trailer is playing.
 */
#include "game/menu/xpromo/xpromo.h"

#include "app/config/config.h"
#include "app/hub/fendral_service.h"
#include "app/startup/registry.h"
#include "app/tracking/tracking.h"
#include "base/math/random.h"
#include "engine/device/device.h"
#include "engine/network/encoding.h"
#include "engine/tween/tween.h"
#include "services/ads/ad_service.h"
#include "services/analytics/tracking_consent.h"
#include "services/kits/social_kit.h"
#include "services/lifetime_value/lifetime_value.h"
#include "services/publisher/orrivant_core.h"

std::string BuildAttributedXpromoUrl(std::string_view tracker) {
    const Device& device = The<Device>();
    // The service may be absent; the creative is then -1, the same default that RetrieveValue is
    // given.
    const LtvService* ltv = Maybe<LtvService>();
    const std::string url =
        fmt::format("{}/click/{}?campaign=xpromo&adgroup={}_{}&creative={}", The<OrrivantCore>().Settings().ApiHost,
                    EscapeUrl(tracker), EscapeUrl(device.App.Identifier), EscapeUrl(device.App.Version),
                    ltv ? ltv->RetrieveValue(LtvParam::MaxLevel, -1) : -1);
    const std::string& id = The<AdService>().AdvertisingId;
    // The advertising id goes into the address only with consent to attribution. Without an id or
    // consent, the device type and system name take its place.
    if (!id.empty() && The<TrackingConsent>().IsOptedIn(ConsentPurpose::Attribution)) {
        return fmt::format("{}&device_adid={}", url, EscapeUrl(id));
    }
    return fmt::format("{}&device_type=Handheld&os_name={}", url, EscapeUrl(device.System));
}

namespace {

// The store page opens whatever comes of the attribution request.
Task<> TrackXpromoAndOpenStore(Scope& scope, XpromoEntry entry) {
    Tracking& tracking = The<Tracking>();
    tracking.Track({[name = entry.Name](Tracking&) {
        The<SocialKit>().LogAppEvent("social_mobile_add_to_wishlist",
                                     {{"social_content_id", "xpromo"}, {"social_content_type", name}});
    }});
    tracking.TrackEvent("TrackXpromo " + entry.Name, "add_to_wishlist", {{"content_type", entry.Name}});
    // Offline the request is skipped, and the store link follows at once.
    if (The<OrrivantCore>().IsOnline()) {
        co_await tracking.TrackAndRunAttribution(scope, BuildAttributedXpromoUrl(entry.AndroidTracker));
    }
    The<Device>().OpenLink("market://details?id=" + EscapeUrl(entry.StoreAppId));
}

class XpromoView : public View {
public:
    void Describe(Names& names) override {
        names("Title", Title)("IsOffered", IsOffered)("HasAppeared", HasAppeared);
        names("Panel", panel)("Screen", screen)("Visit", &XpromoView::Visit);
    }

    void OnCreated() override {
        for (const XpromoEntry& entry : Config<XpromoConfig>().XpromoEntries) {
            // The running game must not promote itself. The list keeps pointers into the config,
            // so the config's entries have to stay where they are while the view lives.
            if (entry.StoreAppId != The<Device>().App.Identifier) entries.push_back(&entry);
        }
        The<AdService>().AdsDisabledChanged.Connect(Life, [this](bool) { Refresh(); });
    }

    void OnEnabled() override { Refresh(); }

private:
    void Refresh() {
        const AdService& ads = The<AdService>();
        // The scope is reopened before the offer is judged, so a panel that is no longer offered
        // does not keep the last round going.
        playing.Reopen(WhileOn);
        HasAppeared = false;
        IsOffered =
            ads.IsAnyFormatEnabled() && !ads.AdsDisabled() && !entries.empty() && !The<FendralService>().IsFirstSession;
        // Past this line entries is not empty, which the random index and the modulo in
        // PlayTrailers both rely on.
        if (!*IsOffered) return;
        currentEntry = static_cast<std::size_t>(The<RandomServices>().View.Int(static_cast<int>(entries.size())));
        PlayTrailers(playing).Forget();
        FlyIn();
    }

    Task<> PlayTrailers(Scope&) {
        // The loop has no end of its own and stops with its scope. After the last entry it wraps:
        // of three, index 2 is followed by 0.
        for (;; currentEntry = (currentEntry + 1) % entries.size()) {
            const XpromoEntry& entry = *entries[currentEntry];
            Title = entry.Name;
            // The old clip is ended before the new one is made, so the screen holds one trailer at
            // a time.
            if (trailer) OwnCanvas().End(*trailer.Owner());
            View& clip = OwnCanvas().Make(entry.VideoClip.Key, screen);
            trailer = clip.Root();
            clip.PlayAnimation();
            // 4 seconds is the length for a clip whose template states none.
            double seconds = 4;
            FromText(The<Interface>().Attribute(entry.VideoClip.Key, "Seconds"), seconds);
            co_await Seconds(seconds);
        }
    }

    void FlyIn() {
        constexpr double ShowDelay = 0.3, Start = 0.15, MoveSeconds = 0.8, FadeSeconds = 0.3;
        // The starting pose is set at once, not at 0.15 s when the tweens begin, so the panel is
        // not seen at rest first. The fade is over 0.45 s into the sequence, move and turn at 0.95
        // s.
        panel.SetShift({600, -400});
        panel.SetTurn(-180);
        panel.SetAlpha(0);
        Tweens& tweens = The<Tweens>();
        tweens.Sequence(playing)
            .Insert(Start, tweens.To<WidgetShift>({playing, panel}, {}, MoveSeconds).Curve(ease::OutExpo))
            .Insert(Start, tweens.To<WidgetTurn>({playing, panel}, 0, MoveSeconds).Curve(ease::OutExpo))
            .Insert(Start, tweens.To<WidgetAlpha>({playing, panel}, 1, FadeSeconds))
            .CallAt(Start, [this] { HasAppeared = true; })
            .Delay(ShowDelay);
    }

    void Visit() {
        // Further taps are ignored while a visit runs. It gets its own copy of the entry and a
        // scope other than `playing`, so neither the next trailer nor a Refresh changes which
        // store page opens.
        if (!visit.IsRunning()) visit = TrackXpromoAndOpenStore(The<OrrivantCore>().Life, *entries[currentEntry]);
    }

    Value<std::string> Title;
    Value<bool> IsOffered, HasAppeared;
    Widget panel, screen, trailer;
    std::vector<const XpromoEntry*> entries;
    std::size_t currentEntry = 0;
    Task<> visit;
    Scope playing{"promotion"};
};

}  // namespace

void RegisterXpromo(Registry& registry) {
    registry.AddConfig<XpromoConfig>("Xpromo");
    registry.AddView<XpromoView>();
}

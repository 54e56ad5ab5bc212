/*
 * Shows what an ad surface plays on a board in the HUD, and turns touches on it into clicks. The
 * view owns its surface from linking to unlinking and follows the surface's events: a started
 * playback brings picture and size, while a finished one or an empty channel may ask
 * AmbroAdsService for another board. Touches go through AmbroAdsPressRelease, where a click needs
 * a Press before its Release.
 */
#include "game/level/ad_boards/ambro_ads_board_view.h"

#include "app/config/config.h"
#include "app/debug/debug_page.h"
#include "app/device/reachability_service.h"
#include "app/startup/registry.h"
#include "game/level/ad_boards/ambro_ads.h"
#include "game/level/ad_boards/register.h"
#include "game/map/map_exit.h"
#include "services/ads/ad_service.h"
#include "ui/modals/modal_service.h"
#include "ui/views/ui_view.h"

Vec2 AmbroAdsDynamicResize(Vec2 scale) {
    constexpr Vec2 MaxAdScale{1.55f, 1};
    constexpr float BannerRatioThreshold = 6, BannerMaxScaleY = 0.46875f;
    // A height of zero or less is returned unchanged, since the ratio below divides by it.
    if (scale.Y <= 0) return scale;
    // A banner of 8 by 1 shrinks to 3.75 by 0.46875.
    if (scale.X / scale.Y >= BannerRatioThreshold) return scale * (std::min(scale.Y, BannerMaxScaleY) / scale.Y);
    // Keeps the proportions and never enlarges: 3.1 by 1 is halved to 1.55 by 0.5.
    return scale * std::min({MaxAdScale.X / scale.X, MaxAdScale.Y / scale.Y, 1.0f});
}

void AmbroAdsPressRelease::Press(Vec2 at, double now) {
    clickPosition = at;
    pressTime = now;
    isClickInProgress = true;
}

void AmbroAdsPressRelease::Move(Vec2 to) {
    // Once outside the radius the click is lost, even if the finger comes back.
    if (Distance(to, clickPosition) > DistanceRadius) Reset();
}

bool AmbroAdsPressRelease::Release(Vec2 at, double now) {
    // The place of release counts as a last move, so a quick swipe without moves in between is no
    // click. The exchange then ends the press, whether or not it was in time.
    Move(at);
    return std::exchange(isClickInProgress, false) && now - pressTime < ReleaseTimeout;
}

namespace {

class AmbroAdsBoardView : public UiView {
public:
    void Describe(Names& names) override {
        names("Picture", Picture)("HasContent", HasContent)("IsPressed", IsPressed);
        names("Board", board)("Screen", screen);
    }

    bool IsVisible() const { return *HasContent && board.IsSeen(); }

private:
    void OnLinked() override {
        HasContent = false;
        IsPressed = false;
        surface = The<AmbroKit>().CreateSurface(LinkedEntity().Has<AmbroHorizontalAd>());
        surface->PlaybackStarted.Connect(WhileLinked, [this] { OnPlaybackStarted(); });
        // The service decides by the board's age whether the switch is due yet.
        surface->PlaybackComplete.Connect(WhileLinked, [] {
            if (Placements().AutoAlternateChannels) The<AmbroAdsService>().TrySwitchAdChannel();
        });
        surface->ChannelEmpty.Connect(WhileLinked, [this] { OnChannelEmpty(); });
        board.Touched().Connect(WhileLinked, [this](const TouchEvent& touch) { OnTouch(touch); });

        OnMapExit(Listeners, [this] { Close(); });
        The<AdService>().AdsDisabledChanged.Connect(WhileLinked, [this](bool isDisabled) {
            if (isDisabled) Close();
        });
    }

    void OnUnlinked() override { surface.reset(); }

    static const AmbroAdsLevelPlacements& Placements() { return Config<AmbroAdsConfig>().LevelPlacements; }
    bool PopsIn() const { return LinkedEntity().Has<AmbroAdPopIn>(); }

    void OnPlaybackStarted() {
        constexpr float CanvasUnitsPerScale = 220;
        Picture = surface->Picture();
        // A scale of 1 is 220 canvas units, so the largest board that is no banner is 341 by 220.
        screen.SetSize(AmbroAdsDynamicResize(surface->Scale()) * CanvasUnitsPerScale);
        HasContent = true;
        // Further ads on a board that is already in place start without the animation.
        if (PopsIn() && !isAdPoppedIn) PlayPopInAnim();
    }

    void PlayPopInAnim() {
        isAdPoppedIn = true;
        PlayAnimation(Placements().IsTopPopInAnim ? "PopInFromTop" : "PopInFromLeft");
    }

    void PlayPopOutAnim() {
        constexpr float PopOutSeconds = 0.3f;
        isAdPoppedIn = false;
        PlayAnimation("PopOut");
        // If another ad pops in during these 0.3 seconds, isAdPoppedIn is true again and the
        // content stays.
        Later(WhileLinked, PopOutSeconds, [this] { HasContent = isAdPoppedIn; });
    }

    void OnChannelEmpty() {
        constexpr float MinSwitchSeconds = 10;
        if (!PopsIn()) {
            // The minimum age keeps boards from replacing each other in quick turns while channels
            // are empty.
            if (Placements().AutoAlternateChannels) The<AmbroAdsService>().SwitchAdChannel(MinSwitchSeconds);
        } else if (isAdPoppedIn) {
            PlayPopOutAnim();
        }
    }

    void OnTouch(const TouchEvent& touch) {
        // The press radius is in screen pixels, so the position is converted first.
        const Vec2 at = OwnCanvas().ToScreen(touch.Position);
        const double now = The<Clock>().Time();
        if (!surface->IsClickable() || The<ModalService>().HasAnyModalUi() || touch.Type == TouchEvent::Action::Exit) {
            press.Reset();
        } else if (touch.Type == TouchEvent::Action::Down) {
            press.Press(at, now);
            // Ends the timer of an earlier press, which could otherwise clear IsPressed too soon
            // for this one.
            whilePressed.Reopen(WhileLinked);
            Later(whilePressed, AmbroAdsPressRelease::ReleaseTimeout, [this] { IsPressed = false; });
            IsPressed = true;
        } else if (touch.Type == TouchEvent::Action::Up) {
            // Release has to come first in the condition: it ends the press even if the touch was
            // cancelled.
            if (press.Release(at, now) && !touch.IsCancelled) surface->Interact();
        } else {
            press.Move(at);
        }
        if (!press.IsClickInProgress()) IsPressed = false;
    }

    Value<std::string> Picture;
    Value<bool> HasContent, IsPressed;
    Widget board, screen;
    std::unique_ptr<AmbroSurface> surface;
    AmbroAdsPressRelease press;
    bool isAdPoppedIn = false;
    Scope whilePressed{"press on an ad board"};
};

// A decoration that is shown only if boards are on and the device is online when it is enabled.
class EnableForAmbroAds : public View {
public:
    void Describe(Names& names) override { names("IsActive", IsActive); }

    void OnEnabled() override {
        const auto* reachability = Maybe<ReachabilityService>();
        // Without a reachability service the device counts as online.
        const bool isOffline = reachability && reachability->Last() == Reachability::Offline;
        IsActive = AmbroAdsService::AreAmbroAdsEnabled() && !isOffline;
    }

private:
    Value<bool> IsActive;
};

DebugPage AmbroAdsCheats() {
    if (!Maybe<AmbroAdsService>()) return {};
    // Pop-in is turned off here, as it would make the tall board wide.
    const auto spawn = [](bool isHorizontal) { The<AmbroAdsService>().SpawnAmbroAd(0, isHorizontal, false); };
    return {"Ads",
            {{.Name = "Spawn wide board", .Run = std::bind_front(spawn, true), .ClosesPanel = true},
             {.Name = "Spawn tall board", .Run = std::bind_front(spawn, false), .ClosesPanel = true}}};
}

}  // namespace

bool IsAmbroBoardVisible() {
    const AmbroAdsBoardView* view = ViewOf<AmbroAdsBoardView>(AmbroAdsService::GetAmbroGameEntity());
    return view && view->IsVisible();
}

void RegisterAdBoards(Registry& registry) {
    registry.AddConfig<AmbroAdsConfig>("AmbroAds");
    registry.AddView<AmbroAdsBoardView>();
    registry.AddView<EnableForAmbroAds>("AmbroAdsBadge");
    registry.AddDebugPage(AmbroAdsCheats);
}

/*
 * Runs the cloud cover from records in the game context: when LevelLoading is added the screen
 * comes, when it is removed the screen goes. Download records set a flag and the texts, while
 * OnFrame polls the level provider and decides from both whether the panel is up. Animations and
 * the connection check run in scopes that are reopened before new work, so the latest one wins.
 */
#include "game/map/loading/loading_screen_view.h"

#include "app/device/reachability_service.h"
#include "app/downloads/download_records.h"
#include "app/tracking/tracking.h"
#include "base/math/random.h"
#include "base/text/byte_size.h"
#include "engine/draw/picture.h"
#include "engine/tween/tween.h"
#include "game/map/loading/custom_level_provider.h"

namespace {

constexpr double FadeSeconds = 0.5, CloudSeconds = 0.8, PanelComes = 0.25, PanelGoes = 0.5;

std::string SizeText(const DownloadData& download) {
    return fmt::format("{}MB / {}MB", ToByteSize(SizeUnits::MB, download.DownloadedBytes),
                       ToByteSize(SizeUnits::MB, download.TotalBytes));
}

}  // namespace

void TrovaraLoadingScreenView::Describe(Names& names) {
    names("Progress", Progress)("HasFailed", HasFailed)("Clouds", Clouds)("Panel", Panel);
    names("Downloaded", Downloaded)("DownloadedSize", DownloadedSize)("Trouble", Trouble);
    names("TryAgain", &TrovaraLoadingScreenView::TryAgain)("GoHome", &TrovaraLoadingScreenView::GoHome);
}

void TrovaraLoadingScreenView::OnLinked() {
    // Read before any cloud is moved, since MoveClouds works out its targets from these places.
    for (int i = 0; i < Clouds.ChildCount(); ++i) cloudPlaces.push_back(Clouds.Child(i).Shift());
    GameContext& game = Game();
    Listeners.On<Added<LevelLoading>>(game, [this] {
        The<Tracking>().TrackScreen("Trovara", "loading");
        Come();
    });
    Listeners.On<Removed<LevelLoading>>(game, [this, &game] {
        if (!game.Has<LevelLoading>()) Go();  // else the next map follows at once
    });
    Listeners.On<Added<ContentDownloading>>(game, [this] {
        isDownloading = true;
        // A check still running for an earlier failed download ends here, so its late answer
        // cannot change the text.
        question.Reopen(WhileLinked);
    });
    Listeners.On<Added<ContentDownloadProgress>>(game, [this](const ContentDownloadProgress& report) {
        Downloaded = report.Value->ProgressPercent();
        DownloadedSize = SizeText(*report.Value);
    });
    Listeners.On<Added<ContentDownloadComplete>>(game, [this](const ContentDownloadComplete& report) {
        isDownloading = !report.Value->IsSucceeded;
        if (isDownloading) TellWhy(question).Forget();
    });
    // The view may be linked in the middle of a load, whose start the listener above did not hear.
    game.Has<LevelLoading>() ? Come() : SetShown(false);
}

void TrovaraLoadingScreenView::OnFrame() {
    const CustomLevelProvider& levels = The<CustomLevelProvider>();
    Progress = levels.Progress();
    const bool isNeeded = isDownloading || levels.HasFailed();
    if (isNeeded) HasFailed = levels.HasFailed();  // else it goes as it was
    // ShowPanel sets isPanelShown, so a fade starts once per change and not again on the next
    // frame.
    if (isNeeded != isPanelShown) ShowPanel(isNeeded);
}

void TrovaraLoadingScreenView::Come() {
    motion.Reopen(WhileLinked);
    SetShown(true);
    Root().SetAlpha(0);
    The<Tweens>().To<WidgetAlpha>({motion, Root()}, 1, FadeSeconds).On(Time::Real);
    MoveClouds(0.4f);
    // A download may already be running when the screen comes, so the flag is read from the game
    // and not just cleared.
    isDownloading = Game().Has<ContentDownloading>();
    isPanelShown = false;
    Panel.SetAlpha(0);
    Panel.Hide();
    Downloaded = 0;
    DownloadedSize = "";
    Trouble = "@loading.failed";
}

Task<> TrovaraLoadingScreenView::TellWhy(Scope& question) {
    Trouble = "@loading.download-failed";
    const ReachabilityService* reachability = Maybe<ReachabilityService>();
    // The general text stands until the answer comes, and stays if there is no reachability
    // service or the device is online.
    if (reachability && !co_await reachability->IsOnline(question)) Trouble = "@loading.offline";
}

void TrovaraLoadingScreenView::ShowPanel(bool isShown) {
    isPanelShown = isShown;
    panelMotion.Reopen(WhileLinked);
    Panel.Show();
    The<Tweens>()
        .To<WidgetAlpha>({panelMotion, Panel}, isShown ? 1 : 0, isShown ? PanelComes : PanelGoes)
        .On(Time::Real)
        .OnDone([this] { Panel.Show(isPanelShown); });
}

void TrovaraLoadingScreenView::Go() {
    motion.Reopen(WhileLinked);
    Root().SetAlpha(1);
    // The fade runs from 0.5 to 1 second, while the clouds need at most 0.05 + 0.8 = 0.85 seconds,
    // so they are out before the screen is hidden. A new Come reopens motion and so drops this
    // fade with its OnDone.
    The<Tweens>().To<WidgetAlpha>({motion, Root()}, 0, FadeSeconds).Delay(FadeSeconds).On(Time::Real).OnDone([this] {
        SetShown(false);
        The<Pictures>().ReleaseUnused();  // its own, and those of the screens before the map
    });
    MoveClouds(1);
}

// Moves the clouds one after another to this fraction of their way out, where they drift.
void TrovaraLoadingScreenView::MoveClouds(float nearness) {
    RandomService& random = The<RandomServices>().Looks;
    for (std::size_t i = 0; i < cloudPlaces.size(); ++i) {
        const Widget cloud = Clouds.Child(static_cast<int>(i));
        // Only X is scaled: with 0.4 a cloud from (500, 80) stops at (200, 80), with 1 it returns
        // to its template place.
        const Vec2 near{cloudPlaces[i].X * nearness, cloudPlaces[i].Y};
        Tween way = The<Tweens>().Sequence(motion).On(Time::Real);
        way.Interval(random.Float(0, 0.05f)).Append(The<Tweens>().To<WidgetShift>(cloud, near, CloudSeconds));
        if (nearness == 1) continue;
        const Vec2 drifted = near + Vec2{random.Float(-150, 150), 0};
        way.Append(
            The<Tweens>().To<WidgetShift>(cloud, drifted, random.Float(5, 8)).Curve(ease::InQuad).Loops(1000, true));
    }
}

void TrovaraLoadingScreenView::TryAgain() { The<CustomLevelProvider>().TryAgain(); }
void TrovaraLoadingScreenView::GoHome() { Game().Create(MapLoadAbandoned{}); }

/*
 * Runs two kinds of view with which a mode introduces itself: an invitation that is answered by
 * play or close, and a stage intro that plays over the map as a task on real time. Both take their
 * delays from attributes of their own template through NumberAttribute. Each way out of the
 * invitation goes through TrackFlow, which lets one result pass per linking; the intro needs no
 * answer and closes itself after letting the level timer run.
 */
#include "game/modes/openings/mode_openings.h"

#include "base/text/text.h"
#include "engine/canvas/interface.h"
#include "game/economy/automatic_popups/automatic_popups.h"
#include "game/economy/tracking/trovara_tracking.h"
#include "game/level/hud/bottom_panel.h"
#include "game/level/hud/trovara_game_ui_view.h"
#include "game/map/level_timer_records.h"
#include "game/map/map_service.h"

static double NumberAttribute(const View& view, std::string_view name) {
    double number = 0;
    FromText(The<Interface>().Attribute(view.TemplateName(), name), number);
    return number;
}

void ModeSurfacingPopup::Describe(Names& names) { names("CanWait", CanWait)("PlayMode", &ModeSurfacingPopup::Play); }

void ModeSurfacingPopup::OnLinked() {
    isAnswered = false;
    CanWait = false;
    Later(WhileLinked, NumberAttribute(*this, "NotNowDelay"), [this] { CanWait = true; });
}

void ModeSurfacingPopup::Play() {
    // Reported before Close, whose own "close" is then dropped because the popup already counts as
    // answered.
    TrackFlow(The<Interface>().Attribute(TemplateName(), "PlayResult"));
    OnPlayClicked();
    Close();
}

void ModeSurfacingPopup::Close() {
    TrackFlow("close");
    ModalStageView::Close();
}

void ModeSurfacingPopup::TrackFlow(std::string_view result) {
    const std::string_view flow = The<Interface>().Attribute(TemplateName(), "Flow");
    if (!std::exchange(isAnswered, true) && !flow.empty())
        TrackTrovaraPopupFlow(std::string(flow), std::string(result));
}

void StageStartPopup::Describe(Names& names) { names("Stage", Stage)("Count", Count); }

void StageStartPopup::OnLinked() {
    UsesRealTime = true;
    PlaceOverHud(Root());  // the player may be asked already whether to leave
    CentreOnMap(Listeners, Root());
    Later(WhileLinked, NumberAttribute(*this, "ShowDelay"), [this] { PlayAnimation("Show"); });
    Run(WhileLinked).Forget();
}

// The waits follow the animations of the template.
Task<> StageStartPopup::Run(Scope&) {
    const int from = static_cast<int>(NumberAttribute(*this, "Countdown"));
    // With Countdown 3 and no message this takes 0.5 + 3 × 1 + 0.5 = 4 seconds, and a
    // CollectMessage adds 0.65. Without a countdown it is 2 + 0.5 seconds.
    co_await Seconds(from > 0 ? 0.5 : 2, Time::Real);
    for (int count = from; count > 0; --count) {
        Count = count;
        PlayAnimation("Count");
        co_await Seconds(1, Time::Real);
    }
    Find("CountdownView").Hide();
    if (const Widget message = Find("CollectMessage"); message && from > 0) {
        message.Show();
        PlayAnimation("Collect");
        co_await Seconds(0.65, Time::Real);
    }
    PlayAnimation("Hide");
    co_await Seconds(0.5, Time::Real);
    Game().Set<LevelTimerPaused>(false);
    Close();
}

bool IsContestInProgress() { return IsPlayingMap() && !IsOnMapWithOffers(); }

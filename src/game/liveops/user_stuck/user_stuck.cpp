/*
 * Watches for a player who is doing nothing and offers help. Each second of gameplay raises an
 * idle count, while finds, boosters, a newly filled map and tutorials put it back to zero. When
 * the count reaches the wait, a unique record marks the bubble as open and an event makes the view
 * show it. A bubble left alone until its time is up makes the next wait longer; a tap opens a
 * popup that gives one magnifying glass for a video. The systems and the view don't call each
 * other but share these unique records of the game context.
 */
#include "game/liveops/user_stuck/user_stuck.h"

#include "app/config/config.h"
#include "app/startup/registry.h"
#include "base/records/json.h"
#include "ecs/reactive.h"
#include "ecs/value_of.h"
#include "game/boosters/activation/booster_records.h"
#include "game/economy/flights/flying_elements_service.h"
#include "game/economy/inventory/inventory.h"
#include "game/economy/widgets/buy_button.h"
#include "game/economy/widgets/reward_rows.h"
#include "game/level/flow/map_popup.h"
#include "game/map/item_records.h"
#include "game/map/map_records.h"
#include "game/map/map_service.h"
#include "game/model/config/user_stuck_config.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/products/boosters.h"
#include "ui/views/create_view.h"

namespace {

// Seconds of gameplay since the last find, booster or bubble.
struct UserActivityCounter {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "TrovaraUserActivityCounter", .Unique = true};
    // Goes on growing while the bubble shows, so the same count also measures how long the bubble
    // has been up.
    float Value = 0;
};
struct UserActivityDetected {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "TrovaraUserActivityDetected", .Unique = true, .Cleanup = {Ends::Entity, 11}};
};
// Present while the bubble is up. Removing it is what closes the bubble in the view, whatever the
// cause.
struct IsUserStuckOpen {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "TrovaraIsUserStuckOpen", .Unique = true, .Events = {{On::Removed, 437}}};
};
// The bubble has shown for its whole time without a tap.
struct HintFinishedUnused {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "TrovaraHintFinishedUnused", .Unique = true, .Cleanup = {Ends::Entity, 10}};
};
// Since the start of the game or the last tap on a bubble.
struct TimesHintWasIgnored {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "TrovaraTimesHintWasIgnored", .Unique = true};
    int Value = 0;
};
// On the entity of the popup.
struct UserStuckPopupReward {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "TrovaraUserStuckPopupReward"};
    ConsumableType Value = {};
};

// Every way of ending a wait comes through here. It leaves TimesHintWasIgnored as it is, so a
// player who becomes active keeps the longer wait earned by ignoring bubbles.
void StartWaitingAgain() {
    Game().Replace(UserActivityCounter{});
    Game().Set<IsUserStuckOpen>(false);
}

// Tutorials, popups and ads need no test here: gameplay seconds stand still during them.
bool CanOfferHelp() {
    const GameContext& game = Game();
    const GameModeData* mode = GetCurrentMode();
    // Test group 0 gets no help. The mode may be null, so that is tested before its timer.
    return Config<UserStuckConfig>().StuckUserTestGroup != 0 && mode && !mode->HasTimer && !game.Has<MapComplete>() &&
           !game.Has<ActiveBooster>();
}

// For example, with a wait of 30 seconds, a postponement of 15, a show time of 5 and two ignored
// bubbles, wait is 30 + 2 * 15 = 60. The bubble opens when idle reaches 60 and counts as ignored
// at 65.
void CountIdleSecond() {
    // This also closes a bubble that is already up, and the full wait starts over once help is
    // possible again.
    if (!CanOfferHelp()) return StartWaitingAgain();
    GameContext& game = Game();
    const UserStuckConfig& config = Config<UserStuckConfig>();
    const double idle = ++game.Get<UserActivityCounter>().Value, timesIgnored = game.Get<TimesHintWasIgnored>().Value;
    const double wait = config.InactivityTimeToShowHintInSeconds + timesIgnored * config.PostponeHintTimeInSeconds;
    if (game.Has<IsUserStuckOpen>()) {
        // Stays false until the show time is over. Turning true adds the record, to which
        // PostponeIgnoredHintSystem reacts.
        game.Set<HintFinishedUnused>(idle >= wait + config.HintShowTimeInSeconds);
    } else if (idle >= wait) {
        game.Set<IsUserStuckOpen>(true);
        game.Create(OpenUserStuckHintView{}, Destroyed{});
    }
}

struct DetectUserActivitySystem : Reactive {
    // Several of these in one frame still leave a single unique record, so the count is reset
    // through one path.
    DetectUserActivitySystem()
        : Reactive(
              Added<Collected>() | Added<MapPopulated>() | Added<ActiveTutorial>() | Added<CompassTutorialActive>(),
              [](GameEntity) { Game().Set<UserActivityDetected>(true); }) {}

    // BoosterUsed is raised later in the frame than this system runs, and is gone by the next.
    void Initialise(GameContext& game) { listeners.On<Added<BoosterUsed>>(game, StartWaitingAgain); }

    Subscriptions listeners;
};

struct ResetUserActivityCounterSystem : Reactive {
    ResetUserActivityCounterSystem()
        : Reactive(Added<UserActivityDetected>(), [](GameEntity) { StartWaitingAgain(); }) {}
};

struct CountUserInactivitySystem : Reactive {
    CountUserInactivitySystem() : Reactive(Added<SecondsOnGamePlay>(), [](GameEntity) { CountIdleSecond(); }) {}
    void Initialise(GameContext& game) {
        // CountIdleSecond reads both records without testing for them, so they have to exist
        // before the first second is counted.
        game.Replace(UserActivityCounter{});
        game.Replace(TimesHintWasIgnored{});
    }
};

struct PostponeIgnoredHintSystem : Reactive {
    PostponeIgnoredHintSystem()
        : Reactive(Added<HintFinishedUnused>(), [](GameEntity) {
              GameContext& game = Game();
              // Each ignored bubble adds one PostponeHintTimeInSeconds to the next wait. The
              // restart below then closes the bubble.
              game.Replace(TimesHintWasIgnored{game.Get<TimesHintWasIgnored>().Value + 1});
              StartWaitingAgain();
          }) {}
};

class UserStuckHintView : public UiView {
public:
    void Describe(Names& names) override { names("IsOpen", IsOpen)("OfferHelp", &UserStuckHintView::OfferHelp); }

private:
    void OnLinked() override {
        const GameContext& game = Game();
        Listeners.On<Added<OpenUserStuckHintView>>(game, [this] {
            IsOpen = true;
            PlayAnimation("Appear");
        });
        Listeners.On<Removed<IsUserStuckOpen>>(game, [this] { IsOpen = false; });
        // A view linked while the bubble is up has missed the opening event, so it takes its state
        // from the record, without the animation.
        IsOpen = game.Has<IsUserStuckOpen>();
    }

    void OfferHelp() {
        // A tap can come after the bubble was closed by activity; it then opens nothing.
        if (!Game().Has<IsUserStuckOpen>()) return;
        StartWaitingAgain();
        // A tap shows interest, so the next wait is back to InactivityTimeToShowHintInSeconds
        // alone.
        Game().Replace(TimesHintWasIgnored{});
        // The reward travels on the popup's entity, where UserStuckPopupView::OnOpened looks for
        // it.
        CreateGamePopup("UserStuckPopup", UserStuckPopupReward{ConsumableType::MagnifyingGlass});
    }

    Value<bool> IsOpen;
};

class UserStuckPopupView : public MapPopup {
    void OnOpened() override {
        const auto* reward = LinkedEntity().Find<UserStuckPopupReward>();
        const BoosterData* booster = reward ? FindBooster(reward->Value) : nullptr;
        // Without a reward record, or a booster for its type, there is nothing to offer.
        if (!booster) return Close();
        Part<BoosterItem>()->Setup(RowOf(booster->Icon.Key, 1));

        constexpr const char* Location = "user_stuck";
        BuyButton& buy = *Part<BuyButton>();
        buy.Setup({.BuyType = BuyType::Rv}, Location);
        // The magnifying glass is added here, when the video is rewarded. The Bought handler below
        // just shows its flight and closes the popup.
        buy.OnVideoRewarded = [booster] { AddConsumable(booster->Type, 1, Location); };
        buy.Bought.Connect(WhileLinked, [this, booster] {
            constexpr float PopupLeavesSeconds = 0.3f;
            SpawnFlyingConsumableFromCenter(*booster, PopupLeavesSeconds);
            Close();
        });
    }
};

struct StuckLine {
    bool Shown = false;
    int Ignored = 0;
};
template <class F>
void Fields(F& f, StuckLine& l) {
    f("shown", l.Shown);
    f("ignored", l.Ignored);
}

std::string PrintStuck() { return WriteJson(StuckLine{Game().Has<IsUserStuckOpen>(), ValueOf<TimesHintWasIgnored>()}); }

}  // namespace

UserStuckFeature::UserStuckFeature() : Feature("UserStuckFeature") {
    Add<DetectUserActivitySystem>();
    Add<ResetUserActivityCounterSystem>();
    Add<CountUserInactivitySystem>();
    Add<PostponeIgnoredHintSystem>();
}

void RegisterUserStuck(Registry& registry) {
    registry.AddView<UserStuckHintView>();
    // The name has to match the one that OfferHelp passes to CreateGamePopup.
    registry.AddView<UserStuckPopupView>("UserStuckPopup");
    registry.AddPrint("daily.stuck", PrintStuck);
}

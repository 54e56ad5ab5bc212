// Pickups, hidden coins and the cards' video offers in the whole game.
#include <gtest/gtest.h>

#include "app/config/config.h"
#include "app/config/config_catalog.h"
#include "base/core/log.h"
#include "base/files/files.h"
#include "base/records/problems.h"
#include "engine/scene/camera.h"
#include "engine/scene/sprite_view.h"
#include "engine/script/script_player.h"
#include "game/boosters/hidden_coins/hidden_coins.h"
#include "game/boosters/pickups/spawners.h"
#include "game/boosters/spots/spots.h"
#include "game/boosters/video_offers/rv_offers.h"
#include "game/economy/coins/coins_service.h"
#include "game/economy/flights/flying_records.h"
#include "game/economy/inventory_records.h"
#include "game/level/hud/item_card.h"
#include "game/level/hud/trovara_game_ui_view.h"
#include "game/level/pickups/pickup_views.h"
#include "game/map/camera/camera_service.h"
#include "game/map/items/collectable_view.h"
#include "game/map/level_timer_records.h"
#include "game/map/map_queries.h"
#include "game/map/map_records.h"
#include "game/map/map_service.h"
#include "game/map/pickup_records.h"
#include "game/map/placement_records.h"
#include "game/map/sessions/interruption_records.h"
#include "game/model/items/item_data.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/progression/progression_service.h"
#include "game/model/progression/world_progress.h"
#include "game/model/worlds/map_user_data.h"
#include "game/model/worlds/world_data.h"
#include "testing/test_game.h"
#include "ui/views/create_view.h"

namespace {

constexpr ConsumableType Helmet = ConsumableType::Vikings_Premium_Map_Unlock_Item,
                         Ticket = ConsumableType::Spring_Ticket;

// Runs the whole game in a temporary folder that lives as long as the test, so a second Start
// finds what the first one saved. The log watch collects errors from the beginning. Members are
// destroyed in reverse order: the script goes before the game it drives, and the game before the
// folder, the watch and the mode it was given.
class Pickups : public testing::Test {
protected:
    // Starts the game on the harbour's map. A second call is a restart.
    void Start(const std::string& remote = "{}") {
        // The player refers to the game's runs, so it goes first. Both are gone before the next
        // game opens the same folder, as in a real restart.
        script.reset();
        game.reset();
        WriteFile(folder.Path / "remote.json", remote);
        game.emplace(folder.Path);
        // The long wait keeps the script busy in the background while Play starts its lines one by
        // one.
        script.emplace(game->Runs, ParseScript("wait 100000", "pickups"), folder.Path);
        AddAllCommands(*script);
        ASSERT_TRUE(game->RunUntil([] { return Maybe<GameContext>() && State().Has<TotalCollectedItemsInAllMaps>(); }));
        // Set before the harbour is loaded, so that the intro tutorial does not get in the way of
        // the test.
        saved::TutorialDone["Intro"].Set(true);
        Play({"wait 2", "go-on", "load-map harbour", "wait 2"});
    }
    void Play(std::initializer_list<std::string_view> lines) {
        // Each line has to finish before the next one starts. A failed ASSERT leaves only this
        // helper, so the test itself goes on after it.
        for (const std::string_view line : lines) ASSERT_TRUE(game->RunUntil(script->Start(line))) << line;
    }
    // The harbour by the rules of the classic mode under another type.
    void LoadAs(GameMode type) {
        const MapData& map = *ClassicMap(*FindWorld("harbour"));
        // The request holds the address of the mode, so the changed copy is kept in the fixture
        // and not in a local variable.
        mode = *map.GameMode;
        mode.Type = type;
        mode.HasTutorial = false;
        State().Create(LoadMapRequest{.MapData = &map, .Options = {.GameModeOverride = &mode}});
        Play({"wait 4"});
    }
    // Any logged error fails the test, so a test that provokes one has to clear the list before it
    // ends.
    void TearDown() override { EXPECT_EQ(errors, std::vector<std::string>()); }

    static GameContext& State() { return Game(); }
    static const ConsumableCollectableSpawnTimer& Timer() { return State().Get<ConsumableCollectableSpawnTimer>(); }
    static std::vector<GameEntity> Coins() { return State().Group(All<HiddenCoin>().None<Collected>()).Entities(); }
    static int Unpaid() {
        int sum = 0;
        for (const GameEntity treasure : State().Group(All<UnpaidTreasure>()))
            sum += treasure.Get<UnpaidTreasure>().Amount;
        return sum;
    }
    // Finds all but one item of a group that has several left, and returns the group's id.
    std::string LeaveOneOfAGroup() {
        // A group with fewer than two items left is skipped, so a second call works on another
        // group than the first. The result is an empty id if no group qualifies.
        for (const ItemGroup& group : ItemGroups()) {
            const auto left = GetUncollectedCollectablesByGroup(group.Id, LockedAreas::Include);
            if (left.size() < 2) continue;
            for (const GameEntity item : std::span(left).subspan(1)) item.Set<CollectableClicked>(true);
            Play({"wait 1.5"});
            return group.Id;
        }
        return {};
    }

    std::vector<std::string> errors;
    const LogWatch watch{[this](const LogLine& line) {
        if (line.Level >= LogLevel::Error) errors.emplace_back(line.Text);
    }};
    const TemporaryFolder folder;
    GameModeData mode;
    std::optional<TestGame> game;
    std::optional<ScriptPlayer> script;
};

using Ids = std::vector<std::string>;
// Removes the threshold of collected coins, as a new player would otherwise get no hidden coins.
const std::string EarlyCoins =
    R"({"HiddenCoins_MinTotalCoinCollectedToActivate": 0, "Trovara_StarterPackEnabled": false})";

}  // namespace

TEST_F(Pickups, KindsTakeTurnsAndEachPaysOne) {
    Start();
    EXPECT_FALSE(State().Has<ConsumableCollectableSpawnTimer>());
    EXPECT_TRUE(Coins().empty()) << "a new player gets none";
    Play({"allow-pickup Vikings_Premium_Map_Unlock_Item", "allow-pickup Spring_Ticket", "wait 0.1"});
    // With two kinds allowed the timer starts at about 90 seconds; a later test sees 120 with one
    // kind.
    EXPECT_NEAR(Timer().Timer, 90, 1);

    const int spots = FreeSpotsCount(true);
    Play({"cheat Pickups TrySpawnTicket", "wait 4"});
    ASSERT_EQ(GetCollectablePremiumItems().size(), 1u) << "the timer waits while one lies on the map";
    EXPECT_EQ(FreeSpotsCount(true), spots - 1);
    // The bubble has to exist before the pickup is found, because it fills its labels at that
    // moment.
    const GameEntity bubble = CreateView("PremiumMap_ItemCollectedProgressPopup");
    // The tooltip has opened by itself, as this kind is announced for the first time, and is
    // closed before the pickup is tapped.
    Play({"tap CloseTooltipButton", "tap pickup", "wait 2.3"});
    EXPECT_EQ(HeldAmount(Helmet), 1);
    EXPECT_EQ((*ViewOf<CollectedConsumableProgressPopup>(bubble))["Progress"].Text(), "1/15");
    // A pickup goes to the inventory and does not count as a found item of the map.
    EXPECT_EQ(FoundCount(), 0);
    EXPECT_FALSE(HasAnyUiTrackedCollectableConsumable()) << "it ends with its flight";
    EXPECT_EQ(FreeSpotsCount(true), spots);
    EXPECT_EQ(Timer().Data->ConsumableData()->Type, Ticket);

    Play({"cheat Pickups TrySpawnTicket", "wait 2", "tap PickupButton", "tap PickupButton", "wait 1"});
    ASSERT_EQ(GetCollectableEventTickets().size(), 1u) << "a ticket cannot be dismissed";
    const auto isAnnounced = [] { return (*MainHud()->Part<CollectableConsumableButton>())["PickupButton"].IsSeen(); };
    EXPECT_TRUE(isAnnounced());
    // With its condition false the ticket's event counts as over. The entity is then destroyed by
    // hand, which must withdraw the announcement.
    SetPickupStartCondition(Ticket, [] { return false; });
    GetCollectableEventTickets().front().Set<Destroyed>(true);
    Play({"wait 0.5"});
    EXPECT_FALSE(isAnnounced()) << "its event has ended";

    LoadAs(GameMode::TimeLimitedEvent);
    EXPECT_FALSE(State().Has<ConsumableCollectableSpawnTimer>());
}

TEST_F(Pickups, AFoundOneStaysNearItsSpotOnAWideScreenAndBelowPopups) {
    Start();
    Play({"resize 1366 768", "allow-pickup Spring_Ticket", "wait 0.1", "cheat Pickups TrySpawnTicket", "wait 2"});
    ASSERT_EQ(GetCollectableEventTickets().size(), 1u);
    const GameEntity ticket = GetCollectableEventTickets().front();
    Object& thing = ViewOf<CollectableView>(ticket)->Owner();
    // Puts the ticket far to the right, at 85% of the screen's width, where a shift towards the
    // middle would show.
    thing.SetWorldPosition(MapCamera().ViewportToWorld({0.85f, 0.5f}));
    ticket.Set<CollectableClicked>(true);
    Play({"wait 0.5"});
    EXPECT_NEAR(MapCamera().WorldToViewport(thing.WorldPosition().XY()).X, 0.85f, 0.01f);
    const auto layer = [ticket] { return ticket.Get<SortingLayerRecord>().Value; };
    EXPECT_EQ(layer(), SortingLayer::AboveUi);
    // The ticket flies above the interface until a popup opens. Then its layer has to sort below
    // the interface, or it would cover the popup.
    Play({"tap Store", "wait 0.1"});
    EXPECT_LT(DepthOf(layer()), DepthOf(SortingLayer::Ui));
}

TEST_F(Pickups, ADismissedKindsTimerSurvivesARestart) {
    // These values are saved for each kind under its name, here read for the helmet.
    const auto saveOf = [](const Persistent<int>& value) { return value[NameOf(Helmet)].Get(); };
    Start();
    Play({"allow-pickup Vikings_Premium_Map_Unlock_Item", "wait 0.1"});
    EXPECT_NEAR(Timer().Timer, 120, 1) << "it is the only kind";
    Play({"cheat Pickups TrySpawnTicket", "wait 2", "tap PickupButton", "tap PickupButton", "wait 0.5"});
    EXPECT_TRUE(ExtraThingsOnMap().empty());
    // Dismissing starts a wait of 600 seconds instead of the usual 120. The next line shortens it
    // to 37, a value that can be recognised after the restart.
    EXPECT_NEAR(Timer().Timer, 600, 1);
    Play({"cheat Pickups SetSpawnTicketTimer 37", "wait 0.1"});

    Start();
    Play({"allow-pickup Vikings_Premium_Map_Unlock_Item", "wait 0.1"});
    // The tolerance of 2 covers the time that passes around the restart.
    EXPECT_NEAR(Timer().Timer, 37, 2);
    Play({"cheat Pickups SetSpawnTicketTimer 1", "wait 2"});
    // Once the wait is over, both saved values are back at 0 and the kind spawns again.
    EXPECT_EQ(saveOf(saved::DismissTimerModeActive), 0);
    EXPECT_EQ(saveOf(saved::DismissTimerSessionValue), 0);
    EXPECT_EQ(GetCollectablePremiumItems().size(), 1u);
}

TEST_F(Pickups, ExtraThingsTakeEachOpenSpotOnceAndAFullMapDelaysTheTimer) {
    ItemData item{.Id = "frenzy-star", .Icon = {"star"}, .Template = {"HuntFrenzyItem"}};
    Start();
    const int generic = FreeSpotsCount(true);
    // Finding one ordinary item frees its place, which makes one spot more than the generic ones
    // counted before.
    Play({"tap item any"});
    std::vector<GameEntity> things;
    // Ends when RandomFreeSpot returns an empty entity. Each spawned thing occupies its spot, so
    // the loop runs once per spot.
    while (const GameEntity spot = RandomFreeSpot())
        things.push_back(TrySpawnCollectableOnGenericOrReusableSpawner(item, spot, {}));
    ASSERT_EQ(std::ssize(things), generic + 1) << "a found item is a spot too";
    EXPECT_TRUE(std::ranges::all_of(things, IsOnUnlockedArea));
    EXPECT_NE(ViewOf<CollectableView>(things[0])->Sprites()[0]->Shown().Picture, nullptr);

    Play({"allow-pickup Spring_Ticket", "wait 0.1", "cheat Pickups TrySpawnTicket", "wait 1.2"});
    // No spot is free, so the attempt spawns nothing and the timer is set to try again in 15
    // seconds.
    EXPECT_NEAR(Timer().Timer, 15, 1);

    // One thing is found and one is simply destroyed. Both ways must free the spot, hence 2 free
    // spots below.
    things[0].Set<CollectableClicked>(true);
    things[1].Set<Destroyed>(true);
    EXPECT_TRUE(game->RunUntil([&] {
        return std::ranges::any_of(State().FindAllBy<ItemId>(item.Id), &GameEntity::Has<FlyingElementInfoRecord>);
    }));
    Play({"wait 0.1"});
    EXPECT_EQ(FreeSpotsCount(true), 2);
    // Only the ordinary item tapped at the start counts; the extra thing that was found does not.
    EXPECT_EQ(FoundCount(), 1);
}

TEST_F(Pickups, EveryHiddenCoinIsPaidOnce) {
    Start(EarlyCoins);
    Play({"cheat \"Hidden Coins\" SpawnHiddenCoins", "wait 0.1"});
    const std::vector<GameEntity> coins = Coins();
    ASSERT_GE(coins.size(), 4u);
    EXPECT_TRUE(std::ranges::none_of(coins, &GameEntity::Has<BoosterTarget>));
    double expected = MainCurrencyBalance();
    // Clicks the coins in the same frame and adds their unpaid amounts to the expected balance
    // before a popup can pay them. Each treasure is worth at least 1, so the sum is no smaller
    // than the number of coins.
    const auto find = [&](std::initializer_list<int> indices) {
        for (const int index : indices) coins[index].Set<CollectableClicked>(true);
        Play({"wait 0.1"});
        EXPECT_GE(Unpaid(), std::ssize(indices));
        expected += Unpaid();
    };

    find({0, 1});
    Play(
        {"tap CancelButton", "key Escape", "wait 2", "wait-for HiddenCoinsTreasureFoundPopup", "key Escape", "wait 2"});
    EXPECT_EQ(MainCurrencyBalance(), expected) << "two in one frame";
    find({2});
    Play({"wait-for HiddenCoinsTreasureFoundPopup", "close HiddenCoinsTreasureFoundPopup", "wait 1"});
    EXPECT_EQ(MainCurrencyBalance(), expected) << "its popup was cut off";
    find({3});
    // The first restart must pay the treasure left over from the last run, and the second must not
    // pay it again.
    for (int restart = 0; restart < 2; ++restart) {
        Start(EarlyCoins);
        EXPECT_EQ(MainCurrencyBalance(), expected) << "the game ended before its popup";
    }
    // The four finds are remembered across restarts, not just their payment.
    EXPECT_EQ(HiddenCoinsService::CoinsFoundOnCurrentMap(), 4);
    EXPECT_TRUE(Coins().empty()) << "none are left to find";

    LoadAs(GameMode::Hard);
    EXPECT_TRUE(Coins().empty());
    LoadAs(GameMode::ClassicBlackAndWhite);
    ASSERT_FALSE(Coins().empty());
    EXPECT_EQ(ViewOf<CollectableView>(Coins()[0])->Sprites()[0]->Owner().LocalScale().X, 2);
    Play({"tap hidden-coin"});
    // The amount is added while the treasure is still unpaid, as leaving the map pays it.
    expected += Unpaid();
    Play({"go-home", "wait 2", "expect views.open.0 \"Trovara MainMenu\""});
    EXPECT_EQ(MainCurrencyBalance(), expected) << "the map was left";
}

TEST_F(Pickups, ACardOffersItsLastItemForAVideo) {
    Start(R"({"Trovara_RvButtonBottomBarSeconds": 6})");
    LeaveOneOfAGroup();
    Play({"wait 6"});
    // The offer started when one item was left in the group, and the 6 seconds set above have
    // passed.
    EXPECT_EQ(OfferedItemIds(), Ids()) << "its time is up";

    const std::string group = LeaveOneOfAGroup();
    // A second group also comes down to its last item, but the offer for the first one still
    // stands.
    LeaveOneOfAGroup();
    ASSERT_EQ(OfferedItemIds(), Ids{group}) << "one at a time";
    const GameEntity card = State().Group(All<RvOfferForCollectedItem>()).First().Get<Parent>().Value;
    EXPECT_EQ(ViewOf<CollectableGroupProgressView>(card)->Root().Index(), 2);
    Play({"tap RvOfferButton"});
    // The video collects the last item, which completes the group and ends the offer.
    EXPECT_TRUE(game->RunUntil([&] { return IsGroupComplete(group); }));
    Play({"wait 0.1"});
    EXPECT_EQ(OfferedItemIds(), Ids());
}

TEST_F(Pickups, AnOfferOutlastsASkippedVideoButNotAFailedOne) {
    Start(R"({"Trovara_RvButtonBottomBarSeconds": 4, "fendral_rewarded_enabled": true})");
    const std::string group = LeaveOneOfAGroup();
    // The wait of 5 is longer than the 4 seconds an offer lasts, so the offer has outlived its
    // usual time after the skipped video.
    Play({"tap RvOfferButton", "tap Skip", "wait 5"});
    EXPECT_EQ(OfferedItemIds(), Ids{group});
    Play({"ad-network rewarded fails-to-show", "tap RvOfferButton", "wait 2"});
    // A video that fails to show takes the offer away and gives no item for it.
    EXPECT_EQ(OfferedItemIds(), Ids());
    EXPECT_FALSE(IsGroupComplete(group));
    errors.clear();  // the failure is logged
}

TEST_F(Pickups, AnEventsLevelMakesOneOffer) {
    Start(R"({"Trovara_RvOfferButtonShowAfterXSecondsInEvents": 6})");
    LoadAs(GameMode::TimeLimitedEvent);
    State().Replace(LevelTimer{1000});
    Play({"wait 1"});
    // LoadAs has waited 4 and the test 1, which is less than the 6 set for events. The next wait
    // brings it to 8.
    EXPECT_EQ(OfferedItemIds(), Ids());
    Play({"wait 3"});
    const std::string leftmost = OfferedItemIds().at(0);
    const GameEntity card = State().Group(All<RvOfferForCollectedItem>()).First().Get<Parent>().Value;
    EXPECT_EQ(ViewOf<CollectableGroupProgressView>(card)->Root().Index(), 0);
    // Finding an item of the offered group ends the offer, and no other group gets one in the time
    // that follows.
    GetUncollectedCollectablesByGroup(leftmost, LockedAreas::Exclude).at(0).Set<CollectableClicked>(true);
    Play({"wait 3"});
    EXPECT_EQ(OfferedItemIds(), Ids());
}

TEST_F(Pickups, TheContentCheckNamesABadRangeAndAKindWithoutSpawner) {
    Start();
    Problems problems;
    HiddenCoinsConfig coins = Config<HiddenCoinsConfig>();
    // "2,4" is the valid range. The other three are reversed, incomplete and not numeric, which
    // makes the 3 problems expected below.
    for (const char* range : {"2,4", "4,2", "3", "a,b"}) {
        coins.NumberOfCoinsPerMapToSpawn = range;
        The<ConfigCatalog>().Replace(coins);
        CheckHiddenCoins("coins.json", problems);
    }
    EXPECT_EQ(problems.Lines().size(), 3u);

    const ConsumableData plain;
    // The order holds a single kind built from default data, so the missing spawner data is the
    // last problem reported.
    The<ConfigCatalog>().Replace(TrovaraConsumablesCollectableConfig{{{"Plain", &plain}}});
    CheckSpawnOrder("order.json", problems);
    EXPECT_TRUE(problems.Lines().back().ends_with("'Plain' is in the spawn order, but has no spawner data"));
}

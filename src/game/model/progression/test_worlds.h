// A test fixture with a few worlds and a new player.
#pragma once

#include "app/config/config.h"
#include "app/config/test_config.h"
#include "base/files/temporary_folder.h"
#include "base/math/random.h"
#include "ecs/contexts.h"
#include "engine/store/store.h"
#include "game/model/config/trovara_config.h"
#include "game/model/config/tutorial_config.h"
#include "game/model/levels/area_unlocks_config.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/modes/mode_timers_config.h"
#include "game/model/progression/progression_data.h"
#include "game/model/progression/unlocks_config.h"
#include "game/model/progression/world_progress.h"
#include "game/model/worlds/map_user_data.h"
#include "game/model/worlds/map_variations_config.h"
#include "game/model/worlds/premium_map_data.h"
#include "game/model/worlds/world_data.h"

#include <gtest/gtest.h>

// Three worlds with a classic map of two areas each, in which two and one items are hidden; the middle one has a map of
// pairs and one at night besides, the last is premium.
class TestWorlds : public testing::Test {
protected:
    TestWorlds() {
        // Each of these three is built on the one before, so the order is fixed. They are
        // optionals, which lets the destructor end them by hand.
        store.emplace(folder.Path);
        data.emplace(*store);
        here.emplace(*data);

        modes[0] = {.Id = "Classic", .Type = GameMode::Classic, .HasAreaUnlockRequirements = true};
        // Pairs requires Classic, so the pairs map stays locked until the classic map of its world
        // is completed.
        modes[1] = {.Id = "Pairs", .Type = GameMode::Pairs, .UnlockRequirement = {"Classic", &modes[0]}};
        modes[2] = {.Id = "ClassicNight", .Type = GameMode::ClassicNight};
        // The references point at the fixture's own arrays, whose elements never move.
        for (const GameModeData& mode : modes) config.GameModes.push_back({mode.Id, &mode});
        for (int i = 0; i < 3; ++i) {
            worlds[i].Id = worlds[i].Name = std::string(1, static_cast<char>('a' + i));
            AddMap(classic[i], worlds[i], modes[0]);
            config.Worlds.push_back({worlds[i].Id, &worlds[i]});
        }
        AddMap(pairs, worlds[1], modes[1]);
        AddMap(night, worlds[1], modes[2]);

        // Night lists only world b and maps ClassicNight to Classic, so asking for the classic map
        // of b at night finds the night map.
        progressions.ProgressionsData = {
            {ProgressionType::Default, {{GameMode::Classic, GameMode::Classic}, {GameMode::Pairs, GameMode::Pairs}}},
            {ProgressionType::Night, {{GameMode::ClassicNight, GameMode::Classic}}, {{"b", &worlds[1]}}}};
        // IsPremium compares addresses, so this has to point at worlds[2] itself.
        premium.WorldData = {"c", &worlds[2]};
        premiums.PremiumMapDatas = {{"c", &premium}};
    }
    ~TestWorlds() override {
        // Goes in reverse order of construction, while the clock and the random services still
        // exist.
        here.reset();
        data.reset();
        store.reset();
    }

    void AddMap(MapData& map, WorldData& world, const GameModeData& mode) {
        // Gives ids such as aClassic, bPairs and bClassicNight, under which the tests also find
        // the saved values.
        map.Id = world.Id + mode.Id;
        map.GameMode = {mode.Id, &mode};
        map.WorldData = {world.Id, &world};
        for (const AreaData& area : areas) map.Areas.push_back({area.Id, &area});
        // Two items near and one far make three in a round, the number behind the totals in the
        // tests.
        map.LevelDesignVariants = {{{R"({"Areas": [
            {"Id": "near", "Batches": [{"Collectables": [{"Id": "lamp1"}, {"Id": "key"}]}]},
            {"Id": "far", "Batches": [{"Collectables": [{"Id": "key"}]}]}]})"}}};
        world.Maps.push_back({map.Id, &map});
    }
    // Saves the given number of finds per area, all with the same id. The numbers may exceed what
    // is hidden: 2 and 3 count as five finds on a map of three.
    void Find(const MapData& map, int near, int far) {
        SetCollectedItems(map.Id, "near", std::vector<CollectedItemData>(near, {"key"}));
        SetCollectedItems(map.Id, "far", std::vector<CollectedItemData>(far, {"key"}));
    }
    // One character per world, in order: its id if it is unlocked, otherwise a dash. "ab-" means
    // that only the last one is locked.
    std::string Unlocked(ProgressionType type = ProgressionType::Default) {
        std::string ids;
        for (const WorldData& world : worlds) ids += IsUnlocked(world, type) ? world.Id : "-";
        return ids;
    }

    Contexts contexts;
    TemporaryFolder folder;
    std::optional<Store> store;
    std::optional<UserData> data;
    std::optional<Provide<UserData>> here;
    Clock clock;
    Provide<Clock> clockHere{clock};
    RandomServices random{1};
    Provide<RandomServices> randomHere{random};

    // Declared before the Provide members that take them, as members are built in this order. The
    // constructor's body fills them in afterwards.
    TrovaraConfig config;
    TrovaraProgressionConfig progressions;
    TrovaraPremiumMapsConfig premiums;
    Provide<const TrovaraConfig> configHere{config};
    Provide<const TrovaraProgressionConfig> progressionsHere{progressions};
    Provide<const TrovaraPremiumMapsConfig> premiumsHere{premiums};
    TestConfig<AreaUnlocksConfig> areaUnlocksConfig;
    TestConfig<MapVariationsConfig> mapVariationsConfig;
    TestConfig<ModeTimersConfig> modeTimersConfig;
    TestConfig<TutorialConfig> tutorialConfig;
    TestConfig<UnlocksConfig> unlocksConfig;

    // All maps share these two areas, so looking up the world of an area leads to the first world.
    AreaData areas[2] = {{.Id = "near"}, {.Id = "far"}};
    GameModeData modes[3];
    WorldData worlds[3];
    MapData classic[3], pairs, night;
    PremiumMapData premium;
};

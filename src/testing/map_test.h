// A fixture for tests that play a map of the whole game.
#pragma once

#include <gtest/gtest.h>

#include <list>

#include "engine/input/pointers.h"
#include "engine/scene/camera.h"
#include "game/map/camera/camera_service.h"
#include "game/map/input_records.h"
#include "game/map/map_queries.h"
#include "game/map/map_records.h"
#include "game/map/map_service.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/progression/progression_service.h"
#include "game/model/progression/world_progress.h"
#include "game/model/worlds/world_data.h"
#include "testing/test_game.h"

// City Park, by other rules where a test asks for them.
class MapTest : public testing::Test {
protected:
    // With some rules changed.
    void Play(const std::function<void(GameModeData&)>& change = {}, int timerSeconds = -1) {
        ASSERT_TRUE(!modes.empty() || game.RunUntilPlaying());
        const MapData& map = *ClassicMap(*FindWorld("park"));
        GameModeData& rules = modes.emplace_back(*map.GameMode);
        if (change) change(rules);
        Game().Create(
            LoadMapRequest{.MapData = &map, .Options = {.TimerSeconds = timerSeconds, .GameModeOverride = &rules}});
        ASSERT_TRUE(game.RunUntil([&] { return &ModeOf(map) == &rules && Game().Has<MapPopulated>(); }));
        // The loading screen goes, and the camera comes nearer.
        const auto isFree = [] { return !The<Pointers>().IsOverInterface({540, 960}) && !IsCameraLocked(); };
        ASSERT_TRUE(game.RunUntil(isFree));
        if (modes.size() == 1) missed.On<Added<WrongTap>>(Game(), [this] { ++misses; });
    }

    void Frames(int count) {
        while (count-- > 0) game.Runs.Frame();
    }
    void Tap(Vec2 screen, int finger = 0) {
        The<Input>().Press(finger, screen);
        The<Input>().Release(finger, screen);
    }
    // Moves the camera to the thing and taps it.
    void TapOn(GameEntity thing) {
        PlaceCamera(thing.Get<Position3>().Value.XY());
        Frames(2);
        Tap(OnScreen(thing));
        Frames(6);
    }
    void Restart() {
        Game().Create(MapRespawnRequest{});
        Frames(150);
    }
    static void Resize(Vec2 pixels) {
        The<Stage>().SetScreen(pixels);
        The<Interface>().Resize(pixels);
    }
    static Vec2 OnScreen(GameEntity item) { return MapCamera().ToScreen(item.Get<Position3>().Value.XY()); }

    TemporaryFolder folder;
    std::list<GameModeData> modes;  // must outlive the game
    TestGame game{folder.Path};
    Subscriptions missed;
    int misses = 0;
};

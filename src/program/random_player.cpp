#include "program/random_player.h"

#include <span>

#include "app/assets/assets.h"
#include "app/systems/game_records.h"
#include "base/core/clock.h"
#include "base/core/log.h"
#include "base/core/the.h"
#include "base/math/random.h"
#include "base/text/text.h"
#include "ecs/contexts.h"
#include "engine/canvas/interface.h"
#include "engine/canvas/view.h"
#include "engine/input/input.h"
#include "engine/scene/stage.h"
#include "engine/script/script_player.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/products/consumable_data.h"
#include "game/model/progression/progression_service.h"
#include "game/model/worlds/world_data.h"

namespace {

const Logger logger{"RandomPlayer"};

// --- Values for the placeholders of a move.

std::string PlaceText(Vec2 screen) {
    return fmt::format("{:.0f} {:.0f}", screen.X, The<Stage>().Screen().Y - screen.Y);
}

std::string AnyPlace(RandomService& random) { return PlaceText(random.Point(Vec2{}, The<Stage>().Screen())); }

std::string AnyWidget(RandomService& random) {
    const std::vector<Widget> widgets = The<Interface>().FindAllToTap();
    if (widgets.empty()) return AnyPlace(random);
    const Widget widget = random.Element(widgets);
    return PlaceText(widget.Owner()->OwnCanvas().ToScreen(widget.Centre()));
}

std::string AnySeconds(RandomService& random) { return fmt::format("{:.2f}", random.Float(0.02f, 1.2f)); }

std::string AnyFactor(RandomService& random) { return fmt::format("{:.2f}", random.Float(0.4f, 2.5f)); }

// From a second to twelve days, each order of magnitude as often as the others.
float AnyInterval(RandomService& random) { return std::pow(10.0f, random.Float(0, 6)); }

std::string AnyAbsence(RandomService& random) { return fmt::format("{:.0f}", AnyInterval(random)); }

std::string AnyTime(RandomService& random) {
    const float interval = AnyInterval(random);
    const std::chrono::seconds jump(std::lround(random.Bool(0.3f) ? -interval : interval));
    return ToText(The<Clock>().UtcNow() + jump);
}

std::string AnyWorld(RandomService& random) {
    const std::vector<const WorldData*> worlds = WorldsOnProgression(ProgressionType::Default);
    return random.Element(worlds)->Id;
}

template <class T>
std::string AnyKeyOf(RandomService& random) {
    std::vector<std::string> keys;
    for (const auto& [key, record] : Assets<T>()) keys.push_back(key);
    return fmt::format("\"{}\"", random.Element(keys));
}

// A mode in which a classic map can be played. The jumble and the pairs need the items of their own maps.
std::string AnyMode(RandomService& random) {
    std::vector<std::string> keys;
    for (const auto& [key, mode] : Assets<GameModeData>()) {
        if (mode.Type != GameMode::Jumble && !mode.HasPairGameplay) keys.push_back(key);
    }
    return fmt::format("\"{}\"", random.Element(keys));
}

struct Placeholder {
    std::string_view Name;
    std::string (*Draw)(RandomService&);
};
constexpr Placeholder Placeholders[] = {
    {"{place}", AnyPlace},   {"{widget}", AnyWidget},   {"{seconds}", AnySeconds},
    {"{factor}", AnyFactor}, {"{absence}", AnyAbsence}, {"{time}", AnyTime},
    {"{world}", AnyWorld},   {"{mode}", AnyMode},       {"{booster}", AnyKeyOf<BoosterData>},
};

std::string FillIn(std::string line, RandomService& random) {
    for (const Placeholder& placeholder : Placeholders) {
        while (line.find(placeholder.Name) != line.npos) {
            line = ReplaceFirst(line, placeholder.Name, placeholder.Draw(random));
        }
    }
    return line;
}

// --- The moves. Each is a line of a script, and none names a screen or a widget.

struct Move {
    int Weight;
    const char* Line;
};

constexpr Move FirstFingerMoves[] = {
    {12, "tap {widget}"},
    {5, "tap {place}"},
    {5, "tap item any"},
    {2, "drag {place} {place} {seconds}"},
    {1, "drag {widget} {place} {seconds}"},
    {1, "pinch {place} {factor} {seconds}"},
};
constexpr Move SecondFingerMoves[] = {
    {1, "hold {place} {seconds}"},
    {1, "hold {widget} {seconds}"},
};
constexpr Move DeviceMoves[] = {
    {10, "key Escape"},   {4, "pause {absence}"}, {3, "set-clock {time}"},
    {1, "language next"}, {1, "network none"},    {6, "network local"},
};
constexpr Move ProgressMoves[] = {
    {4, R"(cheat Trovara "Collect one")"},
    {3, R"(cheat Trovara "Collect 10 items")"},
    {2, R"(cheat Trovara "Unlock next area")"},
    {1, R"(cheat Trovara "Collect all")"},
    {1, R"(cheat Trovara "Reduce timer to three seconds")"},
    {1, "give {booster} 1"},
};
constexpr Move MapMoves[] = {
    {3, "ask-for-map {world}"},
    {2, "load-map {world} {mode}"},
    {1, "open-map jumble"},
    {1, "open-map {world}-pairs"},
    {2, "go-home"},
};

// A lane makes one move after the other. The lanes run side by side, so a map can change under a held finger.
struct LaneRow {
    std::span<const Move> Moves;
    float LongestRest = 0;  // in seconds, between two moves
    bool NeedsGame = false;
};
constexpr LaneRow LaneRows[] = {
    {.Moves = FirstFingerMoves, .LongestRest = 0.8f},
    {.Moves = SecondFingerMoves, .LongestRest = 10},
    {.Moves = DeviceMoves, .LongestRest = 8},
    {.Moves = ProgressMoves, .LongestRest = 10, .NeedsGame = true},
    {.Moves = MapMoves, .LongestRest = 40, .NeedsGame = true},
};

constexpr double LongestMove = 2;  // in seconds; a move that waits longer for something is given up

// Most faults hide in the frames just after something happened, so a move often hurries another lane.
constexpr float ChanceToHurry = 0.15f, LongestHurriedRest = 0.6f;

bool IsGameRunning() {
    const AppContext* app = Maybe<AppContext>();
    return app && app->Has<ActiveGame>();
}

class RandomPlayer {
public:
    explicit RandomPlayer(const ScriptPlayer& player) : player(player), random(player.Seed()) {}

    bool operator()(ScriptCall& call) {
        now = call.Seconds();
        if (call.Frame == 0) {
            lanes.clear();
            for (const LaneRow& row : LaneRows)
                lanes.push_back({.Row = &row, .DueAt = random.Float(0, row.LongestRest)});
        }
        if (now >= call.Number(0, "the time")) {
            // The lines that follow can count on free fingers and a network.
            The<Input>().CancelAll();
            return player.Start("network local")();
        }
        for (Lane& lane : lanes) Step(lane);
        return false;
    }

private:
    struct Lane {
        const LaneRow* Row = nullptr;
        double DueAt = 0;  // when the next move begins, or when the running one is given up
        std::function<bool()> Running;
    };

    void Step(Lane& lane) {
        if (!lane.Running) {
            if (now < lane.DueAt || (lane.Row->NeedsGame && !IsGameRunning())) return;
            Begin(lane);
        }
        if (lane.Running() || now >= lane.DueAt) {
            lane.Running = nullptr;
            lane.DueAt = now + random.Float(0, lane.Row->LongestRest);
        }
    }

    void Begin(Lane& lane) {
        const std::string line = FillIn(PickByWeight(lane.Row->Moves, &Move::Weight, random).Line, random);
        logger.Debug("frame {}: {}", The<Clock>().Frame(), line);
        lane.Running = player.Start(line);
        lane.DueAt = now + LongestMove;

        // Taps are so frequent that they would leave no lane any rest.
        if (&lane == &lanes.front()) return;
        for (Lane& other : lanes) {
            if (other.Running || !random.Bool(ChanceToHurry)) continue;
            other.DueAt = std::min(other.DueAt, now + random.Float(0, LongestHurriedRest));
        }
    }

    const ScriptPlayer& player;
    RandomService random;  // its own, so that the game's draws stay as they are
    std::vector<Lane> lanes;
    double now = 0;
};

}  // namespace

void AddRandomPlayerCommand(ScriptPlayer& player) { player.AddCommand("play-randomly", RandomPlayer(player)); }

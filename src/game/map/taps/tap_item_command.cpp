#include "game/map/taps/tap_item_command.h"

#include <optional>

#include "app/startup/registry.h"
#include "base/core/error.h"
#include "engine/canvas/interface.h"
#include "engine/canvas/view.h"
#include "engine/input/pointers.h"
#include "engine/scene/camera.h"
#include "engine/script/engine_commands.h"
#include "engine/script/script_player.h"
#include "game/map/camera/camera_service.h"
#include "game/map/collect_rule.h"
#include "game/map/items/collectable_view.h"
#include "game/map/map_queries.h"
#include "game/map/map_service.h"
#include "game/map/nearest_items.h"
#include "ui/modals/modal_service.h"

namespace {

// Fingers that go from one place to another, rest there and are lifted.
class Gesture {
public:
    struct Way {
        Vec2 From, To;
    };

    Gesture() = default;
    explicit Gesture(std::vector<Way> fingers) : fingers(std::move(fingers)) {}

    bool IsOver() const { return fingers.empty(); }
    void Step() {
        constexpr int Moves = 10, Rests = 10;
        const float way = std::min(static_cast<float>(frame) / Moves, 1.0f);
        for (int finger = 0; finger < std::ssize(fingers); ++finger) {
            const Vec2 at = Lerp(fingers[finger].From, fingers[finger].To, way);
            if (frame == 0) The<Input>().Press(finger, at);
            if (frame > 0 && frame <= Moves) The<Input>().Move(finger, at);
            if (frame == Moves + Rests) The<Input>().Release(finger, at);
        }
        if (frame++ == Moves + Rests) fingers.clear();
    }

private:
    std::vector<Way> fingers;
    int frame = 0;
};

class TapItem {
public:
    // Chooses the thing to tap and describes it in call.WaitsFor. It returns null while there is none.
    using Choose = std::function<GameEntity(ScriptCall&)>;
    enum class Ends { WhenFound, AfterOneTap };
    explicit TapItem(Choose next, Ends ends = Ends::WhenFound) : next(std::move(next)), ends(ends) {}

    bool operator()(ScriptCall& call) {
        if (call.Frame == 0) *this = TapItem(next, ends);
        if (IsTouching()) return false;
        if (hasTapped) {
            if (ends == Ends::AfterOneTap || !tapped || tapped.Has<Collected>()) return true;
            // A named item is one tap, so that a script can select half a pair; "any" goes on to the other half.
            if (tapped.Has<PairModeSelected>() && call.Count() > 0 && call.Word(0, "an item") != "any") return true;
            hasTapped = false;
        }
        if (!gesture.IsOver()) {
            gesture.Step();
            return false;
        }

        call.WaitsFor = "a map that can be played";
        if (!CurrentMap() || IsCameraLocked() || The<ModalService>().HasAnyModalUi()) return false;
        // A map that still glides would carry the item away from the finger.
        const Vec2 place = MapCamera().Owner().WorldPosition().XY();
        if (std::exchange(lastPlace, place) != place) return false;

        const GameEntity item = next(call);
        if (!item) return false;
        const Vec2 world = item.Get<Position3>().Value.XY(), screen = MapCamera().ToScreen(world);
        if (CanBeTapped(item, screen)) {
            TouchScreen(screen);
            tapped = item;
            hasTapped = true;
        } else {
            gesture = Reach(screen);
        }
        return false;
    }

    // Whether the last tap has found something. A popup may open before the command ends.
    bool HasFound() const { return !IsTouching() && hasTapped && tapped && tapped.Has<Collected>(); }

private:
    // The part of the screen in which an item is clearly visible.
    static Rect Free() {
        const Rect seen = SeenByPlayer();
        return Rect{MapCamera().ToScreen(seen.Min), MapCamera().ToScreen(seen.Max)}.Grown(-50);
    }

    static bool CanBeTapped(GameEntity item, Vec2 screen) {
        if (!Free().Contains(screen) || The<Pointers>().IsOverInterface(screen)) return false;
        // A finger passes through an item that the mode refuses, and must then hit no other.
        const CollectableView* hit = CollectableAt(MapCamera().ToWorld(screen));
        return hit == (CurrentCollectRule().CanBeTapped(item) ? ViewOf<CollectableView>(item) : nullptr);
    }

    // Drags the item towards the centre. If that has not moved it, zooms in once and then drags again: a popup that was
    // closing may have taken the drag, and a map that is zoomed in fully takes no pinch.
    Gesture Reach(Vec2 screen) {
        if (Free().Width() <= 0 || Free().Height() <= 0) Fail("the screen is too small to reach an item");
        const Vec2 middle = Free().Centre(), most = Free().Size() * 0.45f;
        // A panel that covers the whole map, such as "Tap to start", takes a tap and no drag.
        if (The<Pointers>().IsOverInterface(middle)) {
            TouchScreen(middle);
            return {};
        }
        const Vec2 way{std::clamp(middle.X - screen.X, -most.X, most.X),
                       std::clamp(middle.Y - screen.Y, -most.Y, most.Y)};
        if (!dragged || Distance(*dragged, screen) > 1) {
            dragged = screen;
            return Gesture({{middle - way / 2, middle + way / 2}});
        }
        dragged = {};
        const Vec2 aside{150, 0};
        return Gesture({{middle - aside, middle - aside * 2.2f}, {middle + aside, middle + aside * 2.2f}});
    }

    Choose next;
    Ends ends;
    Gesture gesture;
    GameEntity tapped;
    bool hasTapped = false;
    Vec2 lastPlace{-1e9f, 0};
    std::optional<Vec2> dragged;  // where the item was before the last drag
};

// The one nearest to the middle of the screen; null if none fits.
GameEntity NearestItem(const EntityFilter& fits) {
    const std::vector<GameEntity> nearest =
        GetNearestCollectables(MapCamera().Owner().WorldPosition(), {.Filter = fits});
    return nearest.empty() ? GameEntity() : nearest.front();
}

GameEntity NextItem(ScriptCall& call) {
    const std::string& id = call.Word(0, "an item's id, or any");
    call.WaitsFor = fmt::format("an item '{}' that can be tapped", id);
    const PairModeSelectedGroup* selected = Game().Find<PairModeSelectedGroup>();
    const std::string& kind = id == "any" && selected ? selected->Value : id;
    const auto isWanted = [&](GameEntity item) {
        if (item.Has<PairModeSelected>()) return false;
        return kind == "any" || (item.Has<ItemId>() && item.Get<ItemId>().Value == kind);
    };
    return NearestItem(isWanted);
}

TapItem::Choose NextByModeRule(bool isAskedFor) {
    return [isAskedFor](ScriptCall& call) {
        call.WaitsFor = isAskedFor ? "an item that is asked for" : "an item that is not asked for";
        const CollectRule& rule = CurrentCollectRule();
        if (!rule.IsCollecting()) return GameEntity();
        const auto fits = [&](GameEntity item) { return rule.IsAskedFor(item) == isAskedFor; };
        return NearestItem(fits);
    };
}

// Finds several things and goes on through the popups that open in between.
class FindItems {
public:
    bool operator()(ScriptCall& call) {
        if (call.Frame == 0) {
            *this = FindItems();
            wanted = call.Word(0, "a number, or all") == "all" ? 1 << 30 : static_cast<int>(call.Number(0, "a number"));
            if (call.Count() > 1) pace = call.Number(1, "the seconds for each");
        }
        // The time limit is for one thing, not for the whole line.
        if (call.Seconds() - lastFindAt > 30 + pace) call.WaitsFor = one.WaitsFor;

        const Widget popupButton = The<Interface>().FindGoOnButton();
        if (popupButton) GoOn(call, popupButton);
        const bool isResting = one.Frame == 0 && (popupButton || call.Seconds() - lastFindAt < pace);
        if (isResting) return false;
        if (!tapNext(one) && !tapNext.HasFound()) {
            ++one.Frame;
            return false;
        }
        one.Frame = 0;
        lastFindAt = call.Seconds();
        return ++found == wanted || Game().Group(UncollectedItemsMatcher).IsEmpty();
    }

private:
    // Presses the button once the player has read the popup. An invitation to another place is declined.
    void GoOn(const ScriptCall& call, Widget button) {
        constexpr double ToRead = 3;  // seconds; some popups can be declined only after two
        if (!button.Owner()->TakesInput() || button != shownButton) seenSince = call.Seconds();
        shownButton = button;
        if (call.Seconds() - seenSince < ToRead) return;
        seenSince = call.Seconds();
        if (const Widget notNow = The<Interface>().FindToTap("NotNowButton")) button = notNow;
        TouchWidget(button);
    }

    static GameEntity Next(ScriptCall& call) {
        call.WaitsFor = "an item that can be found";
        const CollectRule& rule = CurrentCollectRule();
        if (!rule.IsCollecting()) return {};
        const PairModeSelectedGroup* selected = Game().Find<PairModeSelectedGroup>();
        const auto fits = [&](GameEntity item) {
            if (item.Has<PairModeSelected>() || !rule.IsAskedFor(item)) return false;
            return !selected || (item.Has<ItemId>() && item.Get<ItemId>().Value == selected->Value);
        };
        return NearestItem(fits);
    }

    int wanted = 0, found = 0;
    float pace = 0;
    double lastFindAt = 0, seenSince = 0;
    Widget shownButton;
    TapItem tapNext{Next};
    ScriptCall one;  // the tap that is under way
};

}  // namespace

void AddTapItemCommand(Registry& registry) {
    registry.AddCommand("tap item", TapItem(NextItem));
    registry.AddCommand("find", FindItems());
    registry.AddCommand("tap asked-item", TapItem(NextByModeRule(true)));
    registry.AddCommand("tap unasked-item", TapItem(NextByModeRule(false), TapItem::Ends::AfterOneTap));
}

void AddTapCommand(Registry& registry, const std::string& kind, bool (*isOfKind)(GameEntity)) {
    const auto next = [kind, isOfKind](ScriptCall& call) {
        call.WaitsFor = fmt::format("a {} that can be tapped", kind);
        const std::vector<GameEntity> things = Filtered(
            Game().Group(All<Collectable>().None<Collected, Destroyed>()).Entities(), LockedAreas::Exclude, isOfKind);
        return things.empty() ? GameEntity() : things.front();
    };
    registry.AddCommand("tap " + kind, TapItem(next));
}

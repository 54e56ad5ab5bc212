// The game UI is the HUD around the map. It is hidden while a screen or popup is open, or any other blocker exists.
// Only Trovara's HUD stays below popups on a landscape screen.
#pragma once

#include <optional>
#include <set>

#include "ecs/reactive.h"
#include "engine/draw/sorting.h"
#include "ui/views/ui_view.h"

struct GameUiBlockers {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "GameUiBlockers", .Unique = true, .Events = {{On::Added, 74}}};
    std::set<const void*> Value;
};
// These blockers hide only the HUD itself, and on every screen.
struct DefaultGameUiBlockers {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "DefaultGameUiBlockers", .Unique = true, .Events = {{On::Added, 63}}};
    std::set<const void*> Value;
};

// Hides the game UI for the lifetime of this object.
template <class Blockers>
class BlockerOf {
public:
    BlockerOf() {
        Change([this](auto& set) { set.insert(this); });
    }
    ~BlockerOf() {
        Change([this](auto& set) { set.erase(this); });
    }
    BlockerOf(const BlockerOf&) = delete;
    BlockerOf& operator=(const BlockerOf&) = delete;

private:
    template <class F>
    static void Change(F change) {
        GameContext* game = Maybe<GameContext>();
        if (!game || !game->Has<Blockers>()) return;
        change(game->Get<Blockers>().Value);
        game->Touch<Blockers>();
    }
};
using GameUiBlocker = BlockerOf<GameUiBlockers>;
using DefaultGameUiBlocker = BlockerOf<DefaultGameUiBlockers>;

// Marks a popup that covers nothing: the game UI neither hides nor counts as covered while it is open.
struct GameUiIgnoreModal {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "GameUiIgnoreModal"};
};

// Whether a screen or popup is open, or any other blocker exists.
bool IsGameUiBlocked();
// The layer of things of the world that lie over the game UI, but below screens and popups. It changes with
// GameUiBlockers.
SortingLayer LayerOverGameUi();

class GameUiView : public UiView {
public:
    virtual bool IsVisible() const;
    virtual void UpdateVisible() { SetShown(IsVisible()); }

protected:
    void Connect() override;
};

// Whether the player sees this widget, and no screen or popup covers it. A landscape screen shows the HUD below popups,
// so there a part of it may be seen and covered.
bool IsUncovered(const Widget& widget);

class DefaultGameUiView : public GameUiView {
public:
    bool IsVisible() const override;

private:
    void Connect() override;
};

// Holds a blocker while any screen or popup is open.
class GameUiModalStackBlockerSystem : public Reactive {
public:
    GameUiModalStackBlockerSystem();
    void Initialise(GameContext& game);

private:
    std::optional<GameUiBlocker> blocker;
};

// The game's own interface: what lies round the map while it is played. It makes room for screens and popups, and for
// whoever holds a blocker.
#pragma once

#include <optional>
#include <set>

#include "ecs/reactive.h"
#include "ui/views/ui_view.h"

struct GameUiBlockers {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "GameUiBlockers", .Unique = true, .Events = {{On::Added, 74}}};
    std::set<const void*> Value;
};
// These hide only what is a DefaultGameUiView.
struct DefaultGameUiBlockers {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "DefaultGameUiBlockers", .Unique = true, .Events = {{On::Added, 63}}};
    std::set<const void*> Value;
};

// Hides it as long as it lives.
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

// A screen or popup that leaves the game's interface where it is.
struct GameUiIgnoreModal {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "GameUiIgnoreModal"};
};

class GameUiView : public UiView {
public:
    virtual bool IsVisible() const;
    void UpdateVisible() { SetOn(IsVisible()); }

protected:
    void Connect() override;
};

class DefaultGameUiView : public GameUiView {
public:
    bool IsVisible() const override;

private:
    void Connect() override;
};

// Blocks while any screen or popup is open.
class GameUiBlockerSystem : public Reactive {
public:
    GameUiBlockerSystem();
    void Initialise(GameContext& game);

private:
    std::optional<GameUiBlocker> blocker;
};

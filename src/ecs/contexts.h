// The seven worlds of the game's state. Main makes them; everybody reaches them by The<GameContext>().
//
//     GameEntity item = game.Create(Collectable{}, ItemId{"teddy-bear"});
//     game.Replace(CameraZoomTarget{.ZoomTarget = 2.5f, .Duration = 0.3f});
//     for (GameEntity item : game.Group(All<Collectable>().None<Collected, Destroyed>())) ...
#pragma once

#include <bit>
#include <functional>
#include <string>
#include <string_view>
#include <tuple>
#include <vector>

#include "base/core/the.h"
#include "ecs/core/entity_index.h"
#include "ecs/core/world.h"
#include "ecs/entity.h"
#include "ecs/group.h"
#include "ecs/matcher.h"

namespace ecs {

template <In context>
class ContextOf {
public:
    explicit ContextOf(std::string_view name) : world(context, name) {}

    // Nobody sees the entity before it has all of these.
    template <class... T>
    Entity<context> Create(T... records) {
        (void)(RecordTypeIn<T, context>(), ...);
        void* const places[] = {&records..., nullptr};
        return {world, world.Create(TypeListOf<Types<T...>, Types<>, Types<>>, places)};
    }

    template <class M>
    ecs::Group<context> Group(M) const {
        static_assert(Matches<M, context>, "the records of this matcher live in another context: see their rows");
        return {world, world.Group(M::List())};
    }
    // Every entity, by creation.
    std::vector<Entity<context>> Entities() const { return Wrap(world.All()); }

    // A unique record is read and written here. Whichever entity has it is its holder; there may be none.
    template <class T>
    Entity<context> Holder() const {
        return {world, world.Holder(UniqueType<T>())};
    }
    template <class T>
    bool Has() const {
        return bool(world.Holder(UniqueType<T>()));
    }
    template <Data T>
    T& Get() {
        return *static_cast<T*>(world.Get(world.HolderOrFail(UniqueType<T>()), UniqueType<T>()));
    }
    template <Data T>
    const T& Get() const {
        return *static_cast<const T*>(world.Get(world.HolderOrFail(UniqueType<T>()), UniqueType<T>()));
    }
    // Null where nobody has it.
    template <Data T>
    T* Find() const {
        return static_cast<T*>(world.Find(world.Holder(UniqueType<T>()), UniqueType<T>()));
    }
    // Makes the holder; an error where there is one.
    template <class T>
    Entity<context> Add(T record) {
        return {world, world.CreateHolder(UniqueType<T>(), TypeListOf<Types<T>, Types<>, Types<>>, &record)};
    }
    template <class T>
    void Replace(T record) {
        if (const Entity<context> holder = Holder<T>()) {
            holder.Replace(std::move(record));
        } else {
            Create(std::move(record));
        }
    }
    template <class T>
    void Touch() {
        world.Touch(world.HolderOrFail(UniqueType<T>()), UniqueType<T>());
    }
    // Destroys the holder with all that it has.
    template <class T>
    void Remove() {
        world.Destroy(world.HolderOrFail(UniqueType<T>()));
    }
    template <Flag T>
    void Set(bool value) {
        if (Has<T>() == value) return;
        value ? void(Create(T{})) : Remove<T>();
    }

    // By the first field of a record whose row has a look-up: the entity with this key, or null; all of them.
    template <class T, class Key>
    Entity<context> FindBy(const Key& key) const {
        return {world, IndexOf<T>().Find(FieldText(key))};
    }
    template <class T, class Key>
    std::vector<Entity<context>> FindAllBy(const Key& key) const {
        return Wrap(IndexOf<T>().FindAll(FieldText(key)));
    }

    // Entities made from now on belong to this game; empty: to none.
    void TagNew(std::string_view game) { world.TagNew(game); }
    std::vector<Entity<context>> Tagged(std::string_view game) const { return Wrap(world.Tagged(game)); }
    void DestroyAll() { world.Destroy(world.All()); }

    // The steps of a frame: tells listeners what changed, then ends what lives one frame.
    void DeliverEvents() { world.DeliverEvents(); }
    void CleanUp() { world.CleanUp(); }
    // Runs after this frame's clean-up. Requests that a listener makes at once would end before any system sees them.
    void NextFrame(std::function<void()> run) { world.NextFrame(std::move(run)); }

    std::string_view Name() const { return world.Name(); }
    std::string Describe() const { return world.Describe(); }
    World& Home() const { return world; }

private:
    template <class T>
    static constexpr const RecordType& UniqueType() {
        static_assert(Unique<T>, "only unique records are read and written on the context: use an entity that has it");
        return RecordTypeIn<T, context>();
    }
    template <class T>
    EntityIndex& IndexOf() const {
        static_assert(T::Row.Lookup != Lookup::None, "entities are found by records whose row has a Lookup");
        return world.Index(RecordTypeIn<T, context>());
    }
    std::vector<Entity<context>> Wrap(const std::vector<Entry>& entries) const {
        std::vector<Entity<context>> entities;
        for (Entry entry : entries) entities.emplace_back(world, entry);
        return entities;
    }

    mutable World world;  // groups and look-ups are made when first asked for
};

}  // namespace ecs

class AppContext : public ecs::ContextOf<In::App> {
public:
    AppContext() : ContextOf("App") {}
};
class AudioContext : public ecs::ContextOf<In::Audio> {
public:
    AudioContext() : ContextOf("Audio") {}
};
class BattlePassContext : public ecs::ContextOf<In::BattlePass> {
public:
    BattlePassContext() : ContextOf("BattlePass") {}
};
class ConfigContext : public ecs::ContextOf<In::Config> {
public:
    ConfigContext() : ContextOf("Config") {}
};
class GameContext : public ecs::ContextOf<In::Game> {
public:
    GameContext() : ContextOf("Game") {}
};
class GameStateContext : public ecs::ContextOf<In::GameState> {
public:
    GameStateContext() : ContextOf("GameState") {}
};
class InputContext : public ecs::ContextOf<In::Input> {
public:
    InputContext() : ContextOf("Input") {}
};

namespace ecs {
template <In context>
using ContextType = std::tuple_element_t<std::countr_zero(static_cast<unsigned>(context)),
                                         std::tuple<AppContext, AudioContext, BattlePassContext, ConfigContext,
                                                    GameContext, GameStateContext, InputContext>>;
}

// Main makes one, a test its own.
struct Contexts {
    AppContext App;
    AudioContext Audio;
    BattlePassContext BattlePass;
    ConfigContext Config;
    GameContext Game;
    GameStateContext GameState;
    InputContext Input;

private:
    Provide<AppContext> app{App};
    Provide<AudioContext> audio{Audio};
    Provide<BattlePassContext> battlePass{BattlePass};
    Provide<ConfigContext> config{Config};
    Provide<GameContext> game{Game};
    Provide<GameStateContext> gameState{GameState};
    Provide<InputContext> input{Input};
};

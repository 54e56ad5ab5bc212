// The seven entity contexts that hold the game's state. They are created at startup and reached by The<AppContext>()
// and so on, the game's own by Game().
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
#include "ecs/entity.h"
#include "ecs/entity_index.h"
#include "ecs/group.h"
#include "ecs/matcher.h"
#include "ecs/world.h"

namespace ecs {

template <In context>
class ContextOf {
public:
    explicit ContextOf(std::string_view name) : world(context, name) {}

    // Creates the entity with all these records at once, so groups and listeners never see it incomplete.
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
    // All entities in creation order.
    std::vector<Entity<context>> Entities() const { return Wrap(world.All()); }

    // Unique records are accessed through the context. The holder is the entity that has the record; there may be none.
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
    // Returns null if no entity has the record.
    template <Data T>
    T* Find() const {
        return static_cast<T*>(world.Find(world.Holder(UniqueType<T>()), UniqueType<T>()));
    }
    // Creates the holder. Throws if there already is one.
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
    // Destroys the holder, including its other records.
    template <class T>
    void Remove() {
        world.Destroy(world.HolderOrFail(UniqueType<T>()));
    }
    // Does nothing for records that no entity has.
    template <class... T>
    void RemoveIfPresent() {
        ((Has<T>() ? Remove<T>() : void()), ...);
    }
    template <Flag T>
    void Set(bool value) {
        if (Has<T>() == value) return;
        value ? void(Create(T{})) : Remove<T>();
    }

    // Finds entities by the first field of a record whose row declares a Lookup. FindBy returns null if there is none.
    template <class T, class Key>
    Entity<context> FindBy(const Key& key) const {
        return {world, IndexOf<T>().Find(FieldText(key))};
    }
    template <class T, class Key>
    std::vector<Entity<context>> FindAllBy(const Key& key) const {
        return Wrap(IndexOf<T>().FindAll(FieldText(key)));
    }

    // Tags all entities created from now on with this game's name. An empty name stops tagging.
    void TagNew(std::string_view game) { world.TagNew(game); }
    std::vector<Entity<context>> Tagged(std::string_view game) const { return Wrap(world.Tagged(game)); }
    void DestroyAll() { world.Destroy(world.All()); }
    // Destroys every entity with a record whose row says EndsWithMap.
    void EndMap() { world.EndMap(); }

    // The two steps of a frame: notify listeners of changes, then remove one-frame records.
    void DeliverEvents() { world.DeliverEvents(); }
    void CleanUp() { world.CleanUp(); }
    // Runs the callback after this frame's cleanup. Listeners use it to create one-frame requests, which would
    // otherwise be removed before any system saw them.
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

    mutable World world;  // groups and indices are created lazily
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

// The context that most code uses.
inline GameContext& Game() { return The<GameContext>(); }

namespace ecs {
template <In context>
using ContextType = std::tuple_element_t<std::countr_zero(static_cast<unsigned>(context)),
                                         std::tuple<AppContext, AudioContext, BattlePassContext, ConfigContext,
                                                    GameContext, GameStateContext, InputContext>>;

// The group that Feature asks for when a system has a While.
template <class A, class B, class N>
Members& MembersOf(Matcher<A, B, N>) {
    using Wanted = Matcher<A, B, N>;
    return The<ContextType<static_cast<In>(Wanted::Contexts)>>().Home().Group(Wanted::List());
}
}  // namespace ecs

// Owns and provides all contexts. The app has one instance, and each test makes its own.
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

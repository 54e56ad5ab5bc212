/*
 * Keeps one stack of open modals per category, and a history of those that were on top. Gaining or
 * losing Modal moves an entity in or out of its stack, and the stack systems then set TopModal and
 * a state for the view to act on. A new TopModal moves its entity to the end of the history, and a
 * touched history reports the screen name to tracking. The systems pass work on through these
 * records, so their order in ModalFeature matters.
 */
#include "ui/modals/modal_feature.h"

#include <algorithm>
#include <cctype>

#include "app/hub/app_paused_service.h"
#include "app/systems/game_records.h"
#include "app/tracking/tracking.h"
#include "ecs/reactive.h"

namespace {

using Entities = std::span<const GameEntity>;

// A modal of another category, such as CollectionPage, gets no stack and is therefore not made top
// here.
constexpr ModalCategory StackedCategories[] = {ModalCategory::Screen, ModalCategory::Popup, ModalCategory::ModalPopup};

// The view reads the state when it hears that TopModal changed, so the two are set together.
void SetTop(GameEntity entity, bool isTop, ModalState state) {
    entity.Set<TopModal>(isTop);
    entity.Replace(ModalStateRecord{state});
}

// The systems below and ModalService fetch the history and the stacks without checking for them,
// so they must exist first, even if empty.
struct InitialiseModals {
    void Initialise(AppContext& app, GameContext& game) {
        game.Replace(ModalHistory{});
        for (const ModalCategory category : StackedCategories) app.Create(ModalStack{category, {}});
    }
};

// A modal leaves its stack in the frame in which it closes, while its view still plays the closing animation.
struct RemoveModalWhenDestroyedSystem : Reactive {
    // Taking Modal away is what sets off both removals, from the history and from the stack.
    RemoveModalWhenDestroyedSystem()
        : Reactive(
              Added<Destroyed>(), [](GameEntity entity) { return entity.Has<Destroyed>() && entity.Has<Modal>(); },
              [](GameEntity entity) { entity.Set<Modal>(false); }) {}
};

struct AddModalToHistorySystem : Reactive {
    AddModalToHistorySystem()
        : Reactive(Added<TopModal>(), [](Entities tops) {
              GameContext& game = Game();
              std::vector<GameEntity>& history = game.Get<ModalHistory>().Value;
              for (const GameEntity top : tops) {
                  // Erasing first keeps an entity in the history once, at the place of its latest
                  // turn on top: A, B and then A again gives B, A.
                  std::erase(history, top);
                  history.push_back(top);
              }
              // The vector was changed in place, so the touch is what tells TrackTopModalSystem
              // about it.
              game.Touch<ModalHistory>();
          }) {}
};

struct RemoveModalFromHistorySystem : Reactive {
    // Always lets through entities that no longer exist, too; their handles must also leave the
    // history.
    RemoveModalFromHistorySystem()
        : Reactive(Removed<Modal>(), Always, [](Entities gone) {
              GameContext& game = Game();
              for (const GameEntity entity : gone) std::erase(game.Get<ModalHistory>().Value, entity);
              game.Touch<ModalHistory>();
          }) {}
};

struct TrackTopModalSystem : Reactive {
    TrackTopModalSystem() : Reactive(Added<ModalHistory>(), [](GameEntity) { TrackTop(); }) {}

    void Initialise() {
        if (AppPausedService* pauses = Maybe<AppPausedService>()) {
            // An ad changes the screen name without changing the history, so both its start and
            // its end are reported from here.
            ads = pauses->ShowingAdChanged.Connect([](bool) { TrackTop(); });
        }
    }
    static void TrackTop() {
        const AppEntity game = The<AppContext>().Holder<ActiveGame>();
        Tracking* tracking = Maybe<Tracking>();
        if (!tracking) return;
        tracking->TrackScreen(game ? game.Get<GameRecord>().GameName : "", The<ModalService>().ScreenName());
    }

    Connection ads;
};

struct RemoveModalSystem : Reactive {
    RemoveModalSystem()
        : Reactive(
              Removed<Modal>(), [](GameEntity entity) { return !entity.Has<Modal>(); },
              [](Entities gone) {
                  for (const ModalCategory category : StackedCategories) RemoveFrom(category, gone);
              }) {}

    static void RemoveFrom(ModalCategory category, Entities gone) {
        const AppEntity stack = The<AppContext>().FindBy<ModalStack>(category);
        std::vector<GameEntity>& stacked = stack.Get<ModalStack>().Value;
        bool hasRemoved = false;
        for (const GameEntity entity : gone) {
            const ModalCategoryRecord* own = entity.Find<ModalCategoryRecord>();
            // An entity without a category record cannot say where it belonged, so it is looked
            // for in each stack.
            if (own && own->Value != category) continue;
            hasRemoved = true;
            if (entity) SetTop(entity, false, ModalState::Hide);
            std::erase(stacked, entity);
        }
        if (!hasRemoved) return;
        stack.Touch<ModalStack>();
        // Closing C in the stack A, B, C makes B the top with Resume. If B has never been shown,
        // its view takes this as Show.
        if (!stacked.empty()) SetTop(stacked.back(), true, ModalState::Resume);
    }
};

// Runs after the removal, so that closing one popup and opening another does not flash the one below.
struct AddModalSystem : Reactive {
    AddModalSystem()
        : Reactive(
              Added<Modal>(),
              [](GameEntity entity) { return entity.Has<Modal>() && entity.Has<ModalCategoryRecord>(); },
              [](Entities added) {
                  for (const ModalCategory category : StackedCategories) AddTo(category, added);
              }) {}

    static void AddTo(ModalCategory category, Entities added) {
        std::vector<GameEntity> own;
        for (const GameEntity entity : added) {
            if (entity.Get<ModalCategoryRecord>().Value == category) own.push_back(entity);
        }
        if (own.empty()) return;
        // Modals that arrive together are stacked in the order of their creation, whatever order
        // the system received them in.
        std::ranges::sort(own, {}, &GameEntity::CreationIndex);

        const AppEntity stack = The<AppContext>().FindBy<ModalStack>(category);
        std::vector<GameEntity>& stacked = stack.Get<ModalStack>().Value;
        if (!stacked.empty()) SetTop(stacked.back(), false, ModalState::Suspend);
        // With A on the stack and B and C arriving together, A is suspended, B starts out
        // suspended without ever being top, and C is shown. B's view stays hidden until C goes.
        for (const GameEntity entity : own) entity.Replace(ModalStateRecord{ModalState::Suspend});
        stacked.insert(stacked.end(), own.begin(), own.end());
        SetTop(stacked.back(), true, ModalState::Show);
        stack.Touch<ModalStack>();
    }
};

}  // namespace

// A destroyed modal loses Modal first, so the removal systems after it can handle it in the same
// frame. RemoveModalSystem has to stay ahead of AddModalSystem.
ModalFeature::ModalFeature() : Feature("Modals") {
    Add<InitialiseModals>();
    Add<RemoveModalWhenDestroyedSystem>();
    Add<AddModalToHistorySystem>();
    Add<RemoveModalFromHistorySystem>();
    Add<TrackTopModalSystem>();
    Add<RemoveModalSystem>();
    Add<AddModalSystem>();
}

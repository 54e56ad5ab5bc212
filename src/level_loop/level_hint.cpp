/*
 * Ties the LevelHint record to the user data. The first system loads it at the start and saves
 * after an addition or removal, the second loads it again when the user data is loaded, and the
 * third removes a hint that belongs to another level.
 */
#include "level_loop/level_hint.h"

#include "level_loop/level_user_data.h"

namespace {

void LoadLevelHint() {
    if (The<UserData>().Has(LevelHintKey)) Game().Replace(LevelHint{ReadLevelCounter(LevelHintKey)});
}

// No record means no key, so a removed hint does not return on the next load.
void SaveLevelHint() {
    if (const LevelHint* hint = Game().Find<LevelHint>()) {
        The<UserData>().SetInt(LevelHintKey, hint->Value);
    } else {
        The<UserData>().Delete(LevelHintKey);
    }
}

class LevelHintUserDataSystem : public Reactive {
public:
    LevelHintUserDataSystem()
        : Reactive(Added<LevelHint>() | Removed<LevelHint>(), Always,
                   [](std::span<const GameEntity>) { SaveLevelHint(); }) {}

    void Initialise() { LoadLevelHint(); }
};

class LevelHintUserDataLoadedSystem {
public:
    void Initialise(UserData& data) { data.WhenLoaded(life, LoadLevelHint); }
    void TearDown() { life.End(); }

private:
    Scope life{"level hint"};
};

class RemoveLevelHintSystem : public Reactive {
public:
    RemoveLevelHintSystem()
        : Reactive(Added<CompletedLevels>(), [](GameEntity completed) {
              const LevelHint* hint = Game().Find<LevelHint>();
              // The hint stores a completed count: a hint of 4 survives restarts at 4 and is
              // removed at 5.
              if (hint && hint->Value != completed.Get<CompletedLevels>().Value) Game().Remove<LevelHint>();
          }) {}
};

}  // namespace

LevelHintFeature::LevelHintFeature() : Feature("LevelHintFeature") {
    Add<LevelHintUserDataSystem>();
    Add<LevelHintUserDataLoadedSystem>();
    Add<RemoveLevelHintSystem>();
}

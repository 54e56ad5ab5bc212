#include "game/map/taps/find_sound.h"

#include "app/config/config.h"
#include "base/core/clock.h"
#include "game/map/finds.h"
#include "game/map/item_records.h"
#include "game/map/loading/custom_level_provider.h"
#include "game/map/map_service.h"
#include "game/model/items/collectables_config.h"
#include "game/model/modes/game_mode_data.h"
#include "ui/sound/sounds.h"

void PlayAfterFind(std::string clip) {
    Later(MapLife(), 0.3, [clip = std::move(clip)] { CreateGameAudio(clip); });
}

PlaySoundOnCollectedElementSystem::PlaySoundOnCollectedElementSystem()
    : Reactive(Added<Collected>(), IsNewFind, [this](std::span<const GameEntity>) { Play(); }) {}

void PlaySoundOnCollectedElementSystem::Play() {
    // The scales of several instruments follow each other, "find-1" to "find-24". A long search ends a scale.
    constexpr int Steps = 8, Notes = 3 * Steps;
    constexpr double LongSearch = 25;  // seconds; a find usually takes half of that
    const double now = The<Clock>().Time();
    if (now - last > LongSearch) note = (note + Steps - 1) / Steps * Steps;
    last = now;
    const GameModeData* mode = GetCurrentMode();
    std::string clip =
        (mode && mode->FindSound ? mode->FindSound : Config<CollectablesConfig>().CollectedElementAudioClip).Key;
    // A clip without a number has no scale.
    if (clip.ends_with("-1")) clip.replace(clip.size() - 1, 1, std::to_string(note++ % Notes + 1));
    CreateAppAudio(clip);
}

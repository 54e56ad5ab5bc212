#include "game/map/taps/find_sound.h"

#include "app/config/config.h"
#include "base/core/clock.h"
#include "game/map/finds.h"
#include "game/map/item_records.h"
#include "game/map/map_service.h"
#include "game/model/items/collectables_config.h"
#include "game/model/modes/game_mode_data.h"
#include "ui/sound/sounds.h"

PlaySoundOnCollectedElementSystem::PlaySoundOnCollectedElementSystem()
    : Reactive(Added<Collected>(), IsNewFind, [this](std::span<const GameEntity>) { Play(); }) {}

void PlaySoundOnCollectedElementSystem::Play() {
    constexpr double QuickSuccession = 2.5;  // seconds
    constexpr int HighestStep = 8;
    const double now = The<Clock>().Time();
    step = now - last < QuickSuccession ? std::min(step + 1, HighestStep) : 1;
    last = now;
    // "find-1" is followed by "find-2". A clip without such a number has no steps.
    const GameModeData* mode = GetCurrentMode();
    std::string clip =
        (mode && mode->FindSound ? mode->FindSound : Config<CollectablesConfig>().CollectedElementAudioClip).Key;
    if (clip.ends_with("-1")) clip.back() = static_cast<char>('0' + step);
    CreateAppAudio(clip);
}

#include "game/level/flow/level_end_animation.h"

#include "base/text/text.h"
#include "engine/canvas/interface.h"
#include "game/map/map_records.h"
#include "ui/views/view_records.h"

void LevelEndAnimation::OnLinked() {
    Heard.On<Removed<MapDataRecord>>(The<GameContext>(), [this] { Close(); });
    Play(WhileLinked).Forget();
}

Task<> LevelEndAnimation::Play(Scope&) {
    PlayAnimation();
    double seconds = 0;
    FromText(The<Interface>().Fact(LinkedEntity().Get<Asset>().Value, "Seconds"), seconds);
    co_await Seconds(seconds, Time::Real);
    LinkedEntity().Get<TaskCompletionSource>().Value->Give(true);
    co_await Seconds(1, Time::Real);  // fades away while the popup comes
    Close();
}

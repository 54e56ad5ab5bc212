#include "game/flow/reward_popup.h"

#include "app/device/taptic_feedback.h"
#include "base/fields.h"
#include "game/content/consumable_data.h"
#include "game/content/game_mode_data.h"
#include "game/content/world_data.h"
#include "game/map/map_service.h"
#include "ui/sound/sounds.h"

template <class F>
void Fields(F& f, RewardRow& r) {
    f("Icon", r.Icon), f("Amount", r.Amount);
}

void GameModeRewardPopup::Describe(Names& names) {
    names("Picture", Picture)("IsOpen", IsOpen)("Rewards", Rewards)("OpenChest", &GameModeRewardPopup::OpenChest);
}

void GameModeRewardPopup::OnLinked() {
    MapPopup::OnLinked();
    const MapData* map = CurrentMap();
    const GameModeRewardData* reward = map ? ModeOf(*map).Reward.Get() : nullptr;
    if (!reward || !reward->IsFilled()) return Close();
    Picture = reward->ChestDisplay->ChestOff.Key;
    std::vector<RewardRow> rows;
    for (const ProductReward& line : reward->Rewards) rows.push_back({line.RewardData->Icon.Key, line.Amount});
    Rewards.Show(std::move(rows));
}

void GameModeRewardPopup::OpenChest() {
    Picture = ModeOf(*CurrentMap()).Reward->ChestDisplay->ChestOn.Key;
    IsOpen = true;
    PlayAnimation("Open");
    CreateAppAudio("reward");
    TapticFeedback(ImpactFeedback::Medium);
}

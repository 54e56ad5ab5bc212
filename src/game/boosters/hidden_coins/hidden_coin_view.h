// A hidden coin. Its first sprite is the coin, which has a picture of its own on black-and-white maps.
#pragma once

#include "engine/scene/sprite_view.h"
#include "game/boosters/pickups/collectable_consumable_view.h"
#include "game/map/map_service.h"
#include "game/model/modes/game_mode_data.h"

struct HiddenCoinSettings : CollectableConsumableSettings {
    std::string BwMapSprite;  // shown at twice its size
};
template <class F>
void Fields(F& f, HiddenCoinSettings& s) {
    Fields(f, static_cast<CollectableConsumableSettings&>(s));
    f("BwMapSprite", s.BwMapSprite);
}

class CollectableConsumableHiddenCoinsView : public CollectableConsumableView {
public:
    explicit CollectableConsumableHiddenCoinsView(const HiddenCoinSettings& settings)
        : CollectableConsumableView(settings), greyPicture(settings.BwMapSprite) {}

    void OnLinked() override {
        CollectableConsumableView::OnLinked();
        const GameModeData* mode = GetCurrentMode();
        if (!mode || mode->Type < GameMode::ClassicBlackAndWhite || mode->Type > GameMode::EliteHuntBlackAndWhite)
            return;
        SpriteView& coin = *Sprites().front();
        coin.SetPicture(greyPicture);
        coin.Owner().SetLocalScale(2);
    }

private:
    const std::string greyPicture;
};

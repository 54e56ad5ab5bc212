/*
 * Shows a chest that shakes, springs open and reports when it is done. Setup closes it and stores
 * both pictures, and Open adds sound, haptics and the callback to the bare animation of
 * ShowOpening. The delays run on real time.
 */
#include "game/economy/widgets/chest_view.h"

#include "app/device/taptic_feedback.h"
#include "base/records/fields.h"
#include "game/model/products/consumable_data.h"
#include "ui/sound/sounds.h"

void ChestView::Setup(std::vector<RewardRow> rewards, const ChestDisplayData& display) {
    // A lid still waiting from an earlier opening would otherwise put the open picture on the
    // newly closed chest.
    lid.Kill();
    Picture = display.ChestOff.Key;
    openPicture = display.ChestOn.Key;
    IsOpen = false;
    Rewards.Show(std::move(rewards));
}

void ChestView::Open(std::function<void()> onOpened) {
    constexpr double OpeningSeconds = 0.8;  // the length of the template's animation
    if (onOpened) The<Tweens>().After(Life, OpeningSeconds, std::move(onOpened)).On(Time::Real);
    ShowOpening();
    const auto celebrate = [] {
        CreateAppAudio("reward");
        TapticFeedback(ImpactFeedback::Medium);
    };
    The<Tweens>().After(Life, LidSeconds, celebrate).On(Time::Real);
}

void ChestView::ShowOpening() {
    lid = The<Tweens>().After(Life, LidSeconds, [this] { Picture = openPicture; }).On(Time::Real);
    IsOpen = true;
    PlayAnimation("Open");
}

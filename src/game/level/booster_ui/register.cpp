/*
 * Registers the booster views and a print called boosters, which writes the state of the boosters
 * as JSON. PrintBoosters fills a BoostersLine from the game's records and rules, from the camera
 * lock and from the buttons of the bottom bar. The Fields functions then give each value its JSON
 * name, so a new value needs a member, a line in Fields and a step that fills it.
 */
#include "game/level/booster_ui/register.h"

#include "app/startup/registry.h"
#include "base/containers/ordered_map.h"
#include "base/records/fields.h"
#include "base/records/json.h"
#include "base/text/text.h"
#include "game/boosters/activation/booster_queries.h"
#include "game/boosters/activation/booster_records.h"
#include "game/boosters/video_offers/rv_offers.h"
#include "game/level/booster_ui/booster_views.h"
#include "game/level/hud/booster_button.h"
#include "game/level/hud/bottom_bar.h"
#include "game/level/hud/trovara_game_ui_view.h"
#include "game/map/camera/camera_service.h"
#include "game/map/item_records.h"
#include "game/model/products/boosters.h"
#include "game/model/products/consumable_data.h"

namespace {

// The values that a button reports about itself, not those of the inventory.
struct ButtonLine {
    bool Shown = false;
    int Count = 0;
    std::string State;
};
// Active stays empty while no booster runs, and the lists stay empty where no entity matches.
struct BoostersLine {
    std::string Active;
    int SecondsLeft = 0;
    OrderedMap<std::string, bool> Unlocked;
    OrderedMap<std::string, ButtonLine> Buttons;
    std::vector<std::string> Targets, Hinted, Lit, VideoOffers;
    bool CameraLocked = false;
};

template <class F>
void Fields(F& f, ButtonLine& b) {
    f("shown", b.Shown);
    f("count", b.Count);
    f("state", b.State);
}
template <class F>
void Fields(F& f, BoostersLine& b) {
    f("active", b.Active);
    f("secondsLeft", b.SecondsLeft);
    f("unlocked", b.Unlocked);
    f("buttons", b.Buttons);
    f("targets", b.Targets);
    f("hinted", b.Hinted);
    f("lit", b.Lit);
    f("cameraLocked", b.CameraLocked);
    f("videoOffers", b.VideoOffers);
}

// Appends the ids of the items that have this record and are still to find.
template <class Mark>
void AddIds(std::vector<std::string>& ids) {
    // The type of All depends on Mark, so the word template is needed for None to be read as a
    // template call.
    for (const GameEntity item : Game().Group(All<Mark, ItemId>().template None<Collected, Destroyed>())) {
        ids.push_back(item.Get<ItemId>().Value);
    }
}

std::string PrintBoosters() {
    const GameContext& game = Game();
    // The cast drops the fraction: 4.9 seconds left are printed as 4.
    BoostersLine line{.SecondsLeft = static_cast<int>(BoosterSecondsLeft()), .CameraLocked = IsCameraLocked()};
    if (const ActiveBooster* active = game.Find<ActiveBooster>()) line.Active = NameOf(active->Value->Type);
    for (const ConsumableType type : GetBoosterTypes()) line.Unlocked[std::string(NameOf(type))] = IsUnlocked(type);
    // Without a HUD or a bottom bar Buttons stays empty, and the rest is still printed.
    if (const BaseBottomBarView* bar = MainHud() ? MainHud()->BottomBarView() : nullptr) {
        for (const BoosterButton* button : bar->BoosterButtons()) {
            // The key is the booster's type, so a second button of the same type would replace the
            // entry of the first.
            line.Buttons[std::string(NameOf(button->Data().Type))] = {button->IsShown(), button->ShownAmount(),
                                                                      LowerCase(NameOf(button->State()))};
        }
    }
    // One list serves two boosters: it holds the dart targets while the darts are active, and
    // otherwise the compass targets, even if no booster is active.
    IsBoosterActive(ConsumableType::Darts) ? AddIds<DartTarget>(line.Targets) : AddIds<CompassTarget>(line.Targets);
    AddIds<HintTarget>(line.Hinted);
    AddIds<LanternAffectedCollectable>(line.Lit);
    // AddIds does not fit here: it would skip collected items, and an offer names its item inside
    // its own record.
    for (const GameEntity offer : game.Group(All<RvOfferForCollectedItem>().None<Destroyed>())) {
        line.VideoOffers.push_back(offer.Get<RvOfferForCollectedItem>().ItemId);
    }
    return WriteJson(line);
}

}  // namespace

void RegisterBoosterUi(Registry& registry) {
    // One class serves all four templates.
    for (const char* name : {"CompassButton", "DartsButton", "LanternButton", "MagnifyingGlassButton"}) {
        registry.AddView<BoosterButton>(name);
    }
    registry.AddView<CompassTutorialView>("CompassTutorial View");
    registry.AddView<AddTimeButton>();
    registry.AddPrint("boosters", PrintBoosters);
}

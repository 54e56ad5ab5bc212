/*
 * Hands a chest request to its popup through a record in the game context. CreateGenericChestPopup
 * stores the request and creates the popup, which copies it when it is linked and works from that
 * copy until it closes. The open-chest command builds such a request from the words of a script.
 */
#include "game/level/flow/generic_chest_popup.h"

#include "app/assets/assets.h"
#include "app/startup/registry.h"
#include "base/core/enums.h"
#include "engine/script/script_player.h"
#include "game/level/navigation/going_home.h"
#include "game/map/map_service.h"
#include "ui/views/create_view.h"

namespace {

// A look is authored in content/chests under the name of its type.
AssetRef<ChestDisplayData> GetDisplayData(ChestDisplayType type) {
    std::string key(NameOf(type));
    // A type without a look of its own gets the one called Chest, and the changed key is used for
    // both parts of the reference.
    if (!Assets<ChestDisplayData>().Find(key)) key = "Chest";
    return {key, Assets<ChestDisplayData>().Find(key)};
}

bool OpenChestCommand(ScriptCall& call) {
    const std::string& key = call.Word(0, "the rewards");
    const GameModeRewardData* reward = Assets<GameModeRewardData>().Find(key);
    if (!reward) Fail("there are no rewards '{}'", key);
    const std::string& how = call.Word(1, "free, video or double");
    // Any word but video and double gives a free chest, even a misspelled one.
    GenericChestRewards request{reward->Rewards, how == "video", "cheats"};
    request.IsDoubleClaimEnabled = how == "double";
    if (call.Count() > 2 && !FromText(TypeOf<ChestDisplayType>(), &request.DisplayType, call.Word(2, "the look")))
        Fail("there is no such look");
    CreateGenericChestPopup(std::move(request));
    return true;
}

}  // namespace

GameEntity CreateGenericChestPopup(GenericChestRewards request) {
    // The request must be stored before the popup is created, because OnLinked closes the popup if
    // it finds none.
    Game().Replace(std::move(request));
    return CreateGamePopup("GenericChestPopupView");
}

void GenericChestPopupView::Describe(Names& names) {
    ChestPopupView::Describe(names);
    names("Title", Title);
}

void GenericChestPopupView::OnLinked() {
    const GenericChestRewards* latest = Game().Find<GenericChestRewards>();
    if (!latest) return ModalStageView::Close();
    // The copy keeps the callbacks of this popup even if a later request replaces the record.
    request = *latest;
    Title = request.CustomTitleText.empty() ? "@Reward.Title" : request.CustomTitleText;
    Setup({GetDisplayData(request.DisplayType), request.Rewards}, request.OpenWithRv, request.TrackingId,
          request.IsDoubleClaimEnabled);
}

void GenericChestPopupView::OnClaimed() {
    if (request.OnClaimed) request.OnClaimed();
}

void GenericChestPopupView::OnClosed() {
    // With GoHomeAfterPopupClosed set, OnClosed is not called. Without the flag and without a
    // callback, the popup also leads home, provided that there is a current map.
    if (!request.GoHomeAfterPopupClosed && request.OnClosed) return request.OnClosed();
    if (CurrentMap()) GoBackHome();
}

void RegisterGenericChest(Registry& registry) {
    registry.AddView<GenericChestPopupView>();
    registry.AddCommand("open-chest", OpenChestCommand);
}

/*
 * Answers questions about open modals from two sources: the group of entities with a category and
 * no Destroyed mark, and the stacks and history that the modal systems keep. Closing merely sets
 * the mark, and the stacks follow when those systems run. Until then GetTopModalEntity can still
 * return a modal that Find no longer sees.
 */
#include "ui/modals/modal_service.h"

#include "app/hub/app_paused_service.h"
#include "app/systems/game_records.h"
#include "base/text/text.h"

static auto Modals() { return Game().Group(All<ModalCategoryRecord>().None<Destroyed>()); }

bool ModalService::HasAnyModalUi() const { return !Modals().IsEmpty(); }

GameEntity ModalService::GetTopModalEntity() const {
    // From front to back, so the first stack that is not empty holds the answer.
    for (const ModalCategory category : {ModalCategory::ModalPopup, ModalCategory::Popup, ModalCategory::Screen}) {
        const auto& stacked = The<AppContext>().FindBy<ModalStack>(category).Get<ModalStack>().Value;
        if (!stacked.empty()) return stacked.back();
    }
    return {};
}

GameEntity ModalService::Find(const std::function<bool(GameEntity)>& fits) const {
    for (const GameEntity entity : Modals()) {
        if (fits(entity)) return entity;
    }
    return {};
}

void ModalService::CloseAllModals(ModalCategory category) {
    for (const GameEntity entity : Modals()) {
        if (entity.Get<ModalCategoryRecord>().Value == category) entity.Set<Destroyed>(true);
    }
}

// In a game called "Trovara", "Trovara SettingsScreen" becomes "trovarasettingsscreen", then
// "settingsscreen", then "settings". A running ad takes precedence over the history.
std::string ModalService::ScreenName() const {
    const std::vector<GameEntity>& history = Game().Get<ModalHistory>().Value;
    std::string name = "game";
    const AppPausedService* pauses = Maybe<AppPausedService>();
    if (pauses && pauses->IsShowingAd()) {
        name = "ad";
    } else if (!history.empty() && history.back().Has<Asset>()) {
        name = LowerCase(history.back().Get<Asset>().Value);
    }
    name = ReplaceAll(name, " ", "");
    if (const AppEntity game = The<AppContext>().Holder<ActiveGame>()) {
        name = ReplaceAll(name, LowerCase(game.Get<GameRecord>().GameName), "");
    }
    for (const std::string_view kind : {"popup", "menu", "screen"}) name = ReplaceAll(name, kind, "");
    return name;
}

Task<> ModalService::AwaitUntilCloses(Scope&, GameEntity modal) {
    // This completes at the Destroyed mark, while the closing animation may still play. The null
    // test comes first for an entity that is already gone.
    co_await Until([modal] { return !modal || modal.Has<Destroyed>(); });
}

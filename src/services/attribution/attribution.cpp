/*
 * Writes the attribution kit's global parameters to the journal and keeps the "game" parameter in
 * step with the active game. The kit is made before PlayedGame, whose constructor may already
 * report to it.
 */
#include "services/attribution/attribution.h"

#include "app/startup/loader.h"
#include "app/systems/game_records.h"
#include "ecs/contexts.h"
#include "ecs/subscriptions.h"
#include "engine/device/journal.h"

namespace {

struct AttributionOnDesk : Attribution {
    void SetGlobalParameter(std::string name, std::string value) override {
        The<Journal>().Write("attribution: {} is '{}'", name, value);
    }
};

class PlayedGame {
public:
    PlayedGame() {
        heard.On<Added<ActiveGame>>(The<AppContext>(), [](AppEntity) { Tell(); });
        heard.On<Removed<ActiveGame>>(The<AppContext>(), [](AppEntity) { Tell(); });
        // The subscriptions hear only later changes, so a game that is already active is told
        // here.
        if (The<AppContext>().Has<ActiveGame>()) Tell();
    }

private:
    static void Tell() {
        const AppEntity game = The<AppContext>().Holder<ActiveGame>();
        The<Attribution>().SetGlobalParameter("game", game ? game.Get<GameRecord>().GameName : "");
    }
    Subscriptions heard;
};

}  // namespace

void CreateAttribution(Loading& loading) {
    loading.Make<AttributionOnDesk, Attribution>();
    loading.Make<PlayedGame>();
}

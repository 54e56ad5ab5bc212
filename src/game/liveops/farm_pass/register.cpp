/*
 * Registers the farm pass with the app: its reward kinds, products, theme and config, its views,
 * and then tools for debugging and scripts. The tools look up the running pass each time they are
 * used, so they can be registered before any pass exists. Without a pass, the print gives an empty
 * object and the debug pages are empty. The script commands work over several frames: TapReward is
 * called again and again until it reports that its tap is over.
 */
#include "game/liveops/farm_pass/register.h"

#include <cmath>

#include "app/debug/debug_page.h"
#include "app/startup/registry.h"
#include "base/records/fields.h"
#include "base/records/json.h"
#include "engine/script/engine_commands.h"
#include "engine/script/script_player.h"
#include "game/liveops/battle_pass/battle_pass_feature.h"
#include "game/liveops/battle_pass/battle_pass_levels.h"
#include "game/liveops/battle_pass/battle_pass_products.h"
#include "game/liveops/battle_pass/battle_pass_rewards.h"
#include "game/liveops/battle_pass/battle_pass_season.h"
#include "game/liveops/battle_pass/battle_pass_widgets.h"
#include "game/liveops/battle_pass/main_screen.h"
#include "game/liveops/farm_pass/farm_pass_config.h"
#include "game/liveops/farm_pass/farm_pass_feature.h"
#include "game/liveops/farm_pass/map_tokens.h"
#include "game/map/item_records.h"
#include "game/map/taps/tap_item_command.h"
#include "ui/modals/modal_service.h"

using namespace BattlePassService;

namespace {

struct RewardLine {
    int Level = 0;
    std::string Track, Name, State;
};

// A snapshot of the pass for the "pass" print. PrintPass fills it anew on each call.
struct PassLine {
    std::string Id;
    bool Active = false, LastChance = false;
    int SecondsLeft = 0, Level = 0, Tokens = 0, TotalTokens = 0, TokensToday = 0, TokensOnMap = 0;
    bool ButtonShown = false, ScreenSeen = false, GoldenTicket = false, AllRewardsBought = false, ExtraDuration = false;
    // A Booster of 0 means that no booster is on the pass, as PrintPass asks for the multiplier
    // only when there is one.
    int Booster = 0, BoosterSecondsLeft = 0;
    std::vector<RewardLine> Rewards = {};
};

template <class F>
void Fields(F& f, RewardLine& r) {
    f("level", r.Level);
    f("track", r.Track);
    f("name", r.Name);
    f("state", r.State);
}

// These keys are what readers of the printed JSON rely on. A member of PassLine that isn't listed
// here doesn't reach the output.
template <class F>
void Fields(F& f, PassLine& p) {
    f("id", p.Id);
    f("active", p.Active);
    f("lastChance", p.LastChance);
    f("secondsLeft", p.SecondsLeft);
    f("level", p.Level);
    f("tokens", p.Tokens);
    f("totalTokens", p.TotalTokens);
    f("tokensToday", p.TokensToday);
    f("tokensOnMap", p.TokensOnMap);
    f("buttonShown", p.ButtonShown);
    f("screenSeen", p.ScreenSeen);
    f("goldenTicket", p.GoldenTicket);
    f("allRewardsBought", p.AllRewardsBought);
    f("extraDuration", p.ExtraDuration);
    f("booster", p.Booster);
    f("boosterSecondsLeft", p.BoosterSecondsLeft);
    f("rewards", p.Rewards);
}

template <class Countdown>
int WholeSeconds(BattlePassEntity pass) {
    const Countdown* countdown = pass.Find<Countdown>();
    // Rounds up, so 0.2 seconds left still print as 1. A missing countdown prints as 0, just like
    // one that has run out.
    return countdown ? static_cast<int>(std::ceil(countdown->Value)) : 0;
}

// The context is tested first, because the passes are asked for only when it exists. Callers must
// test the result, which may be empty.
BattlePassEntity RunningFarmPass() {
    return Maybe<BattlePassContext>() && !GetAllBattlePasses().IsEmpty() ? FarmPass() : BattlePassEntity();
}

std::string PrintPass() {
    const BattlePassEntity pass = RunningFarmPass();
    if (!pass) return "{}";
    PassLine line{.Id = IdOf(pass),
                  .Active = pass.Has<BattlePassActive>(),
                  .LastChance = pass.Has<BattlePassLastChance>(),
                  .SecondsLeft = WholeSeconds<BattlePassCountdown>(pass),
                  .Level = LevelOf(pass),
                  .Tokens = pass.Get<BattlePassTokenAmount>().Value,
                  .TotalTokens = GetTotalTokensAmount(pass),
                  .TokensToday = BattlePassTokensDailyLimitService::GetCollectedTokensAmountToday(IdOf(pass)),
                  .TokensOnMap = TrovaraBattlePassService::GetSpawnedCollectableTokensCount(pass),
                  .ButtonShown = IsFarmPassButtonShown(),
                  .ScreenSeen = pass.Has<BattlePassScreenSeen>(),
                  .GoldenTicket = IsGoldenTicketPurchased(pass),
                  .AllRewardsBought = pass.Has<BattlePassGetAllRewardsIapPurchased>(),
                  .ExtraDuration = IsExtraDurationPurchased(pass),
                  .Booster = pass.Has<BattlePassTokensBooster>() ? BoosterMultiplierOf(pass) : 0,
                  .BoosterSecondsLeft = WholeSeconds<BattlePassTokensBoosterCountdown>(pass)};
    // Levels without a gift are left out, so the place in this list is not the level. Use the
    // printed level, which is an index.
    for (const BattlePassEntity reward : GetAllNonEmptyRewards(line.Id)) {
        line.Rewards.push_back({.Level = LevelIndexOf(reward),
                                .Track = std::string(NameOf(reward.Get<BattlePassType>().Value)),
                                .Name = GiftOf(reward).RewardName(reward),
                                .State = std::string(NameOf(reward.Get<BattlePassRewardState>().Value))});
    }
    return WriteJson(line);
}

// "tap Free3" scrolls to that tile of the track and taps it.
class TapReward {
public:
    TapReward(BattlePassRewardTrackType track, int levelIndex) : track(track), levelIndex(levelIndex) {}

    // Returns false while there is more to do and true when the tap is over. It first waits for
    // the reward's tile, then lets the track scroll, then taps.
    bool operator()(ScriptCall& call) {
        constexpr int FramesToScroll = 2;
        // The registered object keeps its members between runs, so a new run must forget the frame
        // and the tile of the last one.
        if (call.Frame == 0) revealedAt = -1;
        if (revealedAt < 0) {
            call.WaitsFor = "the track of the pass, with that reward";
            const ModalService* modals = Maybe<ModalService>();
            auto* screen = modals ? ViewOf<BattlePassMainScreenView>(modals->GetTopModalEntity()) : nullptr;
            // Only the top modal is asked, and only while it takes input. Until then the button is
            // empty and the next frame tries again.
            button = screen && screen->TakesInput() ? screen->Reveal(track, levelIndex) : Widget();
            if (!button) return false;
            revealedAt = call.Frame;
        }
        // The tile needs time to come to rest. Revealed in frame 5, it is touched in frame 7 and
        // in no other.
        if (call.Frame == revealedAt + FramesToScroll && button) TouchWidget(button);
        // Waits for the touch to end, so that the command isn't over while its own tap is still
        // going on.
        return call.Frame >= revealedAt + FramesToScroll && !IsTouching();
    }

private:
    BattlePassRewardTrackType track;
    int levelIndex;
    // Negative means not revealed yet; 0 can't serve for that, since the tile may be revealed in
    // the very first frame.
    int revealedAt = -1;  // the frame
    Widget button;
};

// Marks one token for each call. Marked tokens are skipped, so calling it again points out the
// next one, and nothing happens once all are marked.
void FocusOnBattlePassCollectable() {
    for (const GameEntity token : TrovaraBattlePassService::TokensToFind()) {
        if (token.Has<HintTarget>()) continue;
        token.Set<HintTarget>(true);
        return token.Set<CollectableHintCircle>(true);
    }
}

DebugPage TrovaraBattlePassCheats() {
    if (!RunningFarmPass()) return {};
    return {"Trovara Battle Pass",
            {{.Name = "FocusOnBattlePassCollectable", .Run = FocusOnBattlePassCollectable, .ClosesPanel = true}}};
}

DebugPage FarmPassCheats() {
    const BattlePassEntity pass = RunningFarmPass();
    return pass ? BattlePassCheats(pass) : DebugPage();
}

}  // namespace

void RegisterFarmPass(Registry& registry) {
    RegisterBattlePassRewardKinds(registry);
    RegisterBattlePassProducts(registry);
    registry.AddAssetKind<FarmPassThemeConfiguration, BattlePassThemeConfiguration>("battle-pass-themes");
    registry.AddConfig<AuthoredFarmBattlePassConfig>("FarmBattlePass");

    RegisterBattlePassWidgets(registry);
    RegisterBattlePassPopups(registry);
    RegisterBattlePassMainScreen(registry);
    RegisterFarmPassViews(registry);

    registry.AddDebugPage(FarmPassCheats);
    registry.AddDebugPage(TrovaraBattlePassCheats);
    registry.AddPrint("pass", PrintPass);
    // Matches a token of whichever pass, since the bridge alone is tested.
    AddTapCommand(registry, "token", [](GameEntity thing) { return thing.Has<BattlePassBridge>(); });
    // Commands are registered before the content is read.
    constexpr int MostLevels = 50;
    // The number of levels isn't known yet, so a fixed range is registered: 2 tracks of 50 make
    // 100 commands, with indices from 0 to 49. A pass with more levels needs a higher MostLevels
    // to have them all reachable by script.
    for (const auto track : {BattlePassRewardTrackType::Free, BattlePassRewardTrackType::Premium}) {
        for (int index = 0; index < MostLevels; ++index)
            registry.AddCommand(fmt::format("tap {}{}", NameOf(track), index), TapReward(track, index));
    }
}

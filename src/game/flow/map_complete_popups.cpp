/*
 * Runs the two popups that follow a completed map. On linking, each reads the map in play, fills
 * title, mode, medals and rows, and keeps the maps that its buttons will need; on showing, it
 * celebrates. The buttons create a request for a map, for home or for a respawn and then close the
 * popup. Without a map in play, linking stops after the base class.
 */
#include "game/flow/map_complete_popups.h"

#include "app/config/config.h"
#include "app/device/taptic_feedback.h"
#include "base/fields.h"
#include "base/text.h"
#include "game/content/game_mode_data.h"
#include "game/content/game_mode_rules.h"
#include "game/content/level_config.h"
#include "game/content/progression_service.h"
#include "game/content/world_data.h"
#include "game/content/world_progress.h"
#include "game/flow/confetti.h"
#include "game/flow/medal_panel.h"
#include "game/home/going_home.h"
#include "game/home/level_grid_element.h"
#include "game/map/map_records.h"
#include "game/map/map_service.h"
#include "services/ads/ad_service.h"
#include "ui/sound/sounds.h"
#include "ui/texts/localization.h"

template <class F>
void Fields(F& f, ModeRow& r) {
    // These names are what a row's template can show, so they have to match it.
    f("Icon", r.Icon), f("Name", r.Name), f("Text", r.Text);
}

namespace {

// Name and text are handed over as keys marked with "@", not as finished text.
ModeRow RowOf(const GameModeData& mode) { return {mode.Icon.Key, "@" + TextKey(mode), "@" + TextKey(mode, "Text")}; }

// The hunt title needs no argument and can stay a key; the other one is localized here because the
// map's name has to be put in.
std::string TitleFor(const MapData& map) {
    if (IsModeOrEquivalent(ModeOf(map).Type, GameMode::EliteHunt)) return "@Complete.Hunted";
    return Localized("Complete.Map", {{"map", NameInPlay(map)}});
}

// A map can be completed again and again; that is told from the second time on.
std::string ModeFor(const MapData& map) {
    const std::string mode = Localized(TextKey(ModeOf(map)));
    const int rounds = CompletedCount(map);
    // With a count of 0 or 1 the mode stands alone; with 3 the text gets "3" as its round.
    return rounds < 2 ? mode : Localized("Complete.Round", {{"mode", mode}, {"round", std::to_string(rounds)}});
}

void Celebrate() {
    TapticFeedback(ImpactFeedback::Medium);
    CreateGameAudio(Config<LevelConfig>().LevelCompleteConfettiSfx).Add(Volume{0.3f});
    ThrowConfetti();
}

}  // namespace

// --- something has opened

void MapCompleteUnlockPopupView::Describe(Names& names) {
    names("Title", Title)("Mode", Mode)("HasNext", HasNext)("IsLast", IsLast)("HasHunt", HasHunt)("Modes", Modes);
    names("PlayNext", &MapCompleteUnlockPopupView::PlayNext)("PlayHunt", &MapCompleteUnlockPopupView::PlayHunt);
    names("GoHome", &MapCompleteUnlockPopupView::GoHome);
}

void MapCompleteUnlockPopupView::OnLinked() {
    MapPopup::OnLinked();
    const MapData* map = CurrentMap();
    if (!map) return;
    Title = TitleFor(*map);
    Mode = ModeFor(*map);
    Part<LevelMedalPanel>()->Setup(*map);
    // Kept as a member because OnShown and the play buttons use the same result later.
    after = OpenedBy(*map);
    HasNext = after.Next != nullptr;
    HasHunt = after.Hunt != nullptr;
    // Last means that no world follows at all; a world can follow without a Next map, and then the
    // card shows but has no clouds.
    IsLast = after.World == nullptr;

    std::vector<ModeRow> modes;
    for (const GameModeData* mode : after.Modes) modes.push_back(RowOf(*mode));
    Modes.Show(std::move(modes));

    HomeLevelGridElement& card = *Part<HomeLevelGridElement>();
    card.SetOn(after.World != nullptr);
    // Called only with a world, as the preview takes it by reference. The card gets the look of
    // the progression on which the map was played.
    if (after.World) card.SetupPreview(*after.World, false, nullptr, ProgressionTypeOrDefault(ModeOf(*map).Type));
    // After SetupPreview, which would clear the clouds. OnShown tests the same field, so clouds
    // laid here are also parted.
    if (after.Next) card.CoverWithClouds();
}

void MapCompleteUnlockPopupView::OnShown() {
    Celebrate();
    if (after.Next) Part<HomeLevelGridElement>()->PartClouds();
}

// Needs after.Next, which is what HasNext tells the template.
void MapCompleteUnlockPopupView::PlayNext() {
    RequestMap(*after.Next, "classic_map_complete_unlock_world", "progression");
    Close();
}

// Needs after.Hunt in the same way, announced by HasHunt.
void MapCompleteUnlockPopupView::PlayHunt() {
    RequestMap(*after.Hunt, "classic_map_complete_unlock_world", "progression");
    Close();
}

void MapCompleteUnlockPopupView::GoHome() {
    GoBackHome();
    Close();
}

// --- once more

void MapCompletePopupView::Describe(Names& names) {
    names("Title", Title)("Mode", Mode)("Modes", Modes)("PlayMode", &MapCompletePopupView::PlayMode);
    names("PlayAgain", &MapCompletePopupView::PlayAgain)("GoHome", &MapCompletePopupView::GoHome);
}

void MapCompletePopupView::OnLinked() {
    MapPopup::OnLinked();
    const MapData* map = CurrentMap();
    if (!map) return;
    Title = TitleFor(*map);
    Mode = ModeFor(*map);
    Part<LevelMedalPanel>()->Setup(*map);
    // Rows are built from this list in its order, so that a row number is also an index into maps.
    maps = OtherModesToPlay(*map);
    std::vector<ModeRow> modes;
    for (const MapData* other : maps) modes.push_back(RowOf(ModeOf(*other)));
    Modes.Show(std::move(modes));
}

void MapCompletePopupView::OnShown() { Celebrate(); }

// The respawn is requested only if the ad call returns true; otherwise the popup stays open and
// the player can choose again. PlayAgain passes WhileLinked as the scope, since this popup is
// still used after the wait.
Task<> MapCompletePopupView::WatchAndPlayAgain(Scope& scope, Widget button) {
    AdCallParameters where{"Level", "respawn_map", "Respawn Button Clicked"};
    if (!co_await The<AdService>().ShowRewardedVideo(scope, std::move(where), button)) co_return;
    The<GameContext>().Create(MapRespawnRequest{});
    Close();
}

void MapCompletePopupView::PlayMode(const Act& act) {
    // A negative row turns into a huge index, so at() throws for it just as for one past the end.
    const MapData& map = *maps.at(static_cast<std::size_t>(act.Row));
    RequestMap(map, LowerCase(NameOf(ModeOf(map).Type)) + "_map_complete", "progression");
    Close();
}

void MapCompletePopupView::GoHome() {
    GoBackHome();
    Close();
}

/*
 * Fills the two popups that follow a completed map and starts whatever the player picks next.
 * OnOpened passes the current map to Setup, which writes the name and medals and then lets the
 * subclass decide in ShowWaysOn what to offer. One subclass offers newly opened content, the other
 * the remaining modes and a replay for a rewarded video. The ways to another map go through
 * RequestMap and then close the popup, while a replay creates a MapRespawnRequest.
 */
#include "game/level/flow/map_complete_popups.h"

#include "app/config/config.h"
#include "app/device/taptic_feedback.h"
#include "base/records/fields.h"
#include "base/text/text.h"
#include "game/economy/world_cards/level_grid_element.h"
#include "game/level/flow/confetti.h"
#include "game/level/flow/map_modes_popup.h"
#include "game/level/flow/medal_panel.h"
#include "game/level/hud/mode_colors.h"
#include "game/level/navigation/going_home.h"
#include "game/map/map_records.h"
#include "game/map/map_service.h"
#include "game/map/tracking/level_tracking_info.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/progression/game_mode_rules.h"
#include "game/model/progression/progression_service.h"
#include "game/model/progression/world_progress.h"
#include "game/model/worlds/world_data.h"
#include "level_loop/level_config.h"
#include "services/ads/ad_service.h"
#include "ui/sound/sounds.h"
#include "ui/texts/localization.h"

template <class F>
void Fields(F& f, ModeRow& r) {
    f("Icon", r.Icon);
    f("Name", r.Name);
    f("Text", r.Text);
    f("Fill", r.Fill);
    f("Ink", r.Ink);
}

namespace {

constexpr const char* UnlockLocation = "classic_map_complete_unlock_world";

// The texts are handed over as keys with a leading @, not as finished strings.
ModeRow RowOf(const GameModeData& mode) {
    return {mode.Icon.Key, "@" + TextKey(mode), "@" + TextKey(mode, "Text"), FillOf(mode), InkOf(mode)};
}

std::string TitleFor(const MapData& map) {
    if (IsModeOrEquivalent(ModeOf(map).Type, GameMode::EliteHunt)) return "@Complete.Hunted";
    return Localized("Complete.Map", {{"map", NameInPlay(map)}});
}

// The number of completions is shown from the second one on.
std::string ModeFor(const MapData& map) {
    const std::string mode = Localized(TextKey(ModeOf(map)));
    const int rounds = CompletedCount(map);
    // One completion gives just the mode's name; with three, Complete.Round is filled with the
    // mode and the number 3.
    return rounds < 2 ? mode : Localized("Complete.Round", {{"mode", mode}, {"round", std::to_string(rounds)}});
}

}  // namespace

void CompletedMapPopup::Describe(Names& names) {
    names("Title", Title)("Modes", Modes)("GoHome", &CompletedMapPopup::GoHome)("PlayMode",
                                                                                &CompletedMapPopup::PlayMode);
}

void CompletedMapPopup::OnOpened() { Setup(*CurrentMap()); }

void CompletedMapPopup::Setup(const MapData& completed) {
    Name(completed);
    // Title and label can hold finished strings from Localized, so they are built again when the
    // localization changes. The map is captured by reference and must outlive the listener.
    Listeners.On<Added<LocalizationRecord>>(The<AppContext>(), [this, &completed] { Name(completed); });
    if (LevelMedalPanel* medals = FindPart<LevelMedalPanel>()) medals->Setup(completed);
    ShowWaysOn(completed);
}

void CompletedMapPopup::Name(const MapData& completed) {
    Title = TitleFor(completed);
    if (GameModeLabel* label = FindPart<GameModeLabel>()) label->Setup(ModeOf(completed), ModeFor(completed));
}

void CompletedMapPopup::ShowModes(std::vector<const MapData*> shown) {
    // Kept in the same order as the rows, because PlayMode uses the row's number as an index into
    // maps.
    maps = std::move(shown);
    std::vector<ModeRow> rows;
    for (const MapData* map : maps) rows.push_back(RowOf(ModeOf(*map)));
    Modes.Show(std::move(rows));
}

void CompletedMapPopup::PlayMode(const Act& act) {
    const MapData& map = *maps.at(static_cast<std::size_t>(act.Row));
    RequestMap(map, LowerCase(NameOf(ModeOf(map).Type)) + "_map_complete", "progression");
    Close();
}

void CompletedMapPopup::OnShown() {
    TapticFeedback(ImpactFeedback::Medium);
    CreateGameAudio(Config<LevelConfig>().LevelCompleteConfettiSfx).Add(Volume{0.3f});
    ThrowConfetti();
}

void CompletedMapPopup::GoHome() {
    GoBackHome();
    Close();
}

// --- the popup for unlocked content

void MapCompleteUnlockPopupView::Describe(Names& names) {
    CompletedMapPopup::Describe(names);
    names("HasNext", HasNext)("IsLast", IsLast);
    names("PlayNext", &MapCompleteUnlockPopupView::PlayNext);
}

// Stores the result in after first, because OnShown and PlayNext read it later. Part is
// dereferenced unchecked, so the template must contain both the card and the hunt panel, even when
// they stay hidden.
void MapCompleteUnlockPopupView::ShowWaysOn(const MapData& completed) {
    after = OpenedBy(completed);
    HasNext = after.Next != nullptr;
    // Next and World are judged apart: with a world but no next map, HasNext and IsLast are both
    // false and the card appears without clouds.
    IsLast = after.World == nullptr;
    ShowModes(after.Modes);

    const ProgressionType type = ProgressionTypeOrDefault(ModeOf(completed).Type);
    HomeLevelGridElement& card = *Part<HomeLevelGridElement>();
    card.SetShown(after.World != nullptr);
    if (after.World) card.SetupPreview(*after.World, false, nullptr, type);
    if (after.Next) card.CoverWithClouds();

    EliteHuntButtonPanel& hunt = *Part<EliteHuntButtonPanel>();
    hunt.SetShown(after.Hunt != nullptr);
    // Setup looks the hunt up again and may hide the panel after all, so it has to follow
    // SetShown.
    if (after.Hunt) hunt.Setup(*completed.WorldData, type);
    hunt.ContextLocation = UnlockLocation;
    // The panel requests the map itself; the popup only has to close.
    hunt.OnLevelLoadRequested.Connect(WhileLinked, [this] { Close(); });
}

void MapCompleteUnlockPopupView::OnShown() {
    CompletedMapPopup::OnShown();
    // The clouds were laid over the card in ShowWaysOn and part only now, when the player can see
    // it.
    if (after.Next) Part<HomeLevelGridElement>()->PartClouds();
}

// Needs after.Next, so it may run only while HasNext is true. GoBack checks this before it calls.
void MapCompleteUnlockPopupView::PlayNext() {
    RequestMap(*after.Next, UnlockLocation, "progression");
    Close();
}

// --- the popup for a repeated completion

void MapCompletePopupView::Describe(Names& names) {
    CompletedMapPopup::Describe(names);
    names("PlayAgain", &MapCompletePopupView::PlayAgain);
}

void MapCompletePopupView::ShowWaysOn(const MapData& completed) { ShowModes(OtherModesToPlay(completed)); }

Task<> MapCompletePopupView::WatchAndPlayAgain(Scope& scope, Widget button) {
    AdCallParameters where = GetAdCallParameters("Level", "respawn_map", "Respawn Button Clicked");
    // Without the reward nothing is requested and the popup stays open, so the player can still
    // choose another way on.
    if (!co_await The<AdService>().ShowRewardedVideo(scope, std::move(where), button)) co_return;
    Game().Create(MapRespawnRequest{});
    Close();
}

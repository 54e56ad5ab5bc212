/*
 * Keeps the bar of a map in step with the game. The base bar measures its tray every frame and
 * publishes the size as records, while the panel's open state lives in BottomPanelActive, whose
 * listeners switch the show and hide buttons. The default bar extends the base functions with
 * timers, an event's road and a richer title, calling the base first in its setup. The progress
 * panel works on its own: records wake it, and it recalculates once at its next frame and sleeps
 * again.
 */
#include "game/level/hud/bottom_bar.h"

#include <utility>

#include "app/tracking/tracking.h"
#include "base/text/text.h"
#include "ecs/value_of.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/interface.h"
#include "game/level/hud/booster_button.h"
#include "game/level/hud/bottom_panel.h"
#include "game/level/hud/flying_elements.h"
#include "game/level/hud/items_list.h"
#include "game/level/hud/mode_colors.h"
#include "game/level/hud/road_map.h"
#include "game/map/camera/camera_records.h"
#include "game/map/camera/camera_service.h"
#include "game/map/daily_records.h"
#include "game/map/map_queries.h"
#include "game/map/map_records.h"
#include "game/map/map_service.h"
#include "game/map/tracking/mode_tracking_records.h"
#include "game/model/daily/daily_event_month_data.h"
#include "game/model/events/event_data.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/progression/game_mode_rules.h"
#include "game/model/progression/progression_service.h"
#include "game/model/worlds/world_data.h"
#include "ui/texts/localization.h"

namespace {

// The alpha is forced to 1, so a translucent colour still gives opaque text.
std::string Colored(const std::string& text, Color color) {
    return fmt::format("<color={}>{}</color>", ToText(color.WithAlpha(1)), text);
}

// An area that is unlocked but not yet shown. The progress bar stays full until the player has seen it.
GameEntity AreaToSee() {
    // If several areas are waiting, the first in the group counts. The empty entity returned
    // otherwise tests as false.
    for (const GameEntity area : Game().Group(UnlockedAreaMatcher)) {
        if (!area.Has<AreaDiscovered>()) return area;
    }
    return {};
}

}  // namespace

void BottomBarView::Describe(Names& names) {
    BaseBottomBarView::Describe(names);
    names("HasItems", HasItems)("HasTimer", HasTimer)("HasBigTimer", HasBigTimer)("HasRoad", HasRoad);
}

void BottomBarView::OnLinked() {
    BaseBottomBarView::OnLinked();
    // The event and its current level are separate records, so a change of either rebuilds the
    // road. The direct call at the end covers an event that is already there.
    Listeners.On<Added<PlayableTimeLimitedEvent>>(LinkedEntity(), [this] { SetupRoad(); });
    Listeners.On<Removed<PlayableTimeLimitedEvent>>(LinkedEntity(), [this] { SetupRoad(); });
    Listeners.On<Added<TimeLimitedEventCurrentLevel>>(LinkedEntity(), [this] { SetupRoad(); });
    SetupRoad();
}

void BottomBarView::SetupMap(const MapData& map) {
    BaseBottomBarView::SetupMap(map);
    const GameModeData& mode = ModeOf(map);
    // At most one of these two timers is shown, and neither if the mode has a top timer. The items
    // depend on UseBigTimer alone.
    HasTimer = mode.HasTimer && !mode.UseBigTimer && !mode.HasTopTimer;
    HasBigTimer = mode.HasTimer && mode.UseBigTimer && !mode.HasTopTimer;
    HasItems = !mode.UseBigTimer;
}

void BottomBarView::SetupItemsList() {
    if (ItemsListView* list = FindPart<ItemsListView>()) list->Setup();
}

void BottomBarView::Refresh() {
    for (BoosterButton* button : BoosterButtons()) button->RefreshVisibility();
}

// An event's road takes the place of the progress to the next area.
void BottomBarView::SetupRoad() {
    RoadMapLayout* road = FindPart<RoadMapLayout>();
    const TimeLimitedEventData* event = ValueOf<PlayableTimeLimitedEvent>();
    HasRoad = road && event;
    if (!road) return;
    // Clears the elements that an ended event has left behind.
    if (!event) return road->DestroyElements();
    road->Init(event->LevelsCount(), ToText(event->MainColor));
    road->SetActiveElementIndex(ValueOf<TimeLimitedEventCurrentLevel>());
}

std::string BottomBarView::TitleOf(const MapData& map) const {
    const GameModeData& mode = ModeOf(map);
    const std::string modeName = Colored(Localized(TextKey(mode)), mode.NameLabelColor);
    const auto* month = Game().Find<DailyEventMonthDataRecord>();
    // An event takes precedence over a daily map, and both over the map's own name.
    if (const TimeLimitedEventData* event = ValueOf<PlayableTimeLimitedEvent>()) {
        // Light, because the bar itself has the colour of some events.
        const std::string name = Colored(Localized(event->Name), Lerp(event->MainColor, Color{}, 0.75f));
        // Levels count from 0, so level 0 is shown as 1.
        const std::string number = std::to_string(ValueOf<TimeLimitedEventCurrentLevel>() + 1);
        return Localized("Events.Level", {{"name", name}, {"number", number}});
    }
    if (month && month->Value) {
        return fmt::format("{}.{} - {}", Game().Get<DailyEventCurrentDay>().Value, month->Value->GetMonthName(),
                           modeName);
    }
    const std::string name = BaseBottomBarView::TitleOf(map);
    // A special mode only colours the map's name, Classic leaves it plain, and the others append
    // their own name.
    if (IsSpecial(mode.Type)) return Colored(name, mode.NameLabelColor);
    return mode.Type == GameMode::Classic ? name : name + " - " + modeName;
}

void BaseBottomBarView::Describe(Names& names) {
    names("MapName", MapName)("CanShow", CanShow)("CanHide", CanHide);
    names("Show", &BaseBottomBarView::Show)("Hide", &BaseBottomBarView::Hide);
}

void BaseBottomBarView::OnLinked() {
    Listeners.On<Added<BottomPanelActive>>(LinkedEntity(), [this] { SwitchButtons(); });
    Listeners.On<Removed<BottomPanelActive>>(LinkedEntity(), [this] { SwitchButtons(); });
    Listeners.On<Added<LocalizationRecord>>(The<AppContext>(), [this] {
        // Before there is a map, nothing needs translating; SetupMap() sets the title later.
        if (const MapData* map = CurrentMap()) MapName = TitleOf(*map);
    });
}

std::string BaseBottomBarView::TitleOf(const MapData& map) const { return NameInPlay(map); }

void BaseBottomBarView::SetupMap(const MapData& map) {
    OpenBottomPanel(true, -size.Y, true);
    // Whether the bar is fixed depends on the map, so the buttons must be set even if the panel
    // was open before and its listeners stay silent.
    SwitchButtons();
    MapName = TitleOf(map);
    The<Tracking>().TrackScreen("Trovara", "item_panel");
}

std::vector<BoosterButton*> BaseBottomBarView::BoosterButtons() const {
    std::vector<BoosterButton*> buttons;
    for (View* part : Parts()) {
        if (auto* button = dynamic_cast<BoosterButton*>(part)) buttons.push_back(button);
    }
    return buttons;
}

void BaseBottomBarView::Open(bool isOpen) {
    // Asking for the present state does nothing, so the panel does not move again.
    if (Game().Has<BottomPanelActive>() != isOpen) OpenBottomPanel(isOpen, -size.Y);
}

void BaseBottomBarView::SwitchButtons() {
    const MapData* map = CurrentMap();
    // A mode with RemoveHideButton shows neither button. Otherwise exactly one is shown, and
    // without a map the bar counts as not fixed.
    const bool isOpen = Game().Has<BottomPanelActive>(), isFixed = map && ModeOf(*map).RemoveHideButton;
    CanShow = !isOpen && !isFixed;
    CanHide = isOpen && !isFixed;
}

Widget BaseBottomBarView::Tray() {
    // Looked up once and then kept, since OnFrame() asks for it every frame.
    if (!tray) tray = Find("Tray") ? Find("Tray") : Root();
    return tray;
}

// The safe area's bottom inset does not count towards the panel's height.
void BaseBottomBarView::OnFrame() {
    const bool isLandscape = The<Interface>().IsLandscape();
    // The exchange stores the new orientation even when it returns, so only the first frame after
    // a turn is skipped.
    if (std::exchange(wasLandscape, isLandscape) != isLandscape) return;  // not laid out for the turned screen yet
    const Rect bounds = Tray().Bounds();
    // One component is always 0, which is how the turn is detected below. The inset is divided by
    // the scale to match the bounds' units: a tray of 300 with an inset of 60 at scale 2 counts as
    // 270.
    const Vec2 now = isLandscape
                         ? Vec2{bounds.Width(), 0}
                         : Vec2{0, bounds.Height() - The<Interface>().Safe().Bottom / OwnCanvas().ScaleFactor()};
    // Without this, the records would be replaced and the zoom limits reset every frame.
    if (now == size) return;
    const bool hasTurned = (now.X > 0) != (size.X > 0);
    size = now;
    GameContext& game = Game();
    game.Replace(SidePanelWidth{size.X});
    game.Replace(BottomPanelHeight{size.Y});
    ResetZoomLimits();
    const bool isOpen = game.Has<BottomPanelActive>();
    // A hidden panel's offset depends on its size: if it grows from 200 to 260, it must move from
    // -200 to -260. An open one is placed again only after a turn.
    if (!isOpen || hasTurned) OpenBottomPanel(isOpen, -size.Y, true);
}

void NextAreaProgressPanel::Describe(Names& names) {
    names("Found", Found)("Needed", Needed)("Goal", Goal)("Share", Share)("HasNextArea", HasNextArea)("HasPairs",
                                                                                                      HasPairs);
    names("HasObjective", HasObjective)("Look", Look)("Paint", Paint);
}

void NextAreaProgressPanel::OnLinked() {
    const GameEntity bar = LinkedEntity();
    // Only wakes the panel, so many finds in one frame cost a single refresh.
    const auto refresh = [this] { Wake(); };
    Listeners.On<Added<MapDataRecord>>(bar, refresh);
    Listeners.On<Added<MapPopulated>>(bar, refresh);
    Listeners.On<Added<Collected>>(bar, refresh);
    Listeners.On<Removed<FindInTheAir>>(bar, refresh);
    Listeners.On<Added<AreaDiscovered>>(bar, refresh);
    Listeners.On<Added<MapComplete>>(bar, refresh);
    refresh();
}

// Refreshes at the end of the frame, when all flights of new finds have been registered.
void NextAreaProgressPanel::OnFrame() {
    // Sleeps even if no map is being played. Such a wake-up is dropped, and a later record has to
    // wake the panel again.
    Sleep();
    if (IsPlayingMap()) Refresh();
}

void NextAreaProgressPanel::Refresh() {
    const GameModeData* mode = GetCurrentMode();
    if (!mode) return;
    const GameEntity opened = AreaToSee();
    FindsGoal goal = CurrentGoal();
    // Until the opened area has been seen, its own requirement is the goal. Pair modes count
    // pairs, so 30 items become 15.
    if (opened) goal.Needed = opened.Get<AreaUnlockCollectCountRequirement>().Value / (mode->HasPairGameplay ? 2 : 1);
    // Finds count once they have landed. Pairs in the air are rounded up: 3 flying items hold back
    // (3 + 1) / 2 = 2 pairs, so a pair with one half still flying is not counted.
    goal.Found -= mode->HasPairGameplay ? (FindsInTheAir() + 1) / 2 : FindsInTheAir();
    Found = goal.Found;
    Needed = goal.Needed;
    // A goal of 0 shows as full instead of dividing by zero.
    Share = goal.Needed > 0 ? static_cast<float>(goal.Found) / static_cast<float>(goal.Needed) : 1.0f;
    HasNextArea = opened || NextAreaToUnlock();
    HasPairs = mode->HasPairGameplay;
    const bool isHunt = IsModeOrEquivalent(mode->Type, GameMode::EliteHunt);
    HasObjective = !mode->HasTimer && !isHunt;
    Look = isHunt ? "neutral" : "plain";
    Paint = isHunt ? FillOf(*mode) : "white";
    // Reads HasNextArea, so it must come after that is set. A next area takes precedence over the
    // hunt's icon, and the trophy stands for the end of the map.
    Goal = *HasNextArea ? "mark-locked" : isHunt ? mode->Icon.Key : "trophy";
}

/*
 * Starts the editor, runs it frame by frame and takes it down again. The controller builds its
 * State member by member, initialises the systems, and only then makes the editor and its screen
 * and opens a map. From then on the engine's AppStep updates the hub, whose Updated signal
 * executes the systems and cleans up after them. The destructor goes the other way, and first
 * takes back the callbacks that it gave to the engine.
 */
#include "editor/editor_app.h"

#include "app/config/app_config.h"
#include "app/config/config.h"
#include "app/config/loaders.h"
#include "app/hub/app_paused_service.h"
#include "app/hub/fendral_service.h"
#include "app/startup/registry.h"
#include "app/systems/app_systems.h"
#include "app/systems/safe_area.h"
#include "app/tracking/tracking.h"
#include "ecs/steps.h"
#include "editor/editor_input.h"
#include "editor/level_editor.h"
#include "editor/main_screen.h"
#include "editor/saved_area.h"
#include "editor/settings_panels.h"
#include "editor/visibility.h"
#include "editor/visibility_pages.h"
#include "engine/canvas/checker.h"
#include "engine/frame/engine.h"
#include "engine/input/input.h"
#include "engine/scene/camera.h"
#include "engine/scene/objects.h"
#include "game/map/camera/camera_feature.h"
#include "game/map/camera/camera_records.h"
#include "game/map/camera/camera_view.h"
#include "game/map/editor_records.h"
#include "game/map/loading/essential_content.h"
#include "game/model/worlds/design_files.h"
#include "ui/game_ui/game_ui_view.h"
#include "ui/loading/async_loading.h"
#include "ui/modals/go_back.h"
#include "ui/modals/modal_feature.h"
#include "ui/sound/sounds.h"
#include "ui/texts/localization.h"
#include "ui/themes/themes.h"
#include "ui/views/views.h"

namespace {

// No receiver is connected, so events go nowhere.
struct InitTrackingSystem {
    void Initialise() { tracking.emplace(); }
    std::optional<Provided<Tracking>> tracking;
};

// The optional stays empty until Initialise, so building the list of systems does not create the
// service yet.
struct InitAudioSystem {
    void Initialise() { audio.emplace().Announce(); }
    std::optional<Provided<AudioService>> audio;
};

struct SafeAreaSystem {
    void Initialise() { UpdateSafeArea(); }
};

struct ThemeUserDataSystem {
    void Initialise() { UseSavedTheme(); }
};

// Makes the map camera from its template and publishes it as the CameraRecord. The record has to
// be set before Link, which is given the record's holder.
struct InitLevelEditorSystem {
    void Initialise(GameContext& game, Clock& clock, Input& input) {
        game.Set<TrovaraLevelEditor>(true);
        input.ClickCancelDistance = 5;  // a marker is often moved by a few pixels only
        clock.TargetFrameRate = Config<AppConfig>().TargetFrameRate;
        Object& eye = The<Templates>().Make(MapCameraTemplate);
        game.Replace(CameraRecord{eye.Get<Camera>()});
        ResetZoomLimits();
        eye.GetOrAdd<TrovaraCameraView>().Link(game.Holder<CameraRecord>());
    }
};

class LevelEditorAppSystems : public Feature {
public:
    // The order of these calls matters. Input comes ahead of the events, and the events of all
    // five contexts come ahead of the cleanups, so a change is passed on before its traces are
    // cleared. A new context needs both an EventsOf and a CleanupOf.
    LevelEditorAppSystems() : Feature("LevelEditorAppSystems") {
        Add<InitTrackingSystem>();
        Add<InitAudioSystem>();
        Add<SafeAreaSystem>();
        Add<ThemeUserDataSystem>();
        Add<AsyncLoadingSystem>();
        Add<ViewBarrier>().Add<LevelEditorInputSystem>();  // before the events, so an edit shows in its own frame
        Add<GoBackSystem>();
        Add<EventsOf<AppContext>>();
        Add<EventsOf<InputContext>>();
        Add<EventsOf<GameStateContext>>();
        Add<EventsOf<AudioContext>>();
        Add<EventsOf<GameContext>>();
        Add<CleanupOf<AppContext>>();
        Add<CleanupOf<GameContext>>();
        Add<CleanupOf<GameStateContext>>();
        Add<CleanupOf<AudioContext>>();
        Add<CleanupOf<InputContext>>();
        Add<AfterEventsBarrier>();
        Add<ModalFeature>();
        Add<GameUiModalStackBlockerSystem>();
        Add<AddViewSystem>();
        Add<InitLevelEditorSystem>();
        Add<CameraFeature>();
    }
};

struct Content {
    // The lists register the kinds of views, assets, configurations and things first, since the
    // reading that follows has to know them. What is wrong in single files gathers in Mistakes,
    // which the controller logs later while the editor still starts. Only the problems in fatal
    // end the start: missing essential content, or an unusable marker template.
    explicit Content(const ContentLists& lists) {
        const Folders& folders = The<const Folders>();
        lists.AddViews(The<Interface>());
        The<Interface>().Load(folders.Content / "interface");
        lists.AddAssets(Assets);
        lists.AddConfigs(Configs);
        lists.AddThings(The<Templates>());
        ReadThings(folders, Mistakes);
        ReadContent(folders, Assets, Configs, Mistakes);
        Problems fatal;
        CheckEssentialContent(fatal);
        // Can be asked only after ReadContent has filled the catalogue. MarkerAt finds markers by
        // their colliders, so a marker without one could not be clicked.
        const std::string& marker = Config<LevelEditorConfig>().ItemSpawnerTemplate.Key;
        if (!The<Templates>().Facts<void>(marker, "CircleCollider")) {
            fatal.Add(fmt::format("things/{}.json", marker), 0, "the marker is missing or has no CircleCollider");
        }
        if (fatal.Any()) Fail("the editor cannot start:\n{}", fatal.Text());
    }

    AssetFiles Assets;
    Provided<ConfigCatalog> Configs;
    Problems Mistakes;
};

// The main screen, and the panel of whatever is selected.
class EditorScreen {
public:
    // Both panels exist from the start and are filled or emptied by Setup, where null means that
    // nothing is selected. The canvas owns them, so the lambdas may hold references.
    explicit EditorScreen(LevelEditor& editor) {
        SettingsPanel& items = canvas.Make<SettingsPanel>("ItemSettingsPanel");
        SettingsPanel& masks = canvas.Make<SettingsPanel>("MaskSettingsPanel");
        editor.OnItemSelected.Connect(life, [&items](BaseLevelEditorLDElement& item) { items.Setup(&item); });
        editor.OnItemUnselected.Connect(life, [&items](BaseLevelEditorLDElement&) { items.Setup(nullptr); });
        editor.OnMaskSelected.Connect(life, [&masks](BaseLevelEditorLDElement& mask) { masks.Setup(&mask); });
        editor.OnMaskUnselected.Connect(life, [&masks](BaseLevelEditorLDElement&) { masks.Setup(nullptr); });
        // Undo and redo can make the markers anew, so the panels take the selection afresh from
        // the editor. SelectedLDElement can be an item as well, so the mask panel gets it only if
        // no item is selected.
        const auto showSelection = [&editor, &items, &masks] {
            items.Setup(editor.SelectedItem());
            masks.Setup(editor.SelectedItem() ? nullptr : editor.SelectedLDElement());
        };
        editor.History.OnUndoRedo.Connect(life, showSelection);
        showSelection();
    }
    bool MayClose() { return main.MayClose(); }

private:
    // The order of the members counts: popups and main need the canvas, and life comes last so
    // that the connections end before the panels they point to are destroyed.
    Canvas canvas{The<Interface>(), {.Name = "LevelEditor", .Scale = {DesktopReference}}};
    Provided<EditorPopups> popups{canvas};
    LevelEditorUI& main = canvas.Make<LevelEditorUI>("LevelEditorUI");
    Scope life{"editor screen"};
};

// Without a configured default map the editor stays open with no map, and only the log tells of
// it.
void OpenDefaultMap(LevelEditor& editor) {
    if (const MapData* map = Config<LevelEditorConfig>().DefaultMap.Get()) return editor.OpenMap(*map);
    EditorLog.Error("No map selected in LevelEditor.");
}

}  // namespace

// In construction order.
struct LevelEditorAppController::State {
    State(Engine& engine, const ContentLists& lists) : Runs(engine), TheContent(lists) {}

    Engine& Runs;
    Provided<LocalizationService> TheTexts;
    Contexts TheContexts;
    Provided<AppPausedService> Paused;
    Provided<FendralService> Hub;
    Content TheContent;
    // Takes its files from TheContent and adds to the same Mistakes, so it has to be declared
    // after it.
    DesignFiles Designs{TheContent.Assets, Runs.Options().Folders.LevelDesigns(), TheContent.Mistakes};
    Provided<Views> TheViews;
    LevelEditorAppSystems Systems;
    Provided<VisibilitySanityChecker> Checker{Runs.Options().Folders.Data / "visibility"};
    // These two stay empty until the systems are initialised, and the destructor empties them
    // before it tears the systems down.
    std::optional<Provided<LevelEditor>> Editor;
    std::optional<EditorScreen> Screen;
    // Declared last and so destroyed first: no signal reaches a member that is already gone.
    Scope Life{"level editor app"};
};

// The lambdas keep references to the State, which stays at one address because it is held by
// pointer.
LevelEditorAppController::LevelEditorAppController(Engine& engine, const ContentLists& lists)
    : state(std::make_unique<State>(engine, lists)) {
    State& s = *state;
    s.Systems.Initialise();
    const auto step = [&s] {
        s.Systems.Execute();
        s.Systems.Cleanup();
    };
    s.Hub.Updated.Connect(s.Life, step);
    // Runs one more step with the pause set, so that the systems still see it before the engine
    // halts.
    engine.Pausing.Connect(s.Life, [&s, step] {
        s.Paused.SetPaused(true);
        step();
    });
    engine.Resumed.Connect(s.Life, [&s] { s.Paused.SetPaused(false); });
    engine.AppStep = [&s] { s.Hub.Update(); };
    engine.LowOnMemory.Connect(s.Life, [&s] { s.Hub.UnloadUnused(); });

    LevelEditor& editor = s.Editor.emplace(s.Designs);
    s.Screen.emplace(editor);
    if (s.TheContent.Mistakes.Any()) EditorLog.Error("{}", s.TheContent.Mistakes.Text());
    if (!LoadLastSavedArea(editor)) OpenDefaultMap(editor);
    // Connected only after the first map is open, so that opening it does not save it again.
    editor.OnBatchSpawned.Connect(s.Life, [&editor] { SaveArea(editor); });
    engine.MayClose = [&s] { return s.Screen->MayClose(); };
}

// The engine outlives the controller, so its two callbacks go first; they would otherwise reach
// into a destroyed State. The screen goes before the editor, because its panels and connections
// refer to it.
LevelEditorAppController::~LevelEditorAppController() {
    state->Runs.AppStep = {};
    state->Runs.MayClose = {};
    state->Screen.reset();
    state->Editor.reset();
    state->Systems.TearDown();
    The<Objects>().Clear();  // destroys the entities' views before the entities
}

// The name is that of the configuration's file. Views are made by type or name later on, so each
// one used on the canvas has to be registered here or in AddSettingsPanels.
void RegisterLevelEditor(Registry& registry) {
    registry.AddConfig<LevelEditorConfig>("LevelEditor");
    registry.AddView<LevelEditorUI>();
    registry.AddView<PopupMapActions>();
    registry.AddView<LevelEditorConfirmPanel>();
    registry.AddView<LevelEditorClosePanel>();
    registry.AddView<LevelEditorMapSelectionPopup>();
    registry.AddView<LevelEditorExclusiveItemSelectionPanel>();
    registry.AddView<UIVisibilitySanityChecker>();
    AddSettingsPanels(registry);
}

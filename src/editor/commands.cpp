// What scripts can do and print in the editor. They use the mouse, as a designer would.
#include "base/containers/lists.h"
#include "base/records/json.h"
#include "base/text/text.h"
#include "editor/counts.h"
#include "editor/editor_app.h"
#include "editor/editor_config.h"
#include "editor/editor_input.h"
#include "editor/level_editor.h"
#include "editor/visibility.h"
#include "editor/visual_tabs.h"
#include "engine/canvas/interface.h"
#include "engine/scene/camera.h"
#include "engine/scene/collider.h"
#include "engine/script/script_player.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/worlds/world_data.h"

namespace {

// Also refuses a map whose LevelVariantsReference is set, since its designs belong to another map
// and a script has to name that one. A caller gets a map that exists and holds its own designs.
const MapData& MapNamed(const ScriptCall& call) {
    const std::string& id = call.Word(0, "the map");
    const MapData* map = FindMapById(id);
    if (!map) Fail<ScriptError>("there is no map '{}'", id);
    if (map->LevelVariantsReference) Fail<ScriptError>("map '{}' plays the designs of another map", id);
    return *map;
}

// Reads the area from word 0 and the place from word 1, so further arguments of a marker command
// start at word 2. An index without an entry and an entry that holds no marker fail alike.
BaseLevelEditorLDElement& MarkerNamed(const ScriptCall& call, PlacementKind kind) {
    const LevelEditorArea* area = Editor().GetEditorArea(call.Word(0, "the area"));
    if (!area) Fail<ScriptError>("area '{}' is not shown", call.Word(0, "the area"));
    const int index = static_cast<int>(call.Number(1, "the place"));
    BaseLevelEditorLDElement* const* marker = At(area->Markers(kind), index);
    if (!marker || !*marker) Fail<ScriptError>("place {} of area '{}' has no marker", index, area->Data.Id);
    return **marker;
}

// Reads x at the position first and y right after it: 0 for a bare point, 2 behind an area and a
// place.
Vec2 WorldPoint(const ScriptCall& call, std::size_t first) {
    return {call.Number(first, "x"), call.Number(first + 1, "y")};
}

// A pixel at which a click reaches the marker. Others may cover its middle.
Vec2 PixelOf(const BaseLevelEditorLDElement& marker) {
    const Vec2 middle = marker.WorldPosition();
    const Collider* collider = marker.Owner().Down<Collider>();
    // Without a collider the reach is zero, and every probe below falls on the middle.
    const Vec2 reach = collider ? collider->Bounds().Size() / 2 : Vec2{};
    // Probes outwards from the middle, in twelve directions per ring. Ring 0 is the middle itself
    // and ring 9 lies at nine tenths of the half size: with a reach of (2, 1), ring 5 scales each
    // heading by (1, 0.5).
    for (int ring = 0; ring < 10; ++ring) {
        for (int degrees = 0; degrees < 360; degrees += 30) {
            const Vec2 at = middle + Heading(static_cast<float>(degrees)) * reach * (static_cast<float>(ring) / 10);
            const Vec2 pixel = MapCamera().ToScreen(at);
            // Both tests matter: another marker may lie on top at this point, or the interface may
            // cover the pixel and take the click.
            if (MarkerAt(at) == &marker && !The<Interface>().Covers(pixel)) return pixel;
        }
    }
    // No probe got through, so the click goes to the middle, whatever covers it.
    return MapCamera().ToScreen(middle);
}

// Moves the camera, and then presses the mouse button once and visits the pixels of a path, one in each frame.
class MouseCommand {
public:
    using Look = std::function<std::optional<Vec2>(const ScriptCall&)>;
    using Path = std::function<std::vector<Vec2>(ScriptCall&)>;  // empty while it waits
    using Finish = std::function<void(const ScriptCall&)>;       // runs at the end of the path, before the release

    MouseCommand(Look look, Path path, Finish finish = {})
        : look(std::move(look)), path(std::move(path)), finish(std::move(finish)) {}

    // Called once a frame until it returns true. A tap has one pixel: frame 0 places the camera,
    // frame 1 presses, frame 2 releases and frame 3 reports the end. Each frame in which the path
    // is still empty delays the press by one.
    bool operator()(ScriptCall& call) {
        if (call.Frame == 0) {
            // The same object serves every run of its command, so the pixels and the step of the
            // previous run must go first.
            pixels.clear();
            step = 0;
            if (const std::optional<Vec2> world = look(call)) {
                // A camera movement still under way could carry the view away from the place set
                // next.
                Editor().Display.StopCamera();
                PlaceCamera(*world);
            }
            // The path waits for the next frame because its pixels depend on where the camera now
            // stands.
            return false;
        }
        // Asked again only while empty. Once known, the path stays fixed, even if the marker moves
        // along with the drag.
        if (pixels.empty()) pixels = path(call);
        if (pixels.empty()) return false;
        Input& input = The<Input>();
        if (step == 0) {
            input.Press(0, pixels.front());
        } else if (step < pixels.size()) {
            input.Move(0, pixels[step]);
        } else if (step == pixels.size()) {
            // The button is still down here, so finish can adjust what is being dragged before the
            // release ends it.
            if (finish) finish(call);
            input.Release(0, pixels.back());
        }
        // Compares the step before raising it. With one pixel, steps 0 and 1 return false and step
        // 2 returns true, which leaves a frame after the release before the command ends.
        return step++ > pixels.size();
    }

private:
    Look look;
    Path path;
    Finish finish;
    std::vector<Vec2> pixels;
    // Counts the frames since the path was known: an index into pixels at first, then the release,
    // then the end.
    std::size_t step = 0;
};

void AddMarkerCommands(ScriptPlayer& player, const std::string& word, PlacementKind kind) {
    // The lambdas outlive this call inside the player's commands, so they capture the kind by
    // value.
    const auto look = [kind](const ScriptCall& call) { return MarkerNamed(call, kind).WorldPosition(); };
    const auto tap = [kind](ScriptCall& call) { return std::vector{PixelOf(MarkerNamed(call, kind))}; };
    const auto drag = [kind](ScriptCall& call) {
        constexpr Vec2 BeginsDrag{30, 0};
        const BaseLevelEditorLDElement& marker = MarkerNamed(call, kind);
        const Camera& camera = MapCamera();
        // The grip is the offset of the pressed pixel from the marker's middle. Added to the
        // target, it makes the middle, not the gripped spot, the part aimed at the point. With the
        // middle at (400, 300) and a press at (412, 300), a target at (600, 200) gives a release
        // at (612, 200).
        const Vec2 from = PixelOf(marker), grip = from - camera.ToScreen(marker.WorldPosition());
        return std::vector{from, from + BeginsDrag, camera.ToScreen(WorldPoint(call, 2)) + grip};
    };
    player.AddCommand("tap " + word, MouseCommand(look, tap));
    player.AddCommand("drag " + word, MouseCommand(look, drag));
}

// Returns an empty path while the slider has no fill for the value, which makes MouseCommand ask
// again in the next frame. WaitsFor is set beforehand to name what the script is waiting for.
std::vector<Vec2> SliderPath(ScriptCall& call) {
    constexpr float TrackPadding = 6;  // of the theme's slider
    const std::string& name = call.Word(0, "the slider");
    const Widget slider = The<Interface>().FindToTap(name);
    call.WaitsFor = fmt::format("the slider '{}'", name);
    const std::optional<float> fill = SliderFillFor(slider, call.Number(1, "the value"));
    if (!fill) return {};
    // The fill runs along the track inside the padding, not along the whole widget. Bounds from
    // 100 to 312 give a track from 106 to 306, so a fill of 0.25 lies at 156.
    const Rect track = slider.Bounds().Grown(-TrackPadding);
    const Canvas& canvas = slider.Owner()->OwnCanvas();
    return {canvas.ToScreen(track.Centre()),
            canvas.ToScreen({Lerp(track.Min.X, track.Max.X, *fill), track.Centre().Y})};
}

struct MarkerLine {
    std::string Kind, Area;
    int Index = 0;
    std::string Id;
    float X = 0, Y = 0;
};

// The keys here are what scripts read in the output. A new member needs its own line to be
// printed.
template <class F>
void Fields(F& f, MarkerLine& m) {
    f("kind", m.Kind);
    f("area", m.Area);
    f("index", m.Index);
    f("id", m.Id);
    f("x", m.X);
    f("y", m.Y);
}

struct EditorLine {
    std::string Map, Mode;
    std::vector<std::string> Zones;
    int Variant = 0, Variants = 0, Batch = 0, Batches = 0, Items = 0, Shuffled = 0, Undo = 0, Redo = 0;
    bool Unsaved = false;
    std::string Error;
    // Stays the JSON null when nothing is selected. Otherwise it holds an object that is already
    // written as JSON.
    RawJson Selected{"null"};
    std::vector<MarkerLine> Markers;
};

template <class F>
void Fields(F& f, EditorLine& e) {
    f("map", e.Map);
    f("mode", e.Mode);
    f("zones", e.Zones);
    f("variant", e.Variant);
    f("variants", e.Variants);
    f("batch", e.Batch);
    f("batches", e.Batches);
    f("items", e.Items);
    f("shuffled", e.Shuffled);
    f("undo", e.Undo);
    f("redo", e.Redo);
    f("unsaved", e.Unsaved);
    f("error", e.Error);
    f("selected", e.Selected);
    f("markers", e.Markers);
}

MarkerLine LineOf(const BaseLevelEditorLDElement& marker) {
    const auto rounded = [](float value) { return static_cast<float>(Rounded(value, 3)); };
    const Vec2 at = PerAxis(rounded, marker.WorldPosition());
    return {LowerCase(NameOf(marker.Kind())),
            marker.Area.Data.Id,
            marker.Area.IndexOf(marker),
            marker.PlacementId(),
            at.X,
            at.Y};
}

// Zones and markers cover what is loaded, while Items and Shuffled also count playable areas that
// are not. Without a map, its id prints as an empty text.
std::string PrintEditor() {
    const LevelEditor& editor = Editor();
    EditorLine line{.Map = editor.CurrentMap() ? editor.CurrentMap()->Id : "",
                    .Mode = editor.Mode().Id,
                    .Variant = editor.CurrentVariationIndex(),
                    .Variants = editor.GetVariantsCount(),
                    .Batch = editor.CurrentBatchIndex(),
                    .Batches = editor.GetBatchesCount(),
                    .Items = GetMapItemsCount(editor),
                    .Shuffled = GetShuffledItemsCount(editor),
                    .Undo = editor.History.UndoSteps(),
                    .Redo = editor.History.RedoSteps(),
                    .Unsaved = editor.HasUnsavedEdits(),
                    .Error = editor.LastError()};
    for (const auto& area : editor.LoadedAreas()) line.Zones.push_back(area->Data.Id);
    for (const BaseLevelEditorLDElement* marker : editor.AllMarkers()) line.Markers.push_back(LineOf(*marker));
    if (editor.SelectedLDElement()) line.Selected.Text = WriteJson(LineOf(*editor.SelectedLDElement()));
    return WriteJson(line);
}

// Of the map that was measured last, or else of the one on screen.
std::string PrintVisibility() {
    const VisibilitySanityChecker& checker = The<VisibilitySanityChecker>();
    const MapData* map =
        checker.LastEvaluatedMaps().empty() ? Editor().CurrentMap() : checker.LastEvaluatedMaps().back();
    if (!map) return "{}";
    const MapVisibilityReportData* report = checker.ReportOf(*map);
    // WriteJson puts the quotes around the id, so only the state has them in the format. A map
    // without a report prints an empty list of items.
    return fmt::format(R"({{"map":{},"state":"{}","items":{}}})", WriteJson(map->Id), NameOf(checker.StateOf(*map)),
                       report ? WriteJson(report->Items) : "[]");
}

}  // namespace

void AddEditorCommands(ScriptPlayer& player) {
    player.AddCommand("edit-map", [](ScriptCall& call) {
        // Opens the map in frame 0 only, as later calls would open it again, and ends in frame 1
        // so that a frame passes before the next command.
        if (call.Frame == 0) Editor().OpenMap(MapNamed(call));
        return call.Frame == 1;
    });
    player.AddCommand("check-visibility", [](ScriptCall& call) {
        if (call.Frame == 0) The<VisibilitySanityChecker>().Evaluate({&MapNamed(call)});
        return call.Frame == 1;
    });
    // The camera goes to the point first, so the pixel computed a frame later is on screen.
    const auto lookAtPoint = [](const ScriptCall& call) { return WorldPoint(call, 0); };
    const auto tapPoint = [](ScriptCall& call) { return std::vector{MapCamera().ToScreen(WorldPoint(call, 0))}; };
    player.AddCommand("tap world", MouseCommand(lookAtPoint, tapPoint));
    const auto refine = [](const ScriptCall& call) {
        // A pixel can only come close to a value, so the requested number itself is passed on
        // while the slider is still held.
        RefineSlider(The<Interface>().FindToTap(call.Word(0, "the slider")), call.Number(1, "the value"));
    };
    // Having no place to look at leaves the camera alone, since a slider belongs to the interface.
    player.AddCommand("slide", MouseCommand([](const ScriptCall&) { return std::nullopt; }, SliderPath, refine));
    AddMarkerCommands(player, "marker", PlacementKind::Item);
    AddMarkerCommands(player, "mask", PlacementKind::Mask);
    player.AddPrint("editor", PrintEditor);
    player.AddPrint("design", [] { return WriteJson(Editor().GetLevelContentData()); });
    player.AddPrint("visibility", PrintVisibility);
}

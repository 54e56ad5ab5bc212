/*
 * Measures how much of an item is seen by drawing its surroundings with the item white and then
 * black, and comparing the difference with the item drawn alone. VisibilitySanityChecker opens
 * maps one after another in the shared editor, measures their items and writes a report per map. A
 * report carries a hash of the design it was made from, by which StateOf tells whether it still
 * holds. Evaluate saves before it starts and returns to the edited map at the end.
 */
#include "editor/visibility.h"

#include "base/files/files.h"
#include "base/records/json.h"
#include "editor/level_editor.h"
#include "engine/draw/picture.h"
#include "engine/draw/renderer.h"
#include "engine/scene/sprite_view.h"
#include "engine/scene/stage.h"
#include "game/map/items/collectable_view.h"
#include "game/model/worlds/level_variants.h"
#include "game/model/worlds/world_data.h"

namespace {

using State = VisibilitySanityCheckerStateType;

// Pixels that no sprite covers must add nothing to the sum.
constexpr Color Black{0, 0, 0, 1};
constexpr SortingLayer LayerAlone = SortingLayer::AboveUi;  // nothing else of the editor lies in it

// Draws the item's surroundings with the item in one flat shade, and sums the brightness of all pixels.
double Brightness(const CollectableView& item, const Rect& around, State state, float shade) {
    const std::vector<SpriteView*> parts = item.Sprites();
    std::vector<Sprite> before;
    for (SpriteView* part : parts) {
        before.push_back(part->Shown());
        Sprite& sprite = part->Change();
        sprite.White = 1;
        // Alone, the item is drawn opaque and unmasked; in its surroundings it keeps its alpha. A
        // single uncovered sprite of alpha 0.5 thus comes out at about 0.5.
        sprite.Tint = {shade, shade, shade, state == State::CALIBRATING ? 1 : sprite.Tint.A};
        if (state != State::CALIBRATING) continue;
        sprite.Layer = LayerAlone;
        sprite.Masking = Masking::None;
    }
    Stage& stage = The<Stage>();
    VisibleSprites visible;
    stage.Cull();
    stage.Sprites().Cull(around, AllLayers, visible);
    // The changed look is needed only until the culling has filled the list, so the sprites get
    // their own back before the drawing.
    for (std::size_t i = 0; i < parts.size(); ++i) parts[i]->Change() = before[i];

    The<Pictures>().PrepareToDraw();
    Renderer& renderer = The<Renderer>();
    renderer.Begin({64, 64}, Black);
    // The editor's own circles, borders and mask shapes lie above the layer Flying.
    renderer.DrawSprites(visible, Eye(around), state == State::CALIBRATING ? LayerAlone : SortingLayerOrder[0],
                         state == State::CALIBRATING ? LayerAlone : SortingLayer::Flying);
    renderer.End();
    const Image image = renderer.Read();
    double sum = 0;
    // One channel is enough: the item is grey, and what the surroundings add cancels out when the
    // two sums are subtracted.
    for (std::size_t red = 0; red < image.Pixels.size(); red += 4) sum += image.Pixels[red];
    return sum;
}

// FNV-1a, which is the same on every machine.
std::string HashOf(const LevelContentData& design) {
    std::uint64_t hash = 0xCBF29CE484222325;
    // The letters are taken as unsigned, because a signed one above 127 would widen to a negative
    // number and give a different hash.
    for (const unsigned char letter : WriteJson(design)) hash = (hash ^ letter) * 0x100000001B3;
    return fmt::format("{:016x}", hash);
}

}  // namespace

// Where the item is seen, its white and its black form differ; elsewhere the two pictures are the same.
std::optional<float> MeasureVisibleShare(LevelEditorItemSpawner& marker) {
    // No result means that nothing can be drawn and the share is unknown; 0 is a real answer, for
    // a marker that is off.
    if (!Maybe<Renderer>()) return std::nullopt;
    if (!marker.Owner().IsOn()) return 0.0f;
    const CollectableView& item = marker.Collectable();
    const Rect around = item.GetRenderersBounds();
    const double whole = Brightness(item, around, State::CALIBRATING, 1);
    const double seen = Brightness(item, around, State::EVALUATION, 1) - Brightness(item, around, State::EVALUATION, 0);
    // With 800 for the item alone, 1000 for the white picture and 704 for the black one, the share
    // is 296 / 800 = 0.37. An item that draws nothing gives 0 instead of a division by zero.
    return whole > 0 ? static_cast<float>(Rounded(std::clamp(seen / whole, 0.0, 1.0), 2)) : 0.0f;
}

VisibilitySanityChecker::VisibilitySanityChecker(std::filesystem::path where) : folder(std::move(where)) {
    // With the error code, a folder that does not exist gives an empty loop instead of an
    // exception.
    std::error_code missing;
    for (const auto& entry : std::filesystem::directory_iterator(folder, missing)) {
        MapVisibilityReportData report;
        Problems ignored;  // a report that cannot be read is simply made again
        if (ReadJson(ReadFile(entry.path()).value_or(""), report, ignored)) reports[report.Map] = {report};
    }
}

void VisibilitySanityChecker::Evaluate(const std::vector<const MapData*>& maps) {
    if (!Maybe<Renderer>()) return EditorLog.Error("visibility cannot be measured: nothing can be drawn here");
    LevelEditor& editor = Editor();
    const MapData* edited = editor.CurrentMap();
    // Other maps are about to be opened in the same editor. If saving fails, nothing has been
    // changed yet.
    if (editor.HasUnsavedEdits() && !editor.Save()) return;
    const int zone = editor.CurrentAreaIndex(), variant = editor.CurrentVariationIndex();
    const ItemData* exclusiveItem = editor.CurrentExclusiveItemData();
    const auto open = [&](const MapData& map) {
        // Opening a variant that does not exist would add it.
        const int main = MainVariationIndex(map);
        // Other maps are measured in their main variant, the edited one in the variant and with
        // the exclusive item it had at the start.
        if (&map != edited) return editor.LoadMap(map, true, main > 0 && main < VariantsCount(map) ? main : 0);
        if (editor.CurrentMap() == edited) return editor.SelectArea(LevelEditor::AllZones);
        editor.LoadMap(map, true, exclusiveItem ? 0 : variant);
        if (!exclusiveItem) return;
        // The group has to be set before the variant is selected, which is why the map was opened
        // at variant 0.
        editor.SetCurrentLevelExclusiveItemGroup(*exclusiveItem);
        editor.SelectVariation(variant);
    };
    for (const MapData* map : maps) {
        open(*map);
        // A map that did not open is skipped; otherwise the one still open would be measured in
        // its place.
        if (editor.CurrentMap() == map) MeasureOpenMap();
    }
    lastEvaluated = maps;
    if (!edited) return;
    if (editor.CurrentMap() != edited) open(*edited);
    // Comes last, because open may have selected all zones.
    editor.SelectArea(zone);
}

void VisibilitySanityChecker::MeasureOpenMap() {
    const LevelEditor& editor = Editor();
    const MapData& map = *editor.CurrentMap();
    MapVisibilityReportData report{.Map = map.Id,
                                   .Variant = editor.CurrentVariationIndex(),
                                   .ExclusiveItem = std::string(editor.ExclusiveItemId())};
    // StateOf compares this with a hash made in the same way, so both must take the design from
    // the same arguments.
    report.Design = HashOf(LevelContentOf(map, report.Variant, report.ExclusiveItem));
    for (BaseLevelEditorLDElement* marker : editor.AllMarkers()) {
        if (marker->Kind() != PlacementKind::Item) continue;
        // Evaluate has made sure of a renderer, and its absence is the one case without a value.
        report.Items.push_back({marker->Area.Data.Id, marker->Area.IndexOf(*marker), marker->PlacementId(),
                                MeasureVisibleShare(static_cast<LevelEditorItemSpawner&>(*marker)).value()});
    }
    std::error_code toldByState;
    std::filesystem::create_directories(folder, toldByState);
    const bool isOnDisk = WriteFile(folder / (map.Id + ".json"), WriteJson(report));
    // After a failed write the report still serves from memory, and StateOf gives READY_NO_JSON
    // for it.
    reports[map.Id] = {std::move(report), isOnDisk};
}

const MapVisibilityReportData* VisibilitySanityChecker::ReportOf(const MapData& map) const {
    const auto found = reports.find(map.Id);
    return found == reports.end() ? nullptr : &found->second.MapVisibilityReport;
}

MapVisibilityReportStateType VisibilitySanityChecker::StateOf(const MapData& map) const {
    using enum MapVisibilityReportStateType;
    const MapVisibilityReportData* report = ReportOf(map);
    if (!report) return NOT_AVAILABLE;
    const LevelEditor& editor = Editor();
    // Unsaved edits count against the report only if they are made to the very design it measured:
    // the same map, variant and exclusive item.
    const bool isOnScreen = editor.CurrentMap() == &map && editor.CurrentVariationIndex() == report->Variant &&
                            editor.ExclusiveItemId() == report->ExclusiveItem;
    if (isOnScreen && editor.HasUnsavedEdits()) return OUTDATED;
    if (report->Design != HashOf(LevelContentOf(map, report->Variant, report->ExclusiveItem))) return OUTDATED;
    return reports.at(map.Id).IsOnDisk ? READY : READY_NO_JSON;
}

/*
 * Holds one variant of a map in `level` and shows parts of it as markers in the loaded areas,
 * whose content is newer than `level` until GetLevelContentData merges the two. Loading runs from
 * LoadMap through LoadVariation and LoadAreas to ShowContent and SpawnBatch. LeaveBatch stores the
 * undo steps under a key made of the map, exclusive item, variant and batch, so it has to run
 * before one of these changes. Edits record themselves in History and then raise a signal.
 */
#include "editor/level_editor.h"

#include <malloc.h>

#include "app/config/config.h"
#include "base/core/clock.h"
#include "base/math/random.h"
#include "base/records/json.h"
#include "ecs/contexts.h"
#include "editor/counts.h"
#include "editor/editor_config.h"
#include "engine/draw/picture.h"
#include "engine/scene/camera.h"
#include "engine/scene/objects.h"
#include "game/map/camera/camera_service.h"
#include "game/map/map_records.h"
#include "game/model/items/item_data.h"
#include "game/model/items/items.h"
#include "game/model/items/mask_data.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/progression/world_progress.h"
#include "game/model/worlds/design_files.h"
#include "game/model/worlds/level_variants.h"
#include "game/model/worlds/world_data.h"

namespace {

constexpr PlacementKind AllKinds[] = {PlacementKind::Item, PlacementKind::Generic, PlacementKind::Mask};

}  // namespace

LevelEditor::LevelEditor(DesignFiles& designs)
    : designs(designs), root(The<Objects>().New("LevelEditor")), errors([this](const LogLine& line) {
          // Lower levels and other loggers are ignored. The text is stored before the signal is
          // raised, so that listeners can read it with LastError.
          if (line.Level < LogLevel::Error || line.Name != "LevelEditor") return;
          lastError = line.Text;
          OnError.Raise();
      }) {}

LevelEditor::~LevelEditor() {
    for (const auto& area : loadedAreas) area->Clear();
    loadedAreas.clear();
    root.DestroyNow();
    if (map) ClearContentCache(*map);
}

// --- the map

void LevelEditor::LoadMap(const MapData& next, bool loadAllAreas, int variant) {
    // Checked before anything is torn down, so a map without areas leaves the current one open.
    if (next.Areas.empty()) return EditorLog.Error("You need to set Areas in Map {}", next.Id);
    // Must run while `map` and `exclusiveItem` still have their old values, because LeaveBatch
    // uses both in the key of the undo steps.
    ClearMap();
    if (map) ClearContentCache(*map);
    map = &next;
    areaIndex = 0;
    GameContext& game = Game();
    game.Replace(MapDataRecord{map});
    MapItemsData items;
    exclusiveItem = nullptr;
    for (const ItemData* item : GetAllItems()) {
        items.Value.emplace(item->Id, item);
        // The first item that is not hidden from such levels is chosen. It stays null in other
        // modes, or if every item is hidden, and in the latter case Save refuses to write.
        const bool isCandidate = Mode().UseExclusiveItemGroupPerLevel && !item->HideFromExclusiveItemsLevels;
        if (isCandidate && !exclusiveItem) exclusiveItem = item;
    }
    for (const ItemData* item : ItemsForAnyMap()) items.Value.emplace(item->Id, item);
    game.Replace(std::move(items));
    // A filter left over from the previous map would otherwise go on narrowing GetAvailableItems
    // in a mode that has no filter.
    if (!Mode().HasLevelEditorItemsFilter) CurrentItemsFilter.clear();

    if (const std::string& set = WorldShownBy(next).Id; !pictures || pictures->Set() != set) {
        pictures.reset();  // first, because two worlds would not fit into texture memory
        The<Pictures>().ReleaseUnused();
        malloc_trim(0);
        pictures.emplace(set);
    }
    // No area is loaded at this point, so this only fills `level` and `saved`. The markers appear
    // when LoadAreas runs.
    LoadVariation(variant);
    if (loadAllAreas || Mode().HasPairGameplay) LoadAreas(AllZones);
    OnMapLoaded.Raise();
}

void LevelEditor::OpenMap(const MapData& next) {
    if (!SaveBeforeLeavingVariant()) return;
    Problems problems;
    // The file is read before LoadMap, which takes the content from the design. Problems are
    // logged, but the map is opened all the same.
    designs.ReadAgain(next, problems);
    if (problems.Any()) EditorLog.Error("{}", problems.Text());
    LoadMap(next, false);
    // LoadMap may have refused the map, which the first test detects, or may have loaded all areas
    // already in a mode of pairs.
    if (map == &next && loadedAreas.empty()) LoadAreas(0);
}

void LevelEditor::ClearMap() {
    // Both this and the merge into `level` read the loaded areas, so they come before the areas
    // are cleared. LoadAreas later shows the edits from `level` again.
    LeaveBatch();
    level = GetLevelContentData();
    // All markers go first, because one may hang below a prop of another area.
    for (const auto& area : loadedAreas) area->Clear();
    loadedAreas.clear();
}

LevelEditor::LeftBatch& LevelEditor::LeftBatchOf(int index) {
    // Creates an empty entry if there is none. It needs a map, and it describes the variant and
    // item that are current at the time of the call.
    return leftBatches[{map->Id, std::string(ExclusiveItemId()), variationIndex, index}];
}

void LevelEditor::LeaveBatch() {
    UnselectCurrentSelection();
    // A second call in a row does nothing, since the first sets batchIndex to -1. Callers such as
    // LoadAreas and SpawnBatch rely on this when they follow one another.
    if (batchIndex < 0) return;
    LeftBatch& left = LeftBatchOf(std::exchange(batchIndex, -1));
    left.Content = GetLevelContentData();
    // Init swaps in an empty history and hands back the old steps. The marker ids are kept with
    // them, so that SpawnBatch can pass them on when the batch is shown again.
    left.Steps = History.Init({});
    for (const auto& area : loadedAreas) left.MarkerIds[area->Data.Id] = area->CaptureIds();
}

void LevelEditor::LoadAreas(int index) {
    ClearMap();
    areaIndex = index;
    const std::vector<const AreaData*> playable = GetPlayableAreas();
    // The index counts playable areas only. If the map has A, B and C and A is not playable, index
    // 0 loads B.
    for (int i = 0; i < std::ssize(playable); ++i) {
        if (index == AllZones || index == i)
            loadedAreas.push_back(std::make_unique<LevelEditorArea>(*playable[i], root));
    }
    ShowContent();
    Display.ShowLoadedAreas();
    The<Pictures>().FinishLoading();
}

void LevelEditor::LoadVariation(int index) {
    LeaveBatch();
    variationIndex = index;
    level = LevelContentOf(*map, index, ExclusiveItemId());
    AddMissingAreas(level);
    // Copied after the missing areas are added, so that adding them does not count as an unsaved
    // edit.
    saved = level;
    if (!loadedAreas.empty()) ShowContent();
}

// The game expects every playable area in a design.
void LevelEditor::AddMissingAreas(LevelContentData& content) const {
    // ShowContent and GetAreaContentData dereference the result of Find without a test, and this
    // loop is what makes that valid for playable areas.
    for (const AreaData* area : GetPlayableAreas()) {
        if (!content.Find(area->Id)) content.SetAreaContent(area->Id, {});
    }
}

void LevelEditor::ShowContent() {
    for (const auto& area : loadedAreas) area->LoadContent(*level.Find(area->Data.Id));
    // A variant that does not exist yet is stored at once. This has to follow LoadContent, because
    // Save reads the areas, and precede SpawnBatch, because Save may change variationIndex, which
    // is part of the undo key.
    if (variationIndex >= GetVariantsCount()) Save();
    SpawnBatch(0);
}

void LevelEditor::SelectArea(int index) {
    if (!map) return;
    Save();  // if it fails, the edits stay in `level`
    LoadAreas(index);
}

// Save also returns false when no area is loaded. Leaving is still allowed then, as long as
// nothing differs from the saved content.
bool LevelEditor::SaveBeforeLeavingVariant() { return Save() || !HasUnsavedEdits(); }

void LevelEditor::SelectVariation(int index) {
    if (!map || !SaveBeforeLeavingVariant()) return;
    // The exact number does not matter past the end: with 3 variants, both 3 and 7 add a variant
    // with index 3.
    index < GetVariantsCount() ? LoadVariation(index) : AddVariation({});
}

void LevelEditor::CopyVariation() {
    if (map && SaveBeforeLeavingVariant()) AddVariation(GetLevelContentData());
}

void LevelEditor::AddVariation(LevelContentData content) {
    AddMissingAreas(content);
    // The count before the addition is the index of the new variant. With 3 variants and number 1
    // on screen, `added` is 3 and `from` is 1, the variant to which undo returns.
    const int from = variationIndex, added = GetVariantsCount();
    const bool isAdded = Guarded(EditorLog, "Save error",
                                 [&] { designs.AddLevelVariantJson(*map, WriteJson(content), ExclusiveItemId()); });
    if (!isAdded) return;
    LoadVariation(added);
    // Comes after LoadVariation, because SpawnBatch sets the history there and would overwrite
    // AddedFrom.
    History.Init({.AddedFrom = from});
    OnSaved.Raise();
}

void LevelEditor::RemoveAddedVariation(int next) {
    const bool isRemoved =
        Guarded(EditorLog, "Save error", [&] { designs.RemoveLastLevelVariant(*map, ExclusiveItemId()); });
    if (!isRemoved) return;
    // Emptied first, because LoadVariation would otherwise store these steps under the index of
    // the removed variant, where a later variant with equal content would pick them up.
    History.Init({});
    LoadVariation(next);
    OnSaved.Raise();
}

void LevelEditor::SetCurrentLevelExclusiveItemGroup(const ItemData& item) {
    if (!map || !SaveBeforeLeavingVariant()) return;
    // Called here although LoadVariation does it too, because by then the key would already
    // contain the new item. If the new item has only 2 variants and number 4 was on screen,
    // ShowContent saves a new one and variationIndex becomes 2.
    LeaveBatch();
    exclusiveItem = &item;
    LoadVariation(variationIndex);
}

void LevelEditor::SpawnNextBatch() {
    if (batchIndex + 1 < GetBatchesCount()) SpawnBatch(batchIndex + 1);
}

void LevelEditor::SpawnPrevBatch() {
    if (batchIndex > 0) SpawnBatch(batchIndex - 1);
}

void LevelEditor::SpawnBatch(int index) {
    LeaveBatch();
    batchIndex = index;
    LeftBatch& left = LeftBatchOf(index);
    // The whole variant is compared, so an edit made in batch 1 also discards the steps that were
    // stored for batch 0. The marker ids are dropped along with them.
    if (left.Content != GetLevelContentData()) left = {};
    // Removing it would change the index of the variant that has been added after it.
    if (variationIndex + 1 < GetVariantsCount()) left.Steps.AddedFrom.reset();
    for (const auto& area : loadedAreas) area->SpawnBatch(index, left.MarkerIds[area->Data.Id]);
    History.Init(std::move(left.Steps));
    OnBatchSpawned.Raise();
}

void LevelEditor::ClearMapContent() {
    UnselectCurrentSelection();
    // Recorded before the reset, while the areas still have the content that undo has to bring
    // back.
    History.RecordContent(loadedAreas);
    for (const auto& area : loadedAreas) area->ResetContent();
    OnMapCleared.Raise();
}

LevelContentData LevelEditor::GetLevelContentData() const {
    // Areas that are not loaded keep their part of `level`; loaded ones replace theirs with what
    // is on screen.
    LevelContentData content = level;
    for (const auto& area : loadedAreas) content.SetAreaContent(area->Data.Id, area->Content());
    return content;
}

bool LevelEditor::Save() {
    if (loadedAreas.empty()) return false;
    if (Mode().UseExclusiveItemGroupPerLevel && !exclusiveItem) {
        EditorLog.Error("Save error: ExclusiveItemData not set.");
        return false;
    }
    const LevelContentData content = GetLevelContentData();
    const bool isStored = Guarded(EditorLog, "Save error", [&] {
        // An index past the end appends a variant, and variationIndex then moves to where it
        // really landed. Otherwise the file is written only if something changed, though the call
        // still succeeds and raises OnSaved.
        if (variationIndex >= GetVariantsCount()) {
            designs.AddLevelVariantJson(*map, WriteJson(content), ExclusiveItemId());
            variationIndex = GetVariantsCount() - 1;
        } else if (content != saved) {
            designs.SetLevelVariantJson(*map, variationIndex, WriteJson(content), ExclusiveItemId());
        }
    });
    if (!isStored) return false;
    // Updated only after the write succeeded, so a failed save still counts as unsaved in
    // HasUnsavedEdits.
    saved = content;
    OnSaved.Raise();
    return true;
}

const GameModeData& LevelEditor::Mode() const {
    // Stands in while no map is open, so callers can ask for the mode without testing `map`.
    static const GameModeData plain;
    return map ? ModeOf(*map) : plain;
}

std::vector<const AreaData*> LevelEditor::GetPlayableAreas() const {
    std::vector<const AreaData*> areas;
    if (!map) return areas;
    for (const AssetRef<AreaData>& area : map->Areas) {
        if (area->IsPlayable) areas.push_back(area.Get());
    }
    return areas;
}

LevelEditorArea* LevelEditor::GetEditorArea(std::string_view areaId) const {
    const auto found = std::ranges::find_if(loadedAreas, [&](const auto& area) { return area->Data.Id == areaId; });
    return found == loadedAreas.end() ? nullptr : found->get();
}

std::string_view LevelEditor::GetSelectedAreaId() const {
    return loadedAreas.size() == 1 ? loadedAreas.front()->Data.Id : std::string_view();
}

std::string_view LevelEditor::ExclusiveItemId() const { return exclusiveItem ? exclusiveItem->Id : std::string_view(); }

int LevelEditor::GetVariantsCount() const {
    if (!map) return 0;
    if (!Mode().UseExclusiveItemGroupPerLevel) return VariantsCount(*map);
    const auto& all = map->ItemExclusiveLevelDesigns;
    const auto design = std::ranges::find(all, ExclusiveItemId(), &ItemExclusiveLevelDesignInfo::ItemId);
    // An item without a design of its own has 0 variants, so index 0 is already past the end and
    // Save adds the first one.
    return design == all.end() ? 0 : static_cast<int>(design->LevelDesignVariants.size());
}

const AreaContentData& LevelEditor::GetAreaContentData(std::string_view areaId) const {
    const LevelEditorArea* area = GetEditorArea(areaId);
    return area ? area->Content() : *level.Find(areaId);
}

int LevelEditor::GetBatchesCount() const {
    // The first loaded area stands for the others; their batch counts are not compared.
    return loadedAreas.empty() ? 0 : static_cast<int>(loadedAreas.front()->Content().Batches.size());
}

// --- items that can be placed

const ItemListData* LevelEditor::ItemList() const { return map ? ItemListOf(*map) : nullptr; }

std::vector<const ItemData*> LevelEditor::GetAllItems(std::string_view filter) const {
    return ItemList() ? AllItems(*ItemList(), filter) : std::vector<const ItemData*>();
}

std::vector<const ItemData*> LevelEditor::GetAllUnusedItems(std::string_view filter) const {
    std::vector<const ItemData*> items = GetAllItems(filter);
    std::erase_if(items, [this](const ItemData* item) { return GetItemCount(*this, *item) > 0; });
    return items;
}

std::vector<const ItemData*> LevelEditor::GetAvailableItems(std::string_view filterOverride) const {
    // Builds a list of one item, or an empty list if no exclusive item is set.
    if (Mode().UseExclusiveItemGroupPerLevel) return std::vector(exclusiveItem ? 1 : 0, exclusiveItem);
    // An empty override means the current filter, not all items.
    const std::string_view filter = filterOverride.empty() ? CurrentItemsFilter : filterOverride;
    return Mode().HasPairGameplay ? GetAllUnusedItems(filter) : GetAllItems(filter);
}

std::vector<const ItemData*> LevelEditor::GetOfferedItems(std::string_view filter) const {
    std::vector<const ItemData*> items = GetAvailableItems(filter);
    const GameModeData& mode = Mode();
    if (mode.UseExclusiveItemGroupPerLevel || mode.HasLevelEditorItemsFilter) return items;
    for (const ItemData* item : ItemsForAnyMap()) {
        // An own item that is missing from the list was left out by the filter or because it is
        // placed already, so it must not come back here. In a mode of pairs, a shared item that is
        // on the map is skipped too.
        const bool isOwn = ItemList() && FindItem(*ItemList(), item->Id);
        const bool hasPair = mode.HasPairGameplay && GetItemCount(*this, *item) > 0;
        if (!isOwn && !hasPair) items.push_back(item);
    }
    return items;
}

// --- edits

LevelEditorArea* LevelEditor::GetClosestAreaToPosition(Vec2 position) const {
    // Measured to the position of the area, not to the edge of its bounds. On a tie the earlier
    // area wins.
    const auto distance = [position](const auto& area) { return Distance(PositionOf(area->Data), position); };
    return loadedAreas.empty() ? nullptr : std::ranges::min_element(loadedAreas, {}, distance)->get();
}

template <class Info>
bool LevelEditor::Place(LevelEditorArea* area, Info placement, Vec2 position) {
    if (!area) return false;
    // The point is clamped in world space and then made relative to the area. With the area at x =
    // 10 and bounds from 5 to 15, x = 18 becomes 15 and is stored as 5.
    placement.Position = decltype(placement.Position)(area->Bounds().Clamp(position) - PositionOf(area->Data));
    const MarkerFor<Info>* marker = area->Add(NextMarkerId(), placement);
    if (!marker) return false;
    History.RegisterCreated<Info>(*marker);
    OnBatchChanged.Raise();
    return true;
}

void LevelEditor::AddItem(const ItemData& item) {
    AddItem(item, MapCamera().Owner().WorldPosition().XY() + 2 * The<RandomServices>().Game.PointInCircle());
}

void LevelEditor::AddItem(const ItemData& item, Vec2 position) {
    constexpr Vec2 ToPartner{2.5f, 0};
    LevelEditorArea* area = GetClosestAreaToPosition(position);
    const CollectableItemInfo placement{.Id = item.Id, .SortingLayer = SortingLayer::AboveDefault};
    if (!Place(area, placement, position)) return;
    // The partner goes into the same area even if its point is closer to another one. For x = 1 it
    // is placed at 3.5, unless the bounds clamp it. OnItemAdded is raised once for both.
    if (Mode().HasPairGameplay) Place(area, placement, position + ToPartner);
    OnItemAdded.Raise();
}

void LevelEditor::AddRandomItem(Vec2 position) {
    // In a mode of pairs the current filter is not applied here, unlike in GetAvailableItems.
    const std::vector<const ItemData*> items = Mode().HasPairGameplay ? GetAllUnusedItems() : GetAvailableItems();
    if (items.empty()) {
        return EditorLog.Error("No item can be added: {}", Mode().HasPairGameplay
                                                               ? "each has its pair on the map already"
                                                               : "the mode offers none");
    }
    AddItem(*The<RandomServices>().Game.Element(items), position);
}

void LevelEditor::AddMask(Vec2 position) {
    const std::vector<AssetRef<MaskData>>& masks = Config<LevelEditorConfig>().MaskList->Masks;
    if (masks.empty()) return;
    const LevelMaskInfo placement{.Id = masks.front()->Id, .Scale = {1, 1}};
    // Place accepts a null area and returns false, so nothing is raised when no area is loaded.
    if (Place(GetClosestAreaToPosition(position), placement, position)) OnMaskAdded.Raise();
}

std::vector<LevelEditorItemSpawner*> LevelEditor::WithPartner(LevelEditorItemSpawner& marker) const {
    const bool isOfPair = Mode().HasPairGameplay && !marker.IsGenericSpawner();
    // The search by item id also finds the marker itself, so the result holds both halves of a
    // pair.
    return isOfPair ? GetSpawnersByItemId(marker.PlacementId()) : std::vector{&marker};
}

void LevelEditor::ReplaceItem(LevelEditorItemSpawner& marker, const ItemData& item) {
    if (marker.IsGenericSpawner() || item.Id == GenericItemId) {
        return EditorLog.Error("ReplaceItem with generic spawner is not supported");
    }
    // Gathered before the first id changes, since the pair is found through the old id. The old
    // placements are recorded before the loop for the same reason: Apply overwrites them.
    const std::vector<LevelEditorItemSpawner*> markers = WithPartner(marker);
    History.Record<CollectableItemInfo>(markers);
    for (LevelEditorItemSpawner* each : markers) {
        CollectableItemInfo next = each->Placement();
        next.Id = item.Id;
        next.Picture.clear();  // it was a picture of the old item
        each->Apply(next);
        each->Area.MoveToEnd(*each);
    }
    OnBatchChanged.Raise();
}

void LevelEditor::RemoveItem(LevelEditorItemSpawner& marker) { RemoveItems(WithPartner(marker)); }

void LevelEditor::RemoveGroup(std::string_view itemId) { RemoveItems(GetSpawnersByItemId(itemId)); }

void LevelEditor::RemoveItems(const std::vector<LevelEditorItemSpawner*>& markers) {
    if (markers.empty()) return;
    // Recorded first, because the markers are gone from their areas after the loop.
    History.RecordRemoval<CollectableItemInfo>(markers);
    for (LevelEditorItemSpawner* each : markers) RemoveMarker(*each);
    OnBatchChanged.Raise();
}

void LevelEditor::RemoveMask(LevelEditorMask& marker) {
    History.RecordRemoval<LevelMaskInfo>({&marker});
    RemoveMarker(marker);
    OnBatchChanged.Raise();
}

void LevelEditor::RemoveSelected() {
    if (LevelEditorItemSpawner* item = SelectedItem()) return RemoveItem(*item);
    // A selection that is not an item spawner is a mask, which makes the static cast valid.
    if (selected) RemoveMask(static_cast<LevelEditorMask&>(*selected));
}

bool LevelEditor::CanDuplicate(const BaseLevelEditorLDElement& marker) const {
    return !Mode().HasPairGameplay || marker.Kind() != PlacementKind::Item;
}

// --- markers

void LevelEditor::RemoveMarker(BaseLevelEditorLDElement& marker) {
    // A copy, because the signal is raised with it after the marker has been removed.
    const std::string id = marker.PlacementId();
    auto& removed = marker.Kind() == PlacementKind::Mask ? OnMaskRemoved : OnItemRemoved;
    // Compares item ids, not markers, so removing one half of a pair also unselects the other. It
    // comes before Remove, so that `selected` never points to a removed marker.
    if (selected && selected->PlacementId() == id) UnselectCurrentSelection();
    marker.Area.Remove(marker);
    removed.Raise(id);
}

std::vector<BaseLevelEditorLDElement*> LevelEditor::AllMarkers() const {
    std::vector<BaseLevelEditorLDElement*> all;
    for (const auto& area : loadedAreas) {
        // The lists of an area can contain null entries, which are left out here.
        for (const PlacementKind kind : AllKinds)
            std::ranges::remove_copy(area->Markers(kind), std::back_inserter(all), nullptr);
    }
    return all;
}

BaseLevelEditorLDElement* LevelEditor::FindMarkerById(int id) const {
    const std::vector<BaseLevelEditorLDElement*> all = AllMarkers();
    const auto found = std::ranges::find(all, id, &BaseLevelEditorLDElement::Id);
    return found == all.end() ? nullptr : *found;
}

LevelEditorItemSpawner* LevelEditor::FindSpawnerById(int id) const {
    // The cast also gives null for the id of a mask, so that case is logged as not found too.
    auto* spawner = dynamic_cast<LevelEditorItemSpawner*>(FindMarkerById(id));
    if (!spawner) EditorLog.Error("Can't find spawner by id: {}", id);
    return spawner;
}

LevelEditorMask* LevelEditor::FindMaskById(int id) const {
    auto* mask = dynamic_cast<LevelEditorMask*>(FindMarkerById(id));
    if (!mask) EditorLog.Error("Can't find mask by id: {}", id);
    return mask;
}

std::vector<LevelEditorItemSpawner*> LevelEditor::GetSpawnersByItemId(std::string_view itemId) const {
    std::vector<LevelEditorItemSpawner*> spawners;
    for (BaseLevelEditorLDElement* marker : AllMarkers()) {
        if (marker->PlacementId() != itemId) continue;
        if (auto* spawner = dynamic_cast<LevelEditorItemSpawner*>(marker)) spawners.push_back(spawner);
    }
    return spawners;
}

void LevelEditor::FilterCollectables(std::string_view itemId) {
    for (BaseLevelEditorLDElement* marker : AllMarkers()) {
        // Masks stay visible whatever the filter is.
        if (marker->Kind() == PlacementKind::Mask) continue;
        marker->Owner().SetActive(itemId.empty() || marker->PlacementId() == itemId);
    }
    if (selected && !selected->Owner().Active()) UnselectCurrentSelection();
}

void LevelEditor::FocusGroupItem(std::string_view itemId, int index) {
    const std::vector<LevelEditorItemSpawner*> spawners = GetSpawnersByItemId(itemId);
    // The index wraps around: with 3 spawners, index 4 moves the camera to number 1. A negative
    // index moves nothing.
    if (index >= 0 && !spawners.empty()) Display.MoveCamera(spawners[index % spawners.size()]->WorldPosition(), 0.2);
}

void LevelEditor::PulseCircles() {
    // The scale swings between 0.94 and 1.06.
    const float scale = 1 + 0.06f * static_cast<float>(std::sin(4 * The<Clock>().Time()));
    for (const auto& area : loadedAreas) {
        for (const PlacementKind kind : {PlacementKind::Item, PlacementKind::Generic}) {
            for (BaseLevelEditorLDElement* marker : area->Markers(kind)) {
                if (marker) static_cast<LevelEditorItemSpawner*>(marker)->Pulse(scale);
            }
        }
    }
}

void LevelEditor::SetSelectedLDElement(BaseLevelEditorLDElement& marker) {
    // The old marker's unselected signal thus comes before the new one's selected signal, also
    // when the same marker is selected again.
    UnselectCurrentSelection();
    selected = &marker;
    marker.ShowSelected(true);
    (marker.Kind() == PlacementKind::Mask ? OnMaskSelected : OnItemSelected).Raise(marker);
}

void LevelEditor::UnselectCurrentSelection() {
    if (!selected) return;
    // `selected` is cleared before the signal, so listeners already see no selection and a nested
    // call returns at once.
    BaseLevelEditorLDElement& marker = *std::exchange(selected, nullptr);
    marker.ShowSelected(false);
    (marker.Kind() == PlacementKind::Mask ? OnMaskUnselected : OnItemUnselected).Raise(marker);
}

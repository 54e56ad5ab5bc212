/*
 * Builds one area's scenery and keeps the markers of its current batch in step with the
 * placements. For each kind there are two parallel lists, one of placements and one of markers,
 * and the same index means the same thing in both. Add, Remove and MoveToEnd therefore change both
 * lists, while Store replaces a placement in its slot. Undo goes through Restore, which makes all
 * markers anew but gives them their former ids.
 */
#include "editor/editor_area.h"

#include "app/config/config.h"
#include "base/containers/lists.h"
#include "base/records/problems.h"
#include "editor/editor_config.h"
#include "editor/editor_input.h"
#include "editor/level_editor.h"
#include "engine/frame/folders.h"
#include "game/map/area_records.h"
#include "game/map/areas/area_view.h"
#include "game/map/map_service.h"
#include "game/map/placement_records.h"
#include "game/model/worlds/world_data.h"

namespace {

// A placement has to be of the kind whose list holds it, besides having a known item. One that
// fails is logged and gets no marker, but stays in the content.
bool CanBeShown(const CollectableItemInfo& placement, PlacementKind list) {
    if (KindOf(placement) == list && ItemOf(placement)) return true;
    EditorLog.Error("Item Data not found for id: {}", placement.Id);
    return false;
}

// Ignores the kind, and takes it only so that SpawnAll can call both overloads alike.
bool CanBeShown(const LevelMaskInfo& placement, PlacementKind) {
    if (FindMaskDataById(placement.Id)) return true;
    EditorLog.Error("Mask Data not found for id: {}", placement.Id);
    return false;
}

// The object stays until the end of the frame, since a pointer event may be on its way through it.
void Dismiss(BaseLevelEditorLDElement& marker) {
    marker.Owner().SetActive(false);
    marker.Owner().Destroy();
}

}  // namespace

// Problems in the scenery are only logged, and the area is built from whatever could be read.
LevelEditorArea::LevelEditorArea(const AreaData& data, Object& parent) : Data(data) {
    Problems problems;
    const AreaScenery scenery = ReadScenery(The<const Folders>().Generated, data.AreaTemplateRef.Key, problems);
    if (problems.Any()) EditorLog.Error("{}", problems.Text());

    Object& root = parent.NewChild("Area " + data.Id);
    root.SetLocalPosition(PositionOf(data));
    LayGround(root, scenery.Background.Key, false);
    Object& props = root.NewChild("Props");
    for (const SceneryThing& prop : scenery.Props) AddSceneryThing(props, prop);

    view = &AddAreaView(root, scenery);
    // An empty object takes the place of the clouds, so the view has one to refer to and nothing
    // is drawn.
    view->CloudsFX = &root.NewChild("No clouds");
    entity = Game().Create(Area{}, AreaId{data.Id}, AreaDataRecord{&data}, Position3{Vec3(PositionOf(data))});
    view->Link(entity);
}

// The markers are children of the root and go with it.
LevelEditorArea::~LevelEditorArea() {
    Root().DestroyNow();
    entity.Set<Destroyed>(true);
}

Object& LevelEditorArea::Root() const { return view->Owner(); }

Rect LevelEditorArea::Bounds() const { return AreaBounds(entity); }

const BatchContentData* LevelEditorArea::Batch() const { return At(content.Batches, loadedBatchIndex); }

// The index is stored even if this area lacks that batch. Batch() is then null, and Add refuses
// new placements.
void LevelEditorArea::SpawnBatch(int batchIndex, const MarkerIds& ids) {
    Clear();
    loadedBatchIndex = batchIndex;
    if (!Batch()) return;
    SpawnAll<CollectableItemInfo>(PlacementKind::Item, ids[0]);
    SpawnAll<CollectableItemInfo>(PlacementKind::Generic, ids[1]);
    SpawnAll<LevelMaskInfo>(PlacementKind::Mask, ids[2]);
}

LevelEditorArea::MarkerIds LevelEditorArea::CaptureIds() const {
    MarkerIds ids;
    for (std::size_t kind = 0; kind < markers.size(); ++kind) {
        // The -1 holds the place of a placement without a marker. With ids 7, none and 9 the list
        // is {7, -1, 9}, so the third placement gets 9 back.
        for (const BaseLevelEditorLDElement* marker : markers[kind]) ids[kind].push_back(marker ? marker->Id : -1);
    }
    return ids;
}

// The state does not say which batch its ids belong to, so it must be restored while the batch it
// was captured from is on screen.
void LevelEditorArea::Restore(State state) {
    content = std::move(state.Content);
    SpawnBatch(loadedBatchIndex, state.Ids);
}

// Empties the batches but keeps their number, so the batch on screen still exists and can be added
// to.
void LevelEditorArea::ResetContent() {
    Clear();
    std::ranges::fill(content.Batches, BatchContentData{});
}

void LevelEditorArea::Clear() {
    for (auto& list : markers) {
        // The list is emptied before the markers are dismissed, so it never holds one that is on
        // its way out.
        for (BaseLevelEditorLDElement* marker : std::exchange(list, {})) {
            if (marker) Dismiss(*marker);
        }
    }
}

const std::vector<BaseLevelEditorLDElement*>& LevelEditorArea::Markers(PlacementKind kind) const {
    return markers[static_cast<std::size_t>(kind)];
}

std::vector<BaseLevelEditorLDElement*>& LevelEditorArea::MarkersOf(PlacementKind kind) {
    return markers[static_cast<std::size_t>(kind)];
}

// Gives the length of the list for a marker that is not in it. Remove and MoveToEnd need one that
// is, since they use the index unchecked.
int LevelEditorArea::IndexOf(const BaseLevelEditorLDElement& marker) const {
    const auto& list = Markers(marker.Kind());
    return static_cast<int>(std::ranges::find(list, &marker) - list.begin());
}

// Needs a batch on screen: at() throws for an index without one, such as the initial -1.
template <class Info>
std::vector<Info>& LevelEditorArea::ListOf(PlacementKind kind) {
    BatchContentData& batch = content.Batches.at(loadedBatchIndex);
    if constexpr (std::is_same_v<Info, LevelMaskInfo>) {
        return batch.Masks;
    } else {
        return kind == PlacementKind::Generic ? batch.GenericCollectables : batch.Collectables;
    }
}

template <class Info>
void LevelEditorArea::SpawnAll(PlacementKind kind, const std::vector<int>& ids) {
    std::vector<BaseLevelEditorLDElement*>& all = MarkersOf(kind);
    for (const Info& placement : ListOf<Info>(kind)) {
        // The marker list starts out empty and grows by one entry per placement, nulls included,
        // so its size is the index of the current placement. Ids that are given must cover the
        // whole list, or at() throws.
        const int id = ids.empty() ? Editor().NextMarkerId() : ids.at(all.size());
        all.push_back(CanBeShown(placement, kind) ? &Spawn(id, placement) : nullptr);
    }
}

// Makes the object and its marker but touches neither list; the callers enter the marker
// themselves. The input handler refers to the marker and so is added after it.
template <class Info>
MarkerFor<Info>& LevelEditorArea::Spawn(int markerId, const Info& placement) {
    Object& object = KindOf(placement) == PlacementKind::Mask
                         ? Root().NewChild(fmt::format("LevelEditor_Mask_{}", markerId))
                         : The<Templates>().Make(Config<LevelEditorConfig>().ItemSpawnerTemplate.Key, &Root());
    auto& marker = object.Add<MarkerFor<Info>>(markerId, *this);
    object.Add<LevelEditorElementInputHandler>(marker);
    marker.Setup(placement);
    return marker;
}

template <class Info>
MarkerFor<Info>* LevelEditorArea::Add(int markerId, const Info& placement) {
    if (!Batch()) return nullptr;
    MarkerFor<Info>& marker = Spawn(markerId, placement);
    ListOf<Info>(marker.Kind()).push_back(placement);
    MarkersOf(marker.Kind()).push_back(&marker);
    return &marker;
}

void LevelEditorArea::Remove(BaseLevelEditorLDElement& marker) {
    const PlacementKind kind = marker.Kind();
    // The index is taken once, before anything is erased, and then serves for both lists.
    const auto eraseFrom = [index = IndexOf(marker)](auto& list) { list.erase(list.begin() + index); };
    if (kind == PlacementKind::Mask) {
        eraseFrom(ListOf<LevelMaskInfo>(kind));
    } else {
        eraseFrom(ListOf<CollectableItemInfo>(kind));
    }
    eraseFrom(MarkersOf(kind));
    Dismiss(marker);
}

void LevelEditorArea::MoveToEnd(LevelEditorItemSpawner& marker) {
    const auto moveIn = [index = IndexOf(marker)](auto& list) {
        // Moves one entry to the back and keeps the order of the others: with index 1, A B C D
        // becomes A C D B.
        std::rotate(list.begin() + index, list.begin() + index + 1, list.end());
    };
    moveIn(ListOf<CollectableItemInfo>(marker.Kind()));
    moveIn(MarkersOf(marker.Kind()));
}

// Changes the stored placement only; the marker itself is left as it is.
template <class Info>
void LevelEditorArea::Store(const BaseLevelEditorLDElement& marker, const Info& placement) {
    ListOf<Info>(marker.Kind()).at(IndexOf(marker)) = placement;
}

// The templates are defined in this source file, so other files can link only to the versions
// instantiated here.
template LevelEditorItemSpawner* LevelEditorArea::Add(int, const CollectableItemInfo&);
template LevelEditorMask* LevelEditorArea::Add(int, const LevelMaskInfo&);
template void LevelEditorArea::Store(const BaseLevelEditorLDElement&, const CollectableItemInfo&);
template void LevelEditorArea::Store(const BaseLevelEditorLDElement&, const LevelMaskInfo&);

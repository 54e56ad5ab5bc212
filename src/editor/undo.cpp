/*
 * Keeps the history of edits as two stacks of steps. Recording pushes a step onto the undo stack
 * and empties the redo stack. Replay moves the last step to the other stack and exchanges each
 * stored state with the present one, so an undone step then holds what redo needs.
 */
#include "editor/undo.h"

#include "editor/level_editor.h"
#include "game/model/worlds/world_data.h"

template <class Info>
static MarkerFor<Info>* FindMarker(const LevelEditor& editor, int id) {
    if constexpr (std::is_same_v<Info, LevelMaskInfo>) {
        return editor.FindMaskById(id);
    } else {
        return editor.FindSpawnerById(id);
    }
}

template <class Info>
auto LevelEditorUndo::ChangesOf(const std::vector<MarkerFor<Info>*>& markers, bool areShown)
    -> std::vector<Change<Info>> {
    // IsShown describes the time after the edit, not the present: RecordRemoval passes false while
    // the markers are still there.
    std::vector<Change<Info>> changes;
    for (const auto* marker : markers) {
        changes.push_back({marker->Id, marker->Area.Data.Id, marker->Placement(), areShown});
    }
    return changes;
}

template <class Info>
void LevelEditorUndo::Record(const std::vector<MarkerFor<Info>*>& markers) {
    AddUndoOperation(ChangesOf<Info>(markers, true));
}

template <class Info>
void LevelEditorUndo::RecordRemoval(const std::vector<MarkerFor<Info>*>& markers) {
    AddUndoOperation(ChangesOf<Info>(markers, false));
}

template <class Info>
void LevelEditorUndo::RegisterCreated(const MarkerFor<Info>& marker) {
    // Shown, but with no other placement: undo removes the marker and keeps its placement, from
    // which redo adds it again under the same id.
    AddUndoOperation(std::vector<Change<Info>>{{marker.Id, marker.Area.Data.Id, std::nullopt}});
}

void LevelEditorUndo::RecordContent(const std::vector<std::unique_ptr<LevelEditorArea>>& areas) {
    std::vector<ContentChange> changes;
    for (const auto& area : areas) changes.push_back({area->Data.Id, area->Capture()});
    AddUndoOperation(std::move(changes));
}

void LevelEditorUndo::AddUndoOperation(Changes changes) {
    steps.Undo.push_back({std::move(changes), Editor().CurrentAreaIndex()});
    steps.Redo.clear();
    // From the first edit on, Undo has a step to take back and must no longer remove the whole
    // variant.
    steps.AddedFrom.reset();
    OnHistoryChanged.Raise();
    OnRecorded.Raise();
}

LevelEditorUndo::Steps LevelEditorUndo::Init(Steps next) {
    std::swap(steps, next);
    OnHistoryChanged.Raise();
    return next;
}

template <class Info>
void LevelEditorUndo::Exchange(Change<Info>& change) {
    LevelEditor& editor = Editor();
    MarkerFor<Info>* marker = change.IsShown ? FindMarker<Info>(editor, change.MarkerId) : nullptr;
    if (change.IsShown && !marker) return;
    // Has to be read from Other before the exchange overwrites it. Undoing a move from A to B:
    // Other is A, so the marker gets A and Other becomes B. Undoing a removal: there is no marker,
    // so A is added to the area and Other becomes empty.
    change.IsShown = change.Other.has_value();
    const std::optional<Info> wanted =
        std::exchange(change.Other, marker ? std::optional(marker->Placement()) : std::nullopt);
    if (marker && wanted) {
        marker->Apply(*wanted);
    } else if (marker) {
        editor.RemoveMarker(*marker);
    } else if (LevelEditorArea* area = editor.GetEditorArea(change.AreaId); area && wanted) {
        area->Add(change.MarkerId, *wanted);
    }
}

void LevelEditorUndo::Exchange(ContentChange& change) {
    LevelEditor& editor = Editor();
    editor.UnselectCurrentSelection();
    LevelEditorArea& area = *editor.GetEditorArea(change.AreaId);
    // The present content is captured before Restore replaces it.
    area.Restore(std::exchange(change.Other, area.Capture()));
}

void LevelEditorUndo::Undo() {
    if (steps.AddedFrom) return Editor().RemoveAddedVariation(*steps.AddedFrom);
    Replay(steps.Undo, steps.Redo);
}

void LevelEditorUndo::Replay(std::vector<LevelEditorUndoOperation>& from, std::vector<LevelEditorUndoOperation>& to) {
    if (from.empty()) return;
    LevelEditor& editor = Editor();
    const auto areShown = [&editor](const auto& changes) {
        return std::ranges::all_of(changes, [&](const auto& each) { return editor.GetEditorArea(each.AreaId); });
    };
    // Changes find their markers and areas through the editor, so the areas must be loaded before
    // the exchange.
    if (!std::visit(areShown, from.back().Recorded)) editor.LoadAreas(from.back().AreaIndex);

    to.push_back(std::move(from.back()));
    from.pop_back();
    const auto exchangeAll = [](auto& changes) {
        for (auto& change : changes) Exchange(change);
    };
    std::visit(exchangeAll, to.back().Recorded);
    OnUndoRedo.Raise();
    OnHistoryChanged.Raise();
}

// The templates are defined here, so they must be instantiated here for both kinds of marker, or
// other files could not link to them.
template void LevelEditorUndo::Record<CollectableItemInfo>(const std::vector<LevelEditorItemSpawner*>&);
template void LevelEditorUndo::Record<LevelMaskInfo>(const std::vector<LevelEditorMask*>&);
template void LevelEditorUndo::RecordRemoval<CollectableItemInfo>(const std::vector<LevelEditorItemSpawner*>&);
template void LevelEditorUndo::RecordRemoval<LevelMaskInfo>(const std::vector<LevelEditorMask*>&);
template void LevelEditorUndo::RegisterCreated<CollectableItemInfo>(const LevelEditorItemSpawner&);
template void LevelEditorUndo::RegisterCreated<LevelMaskInfo>(const LevelEditorMask&);

// The history of edits to placements. One step is a list of changes; a change names its marker by id, so it also finds
// a marker that was removed and made anew in between.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <variant>
#include <vector>

#include "editor/editor_area.h"

class LevelEditorUndo {
public:
    Signal<> OnUndoRedo;
    Signal<> OnHistoryChanged;

    // Each adds one step: Record before the markers are changed, RecordRemoval before they are removed, and
    // RegisterCreated after a marker was added.
    template <class Info>
    void Record(const std::vector<MarkerFor<Info>*>& markers);
    template <class Info>
    void RecordRemoval(const std::vector<MarkerFor<Info>*>& markers);
    template <class Info>
    void RegisterCreated(const MarkerFor<Info>& marker);
    void RecordContent(const std::vector<std::unique_ptr<LevelEditorArea>>& areas);  // before all of it changes

    void Undo() { Replay(undoSteps, redoSteps); }
    void Redo() { Replay(redoSteps, undoSteps); }
    bool IsUndoAvailable() const { return !undoSteps.empty(); }
    bool IsRedoAvailable() const { return !redoSteps.empty(); }
    int UndoSteps() const { return static_cast<int>(undoSteps.size()); }
    int RedoSteps() const { return static_cast<int>(redoSteps.size()); }
    void Init();  // forgets all steps

private:
    // Replaying exchanges `Other` with the marker's present placement, so the same change serves for undo and redo.
    template <class Info>
    struct Change {
        int MarkerId = 0;
        std::string AreaId;
        std::optional<Info> Other;  // none: there is no such marker
        bool IsShown = true;        // the marker exists now
    };
    struct ContentChange {
        std::string AreaId;
        LevelEditorArea::State Other;
    };
    using LevelEditorUndoOperation = std::variant<std::vector<Change<CollectableItemInfo>>,
                                                  std::vector<Change<LevelMaskInfo>>, std::vector<ContentChange>>;

    void AddUndoOperation(LevelEditorUndoOperation step);
    void Replay(std::vector<LevelEditorUndoOperation>& from, std::vector<LevelEditorUndoOperation>& to);
    template <class Info>
    static std::vector<Change<Info>> ChangesOf(const std::vector<MarkerFor<Info>*>& markers, bool areShown);
    template <class Info>
    static void Exchange(Change<Info>& change);
    static void Exchange(ContentChange& change);

    std::vector<LevelEditorUndoOperation> undoSteps, redoSteps;
};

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
    using Changes = std::variant<std::vector<Change<CollectableItemInfo>>, std::vector<Change<LevelMaskInfo>>,
                                 std::vector<ContentChange>>;
    struct LevelEditorUndoOperation {
        Changes Recorded;
        int AreaIndex = 0;  // LevelEditor::CurrentAreaIndex at that time
    };

public:
    Signal<> OnUndoRedo;
    Signal<> OnHistoryChanged;
    Signal<> OnRecorded;  // a step was added; its edit may be still to come

    // Each adds one step: Record before the markers are changed, RecordRemoval before they are removed, and
    // RegisterCreated after a marker was added.
    template <class Info>
    void Record(const std::vector<MarkerFor<Info>*>& markers);
    template <class Info>
    void RecordRemoval(const std::vector<MarkerFor<Info>*>& markers);
    template <class Info>
    void RegisterCreated(const MarkerFor<Info>& marker);
    void RecordContent(const std::vector<std::unique_ptr<LevelEditorArea>>& areas);  // before all of it changes

    // Both first show the step's zone if it is not on the screen.
    void Undo();
    void Redo() { Replay(steps.Redo, steps.Undo); }
    bool IsUndoAvailable() const { return UndoSteps() > 0; }
    bool IsRedoAvailable() const { return RedoSteps() > 0; }
    int UndoSteps() const { return static_cast<int>(steps.Undo.size()) + (steps.AddedFrom ? 1 : 0); }
    int RedoSteps() const { return static_cast<int>(steps.Redo.size()); }

    struct Steps {
        std::vector<LevelEditorUndoOperation> Undo, Redo;
        // Set while the variant on the screen is new and unedited: the variant that was shown before. Undo returns to
        // it and removes the new one.
        std::optional<int> AddedFrom;
    };
    Steps Init(Steps next);  // replaces all steps and returns the old ones

private:
    void AddUndoOperation(Changes changes);
    void Replay(std::vector<LevelEditorUndoOperation>& from, std::vector<LevelEditorUndoOperation>& to);
    template <class Info>
    static std::vector<Change<Info>> ChangesOf(const std::vector<MarkerFor<Info>*>& markers, bool areShown);
    template <class Info>
    static void Exchange(Change<Info>& change);
    static void Exchange(ContentChange& change);

    Steps steps;
};

// One area as the editor shows it: its scenery, its part of the variant, and the markers of the batch on screen.
#pragma once

#include <array>
#include <vector>

#include "editor/markers.h"

class MapAreaView;
struct AreaData;

class LevelEditorArea {
public:
    LevelEditorArea(const AreaData& data, Object& parent);  // builds the scenery
    ~LevelEditorArea();
    LevelEditorArea(const LevelEditorArea&) = delete;
    LevelEditorArea& operator=(const LevelEditorArea&) = delete;

    const AreaData& Data;
    MapAreaView& View() const { return *view; }
    Object& Root() const;
    Rect Bounds() const;

    const AreaContentData& Content() const { return content; }
    const BatchContentData* Batch() const;  // the one on screen; null if this area lacks it
    void LoadContent(AreaContentData next) { content = std::move(next); }  // SpawnBatch shows it
    void ResetContent();                                                   // empties all batches

    // The ids of the markers on screen, by PlacementKind. Markers that are made anew with the same ids are still found
    // by older undo steps.
    using MarkerIds = std::array<std::vector<int>, 3>;
    MarkerIds CaptureIds() const;
    void SpawnBatch(int batchIndex, const MarkerIds& ids);  // with new ids if there are none
    struct State {
        AreaContentData Content;
        MarkerIds Ids;
    };
    State Capture() const { return {content, CaptureIds()}; }
    void Restore(State state);
    void Clear();  // removes the markers, and keeps the placements

    // The markers in the order of the batch's list. A placement whose item or shape is unknown has a null.
    const std::vector<BaseLevelEditorLDElement*>& Markers(PlacementKind kind) const;
    int IndexOf(const BaseLevelEditorLDElement& marker) const;

    // Appends the placement to the batch on screen. Returns null if the area lacks that batch.
    template <class Info>
    MarkerFor<Info>* Add(int markerId, const Info& placement);
    void Remove(BaseLevelEditorLDElement& marker);
    void MoveToEnd(LevelEditorItemSpawner& marker);  // of its list
    template <class Info>
    void Store(const BaseLevelEditorLDElement& marker, const Info& placement);

private:
    template <class Info>
    std::vector<Info>& ListOf(PlacementKind kind);
    template <class Info>
    void SpawnAll(PlacementKind kind, const std::vector<int>& ids);
    template <class Info>
    MarkerFor<Info>& Spawn(int markerId, const Info& placement);
    std::vector<BaseLevelEditorLDElement*>& MarkersOf(PlacementKind kind);

    GameEntity entity;
    MapAreaView* view = nullptr;
    AreaContentData content;
    int loadedBatchIndex = -1;
    std::array<std::vector<BaseLevelEditorLDElement*>, 3> markers;  // by PlacementKind
};

// The state of the level editor: the map, the zones and the variant on screen, and the selection.
// Every edit goes through it, and the interface rebuilds its displays when one of its signals is raised.
#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <tuple>
#include <vector>

#include "base/core/log.h"
#include "editor/display.h"
#include "editor/editor_area.h"
#include "editor/undo.h"
#include "engine/draw/loaded_pictures.h"

class DesignFiles;
struct GameModeData;
struct ItemListData;
struct MapData;

// Its errors are also shown on the screen.
inline constexpr Logger EditorLog{"LevelEditor"};

class LevelEditor {
public:
    static constexpr int AllZones = -1;

    explicit LevelEditor(DesignFiles& designs);
    ~LevelEditor();
    static LevelEditor& Instance() { return The<LevelEditor>(); }

    LevelEditorUndo History;
    LevelEditorDisplay Display{*this};

    Signal<> OnMapLoaded, OnMapCleared, OnSaved;
    Signal<> OnBatchSpawned;  // all markers were made anew
    Signal<> OnBatchChanged;  // placements were added, replaced or removed
    Signal<> OnItemAdded, OnShuffledItemChanged;
    Signal<> OnMaskAdded;
    Signal<const std::string&> OnItemRemoved, OnMaskRemoved;  // with the id of the item or shape
    Signal<BaseLevelEditorLDElement&> OnItemSelected, OnItemUnselected, OnMaskSelected, OnMaskUnselected;
    Signal<> OnError;

    // --- the map. LoadMap drops unsaved edits. OpenMap, SelectArea, SelectVariation, CopyVariation and
    // SetCurrentLevelExclusiveItemGroup save first. If that fails, only SelectArea goes on, because it keeps the edits.
    void LoadMap(const MapData& next, bool loadAllAreas, int variant = 0);
    void OpenMap(const MapData& next);    // reads its file again; shows its first zone, or all in a mode of pairs
    void SelectArea(int index);           // among the playable areas, or AllZones
    void LoadAreas(int index);            // the same without a save
    void SelectVariation(int index);      // an index past the last variant adds an empty one
    void CopyVariation();                 // adds a variant like this one, and goes on with that
    void RemoveAddedVariation(int next);  // for undo: removes the variant on screen, the last one, and shows `next`
    void SetCurrentLevelExclusiveItemGroup(const ItemData& item);
    void SpawnNextBatch();
    void SpawnPrevBatch();
    void ClearMapContent();

    bool Save();  // on failure it logs an error and keeps the edits
    bool HasUnsavedEdits() const { return GetLevelContentData() != saved; }
    LevelContentData GetLevelContentData() const;  // the variant with all edits

    const MapData* CurrentMap() const { return map; }
    const GameModeData& Mode() const;
    std::vector<const AreaData*> GetPlayableAreas() const;
    const std::vector<std::unique_ptr<LevelEditorArea>>& LoadedAreas() const { return loadedAreas; }
    LevelEditorArea* GetEditorArea(std::string_view areaId) const;
    int CurrentAreaIndex() const { return areaIndex; }
    std::string_view GetSelectedAreaId() const;  // empty unless exactly one area is shown
    int CurrentVariationIndex() const { return variationIndex; }
    int GetVariantsCount() const;
    const AreaContentData& GetAreaContentData(std::string_view areaId) const;  // of a playable area, with all edits
    int CurrentBatchIndex() const { return batchIndex; }
    int GetBatchesCount() const;
    const ItemData* CurrentExclusiveItemData() const { return exclusiveItem; }
    std::string_view ExclusiveItemId() const;  // empty in other modes
    const std::string& LastError() const { return lastError; }

    // --- items that can be placed
    const ItemListData* ItemList() const;  // the mode's own, or else the map's
    std::vector<const ItemData*> GetAllItems(std::string_view filter = {}) const;
    std::vector<const ItemData*> GetAllUnusedItems(std::string_view filter = {}) const;
    std::vector<const ItemData*> GetAvailableItems(std::string_view filterOverride = {}) const;
    // What the map has, followed by the kinds that any map may hide.
    std::vector<const ItemData*> GetOfferedItems(std::string_view filter) const;
    std::string CurrentItemsFilter;  // the name of a nested item list; empty for all

    // --- edits; each records its undo steps
    void AddItem(const ItemData& item);  // near the middle of the screen
    void AddItem(const ItemData& item, Vec2 position);
    void AddRandomItem(Vec2 position);
    void AddMask(Vec2 position);
    void RemoveGroup(std::string_view itemId);  // all placements of the item, in one step
    void RemoveItems(const std::vector<LevelEditorItemSpawner*>& markers);
    // In a mode of pairs these two also act on the partner.
    void ReplaceItem(LevelEditorItemSpawner& marker, const ItemData& item);
    void RemoveItem(LevelEditorItemSpawner& marker);
    void RemoveMask(LevelEditorMask& marker);
    void RemoveSelected();
    bool CanDuplicate(const BaseLevelEditorLDElement& marker) const;  // an item of a pair cannot be there three times

    // --- markers
    int NextMarkerId() { return nextMarkerId++; }
    std::vector<BaseLevelEditorLDElement*> AllMarkers() const;
    // These two log an error and return null if no marker has the id.
    LevelEditorItemSpawner* FindSpawnerById(int id) const;
    LevelEditorMask* FindMaskById(int id) const;
    std::vector<LevelEditorItemSpawner*> GetSpawnersByItemId(std::string_view itemId) const;
    void RemoveMarker(BaseLevelEditorLDElement& marker);  // without an undo step
    void FilterCollectables(std::string_view itemId);     // shows only that item's markers; all if it is empty
    void ResetCollectablesFilter() { FilterCollectables({}); }
    void FocusGroupItem(std::string_view itemId, int index);
    void PulseCircles();

    BaseLevelEditorLDElement* SelectedLDElement() const { return selected; }
    LevelEditorItemSpawner* SelectedItem() const { return dynamic_cast<LevelEditorItemSpawner*>(selected); }
    void SetSelectedLDElement(BaseLevelEditorLDElement& marker);
    void UnselectCurrentSelection();

private:
    void ClearMap();
    void LoadVariation(int index);
    void AddVariation(LevelContentData content);
    void AddMissingAreas(LevelContentData& content) const;
    void ShowContent();
    void LeaveBatch();
    void SpawnBatch(int index);
    BaseLevelEditorLDElement* FindMarkerById(int id) const;
    bool SaveBeforeLeavingVariant();
    LevelEditorArea* GetClosestAreaToPosition(Vec2 position) const;
    std::vector<LevelEditorItemSpawner*> WithPartner(LevelEditorItemSpawner& marker) const;
    template <class Info>
    bool Place(LevelEditorArea* area, Info placement, Vec2 position);

    DesignFiles& designs;
    Object& root;
    Scope life{"level editor"};
    std::string lastError;
    LogWatch errors;

    const MapData* map = nullptr;
    std::optional<LoadedPictures> pictures;
    std::vector<std::unique_ptr<LevelEditorArea>> loadedAreas;
    // The variant that is edited, and as it was last loaded or saved. A loaded area has the newer form of its part.
    LevelContentData level, saved;
    int areaIndex = 0, variationIndex = 0, batchIndex = -1, nextMarkerId = 0;
    const ItemData* exclusiveItem = nullptr;
    BaseLevelEditorLDElement* selected = nullptr;

    // The undo history of a batch while another one, or another zone, is shown.
    struct LeftBatch {
        LevelContentData Content;  // the variant at that time; the steps fit no other content
        LevelEditorUndo::Steps Steps;
        std::map<std::string, LevelEditorArea::MarkerIds> MarkerIds;  // by area
    };
    std::map<std::tuple<std::string, std::string, int, int>, LeftBatch> leftBatches;
    LeftBatch& LeftBatchOf(int index);  // of the variant on screen
};

inline LevelEditor& Editor() { return LevelEditor::Instance(); }

// Choosing one of a world's modes.
#pragma once

#include "base/tasks/signal.h"
#include "game/model/modes/game_mode.h"
#include "ui/modals/modal_stage_view.h"

struct MapData;
struct WorldData;

// Offers a world's elite hunt.
class EliteHuntButtonPanel : public UiView {
public:
    void Describe(Names& names) override;
    void Setup(const WorldData& world, ProgressionType type);  // hides the panel if there is no such hunt
    const MapData* Map() const { return hunt; }

    std::string ContextLocation;  // reported with the load
    Signal<> OnLevelLoadRequested;

private:
    void Play();

    const MapData* hunt = nullptr;
    Value<bool> IsCompleted;
    Value<int> Found, Total;
};

struct MapModeRow {
    const MapData* Map = nullptr;
    std::string Icon, Name, Text, Fill;
    bool IsPlaying = false, IsLocked = false, IsCompleted = false, HasProgress = false;
    int Found = 0, Total = 0;
    float Share = 0;
};

template <class F>
void Fields(F& f, MapModeRow& r) {
    f("Icon", r.Icon);
    f("Name", r.Name);
    f("Text", r.Text);
    f("Fill", r.Fill);
    f("IsPlaying", r.IsPlaying);
    f("IsLocked", r.IsLocked);
    f("IsCompleted", r.IsCompleted);
    f("HasProgress", r.HasProgress);
    f("Found", r.Found);
    f("Total", r.Total);
    f("Share", r.Share);
}

// Lists the maps of the world in its entity's WorldDataRecord, on the entity's progression or else on that of the map
// in play.
class MapModesPopupView : public ModalStageView {
public:
    void Describe(Names& names) override;
    void Close() override;

    Widget RowOf(std::string_view mapId) const;  // empty if the map is not offered

private:
    void OnLinked() override;
    void SetupHunt(EliteHuntButtonPanel& panel, const WorldData& world, ProgressionType type);
    void Play(const Act& act);
    void Finish(const std::string& result);

    Value<std::string> Title;
    List<MapModeRow> Maps;
    std::string location;
};

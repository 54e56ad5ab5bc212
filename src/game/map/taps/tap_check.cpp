/*
 * Finds the hidden items of a map that a player could not tap. A Trial builds one variant of the
 * map in a context of its own, with areas first and items after them, then moves the camera to
 * each item at several zooms and asks what a tap there would hit. The objects and pictures are
 * shared services that the Trial clears when it ends, so two trials must not overlap.
 */
#include "game/map/taps/tap_check.h"

#include "app/config/config.h"
#include "base/records/problems.h"
#include "engine/draw/picture.h"
#include "engine/frame/folders.h"
#include "engine/scene/camera.h"
#include "engine/scene/objects.h"
#include "engine/scene/templates.h"
#include "game/map/areas/area_view.h"
#include "game/map/camera/camera_feature.h"
#include "game/map/camera/camera_records.h"
#include "game/map/camera/camera_service.h"
#include "game/map/items/collectable_view.h"
#include "game/map/map_queries.h"
#include "game/map/map_records.h"
#include "game/map/placement/map_objects.h"
#include "game/model/check/content_check.h"
#include "game/model/config/trovara_config.h"
#include "game/model/items/items.h"
#include "game/model/levels/level_design.h"
#include "game/model/modes/camera_settings_data.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/progression/world_progress.h"
#include "game/model/worlds/level_variants.h"
#include "game/model/worlds/world_data.h"
#include "ui/views/view_records.h"

namespace {

class Trial {
public:
    Trial(const MapData& map, int variant) : map(map), set(WorldShownBy(map).Id) {
        The<Pictures>().Open(set);
        InitializeCameraSystem().Initialise(contexts.Game);
        contexts.Game.Add(MapDataRecord{&map});
        // All areas stand before the first item is laid, and the camera's bounds are updated only
        // when everything is in place.
        for (const AssetRef<AreaData>& area : map.Areas) Build(*area, LevelContentOf(map, variant));
        for (const AssetRef<AreaData>& area : map.Areas) {
            if (const AreaContentData* content = AreaContentFor(map, area->Id, variant)) Lay(map, *area, *content);
        }
        UpdateMoveAreaBounds();
    }
    ~Trial() {
        The<Objects>().Clear();
        The<Pictures>().Unload(set);
        // No frames run during the check, and without a sweep the trials would use up the texture layers.
        The<Pictures>().ReleaseUnused();
        The<Pictures>().BeginFrame();
        The<Pictures>().PrepareToDraw();
    }

    // Being found at one zoom is enough: an item is struck off at its first success, and only
    // those that fail at all three are returned. An item covered at the initial zoom but free at
    // the nearest is thus not reported.
    std::vector<HiddenPlace> OutOfReach() {
        std::vector<CollectableView*> left = views;
        const ZoomLimits limits = CurrentZoomLimits();
        for (const float zoom : {CurrentCameraSettings().InitialZoom, limits.Nearest, limits.Farthest}) {
            SetZoom(zoom);
            contexts.Game.DeliverEvents();  // items grow and shrink with the zoom
            std::erase_if(left, CanBeFound);
        }
        std::vector<HiddenPlace> places;
        for (const CollectableView* view : left) places.push_back(PlaceOf(*view));
        return places;
    }

private:
    // Gives the place in hundredths of a unit from the area's top left corner, with Y pointing
    // down, while the world's Y points up from the centre. In an area of 10 by 10, an item 1 right
    // of and 2 above the centre is at (5 + 1) * 100 = 600 and (5 - 2) * 100 = 300.
    HiddenPlace PlaceOf(const CollectableView& view) const {
        const GameEntity item = view.LinkedEntity();
        const std::string& areaId = item.Get<AreaId>().Value;
        // The search succeeds because Hide gives each item the id of an area from this same list.
        const auto area = std::ranges::find(map.Areas, areaId, [](const auto& area) { return area->Id; });
        const Vec2 half = Config<TrovaraConfig>().AreaSize * 0.5f;
        const Vec2 place = view.Owner().WorldPosition().XY() - PositionOf(**area);
        return {item.Get<ItemId>().Value, areaId, static_cast<int>(std::lround((half.X + place.X) * 100)),
                static_cast<int>(std::lround((half.Y - place.Y) * 100))};
    }

    // One attached item or spot anywhere in the design is enough to have the props of all areas
    // built. Only the first batch is looked at, as in Lay, and an area without batches makes at()
    // throw.
    static bool HasParents(const LevelContentData& design) {
        const auto hasParent = [](const CollectableItemInfo& placement) { return !placement.Parent.empty(); };
        return std::ranges::any_of(design.Areas, [&](const AreaContentData& area) {
            return std::ranges::any_of(area.Batches.at(0).Collectables, hasParent) ||
                   std::ranges::any_of(area.Batches.at(0).GenericCollectables, hasParent);
        });
    }

    // Props take no taps, so they are only built if the design attaches something to them.
    void Build(const AreaData& area, const LevelContentData& design) {
        const Vec2 origin = PositionOf(area);
        const GameEntity entity = contexts.Game.Create(Area{}, AreaInteractive{}, AreaId{area.Id},
                                                       AreaDataRecord{&area}, Position3{Vec3(origin)});
        Object& ground = The<Objects>().New("Area " + area.Id);
        ground.SetLocalPosition(origin);
        ground.Add<MapAreaView>().Link(entity);
        if (!HasParents(design)) return;
        // Problems met while reading the scenery end up here and are dropped, so this check does
        // not report them.
        Problems toldElsewhere;
        const AreaScenery scenery =
            ReadScenery(The<const Folders>().Generated, area.AreaTemplateRef.Key, toldElsewhere);
        Object& props = ground.NewChild("Props");
        for (const SceneryThing& prop : scenery.Props) AddSceneryThing(props, prop);
    }

    void Lay(const MapData& map, const AreaData& area, const AreaContentData& content) {
        for (const CollectableItemInfo& placement : content.Batches.at(0).Collectables) {
            // Another check reports an unknown item.
            if (const ItemData* item = FindItem(map, placement.Id)) Hide(*item, placement, area);
        }
        // A spot is tried with a visible item on it, as if a pickup had appeared there.
        for (const CollectableItemInfo& spot : content.Batches.at(0).GenericCollectables) {
            // The spot itself names no item to show, so the generic item from the config takes its
            // place.
            Hide(*Config<TrovaraConfig>().GenericItemData, spot, area);
        }
    }

    void Hide(const ItemData& item, const CollectableItemInfo& placement, const AreaData& area) {
        const GameEntity hidden = CreateItem(item, placement, PositionOf(area), 0);
        // PlaceOf later reads this id to find the item's area.
        hidden.Add(AreaId{area.Id});
        views.push_back(The<Templates>().Make(hidden.Get<Asset>().Value).Get<CollectableView>());
        views.back()->Link(hidden);
    }

    // Two things must hold: the object under the point belongs to a collectable, so nothing else
    // covers it, and the collectable chosen at that place is this very one. An item beneath
    // another item fails the second test.
    static bool CanBeFound(CollectableView* view) {
        const Vec2 place = view->Owner().WorldPosition().XY();
        PlaceCamera(place);
        // Must follow the camera's move and precede the query, so that visibility matches the new
        // view.
        The<Stage>().Cull();
        const Object* under = The<Pointers>().Under(MapCamera().ToScreen(place));
        return under && under->Up<CollectableView>() && CollectableAt(place) == view;
    }

    const MapData& map;
    Contexts contexts;
    // These point into objects that the destructor clears, so they are of no use after the trial.
    std::vector<CollectableView*> views;
    const std::string set;
};

}  // namespace

// The temporary Trial lives until the list is complete. The places hold copied values, so they
// outlast the cleared map.
std::vector<HiddenPlace> ItemsOutOfReach(const MapData& map, int variant) { return Trial(map, variant).OutOfReach(); }

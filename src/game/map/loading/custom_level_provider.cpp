/*
 * Loads one map at a time behind the loading screen and takes it away again. A request is checked
 * and stored, then a coroutine waits until the screen covers the old map, clears it, publishes the
 * new map's records, fetches the content and builds the areas one by one. At the end it asks for
 * the map to be populated. One scope lasts as long as a load and another as long as the map is
 * shown. Reopening the first cancels the load or unload under way, and the stored request lets a
 * failed load run again.
 */
#include "game/map/loading/custom_level_provider.h"

#include <algorithm>

#include "app/config/config.h"
#include "app/device/reachability_service.h"
#include "app/downloads/cdn_service.h"
#include "app/tracking/faultlog_reporting_service.h"
#include "base/core/error.h"
#include "base/core/log.h"
#include "base/records/problems.h"
#include "base/text/true_or_false.h"
#include "engine/draw/picture.h"
#include "engine/frame/folders.h"
#include "engine/frame/frame_times.h"
#include "engine/scene/objects.h"
#include "game/map/areas/area_view.h"
#include "game/map/areas/areas_config.h"
#include "game/map/areas/border_clouds.h"
#include "game/map/camera/camera_service.h"
#include "game/map/daily_records.h"
#include "game/map/loading/population.h"
#include "game/map/map_queries.h"
#include "game/map/map_service.h"
#include "game/model/config/trovara_config.h"
#include "game/model/items/item_data.h"
#include "game/model/items/items.h"
#include "game/model/levels/area_scenery.h"
#include "game/model/levels/area_unlocks.h"
#include "game/model/levels/level_design.h"
#include "game/model/levels/level_generator.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/progression/world_progress.h"
#include "game/model/worlds/level_variants.h"
#include "game/model/worlds/map_user_data.h"
#include "game/model/worlds/post_effect_data.h"
#include "game/model/worlds/world_data.h"
#include "level_loop/level_records.h"
#include "ui/views/create_view.h"

static const Logger logger{"MapLoading"};

namespace {

// The format is checked against its arguments at compile time, although the text is put together
// at run time.
template <class... Args>
void ReportStep(fmt::format_string<Args...> text, const Args&... args) {
    FaultlogReportingService::LogMapLoadingIssue(fmt::vformat(text, fmt::make_format_args(args...)));
}

// A world without a download package comes with the app and counts as present.
bool IsOnDevice(const WorldData& world) {
    const PreWarmDownloadGroup* package = world.DownloadConfig.Get();
    return !package || The<CdnService>().IsDownloaded(*package);
}

// The finds needed to unlock each area, by its index. Areas that are not playable never unlock.
std::vector<int> RequirementsOf(const MapData& map, int variant) {
    std::vector<int> requirements(map.Areas.size());
    // Zeros mean that no finds are needed, so the playable areas of a completed map are open at
    // once.
    if (!ModeOf(map).HasAreaUnlockRequirements || IsCompleted(map)) return requirements;
    // This list has entries for playable areas only, so it needs an index of its own. If the first
    // and third of three areas are playable, the values 0 and 5 become 0, 0 and 5.
    const std::vector<int> ofPlayable = UnlockRequirements(ItemsInPlayableAreas(map, variant));
    for (std::size_t i = 0, playable = 0; i < map.Areas.size(); ++i) {
        if (map.Areas[i]->IsPlayable) requirements[i] = ofPlayable[playable++];
    }
    return requirements;
}

// Rows are counted downwards, so the neighbour below has the next higher Y. All areas of the map
// count, even those that are not being loaded.
bool IsAtLowerEdge(const MapData& map, const AreaData& area) {
    const GridPoint at = area.GridPosition;
    return std::ranges::none_of(map.Areas, [at](const AssetRef<AreaData>& other) {
        return other->GridPosition.X == at.X && other->GridPosition.Y == at.Y + 1;
    });
}

void RequireUsableAreas(const MapLoadingOptions& options) {
    // LoadMap fills an empty choice with all areas of the map, so this is reached only if the map
    // has none. Fail throws, and Run turns that into a failed load.
    if (options.Areas.empty()) Fail("it has no areas");
    for (const AreaData* area : AreasWithDependencies(options)) {
        if (!IsOnGrid(*area)) Fail("the GridPosition of area '{}' is outside the grid", area->Id);
    }
}

const ItemListData& ItemsToHide(const MapData& map, const MapLoadingOptions& options) {
    // A list in the options takes the place of the map's own. Having neither ends the load, so
    // callers need not check.
    const ItemListData* other = options.ItemListDataOverride.Get();
    const ItemListData* list = other ? other : ItemListOf(map);
    if (!list) Fail("map '{}' has no list of items", map.Id);
    return *list;
}

// The load goes on. The first area needs no preview, because nothing announces it.
void ReportMissingParts(const std::vector<const AreaData*>& areas) {
    for (const AreaData* area : areas) {
        const bool lacksPreview = !area->AreaPreviewAtlasRef;
        if (area->AreaTemplateRef && (!lacksPreview || area == areas.front())) continue;
        logger.Error("Area {} has template ref null {}, preview null {}", area->Id, area->AreaTemplateRef.Key,
                     TrueOrFalse(lacksPreview));
    }
}

// The path also serves as the identity of a world's pictures: Prefetch compares it to see whether
// they are loaded already.
std::string PictureSetOf(const WorldData& world) {
    const PreWarmDownloadGroup* package = world.DownloadConfig.Get();
    return (package ? The<CdnService>().FolderOf(*package) : The<const Folders>().Generated) / "atlas" / world.Id;
}

// A world's atlas has a group of pages for each area.
std::vector<std::string> PictureGroupsOf(const MapLoadingOptions& options) {
    std::vector<std::string> groups;
    for (const AreaData* area : AreasWithDependencies(options)) groups.push_back(area->Id);
    return groups;
}

// Takes several frames, unless they have time to spare.
Task<> PlaceProps(Scope&, Object& parent, const AreaScenery& scenery) {
    int left = static_cast<int>(scenery.Props.size());
    // Must be at least 1 if there are props, because the loop divides by it.
    const int slice = PropsPerFrame(left, Config<AreasConfig>().AsyncAreaAwakeMaxFrames);
    for (const SceneryThing& prop : scenery.Props) {
        AddSceneryThing(parent, prop);
        --left;
        // Counting what is left puts the shorter slice first: 10 props in slices of 4 are placed
        // as 2, 4 and 4. After the last prop there is no wait.
        if (left > 0 && left % slice == 0 && !The<FrameTimes>().HasTimeToSpare()) co_await NextFrame();
    }
}

// `requirements` are those of the map's own areas. An area of another map that is shown with them has none.
GameEntity CreateAreaEntity(const MapData& map, const MapLoadingOptions& options, const AreaData& area,
                            const std::vector<int>& requirements) {
    // An area of another map is not found. Its index is then the number of the map's areas, which
    // lies past the requirements and gives 0.
    const auto index = std::ranges::find(map.Areas, &area, &AssetRef<AreaData>::Get) - map.Areas.begin();
    const int unlockedBy = index < std::ssize(requirements) ? requirements[index] : 0;
    const GameEntity entity = Game().Create(Area{}, Initializing{}, Position3{Vec3(PositionOf(area))}, AreaId{area.Id},
                                            AreaIndex{static_cast<int>(index)}, AreaDataRecord{&area},
                                            AreaUnlockCollectCountRequirement{unlockedBy});
    // With 12 finds needed, the area is locked at 11 and open at 12. An area that is not playable
    // is locked whatever the count.
    const bool isLocked = !area.IsPlayable || CollectedItemsCount(map) < unlockedBy;
    // An area that is shown only because another depends on it does not become interactive.
    entity.Set<AreaInteractive>(area.IsPlayable && options.HasArea(area.Id));
    entity.Set<AreaLocked>(isLocked);
    entity.Set<AreaDiscovered>(!isLocked);
    ChooseDesign(entity);
    return entity;
}

// A design of the level editor may hide items that the map's list does not name.
void AddItemsOfDesigns(const MapData& map, MapItemsData& items) {
    for (const GameEntity area : Game().Group(AreaMatcher)) {
        for (const BatchContentData& batch : area.Get<AreaContentDataRecord>().Value->Batches) {
            for (const CollectableItemInfo& placement : batch.Collectables) {
                // An id that is listed already needs no lookup, and one that cannot be found is
                // passed over.
                const ItemData* item = items.Value.contains(placement.Id) ? nullptr : FindItem(map, placement.Id);
                if (item) items.Value.emplace(item->Id, item);
            }
        }
    }
}

void GenerateDesigns(const LevelGenerator& generator, const ItemListData& items) {
    for (const GameEntity area : Game().Group(AreaMatcher)) {
        // Borrowed from the record, so it must not be used once the record has been replaced
        // below.
        const AreaContentData& drawn = *area.Get<AreaContentDataRecord>().Value;
        AreaContentData made = generator.Generate(drawn, *area.Get<AreaDataRecord>().Value, items);
        for (const BatchContentData& batch : made.Batches) {
            ReportStep("TryGenerateLevelWithCustomLevelGenerator : Collectable on batch: {}",
                       batch.Collectables.size());
        }
        area.Replace(AreaContentDataRecord{std::make_shared<AreaContentData>(std::move(made))});
    }
}

}  // namespace

void CustomLevelProvider::Initialize() {
    logger.Debug("CustomLevelProvider.Initialize()");
    Game().Replace(LevelCount{1});
    CreateView("Trovara LoadingScreenView", OnCanvas{CanvasType::App});
    if (!BeginsOnMap()) return;
    logger.Debug("CustomLevelProvider.Initialize() - LoadHighestProgressionMap");
    // If no world is unlocked or it has no classic map, the game starts without loading one.
    const WorldData* world = HighestUnlockedWorld();
    const MapData* map = world ? ClassicMap(*world) : nullptr;
    if (map) LoadMap({.MapData = map, .TrackingInfo = {"game_start", "progression"}});
}

void CustomLevelProvider::TearDown() {
    // The scopes of the load and of the map are opened under this one, so a running load ends
    // before the clouds are destroyed.
    life.End();
    if (borderClouds) borderClouds->Destroy();
}

void CustomLevelProvider::LoadMap(const LoadMapRequest& wanted) {
    GameContext& game = Game();
    // A second request is refused, not queued.
    if (game.Has<LevelLoading>()) return logger.Error("LoadMap: A level is already loading.");
    if (!wanted.MapData) return logger.Error("LoadMap: MapData cannot be null.");
    const MapData& map = *wanted.MapData;
    if (!map.WorldData.Get()) return logger.Error("LoadMap: WorldData is null for Map: {}", map.Id);

    // Stored only after the checks, so a refused call leaves the request that TryAgain repeats as
    // it was.
    request = wanted;
    if (request.Options.Areas.empty()) {
        for (const AssetRef<AreaData>& area : map.Areas) request.Options.Areas.push_back(area.Get());
    }
    mapLife.End();  // the old map stays visible for a moment, but must not open a popup any more
    // Set before the coroutine starts, because this flag is what turns further requests away.
    game.Set<LevelLoading>(true);
    game.Create(MapLoadStarted{&map, ModeOf(map, request.Options.GameModeOverride).Type});
    // Also cancels an unload that is still waiting. Load clears the old map itself, so nothing is
    // left behind.
    load.Reopen(life);
    Run(load).Forget();
}

// Repeats the stored request from the beginning. This includes clearing, which removes the areas
// that were built before the failure.
void CustomLevelProvider::TryAgain() {
    if (!hasFailed) return;
    load.Reopen(life);
    Run(load).Forget();
}

Task<> CustomLevelProvider::Run(Scope& load) {
    hasFailed = false;
    // With nothing to build, Progress reports 0, even while the pictures of the old map are still
    // held.
    areasBuilt = areasToBuild = 0;
    // Nobody awaits this task, so an error has to be dealt with here.
    try {
        co_await Load(load);
    } catch (const std::exception& error) {
        const std::string message = fmt::format("map '{}' cannot be loaded: {}", request.MapData->Id, error.what());
        logger.Error("{}", message);
        FaultlogReportingService::LogMapLoadingIssue(message, false);
        FaultlogReportingService::LogMapLoadingCustomException();
        // LevelLoading stays set after a failure, so LoadMap keeps refusing. The ways on are
        // TryAgain and UnloadCurrentMap.
        hasFailed = true;
    }
}

Task<> CustomLevelProvider::Load(Scope& load) {
    const MapData& map = *request.MapData;
    // Checked before the old map is touched, so an unusable request fails while that map still
    // exists.
    RequireUsableAreas(request.Options);
    // Nothing reads this variable later, but it must live on: it holds the pictures while ClearMap
    // releases those that are unused.
    const std::optional<PrefetchedPictures> prefetched = Prefetch(WorldShownBy(map));
    // In real time, so that a paused or slowed game does not hold up the load.
    co_await Seconds(ScreenCovers, Time::Real);
    co_await ClearMap(load);

    // Must come after ClearMap, which resets the override of the map it leaves and may be leaving
    // this same one. It must come before ShowMap, which asks for the map's mode.
    map.GameModeOverride = request.Options.GameModeOverride;
    ShowMap(map);
    // Read back from the record, because a random variation is drawn in ShowMap and another draw
    // could differ.
    const int variant = Game().Get<MapVariationIndex>().Value;
    // Worked out after ShowMap, which may have reset the progress that decides whether the map is
    // completed.
    const std::vector<int> requirements = RequirementsOf(map, variant);
    const ItemListData& items = ItemsToHide(map, request.Options);

    co_await FetchContent(load, WorldShownBy(map));
    ReportStep("LoadMapAssets : Map Id : {} ", map.Id);
    logger.Debug("Loading items for MapData: {}", map.Id);
    if (AllItems(items).empty()) ReportStep("OnItemsListLoaded : itemList.Items is empty!");
    logger.Debug("Loading areas for MapData: {}", map.Id);
    // Created only now, because the folder of a downloaded world has to be there first.
    pictures.emplace(PictureSetOf(WorldShownBy(map)), PictureGroupsOf(request.Options));
    const std::vector<const AreaData*> areas = AreasWithDependencies(request.Options);
    ReportMissingParts(areas);
    areasToBuild = static_cast<int>(areas.size());
    for (const AreaData* area : areas) {
        co_await BuildArea(load, *area, requirements);
        ++areasBuilt;
    }
    // Pictures load alongside the building of areas and may take longer.
    co_await Until([this] { return pictures->Done(); });
    logger.Debug("Async keyed operations completed");
    Finish(map);
}

// Publishes the map as the current one, before anything of it is built.
void CustomLevelProvider::ShowMap(const MapData& map) {
    GameContext& game = Game();
    const int variant = request.Options.UseRandomVariation ? RandomVariationIndex(map) : CurrentVariationIndex(map);
    // Must come before the finds are counted, or areas would unlock for finds that are about to be reset.
    if (ModeOf(map).AlwaysResetProgress || IsFailed(map) || AreAllItemsCollected(map, variant)) ResetProgress(map);

    // LoadMap and ClearMap have ended this scope, so it is opened anew for the new map.
    mapLife.Reopen(life);
    saved::Played[map.Id].Set(true);
    game.Replace(MapOptions{request.Options});
    game.Replace(CurrentWorldData{map.WorldData.Get()});
    game.Replace(MapCompletedCount{CompletedCount(map)});
    // There is a first area, because RequireUsableAreas has rejected an empty list.
    game.Replace(CurrentAreaId{request.Options.Areas.front()->Id});
    game.Replace(MapDataRecord{&map});
    game.Replace(MapVariationIndex{variant});
    game.Replace(MapOpenedFrom{request.TrackingInfo});
}

// Decoding runs while the loading screen fades in, and a world that is loaded already stays. Another world has to wait
// until the old one is gone, because two would not fit into texture memory.
std::optional<PrefetchedPictures> CustomLevelProvider::Prefetch(const WorldData& world) const {
    // A world that has yet to be downloaded has no pictures to decode.
    if (!IsOnDevice(world)) return std::nullopt;
    const std::string set = PictureSetOf(world);
    if (pictures && pictures->Set() != set) return std::nullopt;
    return std::make_optional<PrefetchedPictures>(set, PictureGroupsOf(request.Options));
}

Task<> CustomLevelProvider::FetchContent(Scope& load, const WorldData& world) {
    // The folder for worlds that come with the app. It is replaced only once the package is on the
    // device, and ReadAreaScenery reads from whichever is set.
    content = The<const Folders>().Generated;
    const PreWarmDownloadGroup* package = world.DownloadConfig.Get();
    if (!package) co_return;
    CdnService& cdn = The<CdnService>();
    if (!cdn.IsDownloaded(*package)) {
        ReportStep("Start map download: {}", world.Id);
        if (!co_await cdn.Download(load, *package, "map_loading_screen")) {
            ReportStep("Download error for map: {}.", world.Id);
            // Ends this load. TryAgain comes back here and asks for the download again.
            Fail("its world '{}' is not on the device", world.Id);
        }
        ReportStep("Download success for map: {}. Is it properly downloaded? {}; Remaining download size: {}", world.Id,
                   TrueOrFalse(cdn.IsDownloaded(*package)), cdn.RemainingDownloadSize(*package));
    }
    content = cdn.FolderOf(*package);
}

Task<> CustomLevelProvider::BuildArea(Scope& load, const AreaData& area, const std::vector<int>& requirements) {
    // Read before the object is made, so an unreadable area leaves nothing to tidy up.
    const AreaScenery scenery = co_await ReadAreaScenery(load, area);
    ReportStep("OnAreaLoaded : Area Id : {} ", area.Id);

    Object& object = The<Objects>().New("Area " + area.Id);
    // A linked area is left alone here, because it goes with its entity when ClearMap marks that
    // as destroyed. The reference is checked, since the object may be gone by the time the scope
    // ends.
    load.Defer([ref = object.Ref()] {
        // If the load is cancelled, the area has no entity yet and must be destroyed here.
        const MapAreaView* view = ref ? ref->Get<MapAreaView>() : nullptr;
        if (ref && !(view && view->LinkedEntity())) ref->Destroy();
    });
    object.SetLocalPosition(PositionOf(area));
    LayGround(object, scenery.Background.Key, IsAtLowerEdge(*request.MapData, area));
    Object& props = object.NewChild("Props");
    // Frames may pass here, and the load can be cancelled during them.
    co_await PlaceProps(load, props, scenery);
    if (area.ExtraScenery) The<Templates>().Make(area.ExtraScenery.Key, &props);

    MapAreaView& view = AddAreaView(object, scenery);
    view.Landmarks = LandmarksOf(scenery, 2);
    const AssetRef<Object>& cloudsFx = Config<AreasConfig>().CloudsFxTemplate;
    if (cloudsFx) view.CloudsFX = &The<Templates>().Make(cloudsFx.Key, &object);
    // Linking comes last, so the view has its landmarks and clouds when it meets its entity.
    view.Link(CreateAreaEntity(*request.MapData, request.Options, area, requirements));
}

Task<AreaScenery> CustomLevelProvider::ReadAreaScenery(Scope& load, const AreaData& area) {
    Problems problems;
    AreaScenery scenery = ReadScenery(content, area.AreaTemplateRef.Key, problems);
    // A single problem is enough to fail the area, even if part of the scenery could be read.
    if (!problems.Any()) co_return scenery;
    ReportStep("CreateAreaView : Cannot load area view: {} (areaTemplate = null). ", area.Id);
    // Asked only for the report, and the load fails whatever the answer. Without the service the
    // report says offline.
    const ReachabilityService* reachability = Maybe<ReachabilityService>();
    bool isOnline = false;
    if (reachability) isOnline = co_await reachability->IsOnline(load);
    ReportStep("IsOnline: {}; IsMapDownloaded: {}", TrueOrFalse(isOnline),
               TrueOrFalse(IsOnDevice(WorldShownBy(*request.MapData))));
    Fail("area '{}': {}", area.Id, problems.Text());
}

void CustomLevelProvider::Finish(const MapData& map) {
    GameContext& game = Game();
    MapItemsData items;
    for (const ItemData* item : AllItems(ItemsToHide(map, request.Options))) items.Value.emplace(item->Id, item);
    // A list given in the options is taken as it stands, and designs add nothing to it.
    if (!request.Options.ItemListDataOverride) AddItemsOfDesigns(map, items);
    game.Replace(std::move(items));
    // Comes after the designs were searched for items, because generating replaces them.
    AdaptDesignsToMode(map);

    borderClouds = LayBorderClouds();
    SetupCamera();
    // Cleared before the end is announced, so that whoever reacts to it can request another load.
    game.Set<LevelLoading>(false);
    game.Create(MapPopulateRequest{});
    game.Create(MapLoadFinished{&map});
}

void CustomLevelProvider::AdaptDesignsToMode(const MapData& map) const {
    const GameModeData& mode = ModeOf(map);
    // Generating comes before the groups are randomised, because it replaces the design of each
    // area.
    if (mode.HasCustomLevelGenerator) GenerateDesigns(*mode.CustomLevelGenerator, ItemsToHide(map, request.Options));
    if (mode.RandomizeGroups) RandomizeGroups(map);
}

void CustomLevelProvider::UnloadCurrentMap() {
    GameContext& game = Game();
    // Read before the flag is cleared below. During a load the screen already covers the map, so
    // Unload need not wait for it.
    const bool wasLoading = game.Has<LevelLoading>();
    mapLife.End();
    hasFailed = false;
    load.Reopen(life);  // another load ends this one, and clears the map itself
    game.Set<LevelLoading>(false);
    // This cannot wait for Unload, which the next load may cancel.
    game.Create(MapUnloadStarted{CurrentMap()});
    game.RemoveIfPresent<PlayableTimeLimitedEvent, DailyEventMonthDataRecord>();
    Unload(load, wasLoading).Forget();
}

Task<> CustomLevelProvider::Unload(Scope& until, bool isCovered) {
    if (!isCovered) co_await Seconds(ScreenCovers, Time::Real);
    GameContext& game = Game();
    // Null if a load was stopped before it had published its map. What was built is still cleared,
    // but there are no records to remove.
    const MapData* map = CurrentMap();
    // The record outlives the views of the map, which read it until they end.
    co_await ClearMap(until);
    if (map) {
        game.Remove<MapDataRecord>();
        game.Remove<MapOptions>();
        // Comes after the records are removed, so that it no longer finds the map that was left.
        ShowPostEffect();
    }
}

Task<> CustomLevelProvider::ClearMap(Scope&) {
    mapLife.End();
    GameContext& game = Game();
    if (const MapData* left = CurrentMap()) {
        // Must be asked before EndMap below, while the records of the map are still there.
        if (game.Has<MapComplete>()) ResetProgress(*left);
        // The map's data outlives the visit, so an override left on it would still apply the next
        // time.
        left->GameModeOverride = nullptr;
    }
    game.Set<MapPopulated>(false);
    DestroyMapObjects();
    for (const GameEntity group : game.Group(All<ObjectGroupMetaData>().None<Destroyed>())) group.Set<Destroyed>(true);
    for (const GameEntity area : game.Group(AreaMatcher)) area.Set<Destroyed>(true);
    if (borderClouds) borderClouds->Destroy();
    // Their views go at the end of the next frame. Until then they show pictures and read the state of the map.
    co_await Frames(2);
    game.EndMap();
    // Given up before the release, which would otherwise find these pictures still in use.
    pictures.reset();
    The<Pictures>().ReleaseUnused();
}

float CustomLevelProvider::Progress() const {
    // Also keeps the division below from dividing by zero.
    if (!pictures || areasToBuild == 0) return 0;
    const float built = static_cast<float>(areasBuilt) / static_cast<float>(areasToBuild);
    // Areas make up a fifth and pictures the rest: 3 of 4 areas and half of the pictures give 0.15
    // + 0.4 = 0.55.
    return 0.2f * built + 0.8f * pictures->Fraction();
}

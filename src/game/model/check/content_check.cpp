/*
 * Looks through the loaded content for records that contradict each other or name something that
 * does not exist, and adds each finding to a list of problems. All walks the tables and hands each
 * record to the method for its kind; maps go deepest, through their designs, areas and batches
 * down to single items. Findings pass through Tell, which turns a record's address into a file and
 * line. Two pieces of state link the methods: the ids seen so far, and the design source that
 * InVariant sets while a variant is checked.
 */
#include "game/model/check/content_check.h"

#include <map>
#include <set>

#include "app/assets/asset_files.h"
#include "app/config/config.h"
#include "base/core/enums.h"
#include "base/files/files.h"
#include "base/records/json.h"
#include "engine/canvas/language/texts.h"
#include "engine/frame/folders.h"
#include "game/model/check/reward_lines.h"
#include "game/model/config/trovara_config.h"
#include "game/model/items/item_data.h"
#include "game/model/items/items.h"
#include "game/model/items/mask_data.h"
#include "game/model/items/picture_looks.h"
#include "game/model/levels/area_scenery.h"
#include "game/model/levels/area_unlocks.h"
#include "game/model/levels/level_design.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/products/consumable_data.h"
#include "game/model/products/product_data.h"
#include "game/model/progression/game_mode_rules.h"
#include "game/model/progression/progression_service.h"
#include "game/model/progression/world_progress.h"
#include "game/model/worlds/design_files.h"
#include "game/model/worlds/level_variants.h"
#include "game/model/worlds/premium_map_data.h"
#include "game/model/worlds/world_data.h"

namespace {

// Meant for a single run: ids is not cleared, so a second All would report the worlds and maps as
// duplicates of themselves. The constructor arguments are kept as references and must outlive the
// object.
class Check {
public:
    Check(const AssetFiles& assets, const Folders& folders, const std::vector<CheckedLanguage>& languages,
          const MapTrials& trials, Problems& problems)
        : assets(assets), folders(folders), languages(languages), trials(trials), problems(problems) {
        // The address of each record is noted with its file and key, because the check methods
        // receive plain records that do not know where they came from.
        assets.ForEach([&](const AssetFiles::Record& record) {
            places.emplace(record.Value, Place{record.File, std::string(record.Key)});
        });
    }

    void All() {
        // Only worlds listed in the config are checked for their id and maps, while the next loop
        // wants a text for every loaded world. The modes are split likewise: texts for the listed
        // ones, Mode for all.
        for (const AssetRef<WorldData>& world : Config<TrovaraConfig>().Worlds) World(*world);
        for (const auto& [key, world] : Assets<WorldData>()) Text(&world, world.Id, TextKey(world));
        for (const ProgressionType type : AllProgressionTypes()) Progression(type);
        for (const auto& [key, map] : Assets<MapData>()) Map(map);
        for (const AssetRef<GameModeData>& mode : Config<TrovaraConfig>().GameModes) {
            for (const std::string_view text : {"Name", "Text"}) Text(mode.Get(), mode->Id, TextKey(*mode, text));
        }
        for (const auto& [key, mode] : Assets<GameModeData>()) Mode(mode);
        // The table may not be there, so it is looked for before Assets asks for it. The premium
        // maps below are treated the same way.
        if (Maybe<const AssetTable<ProductData>>()) {
            for (const auto& [key, product] : Assets<ProductData>()) Product(product);
        }
        assets.ForEachOf<IapItem>([this](const AssetFiles::Record&, const IapItem& product) {
            for (const CheckedLanguage& language : languages) {
                // Tell looks a product up by its address as ProductData, so that base has to lie
                // at the address under which the record was noted.
                AmountInName(static_cast<const ProductData&>(product), language);
            }
        });
        if (const auto* premium = Maybe<const TrovaraPremiumMapsConfig>()) {
            for (const AssetRef<PremiumMapData>& map : premium->PremiumMapDatas) Premium(*map);
        }
        for (const auto& [key, item] : Assets<ItemData>()) Item(item);
        for (const auto& [key, area] : Assets<AreaData>()) {
            // An area off the grid is still checked for its scenery, so one run tells both.
            if (!IsOnGrid(area)) Tell(&area, "GridPosition", "its GridPosition is outside the grid");
            Scenery(area);
        }
    }

private:
    struct Place {
        std::string File, Key;
    };

    // Reports a problem at the line where the record names `thing`.
    template <class... Args>
    void Tell(const void* record, std::string_view thing, fmt::format_string<Args...> text, const Args&... args) {
        // The lookup throws for an address that was not noted by the constructor. Pass the loaded
        // record itself, not a copy or a part of it.
        const Place& place = places.at(record);
        const std::string message = fmt::vformat(text, fmt::make_format_args(args...));
        // For a variant from a design file the line is already known, so `thing` is not needed.
        // The key still names the record, since the file is now the design's.
        if (edited) return problems.Add(edited->File, edited->Line, "{}: {}", place.Key, message);
        // The file is read again for each problem to find the line; one that cannot be read counts
        // as empty.
        problems.Add(place.File, LineOf(ReadFile(place.File).value_or(""), {place.Key, thing}), "{}: {}", place.Key,
                     message);
    }

    // Problems that `check` finds are reported at the variant's line, if the variant comes from a design file.
    template <class F>
    void InVariant(const LevelDesignInfo& design, F check) {
        // Stays null for a design that is not from a design file, and Tell then points to the
        // record itself.
        edited = trials.Edited ? trials.Edited->SourceOf(design) : nullptr;
        check();
        // Left set, it would send the problems of later records to this design's line. For the
        // same reason calls must not be nested: the inner one would clear it for the rest of the
        // outer.
        edited = nullptr;
    }

    void World(const WorldData& world) {
        // The prefix keeps the kinds apart in the one set, so a world and a map may share an id. A
        // world listed twice in the config is told here too.
        if (!ids.insert("world " + world.Id).second) Tell(&world, world.Id, "another world has the id '{}'", world.Id);
        if (!ClassicMap(world)) Tell(&world, "Maps", "has no classic map");
        for (const AssetRef<MapData>& map : world.Maps) {
            // The link must hold both ways and to this very record; another world with the same id
            // does not count.
            if (map->WorldData.Get() != &world) Tell(map.Get(), "WorldData", "belongs to world '{}'", world.Id);
        }
    }

    // Completing the map of its first mode leads on to the next world. A world may lack the other modes.
    void Progression(ProgressionType type) {
        const std::vector<GameMode> modes = ModesOnProgression(type);
        // Without this return, front() below would be called on an empty list.
        if (modes.empty()) return;
        for (const WorldData* world : WorldsOnProgression(type)) {
            if (MapByMode(*world, modes.front(), type)) continue;
            Tell(world, "Maps", "has no map of mode {}, which is on its progression {}", NameOf(modes.front()),
                 NameOf(type));
        }
    }

    void Premium(const PremiumMapData& map) {
        if (!map.WorldData) Tell(&map, "", "names no world");
        if (!map.PremiumItemCurrencyData || !map.PremiumItemCollectableTemplate) {
            Tell(&map, "", "has no item: it needs PremiumItemCurrencyData and PremiumItemCollectableTemplate");
        }
        // Each way of unlocking is checked only if it is switched on, so a count of 0 is no
        // problem while UnlockWithPremiumItems is off.
        if (map.UnlockWithPremiumItems && *map.PremiumItemsRequiredToUnlock < 1) {
            Tell(&map, "", "needs at least one item to unlock");
        }
        if (map.UnlockWithIAP && map.IAPProductDatas.empty()) Tell(&map, "", "has no product");
    }

    void Mode(const GameModeData& mode) {
        // An empty name means that the mode sets none of its own, so only filled ones are looked
        // up.
        for (const std::string& name : {mode.MapCompletePopupOverride, mode.MapCompleteUnlockPopupOverride,
                                        mode.LevelEndAnimationRes, mode.TutorialPopupRes}) {
            if (!name.empty() && !trials.HasTemplate(name)) Tell(&mode, name, "there is no template '{}'", name);
        }
        if (PlaceOnProgressions(mode.Type).Mode && !FindMode(mode.Type)) {
            Tell(&mode, "Type", "is on a progression, but not among the GameModes of config/Trovara.json");
        }
        if (mode.HasCustomLevelGenerator && !mode.CustomLevelGenerator) {
            Tell(&mode, "HasCustomLevelGenerator", "HasCustomLevelGenerator needs a CustomLevelGenerator");
        }
        // All three conditions must meet: the mode asks before quitting, it resets the progress,
        // and it has no words to say so.
        if (mode.ConfirmQuitMessage.empty() && mode.ConfirmQuit && mode.AlwaysResetProgress) {
            Tell(&mode, "ConfirmQuit", "needs a ConfirmQuitMessage, because the finds are lost");
        }
        if (!mode.UiItemsMaterial.empty() && !FindPictureLook(mode.UiItemsMaterial)) {
            Tell(&mode, "UiItemsMaterial", "there is no look '{}' for pictures", mode.UiItemsMaterial);
        }
        // Modes may share a reward. Its key goes into ids, so the first mode checks it and the
        // others pass over it instead of telling the same problems again.
        if (const GameModeRewardData* reward = mode.Reward.Get();
            reward && ids.insert("reward " + mode.Reward.Key).second) {
            Reward(*reward);
        }
    }

    void Reward(const GameModeRewardData& reward) {
        if (!reward.IsFilled()) Tell(&reward, "", "grants nothing: it needs Rewards and a ChestDisplay");
        Lines(&reward, reward.Rewards);
    }

    void Product(const ProductData& product) {
        if (product.ProductType != ProductType::Consumable) {
            Tell(&product, "ProductType", "grants nothing: only a consumable product pays its Rewards");
        }
        // The lines are checked for a product of any type, so a wrong type does not hide an empty
        // line.
        Lines(&product, product.Rewards);
    }

    // The names of quantities, such as "1,000 coins" and "7 days without ads", repeat what the product pays. Those of
    // bundles may tell a year.
    void AmountInName(const ProductData& product, const CheckedLanguage& language) {
        using enum ProductContentType;
        const ProductContentType type = product.ContentType();
        // The other types of content may have numbers in their names that are no amounts.
        if (type != Quantity && type != Pack && type != RemoveAdsForXDays) return;
        const std::string* name = language.Texts->Find(product.ItemName);
        std::string digits;
        for (const char c : name ? *name : "") {
            // Dropping all but the digits removes separators: "1,000 coins" gives 1000, and "7
            // days without ads" gives 7.
            if (c >= '0' && c <= '9') digits += c;
        }
        int amount = 0;
        const auto isPaid = [&amount](const ProductReward& line) { return line.Amount == amount; };
        // One line with that amount is enough, so a pack may pay other things besides. A name
        // without digits makes no claim to compare.
        if (!FromText(digits, amount) || std::ranges::any_of(product.Rewards, isPaid)) return;
        Tell(&product, "ItemName", "is called '{}' in {}, but none of its Rewards has that amount", *name,
             language.Name);
    }

    void Lines(const void* record, const std::vector<ProductReward>& lines) {
        for (const ProductReward& line : lines) {
            if (GrantsNothing(line))
                Tell(record, line.RewardData.Key, "the line '{}' grants nothing", line.RewardData.Key);
        }
    }

    void Map(const MapData& map) {
        // A sponsor's version of a map shares its id and its designs, and with them the player's progress.
        const bool isVersion = map.LevelVariantsReference && map.LevelVariantsReference->Id == map.Id;
        if (!isVersion && !ids.insert("map " + map.Id).second) {
            Tell(&map, map.Id, "another map has the id '{}'", map.Id);
        }
        if (!map.GameMode || !map.WorldData || map.Areas.empty()) {
            Tell(&map, "Id", "needs a mode, a world and areas");
            // The checks below use the mode and the first area without asking again, so a map that
            // lacks either ends here.
            return;
        }
        std::set<std::string_view> areas;
        for (const AssetRef<AreaData>& area : map.Areas) {
            // Designs refer to areas by id, so two areas of a map with the same one could not be
            // told apart.
            if (!areas.insert(area->Id).second) Tell(&map, area.Key, "has two areas with the id '{}'", area->Id);
            const bool isFirst = area.Get() == map.Areas.front().Get();
            if (!isFirst && !area->AreaPreviewAtlasRef) {
                Tell(area.Get(), "Id", "needs an AreaPreviewAtlasRef, for the popup with which it opens");
            }
        }
        if (map.LevelVariantsReference && !map.LevelDesignVariants.empty()) {
            Tell(&map, "LevelDesignVariants", "plays another map's designs and needs none of its own");
        }
        // A map with no variants of its own or borrowed ones still passes if it has designs for
        // exclusive items.
        if (VariantsCount(map) == 0 && map.ItemExclusiveLevelDesigns.empty()) Tell(&map, "Id", "has no level design");
        for (const LevelDesignInfo& design : map.LevelDesignVariants) {
            InVariant(design, [&] { AsWritten(map, design); });
        }
        for (const ItemExclusiveLevelDesignInfo& exclusive : map.ItemExclusiveLevelDesigns) Exclusive(map, exclusive);
        if (map.GameMode->CustomLevelGenerator) return;  // it places the items when the map loads
        for (int variant = 0; variant < VariantsCount(map); ++variant) {
            // Borrowed designs are not in this map's own list, so it must not be indexed here.
            // Their problems are reported at this map.
            if (map.LevelVariantsReference) {
                Design(map, variant);
            } else {
                InVariant(map.LevelDesignVariants[variant], [&] { Design(map, variant); });
            }
        }
    }

    // Checks what reading a design for play would hide or pass over.
    void AsWritten(const MapData& map, const LevelDesignInfo& design) {
        const Place& place = places.at(&map);
        const int line = LineOf(ReadFile(place.File).value_or(""), {place.Key, "LevelContentJson"});
        LevelContentData content;
        // The reader adds its problems without Tell, so it is given the map's file and the line
        // where the design begins.
        ReadJson(design.LevelContentJson.Text, content, problems,
                 {.File = place.File, .FirstLine = line, .ReportUnknown = true});
        if (PlayedItemsCount(content) == 0 && !map.GameMode->CustomLevelGenerator)
            Tell(&map, "LevelContentJson", "a design has no items");
        // If no mask list is configured, every mask of the design is reported.
        const MaskListData* masks = Config<TrovaraConfig>().AllMasksData.Get();
        for (const AreaContentData& area : content.Areas) {
            if (area.Batches.empty()) Tell(&map, area.Id, "area '{}' of a design needs at least one batch", area.Id);
            if (std::ranges::none_of(map.Areas, [&](const AssetRef<AreaData>& own) { return own->Id == area.Id; })) {
                Tell(&map, area.Id, "a design names the area '{}', which the map does not have", area.Id);
            }
            // All batches are checked here, whereas the placement checks look only at the first
            // one.
            for (const BatchContentData& batch : area.Batches) {
                for (const CollectableItemInfo& item : batch.Collectables) Parent(map, item.Id, item.Parent);
                for (const CollectableItemInfo& spot : batch.GenericCollectables) {
                    Parent(map, spot.Id, spot.Parent);
                    // A generic place is filled later, so it has to carry the generic id and not
                    // that of a certain item.
                    if (spot.Id == GenericItemId) continue;
                    Tell(&map, spot.Id, "area '{}': a generic place has the id '{}'", area.Id, spot.Id);
                }
                for (const LevelMaskInfo& mask : batch.Masks) {
                    Parent(map, mask.Id, mask.Parent);
                    const auto hasId = [&](const AssetRef<MaskData>& known) { return known->Id == mask.Id; };
                    if (masks && std::ranges::any_of(masks->Masks, hasId)) continue;
                    Tell(&map, mask.Id, "area '{}': mask '{}' is not in AllMasksData", area.Id, mask.Id);
                }
            }
        }
    }

    void Parent(const MapData& map, const std::string& id, const std::string& parent) {
        const auto hasIt = [&](const AssetRef<AreaData>& area) {
            // Scenery reads the same files for each area and reports what is wrong with them. Here
            // such problems are dropped, or they would be repeated for each item with a parent.
            Problems toldElsewhere;
            return HasProp(ReadScenery(folders.Generated, area->AreaTemplateRef.Key, toldElsewhere), area->Id, parent);
        };
        // No parent is allowed, and a prop in whichever area of the map will do, not just in the
        // item's own.
        if (parent.empty() || std::ranges::any_of(map.Areas, hasIt)) return;
        Tell(&map, parent, "the parent '{}' of '{}' is no prop of the map", parent, id);
    }

    void Exclusive(const MapData& map, const ItemExclusiveLevelDesignInfo& exclusive) {
        for (int variant = 0; variant < std::ssize(exclusive.LevelDesignVariants); ++variant) {
            InVariant(exclusive.LevelDesignVariants[variant], [&] { Exclusive(map, exclusive, variant); });
        }
        // With no variants there are no placed items to collect, and only the exclusive item
        // itself is looked up.
        if (exclusive.LevelDesignVariants.empty()) ExclusiveItems(map, exclusive, {exclusive.ItemId});
    }

    void Exclusive(const MapData& map, const ItemExclusiveLevelDesignInfo& exclusive, int variant) {
        AsWritten(map, exclusive.LevelDesignVariants[variant]);
        // A set, so an item placed five times is told once. The exclusive item is included even if
        // the design does not place it.
        std::set<std::string> used{exclusive.ItemId};
        for (const AreaContentData& area : LevelContentOf(map, variant, exclusive.ItemId).Areas) {
            for (const CollectableItemInfo& item : area.Batches[0].Collectables) used.insert(item.Id);
        }
        ExclusiveItems(map, exclusive, std::move(used));
    }

    void ExclusiveItems(const MapData& map, const ItemExclusiveLevelDesignInfo& exclusive, std::set<std::string> used) {
        if (const ItemListData* list = ItemListOf(map)) {
            // What the list knows is struck out and the rest is reported: of a, b and c with a and
            // c listed, b remains. A map without a list gets all of them reported.
            for (const ItemData* item : AllItems(*list)) used.erase(item->Id);
        }
        for (const std::string& id : used) {
            Tell(&map, id, "exclusive design '{}': item '{}' is not in the item list", exclusive.ItemId, id);
        }
    }

    // The item list is made for the drawn design. A designer may use only a part of it.
    bool MayLeaveOutItems(const MapData& map, int variant) const {
        // A borrowed design is found by its index on the map that holds it, not on the one that
        // plays it.
        const MapData& holder = HolderOf(map);
        return trials.Edited && trials.Edited->SourceOf(holder.LevelDesignVariants[variant]);
    }

    void Design(const MapData& map, int variant) {
        const GameModeData& mode = *map.GameMode;
        Placements(map, variant);
        const int count = PlayedItemsCount(LevelContentOf(map, variant));
        // With a limit of 30, a design with 25 places is reported and one with exactly 30 passes.
        if (mode.UseSpawnItemsLimit && count < mode.SpawnItemsLimit) {
            Tell(&map, "Id", "design {} has {} places, fewer than the limit of {}", variant, count,
                 mode.SpawnItemsLimit);
        }
        // This is checked for borrowed designs too, because the areas and their order belong to
        // the map that plays them.
        if (mode.HasAreaUnlockRequirements) Unlocks(map, ItemsInPlayableAreas(map, variant));
        if (map.LevelVariantsReference) return;  // the taps are tried on the map that holds the design
        for (const HiddenPlace& place : trials.OutOfReach(map, variant)) {
            Tell(&map, place.Item, "design {}, area '{}': no tap finds '{}' at {}, {}", variant, place.Area, place.Item,
                 place.X, place.Y);
        }
    }

    // Every placed item must be in the list, and every listed one be placed.
    void Placements(const MapData& map, int variant) {
        // The keys are views of ids in the item list and in the level content, so both must
        // outlive this map.
        std::map<std::string_view, int> placed;
        if (const ItemListData* list = ItemListOf(map)) {
            // Listed items start at 0, so those that no area places are still there to be counted
            // at the end.
            for (const ItemData* item : AllItems(*list)) placed.emplace(item->Id, 0);
        }
        for (const AssetRef<AreaData>& area : map.Areas) {
            // Areas that are not playable need no content in the design, and items placed there do
            // not count.
            if (!area->IsPlayable) continue;
            if (const AreaContentData* content = LevelContentOf(map, variant).Find(area->Id)) {
                PlacementsIn(*content, map, variant, placed);
            } else {
                Tell(&map, "LevelDesignVariants", "design {} has no area '{}'", variant, area->Id);
            }
        }
        // Counting waits until all areas are through, since the two halves of a pair may lie in
        // different areas.
        for (const auto& [id, count] : placed) Count(map, variant, id, count);
    }

    void PlacementsIn(const AreaContentData& area, const MapData& map, int variant,
                      std::map<std::string_view, int>& placed) {
        for (const CollectableItemInfo& item : area.Batches[0].Collectables) {
            if (const auto listed = placed.find(item.Id); listed != placed.end()) {
                ++listed->second;
            } else if (FindItem(map, item.Id)) {
                // An item outside the list that FindItem still knows is accepted. It enters with
                // 1, so later copies raise the count and the pair rule covers it as well.
                placed.emplace(item.Id, 1);
            } else {
                Tell(&map, item.Id, "design {}, area '{}': item '{}' is not in the item list", variant, area.Id,
                     item.Id);
            }
            // The picture is checked even if the item is unknown, as the two mistakes are
            // independent.
            if (!item.Picture.empty() && !trials.HasPicture(item.Picture)) {
                Tell(&map, item.Picture, "design {}: there is no Picture '{}'", variant, item.Picture);
            }
        }
    }

    void Count(const MapData& map, int variant, std::string_view id, int count) {
        if (count == 0 && MayLeaveOutItems(map, variant)) return;
        if (count == 0) {
            // Reported at the item list, where the superfluous entry stands. A list exists here,
            // because only listed items can have a count of 0.
            Tell(ItemListOf(map), id, "item '{}' is nowhere in design {} of map '{}'", id, variant, map.Id);
        }
        // Exactly two are wanted: one is a single, and three leave one over.
        if (map.GameMode->HasPairGameplay && count != 2) {
            Tell(&map, id, "design {}: item '{}' is there {} times, not as a pair", variant, id, count);
        }
    }

    void Unlocks(const MapData& map, const std::vector<int>& itemsInAreas) {
        for (const AreaOutOfReach& area : AreasOutOfReach(itemsInAreas)) {
            // Index counts from 0 and the message from 1, so index 2 is told as area 3.
            Tell(&map, "Areas", "playable area {} never opens: it needs {} finds, but only {} can be made before",
                 area.Index + 1, area.Needed, area.Available);
        }
    }

    void Item(const ItemData& item) {
        if (!item.Template) Tell(&item, item.Id, "has no Template");
        // The generic item only marks a place and is not shown by name, so it needs no text.
        if (item.Id != GenericItemId) Text(&item, item.Id, TextKey(item));
    }

    void Scenery(const AreaData& area) {
        const AreaScenery scenery = ReadScenery(folders.Generated, area.AreaTemplateRef.Key, problems);
        // A set, so a picture that many props use is told once for the area. It holds views into
        // `scenery`, which must live as long.
        std::set<std::string_view> missing;
        if (!trials.HasPicture(scenery.Background.Key)) missing.insert(scenery.Background.Key);
        const std::string file = folders.Generated / fmt::format("scenery/{}.json", area.AreaTemplateRef.Key);
        // Problems with components are reported at the scenery file, those with pictures at the
        // area that uses it.
        Components(scenery.Components, area.Id, file);
        Props(scenery.Props, file, missing);
        for (const std::string_view picture : missing) {
            Tell(&area, "AreaTemplateRef", "its scenery shows '{}', which is no picture", picture);
        }
        Text(&area, area.Id, TextKey(area));
    }

    void Props(const std::vector<SceneryThing>& props, const std::string& file, std::set<std::string_view>& missing) {
        for (const SceneryThing& prop : props) {
            // A prop may have no picture, for example if it only holds children.
            if (!prop.Picture.empty() && !trials.HasPicture(prop.Picture)) missing.insert(prop.Picture);
            Components(prop.Components, prop.Picture, file);
            // Children can have children, so the whole tree is walked with one set of missing
            // pictures.
            Props(prop.Children, file, missing);
        }
    }

    void Components(const ComponentRecords& components, const std::string& owner, const std::string& file) {
        if (components.empty()) return;
        // The callback passes each component's settings to Link with the same file and owner, so
        // problems with their references appear beside those with the components.
        The<Templates>().CheckComponents(components, owner, file, problems, [&](const Type& type, void* settings) {
            assets.Link(type, settings, file, problems, owner);
        });
    }

    // What only a translation lacks is reported with the texts.
    void Text(const void* record, std::string_view thing, const std::string& key) {
        // Only the first language is searched, so it has to be the one in which the texts are
        // written. With no languages given, texts are not checked at all.
        if (languages.empty() || languages.front().Texts->Find(key)) return;
        Tell(record, thing, "has no text '{}' in {}", key, languages.front().Name);
    }

    const AssetFiles& assets;
    const Folders& folders;
    const std::vector<CheckedLanguage>& languages;
    const MapTrials& trials;
    Problems& problems;
    // Keyed by address, so the records must not move between the constructor and the last Tell.
    std::map<const void*, Place> places;
    // Ids of worlds and maps and keys of rewards, each with its kind in front.
    std::set<std::string> ids;
    const DesignSource* edited = nullptr;  // of the variant that is being checked
};

}  // namespace

// The checker lives only for this call, and the outcome is what it has added to `problems`;
// nothing is returned or thrown for a mistake in the content.
void CheckMaps(const AssetFiles& assets, const Folders& folders, const std::vector<CheckedLanguage>& languages,
               const MapTrials& trials, Problems& problems) {
    Check(assets, folders, languages, trials, problems).All();
}

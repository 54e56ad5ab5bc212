// The level editor's files, content/level-designs/<map>.json. They are laid over the designs that the build makes from
// the drawn maps, and they are the only way in which a design changes while the program runs.
//
//     {"park": {"LevelDesignVariants": [
//     {},
//     {"LevelContentJson": {"Areas":[...]}}
//     ], "ItemExclusiveLevelDesigns": []}}
//
// The variant {} follows the drawn one with the same index.
#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "game/model/worlds/world_data.h"

class AssetFiles;
class Problems;
struct LevelDesignMetadata;

struct DesignSource {
    std::string File;
    int Line = 0;
};

// All designs of one map.
struct MapDesigns {
    std::vector<LevelDesignInfo> LevelDesignVariants;
    std::vector<ItemExclusiveLevelDesignInfo> ItemExclusiveLevelDesigns;
};

// Drops the parsed form of the map's designs and of those it borrows. References from LevelContentOf become invalid.
void ClearContentCache(const MapData& map);

// Counts the map's own variants, and then those of its exclusive designs.
std::vector<LevelDesignMetadata> RegenerateMetadata(const MapData& map);

class DesignFiles {
public:
    // Reads the folder, which need not exist, and changes the maps of `assets`. A file with a mistake is reported and
    // changes nothing.
    DesignFiles(const AssetFiles& assets, std::filesystem::path folder, Problems& problems);

    // For the game: an edited variant in which nothing can be found is replaced by the drawn design.
    void ReplaceUnplayableVariants();

    // Where the variant was read; null for a drawn one, and for all variants of a map once it has been saved.
    const DesignSource* SourceOf(const LevelDesignInfo& variant) const;

    // The items that the drawing has and an edited variant lacks, one line for each of its areas. They may have been
    // removed in the editor, or added to the drawing since.
    std::vector<std::string> OnlyDrawn() const;

    // Changes the map if its file was changed, added or deleted by another program.
    void ReadAgain(const MapData& map, Problems& problems);

    // These write the map's file and then change the map. They throw an Error, and change nothing, if the map borrows
    // its designs, the index is out of range, the file could not be read or was changed by another program, or cannot
    // be written now. An empty `exclusiveItemId` means the plain variants.
    void SetLevelVariantJson(const MapData& map, int index, std::string json, std::string_view exclusiveItemId = {});
    void AddLevelVariantJson(const MapData& map, std::string json, std::string_view exclusiveItemId = {});
    void RemoveLastLevelVariant(const MapData& map, std::string_view exclusiveItemId = {});  // one that was added
    // Keeps the exclusive designs. A file without variants follows the drawing, so the next start has the drawn ones.
    void ClearLevelVariants(const MapData& map);

private:
    struct Entry {
        MapData* Map = nullptr;
        MapDesigns Drawn;
        std::string Text;     // of its file, as last read or written
        std::string Mistake;  // why its file cannot be read
        std::map<const LevelDesignInfo*, DesignSource> Sources;
    };

    void Read(const std::filesystem::path& file, Problems& problems);
    std::string FileOf(const MapData& map) const { return folder / (map.Id + ".json"); }
    void Store(Entry& entry, MapDesigns designs);

    const std::filesystem::path folder;
    std::map<std::string, Entry, std::less<>> maps;  // by id
};

/*
 * Loads keyed records from folders of JSON and then turns the names in their references into
 * pointers. Read first fills the tables of all classes and only then calls Link on the stored
 * records, because a record may name one from a later file or class. Link looks a name up with
 * FindRecord, asks the registered checks when no class fits, and reports a failure with a line
 * from LineOf and a suggestion from the keys of KeysOf. These lookups share the list of classes,
 * so a class must be added before Read.
 */
#include "app/assets/asset_files.h"

#include "base/files/files.h"
#include "base/records/json.h"
#include "base/text/did_you_mean.h"
#include "base/text/lines.h"

#include <algorithm>
#include <filesystem>

namespace fs = std::filesystem;

// Classes of assets that are not records. Only the content check makes sure that they exist; see CheckWith.
static bool IsLoadedElsewhere(std::string_view className) {
    constexpr std::string_view Kinds[] = {"Picture", "AudioClip", "Object", "View", "AreaScenery"};
    return std::ranges::find(Kinds, className) != std::end(Kinds);
}

void AssetFiles::Read(const std::vector<std::string>& contents, Problems& problems) {
    for (const std::unique_ptr<Class>& each : classes) {
        std::vector<std::string> files;
        for (const std::string& content : contents) {
            // A class without a folder sets this error and gives an empty range instead of an
            // exception.
            std::error_code missing;
            for (const fs::directory_entry& entry :
                 fs::recursive_directory_iterator(fs::path(content) / each->Folder, missing)) {
                if (entry.path().extension() == ".json") files.push_back(entry.path());
            }
        }
        // The order of directory entries is unspecified. Sorting by the whole path fixes which of
        // two records with the same key is kept: the one whose file sorts first.
        std::ranges::sort(files);
        for (const std::string& file : files) each->Read(ReadFile(file).value_or(""), file, problems);
    }
    ForEach([&](const Record& record) { Link(record.Type, record.Value, record.File, problems, record.Key); });
}

void AssetFiles::ReadRecords(std::string_view text, std::string_view file, const Type& type, void* records,
                             Problems& problems) {
    ReadJson(text, type, records, problems, {.File = file, .ReportUnknown = true});
}

void AssetFiles::Link(const Type& type, void* record, const std::string& file, Problems& problems,
                      std::string_view key) const {
    // The result tells FilterAssets whether the reference stays. After false, a single reference
    // is left empty and an entry of a list is taken out.
    FilterAssets(type, record, [&](const Type& refType, void* ref, const std::string& place) {
        const std::string name = refType.Word(ref);
        // Null inside the optional means a known class without this record and leads to the report
        // below. An empty optional means that no class fits, so the other checks decide.
        if (const std::optional<const void*> asset = FindRecord(refType.Name, name)) {
            refType.PointAt(ref, *asset);
            if (*asset) return true;
        } else if (const auto other = others.find(refType.Name); other != others.end()) {
            if (other->second(name)) return true;
        } else if (IsLoadedElsewhere(refType.Name)) {
            return true;
        }
        const int line = LineOf(ReadFile(file).value_or(""), {key, name});
        problems.Add(file, line, "{}{}{}: there is no {} '{}'{}", key, key.empty() ? "" : ".", place, refType.Name,
                     name, DidYouMean(name, KeysOf(refType.Name)));
        return false;
    });
}

bool AssetFiles::Reads(const std::string& file) const {
    // The slash keeps a folder such as toys2 from matching the class folder toys.
    return file.ends_with(".json") &&
           std::ranges::any_of(classes, [&](const auto& each) { return file.starts_with(each->Folder + "/"); });
}

void AssetFiles::ForEach(const std::function<void(const Record&)>& visit) const {
    for (const std::unique_ptr<Class>& each : classes) {
        // FileOf gets a key only when its record was stored, so Find does not return null here,
        // and a refused duplicate is not visited.
        for (const auto& [key, file] : each->FileOf) visit({key, each->RecordType, each->Find(key), file});
    }
}

const void* AssetFiles::Class::As(std::string_view baseName, const void* record) const {
    const auto base = Bases.find(baseName);
    // The stored function goes through the real type, since a base may lie at another address than
    // the whole record.
    return base == Bases.end() ? nullptr : base->second(record);
}

AssetFiles::Class* AssetFiles::FindClass(std::string_view name) const {
    const auto found = std::ranges::find(classes, name, [](const auto& each) { return each->RecordType.Name; });
    return found == classes.end() ? nullptr : found->get();
}

std::optional<const void*> AssetFiles::FindRecord(std::string_view className, std::string_view key) const {
    std::optional<const void*> found;
    if (Class* const named = FindClass(className)) {
        // Assigning even a null pointer gives the optional a value, which marks the class as
        // known.
        found = named->Find(key);
        if (*found) return found;
    }
    for (const std::unique_ptr<Class>& kind : classes) {
        if (!kind->Bases.contains(className)) continue;
        if (const void* record = kind->Find(key)) return kind->As(className, record);
        found = nullptr;
    }
    return found;
}

std::vector<std::string_view> AssetFiles::KeysOf(std::string_view className) const {
    std::vector<std::string_view> keys;
    for (const std::unique_ptr<Class>& each : classes) {
        if (each->RecordType.Name != className && !each->Bases.contains(className)) continue;
        // The views point into FileOf and are valid only as long as its keys.
        for (const auto& [key, file] : each->FileOf) keys.push_back(key);
    }
    return keys;
}

// The start is the first name with a colon directly after it. For {"Bag", "Bell"} this passes over
// an earlier "Holds": "Bag" and finds the Bell inside the record Bag.
int LineOf(std::string_view text, std::initializer_list<std::string_view> names) {
    // Other records may name a record before it comes.
    std::size_t at = text.find(fmt::format("\"{}\":", *names.begin()));
    if (at == text.npos) at = 0;
    for (const std::string_view name : names) {
        // The search begins at the last hit itself, so the first name may find itself again. An
        // empty name, as for a record without a key, is skipped.
        if (!name.empty()) at = text.find(fmt::format("\"{}\"", name), at);
        if (at == text.npos) return 0;
    }
    return LineNumber(text, at);
}

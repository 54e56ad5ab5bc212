/*
 * Keeps the registered configuration records, fills them from JSON files and lays remote values
 * over single fields. Read has to come before Refresh, because both write into the same records
 * and Refresh notes the text that a field had before its override. Refresh also keeps a copy of
 * the remote values, which NotifyReplaced applies again when a game swaps a record or gives it
 * back. Code that holds a reference sees the new values in place, and Changed tells those who must
 * react.
 */
#include "app/config/config_catalog.h"

#include <set>

#include "app/assets/asset_files.h"
#include "app/config/remote_values.h"
#include "base/core/log.h"
#include "base/files/files.h"
#include "base/records/json.h"

static const Logger logger{"ConfigCatalog"};

namespace {

std::string Shown(const Field& field, const void* record) {
    const Type& type = field.ValueType();
    const void* value = field.In(record);
    return type.Kind == Kind::Enum ? ToText(type, value) : WriteJson(type, value);
}

bool MayHaveFraction(const Type& type) { return type.Kind == Kind::Float || type.Kind == Kind::Double; }

// A record is parsed as JSON. An empty text leaves it unchanged.
bool Take(std::string_view text, const Type& type, void* value) {
    // IsInRange converts with the same PlainNumber, so both judge a number in the same form.
    if (MayHaveFraction(type)) return FromText(type, value, RemoteValues::PlainNumber(text));
    if (type.Kind != Kind::Record && type.Kind != Kind::List) return FromText(type, value, text);
    if (text.empty()) return true;
    // ReadJson works directly on the value and may have changed part of it before it fails. The
    // old state is therefore written out first and read back on failure.
    const std::string before = WriteJson(type, value);
    Problems problems;
    if (ReadJson(text, type, value, problems)) return true;
    ReadJson(before, type, value, problems);
    return false;
}

// Also for several numbers that are separated by commas. One that is left out stands for 0.
bool IsInRange(const std::string& text, const Field& field) {
    if (field.Range == RemoteRange::Any) return true;
    const std::string numbers = MayHaveFraction(field.ValueType()) ? RemoteValues::PlainNumber(text) : text;
    // With "5,,7" the middle part counts as 0, so the text passes where 0 is allowed and is
    // refused where each number must be positive.
    return std::ranges::all_of(Split(numbers, ','), [&field](std::string_view each) {
        double number = 0;
        const bool isNumber = Trimmed(each).empty() || FromText(Trimmed(each), number);
        return isNumber && (field.Range == RemoteRange::Positive ? number > 0 : number >= 0);
    });
}

}  // namespace

// The pointers lead into the vector of sections, so they are valid only until another section is
// added. AddSection is done with them before it appends.
std::vector<const ConfigCatalog::Section*> ConfigCatalog::SectionsOf(std::string_view name) const {
    std::vector<const Section*> found;
    for (const Section& section : sections) {
        if (section.Name == name) found.push_back(&section);
    }
    return found;
}

void ConfigCatalog::AddSection(Section section) {
    const Type& type = section.RecordType();
    for (const Section* other : SectionsOf(section.Name)) {
        // Two sections of one name also share the prefix of their default remote keys. A field
        // name in both would make a key such as Shop_IsEnabled ambiguous, for remote values and
        // for FindValue.
        for (const Field& field : type.Fields) {
            if (!other->RecordType().Find(field.Name)) continue;
            Fail("configuration '{}': {} and {} both have a field '{}'", section.Name, other->RecordType().Name,
                 type.Name, field.Name);
        }
    }
    sections.push_back(std::move(section));
}

void ConfigCatalog::Read(const std::vector<std::string>& contents, const AssetFiles& assets, Problems& problems) {
    for (const std::string_view name : Names()) {
        std::vector<JsonSection> records;
        for (const Section* section : SectionsOf(name)) records.push_back({&section->RecordType(), section->Record});
        const std::string_view title = records.size() == 1 ? records.front().RecordType->Name : name;

        for (const std::string& content : contents) {
            const std::string file = fmt::format("{}/config/{}.json", content, name);
            const std::optional<std::string> text = ReadFile(file);
            if (!text) {
                // Only the first content folder must have the file. The other folders are read
                // after it into the same records and may leave it out.
                if (content == contents.front()) problems.Add(content, 0, "has no config/{}.json", name);
                continue;
            }
            ReadJsonSections(*text, title, records, problems, {.File = file, .ReportUnknown = true});
            for (const JsonSection& each : records) assets.Link(*each.RecordType, each.Record, file, problems);
        }
    }
}

void ConfigCatalog::Refresh(const RemoteValues& remote) {
    // A copy, so that later replacements do not depend on how long the caller keeps its object.
    published = std::make_shared<const RemoteValues>(remote);
    std::set<std::string_view> changed;
    for (Section& section : sections) {
        if (TakeRemote(section)) changed.insert(section.Name);
    }
    // Listeners are called only after all sections are updated, so none sees a mix of old and new
    // configurations. A name with several changed sections is raised once.
    for (const std::string_view name : Names()) {
        if (changed.contains(name)) Changed.Raise(name);
    }
}

// Needs published to be set: Refresh sets it just before, and NotifyReplaced checks it. A refused
// value leaves the field as it is and does not stop the others.
bool ConfigCatalog::TakeRemote(Section& section) const {
    bool changed = false;
    for (const Field& field : section.RecordType().Fields) {
        const std::string key = RemoteKey(section, field);
        const std::string* text = key.empty() ? nullptr : published->Find(key);
        if (!text) continue;
        if (!IsInRange(*text, field)) {
            const char* range = field.Range == RemoteRange::Positive ? "above 0" : "from 0 up";
            logger.Warn("remote value {} is refused: '{}' is no number {}", key, *text, range);
            continue;
        }
        // Has to be taken before Take overwrites the field.
        std::string before = Shown(field, section.Record);
        if (Take(Trimmed(*text), field.ValueType(), field.In(section.Record))) {
            // emplace does not replace an entry. If 10 is overridden by 20 and later by 30, the
            // noted text stays 10.
            section.Authored.emplace(field.Name, std::move(before));
            changed = true;
        } else {
            logger.Warn("remote value {} is refused: '{}' is no {}", key, *text, field.ValueType().Name);
        }
    }
    return changed;
}

void ConfigCatalog::EndReplacements() {
    for (Section& section : sections) {
        if (!section.GiveBack) continue;
        // GiveBack is emptied before the listeners run. If one of them calls Replace, that call
        // finds it empty and saves the shared values anew.
        std::exchange(section.GiveBack, {})();
        NotifyReplaced(section);
    }
}

void ConfigCatalog::NotifyReplaced(Section& section) {
    // The noted texts belong to the record that was just overwritten. TakeRemote notes them again
    // from the values that are there now.
    section.Authored.clear();
    if (published) TakeRemote(section);
    Changed.Raise(section.Name);
}

ConfigCatalog::Section& ConfigCatalog::Find(const Type& (*recordType)()) {
    // Compares the addresses of the TypeOf functions, of which each record type has its own.
    const auto section = std::ranges::find(sections, recordType, &Section::RecordType);
    if (section == sections.end()) Fail<KeyNotFound>("{} is no configuration", recordType().Name);
    return *section;
}

std::string ConfigCatalog::RemoteKey(const Section& section, const Field& field) {
    // TakeRemote passes over a field whose key is empty.
    if (!field.IsRemote) return {};
    return field.RemoteKey.empty() ? fmt::format("{}_{}", section.Name, field.Name) : std::string(field.RemoteKey);
}

const void* ConfigCatalog::FindValue(std::string_view name, const Type& type) const {
    // Splits at the first underscore, so a field name may contain one but the name of a
    // configuration may not. Remote keys of a field's own, such as LatestShopVersion, are not
    // understood here.
    const std::size_t end = name.find('_');
    if (end == name.npos) return nullptr;
    for (const Section* section : SectionsOf(name.substr(0, end))) {
        const Field* field = section->RecordType().Find(name.substr(end + 1));
        // Types are compared by address. The caller can then cast the pointer, which leads into
        // the live record and so follows later changes.
        if (field && &field->ValueType() == &type) return field->In(section->Record);
    }
    return nullptr;
}

std::vector<std::string_view> ConfigCatalog::Names() const {
    std::vector<std::string_view> names;
    for (const Section& section : sections) {
        // A linear search instead of a set keeps the names in the order in which they were added.
        if (std::ranges::find(names, section.Name) == names.end()) names.push_back(section.Name);
    }
    return names;
}

std::string ConfigCatalog::Describe(std::string_view name) const {
    const std::vector<const Section*> described = SectionsOf(name);
    if (described.empty()) Fail<KeyNotFound>("there is no configuration '{}'", name);

    // The longest field name of all sections sets one width, so that the values line up. With
    // IsEnabled and Version it is 9, and Version is padded by two spaces.
    std::size_t width = 0;
    for (const Section* section : described) {
        for (const Field& field : section->RecordType().Fields) width = std::max(width, field.Name.size());
    }

    // Sections may share a heading, which is printed once. Fields without a heading come first.
    OrderedMap<std::string, std::string> linesUnder;
    // Entered before any field is seen, since perhaps only a later section has fields without a
    // heading.
    linesUnder[""] = {};
    for (const Section* section : described) {
        std::string heading;
        for (const Field& field : section->RecordType().Fields) {
            // A heading holds for the fields after it until the next one. Each section starts
            // again without a heading.
            if (!field.Heading.empty()) heading = field.Heading;
            std::string& lines = linesUnder[heading];
            lines += fmt::format("    {:<{}}  {}", field.Name, width, Shown(field, section->Record));
            if (field.IsRemote) lines += fmt::format("  <- {}", RemoteKey(*section, field));
            const auto authored = section->Authored.find(field.Name);
            if (authored != section->Authored.end()) lines += fmt::format(", authored {}", authored->second);
            if (!field.HasEffect) lines += ", without effect";
            lines += '\n';
        }
    }

    std::string text = fmt::format("{}\n", name);
    for (const auto& [heading, lines] : linesUnder) {
        if (!heading.empty()) text += fmt::format("  {}\n", heading);
        text += lines;
    }
    return text;
}

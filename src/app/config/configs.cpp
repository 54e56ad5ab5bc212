/*
 * Fills the configuration records from JSON and lays the publisher's texts over them, working
 * through the field descriptions of each record type. Read has to come before Refresh, because it
 * writes to the records without applying published values again. Refresh and TellReplaced both go
 * through TakeRemote, which also notes the authored text of a field for Describe. Listeners are
 * told only after the record of their configuration is complete.
 */
#include "app/config/configs.h"

#include "app/assets/asset_files.h"
#include "app/config/remote_values.h"
#include "base/core/log.h"
#include "base/files/files.h"
#include "base/records/json.h"

static const Logger logger{"Configs"};

namespace {

std::string Shown(const Field& field, const void* record) {
    const Type& type = field.ValueType();
    const void* value = field.In(record);
    return type.Kind == Kind::Enum ? ToText(type, value) : WriteJson(type, value);
}

// A record comes as JSON; an empty text says nothing of it.
bool Take(std::string_view text, const Type& type, void* value) {
    if (type.Kind != Kind::Record) return FromText(type, value, text);
    // Counts as taken, so the field keeps its value and is still noted as replaced.
    if (text.empty()) return true;
    // A failed read may already have changed some fields, so the old state is kept as JSON and
    // read back.
    const std::string before = WriteJson(type, value);
    Problems problems;
    if (ReadJson(text, type, value, problems)) return true;
    ReadJson(before, type, value, problems);
    return false;
}

}  // namespace

void Configs::Read(const std::vector<std::string>& contents, const AssetFiles& assets, Problems& problems) {
    for (const Module& module : modules) {
        const Type& type = module.RecordType();
        for (const std::string& content : contents) {
            const std::string file = fmt::format("{}/config/{}.json", content, module.Name);
            const std::optional<std::string> text = ReadFile(file);
            if (!text) {
                // Only the first folder has to hold a file for each configuration; the later ones
                // may add to it.
                if (content == contents.front()) problems.Add(content, 0, "has no config/{}.json", module.Name);
                continue;
            }
            ReadJson(*text, type, module.Record, problems, {.File = file, .ReportUnknown = true});
            assets.Link(type, module.Record, file, problems);
        }
    }
}

void Configs::Refresh(const RemoteValues& remote) {
    // A copy is kept so that a later Replace can apply the same values. It must be set before
    // TakeRemote, which reads from it.
    published = std::make_shared<const RemoteValues>(remote);
    for (Module& module : modules) {
        if (TakeRemote(module)) Changed.Raise(module.Name);
    }
}

// Needs published to be set. Returns true once a text was accepted, even if it equals the old
// value.
bool Configs::TakeRemote(Module& module) const {
    bool changed = false;
    for (const Field& field : module.RecordType().Fields) {
        const std::string key = RemoteKey(module, field);
        const std::string* text = key.empty() ? nullptr : published->Find(key);
        if (!text) continue;
        // Taken before the field is overwritten, as afterwards the authored value is gone.
        std::string before = Shown(field, module.Record);
        if (Take(Trimmed(*text), field.ValueType(), field.In(module.Record))) {
            // emplace leaves an existing entry alone. With 5 authored and then 7 and 8 published,
            // the note stays 5.
            module.Authored.emplace(field.Name, std::move(before));
            changed = true;
        } else {
            logger.Warn("remote value {} is refused: '{}' is no {}", key, *text, field.ValueType().Name);
        }
    }
    return changed;
}

void Configs::TellReplaced(Module& module) {
    // The new record is now what counts as authored. With old notes left in, emplace would keep
    // them and Describe would show values from before the replacement.
    module.Authored.clear();
    // Comes before the signal, so listeners see the published values and not the bare replacement.
    if (published) TakeRemote(module);
    Changed.Raise(module.Name);
}

Configs::Module& Configs::Find(const Type& (*recordType)()) {
    // Compares the addresses of the TypeOf functions, so of two configurations with one record
    // type the first is found.
    const auto module = std::ranges::find(modules, recordType, &Module::RecordType);
    if (module == modules.end()) Fail<KeyNotFound>("{} is no configuration", recordType().Name);
    return *module;
}

std::string Configs::RemoteKey(const Module& module, const Field& field) {
    if (!field.IsRemote) return {};
    return field.RemoteKey.empty() ? fmt::format("{}_{}", module.Name, field.Name) : std::string(field.RemoteKey);
}

const void* Configs::FindValue(std::string_view name, const Type& type) const {
    // Splits at the first underscore: "Shop_IsEnabled" gives Shop and IsEnabled. A field name may
    // hold further underscores, but a configuration name with one is not found here.
    const std::size_t end = name.find('_');
    const auto module = std::ranges::find(modules, name.substr(0, end), &Module::Name);
    if (end == name.npos || module == modules.end()) return nullptr;
    const Field* field = module->RecordType().Find(name.substr(end + 1));
    // Types are compared by address. The caller casts the pointer to its own type, so a field of
    // another type must give null.
    return field && &field->ValueType() == &type ? field->In(module->Record) : nullptr;
}

std::vector<std::string_view> Configs::Names() const {
    std::vector<std::string_view> names;
    for (const Module& module : modules) names.push_back(module.Name);
    return names;
}

std::string Configs::Describe(std::string_view name) const {
    const auto module = std::ranges::find(modules, name, &Module::Name);
    if (module == modules.end()) Fail<KeyNotFound>("there is no configuration '{}'", name);

    const std::vector<Field>& fields = module->RecordType().Fields;
    std::size_t width = 0;
    // The longest name sets the column in which all values begin.
    for (const Field& field : fields) width = std::max(width, field.Name.size());

    std::string text = fmt::format("{}\n", name);
    for (const Field& field : fields) {
        if (!field.Heading.empty()) text += fmt::format("  {}\n", field.Heading);
        text += fmt::format("    {:<{}}  {}", field.Name, width, Shown(field, module->Record));
        if (field.IsRemote) text += fmt::format("  <- {}", RemoteKey(*module, field));
        const auto authored = module->Authored.find(field.Name);
        if (authored != module->Authored.end()) text += fmt::format(", authored {}", authored->second);
        text += '\n';
    }
    return text;
}

// Object templates (prefabs): an object with its children and components, authored as JSON. Each is parsed once from
// the file of its name, and Make instantiates it.
//
//     {
//       "Components": {"SpriteView": {"Picture": "effect-ring"}},
//       "Children": [{"Name": "Sparks", "Position": {"y": 1}, "Components": {"ParticleView": {"Burst": 26}}}]
//     }
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "base/containers/ordered_map.h"
#include "base/records/raw_json.h"
#include "engine/scene/object.h"

class Problems;
struct ThingRecord;
struct Type;

// The "Components" of an object as authored: the settings of each, by the name of its class.
using ComponentRecords = OrderedMap<std::string, RawJson>;

class Templates {
public:
    Templates();  // registers the engine's own components
    ~Templates();

    // Registers a component under its name in the files, with a function that adds it from its settings. Settings needs
    // a field list, and the caller must include base/records/fields.h.
    template <class Settings>
    void AddClass(std::string name, void (*add)(Object& to, const Settings& settings));
    // Registers a component without settings: {"CompassView": {}}
    template <class C>
    void AddClass(std::string name) {
        AddPlainClass(std::move(name), [](Object& to) { to.Add<C>(); });
    }

    // Loads all *.json files of a folder; those in subfolders get names like "park/bell". A template with errors is
    // reported and skipped.
    void Load(const std::string& folder, Problems& problems);
    void Add(std::string name, std::string_view json, const std::string& file, Problems& problems);

    bool Has(std::string_view name) const { return things.contains(name); }

    // Creates an object named after the template. An unknown name logs an error and gives an empty object.
    Object& Make(std::string_view name, Object* parent = nullptr) const;

    // For objects that are authored outside a template. Mistakes are reported under `file`.
    void AddComponents(Object& to, const ComponentRecords& components, const std::string& file,
                       Problems& problems) const;
    // Reads the settings without creating anything, and hands each to `visit`.
    void CheckComponents(const ComponentRecords& components, const std::string& path, const std::string& file,
                         Problems& problems, const std::function<void(const Type&, void* settings)>& visit) const;

    // A component's settings in a template, without instantiating it. Returns null if it has no such component.
    template <class Settings>
    const Settings* Facts(std::string_view name, std::string_view component) const {
        return static_cast<const Settings*>(FindSettings(name, component));
    }

private:
    struct Class {
        const Type& (*SettingsType)();
        std::shared_ptr<void> (*NewSettings)();
        std::function<void(Object& to, const void* settings)> AddTo;
    };
    struct Part {
        const Templates::Class* Class;
        std::string Name;
        std::shared_ptr<void> Settings;
    };
    struct Thing {
        std::string Name;
        bool Active = true;
        int Layer = 0;
        ::Placement Placement;
        std::vector<Part> Parts;
        std::vector<Thing> Children;
    };

    void AddPlainClass(std::string name, void (*add)(Object& to));
    Thing Read(const ThingRecord& record, const std::string& path, const std::string& file, std::string_view text,
               Problems& problems) const;
    std::vector<Part> ReadParts(const ComponentRecords& components, const std::string& path, const std::string& file,
                                std::string_view text, Problems& problems) const;
    static void Fill(Object& object, const Thing& thing);
    const void* FindSettings(std::string_view name, std::string_view component) const;

    std::map<std::string, Class, std::less<>> classes;
    std::map<std::string, Thing, std::less<>> things;
};

template <class T>
const Type& TypeOf();

template <class Settings>
void Templates::AddClass(std::string name, void (*add)(Object& to, const Settings& settings)) {
    classes[std::move(name)] = {
        .SettingsType = &TypeOf<Settings>,
        .NewSettings = []() -> std::shared_ptr<void> { return std::make_shared<Settings>(); },
        .AddTo = [add](Object& to, const void* settings) { add(to, *static_cast<const Settings*>(settings)); },
    };
}

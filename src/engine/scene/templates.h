// Things in the world that are authored: an object with its parts and components, as records. Each is read once, from
// the file of its name; Make copies what was read.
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

#include "engine/scene/object.h"

class Problems;
struct ThingRecord;
struct Type;

class Templates {
public:
    Templates();  // knows the engine's own components
    ~Templates();

    // A component by the name that files give it, and how it is made from a record. The record has a field list; where
    // this is called, base/records/fields.h is included.
    template <class Settings>
    void AddClass(std::string name, void (*add)(Object& to, const Settings& settings));
    // One that has nothing to be told: {"CompassView": {}}
    template <class C>
    void AddClass(std::string name) {
        AddPlainClass(std::move(name), [](Object& to) { to.Add<C>(); });
    }

    // All *.json of a folder; "park/bell" for one in a folder below. What is wrong is told, and such a template left
    // out.
    void Load(const std::string& folder, Problems& problems);
    void Add(std::string name, std::string_view json, const std::string& file, Problems& problems);

    bool Has(std::string_view name) const { return things.contains(name); }

    // Named like its template. One that nobody knows is an empty object and an error line.
    Object& Make(std::string_view name, Object* parent = nullptr) const;

    // What the template says of a component, before any is made; null where it has none.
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
        const Class* Made;
        std::string Name;
        std::shared_ptr<void> Settings;
    };
    struct Thing {
        std::string Name;
        bool Active = true;
        int Layer = 0;
        Placement At;
        std::vector<Part> Parts;
        std::vector<Thing> Children;
    };

    void AddPlainClass(std::string name, void (*add)(Object& to));
    Thing Read(const ThingRecord& record, const std::string& path, const std::string& file, std::string_view text,
               Problems& problems) const;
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

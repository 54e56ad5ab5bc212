// All configurations. Features add theirs through app/startup/registry.h. Fields may stand under headings and follow
// remote values:
//
//     template <class F> void Fields(F& f, ShopConfig& c) {
//         f("IsEnabled", c.IsEnabled).Under("Shop").Remote();  // by the key Shop_IsEnabled
//         f("Version", c.Version).Remote("LatestShopVersion");
//     }
#pragma once

#include "base/core/the.h"
#include "base/records/problems.h"
#include "base/records/type.h"
#include "base/tasks/signal.h"

#include <map>
#include <memory>

template <class T>
const Type& TypeOf();  // Defined in fields.h.
class AssetFiles;
class RemoteValues;

class ConfigCatalog {
public:
    // The record is read from config/<name>.json, and the remote keys of its fields begin with the name. Several
    // records may be added under one name: each is then a section of that file, and no two may have a field of the same
    // name.
    template <class T>
    void Add(std::string name) {
        auto config = std::make_shared<Held<T>>();
        void* const record = &config->Record;
        AddSection({std::move(name), &TypeOf<T>, record, std::move(config)});
    }

    // Reads from all the given content folders. A later folder may add fields to a record.
    void Read(const std::vector<std::string>& contents, const AssetFiles& assets, Problems& problems);
    void Refresh(const RemoteValues& remote);

    // For a game that brings a configuration of its own: replaces the shared one until the game ends. Remote overrides
    // stay in effect.
    template <class T>
    void Replace(T values) {
        Section& section = Find(&TypeOf<T>);
        T& record = *static_cast<T*>(section.Record);
        if (!section.GiveBack) section.GiveBack = [&record, shared = record] { record = shared; };
        record = std::move(values);
        NotifyReplaced(section);
    }
    void EndReplacements();

    // Raised with the name of a configuration whose values have changed.
    Signal<std::string_view> Changed;

    // Finds a field by a name such as "Shop_IsEnabled". Returns null if it is unknown or has another type.
    const void* FindValue(std::string_view name, const Type& type) const;

    std::vector<std::string_view> Names() const;
    // Lists each field as text: its value, its remote key and, if it is overridden, its authored value.
    std::string Describe(std::string_view name) const;

private:
    template <class T>
    struct Held {
        T Record;
        Provide<const T> Provider{Record};
    };
    struct Section {
        std::string Name;
        const Type& (*RecordType)();
        void* Record;
        std::shared_ptr<void> Holder;
        std::map<std::string_view, std::string> Authored = {};  // original values of overridden fields
        std::function<void()> GiveBack = {};                    // the shared values, if a game has replaced them
    };
    void AddSection(Section section);
    std::vector<const Section*> SectionsOf(std::string_view name) const;
    Section& Find(const Type& (*recordType)());
    bool TakeRemote(Section& section) const;  // returns whether any remote value was applied
    void NotifyReplaced(Section& section);
    static std::string RemoteKey(const Section& section, const Field& field);  // empty if the field is not remote

    std::vector<Section> sections;
    std::shared_ptr<const RemoteValues> published;  // null until the remote values have loaded
};

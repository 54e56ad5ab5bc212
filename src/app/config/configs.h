// All configurations; src/program/content.cpp lists them. Their fields may stand under headings and follow remote
// values:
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
const Type& TypeOf();  // fields.h
class AssetFiles;
class RemoteValues;

class Configs {
public:
    // Read from config/<name>.json; the name is also how the remote keys of its fields begin.
    template <class T>
    void Add(std::string name) {
        auto config = std::make_shared<Held<T>>();
        void* const record = &config->Record;
        modules.push_back({std::move(name), &TypeOf<T>, record, std::move(config)});
    }

    // From all these folders of content: a later one may add fields to the record.
    void Read(const std::vector<std::string>& contents, const AssetFiles& assets, Problems& problems);
    void Refresh(const RemoteValues& remote);

    // While the app runs, say when a game brings its own. What the publisher has changed stays changed.
    template <class T>
    void Replace(T values) {
        Module& module = Find(&TypeOf<T>);
        *static_cast<T*>(module.Record) = std::move(values);
        TellReplaced(module);
    }

    // Raised when the configuration of that name has other values now.
    Signal<std::string_view> Changed;

    // "Shop_IsEnabled": the field of a configuration, where it is of this type; else null.
    const void* FindValue(std::string_view name, const Type& type) const;

    std::vector<std::string_view> Names() const;
    // As people read it: each field with its value, its remote key and, where that replaced it, what was authored.
    std::string Describe(std::string_view name) const;

private:
    template <class T>
    struct Held {
        T Record;
        Provide<const T> Here{Record};
    };
    struct Module {
        std::string Name;
        const Type& (*RecordType)();
        void* Record;
        std::shared_ptr<void> Holder;
        std::map<std::string_view, std::string> Authored = {};  // of fields that a remote value replaced
    };
    Module& Find(const Type& (*recordType)());
    bool TakeRemote(Module& module) const;  // whether there was any
    void TellReplaced(Module& module);
    static std::string RemoteKey(const Module& module, const Field& field);  // empty for what is not remote

    std::vector<Module> modules;
    std::shared_ptr<const RemoteValues> published;  // null until they are known
};

// Reads authored records. Each class has a folder of content, whose files hold records by their keys:
//
//     { "Ball": {"LocName": "Ball"}, "Key": {"LocName": "Key", "IsSpecialItem": true} }
//
// Features add their classes through app/startup/registry.h.
#pragma once

#include "app/assets/assets.h"
#include "base/containers/ordered_map.h"
#include "base/core/the.h"
#include "base/records/choice.h"
#include "base/records/problems.h"
#include "base/records/type.h"

#include <functional>
#include <memory>
#include <optional>
#include <vector>

template <class T>
const Type& TypeOf();  // Defined in fields.h.

// Searches for each name after the previous one and returns the line of the last, or 0 if one is not found.
int LineOf(std::string_view text, std::initializer_list<std::string_view> names);

class AssetFiles {
public:
    template <class T>
    void Add(std::string folder) {
        classes.push_back(std::make_unique<ClassOf<T>>(std::move(folder)));
        // A class that declares AssetRoot is a base of all that derive from it, in addition to the one of AddKind.
        if constexpr (requires { typename T::AssetRoot; }) AddBase<T, typename T::AssetRoot>();
    }
    // Adds a class whose records an AssetRef<Base> can name too. Keys must be unique among the kinds of one base.
    template <class T, class Base>
    void AddKind(std::string folder) {
        Add<T>(std::move(folder));
        AddBase<T, Base>();
    }

    // Adds a class that a Choice<Base> in a record may name. The classes are known for as long as this object lives.
    template <class T, class Base>
    void AddChoice() {
        std::shared_ptr<void>& known = choices[std::string(TypeOf<Choice<Base>>().Name)];
        if (!known) known = std::make_shared<Provided<Classes<Base>>>();
        static_cast<Provided<Classes<Base>>*>(known.get())->template Add<T>();
    }

    // Registers an existence check for assets that are referenced only by key, such as pictures and sounds. The content
    // check uses it to report missing ones.
    using HasAsset = std::function<bool(std::string_view key)>;
    void CheckWith(std::string className, HasAsset has) { others[std::move(className)] = std::move(has); }

    // Reads every class's *.json files, recursively, from all the given content folders (authored and generated). Then
    // it resolves the references; one that cannot be resolved is reported and left out, also if nobody has
    // registered its class. A class may have no records.
    void Read(const std::vector<std::string>& contents, Problems& problems);

    // Resolves the references of a record that is not an asset itself, such as a configuration.
    void Link(const Type& type, void* record, const std::string& file, Problems& problems,
              std::string_view key = {}) const;

    // One loaded record, as the content check visits it.
    struct Record {
        std::string_view Key;
        const Type& Type;
        void* Value;
        const std::string& File;
    };
    void ForEach(const std::function<void(const Record&)>& visit) const;
    // Visits the records of all classes that have this base.
    template <class Base>
    void ForEachOf(const std::function<void(const Record&, const Base&)>& visit) const {
        ForEach([&](const Record& record) {
            const void* base = FindClass(record.Type.Name)->As(TypeOf<AssetRef<Base>>().Name, record.Value);
            if (base) visit(record, *static_cast<const Base*>(base));
        });
    }
    bool Reads(const std::string& file) const;  // below a content folder

private:
    struct Class {
        Class(std::string folder, const Type& type) : Folder(std::move(folder)), RecordType(type) {}
        virtual ~Class() = default;
        virtual void* Find(std::string_view key) = 0;
        virtual void Read(std::string_view text, const std::string& file, Problems& problems) = 0;

        const std::string Folder;
        const Type& RecordType;
        OrderedMap<std::string, std::string> FileOf;  // the file of each record, by its key

        // The conversions to its base classes, by their names.
        std::map<std::string, const void* (*)(const void* record), std::less<>> Bases;
        const void* As(std::string_view baseName, const void* record) const;  // null if it has no such base
    };
    template <class T, class Base>
    void AddBase() {
        classes.back()->Bases.emplace(TypeOf<AssetRef<Base>>().Name, [](const void* record) -> const void* {
            return static_cast<const Base*>(static_cast<const T*>(record));
        });
    }
    template <class T>
    struct ClassOf : Class {
        explicit ClassOf(std::string folder) : Class(std::move(folder), TypeOf<T>()) {}
        void* Find(std::string_view key) override { return const_cast<T*>(Table.Find(key)); }
        void Read(std::string_view text, const std::string& file, Problems& problems) override {
            OrderedMap<std::string, T> records;
            ReadRecords(text, file, TypeOf<OrderedMap<std::string, T>>(), &records, problems);
            for (auto& [key, record] : records) {
                if (Table.records.emplace(key, std::move(record)).second) {
                    this->FileOf[key] = file;
                } else {
                    problems.Add(file, LineOf(text, {key}), "'{}' is also in {}", key, this->FileOf[key]);
                }
            }
        }
        AssetTable<T> Table;
        Provide<const AssetTable<T>> Provider{Table};
    };
    static void ReadRecords(std::string_view text, std::string_view file, const Type& type, void* records,
                            Problems& problems);
    Class* FindClass(std::string_view name) const;
    // Returns nothing if no class has that name or base, and null if no record has that key.
    std::optional<const void*> FindRecord(std::string_view className, std::string_view key) const;
    std::vector<std::string_view> KeysOf(std::string_view className) const;

    std::vector<std::unique_ptr<Class>> classes;
    std::map<std::string, HasAsset, std::less<>> others;
    OrderedMap<std::string, std::shared_ptr<void>> choices;  // the Classes of each base, by its name
};

// Reads authored records. Each class has a folder of content, whose files hold records by their keys:
//
//     { "Ball": {"LocName": "Ball"}, "Key": {"LocName": "Key", "IsSpecialItem": true} }
//
// Features add their classes through app/startup/registry.h.
#pragma once

#include "app/assets/assets.h"
#include "base/containers/ordered_map.h"
#include "base/records/problems.h"
#include "base/records/type.h"

#include <functional>
#include <memory>
#include <vector>

template <class T>
const Type& TypeOf();  // fields.h

// The line on which the last of these names stands, each looked for behind the one before; 0 where it does not.
int LineOf(std::string_view text, std::initializer_list<std::string_view> names);

class AssetFiles {
public:
    template <class T>
    void Add(std::string folder) {
        classes.push_back(std::make_unique<ClassOf<T>>(std::move(folder)));
    }

    // Pictures, sounds and the like, whose references hold a key only. Where the game knows how to ask for them, for a
    // check of the content, missing ones are told too.
    using HasAsset = std::function<bool(std::string_view key)>;
    void CheckWith(std::string className, HasAsset has) { others[std::move(className)] = std::move(has); }

    // All *.json of each class, also in deeper folders, from all these folders of content: what is authored and what
    // the build made. Then every reference is pointed at what it names; one that names nothing is told and left out.
    void Read(const std::vector<std::string>& contents, Problems& problems);

    // Points the references of a record that is no asset itself: a configuration.
    void Link(const Type& type, void* record, const std::string& file, Problems& problems,
              std::string_view key = {}) const;

    // For checks.
    struct Record {
        std::string_view Key;
        const Type& Type;
        void* Value;
        const std::string& File;
    };
    void ForEach(const std::function<void(const Record&)>& visit) const;
    bool Knows(std::string_view className) const { return FindClass(className); }

private:
    struct Class {
        Class(std::string folder, const Type& type) : Folder(std::move(folder)), RecordType(type) {}
        virtual ~Class() = default;
        virtual void* Find(std::string_view key) = 0;
        virtual void Read(std::string_view text, const std::string& file, Problems& problems) = 0;

        const std::string Folder;
        const Type& RecordType;
        OrderedMap<std::string, std::string> FileOf;  // by key
    };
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
        Provide<const AssetTable<T>> Here{Table};
    };
    static void ReadRecords(std::string_view text, std::string_view file, const Type& type, void* records,
                            Problems& problems);
    Class* FindClass(std::string_view name) const;

    std::vector<std::unique_ptr<Class>> classes;
    std::map<std::string, HasAsset, std::less<>> others;
};

// Reads authored records. Each class has a folder of content, whose files hold records by their keys:
//
//     { "Ball": {"LocName": "Ball"}, "Key": {"LocName": "Key", "IsSpecialItem": true} }
//
// src/content.cpp lists the classes.
#pragma once

#include "app/assets/assets.h"
#include "base/ordered_map.h"
#include "base/problems.h"
#include "base/type.h"

#include <memory>
#include <vector>

template <class T>
const Type& TypeOf();  // fields.h

class AssetFiles {
public:
    template <class T>
    void Add(std::string folder) {
        classes.push_back(std::make_unique<ClassOf<T>>(std::move(folder)));
    }

    // All *.json of each class, also in deeper folders.
    void Read(const std::string& content, Problems& problems);

private:
    struct Class {
        explicit Class(std::string folder) : Folder(std::move(folder)) {}
        virtual ~Class() = default;
        virtual void Read(std::string_view text, std::string_view file, Problems& problems) = 0;

        const std::string Folder;
    };
    template <class T>
    struct ClassOf : Class {
        using Class::Class;
        void Read(std::string_view text, std::string_view file, Problems& problems) override {
            OrderedMap<std::string, T> records;
            ReadRecords(text, file, TypeOf<OrderedMap<std::string, T>>(), &records, problems);
            for (auto& [key, record] : records) {
                if (!Table.Add(key, std::move(record))) problems.Add(file, 0, "'{}' is there already", key);
            }
        }
        AssetTable<T> Table;
        Provide<const AssetTable<T>> Here{Table};
    };
    static void ReadRecords(std::string_view text, std::string_view file, const Type& type, void* records,
                            Problems& problems);

    std::vector<std::unique_ptr<Class>> classes;
};

// A polymorphic record, such as a condition or a reward. Its JSON names the class:
// {"Class":"LevelCondition","Level":5}. The possible classes are registered at startup:
//
//     Classes<Condition> conditions;
//     conditions.Add<LevelCondition>();
//     Provide<Classes<Condition>> here{conditions};
#pragma once

#include "base/core/error.h"
#include "base/records/type.h"

#include <memory>

template <class T>
const Type& TypeOf();  // fields.h

// Copies share the record, which is immutable once it has been read.
template <class Base>
class Choice {
public:
    Choice() = default;
    template <class C>
    explicit Choice(std::shared_ptr<C> made) : record(made.get()), type(&TypeOf<C>()), base(std::move(made)) {}

    explicit operator bool() const { return base != nullptr; }
    const Base* operator->() const { return &**this; }
    const Base& operator*() const {
        if (!base) Fail("nothing was chosen");  // for example, the content named an unknown class
        return *base;
    }

    const Type* Class() const { return type; }  // null if empty
    void* Record() const { return record; }     // points to an object of Class()

private:
    void* record = nullptr;
    const Type* type = nullptr;
    std::shared_ptr<const Base> base;
};

template <class Base>
class Classes {
public:
    template <class C>
    void Add() {
        rows.push_back({&TypeOf<C>, [] { return Choice<Base>(std::make_shared<C>()); }});
    }

    // Returns an empty Choice if no class has that name.
    Choice<Base> Make(std::string_view name) const {
        for (const Row& row : rows) {
            if (row.ClassType().Name == name) return row.Make();
        }
        return {};
    }
    std::vector<std::string_view> Names() const {
        std::vector<std::string_view> names;
        for (const Row& row : rows) names.push_back(row.ClassType().Name);
        return names;
    }

private:
    struct Row {
        const Type& (*ClassType)();
        Choice<Base> (*Make)();
    };
    std::vector<Row> rows;
};

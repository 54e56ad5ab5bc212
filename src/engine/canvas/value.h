// Data binding. A view class exposes values, lists, widgets and operations to its template by name.
//
//     struct NextAreaPopup : View {
//         Value<std::string> Picture;
//         Value<int> Amount;  // Amount = 2; shows it
//         void Claim();
//         void Describe(Names& names) override {
//             names("Picture", Picture)("Amount", Amount)("Claim", &NextAreaPopup::Claim);
//         }
//     };
#pragma once

#include <concepts>
#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

#include "base/core/clock.h"
#include "base/core/enums.h"
#include "engine/canvas/language/view_class.h"
#include "engine/canvas/widget.h"

struct Type;

// A type-erased bound value. DataType::Nothing means unset: unlike 0 or "", it is not displayed.
struct BoundValue {
    enum class DataType : std::uint8_t { Nothing, Bool, Integer, Number, Text, TimeSpan };

    DataType Type = DataType::Nothing;
    std::int64_t Integer = 0;  // also for Bool, and the ticks of a time span
    double Number = 0;
    std::string Text = {};  // also the name of an enumeration's value

    bool IsTrue() const;  // set and neither 0, "" nor false
    friend bool operator==(const BoundValue&, const BoundValue&) = default;
};

template <class T>
BoundValue ToBoundValue(const T& value) {
    if constexpr (std::same_as<T, bool>) {
        return {.Type = BoundValue::DataType::Bool, .Integer = value};
    } else if constexpr (std::same_as<T, TimeSpan>) {
        return {.Type = BoundValue::DataType::TimeSpan, .Integer = value.count()};
    } else if constexpr (std::is_enum_v<T>) {
        return {.Type = BoundValue::DataType::Integer,
                .Integer = static_cast<std::int64_t>(value),
                .Text = std::string(NameOf(value))};
    } else if constexpr (std::integral<T>) {
        return {.Type = BoundValue::DataType::Integer, .Integer = static_cast<std::int64_t>(value)};
    } else if constexpr (std::floating_point<T>) {
        return {.Type = BoundValue::DataType::Number, .Number = value};
    } else {
        return {.Type = BoundValue::DataType::Text, .Text = std::string(value)};
    }
}

class ValueBase {
public:
    ValueBase() = default;
    ValueBase(const ValueBase&) = delete;
    ValueBase& operator=(const ValueBase&) = delete;

protected:
    void Send(BoundValue value);

private:
    friend class View;
    friend struct canvas::Instance;
    virtual void Receive(const BoundValue&) {}  // receives the player's input from a switch, slider or text field
    virtual BoundValue Read() const = 0;

    canvas::Instance* instance = nullptr;
    std::uint16_t slot = 0;
};

template <class T>
class Value final : public ValueBase {
public:
    Value() = default;
    explicit Value(T first) : value(std::move(first)), set(true) {}

    Value& operator=(T next) {
        if (set && value == next) return *this;
        value = std::move(next);
        set = true;
        Send(ToBoundValue(value));
        return *this;
    }
    Value& operator+=(const T& more) { return *this = static_cast<T>(value + more); }
    operator const T&() const { return value; }
    const T& operator*() const { return value; }
    const T* operator->() const { return &value; }

private:
    BoundValue Read() const override { return set ? ToBoundValue(value) : BoundValue{}; }
    void Receive(const BoundValue& from) override {
        if constexpr (std::same_as<T, std::string>) {
            value = from.Text;
        } else if constexpr (std::is_arithmetic_v<T> || std::is_enum_v<T>) {
            value =
                from.Type == BoundValue::DataType::Number ? static_cast<T>(from.Number) : static_cast<T>(from.Integer);
        }
        set = true;
    }

    T value{};
    bool set = false;
};

// A bound list. Rows.Show(records) creates or reuses one row per record and binds the record's fields to it.
class ListBase {
public:
    ListBase() = default;
    ListBase(const ListBase&) = delete;
    ListBase& operator=(const ListBase&) = delete;

    int Count() const;
    Widget Row(int index) const;
    void Clear() { Fill(0, nullptr); }

    // Reads a field of a row's record into `value`. Returns false if there is no such field.
    using Reader = std::function<bool(int row, std::string_view field, BoundValue& value)>;

protected:
    void Fill(int count, Reader read);

private:
    friend class canvas::Runtime;
    friend struct canvas::Instance;
    Widget list;
    int count = 0;
    Reader reader;  // kept to refill the rows after a template reload
};

bool ReadField(const Type& type, const void* record, std::string_view field, BoundValue& value);

template <class T>
const Type& TypeOf();  // code that calls List::Show must include base/records/fields.h

template <class Record>
class List : public ListBase {
public:
    void Show(std::vector<Record> next) {
        records = std::move(next);
        Fill(static_cast<int>(records.size()), [this](int row, std::string_view field, BoundValue& value) {
            return ReadField(TypeOf<Record>(), &records[static_cast<std::size_t>(row)], field, value);
        });
    }
    // The record of a row. In an operation, use Rows[act.Row].
    const Record& operator[](int row) const { return records.at(static_cast<std::size_t>(row)); }

private:
    std::vector<Record> records;
};

// The visitor passed to View::Describe. At load, the names are checked against the template in both directions.
class Names {
public:
    virtual ~Names() = default;

    Names& operator()(std::string_view name, ValueBase& value) {
        AddValue(name, value);
        return *this;
    }
    Names& operator()(std::string_view name, ListBase& list) {
        AddList(name, list);
        return *this;
    }
    Names& operator()(std::string_view name, Widget& widget) {
        AddWidget(name, widget);
        return *this;
    }

    // An operation may take an Act, which has details such as the list row or the new state of a switch.
    template <class C>
    Names& operator()(std::string_view name, void (C::*run)()) {
        AddOperation(name, [run](View& view, const Act&) { (static_cast<C&>(view).*run)(); });
        return *this;
    }
    template <class C>
    Names& operator()(std::string_view name, void (C::*run)(const Act&)) {
        AddOperation(name, [run](View& view, const Act& act) { (static_cast<C&>(view).*run)(act); });
        return *this;
    }
    Names& operator()(std::string_view name, void (*run)()) {
        AddOperation(name, [run](View&, const Act&) { run(); });
        return *this;
    }

protected:
    virtual void AddValue(std::string_view name, ValueBase& value) = 0;
    virtual void AddList(std::string_view name, ListBase& list) = 0;
    virtual void AddWidget(std::string_view name, Widget& widget) = 0;
    virtual void AddOperation(std::string_view name, canvas::Operation run) = 0;
};

// What the player did with a widget.
struct Act {
    ::Widget Widget;
    int Row = -1;  // its row in the innermost enclosing list
    bool IsOn = false;
    float Number = 0;
    std::string_view Text;
};

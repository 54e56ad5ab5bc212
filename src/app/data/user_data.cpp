#include "app/data/user_data.h"

#include <fmt/format.h>

#include "engine/store/store.h"
#include "engine/store/values.h"

namespace {

// Writes a float of 100000 in full, so that an integer can be read from it. ToText writes 1e+05.
std::string AsText(const StoreValue& value) {
    return std::visit([](const auto& content) { return fmt::format("{}", content); }, value);
}

// An earlier version may have saved the value as another type. Returns whether its text has taken its place.
template <class T>
bool UseTextUnless(Store& store, std::string_view key) {
    const StoreValue& value = store.All().find(key)->second;
    if (std::holds_alternative<T>(value)) return false;
    store.SetText(key, AsText(value));
    return true;
}

// A value that does not fit reads as missing, and the next write would replace it unnoticed.
template <class T>
void Convert(Store& store, std::string_view key, void (Store::*set)(std::string_view, T), const char* reason) {
    if (!UseTextUnless<T>(store, key)) return;
    if (T number = 0; ReadNumber(store, key, number)) return (store.*set)(key, number);
    KeepAside(store, key, store.GetText(key), reason);
}

}  // namespace

bool UserData::Has(std::string_view key) const { return store.Has(key); }

int UserData::GetInt(std::string_view key, int missing) {
    if (!store.Has(key)) store.SetInt(key, missing);
    Convert(store, key, &Store::SetInt, "it is not an integer");
    return store.GetInt(key, missing);
}

float UserData::GetFloat(std::string_view key, float missing) {
    if (!store.Has(key)) store.SetFloat(key, missing);
    Convert(store, key, &Store::SetFloat, "it is not a float");
    return store.GetFloat(key, missing);
}

std::string UserData::GetText(std::string_view key, std::string_view missing) {
    if (!store.Has(key)) store.SetText(key, missing);
    UseTextUnless<std::string>(store, key);
    return store.GetText(key, missing);
}

void UserData::SetInt(std::string_view key, int value) { store.SetInt(key, value); }
void UserData::SetFloat(std::string_view key, float value) { store.SetFloat(key, value); }
void UserData::SetText(std::string_view key, std::string_view value) { store.SetText(key, value); }
void UserData::Delete(std::string_view key) { store.Delete(key); }

void UserData::Load() {
    isLoaded = true;
    loaded.Raise();
}

void UserData::WhenLoaded(Scope& scope, std::function<void()> read) {
    if (isLoaded) read();
    loaded.Connect(scope, std::move(read));
}

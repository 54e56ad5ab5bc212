// A key-value interface for integers, floats and strings. Store implements it, and so does the player's data. values.h
// adds flags, times and records on top.
#pragma once

#include <string>
#include <string_view>

class KeyValues {
public:
    virtual ~KeyValues() = default;

    virtual bool Has(std::string_view key) const = 0;  // of any type

    // What was stored as another type counts as missing.
    virtual int GetInt(std::string_view key, int missing = 0) = 0;
    virtual float GetFloat(std::string_view key, float missing = 0) = 0;
    virtual std::string GetText(std::string_view key, std::string_view missing = {}) = 0;

    virtual void SetInt(std::string_view key, int value) = 0;
    virtual void SetFloat(std::string_view key, float value) = 0;
    virtual void SetText(std::string_view key, std::string_view value) = 0;

    virtual void Delete(std::string_view key) = 0;
};

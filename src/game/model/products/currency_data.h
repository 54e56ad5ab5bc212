// A currency with a balance of its own, such as the coins, and how its amounts are rounded and written.
#pragma once

#include <span>
#include <string>

#include "base/records/asset_ref.h"

struct Picture;

enum class CurrencyKind { WholeNumber, Fractional, TimeBased };
enum class TimeCurrencyUnit { Milliseconds, Seconds, Minutes, Hours, Days };

struct CurrencyType {
    CurrencyKind Kind = CurrencyKind::WholeNumber;
    bool UseLargeNumberFormat = true;                       // "1.23k" above 999; never for a time
    int Decimals = 0;                                       // 0 to 15; ignored for whole numbers
    TimeCurrencyUnit TimeUnit = TimeCurrencyUnit::Minutes;  // what an amount of 1 means for a time

    double Round(double amount) const;  // ties go to the even neighbour
    std::string FormatCurrencyAmount(double amount) const;
};

struct CurrencyData {
    std::string Id;                    // currencies with the same id share one balance
    std::string TrackingName;          // the analytics parameter "currency_type"
    std::string TrackingUserProperty;  // the user property that mirrors the balance; may be empty
    std::string DisplayName;
    AssetRef<Picture> IconSprite, FlyingCurrencySprite;
    double InitialBalance = 0;
    ::CurrencyType CurrencyType;

    double Round(double amount) const { return CurrencyType.Round(amount); }
    std::string FormatCurrencyAmount(double amount) const { return CurrencyType.FormatCurrencyAmount(amount); }
    const std::string& GetFlyingCurrencySprite() const {
        return (FlyingCurrencySprite ? FlyingCurrencySprite : IconSprite).Key;
    }
};

inline constexpr std::string_view LargeNumberUnits[] = {"", "k", "m", "b", "t"};

// "1.23k", "12.3m", "123b", and "aa", "ab" ... after the trillions.
std::string ToLargeNumberString(double value, std::span<const std::string_view> thousandUnits = LargeNumberUnits);

// For a whole number of any size, given by its digits and sign. It shows whole units: "12345" gives "12.00k".
std::string ToLargeNumberString(std::string_view wholeNumber,
                                std::span<const std::string_view> thousandUnits = LargeNumberUnits, int decimals = 2);

// The amount as views show it: like FormatCurrencyAmount, but a plain whole number has its digits grouped.
std::string DisplayedAmount(const CurrencyData& currency, double amount);

template <class F>
void Fields(F& f, CurrencyType& t) {
    f("Kind", t.Kind);
    f("UseLargeNumberFormat", t.UseLargeNumberFormat);
    f("Decimals", t.Decimals);
    f("TimeUnit", t.TimeUnit);
}
template <class F>
void Fields(F& f, CurrencyData& c) {
    f("Id", c.Id);
    f("TrackingName", c.TrackingName);
    f("TrackingUserProperty", c.TrackingUserProperty);
    f("DisplayName", c.DisplayName);
    f("IconSprite", c.IconSprite);
    f("FlyingCurrencySprite", c.FlyingCurrencySprite);
    f("InitialBalance", c.InitialBalance);
    f("CurrencyType", c.CurrencyType);
}

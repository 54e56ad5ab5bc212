// Localization. Templates name texts by key and update automatically when the language changes. Code calls
//
//   Localized("Timeout.Found", {{"found", "3"}, {"total", "12"}})
//
// In a template, ${found} is replaced by the value Found of its view class.
#pragma once

#include <cstddef>
#include <initializer_list>
#include <string>
#include <string_view>
#include <utility>

#include "base/tasks/signal.h"
#include "ecs/row.h"
#include "engine/canvas/language/texts.h"
#include "ui/texts/text_table.h"

class Loading;

// The texts of one language, falling back to "base" for missing keys.
class Localization : public Texts {
public:
    Localization(TextTable base, TextTable own) : base(std::move(base)), own(std::move(own)) {}

    const std::string* Find(std::string_view key) const override;
    std::string All() const;  // one after the other
    void UseWordsForMouse();

private:
    TextTable base, own;
};

struct LocalizationRecord {
    static constexpr ecs::Row Row{
        .Context = In::App, .Name = "Localization", .Unique = true, .Events = {{On::Added, 5}}};
    const Localization* Value = nullptr;
};

// Created before the loaders run, so that the first frame is already in the device's language.
class LocalizationService {
public:
    LocalizationService();
    ~LocalizationService();
    LocalizationService(const LocalizationService&) = delete;
    LocalizationService& operator=(const LocalizationService&) = delete;

    // Takes a name such as "German"; a language without a table falls back to "base". A picture set such as
    // "interface-German" overrides pictures that contain words.
    //
    // Two pseudo-languages help to test layouts: "double-length" repeats every text, and "keys" shows the keys.
    void SetLanguage(std::string_view name);
    const std::string& Language() const { return language; }
    const Localization& Texts() const { return texts; }

    void Announce() const;  // publishes the LocalizationRecord

private:
    void ShowTexts();
    void ShowPictures(const std::string& set);

    std::string language, pictures;  // pictures: the language's own set, or none
    Localization texts{{}, {}};
    Connection mouseFound;
};

void InitLocalization(Loading& loading);

// The language `steps` places after the current one among those that have texts, wrapping around. Returns "base" if the
// current language has no texts.
std::string LanguageBeside(std::ptrdiff_t steps);

// Returns the key itself if no table has it.
std::string Localized(std::string_view key,
                      std::initializer_list<std::pair<std::string_view, std::string_view>> values = {});

// The player's language. Templates show texts by their keys and follow by themselves when it changes; code that needs
// one asks
//
//     Localized("Trovara.AdBreak.XItemsLeftArea", {{"itemsLeft", "3"}, {"zone", area}})
//
// In a template ${itemsLeft} stands for the value ItemsLeft of its class.
#pragma once

#include <cstddef>
#include <initializer_list>
#include <string>
#include <string_view>
#include <utility>

#include "ecs/row.h"
#include "engine/canvas/texts.h"
#include "ui/texts/text_table.h"

class Loading;

// What the language's own table lacks stands in "base".
class Localization : public Texts {
public:
    Localization(TextTable base, TextTable own) : base(std::move(base)), own(std::move(own)) {}

    const std::string* Find(std::string_view key) const override;

private:
    TextTable base, own;
};

struct LocalizationRecord {
    static constexpr ecs::Row Row{
        .Context = In::App, .Name = "Localization", .Unique = true, .Events = {{On::Added, 5}}};
    const Localization* Value = nullptr;
};

// Made beside main, so that the first picture already speaks the phone's language.
class LocalizationService {
public:
    LocalizationService();
    ~LocalizationService();
    LocalizationService(const LocalizationService&) = delete;
    LocalizationService& operator=(const LocalizationService&) = delete;

    // "German"; one without a table speaks as "base" does. Pictures with words in them may have a set of their own for
    // a language, "interface-German", which covers the usual ones.
    //
    // To try screens: "double-length" says everything twice, "keys" shows the keys.
    void SetLanguage(std::string_view name);
    const std::string& Language() const { return language; }
    const Localization& Texts() const { return texts; }

    void Announce() const;  // to the app's state

private:
    void ShowPictures(const std::string& set);

    std::string language, pictures;  // pictures: the language's own set, or none
    Localization texts{{}, {}};
};

void InitLocalization(Loading& loading);

// So many steps away from the player's among those that have texts, round and round. "base" where the player's has
// none.
std::string LanguageBeside(std::ptrdiff_t steps);

// A key that no table has is its own text.
std::string Localized(std::string_view key,
                      std::initializer_list<std::pair<std::string_view, std::string_view>> values = {});

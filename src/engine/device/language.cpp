/*
 * Finds the language of a locale by going through a fixed table of prefixes from top to bottom. A
 * row matches either the bare language code or, where the row also names a region, the start of
 * the whole locale. What no row matches becomes Unknown.
 */
#include "engine/device/language.h"

namespace {

struct LanguageRow {
    std::string_view Locale;  // a prefix; the first matching row wins
    ::Language Language;
};

// Rows with a region must stay above the bare row of their language: were "zh" first, "zh_TW"
// would end there as simplified.
constexpr LanguageRow LanguageRows[] = {
    {"af", Language::Afrikaans},
    {"ar", Language::Arabic},
    {"eu", Language::Basque},
    {"be", Language::Belarusian},
    {"bg", Language::Bulgarian},
    {"ca", Language::Catalan},
    {"cs", Language::Czech},
    {"da", Language::Danish},
    {"nl", Language::Dutch},
    {"en", Language::English},
    {"et", Language::Estonian},
    {"fo", Language::Faroese},
    {"fi", Language::Finnish},
    {"fr", Language::French},
    {"de", Language::German},
    {"el", Language::Greek},
    {"he", Language::Hebrew},
    {"hu", Language::Hungarian},
    {"is", Language::Icelandic},
    {"id", Language::Indonesian},
    {"it", Language::Italian},
    {"ja", Language::Japanese},
    {"ko", Language::Korean},
    {"lv", Language::Latvian},
    {"lt", Language::Lithuanian},
    {"nb", Language::Norwegian},
    {"nn", Language::Norwegian},
    {"no", Language::Norwegian},
    {"pl", Language::Polish},
    {"pt", Language::Portuguese},
    {"ro", Language::Romanian},
    {"ru", Language::Russian},
    {"bs", Language::SerboCroatian},
    {"hr", Language::SerboCroatian},
    {"sr", Language::SerboCroatian},
    {"sk", Language::Slovak},
    {"sl", Language::Slovenian},
    {"es", Language::Spanish},
    {"sv", Language::Swedish},
    {"th", Language::Thai},
    {"tr", Language::Turkish},
    {"uk", Language::Ukrainian},
    {"vi", Language::Vietnamese},
    {"zh_TW", Language::ChineseTraditional},
    {"zh_HK", Language::ChineseTraditional},
    {"zh_MO", Language::ChineseTraditional},
    {"zh", Language::ChineseSimplified},
    {"hi", Language::Hindi},
};

}  // namespace

Language LanguageOf(std::string_view locale) {
    // Without a separator the whole text is the code.
    const std::string_view code = locale.substr(0, locale.find_first_of("_.@"));
    for (const LanguageRow& row : LanguageRows) {
        // "zh_TW.UTF-8" has the code "zh" and matches the longer row "zh_TW". The code must match
        // a short row exactly, so "fil_PH" is not taken for Finnish "fi".
        if (row.Locale == code || (row.Locale.size() > code.size() && locale.starts_with(row.Locale)))
            return row.Language;
    }
    return Language::Unknown;
}

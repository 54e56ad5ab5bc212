/*
 * Loads the texts and pictures of a language and hands them to the rest of the app. SetLanguage
 * reads the tables, then shows them in the interface, and Announce tells the fonts and the
 * AppContext about them. The interface and the published record both point at the service's own
 * texts, which are replaced in place. Localized is the way for code to get a text, and it works
 * without a service too.
 */
#include "ui/texts/localization.h"

#include <algorithm>

#include "base/core/enums.h"
#include "base/core/log.h"
#include "base/records/problems.h"
#include "base/text/text.h"
#include "ecs/contexts.h"
#include "engine/canvas/interface.h"
#include "engine/canvas/tree/theme.h"
#include "engine/device/device.h"
#include "engine/draw/picture.h"
#include "engine/frame/folders.h"
#include "engine/input/input.h"
#include "engine/store/store.h"
#include "engine/text/text.h"
#include "ui/themes/themes.h"

static Logger logger{"Texts"};

// The result points into a table, so it must not be kept across a change of language. An empty
// text in the own table counts as found.
const std::string* Localization::Find(std::string_view key) const {
    const std::string* found = own.Find(key);
    return found ? found : base.Find(key);
}

std::string Localization::All() const {
    std::string all;
    // Find cannot return null here, since the keys are those of base.
    for (const std::string_view key : base.Keys()) all += *Find(key);
    return all;
}

void Localization::UseWordsForMouse() {
    base.UseWordsForMouse();
    own.UseWordsForMouse();
}

// A language for testing layouts, which shows each text twice or its key.
static TextTable PseudoLanguage(const TextTable& base, bool showsKeys) {
    std::string lines;
    for (const std::string_view key : base.Keys()) {
        std::string value;
        for (const char c : showsKeys ? std::string(key) : *base.Find(key)) {
            // Read takes one entry from a line, so a line break in a text has to be escaped again.
            value += c == '\n' ? "\\n" : std::string(1, c);
        }
        lines += fmt::format("{} = {}\n", key, showsKeys ? value : value + " " + value);
    }
    TextTable table;
    Problems none;
    table.Read(lines, "", none);
    return table;
}

LocalizationService::LocalizationService() {
    SetLanguage(NameOf(The<Device>().Speaks()));
    mouseFound = The<Input>().MouseFound.Connect([this] { ShowTexts(); });
}

LocalizationService::~LocalizationService() {
    // The interface has a pointer to the texts, which end with this object.
    The<Interface>().SetTexts(nullptr);
    ShowPictures("");
}

void LocalizationService::SetLanguage(std::string_view name) {
    language = name;
    The<Store>().SetText("Fendral.Localization.Language", language);

    const Folders& folders = The<const Folders>();
    const std::vector<std::string> contents{folders.Content, folders.Generated / "records"};
    Problems problems;
    // Base comes first because the pseudo-languages are made from it.
    TextTable base = ReadTextTable(contents, "base", problems);
    const bool showsKeys = language == "keys";
    TextTable own = showsKeys || language == "double-length" ? PseudoLanguage(base, showsKeys)
                                                             : ReadTextTable(contents, language, problems);
    texts = {std::move(base), std::move(own)};
    for (const std::string& line : problems.Lines()) logger.Error("{}", line);

    ShowPictures("interface-" + language);
    ShowTexts();
    // Without an AppContext there is nowhere to publish yet; InitLocalization makes up for it when
    // the loaders run.
    if (Maybe<AppContext>()) Announce();
}

void LocalizationService::ShowTexts() {
    // Needed after each load, because fresh tables have the words for touch again.
    if (The<Input>().HasMouse()) texts.UseWordsForMouse();
    The<Interface>().SetTexts(&texts);
}

void LocalizationService::ShowPictures(const std::string& set) {
    Pictures& all = The<Pictures>();
    // The new set is opened before the old one is unloaded. A set that does not exist or fails to
    // open leaves the name empty, so there is nothing to unload later.
    const std::string before = std::exchange(pictures, all.HasSet(set) && all.Open(set) ? set : "");
    if (!before.empty()) all.Unload(before);
}

void LocalizationService::Announce() const {
    UseFontFor(language);
    const Theme::Data& theme = The<Interface>().CurrentTheme().Values();
    std::set<int> weights;
    for (const auto& [name, letters] : theme.FontStyles) weights.insert(letters.Weight);
    const std::string_view digits = "0123456789";  // the texts lack some, because the game formats most numbers itself
    The<Fonts>().Expect(fmt::format("{}{}", texts.All(), digits), theme.Font, weights);
    // The pointer is the same as before, but replacing the record tells its listeners that the
    // texts behind it are new.
    The<AppContext>().Replace(LocalizationRecord{&texts});
}

void InitLocalization(Loading&) { The<LocalizationService>().Announce(); }

std::string Localized(std::string_view key,
                      std::initializer_list<std::pair<std::string_view, std::string_view>> values) {
    const LocalizationService* service = Maybe<LocalizationService>();
    const std::string* found = service ? service->Texts().Find(key) : nullptr;
    std::string text(found ? *found : key);
    // Fills the first place of each name only; a second ${level} in the same text stays as it is.
    for (const auto& [name, value] : values) text = ReplaceFirst(text, fmt::format("${{{}}}", name), value);
    return text;
}

std::string LanguageBeside(std::ptrdiff_t steps) {
    const std::vector<std::string> all = TextLanguages(The<const Folders>().Content);
    const auto now = std::ranges::find(all, The<LocalizationService>().Language());
    if (now == all.end()) return "base";
    const auto count = std::ssize(all);
    // Adding the count keeps the sum from going below zero: one step back from the first of 3
    // gives (0 - 1 + 3) % 3 = 2. Steps must not be less than minus the count.
    return all[static_cast<std::size_t>((now - all.begin() + steps + count) % count)];
}

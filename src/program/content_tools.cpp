/*
 * Checks the authored content and prints configurations; both return 0 when no mistake was found
 * and 1 otherwise. CheckContent first makes sure that the files are proper text and JSON, then
 * loads things, views, records and texts, and runs the checks over them. Mistakes gather in one
 * Problems object that is handed from step to step, so a later step can see whether an earlier one
 * has complained. Before printing, AtItsSource points mistakes in generated records to the source
 * that an author edits. PrintConfigs uses the same Authored lists and ReadContent, but adds no
 * checks of its own.
 */
#include "program/content_tools.h"

#include <set>

#include "app/assets/asset_files.h"
#include "app/config/config.h"
#include "app/config/config_catalog.h"
#include "app/config/loaders.h"
#include "app/config/remote_values.h"
#include "base/core/enums.h"
#include "base/files/files.h"
#include "base/records/json.h"
#include "base/text/lines.h"
#include "engine/canvas/checker.h"
#include "engine/canvas/interface.h"
#include "engine/device/language.h"
#include "engine/draw/atlas_format.h"
#include "engine/draw/picture.h"
#include "engine/frame/engine.h"
#include "engine/network/encoding.h"
#include "engine/scene/templates.h"
#include "engine/sound/audio.h"
#include "game/boosters/hidden_coins/hidden_coins.h"
#include "game/boosters/lantern/lantern_feature.h"
#include "game/boosters/pickups/spawners.h"
#include "game/economy/chests/progress_chest.h"
#include "game/economy/offers/helper_currency_offers.h"
#include "game/economy/starting_inventory/default_inventory.h"
#include "game/economy/store/product_check.h"
#include "game/liveops/calendar/calendar.h"
#include "game/liveops/collections/collections.h"
#include "game/liveops/daily_bonus/daily_bonus.h"
#include "game/liveops/daily_collections/daily_collections.h"
#include "game/liveops/events/event_check.h"
#include "game/liveops/farm_pass/farm_pass_config.h"
#include "game/liveops/hunt_race/register.h"
#include "game/liveops/skelvar_fest/fest_feature.h"
#include "game/liveops/welcome_back/welcome_back.h"
#include "game/map/loading/essential_content.h"
#include "game/map/taps/tap_check.h"
#include "game/model/check/content_check.h"
#include "game/model/check/value_check.h"
#include "game/model/worlds/design_files.h"
#include "game/modes/hunt_frenzy/register.h"
#include "game/modes/journey/journey_check.h"
#include "game/modes/jumble/register.h"
#include "game/modes/profile/register.h"
#include "game/modes/pvp/register.h"
#include "game/modes/wanted/wanted.h"
#include "program/lists.h"
#include "ui/queue/popup_queue.h"
#include "ui/texts/localization.h"
#include "ui/texts/text_table.h"
#include "ui/views/asset_replacement.h"

namespace {

// The constructor just registers the classes of assets and configurations. Their files are read
// later by ReadContent, so CheckContent can still add its tests for keys in between.
struct Authored {
    AssetFiles Assets;
    Provided<ConfigCatalog> Configs;  // provided, because a record may follow a field of a configuration

    Authored() {
        AddAllAssets(Assets);
        AddAllConfigs(Configs);
    }
};

// Reports where an authored file is no JSON or no UTF-8, or has a name twice. Records that refer to those in such a
// file would look wrong too, so these mistakes are reported first and alone.
void CheckFiles(const std::filesystem::path& content, Problems& problems) {
    // A directory is iterated in no specified order; the set sorts the paths, so that the same
    // mistakes are reported in the same order on every run.
    std::set<std::filesystem::path> files;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(content)) {
        if (entry.path().extension() == ".json" || entry.path().extension() == ".txt") files.insert(entry.path());
    }
    for (const std::string file : files) {
        // A file that can't be read counts as empty text here.
        const std::string text = ReadFile(file).value_or("");
        // ValidUtf8 returns the text unchanged if its encoding is right. Otherwise the first place
        // where the two differ is the wrong letter, and counting lines up to it gives the line to
        // report.
        if (const std::string valid = ValidUtf8(text); valid != text) {
            const auto letter = std::ranges::mismatch(text, valid).in1 - text.begin();
            problems.Add(file, LineNumber(text, static_cast<std::size_t>(letter)),
                         "save this file as UTF-8; a letter here has another encoding");
        }
        if (file.ends_with(".json")) CheckJson(text, file, problems);
    }
}

// Reports files that nothing reads because their folder or name is misspelt.
void CheckPlaces(const AssetFiles& assets, const ConfigCatalog& configs, const std::filesystem::path& content,
                 Problems& problems) {
    // Folders in which a file is accepted whatever its name, if no asset class reads it.
    constexpr std::string_view Others[] = {"effects", "gallery",   "interface", "level-designs",
                                           "players", "publisher", "things"};
    const std::vector<std::string_view> names = configs.Names();
    for (const auto& entry : std::filesystem::recursive_directory_iterator(content)) {
        // The path within content decides: config/App.json has the folder "config" and the name
        // "App", which must be among the names of the configurations. A file that lies directly in
        // content has its own file name as its folder.
        const std::filesystem::path file = entry.path().lexically_relative(content);
        const std::string folder = *file.begin(), name = file.stem();
        // Hidden files and the backups of text editors, whose names end in ~, may lie anywhere.
        if (entry.is_directory() || name.starts_with('.') || file.string().ends_with('~')) continue;
        const bool isRead = folder == "config" ? std::ranges::find(names, name) != names.end()
                            : folder == "texts"
                                ? file.extension() == ".txt"
                                : assets.Reads(file) || std::ranges::find(Others, folder) != std::end(Others);
        // The line is 0 because the mistake is in the place of the file, not in its text.
        if (!isRead) problems.Add(entry.path().string(), 0, "nothing reads this file; are its name and folder right?");
    }
}

// The line on which a script or a deal first has the name, quoted or not; 0 if it has none.
int LineOfName(std::string_view text, std::string_view name) {
    // A hyphen belongs to a name, so searching "lamp" in "lamp-oil, 'lamp'" skips the match at 0
    // and finds the one at 11. For a match at 0, `at - 1` wraps to the largest number, which the
    // comparison with the size turns into "no letter before it". The cast is needed because
    // std::isalnum must not get a negative char.
    const auto isInName = [&](std::size_t at) {
        return at < text.size() && (std::isalnum(static_cast<unsigned char>(text[at])) || text[at] == '-');
    };
    std::size_t at = text.find(name);
    while (at != text.npos && (isInName(at - 1) || isInName(at + name.size()))) at = text.find(name, at + 1);
    return at == text.npos ? 0 : LineNumber(text, at);
}

// The last part of a message that stands in quotes behind `start`.
std::string LastQuoted(std::string_view message, std::string_view start = "") {
    // The last quote closes the last quoted part, so the search for an opening one starts just
    // before it. In "area 'farm' lacks 'barn'" this finds "barn", or "farm" if `start` is "area ".
    // A message without quotes gives an empty string.
    const std::size_t begin = message.rfind(fmt::format("{}'", start), message.rfind('\'') - 1);
    if (begin == message.npos) return {};
    const std::string_view quoted = message.substr(begin + start.size() + 1);
    return std::string(quoted.substr(0, quoted.find('\'')));
}

// Reports a mistake in a record that was made from the drawings where its author can mend it: in the deal, the list of
// the jumble's items or the area that it comes from, or else in the row of its map.
std::string AtItsSource(const std::string& problem, const Folders& folders) {
    // A problem reads "path.json:line: message". Cutting at ".json:" leaves the path without its
    // extension, so that its last part is the name of the record. Problems outside the generated
    // folder are returned as they are.
    const std::size_t end = problem.find(".json:");
    if (!problem.starts_with(folders.Generated.string()) || end == problem.npos) return problem;
    const std::filesystem::path made = problem.substr(0, end), art = folders.Content.parent_path() / "tools/art";
    // Searching from the extension on skips the line number in the generated file, which means
    // nothing in the source.
    const std::string message = problem.substr(problem.find(": ", end) + 2), name = made.filename();
    const bool isScenery = made.parent_path().parent_path().filename() == "scenery";

    // The first source that exists wins, from the most specific to the map list. A record of
    // scenery is named after its area; for others the area is the one that the message quotes
    // behind "area ".
    std::filesystem::path source = art / "deals" / (name + ".json");
    if (!exists(source)) source = art / (name + "-items.js");
    if (!exists(source)) source = art / "areas" / ((isScenery ? name : LastQuoted(message, "area ")) + ".js");
    if (!exists(source)) source = art / "maps.js";
    const std::optional<std::string> text = ReadFile(source);
    if (!text) return problem;
    const int line = LineOfName(*text, LastQuoted(message));
    return fmt::format("{}:{}: {}", source.string(), line > 0 ? line : std::max(1, LineOfName(*text, name)), message);
}

// The names of all pictures, read from the indices because the game never has all worlds open at once.
std::set<std::string, std::less<>> PictureNames(const std::filesystem::path& atlas, Problems& problems) {
    // With std::less<> the set can be searched by a string_view, without making a string for each
    // lookup.
    std::set<std::string, std::less<>> names;
    for (const auto& entry : std::filesystem::directory_iterator(atlas)) {
        const std::string file = entry.path();
        if (entry.path().extension() != ".json") continue;
        AtlasIndex index;
        // An index that can't be read or parsed is passed on as a problem instead of ending the
        // check.
        ReadJson(ReadFile(file).value_or(""), index, problems, {.File = file});
        for (AtlasPicture& picture : index.Pictures) names.insert(std::move(picture.Name));
    }
    return names;
}

// A replacement of another class would open, but nothing on it would work.
void CheckReplacements(const std::string& file, Problems& problems) {
    for (const auto& [name, set] : Config<AssetReplacementMainConfig>().AssetReplacementConfigs) {
        for (const auto& [replaced, by] : set.ReplacementResources) {
            // A replacement without a target has no class to compare.
            if (!by || The<Interface>().HaveSameClass(replaced, by.Key)) continue;
            // The file is read again just to find the line, which happens only for a mistake.
            problems.Add(file, LineOf(ReadFile(file).value_or(""), {name, replaced}),
                         "{}: '{}' does not have the class of '{}', which it replaces", name, by.Key, replaced);
        }
    }
}

// What each feature demands of its own settings and records.
void CheckFeatures(const AssetFiles& assets, const std::filesystem::path& content, Problems& problems) {
    // The paths are passed along so that a check can name the file at fault. CheckContent runs
    // this whole function as one step: if one of these checks throws, those below it don't run.
    const std::filesystem::path config = content / "config";
    CheckReplacements(config / "AssetReplacementMain.json", problems);
    CheckPopupQueue(config / "PopupQueue.json", problems);
    CheckLanternConfig(config / "TrovaraLanternBooster.json", problems);
    CheckProducts(assets, problems);
    CheckStoreLayouts(assets, problems);
    CheckNoAds(config / "Iap.json", problems);
    CheckHelperCurrencyOffers(config / "HelperCurrencyOffers.json", problems);
    CheckDefaultInventory(assets, problems);
    CheckProgressChests(assets, problems);
    CheckDailyGifts(assets, config / "Sponsorship.json", problems);
    CheckDailySets(assets, problems);
    CheckAlbum(assets, problems);
    CheckWanted(assets, config / "Wanted.json", config / "Sponsorship.json", problems);
    CheckCalendars(assets, problems);
    CheckWelcomeBack(config / "TrovaraWelcomeBack.json", problems);
    CheckProfileContent(content, problems);
    CheckPvpConfig(config / "TrovaraPvp.json", problems);
    CheckHuntFrenzy(config / "TrovaraHuntFrenzy.json", problems);
    CheckSpawnOrder(config / "TrovaraConsumablesCollectable.json", problems);
    CheckEvents(assets, config / "TrovaraEvents.json", problems);
    CheckBattlePass(Config<AuthoredFarmBattlePassConfig>(), config / "FarmBattlePass.json", problems);
    CheckSkelvarFestConfig(config / "SkelvarFest.json", problems);
    CheckHiddenCoins(config / "HiddenCoins.json", problems);
}

// The base texts, then the languages that phones speak. Reports the folders that belong to no language.
std::vector<std::string> CheckedLanguages(const std::filesystem::path& content, Problems& problems) {
    std::vector<std::string> languages = TextLanguages(content);
    // The base folder is accepted whatever its name; another one must match the name of a Language
    // value exactly.
    const auto isUnknown = [&](const std::string& name) {
        if (name == languages[0] || std::ranges::count(ValuesOf<Language>(), name, &EnumValue::Name) > 0) return false;
        problems.Add((content / "texts" / name).string(), 0,
                     "no phone speaks this language; src/engine/device/language.h names those that exist");
        return true;
    };
    // The predicate also reports, which works because std::erase_if calls it exactly once for each
    // element. It compares with languages[0] while elements are shifted; that one is never
    // removed, so it stays in place.
    std::erase_if(languages, isUnknown);
    return languages;
}

// Reads the texts of all languages, the base first, and compares the others with it.
std::vector<TextTable> ReadTexts(const Folders& folders, const std::vector<std::string>& languages,
                                 Problems& problems) {
    // Tables keep the order of `languages`: tables[i] belongs to languages[i], and tables[0] is
    // the base. CheckContent relies on this when it pairs them again.
    std::vector<TextTable> tables;
    for (const std::string& language : languages) {
        tables.push_back(ReadTextTable({folders.Content, folders.Generated / "records"}, language, problems));
    }
    // Starts at 1 because the base has nothing to be compared with.
    for (std::size_t i = 1; i < tables.size(); ++i) {
        tables[0].CheckTranslation(tables[i], folders.Content / "texts" / languages[i], problems);
    }
    return tables;
}

}  // namespace

// The order matters: files are checked before they are parsed, classes are registered before their
// files are read, and records are read before the checks that compare them.
int CheckContent(const Folders& folders) {
    const Engine engine({.Folders = folders, .Output = EngineOptions::OutputKind::Nothing, .Scripted = true});
    Problems problems;
    CheckFiles(folders.Content, problems);
    // These mistakes are in files of the content folder itself, so they are printed without
    // AtItsSource.
    if (problems.Any()) {
        std::printf("%s\n", problems.Text().c_str());
        return 1;
    }
    The<Pictures>().Open("interface");
    AddAllThings(The<Templates>());
    ReadThings(folders, problems);
    AddAllViews(The<Interface>());
    The<Interface>().Load(folders.Content / "interface");

    Authored authored;
    const auto pictures = PictureNames(folders.Generated / "atlas", problems);
    // Tells for four kinds of key whether what they name exists. The tests are set before
    // ReadContent reads the records. The first one refers to `pictures`, which must therefore live
    // as long as the tests are used.
    authored.Assets.CheckWith("Picture", [&](std::string_view key) { return pictures.contains(key); });
    authored.Assets.CheckWith("Object", [](std::string_view key) { return The<Templates>().Has(key); });
    authored.Assets.CheckWith("View", [](std::string_view key) { return The<Interface>().HasTemplate(key); });
    authored.Assets.CheckWith("AudioClip", [](std::string_view key) { return The<Audio>().Find(key) != nullptr; });
    ReadContent(folders, authored.Assets, authored.Configs, problems);
    const DesignFiles designs(authored.Assets, folders.LevelDesigns(), problems);
    // A mistake that has been reported, such as a misspelt name, may end a later check.
    const auto check = [&problems](auto run) {
        try {
            run();
        } catch (const std::exception& error) {
            // An exception is often just the result of a mistake that is already listed, so its
            // message is added only if there is no other. It is passed as an argument to "{}",
            // because braces in it would otherwise be taken for places to fill.
            if (!problems.Any()) problems.Add({}, 0, "{}", error.what());
        }
    };
    check([&] { CheckPlaces(authored.Assets, authored.Configs, folders.Content, problems); });
    check([&] { CheckFeatures(authored.Assets, folders.Content, problems); });

    const std::vector<std::string> languages = CheckedLanguages(folders.Content, problems);
    const std::vector<TextTable> tables = ReadTexts(folders, languages, problems);
    // As in the game, a text that a language lacks is the English one.
    std::vector<Localization> localizations;
    for (const TextTable& table : tables) localizations.emplace_back(tables[0], table);
    std::vector<CheckedLanguage> checked;
    // Stores pointers into `localizations`, so this needs a loop of its own after that vector is
    // full: adding to it could move its elements and leave the earlier pointers dangling.
    for (std::size_t i = 0; i < tables.size(); ++i) checked.push_back({languages[i], &localizations[i]});
    check([&] { CheckValues(authored.Assets, tables[0], problems); });
    check([&] { CheckHuntRace(folders.Content, tables[0], problems); });
    check([&] { CheckJumble(authored.Assets, folders.Content / "config/TrovaraJumble.json", checked, problems); });
    const MapTrials trials{.HasPicture = [&](std::string_view key) { return pictures.contains(key); },
                           .HasTemplate = [](std::string_view key) { return The<Interface>().HasTemplate(key); },
                           .OutOfReach = ItemsOutOfReach,
                           .Edited = &designs};
    // The check of the maps builds them, which needs the essential content.
    check([&] {
        // If the essential content has mistakes, the maps are not built at all, and its problems
        // are what is reported.
        if (CheckEssentialContent(problems)) CheckMaps(authored.Assets, folders, checked, trials, problems);
    });
    check([&] {
        // Text keys are looked up in the base table alone, since the other languages fall back to
        // it.
        CheckJourney(
            folders.Content / "config/JourneyMode.json", trials.HasPicture,
            [&](std::string_view key) { return bool(tables[0].Find(key)); }, problems);
    });

    // CheckTemplates returns its mistakes instead of adding them to `problems`, so the result
    // depends on this joined list. The lines about drawings that are printed last don't change it.
    std::vector<std::string> all = problems.Lines();
    for (std::string& problem : CheckTemplates(The<Interface>(), checked)) all.push_back(std::move(problem));
    for (const std::string& problem : all) std::printf("%s\n", AtItsSource(problem, folders).c_str());
    for (const std::string& line : designs.OnlyDrawn()) std::printf("No mistake, but worth a look: %s\n", line.c_str());
    return !all.empty();
}

// Prints the named configuration, or all of them for "all". It prints even if reading found
// mistakes, but then returns 1.
int PrintConfigs(const Folders& folders, std::string_view name) {
    Authored authored;
    ConfigCatalog& configs = authored.Configs;
    Problems problems;
    ReadContent(folders, authored.Assets, configs, problems);
    // Comes after ReadContent, so that the remote values meet configurations that already hold
    // what the files say.
    configs.Refresh(ReadRemoteValues(folders.Data / "remote.json"));

    for (const std::string_view each : name == "all" ? configs.Names() : std::vector{name}) {
        std::fputs(configs.Describe(each).c_str(), stdout);
    }
    // Mistakes go to stderr, so that stdout holds nothing but the configurations and can be piped
    // or saved.
    for (const std::string& problem : problems.Lines()) std::fprintf(stderr, "%s\n", problem.c_str());
    return problems.Any();
}

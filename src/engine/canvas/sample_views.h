// The classes of the sample screens in content/interface/samples, for tests and for looking at the theme.
#pragma once

#include <unistd.h>

#include <filesystem>
#include <map>
#include <string>
#include <vector>

#include "base/files/files.h"
#include "base/records/fields.h"
#include "engine/canvas/interface.h"
#include "engine/canvas/language/texts.h"

// A temporary folder with only the theme files. The game's templates are left out because they need the game's classes.
class ThemeAlone {
public:
    // The process id keeps test runs at the same time apart. Within one process, two living
    // objects need different names, because the first to go deletes the folder. The source path is
    // relative, so the program has to run from the folder that holds content.
    explicit ThemeAlone(const std::string& name)
        : Folder((std::filesystem::temp_directory_path() / (name + "." + std::to_string(getpid()))).string()) {
        std::filesystem::create_directories(Folder);
        for (const char* file : {"/theme.json", "/theme.ui"}) {
            // Overwrites what an earlier run with the same process id may have left. A missing
            // source file throws, so a test can't go on with half a theme.
            std::filesystem::copy_file("content/interface" + std::string(file), Folder + file,
                                       std::filesystem::copy_options::overwrite_existing);
        }
    }
    // Also deletes whatever a test has written into the folder.
    ~ThemeAlone() { std::filesystem::remove_all(Folder); }

    const std::string Folder;
};

// Reads one translation table with lines of the form key = text.
class SampleTexts : public Texts {
public:
    explicit SampleTexts(const std::string& file) {
        // A file that can't be read counts as empty, so every key is then missing.
        const std::string text = ReadFile(file).value_or("");
        for (std::size_t at = 0; at < text.size();) {
            // The last line may lack a line break, so its end is the end of the text. The search
            // for the equals sign can run into a later line; the comparison below then skips this
            // line as one without a text.
            const std::size_t end = std::min(text.find('\n', at), text.size()), equals = text.find('=', at);
            if (equals < end) {
                // For "play = Go" and a line break, equals is 5 and end is 9, which stores "Go"
                // under "play". Only the first equals sign splits, so a text may contain more of
                // them. A key that comes twice keeps its last text.
                all[std::string(Trimmed(text.substr(at, equals - at)))] =
                    Trimmed(text.substr(equals + 1, end - equals - 1));
            }
            at = end + 1;
        }
    }
    const std::string* Find(std::string_view key) const override {
        // The map's transparent comparison accepts the string_view without making a string. The
        // pointer returned stays valid as long as this object, since the table is filled only in
        // the constructor.
        const auto found = all.find(key);
        return found == all.end() ? nullptr : &found->second;
    }

private:
    std::map<std::string, std::string, std::less<>> all;
};

namespace samples {

struct NextAreaPopup : View {
    // The starting values fill the screen without any setup by the test.
    Value<std::string> Picture{"card-station"}, Reward{"compass"};
    Value<int> Amount{2};
    // These are not named in Describe, so templates can't show them. They let a test see that an
    // operation ran, and how often.
    int Claims = 0, Visits = 0;

    void Claim() { ++Claims; }
    void GoThere() { ++Visits; }
    void Describe(Names& names) override {
        names("Picture", Picture)("Reward", Reward)("Amount", Amount);
        names("Claim", &NextAreaPopup::Claim)("GoThere", &NextAreaPopup::GoThere);
    }
};

struct MapCompletePopup : View {
    Value<int> Level{1};
    int Hunts = 0;

    void Elite() { ++Hunts; }
    void Describe(Names& names) override { names("Level", Level)("Elite", &MapCompletePopup::Elite); }
};

struct SettingsScreen : View {
    // No operation is needed for these three: a widget bound to one writes the player's input back
    // to it.
    Value<bool> Music{true}, Sound{true}, Vibration{false};
    Value<std::string> Version{"1.0"};
    // Each operation overwrites this, so it tells which one ran last. It is empty until the first.
    std::string Asked;

    void Rate() { Asked = "rate"; }
    void Restore() { Asked = "restore"; }
    void BuyNoAds() { Asked = "no ads"; }
    void Describe(Names& names) override {
        names("Music", Music)("Sound", Sound)("Vibration", Vibration)("Version", Version);
        names("Rate", &SettingsScreen::Rate)("Restore", &SettingsScreen::Restore)("BuyNoAds",
                                                                                  &SettingsScreen::BuyNoAds);
    }
};

struct Map {
    std::string Picture, Title;
    bool Done = false, Now = false, Locked = false;
    int Found = 0, Total = 0;
    float Share = 0;
};
// Pairs each field with the name it has in a row's template. A field added to the struct has to be
// added here too, or f never gets it.
template <class F>
void Fields(F& f, Map& m) {
    f("Picture", m.Picture);
    f("Title", m.Title);
    f("Done", m.Done);
    f("Now", m.Now);
    f("Locked", m.Locked);
    f("Found", m.Found);
    f("Total", m.Total);
    f("Share", m.Share);
}

struct HomeScreen : View {
    Value<std::string> Avatar{"avatar-0"};
    Value<int> Coins{1250};
    List<Map> Worlds;
    std::string Played;

    // Row is the index in the list, so this works only for an act that comes from one of its rows.
    // Row 2 stores "Grand Station".
    void Play(const Act& act) { Played = Worlds[act.Row].Title; }
    void Describe(Names& names) override {
        names("Avatar", Avatar)("Coins", Coins)("Worlds", Worlds)("Play", &HomeScreen::Play);
    }
    void OnCreated() override {
        // The rows cover the three conditions of a map: done, current and locked. Share is not
        // worked out from the counts but written out, here 9 / 60 = 0.15.
        Worlds.Show({{.Picture = "card-park", .Title = "City Park", .Done = true},
                     {.Picture = "card-harbour", .Title = "Old Harbour", .Done = true},
                     {.Picture = "card-station",
                      .Title = "Grand Station",
                      .Now = true,
                      .Found = 9,
                      .Total = 60,
                      .Share = 0.15f},
                     {.Picture = "card-coral", .Title = "Coral Beach", .Locked = true},
                     {.Picture = "card-snow", .Title = "Snowy Village", .Locked = true}});
    }
};

struct Racer {
    std::string Medal, Avatar, Name;
    int Points = 0;
    bool Own = false;
};
template <class F>
void Fields(F& f, Racer& r) {
    f("Medal", r.Medal);
    f("Avatar", r.Avatar);
    f("Name", r.Name);
    f("Points", r.Points);
    f("Own", r.Own);
}

struct LeaguePopup : View {
    Value<std::string> Days{"2d 03h"};
    List<Racer> Rows;

    void Describe(Names& names) override { names("Days", Days)("Rows", Rows); }
    void OnCreated() override {
        std::vector<Racer> racers;
        // The points fall by 71 a row, from 2480 to 421 in row 29, so the rows are already in
        // order. Row 2 is the player's own, with 2338 points and the bronze medal; rows from 3 on
        // have no medal. The avatars repeat after 12, so row 12 has avatar-0 again.
        for (int i = 0; i < 30; ++i) {
            const char* medals[] = {"gold", "silver", "bronze"};
            racers.push_back({.Medal = i < 3 ? medals[i] : "",
                              .Avatar = "avatar-" + std::to_string(i % 12),
                              .Name = i == 2  ? "You"
                                      : i % 2 ? "Heron"
                                              : "Otter",
                              .Points = 2480 - i * 71,
                              .Own = i == 2});
        }
        Rows.Show(std::move(racers));
    }
};

struct Product {
    std::string Picture, Name, Price;
    bool ForCoins = false;
};
template <class F>
void Fields(F& f, Product& p) {
    f("Picture", p.Picture);
    f("Name", p.Name);
    f("Price", p.Price);
    f("ForCoins", p.ForCoins);
}

struct StorePopup : View {
    List<Product> Coins, Boosters;
    // LastBought starts at -1 because 0 is already the first row.
    int ChestsBought = 0, LastBought = -1;

    void BuyChest() { ++ChestsBought; }
    void Buy(const Act& act) { LastBought = act.Row; }
    void Describe(Names& names) override {
        names("Coins", Coins)("Boosters", Boosters)("BuyChest", &StorePopup::BuyChest)("Buy", &StorePopup::Buy);
    }
    void OnCreated() override {
        // The values follow the order of the struct's fields. ForCoins is left out here and stays
        // false, as these have a price in money, while the boosters below set it.
        Coins.Show({{"coins-1", "300", "$0.99"}, {"coins-3", "1,000", "$2.99"}, {"bag-2", "2,500", "$5.99"}});
        Boosters.Show({{"compass", "×3", "240", true}, {"lantern", "×3", "240", true}, {"darts", "×3", "180", true}});
    }
};

struct ItemCount {
    std::string Picture, State;
    int Found = 0, Total = 0;
};
template <class F>
void Fields(F& f, ItemCount& i) {
    f("Picture", i.Picture);
    f("State", i.State);
    f("Found", i.Found);
    f("Total", i.Total);
}

struct Booster {
    std::string Picture;
    int Count = 0;
    bool Empty = false;
};
template <class F>
void Fields(F& f, Booster& b) {
    f("Picture", b.Picture);
    f("Count", b.Count);
    f("Empty", b.Empty);
}

struct MapHud : View {
    // Inside this view, Map means this value and hides the struct of the same name above.
    Value<std::string> Map{"City Park"};
    Value<int> Found{9}, Total{14};
    // The float divisor matters: 9 / 14 in whole numbers would be 0 instead of about 0.64. It does
    // not follow Found and Total when they change.
    Value<float> Share{9 / 14.0f};
    List<Booster> Boosters;
    List<ItemCount> Items;
    std::string Asked;

    void Home() { Asked = "home"; }
    void Modes() { Asked = "modes"; }
    void Fold() { Asked = "fold"; }
    void Use(const Act& act) { Asked = Boosters[act.Row].Picture; }
    void Describe(Names& names) override {
        names("Map", Map)("Found", Found)("Total", Total)("Share", Share)("Boosters", Boosters)("Items", Items);
        names("Home", &MapHud::Home)("Modes", &MapHud::Modes)("Fold", &MapHud::Fold)("Use", &MapHud::Use);
    }
    void OnCreated() override {
        // Empty is not derived from Count, so a row with 0 has to set it as well, like the last
        // one.
        Boosters.Show({{"compass", 3}, {"darts", 2}, {"lantern", 1}, {"magnifier", 0, true}});
        // State is written by hand too: "done" goes with 5 of 5, "now" marks the current item and
        // the others leave it empty.
        Items.Show({{"trophy", "", 0, 6},
                    {"star", "now", 2, 7},
                    {"clock", "done", 5, 5},
                    {"gift", "", 0, 4},
                    {"gold", "", 1, 4},
                    {"silver", "", 0, 3},
                    {"bronze", "", 0, 3}});
    }
};

// Has to run before templates that need these classes are used. A new sample class must be added
// here as well.
inline void AddClasses(Interface& interface) {
    interface.AddClass<NextAreaPopup>();
    interface.AddClass<MapCompletePopup>();
    interface.AddClass<SettingsScreen>();
    interface.AddClass<HomeScreen>();
    interface.AddClass<LeaguePopup>();
    interface.AddClass<StorePopup>();
    interface.AddClass<MapHud>();
}

}  // namespace samples

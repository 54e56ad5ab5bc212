/*
 * Checks a catalog of configurations against small made-up records, from authored JSON through
 * remote values to the text that people read. Most tests add a type under a name, fill it by Read,
 * Replace or Refresh, and compare the shared record with the warnings, problems and signals that
 * came of it. The Fields functions say which fields are remote, by what key and within what range,
 * so the expected texts depend on them. Each test has its own temporary folder and catalog.
 */
#include "app/config/config_catalog.h"

#include "app/assets/asset_files.h"
#include "app/config/config.h"
#include "app/config/rc_value_reference.h"
#include "app/config/remote_values.h"
#include "base/core/log.h"
#include "base/files/files.h"
#include "base/files/temporary_folder.h"
#include "base/records/json.h"

#include <gtest/gtest.h>

#include <filesystem>

namespace {

enum class Place { Top, Bottom };

struct Wheel {
    int Spokes = 0;
};
template <class F>
void Fields(F& f, Wheel& w) {
    f("Spokes", w.Spokes);
}

struct ToyConfig {
    // Differs from the authored 5 and the remote 7, so a test can tell which source a value came
    // from.
    int Count = 1;
    float Share = 0;
    bool IsEnabled = false;
    std::string Version;
    ::Place Place = ::Place::Top;
    std::vector<int> Sizes;
    // The JSON of the first test leaves this out, so the default 120 is what Describe shows as
    // authored.
    int Price = 120;
    std::string Prices, Weights;
    ::Wheel Wheel;
};
template <class F>
void Fields(F& f, ToyConfig& c) {
    // Positive refuses 0 as well, whereas NotNegative, as on Price, lets 0 through.
    f("Count", c.Count).Under("Toys").Remote().Positive();
    f("Share", c.Share).Remote().Positive();
    f("IsEnabled", c.IsEnabled).Remote();
    // A key of its own takes the place of Toy_Version, which then changes nothing. WithoutEffect
    // only adds a remark in Describe; the value is still replaced.
    f("Version", c.Version).Remote("LatestVersion").WithoutEffect();
    f("Place", c.Place).Under("Looks");
    f("Sizes", c.Sizes);
    f("Price", c.Price).Remote().NotNegative();
    // On a text the rule applies to each number of a comma-separated list. An empty entry passes,
    // as in "100,, 500", and the text is kept as it came.
    f("Prices", c.Prices).Remote().NotNegative();
    f("Weights", c.Weights).Remote().Positive();
    f("Wheel", c.Wheel).Remote();
}

struct KiteConfig {
    int Kites = 0, Tails = 0;
};
template <class F>
void Fields(F& f, KiteConfig& c) {
    // The same heading as Count has in ToyConfig, so that both can stand in one group when the two
    // types share a name.
    f("Kites", c.Kites).Under("Toys").Remote();
    f("Tails", c.Tails).Under("Kites");
}

struct ToyBox {
    // Toys starts as the constant 3 and is turned into a reference by the JSON in the last test.
    BaseRcValueReference<int> Toys{3}, Balls;
    BaseRcValueReference<bool> IsOpen;
};
template <class F>
void Fields(F& f, ToyBox& b) {
    f("Toys", b.Toys);
    f("Balls", b.Balls);
    f("IsOpen", b.IsOpen);
}

class ConfigCatalogTest : public testing::Test {
protected:
    ConfigCatalogTest() { std::filesystem::create_directory(folder + "/config"); }

    // Has to be declared before folder, which is initialised from its path.
    const TemporaryFolder made;
    const std::string folder = made.Path;
    ConfigCatalog configs;
};

}  // namespace

TEST_F(ConfigCatalogTest, RemoteValuesReplaceAuthoredOnesOfTheSameKind) {
    WriteFile(folder + "/config/Toy.json",
              R"({"Count": 5, "Share": 0.15, "Version": "1.0", "Place": 1, "Sizes": [1, 2]})");
    // Toy_Version, Toy_Place and Toy_Sizes are decoys: no field answers to these keys, so "1.2", 1
    // and [1,2] are expected to stay. Toy_Share has a thousands separator and has to arrive as
    // 1000.5.
    WriteFile(folder + "/remote.json", R"({"Toy_Count": 7, "Toy_Share": "1,000.5", "Toy_IsEnabled": "True",
        "LatestVersion": "1.2", "Toy_Version": "9", "Toy_Place": 0, "Toy_Sizes": [3], "Toy_Price": 0,
        "Toy_Prices": "100,, 500", "Toy_Weights": "20, 30", "Toy_Wheel": {"Spokes": 6}})");
    configs.Add<ToyConfig>("Toy");
    Problems problems;
    configs.Read({folder}, AssetFiles(), problems);
    EXPECT_EQ(problems.Text(), "");

    std::vector<std::string> changed;
    const Connection listening = configs.Changed.Connect([&](std::string_view name) { changed.emplace_back(name); });
    configs.Refresh(ReadRemoteValues(folder + "/remote.json"));
    // Many fields change, but the signal comes once for the whole configuration.
    EXPECT_EQ(changed, std::vector<std::string>{"Toy"});
    EXPECT_EQ(
        WriteJson(Config<ToyConfig>()),
        R"({"Count":7,"Share":1000.5,"IsEnabled":true,"Version":"1.2","Place":1,"Sizes":[1,2],"Price":0,"Prices":"100,, 500","Weights":"20, 30","Wheel":{"Spokes":6}})");

    std::vector<std::string> warnings;
    const LogWatch watch([&](const LogLine& line) { warnings.emplace_back(line.Text); });
    RemoteValues wrong;
    // From here each text breaks the type or range of its field. The keys follow the order of the
    // fields, which is also the order of the expected warnings.
    wrong.Set("Toy_Count", "7.5");
    wrong.Set("Toy_Share", "abc");
    wrong.Set("Toy_Price", "-120");
    wrong.Set("Toy_Prices", "100;500");
    wrong.Set("Toy_Weights", "0,20,30");
    wrong.Set("Toy_Wheel", R"({"Spokes": "no"})");
    configs.Refresh(wrong);
    // Emptied first, so that the second Refresh adds just one warning, for the 0 that Positive
    // refuses.
    wrong = {};
    wrong.Set("Toy_Count", "0");
    configs.Refresh(wrong);
    EXPECT_EQ(warnings,
              (std::vector<std::string>{"remote value Toy_Count is refused: '7.5' is no int",
                                        "remote value Toy_Share is refused: 'abc' is no number above 0",
                                        "remote value Toy_Price is refused: '-120' is no number from 0 up",
                                        "remote value Toy_Prices is refused: '100;500' is no number from 0 up",
                                        "remote value Toy_Weights is refused: '0,20,30' is no number above 0",
                                        R"(remote value Toy_Wheel is refused: '{"Spokes": "no"}' is no Wheel)",
                                        "remote value Toy_Count is refused: '0' is no number above 0"}));
    // Still the one signal from before: a Refresh in which every text is refused raises none.
    EXPECT_EQ(changed.size(), 1u);

    // Refused values leave both the earlier remote value and the authored one standing, and so do
    // keys that the later values lack, such as LatestVersion. Sizes and the fields after it stay
    // under Looks because none of them opens another heading. Place appears by its name here,
    // though WriteJson gives 1.
    EXPECT_EQ(configs.Describe("Toy"), R"(Toy
  Toys
    Count      7  <- Toy_Count, authored 5
    Share      1000.5  <- Toy_Share, authored 0.15
    IsEnabled  true  <- Toy_IsEnabled, authored false
    Version    "1.2"  <- LatestVersion, authored "1.0", without effect
  Looks
    Place      Bottom
    Sizes      [1,2]
    Price      0  <- Toy_Price, authored 120
    Prices     "100,, 500"  <- Toy_Prices, authored ""
    Weights    "20, 30"  <- Toy_Weights, authored ""
    Wheel      {"Spokes":6}  <- Toy_Wheel, authored {"Spokes":0}
)");
}

TEST_F(ConfigCatalogTest, AReplacedOneKeepsWhatThePublisherChanged) {
    configs.Add<ToyConfig>("Toy");
    // Taken once and used to the end: replacing writes into the same record, so the reference
    // stays good.
    const ToyConfig& toys = Config<ToyConfig>();
    std::vector<int> heard;
    // Reads the count at the moment of the signal, which shows whether remote values are back in
    // place before listeners are told.
    const Connection listening = configs.Changed.Connect([&](std::string_view) { heard.push_back(toys.Count); });
    configs.Replace(ToyConfig{.Count = 3});
    RemoteValues remote;
    remote.Set("Toy_Count", "7");
    configs.Refresh(remote);
    // The remote 7 wins over this 4, so 7 is heard twice. No remote value names Share, so 0.5
    // holds.
    configs.Replace(ToyConfig{.Count = 4, .Share = 0.5f});
    EXPECT_EQ(heard, (std::vector<int>{3, 7, 7}));
    EXPECT_EQ(toys.Share, 0.5f);
    // Brings back what stood before the replacements, here the defaults as nothing was read, while
    // the remote count stays 7.
    configs.EndReplacements();
    EXPECT_EQ(toys.Share, ToyConfig().Share);
    EXPECT_EQ(toys.Count, 7);
    // Vec2 was never added, so there is no record to replace.
    EXPECT_THROW(configs.Replace(Vec2()), KeyNotFound);
}

TEST_F(ConfigCatalogTest, TellsWhatIsWrongAndGoesOn) {
    WriteFile(folder + "/config/Toy.json", "{\n\"Count\": \"many\", \"Colour\": 1,\n\"Share\": 2}");
    configs.Add<ToyConfig>("Toy");
    configs.Add<Vec2>("Missing");
    Problems problems;
    configs.Read({folder}, AssetFiles(), problems);
    EXPECT_EQ(problems.Lines(),
              (std::vector<std::string>{folder + "/config/Toy.json:2: Count: \"many\" is no int",
                                        folder + "/config/Toy.json:2: Colour: ToyConfig has no such field",
                                        folder + ": has no config/Missing.json"}));
    EXPECT_EQ(Config<ToyConfig>().Share, 2);
}

TEST_F(ConfigCatalogTest, SectionsShareOneFileAndOnePrefixOfRemoteKeys) {
    // Each section takes its own fields, so Tails and Count are no mistakes. Colour belongs to
    // neither and is reported once, under the shared name instead of a type.
    WriteFile(folder + "/config/Toy.json", R"({"Tails": 2, "Count": 5, "Colour": 1, "Wheel": {"Rim": 1}})");
    configs.Add<ToyConfig>("Toy");
    configs.Add<KiteConfig>("Toy");
    Problems problems;
    configs.Read({folder}, AssetFiles(), problems);
    EXPECT_EQ(problems.Lines(),
              (std::vector<std::string>{folder + "/config/Toy.json:1: Colour: Toy has no such field",
                                        folder + "/config/Toy.json:1: Wheel.Rim: Wheel has no such field"}));
    EXPECT_EQ(Config<ToyConfig>().Count, 5);
    EXPECT_EQ(Config<KiteConfig>().Tails, 2);

    std::vector<std::string> changed;
    const Connection listening = configs.Changed.Connect([&](std::string_view name) { changed.emplace_back(name); });
    RemoteValues remote;
    remote.Set("Toy_Count", "7");
    remote.Set("Toy_Kites", "3");
    configs.Refresh(remote);
    // Both sections changed, yet their common name is raised once.
    EXPECT_EQ(changed, std::vector<std::string>{"Toy"});
    // Compares addresses: the result has to be the field itself, not a copy.
    EXPECT_EQ(configs.FindValue("Toy_Kites", TypeOf<int>()), &Config<KiteConfig>().Kites);
    EXPECT_TRUE(configs.Describe("Toy").find("\n    Kites      3  <- Toy_Kites, authored 0\n  Looks\n") !=
                std::string::npos)
        << configs.Describe("Toy");

    EXPECT_ANY_THROW(configs.Add<KiteConfig>("Toy")) << "its fields are taken";
}

TEST_F(ConfigCatalogTest, ValueReferencesFollowAField) {
    // References look the catalog up while they are being read, so it must be provided before
    // ReadJson.
    const Provide<ConfigCatalog> here{configs};
    configs.Add<ToyConfig>("Toy");
    ToyBox box;
    Problems problems;
    // Read before the remote values arrive, so the 7 below shows that the reference follows the
    // field.
    ReadJson(R"({"Toys": "Toy_Count", "Balls": 4, "IsOpen": "Toy_IsEnabled"})", box, problems);
    RemoteValues remote;
    remote.Set("Toy_Count", "7");
    remote.Set("Toy_IsEnabled", "true");
    configs.Refresh(remote);
    EXPECT_EQ(box.Toys, 7);
    EXPECT_EQ(box.Balls, 4);
    EXPECT_TRUE(box.IsOpen);
    // A reference is written as its name and a constant as text, hence "4" in quotes.
    EXPECT_EQ(WriteJson(box), R"({"Toys":"Toy_Count","Balls":"4","IsOpen":"Toy_IsEnabled"})");
    EXPECT_EQ(problems.Text(), "");

    // An unknown field, and one of another type.
    ReadJson(R"({"Toys": "Toy_Counts", "IsOpen": "Toy_Count"})", box, problems);
    EXPECT_EQ(problems.Lines().size(), 2u);
}

/*
 * Checks the player's saved data from typed values down to the raw store. The fixture provides a
 * UserData over a Store in a temporary folder, and Persistent finds that same UserData through
 * The<UserData>(). Tests often write through one layer and then compare store.All() with the full
 * expected content, so a stray default or a leftover key fails them too.
 */
#include "app/data/legacy_save.h"
#include "app/data/persistent.h"
#include "app/data/saved_record.h"
#include "app/data/wallet.h"
#include "base/core/error.h"
#include "base/core/log.h"
#include "base/files/temporary_folder.h"
#include "ecs/feature.h"
#include "engine/network/encoding.h"
#include "engine/store/store.h"

#include <gtest/gtest.h>

#include <limits>

namespace {

class DataTest : public testing::Test {
protected:
    // Members are built in this order and destroyed in reverse, so the folder outlives the store,
    // and the store outlives the data that refers to it.
    TemporaryFolder folder;
    Store store{folder.Path};
    Provided<UserData> data{store};
};

enum class Mood { Calm, Merry };

struct MusicOff {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "MusicOff", .Unique = true};
    static constexpr std::string_view SavedAs = "music-off";
};
struct Lives {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "Lives", .Unique = true};
    static constexpr std::string_view SavedAs = "lives";
    int Value = 3;
};

// One run of a game with contexts of its own. A second instance can learn the values of the first
// only from the store.
struct SavingGame {
    SavingGame() {
        systems.Add<UserDataSystem<MusicOff>>();
        systems.Add<UserDataSystem<Lives>>();
        systems.Initialise();
    }

    // Declared before the systems, so that the contexts are destroyed after them.
    Contexts contexts;
    Feature systems;
};

}  // namespace

TEST_F(DataTest, KeepsTheFirstDefaultThatWasRead) {
    EXPECT_EQ(data.GetInt("hints", 5), 5);
    // The read above has stored 5, so the new default 7 has no effect.
    EXPECT_EQ(data.GetInt("hints", 7), 5);
    EXPECT_TRUE(GetFlag(data, "sound", true));
    EXPECT_TRUE(GetFlag(data, "sound", false));
    EXPECT_EQ(store.All(), (StoreValues{{"hints", 5}, {"sound", 1}}));
}

TEST_F(DataTest, UnderstandsNumbersThatWereKeptAsTexts) {
    for (const char* key : {"coins", "seen", "length", "name", "other"}) store.SetText(key, "1");
    // A decimal comma has to read as 0.5 too.
    store.SetText("length", "0,5");
    store.SetText("name", "Zoë");
    EXPECT_EQ(data.GetInt("coins"), 1);
    EXPECT_TRUE(GetFlag(data, "seen"));
    EXPECT_EQ(data.GetFloat("length"), 0.5f);
    // This text is no number, so the read returns the default 3 and moves the text to
    // "name.unreadable". The write of 4 below then leaves that copy alone.
    EXPECT_EQ(data.GetInt("name", 3), 3);
    data.SetInt("name", 4);
    EXPECT_EQ(data.GetText("other"), "1");
    EXPECT_EQ(
        store.All(),
        (StoreValues{
            {"coins", 1}, {"seen", 1}, {"length", 0.5f}, {"name", 4}, {"name.unreadable", "Zoë"}, {"other", "1"}}));
}

// Each read converts the stored value to the type it needs and leaves it in that form. The last
// read of "seconds" is for an int, which is why the store ends with the number 90 and not a text.
TEST_F(DataTest, ANumberOutlivesAChangeOfItsType) {
    Persistent<int>{"seconds"}.Set(90);
    EXPECT_EQ(Persistent<float>{"seconds"}.Get(), 90);
    EXPECT_EQ(Persistent<double>{"seconds"}.Get(), 90);
    EXPECT_EQ(Persistent<DateTime>{"seconds"}.Get(), FromUnixSeconds(90));
    EXPECT_EQ(Persistent<std::int64_t>{"seconds"}.Get(), 90);
    EXPECT_EQ(Persistent<int>{"seconds"}.Get(), 90);
    Persistent<float>{"coins"}.Set(100'000);
    EXPECT_EQ(Persistent<int>{"coins"}.Get(), 100'000);
    Persistent<float>{"revenue"}.Set(0.99f);
    // The float passes through its short text "0.99" on the way to a double. Widened directly it
    // would be about 0.9900000095.
    EXPECT_EQ(Persistent<double>{"revenue"}.Get(), 0.99);
    EXPECT_EQ(store.All(), (StoreValues{{"seconds", 90}, {"coins", 100'000}, {"revenue", "0.99"}}));
}

TEST_F(DataTest, ReportsAValueOfTheWrongKindOnceAndKeepsItAside) {
    store.SetFloat("coins", 600.5f);
    store.SetText("count", "");  // this is how the store reads a NULL
    store.SetText("length", "long");
    store.SetInt("record", 7);
    int warnings = 0;
    const LogWatch watch([&](const LogLine& line) { warnings += line.Level == LogLevel::Warn; });
    // The first round logs each bad value and moves it aside. The second finds nothing more to
    // report, so four values give four warnings, not eight.
    for (int read = 0; read < 2; ++read) {
        EXPECT_EQ(data.GetInt("coins", 1), 1);
        EXPECT_EQ(data.GetInt("count", 2), 2);
        EXPECT_EQ(data.GetFloat("length", 0.5f), 0.5f);
        EXPECT_EQ(GetRecord<Vec2>(data, "record"), std::nullopt);
    }
    EXPECT_EQ(warnings, 4);
    // Removes the defaults that the reads have stored, so that only the copies set aside are left
    // to compare.
    for (const char* key : {"coins", "count", "length", "record"}) data.Delete(key);
    EXPECT_EQ(store.All(), (StoreValues{{"coins.unreadable", "600.5"},
                                        {"count.unreadable", ""},
                                        {"length.unreadable", "long"},
                                        {"record.unreadable", "7"}}));
}

TEST_F(DataTest, ARecordIsRestoredAsItWasLast) {
    // From here on the data counts as loaded, so Initialise of each new SavingGame restores the
    // records at once.
    data.Load();
    // The first round sets the flag and the second clears it, so both adding and removing MusicOff
    // must lead to a save.
    const std::pair<bool, int> played[] = {{true, 2}, {false, 1}};
    // Nothing is saved yet, so the first game must show no flag and the 3 that Lives declares.
    std::pair<bool, int> last = {false, 3};
    for (const auto& now : played) {
        SavingGame game;
        EXPECT_EQ(std::pair(game.contexts.Game.Has<MusicOff>(), game.contexts.Game.Get<Lives>().Value), last);
        game.systems.Execute();
        game.contexts.Game.Set<MusicOff>(now.first);
        game.contexts.Game.Replace(Lives{now.second});
        game.systems.Execute();
        last = now;
    }
    EXPECT_EQ(store.All(), (StoreValues{{"lives", 1}, {"music-off", 0}}));
}

TEST_F(DataTest, CallsWhenLoadedAfterEachLoad) {
    int reads = 0;
    Scope game("game");
    data.WhenLoaded(game, [&] { ++reads; });
    EXPECT_EQ(reads, 0);
    data.Load();
    EXPECT_EQ(reads, 1);
    data.WhenLoaded(game, [&] { reads += 10; });
    // The data is already loaded, so connecting calls the new callback at once: 1 + 10.
    EXPECT_EQ(reads, 11);
    data.Load();
    // Both callbacks run again: 11 + 1 + 10.
    EXPECT_EQ(reads, 22);
    // The end of the scope disconnects both callbacks, so the last load leaves the count at 22.
    game.End();
    data.Load();
    EXPECT_EQ(reads, 22);
}

TEST_F(DataTest, PersistentValuesComeBack) {
    const DateTime noon = FromUnixSeconds(43200);
    const Persistent<int> clicks{"Map.{0}.Clicks", -1};
    const Persistent<Vec2> place{"Place", {3, 4}};
    // The key is missing, so Get returns the default -1, and 2 is stored under "Map.Park.Clicks".
    clicks["Park"].Set(clicks["Park"].Get() + 3);
    Persistent<bool>{"Flag"}.Set(true);
    Persistent<Mood>{"Mood"}.Set(Mood::Merry);
    // Too large for a 32-bit int, so the store holds it as a text.
    Persistent<std::int64_t>{"Long"}.Set(5'000'000'000);
    Persistent<double>{"Double"}.Set(0.1);
    Persistent<DateTime>{"Time"}.Set(noon);
    EXPECT_EQ(place.Get(), (Vec2{3, 4}));
    // The Get above returned the default without storing it.
    EXPECT_FALSE(place.Exists());
    place.Set({1, 2});
    EXPECT_EQ(store.All(), (StoreValues{{"Map.Park.Clicks", 2},
                                        {"Flag", 1},
                                        {"Mood", 1},
                                        {"Long", "5000000000"},
                                        {"Double", "0.1"},
                                        {"Time", "43200"},
                                        {"Place", R"({"x":1,"y":2})"}}));
    EXPECT_EQ(clicks["Park"].Get(), 2);
    EXPECT_EQ(clicks["Harbour"].Get(), -1);
    EXPECT_FALSE(clicks["Harbour"].Exists());
    // Unlike Get, this stores the default, so the key exists afterwards.
    EXPECT_EQ(clicks["Harbour"].GetAndStore(), -1);
    EXPECT_TRUE(clicks["Harbour"].Exists());
    EXPECT_TRUE(Persistent<bool>{"Flag"}.Get());
    EXPECT_EQ(Persistent<Mood>{"Mood"}.Get(), Mood::Merry);
    EXPECT_EQ(Persistent<std::int64_t>{"Long"}.Get(), 5'000'000'000);
    EXPECT_EQ(Persistent<double>{"Double"}.Get(), 0.1);
    EXPECT_EQ(Persistent<DateTime>{"Time"}.Get(), noon);
    EXPECT_EQ(place.Get(), (Vec2{1, 2}));

    // The JSON breaks off after x. The whole default comes back, not a mixture with x = 5.
    store.SetText("Place", R"({"x":5,"y":)");
    EXPECT_EQ(place.Get(), (Vec2{3, 4}));
}

TEST_F(DataTest, WalletTakesOnlyWhatThereIs) {
    constexpr int Most = std::numeric_limits<int>::max();
    store.SetInt("Game.Currency.GC", 10);
    Wallet wallet(data, {"GC"});
    std::vector<int> balances;
    const Connection listening =
        wallet.Changed.Connect([&](std::string_view, int balance) { balances.push_back(balance); });
    wallet.Load();
    EXPECT_FALSE(wallet.TryTakeCurrency("GC", 11));
    EXPECT_TRUE(wallet.TryTakeCurrency("GC", 10));
    wallet.AddCurrency("GC", Most - 1);
    wallet.AddCurrency("GC", 1000);
    EXPECT_TRUE(wallet.TryTakeCurrency("GC", Most));
    // Load reports 10, and the refused take of 11 reports nothing. Taking 10 gives 0, adding gives
    // Most - 1, adding 1000 stops at Most, and taking it all gives 0.
    EXPECT_EQ(balances, (std::vector<int>{10, 0, Most - 1, Most, 0}));
    // The amount spent is 10 + Most, which also stops at Most.
    EXPECT_EQ(store.All(), (StoreValues{{"Game.Currency.GC", 0}, {"Game.CurrencySpent.GC", Most}}));
    EXPECT_THROW(wallet.GetBalance("Gems"), KeyNotFound);
    EXPECT_THROW(wallet.AddCurrency("Gems", 1), KeyNotFound);
}

TEST_F(DataTest, TakesOverTheNewestLegacySave) {
    // Packs a save the way ImportLegacySave expects it: JSON, compressed, then as Base64.
    const auto keep = [&](const char* key, std::string_view json) {
        store.SetText(fmt::format("PlayFab.PlayerDataCache.{}", key), Base64(GZip(json)));
    };
    struct Case {
        const char* Name;
        std::vector<const char*> Saves;
        int Coins;
        int Left;  // old saves that are still in the store afterwards
    };
    const char* const y2021 = R"({"Game.Currency.GC":"21","PlayFab.LastSaveTimeUTC":"03/01/2021 10:00:00"})";
    const char* const y2022 = R"({"Game.Currency.GC":"22","PlayFab.LastSaveTimeUTC":"2022-07-15T10:00:00Z"})";
    const char* const y1969 = R"({"Game.Currency.GC":"69","PlayFab.LastSaveTimeUTC":"12/31/1969 10:00:00"})";
    const char* const timeless = R"({"Game.Currency.GC":"5"})";
    const char* const badTime = R"({"Game.Currency.GC":"6","PlayFab.LastSaveTimeUTC":"soon"})";
    // Each case gives the saves in key order, the coins expected after the import and the number
    // of copies left. Coins of 1 mean that nothing was imported, as that is the value stored
    // beforehand.
    const Case cases[] = {
        {"the later one", {y2021, y2022}, 22, 0},
        {"in any order", {y2022, y2021}, 22, 0},
        {"one without a time", {timeless}, 5, 0},
        {"a time beats none", {badTime, timeless, y2021}, 21, 0},
        {"before all times", {y1969}, 1, 1},
        {"no save at all", {}, 1, 0},
        {"a damaged one stays", {"[1]", y2021}, 21, 1},
    };
    for (const Case& c : cases) {
        // This also removes the mark of an earlier import, without which the next case would
        // import nothing.
        store.DeleteAll();
        store.SetInt("Game.Currency.GC", 1);
        // The saves get the keys a, b, c and so on. The store is sorted by key, so the import
        // meets them in the order of the list.
        char key[] = "a";
        for (const char* save : c.Saves) {
            keep(key, save);
            ++key[0];
        }
        ImportLegacySave(store);
        EXPECT_EQ(data.GetInt("Game.Currency.GC"), c.Coins) << c.Name;
        const auto copies = std::ranges::count_if(
            store.All(), [](const auto& entry) { return entry.first.starts_with("PlayFab.PlayerDataCache."); });
        EXPECT_EQ(copies, c.Left) << c.Name;

        // The mark is set by now, even if there was no save, so this save must change nothing.
        keep("later", y2022);
        ImportLegacySave(store);
        EXPECT_EQ(data.GetInt("Game.Currency.GC"), c.Coins) << c.Name << ", then once more";
    }
    store.SetText("PlayFab.PlayerDataCache.x", "neither packed nor Base64");
    // Without the mark the import runs again and meets the damaged text, which it must leave in
    // place.
    store.Delete("MigrateFromPlayfabToLocal");
    ImportLegacySave(store);
    EXPECT_TRUE(store.Has("PlayFab.PlayerDataCache.x"));
}

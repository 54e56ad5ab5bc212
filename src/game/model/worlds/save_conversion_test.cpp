/*
 * Writes saves of several ages into a fresh store, runs the converter once on each and compares
 * everything that the store then holds with the expected keys and values. The version stamp is
 * checked separately and deleted before that comparison. A second test pins how an app version
 * turns into the single number that the stamp holds.
 */
#include "game/model/worlds/save_conversion.h"

#include <gtest/gtest.h>

#include <optional>

#include "app/hub/fendral_service.h"
#include "base/files/temporary_folder.h"
#include "engine/device/device.h"
#include "engine/store/store.h"

namespace {

TEST(SaveConversion, OldSavesAreUnderstood) {
    const std::string pairs = "Game.Trovara.Map.Map_08_Pairs.Area.Area_04", daily = "Game.Trovara.Daily.Event.";
    // The items sit under a key with the suffix "_Pairs", while the key without it exists with an
    // empty text. The move must therefore overwrite a key that is already there.
    const StoreValues old = {{pairs + "_Pairs.CollectedItems", R"({"CollectedItems":[{"Id":"lamp"}]})"},
                             {pairs + ".CollectedItems", ""},  // replaced
                             {daily + "6.30.Unlocked", 1},
                             {daily + "8.31.Completed", 1},
                             {"Game.Currency.GC", 120}};
    const StoreValues since39 = {{pairs + ".CollectedItems", R"({"CollectedItems":[{"Id":"lamp"}]})"},
                                 {daily + "6.30.Unlocked", 1},
                                 {daily + "8.31.Completed", 1},
                                 {"Game.Currency.GC", 120}};
    // The daily keys gain a year, so "6.30.Unlocked" becomes "2022.6.30.Unlocked".
    const StoreValues since50 = {{pairs + ".CollectedItems", R"({"CollectedItems":[{"Id":"lamp"}]})"},
                                 {daily + "2022.6.30.Unlocked", 1},
                                 {daily + "2022.8.31.Completed", 1},
                                 {"Game.Currency.GC", 120}};
    struct Case {
        const char* name;
        std::optional<int> version;  // that wrote the save
        bool isFirstSession;
        const StoreValues &save, &converted;
    };
    // Both limits are tested from either side: 38 and 39 for the items, 49 and 50 for the dates.
    // The row for 50 holds keys without a year and expects them untouched, so the stamp decides
    // and not the look of the keys.
    const Case cases[] = {
        {"from before versions were saved", {}, false, old, since50},
        {"version 38", 38, false, old, since50},
        {"version 39", 39, false, since39, since50},
        {"version 49", 49, false, since39, since50},
        {"version 50 has no such keys to move", 50, false, since39, since39},
        {"our own", 60, false, old, old},
        {"a new player", {}, true, old, old},
    };
    for (const Case& c : cases) {
        const TemporaryFolder folder;
        Journal journal;
        const Provided<Device> device{journal, false};
        Provided<FendralService> hub;
        hub.IsFirstSession = c.isFirstSession;
        Store store(folder.Path);
        for (const auto& [key, value] : c.save) {
            // A value is either a number or a text; get_if gives null for a text.
            const int* number = std::get_if<int>(&value);
            number ? store.SetInt(key, *number) : store.SetText(key, std::get<std::string>(value));
        }
        // Without a stamp, only the first session tells a new player from a very old save. The
        // first and last rows store the same values and expect different results.
        if (c.version) store.SetInt("LastSaveVersion", *c.version);

        SaveConverterSystem().Initialise(store);
        EXPECT_EQ(store.GetInt("LastSaveVersion"), SaveVersionOf(device.App.Version)) << c.name;
        store.Delete("LastSaveVersion");
        EXPECT_EQ(store.All(), c.converted) << c.name;
    }
}

TEST(SaveConversion, TheAppsVersionCountsBySecondPartBelowOne) {
    EXPECT_EQ(SaveVersionOf("0.52.3"), 52);
    EXPECT_EQ(SaveVersionOf("1.4.0"), 1);
    for (const char* wrong : {"", "0", "0.x", "beta"}) EXPECT_ANY_THROW(SaveVersionOf(wrong)) << wrong;
    EXPECT_GE(SaveVersionOf(AppInfo().Version), 60) << "or our own saves would be converted";
}

}  // namespace

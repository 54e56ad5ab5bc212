/*
 * Checks the store against real files. Each test works in a new folder, writes through one Store
 * and then opens another on the same folder to see what reached the disk. The first one must have
 * been closed by then, or have finished a blocking save, because a plain Save returns before the
 * data is written. Tests that kill the process or limit its file size do so in a forked child; the
 * damage tests change the files directly, between two starts or under an open store.
 */
#include "engine/store/store.h"

#include "base/core/error.h"
#include "base/files/files.h"
#include "base/files/temporary_folder.h"
#include "engine/store/values.h"

#include <gtest/gtest.h>
#include <poll.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <filesystem>
#include <functional>
#include <random>

namespace fs = std::filesystem;

namespace {

class StoreTest : public testing::Test {
protected:
    StoreTest() {
        // In memory where possible: a killed process leaves the same there, only sooner.
        std::string name = fs::exists("/dev/shm") ? "/dev/shm/store_test_XXXXXX" : "/tmp/store_test_XXXXXX";
        // mkdtemp replaces the X's inside name, so it needs a writable string and not a literal.
        folder = ::mkdtemp(name.data());
    }
    ~StoreTest() override { fs::remove_all(folder); }

    fs::path folder;
};

// Runs in a process of its own, which ends without cleaning up.
template <class F>
pid_t Fork(F run) {
    // The child has a copy of the whole test. If it returned from here instead of calling _exit,
    // it would go on with the test and delete the folder that the parent still uses.
    const pid_t child = ::fork();
    if (child == 0) {
        run();
        ::_exit(0);
    }
    return child;
}

}  // namespace

TEST_F(StoreTest, KeepsTypesAndAnswersOtherReadsWithTheDefault) {
    const StoreValues expected = {{"coins", 2147483647}, {"time", 0.1f}, {"whole", 3.0f}, {"name", "Zoë\n'; --"}};
    {
        Store store(folder);
        store.SetText("coins", "many");
        // Puts "coins" on its way to the disk as text, so that the number set next has to replace
        // a value of another type.
        store.Save();
        store.SetInt("coins", 2147483647);
        store.SetFloat("time", 0.1f);
        store.SetFloat("whole", 3);
        store.SetText("name", "Zoë\n'; --");
        store.SetInt("gone", 1);
        store.Save();
        // No Save follows, so only the destructor can bring this deletion to the disk.
        store.Delete("gone");
        EXPECT_EQ(store.All(), expected);
    }
    Store store(folder);
    EXPECT_EQ(store.All(), expected);
    EXPECT_EQ(store.GetText("coins", "none"), "none");
    // The value is the float 3.0. It isn't converted, although it is a whole number, so the
    // default 5 comes back.
    EXPECT_EQ(store.GetInt("whole", 5), 5);
    EXPECT_EQ(store.GetFloat("missing", 2.5f), 2.5f);
    EXPECT_TRUE(store.Has("whole"));
    EXPECT_EQ(store.All(), expected) << "reading never writes";

    store.Rename("time", "whole");
    // Renaming a key that doesn't exist must leave the target alone: "name" keeps its text.
    store.Rename("missing", "name");
    EXPECT_EQ(store.All(), (StoreValues{{"coins", 2147483647}, {"whole", 0.1f}, {"name", "Zoë\n'; --"}}));

    store.DeleteAll();
    store.SetInt("new", 1);
    EXPECT_TRUE(store.SaveNow());
    EXPECT_EQ(Store(folder).All(), (StoreValues{{"new", 1}}));
}

// A game that saves all the time is killed again and again: each time the store must hold exactly one of its saves, and
// none older than the last that was reported done.
TEST_F(StoreTest, SurvivesBeingKilledWhileItSaves) {
    constexpr int Keys = 40, Kills = 12;
    std::mt19937 random(7);
    // The newest round known to be on the disk. The next child counts on from it, so round numbers
    // only grow and a lower one found later means lost data.
    int saved = 0;
    for (int kill = 0; kill < Kills; ++kill) {
        int reports[2];
        ASSERT_EQ(::pipe(reports), 0);
        const pid_t game = Fork([&] {
            Store store(folder);
            for (int round = saved + 1;; ++round) {
                for (int key = 0; key < Keys; ++key) store.SetInt("key" + std::to_string(key), round);
                store.SetText("text", std::string(round % 50 * 100, 'x'));
                store.Save();
                // Only a third of the rounds block and report, so kills also fall between saves
                // that nobody waited for. The report is sent after SaveNow succeeds; sent earlier,
                // it could promise a round that isn't on the disk.
                if (round % 3 == 0 && store.SaveNow()) (void)!::write(reports[1], &round, sizeof round);
            }
        });
        ::close(reports[1]);
        // Waits up to 20 seconds for the first report, so the kill hits a game that has saved. The
        // random pause after it, below 20 ms, shifts the moment of the kill.
        pollfd report{reports[0], POLLIN, 0};
        ASSERT_EQ(::poll(&report, 1, 20000), 1) << "nothing was ever saved";
        ::usleep(random() % 20000);
        ::kill(game, SIGKILL);
        ::waitpid(game, nullptr, 0);
        // Leaves the last report in saved. The loop ends because the child is dead and the parent
        // has closed its own writing end; with that end open, read would block forever.
        while (::read(reports[0], &saved, sizeof saved) == sizeof saved) {
        }
        ::close(reports[0]);

        Store store(folder);
        const int found = store.GetInt("key0");
        // May be higher than the last report, since a save can reach the disk before the child
        // gets to report it.
        ASSERT_GE(found, saved);
        for (int key = 0; key < Keys; ++key) ASSERT_EQ(store.GetInt("key" + std::to_string(key)), found);
        // Round 53, for example, wrote 300 characters. The changing length makes the row grow and
        // shrink between saves.
        ASSERT_EQ(store.GetText("text").size(), found % 50 * 100u);
        saved = found;
    }
    // A kill must not make the next start mistake the file for a damaged one.
    for (const auto& file : fs::directory_iterator(folder)) {
        EXPECT_EQ(file.path().string().find("damaged"), std::string::npos) << file.path();
    }
}

TEST_F(StoreTest, KeepsADamagedFileAsideAndGoesOnWithWhatIsLeft) {
    const auto fill = [&](int coins) {
        Store store(folder);
        for (int i = 0; i < 2000; ++i) store.SetText("key" + std::to_string(i), std::string(50, 'x'));
        store.SetInt("coins", coins);
    };
    const auto garbage = [](std::string& text) { text.assign(9000, '?'); };
    const auto cut = [](std::string& text) { text.resize(text.size() / 2); };
    const auto empty = [](std::string& text) { text.clear(); };
    const auto readOnly = [](std::string& text) { text[18] = 3; };  // SQLite knows the write versions 1 and 2
    int kept = 0;
    // The plus turns each lambda into a plain function pointer, which gives the four of them one
    // common type for the list.
    for (void (*damage)(std::string&) : {+garbage, +cut, +empty, +readOnly}) {
        fill(5);  // the second start makes a copy of the first one's end
        fill(6);
        std::string content = ReadFile(folder / "player.db").value();
        damage(content);
        ASSERT_TRUE(WriteFile(folder / "player.db", content));
        {
            Store store(folder);
            EXPECT_EQ(store.All().size(), 2001u);
            // 5 comes from the copy, 6 from the damaged file where its last values can still be
            // read. Both are accepted.
            EXPECT_GE(store.GetInt("coins"), 5);
            store.SetInt("coins", 7);
        }
        EXPECT_EQ(Store(folder).GetInt("coins"), 7);
        // The file set aside must be unchanged to the byte, and the number rises with each round,
        // so earlier ones aren't overwritten.
        EXPECT_EQ(ReadFile(folder / fmt::format("player.damaged-{}.db", ++kept)), content);
    }
}

// SQLite opens a file that is cut within its last page, and reads zeros for what is missing.
TEST_F(StoreTest, LosesNothingOfTheCopyWhereverTheFileIsCut) {
    StoreValues expected;
    {
        Store store(folder);
        store.SetInt("coins", 600);  // the first row lies at the very end of the page
        for (int i = 0; i < 40; ++i) store.SetText("key" + std::to_string(i), std::string(50, 'x'));
        expected = store.All();
    }
    ASSERT_EQ(Store(folder).All(), expected);  // this start makes the copy
    const std::string whole = ReadFile(folder / "player.db").value(),
                      copy = ReadFile(folder / "player.copy.db").value();
    for (const std::size_t lost : {1, 30, 1192, 3192, 4096, 5000}) {
        ASSERT_TRUE(WriteFile(folder / "player.db", whole.substr(0, whole.size() - lost)));
        EXPECT_EQ(Store(folder).All(), expected) << lost;
        // Starting from the copy must not replace it.
        EXPECT_TRUE(ReadFile(folder / "player.copy.db") == copy) << lost;
        // remove returns true only if the file was there, so this also checks that the cut file
        // was set aside. Removing it frees the number 1 for the next round.
        EXPECT_TRUE(fs::remove(folder / "player.damaged-1.db")) << lost;
        // Without the copy, the next start has only the new player.db to read, which shows that it
        // holds all the values.
        fs::remove(folder / "player.copy.db");
        EXPECT_EQ(Store(folder).All(), expected) << "the new file, after losing " << lost;
        ASSERT_TRUE(WriteFile(folder / "player.copy.db", copy));
    }
}

TEST_F(StoreTest, SavesEverythingToANewFileWhenTheOldOneIsDamagedWhileInUse) {
    {
        Store store(folder);
        store.SetInt("coins", 5);
        store.SetInt("hints", 2);
        store.SetInt("gone", 1);
        ASSERT_TRUE(store.SaveNow());
        fs::resize_file(folder / "player.db", 2000);
        // "hints" isn't touched after the file is cut, yet it is expected below: writing just the
        // changes to the new file would lose it.
        store.SetInt("coins", 6);
        store.Delete("gone");
        EXPECT_TRUE(store.SaveNow());
    }
    EXPECT_TRUE(fs::exists(folder / "player.damaged-1.db"));
    EXPECT_EQ(Store(folder).All(), (StoreValues{{"coins", 6}, {"hints", 2}}));
}

// As a program does that synchronises folders, or a player who tidies up.
TEST_F(StoreTest, WritesAllValuesAgainWhenTheFileIsChangedWhileInUse) {
    const TemporaryFolder other;
    // This temporary store is closed at the end of the line, so its file is complete when it is
    // read below.
    Store(other.Path.string()).SetInt("foreign", 1);
    const fs::path file = folder / "player.db", foreign = other.Path / "player.db";
    // Lies beside the folder and not in it, so it is on the same file system and a rename is
    // enough to move the folder.
    const fs::path gone = folder.string() + "-gone";
    const std::string whole = ReadFile(foreign).value();
    const struct {
        const char* Name;
        std::function<void()> Change;
    } cases[] = {
        {"deleted", [&] { fs::remove(file); }},
        {"moved away", [&] { fs::rename(file, folder / "elsewhere.db"); }},
        {"replaced by another file", [&] { fs::copy(foreign, folder / "new"), fs::rename(folder / "new", file); }},
        {"replaced by half of another file",
         [&] { WriteFile(folder / "new", whole.substr(0, whole.size() / 2)), fs::rename(folder / "new", file); }},
        {"replaced by an empty file", [&] { WriteFile(folder / "new", ""), fs::rename(folder / "new", file); }},
        {"emptied", [&] { fs::resize_file(file, 0); }},
        {"overwritten in place", [&] { fs::copy(foreign, file, fs::copy_options::overwrite_existing); }},
        // It is moved first, because the store may still be writing its copy there.
        {"deleted with its folder", [&] { fs::rename(folder, gone), fs::remove_all(gone); }},
    };
    for (const auto& [name, change] : cases) {
        Store store(folder);
        store.SetInt("coins", 5);
        store.SetInt("hints", 2);
        ASSERT_TRUE(store.SaveNow()) << name;
        change();
        // The first save has to notice the change and write all values; the second shows that the
        // store goes on properly with the file it then has.
        for (const int coins : {6, 7}) {
            store.SetInt("coins", coins);
            EXPECT_TRUE(store.SaveNow()) << name;
            // Compares the whole map: "hints" must be back without being set again, and "foreign"
            // must not be taken over.
            EXPECT_EQ(Store(folder).All(), (StoreValues{{"coins", coins}, {"hints", 2}})) << name;
        }
    }
}

TEST_F(StoreTest, KeepsTheLastSaveWhenTheDiskIsFull) {
    {
        Store store(folder);
        store.SetInt("coins", 5);
    }
    // The limit holds for a whole process, so a child takes it on. Its exit code tells the parent
    // which check failed, from 1 to 4.
    const pid_t game = Fork([&] {
        ::signal(SIGXFSZ, SIG_IGN);
        rlimit none{}, before{};
        ::getrlimit(RLIMIT_FSIZE, &before);
        // Only the soft limit becomes 0. Lowering the hard one too would keep an ordinary process
        // from raising it again. With SIGXFSZ ignored, writing fails with an error instead of
        // ending the child.
        none.rlim_max = before.rlim_max;
        ::setrlimit(RLIMIT_FSIZE, &none);
        Store store(folder);
        if (store.GetInt("coins") != 5) ::_exit(1);
        store.SetInt("coins", 6);
        store.SetText("long", std::string(100000, 'x'));
        if (store.SaveNow() || !store.IsRefused() || store.GetInt("coins") != 6) ::_exit(2);
        if (Store(folder).GetInt("coins") != 5) ::_exit(3);
        ::setrlimit(RLIMIT_FSIZE, &before);
        // The refused values aren't set again. This save has to bring them along with the new one.
        store.SetInt("more", 1);
        ::_exit(store.SaveNow() && !store.IsRefused() ? 0 : 4);
    });
    int status = 0;
    ::waitpid(game, &status, 0);
    EXPECT_EQ(WEXITSTATUS(status), 0);
    // The child left through _exit without closing its store, so what is found here was written by
    // SaveNow.
    Store store(folder);
    EXPECT_EQ(store.GetInt("coins"), 6);
    EXPECT_EQ(store.GetText("long").size(), 100000u);
}

TEST_F(StoreTest, SaveAndWaitEndsWhenTheValuesAreOnTheDisk) {
    Clock clock;
    Provided<Tasks> tasks{clock};
    Store store(folder);
    Scope scope{"test"};
    store.SetInt("coins", 5);
    const Task<> saving = store.SaveAndWait(scope);
    while (saving.IsRunning()) tasks.RunTurn();
    // The first store is still open, so the value can't come from the save in its destructor.
    EXPECT_EQ(Store(folder).GetInt("coins"), 5);
}

TEST_F(StoreTest, LeavesAloneWhatItCannotOpen) {
    // A directory can't be opened as a database, but it isn't a damaged file either, so it must
    // stay where it is.
    fs::create_directory(folder / "player.db");
    Store store(folder);
    store.SetInt("coins", 5);
    EXPECT_FALSE(store.SaveNow());
    EXPECT_EQ(store.GetInt("coins"), 5);
    EXPECT_TRUE(fs::is_directory(folder / "player.db"));
}

TEST_F(StoreTest, KeepsWholeFiles) {
    {
        Store store(folder);
        store.WriteFile("queue", "one");
        store.WriteFile("offers/a.png", "two");
        store.WriteFile("queue", "three");
        // The background thread may not have written the file yet; reading must give the latest
        // text all the same.
        EXPECT_EQ(store.ReadFile("queue"), "three");
    }
    Store store(folder);
    EXPECT_EQ(store.ReadFile("offers/a.png"), "two");
    store.DeleteFile("queue");
    store.DeleteFile("never");
    EXPECT_EQ(store.ReadFile("queue"), std::nullopt);
    // These names are empty, lead out of the folder, are absolute or end in a slash without naming
    // a file.
    for (const char* name : {"", "../player.db", "/tmp/x", "a/../../b", "a/"}) {
        EXPECT_THROW(store.WriteFile(name, ""), ArgumentError) << name;
    }
}

TEST_F(StoreTest, KeepsOtherKindsOfValues) {
    Store store(folder);
    SetFlag(store, "flag", true);
    // One beyond 2^53 in size, so a double would round it to ...992. Kept as text, it comes back
    // exactly.
    SetLong(store, "long", -9'007'199'254'740'993);
    SetDouble(store, "double", 0.1);
    SetTime(store, "time", FromUnixSeconds(1.5));
    SetRecord(store, "place", Vec2{1, 2});
    const StoreValues expected = {
        {"flag", 1}, {"long", "-9007199254740993"}, {"double", "0.1"}, {"time", "1.5"}, {"place", R"({"x":1,"y":2})"}};
    EXPECT_EQ(store.All(), expected);
    EXPECT_TRUE(GetFlag(store, "flag"));
    EXPECT_EQ(GetLong(store, "long"), -9'007'199'254'740'993);
    EXPECT_EQ(GetDouble(store, "double"), 0.1);
    EXPECT_EQ(GetTime(store, "time"), FromUnixSeconds(1.5));
    EXPECT_EQ(GetRecord<Vec2>(store, "place"), (Vec2{1, 2}));

    store.SetText("comma", "1,5");
    store.SetText("word", "soon");
    EXPECT_EQ(GetDouble(store, "comma"), 1.5);
    // Text that isn't a number gives the default, as a missing key would.
    EXPECT_EQ(GetDouble(store, "word", 7), 7);
    EXPECT_EQ(GetTime(store, "word", FromUnixSeconds(7)), FromUnixSeconds(7));
    EXPECT_EQ(GetRecord<Vec2>(store, "missing"), std::nullopt);
    EXPECT_EQ(GetRecord<Vec2>(store, "word"), std::nullopt);
    // Writing a record over text that can't be read as one keeps the old text under a second key.
    SetRecord(store, "word", Vec2());
    EXPECT_EQ(store.GetText("word.unreadable"), "soon");
}

// The whole game, killed while it is played.
#include <gtest/gtest.h>
#include <poll.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <csignal>
#include <random>

#include "app/data/wallet.h"
#include "ecs/contexts.h"
#include "engine/store/store.h"
#include "game/map/map_records.h"
#include "testing/test_game.h"

namespace {

using namespace std::chrono_literals;
using SteadyClock = std::chrono::steady_clock;

// Earns and spends in every frame, and tells each balance. What is taken is always half of what stays.
[[noreturn]] void Play(const std::string& data, int coins, int report) {
    TestGame game(data);
    // The game empties this wallet once, when it first starts.
    while (!Maybe<Wallet>() || !Game().Has<MapPopulated>()) game.Runs.Frame();

    Wallet& wallet = The<Wallet>();
    // The balance loaded after a kill must be the one the parent read from the store. `_exit` ends
    // the forked child without running the exit handlers it inherited from the test process.
    if (wallet.GetBalance("GC") != coins) ::_exit(1);
    while (true) {
        // Each round adds 3 and takes 1, so the balance grows by 2 while the spent amount grows by
        // 1: after ten rounds, 20 and 10.
        wallet.AddCurrency("GC", 3);
        if (!wallet.TryTakeCurrency("GC", 1)) ::_exit(2);
        game.Runs.Frame();
        coins = wallet.GetBalance("GC");
        if (::write(report, &coins, sizeof coins) < 0) ::_exit(3);
        ::usleep(5000);
    }
}

}  // namespace

TEST(Progress, LosesAtMostASecondWhenTheGameIsKilled) {
    const TemporaryFolder folder;
    std::mt19937 random(5);
    int coins = 0;
    for (int kill = 0; kill < 3; ++kill) {
        int reports[2];
        ASSERT_EQ(::pipe(reports), 0);
        const pid_t game = ::fork();
        // Play never returns, so the child cannot go on into the parent's loop.
        if (game == 0) Play(folder.Path, coins, reports[1]);
        ::close(reports[1]);

        int balance = 0, safe = coins;
        // This waits until the child has loaded and played a frame. If the child exits early, the
        // read returns 0 bytes, because the parent has closed its own writing end.
        ASSERT_EQ(::read(reports[0], &balance, sizeof balance), ssize_t{sizeof balance})
            << "it did not come back whole";
        const auto end = SteadyClock::now() + 1s + std::chrono::milliseconds(random() % 300);
        while (SteadyClock::now() < end) {
            ASSERT_EQ(::read(reports[0], &balance, sizeof balance), ssize_t{sizeof balance});
            // Only balances read more than a second before the end must survive. With 200 extra
            // milliseconds, that is the last one from the first 200.
            if (SteadyClock::now() < end - 1s) safe = balance;
        }
        ::kill(game, SIGKILL);
        ::waitpid(game, nullptr, 0);
        ::close(reports[0]);

        Store store(folder.Path);
        coins = store.GetInt("Game.Currency.GC");
        EXPECT_GE(coins, safe);
        // An earning saved without its spending, or the reverse, would break this ratio.
        EXPECT_EQ(coins, 2 * store.GetInt("Game.CurrencySpent.GC"));
    }
}

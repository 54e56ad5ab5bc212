/*
 * Runs RetryOnException through a table of cases against a task that fails a set number of times.
 * Try counts its runs in Trials, the delay callback records the try numbers it is given, and
 * TellEnd stores the result or the error text. Each case has its own clock and scope, so nothing
 * carries over.
 */
#include "base/tasks/retry.h"

#include <gtest/gtest.h>

#include "base/core/log.h"

namespace {

struct Trials {
    int Failures;  // before it succeeds
    int Tries = 0;
    std::vector<int> Waits = {};
    std::string End = {};
};

Task<int> Try(Scope&, Trials* trials) {
    co_await Turn();
    // Counts first, then compares: with Failures 2, runs 1 and 2 throw and run 3 returns 3.
    if (++trials->Tries <= trials->Failures) Fail("failure {}", trials->Tries);
    co_return trials->Tries;
}

Task<> TellEnd(Scope&, Task<int> result, Trials* trials) {
    try {
        trials->End = fmt::format("try {}", co_await result);
    } catch (const RetryException& error) {
        trials->End = error.what();
    }
}

TEST(RetryOnException, GoesOnUntilItSucceedsOrWasTriedOftenEnough) {
    struct Case {
        int Failures, Retries;
        std::vector<int> Waits;
        const char* End;
    };
    // Retries come on top of the first try, so 2 retries allow 3 tries; -3 counts as 0 and leaves
    // one.
    const Case cases[] = {
        {0, 5, {0}, "try 1"},
        {2, 5, {0, 1, 2}, "try 3"},
        {2, 2, {0, 1, 2}, "try 3"},
        {9, 2, {0, 1, 2}, "Error after 3 tries.\n  failure 1\n  failure 2\n  failure 3"},
        {9, -3, {0}, "Error after 1 tries.\n  failure 1"},
    };
    for (const Case& c : cases) {
        Clock clock;
        Provided<Tasks> tasks{clock};
        Scope life{"test"};
        int warnings = 0;
        const LogWatch watch([&](const LogLine&) { ++warnings; });
        Trials trials{c.Failures};
        const auto once = [&] { return Try(life, &trials); };
        const auto wait = [&](int tries) {
            trials.Waits.push_back(tries);
            return 1.0;
        };
        TellEnd(life, RetryOnException<int>(life, once, c.Retries, wait), &trials).Forget();
        EXPECT_EQ(trials.Tries, 0);  // it waits first
        // End stays empty until TellEnd has a number or a RetryException, so this steps through
        // all delays and tries.
        while (trials.End.empty()) {
            clock.Advance(0.5);
            tasks.RunTurn();
        }
        EXPECT_EQ(trials.End, c.End);
        EXPECT_EQ(trials.Waits, c.Waits) << c.End;
        // One warning for each failed try: 9 failures with 2 retries give min(9, 3) = 3.
        EXPECT_EQ(warnings, std::min(c.Failures, trials.Tries)) << c.End;
    }
}

}  // namespace

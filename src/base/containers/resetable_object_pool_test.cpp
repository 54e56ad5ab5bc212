/*
 * Follows two objects through a pool that keeps one idle, recording each hook call in a string.
 */
#include "base/containers/resetable_object_pool.h"

#include <gtest/gtest.h>

#include <string>

TEST(ResetableObjectPool, UsesThingsAgain) {
    int made = 0;
    std::string told;
    {
        ResetableObjectPool<int> pool({.Make = [&] { return ++made; },
                                       .OnTake = [&](int& i) { told += "+" + std::to_string(i); },
                                       .OnReturn = [&](int& i) { told += "-" + std::to_string(i); },
                                       .Destroy = [&](int& i) { told += "x" + std::to_string(i); }},
                                      1);
        const int first = pool.Take(), second = pool.Take();
        pool.Return(first);
        // The check comes before OnReturn, so the refused return leaves no second -1 in the
        // record.
        EXPECT_THROW(pool.Return(first), InvalidOperation);
        pool.Return(second);  // one too many
        EXPECT_EQ(pool.Take(), first);
        pool.Return(first);
    }
    // x2 is the object beyond the limit; x1 comes from the pool's destructor at the end of the
    // block.
    EXPECT_EQ(told, "+1+2-1-2x2+1-1x1");
}

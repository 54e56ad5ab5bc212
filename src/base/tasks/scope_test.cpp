/*
 * Checks the order in which scopes and signals run callbacks, and that a callback may change or
 * delete the very object that is calling it. The callbacks append characters to a string, so one
 * comparison covers both who ran and when.
 */
#include "base/tasks/scope.h"

#include "base/tasks/signal.h"

#include <gtest/gtest.h>

#include <memory>

TEST(Scope, EndsTheNewestFirst) {
    std::string told;
    const auto tell = [&](char what) { return [&told, what] { told += what; }; };

    Scope app("app");
    Scope map("map", app);
    Scope popup("popup", map);
    app.Defer(tell('a'));
    popup.Defer(tell('p'));
    map.Defer(tell('m'));
    map.End();
    EXPECT_EQ(told, "mp");
    map.Defer(tell('x'));  // at once: it has ended
    Scope late("late", map);
    EXPECT_TRUE(late.HasEnded());
    EXPECT_EQ(told, "mpx");

    // Reopening makes map the newest entry of app, after the callback 'a', so ending app tells 'n'
    // first.
    map.Reopen(app);
    map.Defer(tell('n'));
    app.End();
    EXPECT_EQ(told, "mpxna");
}

TEST(Scope, WhatEndsMayEndReopenOrDeleteIt) {
    std::string told;
    auto scope = std::make_unique<Scope>("scope");
    scope->Defer([&] { told += '1'; });
    scope->Defer([&] {
        scope->Reopen();  // ends the first, and what starts now lives on
        scope->Defer([&] { told += '2'; });
    });
    scope->Defer([&] { scope->End(); });
    scope->Defer([] { throw std::runtime_error("broken lock"); });
    scope->End();
    EXPECT_EQ(told, "1");
    EXPECT_FALSE(scope->HasEnded());

    scope->Defer([&] { scope.reset(); });
    scope->End();
    EXPECT_EQ(told, "12");
}

TEST(Signal, CallsInOrderWhoeverStillListens) {
    std::string told;
    auto signal = std::make_unique<Signal<char>>();
    Scope life("life");
    Connection second, fourth;

    signal->Connect(life, [&](char what) {
        told += what;
        told += '1';
        second.Stop();
        if (what == 'a') signal->Connect(life, [&](char) { told += '5'; });  // from the next time on
    });
    second = signal->Connect([&](char) { told += '2'; });
    Connection third = signal->Connect([&](char what) {
        told += '3';
        if (what == 'a') signal->Raise('b');
        third.Stop();
        throw std::runtime_error("no map");
    });
    fourth = signal->Connect([&](char) { told += '4'; });

    // The nested Raise('b') also reaches '5', which was connected before it began, while the outer
    // one had fixed its end before '5'. So 'b' gives 1345, between the 13 and the 4 of 'a'.
    signal->Raise('a');
    EXPECT_EQ(told, "a13b13454");

    told.clear();
    const Connection moved = std::move(fourth);
    life.End();
    signal->Raise('c');
    EXPECT_EQ(told, "4");

    told.clear();
    // The running handler deletes the signal that calls it: the walk must survive this, skip '6'
    // and leave these connections empty.
    const Connection last = signal->Connect([&](char) { signal.reset(); });
    const Connection never = signal->Connect([&](char) { told += '6'; });
    signal->Raise('d');
    EXPECT_EQ(told, "4");
    EXPECT_FALSE(moved || last || never);
}

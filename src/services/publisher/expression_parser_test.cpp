/*
 * Runs a table of conditions against one set of values, covering precedence, number and text
 * comparison, missing values, and malformed input that has to come out as false.
 */
#include "services/publisher/expression_parser.h"

#include <gtest/gtest.h>

TEST(ExpressionParser, EvaluatesConditionsAndTakesEveryFailureAsFalse) {
    // "digit" and "five" hold the same 5 as a text and as a number, to show that == keeps the
    // kinds apart. The empty braces leave "missing" as std::monostate, which is a known name
    // without a value, unlike "unknown", which is not in the map.
    const ConditionContext context = {{"level", 20.0}, {"ltv", 0.5},  {"newSession", false}, {"name", "a b"},
                                      {"digit", "5"},  {"five", 5.0}, {"missing", {}}};
    struct Case {
        const char* Condition;
        bool Holds;
    };
    const Case cases[] = {
        {"level >= 20", true},
        {"level>20", false},
        {"ltv >= 0.5", true},
        {"level < 1,000.5", true},
        {"!newSession && level > 3", true},
        {"true || false && false", true},
        {"(true || false) && false", false},
        {R"(name == "a b")", true},
        {R"(digit == "5")", true},
        {R"(five == "5")", false},
        {R"(level < "3")", true},  // as texts
        {"missing < -1", true},
        {"(level > 3", true},
        {"level > 3)", true},
        {"unknown > 3 || true", false},
        {"level = 20", false},
        {"!name", false},
        {"name || true", false},
        {"level >", false},
        {"level level", false},
        {"", false},
    };
    // The condition is printed on failure, as the cases have no names of their own.
    for (const Case& c : cases) EXPECT_EQ(EvaluateExpression(context, c.Condition), c.Holds) << c.Condition;
}

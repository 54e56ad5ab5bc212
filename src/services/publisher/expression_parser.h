// Evaluates the conditions of the publisher's rules, such as: level >= 20 && !newSession && country == "DE"
#pragma once

#include <map>
#include <string>
#include <string_view>
#include <variant>

// Numbers of every kind are compared as doubles. std::monostate is a value that is missing, which sorts first.
using ConditionValue = std::variant<std::monostate, bool, double, std::string>;
using ConditionContext = std::map<std::string, ConditionValue, std::less<>>;

// A malformed condition, an unknown name or a value of the wrong type makes the condition false. Nothing is logged.
bool EvaluateExpression(const ConditionContext& context, std::string_view expression);

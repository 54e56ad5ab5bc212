// Named yes-or-no questions about the game, from which features build their rules:
//
//   const Predicate isRich{"IsRichPredicate", [] { return Coins() > 1000; }};
//   if (AreAllPredicatesSatisfied(rules)) ShowOffer();
#pragma once

#include <algorithm>
#include <functional>
#include <span>
#include <string>
#include <vector>

template <class... Args>
struct BasicPredicate {
    std::string Name;
    std::function<bool(Args...)> IsSatisfied;
    std::function<std::string()> Description = {};  // optional details for the state text
};
using Predicate = BasicPredicate<>;

Predicate AlwaysPredicate();
Predicate InvertPredicate(Predicate predicate);  // its description is the state text of `predicate`

// Asks in order and stops at the first that is not satisfied. An empty list is satisfied.
bool AreAllPredicatesSatisfied(std::span<const Predicate> predicates);

// The same as one predicate, which hands its arguments to each condition: AndPredicate<GameEntity>({a, b}).
template <class... Args>
BasicPredicate<Args...> AndPredicate(std::vector<BasicPredicate<Args...>> conditions) {
    return {"AndPredicate", [conditions = std::move(conditions)](Args... args) {
                return std::ranges::all_of(conditions, [&](const auto& each) { return each.IsSatisfied(args...); });
            }};
}

// For logs and the debug panel: "AlwaysPredicate: True [Always satisfied]".
std::string GetPredicateSateString(const Predicate& predicate);
std::string GetPredicatesSateString(std::span<const Predicate> predicates);  // one line for each

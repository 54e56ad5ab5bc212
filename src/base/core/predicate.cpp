/*
 * Builds predicates and describes their current state as text for people to read.
 */
#include "base/core/predicate.h"

Predicate AlwaysPredicate() {
    return {"AlwaysPredicate", [] { return true; }, [] { return "Always satisfied"; }};
}

Predicate InvertPredicate(Predicate predicate) {
    // Both lambdas hold copies, so the result does not depend on the argument's lifetime. The
    // description shows the inner state: inverting AlwaysPredicate reads "InvertPredicate: False
    // [AlwaysPredicate: True [Always satisfied]]".
    return {"InvertPredicate", [test = predicate.IsSatisfied] { return !test(); },
            [predicate] { return GetPredicateSateString(predicate); }};
}

bool AreAllPredicatesSatisfied(std::span<const Predicate> predicates) {
    // Stops at the first unsatisfied predicate; an empty span counts as satisfied.
    return std::ranges::all_of(predicates, [](const Predicate& each) { return each.IsSatisfied(); });
}

std::string GetPredicateSateString(const Predicate& predicate) {
    const std::string state = predicate.Name + (predicate.IsSatisfied() ? ": True" : ": False");
    return predicate.Description ? state + " [" + predicate.Description() + "]" : state;
}

std::string GetPredicatesSateString(std::span<const Predicate> predicates) {
    std::string lines;
    for (const Predicate& each : predicates) lines += GetPredicateSateString(each) + "\n";
    return lines;
}

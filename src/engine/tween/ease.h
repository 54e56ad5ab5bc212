// How a motion runs: progress in time from 0 to 1 in, progress along the way out. Back and elastic leave 0 to 1.
#pragma once

#include <functional>
#include <string>
#include <string_view>

namespace ease {

using Function = float (*)(float);

float Linear(float t);
float InSine(float t);
float OutSine(float t);
float InOutSine(float t);
float InQuad(float t);
float OutQuad(float t);
float InOutQuad(float t);
float InCubic(float t);
float OutCubic(float t);
float InOutCubic(float t);
float InQuart(float t);
float OutQuart(float t);
float InOutQuart(float t);
float InQuint(float t);
float OutQuint(float t);
float InOutQuint(float t);
float InExpo(float t);
float OutExpo(float t);
float InOutExpo(float t);
float InCirc(float t);
float OutCirc(float t);
float InOutCirc(float t);
float InBack(float t);
float OutBack(float t);
float InOutBack(float t);
float InElastic(float t);
float OutElastic(float t);
float InOutElastic(float t);
float InBounce(float t);
float OutBounce(float t);
float InOutBounce(float t);

// By the name above, in either case: "OutBack", "outBack"; null when there is none.
Function Find(std::string_view name);

// Gathers speed in the first part of the time, slows down in the last one and runs evenly between them.
std::function<float(float)> AttackDecay(float attack, float decay);

}  // namespace ease

// One of these as content names it; none unless told.
struct EaseName {
    ease::Function Is = nullptr;
    friend bool operator==(EaseName, EaseName) = default;
};
bool FromText(std::string_view text, EaseName& ease);
std::string ToText(EaseName ease);

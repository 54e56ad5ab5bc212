// Easing functions, which map time from 0 to 1 to progress. The back and elastic eases overshoot that range.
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

// Finds an ease by name, such as "OutBack" or "outBack". Returns null if there is none.
Function Find(std::string_view name);

// Accelerates during the `attack` fraction of the time, decelerates during `decay`, and is linear in between.
std::function<float(float)> AttackDecay(float attack, float decay);

}  // namespace ease

// An ease that is serialized by its name. The default is none.
struct EaseName {
    ease::Function Function = nullptr;
    friend bool operator==(EaseName, EaseName) = default;
};
bool FromText(std::string_view text, EaseName& ease);
std::string ToText(EaseName ease);

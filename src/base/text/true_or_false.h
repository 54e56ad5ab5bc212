// A truth value as events and log lines spell it.
#pragma once

constexpr const char* TrueOrFalse(bool value) { return value ? "True" : "False"; }

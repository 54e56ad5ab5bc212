// The content check for templates. It builds each one, compares it with its class, and lays it out in every language at
// three upright and three landscape screen sizes. It returns one line per mistake, with file and line number. A
// template with Screen=Desktop in its first line is laid out only at the landscape ones, on a canvas with the reference
// DesktopReference.
#pragma once

#include <string>
#include <vector>

#include "base/math/math.h"

class Interface;
class Texts;
class View;

// Twice a common monitor, so that the theme's widgets have half the size that fingers need.
inline constexpr Vec2 DesktopReference{3840, 2160};

struct CheckedLanguage {
    std::string Name;
    const ::Texts* Texts = nullptr;
};

std::vector<std::string> CheckTemplates(Interface& interface, const std::vector<CheckedLanguage>& languages);

// The buttons and pictures that reach below the panel around them, because the content of an open view is too high for
// the screen. One line for each, with file and line number.
std::vector<std::string> FindHangingWidgets(const View& view);

// The content check of templates: makes them all, compares them with their classes, and lays each of them out in every
// language at three sizes of screen. Each mistake is one line that names file and place.
#pragma once

#include <string>
#include <vector>

class Interface;
class Texts;

struct CheckedLanguage {
    std::string Name;
    const ::Texts* Texts = nullptr;
};

std::vector<std::string> CheckTemplates(Interface& interface, const std::vector<CheckedLanguage>& languages);

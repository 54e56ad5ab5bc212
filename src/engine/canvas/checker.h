// The content check for templates. It builds each one, compares it with its class, and lays it out in every language at
// three screen sizes. It returns one line per mistake, with file and line number.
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

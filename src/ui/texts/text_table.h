// The texts of a language: lines of `key = value` in all files of content/texts/<language>. English is "base".
//
//     # a comment
//     compass.text = Points to hidden things\nfor a while. \
//         This goes on here.
//     compass.title = ${compass.name}!
//
// ${...} stands for another text of the table; what has no key there stays, for values that code fills in.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/canvas/language/texts.h"

class Problems;

class TextTable : public Texts {
public:
    // Malformed lines and repeated keys are reported. Of a repeated key the later line wins.
    void Read(std::string_view text, std::string_view file, Problems& problems);

    const std::string* Find(std::string_view key) const override;
    std::vector<std::string_view> Keys() const;

    // For players with a mouse: each text that is also there with the ending "WithMouse" gets those words.
    void UseWordsForMouse();

    // For the content check: reports the texts that `translated` lacks or has too many, and those with misspelt values.
    // A missing one is expected in that file of `folder` which is named like the file of the original.
    void CheckTranslation(const TextTable& translated, const std::string& folder, Problems& problems) const;

private:
    friend TextTable ReadTextTable(const std::vector<std::string>& contents, const std::string& language,
                                   Problems& problems);
    struct Entry {
        std::string Written;
        std::shared_ptr<const std::string> File = {};
        int Line = 0;
        std::optional<std::string> Filled = {};  // if others are named in it
    };
    struct Hash {
        using is_transparent = void;
        std::size_t operator()(std::string_view text) const { return std::hash<std::string_view>{}(text); }
    };

    void ReadLines(std::string_view text, std::string_view file, Problems& problems);
    void FillIn();  // after the last line, because any may be named
    std::string Filled(const std::string& text) const;

    std::unordered_map<std::string, Entry, Hash, std::equal_to<>> texts;
};

// Reads the language from all the given content folders (authored and generated).
TextTable ReadTextTable(const std::vector<std::string>& contents, const std::string& language, Problems& problems);
std::vector<std::string> TextLanguages(const std::string& content);  // "base" and the others

// The template and theme files. A template is read and built into a prototype at its first use; the content check does
// so with all of them.
#pragma once

#include <deque>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/canvas/language/field_value_reader.h"
#include "engine/canvas/language/lines.h"
#include "engine/canvas/language/prototype.h"
#include "engine/canvas/language/vocabulary.h"

class Fonts;
class Pictures;
class Problems;
class Texts;
class Theme;

namespace canvas {

class Library {
public:
    Library(const Theme& theme, Pictures& pictures) : theme(theme), pictures(pictures) {}
    ~Library();

    void Read(const std::string& file, std::string text, Problems& problems);
    void ReadAll(Problems& problems);     // also what nothing has used yet, to find its mistakes
    void CheckKinds(Problems& problems);  // after the last file, and before a template is built

    // Turns on the validation of picture names.
    void CheckPictureNames() { checksPictureNames = true; }
    void SetTexts(const Texts* value, Problems& problems);  // also updates the prototypes already built
    void SetClasses(const std::map<std::string, ViewClass, std::less<>>* value) { classes = value; }

    // Returns null if the template is missing or cannot be built. Its errors are reported once, when it is built.
    const Prototype* Find(std::string_view name, Problems& problems);
    std::string_view NextUnbuilt();  // each is returned once at most; empty after the last one
    bool Has(std::string_view name) const { return templates.contains(name); }
    std::vector<std::string_view> Names() const;  // of all templates
    std::string_view Attribute(std::string_view name, std::string_view attribute) const;

    // The class registered under the template's name, or under the name that its first line gives as Class="...".
    const ViewClass* ClassOf(std::string_view name) const;

    // A prototype to show instead of a missing template. It displays the error and closes when touched.
    const Prototype* Placeholder(std::string_view name);

    // Looks up a translation. A missing key returns null and is reported once.
    const std::string* FindText(std::string_view key);
    std::string ShownText(const WrittenValue& written);
    std::string_view GroupSeparator() const;  // of the language, for numbers

    // Whether the template is used as a list row or as part of another template. Any may be while some are unread.
    bool IsPart(std::string_view name) const { return !unread.empty() || parts.contains(name); }

    // Reports members of view classes that no template uses.
    void CheckClasses(Problems& problems);

    // Look up theme motions and report unknown names. MotionsNumber turns a list like "Glint,Pulse" into an id for
    // nodes.
    const Animation* FindMotion(std::string_view name, Problems& problems);
    std::uint16_t MotionsNumber(std::string_view names, std::string& fault);
    const std::vector<const Animation*>& MotionsOf(std::uint16_t number) const { return motionSets[number]; }

    const std::string& SoundName(std::uint16_t number, SoundEvent event) const {
        return sounds[number].Names[static_cast<int>(event)];
    }

private:
    friend class Builder;
    const Line& ReadWhole(std::string_view name, Problems& problems);
    void CheckOperations(const Prototype& prototype, const ViewClass* type, Problems& problems);

    const Theme& theme;
    Pictures& pictures;
    bool checksPictureNames = false;
    const Texts* texts = nullptr;
    std::set<std::string, std::less<>> missingTexts;
    const std::map<std::string, ViewClass, std::less<>>* classes = nullptr;

    struct File {
        std::string Name, Text;
    };
    std::deque<File> files;
    WidgetKinds kinds;
    Vocabulary vocabulary{kinds};
    std::map<std::string, TopLine, std::less<>> templates;
    std::set<std::string_view> unread;         // the templates of which only the top line is read
    std::set<std::string, std::less<>> parts;  // templates used inside other templates
    std::map<std::string, std::unique_ptr<Prototype>, std::less<>> prototypes;
    std::string lastUnbuilt;  // that was returned
    std::map<std::string, Line, std::less<>> motionLines;
    std::map<std::string, Animation, std::less<>> motions;
    std::vector<std::vector<const Animation*>> motionSets{{}};
    std::vector<SoundSet> sounds{SoundSet{}};
    FieldValueReader fieldValues{theme, pictures, sounds};
    std::set<std::string> usedMembers;         // of the classes, as "Class.Name"
    std::vector<std::string_view> buildStack;  // the stack of templates being built
};

}  // namespace canvas

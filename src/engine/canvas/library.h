// Everything that the files of templates and themes say. A template becomes a prototype at its first use; the check
// makes them all.
#pragma once

#include <deque>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/canvas/lines.h"
#include "engine/canvas/prototype.h"
#include "engine/canvas/setting_reader.h"
#include "engine/canvas/vocabulary.h"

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

    void Read(const std::string& file, std::string_view text, Problems& problems);
    void CheckKinds(Problems& problems);  // after the last file

    // From now on names of pictures are checked, too.
    void KnowPictures() { knowsPictures = true; }
    void SetTexts(const Texts* value, Problems& problems);  // all that was made follows
    void SetClasses(const std::map<std::string, ViewClass, std::less<>>* value) { classes = value; }

    // Null when there is no such template, or nothing can be made of it. Mistakes are added once, when it is made.
    const Prototype* Find(std::string_view name, Problems& problems);
    bool Has(std::string_view name) const { return templates.contains(name); }
    std::vector<std::string_view> Names() const;  // of all templates
    std::string_view Fact(std::string_view name, std::string_view fact) const;

    // Stands for a template that is missing: says so, and closes when it is touched.
    const Prototype* Placeholder(std::string_view name);

    // In the player's language; null, and told once, when no table has the key.
    const std::string* FindText(std::string_view key);
    std::string ShownText(const Given& says);

    // A row of a list, or part of another template.
    bool IsInside(std::string_view name) const { return parts.contains(name); }

    // What nobody in any template uses of the classes.
    void CheckClasses(Problems& problems);

    // Motions of the theme: "Pulse", "Glint,Pulse"; what is wrong is told. Widgets keep the number.
    const Animation* FindMotion(std::string_view name, Problems& problems);
    std::uint16_t MovesNumber(std::string_view names, std::string& fault);
    const std::vector<const Animation*>& MovesOf(std::uint16_t number) const { return moves[number]; }

    const std::string& SoundName(std::uint16_t number, int event) const { return sounds[number].Names[event]; }

private:
    friend class Builder;
    void CheckOperations(const Prototype& prototype, const ViewClass* type, Problems& problems);

    const Theme& theme;
    Pictures& pictures;
    bool knowsPictures = false;
    const Texts* texts = nullptr;
    std::set<std::string, std::less<>> missingTexts;
    const std::map<std::string, ViewClass, std::less<>>* classes = nullptr;

    std::deque<std::string> files;
    WidgetKinds kinds;
    Vocabulary words{kinds};
    std::map<std::string, Line, std::less<>> templates;
    std::set<std::string, std::less<>> parts;  // those that lie in others
    std::map<std::string, std::unique_ptr<Prototype>, std::less<>> prototypes;
    std::map<std::string, Line, std::less<>> motionLines;
    std::map<std::string, Animation, std::less<>> motions;
    std::vector<std::vector<const Animation*>> moves{{}};
    std::vector<SoundSet> sounds{SoundSet{}};
    SettingReader settings{theme, pictures, sounds};
    std::set<std::string> used;              // "Class.Name" of what templates use
    std::vector<std::string_view> inMaking;  // templates, each part of the one before it
};

}  // namespace canvas

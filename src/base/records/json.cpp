/*
 * Writes and reads JSON for objects that are known only by a pointer and a runtime Type. Writer
 * recurses through the kinds and appends to one string. Reader parses the text straight into the
 * object, without a tree in between, and its methods share the position `at`. A value of the wrong
 * type is reported with its path and line, and reading goes on; a syntax error throws NoJson,
 * which ends the parse in ReadDocument. The object may be partly filled by then, so callers must
 * heed the returned bool.
 */
#include "base/records/json.h"

#include "base/text/did_you_mean.h"
#include "base/text/lines.h"

#include <algorithm>
#include <cmath>
#include <set>

namespace {

constexpr std::string_view ClassName = "Class";
// Parallel tables: a letter after a backslash means the character at the same index in the other
// table, such as 'n' for a line feed. The slash matters only for reading, since WriteText does not
// stop at it.
constexpr std::string_view EscapeLetters = "\"\\bfnrt/", EscapeMeanings = "\"\\\b\f\n\r\t/";

class Writer {
public:
    std::string Text;

    // The value must point to an object of exactly this type, since the casts below cannot check
    // it.
    void Write(const Type& type, const void* value) {
        switch (type.Kind) {
            case Kind::Bool:
            case Kind::Int:
                Text += ToText(type, value);
                break;
            case Kind::Enum:
                // Enumerations are saved by number, so renumbering the enumerators changes the
                // meaning of saved files.
                Text += ToText(type.Number(value));
                break;
            case Kind::Float:
                WriteNumber(*static_cast<const float*>(value));
                break;
            case Kind::Double:
                WriteNumber(*static_cast<const double*>(value));
                break;
            case Kind::Text:
                WriteText(*static_cast<const std::string*>(value));
                break;
            case Kind::Worded:
            case Kind::Asset:
                WriteText(type.Word(value));
                break;
            case Kind::Json: {
                // The text goes out as it stands, without quotes or escapes, so it must already be
                // one JSON value.
                const std::string json = type.Word(value);
                Text += json.empty() ? "null" : json;
                break;
            }
            case Kind::Optional:
                if (type.Count(value)) {
                    Write(type.ElementType(), type.ElementAt(value, 0));
                } else {
                    Text += "null";
                }
                break;
            case Kind::List:
                WriteList(type, value);
                break;
            case Kind::Map:
                WriteMap(type, value);
                break;
            case Kind::Record:
                WriteRecord(type, value);
                break;
            case Kind::Choice:
                // The record has the type that ClassOf returns, not the Base of the choice, so its
                // fields are listed by that type.
                if (const Type* chosen = type.ClassOf(value)) {
                    WriteRecord(*chosen, type.RecordOf(value), true);
                } else {
                    Text += "null";
                }
                break;
        }
    }

private:
    template <class T>
    void WriteNumber(T number) {
        Text += std::isfinite(number) ? ToText(number) : "null";  // JSON has no NaN or infinity
    }

    void WriteText(std::string_view text) {
        Text += '"';
        std::size_t written = 0;
        for (std::size_t i = 0; i < text.size(); ++i) {
            const char letter = text[i];
            // Ordinary letters are copied in runs, and `written` marks where the uncopied run
            // begins. Without the cast, the bytes of UTF-8 letters would be negative where char is
            // signed, and would be escaped.
            if (static_cast<unsigned char>(letter) >= ' ' && letter != '"' && letter != '\\') continue;
            Text.append(text, written, i - written);
            written = i + 1;
            if (const std::size_t known = EscapeMeanings.find(letter); known != EscapeMeanings.npos) {
                Text += '\\';
                Text += EscapeLetters[known];
            } else {
                Text += fmt::format("\\u{:04x}", letter);
            }
        }
        Text.append(text, written);
        Text += '"';
    }

    void WriteList(const Type& type, const void* value) {
        Text += '[';
        for (std::size_t i = 0; i < type.Count(value); ++i) {
            if (i) Text += ',';
            Write(type.ElementType(), type.ElementAt(value, i));
        }
        Text += ']';
    }

    void WriteMap(const Type& type, const void* value) {
        Text += '{';
        for (std::size_t i = 0; i < type.Count(value); ++i) {
            if (i) Text += ',';
            WriteText(type.KeyAt(value, i));
            Text += ':';
            Write(type.ElementType(), type.ElementAt(value, i));
        }
        Text += '}';
    }

    void WriteRecord(const Type& type, const void* value, bool withClass = false) {
        Text += '{';
        if (withClass) {
            WriteText(ClassName);
            Text += ':';
            WriteText(type.Name);
        }
        // The class entry counts as the first member, so the field after it needs a comma.
        bool first = !withClass;
        for (const Field& field : type.Fields) {
            const Type& fieldType = field.ValueType();
            // Reading does not touch a field that is missing from the text, so a skipped field
            // keeps whatever the target object held before.
            if (field.SkipsEmpty && IsEmpty(fieldType, field.In(value))) continue;
            if (!first) Text += ',';
            first = false;
            WriteText(field.Name);
            Text += ':';
            Write(fieldType, field.In(value));
        }
        Text += '}';
    }

    // Numbers, enumerations, records and choices do not count as empty, even if they are 0 or hold
    // nothing, so SkipEmpty has no effect on them.
    static bool IsEmpty(const Type& type, const void* value) {
        switch (type.Kind) {
            case Kind::Text:
            case Kind::Asset:
            case Kind::Json:
                return ToText(type, value).empty();
            case Kind::Optional:
            case Kind::List:
            case Kind::Map:
                return type.Count(value) == 0;
            default:
                return false;
        }
    }
};

// The path of the value being read, such as Areas[2].Position.x
struct Place {
    // Each level points to the Place of its caller on the stack, so the path costs nothing until a
    // problem is reported. A Place must not outlive its Outer.
    const Place* Outer = nullptr;
    std::string_view Name = {};
    std::size_t Index = 0;

    std::string Path() const {
        // The root adds nothing. For Areas[2].Position, the levels give "Areas", then "Areas[2]"
        // from an empty Name and Index 2, then the name after a dot.
        if (!Outer) return {};
        const std::string outer = Outer->Path();
        if (Name.empty()) return fmt::format("{}[{}]", outer, Index);
        return outer.empty() ? std::string(Name) : fmt::format("{}.{}", outer, Name);
    }
};

class Reader {
public:
    // Good for one document only: the position and the result are not reset. The text and the
    // problems must outlive the reader.
    Reader(std::string_view text, Problems& problems, const JsonReading& how)
        : text(text), problems(problems), how(how) {}

    bool ReadAll(const Type& type, void* value) {
        return ReadDocument([&] { Read(type, value, {}); });
    }

    // Needs no Type: Skip walks through the whole document and checks its syntax. Repeated names
    // are reported only in this mode.
    bool CheckAll() {
        reportsRepeated = true;
        return ReadDocument([&] { Skip(); });
    }

    bool ReadAll(std::string_view objectName, std::span<const JsonSection> sections) {
        const Place root;
        const auto readMember = [&](std::string_view name, std::size_t start) {
            const Place inner{&root, name};
            for (const JsonSection& section : sections) {
                // The first section with a matching field takes the value, and the rest are not
                // asked. With AnyCase, a match in an earlier section that differs in case
                // therefore wins over an exact one in a later section.
                if (const Field* field = Find(*section.RecordType, name)) {
                    Read(field->ValueType(), field->In(section.Record), inner);
                    return;
                }
            }
            Skip();
            if (how.ReportUnknown) Report(start, inner, fmt::format("{} has no such field", objectName));
        };
        return ReadDocument([&] { ForEachMember(readMember); });
    }

private:
    template <class ReadValue>
    bool ReadDocument(ReadValue readValue) {
        if (text.starts_with("\xEF\xBB\xBF")) at = 3;  // skip a byte order mark
        try {
            readValue();
            SkipBlanks();
            if (at < text.size()) Break("there is more text after the end");
        } catch (const NoJson&) {
        }
        // NoJson needs no handling of its own, because Break has already reported the mistake and
        // cleared `good`.
        return good;
    }

    struct NoJson {};  // thrown on a syntax error, which ends the parse

    // Reading recurses once or more per level, so the nesting limit also bounds the use of the
    // stack.
    static constexpr int DeepestNesting = 200, MostReported = 1000;

    void Report(std::size_t where, const Place& place, std::string_view message) {
        // Set before the limit is checked, so the result is false even if the problem itself is no
        // longer listed.
        good = false;
        // Limit the reports: each one scans the text for its line number.
        if (++reported > MostReported) return;
        const int line = how.FirstLine - 1 + LineNumber(text, where);
        const std::string path = place.Path();
        problems.Add(how.File, line, "{}{}{}", path, path.empty() ? "" : ": ", message);
    }
    [[noreturn]] void Break(std::string_view message) {
        Report(std::min(at, text.size()), {}, message);
        throw NoJson();
    }

    // Looks at the next letter after blanks without consuming it. It throws at the end of the
    // text, so text[at] is valid after it returns.
    char Next() {
        SkipBlanks();
        if (at >= text.size()) Break("the text ends too early");
        return text[at];
    }
    void SkipBlanks() {
        while (at < text.size() && (text[at] == ' ' || text[at] == '\n' || text[at] == '\r' || text[at] == '\t')) ++at;
    }
    bool Take(char letter) {
        if (Next() != letter) return false;
        ++at;
        return true;
    }
    void Expect(char letter) {
        if (!Take(letter)) Break(fmt::format("expected '{}', found '{}'", letter, text[at]));
    }

    // Returns false if the JSON value has the wrong type.
    bool Read(const Type& type, void* value, const Place& place) {
        const char first = Next();
        const std::size_t start = at;
        // A null empties an optional and leaves a value of another kind as it was. Skip still
        // checks that the word is valid.
        if (first == 'n') {
            Skip();
            if (type.Kind == Kind::Optional) type.Clear(value);
            return true;
        }
        switch (type.Kind) {
            case Kind::Json:
                // Skip checks the syntax and moves past the value; the text between start and at
                // is then stored unparsed.
                Skip();
                return type.SetWord(value, text.substr(start, at - start));
            case Kind::Optional: {
                // A value that is present is read in place, so a record in it keeps the fields
                // that the text omits. An absent one has to be added before it can be read, and is
                // removed again if the JSON has the wrong type.
                if (type.Count(value)) return Read(type.ElementType(), type.At(value, 0), place);
                const bool fits = Read(type.ElementType(), type.Add(value), place);
                if (!fits) type.Clear(value);
                return fits;
            }
            case Kind::List:
                if (first == '[') {
                    ReadList(type, value, place);
                    return true;
                }
                break;
            case Kind::Map:
                if (first == '{') {
                    ReadMap(type, value, place);
                    return true;
                }
                break;
            case Kind::Record:
                if (first == '{') {
                    ReadRecord(type, value, place);
                    return true;
                }
                break;
            case Kind::Choice:
                // ReadChoice reports an unknown class itself, so its result must not lead to
                // Mismatch as well.
                if (first == '{') return ReadChoice(type, value, place);
                break;
            default:
                if (ReadPlain(type, value, first)) return true;
        }
        // Nothing is consumed yet if, say, a list was wanted and a number found. Skipping the
        // value lets the parse go on after it and gives Mismatch the text to quote.
        if (at == start) Skip();
        Mismatch(start, type, place);
        return false;
    }

    bool ReadPlain(const Type& type, void* value, char first) {
        if (first == '{' || first == '[') return false;
        const bool quoted = first == '"';
        const bool wantsQuotes = type.Kind == Kind::Text || type.Kind == Kind::Asset;
        const bool takesBoth = type.Kind == Kind::Enum || type.Kind == Kind::Worded;
        // Texts and assets need quotes, enumerations and Worded types take either form, and other
        // plain values must have none. Returning here consumes nothing, so Read skips the value.
        if (quoted != wantsQuotes && !takesBoth) return false;
        if (quoted) return FromText(type, value, ReadText());
        const bool wantsNumber = type.Kind == Kind::Int || type.Kind == Kind::Float || type.Kind == Kind::Double;
        const std::size_t start = at;
        if (wantsNumber && FromText(type, value, TakeWord())) return true;  // need not be checked for being a number
        // The second try tells a wrong type from a syntax error: for an integer, true is a valid
        // word and only a mismatch, while abc makes ReadWord end the parse.
        at = start;
        return FromText(type, value, ReadWord());
    }

    void ReadRecord(const Type& type, void* value, const Place& place, bool withClass = false) {
        std::size_t next = 0;  // the fields mostly come in their order
        ForEachMember([&](std::string_view name, std::size_t start) {
            const Place inner{&place, name};
            const bool isNext = next < type.Fields.size() && type.Fields[next].Name == name;
            if (const Field* field = isNext ? &type.Fields[next] : Find(type, name)) {
                // With fields A, B and C and a text that has only A and C, `next` is 1 after A. B
                // is not C, so Find looks it up at index 2 and `next` becomes 3. An unknown name
                // leaves it unchanged.
                next = static_cast<std::size_t>(field - type.Fields.data()) + 1;
                Read(field->ValueType(), field->In(value), inner);
            } else {
                Skip();
                // ReadChoice has already used the class name in its first pass, so it is no
                // unknown field in the second.
                const bool isKnown = withClass && name == ClassName;
                if (how.ReportUnknown && !isKnown) {
                    std::vector<std::string_view> known;
                    for (const Field& field : type.Fields) known.push_back(field.Name);
                    Report(start, inner, fmt::format("{} has no such field{}", type.Name, DidYouMean(name, known)));
                }
            }
        });
    }

    // "Class" may come after other fields, so the object is parsed twice.
    bool ReadChoice(const Type& type, void* value, const Place& place) {
        const std::size_t start = at;
        std::string className;
        ForEachMember([&](std::string_view name, std::size_t) {
            if (name == ClassName && Next() == '"') {
                className = ReadText();
            } else {
                Skip();
            }
        });
        // The first pass has consumed the whole object, so after an unknown class the parse can
        // simply go on behind it.
        if (!type.Choose(value, className)) {
            Report(start, place,
                   fmt::format("'{}' is no class of {}{}", className, type.Name,
                               DidYouMean(className, type.ClassNames())));
            return false;
        }
        // Back to the opening brace, to fill the record. Choose has just made it anew, so copies
        // of the earlier choice, which share the old record, do not change.
        at = start;
        ReadRecord(*type.ClassOf(value), type.RecordOf(value), place, true);
        return true;
    }

    void ReadList(const Type& type, void* value, const Place& place) {
        type.Clear(value);
        // Each element is read completely before the next Add, which may move it. An element of
        // the wrong type stays in the list with its default value, so later ones keep their index.
        ForEachElement([&](std::size_t i) { Read(type.ElementType(), type.Add(value), {&place, {}, i}); });
    }

    void ReadMap(const Type& type, void* value, const Place& place) {
        type.Clear(value);
        ForEachMember([&](std::string_view name, std::size_t start) {
            const Place inner{&place, name};
            // A name that cannot be converted to the key type costs only this entry; its value is
            // skipped and the others are still read.
            if (void* element = type.AddKey(value, name)) {
                Read(type.ElementType(), element, inner);
            } else {
                Skip();
                Report(start, inner, "cannot be a key here");
            }
        });
    }

    const Field* Find(const Type& type, std::string_view name) const {
        // The exact name is tried first, so ignoring case cannot hide a field that matches
        // exactly.
        const Field* field = type.Find(name);
        if (field || !how.AnyCase) return field;
        const auto matches = [&](const Field& known) { return EqualAnyCase(known.Name, name); };
        const auto found = std::find_if(type.Fields.begin(), type.Fields.end(), matches);
        return found == type.Fields.end() ? nullptr : &*found;
    }

    // The value must already be consumed, because the quoted text runs from start to at.
    void Mismatch(std::size_t start, const Type& type, const Place& place) {
        constexpr std::size_t Enough = 40;
        std::string found(text.substr(start, std::min(at - start, Enough)));
        if (at - start > Enough) found += "...";
        // A wrapper, such as BaseRcValueReference<int>, is written like the value that it holds.
        std::string_view wanted = type.Name;
        if (wanted.ends_with('>')) {
            wanted.remove_suffix(1);
            // Keeps what stands between the first '<' and the final '>', here "int".
            wanted = fields::ReadableName(wanted.substr(wanted.find('<') + 1));
        }
        Report(start, place, fmt::format("{} is no {}", found, wanted));
    }

    template <class Visit>
    void ForEachMember(Visit visit) {
        Enter('{');
        std::set<std::string> names;  // filled only if repeated ones are to be reported
        if (!Take('}')) {
            do {
                if (Next() != '"') Break(fmt::format("expected a name, found '{}'", text[at]));
                // Points at the opening quote of the name, so that later reports give the line of
                // the name and not of the value.
                const std::size_t start = at;
                const std::string name = ReadText();
                if (reportsRepeated && !names.insert(name).second) {
                    Report(start, {}, fmt::format("'{}' is there twice; only one of them counts", name));
                }
                Expect(':');
                // The visitor must consume exactly one value, since GoesOn expects a comma or the
                // bracket next. The name is a local string, so the view is valid only during the
                // call.
                visit(std::string_view(name), start);
            } while (GoesOn('}'));
        }
        --depth;
    }
    template <class Visit>
    void ForEachElement(Visit visit) {
        Enter('[');
        if (!Take(']')) {
            std::size_t i = 0;
            do visit(i++);
            while (GoesOn(']'));
        }
        --depth;
    }
    // Whether another element follows. A mistake is reported on the line of the element before it.
    bool GoesOn(char bracket) {
        // Take moves past blanks and line breaks. Restoring this position puts the report for a
        // comma missing at the end of a line on that line, not on the next.
        const std::size_t end = at;
        if (Take(bracket)) return false;
        if (!Take(',')) {
            at = end;
            Break(fmt::format("a ',' or '{}' is missing", bracket));
        }
        if (Next() != bracket) return true;
        at = end;
        Break(fmt::format("there is a ',' too many before the '{}'", bracket));
    }
    void Enter(char bracket) {
        Expect(bracket);
        if (++depth > DeepestNesting) Break("nested too deeply");
    }

    // Skips one value of any type.
    void Skip() {
        switch (Next()) {
            case '{':
                ForEachMember([this](std::string_view, std::size_t) { Skip(); });
                break;
            case '[':
                ForEachElement([this](std::size_t) { Skip(); });
                break;
            case '"':
                ReadText();
                break;
            default:
                ReadWord();
        }
    }

    std::string_view TakeWord() {
        // Accepts more letters than a number needs, so that a mistake such as 12x is taken and
        // reported as one word.
        const auto isInWord = [](char c) {
            return (c >= '0' && c <= '9') || (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || c == '-' || c == '+' ||
                   c == '.';
        };
        const std::size_t start = at;
        while (at < text.size() && isInWord(text[at])) ++at;
        return text.substr(start, at - start);
    }

    // A number, true, false or null.
    std::string_view ReadWord() {
        const std::size_t start = at;
        const std::string_view word = TakeWord();
        double number = 0;
        if (word != "true" && word != "false" && word != "null" && !FromText(word, number)) {
            // Back to the start of the word, so that the report names its line. If the word is
            // empty, text[at] is the letter that was found instead.
            at = start;
            Break(word.empty() ? fmt::format("expected a value, found '{}'", text[at])
                               : fmt::format("'{}' is no value", word));
        }
        return word;
    }

    std::string ReadText() {
        std::string read;
        // Steps over the opening quote, on which the caller must have stopped.
        ++at;
        while (true) {
            std::size_t stop = at;
            while (stop < text.size() && text[stop] != '"' && text[stop] != '\\') ++stop;
            if (stop == text.size()) Break("a text does not end");
            // Adds everything up to the next quote or backslash at once: a\nb is read as the run
            // a, the escape, and the run b.
            read += text.substr(at, stop - at);
            at = stop + 1;
            if (text[stop] == '"') return read;
            ReadEscape(read);
        }
    }

    void ReadEscape(std::string& read) {
        // At the end of the text the zero byte matches neither table nor 'u', so the escape is
        // reported as unknown.
        const char letter = at < text.size() ? text[at++] : '\0';
        if (const std::size_t known = EscapeLetters.find(letter); known != EscapeLetters.npos) {
            read += EscapeMeanings[known];
        } else if (letter == 'u') {
            std::uint32_t code = ReadHex();
            // Characters above U+FFFF are written as a surrogate pair.
            if (code >= 0xD800 && code < 0xDC00 && text.substr(at).starts_with("\\u")) {
                at += 2;
                const std::uint32_t low = ReadHex();
                // For example, D83D and DE00 give 0x10000 + (0x3D << 10) + 0x200 = 0x1F600. If the
                // second half does not fit, both escapes together become the replacement character
                // U+FFFD.
                code = low >= 0xDC00 && low < 0xE000 ? 0x10000 + ((code - 0xD800) << 10) + (low - 0xDC00) : 0xFFFD;
            }
            // A surrogate that is still alone here has no valid UTF-8 form, so it is replaced too.
            AddLetter(read, code >= 0xD800 && code < 0xE000 ? 0xFFFD : code);
        } else {
            Break("an unknown escape in a text");
        }
    }

    std::uint32_t ReadHex() {
        std::uint32_t code = 0;
        for (int i = 0; i < 4; ++i) {
            const char letter = at < text.size() ? text[at++] : '\0';
            const std::size_t digit = std::string_view("0123456789abcdefABCDEF").find(letter);
            if (digit == std::string_view::npos || letter == '\0') Break("\\u needs four digits");
            // The capitals follow the small letters in the table, so 'C' at index 18 becomes 18 -
            // 6 = 12.
            code = code << 4 | static_cast<std::uint32_t>(digit < 16 ? digit : digit - 6);
        }
        return code;
    }

    std::string_view text;
    std::size_t at = 0;
    int depth = 0, reported = 0;
    bool good = true, reportsRepeated = false;
    Problems& problems;
    const JsonReading how;
};

}  // namespace

bool CheckJson(std::string_view text, std::string_view file, Problems& problems) {
    return Reader(text, problems, {.File = file}).CheckAll();
}

// Returns false if anything was reported, including an unknown field when the options ask for
// that. Values that could be read are in place even then.
bool ReadJson(std::string_view text, const Type& type, void* value, Problems& problems, JsonReading how) {
    return Reader(text, problems, how).ReadAll(type, value);
}

bool ReadJsonSections(std::string_view text, std::string_view name, std::span<const JsonSection> sections,
                      Problems& problems, JsonReading how) {
    return Reader(text, problems, how).ReadAll(name, sections);
}

std::string WriteJson(const Type& type, const void* value) {
    Writer writer;
    writer.Write(type, value);
    // A member of a local object is not moved implicitly on return, so without std::move the whole
    // text would be copied.
    return std::move(writer.Text);
}

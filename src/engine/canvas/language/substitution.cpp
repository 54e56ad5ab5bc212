/*
 * Fills the placeholders in parsed lines with arguments and edits the line trees. Replace for a
 * line runs Replace for a value on its words and then descends into the children; a false result
 * means that a needed argument is missing. Expression::Read takes a placeholder's content apart
 * and ToText writes it back, so a partly resolved expression can be stored as text again. Names
 * with a capital that no argument fills stay in place as placeholders.
 */
#include "engine/canvas/language/substitution.h"

#include <algorithm>
#include <cctype>

#include "base/text/text.h"
#include "engine/canvas/tree/fields.h"

namespace canvas {

bool IsCapital(std::string_view name) { return !name.empty() && std::isupper(static_cast<unsigned char>(name[0])); }
// The notation does not matter, and any other text counts as yes, even "false".
bool IsNo(const WrittenValue& written) { return written.Text == "no" || written.Text.empty() || written.Text == "0"; }

Expression Expression::Read(std::string_view text) {
    Expression e;
    text = Trimmed(text);
    if (!text.empty() && text[0] == '!') {
        e.IsNegated = true;
        text = Trimmed(text.substr(1));
    }
    // The '?' is looked for first, so that the ':' of a choice is not taken for the start of a
    // format. Without a ':', colon is the text's size: "Own ? joy" gives Yes "joy" and an empty
    // No.
    if (const std::size_t ask = text.find('?'); ask != text.npos) {
        const std::size_t colon = std::min(text.find(':', ask), text.size());
        e.IsChoice = true;
        e.Name = Trimmed(text.substr(0, ask));
        e.Yes = Trimmed(text.substr(ask + 1, colon - ask - 1));
        e.No = colon < text.size() ? Trimmed(text.substr(colon + 1)) : std::string_view();
    } else if (const std::size_t colon = text.find(':'); colon != text.npos) {
        e.Name = Trimmed(text.substr(0, colon));
        e.Format = text.substr(colon + 1);
    } else {
        e.Name = text;
    }
    return e;
}

std::string Expression::ToText() const {
    std::string text = (IsNegated ? "!" : "") + Name;
    if (IsChoice) text += " ? " + Yes + " : " + No;
    if (!Format.empty()) text += ":" + Format;
    return text;
}

std::optional<Placeholder> Placeholder::FindIn(std::string_view text) {
    // Without a '{', open is npos and the search for '}' from there fails as well, so the one
    // check below covers both.
    const std::size_t open = text.find('{'), close = text.find('}', open);
    if (close == text.npos) return {};
    return Placeholder{text.substr(0, open), text.substr(open + 1, close - open - 1), text.substr(close + 1)};
}

const Word* Arguments::FindWord(std::string_view name) const {
    const auto word = std::find_if(Words.begin(), Words.end(), [&](const Word& w) { return w.Field == name; });
    return word == Words.end() ? nullptr : &*word;
}

const WrittenValue* Arguments::Find(std::string_view name) const {
    const Word* word = FindWord(name);
    return word ? &word->Value : nullptr;
}

// Overwrites the first word of that name instead of adding a second, which FindWord would never
// reach. Adding a word can invalidate pointers that Find and FindWord returned.
void Arguments::Set(const std::string& name, const WrittenValue& written, const SourceLocation& at) {
    for (Word& word : Words) {
        if (word.Field == name) {
            word.Value = written;
            word.Location = at;
            return;
        }
    }
    Words.push_back({name, written, at});
}

// Replaces each {parameter}, or value passed to a template, with its argument.
bool Replace(WrittenValue& written, const Arguments& arguments) {
    if (written.Type == WrittenValue::Notation::Placeholder) {
        Expression e = Expression::Read(written.Text);
        const WrittenValue* given = arguments.Find(e.Name);
        if (!given && IsCapital(e.Name)) return true;
        const bool isThere = given && given->IsGiven();
        if (!isThere || given->Type != WrittenValue::Notation::Placeholder) {
            if (!e.IsChoice && !e.IsNegated) {
                if (isThere) written = *given;
                return isThere;
            }
            // A missing argument counts as no here. Without own, {!own} gives "yes", while {own ?
            // joy} picks the empty No and returns false.
            const bool yes = (isThere && !IsNo(*given)) != e.IsNegated;
            written = {WrittenValue::Notation::Word, e.IsChoice ? (yes ? e.Yes : e.No) : yes ? "yes" : "no"};
            return !written.Text.empty();
        }
        const Expression inner = Expression::Read(given->Text);
        if (!e.IsChoice && !e.IsNegated) {
            written = *given;
        } else {
            e.Name = inner.Name;
            // Two negations cancel out: {!own} with own={!Done} becomes {Done}, and {own ? joy :
            // quiet} becomes {!Done ? joy : quiet}.
            e.IsNegated = e.IsNegated != inner.IsNegated;
            written.Text = e.ToText();
        }
        return true;
    }
    if (written.Type != WrittenValue::Notation::Word && written.Type != WrittenValue::Notation::Text) return true;

    // The result is built separately because rest is a view into written.Text. Inserted arguments
    // are not searched again, since rest continues behind the placeholder.
    std::string text;
    std::string_view rest = written.Text;
    while (const std::optional<Placeholder> found = Placeholder::FindIn(rest)) {
        text += found->Before;
        rest = found->After;
        WrittenValue part{WrittenValue::Notation::Placeholder, std::string(found->Content)};
        if (!Replace(part, arguments)) return false;
        if (part.Type == WrittenValue::Notation::Placeholder && written.Type == WrittenValue::Notation::Word) {
            // button-{Own ? joy : quiet} is {Own ? button-joy : button-quiet}; icon-{Mark} is {Mark:icon-*}.
            Expression e = Expression::Read(part.Text);
            const std::string after(rest);
            if (e.IsChoice) {
                e.Yes = text + e.Yes + after;
                e.No = text + e.No + after;
            } else {
                e.Format = text + "*" + after;
            }
            written = {WrittenValue::Notation::Placeholder, e.ToText()};
            return Replace(written, arguments);
        }
        // A placeholder that is still open here belongs to a quoted text and gets its braces back:
        // "Hi {Name}, {count}" with only count=3 given becomes "Hi {Name}, 3".
        text += part.Type == WrittenValue::Notation::Placeholder ? "{" + part.Text + "}" : part.Text;
    }
    text += rest;
    written.Text = std::move(text);
    return true;
}

// False tells the caller to drop the line. Only words and children are filled in; kind, name and
// operation stay as written.
bool Replace(Line& line, const Arguments& arguments) {
    for (std::size_t i = 0; i < line.Words.size();) {
        Word& word = line.Words[i];
        const bool isValue = word.Value.Type == WrittenValue::Notation::Placeholder;
        // This lookup must come before Replace, which overwrites the placeholder and with it the
        // parameter's name.
        const Word* const from = isValue ? arguments.FindWord(Expression::Read(word.Value.Text).Name) : nullptr;
        if (Replace(word.Value, arguments)) {
            if (from) word.Location = from->Location;  // report errors at the argument's line
            ++i;
        } else if (word.Field.empty() || word.Field == "text" || word.Field == "picture") {
            return false;  // a line whose text or picture was not given is dropped
        } else if (const int field = FieldNumber(word.Field);
                   field >= 0 && FieldRows()[field].Type == FieldType::Bool) {
            word.Value = {WrittenValue::Notation::Word, "no"};
            ++i;
        } else {
            // The next word moves to index i, so i must not advance here.
            line.Words.erase(line.Words.begin() + static_cast<std::ptrdiff_t>(i));
        }
    }
    // A child that cannot be filled in is removed alone; its parent stays.
    std::erase_if(line.Children, [&](Line& inside) { return !Replace(inside, arguments); });
    return true;
}

void CollectNames(const Line& line, bool areCapital, std::set<std::string, std::less<>>& names) {
    const auto collect = [&](std::string_view text) {
        const std::string name = Expression::Read(text).Name;
        if (!name.empty() && IsCapital(name) == areCapital) names.insert(name);
    };
    for (const Word& word : line.Words) {
        const std::string& text = word.Value.Text;
        // A value that is a placeholder as a whole is stored without its braces, so the loop below
        // would not find it.
        if (word.Value.Type == WrittenValue::Notation::Placeholder) collect(text);
        for (auto found = Placeholder::FindIn(text); found; found = Placeholder::FindIn(found->After)) {
            collect(found->Content);
        }
    }
    for (const Line& inside : line.Children) CollectNames(inside, areCapital, names);
}

namespace {

bool HasSlotLine(const std::vector<Line>& lines) {
    return std::any_of(lines.begin(), lines.end(),
                       [](const Line& line) { return line.Kind == "slot" || HasSlotLine(line.Children); });
}

}  // namespace

// Replaces the first slot with copies of the given lines, looking into a line's children before
// its next sibling. Further slots stay. Without a slot, the lines go to the end of the outermost
// list. The given list must not be part of the one that is changed, because it is read while that
// one moves its elements.
void InsertAtSlot(std::vector<Line>& lines, const std::vector<Line>& with) {
    for (std::size_t i = 0; i < lines.size(); ++i) {
        if (lines[i].Kind == "slot") {
            lines.erase(lines.begin() + static_cast<std::ptrdiff_t>(i));
            lines.insert(lines.begin() + static_cast<std::ptrdiff_t>(i), with.begin(), with.end());
            return;
        }
        // Checking before the descent keeps the fallback at the end from appending to an inner
        // list that has no slot.
        if (HasSlotLine(lines[i].Children)) return InsertAtSlot(lines[i].Children, with);
    }
    lines.insert(lines.end(), with.begin(), with.end());
}

// Among equal names the first wins, a line before its children and these before its next sibling.
// An empty name would match the first unnamed line. The pointer holds only until the list around
// the line changes.
Line* FindNamed(std::vector<Line>& lines, std::string_view name) {
    for (Line& line : lines) {
        if (line.Name == name) return &line;
        if (Line* inside = FindNamed(line.Children, name)) return inside;
    }
    return nullptr;
}

}  // namespace canvas

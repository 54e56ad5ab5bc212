/*
 * Splits UTF-8 text with tags into letters, their byte offsets, style spans and links.
 * TaggedText::Read goes through the text once; at each '<' it offers the part up to the next '>'
 * to Reader::Tag, and what Tag refuses is read as ordinary letters. Reader keeps the current style
 * and a list of the open tags, and starts a new span wherever the style changes. Letters and Bytes
 * stay equally long, because layout uses one index for both.
 */
#include "engine/text/tags.h"

#include <algorithm>

#include "base/text/text.h"

namespace {

// One character of UTF-8; broken bytes become U+FFFD, one each.
char32_t NextLetter(std::string_view text, std::size_t& at) {
    // Bytes past the end read as 0. That is no continuation byte, so a sequence cut off by the end
    // counts as broken.
    const auto byte = [&](std::size_t i) { return i < text.size() ? static_cast<unsigned char>(text[i]) : 0u; };
    const unsigned first = byte(at);
    const int more = first < 0x80 ? 0 : first >= 0xF0 && first < 0xF5 ? 3 : first >= 0xE0 ? 2 : first >= 0xC2 ? 1 : -1;
    // Keeps the payload bits of the first byte. E2 82 AC has more = 2: E2 & 0F = 2, then 0x82,
    // then 0x20AC.
    char32_t letter = more <= 0 ? first : first & (0x3Fu >> more);
    bool fine = more >= 0 && first < 0xF5;
    for (int i = 1; fine && i <= more; ++i) {
        fine = (byte(at + static_cast<std::size_t>(i)) & 0xC0) == 0x80;
        letter = letter << 6 | (byte(at + static_cast<std::size_t>(i)) & 0x3F);
    }
    constexpr char32_t Smallest[] = {0, 0x80, 0x800, 0x10000};
    // Rejects overlong forms, surrogates and values beyond Unicode. fine is tested first, so that
    // Smallest is not read at -1.
    fine = fine && letter >= Smallest[more] && letter < 0x110000 && (letter < 0xD800 || letter > 0xDFFF);
    at += fine ? static_cast<std::size_t>(more) + 1 : 1;
    return fine ? letter : 0xFFFD;
}

std::string_view Unquoted(std::string_view text) {
    // Needs two characters, so that a single quote is not taken as both ends.
    return text.size() >= 2 && text.front() == '"' && text.back() == '"' ? text.substr(1, text.size() - 2) : text;
}

// Tracks the open tags. A closing tag restores the style from before its opening tag.
class Reader {
public:
    explicit Reader(TaggedText& into) : into(into) {}

    // False means that this is no tag. Changes go to a copy of the style, so a refused tag leaves
    // the current one as it was.
    bool Tag(std::string_view tag) {
        if (tag.starts_with('/')) return Close(tag.substr(1));
        const std::size_t equals = tag.find('=');
        const std::string_view name = tag.substr(0, equals);
        const std::string_view value = equals == tag.npos ? "" : Unquoted(tag.substr(equals + 1));
        TextSpan next = now;
        if (name == "sprite") {
            // A picture has no closing tag: it is one letter with a span of its own and does not
            // enter the list of open tags.
            if (!FromText(value, next.Sprite) || next.Sprite < 0) return false;
            Begin(next);
            into.Letters += U'\uFFFC';
            return true;
        }
        if (name == "color") {
            if (!FromText(value, next.Ink.emplace())) return false;
        } else if (name == "size") {
            if (!FromText(value, next.Size) || next.Size <= 0 || next.Size >= 1000) return false;
        } else if (name == "link" && !value.empty()) {
            // The index that the address gets in the next line. Each link tag has its own entry,
            // even if the text repeats.
            next.Link = static_cast<int>(into.Links.size());
            into.Links.emplace_back(value);
        } else if (value.empty() && (name == "b" || name == "i" || name == "u")) {
            (name == "b" ? next.Bold : name == "i" ? next.Italic : next.Underlined) = true;
        } else {
            return false;
        }
        // The name is a view into the source text, which has to stay alive during Read.
        open.push_back({name, now});
        Begin(next);
        return true;
    }

    void AfterSprite() { Begin(now); }

private:
    struct Open {
        std::string_view Name;
        TextSpan Before;
    };

    // Tags may overlap, so only the property that this tag set is restored.
    bool Close(std::string_view name) {
        // Searches from the newest tag, so the innermost one of that name is closed. Without one
        // the closing tag shows as text.
        const auto at = std::find_if(open.rbegin(), open.rend(), [&](const Open& tag) { return tag.Name == name; });
        if (at == open.rend()) return false;
        const auto restore = [&](TextSpan& span, const TextSpan& before) {
            if (name == "color") span.Ink = before.Ink;
            if (name == "size") span.Size = before.Size;
            if (name == "link") span.Link = before.Link;
            if (name == "b") span.Bold = before.Bold;
            if (name == "i") span.Italic = before.Italic;
            if (name == "u") span.Underlined = before.Underlined;
        };
        const TextSpan before = at->Before;
        TextSpan next = now;
        restore(next, before);
        for (auto later = open.rbegin(); later != at; ++later) restore(later->Before, before);
        // base() of a reverse iterator points one element further on, so next is needed to erase
        // the tag itself.
        open.erase(std::next(at).base());
        Begin(next);
        return true;
    }

    void Begin(TextSpan span) {
        span.First = static_cast<int>(into.Letters.size());
        // A picture's span does not become the current style, so AfterSprite can go back to the
        // style around it.
        if (span.Sprite < 0) now = span;
        // Tags without letters between them share one span: <b><i>x gives a single span at 0 that
        // is both bold and italic.
        if (into.Spans.back().First == span.First)
            into.Spans.back() = span;
        else
            into.Spans.push_back(span);
    }

    TaggedText& into;
    std::vector<Open> open;
    TextSpan now;
};

}  // namespace

void TaggedText::Read(std::string_view text, bool withTags) {
    Letters.clear();
    Bytes.clear();
    Links.clear();
    Spans.assign(1, {});
    Reader reader(*this);
    for (std::size_t at = 0; at < text.size();) {
        const auto start = static_cast<int>(at);
        if (withTags && text[at] == '<') {
            const std::size_t end = text.find('>', at);
            if (end != text.npos && reader.Tag(text.substr(at + 1, end - at - 1))) {
                // Tag has added a picture's letter, which still lacks its offset. It gets that of
                // the '<', and the style around it resumes after it.
                if (Letters.size() > Bytes.size()) {
                    Bytes.push_back(start);
                    reader.AfterSprite();
                }
                at = end + 1;
                continue;
            }
        }
        Letters += NextLetter(text, at);
        Bytes.push_back(start);
    }
}

/*
 * Lays out text and turns it into quads. State::Lay reads the tags, finds the direction of the
 * letters, splits them into runs, shapes the runs with HarfBuzz, breaks the lines, measures and
 * places them and then builds the quads. These steps share the buffers in State and build on each
 * other's results, so their order matters. Measure takes the same path but leaves the atlas alone.
 * Expect and DrawNextExpected rasterize likely letters ahead of use, and Version tells when
 * earlier layouts are out of date.
 */
#include "engine/text/text.h"

#include <fribidi.h>
#include <hb.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <map>
#include <utility>

#include "base/core/log.h"
#include "engine/draw/picture.h"
#include "engine/text/glyphs.h"
#include "engine/text/tags.h"

static Logger logger{"Fonts"};

namespace {

// The height of the middle of capitals and digits above the baseline, in em. It centres text in buttons.
constexpr float LetterMiddle = 0.33f;
constexpr float Slant = 0.2f;         // of <i>, as the game's font has no italics
constexpr int BoldWeight = 800;       // of <b>
constexpr float SpriteHeight = 1.1f;  // of <sprite>, in letter sizes

// The faces for one font and weight: its own first, then the fallbacks.
struct FontChain {
    std::string Font;
    int Weight = 0;
    // One face for each family, the one of the nearest weight. ChainFor puts them in order.
    std::vector<FontFace*> Faces;
};

// Letters that are shaped at once: one face, look, script and direction.
struct Run {
    int First = 0, Count = 0;
    // Points into Text.Spans, so a run is valid until the next Read.
    const TextSpan* Span = nullptr;
    FontFace* Face = nullptr;
    hb_script_t Script = HB_SCRIPT_COMMON;
    int Level = 0;  // odd: from right to left
    float Size = 0;
    // The run's part of Shaped. It stays empty for a picture.
    std::size_t FirstGlyph = 0, GlyphCount = 0;

    int End() const { return First + Count; }
};

// Letter is the HarfBuzz cluster, an index into Text.Letters. Several glyphs may share one letter,
// and a ligature stands for several letters. Advance includes the letter and word gaps.
struct ShapedGlyph {
    std::uint32_t Index = 0;
    int Letter = 0;
    float Advance = 0;
    Vec2 Shift;
};

// A positioned glyph. It is drawn up to three times: as shadow, outline and fill.
struct PlacedGlyph {
    ::Glyph Glyph;
    // The pen position on the baseline plus the shift that the shaper asked for.
    Vec2 Place;
    const Run* From;
};

struct ExpectedLetter {
    char32_t Letter = 0;
    std::string Font;
    int Weight = 0;
    bool EvenDigits = false;
};

// Hangul syllables, from U+AC00, are not among these ranges, so Korean words break at spaces and
// hyphens.
bool IsIdeograph(char32_t c) {
    return (c >= 0x2E80 && c < 0xA000) || (c >= 0xF900 && c < 0xFB00) || (c >= 0xFF00 && c < 0xFFF0) ||
           (c >= 0x20000 && c < 0x40000);
}
// The no-break space U+00A0 is left out on purpose of the rule in MayBreak: no line breaks at it,
// and it gets no word gap.
bool IsSpace(char32_t c) { return c == ' ' || c == '\t' || c == 0x200B || c == 0x3000; }

// What must not stand at the end, or at the start, of a line of ideographs.
constexpr std::u32string_view Opening = U"([{“‘「『（【《〈［｛〔";
constexpr std::u32string_view Closing =
    U")]}”’」』）】》〉］｝〕、。，．・：；？！ー々ゝゞぁぃぅぇぉっゃゅょァィゥェォッャュョ…‥,.!?:;%";

bool MayBreak(char32_t before, char32_t after) {
    // The break comes after the last of several spaces, so spaces stay at the end of a line, where
    // VisibleEnd cuts them off.
    if (IsSpace(after)) return false;
    // "well-known" may break after the hyphen, but "-5" and "10-20" stay together. After a space a
    // digit may start a line.
    if (IsSpace(before) || before == '-' || before == 0x2010 || before == 0x2013)
        return !(after >= '0' && after <= '9') || IsSpace(before);
    // Two letters of an alphabet stay together. If either side is an ideograph, a break is allowed
    // unless it would strand a bracket or punctuation mark.
    if (!IsIdeograph(before) && !IsIdeograph(after)) return false;
    return Opening.find(before) == Opening.npos && Closing.find(after) == Closing.npos;
}

}  // namespace

struct Fonts::State {
    explicit State(Pages& pages) : Glyphs(pages), Buffer(hb_buffer_create()) {}
    ~State() { hb_buffer_destroy(Buffer); }

    void Open(const std::vector<std::filesystem::path>& files);
    void OpenAll();
    bool Knows(std::string_view family) const;
    bool HasLetters(const TextStyle& style);
    const FontChain& ChainFor(std::string_view font, int weight);
    FontFace* FaceFor(const FontChain& chain, char32_t letter, FontFace* before) const;

    void Lay(std::string_view text, const TextStyle& style, float maxWidth, LaidText& into, bool draws);
    void Read(std::string_view text, bool withTags);
    bool IsHidden(int letter, int lineEnd) const;
    float WidthOf(int first, int end) const;
    float WidestWord() const;
    void FindLevels();
    void SplitRuns(const TextStyle& style);
    void Shape(Run& run, const TextStyle& style);
    void BreakLines(float maxWidth, LaidText& into) const;
    bool EndsParagraph(const LaidText::Line& line) const;
    int VisibleEnd(const LaidText::Line& line) const;
    void MeasureLine(LaidText::Line& line, const TextStyle& style, LaidText& into) const;
    void PlaceLine(LaidText::Line& line, const TextStyle& style, LaidText& into, bool draws);
    void PlaceRun(const Run& run, const LaidText::Line& line, int lineEnd, float& pen, const TextStyle& style,
                  LaidText& into, bool draws);
    void Draw(const TextStyle& style, LaidText& into) const;
    void AddLetters(std::vector<Quad>& quads, const TextStyle& style, Vec2 shift, float reach, float softness,
                    const Color* color) const;

    // Both numbers just grow, so an eviction as well as a new preference changes the sum.
    int Version() const { return Glyphs.Version() + Preferences; }

    // Font collections that have not been opened yet.
    std::vector<std::filesystem::path> Closed;
    std::string Preferred;
    int Preferences = 0;  // counts the calls to Prefer
    // Held by pointer, so that the addresses in chains and runs stay valid while the list grows.
    std::vector<std::unique_ptr<FontFace>> Faces;
    // Also held by pointer: ChainFor returns references, which last until Open or Prefer clears
    // the list.
    std::vector<std::unique_ptr<FontChain>> Chains;
    // Declared after Faces and so destroyed before them, as it keeps pointers to the faces.
    GlyphPages Glyphs;
    std::vector<ExpectedLetter> Expected;  // the next one last

    // Scratch buffers for the current layout, kept to reuse their allocations.
    hb_buffer_t* Buffer;
    TaggedText Text;
    // Indexes into Text.Letters in ascending order, as the binary search in IsHidden needs.
    std::vector<int> SoftHyphens;
    std::vector<FriBidiLevel> Levels;
    std::vector<Run> Runs;
    std::vector<ShapedGlyph> Shaped;
    std::vector<float> Advances;  // of each letter, with the gap behind it
    float LetterGap = 0;
    std::vector<PlacedGlyph> Placed;
    std::vector<const Run*> InOrder;
    std::vector<Quad> Lines, Sprites;  // underlines and inline pictures
    LaidText Measured;
};

Fonts::Fonts(Pages& pages, const std::filesystem::path& folder) : state(std::make_unique<State>(pages)) {
    // Font collections hold tens of thousands of glyphs and are slow to open, so they are opened on demand.
    std::vector<std::filesystem::path> files;
    std::error_code error;
    // With an error code a missing folder gives an empty range instead of an exception; the check
    // for empty Faces then reports it.
    for (const auto& file : std::filesystem::recursive_directory_iterator(folder, error)) {
        const auto kind = file.path().extension();
        if (kind == ".ttf" || kind == ".otf") files.push_back(file.path());
        if (kind == ".ttc") state->Closed.push_back(file.path());
    }
    // The order of a directory listing is unspecified. Sorting makes the order of the fallback
    // fonts the same each time.
    std::sort(files.begin(), files.end());
    std::sort(state->Closed.begin(), state->Closed.end());
    state->Open(files);
    if (state->Faces.empty()) logger.Error("{} has no fonts: no text will show", folder.string());
}

Fonts::~Fonts() = default;

int Fonts::Version() const { return state->Version(); }

void Fonts::Prefer(std::string_view family) {
    if (state->Preferred == family) return;
    // The family may be inside a collection that is still closed. If it is not there either,
    // ChainFor finds no match and keeps its usual order.
    if (!state->Knows(family)) state->OpenAll();
    state->Preferred = family;
    // The order within a chain depends on Preferred, so chains built before are wrong now.
    state->Chains.clear();
    ++state->Preferences;
}

LaidText Fonts::Lay(std::string_view text, const TextStyle& style, float maxWidth) {
    LaidText laid;
    state->Lay(text, style, maxWidth, laid, true);
    return laid;
}

void Fonts::Lay(std::string_view text, const TextStyle& style, float maxWidth, LaidText& into) {
    state->Lay(text, style, maxWidth, into, true);
}

Vec2 Fonts::Measure(std::string_view text, const TextStyle& style, float maxWidth) {
    // Measured keeps its allocations between calls. The letters and advances of this text stay in
    // State, where WidestWord reads them.
    state->Lay(text, style, maxWidth, state->Measured, false);
    return state->Measured.Size;
}

float Fonts::WidestWord(std::string_view text, const TextStyle& style) {
    // Needed for its side effect: it fills the letters and advances that State::WidestWord goes
    // through.
    Measure(text, style);
    return state->WidestWord();
}

void Fonts::Expect(std::string_view text, const std::string& font, const std::set<int>& weights) {
    // Overwrites the shared Text, so what the last layout left there is gone.
    state->Read(text, true);
    std::map<char32_t, int> counts;
    for (const char32_t letter : state->Text.Letters) ++counts[letter];
    std::vector<std::pair<int, char32_t>> letters;
    for (const auto& [letter, count] : counts) letters.emplace_back(count, letter);
    // Ascending by count, and the list is used from its end, so the most frequent letter comes
    // first. For "aab" the order is b, a, and a is drawn first.
    std::ranges::sort(letters);

    state->Expected.clear();
    for (const auto& [count, letter] : letters) {
        for (const int weight : weights) {
            // Digits of equal width are other glyphs.
            if (letter >= '0' && letter <= '9') state->Expected.push_back({letter, font, weight, true});
            state->Expected.push_back({letter, font, weight});
        }
    }
}

void Fonts::DrawNextExpected() {
    if (state->Expected.empty() || state->Faces.empty()) return;
    const ExpectedLetter next = std::move(state->Expected.back());
    state->Expected.pop_back();
    // Gives up the remaining letters once the newest page is nearly full, rather than take pages
    // for letters that may not be needed.
    if (!state->Glyphs.HasRoom()) return state->Expected.clear();
    if (next.EvenDigits) {
        const char digit = static_cast<char>(next.Letter);
        // Digits of equal width are found by shaping with the font feature, not by their code, so
        // the digit takes the way of a whole layout. The result is dropped; what counts is that
        // Find has drawn the glyph.
        Lay({&digit, 1}, {.Font = next.Font, .Weight = next.Weight, .EvenDigits = true});
        return;
    }
    FontFace& face = *state->FaceFor(state->ChainFor(next.Font, next.Weight), next.Letter, nullptr);
    // 0 means that no face of the chain has the letter.
    if (const std::uint32_t glyph = face.GlyphOf(next.Letter)) state->Glyphs.Find(face, glyph);
}

bool Fonts::CanShow(std::string_view text, const TextStyle& style) {
    state->Read(text, style.Tags);
    // Collections are opened just when the fonts at hand do not suffice. Open clears the chains,
    // so the second check sees the new faces.
    if (!state->HasLetters(style)) state->OpenAll();
    return state->HasLetters(style);
}

const LaidText::Link* LaidText::LinkAt(Vec2 place) const {
    for (const Link& link : Links) {
        // A link has one box for each run on each line, so a link broken across lines can be hit
        // on all of its parts.
        for (const Rect& box : link.Boxes) {
            if (box.Contains(place)) return &link;
        }
    }
    return nullptr;
}

void Fonts::State::Open(const std::vector<std::filesystem::path>& files) {
    for (const auto& file : files) {
        // Each file is guarded on its own, as FontFace throws for a file that is not a font.
        Guarded(logger, "a font is left out", [&] {
            for (int i = 0, count = FontFace::CountIn(file); i < count; ++i) {
                auto face = std::make_unique<FontFace>(file, i);
                // Skip the monospaced duplicates in a collection.
                if (face->Family().find("Mono") == std::string::npos) Faces.push_back(std::move(face));
            }
        });
    }
    // Chains built before do not know the new faces.
    Chains.clear();
}

// The exchange empties Closed, so a second call opens nothing, and Lay no longer checks for
// lacking letters.
void Fonts::State::OpenAll() { Open(std::exchange(Closed, {})); }

bool Fonts::State::Knows(std::string_view family) const {
    return std::any_of(Faces.begin(), Faces.end(), [&](const auto& face) { return face->Family() == family; });
}

// Whether the fonts opened so far cover the current text.
bool Fonts::State::HasLetters(const TextStyle& style) {
    const std::vector<FontFace*>& faces = ChainFor(style.Font, style.Weight).Faces;
    return std::all_of(Text.Letters.begin(), Text.Letters.end(), [&](char32_t letter) {
        // Plain ASCII is taken as covered, which also lets line breaks and tabs pass. U+FFFC is a
        // picture and needs no font.
        return letter < 0x7F || letter == 0xFFFC ||
               std::any_of(faces.begin(), faces.end(), [&](const FontFace* face) { return face->Has(letter); });
    });
}

const FontChain& Fonts::State::ChainFor(std::string_view font, int weight) {
    for (const auto& chain : Chains) {
        if (chain->Weight == weight && chain->Font == font) return *chain;
    }
    auto chain = std::make_unique<FontChain>(FontChain{std::string(font), weight, {}});
    // The nearest weight of each family, the wanted family first.
    std::vector<FontFace*>& best = chain->Faces;
    // Keeps one face for each family. For weight 800, a family with 400 and 700 gives the 700: 100
    // away instead of 400. On a tie the face opened first stays.
    for (const auto& face : Faces) {
        const auto same =
            std::find_if(best.begin(), best.end(), [&](FontFace* other) { return other->Family() == face->Family(); });
        if (same == best.end())
            best.push_back(face.get());
        else if (std::abs(face->Weight() - weight) < std::abs((*same)->Weight() - weight))
            *same = face.get();
    }
    // The later name ends up in front. Families A, B, C with C preferred and B as the font become
    // C, A, B and then B, C, A.
    for (const std::string_view first : {std::string_view(Preferred), font}) {
        const auto own =
            std::find_if(best.begin(), best.end(), [&](FontFace* face) { return face->Family() == first; });
        if (own != best.end()) std::rotate(best.begin(), own, own + 1);
    }
    return *Chains.emplace_back(std::move(chain));
}

FontFace* Fonts::State::FaceFor(const FontChain& chain, char32_t letter, FontFace* before) const {
    // Combining marks, and spaces within another script, keep the face of the preceding letter.
    const auto kind = hb_unicode_general_category(hb_unicode_funcs_get_default(), letter);
    const bool joins = kind == HB_UNICODE_GENERAL_CATEGORY_NON_SPACING_MARK ||
                       kind == HB_UNICODE_GENERAL_CATEGORY_FORMAT ||
                       kind == HB_UNICODE_GENERAL_CATEGORY_SPACE_SEPARATOR || letter < ' ';
    if (before && joins && before->Has(letter)) return before;
    // Latin fonts have some Greek letters, for formulas: words must not mix them with another font's.
    const bool isGreek = letter >= 0x370 && letter < 0x400;
    for (FontFace* face : chain.Faces) {
        // A face that has the alpha is taken as a real Greek font.
        if (face->Has(letter) && (!isGreek || face->Has(U'α'))) return face;
    }
    // No face has the letter. It stays with its neighbour's face, so that it does not split the
    // run, and Shape skips its empty glyph. The front exists, since layout stops early when there
    // are no faces.
    return before ? before : chain.Faces.front();
}

// The direction of each letter; all from left to right unless the text has letters that run the other way.
void Fonts::State::FindLevels() {
    const std::u32string& letters = Text.Letters;
    Levels.assign(letters.size(), 0);
    // Skips the full algorithm for text without Hebrew, Arabic and their neighbours, right-to-left
    // forms or direction marks. Letters above this range, such as emoji, also take the long way,
    // which gives them the same result.
    if (std::none_of(letters.begin(), letters.end(), [](char32_t c) {
            return c >= 0x590 && (c < 0x900 || c >= 0xFB1D || (c >= 0x200E && c < 0x2070));
        }))
        return;

    std::vector<FriBidiCharType> types(letters.size());
    std::vector<FriBidiBracketType> brackets(letters.size());
    const auto* text = reinterpret_cast<const FriBidiChar*>(letters.data());
    fribidi_get_bidi_types(text, static_cast<int>(letters.size()), types.data());
    fribidi_get_bracket_types(text, static_cast<int>(letters.size()), types.data(), brackets.data());
    for (std::size_t first = 0; first < letters.size();) {
        // A paragraph includes its line break. In "ab\ncd" the first ends at 3; for the second,
        // find gives npos, and min picks the last letter, so it ends at 5.
        const std::size_t end = std::min(letters.find(U'\n', first), letters.size() - 1) + 1;
        // A neutral base lets each paragraph take its direction from its own first strong letter.
        FriBidiParType base = FRIBIDI_PAR_ON;
        const int known = fribidi_get_par_embedding_levels_ex(&types[first], &brackets[first],
                                                              static_cast<int>(end - first), &base, &Levels[first]);
        // 0 means failure; the paragraph then runs from left to right.
        if (!known) std::fill_n(&Levels[first], end - first, FriBidiLevel{0});
        first = end;
    }
}

void Fonts::State::SplitRuns(const TextStyle& style) {
    Runs.clear();
    const auto count = static_cast<int>(Text.Letters.size());
    hb_unicode_funcs_t* facts = hb_unicode_funcs_get_default();
    for (std::size_t s = 0; s < Text.Spans.size(); ++s) {
        const TextSpan& span = Text.Spans[s];
        // A span opened by a tag at the very end of the text starts at count, so its loop does not
        // run.
        const int end = s + 1 < Text.Spans.size() ? Text.Spans[s + 1].First : count;
        const FontChain& chain = ChainFor(style.Font, span.Bold ? BoldWeight : style.Weight);
        const float size = span.Size > 0 ? span.Size : style.Size;
        for (int i = span.First; i < end; ++i) {
            const char32_t letter = Text.Letters[static_cast<std::size_t>(i)];
            const int level = Levels[static_cast<std::size_t>(i)];
            // A span starts without a run, so a run does not cross a change of style and can point
            // to a single span.
            Run* run = i > span.First ? &Runs.back() : nullptr;
            FontFace* face = FaceFor(chain, letter, run ? run->Face : nullptr);
            hb_script_t script = hb_unicode_script(facts, letter);
            // Inherited marks count as common, so that they fit a run of any script.
            if (script == HB_SCRIPT_INHERITED) script = HB_SCRIPT_COMMON;
            // Digits, spaces and punctuation are common and join the run on either side. A run
            // that starts with them takes the script of its first real letter: "12 да" is one
            // Cyrillic run.
            const bool fits = run && run->Face == face && run->Level == level &&
                              (script == HB_SCRIPT_COMMON || run->Script == HB_SCRIPT_COMMON || script == run->Script);
            if (!fits)
                run = &Runs.emplace_back(Run{.First = i, .Span = &span, .Face = face, .Level = level, .Size = size});
            if (script != HB_SCRIPT_COMMON) run->Script = script;
            ++run->Count;
        }
    }
}

void Fonts::State::Shape(Run& run, const TextStyle& style) {
    run.FirstGlyph = Shaped.size();
    const auto first = static_cast<std::size_t>(run.First);
    if (run.Span->Sprite >= 0) {
        const auto index = static_cast<std::size_t>(run.Span->Sprite);
        const Picture* picture = style.Sprites && index < style.Sprites->size() ? (*style.Sprites)[index] : nullptr;
        // A missing picture gets the width 0. PlaceRun relies on this to skip it.
        const Vec2 size = picture ? picture->WidgetSize() : Vec2{0, 1};
        // The height is fixed and the width follows the picture's shape: 32 x 16 at size 20 gives
        // 20 * 1.1 * 32 / 16 = 44.
        Advances[first] = run.Size * SpriteHeight * size.X / size.Y;
        return;
    }
    const auto* text = reinterpret_cast<const std::uint32_t*>(Text.Letters.data());
    hb_buffer_reset(Buffer);
    // HarfBuzz gets the whole text and the range in it. So it sees the letters around the run,
    // which Arabic joining depends on, and its clusters are indexes into Text.Letters.
    hb_buffer_add_codepoints(Buffer, text, static_cast<int>(Text.Letters.size()), static_cast<unsigned>(run.First),
                             run.Count);
    hb_buffer_set_direction(Buffer, run.Level % 2 ? HB_DIRECTION_RTL : HB_DIRECTION_LTR);
    // A run of digits or punctuation alone has no script of its own and is shaped as Latin.
    hb_buffer_set_script(Buffer, run.Script == HB_SCRIPT_COMMON ? HB_SCRIPT_LATIN : run.Script);
    constexpr hb_feature_t EvenDigits{HB_TAG('t', 'n', 'u', 'm'), 1, HB_FEATURE_GLOBAL_START, HB_FEATURE_GLOBAL_END};
    // The feature is passed on or left out by its count, 1 or 0.
    hb_shape(run.Face->Shaper(), Buffer, &EvenDigits, style.EvenDigits ? 1 : 0);

    unsigned count = 0;
    const hb_glyph_info_t* glyphs = hb_buffer_get_glyph_infos(Buffer, &count);
    const hb_glyph_position_t* places = hb_buffer_get_glyph_positions(Buffer, &count);
    // Positions come in font units: an advance of 500 with 1000 units per em at size 24 becomes
    // 12.
    const float unit = run.Size / run.Face->UnitsPerEm();
    for (unsigned i = 0; i < count; ++i) {
        const std::size_t letter = glyphs[i].cluster;
        if (glyphs[i].codepoint == 0) continue;  // no font has it, such as an emoji in a player's name
        const char32_t c = Text.Letters[letter];
        float advance = static_cast<float>(places[i].x_advance) * unit;
        if (c == '\n')
            advance = 0;
        else if (advance > 0)
            advance += style.LetterGap + (IsSpace(c) ? style.WordGap : 0);
        // Glyphs of one cluster add up. A ligature puts its whole width on one letter, and its
        // other letters keep 0.
        Advances[letter] += advance;
        Shaped.push_back(
            {glyphs[i].codepoint,
             static_cast<int>(letter),
             advance,
             {static_cast<float>(places[i].x_offset) * unit, static_cast<float>(places[i].y_offset) * unit}});
    }
    run.GlyphCount = Shaped.size() - run.FirstGlyph;
}

void Fonts::State::BreakLines(float maxWidth, LaidText& into) const {
    const std::u32string& letters = Text.Letters;
    const auto count = static_cast<int>(letters.size());
    constexpr float Tolerance = 0.01f;  // a text laid out in the width it was measured with must not break
    // lastBreak equal to first means that the line has no place to break yet.
    int first = 0, lastBreak = 0;
    // A width of 0 or less means no limit.
    const auto fits = [&](int end) { return maxWidth <= 0 || WidthOf(first, end) <= maxWidth + Tolerance; };
    const auto end = [&](int at) {
        into.Lines.push_back({.First = first, .Count = at - first});
        first = lastBreak = at;
    };
    for (int i = 0; i < count; ++i) {
        const char32_t letter = letters[static_cast<std::size_t>(i)];
        if (letter == '\n') {
            // The line break belongs to the line that it ends. A text that ends with one gets an
            // empty last line from the call after the loop.
            end(i + 1);
            continue;
        }
        const bool isHidden = IsHidden(i, count), isAfterHidden = i > 0 && IsHidden(i - 1, count);
        // After a soft hyphen a break counts just if the line still fits with the hyphen showing.
        // WidthOf(first, i) includes it, as it would be the line's last letter.
        if (i > first && MayBreak(letters[static_cast<std::size_t>(i - 1)], letter) && (!isAfterHidden || fits(i))) {
            lastBreak = i;
        }
        // Spaces may hang over the edge. The first letter of a line is accepted however wide it
        // is, which keeps the loop going forward.
        if (isHidden || IsSpace(letter) || i == first || Advances[static_cast<std::size_t>(i)] <= 0) continue;
        if (fits(i + 1)) continue;
        // A word longer than the line is cut where it must be.
        i = lastBreak > first ? lastBreak : i;
        // With letters and spaces 10 wide and a limit of 35, "aa bb" overflows at the first b, 40
        // wide. The break is at 3, so the first line is "aa " and the loop goes on behind the b
        // that starts the second.
        end(i);
    }
    end(count);
}

void Fonts::State::Lay(std::string_view text, const TextStyle& style, float maxWidth, LaidText& into, bool draws) {
    into.Size = {};
    into.Lines.clear();
    into.Letters.clear();
    into.Links.clear();
    into.Quads.clear();
    // Taken before glyphs are looked up. If this layout itself evicts a page, the number is
    // already old, and the layout counts as out of date.
    into.Version = Version();
    if (Faces.empty() || style.Size <= 0) return;

    LetterGap = style.LetterGap;
    Read(text, style.Tags);
    // Must come before SplitRuns, because opening fonts clears the chains and may give letters
    // another face.
    if (!Closed.empty() && !HasLetters(style)) OpenAll();
    FindLevels();
    SplitRuns(style);
    Shaped.clear();
    Placed.clear();
    Lines.clear();
    Sprites.clear();
    // Shape adds to these, so they start at 0.
    Advances.assign(Text.Letters.size(), 0);
    for (Run& run : Runs) Shape(run, style);
    BreakLines(maxWidth, into);

    // A pass of its own: alignment needs the widest line, and placing starts from the total
    // height.
    for (LaidText::Line& line : into.Lines) MeasureLine(line, style, into);
    // Sized once, since PlaceRun writes by letter index and visits right-to-left runs backwards.
    into.Letters.resize(Text.Letters.size());
    into.Links.resize(Text.Links.size());
    for (std::size_t i = 0; i < Text.Links.size(); ++i) into.Links[i].Id = Text.Links[i];
    // y points up, so the first line is at the top. Two lines of height 30 start at 60 and get the
    // boxes 30 to 60 and 0 to 30.
    float y = into.Size.Y;
    for (LaidText::Line& line : into.Lines) {
        const Vec2 size = line.Box.Size();
        const float free = into.Size.X - size.X;
        const float x = style.Align == TextAlign::Left ? 0 : style.Align == TextAlign::Centre ? free / 2 : free;
        line.Box = {{x, y - size.Y}, {x + size.X, y}};
        // MeasureLine gave the baseline from the bottom of the line; here it becomes a position in
        // the text.
        line.Baseline += line.Box.Min.Y;
        PlaceLine(line, style, into, draws);
        y -= size.Y;
        // MeasureLine has added the same gap to the total height, so the last line ends at 0.
        if (EndsParagraph(line)) y -= style.ParagraphGap;
    }
    if (draws) Draw(style, into);
}

// Soft hyphens are shaped as hyphens, and left out wherever no line ends after them.
void Fonts::State::Read(std::string_view text, bool withTags) {
    Text.Read(text, withTags);
    SoftHyphens.clear();
    for (std::size_t at = 0; (at = Text.Letters.find(U'\u00AD', at)) != Text.Letters.npos; ++at) {
        // Replaced in place, so that indexes and byte offsets stay right.
        Text.Letters[at] = '-';
        SoftHyphens.push_back(static_cast<int>(at));
    }
}

bool Fonts::State::IsHidden(int letter, int lineEnd) const {
    // The hyphen shows just as the last letter before lineEnd, so the same letter can be hidden
    // for one line end and visible for another.
    return letter + 1 < lineEnd && std::ranges::binary_search(SoftHyphens, letter);
}

// How wide these letters are on a line of their own.
float Fonts::State::WidthOf(int first, int end) const {
    float width = 0;
    for (int i = first; i < end; ++i) {
        if (!IsHidden(i, end)) width += Advances[static_cast<std::size_t>(i)];
    }
    // Three letters 10 wide with a gap of 2 have advances of 12 each and give 36 - 2 = 34.
    return end > first ? width - LetterGap : 0;  // the gap is between letters, not after the last
}

float Fonts::State::WidestWord() const {
    const std::u32string& letters = Text.Letters;
    float widest = 0;
    for (std::size_t first = 0, i = 0; i < letters.size(); ++i) {
        // A word starts at each place where a line may break. A line break itself has the advance
        // 0 and adds no width to the word after it.
        if (letters[i] == '\n' || (i > 0 && MayBreak(letters[i - 1], letters[i]))) first = i;
        // Taken at letters that are not spaces, so spaces behind a word do not count.
        if (!IsSpace(letters[i])) widest = std::max(widest, WidthOf(static_cast<int>(first), static_cast<int>(i) + 1));
    }
    return widest;
}

bool Fonts::State::EndsParagraph(const LaidText::Line& line) const {
    return line.Count > 0 && Text.Letters[static_cast<std::size_t>(line.First + line.Count - 1)] == '\n';
}

// The end of a line without the trailing spaces at which it was broken.
int Fonts::State::VisibleEnd(const LaidText::Line& line) const {
    int end = line.First + line.Count;
    if (EndsParagraph(line)) return end - 1;
    // Spaces at the very end of the text were not broken at, so they stay and count in the width.
    if (end == static_cast<int>(Text.Letters.size())) return end;
    while (end > line.First && IsSpace(Text.Letters[static_cast<std::size_t>(end - 1)])) --end;
    return end;
}

void Fonts::State::MeasureLine(LaidText::Line& line, const TextStyle& style, LaidText& into) const {
    const int end = VisibleEnd(line);
    const float width = WidthOf(line.First, end);
    float size = 0;
    for (const Run& run : Runs) {
        // The largest letter on the line sets its height.
        if (run.First < end && run.End() > line.First) size = std::max(size, run.Size);
    }
    // An empty line has no runs and takes the height of the plain style.
    if (size == 0) size = style.Size;
    const float height = size * style.LineHeight;
    line.Box = {{}, {std::max(width, 0.0f), height}};
    // Puts the middle of the capitals at half the height. Size 20 with a line height of 1.2 gives
    // 24 / 2 - 0.33 * 20 = 5.4 above the bottom.
    line.Baseline = height / 2 - LetterMiddle * size;
    into.Size = {std::max(into.Size.X, width), into.Size.Y + height + (EndsParagraph(line) ? style.ParagraphGap : 0)};
}

void Fonts::State::PlaceLine(LaidText::Line& line, const TextStyle& style, LaidText& into, bool draws) {
    const int end = VisibleEnd(line);
    InOrder.clear();
    // Without an odd level lowestOdd stays above highest, and nothing is reversed.
    int highest = 0, lowestOdd = 1000;
    for (const Run& run : Runs) {
        if (run.First >= end || run.End() <= line.First) continue;
        InOrder.push_back(&run);
        highest = std::max(highest, run.Level);
        if (run.Level % 2) lowestOdd = std::min(lowestOdd, run.Level);
    }
    // Bidirectional reordering: reverse the runs of each level, from the highest level down.
    for (int level = highest; level >= lowestOdd; --level) {
        // Reverses each stretch of runs at or above this level. Runs 0 to 3 with the levels 0, 1,
        // 1, 0 come out as 0, 2, 1, 3. The letters within a run are turned round in PlaceRun.
        for (auto first = InOrder.begin(); first != InOrder.end();) {
            const auto last = std::find_if(first, InOrder.end(), [&](const Run* run) { return run->Level < level; });
            std::reverse(first, last);
            first = last == InOrder.end() ? last : last + 1;
        }
    }
    float pen = line.Box.Min.X;
    for (const Run* run : InOrder) PlaceRun(*run, line, end, pen, style, into, draws);
    // The line break and the cut spaces get boxes without width at the end of the line, so that
    // these letters have a place too.
    for (int i = end; i < line.First + line.Count; ++i) {
        into.Letters[static_cast<std::size_t>(i)] = {{{pen, line.Box.Min.Y}, {pen, line.Box.Max.Y}},
                                                     Text.Bytes[static_cast<std::size_t>(i)]};
    }
}

void Fonts::State::PlaceRun(const Run& run, const LaidText::Line& line, int lineEnd, float& pen, const TextStyle& style,
                            LaidText& into, bool draws) {
    // A run may go on over several lines; this is its part on the present one.
    const int first = std::max(run.First, line.First), end = std::min(run.End(), lineEnd);
    const float start = pen;
    for (int n = 0; n < end - first; ++n) {
        // From right to left the last letter stands leftmost: letters 4 to 6 are visited as 6, 5,
        // 4 while the pen moves right.
        const auto i = static_cast<std::size_t>(run.Level % 2 ? end - 1 - n : first + n);
        const float advance = IsHidden(static_cast<int>(i), lineEnd) ? 0 : Advances[i];
        into.Letters[i] = {{{pen, line.Box.Min.Y}, {pen + advance, line.Box.Max.Y}}, Text.Bytes[i]};
        pen += advance;
    }
    const TextSpan& span = *run.Span;
    if (span.Link >= 0) {
        into.Links[static_cast<std::size_t>(span.Link)].Boxes.push_back(
            {{start, line.Box.Min.Y}, {pen, line.Box.Max.Y}});
    }
    // Measuring ends here, before Glyphs.Find could rasterize or evict anything.
    if (!draws) return;

    if (span.Sprite >= 0) {
        // Must come before the picture is used: a missing one has no width, and its pointer may be
        // null or its index out of range.
        if (pen == start) return;
        // Centred on the middle of the capitals, like the text in its line.
        const float middle = line.Baseline + LetterMiddle * run.Size, half = run.Size * SpriteHeight / 2;
        AddPicture(Sprites, *(*style.Sprites)[static_cast<std::size_t>(span.Sprite)],
                   {{start, middle - half}, {pen, middle + half}});
        return;
    }
    if (span.Underlined) {
        // At size 20 the line starts 2 below the baseline and is 1.4 thick.
        const float top = line.Baseline - run.Size * 0.1f, thick = run.Size * 0.07f;
        const Glyph& full = Glyphs.Full();
        // The middle of the solid patch, 8 pixels wide. All four corners use this one point, so
        // the whole quad is solid however long it is.
        const auto u = static_cast<std::uint16_t>((full.X + 4) * UvSteps),
                   v = static_cast<std::uint16_t>((full.Y + 4) * UvSteps);
        const auto vertex = [&](float x, float y) {
            return Vertex{{x, y},
                          u,
                          v,
                          static_cast<std::uint8_t>(full.Layer),
                          0,
                          0,
                          Shading::Picture,
                          span.Ink.value_or(style.Ink)};
        };
        Lines.push_back({vertex(start, top - thick), vertex(pen, top - thick), vertex(pen, top), vertex(start, top)});
    }
    float x = start;
    // HarfBuzz gives glyphs from left to right for both directions, so x just grows here, unlike
    // the letter index above.
    for (std::size_t i = run.FirstGlyph; i < run.FirstGlyph + run.GlyphCount; ++i) {
        const ShapedGlyph& shaped = Shaped[i];
        if (shaped.Letter < first || shaped.Letter >= end || IsHidden(shaped.Letter, lineEnd)) continue;
        const Glyph& glyph = Glyphs.Find(*run.Face, shaped.Index);
        // Copies the glyph, because a later Find may evict it and remove its entry from the map.
        if (glyph.Layer >= 0) Placed.push_back({glyph, Vec2{x, line.Baseline} + shaped.Shift, &run});
        // Also for invisible glyphs, so that a space moves the next letter on.
        x += shaped.Advance;
    }
}

// Draws all shadows, then all outlines, then all fills, so that no outline covers a neighbouring letter.
void Fonts::State::Draw(const TextStyle& style, LaidText& into) const {
    if (style.Shadow.A > 0)
        AddLetters(into.Quads, style, style.ShadowShift, style.EdgeWidth, style.ShadowSoftness, &style.Shadow);
    if (style.Edge.A > 0 && style.EdgeWidth > 0) AddLetters(into.Quads, style, {}, style.EdgeWidth, 0, &style.Edge);
    // Underlines lie over the shadows and outlines but under the fills. Pictures come last and get
    // neither shadow nor outline.
    into.Quads.insert(into.Quads.end(), Lines.begin(), Lines.end());
    AddLetters(into.Quads, style, {}, 0, 0, nullptr);
    into.Quads.insert(into.Quads.end(), Sprites.begin(), Sprites.end());
}

void Fonts::State::AddLetters(std::vector<Quad>& quads, const TextStyle& style, Vec2 shift, float reach, float softness,
                              const Color* color) const {
    // No colour is given just for the fill, so shadow and outline do not fade.
    const bool fades = !color && style.InkBelow.A > 0;
    for (const PlacedGlyph& placed : Placed) {
        const Glyph& glyph = placed.Glyph;
        const Run& run = *placed.From;
        // The size of a field pixel in the text: 0.5 at size 24.
        const float unit = run.Size / FieldSize;
        // The field ends 8 pixels from the outline, so a wider reach is cut to 7. A reach of 2 at
        // size 24 is 4 field pixels.
        const float wide = std::min(reach / unit, FieldSpread - 1), soft = std::min(softness / unit, 2 * FieldSpread);
        // Trim the quad to the visible part of the distance field, to reduce overdraw.
        const float cut = std::max(std::floor(FieldSpread - 3 - wide - soft / 2), 0.0f);

        // The field is 0.5 on the outline and falls by 1/16 for each pixel outwards. A reach of 4
        // moves the edge to 0.5 - 4 / 16 = 0.25.
        const auto edge = Tint::Byte(0.5f - wide / (2 * FieldSpread)), second = Tint::Byte(soft / (2 * FieldSpread));
        const Color ink = color ? *color : run.Span->Ink.value_or(style.Ink);
        const float slant = run.Span->Italic ? Slant : 0;
        const auto vertex = [&](float x, float y) {
            // Relative to the pen position, with y up, while x and y count from the cell's upper
            // left corner downwards.
            const Vec2 from{(glyph.Left + x) * unit, (glyph.Top - y) * unit};
            // Goes from InkBelow at the baseline to the full ink at twice the middle of the
            // capitals, which is 13.2 above it at size 20.
            const Color mixed =
                fades ? Lerp(style.InkBelow, ink, std::clamp(from.Y / (2 * LetterMiddle * run.Size), 0.0f, 1.0f)) : ink;
            // Italics lean by shifting each corner by 0.2 of its height. Points on the baseline
            // stay, and the advances do not change.
            return Vertex{placed.Place + shift + Vec2{from.X + from.Y * slant, from.Y},
                          static_cast<std::uint16_t>((static_cast<float>(glyph.X) + x) * UvSteps),
                          static_cast<std::uint16_t>((static_cast<float>(glyph.Y) + y) * UvSteps),
                          static_cast<std::uint8_t>(glyph.Layer),
                          edge,
                          second,
                          Shading::Letter,
                          mixed};
        };
        const float right = static_cast<float>(glyph.Width) - cut, bottom = static_cast<float>(glyph.Height) - cut;
        quads.push_back({vertex(cut, bottom), vertex(right, bottom), vertex(right, cut), vertex(cut, cut)});
    }
}

/*
 * Checks the JSON reader and writer against exact texts, with small records that between them
 * cover numbers, enums, optionals, lists, maps, dates, assets and raw JSON. The tests compare
 * three things: the returned bool, the wording of the problems and the state of the record
 * afterwards. The last one matters because a failed read still fills in the valid fields. Expected
 * texts depend on the order of the calls in the Fields functions, so moving a field there changes
 * them.
 */
#include "base/records/json.h"

#include <gtest/gtest.h>

#include <limits>

namespace {

// The gap between the values shows which form is written: as a field value Hard becomes 200, as a
// map key it becomes "Hard".
enum class Mode { Plain = 0, Hard = 200 };

struct Item {
    std::string Id;
    Vec3 Position;
    bool Shuffles = true;
    float Scale = 1;
};
template <class F>
void Fields(F& f, Item& i) {
    f("Id", i.Id);
    f("Position", i.Position);
    f("Shuffles", i.Shuffles);
    f("Scale", i.Scale);
}

struct Condition {
    virtual ~Condition() = default;
    virtual bool Holds(int level) const = 0;
};
struct LevelCondition : Condition {
    int Level = 0;
    bool Holds(int level) const override { return level >= Level; }
};
template <class F>
void Fields(F& f, LevelCondition& c) {
    f("Level", c.Level);
}

struct Base {
    std::int64_t RequestId = 0;
};
// The JSON name is the string given here, not the member's name.
template <class F>
void Fields(F& f, Base& b) {
    f("request_id", b.RequestId);
}

struct Everything : Base {
    int Number = 7;
    double Precise = 0;
    Mode Played = Mode::Plain;
    std::optional<std::string> Nick;
    std::optional<int> Rank;
    std::vector<Item> Items;
    OrderedMap<std::string, int> Counts;
    OrderedMap<Mode, float> Best;
    Color Tint;
    DateTime When;
    TimeSpan Length{};
    AssetRef<Item> Sound;
    RawJson Payload;
};
template <class F>
void Fields(F& f, Everything& e) {
    // Listing the base first puts request_id at the front of the output. The cast selects the
    // overload for Base; without it this function would call itself endlessly.
    Fields(f, static_cast<Base&>(e));
    f("Number", e.Number).AlsoNamed("num");
    f("Precise", e.Precise);
    f("Played", e.Played);
    f("Nick", e.Nick);
    // An empty Rank is left out of the text, while the empty Nick above is written as null.
    f("Rank", e.Rank).SkipEmpty();
    f("Items", e.Items);
    f("Counts", e.Counts);
    f("Best", e.Best);
    f("Tint", e.Tint);
    f("When", e.When);
    f("Length", e.Length);
    f("Sound", e.Sound);
    f("Payload", e.Payload);
}

}  // namespace

TEST(Json, WritesDeclaredOrderAndReadsItBackExactly) {
    Everything e;
    e.RequestId = std::numeric_limits<std::int64_t>::min();
    e.Precise = 0.1;
    e.Played = Mode::Hard;
    // The first item checks that floats come out in their short form, 0.1f as 0.1, and that
    // 16777216 gets no exponent. The second Id needs an escape for the quote, the backslash, the
    // newline and the control character, while ü stays as it is.
    e.Items = {{"bear", {0.1f, -2, 1e-10f}, false, 16777216}, {"\"a\\\n\x01ü", {}, true, 1}};
    e.Counts["z"] = 1;
    e.Counts["a"] = 2;
    e.Best[Mode::Hard] = 2.5f;
    e.Tint = Color::FromHex(0xFFBC3380);
    // A tick is 100 nanoseconds, so 5'000'000 of them are the .5 seconds in the expected text.
    e.When = DateTime(std::chrono::sys_days(std::chrono::year(2027) / 1 / 2)) + TimeSpan(5'000'000);
    // 26 hours become one day and two hours, "1.02:00:00", and the single tick shows as the
    // seventh decimal.
    e.Length = std::chrono::hours(26) + TimeSpan(1);
    e.Sound.Key = "find";
    e.Payload.Text = R"({"a":[1,{}]})";

    const std::string json = WriteJson(e);
    EXPECT_EQ(json, R"({"request_id":-9223372036854775808,"Number":7,"Precise":0.1,"Played":200,"Nick":null,"Items":[)"
                    R"({"Id":"bear","Position":{"x":0.1,"y":-2,"z":1e-10},"Shuffles":false,"Scale":16777216},)"
                    R"({"Id":"\"a\\\n\u0001ü","Position":{"x":0,"y":0,"z":0},"Shuffles":true,"Scale":1}],)"
                    R"("Counts":{"z":1,"a":2},"Best":{"Hard":2.5},"Tint":"#FFBC3380","When":"2027-01-02T00:00:00.5Z",)"
                    R"("Length":"1.02:00:00.0000001","Sound":"find","Payload":{"a":[1,{}]}})");

    Everything back;
    Problems problems;
    // With ReportUnknown, a name that the writer produces but the reader does not know would fail
    // here.
    EXPECT_TRUE(ReadJson(json, back, problems, {.ReportUnknown = true})) << problems.Text();
    EXPECT_TRUE(Equal(TypeOf<Everything>(), &e, &back)) << WriteJson(back);
}

TEST(Json, ReadsWhatItCanAndReportsTheRest) {
    struct Case {
        const char* Name;
        const char* Text;
        const char* Problem;  // empty: none
        const char* Result;
    };
    // What a record looks like when nothing could be read. It has to outlive the cases, which keep
    // pointers into it.
    const std::string plain = WriteJson(Item());
    const Case cases[] = {
        {"missing and null keep defaults", R"({"Id":"a","Scale":null})", "",
         R"({"Id":"a","Position":{"x":0,"y":0,"z":0},"Shuffles":true,"Scale":1})"},
        {"unknown names", R"({"Hat":{"x":[1,"}"]},"Id":"a"})", "",
         R"({"Id":"a","Position":{"x":0,"y":0,"z":0},"Shuffles":true,"Scale":1})"},
        {"a wrong kind", "{\n\"Position\":{\"y\":2,\n\"x\":\"left\"},\"Scale\":2}",
         "park.json:3: Position.x: \"left\" is no number",
         R"({"Id":"","Position":{"x":0,"y":2,"z":0},"Shuffles":true,"Scale":2})"},
        {"escapes", R"({"Id":"\u00fc\ud83e\uddf8\/"})", "",
         R"({"Id":"ü🧸/","Position":{"x":0,"y":0,"z":0},"Shuffles":true,"Scale":1})"},
        {"cut off", R"({"Id":"a","Sca)", "park.json:1: a text does not end",
         R"({"Id":"a","Position":{"x":0,"y":0,"z":0},"Shuffles":true,"Scale":1})"},
        {"no value", "{\"Scale\":,}", "park.json:1: expected a value, found ','", plain.c_str()},
        {"something else", "", "park.json:1: the text ends too early", plain.c_str()},
        {"a missing comma", "{\"Position\":{\"x\":1\n\"y\":2}}", "park.json:1: a ',' or '}' is missing",
         R"({"Id":"","Position":{"x":1,"y":0,"z":0},"Shuffles":true,"Scale":1})"},
        {"a comma too many", "{\"Scale\":2,\n}", "park.json:1: there is a ',' too many before the '}'",
         R"({"Id":"","Position":{"x":0,"y":0,"z":0},"Shuffles":true,"Scale":2})"},
        {"two values", "{} {}", "park.json:1: there is more text after the end", plain.c_str()},
    };
    for (const Case& c : cases) {
        Item item;
        Problems problems;
        // Reading must succeed exactly when the case expects no problem, that is, when its text
        // starts with the terminating zero.
        EXPECT_EQ(ReadJson(c.Text, item, problems, {.File = "park.json"}), *c.Problem == 0) << c.Name;
        EXPECT_EQ(problems.Text(), c.Problem) << c.Name;
        EXPECT_EQ(WriteJson(item), c.Result) << c.Name;
    }

    Everything e;
    Problems problems;
    EXPECT_FALSE(ReadJson(R"({"Rank":"first","Number":3000000000,"Payload":null,"Nick":"Zoe"})", e, problems));
    EXPECT_EQ(problems.Text(), "line 1: Rank: \"first\" is no int\nline 1: Number: 3000000000 is no int");
    // A failed read must not leave behind an optional that holds a default value.
    EXPECT_EQ(e.Rank, std::nullopt);
    EXPECT_EQ(e.Number, 7);
    EXPECT_EQ(e.Payload.Text, "");
    EXPECT_EQ(e.Nick, "Zoe");
}

TEST(Json, ReadsRecordsOfTheClassTheyName) {
    Classes<Condition> conditions;
    conditions.Add<LevelCondition>();
    // None of the calls below is handed the class list; it is offered through this object, which
    // is declared after the list and so destroyed before it.
    const Provide<Classes<Condition>> here{conditions};

    std::vector<Choice<Condition>> read;
    Problems problems;
    // The class name may come after the fields that depend on it. Null and the misspelled class
    // both leave an empty entry, so the list keeps its three places and [2] in the message matches
    // the text.
    EXPECT_FALSE(ReadJson(R"([{"Level":3,"Class":"LevelCondition"},null,{"Class":"LevelConditoin"}])", read, problems));
    EXPECT_EQ(problems.Text(),
              "line 1: [2]: 'LevelConditoin' is no class of Condition, did you mean 'LevelCondition'?");
    ASSERT_EQ(read.size(), 3u);
    EXPECT_TRUE(read[0]->Holds(3));
    EXPECT_FALSE(read[0]->Holds(2));
    EXPECT_EQ(WriteJson(read), R"([{"Class":"LevelCondition","Level":3},null,null])");
}

TEST(Json, FindsFieldsByEachOfTheirNames) {
    Everything e;
    Problems problems;
    EXPECT_TRUE(ReadJson(R"({"num":1,"PRECISE":2})", e, problems));
    EXPECT_EQ(e.Number, 1);
    // Without AnyCase, PRECISE is an unknown name and is ignored, which is no failure.
    EXPECT_EQ(e.Precise, 0);
    EXPECT_TRUE(ReadJson(R"({"PRECISE":2})", e, problems, {.AnyCase = true}));
    EXPECT_EQ(e.Precise, 2);
    EXPECT_FALSE(ReadJson(R"({"PRECISE":2})", e, problems, {.ReportUnknown = true}));

    const Field* played = TypeOf<Everything>().Find("Played");
    ASSERT_NE(played, nullptr);
    EXPECT_TRUE(FromText(played->ValueType(), played->In(&e), "Hard"));
    EXPECT_EQ(e.Played, Mode::Hard);
    EXPECT_EQ(ToText(played->ValueType(), played->In(&e)), "Hard");
    // "Harder" is neither a known name nor a number; a name must match completely.
    EXPECT_FALSE(FromText(played->ValueType(), played->In(&e), "Harder"));
}

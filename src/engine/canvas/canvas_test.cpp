/*
 * Drives an interface with a canvas as a program would, but without a window: a test writes
 * templates as text, loads them, makes views from them and then presses, drags, wheels or types.
 * Results are read from the widgets, their bounds, the painted quads or the lines that the
 * template check returns. The fixture's clock moves only in Frames, so a test decides how much
 * time lies between two touches. Bounds are right after a layout, and views that were ended go
 * when the lifecycle runs its ends, which is why many tests call Layout or RunEnds by hand.
 */
#include <gtest/gtest.h>

#include <cstring>
#include <filesystem>
#include <fstream>

#include "base/core/clock.h"
#include "base/core/the.h"
#include "base/text/text.h"
#include "engine/canvas/checker.h"
#include "engine/canvas/sample_views.h"
#include "engine/canvas/tree/node.h"
#include "engine/canvas/tree/node_text.h"
#include "engine/canvas/tree/theme.h"
#include "engine/draw/pages.h"
#include "engine/draw/picture.h"
#include "engine/draw/quad.h"
#include "engine/scene/lifecycle.h"
#include "engine/text/text.h"
#include "engine/tween/tween.h"

namespace {

const std::string Samples = "content/interface/samples";

// GoogleTest makes a new fixture for each test, so classes, templates and clock start afresh. The
// order of the members matters: tweens are built on the clock, pictures and fonts on the pages,
// the canvas on the interface.
class Canvases : public testing::Test {
protected:
    // The theme and these templates; true when nothing was wrong.
    bool Load(const std::string& templates) {
        // One file for all loads of a test, which is why the expected messages begin with
        // screens.ui.
        const std::string file = theme.Folder + "/screens.ui";
        // The stream is a temporary and closes at the end of this statement, so the text is on
        // disk before the file's time is set and the folder is read.
        std::ofstream(file) << templates;
        // Two changes within the file system's shortest time look like none.
        std::filesystem::last_write_time(file, std::filesystem::file_time_type() + std::chrono::seconds(++changes));
        // The counter has already gone up, so 1 means the first call. It goes up after a failed
        // load too, so a later call reloads whatever came of the first.
        return changes == 1 ? interface.Load(theme.Folder) : interface.ReloadChanged();
    }

    // Runs as many frames of a sixtieth as it takes to cover the time: 0.26 s needs 16 of them,
    // and Frames(1.0 / 60) exactly one. Rounding in the sum can add a frame to longer times, so
    // expectations should not hang on a single frame.
    void Frames(double seconds) {
        for (double t = 0; t < seconds; t += 1.0 / 60) {
            clock.Advance(1.0 / 60);
            lifecycle.RunStarts();
            // Tweens go before the step and the layout, so what is painted shows their values of
            // this frame. The ends come last and clear away what the frame has ended.
            tweens.Step(Tweens::Phase::Late);
            interface.Step();
            interface.Layout();
            lifecycle.RunEnds();
        }
    }

    // As a finger would, in the middle of it.
    void Tap(Widget widget) {
        // The centre is right only after a layout. The touch goes to whatever lies on top at that
        // point, so a disabled or covered widget can be tapped as well, to show that it does not
        // react.
        interface.Layout();
        const Vec2 at = canvas.ToScreen(widget.Centre());
        interface.Press(0, at);
        interface.Release(0, at);
    }
    // Both points are in screen pixels. The way is cut into equal moves with a frame after each,
    // 15 pixels at a time for 150 in ten frames, so the finger has a speed when it lets go.
    void Drag(Vec2 from, Vec2 to, int frames = 10) {
        interface.Press(0, from);
        for (int i = 1; i <= frames; ++i) {
            interface.Move(0, Lerp(from, to, static_cast<float>(i) / static_cast<float>(frames)));
            Frames(1.0 / 60);
        }
        interface.Release(0, to);
    }

    Provided<Clock> clock;
    Provided<Tweens> tweens{clock};
    Pages pages;
    Provided<Pictures> pictures{pages, "build/content/atlas"};
    Provided<Fonts> fonts{pages, "build/content/fonts"};
    Provided<Lifecycle> lifecycle;
    Interface interface;
    Canvas canvas{interface, {.Name = "app"}};
    const ThemeAlone theme{"canvas_test"};
    // Counts the calls of Load and gives the file a time one second later with each.
    int changes = 0;
};

// The names in Describe are what templates may use: {Amount} shows a value, -> Claim calls the
// operation. Claims is not among them; the tests read it directly to see how often Claim ran.
struct Quiz : View {
    Value<int> Amount;
    Value<std::string> Name;
    Value<bool> Done, Music;
    int Claims = 0;
    void Claim() { ++Claims; }
    void Describe(Names& names) override {
        names("Amount", Amount)("Name", Name)("Done", Done)("Music", Music)("Claim", &Quiz::Claim);
    }
};

struct Score {
    std::string Name;
    int Points = 0;
    bool Own = false;
};
// Gives the fields of a record the names under which a row's template shows them, such as
// {Points}.
template <class F>
void Fields(F& f, Score& s) {
    f("Name", s.Name);
    f("Points", s.Points);
    f("Own", s.Own);
}
// Title is bound to the widget of that name in the template, not to a value. Choose finds its
// record through the index of the pressed row, so that index has to follow the records when they
// change.
struct Scores : View {
    List<Score> Rows;
    Widget Title;
    std::string Chosen;
    void Choose(const Act& act) { Chosen = Rows[act.Row].Name; }
    void Describe(Names& names) override { names("Rows", Rows)("Title", Title)("Choose", &Scores::Choose); }
};

// Its button and its text field change what they are called with.
struct Guest : View {
    Value<std::string> Name;
    std::string Written;
    void Leave() {
        // Clear ends the row in which this view may stand, and the next line still writes to the
        // view. That works as long as a view lives until its running operation has returned.
        dynamic_cast<Scores&>(*OwnCanvas().Find("Scores")).Rows.Clear();
        Name = std::string("gone");
    }
    void Write(const Act& act) {
        // Name is emptied before the text is read, so Written is right only if act.Text does not
        // change along with the value the field shows.
        Name = std::string();
        Written = act.Text;
    }
    void Describe(Names& names) override { names("Name", Name)("Leave", &Guest::Leave)("Write", &Guest::Write); }
};

// IsHere tells whether the view was enabled or disabled last. Left starts without a value, Speed
// at 0.5, the middle of a slider.
struct Timer : View {
    Value<int> Left;
    Value<float> Speed{0.5f};
    bool IsHere = false;
    void OnEnabled() override { IsHere = true; }
    void OnDisabled() override { IsHere = false; }
    void Describe(Names& names) override { names("Left", Left)("Speed", Speed); }
};

}  // namespace

TEST_F(Canvases, MistakesNameFileLineAndWidget) {
    struct Case {
        const char *text, *line;
    };
    // Each text has one mistake to be found, with the line it must produce: file, line number,
    // template, widget and, where some name is near enough, a suggestion.
    const Case cases[] = {
        {"popup Quiz @a\n  button big qiuet @retry",
         "screens.ui:2  Quiz button: 'qiuet' is no picture, look or field, did you mean 'quiet'?"},
        {"popup Quiz @a\n  buton @retry",
         "screens.ui:2  Quiz buton: there is no widget 'buton', did you mean 'button'?"},
        {"popup Quiz @a\n  label {Amuont}",
         "screens.ui:2  Quiz label: Quiz has no value 'Amuont', did you mean 'Amount'?"},
        {"popup Quiz @a\n  button @b -> Clam", "screens.ui:2  Quiz: 'Clam' is no operation, did you mean 'Claim'?"},
        {"popup Quiz @a\n  row pad=wide,narmal",
         "screens.ui:2  Quiz row: pad: 'wide,narmal' is no length, did you mean 'normal'?"},
        {"popup Quiz @a\n  label @b ink=corol",
         "screens.ui:2  Quiz label: ink: 'corol' is no colour of the theme, did you mean 'coral'?"},
        {"popup Quiz @a\n  label @b when=on",
         "screens.ui:1  Quiz: a state needs a button, switch, tab or field round it"},
        {"popup Quiz @a\n  row \"text\"", "screens.ui:2  Quiz row: row shows no text"},
        {"popup Quiz @a\n  Cart", "screens.ui:2  Quiz Cart: there is no template 'Cart', did you mean 'Card'?"},
        {"popup Quiz @a\n  Quiz", "screens.ui:2  Quiz Quiz: 'Quiz' is made from itself"},
        {"popup Quiz @a\nrow Tree\n  list Twigs each=Tree", "screens.ui:3  Tree list: 'Tree' is made from itself"},
        {"popup Quiz @a\n  list Trees each=Tree\nrow Tree\n  list Twigs each=Twig\nrow Twig\n  list Trees each=Tree",
         "screens.ui:6  Twig list: 'Tree' is made from itself"},
        {"popup Quiz @a\n  Card\n    .Naem tint=coral", "screens.ui:3  Quiz Card: nothing in Card is called 'Naem'"},
        {"popup Quiz @a\n  Card\n    .Name tint=coral",
         "screens.ui:3  Quiz Card: Card leaves out 'Name', whose text or picture is not given"},
        {"popup Quiz @a\n  button @b -> Open Crad",
         "screens.ui:2  Quiz: there is no template 'Crad', did you mean 'Card'?"},
        {"popup Quiz @a\n  label Title @b\n  animate\n    Tilte scale 0=1",
         "screens.ui:4  Quiz animate: nothing is called 'Tilte', did you mean 'Title'?"},
        {"popup Quiz @a\n  button Go @b -> Play Hopp\n  animate Hop\n    Go scale 0=1",
         "screens.ui:2  Quiz: there is no animation 'Hopp', did you mean 'Hop'?"},
        {"popup Quiz @a\n  button Go @b -> Play\n  animate Hop\n    Go scale 0=1",
         "screens.ui:2  Quiz: there is no animation without a name"},
        {"popup Quiz @a\n  Card Titel={Name}",
         "screens.ui:2  Quiz Card: Card has no value 'Titel', did you mean 'Title'?"},
        {"popup Hall @a\n  Quiz Nmae=@b\nrow Quiz\n  label {Name}",
         "screens.ui:2  Hall Quiz: Quiz has no value 'Nmae', did you mean 'Name'?"},
        {"popup Quiz @a\n  tab @b page=Dayly\n  column Daily",
         "screens.ui:2  Quiz: nothing is called 'Dayly', did you mean 'Daily'?"},
        {"popup Quiz @a\n  animate\n    call at=1 -> Clam",
         "screens.ui:3  Quiz: 'Clam' is no operation, did you mean 'Claim'?"},
        {"popup Quiz @a\n  animate\n    call 1 -> Claim",
         "screens.ui:3  Quiz animate: an operation is called like this: call at=0.5 -> Claim"},
        {"popup Quiz @a\n  button Go @b moves=Plse",
         "screens.ui:2  Quiz button: 'Plse' is no motion of the theme, did you mean 'Pulse'?"},
    };
    interface.AddClass<Quiz>();
    for (const Case& c : cases) {
        // Card comes after the text, so the line numbers of the case stay as written, and several
        // cases need it as the template they use or the name that is suggested.
        Load(std::string(c.text) + "\nrow Card\n  label Name {Title}\n");
        const std::vector<std::string> found = CheckTemplates(interface, {});
        // The line is looked for among the others, as a case may give more than one: Quiz offers
        // values and an operation that most of these texts leave unused, and that is reported too.
        EXPECT_NE(std::find(found.begin(), found.end(), c.line), found.end()) << c.line << "\nis not in\n"
                                                                              << testing::PrintToString(found);
    }
    // These mistakes already stop the reading, so Load fails and the interface itself holds the
    // one line. It has a colon after the line number and names no template in front.
    const Case unread[] = {
        {"popup Quiz\n\tlabel @b", "screens.ui:2: indent with spaces, not tabs"},
        {"popup Quiz\n    label @b\n  label @c", "screens.ui:3: stands under no line above it"},
        {"popup Quiz\n  label \"b", "screens.ui:2: '\"' has no end"},
        {"popup", "screens.ui:1: a template needs a name: popup MyScreen"},
        {"twig = row\n  leaf\nleaf = twig\nrow Quiz\n  leaf", "screens.ui:2: 'leaf' is made from itself"},
        {"row Quiz\nrow Quiz", "screens.ui:2: there is another 'Quiz'"},
    };
    for (const Case& c : unread) {
        EXPECT_FALSE(Load(c.text));
        EXPECT_EQ(interface.Problems(), std::vector<std::string>{c.line});
    }
    Load("popop Quiz");
    EXPECT_EQ(canvas.Open("Quiz").TemplateName(), "Missing Quiz") << "what cannot be made says so on the screen, too";
}

TEST_F(Canvases, APartIsCheckedWhereItIsUsed) {
    // Jumper has no animation Hop of its own. The name is found because Hall, which uses Jumper,
    // has one, so a part cannot be judged alone.
    ASSERT_TRUE(
        Load("popup Hall @a\n  Jumper\n  animate Hop\n    Go scale 0=1\nrow Jumper\n  button Go @b -> Play Hop\n"));
    EXPECT_EQ(CheckTemplates(interface, {}), std::vector<std::string>{});

    // Seat is used by two lists of Hall and neither place has a Cushion. The mistake is told once,
    // and under Seat, where the line stands.
    Load("popup Hall @a\n  list Left each=Seat\n  list Right each=Seat\nrow Seat\n  button @b -> Hide Cushion\n");
    EXPECT_EQ(CheckTemplates(interface, {}),
              std::vector<std::string>{"screens.ui:5  Seat: nothing is called 'Cushion'"});
}

// To expand it would never end, since each of the two holds two more.
TEST_F(Canvases, AWidgetThatStandsInItselfTwiceIsLeftOutThere) {
    // Both inner lines are reported and left out, while the outer twig stays usable and keeps its
    // size of 100 by 50.
    EXPECT_FALSE(Load("twig = row width=100 height=50 tint=coral\n  twig\n  twig\nrow Tree\n  twig Branch\n"));
    const std::string line = "'twig' is made from itself";
    EXPECT_EQ(interface.Problems(), (std::vector<std::string>{"screens.ui:2: " + line, "screens.ui:3: " + line}));
    const View& tree = canvas.Make("Tree");
    interface.Layout();
    EXPECT_EQ(tree["Branch"].Bounds().Size(), (Vec2{100, 50}));
}

TEST_F(Canvases, WhatAClassOffersAndNobodyUsesIsNamed) {
    interface.AddClass<Quiz>();
    // Amount, Name and Music are used here, so Claim and Done are what remains to be named, at the
    // line where the template begins.
    Load("popup Quiz @a\n  label \"{Amount} {Name}\"\n  switch {Music}\n");
    const std::vector<std::string> found = CheckTemplates(interface, {});
    EXPECT_EQ(found, (std::vector<std::string>{"screens.ui:1  Quiz: nothing calls Claim",
                                               "screens.ui:1  Quiz: nothing shows Done"}));
}

TEST_F(Canvases, AClassDescribesOnlyMembersOfItsOwn) {
    struct Borrower : View {
        // The value lies on the heap and not inside the view, though the view owns it. AddClass
        // refuses such a description when the class is added, before a template can make a view of
        // it.
        std::unique_ptr<Value<int>> Counter = std::make_unique<Value<int>>();
        void Describe(Names& names) override { names("Longest", *Counter); }
    };
    EXPECT_THROW(interface.AddClass<Borrower>("Borrower"), InvalidOperation);
}

TEST_F(Canvases, WidgetsLieAsRowsColumnsGridsAndStacksSay) {
    // Places count from the upper left corner of the tested widget and downwards, whereas Y of
    // Bounds grows upwards. The loop below turns one into the other.
    struct Case {
        const char *name, *text;
        std::vector<Rect> places;  // of A, B, C; as left, top and right, bottom
    };
    // In the first case 1080 - 100 = 980 is left and shared 1 to 3, so B gets 245 and C 735. In
    // the second the children want 400 of 300: A has a fixed width and stays, B and C give up 100
    // in the proportion 150 to 50 and keep 75 and 25. In the packed grid the columns are (1080 -
    // 20) / 2 = 530 wide; the first ends at 40 and the second at 100, so B starts at 50, and C at
    // 90 in the first column again.
    const Case cases[] = {
        {"a row shares the rest",
         "row T\n stack A width=100 height=50\n stack B height=50 grow\n stack C height=50 grow=3",
         {{{0, 0}, {100, 50}}, {{100, 0}, {345, 50}}, {{345, 0}, {1080, 50}}}},
        {"a narrow row takes from what is soft",
         "row T width=300\n stack A width=200 height=10\n row B\n  stack width=150 height=10\n row C\n  stack width=50 "
         "height=10",
         {{{0, 0}, {200, 10}}, {{200, 0}, {275, 10}}, {{275, 0}, {300, 10}}}},
        {"gaps only between what is there",
         "row T gap=10\n stack A size=20\n label \"\"\n stack size=20 shown=no\n row\n stack B size=20\n stack C "
         "size=20",
         {{{0, 0}, {20, 20}}, {{30, 0}, {50, 20}}, {{60, 0}, {80, 20}}}},
        {"a column gives surfaces its width",
         "column T pad=10,20 gap=5\n stack A height=30\n stack B height=30 hug\n  stack size=40\n stack C size=50",
         {{{10, 20}, {1070, 50}}, {{10, 55}, {50, 85}}, {{10, 90}, {60, 140}}}},
        {"alignment in both directions",
         "column T height=200 align=centre\n stack A size=100\n row B height=50 align=right\n  stack C size=20",
         {{{490, 25}, {590, 125}}, {{0, 125}, {1080, 175}}, {{1060, 140}, {1080, 160}}}},
        {"a grid has equal columns and wide lines",
         "grid T columns=2 gap=20,10\n stack A height=40\n stack height=60\n stack B wide height=30\n stack C "
         "height=10",
         {{{0, 10}, {530, 50}}, {{0, 70}, {1080, 100}}, {{0, 110}, {530, 120}}}},
        {"a grid with room adds columns, and lines beside a wide child, which comes first",
         "grid T columns=2 min-column=200 gap=20,10\n stack B height=60\n stack size=10\n stack size=10\n stack C "
         "height=60\n stack A wide height=130",
         {{{0, 0}, {420, 130}}, {{440, 0}, {640, 60}}, {{440, 70}, {640, 130}}}},
        {"a packed grid fills the column that ends first",
         "grid T columns=2 packed gap=20,10\n stack A height=40\n stack height=100\n stack B height=30\n stack C "
         "height=50",
         {{{0, 0}, {530, 40}}, {{0, 50}, {530, 80}}, {{0, 90}, {530, 140}}}},
        {"in a corner, half over an edge",
         "stack T height=300 pad=10\n stack A size=20 at=bottom-right\n stack B size=20 on=top\n stack C size=20 "
         "on=bottom-left",
         {{{1050, 270}, {1070, 290}}, {{530, -10}, {550, 10}}, {{-10, 290}, {10, 310}}}},
        {"an empty list has nothing to give",
         "column T height=100\n stack A height=80\n column B scroll grow\n stack C height=40",
         {{{0, 0}, {1080, 80}}, {{0, 80}, {1080, 80}}, {{0, 80}, {1080, 120}}}},
        {"a list gives way in a low column",
         "column T height=200\n stack A height=80\n column B scroll\n  stack C height=500\n",
         {{{0, 0}, {1080, 80}}, {{0, 80}, {1080, 200}}, {{0, 80}, {1080, 580}}}},
    };
    for (const Case& c : cases) {
        // Invisible surfaces would be left out.
        std::string text;
        // Goes through the text line by line and gives the stacks inside a colour. The blank
        // before the word matters: a line that begins with "stack T" is the template itself and
        // stays as it is.
        for (std::string_view rest = c.text; !rest.empty();) {
            // The last line may have no line break; then find gives npos and the rest is the line.
            const std::size_t end = std::min(rest.find('\n'), rest.size());
            const std::string_view line = rest.substr(0, end);
            text += line;
            if (line.find(" stack") != line.npos) text += " tint=coral";
            text += '\n';
            // Capped at the size, as a string_view must not drop more than it holds.
            rest.remove_prefix(std::min(end + 1, rest.size()));
        }
        // T stands in a column, which gives it the canvas's width of 1080 unless the case sets
        // another.
        ASSERT_TRUE(Load("column Around\n " + std::string("T\n") + text)) << c.name;
        const View& view = canvas.Make("Around");
        interface.Layout();
        const Rect all = view.Root().Child(0).Bounds();
        for (std::size_t i = 0; i < c.places.size(); ++i) {
            const Rect is = view[std::string(1, static_cast<char>('A' + i))].Bounds(), wanted = c.places[i];
            // Measures from the top of T: if T ends at 1000 and a widget reaches from 950 to 1000,
            // it gets 0 to 50. The upper edge therefore comes from Max.Y and the lower one from
            // Min.Y.
            const Rect from{{is.Min.X - all.Min.X, all.Max.Y - is.Max.Y}, {is.Max.X - all.Min.X, all.Max.Y - is.Min.Y}};
            for (const auto& [have, want] : {std::pair{from.Min, wanted.Min}, std::pair{from.Max, wanted.Max}}) {
                EXPECT_NEAR(have.X, want.X, 0.01f) << c.name << ", " << static_cast<char>('A' + i);
                EXPECT_NEAR(have.Y, want.Y, 0.01f) << c.name << ", " << static_cast<char>('A' + i);
            }
        }
        // End needs a view it may change. The view has to go before the next case, since a reload
        // also reaches views that are still open.
        canvas.End(const_cast<View&>(view));
        lifecycle.RunEnds();
    }
}

TEST_F(Canvases, LinesOfLikeLengthCutNoWord) {
    // Two lines of like length would part the word somewhere near its middle. The break has to
    // fall at the soft hyphen instead: eleven letters and the hyphen itself make 12.
    ASSERT_TRUE(Load("row Card\n  label Name \"Tischtennis\u00ADschläger\" size=24 width=152 lines=2\n"));
    const View& card = canvas.Make("Card");
    interface.Layout();
    EXPECT_EQ(card["Name"].Get()->Text->Laid.Lines.front().Count, 12);  // as far as the soft hyphen
}

TEST_F(Canvases, AnOpenViewFollowsTheSafeArea) {
    ASSERT_TRUE(Load("stack Map wide tall\n  column at=top safe=top\n    stack Sign size=50 tint=coral\n"));
    const View& map = canvas.Make("Map");
    interface.Layout();
    const float before = map["Sign"].Centre().Y;
    interface.Resize({1080, 1920}, {.Top = 100});
    interface.Layout();
    // A notch of 100 pixels moves the sign down by 100 units, since on this screen a unit is a
    // pixel. Down means a smaller Y. The view was made before the change and must not need making
    // again.
    EXPECT_EQ(map["Sign"].Centre().Y, before - 100);
}

TEST_F(Canvases, APopupThatIsWiderThanTheScreenLeavesRoomForItsCloseButton) {
    // Close sits with its middle on the corner and 22 to the left of it, so it reaches 44 - 22 =
    // 22 beyond the panel. From the centre that is 940 + 22 = 962, more than the 960 which half of
    // a 1920 wide screen would give if a unit were a pixel.
    ASSERT_TRUE(
        Load("column Shop width=1880 height=300 at=centre popup\n"
             "  stack Close size=88 tint=coral on=top-right shift=-22,-14\n"));
    const View& shop = canvas.Make("Shop");
    for (const Vec2 screen : {Vec2{1100, 1000}, Vec2{1920, 1080}, Vec2{2560, 1080}}) {
        interface.Resize(screen, {});
        interface.Layout();
        EXPECT_LE(shop["Close"].Bounds().Max.X, canvas.Size().X) << screen.X;
        // Room for the button must not be won by moving the panel to one side.
        EXPECT_FLOAT_EQ(shop.Root().Centre().X, canvas.Size().X / 2) << screen.X;
    }
}

TEST_F(Canvases, AWidgetIsPlacedAtAPointOfTheCanvasWhateverLiesAroundIt) {
    struct Case {
        const char* name;
        Vec2 screen;
        SafeArea safe;
        int bottomInset;
    };
    const Case cases[] = {
        {"an upright phone", {1080, 1920}, {}, 0},
        {"a banner", {1080, 1920}, {}, 150},
        {"a notch and a banner", {1170, 2532}, {.Top = 140, .Bottom = 100}, 150},
        {"a wide window", {2560, 1080}, {}, 0},
        {"a wide window with a notch and a banner", {2400, 1080}, {.Left = 120, .Right = 120}, 150},
    };
    // Safe area, padding, scrolling, a corner and a shift all have a say in where Sign lies.
    // PlaceAt has to make up for the lot, whatever the screen.
    ASSERT_TRUE(
        Load("stack Map wide tall\n"
             "  column safe=left,top pad=30,70,0,0 scroll\n"
             "    stack width=300 height=3000\n"
             "      stack Sign width=80 height=40 tint=coral at=bottom-right shift=7,9\n"));
    for (const Case& c : cases) {
        interface.Resize(c.screen, c.safe);
        canvas.SetBottomInset(c.bottomInset);
        View& map = canvas.Make("Map");
        const Widget sign = map["Sign"];
        sign.PlaceAt({200, 500});  // also before the first layout
        interface.Layout();
        EXPECT_EQ(sign.Centre(), (Vec2{200, 500})) << c.name;
        // The second argument names the point of the widget that goes there, here its upper left
        // corner. With 80 by 40 units it covers 900 to 980 across and 260 to 300 upwards.
        sign.PlaceAt({900, 300}, {0, 1});
        EXPECT_EQ(sign.Bounds(), (Rect{{900, 260}, {980, 300}})) << c.name;
        // Ended in each round, so the next screen gets a view with an unplaced sign.
        canvas.End(map);
        lifecycle.RunEnds();
    }
}

TEST_F(Canvases, ATemplateFollowsTheShapeOfTheScreen) {
    ASSERT_TRUE(
        Load("column Page pad=10 pad.landscape=100,20\n"
             " row Cards flow.landscape=column\n  stack One size=50 tint=coral\n  stack Two size=50 tint=coral\n"
             " stack Aside size=30 tint=coral when=landscape"));
    // Gives the left edge of One, which shows the padding, and the way from One to Two, which
    // shows whether the cards stand side by side or below each other.
    const auto places = [&](const View& page) {
        interface.Layout();
        return std::pair{page["One"].Bounds().Min.X, page["Two"].Bounds().Min - page["One"].Bounds().Min};
    };
    // Upright the padding is 10 and Two stands 50 to the right. In landscape the padding is 100
    // and Two lies 50 lower, hence -50.
    const std::pair upright{10.0f, Vec2{50, 0}}, landscape{100.0f, Vec2{0, -50}};
    const View& page = canvas.Make("Page");
    EXPECT_EQ(places(page), upright);
    EXPECT_FALSE(page["Aside"].IsSeen());
    interface.Resize({1366, 768});
    EXPECT_EQ(places(page), landscape);
    EXPECT_TRUE(page["Aside"].IsSeen());
    // A page that is made in landscape must agree with one that was turned to it.
    EXPECT_EQ(places(canvas.Make("Page")), landscape) << "made on such a screen";
    EXPECT_GE(24 * canvas.ScaleFactor(), 12) << "the smallest text can be read";
    interface.Resize({1080, 1920});
    // Back on the upright screen the plain fields count again, so the landscape ones have not
    // overwritten them.
    EXPECT_EQ(places(page), upright);
}

TEST_F(Canvases, TheMouseShowsWhatCanBePressed) {
    // Free can be pressed, Taken could be but is disabled, and Still has no press at all. Hover
    // tells them apart by what lies under the point.
    ASSERT_TRUE(
        Load("column Page\n stack Free size=100 tint=coral press -> Close\n"
             " stack Taken size=100 tint=coral press enabled=no -> Close\n stack Still size=100 tint=coral"));
    const View& page = canvas.Make("Page");
    interface.Layout();
    const auto pointAt = [&](const char* name) { return interface.Hover(canvas.ToScreen(page[name].Centre())); };
    EXPECT_TRUE(pointAt("Free"));
    EXPECT_FALSE(pointAt("Taken"));
    EXPECT_FALSE(pointAt("Still"));
    // Asked again after two refusals, so the answer has to belong to the present point and not to
    // an earlier one.
    EXPECT_TRUE(pointAt("Free"));
    page["Free"].SetEnabled(false);
    interface.Layout();
    EXPECT_FALSE(pointAt("Free")) << "it changes under a resting mouse";
    EXPECT_FALSE(interface.Hover({}));
}

TEST_F(Canvases, AViewShowsItsValuesAndHearsItsButtons) {
    interface.AddClass<Quiz>();
    ASSERT_TRUE(
        Load("column Quiz\n"
             "  label Text \"{Amount} for {Name}\"\n"
             "  stack Mark size=50 tint={Done ? leaf : coral}\n"
             "  button Go \"Claim\" enabled={Done} -> Claim\n"
             "  switch Tune {Music} -> Claim\n"));
    Quiz& quiz = canvas.Make<Quiz>("Quiz");
    EXPECT_EQ(quiz["Text"].Text(), "");  // not before all of it is known
    // One of the two values in the text is still missing, so it stays empty rather than showing
    // half a sentence.
    quiz.Name = "Ann";
    EXPECT_EQ(quiz["Text"].Text(), "");
    quiz.Amount = 0;  // differs from "not set"
    EXPECT_EQ(quiz["Text"].Text(), "0 for Ann");
    // Done was not set either, but in a choice that counts as no: the mark is coral from the
    // start.
    EXPECT_EQ(quiz["Mark"].Tint(), interface.CurrentTheme().ColorOf("coral"));

    Tap(quiz["Go"]);
    EXPECT_EQ(quiz.Claims, 0);  // disabled
    quiz.Done = true;
    EXPECT_EQ(quiz["Mark"].Tint(), interface.CurrentTheme().ColorOf("leaf"));
    Tap(quiz["Go"]);
    EXPECT_EQ(quiz.Claims, 1);

    // The switch writes Music first and then calls Claim, so the count goes from 1 to 2.
    Tap(quiz["Tune"]);
    EXPECT_TRUE(quiz["Tune"].IsOn());
    EXPECT_TRUE(quiz.Music);  // the switch wrote it
    EXPECT_EQ(quiz.Claims, 2);
    // Written by code, the value turns the switch as well but must not call its operation, or a
    // program that sets a value would set off its own handler.
    quiz.Music = false;
    EXPECT_FALSE(quiz["Tune"].IsOn());
    EXPECT_EQ(quiz.Claims, 2);  // only a finger calls

    const Vec2 tune = canvas.ToScreen(quiz["Tune"].Centre());
    interface.Press(0, tune);
    // The finger leaves the switch by 300 pixels. It was off, and sliding to the right turns it on
    // and calls Claim once more.
    interface.Move(0, tune + Vec2{300, 0});  // slid, not tapped
    interface.Release(0, tune + Vec2{300, 0});
    EXPECT_TRUE(quiz.Music);
    EXPECT_EQ(quiz.Claims, 3);
}

TEST_F(Canvases, AFieldShowsItsStateElseItsValueElseItsDefault) {
    interface.AddClass<Quiz>();
    ASSERT_TRUE(
        Load("column Quiz\n"
             "  button Go \"{Amount}\" tint={Done ? leaf} tint=coral tint.pressed=sky -> Claim\n"
             "  button Off \"{Name}\" tint={Name} tint.disabled=sky enabled={Music} -> Claim\n"));
    Quiz& quiz = canvas.Make<Quiz>("Quiz");
    const auto shows = [&](const char* widget, const char* color) {
        return quiz[widget].Tint() == interface.CurrentTheme().ColorOf(color);
    };
    // {Done ? leaf} has no second choice and gives nothing while Done is not set, so the plain
    // coral shows.
    EXPECT_TRUE(shows("Go", "coral"));
    quiz.Done = true;
    Tap(quiz["Go"]);
    // The tap is over, so the sky of the pressed state must have gone again and the value shows.
    EXPECT_TRUE(shows("Go", "leaf"));
    quiz.Done = false;
    EXPECT_TRUE(shows("Go", "coral"));

    quiz.Name = "leaf";
    // Music has not been set, which disables the button. Its state now beats the value leaf, which
    // shows as soon as Music is true.
    EXPECT_TRUE(shows("Off", "sky"));  // disabled
    quiz.Music = true;
    EXPECT_TRUE(shows("Off", "leaf"));
}

TEST_F(Canvases, ListsFollowTheirRecords) {
    interface.AddClass<Scores>();
    interface.AddClass<Timer>();
    ASSERT_TRUE(
        Load("column Scores\n"
             "  label Title \"Scores\"\n"
             "  list Rows each=ScoreRow\n"
             "strip ScoreRow look={Own ? own : plain} -> Choose\n"
             "  label Line \"{Index}. {Name} {Points:#,0}{Last ? ! : }\"\n"
             "label Timer \"{Left} {Speed}\"\n"));
    Scores& scores = canvas.Make<Scores>("Scores");
    // Reads the rows by their index and not from the records, so it also tells whether rows and
    // records are in the same order.
    const auto lines = [&] {
        std::vector<std::string> all;
        for (int i = 0; i < scores.Rows.Count(); ++i) all.push_back(scores.Rows.Row(i).Find("Line").Text());
        return all;
    };
    scores.Rows.Show({{"Otter", 2480}, {"Heron", 120, true}, {"Fox", 7}});
    EXPECT_EQ(lines(), (std::vector<std::string>{"1. Otter 2,480", "2. Heron 120", "3. Fox 7!"}));
    Tap(scores.Rows.Row(1));
    EXPECT_EQ(scores.Chosen, "Heron");

    // Fewer records and in another order. Otter now stands in row 2 and is the last one, so text,
    // mark and number must all be renewed.
    scores.Rows.Show({{"Fox", 9}, {"Otter", 8}});
    EXPECT_EQ(lines(), (std::vector<std::string>{"1. Fox 9", "2. Otter 8!"}));
    // The same row index as in the first tap, but another record: Choose must get Otter and not
    // Heron.
    Tap(scores.Rows.Row(1));
    EXPECT_EQ(scores.Chosen, "Otter");
    EXPECT_EQ(scores.Title.Text(), "Scores");

    // Made inside a row of another view. Hiding the outer view has to reach it, so OnDisabled runs
    // although nobody touched the timer itself.
    const Timer& timer = canvas.Make<Timer>("Timer", scores.Rows.Row(1));
    scores.SetShown(false);
    EXPECT_FALSE(timer.IsHere);
}

TEST_F(Canvases, ARowMayEndItself) {
    interface.AddClass<Scores>();
    interface.AddClass<Guest>();
    ASSERT_TRUE(
        Load("column Scores\n  list Rows each=Guest\nrow Guest width=200 height=100 -> Leave\n  label {Name}\n"));
    Scores& scores = canvas.Make<Scores>("Scores");
    scores.Rows.Show({{"Otter"}, {"Heron"}});
    // Leave clears the list while the tap is still being handled, so the pressed row goes in the
    // middle of its own call.
    Tap(scores.Rows.Row(0));
    EXPECT_EQ(scores.Rows.Count(), 0);

    scores.Rows.Show({{"Fox"}});
    Frames(1);  // or else the next press would belong to a double click
    // The connection is tied to the life of scores and not to the row, which the handler removes
    // at the moment the drag begins.
    scores.Rows.Row(0).Touched().Connect(scores.Life, [&](const TouchEvent& touch) {
        if (touch.Type == TouchEvent::Action::BeginDrag) scores.Rows.Clear();
    });
    const Vec2 at = canvas.ToScreen(scores.Rows.Row(0).Centre());
    // The drag goes on with moves and a release after its row has gone, and the interface must
    // bear that.
    Drag(at, at + Vec2{600, 0});
    EXPECT_EQ(scores.Rows.Count(), 0);
}

TEST_F(Canvases, TemplatesAreMadeOfOthers) {
    interface.AddClass<Quiz>();
    interface.AddClass<Timer>();
    ASSERT_TRUE(
        Load("column Quiz Booster=Compass\n"
             "  Card One Title={Name}\n"
             "    .Mark tint=coral\n"
             "  Card Two Title=\"Fixed\"\n"
             "    label Extra \"more\"\n"
             "  Card Three shown={Done} Title=\"Seen\"\n"
             "    label Inner {Name}\n"
             "    .Mark shown={Done}\n"
             "  column Page shown={Done}\n"
             "    Timer Clock Left={Amount}\n"
             "row Card\n"
             "  label Text {Title}\n"
             "  label Missing {Price}\n"
             "  stack Mark size=20 tint=leaf id=Mark_slot\n"
             "row Timer\n"
             "  label Text \"{Left} s\"\n"
             "  slider Fast {Speed} width=400\n"));
    // What stands behind the name in a template's first line can be asked for by code, without
    // making the view.
    EXPECT_EQ(interface.Attribute("Quiz", "Booster"), "Compass");
    Quiz& quiz = canvas.Make<Quiz>("Quiz");
    quiz.Name = "Ann";
    quiz.Amount = 7;
    EXPECT_EQ(quiz["One"].Find("Text").Text(), "Ann");
    EXPECT_EQ(quiz["Two"].Find("Text").Text(), "Fixed");
    // A line below the use of a part adds a widget to that one copy, here the label Extra.
    EXPECT_EQ(quiz["Two"].Find("Extra").Text(), "more");
    EXPECT_FALSE(quiz["One"].Find("Missing"));  // nobody handed it a price
    // ".Mark" changes the widget Mark of this one Card; the second Card keeps the leaf from the
    // template.
    EXPECT_EQ(quiz["One"].Find("Mark").Tint(), interface.CurrentTheme().ColorOf("coral"));
    EXPECT_EQ(quiz["Two"].Find("Mark").Tint(), interface.CurrentTheme().ColorOf("leaf"));
    // All three cards carry the same id. The first one in the template is found.
    EXPECT_EQ(interface.FindById("Mark_slot"), quiz["One"].Find("Mark"));

    // Card Three is hidden until Done is true. Its .Mark and Inner are written in Quiz, so {Done}
    // and {Name} there are values of Quiz, not of Card.
    quiz.Done = true;
    EXPECT_TRUE(quiz["Three"].IsSeen());
    EXPECT_TRUE(quiz["Three"].Find("Mark").IsSeen());
    EXPECT_EQ(quiz["Three"].Find("Inner").Text(), "Ann");
    quiz.Done = false;

    // A part with a class is a view of its own and runs while it is seen.
    auto& timer = dynamic_cast<Timer&>(*quiz["Clock"].Child(0).Owner());
    EXPECT_EQ(timer.Left, 7);
    EXPECT_EQ(timer["Text"].Text(), "7 s");
    EXPECT_FALSE(timer.IsHere);
    quiz.Done = true;
    EXPECT_TRUE(timer.IsHere);

    interface.Layout();
    // Speed starts at 0.5, so the drag begins on the knob in the middle and ends at the right
    // edge, which stands for 1.
    const Rect slider = timer["Fast"].Bounds();
    Drag(slider.Centre(), {slider.Max.X, slider.Centre().Y});
    EXPECT_EQ(timer.Speed, 1);
    // Done is still true. Hiding the column by hand is enough to disable the timer inside it.
    quiz["Page"].Hide();
    EXPECT_FALSE(timer.IsHere);
}

TEST_F(Canvases, AnimationsMoveSlidersAsThePlayerDoesAndSpaceLetters) {
    interface.AddClass<Timer>();
    ASSERT_TRUE(
        Load("popup Timer\n"
             "  slider Fast {Speed} width=400\n"
             "  row\n"
             "    label Four \"wide\"\n"
             "  animate\n"
             "    Fast fill 0=0 0.5=0.75 ease=linear\n"
             "    Four letter-gap 0=0 0.5=10 ease=linear\n"));
    Timer& timer = canvas.Open<Timer>("Timer");
    interface.Layout();
    // Measured before the letters are spread, as the starting point for the comparison below.
    const float width = timer["Four"].Bounds().Width();
    Frames(1);
    interface.Layout();
    // The animation ends at half a second with the slider at 0.75 and has written this to Speed,
    // as a finger would have.
    EXPECT_EQ(timer.Speed, 0.75f);
    // Four letters with a gap of 10 make 40, or 30 if none follows the last one. The tolerance
    // allows for either.
    EXPECT_NEAR(timer["Four"].Bounds().Width(), width + 40, 10);
}

TEST_F(Canvases, AnimationsMoveOneAxisAndCallOperations) {
    interface.AddClass<Quiz>();
    // The nameless animation plays when the popup opens. It calls Claim at 0.5 s and starts Other
    // at 0.7, which closes the popup 0.1 s later. The frames below stop between these moments.
    ASSERT_TRUE(
        Load("popup Quiz\n"
             "  stack Ball size=50 tint=coral shift=0,40 scale=2\n"
             "  animate\n"
             "    Ball shift-x 0=0 1=100\n"
             "    Ball scale-y 0=2 1=3\n"
             "    call at=0.5 -> Claim\n"
             "    call at=0.7 -> Play Other\n"
             "  animate Other\n"
             "    Ball shift 0=7,7\n"
             "    call at=0.1 -> Close\n"));
    Quiz& quiz = canvas.Open<Quiz>("Quiz");
    const Widget ball = quiz["Ball"];
    Frames(0.3);
    ball.SetShift({ball.Shift().X, -5});  // code moves the other axis meanwhile
    Frames(0.1);
    EXPECT_GT(ball.Shift().X, 0);
    // An animation of shift-x alone must leave Y as the code set it. In the same way scale-y
    // leaves the 2 across untouched.
    EXPECT_EQ(ball.Shift().Y, -5);
    EXPECT_EQ(ball.Scale().X, 2);
    EXPECT_GT(ball.Scale().Y, 2);
    EXPECT_EQ(quiz.Claims, 0);
    // 0.6 s have passed now, so the call at 0.5 has been made, and once only although several
    // frames came after it.
    Frames(0.2);
    EXPECT_EQ(quiz.Claims, 1);
    // At 0.75 s Other has begun and sets the whole shift. The first animation would move X on
    // until 1 s if it were still at work.
    Frames(0.15);
    EXPECT_EQ(ball.Shift(), (Vec2{7, 7})) << "the animation that moved it has given way";
    // Long enough for the call of Close at 0.8 s and for the popup to leave.
    Frames(1);
    EXPECT_EQ(canvas.Find("Quiz"), nullptr);
}

TEST_F(Canvases, APivotStaysInPlace) {
    // The pivot 0.5,1 is the middle of the upper edge. Turned by 90 and twice as long, the lamp
    // swings around that point.
    ASSERT_TRUE(
        Load("stack Stage wide tall\n  stack Lamp size=100,200 tint=coral catch pivot=0.5,1 turn=90 scale=1,2\n"));
    const View& stage = canvas.Make("Stage");
    interface.Layout();
    const Rect box = stage["Lamp"].Bounds();
    const Vec2 top{box.Centre().X, box.Max.Y};
    // Starts from a painted corner and not from zero, which would draw the origin into the
    // rectangle.
    Rect painted{canvas.Quads()[0].Corners[0].Place, canvas.Quads()[0].Corners[0].Place};
    for (const Quad& quad : canvas.Quads()) {
        for (const Vertex& corner : quad.Corners) {
            painted.Min = {std::min(painted.Min.X, corner.Place.X), std::min(painted.Min.Y, corner.Place.Y)};
            painted.Max = {std::max(painted.Max.X, corner.Place.X), std::max(painted.Max.Y, corner.Place.Y)};
        }
    }
    // Turned to the left about the middle of its upper edge, it lies to the right of that, and is twice as long.
    EXPECT_NEAR(painted.Min.X, top.X, 0.01f);
    // The lamp is 200 high and scaled by 2 in that direction, so it reaches 400 to the right of
    // the pivot.
    EXPECT_NEAR(painted.Max.X, top.X + 400, 0.01f);
    EXPECT_NEAR(painted.Centre().Y, top.Y, 0.01f);
    // Touches follow the painted shape: 390 to the right still hits the lamp, 10 to the left of
    // the pivot misses it.
    EXPECT_EQ(interface.WidgetAt(canvas.ToScreen(top + Vec2{390, 0})), stage["Lamp"]);
    EXPECT_NE(interface.WidgetAt(canvas.ToScreen(top + Vec2{-10, 0})), stage["Lamp"]);
}

TEST_F(Canvases, MotionsOfTheThemeMoveWhoeverNamesThem) {
    interface.AddClass<Quiz>();
    ASSERT_TRUE(
        Load("animate Breathe repeat rest=0.6\n"
             "  scale 0=1 0.4=0.5 0.8=1 ease=linear\n"
             "animate Climb\n"
             "  alpha 0=0 0.5=1 ease=linear\n"
             "  shift 0=0,-50 0.5=0,0 ease=linear\n"
             "popup Quiz {Name}\n"
             "  button Go {Name} scale-x={Amount} moves={Done ? none : Breathe} enabled={Music} -> Claim\n"
             "  column Steps\n"
             "    label First \"1\" shift=8,0\n"
             "    label Last \"2\"\n"
             "  animate\n"
             "    Steps Climb at=0.2 step=0.4\n"));
    Quiz& quiz = canvas.Open<Quiz>("Quiz");
    const Widget go = quiz["Go"], first = quiz["First"], last = quiz["Last"];
    // The button's own width is 2 from here on. Breathe multiplies it, so at its smallest the
    // button is 2 * 0.5 = 1 wide.
    quiz.Amount = 2;
    quiz.Music = true;

    // One after the other, each to its own place.
    Frames(0.45);
    // Climb begins at 0.2 s for First and 0.4 later for Last. After 0.45 s First is halfway
    // through its 0.5 s, while Last still waits at the first values, unseen and 50 too low.
    EXPECT_NEAR(first.Alpha(), 0.5f, 0.05f);
    EXPECT_EQ(last.Alpha(), 0);
    EXPECT_EQ(last.Shift(), (Vec2{0, -50}));
    Frames(0.8);
    EXPECT_EQ(last.Alpha(), 1);
    // The motion ends at 0,0, which means the label's own place: the shift of 8 from the template
    // is kept.
    EXPECT_EQ(first.Shift(), (Vec2{8, 0}));

    // A button moves while it can be used and seen, and comes to rest at its own size.
    const auto smallest = [&] {
        float least = 2;
        // A round takes 0.8 s and rests for 0.6. The smallest size comes 0.4 s after a start, so
        // one second of frames from there is sure to meet it.
        for (int i = 0; i < 60; ++i) {
            Frames(1.0 / 60);
            least = std::min(least, go.Scale().X);
        }
        return least;
    };
    // Three ways to stop the same motion; each function stops it when given true and lets it go on
    // when given false.
    const struct {
        const char* name;
        std::function<void(bool)> stop;
    } cases[] = {
        {"by the template", [&](bool stops) { quiz.Done = stops; }},
        {"disabled", [&](bool stops) { quiz.Music = !stops; }},
        {"hidden", [&](bool stops) { go.Show(!stops); }},
    };
    for (const auto& c : cases) {
        EXPECT_NEAR(smallest(), 1, 0.05f) << c.name;
        Frames(0.2);
        c.stop(true);
        // Time to come to rest. After that the width must stay at its own 2 for a whole second.
        Frames(0.7);
        EXPECT_EQ(smallest(), 2) << c.name;
        c.stop(false);
    }
    Frames(0.2);
    quiz.Amount = 1;
    EXPECT_NEAR(smallest(), 0.5f, 0.05f) << "its own width has changed";
    // The motion is taken away first, and 0.2 s later, on its way back to rest, the width it
    // returns to changes from 1 to 3.
    quiz.Done = true;
    Frames(0.2);
    quiz.Amount = 3;
    Frames(0.7);
    EXPECT_EQ(go.Scale(), (Vec2{3, 1})) << "its own width has changed while it came to rest";
}

TEST_F(Canvases, WhatWasLedAwayComesBackToItsOwnPlace) {
    ASSERT_TRUE(
        Load("animate Come\n"
             "  alpha 0=0 0.5=1\n"
             "  shift 0=0,-50 0.5=0,0\n"
             "animate Go\n"
             "  alpha 0=1 0.5=0\n"
             "  shift 0=0,0 0.5=0,50\n"
             "screen Stage\n"
             "  column Steps\n"
             "    label First \"1\" shift=8,0\n"
             "    column Last alpha=0.75\n"
             "      button Use \"2\" height=300 -> Close\n"
             "  animate Come\n"
             "    Steps Come step=0.1\n"
             "  animate Go\n"
             "    Steps Go step=0.1\n"));
    View& stage = canvas.Open("Stage");
    // The order mixes whole runs with ones of 0.3 s that are cut off. An animation that took an
    // interrupted state for the widget's own place would drift a little further each time.
    const struct {
        const char* name;
        double seconds;  // then the next one begins
        bool isThere;
    } steps[] = {{"Come", 1, true}, {"Go", 1, false},     {"Come", 1, true}, {"Go", 0.3, false},
                 {"Come", 1, true}, {"Come", 0.3, false}, {"Go", 1, false},  {"Come", 1, true}};
    for (const auto& step : steps) {
        stage.PlayAnimation(step.name);
        Frames(step.seconds);
        // Interrupted runs are not looked at, so isThere has no say in them. The others have time
        // to finish: Last starts 0.1 s after First and ends at 0.6.
        if (step.seconds < 1) continue;
        // The way of the animation is added to the label's own 8,0, so after Go it lies at 8,50.
        // Likewise Last returns to its own alpha of 0.75 and not to 1.
        EXPECT_EQ(stage["First"].Shift(), (Vec2{8, step.isThere ? 0.0f : 50.0f})) << step.name;
        EXPECT_EQ(stage["Last"].Alpha(), step.isThere ? 0.75f : 0) << step.name;
        // What has faded out must not take touches either, though the button inside has no
        // animation of its own.
        EXPECT_EQ(interface.WidgetAt(stage["Use"].Bounds().Centre()) == stage["Use"], step.isThere) << step.name;
    }
}

TEST_F(Canvases, AnimationsTipsAndCanvasesInTheWorld) {
    ASSERT_TRUE(
        Load("screen Stage\n"
             "  stack Star size=100 tint=marigold catch\n"
             "  animate\n"
             "    Star scale 0=0 0.5=1 ease=linear\n"
             "  animate Turn\n"
             "    Star turn 0=0 1=90\n"
             "    Star tint 0=marigold 1=coral\n"
             "stack Veil wide tall tint=coral\n"));
    View& stage = canvas.Open("Stage");
    Frames(0.26);
    // Halfway through the 0.5 s in which the star grows from 0 to 1.
    EXPECT_NEAR(stage["Star"].Scale().X, 0.5f, 0.05f);
    Frames(1);
    EXPECT_EQ(stage["Star"].Scale(), (Vec2{1, 1}));
    stage.PlayAnimation("Turn");
    Frames(1.1);
    EXPECT_EQ(stage["Star"].Turn(), 90);
    EXPECT_EQ(ToText(stage["Star"].Tint()), ToText(interface.CurrentTheme().ColorOf("coral")));

    interface.ShowTip(stage["Star"], "A long name of a thing in the corner");
    Frames(0.5);
    const View* tip = canvas.Find("Tip");
    ASSERT_NE(tip, nullptr);
    EXPECT_GE(tip->Root().Bounds().Min.X, 0);  // wholly on the screen
    // A press anywhere else sends the tip away.
    interface.Press(0, {500, 500});
    Frames(0.1);
    EXPECT_EQ(canvas.Find("Tip"), nullptr);
    // A tip needs something to point at; for a hidden widget none is made.
    stage["Star"].Hide();
    interface.ShowTip(stage["Star"], "It has gone meanwhile");
    EXPECT_EQ(canvas.Find("Tip"), nullptr);

    // One unit is a hundredth of the world's; the camera sees the world twice as large as a pixel.
    Canvas sign(interface, {.Name = "sign", .Mode = CanvasMode::World, .Order = 5});
    // The function turns pixels into places in the world: 800,500 is 4,2.5 there, which is 100,50
    // on the sign and its middle, where the star is. Pixel 640,500 is 3.2,2.5, or 20,50 on the
    // sign, to the left of the star.
    sign.SetPlacement(Affine::Placed({3, 2}, 0, {0.01f, 0.01f}), {200, 100}, [](Vec2 pixels) { return pixels / 200; });
    const View& made = sign.Make("Stage");
    interface.Layout();
    EXPECT_EQ(interface.WidgetAt({800, 500}), made["Star"]);
    EXPECT_NE(interface.WidgetAt({640, 500}), made["Star"]);
    // The sign has Order 5, but the veil on the overlay canvas still takes the touch.
    const View& veil = canvas.Make("Veil");
    interface.Layout();
    EXPECT_EQ(interface.WidgetAt({800, 500}), veil.Root()) << "an overlay lies above the world, whatever its order";
}

TEST_F(Canvases, ATipMovesNothingElse) {
    ASSERT_TRUE(Load("row Note at=top size=100 tint=coral\n"));
    interface.Resize({1080, 1920}, {.Top = 90});
    Canvas board(interface, {.Name = "board", .Mode = CanvasMode::World, .Order = 5});  // it has no safe area
    board.Make("Note");
    const Widget note = canvas.Make("Note").Root();
    interface.Layout();
    // The note stands lower because of the notch of 90. A layout that took the other canvas's lack
    // of a safe area for this one would move it up.
    const Vec2 place = note.Centre();
    interface.ShowTip(note, "Here");
    EXPECT_EQ(note.Centre(), place);
}

TEST_F(Canvases, FingersReachWhatIsOnTop) {
    interface.AddClass<Scores>();
    ASSERT_TRUE(
        Load("screen Scores\n"
             "  label Title \"x\"\n"
             "  list Rows each=ScoreRow scroll height=400 width=600\n"
             "strip ScoreRow look=plain -> Choose\n"
             "  label {Name}\n"
             "popup Over \"Over\"\n"
             "  button Shut \"Close\" -> Close\n"));
    Scores& scores = canvas.Make<Scores>("Scores");
    std::vector<Score> many;
    // Twenty rows of 104 make 2080 units in a list that shows 400, so 1680 can be scrolled.
    for (int i = 0; i < 20; ++i) many.push_back({"Row " + std::to_string(i)});
    scores.Rows.Show(many);
    Frames(0.1);
    const Widget list = scores["Rows"], third = scores.Rows.Row(2);
    // Scroll runs from 1 at the top to 0 at the end, so it falls as the finger pushes the rows up.
    EXPECT_EQ(list.Scroll(), (Vec2{0, 1}));

    // Dragging scrolls, presses nothing, and the list rolls on for a while.
    Drag(third.Centre(), third.Centre() + Vec2{0, 150});
    EXPECT_EQ(scores.Chosen, "");
    const float after = list.Scroll().Y;
    EXPECT_LT(after, 1);
    Frames(0.2);
    EXPECT_LT(list.Scroll().Y, after);
    // A tap stops it and presses nothing.
    Tap(list);
    EXPECT_EQ(scores.Chosen, "");
    const float stopped = list.Scroll().Y;
    Frames(0.2);
    EXPECT_EQ(list.Scroll().Y, stopped);
    // Time for the list to run out and for its bar to fade.
    Frames(3);
    const float still = list.Scroll().Y;
    Frames(0.2);
    EXPECT_EQ(list.Scroll().Y, still);
    const int version = canvas.Version();
    Frames(0.2);
    EXPECT_EQ(canvas.Version(), version);  // nothing is painted again, its bar has gone

    // Beyond the end it comes back.
    list.SetScroll({0, 0});
    Drag(list.Centre(), list.Centre() + Vec2{0, 300});
    Frames(2);
    EXPECT_NEAR(list.Scroll().Y, 0, 0.001f);
    interface.Wheel(list.Centre(), {0, 1});
    // One notch of the wheel is 120 units of the 1680 that can be scrolled, about 0.071.
    EXPECT_NEAR(list.Scroll().Y, 120 / (20 * 104 - 400.0f), 0.001f);
    // ScrollFor gives the scroll that brings a row to the middle of the list. The tests below rely
    // on row 10 being there.
    list.SetScroll(list.ScrollFor(scores.Rows.Row(10)));
    EXPECT_NEAR(scores.Rows.Row(10).Centre().Y, list.Centre().Y, 0.01f);

    // Across the list nothing scrolls. A slip still presses the row, a swipe does not, even if the finger returns.
    const auto swipeAcross = [&](float way) {
        scores.Chosen.clear();
        const Vec2 at = scores.Rows.Row(10).Centre();
        interface.Press(0, at);
        // Out and straight back, so the release lies where the press was. What counts is the
        // greatest way in between, not the distance at the end.
        interface.Move(0, at + Vec2{way, 0});
        interface.Move(0, at);
        interface.Release(0, at);
        // Hands out the choice and empties it, so one try does not show in the next.
        return std::exchange(scores.Chosen, "");
    };
    EXPECT_EQ(swipeAcross(20), "Row 10");
    EXPECT_EQ(swipeAcross(200), "");
    // A thumb that scrolls may begin sideways.
    const float before = list.Scroll().Y;
    interface.Press(0, list.Centre());
    // The first move goes 30 sideways, the later ones mostly upwards. The first direction must not
    // settle the matter, or thumbs could not scroll.
    for (const Vec2 way : {Vec2{30, 0}, {40, 60}, {40, 160}}) interface.Move(0, list.Centre() + way);
    interface.Release(0, list.Centre() + Vec2{40, 160});
    EXPECT_LT(list.Scroll().Y, before);
    EXPECT_EQ(scores.Chosen, "");
    list.SetScroll(list.ScrollFor(scores.Rows.Row(10)));

    // Rows that are scrolled away cannot be hit, and all below a popup neither.
    EXPECT_FALSE(interface.FindToTap("Scores/nothing"));
    // Row 0 has its centre outside the visible part of the list, where a touch must not find it.
    Tap(scores.Rows.Row(0));
    EXPECT_EQ(scores.Chosen, "");
    Tap(scores.Rows.Row(10));
    EXPECT_EQ(scores.Chosen, "Row 10");
    const Vec2 below = scores.Rows.Row(11).Centre();
    interface.Press(0, below);  // the popup opens under the finger
    canvas.Open("Over");
    Frames(1);
    // The release comes when the popup covers the row, so the press that began on it must come to
    // nothing.
    interface.Release(0, below);
    EXPECT_EQ(scores.Chosen, "Row 10");
    Tap(scores.Rows.Row(11));
    EXPECT_EQ(scores.Chosen, "Row 10");
    Tap(interface.FindToTap("Shut"));
    // The popup needs time to leave, and a press that follows too soon could count as the second
    // half of a double click.
    Frames(1);
    Tap(scores.Rows.Row(11));
    EXPECT_EQ(scores.Chosen, "Row 11");
}

TEST_F(Canvases, ADoubleClickPressesNothingThatItHasUncovered) {
    interface.AddClass<Quiz>();
    ASSERT_TRUE(Load(
        "stack Quiz wide tall press tint=coral -> Claim\npopup Over \"Over\"\n  button Shut \"Close\" -> Close\n"));
    Quiz& quiz = canvas.Make<Quiz>("Quiz");
    struct Case {
        double Pause;
        float Distance;
        int Claims;
        bool TurnsWheel = false;
    };
    // Half a second or so and a finger's breadth decide: 0.3 s later at the same place or 50 away
    // the second press is swallowed, while 200 away, after 0.6 s or after a turn of the wheel it
    // reaches what lies below.
    const Case cases[] = {{0.3, 0, 0}, {0.3, 50, 0}, {0.3, 200, 1}, {0.6, 0, 1}, {0.3, 0, 1, true}};
    for (const Case& c : cases) {
        canvas.Open("Over");
        Frames(1);
        const Widget shut = interface.FindToTap("Shut");
        // Worked out before the tap, since the button has gone when the second press comes.
        const Vec2 at = canvas.ToScreen(shut.Centre()) + Vec2{0, c.Distance};
        Tap(shut);
        Frames(c.Pause);
        if (c.TurnsWheel) interface.Wheel(at, {0, 1});
        interface.Press(0, at);
        interface.Release(0, at);
        // Reads the count and sets it to 0 for the next case.
        EXPECT_EQ(std::exchange(quiz.Claims, 0), c.Claims)
            << "after " << c.Pause << " s, " << c.Distance << " away" << (c.TurnsWheel ? ", with the wheel" : "");
    }
    Tap(quiz.Root());
    Tap(quiz.Root());
    EXPECT_EQ(quiz.Claims, 2) << "a button that uncovers nothing";
}

TEST_F(Canvases, PopupsTakeInputOnceTheyHaveArrived) {
    std::vector<std::string> heard;
    interface.OnSound = [&](std::string_view sound) { heard.emplace_back(sound); };
    ASSERT_TRUE(Load("popup Ask \"Really?\"\n  button Yes \"Yes\" -> Close\n"));
    View& ask = canvas.Open("Ask");
    Frames(0.1);
    EXPECT_TRUE(ask.IsMoving());
    // The popup is still arriving, so this tap does nothing. The list of sounds at the end proves
    // it, as it has one button-down.
    Tap(ask["Yes"]);
    Frames(0.5);
    EXPECT_TRUE(ask.TakesInput());
    for (const Pose pose : {Pose::Covered, Pose::Shown}) {  // it stays open behind another popup
        // Covered and shown again, it must take input as it did before.
        ask.TakePose(pose);
        Frames(0.5);
    }
    const Widget yes = ask["Yes"];
    Tap(yes);
    Frames(0.1);
    // Closing takes time and the widget lasts until it is over. The handle may be asked after that
    // too and then answers no.
    EXPECT_TRUE(yes.Exists());
    Tap(yes);  // twice does no harm
    Frames(0.5);
    EXPECT_FALSE(yes.Exists());
    EXPECT_EQ(canvas.Find("Ask"), nullptr);
    // Three taps, one sound of a button and one of closing: those during arrival and departure
    // were ignored.
    EXPECT_EQ(heard, (std::vector<std::string>{"popup-opens", "button-down", "button-up", "popup-closes"}));
    EXPECT_TRUE(canvas.Quads().empty());  // the dimmer has gone, too
}

TEST_F(Canvases, APopupThatSlidesIsSeen) {
    ASSERT_TRUE(Load("popup Ask slides \"Really?\"\n"));
    const View& ask = canvas.Open("Ask");
    Frames(1);
    // Once it has arrived, the popup has to be fully there and not be left at the value from which
    // it slid in.
    EXPECT_EQ(ask.Root().Get()->Presence, 1);
}

TEST_F(Canvases, AViewRepaintedAloneLooksAsIfAllWerePainted) {
    ASSERT_TRUE(
        Load("screen Back\n  label Name \"Back\"\n"
             "popup Low \"Low\"\n  label Name \"Below\"\n"
             "popup High \"High\"\n  label Name \"Above\"\n"));
    View &back = canvas.Open("Back"), &low = canvas.Open("Low"), &high = canvas.Open("High");
    Frames(1);
    // Each change concerns one or two views of three, with more, fewer or as many quads as before,
    // which is where painting a part anew could misplace the rest.
    const struct {
        const char* name;
        std::function<void()> change;
    } cases[] = {
        {"turned", [&] { low["Name"].SetTurn(20); }},
        {"with fewer quads", [&] { back["Name"].SetAlpha(0); }},
        {"with more quads", [&] { back["Name"].SetAlpha(1); }},
        {"two at once", [&] { low["Name"].SetAlpha(0), high["Name"].SetTurn(10); }},
        {"the dimmer moves below another popup", [&] { high.Close(); }},
    };
    for (const auto& c : cases) {
        c.change();
        // Half a second of frames, since closing a popup changes the picture over many of them.
        for (int frame = 0; frame < 30; ++frame) {
            Frames(1.0 / 60);
            const std::vector<Quad> alone(canvas.Quads().begin(), canvas.Quads().end());
            canvas.SetBottomInset(0);  // a new layout paints all
            interface.Layout();
            // The sizes must agree first, as the comparison of bytes takes its length from the
            // second list and reads as much from the first.
            ASSERT_EQ(alone.size(), canvas.Quads().size()) << c.name << ", frame " << frame;
            EXPECT_EQ(std::memcmp(alone.data(), canvas.Quads().data(), canvas.Quads().size_bytes()), 0)
                << c.name << ", frame " << frame;
        }
    }
}

TEST_F(Canvases, ANumberKeepsItsSizeWhenItChanges) {
    interface.AddClass<Quiz>();
    // The text is 60 high in a stack of 40, so its size on the screen depends on the room it was
    // given.
    ASSERT_TRUE(Load("screen Quiz\n  stack height=40\n    label \"{Amount}\" size=60\n"));
    Quiz& quiz = canvas.Open<Quiz>("Quiz");
    const auto quadsWith = [&](int amount) {
        quiz.Amount = amount;
        Frames(1);
        return std::vector<Quad>(canvas.Quads().begin(), canvas.Quads().end());
    };
    // The same number is painted twice, first after a layout and later without one. If the second
    // painting took another size, the bytes would differ.
    const std::vector<Quad> before = quadsWith(21);
    quadsWith(12);  // as wide, so there is no new layout
    const std::vector<Quad> after = quadsWith(21);
    ASSERT_EQ(before.size(), after.size());
    EXPECT_EQ(std::memcmp(before.data(), after.data(), before.size() * sizeof(Quad)), 0);
}

TEST_F(Canvases, ATextOfTheSameWidthMayBeHigher) {
    ASSERT_TRUE(Load("column Two\n  label Above \"88\"\n  label Below \"below\"\n"));
    View& two = canvas.Make("Two");
    interface.Layout();
    const float before = two["Below"].Centre().Y;
    // The second line makes the text higher but not wider. Whoever compares widths alone would
    // skip the layout and paint over the label below.
    two["Above"].SetText("88\n88");
    interface.Layout();
    EXPECT_LT(two["Below"].Centre().Y, before - 10);
}

TEST_F(Canvases, TextFieldsAreWritten) {
    interface.AddClass<Guest>();
    ASSERT_TRUE(Load("column Guest\n  field Who {Name} \"Your name\" most-letters=3 -> Write\n"));
    Guest& guest = canvas.Make<Guest>("Guest");
    interface.Type("x");  // nowhere
    Tap(guest["Who"]);
    ASSERT_TRUE(interface.IsTyping());
    // There is room for three letters: Z is taken, the emoji is left out without using up a place,
    // then o and ë fill the field.
    interface.Type("Z😀oëlle");  // no font has the emoji, and there is no room for the rest
    EXPECT_EQ(*guest.Name, "Zoë");
    // Left goes before the ë and Backspace takes the o, so é lands between the two others.
    for (const char* key : {"Left", "Backspace"}) EXPECT_TRUE(interface.Key(key));
    interface.Type("é");
    EXPECT_EQ(*guest.Name, "Zéë");
    interface.Key("End");
    // ë takes two bytes, and both have to go at once or the text would end in half a letter.
    interface.Key("Backspace");  // a whole letter
    EXPECT_EQ(*guest.Name, "Zé");
    // Return ends the typing and calls Write, which empties Name and must still get the text as it
    // was written.
    EXPECT_TRUE(interface.Key("Return"));
    EXPECT_FALSE(interface.IsTyping());
    EXPECT_EQ(guest.Written, "Zé");
}

TEST_F(Canvases, ASelectedTextIsReplaced) {
    interface.AddClass<Guest>();
    // The name used below has four letters and so fills the field. New text finds room only
    // because the selected letters go first.
    ASSERT_TRUE(Load("column Guest\n  field Who {Name} \"Your name\" most-letters=4 -> Write\n"));
    Guest& guest = canvas.Make<Guest>("Guest");
    // Typing replaces the selection, while Shift alone or a letter without a glyph leaves it. Left
    // drops it and goes to the beginning, so Delete takes one letter; a later click drops it too,
    // and Backspace takes the last.
    const struct {
        const char* name;
        std::function<void()> change;
        const char* written;
    } cases[] = {
        {"typing", [&] { interface.Type("Łódź"); }, "Łódź"},
        {"with Shift", [&] { interface.Key("Shift"), interface.Key("N"), interface.Type("N"); }, "N"},
        {"a letter that no font has", [&] { interface.Type("😀"); }, "נעמי"},
        {"Backspace", [&] { interface.Key("Backspace"); }, ""},
        {"Delete", [&] { interface.Key("Delete"); }, ""},
        {"Left", [&] { interface.Key("Left"), interface.Key("Delete"), interface.Type("Z"); }, "Zעמי"},
        {"a later click", [&] { Frames(1), Tap(guest["Who"]), interface.Key("Backspace"); }, "נעמ"},
    };
    for (const bool isClicked : {true, false}) {
        for (const auto& c : cases) {
            guest.Name = std::string("נעמי");
            Tap(guest["Who"]);
            // A second tap at once selects the whole text, as does the key. The cast gives both
            // branches the type void, which the conditional needs.
            isClicked ? Tap(guest["Who"]) : static_cast<void>(interface.Key("SelectAll"));
            c.change();
            EXPECT_EQ(*guest.Name, c.written) << c.name;
            interface.Key("Return");
            // Keeps the first tap of the next case from joining this one's as a double click.
            Frames(1);
        }
    }
}

TEST_F(Canvases, ALongNameStaysOnItsLine) {
    ASSERT_TRUE(Load("column Guest align=left\n  label Who \"\" width=200 lines=1\n"));
    View& guest = canvas.Make<View>("Guest");
    const auto heightOf = [&](const char* name) {
        guest["Who"].SetText(name);
        Frames(1.0 / 60);
        return guest["Who"].Bounds().Size().Y;
    };
    // The height of a short plain name is the measure. Long ones, accents above capitals, emoji
    // and a name that looks like a text key must not go beyond it.
    const float oneLine = heightOf("Otter");
    for (const char* name :
         {"Otter of the long river", "Zoë-Ægir-Ölänge-Čapek-Łódź-Straße", "@Settings.Title 😀😀😀😀"}) {
        EXPECT_LE(heightOf(name), oneLine) << name;
    }
}

TEST_F(Canvases, TheKeyboardLeavesWithItsField) {
    interface.AddClass<Guest>();
    std::vector<bool> told;
    interface.OnKeyboardNeeded = [&](bool on) { told.push_back(on); };
    ASSERT_TRUE(Load("column Guest\n  field Who {Name} \"Your name\" -> Write\n"));
    Guest& guest = canvas.Make<Guest>("Guest");
    Tap(guest["Who"]);
    // The view ends while its field is being typed in. The keyboard must be told to leave, and
    // told once.
    canvas.End(guest);
    Frames(0.1);
    EXPECT_EQ(told, (std::vector{true, false}));
}

TEST_F(Canvases, LettersStayRightWhenOthersTakeTheirRoom) {
    ASSERT_TRUE(Load("stack Page wide tall\n  label Text \"\" wrap\n"));
    // The first of a long run of Chinese characters. The counter goes on through all calls, so the
    // fonts have not met any of these letters before and need new room for them.
    int next = 0x4E00;
    const auto newLetters = [&](int count) {
        std::string text;
        for (const int end = next + count; next < end; ++next) {
            // Writes the number as the three bytes of UTF-8, which holds from 0x800 to 0xFFFF:
            // 0x4E00 becomes E4 B8 80.
            text += {static_cast<char>(0xE0 | next >> 12), static_cast<char>(0x80 | (next >> 6 & 63)),
                     static_cast<char>(0x80 | (next & 63))};
        }
        return text;
    };
    const int taken = pages.Taken();
    while (pages.Taken() == taken) fonts.Lay(newLetters(50), {});  // the first page is never cleared
    const View &first = canvas.Make("Page"), &second = canvas.Make("Page");
    // These few letters are laid out once and then left alone while the other page uses up the
    // room.
    first["Text"].SetText(newLetters(5));
    // Goes on until the fonts report a new version, the sign that letters have lost their places.
    // The layout belongs to each round, since it is what asks for the letters.
    for (const int version = fonts.Version(); fonts.Version() == version; interface.Layout()) {
        second["Text"].SetText(newLetters(100));
    }
    interface.Layout();
    // The first page did not change its text, yet its quads must point at the new places of its
    // letters. Painting everything afresh shows what is right.
    const std::vector<Quad> seen(canvas.Quads().begin(), canvas.Quads().end());
    canvas.SetBottomInset(0);  // a new layout paints all
    interface.Layout();
    ASSERT_EQ(seen.size(), canvas.Quads().size());
    EXPECT_EQ(std::memcmp(seen.data(), canvas.Quads().data(), canvas.Quads().size_bytes()), 0);
}

TEST_F(Canvases, LanguageThemeAndChangedFilesReachWhatIsOpen) {
    const SampleTexts english(Samples + "/English.txt"), german(Samples + "/German.txt");
    interface.SetTexts(&english);
    interface.AddClass<Quiz>();
    const std::string before =
        "screen Quiz\n  label Key @settings\n  label Both @map.complete Level=1\n  label Mine \"{Amount}\"\n";
    ASSERT_TRUE(
        Load("screen Quiz\n  label Key @settings\n  label Hand \"\"\n  label Mine \"{Amount:#,0}\"\n"
             "  label Named \"{Name}!\"\nscreen Evening\n  Quiz Name=@music\n"));
    View& evening = canvas.Make("Evening");
    Quiz& quiz = canvas.Make<Quiz>("Quiz");
    quiz.Amount = 3000;
    EXPECT_EQ(quiz["Mine"].Text(), "3,000");
    // A key set by code is remembered as a key, so a change of language reaches this label as
    // well.
    quiz["Hand"].SetKey("music");
    // A value that begins with @ is looked up like a key in a template, so it is translated too.
    quiz.Name = "@sound";

    interface.SetTexts(&german);
    EXPECT_EQ(quiz["Key"].Text(), "Einstellungen");
    EXPECT_EQ(quiz["Hand"].Text(), "Musik");
    EXPECT_EQ(quiz["Named"].Text(), "Geräusche!");
    // Here the key was handed to a part by the view around it, and Part finds the Quiz inside
    // Evening.
    EXPECT_EQ(evening.Part<Quiz>()->Find("Named").Text(), "Musik!");

    interface.Layout();
    const int version = canvas.Version();
    interface.SetTheme("Dark");
    interface.Layout();
    // A theme can change colours without moving anything, so the version is what shows that the
    // canvas was painted again.
    EXPECT_GT(canvas.Version(), version);

    // A faulty edit changes nothing, a good one keeps the values.
    EXPECT_FALSE(Load("screen Quiz\n  lable Mine \"{Amount} coins\"\n"));
    // The old template is still in use, now with the German way of grouping thousands.
    EXPECT_EQ(quiz["Mine"].Text(), "3.000");
    ASSERT_TRUE(Load("screen Quiz\n  button Mine \"{Amount} coins\" -> Claim\n"));
    // Mine has turned from a label into a button and has lost its number format, but Amount is
    // still 3000 because the view object stayed.
    EXPECT_EQ(quiz["Mine"].Text(), "3000 coins");
    quiz.Amount = 4;
    EXPECT_EQ(quiz["Mine"].Text(), "4 coins");
    // The operation of the new button reaches the same object too.
    Tap(quiz["Mine"]);
    EXPECT_EQ(quiz.Claims, 1);
}

TEST_F(Canvases, TheCheckReadsTheTextsOfEachLanguage) {
    // A language with a single text; for another key it returns null, which means that there is
    // none.
    struct Table : Texts {
        explicit Table(std::string hello) : Hello(std::move(hello)) {}
        const std::string* Find(std::string_view key) const override { return key == "hello" ? &Hello : nullptr; }
        const std::string Hello;
    };
    // The German text asks for a value wer that Quiz does not have, while the English one asks for
    // name, which it has. The mistake shows only if both languages are read.
    const Table english("Hello ${name}"), german("Hallo ${wer}");
    interface.AddClass<Quiz>();
    ASSERT_TRUE(Load("popup Quiz @hello\n  label @bye\n  button \"{Amount}\" -> Claim\n"));
    EXPECT_EQ(CheckTemplates(interface, {{"English", &english}, {"German", &german}}),
              (std::vector<std::string>{
                  "screens.ui:2  Quiz: there is no text 'bye'", "screens.ui:1  Quiz: Quiz has no value 'Wer'",
                  "screens.ui:1  Quiz: nothing shows Done", "screens.ui:1  Quiz: nothing shows Music"}));
}

TEST_F(Canvases, TheSampleScreensPassTheCheck) {
    const SampleTexts english(Samples + "/English.txt"), german(Samples + "/German.txt");
    interface.SetTexts(&english);
    // The classes come before the load and the check, since the check compares the templates with
    // what the classes offer.
    samples::AddClasses(interface);
    ASSERT_TRUE(interface.Load({theme.Folder, Samples}));
    EXPECT_EQ(CheckTemplates(interface, {{"English", &english}, {"German", &german}}), std::vector<std::string>{});
}

TEST_F(Canvases, TheCheckFindsWhatDoesNotFit) {
    Load("screen Tight\n  label \"A long text\" width=60 lines=1\n  button \"Off\" width=1600 -> Close\n");
    // The narrow label fails on all six screens. The button of 1600 is reported on three of them;
    // 1366 x 768 is not among these, so the canvas is at least 1600 units wide there, more than
    // its pixels.
    EXPECT_EQ(CheckTemplates(interface, {{"English"}}),
              (std::vector<std::string>{"screens.ui:2  Tight: 'A long text' does not fit (English, 1080 x 1920)",
                                        "screens.ui:2  Tight: 'A long text' does not fit (English, 1080 x 2400)",
                                        "screens.ui:2  Tight: 'A long text' does not fit (English, 1366 x 768)",
                                        "screens.ui:2  Tight: 'A long text' does not fit (English, 1536 x 2048)",
                                        "screens.ui:2  Tight: 'A long text' does not fit (English, 1920 x 1080)",
                                        "screens.ui:2  Tight: 'A long text' does not fit (English, 2560 x 1080)",
                                        "screens.ui:3  Tight: lies partly off the screen (English, 1080 x 1920)",
                                        "screens.ui:3  Tight: lies partly off the screen (English, 1080 x 2400)",
                                        "screens.ui:3  Tight: lies partly off the screen (English, 1536 x 2048)"}));
}

TEST_F(Canvases, AButtonThatHangsOutOfItsPanelIsNamed) {
    pictures.Open("interface");
    ASSERT_TRUE(
        Load("popup Low\n  stack height=1000\n  slider width=500\n  button \"Off\" -> Close\n"
             "popup High\n  stack height=1800\n  button \"Off\" -> Close\n"));
    const View &low = canvas.Open("Low"), &high = canvas.Open("High");
    interface.Layout();
    EXPECT_EQ(FindHangingWidgets(low), std::vector<std::string>{});
    EXPECT_EQ(FindHangingWidgets(high), std::vector<std::string>{"screens.ui:7  High: hangs out of its panel"});
}

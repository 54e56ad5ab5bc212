/*
 * Plays modals through whole frames, from opening over the back key or a swipe to closing, and
 * compares which views are seen. The fixture sets up the templates below, and the tests open them
 * by name, wait for animations and press, tap or drag. Question writes its arrivals and departures
 * to `told`, which the fixture clears for each test. Later tests cover the lookups of
 * ModalService, the predicate and the screen names sent to tracking.
 */
#include <algorithm>

#include "app/tracking/tracking.h"
#include "ui/modals/modal_predicates.h"
#include "ui/test_screen.h"

namespace {

// Deaf, Question and Home have no way to close by the back key, and Late has one that starts
// hidden. Sheet is Settings with a vertical drag.
constexpr const char* Templates = R"(
popup A "A"
  button "Out" -> Close
popup B "B"
  button "Out" -> Close
popup C "C"
  button "Out" -> Close
popup Deaf "No way out"
popup Late "Read this first"
  button Out "Out" shown=no -> Close
popup Question "Really?"
  button Yes "Yes" -> Yes
popup Form "Who are you?"
  field Name "Your name"
  button "Out" -> Close
screen Home
screen Sheet DragAxis=Vertical
  round back -> Close
screen Settings
  round back -> Close
)";

std::string told;

class Question : public ModalStageView {
public:
    void Describe(Names& names) override { names("Yes", &Question::Yes); }
    // Called on each arrival, after a cover has gone as well as after the first opening, so the
    // log shows how often the view came and went.
    void OnShown() override { told += "shown "; }
    void OnLeaving() override { told += "leaving "; }
    void Yes() { Close(); }
};

struct Modals : TestScreen {
    Modals() : TestScreen(Templates, [](Interface& interface) { interface.AddClass<Question>(); }) { told.clear(); }

    std::size_t BackEntries() { return contexts.App.Get<GoBackActions>().Value.size(); }
};

// Runs through all six orders of closing. In the order BAC, closing B leaves A and C open with C
// seen, closing A changes nothing in sight, and closing C leaves nothing.
TEST_F(Modals, TheNewestIsSeenInWhateverOrderTheyClose) {
    std::string order = "ABC";
    do {
        std::string open;
        std::map<char, GameEntity> popups;
        for (const char name : {'A', 'B', 'C'}) {
            popups[name] = CreateGamePopup(std::string(1, name));
            open += name;
            Wait(0.3);  // shorter than the opening animation
            EXPECT_EQ(Seen(), std::string(1, name));
        }
        for (const char name : order) {
            popups[name].Set<Destroyed>(true);
            std::erase(open, name);
            Wait(0.1);
            // `open` keeps the order of opening, so its last letter is the popup that must be in
            // front.
            EXPECT_EQ(Seen(), open.empty() ? "" : open.substr(open.size() - 1)) << order;
            EXPECT_EQ(BackEntries(), open.size()) << order;
            EXPECT_EQ(The<ModalService>().HasAnyModalUi(), !open.empty());
        }
        Wait(0.5);
        EXPECT_TRUE(views.On(CanvasType::Game).OpenViews().empty());
    } while (std::ranges::next_permutation(order).found);
}

// The key closes the view in front if that has a Close widget. Otherwise nothing changes: Home on
// top of Settings stays, because Settings is covered and its entry is passed over.
TEST_F(Modals, TheBackKeyDoesWhatTheTopOneAllows) {
    struct Case {
        std::vector<std::string_view> opened;
        std::string seen;  // after the key
    };
    const Case cases[] = {
        {{"Home"}, "Home"},
        {{"Home", "Settings"}, "Home"},
        {{"Home", "Settings", "A"}, "Settings"},
        {{"Home", "Settings", "Deaf"}, "Deaf Settings"},  // the popup keeps the key from the screen below
        {{"Settings", "Home"}, "Home"},
        {{"A", "B"}, "A"},
    };
    for (const Case& c : cases) {
        for (const std::string_view name : c.opened) {
            OpenModal(name);
            Frame();
        }
        PressBack();  // during the last one's opening animation
        Wait(0.5);
        EXPECT_EQ(Seen(), c.seen) << c.opened.back();
        The<ModalService>().CloseAllPopups();
        The<ModalService>().CloseAllScreens();
        Wait(0.5);
        // Entries must go with their views, or the next case would begin with old ones.
        EXPECT_EQ(BackEntries(), 0u) << c.opened.back();
    }
}

// The first press closes A, the second closes B, and the third reaches Home and runs `step`.
TEST_F(Modals, TheBackKeyIsForTheViewInFrontAndNotForTheNewestEntry) {
    const GameEntity home = CreateGameScreen("Home");
    CreateModalPopup("A");
    Frame();
    CreateGamePopup("B");  // newer than A, which lies on the canvas above
    Frame();
    // This is the newest entry of all, yet its owner lies behind both popups.
    const GoBackEntry step(*ViewOf<UiView>(home), [] { told += "step "; });
    for (const char* const left : {"B Home", "Home", "Home"}) {
        // Tested before each press, so `step` cannot have run before the third.
        EXPECT_EQ(told, "");
        PressBack();
        Wait(0.5);
        EXPECT_EQ(Seen(), left);
    }
    EXPECT_EQ(told, "step ");

    // The second Home holds no entry, and the first one is now covered, so neither press may run
    // `step` again: not during the slide, nor after it.
    CreateGameScreen("Home");  // covers the first one, and has no way back
    Frame();
    PressBack();
    Wait(0.5);
    PressBack();
    EXPECT_EQ(told, "step ");
}

// The popup holds its entry from the start and asks CanGoBack at each press. The first press is
// therefore used up without effect, and the second closes the popup once the button is there.
TEST_F(Modals, TheBackKeyWaitsForACloseButtonThatComesLate) {
    OpenModal("Late");
    Wait(0.5);
    PressBack();
    Wait(0.5);
    ASSERT_EQ(Seen(), "Late");
    (*The<Interface>().OpenViews().front())["Out"].Show();
    PressBack();
    Wait(0.5);
    EXPECT_EQ(Seen(), "");
}

// The first press ends the typing and must not close the form as well; the second one closes it.
TEST_F(Modals, TheBackKeyFirstLeavesATextField) {
    OpenModal("Form");
    Wait(0.5);
    Tap("Name");
    ASSERT_TRUE(The<Interface>().IsTyping());
    PressBack();
    EXPECT_FALSE(The<Interface>().IsTyping());
    Wait(0.5);
    EXPECT_EQ(Seen(), "Form");
    PressBack();
    Wait(0.5);
    EXPECT_EQ(Seen(), "");
}

// Both popups arrive in one frame, so Question starts out covered and has not been shown when A
// goes. It must then be shown for the first time, although its state says Resume.
TEST_F(Modals, OneOpenedBelowAnotherIsShownWhenThatGoes) {
    const GameEntity below = CreateGamePopup("Question"), above = CreateGamePopup("A");
    Wait(0.5);
    EXPECT_EQ(Seen(), "A");
    EXPECT_EQ(told, "");
    above.Set<Destroyed>(true);
    Wait(0.5);
    EXPECT_EQ(Seen(), "Question");
    PressBack();  // without a close button, the popup ignores the key
    EXPECT_TRUE(below);
    EXPECT_EQ(told, "shown ");
    const GameEntity cover = CreateGamePopup("B");
    Wait(0.5);
    cover.Set<Destroyed>(true);
    Wait(0.5);
    Tap("Yes");
    // The first pair comes from the first showing and the cover by B, the second from B's closing
    // and the tap on Yes.
    EXPECT_EQ(told, "shown leaving shown leaving ");
    EXPECT_FALSE(below);
}

// A takes its entry while its button is visible. Hiding the button makes CanGoBack false, but
// closing must still drop the entry.
TEST_F(Modals, AWayOutThatComesLaterLeavesNoDeadEntry) {
    OpenModal("A");
    Frame();
    ViewOf<ModalStageView>(The<ModalService>().GetTopModalEntity())->FindFor("Close").Hide();
    OpenModal("Home");
    Wait(0.5);
    The<ModalService>().CloseAllPopups();
    Wait(0.5);
    EXPECT_EQ(BackEntries(), 0u);
}

// A moving finger decides by its last direction, a resting one by the distance. From 100, the
// stops at 620 and 660 are 520 and 560 along, on either side of half the width. The finger pulled
// back from 900 to 880 is far beyond it, but its last step is -20, so the screen stays.
TEST_F(Modals, AScreenIsSwipedAwayByWhereTheFingerGoes) {
    struct Case {
        const char* Name;
        std::vector<Vec2> Path;
        int Rests = 0;  // frames before the finger is lifted
        std::string Seen;
        const char* Top = "Settings";
        bool IsCancelled = false;
    };
    // "up and down" begins with 5 across and 100 along the other axis, so the swipe is refused and
    // the long way across afterwards does not count. For the sheet a falling Y is downwards: 900
    // to 800 is 100 forwards.
    const Case cases[] = {
        {"a short flick", {{100, 900}, {160, 900}, {200, 900}}, 0, "Home"},
        {"held short of the middle", {{100, 900}, {200, 900}, {620, 900}}, 3, "Settings"},
        {"held beyond it", {{100, 900}, {200, 900}, {660, 900}}, 3, "Home"},
        {"pulled back at the end", {{100, 900}, {900, 900}, {880, 900}}, 0, "Settings"},
        {"interrupted beyond it", {{100, 900}, {200, 900}, {660, 900}}, 3, "Settings", "Settings", true},
        {"up and down", {{100, 900}, {105, 1000}, {900, 1000}}, 0, "Settings"},
        {"a sheet is pulled down", {{500, 900}, {500, 840}, {500, 800}}, 0, "Home", "Sheet"},
        {"a sheet is pushed up", {{500, 900}, {500, 960}, {500, 1000}}, 0, "Sheet", "Sheet"},
        {"a sheet is pushed aside", {{100, 900}, {160, 900}, {200, 900}}, 0, "Sheet", "Sheet"},
    };
    for (const Case& c : cases) {
        // Both open in the same frame, so Home lies covered from the start and a swipe reveals a
        // screen that was not shown before.
        OpenModal("Home");
        OpenModal(c.Top);
        Wait(0.5);
        Input& input = The<Input>();
        input.Press(0, c.Path[0]);
        for (const Vec2 at : c.Path) {
            // One frame per point makes each a separate step, and the extra frame after the loop
            // lets the last one be heard before the finger rests or lifts.
            Frame();
            input.Move(0, at);
        }
        Frame();
        for (int i = 0; i < c.Rests; ++i) Frame();
        c.IsCancelled ? input.CancelAll() : input.Release(0, c.Path.back());
        Wait(0.5);
        EXPECT_EQ(Seen(), c.Seen) << c.Name;
        The<ModalService>().CloseAllScreens();
        Wait(0.5);
    }
}

// The popup counts from its creation, so a rule cannot slip in during the opening animation.
TEST_F(Modals, HoldBackARuleThatWantsAFreeScreen) {
    const Predicate isFree = DoesNotHaveAnyModalUiAtModalServicePredicate();
    EXPECT_TRUE(isFree.IsSatisfied());
    CreateGamePopup("A");
    Frame();
    EXPECT_FALSE(isFree.IsSatisfied()) << "while it opens";
    Wait(0.5);
    PressBack();
    Wait(0.5);
    EXPECT_TRUE(isFree.IsSatisfied());
}

// The search by class needs a view, whereas the entity counts as a modal before it has one.
TEST_F(Modals, AreFoundByTheClassOfTheirView) {
    ModalService& service = The<ModalService>();
    const GameEntity question = CreateAppPopup("Question");
    EXPECT_FALSE(service.HasPopup<Question>());  // the view is created later in this frame
    Wait(0.5);
    EXPECT_EQ(service.GetModalEntity<Question>(), question);
    EXPECT_FALSE(service.HasScreen<Question>());
    service.CloseModal<Question>();
    // No frame has passed since the closing: the Destroyed mark alone takes the popup out of the
    // count.
    EXPECT_FALSE(service.HasAnyModalUi());
}

TEST_F(Modals, StatisticsHearShortNamesOfScreens) {
    struct Viewed : Analytics {
        void LogEvent(std::string_view event, const FendralParameters& parameters) override {
            EXPECT_EQ(event, "screen_view");
            // The space after each name would make a second report in the same frame show up as a
            // longer string.
            Names += std::get<std::string>(parameters[0].Value) + " ";
        }
        void SetUserProperty(std::string_view, std::string_view) override {}
        std::string Names;
    } viewed;
    Provided<Tracking> tracking;
    tracking.Open(viewed);
    // The active game's name is what gets cut from "Trovara SettingsScreen".
    contexts.App.Create(GameRecord{"Trovara"}, ActiveGame{});
    const std::pair<std::string, std::string> cases[] = {
        {"Trovara SettingsScreen", "settings "},
        {"Trovara MainMenu", "main "},
        {"MapResultPopup HardMode Failure", "mapresulthardmodefailure "},
        {"Premium-Map-Unlocked-Popup", "premium-map-unlocked- "},
    };
    for (const auto& [asset, name] : cases) {
        // Replacing the history by hand sets off the tracking without opening a modal, so the
        // names need no templates.
        contexts.Game.Replace(ModalHistory{{contexts.Game.Create(Asset{asset})}});
        viewed.Names.clear();
        Frame();
        EXPECT_EQ(viewed.Names, name);
    }
}

}  // namespace

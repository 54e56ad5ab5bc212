// The home screen in the whole game: what features hand in, and the ways into the maps.
#include <gtest/gtest.h>

#include "base/files/files.h"
#include "engine/canvas/interface.h"
#include "engine/input/input.h"
#include "game/economy/automatic_popups/automatic_popups.h"
#include "game/economy/coins/coins_service.h"
#include "game/economy/currencies/currencies_service.h"
#include "game/economy/world_cards/level_grid_element.h"
#include "game/level/flow/map_modes_popup.h"
#include "game/level/hud/trovara_game_ui_view.h"
#include "game/level/navigation/going_home.h"
#include "game/map/map_service.h"
#include "game/menu/home/level_tab.h"
#include "game/model/menus/ui_slots.h"
#include "game/model/progression/progression_service.h"
#include "game/model/progression/world_progress.h"
#include "game/model/worlds/map_user_data.h"
#include "game/model/worlds/world_data.h"
#include "game/modes/pvp/pvp_records.h"
#include "testing/play_script.h"
#include "testing/test_game.h"
#include "ui/modals/modal_service.h"
#include "ui/screens/main_menu.h"
#include "ui/texts/localization.h"
#include "ui/views/create_view.h"

namespace {

using Templates = std::vector<std::string>;

// Runs the whole game in a folder of its own, so that what a test saves stays out of the next one.
// A test body begins on the home screen, 1.5 seconds after the return from the first map.
class HomePlay : public testing::Test {
protected:
    // The game is first run until it is playing, because there must be a map to leave. A fatal
    // failure here makes GoogleTest skip the body of the test.
    void SetUp() override {
        ASSERT_TRUE(game.RunUntilPlaying());
        ReturnHome();
    }

    // Counts 60 frames to a second and runs them in a loop, without sleeping: Wait(0.5) is 30
    // frames and Wait(1.2) is 72.
    void Wait(double seconds) {
        for (int frame = 0; frame < seconds * 60; ++frame) game.Runs.Frame();
    }
    void ReturnHome() {
        GoBackHome();
        Wait(1.5);
    }
    // Asks for the map directly, without a card, so it works whichever tab or popup is open. It is
    // done when the HUD can be seen and no modal is left, so a test can go on at once with the
    // HUD.
    void PlayPark() {
        RequestMap(*ClassicMap(*FindWorld("park")), "test", "test");
        ASSERT_TRUE(game.RunUntil([] { return MainHud()->Root().IsSeen() && !The<ModalService>().HasAnyModalUi(); }));
    }
    // Looks only at the direct children, in child order, so a test can compare both which items a
    // slot holds and their order.
    static Templates TemplatesIn(Widget slot) {
        Templates names;
        for (int i = 0; i < slot.ChildCount(); ++i) names.emplace_back(slot.Child(i).Owner()->TemplateName());
        return names;
    }

    // Walks depth first and puts a widget's own text before those of its children. Empty texts are
    // kept, so two lists also differ when a widget has been added or is missing.
    static std::vector<std::string> TextsOf(Widget widget) {
        std::vector<std::string> texts{widget.Text()};
        for (int i = 0; i < widget.ChildCount(); ++i) {
            const std::vector<std::string> inner = TextsOf(widget.Child(i));
            texts.insert(texts.end(), inner.begin(), inner.end());
        }
        return texts;
    }

    // Must stand before the game, which takes its path when it is built. Members are destroyed in
    // reverse order, so the game has ended before its folder goes.
    TemporaryFolder folder;
    TestGame game{folder.Path};
};

TEST_F(HomePlay, DuePopupsOpenOneAtATimeAndThoseOverTheLimitWaitForTheNextReturn) {
    // The popups that the game's own features added would otherwise mix with those counted here.
    for (const GameEntity own : Game().Group(All<AutomaticPopup>())) own.Remove<AutomaticPopup>();
    Templates opened;
    // Adds a popup that is due until it has opened once. The condition and the opening share the
    // list, so the record of what opened is also what stops a second opening.
    const auto add = [&](std::string name, PopupKind kind) {
        const auto open = [&opened, name] {
            opened.push_back(name);
            CreateGamePopup("NoInternetPopup");
        };
        AddHomePopup({name, kind, [&opened, name] { return std::ranges::count(opened, name) == 0; }, open});
    };
    const auto closeAll = [&] {
        // Each round closes what is open and leaves 0.6 seconds for the next popup to come. Four
        // rounds are more than the popups expected after any one call, so what is missing was held
        // back and not merely late.
        for (int i = 0; i < 4; ++i) {
            The<ModalService>().CloseAllPopups();
            Wait(0.6);
        }
    };
    const std::string gift = "DailyBonusPopup", news = "JourneyAnnouncementPopup", offer = "PremiumMapIapPopup";
    // Added in the reverse of the order in which they are expected, so that order cannot come from
    // the order of adding.
    add("EndOfContentPopup", PopupKind::Offer);
    add(offer, PopupKind::Offer);
    add(news, PopupKind::News);
    add(gift, PopupKind::News);
    RefreshUiSlots();
    Wait(1.5);
    // Four popups are due by now, but only one may be open.
    EXPECT_EQ(opened, Templates{gift});
    closeAll();
    // Both offers are still due after four rounds of closing: two popups are the limit for this
    // visit.
    EXPECT_EQ(opened, (Templates{gift, news}));

    // A result is not held back by the limit that stops the offers, so it opens in the same visit.
    add("reward", PopupKind::Result);
    RefreshUiSlots();
    closeAll();
    EXPECT_EQ(opened, (Templates{gift, news, "reward"}));

    PlayPark();
    // On a map there is no home screen to show it, so the claim is refused.
    EXPECT_FALSE(ClaimHomePopup("result", PopupKind::Result));
    ReturnHome();
    closeAll();
    // The new visit lets an offer through, but again not both: the one added first is still
    // waiting.
    EXPECT_EQ(opened, (Templates{gift, news, "reward", offer}));
}

TEST_F(HomePlay, SlotsShowTheirItemsInOrderAndBannersWaitForEachOther) {
    // Empties the slots of the game's own items, so that the lists below can be compared whole.
    for (const GameEntity own : Game().Group(All<UiSlotItem>())) RemoveFromSlot(own);
    bool isFirstShown = false;
    // The item with the higher order is added first, so the expected list shows that Order decides
    // and not the time of adding.
    AddToSlot({.Slot = UiSlot::HudLeft, .Template = "Trophy", .Order = 20});
    AddToSlot(
        {.Slot = UiSlot::HudLeft, .Template = "Celebration", .Order = 10, .IsShown = [&] { return isFirstShown; }});
    PlayPark();
    const auto slot = [](std::string_view name) {
        // Finds the slot among the parts of the HUD by its template name. The result is
        // dereferenced unchecked, so the name must be that of a part that exists.
        const std::vector<View*> parts = MainHud()->Parts();
        return TemplatesIn((*std::ranges::find(parts, name, &View::TemplateName))->Root());
    };
    EXPECT_EQ(slot("HudLeftSlot"), Templates{"Trophy"});

    // The condition holds a reference to this flag, so changing it is enough to let the item in.
    isFirstShown = true;
    // Both banners are asked for in the same frame with 0.5 seconds each. After 0.5 seconds the
    // first is in the slot, after 1.7 the second has taken its place, and after 2.9 the slot is
    // empty.
    SlideInBanner("Trophy", 0.5f);
    SlideInBanner("Celebration", 0.5f);
    Wait(0.5);
    EXPECT_EQ(slot("HudLeftSlot"), (Templates{"Celebration", "Trophy"}));
    EXPECT_EQ(slot("HudBannerSlot"), Templates{"Trophy"});
    Wait(1.2);
    EXPECT_EQ(slot("HudBannerSlot"), Templates{"Celebration"});
    Wait(1.2);
    EXPECT_EQ(slot("HudBannerSlot"), Templates{});
}

TEST_F(HomePlay, AllTextsFollowTheLanguage) {
    The<CurrenciesService>().CollectCurrencySilently(3000, MainCurrency(), {});
    Game().Replace(PvpTotalEarnedCupsCount{2});
    // Playing a map closes the home screen, so the return builds a new one. Its texts show what a
    // screen looks like that was made in the current language.
    const auto textsAfterReturn = [this] {
        PlayPark();
        ReturnHome();
        return TextsOf(ViewOf<UiView>(The<ModalService>().GetTopModalEntity())->Root());
    };
    const std::vector<std::string> english = textsAfterReturn();
    The<LocalizationService>().SetLanguage("German");
    Wait(0.5);
    const std::vector<std::string> changed = TextsOf(ViewOf<UiView>(The<ModalService>().GetTopModalEntity())->Root());
    // Without this the next check would also pass if the language had no effect at all.
    EXPECT_NE(changed, english);
    // The screen that was open during the change must read like one built afterwards. A text that
    // is set once and not followed would differ here.
    EXPECT_EQ(changed, textsAfterReturn());
}

TEST_F(HomePlay, AnOpenScreenShowsTheSameAfterItsTemplatesHaveBeenReloaded) {
    // Loads the templates again from the content folder while the screen stays open, so the views
    // must fill the new widgets with the values they already hold.
    const auto reload = [this] {
        EXPECT_TRUE(The<Interface>().Load(game.Runs.Options().Folders.Content / "interface"));
        Wait(2);  // for the cards that fly in
    };
    const auto home = [] { return TextsOf(ViewOf<UiView>(The<ModalService>().GetTopModalEntity())->Root()); };
    const std::vector<std::string> atHome = home();
    reload();
    EXPECT_EQ(home(), atHome);

    PlayPark();
    Wait(2);
    const std::vector<std::string> onMap = TextsOf(MainHud()->Root());
    reload();
    EXPECT_EQ(TextsOf(MainHud()->Root()), onMap);
}

TEST_F(HomePlay, OfTwoCardsTappedInOneFrameOnlyTheFirstActs) {
    // With park completed, a tap on its card opens the popup of its modes, while harbour's card
    // starts a map. The two outcomes can thus be told apart.
    saved::CompletedCount["park"].Set(1);
    saved::HasPendingNotifications["harbour"].Set(true);
    ReturnHome();
    The<ModalService>().CloseAllPopups();  // the daily gift
    Wait(1);
    const View& home = *ViewOf<UiView>(The<ModalService>().GetTopModalEntity());
    const std::vector<HomeLevelGridElement*> cards = CardsIn(home);
    for (const int finger : {0, 1}) {
        // Finger 0 taps card 1, harbour, and finger 1 taps card 0, park. The first tap is not on
        // the first card, so the order of the taps decides and not that of the cards.
        const Vec2 place = home.OwnCanvas().ToScreen(cards.at(1 - finger)->Root().Centre());
        The<Input>().Press(finger, place);
        The<Input>().Release(finger, place);
    }
    // Both taps are handled in this one frame. If the second acted too, park's popup would be open
    // now.
    game.Runs.Frame();
    EXPECT_FALSE(The<ModalService>().HasPopup<MapModesPopupView>());
    ASSERT_TRUE(game.RunUntil([] { return IsPlayingMap(); }));
    EXPECT_EQ(CurrentMap()->Id, "harbour");
    EXPECT_FALSE(saved::HasPendingNotifications["harbour"].Get())
        << "a card that was played is no longer marked as new";
}

TEST_F(HomePlay, ACompletedWorldListsItsEliteHuntOnce) {
    saved::CompletedCount["park"].Set(1);
    ReturnHome();
    The<ModalService>().CloseAllPopups();  // the daily gift
    Wait(1);
    const Widget card = CardsIn(*ViewOf<UiView>(The<ModalService>().GetTopModalEntity())).at(0)->Root();
    // Input takes places on the screen, while the centre of a widget is in the units of its
    // canvas.
    const Vec2 place = card.Owner()->OwnCanvas().ToScreen(card.Centre());
    The<Input>().Press(0, place);
    The<Input>().Release(0, place);
    ASSERT_TRUE(game.RunUntil([] { return The<ModalService>().HasPopup<MapModesPopupView>(); }));
    Wait(1);
    const auto* popup = ViewOf<MapModesPopupView>(The<ModalService>().GetTopModalEntity());
    const EliteHuntButtonPanel& hunt = *popup->Part<EliteHuntButtonPanel>();
    ASSERT_TRUE(hunt.Map());
    // The row found for the map's id must be the panel itself. If the hunt also stood in the list
    // of modes, there would be a second row with that id.
    EXPECT_EQ(popup->RowOf(hunt.Map()->Id), hunt.Root());
}

TEST_F(HomePlay, TheBackKeyReturnsWhileAMapReplacesTheHomeScreen) {
    // Begins on a tab other than Home, where the back key has a step to undo. A key that still
    // reached the tabs would be used up there.
    GoBackHome(UiTab::Challenges);
    Wait(1);
    const GameEntity home = The<ModalService>().GetTopModalEntity();
    RequestMap(*ClassicMap(*FindWorld("park")), "test", "test");
    // The entity of the home screen turns false once it has been destroyed, so the key comes after
    // home has gone as a modal.
    ASSERT_TRUE(game.RunUntil([&] { return !home; }));
    The<Input>().KeyDown("Escape");  // for the map, not for the tabs that slide away
    The<Input>().KeyUp("Escape");
    // Waits for a new home screen, since the one from before is already gone.
    EXPECT_TRUE(game.RunUntil([] { return The<ModalService>().HasScreen<MainMenuView>(); }));
}

// Nothing is expected of the texts or cards: the script only has to run to its end while pages
// that slide away are told of the new orientation.
TEST(HomeScripts, TheScreenMayTurnWhileAMapReplacesTheHomeScreen) {
    const TemporaryFolder folder;
    std::string turns;
    // Ten rounds of two turns, 0.1 seconds apart, cover two seconds, so that turns fall at many
    // moments of the change from home to map.
    for (int i = 0; i < 10; ++i) turns += "resize 1920 1080\nwait 0.1\nresize 1080 1920\nwait 0.1\n";
    EXPECT_TRUE(PlayScript("go-on\ngo-home\nwait 1\nask-for-map park\n" + turns, folder.Path));
}

// The tab can be opened while locked but shows no cards. After two completed maps, station brings
// the announcement, whose button leads to a page with at least 20 cards. Leaving hard-5 must
// return to that page, and the back key from there to Home.
TEST(HomeScripts, TheChallengesAreAnnouncedInTheThirdWorldAndTheirMapsLeadBack) {
    const TemporaryFolder folder;
    EXPECT_TRUE(PlayScript(R"(
go-on
go-home
tap tab Challenges
expect home.tab Challenges
expect home.cards []
key Escape
wait 0.5
expect home.tab Home
cheat Trovara "Complete next classic map"
cheat Trovara "Complete next classic map"
wait 1
go-on
tap card station
wait 3
go-on
cheat Trovara "Unlock next area"
tap GoThere
tap ChallengesUnlockedPopup/Play
wait 1
expect home.cards.0.id balloons-1
expect home.cards.19.id hard-5
tap card hard-5
wait 3
expect map.id hard-5
go-on
tap HomeButton
go-on
expect home.tab Challenges
key Escape
wait 0.5
expect home.tab Home
)",
                           folder.Path));
}

TEST(HomeScripts, EachModeOfTheChallengesMayHaveItsOwnPage) {
    const TemporaryFolder folder;
    // Written before the script starts the game, which finds it in its folder.
    WriteFile(folder.Path / "remote.json", R"({"Trovara_ChallengesTabExperimentVersion": 1})");
    // The same index is read twice: card 1 is balloons-2 on the first page and thief-2 on the
    // second, so the tap must have replaced the cards.
    EXPECT_TRUE(PlayScript(R"(
go-on
cheat Trovara "Unlock all maps"
go-home
tap tab Challenges
wait 1
expect home.cards.1.id balloons-2
tap 480 475  # the second mode
wait 1
expect home.cards.1.id thief-2
tap card thief-2
wait 3
expect map.id thief-2
)",
                           folder.Path));
}

// Once park is completed its card opens the list of modes instead of a map. From park-pairs the
// button in the HUD opens the list again, and park-elite starts without a way through home.
TEST(HomeScripts, ACompletedWorldOffersItsModesAndTheHudChangesBetweenThem) {
    const TemporaryFolder folder;
    EXPECT_TRUE(PlayScript(R"(
go-on
go-home
cheat Trovara "Complete next classic map"
wait 1
go-on
tap card park
tap card park-pairs
wait 3
go-on
expect map.id park-pairs
tap Modes
tap card park-elite
wait 3
expect map.id park-elite
)",
                           folder.Path));
}

// Night begins locked and without cards. With all classic maps but the last completed, one find on
// snow brings the popup, whose button must open home on Night and not on the main section. Of its
// cards the first is current and the second locked, and leaving park-night returns to the same
// section.
TEST(HomeScripts, TheFirstFindAfterTheNightHasOpenedLeadsThereAndItsMapsLeadBack) {
    const TemporaryFolder folder;
    EXPECT_TRUE(PlayScript(R"(
go-on
go-home
tap section Night
expect home.cards []
cheat Trovara "Complete all classic maps except last"
wait 1
load-map snow
go-on
tap item any
wait-for SurfacingPopup
tap GoThere
wait 1
expect home.section Night
expect home.cards.0.state current
expect home.cards.1.state locked
tap card park-night
wait 3
go-on
expect map.id park-night
tap HomeButton
wait 1
expect home.section Night
)",
                           folder.Path));
}

TEST(HomeScripts, APlayerPastTheCountWaitsForBlackAndWhiteAndASectionThatIsOffIsAbsent) {
    const TemporaryFolder folder;
    // The saved progress must be in place before the game starts.
    std::filesystem::copy_file("src/testing/profiles/two_worlds_done.db", folder.Path / "player.db");
    WriteFile(folder.Path / "remote.json",
              R"({"Trovara_IsNightModeEnabled": false, "Trovara_BlackAndWhiteUnlockItemCollectCount": 10})");
    // With Night switched off, BlackAndWhite moves up to index 1, and it is listed although it is
    // not open yet.
    EXPECT_TRUE(PlayScript(R"(
go-on
go-home
expect home.sections.1.id BlackAndWhite
expect home.sections.1.open false
)",
                           folder.Path));
}

TEST(HomeScripts, TheInvitationComesAtItsIntervalAndThreeTimesAtMost) {
    const TemporaryFolder folder;
    WriteFile(folder.Path / "remote.json", R"({"Trovara_BlackAndWhiteUnlockItemCollectCount": 1,
                                              "Trovara_BlackAndWhiteSurfacingPopupItemCollectRequirement": 2})");
    // A find after which the game's own view is still on top 1.5 seconds later, so no popup has
    // come.
    const std::string quietFind = "tap item any\nwait 1.5\nexpect views.open.0 \"Trovara GameUi\"\n";
    std::string script = "go-on\nload-map snow\ngo-on\n";
    // The interval is two finds, so each round is a quiet one and one with the popup: finds 2, 4
    // and 6 bring it. Finds 7 and 8 must both be quiet, though 8 would be due if there were no
    // limit of three.
    for (int popup = 0; popup < 3; ++popup) script += quietFind + "tap item any\nwait-for SurfacingPopup\nkey Escape\n";
    EXPECT_TRUE(PlayScript(script + quietFind + quietFind, folder.Path));
}

// On a landscape screen the panel of the HUD hides the map's edge, which would be seen while home slides in.
TEST_F(HomePlay, TheHudOfALandscapeScreenStaysUntilHomeCoversIt) {
    for (const bool isLandscape : {false, true}) {
        game.Runs.Resize(isLandscape ? Vec2{1440, 900} : Vec2{1080, 1920});
        PlayPark();
        GoBackHome();
        Wait(0.1);
        // After 0.1 seconds home is still sliding in: the HUD is on in landscape and already off
        // in portrait. One second later it is off in both.
        EXPECT_EQ(MainHud()->IsOn(), isLandscape);
        Wait(1);
        EXPECT_FALSE(MainHud()->IsOn());
    }
}

}  // namespace

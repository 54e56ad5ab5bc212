/*
 * Checks that a change of language reaches open views, code that asks for a text, listeners and
 * pictures. Most of it runs on a small popup whose two labels name texts by key, one with a value
 * from its view class and one with words that depend on the mouse.
 */
#include "ui/texts/localization.h"

#include "engine/device/device.h"
#include "engine/draw/picture.h"
#include "engine/input/input.h"
#include "engine/store/store.h"
#include "ui/test_screen.h"

namespace {

class RoundPopup : public ModalStageView {
public:
    Value<int> Stage{3};
    void Describe(Names& names) override { names("Stage", Stage); }
};

struct LocalizationTest : TestScreen {
    LocalizationTest()
        : TestScreen("popup RoundPopup @GameMenu.Restart\n  label Text @Jumble.Stage\n  label Hint @hud.tap-to-start\n",
                     [](Interface& interface) { interface.AddClass<RoundPopup>(); }) {}

    // Looks through the open views in order and takes the first that has the widget; the result is
    // empty if none has.
    static std::string Shown(std::string_view widget) {
        for (View* view : The<Interface>().OpenViews()) {
            if (const Widget found = view->Find(widget)) return found.Text();
        }
        return {};
    }
};

}  // namespace

TEST_F(LocalizationTest, WhatIsOpenFollowsTheLanguage) {
    const Provided<LocalizationService> texts;
    CreateGamePopup("RoundPopup");
    Frame();
    EXPECT_EQ(Shown("Text"), "Stage 3");

    int heard = 0;
    Subscriptions subscriptions;
    // Listening starts after the first frame, so that only the change to German is counted.
    subscriptions.On<Added<LocalizationRecord>>(contexts.App, [&] { ++heard; });
    The<LocalizationService>().SetLanguage("German");
    Frame();
    EXPECT_EQ(Shown("Text"), "Etappe 3");
    EXPECT_EQ(heard, 1);
    EXPECT_EQ(The<Store>().GetText("Fendral.Localization.Language"), "German");
}

TEST_F(LocalizationTest, WhoMovesAMouseIsToldToClick) {
    Provided<LocalizationService> texts;
    CreateGamePopup("RoundPopup");
    Frame();
    EXPECT_EQ(Shown("Hint"), "Tap to start");
    // There is no frame between this and the check: the signal of the input shows the texts anew
    // at once.
    The<Input>().Hover({});
    EXPECT_EQ(Shown("Hint"), "Click to start");
    // Loads new tables, which must get the words for the mouse as well.
    texts.SetLanguage("German");
    EXPECT_EQ(Shown("Hint"), "Klicke zum Starten");
}

TEST_F(LocalizationTest, TextsThatALanguageLacksAreThoseOfBase) {
    // Has to be set before the service exists, because its constructor asks the device for the
    // language.
    The<Device>().Locale = "fr_FR";
    Provided<LocalizationService> texts;
    EXPECT_EQ(texts.Language(), "French");
    const auto found = [] { return Localized("Timeout.Found", {{"found", "3"}, {"total", "12"}}); };
    EXPECT_EQ(found(), "3 of 12 found");
    texts.SetLanguage("German");
    EXPECT_EQ(found(), "3 von 12 gefunden");
    EXPECT_EQ(Localized("Nobody.Knows", {{"found", "3"}}), "Nobody.Knows");
}

TEST_F(LocalizationTest, ScreensCanBeTriedWithOtherTexts) {
    Provided<LocalizationService> texts;
    texts.SetLanguage("double-length");
    // The value goes into the first half only, since Localized replaces one place for each name.
    EXPECT_EQ(Localized("GameMenu.Level", {{"level", "3"}}), "Level 3 Level ${level}");
    texts.SetLanguage("keys");
    EXPECT_EQ(Localized("GameMenu.Level"), "GameMenu.Level");
}

TEST_F(LocalizationTest, ALanguageMayHavePicturesOfItsOwn) {
    Provided<LocalizationService> texts;
    // The same Picture is kept throughout, because a set changes the page behind it and not the
    // object that views hold.
    const Picture* ground = The<Pictures>().Find("popup");
    const CachedPage* usual = ground->Area.Page;
    texts.SetLanguage("Dark");  // there is a set "interface-Dark", which serves as that of a language
    EXPECT_NE(ground->Area.Page, usual);
    texts.SetLanguage("German");
    EXPECT_EQ(ground->Area.Page, usual);
}

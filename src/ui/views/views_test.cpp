/*
 * Checks how views live with their entities: when they are made, what they hear, and whether they
 * are reused or ended. The tests create entities, let Frame or Wait run the systems, and then look
 * at the views. Amount stands for any data of an entity; Card shows it and starts a tween, so that
 * anything left over from an earlier entity would show in its number.
 */
#include "base/core/log.h"
#include "base/records/problems.h"
#include "engine/scene/objects.h"
#include "engine/scene/templates.h"
#include "engine/tween/tween.h"
#include "ui/effects/effect_view.h"
#include "ui/test_screen.h"
#include "ui/views/world_view.h"

using namespace std::chrono_literals;

namespace {

struct Amount {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "Amount", .Events = {{On::SelfAdded, 400}}};
    int Value = 0;
};

class Card : public UiView {
public:
    Value<int> Shown;
    void Describe(Names& names) override { names("Shown", Shown); }
    void OnLinked() override {
        Listeners.On<SelfAdded<Amount>>(LinkedEntity(), [this](const Amount& amount) { Shown = amount.Value; });
        // Raises the number by 1000 after one second, unless the view is unlinked before.
        The<Tweens>().After(WhileLinked, 1, [this] { Shown += 1000; });
    }
};
class Board : public UiView {};
// Its template in Screens has no Card, so OnLinked fails when the view is linked.
class Album : public ModalStageView {
    void OnLinked() override { Part<Card>()->Shown = 1; }
    void Show(std::function<void()>) override { Part<Card>()->Shown = 2; }
};

constexpr const char* Screens = R"(
stack Board
  row Place
  Card
stack Card
  label "{Shown}"
popup Album "Cards"
)";

struct ViewsTest : TestScreen {
    ViewsTest()
        : TestScreen(Screens, [](Interface& interface) {
              interface.AddClass<Card>();
              interface.AddClass<Board>();
              interface.AddClass<Album>();
          }) {
        Problems problems;
        AddEffects(The<::Templates>());
        The<::Templates>().Add("Stone", R"({"Position": {"x": 3}, "Children": [{"Name": "Top"}]})", "", problems);
        The<::Templates>().Add("Flash", R"({"Components": {"EffectView": {"Duration": 1}}})", "", problems);
        EXPECT_EQ(problems.Text(), "");
    }
};

TEST_F(ViewsTest, AViewIsThereInTheSameFrameAndHearsItsEntity) {
    const GameEntity board = CreateView("Board", Amount{3});
    const GameEntity card = CreateView("Card", Parent{board, "Place"}, Amount{4});
    Frame();
    Board& view = *ViewOf<Board>(board);
    EXPECT_EQ(*dynamic_cast<Card*>(view.Parts()[0])->Shown, 3);  // a nested view shows the same entity
    EXPECT_EQ(*ViewOf<Card>(card)->Shown, 4);
    EXPECT_EQ(ViewOf<Card>(card)->Root().Parent(), view["Place"]);
    // Heard through Gone instead of SelfAdded<Destroyed>.
    board.Destroy();  // without the flag Destroyed
    Frame();
    EXPECT_TRUE(views.On(CanvasType::Game).OpenViews().empty());
    EXPECT_FALSE(ViewOf<Card>(card));  // its view was inside the board's
}

TEST_F(ViewsTest, AViewWithoutAPartThatItNeedsIsLeftOut) {
    const GameEntity album = CreateGamePopup("Album");
    std::vector<std::string> errors;
    const LogWatch watch([&](const LogLine& error) { errors.emplace_back(error.Text); });
    Frame();
    EXPECT_EQ(errors, std::vector<std::string>{"Album: Album has no Card"});
    // MakeFor flags the entity as Destroyed when linking fails.
    EXPECT_FALSE(album);
    EXPECT_TRUE(views.On(CanvasType::Game).OpenViews().empty());
}

TEST_F(ViewsTest, PartsOfAChangedTemplateHearTheEntityToo) {
    const GameEntity board = CreateView("Board", Amount{3});
    Frame();
    std::ofstream(folder / "screens.ui") << "stack Board\n  Card\nstack Card\n  label \"{Shown} cards\"\n";
    // A clearly later time makes the file count as changed, however soon after the first version
    // it was written.
    std::filesystem::last_write_time(folder / "screens.ui", std::filesystem::file_time_type::clock::now() + 1h);
    EXPECT_TRUE(The<Interface>().ReloadChanged());
    // The rebuilt board holds a new Card, which OnRebuilt has to link before it can hear this.
    board.Replace(Amount{5});
    Frame();
    EXPECT_EQ(ViewOf<Board>(board)->Parts()[0]->Root().Child(0).Text(), "5 cards");
}

TEST_F(ViewsTest, APooledOneIsUsedAgainAndForgetsItsLastEntity) {
    const GameEntity first = CreateView("Card", Pooled{}, Amount{1});
    Frame();
    Card* const view = ViewOf<Card>(first);
    first.Set<Destroyed>(true);
    Frame();
    EXPECT_TRUE(views.On(CanvasType::Game).OpenViews().empty());

    // The view rested on the Game canvas and has to move to App.
    const GameEntity second = CreateView("Card", Pooled{}, OnCanvas{CanvasType::App}, Amount{2});
    Frame();
    EXPECT_EQ(ViewOf<Card>(second), view);
    EXPECT_EQ(&view->OwnCanvas(), &views.On(CanvasType::App));
    // The second entity's own tween is due at 1: at 0.95 the number is still 2, at 1.05 it is
    // 1002.
    Wait(0.95);
    EXPECT_EQ(*view->Shown, 2);  // the tween of the first entity has ended with it
    Wait(0.1);
    EXPECT_EQ(*view->Shown, 1002);

    // Without Pooled the view ends instead of resting, so the third entity gets a new one, and
    // nothing stays on the App canvas.
    second.Set<Pooled>(false);
    second.Set<Destroyed>(true);
    Frame();
    const GameEntity third = CreateView("Card", Pooled{}, Amount{3});
    Frame();
    EXPECT_EQ(*ViewOf<Card>(third)->Shown, 3);
    EXPECT_EQ(views.On(CanvasType::App).Root().ChildCount(), 0);
}

TEST_F(ViewsTest, ThingsOfTheWorldStartAsTheirTemplateSays) {
    const GameEntity below = CreateView("Stone"), above = CreateView("Stone", Parent{below, "Top"}, Pooled{});
    Frame();
    Object& stone = ViewOf<WorldView>(above)->Owner();
    EXPECT_EQ(stone.Path(), "Stone/Top/Stone");
    // 3 from the lower stone and 3 from its own template, as Top adds nothing.
    EXPECT_EQ(stone.WorldPosition().X, 6);
    // Must not survive into the next use: authored brings it back to 3.
    stone.SetLocalPosition(Vec2{8, 8});
    above.Set<Destroyed>(true);
    below.Set<Destroyed>(true);
    Frame();
    EXPECT_FALSE(stone.IsOn());

    const GameEntity again = CreateView("Stone", Pooled{});
    Frame();
    EXPECT_EQ(&ViewOf<WorldView>(again)->Owner(), &stone);
    EXPECT_EQ(stone.WorldPosition(), (Vec3{3, 0, 0}));
}

TEST_F(ViewsTest, EffectsEndByThemselvesAndNotEachOther) {
    const GameEntity first = CreateEffect("Flash", EffectPosition{{1, 2, 0}});
    Wait(0.5);
    first.Set<Destroyed>(true);
    Frame();
    const GameEntity second = CreateEffect("Flash");
    // The first effect was due to end 0.5 into this wait, which must not end the second one,
    // though it uses the same view.
    Wait(0.9);
    EXPECT_TRUE(second);
    EXPECT_EQ(ViewOf<WorldView>(second)->Owner().WorldPosition(), (Vec3{0, 0, 0}));
    // 0.9 + 0.2 = 1.1 passes the Duration of 1.
    Wait(0.2);
    EXPECT_FALSE(second);
    EXPECT_EQ(The<Objects>().Count(), 1);  // the pooled view
    views.ClearPools();
    Frame();
    EXPECT_EQ(The<Objects>().Count(), 0);
}

TEST_F(ViewsTest, AMissingTemplateStopsNobody) {
    CreateGamePopup("Nobody");
    // The parent of lost has only an Amount and no view, so TakeUi fails for it; card is made all
    // the same.
    const GameEntity card = CreateView("Card"), lost = CreateView("Card", Parent{contexts.Game.Create(Amount{}), ""});
    Frame();
    EXPECT_TRUE(ViewOf<Card>(card));
    EXPECT_FALSE(ViewOf<Card>(lost));
    Wait(0.5);
    PressBack();  // the placeholder closes
    Wait(0.5);
    EXPECT_FALSE(The<ModalService>().HasAnyModalUi());
}

}  // namespace

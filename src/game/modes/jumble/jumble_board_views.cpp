/*
 * Draws the jumble: the items on the board, the mat, the cloth behind it and the marks of taps.
 * The views follow records on their entities, such as the input records, JumbleItemOutro and
 * JumbleWrongItemClicked. An item has one tween for its scale and one for its place, and kills the
 * running one before it starts the next, so that two do not write the same property. A tap mark
 * adds its label when it is linked and drops it when it is unlinked.
 */
#include <cmath>
#include <numbers>

#include "app/startup/registry.h"
#include "base/math/random.h"
#include "base/text/text.h"
#include "engine/draw/picture.h"
#include "engine/input/pointers.h"
#include "engine/scene/camera.h"
#include "engine/scene/ground_view.h"
#include "engine/tween/ease.h"
#include "engine/tween/tween.h"
#include "game/level/wrong_taps/wrong_tap_view.h"
#include "game/map/areas/area_view.h"
#include "game/map/camera/camera_records.h"
#include "game/map/camera/camera_service.h"
#include "game/map/input_records.h"
#include "game/map/items/collectable_view.h"
#include "game/modes/jumble/jumble_service.h"
#include "game/modes/jumble/jumble_views.h"
#include "ui/modals/modal_service.h"
#include "ui/texts/localization.h"
#include "ui/texts/world_label.h"

using namespace JumbleService;

namespace {

// An item on the board. It grows into its place, wobbles while a finger drags, and shakes when it is the wrong one.
class JumbleCollectableView : public CollectableView {
public:
    void OnLinked() override {
        CollectableView::OnLinked();
        const GameEntity item = LinkedEntity();
        Listeners.On<Added<InputMove>>(item, [this] { StartWobble(); });
        Listeners.On<Added<InputUp>>(item, [this] { StopWobble(); });
        Listeners.On<SelfAdded<JumbleItemOutro>>(
            item, [this](const JumbleItemOutro& outro) { PlayIntroOutroAnimation({}, outro.Duration, outro.Delay); });
        Listeners.On<SelfAdded<JumbleWrongItemClicked>>(item, [this] { Shake(); });
        // The item starts invisible and begins to grow after 0.35 to 0.65 seconds, so a freshly
        // packed board does not appear in one beat. Place must have set fullScale before this, for
        // the intro ends there.
        Owner().SetLocalScale(0);
        PlayIntroOutroAnimation(fullScale, 0.75, 0.5 + Random().Float(-0.15f, 0.15f));
    }

private:
    static constexpr float JiggleAnimDuration = 0.15f, JiggleAnimStrength = 0.05f;

    static RandomService& Random() { return The<RandomServices>().Looks; }

    // The scale belongs to the animations.
    void Place() override {
        // The base class sets the place and the full size. The size is noted in fullScale and the
        // scale on show is put back, or an item in the middle of its intro would jump to full
        // size.
        const Vec3 shown = Owner().LocalScale();
        CollectableView::Place();
        origin = Owner().LocalPosition().XY();
        fullScale = Owner().LocalScale();
        Owner().SetLocalScale(shown);
    }

    void PlayIntroOutroAnimation(Vec3 scale, double seconds, double delay) {
        scaling.Kill();
        scaling = The<Tweens>().To<ObjectScale>({WhileLinked, Owner()}, scale, seconds).Delay(delay);
        scaling.Curve(scale == Vec3{} ? ease::InQuart : ease::OutQuart);
    }

    void StartWobble() {
        if (isWobbling || LinkedEntity().Has<Collected>()) return;
        if (The<ModalService>().HasAnyModalUi() || The<Pointers>().IsAnyInputOverInterface()) return;
        isWobbling = true;
        SetInteractable(false);
        target = Owner().LocalPosition().XY();
        // Progress 1 makes the first call of Wobble look like a new loop, so it picks a target at
        // once and sets out from where the item is now.
        progress = 1;
        moving.Kill();
        const float seconds = JiggleAnimDuration * Random().Float(1, 1.1f);
        moving = The<Tweens>().Each(WhileLinked, 0.0f, 1.0f, seconds, [this](float now) { Wobble(now); });
        moving.Curve(ease::Linear).Loops(Tween::Endless);
    }

    void Wobble(float now) {
        // The value falls when the tween loops: 0.95 followed by 0.04 means a new loop. The old
        // target then becomes the start, so the path has no jump, and the new target lies within
        // 0.05 of origin, so the item does not drift away.
        const bool isNewLoop = now < std::exchange(progress, now);
        if (isNewLoop) {
            const float angle = Random().Float(0, 2 * std::numbers::pi_v<float>);
            const Vec2 aside = Vec2{std::cos(angle), std::sin(angle)} * Random().Float(0, JiggleAnimStrength);
            start = std::exchange(target, origin + aside);
        }
        Owner().SetLocalPosition(Lerp(start, target, now));
    }

    void StopWobble() {
        if (!std::exchange(isWobbling, false)) return;
        // An item that was collected during the wobble must not take taps again.
        SetInteractable(!LinkedEntity().Has<Collected>());
        moving.Kill();
        moving =
            The<Tweens>().To<ObjectLocalPlace>({WhileLinked, Owner()}, target, JiggleAnimDuration).Curve(ease::Linear);
    }

    // StopWobble lets the item take taps again but may start a tween of its own, so that one is
    // killed too. The shake starts from origin, or it would be centred on wherever the wobble had
    // left the item.
    void Shake() {
        StopWobble();
        moving.Kill();
        Owner().SetLocalPosition(origin);
        moving = The<Tweens>().Shake<ObjectLocalPlace>({WhileLinked, Owner()}, {0.18f, 0.18f}, 0.25, 15);
        LinkedEntity().Set<JumbleWrongItemClicked>(false);  // so that another wrong tap restarts the shake
    }

    Tween scaling, moving;
    Vec3 fullScale;
    Vec2 origin, start, target;
    float progress = 0;  // of the wobble's current loop
    bool isWobbling = false;
};

// The board. Its only prop is the mat, which is drawn upright and stretched to the configured size.
class MapAreaJumbleView : public MapAreaView {
public:
    void OnLinked() override {
        MapAreaView::OnLinked();
        constexpr Vec2 DrawnBoard{10, 13};
        const Vec2 upright = Settings().JumbleBoardSize;
        // A configured board of 5 by 13 gives the scales 0.5 and 1. They are worked out for the
        // upright drawing; where BoardSize differs from the setting, the board lies on its side
        // and the mat is turned as well.
        Props->SetLocalScale(Vec3{upright.X / DrawnBoard.X, upright.Y / DrawnBoard.Y, 1});
        if (BoardSize() != upright) Props->SetLocalAngle(90);
    }

    Rect Bounds() const override { return Rect::Around(Owner().WorldPosition().XY(), BoardSize()); }
};

// The cloth under the mat. The camera moves only when the screen changes, and then the tiles are laid anew.
class JumbleBackgroundView : public WorldView {
    void OnLinked() override {
        Listeners.On<Added<CameraZoom>>(LinkedEntity(), [this] { CoverScreen(); });
        CoverScreen();
    }

    void CoverScreen() {
        const Rect seen = SeenByPlayer();
        if (seen == std::exchange(covered, seen)) return;
        if (tiles) tiles->Destroy();
        tiles = &Owner().NewChild("Tiles");
        constexpr std::string_view Cloth = "jumble-cloth";
        const float side = The<Pictures>().Find(Cloth)->Size.X / 100;
        // Tiles sit on whole multiples of their side, so the pattern stays put in the world when
        // it is laid anew. With side 2 and screen edges at -4.6 and 4.6 the indices run from -2 to
        // 2, which makes five tiles.
        for (float y = std::round(seen.Min.Y / side); y <= std::round(seen.Max.Y / side); ++y) {
            for (float x = std::round(seen.Min.X / side); x <= std::round(seen.Max.X / side); ++x) {
                Object& tile = tiles->NewChild("Tile");
                tile.SetWorldPosition(Vec2{x, y} * side);
                tile.Add<GroundView>(Cloth);
            }
        }
    }

    Object* tiles = nullptr;
    Rect covered;
};

// The mark of a tap that tells how many seconds it has won or cost.
class JumbleTapView : public WrongTapView {
protected:
    void ShowSeconds(std::string_view textKey, int seconds, std::string style) {
        label = &Owner().Find("Seconds")->NewChild("Label");
        ShowWorldLabel(*label, FormatText(Localized(textKey), {seconds}), std::move(style));
    }

private:
    // The mark of a find is created as Pooled, so a label left behind would still be there when
    // the mark is used again.
    void OnUnlinked() override {
        if (label) std::exchange(label, nullptr)->Destroy();
    }

    Object* label = nullptr;
};

class CorrectTapView : public JumbleTapView {
    void OnLinked() override {
        WrongTapView::OnLinked();
        ShowSeconds("Jumble.BonusSeconds", Settings().JumbleBonusTimerItemCollected, "JumbleBonusLabel");
    }
};

class JumbleWrongTapView : public JumbleTapView {
    void OnLinked() override {
        WrongTapView::OnLinked();
        // Outside the search a wrong tap costs no time, so no penalty is shown.
        // JumbleRemoveTimeOnWrongTapSystem asks the same question, and the two must agree.
        if (IsSearching())
            ShowSeconds("Jumble.PenaltySeconds", Settings().JumbleTimerPenaltyWrongTap, "JumblePenaltyLabel");
    }
};

}  // namespace

void AddJumbleBoardViews(Registry& registry) {
    registry.AddThing<JumbleCollectableView>("JumbleCollectableView");
    registry.AddThing<MapAreaJumbleView>("MapAreaJumbleView");
    registry.AddThing<JumbleBackgroundView>("JumbleBackgroundView");
    registry.AddThing<CorrectTapView>("CorrectTapView");
    registry.AddThing<JumbleWrongTapView>("JumbleWrongTapView");
}

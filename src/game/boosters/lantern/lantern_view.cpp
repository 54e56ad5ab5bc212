/*
 * Shows the burning lantern over the map, with dusk that has a soft round hole where the light
 * falls. Listeners turn records into tweens: ActiveBooster starts the intro or outro, and each new
 * radius moves `size`. OnFrame then joins `size` with the animated scale of `area`, so the hole
 * follows both the shrinking and the opening or closing.
 */
#include "game/boosters/lantern/lantern_view.h"

#include "app/config/config.h"
#include "engine/canvas/canvas.h"
#include "game/boosters/activation/booster_queries.h"
#include "game/boosters/activation/booster_records.h"
#include "game/boosters/lantern/lantern_config.h"
#include "game/map/camera/camera_service.h"
#include "game/model/products/consumable_data.h"

namespace {

constexpr double PopSeconds = 0.4, AreaDelay = 0.15;
constexpr float AuthoredDiameter = 1000;  // of the pool of light in the template
constexpr float EdgeSoftness = 0.1f;      // as a fraction of the diameter
constexpr float DuskAlpha = 0.5f;

}  // namespace

void LanternView::Describe(Names& names) {
    names("Dusk", dusk)("OffsetParent", offsetParent)("GraphicsScalar", graphicsScalar)("Lamp", lantern)("Area", area);
}

void LanternView::OnLinked() {
    const GameEntity self = LinkedEntity();
    Listeners.On<Added<ActiveBooster>>(self, [this] {
        if (IsBoosterActive(ConsumableType::Lantern)) PlayIntro();
    });
    Listeners.On<Removed<ActiveBooster>>(self, [this] {
        // The end of another booster arrives here as well, and then there is no open lantern to
        // close.
        if (isOpen && !IsBoosterActive(ConsumableType::Lantern)) PlayOutro();
    });
    Listeners.On<Added<LanternNormalizedRadius>>(self,
                                                 [this](const LanternNormalizedRadius& radius) { Resize(radius); });
}

void LanternView::PlayIntro() {
    isOpen = true;
    UpdateVisible();
    // An outro may still be running, and its last step would hide the lantern that has just been
    // opened.
    appearing.Kill();
    lantern.SetScale(0);
    area.SetScale(0);
    dusk.SetAlpha(0);
    Tweens& tweens = The<Tweens>();
    appearing = tweens.Sequence(WhileLinked)
                    .Insert(0, tweens.To<WidgetScale>(lantern, {1, 1}, PopSeconds))
                    .Insert(0, tweens.To<WidgetAlpha>(dusk, DuskAlpha, PopSeconds))
                    .Insert(AreaDelay, tweens.To<WidgetScale>(area, {1, 1}, PopSeconds).Curve(ease::OutBack));
}

void LanternView::PlayOutro() {
    appearing.Kill();
    // The light keeps its present size while the outro scales it away.
    shrinking.Kill();
    Tweens& tweens = The<Tweens>();
    appearing = tweens.Sequence(WhileLinked)
                    .Insert(0, tweens.To<WidgetScale>(lantern, {0, 0}, PopSeconds))
                    .Insert(AreaDelay, tweens.To<WidgetAlpha>(dusk, 0, PopSeconds))
                    .Insert(AreaDelay, tweens.To<WidgetScale>(area, {0, 0}, PopSeconds).Curve(ease::InBack))
                    .OnDone([this] {
                        isOpen = false;
                        UpdateVisible();
                    });
}

void LanternView::Resize(const LanternNormalizedRadius& radius) {
    shrinking.Kill();
    size = radius.NormalizedValue;
    // Goes on to the size that is due next, say from 0.5 to 0.44 in one second. The linear curve
    // keeps the speed even from one second to the next.
    shrinking = The<Tweens>()
                    .Each(WhileLinked, size, radius.FutureNormalizedValue, radius.DurationToFutureValue,
                          [this](float now) { size = now; })
                    .Curve(ease::Linear);
}

void LanternView::OnFrame() {
    const Vec2 screen = OwnCanvas().Size();
    const Vec2 centre = screen * BesidePanel(Config<TrovaraLanternBoosterConfig>().LanternViewportPosition);
    const float full = size * UprightWidth(screen), diameter = std::max(full * area.Scale().X, 0.0f);
    offsetParent.PlaceAt(centre);
    // On a screen of 1080 by 1920 a size of 0.8 makes `full` 864, so the graphics are scaled by
    // 0.864.
    graphicsScalar.SetScale(full / AuthoredDiameter);
    // The edge of the light lies in the middle of the soft band round the hole.
    const float softness = diameter * EdgeSoftness, clear = diameter - softness;
    // Half the side as the corner radius turns the square into a circle. A diameter of 864 gives a
    // soft band of 86.4 and a clear middle of 777.6.
    dusk.SetHole(Rect::Around(centre, {clear, clear}), clear / 2, softness);
}

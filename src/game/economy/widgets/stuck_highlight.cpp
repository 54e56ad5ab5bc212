/*
 * Compares the time since the last find with a mark, lastTime, and highlights the button when more
 * than Seconds lie between them. Each highlight moves the mark, so the hint repeats at intervals
 * and not with every update.
 */
#include "game/economy/widgets/stuck_highlight.h"

#include "ecs/value_of.h"
#include "engine/tween/tween.h"
#include "game/map/item_records.h"
#include "game/map/map_records.h"

void HighlightWhenUncollectedItems::OnLinked() {
    // A button that appears late starts from the present time: at 40 seconds, its first jump comes
    // after 70.
    lastTime = ValueOf<TimeSinceLastCollectedItem>();
    Listeners.On<Added<Collected>>(LinkedEntity(), [this] { lastTime = 0; });
    Listeners.On<Added<TimeSinceLastCollectedItem>>(LinkedEntity(), [this](const TimeSinceLastCollectedItem& now) {
        if (now.Value < lastTime) lastTime = 0;  // a new map has reset the time
        // With 30 seconds, 31 triggers a jump and becomes the mark. 60 is then only 29 further on,
        // and 62 triggers the next.
        if (now.Value - lastTime <= Seconds) return;
        lastTime = now.Value;
        Highlight();
    });
}

void HighlightWhenUncollectedItems::Highlight() {
    constexpr double JumpSeconds = 1.5, ShineSeconds = 0.5;
    constexpr float Height = 15;
    const Widget button = Root().Parent().Parent();  // a nested view is wrapped in an extra widget
    The<Tweens>().Jump<WidgetShift>({WhileLinked, button}, button.Shift(), Height, 2, JumpSeconds);
    // The delay equals the length of the jump, so the shine starts when the button has landed.
    The<Tweens>()
        .Each(WhileLinked, 0.0f, 1.0f, ShineSeconds, [button](float way) { button.SetShine(way); })
        .Delay(JumpSeconds);
}

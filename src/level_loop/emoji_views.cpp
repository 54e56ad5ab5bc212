/*
 * Each time the view is enabled, one random face is shown and the others are hidden.
 */
#include "level_loop/emoji_views.h"

#include "base/math/random.h"

void EmojiView::OnEnabled() {
    const int chosen = The<RandomServices>().View.Int(emojis.ChildCount());
    for (int i = 0; i < emojis.ChildCount(); ++i) emojis.Child(i).Show(i == chosen);
    PlayAnimation("Loop");
}

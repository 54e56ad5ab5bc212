/*
 * Copies the three settings of a look to a picture, and sets each of them every time so that
 * nothing of an earlier look remains.
 */
#include "game/level/hud/picture_look.h"

#include "base/core/the.h"
#include "engine/canvas/interface.h"
#include "engine/canvas/tree/theme.h"
#include "game/model/items/picture_looks.h"

void SetPictureLook(const Widget& picture, std::string_view name) {
    const PictureLook* named = FindPictureLook(name);
    const PictureLook look = named ? *named : PictureLook{};
    picture.SetGrey(look.Grey);
    picture.SetWhite(look.White);
    picture.SetTint(The<Interface>().CurrentTheme().ColorOf(look.Tint));
}

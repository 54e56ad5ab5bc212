// A mode's colours, as the values that templates take for "tint" and "ink".
#pragma once

#include <string>

#include "ui/views/ui_view.h"

struct GameModeData;

std::string FillOf(const GameModeData& mode);  // its UiColor
std::string InkOf(const GameModeData& mode);   // a colour for letters that can be read on it

// The colours of a view's round buttons, which a mode may replace. The template gives them to each such button:
// look={ButtonLook} tint={ButtonBackground} ink={ButtonIcon}
class ThemeableButton {
public:
    void Describe(Names& names) { names("ButtonLook", look)("ButtonBackground", background)("ButtonIcon", icon); }
    void Apply(const GameModeData& mode);

private:
    Value<std::string> look{"second"}, background{"white"}, icon{"white"};
};

// A text on a chip in a mode's colour.
class GameModeLabel : public UiView {
public:
    void Describe(Names& names) override { names("Text", Text)("Fill", Fill)("Ink", Ink); }
    void Setup(const GameModeData& mode, std::string text);

private:
    Value<std::string> Text, Fill, Ink;
};

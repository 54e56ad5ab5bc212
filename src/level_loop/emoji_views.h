// The animated face on a result popup. The template holds the faces to choose from, and the animation "Loop".
#pragma once

#include "ui/views/ui_view.h"

class EmojiView : public UiView {
public:
    void Describe(Names& names) override { names("Emojis", emojis); }
    void OnEnabled() override;

private:
    Widget emojis;
};

class SuccessEmojiView : public EmojiView {};  // jumps and wiggles
class FailEmojiView : public EmojiView {};     // sighs

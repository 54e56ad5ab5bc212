/*
 * Turns clicks, typed text and keys into changes of the focused field. Start sets the focus and
 * puts the cursor at the end; Type and Key then build a new text from the label's and pass it to
 * ReplaceText, which shows it and writes it to the bound value. Stop gives up the focus before it
 * runs the field's operation. The field is held as a Widget, so it is looked up again at each call
 * and may be gone.
 */
#include "engine/canvas/text_input.h"

#include <algorithm>

#include "base/core/clock.h"
#include "base/text/utf8.h"
#include "engine/canvas/runtime.h"
#include "engine/input/input.h"
#include "engine/text/text.h"

namespace canvas {

void TextInput::Start(Node& field) {
    const double lastClick = std::exchange(clickTime, runtime.Clock.UnscaledTime());
    // Compares with the field focused so far, so it has to come before the new focus is set. Two
    // quick clicks on different fields select nothing.
    isAllSelected = Field() == &field && clickTime - lastClick < Input::DoubleClickSeconds;
    focused = Widget(&field);
    const Node* label = runtime.LabelOf(field);
    cursor = label && label->Text ? label->Text->Text.size() : 0;
    runtime.SetOn(field, true);
    runtime.RequestRepaint(field);
    ShowKeyboard(true);
}

void TextInput::Stop() {
    Node* const field = Field();
    focused = {};
    ShowKeyboard(false);
    if (!field) return;
    runtime.SetOn(*field, false);
    runtime.RequestRepaint(*field);
    const Node* label = runtime.LabelOf(*field);
    // copied: the operation may change it
    const std::string written = label && label->Text ? label->Text->Text : std::string();
    runtime.Run(*field, {.Widget = Widget(field), .Text = written});
}

void TextInput::Step() {
    if (!Field()) ShowKeyboard(false);
}

// Asks for the keyboard at each start, since the player may have closed it.
void TextInput::ShowKeyboard(bool shown) {
    const bool hadKeyboard = std::exchange(hasKeyboard, shown);
    // Hiding is reported only if the keyboard was asked for, so Step can call this each frame.
    if ((shown || hadKeyboard) && runtime.Owner.OnKeyboardNeeded) runtime.Owner.OnKeyboardNeeded(shown);
}

void TextInput::ReplaceText(const std::string& text) {
    Node& field = *Field();
    runtime.ShowValue(field, ToBoundValue(text));
    runtime.RequestRepaint(field);
    runtime.WriteBack(field, ToBoundValue(text));
}

void TextInput::Type(std::string_view text) {
    Node* const field = Field();
    const Node* label = field ? runtime.LabelOf(*field) : nullptr;
    if (!label || text.empty()) return;
    std::string written = label->Text && !isAllSelected ? label->Text->Text : std::string();
    const std::size_t start = std::min(cursor, written.size());
    std::size_t end = start, count = CountLetters(written);
    while (!text.empty()) {
        // Takes one whole UTF-8 letter, its first byte and those that continue it, so the cursor
        // never lands inside one.
        const std::string letter(text.begin(), std::find_if_not(text.begin() + 1, text.end(), ContinuesLetter));
        text.remove_prefix(letter.size());
        if (!runtime.AllFonts.CanShow(letter)) continue;  // such as an emoji
        // A limit of 0 means none. With a limit of 5 and 4 letters written, one more goes in and
        // the next one stops the loop.
        if (field->MaxLetters > 0 && count++ >= field->MaxLetters) break;
        written.insert(end, letter);
        end += letter.size();
    }
    // If no letter was accepted, a selected text stays as it is.
    if (end == start) return;
    cursor = end;
    isAllSelected = false;
    ReplaceText(written);
}

bool TextInput::Key(std::string_view key) {
    Node* const field = Field();
    const Node* label = field ? runtime.LabelOf(*field) : nullptr;
    if (!label) return false;
    std::string text = label->Text ? label->Text->Text : std::string();
    cursor = std::min(cursor, text.size());
    const auto isInside = [&](std::size_t at) { return at < text.size() && ContinuesLetter(text[at]); };
    std::size_t before = cursor, after = cursor;
    // Steps back to the start of the letter before the cursor: in "aé" with the cursor at 3,
    // before becomes 1 and Backspace erases two bytes.
    while (before > 0 && isInside(--before)) {
    }
    if (after < text.size()) ++after;
    while (isInside(after)) ++after;
    if (isAllSelected) {  // the cursor is at the end
        before = 0;
        if (key == "Delete") key = "Backspace";
    }

    if (key == "Return" || key == "Escape") {
        Stop();
    } else if (key == "Left") {
        cursor = before;
    } else if (key == "Right") {
        cursor = after;
    } else if (key == "Home") {
        cursor = 0;
    } else if (key == "End" || key == "SelectAll") {
        cursor = text.size();
    } else if (key == "Backspace" && before < cursor) {
        text.erase(before, cursor - before);
        cursor = before;
        ReplaceText(text);
    } else if (key == "Delete" && after > cursor) {
        text.erase(cursor, after - cursor);
        ReplaceText(text);
    } else {
        // Both erasing keys count as handled even with nothing to erase.
        return key == "Backspace" || key == "Delete";
    }
    isAllSelected = key == "SelectAll";
    runtime.RequestRepaint(*field);
    return true;
}

}  // namespace canvas

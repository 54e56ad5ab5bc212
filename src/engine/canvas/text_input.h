// Edits the text field that has the keyboard focus.
#pragma once

#include <string>
#include <string_view>

#include "engine/canvas/tree/node.h"
#include "engine/canvas/widget.h"

namespace canvas {

class TextInput {
public:
    explicit TextInput(Runtime& runtime) : runtime(runtime) {}

    void Start(Node& field);  // at a click; a double click selects all of the text
    void Stop();              // runs the field's operation with the text
    void Step();              // once a frame: the field may have been destroyed
    void Type(std::string_view text);
    bool Key(std::string_view key);  // returns true if handled

    bool IsTyping() const { return focused.Exists(); }
    Node* Field() const { return focused.Get(); }
    std::size_t Cursor() const { return cursor; }  // in bytes
    bool IsAllSelected() const { return isAllSelected; }

private:
    void ReplaceText(const std::string& text);
    void ShowKeyboard(bool shown);

    Runtime& runtime;
    Widget focused;
    std::size_t cursor = 0;
    bool isAllSelected = false;
    double clickTime = 0;
    bool hasKeyboard = false;
};

}  // namespace canvas

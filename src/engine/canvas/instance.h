// An instance of a prototype: an open view, a list row, or a nested part with its own class.
#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "engine/canvas/language/prototype.h"
#include "engine/canvas/view.h"

namespace canvas {

class Runtime;
struct Sheet;

struct Instance {
    struct Rows {
        Node* List = nullptr;
        const InnerRow* From = nullptr;
        std::vector<std::unique_ptr<Instance>> All;
    };

    Runtime* Of = nullptr;
    const Prototype* Made = nullptr;
    Sheet* On = nullptr;
    Instance* Outer = nullptr;                     // the instance that contains this one
    std::unique_ptr<View> Code;                    // null for rows without a class
    Node* Root = nullptr;                          // the first of its contiguous nodes
    int Row = -1;                                  // its index, if it is a list row
    bool IsDirty = true;                           // on a view that lies directly on its canvas: needs a repaint
    std::size_t Painted = 0;                       // the number of its quads, on such a view
    std::vector<Shown> Values;                     // by slot
    std::vector<std::uint8_t> Chosen;              // by variation
    std::vector<std::unique_ptr<Instance>> Parts;  // one per Made->Inner (null for lists), then views added by code
    std::vector<Rows> Lists;

    Node& At(std::uint16_t number) { return Root[number]; }
    Instance* Outermost() { return Outer ? Outer->Outermost() : this; }  // the view that lies directly on its canvas
    Rows* RowsOf(const Node& list);

    void Connect();                                  // binds the members of its view class
    void Disconnect();                               // unbinds them, since the view may outlive the instance
    void SetValue(std::uint16_t slot, Shown value);  // updates the widgets, not the view's member
    void Take(std::uint16_t slot, const Shown& value);
    void Apply(const Wire& wire);
    void SetState(Node& node, State state, bool on);
    void ApplyCells(std::uint16_t owner);  // None applies all cells
    void Choose(std::size_t variation, std::string_view look);
    void Fill(Rows& rows, int count, const ListBase::Reader& read);

private:
    friend class Runtime;
    void ApplyText(const TextRow& row);
    void ApplyField(const FieldBinding& binding);
    void HandIn(std::size_t inner);
    const Setting& SettingOfCell(const Cell& cell) const;
};

}  // namespace canvas

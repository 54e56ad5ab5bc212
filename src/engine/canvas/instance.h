// One copy of a prototype: an open view, a row of a list, a part with a class of its own.
#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "engine/canvas/prototype.h"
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
    Instance* Outer = nullptr;                     // the one it lies in
    std::unique_ptr<View> Code;                    // none for rows without a class
    Node* Root = nullptr;                          // first of its run of records
    int Row = -1;                                  // in its list
    std::vector<Shown> Values;                     // by slot
    std::vector<std::uint8_t> Chosen;              // by variation
    std::vector<std::unique_ptr<Instance>> Parts;  // first by Made->Inner, none for lists; then what code put inside
    std::vector<Rows> Lists;

    Node& At(std::uint16_t number) { return Root[number]; }
    Rows* RowsOf(const Node& list);

    void Connect();                                  // to the members of its class
    void Disconnect();                               // its class may live a moment longer
    void SetValue(std::uint16_t slot, Shown value);  // the class has it already
    void Take(std::uint16_t slot, const Shown& value);
    void Apply(const Wire& wire);
    void SetStates(Node& node, std::uint8_t states);
    void ApplyCells(std::uint16_t owner);  // None: all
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

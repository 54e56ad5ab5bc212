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
        const InnerTemplate* Template = nullptr;
        std::vector<std::unique_ptr<Instance>> Instances;
    };

    canvas::Runtime* Runtime = nullptr;
    const canvas::Prototype* Prototype = nullptr;
    canvas::Sheet* Sheet = nullptr;
    Instance* Outer = nullptr;                     // the instance that contains this one
    std::unique_ptr<::View> View;                  // null for rows without a class
    Node* Root = nullptr;                          // the first of its contiguous nodes
    int Row = -1;                                  // its index, if it is a list row
    bool NeedsRepaint = true;                      // of a view that lies directly on its canvas
    std::size_t QuadCount = 0;                     // of such a view
    std::vector<BoundValue> Values;                // by slot
    std::vector<std::uint8_t> ChosenLooks;         // by variation
    std::vector<std::unique_ptr<Instance>> Parts;  // one per inner template (null for lists), then views added by code
    std::vector<Rows> Lists;

    Node& NodeAt(std::uint16_t number) { return Root[number]; }
    Instance* Outermost() { return Outer ? Outer->Outermost() : this; }  // the view that lies directly on its canvas
    Rows* RowsOf(const Node& list);
    // Calls `visit` for each instance directly inside: the nested views, then the rows of all lists. It may add others.
    void ForEachInside(const auto& visit) {
        for (std::size_t i = 0; i < Parts.size(); ++i) {
            if (Parts[i]) visit(*Parts[i]);
        }
        for (std::size_t list = 0; list < Lists.size(); ++list) {
            for (std::size_t i = 0; i < Lists[list].Instances.size(); ++i) visit(*Lists[list].Instances[i]);
        }
    }

    void Connect();                                       // binds the members of its view class
    void Disconnect();                                    // unbinds them, since the view may outlive the instance
    void SetValue(std::uint16_t slot, BoundValue value);  // updates the widgets, not the view's member
    void Receive(std::uint16_t slot, const BoundValue& value);
    void Apply(const Dependent& dependent);
    void SetState(Node& node, State state, bool on);
    void ApplyStateRules(std::uint16_t owner);  // None applies all
    // Shows what a field is now: what the last fitting state rule says, or else the value that is bound to it, or else
    // its default, which may depend on the look.
    void ShowField(std::uint16_t node, std::uint8_t field);
    void ChooseLook(std::size_t variation, std::string_view look);
    void FillRows(Rows& rows, int count, const ListBase::Reader& read);

private:
    friend class Runtime;
    void ApplyText(const TextRow& row);
    FieldValue ValueOf(const FieldBinding& binding, const FieldValue& otherwise) const;
    void PassArguments(std::size_t inner);
    const FieldValue& ValueOfRule(const StateRule& rule) const;
};

}  // namespace canvas

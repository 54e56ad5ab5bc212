// A compiled template: the nodes of its widgets and the bindings that change them. Views are copies of it.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/canvas/language/lines.h"
#include "engine/canvas/language/substitution.h"
#include "engine/canvas/language/view_class.h"
#include "engine/canvas/tree/fields.h"
#include "engine/canvas/tree/node.h"
#include "engine/tween/animation.h"

namespace canvas {

struct Prototype;

constexpr std::uint16_t None = 0xFFFF;

// A literal or a placeholder of a text such as "{Found}/{Total}".
struct TextPiece {
    std::string Literal;  // the literal text, if Slot is None
    std::uint16_t Slot = None;
    Expression Value;
};

struct TextRow {
    std::uint16_t Node = 0;
    WrittenValue Value;
    std::vector<TextPiece> Pieces;  // empty for a constant text
    NodeText* Shared = nullptr;     // the constant text, shared by all views until they change theirs
};

// Binds a value to a node's field.
struct FieldBinding {
    std::uint16_t Slot = 0, Node = 0;
    std::uint8_t Field = 0;
    bool IsNegated = false, IsChoice = false;
    FieldValue Yes;
    std::optional<FieldValue> No = {};  // without it, the field has its default
    std::string Pattern = {};           // icon-*: the value is part of a picture's name
};

// A field's value while the Owner node is in certain states. The last matching rule wins; States 0 is the default.
struct StateRule {
    std::uint16_t Node = 0, Owner = 0;
    std::uint8_t Field = 0, States = 0;  // all of these states must be set
    bool IsNegated = false;              // if true, none of them may be set
    FieldValue Value;
    std::uint16_t Variation = None, ValueIndex = 0;  // if set, the value comes from this variation
};

// A widget whose look can change at runtime: the rules that differ, and their values for each look.
struct Variation {
    struct Choice {
        std::string Look;
        std::vector<FieldValue> Values;
    };
    std::uint16_t Node = 0, Slot = None;
    Expression Value;
    std::vector<std::uint16_t> Rules;
    std::vector<Choice> Choices;  // the first is the initial look
};

// The operation that a widget runs when it is used, written as -> Open SettingsScreen.
struct OperationCall {
    std::uint16_t Node = 0;
    std::string Operation, Argument;
    SourceLocation Location;
};

// The operations that every view has, unless its class has one of that name.
enum class BuiltInOperation : std::uint8_t { Close, Open, Show, Hide, Toggle, Play };
std::optional<BuiltInOperation> FindBuiltIn(std::string_view operation);

struct NamedNode {
    std::string Name;
    std::uint16_t Node = 0;
};

// A nested template with its own class, or the row template of a list.
struct InnerTemplate {
    struct Argument {
        std::string Name;
        WrittenValue Value;
        std::vector<TextPiece> Pieces;
    };
    std::uint16_t Node = 0;
    std::string Template;
    bool IsList = false;
    std::vector<Argument> Arguments;
    SourceLocation Location;
};

// The field that an "animate" track drives. Colours are animated by their theme numbers.
struct AnimatedField {
    std::uint8_t Field = 0;
    bool IsRelative = false;  // for theme motions: values are added to or multiplied with the widget's own
    float Step = 0;           // if above 0, the part's children are animated one by one with this delay
};
struct AnimationCall {
    float Seconds = 0;  // after the start
    OperationCall Call;
};
struct Animation : AnimationRecord<AnimatedField> {
    std::vector<AnimationCall> Calls;
};

// An entry of the prototype's Texts, Fields, Variations, Values or InnerTemplates that depends on the value in a slot.
struct Dependent {
    enum class Table : std::uint8_t { Text, Field, Variation, Value, InnerTemplate };
    std::uint16_t Slot = 0;
    Table Target = Table::Text;
    std::uint16_t Row = 0;
};

// Picks the rule that matches the current states. All of them are for one field, and the first is its default.
const StateRule& FittingRule(std::span<const StateRule> rules, const Node* nodes);

struct Prototype {
    std::string Name, Kind;
    SourceLocation Location;
    const ViewClass* Class = nullptr;

    std::vector<Node> Nodes;
    std::vector<SourceLocation> NodeLocations;  // each node's source line
    std::vector<std::string> Slots;             // the names of its values; those of the class come first, in its order
    std::vector<TextRow> Texts;
    std::vector<FieldBinding> Fields;   // by node and field
    std::vector<StateRule> StateRules;  // by node and field, the default first
    bool DependsOnOrientation = false;  // whether a rule is for landscape screens
    std::vector<Variation> Variations;
    std::vector<Dependent> Dependents;  // by slot
    std::vector<OperationCall> OperationCalls;
    std::vector<NamedNode> Names, Ids;
    std::vector<std::pair<std::uint16_t, std::string>> Pages;     // tabs and the names of their pages
    std::vector<std::pair<std::uint16_t, std::uint16_t>> Values;  // bars, switches, text fields and the slot they show
    std::vector<InnerTemplate> InnerTemplates;
    std::vector<Animation> Animations;

    void ApplyInitialStates();
    std::span<const FieldBinding> BindingsOf(std::uint16_t node, std::uint8_t field) const;
    std::span<const StateRule> RulesOf(std::uint16_t node, std::uint8_t field) const;
    int FindSlot(std::string_view name) const;
    int FindNode(std::string_view name) const;
    std::vector<std::string_view> NodeNames() const;  // for suggestions in errors
    std::vector<std::string_view> AnimationNames() const;
};

}  // namespace canvas

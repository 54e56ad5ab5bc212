/*
 * Evaluates a condition in three passes: Tokenize splits the text, ShuntingYard puts the tokens
 * into postfix order, and EvaluateRPN runs them over a stack of values. Precedence and parentheses
 * matter only in the second pass; the third simply applies each token to what the stack holds. A
 * failure in the second or third pass ends the evaluation, and the caller sees it as false. Both
 * sides of && and || are computed before the operator is applied, so an unknown name fails the
 * whole condition even where the other side would decide it.
 */
#include "services/publisher/expression_parser.h"

#include <algorithm>
#include <cctype>
#include <compare>
#include <optional>
#include <utility>
#include <vector>

#include "base/text/text.h"
#include "base/text/true_or_false.h"

namespace {

struct Token {
    enum class Kind { Number, String, Boolean, Variable, Operator, LeftParenthesis, RightParenthesis };
    Kind Type;
    std::string Value;
};
using Kind = Token::Kind;
using Tokens = std::vector<Token>;

struct OperatorRow {
    std::string_view Text;
    int Precedence = 0;  // a higher one binds tighter
};
constexpr OperatorRow OperatorRows[] = {{"||", 1}, {"&&", 2}, {"==", 3}, {"!=", 3}, {"<", 4},
                                        {">", 4},  {"<=", 4}, {">=", 4}, {"!", 5}};

// 0 for a text that is no operator.
int PrecedenceOf(std::string_view text) {
    const auto row = std::ranges::find(OperatorRows, text, &OperatorRow::Text);
    return row == std::end(OperatorRows) ? 0 : row->Precedence;
}

bool IsOperatorChar(char c) { return std::string_view("!&<=>|").find(c) != std::string_view::npos; }

// A comma between the digits of the whole part separates thousands.
std::optional<double> ParseNumber(std::string word) {
    const auto wholeEnd = std::ranges::find_if(word, [](char c) { return c == '.' || c == 'e' || c == 'E'; });
    // Only commas before the point or exponent are removed, so "1,000.5" becomes "1000.5". A word
    // that starts with a comma keeps them all.
    if (!word.starts_with(',')) word.erase(std::remove(word.begin(), wholeEnd, ','), wholeEnd);
    double number = 0;
    return FromText(word, number) ? std::optional(number) : std::nullopt;
}

// Classifies the word that was gathered so far, and empties it.
void AddToken(Tokens& tokens, std::string& word) {
    if (word.empty()) return;
    Kind type = Kind::Variable;
    // The match is exact, so "True" is taken for a variable name.
    if (word == "true" || word == "false") {
        type = Kind::Boolean;
    } else if (ParseNumber(word)) {
        type = Kind::Number;
    }
    tokens.push_back({type, std::exchange(word, {})});
}

Tokens Tokenize(std::string_view expression) {
    Tokens tokens;
    std::string word;
    bool isInQuotes = false;
    for (std::size_t i = 0; i < expression.size(); ++i) {
        const char c = expression[i];
        if (c == '"' && isInQuotes) {
            // The word still holds its opening quote, which is cut off here. For an empty text the
            // word is a lone quote: the first search finds nothing, the erase clears the word, and
            // the second erase then starts at 0.
            word.erase(0, word.find_first_not_of('"'));
            word.erase(word.find_last_not_of('"') + 1);
            tokens.push_back({Kind::String, std::exchange(word, {})});
            isInQuotes = false;
        } else if (c == '"' || isInQuotes) {
            word += c;
            isInQuotes = true;
        } else if (std::isspace(static_cast<unsigned char>(c))) {
            // isspace is undefined for negative values, which a plain char can have for bytes
            // beyond ASCII; hence the cast.
            AddToken(tokens, word);
        } else if (c == '(' || c == ')') {
            AddToken(tokens, word);
            tokens.push_back({c == '(' ? Kind::LeftParenthesis : Kind::RightParenthesis, {c}});
        } else if (IsOperatorChar(c)) {
            AddToken(tokens, word);
            tokens.push_back({Kind::Operator, {c}});
            // Two neighbouring operator characters always form one token. That makes ">=" whole,
            // but also turns "!!x" into the operator "!!", which ShuntingYard rejects. A minus is
            // no operator character, so "-1" stays one word and parses as a number.
            if (i + 1 < expression.size() && IsOperatorChar(expression[i + 1])) tokens.back().Value += expression[++i];
        } else {
            word += c;
        }
    }
    // Also takes the last word, which no space or operator has ended. A text whose quote is never
    // closed ends up here and is classified like any other word, with its quote still in front.
    AddToken(tokens, word);
    return tokens;
}

// Reorders the tokens into reverse Polish notation. Unmatched parentheses are tolerated; an unknown operator is not.
std::optional<Tokens> ShuntingYard(const Tokens& tokens) {
    Tokens output, stack;
    const auto moveOperators = [&](int leastPrecedence) {
        // A left parenthesis is not an operator, so it stops the loop and shields the operators
        // outside it.
        while (!stack.empty() && stack.back().Type == Kind::Operator &&
               PrecedenceOf(stack.back().Value) >= leastPrecedence) {
            output.push_back(stack.back());
            stack.pop_back();
        }
    };
    for (const Token& token : tokens) {
        if (token.Type == Kind::Operator) {
            const int precedence = PrecedenceOf(token.Value);
            if (precedence == 0) return std::nullopt;
            // Operators of equal precedence move too, which makes them group from the left. In
            // "!newSession && level > 3" the && (2) moves the ! (5) out, while the > (4) leaves
            // the && waiting, giving: newSession ! level 3 > &&.
            moveOperators(precedence);
            stack.push_back(token);
        } else if (token.Type == Kind::LeftParenthesis) {
            stack.push_back(token);
        } else if (token.Type == Kind::RightParenthesis) {
            // Every known operator has a precedence of at least 1, so 0 moves all of them back to
            // the left parenthesis. If there is none, the stack is empty afterwards and nothing is
            // left to pop.
            moveOperators(0);
            if (!stack.empty()) stack.pop_back();
        } else {
            output.push_back(token);
        }
    }
    // The top of the stack goes first. An unclosed left parenthesis lands in the output as well,
    // where Apply passes over it.
    output.insert(output.end(), stack.rbegin(), stack.rend());
    return output;
}

// Empty for a text other than "true" or "false".
std::optional<bool> ToBool(const ConditionValue& value) {
    if (const auto* flag = std::get_if<bool>(&value)) return *flag;
    if (const auto* number = std::get_if<double>(&value)) return *number != 0;
    const auto* text = std::get_if<std::string>(&value);
    // A missing value keeps this false, so "!missing" is true.
    bool parsed = false;
    if (text && !FromText(*text, parsed)) return std::nullopt;
    return parsed;
}

std::string AsText(const ConditionValue& value) {
    if (const auto* flag = std::get_if<bool>(&value)) return TrueOrFalse(*flag);
    if (const auto* number = std::get_if<double>(&value)) return ToText(*number);
    // The value must not be a missing one, for which std::get would throw; Compare returns before
    // that can happen.
    return std::get<std::string>(value);
}

// Values of different kinds compare as texts.
std::partial_ordering Compare(const ConditionValue& left, const ConditionValue& right) {
    const auto isMissing = [](const ConditionValue& value) { return std::holds_alternative<std::monostate>(value); };
    // The variant orders by index first, and std::monostate has index 0, so a missing value is
    // less than any other. A number against a text goes on to the text comparison, where 20 is
    // less than "3" because '2' comes before '3'.
    if (left.index() == right.index() || isMissing(left) || isMissing(right)) return left <=> right;
    return AsText(left) <=> AsText(right);
}

bool ApplyOperator(std::string_view op, const ConditionValue& left, const ConditionValue& right) {
    if (op == "&&") return ToBool(left) == true && ToBool(right) == true;
    // A left side that is no truth value makes the result false even if the right side is true:
    // with name holding "a b", "name || true" is false but "true || name" is true.
    if (op == "||") return ToBool(left) == true || (ToBool(left) == false && ToBool(right) == true);
    // Unlike the ordering below, equality never converts: the number 5 and the text "5" are
    // unequal.
    if (op == "==") return left == right;
    if (op == "!=") return left != right;
    const std::partial_ordering order = Compare(left, right);
    if (op == "<") return order < 0;
    if (op == ">") return order > 0;
    // Only >= is left here, because ShuntingYard lets no operator through that is not in
    // OperatorRows.
    return op == "<=" ? order <= 0 : order >= 0;
}

// Returns false if the token cannot be applied to the stack.
bool Apply(const Token& token, const ConditionContext& context, std::vector<ConditionValue>& stack) {
    if (token.Type == Kind::Number) {
        // Dereferenced unchecked, since AddToken gives this kind only to a word that ParseNumber
        // accepts.
        stack.emplace_back(*ParseNumber(token.Value));
    } else if (token.Type == Kind::String) {
        stack.emplace_back(token.Value);
    } else if (token.Type == Kind::Boolean) {
        stack.emplace_back(token.Value == "true");
    } else if (token.Type == Kind::Variable) {
        const auto found = context.find(token.Value);
        if (found == context.end()) return false;
        stack.push_back(found->second);
    } else if (token.Type == Kind::Operator && token.Value == "!") {
        const std::optional<bool> operand = stack.empty() ? std::nullopt : ToBool(stack.back());
        if (!operand) return false;
        stack.back() = !*operand;
    } else if (token.Type == Kind::Operator) {
        if (stack.size() < 2) return false;
        // The right operand was pushed last, so it comes off first. The result then overwrites the
        // left one in place.
        const ConditionValue right = std::move(stack.back());
        stack.pop_back();
        stack.back() = ApplyOperator(token.Value, stack.back(), right);
    }
    return true;
}

bool EvaluateRPN(const ConditionContext& context, const Tokens& queue) {
    std::vector<ConditionValue> stack;
    for (const Token& token : queue) {
        if (!Apply(token, context, stack)) return false;
    }
    // A well-formed condition leaves one value. "level level" leaves two and an empty text none,
    // and both count as false.
    return stack.size() == 1 && ToBool(stack.back()) == true;
}

}  // namespace

bool EvaluateExpression(const ConditionContext& context, std::string_view expression) {
    const std::optional<Tokens> queue = ShuntingYard(Tokenize(expression));
    return queue && EvaluateRPN(context, *queue);
}

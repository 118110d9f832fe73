/*
 * Compiles infix text into a flat list of steps in postfix order and runs that list on a small
 * stack of floats. Split cuts the text into tokens; the compiler walks them once, holding back
 * operators until their right operands are complete and calling itself for each parenthesis, with
 * one token position shared by all levels. Names become numbers during compiling, so evaluation
 * touches no text. Faulty text throws while compiling, before there is an Expression to evaluate.
 */
#include "scripting/expressions/Expression.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <stdexcept>

#include <fmt/core.h>

#include "engine/NumberText.h"

namespace
{

/// In rising order of how tightly they bind.
constexpr std::string_view Operators = "-+/*^%<>=.'#&|";
// Each level is a recursion of CompileGroup, so this bounds the call stack that a text can use:
// the 101st parenthesis open at once throws.
constexpr int MaximumNesting = 100;

float Apply(char operation, float a, float b)
{
    switch (operation) {
    case '-':
        return a - b;
    case '+':
        return a + b;
    case '/':
        return a / b;
    case '*':
        return a * b;
    case '^':
        return std::pow(a, b);
    case '%':
        return std::fmod(a, b);
    case '<':
        return a < b;
    case '>':
        return a > b;
    case '=':
        return a == b;
    case '.':
        return a != b;
    case '\'':
        return a <= b;
    case '#':
        return a >= b;
    case '&':
        return a == 1 && b == 1;
    // Of the characters in Operators only '|' has no case, so one added there without a case would
    // act as "||".
    default:
        return a == 1 || b == 1;
    }
}

bool IsLetter(char character)
{
    return (character >= 'a' && character <= 'z') || (character >= 'A' && character <= 'Z');
}

bool IsInName(char character)
{
    // Bytes of non-ASCII UTF-8 characters may continue a name but not begin one; the cast keeps
    // this true where plain char is unsigned.
    return IsLetter(character) || (character >= '0' && character <= '9') || character == '_' || static_cast<signed char>(character) < 0;
}

/// Empty if no name begins there.
std::string_view NameAt(std::string_view text, std::size_t begin)
{
    if (!IsLetter(text[begin]) && text[begin] != '`')
        return {};
    const std::size_t end = std::find_if_not(text.begin() + begin + 1, text.end(), IsInName) - text.begin();
    return end - begin > 1 ? text.substr(begin, end - begin) : std::string_view();
}

/// An operator or a parenthesis at the index, which moves behind it; 0 if there is none. Spaces may part a pair.
char TakeOperator(std::string_view text, std::size_t& index)
{
    const std::size_t next = text.find_first_not_of(' ', index + 1);
    if (next != text.npos) {
        // Pairs are tried before single characters, or ">=" would be read as ">" followed by "=".
        constexpr std::pair<std::string_view, char> pairs[] = {{"<=", '\''}, {">=", '#'}, {"&&", '&'},
                                                               {"||", '|'},  {"==", '='}, {"!=", '.'}};
        for (const auto& [written, operation] : pairs)
            if (text[index] == written[0] && text[next] == written[1]) {
                index = next + 1;
                return operation;
            }
    }
    const char character = text[index];
    return character == '(' || character == ')' || Operators.find(character) != Operators.npos ? ++index, character : '\0';
}

struct Token {
    char operation = 0;    ///< 0 for an operand
    std::string_view name; ///< An operand that begins with a name is that variable, whatever follows.
    std::string number;
};

std::vector<Token> Split(std::string_view text)
{
    std::vector<Token> tokens;
    bool inOperand = false;
    for (std::size_t i = 0; i < text.size();) {
        if (text[i] == ' ') {
            ++i;
            continue;
        }
        if (const char operation = TakeOperator(text, i)) {
            tokens.push_back({operation, {}, {}});
            inOperand = false;
            continue;
        }
        if (!inOperand)
            tokens.emplace_back();
        const std::string_view name = NameAt(text, i);
        // Tabs and line breaks alone don't settle what the operand is, so a name may still follow
        // them. After "12" a name such as "ab" throws.
        if (tokens.back().number.find_first_not_of("\t\r\n") == std::string::npos)
            tokens.back().name = name;
        else if (!name.empty() && tokens.back().name.empty())
            throw std::invalid_argument(fmt::format("Not a number: '{}{}'", tokens.back().number, name));
        // Of a name only the first character is added. It marks the operand as begun, so that what
        // follows can't replace the name: "kills 10" stays the variable kills.
        tokens.back().number += text[i];
        i += std::max<std::size_t>(name.size(), 1);
        inOperand = true;
    }
    return tokens;
}

} // namespace

class ExpressionCompiler
{
public:
    ExpressionCompiler(std::string_view text, ExpressionVariables& variables, Expression::Targets* targets)
        : tokens(Split(text)), variables(variables), targets(targets)
    {
    }

    Expression Compile()
    {
        Expression expression = CompileGroup();
        if (next < tokens.size())
            ThrowMismatch();
        return expression;
    }

private:
    using Step = Expression::Step;

    /// Up to the parenthesis that closes the group, or to the end.
    Expression CompileGroup()
    {
        std::vector<Step> steps;
        std::vector<std::size_t> operands; // Where the steps of each waiting operand begin.
        std::string operators;
        const auto apply = [&] {
            if (operands.size() < 2)
                throw std::invalid_argument("An operand is missing");
            // The right operand's entry goes; the left one's start now covers both operands and
            // their operator.
            operands.pop_back();
            AddOperator(steps, operators.back());
            operators.pop_back();
        };

        std::string_view compared;
        for (; next < tokens.size() && tokens[next].operation != ')'; ++next) {
            const Token& token = tokens[next];
            // Waiting operators that bind tighter are applied first: in "2*3+4" the "+" makes "*"
            // run. In "10-4+3" the "-" keeps waiting, so 4+3 comes first and the result is 3.
            if (token.operation != 0 && token.operation != '(') {
                // Whether "&&" groups to the left or to the right makes no difference, and this way it often needs no step of its own.
                while (!operators.empty() && (Operators.find(token.operation) < Operators.find(operators.back()) ||
                                              (token.operation == '&' && operators.back() == '&')))
                    apply();
                operators += token.operation;
                continue;
            }
            const Expression operand = token.operation == '(' ? CompileParentheses() : CompileOperand(token);
            operands.push_back(steps.size());
            steps.insert(steps.end(), operand.steps.begin(), operand.steps.end());
            // The kind of operator isn't checked, and a group counts because its token has no
            // name. A name on the right isn't recorded: "kills>=goal" yields no target.
            if (targets && !compared.empty() && token.name.empty())
                targets->emplace_back(compared, operand);
            compared = token.name;
        }
        while (!operators.empty())
            apply();
        if (operands.empty())
            throw std::invalid_argument("An operand is missing");
        steps.erase(steps.begin(), steps.begin() + operands.back()); // Of operands without an operator the last one counts.
        return Finish(std::move(steps));
    }

    Expression CompileParentheses()
    {
        if (++nesting > MaximumNesting)
            throw std::invalid_argument("Too many parentheses within each other");
        // Steps over the "(". CompileGroup then leaves next on the ")", which the loop of the
        // outer group skips.
        ++next;
        Expression group = CompileGroup();
        if (next == tokens.size())
            ThrowMismatch();
        --nesting;
        return group;
    }

    Expression CompileOperand(const Token& token)
    {
        if (!token.name.empty())
            return Finish({{Expression::pushVariable, 0, variables.NumberOf(token.name)}});
        if (const auto number = FromText<float>(token.number))
            return Finish({{Expression::pushNumber, *number}});
        throw std::invalid_argument(fmt::format("Not a number: '{}'", token.number));
    }

    static void AddOperator(std::vector<Step>& steps, char operation)
    {
        Step& left = steps[steps.size() - 2];
        // A pushed number at the end is the whole right operand, so the step before it ends the
        // left one. If that pushes a variable, both fold into it: "kills>=10" becomes a single
        // step.
        if (left.operation == Expression::pushVariable && steps.back().operation == Expression::pushNumber) {
            left = {operation, steps.back().number, left.variable, true};
            steps.pop_back();
        } else if (operation == '&' && steps.back().hasOperands && !steps.back().isJoined) {
            // An unjoined step with its own operands is the whole right side, so it can do the
            // "&&" itself. In "a1&&(b1>1&&c1>2)" the last step is already joined to b1>1, and the
            // outer "&&" needs its own step.
            steps.back().isJoined = true;
        } else {
            steps.push_back({operation});
        }
    }

    // Inner groups get their depth too, since a group may be kept in targets and evaluated alone.
    static Expression Finish(std::vector<Step> steps)
    {
        Expression expression;
        std::size_t waiting = 0;
        for (const Step& step : steps) {
            const bool pushes = step.hasOperands || step.operation == Expression::pushNumber || step.operation == Expression::pushVariable;
            // A joined step merges into the operand below it and takes no slot; an operator step
            // takes two and leaves one. "1+2*3" needs depth 3, "kills>=10&&wins>=3" only 1.
            waiting += step.isJoined ? 0 : pushes ? 1 : -1;
            expression.depth = std::max(expression.depth, waiting);
        }
        expression.steps = std::move(steps);
        return expression;
    }

    [[noreturn]] static void ThrowMismatch() { throw std::invalid_argument("Mis-matched parentheses in expression"); }

    // The names in the tokens point into the text given to the constructor, which must outlive the
    // compiler.
    const std::vector<Token> tokens;
    ExpressionVariables& variables;
    Expression::Targets* targets;
    std::size_t next = 0;
    int nesting = 0;
};

Expression Expression::Compile(std::string_view text, ExpressionVariables& variables, Targets* targets)
{
    // If this throws, targets may already hold entries and variables may have numbered some names.
    return ExpressionCompiler(text, variables, targets).Compile();
}

float Expression::Evaluate(ExpressionVariables& variables) const
{
    std::array<float, 32> few;
    std::vector<float> many(depth > few.size() ? depth : 0);
    float* const operands = many.empty() ? few.data() : many.data();
    std::size_t count = 0;
    for (const Step& step : steps) {
        if (step.hasOperands) {
            const float result = Apply(step.operation, variables.ValueOf(step.variable), step.number);
            if (step.isJoined)
                operands[count - 1] = Apply('&', operands[count - 1], result);
            else
                operands[count++] = result;
        } else if (step.operation == pushNumber) {
            operands[count++] = step.number;
        } else if (step.operation == pushVariable) {
            operands[count++] = variables.ValueOf(step.variable);
        } else {
            --count;
            // After the decrement, count is the index of the right operand, and the result
            // replaces the left one. Both sides have been evaluated by then: "&&" and "||" don't
            // cut evaluation short.
            operands[count - 1] = Apply(step.operation, operands[count - 1], operands[count]);
        }
    }
    return count == 0 ? 0 : operands[0];
}

std::vector<std::string> Expression::NamesIn(std::string_view text)
{
    std::vector<std::string> names;
    for (std::size_t i = 0; i < text.size();) {
        // Scans the raw text without Split, so the text need not be valid: "12ab" gives "ab" here
        // but throws in Compile.
        const std::string_view name = NameAt(text, i);
        if (!name.empty())
            names.emplace_back(name);
        i += std::max<std::size_t>(name.size(), 1);
    }
    return names;
}

// Expression.h: the infix expressions of the game's data, compiled once and evaluated often.
//
// All arithmetic is in floats; truth is 1 and 0. From loose to tight, with what a lone character also stands for:
//   -  +  /  *  ^  %  <  >  ==(=)  !=(.)  <=(')  >=(#)  &&(&)  ||(|)
// So a comparison binds tighter than arithmetic, and "+" tighter than "-". Operators of one kind group to the right: 8-4-2 is 6.
// "&&" and "||" take exactly 1 for true. There is neither a minus sign nor a decimal point, and spaces mean nothing: "1 0" is 10.
#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

/// Gives the names in expressions their values.
class ExpressionVariables
{
public:
    /// The number by which ValueOf knows the name. Asked while compiling.
    virtual int NumberOf(std::string_view name) = 0;
    virtual float ValueOf(int number) = 0;

protected:
    ~ExpressionVariables() = default;
};

class Expression
{
public:
    /// What names are compared with: an operator and then a number or a group follow them.
    using Targets = std::vector<std::pair<std::string, Expression>>;

    /// Throws std::invalid_argument for a text that can't be evaluated.
    static Expression Compile(std::string_view text, ExpressionVariables& variables, Targets* targets = nullptr);
    /// It is always 0.
    Expression() = default;

    /// The variables must be those with which the expression was compiled.
    float Evaluate(ExpressionVariables& variables) const;

    /// A name is two or more letters, digits and underscores, and begins with a letter or a backtick.
    static std::vector<std::string> NamesIn(std::string_view text);

private:
    friend class ExpressionCompiler;

    struct Step {
        char operation; ///< an operator in its form of one character, or one of the two below
        float number = 0;
        int variable = 0;
        bool hasOperands = false; ///< The operator stands between this variable and this number, as in most criteria,
        bool isJoined = false;    ///< and "&&" joins the result to the operand before it.
    };
    static constexpr char pushNumber = 'n', pushVariable = 'v';

    std::vector<Step> steps; ///< operands come before their operator
    std::size_t depth = 0;   ///< how many operands wait at most
};

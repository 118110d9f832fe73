/*
 * Turns stored script lines into text for people. DescribeLine puts a line together from its
 * opcode and operands, and DescribeOperand calls itself, partly through DescribeList, for operands
 * that hold others. SymbolOf decides between the two forms of a line, and Calculate uses it for
 * its error messages.
 */
#include "scripting/miniscript/ScriptProgram.h"

#include "core/EnumHelper.h"
#include "scripting/miniscript/ScriptOperations.h"

namespace
{

// In the order of ScriptOpcode from Add to Or; SymbolOf finds them by place.
constexpr std::string_view Symbols[] = {"+", "-", "*", "/", "%", "^", "==", "!=", ">", ">=", "<", "<=", "isa", "and", "or"};

std::string DescribeList(const std::vector<ScriptOperand>& operands)
{
    std::string text;
    for (const ScriptOperand& operand : operands)
        text += (text.empty() ? "" : ", ") + DescribeOperand(operand);
    return text;
}

} // namespace

std::string_view SymbolOf(ScriptOpcode opcode)
{
    // For opcodes before Add the unsigned difference wraps round to a huge number, so one test
    // covers both ends. Copy gives 18 - 3 = 15, just past the last symbol.
    const std::size_t place = static_cast<std::size_t>(opcode) - static_cast<std::size_t>(ScriptOpcode::Add);
    return place < std::size(Symbols) ? Symbols[place] : std::string_view();
}

std::string DescribeOperand(const ScriptOperand& operand)
{
    switch (operand.type) {
    case ValueTypes::ValNumber:
        return ScriptNumberText(operand.number);
    case ValueTypes::ValTemp:
        return "_" + ScriptNumberText(operand.number);
    case ValueTypes::ValString:
    case ValueTypes::ValEString:
        return '"' + operand.text + '"';
    case ValueTypes::ValVar:
        return operand.text;
    case ValueTypes::ValList:
        return "[" + DescribeList(operand.elements) + "]";
    case ValueTypes::ValSeqElem:
        return fmt::format("{}[{}]", DescribeOperand(operand.elements.at(0)), DescribeOperand(operand.elements.at(1)));
    case ValueTypes::ValFunction:
        return fmt::format("a function of {} lines", operand.routine->lines.size());
    default:
        return "null";
    }
}

std::string DescribeLine(const ScriptLine& line)
{
    const std::string_view symbol = SymbolOf(line.opcode);
    std::string text = line.result.IsEmpty() ? "" : DescribeOperand(line.result) + " = ";
    // Operators stand between their operands, as in _1 = x + 2; other lines begin with the
    // opcode's name and leave out empty operands.
    if (!symbol.empty())
        return text + fmt::format("{} {} {}", DescribeOperand(line.a), symbol, DescribeOperand(line.b));
    text += EnumHelper::EnumName(line.opcode);
    for (const ScriptOperand* operand : {&line.a, &line.b})
        if (!operand->IsEmpty())
            text += " " + DescribeOperand(*operand);
    return text;
}

// ScriptProgram.h: a script as it is stored: lines of one operation each, with a result and at most two operands.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

/// The numbers are those in the files.
enum class ScriptOpcode : std::uint8_t {
    None = 0,
    Assign = 1,
    AssignImplicit = 2, ///< the value of a statement that does nothing with it
    Add = 3,
    Subtract = 4,
    Multiply = 5,
    Divide = 6,
    Modulo = 7,
    Power = 8,
    Equal = 9,
    NotEqual = 10,
    Greater = 11,
    GreaterOrEqual = 12,
    Less = 13,
    LessOrEqual = 14,
    IsA = 15,
    And = 16,
    Or = 17,
    Copy = 18,
    Not = 19,
    Jump = 20, ///< to line A
    JumpIfTrue = 21,
    JumpIfWhollyTrue = 22,
    JumpIfFalse = 23,
    PushArgument = 24,
    Call = 25,          ///< A with the last B arguments. What is no function gives itself when there are none.
    CallIntrinsic = 26, ///< number A; its arguments are the variables named like its parameters
    Return = 27,
    Element = 28,
    ElementForIteration = 29, ///< of a map: its entry number B as a map with "key" and "value"
    Length = 30,
    LastStored = Length,

    // Only in ScriptCode
    SetElement, ///< element B of A = the result operand
    CallMethod, ///< element B of A, which gets A as "self"
    CallSuper,  ///< the same, but "self" stays what it is
    MakeList,
    MakeFunction,
    Locals,
    Globals,
    Outer,
    CallForLoop, ///< as Call, for a result that is only counted and walked through
    NextInLoop,  ///< does at once what the next five instructions do, as long as a list has one more element
};

/// The kinds of operands, with their numbers in the files.
enum class ValueTypes : std::int32_t {
    ValEmpty = 0,
    ValUnknown = 1,
    ValNumber = 2,
    ValString = 3,
    ValEString = 4, ///< a string in its enciphered form
    ValList = 5,
    ValMap = 6,
    ValFunction = 7,
    ValVar = 8,
    ValTemp = 9,
    ValSeqElem = 10,
};

struct ScriptRoutine;

struct ScriptOperand {
    ValueTypes type = ValueTypes::ValEmpty;
    double number = 0;                            ///< also of a temporary
    std::string text;                             ///< of a string, or a variable's name
    std::vector<ScriptOperand> elements;          ///< of a list; or a sequence and the index into it
    std::shared_ptr<const ScriptRoutine> routine; ///< of a function

    bool IsEmpty() const { return type == ValueTypes::ValEmpty; }
};

struct ScriptLine {
    ScriptOpcode opcode = ScriptOpcode::None;
    ScriptOperand result, a, b;
    std::int32_t sourceLine = 0;
};

/// A function, or the top level of a script.
struct ScriptRoutine {
    struct Parameter {
        std::string name;
        ScriptOperand defaultValue;
    };
    std::vector<Parameter> parameters;
    std::vector<ScriptLine> lines;
};

/// "+", "isa" and so on; empty for what is no operator.
std::string_view SymbolOf(ScriptOpcode opcode);

// For people.
std::string DescribeOperand(const ScriptOperand& operand);
std::string DescribeLine(const ScriptLine& line);

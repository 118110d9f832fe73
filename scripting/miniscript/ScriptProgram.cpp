#include "scripting/miniscript/ScriptProgram.h"

std::string_view NameOf(ScriptOpcode opcode)
{
    constexpr std::string_view names[] = {"nothing",
                                          "=",
                                          "implicit",
                                          "+",
                                          "-",
                                          "*",
                                          "/",
                                          "%",
                                          "^",
                                          "==",
                                          "!=",
                                          ">",
                                          ">=",
                                          "<",
                                          "<=",
                                          "isa",
                                          "and",
                                          "or",
                                          "copy",
                                          "not",
                                          "goto",
                                          "goto if",
                                          "goto if wholly",
                                          "goto if not",
                                          "push",
                                          "call",
                                          "intrinsic",
                                          "return",
                                          "element",
                                          "iterate",
                                          "length"};
    return opcode <= ScriptOpcode::LastStored ? names[static_cast<int>(opcode)] : "?";
}

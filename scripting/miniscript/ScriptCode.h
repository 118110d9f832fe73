// ScriptCode.h: the stored form of a script made ready to run.
#pragma once

#include <memory>
#include <vector>

#include "scripting/miniscript/ScriptObjects.h"
#include "scripting/miniscript/ScriptProgram.h"

/// Where an instruction finds an operand.
struct ScriptPlace {
    enum Area : std::uint32_t { Variables, Temporaries, Constants };

    Area area : 2 = Temporaries;
    std::uint32_t index : 30 = 0; ///< counted in values

    bool operator==(const ScriptPlace&) const = default;
};

struct ScriptInstruction {
    ScriptOpcode opcode = ScriptOpcode::None;
    ScriptPlace result, a, b;
    std::uint32_t number = 0; ///< where to jump, how many arguments or elements, which intrinsic or function
};

/// One function of the script, or its top level. The script's heap owns the constants.
struct ScriptCode {
    /// Throws ScriptError for lines that can't be run.
    static std::unique_ptr<ScriptCode> Load(const ScriptRoutine& routine, ScriptHeap& heap);

    void Mark(ScriptHeap& heap) const;

    std::vector<ScriptInstruction> instructions;
    std::vector<std::int32_t> sourceLines; ///< of each instruction
    std::vector<ScriptValue> constants;
    std::uint32_t temporaries = 0;
    std::vector<ScriptValue> defaults; ///< of the parameters, which are the first variables
    ScriptMap* variables = nullptr;    ///< their names alone, from which the variables of each call are made
    bool seesOutside = false;          ///< whether the variables around its definition matter to it
    std::vector<std::unique_ptr<ScriptCode>> functions;
};

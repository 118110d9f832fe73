// Interpreter.h: runs one MiniScript program in slices of time. Whatever the program holds, a slice comes to its end.
#pragma once

#include <chrono>
#include <memory>
#include <string>
#include <vector>

#include "core/Rand.h"
#include "engine/Callback.h"
#include "scripting/miniscript/Intrinsic.h"
#include "scripting/miniscript/ScriptCode.h"
#include "scripting/miniscript/ScriptElements.h"

/// A program that breaks one of them ends with an error.
struct ScriptLimits {
    std::size_t memory = 32 << 20;   ///< in bytes
    std::size_t steps = 100'000'000; ///< passes of loops and calls, without a wait between them
    std::size_t depth = 10'000;      ///< of calls within each other
    std::size_t errors = 100;
    /// Of work without a wait: long texts may make each step a slow one. In frames it takes longer, as each gives a script little time.
    double seconds = 5;
};

class Interpreter
{
public:
    /// Loads the program; it runs from its first line. Throws ScriptError if it is malformed.
    explicit Interpreter(const ScriptRoutine& program, ScriptLimits limits = {});
    Interpreter(const Interpreter&) = delete;
    Interpreter& operator=(const Interpreter&) = delete;

    using Output = Callback<void(const std::string& text)>;
    Output standardOutput; ///< what the program prints
    Output implicitOutput; ///< the value of its last statement, if that did nothing with it
    Output errorOutput;    ///< An error ends the function in which it happened, and its caller goes on.
    int tasks = 0;         ///< that run the program, for MiniScriptManager

    /// Returns when the program has ended, has yielded or has used up the time, which may take a single instruction more. With
    /// returnEarly also when an intrinsic function isn't finished; else that one is asked until the time is up.
    /// What an intrinsic function throws, other than ScriptError, ends the program and is thrown on. Within such a function it does
    /// nothing.
    void RunUntilDone(double seconds = 60, bool returnEarly = true);
    bool IsRunning() const { return !frames.empty() && !isStopped; }
    void Stop() { isStopped = true; }
    /// Begins again at the first line. Global variables stay. Throws std::logic_error within an intrinsic function.
    void Restart();

    void SetGlobal(std::string_view name, const ScriptScalar& value) { globals->Set(heap.Constant(name), MakeValue(value)); }

    // ---- For intrinsic functions. Values and objects are only valid during their call.

    /// The variable as the calling code sees it; unset if there is none.
    ScriptValue FindVariable(std::string_view name);
    ScriptMap& GetGlobals() { return *globals; }
    ScriptElements& GetElements() { return elements; }
    Rand::RandClass& GetRandom() { return random; }
    /// Ends the slice of time after this call.
    void Yield()
    {
        hasYielded = true;
        steps = 0;
        worked = {};
    }

private:
    friend class IntrinsicCall;

    /// A call that is running.
    struct Frame {
        const ScriptCode* code;
        ScriptMap* variables;
        std::size_t temporaries; ///< where they begin in the stack; behind them are the arguments of the next call
        std::size_t next = 0;    ///< instruction
        ScriptValue partialResult = ScriptValue::Unset();
    };
    // Running
    const ScriptInstruction& RunSimpleInstructions();
    void Execute(const ScriptInstruction& instruction);
    void HandleError(const ScriptError& error);
    void Collect();
    bool IsTimeUp(std::chrono::steady_clock::time_point end);

    // Operands
    static ScriptValue* FirstVariable(const Frame& frame);
    ScriptValue& At(ScriptPlace place);
    ScriptValue Read(ScriptPlace place);
    ScriptValue FindOutside(const ScriptMap& variables, ScriptValue name) const;
    ScriptValue MakeValue(const ScriptScalar& scalar);

    // Calls. What has no function in it gives itself when it is called.
    void Call(const ScriptInstruction& instruction, ScriptValue callee, ScriptValue self = ScriptValue::Unset(), ScriptValue super = {});
    void CallMethod(const ScriptInstruction& instruction);
    void CallIntrinsic(const ScriptInstruction& instruction);
    void Answer(const ScriptInstruction& instruction, const Intrinsic& intrinsic, std::size_t pushed);
    void Enter(const ScriptFunction& function, ScriptValue self, ScriptValue super);
    void Leave(ScriptValue result);
    std::span<const ScriptValue> LastPushed(std::size_t count) const;
    ScriptValue MakeList(std::size_t count);

    const ScriptLimits limits;
    ScriptHeap heap;
    const Intrinsic::List allIntrinsics = Intrinsic::All();
    ScriptMap* intrinsics; ///< by name
    ScriptElements elements{heap};
    std::unique_ptr<ScriptCode> code;
    ScriptMap* globals;

    std::pmr::vector<ScriptValue> stack{&heap};
    std::vector<Frame> frames;
    Rand::RandClass random{Rand::Unrepeatable().Random64()};
    TaskHandle awaited;                 ///< by the intrinsic function that isn't finished
    std::vector<ScriptValue> arguments; ///< of the call that is being made, with defaults
    ScriptValue implicitResult;
    bool isInSlice = false, isWaiting = false, hasYielded = false, isStopped = false;
    std::int64_t stepsToClock = 0, bytesToClock = 0; ///< until the time is looked at again
    std::size_t steps = 0, errors = 0;
    std::chrono::steady_clock::duration worked{}; ///< since the last wait
    std::chrono::steady_clock::time_point lastLook;
};

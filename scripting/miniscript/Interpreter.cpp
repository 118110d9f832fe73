/*
 * Runs a loaded program by alternating between two engines: a tight loop that handles numbers and
 * list elements directly, and a general switch that takes the one instruction the loop couldn't
 * finish. Both work on the last frame, whose next already points behind the instruction in hand;
 * calls, waits and error lines rely on that. All frames share one stack, where each has its
 * temporaries and, behind them, the arguments pushed for its next call. A ScriptError unwinds one
 * frame, while limits stop the program. Counters of steps and bytes decide when to look at the
 * clock, and garbage is collected only between instructions.
 */
#include "scripting/miniscript/Interpreter.h"

#include <cmath>

#include <fmt/core.h>

#include "scripting/miniscript/ScriptOperations.h"

namespace
{

/// Looking at the clock takes as long as a few steps.
constexpr std::int64_t StepsBetweenLooks = 1000;
/// Most instructions take no time, but one may walk through all of the script's data: so many bytes in all between two looks.
constexpr std::int64_t BytesBetweenLooks = 16 << 20;
/// How much work with the script's data counts as a step, in the heap's units.
constexpr std::size_t WorkInStep = 16;

/// Is true while it lives.
class FlagWhile
{
public:
    explicit FlagWhile(bool& reference) : flag(reference) { flag = true; }
    // Runs on exceptions too, so a slice that throws doesn't leave the interpreter locked.
    ~FlagWhile() { flag = false; }
    FlagWhile(const FlagWhile&) = delete;

private:
    bool& flag;
};

bool IsJumpMade(ScriptOpcode opcode, ScriptValue condition)
{
    switch (opcode) {
    case ScriptOpcode::JumpIfTrue:
        return IsTrue(condition);
    case ScriptOpcode::JumpIfWhollyTrue:
        // Truth gives a number, and only exactly 1 passes here: a Truth of 0.5 goes on to the next
        // instruction.
        return Truth(condition) == 1;
    case ScriptOpcode::JumpIfFalse:
        return !IsTrue(condition);
    default:
        return true;
    }
}

/// Unset for what is no list, or no index from its beginning.
ScriptValue ElementOfList(ScriptValue container, ScriptValue index)
{
    const auto* const list = container.As<ScriptList>();
    // Written as a negated range so that NaN, for which both comparisons are false, is refused as
    // well.
    if (!list || !index.IsNumber() || !(index.AsNumber() >= 0 && index.AsNumber() < list->GetLength()))
        return ScriptValue::Unset();
    // The fraction is cut off: index 2.7 gives element 2.
    return list->At(static_cast<std::size_t>(static_cast<std::int64_t>(index.AsNumber())));
}

/// Whether the value before the point in "value.function" is the first argument.
bool TakesSelf(const ScriptFunction& function)
{
    // The constructor makes one default for each parameter, so defaults that aren't empty prove
    // that parameters[0] exists.
    if (function.intrinsic)
        return !function.defaults.empty() && function.intrinsic->parameters[0].name == "self";
    return !function.code->defaults.empty() && function.code->variables->entries[0].key.As<ScriptString>()->text == "self";
}

} // namespace

// Members are initialised in the order of their declaration: the heap comes before the objects
// made in it, and the code before globals, which is laid out from the code's variables.
Interpreter::Interpreter(const ScriptRoutine& program, ScriptLimits limits)
    : limits(limits), heap(limits.memory), intrinsics(heap.New<ScriptMap>(heap)), code(ScriptCode::Load(program, heap)),
      globals(heap.New<ScriptMap>(heap, *code->variables, nullptr))
{
    for (const auto& intrinsic : allIntrinsics) {
        // A number whose function nobody registered has a null entry, which must stay in the list
        // to keep later numbers in place.
        if (!intrinsic)
            continue;
        std::vector<ScriptValue> defaults;
        // Defaults are made anew for each interpreter, because texts among them live in its own
        // heap.
        for (const Intrinsic::Parameter& parameter : intrinsic->parameters)
            defaults.push_back(MakeValue(parameter.defaultValue));
        const ScriptValue name = heap.Constant(intrinsic->name), function = heap.New<ScriptFunction>(*intrinsic, std::move(defaults));
        intrinsics->Set(name, function);
        for (const ScriptType type : intrinsic->methodOf)
            elements.TypeMap(type).Set(name, function);
    }
    Restart();
}

// ---- Running

void Interpreter::Restart()
{
    // The running slice still works with the frames and the stack that would be replaced here.
    if (isInSlice)
        throw std::logic_error("A script can't restart itself.");
    stack.assign(code->temporaries, ScriptValue());
    // The outermost frame uses the globals themselves as its variables, which is why they outlast
    // a restart. A call that was waiting is forgotten, as its partial result went with the old
    // frame.
    frames.assign(1, {code.get(), globals, 0});
    implicitResult = {};
    isStopped = false;
    steps = errors = 0;
    worked = {};
}

void Interpreter::RunUntilDone(double seconds, bool returnEarly)
{
    // An intrinsic function that calls this gets here in the middle of a call, when the frame and
    // the argument list are in use.
    if (isInSlice)
        return;
    const FlagWhile slice(isInSlice);
    // The clock starts afresh with each slice, so the time between slices doesn't count as the
    // script's work.
    lastLook = std::chrono::steady_clock::now();
    const auto end = lastLook + std::chrono::duration_cast<std::chrono::nanoseconds>(std::chrono::duration<double>(seconds));
    stepsToClock = StepsBetweenLooks;
    bytesToClock = BytesBetweenLooks;
    hasYielded = isWaiting = false;
    while (IsRunning() && !hasYielded && !(isWaiting && returnEarly)) {
        // Without returnEarly a waiting call comes round again here: Answer has set the frame back
        // to the same instruction, which is asked until it is finished or the time is up.
        isWaiting = false;
        const ScriptInstruction& instruction = RunSimpleInstructions();
        try {
            // The instruction may be a jump that has been made already. Making it again does no
            // harm, since its condition and its target are the same.
            Execute(instruction);
            // Between two instructions whatever is still needed can be reached from the roots in
            // Collect. Within one, values may be held only by local variables or by arguments,
            // which isn't marked.
            if (IsRunning() && heap.IsCollectionDue())
                Collect();
        } catch (const ScriptError& error) {
            HandleError(error);
        } catch (...) {
            Stop();
            throw;
        }
        // An instruction that did 160 units of work counts as 1 + 160 / 16 = 11 steps.
        stepsToClock -= 1 + heap.TakeWork() / WorkInStep;
        // The whole heap is charged, as if the instruction had walked through it. With 1 MiB in
        // use, the 16 MiB are gone after 16 such instructions; with little in use, the steps run
        // out first.
        bytesToClock -= static_cast<std::int64_t>(heap.GetUsed());
        if ((stepsToClock <= 0 || bytesToClock <= 0) && IsTimeUp(end))
            return;
    }
}

bool Interpreter::IsTimeUp(std::chrono::steady_clock::time_point end)
{
    // What is left may be negative after a heavy instruction: with -5 left, 1005 steps were taken.
    // If the bytes ran out first with 984 left, it were 16.
    steps += static_cast<std::size_t>(StepsBetweenLooks - stepsToClock);
    stepsToClock = StepsBetweenLooks;
    bytesToClock = BytesBetweenLooks;
    const auto now = std::chrono::steady_clock::now();
    worked += now - std::exchange(lastLook, now);
    // The program may just have ended, and then there is no frame in which HandleError could find
    // a line.
    if ((steps > limits.steps || worked > std::chrono::duration<double>(limits.seconds)) && IsRunning())
        HandleError(ScriptLimitError("The script runs too long without a wait"));
    return now >= end;
}

/// Most instructions work on numbers, and this is all it takes for them. Returns the first that needs more, or a jump that has been
/// made when it is time to look at the clock.
const ScriptInstruction& Interpreter::RunSimpleInstructions()
{
    // These pointers are taken once for the whole loop. That holds because nothing in it enters or
    // leaves a frame, resizes the stack or adds a variable; an instruction that does so belongs in
    // Execute.
    Frame& frame = frames.back();
    const ScriptInstruction* const first = frame.code->instructions.data();
    const ScriptInstruction* next = first + frame.next;
    ScriptValue* const variables = FirstVariable(frame);
    ScriptValue* const temporaries = stack.data() + frame.temporaries;
    // Indexed by the area of a place, so the order must match the numbers of the areas. Constants
    // are missing from resultAreas, as no result may go there.
    const ScriptValue* const areas[] = {variables, temporaries, frame.code->constants.data()};
    ScriptValue* const resultAreas[] = {variables, temporaries};
    std::int64_t stepsLeft = stepsToClock;

    // Gives the bare slot. A variable that is unset here isn't a number, so its instruction goes
    // on to Execute, where Read searches the outer scopes.
    const auto read = [&](ScriptPlace place) { return areas[place.area][place.index]; };
    const auto set = [&](ScriptPlace place, ScriptValue value) { resultAreas[place.area][place.index] = value; };
    const auto setResult = [&](ScriptValue value) { set(next[-1].result, value); };
    // Stores nothing unless both operands are numbers, so that Execute can do the instruction from
    // the start. The current instruction is next[-1], because next has moved on already.
    const auto calculate = [&](auto operation) {
        const ScriptValue a = read(next[-1].a), b = read(next[-1].b);
        if (!a.IsNumber() || !b.IsNumber())
            return false;
        setResult(operation(a.AsNumber(), b.AsNumber()));
        return true;
    };
    // Mostly a jump follows that depends on nothing else, and is made at once.
    const auto compare = [&](auto operation) {
        const ScriptValue a = read(next[-1].a), b = read(next[-1].b);
        if (!a.IsNumber() || !b.IsNumber())
            return false;
        const bool isTrue = operation(a.AsNumber(), b.AsNumber());
        setResult(isTrue ? 1 : 0);
        // At least one step must remain after the jump, since this path can't return to look at
        // the clock. With a single step left, the jump is run as an instruction of its own, which
        // can.
        if (next->opcode == ScriptOpcode::JumpIfFalse && next->a == next[-1].result && stepsLeft > 1) {
            // Only a jump that is made costs a step. Straight code is free, as it ends by itself.
            stepsLeft -= !isTrue;
            next = isTrue ? next + 1 : first + next->number;
        }
        return true;
    };
    for (;;) {
        const ScriptInstruction& instruction = *next++;
        ScriptValue value;
        bool isDone = false;
        switch (instruction.opcode) {
        case ScriptOpcode::Add:
            isDone = calculate(std::plus());
            break;
        case ScriptOpcode::Subtract:
            isDone = calculate(std::minus());
            break;
        case ScriptOpcode::Multiply:
            isDone = calculate(std::multiplies());
            break;
        case ScriptOpcode::Divide:
            isDone = calculate(std::divides());
            break;
        case ScriptOpcode::Equal:
            isDone = compare(std::equal_to());
            break;
        case ScriptOpcode::NotEqual:
            isDone = compare(std::not_equal_to());
            break;
        case ScriptOpcode::Greater:
            isDone = compare(std::greater());
            break;
        case ScriptOpcode::GreaterOrEqual:
            isDone = compare(std::greater_equal());
            break;
        case ScriptOpcode::Less:
            isDone = compare(std::less());
            break;
        case ScriptOpcode::LessOrEqual:
            isDone = compare(std::less_equal());
            break;
        case ScriptOpcode::Assign:
        case ScriptOpcode::CallForLoop:
        case ScriptOpcode::Call: // Every mention of a variable is one, in case it holds a function.
            value = read(instruction.a);
            // With arguments, even a number has to go to Call, which reports that it can't be
            // called.
            isDone = value.IsNumber() && instruction.number == 0;
            if (!isDone)
                break;
            // Stored before the sum below reads its second operand, which may be this same place.
            setResult(value);
            // In "i + 1" the sum needn't wait until the variable's value has been stored.
            if (next->opcode == ScriptOpcode::Add && next->a == instruction.result)
                if (const ScriptValue b = read(next->b); b.IsNumber())
                    set((next++)->result, value.AsNumber() + b.AsNumber());
            break;
        case ScriptOpcode::CallMethod:
        case ScriptOpcode::ElementForIteration:
            value = ElementOfList(read(instruction.a), read(instruction.b));
            // An object from a list may be a function that has to be called, so CallMethod leaves
            // it to Execute. An iteration takes the element as it is.
            isDone = !value.IsUnset() && instruction.number == 0 &&
                     (instruction.opcode == ScriptOpcode::ElementForIteration || !value.IsObject());
            if (isDone)
                setResult(value);
            break;
        case ScriptOpcode::Length:
            if (const auto* list = read(instruction.a).As<ScriptList>()) {
                setResult(list->GetLength());
                isDone = true;
            }
            break;
        case ScriptOpcode::NextInLoop: {
            // This is a shortcut for the five instructions that follow, so it is never left to
            // Execute. Where it doesn't apply, it changes nothing and those five run as usual.
            isDone = true;
            const ScriptValue last = read(next[0].a), sequence = read(next[1].a);
            if (!last.IsNumber())
                break;
            // After index 1 in a list of 3, element 2 is fetched, the results of the five are
            // filled in and they are skipped. After index 2 there is no element 3, and the five
            // themselves find the end of the loop.
            const ScriptValue index = last.AsNumber() + 1;
            value = ElementOfList(sequence, index);
            if (value.IsUnset())
                break;
            set(next[0].result, index);
            set(next[1].result, sequence.As<ScriptList>()->GetLength());
            set(next[2].result, 0);
            set(next[4].result, value);
            next += 5;
            break;
        }
        case ScriptOpcode::JumpIfTrue:
        case ScriptOpcode::JumpIfFalse:
            value = read(instruction.a);
            isDone = value.IsNumber();
            // A condition that doesn't hold leaves isDone true, and the loop goes on without
            // counting a step.
            if (!isDone || (value.AsNumber() != 0) != (instruction.opcode == ScriptOpcode::JumpIfTrue))
                break;
            [[fallthrough]];
        case ScriptOpcode::Jump:
            next = first + instruction.number;
            // The last step returns to the caller although the jump has been made, so that even an
            // endless loop of numbers gets to the clock.
            isDone = --stepsLeft > 0;
            break;
        default:
            break;
        }
        if (!isDone) {
            // Points behind the returned instruction, or at the target of a jump that was made.
            frame.next = next - first;
            stepsToClock = stepsLeft;
            return instruction;
        }
    }
}

void Interpreter::Execute(const ScriptInstruction& instruction)
{
    Frame& frame = frames.back();
    const auto setResult = [&](ScriptValue value) { At(instruction.result) = value; };
    switch (instruction.opcode) {
    case ScriptOpcode::Assign:
        return setResult(Read(instruction.a));
    case ScriptOpcode::AssignImplicit:
        implicitResult = Read(instruction.a);
        return;
    case ScriptOpcode::IsA:
        return setResult(elements.IsA(Read(instruction.a), Read(instruction.b)));
    case ScriptOpcode::Copy:
        return setResult(CopyOf(heap, Read(instruction.a)));
    case ScriptOpcode::Not:
        // Truth may lie between 0 and 1: not 0.25 is 0.75.
        return setResult(1 - Truth(Read(instruction.a)));
    case ScriptOpcode::Jump:
    case ScriptOpcode::JumpIfTrue:
    case ScriptOpcode::JumpIfWhollyTrue:
    case ScriptOpcode::JumpIfFalse:
        if (IsJumpMade(instruction.opcode, Read(instruction.a)))
            frame.next = instruction.number;
        return;
    case ScriptOpcode::PushArgument:
        stack.push_back(Read(instruction.a));
        return;
    case ScriptOpcode::Call:
    case ScriptOpcode::CallForLoop:
        return Call(instruction, Read(instruction.a));
    case ScriptOpcode::CallMethod:
    case ScriptOpcode::CallSuper:
        return CallMethod(instruction);
    case ScriptOpcode::CallIntrinsic:
        return CallIntrinsic(instruction);
    case ScriptOpcode::Return:
        // Only the end of the whole program shows the implicit result, not the return of a
        // function. It must happen while the frame is there, because Leave removes it.
        if (frames.size() == 1 && implicitOutput && !implicitResult.IsNull())
            implicitOutput(std::string(TextOf(heap, implicitResult)->text));
        return Leave(Read(instruction.a));
    case ScriptOpcode::Element:
        return setResult(elements.Get(Read(instruction.a), Read(instruction.b)));
    case ScriptOpcode::ElementForIteration:
        return setResult(elements.GetForIteration(Read(instruction.a), Read(instruction.b)));
    case ScriptOpcode::Length:
        return setResult(static_cast<double>(LengthOf(Read(instruction.a))));
    case ScriptOpcode::SetElement:
        // Here the result place is an operand: it holds the value to store.
        return elements.Set(Read(instruction.a), Read(instruction.b), Read(instruction.result));
    case ScriptOpcode::MakeList:
        return setResult(MakeList(instruction.number));
    case ScriptOpcode::MakeFunction:
        // The new function keeps the current variables as its outer scope, so they can outlive
        // this call.
        return setResult(heap.New<ScriptFunction>(*frame.code->functions[instruction.number], frame.variables));
    case ScriptOpcode::Locals:
        return setResult(frame.variables);
    case ScriptOpcode::Outer:
        return setResult(frame.variables->outer ? frame.variables->outer : globals);
    case ScriptOpcode::Globals:
        return setResult(globals);
    default:
        return setResult(Calculate(heap, instruction.opcode, Read(instruction.a), Read(instruction.b)));
    }
}

void Interpreter::HandleError(const ScriptError& error)
{
    const Frame& frame = frames.back();
    ScriptError withLine = error;
    // An error that brings its own line keeps it. Otherwise next is one too far: with next at 8,
    // the line is that of instruction 7. It can be 0 after a jump to the beginning.
    if (withLine.line == 0)
        withLine.line = frame.code->sourceLines[frame.next > 0 ? frame.next - 1 : 0];
    // The type is asked of the original, as the copy is a plain ScriptError. With a limit of 100,
    // the hundredth error stops the program; those before it only end their function, whose caller
    // gets null.
    if (dynamic_cast<const ScriptLimitError*>(&error) || ++errors >= limits.errors)
        Stop();
    else
        Leave({});
    if (errorOutput)
        errorOutput(fmt::format("{} (line {})", withLine.what(), withLine.line));
}

void Interpreter::Collect()
{
    // Everything that a later instruction can reach must be marked from here, as Sweep frees the
    // rest. A new member that keeps values from one instruction to the next has to be added.
    heap.Mark(globals);
    heap.Mark(intrinsics);
    elements.Mark();
    for (const ScriptValue value : stack)
        heap.Mark(value);
    for (const Frame& frame : frames) {
        heap.Mark(frame.variables);
        heap.Mark(frame.partialResult);
    }
    heap.Mark(implicitResult);
    code->Mark(heap);
    heap.Sweep();
}

// ---- Operands

ScriptValue* Interpreter::FirstVariable(const Frame& frame)
{
    // Sees the entries as a plain row of values in which a variable's name lies right before its
    // value; Read depends on this. The pointer is good only until the entries move.
    return reinterpret_cast<ScriptValue*>(frame.variables->entries.data());
}

ScriptValue& Interpreter::At(ScriptPlace place)
{
    // The reference is valid until the stack grows or a variable is added. Constants must not be
    // asked for here, as they would be looked up in the stack.
    Frame& frame = frames.back();
    return place.area == ScriptPlace::Variables ? FirstVariable(frame)[place.index] : stack[frame.temporaries + place.index];
}

ScriptValue Interpreter::Read(ScriptPlace place)
{
    const Frame& frame = frames.back();
    if (place.area == ScriptPlace::Constants)
        return frame.code->constants[place.index];
    const ScriptValue value = At(place);
    if (!value.IsUnset())
        return value;
    // Only variables can be unset, so the slot before this one holds the name.
    const ScriptValue name = FirstVariable(frame)[place.index - 1];
    const ScriptValue found = FindOutside(*frame.variables, name);
    if (found.IsUnset())
        throw ScriptError(fmt::format("There is no variable called {}", name.As<ScriptString>()->text));
    return found;
}

ScriptValue Interpreter::FindOutside(const ScriptMap& variables, ScriptValue name) const
{
    // Begins with the outer scope, because callers have looked at the variables themselves.
    // Globals come next and intrinsics last, so a script can hide an intrinsic function behind a
    // variable of its name.
    for (const ScriptMap* scope = variables.outer; scope; scope = scope->outer)
        if (const ScriptValue value = scope->Find(name); !value.IsUnset())
            return value;
    const ScriptValue global = globals->Find(name);
    return global.IsUnset() ? intrinsics->Find(name) : global;
}

ScriptValue Interpreter::FindVariable(std::string_view name)
{
    const ScriptMap& variables = frames.empty() ? *globals : *frames.back().variables;
    const ScriptValue key = heap.Constant(name), value = variables.Find(key);
    return value.IsUnset() ? FindOutside(variables, key) : value;
}

ScriptValue Interpreter::MakeValue(const ScriptScalar& scalar)
{
    if (const auto* text = std::get_if<std::string>(&scalar))
        return heap.NewString(*text);
    const auto* number = std::get_if<double>(&scalar);
    return number ? ScriptValue(*number) : ScriptValue();
}

// ---- Calls

void Interpreter::Call(const ScriptInstruction& instruction, ScriptValue callee, ScriptValue self, ScriptValue super)
{
    const std::size_t count = instruction.number;
    const auto* const function = callee.As<ScriptFunction>();
    // Compiled code calls whatever it mentions, so a plain value without arguments is simply the
    // result.
    if (!function) {
        if (count > 0)
            throw ScriptError(fmt::format("A {} can't be called", NameOf(callee.GetType())));
        At(instruction.result) = callee;
        return;
    }
    const std::span<const ScriptValue> given = LastPushed(count);
    const auto& defaults = function->code ? function->code->defaults : function->defaults;
    // The condition serves as the count: self is put in once or not at all.
    arguments.assign(!self.IsUnset() && TakesSelf(*function), self);
    arguments.insert(arguments.end(), given.begin(), given.end());
    // Must come before the defaults are added, which would otherwise begin behind their end. With
    // three parameters, self and one given argument, only the third default is added.
    if (arguments.size() > defaults.size())
        throw ScriptError("There are too many arguments");
    arguments.insert(arguments.end(), defaults.begin() + arguments.size(), defaults.end());
    if (function->intrinsic) {
        // The pushed arguments stay on the stack until the function is finished, because a waiting
        // call is made again and needs them.
        Answer(instruction, *function->intrinsic, count);
    } else {
        // They are copied by now, and the new frame's temporaries take their place.
        stack.resize(stack.size() - count);
        Enter(*function, self, super);
    }
}

void Interpreter::CallMethod(const ScriptInstruction& instruction)
{
    const ScriptValue container = Read(instruction.a), key = Read(instruction.b);
    // Only a text can name a method. What is found by another key is called without self.
    if (!key.Is(ScriptType::String))
        return Call(instruction, elements.Get(container, key));
    const ScriptElements::Member member = elements.Find(container, key);
    if (instruction.opcode == ScriptOpcode::CallMethod)
        return Call(instruction, member.value, container, member.super);
    // A call through super finds the function in another map, but it goes on working with the
    // caller's own self.
    Call(instruction, member.value, FindVariable("self"), member.super);
}

void Interpreter::CallIntrinsic(const ScriptInstruction& instruction)
{
    // The number comes from the program, and may be out of range or belong to a function that
    // nobody registered.
    if (instruction.number >= allIntrinsics.size() || !allIntrinsics[instruction.number])
        throw ScriptError(fmt::format("There is no intrinsic function {}", instruction.number));
    const auto& function = *intrinsics->Find(heap.Constant(allIntrinsics[instruction.number]->name)).As<ScriptFunction>();
    arguments = function.defaults;
    // The arguments are the calling function's own variables that bear the parameters' names;
    // where one is missing, the default remains. Outer scopes aren't searched.
    for (std::size_t i = 0; i < arguments.size(); ++i)
        if (const ScriptValue value = frames.back().variables->Find(heap.Constant(function.intrinsic->parameters[i].name));
            !value.IsUnset())
            arguments[i] = value;
    Answer(instruction, *function.intrinsic, 0);
}

void Interpreter::Answer(const ScriptInstruction& instruction, const Intrinsic& intrinsic, std::size_t pushed)
{
    IntrinsicCall call{*this, heap, intrinsic, arguments, frames.back().partialResult};
    call.isForLoop = instruction.opcode == ScriptOpcode::CallForLoop;
    const ScriptValue result = intrinsic.function(call);
    isWaiting = call.isWaiting;
    // Kept in the frame, where Collect marks it and where it vanishes if an error ends the
    // function. It must be unset after a finished call, or the next one would take itself for a
    // repetition.
    frames.back().partialResult = isWaiting ? result : ScriptValue::Unset();
    if (isWaiting) {
        // Sets the frame back to this instruction, so that the call is made again. A script that
        // waits also gets its full limits back.
        --frames.back().next;
        steps = 0;
        worked = {};
        return;
    }
    stack.resize(stack.size() - pushed);
    // Unset would look like a missing variable to Read, so a function without a result gives null.
    At(instruction.result) = result.IsUnset() ? ScriptValue() : result;
}

void Interpreter::Enter(const ScriptFunction& function, ScriptValue self, ScriptValue super)
{
    if (frames.size() >= limits.depth)
        throw ScriptLimitError("Too many functions call each other");
    auto* const variables = heap.New<ScriptMap>(heap, *function.code->variables, function.outer);
    // Parameters are the first variables of a function, in the order of the arguments, and Call
    // has filled these up to the last default.
    for (std::size_t i = 0; i < arguments.size(); ++i)
        variables->entries[i].value = arguments[i];
    if (!self.IsUnset()) {
        variables->Set(heap.Constant("self"), self);
        variables->Set(heap.Constant("super"), super);
    }
    // May move the frames, so no reference to one may be used after this.
    frames.push_back({function.code, variables, stack.size()});
    stack.resize(stack.size() + function.code->temporaries);
}

void Interpreter::Leave(ScriptValue result)
{
    // Drops the temporaries and any arguments that an error left behind them.
    stack.resize(frames.back().temporaries);
    frames.pop_back();
    // The caller's next is behind its call, so the instruction before it tells where the result
    // belongs. At already refers to the caller, as the ended frame is gone.
    if (!frames.empty())
        At(frames.back().code->instructions[frames.back().next - 1].result) = result;
}

std::span<const ScriptValue> Interpreter::LastPushed(std::size_t count) const
{
    // Keeps a malformed program from taking temporaries for arguments: if they begin at 10 and
    // there are 4, two arguments need a stack of at least 16.
    if (frames.back().temporaries + frames.back().code->temporaries + count > stack.size())
        throw ScriptError("Arguments are missing");
    return std::span(stack).last(count);
}

ScriptValue Interpreter::MakeList(std::size_t count)
{
    const std::span<const ScriptValue> values = LastPushed(count);
    auto* const list = heap.New<ScriptList>(heap);
    // The span looks into the stack, so the values are copied before it shrinks.
    list->values.assign(values.begin(), values.end());
    stack.resize(stack.size() - count);
    return list;
}

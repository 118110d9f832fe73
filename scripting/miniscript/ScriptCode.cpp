/*
 * Turns the lines of a stored routine into instructions whose operands are plain places: a
 * variable, a temporary or a constant. ScriptCode::Load makes the code object and its map of
 * names, then ScriptLoader goes through the parameters and after them the lines, in order.
 * Operands become places on the way, and nested ones cost extra instructions that are emitted
 * first. Jumps hold line numbers until the end, when they are turned into instruction numbers.
 * Functions inside the routine are loaded recursively, and Mark walks the same tree to keep their
 * values alive.
 */
#include "scripting/miniscript/ScriptCode.h"

#include <cmath>
#include <span>
#include <unordered_map>
#include <unordered_set>

#include <fmt/core.h>

namespace
{

// Relies on the jump opcodes lying side by side in the enumeration: whatever stands between Jump
// and JumpIfFalse is treated as a jump, and its number is rewritten at the end of loading.
bool IsJump(ScriptOpcode opcode)
{
    return opcode >= ScriptOpcode::Jump && opcode <= ScriptOpcode::JumpIfFalse;
}

// NaN fails the first comparison and a fraction such as 2.5 fails the last, so what passes can be
// cast to an integer without loss.
bool IsCount(const ScriptOperand& operand, std::size_t maximum)
{
    return operand.type == ValueTypes::ValNumber && operand.number >= 0 && operand.number <= static_cast<double>(maximum) &&
           operand.number == std::floor(operand.number);
}

/// A constant that counts something.
std::uint32_t CountIn(const ScriptOperand& operand, std::size_t maximum)
{
    if (!IsCount(operand, maximum))
        throw ScriptError("A number from 0 to " + std::to_string(maximum) + " is missing");
    return static_cast<std::uint32_t>(operand.number);
}

} // namespace

// Works on one routine and is then thrown away. The maps and counters here belong to that routine
// alone; what has to last goes into the ScriptCode.
class ScriptLoader
{
public:
    ScriptLoader(ScriptCode& code, ScriptHeap& heap) : code(code), heap(heap) {}

    void Load(const ScriptRoutine& routine)
    {
        // Parameters are placed before any line is read, so that they are the first variables, in
        // the order of code.defaults. A repeated name gets its old place: with a, b, a the third
        // has index 1 where 5 is due, and the routine is refused.
        for (const auto& [name, defaultValue] : routine.parameters) {
            if (PlaceOfVariable(name).index != IndexOfVariable(code.defaults.size()))
                throw ScriptError(fmt::format("Two parameters are called {}", name));
            code.defaults.push_back(MakeConstant(defaultValue));
        }
        const std::vector<bool> areForLoops = FindSequences(routine.lines);
        std::vector<std::uint32_t> starts; // The first instruction of each line.
        for (const ScriptLine& line : routine.lines) {
            const std::size_t number = starts.size();
            // Taken before NextInLoop is emitted, so that the jump back to a loop's first line
            // also runs that instruction.
            starts.push_back(static_cast<std::uint32_t>(code.instructions.size()));
            usedScratch = 0;
            // NextInLoop is put in front of the loop's ordinary instructions and replaces none of
            // them.
            if (BeginsLoop(std::span(routine.lines).subspan(number)))
                Emit({.opcode = ScriptOpcode::NextInLoop});
            try {
                LoadLine(line, routine.lines.size());
            } catch (ScriptError& error) {
                // An error from a function inside this line may already carry its own line, which
                // is more exact and is kept.
                error.line = error.line > 0 ? error.line : line.sourceLine;
                throw;
            }
            // A call of a method or of "super" has another opcode by now and stays as it is. The
            // result is a temporary here, so nothing was emitted after the call.
            if (areForLoops[number] && code.instructions.back().opcode == ScriptOpcode::Call)
                code.instructions.back().opcode = ScriptOpcode::CallForLoop;
            // One line may have become several instructions or none; the resize gives each new one
            // the same source line.
            code.sourceLines.resize(code.instructions.size(), line.sourceLine);
        }
        // One start more than there are lines: a jump may aim just behind the last line, and then
        // lands on the Return that is added here for routines that run off their end.
        starts.push_back(static_cast<std::uint32_t>(code.instructions.size()));
        Emit({.opcode = ScriptOpcode::Return, .a = PlaceOfConstant({})});
        code.sourceLines.push_back(code.sourceLines.empty() ? 0 : code.sourceLines.back());
        for (ScriptInstruction& instruction : code.instructions)
            if (IsJump(instruction.opcode))
                instruction.number = starts[instruction.number];
    }

private:
    using Area = ScriptPlace::Area;

    /// The lines whose results are sequences for loops, and nothing else.
    static std::vector<bool> FindSequences(const std::vector<ScriptLine>& lines)
    {
        // A temporary that nothing but loop heads reads passes at once. One that is read elsewhere
        // may still pass, because the compiler uses the same numbers again in later statements, so
        // those reads may be of another value. Only then are the paths followed.
        std::unordered_set<double> readByOthers;
        for (const ScriptLine& line : lines)
            ForEachReadByOthers(line, [&](double temporary) { readByOthers.insert(temporary); });
        std::vector<bool> found(lines.size());
        // The budget is shared by all walks through this routine, so the work grows with the
        // number of lines and not with its square: 100 lines allow 2600 looks.
        std::size_t looks = 16 * lines.size() + 1000; // No script may take long.
        for (std::size_t i = 0; i < lines.size(); ++i)
            if (lines[i].opcode == ScriptOpcode::Call && lines[i].result.type == ValueTypes::ValTemp)
                found[i] = !readByOthers.contains(lines[i].result.number) || IsOnlyForLoops(lines, i, looks);
        return found;
    }

    /// Whether, wherever the script goes from that line, nothing but loops reads its temporary until that is set again.
    static bool IsOnlyForLoops(const std::vector<ScriptLine>& lines, std::size_t first, std::size_t& looks)
    {
        const double temporary = lines[first].result.number;
        // Each line is looked at once per walk, which also ends the walk in loops.
        std::unordered_set<std::size_t> seen;
        std::vector<std::size_t> open{first + 1};
        while (!open.empty()) {
            const std::size_t next = open.back();
            open.pop_back();
            if (next == lines.size() || !seen.insert(next).second)
                continue;
            const ScriptLine& line = lines[next];
            bool isRead = false;
            ForEachReadByOthers(line, [&](double read) { isRead |= read == temporary; });
            // With no looks left the answer is no, which merely leaves an ordinary Call. A jump
            // without a usable target ends the walk too; LoadLine throws for such a line.
            if (isRead || looks == 0 || (IsJump(line.opcode) && !IsCount(line.a, lines.size())))
                return false;
            --looks;
            // Comes after the check for reads, as a line may read the old value and set the new
            // one. From here on the old value can't be seen on this path.
            if ((line.result.type == ValueTypes::ValTemp && line.result.number == temporary) || line.opcode == ScriptOpcode::Return)
                continue;
            if (IsJump(line.opcode))
                open.push_back(CountIn(line.a, lines.size()));
            if (line.opcode != ScriptOpcode::Jump)
                open.push_back(next + 1);
        }
        return true;
    }

    /// Visits the temporaries that a line reads, but for a sequence that a loop counts or walks through.
    template<class Visit>
    static void ForEachReadByOthers(const ScriptLine& line, const Visit& visit)
    {
        // Only the sequence itself is exempt. If it is an element such as t1[t2], the temporaries
        // within it are still reads, and so are those in a result that is an element.
        const bool isOfLoop = line.opcode == ScriptOpcode::Length || line.opcode == ScriptOpcode::ElementForIteration;
        if (!isOfLoop || line.a.type != ValueTypes::ValTemp)
            ForEachTemporary(line.a, visit);
        ForEachTemporary(line.b, visit);
        for (const ScriptOperand& element : line.result.elements)
            ForEachTemporary(element, visit);
    }

    template<class Visit>
    static void ForEachTemporary(const ScriptOperand& operand, const Visit& visit)
    {
        if (operand.type == ValueTypes::ValTemp)
            visit(operand.number);
        for (const ScriptOperand& element : operand.elements)
            ForEachTemporary(element, visit);
    }

    /// Whether these lines begin as the compiler writes "for": the index grows, is compared with the length, and gives the element.
    static bool BeginsLoop(std::span<const ScriptLine> lines)
    {
        constexpr ScriptOpcode opcodes[] = {ScriptOpcode::Add, ScriptOpcode::Length, ScriptOpcode::GreaterOrEqual, ScriptOpcode::JumpIfTrue,
                                            ScriptOpcode::ElementForIteration};
        const auto isSame = [](const ScriptOperand& a, const ScriptOperand& b) {
            return a.type == b.type && a.number == b.number && a.text == b.text;
        };
        const auto isTemporary = [](const ScriptOperand& operand) { return operand.type == ValueTypes::ValTemp; };
        // The opcodes are compared first, together with the length, so that the five lines used
        // below surely exist. The pattern must match what CompileFor emits; if one changes without
        // the other, loops are no longer recognised.
        if (lines.size() < std::size(opcodes) || !std::ranges::equal(lines.first(std::size(opcodes)), opcodes, {}, &ScriptLine::opcode))
            return false;
        const ScriptOperand &index = lines[0].result, &sequence = lines[1].a, &length = lines[1].result, &isOver = lines[2].result;
        return index.type == ValueTypes::ValVar && !FindScope(index.text) && isSame(lines[0].a, index) &&
               lines[0].b.type == ValueTypes::ValNumber && lines[0].b.number == 1 && isTemporary(sequence) && isTemporary(length) &&
               isSame(lines[2].a, index) && isSame(lines[2].b, length) && isTemporary(isOver) && isSame(lines[3].b, isOver) &&
               lines[4].result.type == ValueTypes::ValVar && isSame(lines[4].a, sequence) && isSame(lines[4].b, index);
    }

    void LoadLine(const ScriptLine& line, std::size_t lineCount)
    {
        ScriptInstruction instruction{.opcode = line.opcode};
        if (line.opcode == ScriptOpcode::None)
            return;
        if (line.opcode > ScriptOpcode::LastStored)
            throw ScriptError(fmt::format("There is no operation {}", static_cast<int>(line.opcode)));
        // In a stored jump the target is a and the condition is b; the instruction has the target
        // in number and the condition in a.
        if (IsJump(line.opcode)) {
            instruction.number = CountIn(line.a, lineCount);
            instruction.a = Read(line.b);
        } else if (line.opcode == ScriptOpcode::Call) {
            instruction.number = CountIn(line.b, maximumArguments);
            ReadCallee(line.a, instruction);
        } else if (line.opcode == ScriptOpcode::CallIntrinsic) {
            instruction.number = CountIn(line.a, maximumArguments);
        } else {
            instruction.a = Read(line.a);
            instruction.b = Read(line.b);
            // Reading a literal list emits MakeList, which builds a fresh list each time, so a
            // second copy would be wasted.
            if (line.opcode == ScriptOpcode::Copy && line.a.type == ValueTypes::ValList)
                instruction.opcode = ScriptOpcode::Assign; // It is new already.
        }
        EmitWithResult(instruction, line.result);
    }

    // A result that is an element takes two instructions. For t0["x"] = a + b the sum goes to a
    // scratch place, and SetElement then stores it; there the result field names the value to
    // store and not a place to fill.
    void EmitWithResult(ScriptInstruction instruction, const ScriptOperand& result)
    {
        if (result.type != ValueTypes::ValSeqElem) {
            instruction.result = PlaceOfResult(result);
            Emit(instruction);
            return;
        }
        instruction.result = NewScratch();
        const ScriptPlace sequence = Read(result.elements.at(0)), index = Read(result.elements.at(1));
        Emit(instruction);
        Emit({.opcode = ScriptOpcode::SetElement, .result = instruction.result, .a = sequence, .b = index});
    }

    ScriptPlace PlaceOfResult(const ScriptOperand& result)
    {
        switch (result.type) {
        case ValueTypes::ValEmpty:
            return NewScratch();
        case ValueTypes::ValTemp:
            return PlaceOfTemporary(result.number);
        case ValueTypes::ValVar:
            if (!FindScope(result.text))
                return PlaceOfVariable(result.text);
            [[fallthrough]];
        default:
            throw ScriptError(fmt::format("{} can't be set", DescribeOperand(result)));
        }
    }

    // An element that is called is not read first: sequence and index stay apart, so that the
    // instruction knows on which sequence the function was found.
    void ReadCallee(const ScriptOperand& callee, ScriptInstruction& instruction)
    {
        if (callee.type != ValueTypes::ValSeqElem) {
            instruction.a = Read(callee);
            return;
        }
        const ScriptOperand& sequence = callee.elements.at(0);
        const bool isSuper = sequence.type == ValueTypes::ValVar && sequence.text == "super";
        instruction.opcode = isSuper ? ScriptOpcode::CallSuper : ScriptOpcode::CallMethod;
        instruction.a = Read(sequence);
        instruction.b = Read(callee.elements.at(1));
    }

    /// Emits what it takes to have the operand's value in one place.
    ScriptPlace Read(const ScriptOperand& operand)
    {
        switch (operand.type) {
        case ValueTypes::ValVar:
            if (const auto scope = FindScope(operand.text)) {
                // Asking for "outer" makes a function depend on its surroundings, while "locals"
                // and "globals" alone do not.
                code.seesOutside |= *scope == ScriptOpcode::Outer;
                return Make({.opcode = *scope});
            }
            return PlaceOfVariable(operand.text);
        case ValueTypes::ValTemp:
            return PlaceOfTemporary(operand.number);
        case ValueTypes::ValSeqElem: {
            const ScriptPlace sequence = Read(operand.elements.at(0)), index = Read(operand.elements.at(1));
            return Make({.opcode = ScriptOpcode::Element, .a = sequence, .b = index});
        }
        case ValueTypes::ValList:
            for (const ScriptOperand& element : operand.elements)
                Emit({.opcode = ScriptOpcode::PushArgument, .a = Read(element)});
            return Make({.opcode = ScriptOpcode::MakeList, .number = static_cast<std::uint32_t>(operand.elements.size())});
        case ValueTypes::ValFunction:
            // The code is kept in either case, since the function object refers to it. A function
            // that names no variables can be one constant, like the one MapMaker writes; others
            // are made anew whenever the line runs, and their need for the surroundings passes on
            // to this routine.
            code.functions.push_back(ScriptCode::Load(*operand.routine, heap));
            if (!code.functions.back()->seesOutside)
                return PlaceOfConstant(heap.New<ScriptFunction>(*code.functions.back(), nullptr));
            code.seesOutside = true;
            return Make({.opcode = ScriptOpcode::MakeFunction, .number = static_cast<std::uint32_t>(code.functions.size() - 1)});
        default:
            return PlaceOfConstant(MakeConstant(operand));
        }
    }

    /// The names that are no variables, but the maps of them.
    static std::optional<ScriptOpcode> FindScope(std::string_view name)
    {
        return name == "locals"    ? std::optional(ScriptOpcode::Locals)
               : name == "globals" ? std::optional(ScriptOpcode::Globals)
               : name == "outer"   ? std::optional(ScriptOpcode::Outer)
                                   : std::nullopt;
    }

    // Serves both literals in lines and defaults of parameters. An enciphered string is made with
    // its flag set and does not go through heap.Constant. A map yields the empty value.
    ScriptValue MakeConstant(const ScriptOperand& operand)
    {
        switch (operand.type) {
        case ValueTypes::ValNumber:
            return operand.number;
        case ValueTypes::ValString:
            return heap.Constant(operand.text);
        case ValueTypes::ValEString:
            return heap.New<ScriptString>(std::pmr::string(operand.text, &heap), true);
        case ValueTypes::ValEmpty:
        case ValueTypes::ValUnknown:
        case ValueTypes::ValMap:
            return {};
        default:
            throw ScriptError("This can't be the default of a parameter");
        }
    }

    // ---- Places

    static std::uint32_t IndexOfVariable(std::size_t number)
    {
        return static_cast<std::uint32_t>(2 * number + 1); // Its name comes before it.
    }

    // Any named variable, even a parameter, marks the code as seeing outside. Names enter both
    // maps at the same moment, so the number of a variable is its position in code.variables: the
    // first has index 1, the second 3.
    ScriptPlace PlaceOfVariable(const std::string& name)
    {
        code.seesOutside = true;
        const auto [known, isNew] = variables.emplace(name, static_cast<std::uint32_t>(variables.size()));
        if (isNew)
            code.variables->Set(heap.Constant(name), ScriptValue::Unset());
        return {Area::Variables, IndexOfVariable(known->second)};
    }

    // Stored numbers may have gaps, so they are numbered anew in order of appearance. Scratch
    // places draw from the same counter and can't collide with them.
    ScriptPlace PlaceOfTemporary(double number)
    {
        const auto [known, isNew] = temporaries.emplace(number, code.temporaries);
        code.temporaries += isNew;
        return {Area::Temporaries, known->second};
    }

    ScriptPlace PlaceOfConstant(ScriptValue value)
    {
        code.constants.push_back(value);
        return {Area::Constants, static_cast<std::uint32_t>(code.constants.size() - 1)};
    }

    /// A place that is free again when the next line begins.
    ScriptPlace NewScratch()
    {
        // If one line needs three scratch places and the next needs two, the second line reuses
        // the first two. Nothing may rely on a scratch value beyond its line.
        if (usedScratch == scratch.size())
            scratch.push_back(code.temporaries++);
        return {Area::Temporaries, scratch[usedScratch++]};
    }

    ScriptPlace Make(ScriptInstruction instruction)
    {
        instruction.result = NewScratch();
        Emit(instruction);
        return instruction.result;
    }

    void Emit(const ScriptInstruction& instruction) { code.instructions.push_back(instruction); }

    static constexpr std::size_t maximumArguments = 1'000'000;

    ScriptCode& code;
    ScriptHeap& heap;
    std::unordered_map<std::string, std::uint32_t> variables;
    std::unordered_map<double, std::uint32_t> temporaries;
    std::vector<std::uint32_t> scratch;
    std::size_t usedScratch = 0;
};

std::unique_ptr<ScriptCode> ScriptCode::Load(const ScriptRoutine& routine, ScriptHeap& heap)
{
    auto code = std::make_unique<ScriptCode>();
    // Must exist before the loader runs, which enters each name into it.
    code->variables = heap.New<ScriptMap>(heap);
    ScriptLoader(*code, heap).Load(routine);
    return code;
}

// Constants, defaults and names of inner functions are held only by their own code, so the walk
// has to go down through all of it.
void ScriptCode::Mark(ScriptHeap& heap) const
{
    heap.Mark(variables);
    for (const auto* values : {&constants, &defaults})
        for (const ScriptValue value : *values)
            heap.Mark(value);
    for (const auto& function : functions)
        function->Mark(heap);
}

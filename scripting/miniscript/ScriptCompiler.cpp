/*
 * Compiles the text of a script into the lines of a ScriptRoutine in a single pass, without
 * building a syntax tree. CutScript makes the tokens, and the functions for statements and
 * expressions call each other recursively, moving one shared position forward. Each expression
 * function appends the lines that compute its value and returns an operand that tells where the
 * value is, so the order of the calls is the order in which the script runs. Jumps forward are
 * written with target 0 and filled in when their line is reached. Inner functions use the same
 * code while the state of the outer one is set aside.
 */
#include "scripting/miniscript/ScriptCompiler.h"

#include <fmt/core.h>

#include "scripting/miniscript/ScriptLexer.h"
#include "scripting/miniscript/ScriptValue.h"

namespace
{

using Kind = ScriptToken::Kind;

/// How deep statements and expressions may lie within each other.
constexpr int MaximumDepth = 100;

ScriptOperand Number(double number)
{
    return {.type = ValueTypes::ValNumber, .number = number};
}

ScriptOperand Text(std::string text)
{
    return {.type = ValueTypes::ValString, .text = std::move(text)};
}

ScriptOperand Variable(std::string name)
{
    return {.type = ValueTypes::ValVar, .text = std::move(name)};
}

// Both parts should be finished values or "super", as the element may be read, set or called
// later, by another line.
ScriptOperand Element(ScriptOperand sequence, ScriptOperand index)
{
    return {.type = ValueTypes::ValSeqElem, .elements = {std::move(sequence), std::move(index)}};
}

/// Makes a map when it is called: the stored form has no maps, but a function without variables has an empty one of them.
ScriptOperand MapMaker()
{
    // One routine serves all maps in all scripts. Each call of it has its own variables, so each
    // call returns another map.
    static const auto routine = std::make_shared<const ScriptRoutine>(
        ScriptRoutine{.parameters = {}, .lines = {{.opcode = ScriptOpcode::Return, .a = Variable("locals")}}});
    return {.type = ValueTypes::ValFunction, .routine = routine};
}

// A higher rank binds more tightly; operators of the same rank are taken from left to right.
struct Operator {
    std::string_view text;
    int rank;
    ScriptOpcode opcode;
};

// The comparisons need a rank that nothing else has, because CompileComparisons takes a whole
// chain of them by it.
constexpr int ComparisonRank = 5;

constexpr Operator Operators[] = {
    {"or", 1, ScriptOpcode::Or},
    {"and", 2, ScriptOpcode::And},
    {"isa", 4, ScriptOpcode::IsA},
    {"==", ComparisonRank, ScriptOpcode::Equal},
    {"!=", ComparisonRank, ScriptOpcode::NotEqual},
    {">", ComparisonRank, ScriptOpcode::Greater},
    {">=", ComparisonRank, ScriptOpcode::GreaterOrEqual},
    {"<", ComparisonRank, ScriptOpcode::Less},
    {"<=", ComparisonRank, ScriptOpcode::LessOrEqual},
    {"+", 6, ScriptOpcode::Add},
    {"-", 6, ScriptOpcode::Subtract},
    {"*", 7, ScriptOpcode::Multiply},
    {"/", 7, ScriptOpcode::Divide},
    {"%", 7, ScriptOpcode::Modulo},
    {"^", 9, ScriptOpcode::Power},
};
// These fill the gaps in the table above. "not a == b" is "not (a == b)", since 5 is above 3, and
// "-2 ^ 2" is -4, since 9 is above 8.
constexpr int NotRank = 3, MinusRank = 8;

class Compiler
{
public:
    explicit Compiler(std::string_view source) : tokens(CutScript(source)) {}

    ScriptRoutine Compile()
    {
        // A block also stops at "end" or "else". At the top level no statement waits for those
        // words, so they are an error there.
        CompileBlock();
        if (Next().kind != Kind::EndOfScript)
            Fail();
        return std::move(function.routine);
    }

private:
    // The start is known when the loop begins, so "continue" can jump at once; the end is not, so
    // "break" has to wait in the list.
    struct Loop {
        std::size_t start;
        std::vector<std::size_t> exits; ///< jumps that need the line after the loop
    };
    // All that belongs to one function. As the loops are part of it, a "break" in an inner
    // function can't reach a loop around that function.
    struct Function {
        ScriptRoutine routine;
        int temporaries = 0;
        std::vector<Loop> loops;
        std::size_t lastTarget = 0; ///< the last line to which something jumps
    };

    // Counts for as long as it lives, and throws before the recursion can use up the stack.
    // Blocks, statements and expressions each take a level, so an "if" with a block of its own
    // costs two of the 100.
    class Level
    {
    public:
        explicit Level(Compiler& compiler) : compiler(compiler)
        {
            if (++compiler.depth > MaximumDepth)
                throw ScriptError("Too much lies within each other", compiler.Next().line);
        }
        ~Level() { --compiler.depth; }

    private:
        Compiler& compiler;
    };

    // ---- Tokens

    const ScriptToken& Next() const { return tokens[position]; }

    bool Take(std::string_view word)
    {
        const bool isNext = Next().Is(word);
        position += isNext;
        return isNext;
    }

    void Expect(std::string_view word)
    {
        if (!Take(word))
            throw ScriptError(fmt::format("'{}' is missing before {}", word, Describe(Next())), Next().line);
    }

    std::string ExpectIdentifier()
    {
        if (Next().kind != Kind::Identifier)
            Fail();
        return tokens[position++].text;
    }

    void SkipLineEnds()
    {
        while (Next().kind == Kind::EndOfLine)
            ++position;
    }

    static std::string Describe(const ScriptToken& token)
    {
        return token.kind == Kind::EndOfScript ? "the end of the script"
               : token.kind == Kind::EndOfLine ? "the end of the line"
                                               : fmt::format("'{}'", token.text);
    }

    [[noreturn]] void Fail() const { throw ScriptError(fmt::format("{} can't stand here", Describe(Next())), Next().line); }

    // ---- Lines

    std::size_t Here() const { return function.routine.lines.size(); }

    void Emit(ScriptOpcode opcode, ScriptOperand result, ScriptOperand a, ScriptOperand b = {})
    {
        // The line of the last token taken, as the tokens of an operand are used up before its
        // line is emitted. Position 0 does occur: a script that begins with "{" calls MapMaker
        // before it takes the brace.
        const int line = tokens[position > 0 ? position - 1 : 0].line;
        function.routine.lines.push_back({opcode, std::move(result), std::move(a), std::move(b), line});
    }

    ScriptOperand NewTemporary() { return {.type = ValueTypes::ValTemp, .number = static_cast<double>(function.temporaries++)}; }

    // The operands are arguments, so their own lines are there before this one.
    ScriptOperand Compute(ScriptOpcode opcode, ScriptOperand a, ScriptOperand b = {})
    {
        ScriptOperand result = NewTemporary();
        Emit(opcode, result, std::move(a), std::move(b));
        return result;
    }

    /// To a line that SetTarget will tell.
    std::size_t EmitJump(ScriptOpcode opcode = ScriptOpcode::Jump, ScriptOperand condition = {})
    {
        // In a jump, a is the target and b the condition; the 0 is overwritten by SetTargetHere.
        Emit(opcode, {}, Number(0), std::move(condition));
        return Here() - 1;
    }

    // For targets that lie behind, whose number is known already.
    void JumpBack(std::size_t target) { Emit(ScriptOpcode::Jump, {}, Number(static_cast<double>(target))); }

    void SetTargetHere(std::size_t jump)
    {
        function.routine.lines[jump].a = Number(static_cast<double>(Here()));
        // Tells Assign that the line before this point may have been jumped over.
        function.lastTarget = Here();
    }

    // The callee may still be a bare name or element; the Call line looks it up itself. The
    // arguments are pushed after all of them have been computed, and their number must match the
    // pushes.
    ScriptOperand Call(ScriptOperand callee, const std::vector<ScriptOperand>& arguments = {})
    {
        for (const ScriptOperand& argument : arguments)
            Emit(ScriptOpcode::PushArgument, {}, argument);
        return Compute(ScriptOpcode::Call, std::move(callee), Number(static_cast<double>(arguments.size())));
    }

    /// The value that is meant where a variable or an element is named: a function is called.
    ScriptOperand ValueOf(ScriptOperand operand)
    {
        // A variable that holds a plain value goes the same way, since only the running script
        // knows what the name holds. Constants, functions and temporaries are values already.
        const bool isName = operand.type == ValueTypes::ValVar || operand.type == ValueTypes::ValSeqElem;
        return isName ? Call(std::move(operand)) : operand;
    }

    void Assign(ScriptOperand target, ScriptOperand value)
    {
        // What the last line has just computed, it may as well put there itself.
        auto& lines = function.routine.lines;
        // "x = a + b" calls a into t0 and b into t1, and the Add then sets x without a detour
        // through t2. This must not happen where a jump lands: after "x = a and b" the last line
        // only sets the value for a left side that decides, and x would stay unset on the other
        // path.
        const bool isFromLastLine = value.type == ValueTypes::ValTemp && !lines.empty() && function.lastTarget != Here() &&
                                    lines.back().result.type == ValueTypes::ValTemp && lines.back().result.number == value.number;
        if (isFromLastLine)
            lines.back().result = std::move(target);
        else
            Emit(ScriptOpcode::Assign, std::move(target), std::move(value));
    }

    // ---- Statements

    /// Up to a word that ends the block.
    void CompileBlock()
    {
        const Level level(*this);
        // The ending word is left for the caller, who knows whether "end if", "end while" or
        // "else" fits.
        for (SkipLineEnds(); Next().kind != Kind::EndOfScript && !Next().Is("end") && !Next().Is("else"); SkipLineEnds()) {
            CompileStatement();
            if (Next().kind != Kind::EndOfLine)
                Fail();
        }
    }

    void CompileStatement()
    {
        const Level level(*this);
        const int temporaries = function.temporaries;
        if (Take("if"))
            CompileIf();
        else if (Take("while"))
            CompileWhile();
        else if (Take("for"))
            CompileFor();
        else if (Take("return"))
            Emit(ScriptOpcode::Return, {}, EndsStatement() ? ScriptOperand() : CompileExpression());
        else if (Next().Is("break") || Next().Is("continue"))
            CompileLoopExit();
        else
            CompileSimpleStatement();
        // Temporaries are free again after the statement, so the next one uses the same numbers.
        // The sequence of a "for" keeps its own, because the statements in the body count on from
        // there.
        function.temporaries = temporaries;
    }

    // Each condition jumps to the next branch if it is false, and each branch that has another
    // after it ends with a jump behind the whole statement.
    void CompileIf()
    {
        std::vector<std::size_t> exits;
        bool isOneLine = false, isLast = false;
        const auto compileBranch = [&] { isOneLine ? CompileStatement() : CompileBlock(); };
        do {
            const std::size_t skip = EmitJump(ScriptOpcode::JumpIfFalse, CompileExpression());
            Expect("then");
            // The first "then" decides for the whole chain: text after it on the same line makes
            // every branch a single statement without "end if". exits is empty only in the first
            // round.
            isOneLine = exits.empty() ? Next().kind != Kind::EndOfLine : isOneLine;
            compileBranch();
            // A one-line "if" inside another takes the "else" first, so it belongs to the nearest
            // "if".
            isLast = !Take("else");
            // This jump has to be emitted before the target of skip is set; otherwise a false
            // condition would land on it and leave out the next branch.
            if (!isLast)
                exits.push_back(EmitJump());
            SetTargetHere(skip);
        } while (!isLast && Take("if"));
        if (!isLast)
            compileBranch();
        if (!isOneLine)
            ExpectEndOf("if");
        for (const std::size_t exit : exits)
            SetTargetHere(exit);
    }

    void CompileWhile()
    {
        // Taken before the condition is compiled, so that each round and each "continue" computes
        // it again.
        const std::size_t start = Here();
        function.loops.push_back({start, {}});
        function.loops.back().exits.push_back(EmitJump(ScriptOpcode::JumpIfFalse, CompileExpression()));
        CompileLoopBody("while");
    }

    /// Scripts may read and set the index, too: it is the variable "__item_idx" for the item "item".
    void CompileFor()
    {
        const std::string name = ExpectIdentifier();
        Expect("in");
        const ScriptOperand sequence = CompileExpression(), index = Variable("__" + name + "_idx");
        // The index is raised at the top of each round, so the first round makes 0 of it.
        Emit(ScriptOpcode::Assign, index, Number(-1));
        // The start is the Add, so "continue" also moves on to the next element. The sequence was
        // computed before and is not computed again.
        function.loops.push_back({Here(), {}});
        // From here to ElementForIteration, the five lines are the pattern that BeginsLoop in
        // ScriptCode.cpp looks for. Their order and operands can't change on one side alone.
        Emit(ScriptOpcode::Add, index, index, Number(1));
        // The Length is an argument and so is emitted before the comparison. It is taken anew in
        // each round, which lets the loop notice a sequence that grows or shrinks.
        const ScriptOperand isOver = Compute(ScriptOpcode::GreaterOrEqual, index, Compute(ScriptOpcode::Length, sequence));
        function.loops.back().exits.push_back(EmitJump(ScriptOpcode::JumpIfTrue, isOver));
        Emit(ScriptOpcode::ElementForIteration, Variable(name), sequence, index);
        CompileLoopBody("for");
    }

    // Expects the caller to have pushed the loop and emitted its head. The jump for a finished
    // loop and those of "break" all get the line after the jump back.
    void CompileLoopBody(std::string_view loopWord)
    {
        CompileBlock();
        ExpectEndOf(loopWord);
        const Loop loop = std::move(function.loops.back());
        function.loops.pop_back();
        JumpBack(loop.start);
        for (const std::size_t exit : loop.exits)
            SetTargetHere(exit);
    }

    void CompileLoopExit()
    {
        if (function.loops.empty())
            Fail();
        // In a "while" the start is the condition, in a "for" the step to the next index.
        if (Take("continue"))
            JumpBack(function.loops.back().start);
        else if (Take("break"))
            function.loops.back().exits.push_back(EmitJump());
    }

    void ExpectEndOf(std::string_view block)
    {
        // Looking one token ahead is possible because the end of the script comes after any "end".
        if (!Next().Is("end") || !tokens[position + 1].Is(block))
            throw ScriptError(fmt::format("'end {}' is missing before {}", block, Describe(Next())), Next().line);
        position += 2;
    }

    // The "else" is for one-line statements such as "if a then return else b = 1".
    bool EndsStatement() const { return Next().kind == Kind::EndOfLine || Next().Is("else"); }

    /// An assignment, a call with or without parentheses, or an expression.
    void CompileSimpleStatement()
    {
        // Brackets and parentheses are operators here as well, so a statement that begins with one
        // is an expression and can't be assigned to.
        if (Next().kind == Kind::Operator || Next().Is("not") || Next().Is("new")) {
            Emit(ScriptOpcode::AssignImplicit, {}, CompileExpression());
            return;
        }
        const ScriptOperand target = CompileName(true);
        const bool canBeSet = target.type == ValueTypes::ValVar || target.type == ValueTypes::ValSeqElem;
        // "+=" is looked up as "+". "==" and "!=" find nothing under "=" and "!", and "<=" finds
        // "<", which the rank rules out below, so comparisons fall through to the expression.
        const Operator* const operation = Next().kind == Kind::Operator && Next().text.size() == 2 && Next().text[1] == '='
                                              ? FindOperator(Next().text.substr(0, 1))
                                              : nullptr;
        if (canBeSet && Take("=")) {
            Assign(target, CompileExpression());
        } else if (canBeSet && operation && operation->rank != ComparisonRank) {
            ++position;
            // The sequence and index of a target such as a.b were computed by CompileName, so they
            // run once though the element is both read and set.
            const ScriptOperand value = ValueOf(target);
            Assign(target, Compute(operation->opcode, value, CompileExpression()));
        } else {
            // "print x" passes x to print, while "f + 1" calls f without arguments and goes on
            // with the sum.
            ScriptOperand value = BeginsArgument() ? Call(target, CompileArguments()) : ContinueExpression(ValueOf(target), 0);
            Emit(ScriptOpcode::AssignImplicit, {}, std::move(value));
            if (target.type == ValueTypes::ValVar && target.text == "processEvent") // It has set "func" to the event's function.
                Emit(ScriptOpcode::AssignImplicit, {}, Call(Variable("func"), {ValueOf(Variable("eventID"))}));
        }
    }

    /// Whether the next word begins the first argument of a call without parentheses.
    bool BeginsArgument() const
    {
        // Spaces decide where an operator has two readings: "f -1" and "f [1]" pass an argument,
        // "f - 1" subtracts and "f[1]" takes an element.
        const ScriptToken& next = Next();
        if (next.kind == Kind::Operator) {
            const bool isApart = next.isAfterSpace && !tokens[position + 1].isAfterSpace;
            return next.text == "@" || next.text == "{" || ((next.text == "(" || next.text == "[") && next.isAfterSpace) ||
                   (next.text == "-" && isApart);
        }
        // Other keywords, such as "and" or "else", continue or end the expression and are no
        // arguments.
        constexpr std::string_view words[] = {"not", "new", "null", "true", "false", "function"};
        return next.kind == Kind::Keyword ? std::ranges::find(words, next.text) != std::end(words) : next.kind != Kind::EndOfLine;
    }

    std::vector<ScriptOperand> CompileArguments()
    {
        std::vector<ScriptOperand> arguments;
        do
            arguments.push_back(CompileExpression());
        while (Take(","));
        return arguments;
    }

    // ---- Expressions

    static const Operator* FindOperator(std::string_view text)
    {
        const auto found = std::ranges::find(Operators, text, &Operator::text);
        return found != std::end(Operators) ? found : nullptr;
    }

    // The kind is checked so that a string with the text "and" is not taken for the operator;
    // "or", "and" and "isa" are keywords and not of the kind Operator.
    const Operator* NextOperator() const
    {
        return Next().kind == Kind::Operator || Next().kind == Kind::Keyword ? FindOperator(Next().text) : nullptr;
    }

    /// With the operators that bind at least as tightly. The result is a constant, a function or a temporary.
    ScriptOperand CompileExpression(int rank = 0)
    {
        const Level level(*this);
        return ContinueExpression(CompileOperand(), rank);
    }

    // Separate from CompileExpression because a statement may have compiled its first operand
    // before it turns out to be an expression.
    ScriptOperand ContinueExpression(ScriptOperand left, int rank)
    {
        for (const Operator* next = NextOperator(); next && next->rank >= rank; next = NextOperator()) {
            if (next->rank == ComparisonRank) {
                left = CompileComparisons(std::move(left));
                continue;
            }
            ++position;
            // The right side takes only operators of a higher rank. In "8 - 3 - 2" it is just 3,
            // and the loop then subtracts 2 from that result, which gives 3 and not 7.
            if (next->opcode == ScriptOpcode::And || next->opcode == ScriptOpcode::Or)
                left = CompileLogic(*next, std::move(left));
            else
                left = Compute(next->opcode, std::move(left), CompileExpression(next->rank + 1));
        }
        return left;
    }

    /// Leaves out the right side when the left one decides.
    ScriptOperand CompileLogic(const Operator& operation, const ScriptOperand& left)
    {
        const bool isAnd = operation.opcode == ScriptOpcode::And;
        const ScriptOperand result = NewTemporary();
        // For "a and b" the lines are: jump to the fourth if a is false, combine both into the
        // result, jump to the end, set the result to 0. For "or" the fourth sets 1. Lines that
        // compute b come after the first jump, so they are left out with it.
        const std::size_t decided = EmitJump(isAnd ? ScriptOpcode::JumpIfFalse : ScriptOpcode::JumpIfWhollyTrue, left);
        Emit(operation.opcode, result, left, CompileExpression(operation.rank + 1));
        const std::size_t end = EmitJump();
        SetTargetHere(decided);
        Emit(ScriptOpcode::Assign, result, Number(isAnd ? 0 : 1));
        SetTargetHere(end);
        return result;
    }

    /// "0 < x < 10" holds if both comparisons do.
    ScriptOperand CompileComparisons(ScriptOperand left)
    {
        // Empty until the first comparison, which then stands alone; each further one is joined to
        // it with And.
        ScriptOperand result;
        for (const Operator* next = NextOperator(); next && next->rank == ComparisonRank; next = NextOperator()) {
            ++position;
            ScriptOperand right = CompileExpression(ComparisonRank + 1);
            ScriptOperand comparison = Compute(next->opcode, left, right);
            result = result.IsEmpty() ? comparison : Compute(ScriptOpcode::And, result, comparison);
            // The right side is reused as the next left side, so in "0 < f < 10" f is called once.
            // Unlike "and", a chain computes all its parts even if the first one fails.
            left = std::move(right);
        }
        return result;
    }

    ScriptOperand CompileOperand()
    {
        if (Take("not"))
            return Compute(ScriptOpcode::Not, CompileExpression(NotRank + 1));
        if (Take("-")) {
            ScriptOperand operand = CompileExpression(MinusRank + 1);
            // A negative number becomes a constant; anything else is subtracted from 0 when the
            // script runs.
            return operand.type == ValueTypes::ValNumber ? Number(-operand.number)
                                                         : Compute(ScriptOpcode::Subtract, Number(0), std::move(operand));
        }
        if (Take("new")) {
            // The name after "new" is looked up and called if it is a function; the fresh map then
            // gets that value under "__isa".
            const ScriptOperand kind = ValueOf(CompileName()), map = Call(MapMaker());
            Emit(ScriptOpcode::Assign, Element(map, Text("__isa")), kind);
            return map;
        }
        // An Assign to a temporary reads the name without calling it, which is how a script gets
        // hold of the function itself. A value that is no name comes back unchanged.
        if (Take("@")) {
            ScriptOperand name = CompileName();
            return name.type == ValueTypes::ValVar || name.type == ValueTypes::ValSeqElem ? Compute(ScriptOpcode::Assign, std::move(name))
                                                                                          : name;
        }
        return ValueOf(CompileName());
    }

    /// A variable, an element or a value. What it names is not called yet.
    ScriptOperand CompileName(bool beginsStatement = false)
    {
        ScriptOperand operand = CompileAtom();
        for (;;) {
            // Only the first name of a statement can take arguments without parentheses, so only
            // there does a space before a bracket matter.
            const bool isApart = beginsStatement && Next().isAfterSpace;
            if (Next().Is("(") && (!isApart || IsArgumentList()))
                operand = Call(std::move(operand), CompileList("(", ")"));
            else if (Next().Is("[") && !isApart)
                operand = CompileIndex(std::move(operand));
            else if (Take("."))
                operand = Element(SequenceOf(std::move(operand)), Text(ExpectIdentifier()));
            else
                return operand;
        }
    }

    /// "print (1 + 2) * 3" has one argument, "print (1, 2)" has two: the statement ends with the parenthesis.
    bool IsArgumentList() const
    {
        // Starts at the opening parenthesis, so the count is 1 after the first token and comes
        // back to 0 at the matching one. Line ends in between don't stop the search.
        int open = 0;
        for (std::size_t i = position; tokens[i].kind != Kind::EndOfScript; ++i) {
            open += tokens[i].Is("(") - tokens[i].Is(")");
            if (open == 0)
                return tokens[i + 1].kind == Kind::EndOfLine || tokens[i + 1].Is("else");
        }
        return false;
    }

    /// "super" is no value of its own: it says where the search for a method begins.
    ScriptOperand SequenceOf(ScriptOperand operand)
    {
        // ReadCallee in the loader recognises the bare variable "super" and would not do so if it
        // were a temporary here.
        return operand.type == ValueTypes::ValVar && operand.text == "super" ? operand : ValueOf(std::move(operand));
    }

    ScriptOperand CompileIndex(ScriptOperand operand)
    {
        Expect("[");
        ScriptOperand sequence = SequenceOf(std::move(operand));
        // "a[:3]" becomes a call of a.slice with 0 and 3, and "a[2:]" passes 2 and an empty value
        // for the end.
        ScriptOperand index = Next().Is(":") ? Number(0) : CompileExpression();
        if (Take(":")) {
            const ScriptOperand end = Next().Is("]") ? ScriptOperand() : CompileExpression();
            operand = Call(Element(std::move(sequence), Text("slice")), {index, end});
        } else {
            operand = Element(std::move(sequence), std::move(index));
        }
        Expect("]");
        return operand;
    }

    ScriptOperand CompileAtom()
    {
        const ScriptToken& token = Next();
        // The list is copied into a temporary each time the line runs, so a loop gets a new list
        // in every round.
        if (token.Is("["))
            return Compute(ScriptOpcode::Copy, {.type = ValueTypes::ValList, .elements = CompileList("[", "]")});
        if (token.Is("{"))
            return CompileMap();
        if (Take("(")) {
            ScriptOperand value = CompileExpression();
            Expect(")");
            return value;
        }
        if (Take("function"))
            return CompileFunction();
        if (token.kind == Kind::Identifier)
            return Variable(ExpectIdentifier());
        return CompileConstant();
    }

    // Used for the defaults of parameters, which have to be known without running anything, and as
    // the last resort of CompileAtom. So this is also where a token that can't begin a value is
    // reported. A minus is taken before numbers only.
    ScriptOperand CompileConstant()
    {
        const ScriptToken& token = Next();
        const bool isNegative = Take("-");
        if (Next().kind == Kind::Number)
            return Number(tokens[position++].number * (isNegative ? -1 : 1));
        if (!isNegative && token.kind == Kind::String)
            return Text(tokens[position++].text);
        if (!isNegative && Take("null"))
            return {};
        if (isNegative || !(token.Is("true") || token.Is("false")))
            Fail();
        // "true" is stored as 1 and "false" as 0, as there is no separate type for them here.
        return Number(tokens[position++].text == "true");
    }

    // Line ends may stand around each value. As the closing sign is tried again after each comma,
    // "[1, 2,]" is allowed and has two values.
    std::vector<ScriptOperand> CompileList(std::string_view open, std::string_view close)
    {
        std::vector<ScriptOperand> values;
        Expect(open);
        for (SkipLineEnds(); !Take(close); SkipLineEnds()) {
            values.push_back(CompileExpression());
            SkipLineEnds();
            if (!Next().Is(close))
                Expect(",");
        }
        return values;
    }

    ScriptOperand CompileMap()
    {
        // The map is made first and filled by one Assign per pair, in the order of the script, so
        // keys and values may be any expressions.
        ScriptOperand map = Call(MapMaker());
        Expect("{");
        for (SkipLineEnds(); !Take("}"); SkipLineEnds()) {
            ScriptOperand key = CompileExpression();
            Expect(":");
            Emit(ScriptOpcode::Assign, Element(map, std::move(key)), CompileExpression());
            SkipLineEnds();
            if (!Next().Is("}"))
                Expect(",");
        }
        return map;
    }

    ScriptOperand CompileFunction()
    {
        // The outer function is set aside whole, with its temporaries, loops and jump targets, so
        // that the inner one counts its lines from 0. It must be put back before anything is
        // emitted for the outer one.
        Function outer = std::exchange(function, {});
        if (Take("(")) {
            while (!Take(")")) {
                // Without "=" the default stays an empty operand, which the loader turns into the
                // empty value.
                ScriptRoutine::Parameter parameter{ExpectIdentifier(), {}};
                if (Take("="))
                    parameter.defaultValue = CompileConstant();
                function.routine.parameters.push_back(std::move(parameter));
                if (!Next().Is(")"))
                    Expect(",");
            }
        } else if (Next().kind != Kind::EndOfLine) {
            Fail(); // Such as a name: "function jump" is "jump = function" here.
        }
        CompileBlock();
        ExpectEndOf("function");
        // The routine is moved out before the outer function takes its place, which would
        // otherwise overwrite it.
        auto routine = std::make_shared<const ScriptRoutine>(std::move(function.routine));
        function = std::move(outer);
        return {.type = ValueTypes::ValFunction, .routine = std::move(routine)};
    }

    // Never changes after the cut, so a reference to a token stays valid while the position moves
    // on.
    const std::vector<ScriptToken> tokens;
    std::size_t position = 0;
    // Not part of Function, so the levels of inner functions add to those around them.
    int depth = 0;
    Function function; ///< that is being compiled
};

} // namespace

// The compiler lives for this one call, as Compile moves the finished routine out of it.
std::shared_ptr<const ScriptRoutine> CompileScript(std::string_view source)
{
    return std::make_shared<const ScriptRoutine>(Compiler(source).Compile());
}

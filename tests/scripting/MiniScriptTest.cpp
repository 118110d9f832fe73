/*
 * Runs short MiniScript sources and compares what they print, which errors they report and when
 * they stop. TestProgram compiles a source, gives it limits and gathers prints and errors in one
 * text; OutputOf runs such a program to its end, and ExpectOutputs does so for a table of sources.
 * The later tests drive the interpreter themselves, slice by slice, to check waiting, stopping,
 * restarting and functions added by the host. Between slices they move the clock or the world on,
 * since a waiting script goes on only when it is run again.
 */
#include "engine/Time.h"
#include "engine/World.h"
#include "scripting/miniscript/Interpreter.h"
#include "scripting/miniscript/ScriptCompiler.h"

namespace
{

/// Runs a script and writes down what it prints and which errors it has, a line each.
class TestProgram
{
public:
    // A caller's limits replace this default as a whole: {.seconds = 0.05} or {} leaves memory and
    // steps at the values of ScriptLimits itself, not at those given here.
    explicit TestProgram(std::string_view source, ScriptLimits limits = {.memory = 4 << 20, .steps = 1'000'000})
        : interpreter(*CompileScript(source), limits)
    {
        // Both handlers hold this object's address, so a TestProgram must stay where it was made.
        interpreter.standardOutput = Bind([this](const std::string& text) { output += text + "\n"; });
        interpreter.errorOutput = Bind([this](const std::string& text) { output += "ERROR " + text + "\n"; });
    }

    Interpreter interpreter;
    std::string output;
};

std::string OutputOf(std::string_view source)
{
    TestProgram program(source);
    program.interpreter.RunUntilDone(10);
    // A script that waits, or isn't finished after the 10, is still running here and fails the
    // test, so sources for this helper have to end by themselves.
    EXPECT_FALSE(program.interpreter.IsRunning());
    return program.output;
}

struct Case {
    std::string_view source, output;
};

// The expected texts leave out the last line break, which is added here.
void ExpectOutputs(std::initializer_list<Case> cases)
{
    for (const auto& [source, output] : cases)
        EXPECT_EQ(OutputOf(source), std::string(output) + "\n") << source;
}

} // namespace

TEST(MiniScriptTest, OperatorsBindAndCalculate)
{
    // Comparisons chain: 1 < 3 < 2 means 1 < 3 and 3 < 2 and gives 0, where working from the left
    // would compare 1 < 2 and give 1. Truth has degrees: "not" gives 1 - 0.25 = 0.75, "and"
    // multiplies to 0.25, and "or" gives 0.5 + 0.5 - 0.25 = 0.75. The unknown names raise no error
    // because the left side has settled the result. A text times 2.5 has 3 * 2.5 = 7.5 letters,
    // cut to 7.
    ExpectOutputs({
        {"print 1 + 2 * 3 - 4 / 2", "5"},
        {"print 7 - 2 - 1", "4"},
        {"print -2^2", "-4"},
        {"print 2^-1", "0.5"},
        {"print 17 % 5", "2"},
        {"print 1/3", "0.333333"},
        {"print 10^12", "1000000000000"},
        {"print 1/3 * 10^11", "3.333333E+010"},
        {"print 1/10^7", "1.000000E-007"},
        {"print 1/0", "Infinity"},
        {"print 1 < 2 < 3", "1"},
        {"print 1 < 3 < 2", "0"},
        {"print not 1 == 2", "1"},
        {"print not 0.25", "0.75"},
        {"print 0.5 and 0.5", "0.25"},
        {"print 0.5 or 0.5", "0.75"},
        {"print 1 or unknown", "1"},
        {"print 0 and unknown", "0"},
        {"print \"a\" + 1 + null", "a1"},
        {"print \"say \"\"hi\"\"\"", "say \"hi\""},
        {"print \"abc\" * 2.5", "abcabca"},
        {"print \"abcdef\" / 3", "ab"},
        {"print \"stop.mini\" - \".mini\"", "stop"},
        {"print \"a\" < \"b\"", "1"},
        {"print [1, 2] + [3]", "[1, 2, 3]"},
        {"print [1, 2] * 2", "[1, 2, 1, 2]"},
        {"print {\"a\": 1, \"b\": 2} + {\"a\": 3}", "{\"a\": 3, \"b\": 2}"},
        {"print [1, {\"a\": [2]}] == [1, {\"a\": [2]}]", "1"},
        {"print [1, 2] == [2, 1]", "0"},
    });
}

TEST(MiniScriptTest, StatementsControlTheFlow)
{
    // A range in a for loop is stepped through without being built, or 10^12 numbers would break
    // the memory limit. The loop keeps its position in __i_idx, which the script may change: from
    // 0, adding 3 and the loop's own step leads to 4, so 9 is followed by 5 and then 1. For the
    // map, the last digit of "a=10" and "2=b1" is that position, not part of the value.
    ExpectOutputs({
        {"if 0 then print 1 else print 2", "2"},
        {"if 0 then\nprint 1\nelse if 1 then\nprint 2\nelse\nprint 3\nend if", "2"},
        {"x = 3\nif x > 2 then x = 0\nprint x", "0"},
        {"i = 0\nwhile true\ni += 1\nif i == 3 then continue\nif i > 5 then break\nprint i\nend while", "1\n2\n4\n5"},
        {"x = 0\nwhile x != \"2a\"\nx = x + 1\nif x == 2 then x = x + \"a\"\nend while\nprint x", "2a"}, // The number becomes a text.
        {"for i in range(3, 1)\nfor j in [1, 2]\nif j == 2 then continue\nprint i * 10 + j\nend for\nend for", "31\n21\n11"},
        {"for i in range(1, 10^12)\nif i == 3 then break\nprint i\nend for", "1\n2"},
        {"x = range(1, 2)\nfor i in range(1, 10^12)\nif i == 3 then break\nend for\nfor i in range(1, 10^12)\nbreak\nend for\nprint [x, i]",
         "[[1, 2], 1]"},
        {"for i in range(9, 0, -1)\nprint [i, range(i, 9)[0]]\n__i_idx += 3\nend for", "[9, 9]\n[5, 5]\n[1, 1]"},
        {"for c in \"aäz\"\nprint c\nend for", "a\nä\nz"},
        {"for e in {\"a\": 1, 2: \"b\"}\nprint e.key + \"=\" + e.value + __e_idx\nend for", "a=10\n2=b1"},
        {"x = 1; x *= 5; x -= 2 // a comment\nprint x", "3"},
        {"x = [1,\n  2 +\n  3,\n]\nprint x", "[1, 5]"},
        {"print 1\nreturn\nprint 2", "1"},
        {"\xEF\xBB\xBFx = 1\r\nif x then\r\n\tprint x\r\nend if\r\n", "1"}, // As some editors save it.
        {"print (1 + 2) * 3", "9"},
        {"print -1", "-1"},
    });
}

TEST(MiniScriptTest, FunctionsTakeDefaultsAndSeeTheirSurroundings)
{
    // Naming a function calls it, so f + f is 7 + 7, while @f stands for the function itself. An
    // assignment inside a function makes a local variable: both calls of f read the global 1 and
    // return 2, and x stays 1 unless it is set through globals. Each call of counter has its own
    // count, so a, called twice before the print, shows 3 and b shows 1.
    ExpectOutputs({
        {"f = function(a, b=2, c)\nreturn [a, b, c]\nend function\nprint f(1)", "[1, 2, null]"},
        {"f = function\nreturn 7\nend function\nprint f + f", "14"},
        {"f = function(x)\nreturn x * 2\nend function\ng = @f\nprint g(4)", "8"},
        {"f = function(a, b=\"x\")\nend function\nprint @f", "function(a, b=\"x\")"},
        {"x = 1\nf = function\nx = x + 1\nreturn x\nend function\nprint [f, f, x]", "[2, 2, 1]"},
        {"x = 1\nf = function\nglobals.x = x + 1\nend function\nf\nf\nprint x", "3"},
        {"counter = function\ncount = 0\nreturn function\nouter.count = count + 1\nreturn count\nend function\nend function\n"
         "a = counter\nb = counter\na\na\nprint [a, b]",
         "[3, 1]"},
        {"f = function(n)\nif n < 2 then return n\nreturn f(n - 1) + f(n - 2)\nend function\nprint f(15)", "610"},
        {"f = function(a)\nlocals[\"b\"] = 5\nreturn locals\nend function\nprint f(1)", "{\"a\": 1, \"b\": 5}"},
        {"apply = function(f, x)\nreturn f(x)\nend function\nprint apply(@abs, -3)", "3"},
    });
}

TEST(MiniScriptTest, MapsInheritFromMaps)
{
    // The call x.describe finds the function in Square, two steps up. There super has to mean the
    // parent of Square, where the function was found; taken from x, it would lead to
    // Square.describe again. Meanwhile self stays x, so Shape's function reads 4 sides and not 0.
    const std::string_view classes = R"(
        Shape = {"sides": 0}
        Shape.describe = function(prefix="a")
            return prefix + " shape of " + self.sides
        end function
        Square = new Shape
        Square.sides = 4
        Square.describe = function(prefix="a")
            return super.describe(prefix) + "!"
        end function
        Tiny = new Square
        x = new Tiny
    )";
    const Case cases[] = {
        {"print x.describe", "a shape of 4!"},
        {"print x.describe(\"my\")", "my shape of 4!"},
        {"print [x isa Shape, x isa map, Shape isa Square, 5 isa number, \"\" isa string]", "[1, 1, 0, 1, 1]"},
        {"print x.hasIndex(\"sides\")", "0"},
        {"string.shout = function\nreturn self.upper + \"!\"\nend function\nprint \"hey\".shout", "HEY!"},
        {"list.second = function(self)\nreturn self[1]\nend function\nprint [5, 6].second", "6"},
    };
    for (const auto& [source, output] : cases)
        EXPECT_EQ(OutputOf(std::string(classes) + std::string(source)), std::string(output) + "\n") << source;
}

TEST(MiniScriptTest, SequencesAreReadAndChanged)
{
    // Positions count letters, not bytes, so "häuser" has length 6 and s[:-4] is its first two.
    // After push, insert and remove the list is [7, 1, 2, 5]; the elements of the print are worked
    // out from left to right, so pop and pull have shortened x before it is shown. The second
    // argument of indexOf is a position to search after. A map keeps the order of insertion, and a
    // key removed and set again goes to the end.
    ExpectOutputs({
        {"s = \"häuser\"\nprint [s[0], s[-1], s[1:3], s[:-4], s[2:], s.len]", "[\"h\", \"r\", \"äu\", \"hä\", \"user\", 6]"},
        {"x = [1, 2, 3, 4]\nx[-1] = 9\nprint [x[0], x[1:3], x[-2:], x]", "[1, [2, 3], [3, 9], [1, 2, 3, 9]]"},
        {"x = [3, 1, 2]\nx.push 5\nx.insert 0, 7\nx.remove 1\nprint [x.pop, x.pull, x, x.len]", "[5, 7, [1, 2], 2]"},
        {"x = [3, \"b\", 1, \"a\", null]\nprint x.sort", "[null, 1, 3, \"a\", \"b\"]"},
        {"x = [{\"k\": 2}, {\"k\": 1}]\nprint x.sort(\"k\", false)", "[{\"k\": 2}, {\"k\": 1}]"},
        {"print [[1, 2, 1].indexOf(1, 0), [1].indexOf(2), \"äbab\".indexOf(\"b\", 1), {\"a\": 5}.indexOf(5)]", "[2, null, 3, \"a\"]"},
        {"print [\"a,b,c\".split(\",\"), \"a b c\".split(\" \", 2), \"ab\".split(\"\"), [\"\", 1, \"c\"].join(\"-\")]",
         "[[\"a\", \"b\", \"c\"], [\"a\", \"b c\"], [\"a\", \"b\"], \"-1-c\"]"},
        {"print [\"a-a-a\".replace(\"a\", \"b\", 2), \"abcb\".remove(\"b\"), \"ac\".insert(1, \"b\"), \"12.5\".val, \"Ä\".lower, "
         "\"A\".code]",
         "[\"b-b-a\", \"acb\", \"abc\", 12.5, \"ä\", 65]"},
        {"m = {}\nfor i in range(1, 20)\nm[i] = i\nend for\nfor i in range(1, 17)\nm.remove i\nend for\nm[1] = 0\nprint m",
         "{18: 18, 19: 19, 20: 20, 1: 0}"},
        {"m = {[1, 2]: \"pair\"}\nprint [m[[1, 2]], m.hasIndex([2, 1]), m.len, m.indexes, m.values]",
         "[\"pair\", 0, 1, [[1, 2]], [\"pair\"]]"},
        {"x = [[1, 2, 2], 3]\nprint [x[0].sum, x.hasIndex(-2), x.hasIndex(2), x[0].replace(2, 5)]", "[5, 1, 0, [1, 5, 5]]"},
        {"print [round(2.345, 2), floor(-1.5), ceil(1.2), sign(-3), bitAnd(6, 3), char(228), range(0, 1, 0.25), atan(1, 0) == pi / 2]",
         "[2.35, -2, 2, -1, 2, \"ä\", [0, 0.25, 0.5, 0.75, 1], 1]"},
        {"rnd 5\na = rnd\nrnd 5\nprint [a == rnd, 0 <= a < 1, [1, 2, 3].shuffle]", "[1, 1, null]"},
    });
}

TEST(MiniScriptTest, AnErrorTellsItsLineAndLeavesTheFunction)
{
    // An error ends the function it happens in, which then returns null, and the caller goes on:
    // "null" and 2 still appear. Outside of functions it ends the script. The line is that of the
    // failing statement, 3, not that of the call, 5.
    ExpectOutputs({
        {"print 1\nprint nobody\nprint 2", "1\nERROR There is no variable called nobody (line 2)"},
        {"f = function\nx = [1]\nreturn x[5]\nend function\nprint f\nprint 2", "ERROR There is no element 5 among 1 (line 3)\nnull\n2"},
        {"{\"a\": 1}.b", "ERROR This map has no element 'b' (line 1)"},
        {"x = 5\nx.y = 1", "ERROR An element of this number can't be set (line 2)"},
        {"[1] < 2", "ERROR Impossible: list < number (line 1)"},
        {"x = 5\nx(1)", "ERROR A number can't be called (line 2)"},
        {"f = function(a)\nend function\nf 1, 2", "ERROR There are too many arguments (line 3)"},
        {"\"a\".replace(\"\", \"b\")", "ERROR The argument oldval of replace can't be '' (line 1)"},
        {"abs [1]", "ERROR The argument x of abs can't be list (line 1)"},
        {"x = {}\nx.__isa = x\nprint x.y", "ERROR A map inherits from itself (line 3)"},
    });
}

TEST(MiniScriptTest, SourceThatIsWrongIsRefused)
{
    const std::string deep(100'000, '(');
    std::string deepBlocks;
    for (int i = 0; i < 10'000; ++i)
        deepBlocks += "if 1 then\n";
    const struct {
        std::string source;
        int line;
        std::string_view message;
    } cases[] = {
        {"x = 1\ny = = 2", 2, "'=' can't stand here"},
        {"if 1 then\nprint 2", 2, "'end if' is missing before the end of the script"},
        {"while 1\nend if", 2, "'end while' is missing before 'end'"},
        {"end while", 1, "'end' can't stand here"},
        {"break", 1, "'break' can't stand here"},
        {"x = \"abc\n", 1, "A string has no end"},
        {"f = function(a=b)\nend function", 1, "'b' can't stand here"},
        {"x = 3 4", 1, "'4' can't stand here"},
        {"function jump(x)\nend function", 1, "'jump' can't stand here"},
        {"x = 3\nlocals = x", 2, "locals can't be set"},
        {"f = function\nreturn 1\nend function\ng = function(a, a)\nend function", 5, "Two parameters are called a"},
        {"x = #", 1, "A script can't contain '#' here"},
        {"1 + 2 = 3", 1, "'=' can't stand here"},
        {deep, 1, "Too much lies within each other"},
        {"x = " + std::string(100'000, '-') + "1", 1, "Too much lies within each other"},
        {deepBlocks, 50, "Too much lies within each other"},
    };
    for (const auto& [source, line, message] : cases) {
        try {
            const Interpreter program(*CompileScript(source));
            // Reached only if the source compiles after all. Only its first 50 characters are
            // shown, as some sources have 100,000.
            ADD_FAILURE() << source.substr(0, 50);
        } catch (const ScriptError& error) {
            EXPECT_EQ(error.what(), message);
            EXPECT_EQ(error.line, line) << message;
        }
    }
}

TEST(MiniScriptTest, SlowStepsCountByTheirTime)
{
    // Each round builds a text of 200,000 letters, so a few steps use up much time. The limit of
    // 0.05 is longer than a slice of 0.01, so the time of several slices has to add up.
    TestProgram program("s = \"a\" * 100000\nwhile true\nx = s + s\nend while", {.seconds = 0.05});
    for (int i = 0; i < 100 && program.interpreter.IsRunning(); ++i)
        program.interpreter.RunUntilDone(0.01);
    // Time may run out on any line of the loop, so the line number is left open.
    EXPECT_TRUE(program.output.starts_with("ERROR The script runs too long without a wait (line ")) << program.output;
}

TEST(MiniScriptTest, NoScriptCrashesOrHangs)
{
    ExpectOutputs({
        {"f = function\nf\nf\nend function\nf", "ERROR Too many functions call each other (line 2)"},
        {"while true\nend while", "ERROR The script runs too long without a wait (line 1)"},
        {"x = []\nwhile true\nx = [x, x]\nend while", "ERROR The script uses too much memory (line 3)"},
        {"x = \"a\" * 10^18", "ERROR The script needs too much memory (line 1)"},
        {"x = range(1, 10^9)", "ERROR The script needs too much memory (line 1)"},
        // They hold themselves.
        {"x = [1]\nx.push x\ny = [1]\ny.push y\nprint x\nprint x == y", "[1, [...]]\n1"},
        {"m = {}\nm.self = m\nm[m] = m\nprint m", "{\"self\": {...}, {...}: {...}}"},
        // Sixty lists, but 2^60 ways through them.
        {"x = [1]\ny = [1]\nfor i in range(1, 60)\nx = [x, x]\ny = [y, y]\nend for\nprint x == y", "1"},
        {"x = [1]\nfor i in range(1, 40)\nx = [x, x]\nend for\nprint x", "ERROR The script needs too much memory (line 5)"},
        // Garbage in circles, eight times as much as a script may have.
        {"for i in range(1, 10000)\nx = [i, range(1, 400)]\nx.push x\nend for\nprint x[0]", "10000"},
        // A single step that would take for ever.
        {"a = \"a\" * 500000\nb = a + \"\"\nx = [a, b] * 50000\nx.sort", "ERROR The script does too much at once (line 4)"},
        {"x = [[0] * 30000] * 20\nprint str(x)", "ERROR The script does too much at once (line 2)"},
        {"x = \"a\" * 500000\nprint x.indexOf(\"a\" * 250000 + \"b\")", "null"},
        // One list is many keys, and then grows.
        {"x = [0]\nm = {1:1, 2:2, 3:3, 4:4, 5:5, 6:6, 7:7, 8:8, 9:9}\nfor i in range(1, 8000)\nx[0] = i\nm[x] = i\nend for\n"
         "for i in range(1, 100000)\nx.push i\nend for\nm += {}",
         "ERROR The script does too much at once (line 10)"},
        // A long chain of lists is followed, compared and freed without a deep stack.
        {"x = []\ny = []\nfor i in range(1, 10000)\nx = [x]\ny = [y]\nend for\nprint x == y", "1"},
    });
}

TEST(MiniScriptTest, LongTextsCostTime)
{
    TestProgram program("x = \"a\" * 8000000\nprint x.upper", {});
    program.interpreter.RunUntilDone(10);
    EXPECT_EQ(program.output, "ERROR The script does too much at once (line 2)\n");
}

TEST(MiniScriptTest, AProgramThatFailsOnAndOnIsStopped)
{
    const std::string output = OutputOf("f = function\nx = nobody\nend function\nwhile true\nf\nend while");
    // Each call of f fails and returns, so the loop would go on reporting. The script is stopped
    // once it has written 100 errors.
    EXPECT_EQ(std::ranges::count(output, '\n'), 100);
}

TEST(MiniScriptTest, AProgramRunsInSlices)
{
    TestProgram endless("i = 0\nwhile true\ni += 1\nend while", {});
    // The slice ends in the middle of the loop; the next one continues with the same i, which can
    // be read in between.
    endless.interpreter.RunUntilDone(0.001);
    EXPECT_TRUE(endless.interpreter.IsRunning());
    const double count = endless.interpreter.FindVariable("i").AsNumber();
    endless.interpreter.RunUntilDone(0.001);
    EXPECT_GT(endless.interpreter.FindVariable("i").AsNumber(), count);
    endless.interpreter.Stop();
    // After Stop a further run does nothing, so even this endless loop returns.
    endless.interpreter.RunUntilDone();
    EXPECT_FALSE(endless.interpreter.IsRunning());

    TestProgram patient("print 1\nyield\nprint 2\nwait 1.5\nprint name\n5 + 1");
    // Receives the value of a statement that is only an expression, here 5 + 1. No line break is
    // added, so the text ends with "= 6".
    patient.interpreter.implicitOutput = Bind([&](const std::string& text) { patient.output += "= " + text; });
    patient.interpreter.SetGlobal("name", "Ann");
    patient.interpreter.RunUntilDone();
    EXPECT_EQ(patient.output, "1\n");
    // The first run stopped at the yield. The wait of 1.5 starts at time 0, so it still holds at 1
    // and is over at 2, when the last two statements run.
    for (const double now : {0, 0, 1, 2}) {
        EXPECT_TRUE(patient.interpreter.IsRunning()) << patient.output;
        Time::unscaledTime = now;
        patient.interpreter.RunUntilDone();
    }
    EXPECT_EQ(patient.output, "1\n2\nAnn\n= 6");
    EXPECT_FALSE(patient.interpreter.IsRunning());

    patient.output.clear();
    patient.interpreter.Restart();
    patient.interpreter.RunUntilDone();
    EXPECT_EQ(patient.output, "1\n");
}

TEST(MiniScriptTest, TheHostAddsFunctions)
{
    const IntrinsicRegistration ask({"ask", {{"question"}, {"tries", 2.0}}, [](IntrinsicCall& call) -> ScriptValue {
                                         // A function that waits is called again in a later slice
                                         // and finds in partialResult what it gave to Wait. With
                                         // two tries it sees nothing, then 1, then 2, and answers
                                         // on the third call; with 0 tries it answers at once.
                                         const double before = call.partialResult.IsUnset() ? 0 : call.partialResult.AsNumber();
                                         if (before < call.Number(1))
                                             return call.Wait(before + 1);
                                         return call.heap.NewString(std::string(call.Get<ScriptString>(0).text) + "!");
                                     }});
    // It looks for the name from where the script stands, so it finds the local variable of f that
    // called it.
    const IntrinsicRegistration visible({"visible", {}, [](IntrinsicCall& call) { return call.interpreter.FindVariable("secret"); }});
    EXPECT_THROW(IntrinsicRegistration({"ask", {}, nullptr}), std::logic_error);
    EXPECT_THROW(IntrinsicRegistration({"print", {}, nullptr}), std::logic_error);

    TestProgram program("f = function\nsecret = ask(\"who\")\nreturn visible\nend function\nprint [f, ask(\"what\", 0)]");
    // Starts at 1 for the run in the head of the loop. The two waits of the first ask end two
    // slices, and the third finishes the script.
    int slices = 1;
    for (program.interpreter.RunUntilDone(); program.interpreter.IsRunning(); ++slices)
        program.interpreter.RunUntilDone();
    EXPECT_EQ(slices, 3);
    EXPECT_EQ(program.output, "[\"who!\", \"what!\"]\n");
}

TEST(MiniScriptTest, AFunctionOfTheHostCantRunItsOwnScript)
{
    const IntrinsicRegistration goOn({"goOn", {}, [](IntrinsicCall& call) {
                                          // The script is already running, so this call has to
                                          // return without running a line; otherwise 2 would be
                                          // printed twice or out of turn. Restart throws instead.
                                          call.interpreter.RunUntilDone();
                                          EXPECT_THROW(call.interpreter.Restart(), std::logic_error);
                                          return ScriptValue();
                                      }});
    EXPECT_EQ(OutputOf("print 1\ngoOn\nprint 2"), "1\n2\n");
}

TEST(MiniScriptTest, AFunctionOfTheHostWaitsForATask)
{
    World::Reset();
    static int started;
    started = 0;
    const IntrinsicRegistration show({"show", {{"frames"}}, [](IntrinsicCall& call) {
                                          // The number is handed over as a parameter because a
                                          // coroutine keeps its parameters in its own frame,
                                          // whereas captures belong to the lambda object, which is
                                          // gone once this expression ends.
                                          return call.WaitFor([](std::int64_t frames) -> Task<> {
                                              ++started;
                                              for (; frames > 0; --frames)
                                                  co_await NextFrame{};
                                          }(call.Integer(0)));
                                      }});
    TestProgram program("show 0\nprint 0\nshow 2\nprint 2\nshow 1\nprint 1");
    std::vector<std::string> outputs;
    for (program.interpreter.RunUntilDone(); program.interpreter.IsRunning(); program.interpreter.RunUntilDone()) {
        outputs.push_back(program.output);
        World::Frame(0.1f);
    }
    // The first show is done at once, so 0 is printed in the first run. The next takes two frames,
    // which gives two equal entries, and the last takes one.
    EXPECT_EQ(outputs, (std::vector<std::string>{"0\n", "0\n", "0\n2\n"}));
    EXPECT_EQ(program.output, "0\n2\n1\n");
    // A waiting call is visited in several slices, but its task is started only once per show.
    EXPECT_EQ(started, 3);
}

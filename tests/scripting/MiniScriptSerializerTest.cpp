/*
 * Sends scripts through their stored JSON form and checks that they still behave as they should.
 * Hand-written lines, or what SerializeScript makes of a compiled script, go through
 * DeserializeScript, and OutputOf runs the resulting routine and collects its text. Written goes
 * the other way and shows the JSON of a single operand. The fixture resets the world and loads the
 * settings before each test.
 */
#include "scripting/miniscript/MiniScriptSerializer.h"

#include "data/Settings.h"
#include "engine/Json.h"
#include "engine/Log.h"
#include "engine/World.h"
#include "scripting/miniscript/Interpreter.h"
#include "scripting/miniscript/ScriptCompiler.h"

namespace
{

// Prints and errors go into one string in the order they come, so a single comparison covers both.
// The 10 bounds a script that would not end.
std::string OutputOf(const ScriptRoutine& script)
{
    Interpreter interpreter(script);
    std::string output;
    interpreter.standardOutput = Bind([&](const std::string& text) { output += text + "\n"; });
    interpreter.errorOutput = interpreter.standardOutput;
    interpreter.RunUntilDone(10);
    return output;
}

/// How the writer spells an operand.
JsonValue Written(const ScriptOperand& operand)
{
    const ScriptRoutine script{.lines = {{.opcode = ScriptOpcode::Assign, .a = operand}}};
    return JsonValue::Parse(MiniScriptSerializer::SerializeScript(script))[0]["ra"];
}

class MiniScriptSerializerTest : public testing::Test
{
protected:
    MiniScriptSerializerTest()
    {
        World::Reset();
        Settings::Load("sample/settings.json");
    }
};

} // namespace

TEST_F(MiniScriptSerializerTest, AStoredScriptRuns)
{
    const std::string_view json = R"([
        {"o": 1, "l": {"t": 8, "s": "a"}, "ra": {"t": 2, "s": "3"}, "x": 1},
        {"o": 1, "l": {"t": 8, "s": "f"}, "ra": {"t": 7, "s": "[\"[{\\\"o\\\":3,\\\"l\\\":{\\\"t\\\":9,\\\"s\\\":\\\"0\\\"},\\\"ra\\\":{\\\"t\\\":8,\\\"s\\\":\\\"x\\\"},\\\"rb\\\":{\\\"t\\\":2,\\\"s\\\":\\\"0.5\\\"}},{\\\"o\\\":27,\\\"ra\\\":{\\\"t\\\":9,\\\"s\\\":\\\"0\\\"}}]\",\"x\",\"{\\\"t\\\":2,\\\"s\\\":\\\"7\\\"}\"]"}},
        {"o": 25, "l": {"t": 9, "s": "900"}, "ra": {"t": 8, "s": "f"}, "rb": {"t": 2, "s": "0"}},
        {"o": 18, "l": {"t": 8, "s": "b"}, "ra": {"t": 5, "s": "[{\"t\":9,\"s\":\"900\"},{\"t\":6,\"s\":null},{\"t\":99,\"s\":\"?\"}]"}},
        {"o": 1, "l": {"t": 10, "s": "[{\"t\":8,\"s\":\"b\"},{\"t\":2,\"s\":\"-1\"}]"}, "ra": {"t": 8, "s": "a"}},
        {"o": 24, "ra": {"t": 8, "s": "b"}},
        {"o": 25, "ra": {"t": 8, "s": "print"}, "rb": {"t": 2, "s": "1"}},
        {"o": 20, "ra": {"t": 2, "s": "9"}},
        {"o": 24, "ra": {"t": 8, "s": "missing"}},
        {}
    ])";
    EXPECT_EQ(OutputOf(MiniScriptSerializer::DeserializeScript(json)), "[7.5, null, 3]\n");
    for (const std::string_view empty : {"[]", "[{}]"})
        EXPECT_EQ(OutputOf(MiniScriptSerializer::DeserializeScript(empty)), "");
}

/// A sequence for a loop alone has no elements, but here a jump leads back to a line that takes a part of it.
TEST_F(MiniScriptSerializerTest, AnyLineMaySeeWhatALoopSees)
{
    const std::string_view json = R"([
        {"o": 20, "ra": {"t": 2, "s": "7"}},
        {"o": 24, "ra": {"t": 2, "s": "0"}},
        {"o": 24, "ra": {"t": 2, "s": "2"}},
        {"o": 25, "l": {"t": 9, "s": "1"}, "ra": {"t": 10, "s": "[{\"t\":9,\"s\":\"0\"},{\"t\":3,\"s\":\"slice\"}]"}, "rb": {"t": 2, "s": "2"}},
        {"o": 24, "ra": {"t": 9, "s": "1"}},
        {"o": 25, "ra": {"t": 8, "s": "print"}, "rb": {"t": 2, "s": "1"}},
        {"o": 27},
        {"o": 24, "ra": {"t": 2, "s": "4"}},
        {"o": 24, "ra": {"t": 2, "s": "9"}},
        {"o": 25, "l": {"t": 9, "s": "0"}, "ra": {"t": 8, "s": "range"}, "rb": {"t": 2, "s": "2"}},
        {"o": 30, "l": {"t": 9, "s": "2"}, "ra": {"t": 9, "s": "0"}},
        {"o": 20, "ra": {"t": 2, "s": "1"}}
    ])";
    EXPECT_EQ(OutputOf(MiniScriptSerializer::DeserializeScript(json)), "[4, 5]\n");
}

TEST_F(MiniScriptSerializerTest, ACompiledScriptSurvivesItsFile)
{
    const auto script = CompileScript(R"(
        Shape = {"sides": 4, "list": [1, [2, "zwölf"], null]}
        Shape.text = function(before="<", after)
            count = function
                return self.sides
            end function
            return before + self.sides + after
        end function
        for word in (new Shape).list + [(new Shape).text, 1/3, -0.5]
            if word == 1 or word == null then continue
            print word
        end for
        print nobody
    )");
    const std::string output = OutputOf(*script);
    EXPECT_EQ(output, "[2, \"zwölf\"]\n<4\n0.333333\n-0.5\nThere is no variable called nobody (line 13)\n");
    EXPECT_EQ(OutputOf(MiniScriptSerializer::DeserializeScript(MiniScriptSerializer::SerializeScript(*script))), output);
    EXPECT_EQ(OutputOf(MiniScriptSerializer::DeserializeScript(MiniScriptSerializer::SerializeScript(*script, true))), output);
}

TEST_F(MiniScriptSerializerTest, NumbersAreWrittenAlike)
{
    // Whole numbers are written in full, others with at most six decimals, so 1.23456789 becomes
    // 1.234568. Very small numbers and large ones with a fraction take an exponent of three
    // digits, and minus zero loses its sign.
    const std::pair<double, std::string_view> cases[] = {{3, "3"},
                                                         {0.5, "0.5"},
                                                         {1e-7, "1.000000E-007"},
                                                         {1.23456789, "1.234568"},
                                                         {123456789012, "123456789012"},
                                                         {-2.5e-9, "-2.500000E-009"},
                                                         {12345678901.5, "1.234568E+010"},
                                                         {-0.0, "0"}};
    for (const auto& [number, text] : cases)
        EXPECT_EQ(Written({.type = ValueTypes::ValNumber, .number = number}), (JsonValue::Members{{"t", 2}, {"s", text}}));
}

TEST_F(MiniScriptSerializerTest, MarkedStringsAreEnciphered)
{
    const auto text = [](std::string value) { return ScriptOperand{.type = ValueTypes::ValString, .text = std::move(value)}; };
    // The mark counts only at the start of a text: here it stands in the middle, so the operand
    // stays an ordinary string of type 3.
    EXPECT_EQ(Written(text("a<E>b")), (JsonValue::Members{{"t", 3}, {"s", "a<E>b"}}));
    const JsonValue secret = Written(text("<E>Shop.<E>Price"));
    EXPECT_EQ(secret["t"], JsonValue(4));
    const auto form = secret["s"].As<std::string>();
    EXPECT_EQ(form.find("Price"), form.npos);
    // Read and written again it is still a secret.
    EXPECT_EQ(Written({.type = ValueTypes::ValEString, .text = form}), secret);

    const IntrinsicRegistration reveal({"reveal", {{"text"}}, [](IntrinsicCall& call) -> ScriptValue {
                                            return call.heap.NewString(MiniScriptSerializer::EValStrict(call.arguments[0]));
                                        }});
    const auto script = CompileScript("x = \"<E>Shop.Prïce\"\nprint reveal(x)\nprint x == \"" + form + "\"\nreveal \"plain\"");
    EXPECT_EQ(OutputOf(MiniScriptSerializer::DeserializeScript(MiniScriptSerializer::SerializeScript(*script))),
              "Shop.Pr?ce\n0\n[MINI] Error : 1 (line 4)\n");
}

TEST_F(MiniScriptSerializerTest, AMalformedLineIsLogged)
{
    // Among these are a temporary that is no whole number, an index without its second operand,
    // and a function whose parameter "a" has no default after it.
    const std::string_view values[] = {R"({"t": 2, "s": "three"})", R"({"t": 9, "s": "1.5"})",
                                       R"({"t": 5, "s": "[{"})",    R"({"t": 10, "s": "[{\"t\":0}]"})",
                                       R"({"t": 7, "s": "[]"})",    R"({"t": 7, "s": "[\"[]\",\"a\"]"})",
                                       R"({"t": "two"})",           R"(5)"};
    for (const std::string_view value : values) {
        // A new capture for each value, so that an entry logged for an earlier one can't satisfy
        // the check.
        const LogCapture log;
        EXPECT_ANY_THROW(MiniScriptSerializer::DeserializeScript(fmt::format(R"([{{"o": 1, "ra": {}}}])", value))) << value;
        EXPECT_TRUE(log.Has("[MDC] ", LogLevel::Error)) << value;
    }
    const LogCapture log;
    EXPECT_ANY_THROW(MiniScriptSerializer::DeserializeScript("{\"o\": 1}"));
    EXPECT_ANY_THROW(MiniScriptSerializer::DeserializeScript("[{\"o\": 31}]"));
    // What reads well may still make no sense.
    for (const std::string_view line :
         {R"({"o": 20, "ra": {"t": 2, "s": "5"}})", R"({"o": 25, "ra": {"t": 8, "s": "f"}})", R"({"o": 1, "l": {"t": 2, "s": "1"}})"})
        EXPECT_THROW(OutputOf(MiniScriptSerializer::DeserializeScript(fmt::format("[{}]", line))), ScriptError) << line;
}

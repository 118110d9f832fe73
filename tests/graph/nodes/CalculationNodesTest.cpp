/*
 * Checks nodes that calculate, by tables of inputs and expected outputs. Expect hands each row to
 * Calculate, which builds a graph around one node, sets the inputs as defaults in the order of the
 * connectors and reads the outputs in theirs; IsNearlyEqual then compares them pair by pair.
 * Inputs that a row leaves out keep the defaults of the node. Tests that need scene objects or
 * wires build a TestGraph themselves and read outputs by name. Input without a result has to end
 * in a std::runtime_error.
 */
#include <limits>

#include "engine/Transform.h"
#include "engine/input/Input.h"
#include "engine/physics/Contact.h"
#include "tests/graph/TestGraph.h"
#include "timeline/EaseValue.h"

using namespace Zub;

namespace
{

using reflect::Value;

// Not equal to itself, so that a plain == would reject a node that rightly gives it.
constexpr float NaN = std::numeric_limits<float>::quiet_NaN();
constexpr float infinity = std::numeric_limits<float>::infinity();
constexpr std::int32_t highest = std::numeric_limits<std::int32_t>::max();
constexpr std::int32_t lowest = std::numeric_limits<std::int32_t>::min();
// A value without a type. It stands for a missing text, array or object, and differs from an empty
// text.
const Value absent{};

// Wraps the literal in a std::string, the type in which the nodes take and give texts.
Value Text(const char* text)
{
    return std::string(text);
}

/// Lists within lists, each of which has the next one so often.
Value Nest(int depth, std::size_t width)
{
    // Each level makes the next list once and repeats it, so the recursion is only as deep as the
    // depth. Nest(5, 2) has 2 * 2 * 2 * 2 * 2 = 32 ends, while Nest(20, 10) takes 20 calls to make
    // but shows 10^20 ends to whoever walks through it.
    return depth == 0 ? absent : MakeArray(std::vector(width, Nest(depth - 1, width)));
}

// Allows a small difference between two floats. Everything else, also vectors and colours, goes by
// the == of Value, and an int doesn't pass for a float.
bool IsNearlyEqual(const Value& a, const Value& b)
{
    if (a.GetType() != reflect::TypeOf<float>() || b.GetType() != reflect::TypeOf<float>())
        return a == b;
    // NaN matches only NaN. The == has to stay beside the difference, because infinity minus
    // infinity is NaN and would fail the comparison with 1e-6.
    return std::isnan(a.As<float>()) ? std::isnan(b.As<float>()) : a == b || std::abs(a.As<float>() - b.As<float>()) < 1e-6f;
}

// One row of a table: the name under which the node is registered, its inputs from the first one
// on, and the values of its outputs.
struct Case {
    std::string_view node;
    std::vector<Value> inputs;
    std::vector<Value> results;
};

// The lists must also be equally long, so a row has to name every output of its node. A row that
// fails doesn't stop the ones after it, and its message shows the node, the inputs and what came
// out.
void Expect(std::initializer_list<Case> cases)
{
    for (const auto& [node, inputs, results] : cases) {
        const std::vector<Value> given = Calculate(node, inputs);
        EXPECT_TRUE(std::ranges::equal(given, results, IsNearlyEqual))
            << node << testing::PrintToString(inputs) << " gives " << testing::PrintToString(given);
    }
}

// Integers wrap around instead of failing: highest + 1 gives lowest, and 65537 * 65537 =
// 4295098369 keeps its lower 32 bits, 4295098369 - 4294967296 = 131073. For the same reason lowest
// stays itself when it is negated, made absolute or divided by -1. In C++ these are undefined for
// signed numbers, and the last one can trap, so a node can't leave them to the plain operators.
// Division by 0 gives 0 for integers but infinity for floats, and 7 / -2 is cut towards zero.
TEST(CalculationNodes, Numbers)
{
    // Order matters with odd input. Max gives its second input when a comparison with NaN fails:
    // (NaN, 1) gives 1, (1, NaN) gives NaN. Clamp looks at the lower limit first, so with the
    // limits 5 and 1 a 3 becomes 5 and a 7 becomes 1. Round takes halves to the even neighbour,
    // 2.5 to 2 and -3.5 to -4; adding 0.5 and cutting would spoil 0.49999997 and 8388609, where
    // the sum itself is rounded up. Lerp holds its share between 0 and 1: 2 acts as 1, and -1 as
    // 0.
    Expect({
        {"GraphNodeMathAddFloat", {1.f, 2.5f}, {3.5f}},
        {"GraphNodeMathAddInt", {highest, 1}, {lowest}},
        {"GraphNodeMathSubFloat", {1.f, 2.5f}, {-1.5f}},
        {"GraphNodeMathSubInt", {lowest, 1}, {highest}},
        {"GraphNodeMathMulFloat", {2.f, 2.5f}, {5.f}},
        {"GraphNodeMathMulInt", {65537, 65537}, {131073}},
        {"GraphNodeMathDivFloat", {1.f, 0.f}, {infinity}},
        {"GraphNodeMathDivInt", {7, -2}, {-3}},
        {"GraphNodeMathDivInt", {7, 0}, {0}},
        {"GraphNodeMathDivInt", {lowest, -1}, {lowest}},
        {"GraphNodeMathNegateFloat", {2.f}, {-2.f}},
        {"GraphNodeMathNegateInt", {lowest}, {lowest}},
        {"GraphNodeMathAbsFloat", {-2.f}, {2.f}},
        {"GraphNodeMathAbsInt", {-2}, {2}},
        {"GraphNodeMathAbsInt", {lowest}, {lowest}},
        {"GraphNodeMathSignFloat", {-0.f}, {1.f, true, false}},
        {"GraphNodeMathSignFloat", {NaN}, {-1.f, false, true}},
        {"GraphNodeMathSignInt", {0}, {1, true, false}},
        {"GraphNodeMathSignInt", {-3}, {-1, false, true}},
        {"GraphNodeMathMaxFloat", {NaN, 1.f}, {1.f}},
        {"GraphNodeMathMaxFloat", {1.f, NaN}, {NaN}},
        {"GraphNodeMathMaxInt", {2, 3}, {3}},
        {"GraphNodeMathMinFloat", {2.f, 3.f}, {2.f}},
        {"GraphNodeMathMinInt", {2, 3}, {2}},
        {"GraphNodeMathClampFloat", {7.f, 1.f, 5.f}, {5.f}},
        {"GraphNodeMathClampInt", {3, 5, 1}, {5}},
        {"GraphNodeMathClampInt", {7, 5, 1}, {1}},
        {"GraphNodeMathSqrt", {6.25f}, {2.5f}},
        {"GraphNodeMathCeil", {-1.5f}, {-1.f}},
        {"GraphNodeMathFloor", {-1.5f}, {-2.f}},
        {"GraphNodeMathRound", {2.5f}, {2.f}},
        {"GraphNodeMathRound", {-3.5f}, {-4.f}},
        {"GraphNodeMathRound", {0.49999997f}, {0.f}},
        {"GraphNodeMathRound", {8388609.f}, {8388609.f}},
        {"GraphNodeMathSin", {1.f}, {0.8414710f}},
        {"GraphNodeMathCos", {1.f}, {0.5403023f}},
        {"GraphNodeMathTan", {1.f}, {1.5574077f}},
        {"GraphNodeMathAsin", {0.5f}, {0.5235988f}},
        {"GraphNodeMathAcos", {0.5f}, {1.0471976f}},
        {"GraphNodeMathAtan", {1.f}, {0.7853982f}},
        {"GraphNodeMathAtan2", {1.f, 0.f}, {1.5707964f}},
        {"GraphNodeMathDegToRad", {180.f}, {3.1415927f}},
        {"GraphNodeMathRadToDeg", {1.f}, {57.29578f}},
        {"GraphNodeMathLerpFloat", {}, {0.f}},
        {"GraphNodeMathLerpFloat", {2.f, 4.f, 0.25f}, {2.5f}},
        {"GraphNodeMathLerpFloat", {2.f, 4.f, 2.f}, {4.f}},
        {"GraphNodeMathLerpVector2", {Vector2(1, 2), Vector2(3, 6), 0.5f}, {Vector2(2, 4)}},
        {"GraphNodeMathLerpVector3", {Vector3(1, 2, 3), Vector3(3, 6, 5), 0.5f}, {Vector3(2, 4, 4)}},
        {"GraphNodeMathLerpVector4", {Vector4(1, 2, 3, 4), Vector4(3, 6, 5, 8), -1.f}, {Vector4(1, 2, 3, 4)}},
        {"GraphNodeMathLerpColor", {Color::black, Color::white, 0.5f}, {Color(0.5f, 0.5f, 0.5f, 1)}},
    });
}

// The upper limit of the integers is left out, so 5 and 7 allow 5 and 6. Limits in the wrong order
// give the first one, and two equal colours leave no choice.
TEST(CalculationNodes, RandomNumbersLieBetweenTheirLimits)
{
    // Collects what came up. The comparison after the loop needs both numbers to appear within 100
    // draws, so it also notices a node that sticks to one of them.
    std::set<std::int32_t> drawn;
    for (int i = 0; i < 100; ++i) {
        drawn.insert(Calculate("GraphNodeMathRandomInt", {5, 7})[0].As<std::int32_t>());
        // Without inputs the node draws between its defaults, 0 and 1. Both ends are accepted.
        const float share = Calculate("GraphNodeMathRandomFloat", {})[0].As<float>();
        EXPECT_TRUE(share >= 0 && share <= 1);
    }
    EXPECT_EQ(drawn, (std::set<std::int32_t>{5, 6}));
    Expect({{"GraphNodeMathRandomInt", {5, 1}, {5}},
            {"GraphNodeMathRandomColour", {Color(1, 2, 3, 4), Color(1, 2, 3, 4)}, {Color(1, 2, 3, 4)}}});
}

// The inputs are the ease, the duration, the time that has passed, the start and the end.
TEST(CalculationNodes, Eases)
{
    using enum EasingFunctions::EaseType;
    // Time is held within the duration: 5 of 2 seconds gives the end, -3 the start. A duration of
    // 0 gives the end, 4, and not a division by zero. QuadEaseIn squares the share: 1 of 2 seconds
    // is 0.5, squared 0.25, and 10 + 0.25 * (20 - 10) = 12.5. The rows without a start and an end
    // pin the defaults of the nodes: halfway, the Vector4 still has a w of 0, and the colour is
    // white with half its alpha.
    Expect({
        {"GraphNodeMathEaseFloat", {Linear, 2.f, 1.f}, {0.5f}},
        {"GraphNodeMathEaseFloat", {Linear, 2.f, 5.f}, {1.f}},
        {"GraphNodeMathEaseFloat", {Linear, 2.f, -3.f}, {0.f}},
        {"GraphNodeMathEaseFloat", {Linear, 0.f, 0.f, 3.f, 4.f}, {4.f}},
        {"GraphNodeMathEaseFloat", {QuadEaseIn, 2.f, 1.f, 10.f, 20.f}, {12.5f}},
        {"GraphNodeMathEaseVector2", {Linear, 2.f, 1.f}, {Vector2(0.5f, 0.5f)}},
        {"GraphNodeMathEaseVector3", {Linear, 2.f, 1.f, Vector3(1, 2, 3), Vector3(3, 4, 7)}, {Vector3(2, 3, 5)}},
        {"GraphNodeMathEaseVector4", {Linear, 2.f, 1.f}, {Vector4(0.5f, 0.5f, 0.5f, 0)}},
        {"GraphNodeMathEaseColour", {Linear, 2.f, 1.f}, {Color(1, 1, 1, 0.5f)}},
    });
}

// MAdd multiplies by a number and then adds, SAdd multiplies part by part and then adds.
TEST(CalculationNodes, Vectors)
{
    // The parts differ within most of these vectors, so that a node which mixes up x and y, or two
    // of its inputs, gives a wrong sum. Only c has equal parts.
    const Vector2 a(1, 2), b(3, 4), c(10, 10);
    const Vector3 d(1, 2, 3), e(4, 5, 6), f(7, 8, 9);
    const Vector4 g(1, 2, 3, 4), h(5, 6, 7, 8);
    // For a, b and c, MAdd gives (1 * 3 + 10, 2 * 3 + 10) = (13, 16), and SAdd gives (1 * 3 + 10,
    // 2 * 4 + 10) = (13, 18). Normalise gives the zero vector for a length as small as 0.000005
    // instead of blowing it up to 1. Division by 0 isn't caught and makes each part infinite. The
    // order counts in Cross: right and up give forward, the other way round it would point
    // backward.
    Expect({
        {"GraphNodeVector2Add", {a, b}, {Vector2(4, 6)}},
        {"GraphNodeVector3Add", {d, e}, {Vector3(5, 7, 9)}},
        {"GraphNodeVector4Add", {g, h}, {Vector4(6, 8, 10, 12)}},
        {"GraphNodeVector2Subtract", {a, b}, {Vector2(-2, -2)}},
        {"GraphNodeVector3Subtract", {d, e}, {Vector3(-3, -3, -3)}},
        {"GraphNodeVector4Subtract", {g, h}, {Vector4(-4, -4, -4, -4)}},
        {"GraphNodeVector2Multiply", {a, 3.f}, {Vector2(3, 6)}},
        {"GraphNodeVector3Multiply", {d, 3.f}, {Vector3(3, 6, 9)}},
        {"GraphNodeVector4Multiply", {g, 3.f}, {Vector4(3, 6, 9, 12)}},
        {"GraphNodeVector2Divide", {a, 2.f}, {Vector2(0.5f, 1)}},
        {"GraphNodeVector3Divide", {d, 2.f}, {Vector3(0.5f, 1, 1.5f)}},
        {"GraphNodeVector4Divide", {g, 0.f}, {Vector4(infinity, infinity, infinity, infinity)}},
        {"GraphNodeVector2MAdd", {a, 3.f, c}, {Vector2(13, 16)}},
        {"GraphNodeVector3MAdd", {d, 3.f, f}, {Vector3(10, 14, 18)}},
        {"GraphNodeVector4MAdd", {g, 3.f, h}, {Vector4(8, 12, 16, 20)}},
        {"GraphNodeVector2Scale", {a, b}, {Vector2(3, 8)}},
        {"GraphNodeVector3Scale", {d, e}, {Vector3(4, 10, 18)}},
        {"GraphNodeVector4Scale", {g, h}, {Vector4(5, 12, 21, 32)}},
        {"GraphNodeVector2SAdd", {a, b, c}, {Vector2(13, 18)}},
        {"GraphNodeVector3SAdd", {d, e, f}, {Vector3(11, 18, 27)}},
        {"GraphNodeVector4SAdd", {g, h, g}, {Vector4(6, 14, 24, 36)}},
        {"GraphNodeVector2Normalise", {Vector2(3, 4)}, {Vector2(0.6f, 0.8f)}},
        {"GraphNodeVector2Normalise", {Vector2(0.000005f, 0)}, {Vector2()}},
        {"GraphNodeVector3Normalise", {Vector3(0, 0, 5)}, {Vector3(0, 0, 1)}},
        {"GraphNodeVector4Normalise", {Vector4(0, 0, 0, 5)}, {Vector4(0, 0, 0, 1)}},
        {"GraphNodeVector2Dot", {a, b}, {11.f}},
        {"GraphNodeVector3Dot", {d, e}, {32.f}},
        {"GraphNodeVector4Dot", {g, h}, {70.f}},
        {"GraphNodeVector3Cross", {Vector3::right, Vector3::up}, {Vector3::forward}},
        {"GraphNodeVector2Magnitude", {Vector2(3, 4)}, {5.f}},
        {"GraphNodeVector3Magnitude", {Vector3(2, 3, 6)}, {7.f}},
        {"GraphNodeVector4Magnitude", {Vector4(1, 1, 1, 1)}, {2.f}},
    });
}

// A missing text equals another missing one but not an empty one, and texts are compared with
// regard to case.
TEST(CalculationNodes, ComparisonsAndLogic)
{
    // The single nodes follow the usual rules for floats: NaN isn't equal to NaN, and 0 equals -0.
    // The Multi nodes put NaN into an order instead: it equals itself, so >= and <= hold as well,
    // and it lies below numbers, so 1 > NaN is true and 1 < NaN is false. Replacing one kind of
    // node by the other would therefore change results.
    Expect({
        {"GraphNodeComparisonEQFloat", {0.f, -0.f}, {true}},
        {"GraphNodeComparisonEQFloat", {NaN, NaN}, {false}},
        {"GraphNodeComparisonEQInt", {2, 3}, {false}},
        {"GraphNodeComparisonEQString", {absent, absent}, {true}},
        {"GraphNodeComparisonEQString", {absent, Text("")}, {false}},
        {"GraphNodeComparisonEQString", {Text("abc"), Text("ABC")}, {false}},
        {"GraphNodeComparisonNEQFloat", {NaN, NaN}, {true}},
        {"GraphNodeComparisonNEQInt", {2, 3}, {true}},
        {"GraphNodeComparisonNEQString", {Text("a"), Text("a")}, {false}},
        {"GraphNodeComparisonGTFloat", {3.f, 2.f}, {true}},
        {"GraphNodeComparisonGTInt", {2, 2}, {false}},
        {"GraphNodeComparisonGTEFloat", {2.f, 3.f}, {false}},
        {"GraphNodeComparisonGTEInt", {2, 2}, {true}},
        {"GraphNodeComparisonLTFloat", {2.f, 3.f}, {true}},
        {"GraphNodeComparisonLTInt", {2, 2}, {false}},
        {"GraphNodeComparisonLTEFloat", {3.f, 2.f}, {false}},
        {"GraphNodeComparisonLTEInt", {2, 2}, {true}},
        {"GraphNodeComparisonIsNull", {absent}, {true}},
        {"GraphNodeComparisonNotNull", {absent}, {false}},
        {"GraphNodeComparisonNotNull", {Text("")}, {true}},
        // ==, !=, >, >=, <, <=
        {"GraphNodeComparisonMultiInt", {3, 5}, {false, true, false, false, true, true}},
        {"GraphNodeComparisonMultiFloat", {NaN, NaN}, {true, false, false, true, false, true}},
        {"GraphNodeComparisonMultiFloat", {1.f, NaN}, {false, true, true, true, false, false}},
        {"GraphNodeLogicAnd", {true, false}, {false}},
        {"GraphNodeLogicOr", {false, true}, {true}},
        {"GraphNodeLogicXor", {true, true}, {false}},
        {"GraphNodeLogicNot", {false}, {true}},
    });
}

// A reference to a destroyed object has to count as no object, although the input still holds the
// same Ref.
TEST(CalculationNodes, DestroyedObjectsAreNone)
{
    TestGraph test;
    SceneObject& object = SceneObject::Create("Door");
    GraphNode& isNull = test.Add("GraphNodeComparisonIsNull", {{"INA", Ref<SceneObject>(&object)}});
    test.Begin();
    EXPECT_EQ(isNull.FindOutputConnector("OUTA")->GetValue(), Value(false));
    World::DestroyImmediate(&object);
    // The output has been read once already; the node begins anew here so that it works out its
    // answer again.
    isNull.Initialise();
    EXPECT_EQ(isNull.FindOutputConnector("OUTA")->GetValue(), Value(true));
}

// And must not look at its second input when the first is false, nor Or when the first is true.
// The second input may hang on a costly branch of the graph or on one that counts its calls.
TEST(CalculationNodes, LogicReadsOnlyWhatMatters)
{
    // Only the first row spells out std::tuple: the type of the list comes from it, and the other
    // rows are converted to it.
    for (const auto& [node, first, isSecondRead] : {std::tuple("GraphNodeLogicAnd", false, false),
                                                    {"GraphNodeLogicAnd", true, true},
                                                    {"GraphNodeLogicOr", true, false},
                                                    {"GraphNodeLogicOr", false, true}}) {
        TestGraph test;
        GraphNode& count = test.Add("TestCount");
        GraphNode& logic = test.Add(node, {{"INA", first}});
        // The counter is wired and not a default, because only a wire makes a read visible: a
        // counter that has been read can't process again until it is reset.
        test.Wire(count, "OUT", logic, "INB");
        test.Begin();
        // Nothing is worked out before somebody asks for an output, so this read sets off the
        // test.
        logic.FindOutputConnector("R")->GetValue();
        EXPECT_EQ(count.CanProcess(), !isSecondRead) << node << first;
    }
}

// Positions count units of UTF-16, in which the emoji takes two: "f" of the first "cafe" stands at
// 2 + 1 + 2 = 5, and SubStringX from 2 skips just the emoji.
TEST(CalculationNodes, Texts)
{
    const Value abc = Text("abc");
    Expect({
        {"GraphNodeStringquals", {absent, absent}, {true}},
        {"GraphNodeStringquals", {absent, Text("")}, {false}},
        {"GraphNodeStringConcat", {absent, absent}, {Text("")}},
        {"GraphNodeStringConcat", {abc, Text("d")}, {Text("abcd")}},
        {"GraphNodeStringIndexOf", {abc, Text("")}, {0}},
        {"GraphNodeStringIndexOf", {abc, Text("d")}, {-1}},
        {"GraphNodeStringIndexOf", {Text("😀 cafe\u0301 CAFÉ"), Text("fé")}, {5}},
        {"GraphNodeStringIndexOf", {Text("cafe\u0301"), Text("fe")}, {-1}},
        {"GraphNodeStringContains", {Text("cafe\u0301"), Text("fé")}, {false}},
        {"GraphNodeStringContains", {abc, Text("bc")}, {true}},
        {"GraphNodeStringContains", {std::string(900'000, 'a') + "abc", abc}, {true}},
        {"GraphNodeStringStartsWith", {abc, Text("ab")}, {true}},
        {"GraphNodeStringStartsWith", {abc, Text("bc")}, {false}},
        {"GraphNodeStringStartsWith", {Text(""), abc}, {false}},
        {"GraphNodeStringEndsWith", {Text("abcbc"), Text("bc")}, {true}},
        {"GraphNodeStringEndsWith", {abc, Text("ab")}, {false}},
        {"GraphNodeStringReplace", {Text("aaa"), Text("aa"), Text("b")}, {Text("ba")}},
        {"GraphNodeStringReplace", {abc, Text("b"), absent}, {Text("ac")}},
        {"GraphNodeStringSubStringX", {Text("😀c"), 2}, {Text("c")}},
        {"GraphNodeStringSubStringX", {abc, 3}, {Text("")}},
        {"GraphNodeStringSubStringXY", {Text("abcdef"), 1, 3}, {Text("bcd")}},
        {"GraphNodeStringToLower", {Text("ÉTÉ I")}, {Text("été i")}},
        {"GraphNodeStringToUpper", {Text("été i")}, {Text("ÉTÉ I")}},
    });
    // Takes the array out of the first output, so that the pieces can be compared as a plain
    // vector.
    const auto split = [](const char* text, const Value& separator) {
        return *Calculate("GraphNodeStringSplit", {Text(text), separator})[0].As<Array<std::string>>();
    };
    using Pieces = std::vector<std::string>;
    // Empty pieces are dropped, hence two pieces here and none where the text is nothing but the
    // separator.
    EXPECT_EQ(split("a,,b", Text(",")), (Pieces{"a", "b"}));
    EXPECT_EQ(split("abc", Text("abc")), Pieces());
    // A missing separator doesn't fail: the text stays in one piece, or gives no piece if it is
    // empty.
    EXPECT_EQ(split("abc", absent), Pieces{"abc"});
    EXPECT_EQ(split("", absent), Pieces());
}

// An index outside of the array gives nothing instead of failing, also a negative one. A missing
// array has the length 0.
TEST(CalculationNodes, Arrays)
{
    const Value numbers = MakeArray<Value>({5, Text("six")});
    Expect({
        {"GraphNodeArrayLength", {numbers}, {2}},
        {"GraphNodeArrayLength", {absent}, {0}},
        {"GraphNodeArrayElement", {numbers, 1}, {Text("six")}},
        {"GraphNodeArrayElement", {numbers, 2}, {absent}},
        {"GraphNodeArrayElement", {numbers, -1}, {absent}},
    });
    // Appends 7 and copies the result out. A missing array counts as an empty one, so the result
    // then holds 7 alone.
    const auto add = [](const Value& array) { return *Calculate("GraphNodeArrayAdd", {array, 7.f})[0].As<Array<Value>>(); };
    EXPECT_EQ(add(numbers), (std::vector<Value>{5, Text("six"), 7.f}));
    EXPECT_EQ(add(absent), std::vector<Value>{7.f});
    // A list that is added stays one element and isn't spread out. Five levels with 32 ends are
    // accepted, unlike the two lists in the next test.
    const Value nested = Nest(5, 2);
    EXPECT_EQ(*Calculate("GraphNodeArrayAdd", {absent, nested})[0].As<Array<Value>>(), std::vector{nested});
}

// The counterpart of the tables above: the error has to leave the node and come through Calculate,
// and not turn into an absent output.
TEST(CalculationNodes, WhatCannotBeCalculatedFails)
{
    const Value abc = Text("abc");
    // Replacing each "a" of this text by the whole text would give 900,000 * 900,000 characters,
    // about 8 * 10^11.
    const Value many = std::string(900'000, 'a');
    // The worst case for a simple search: at each of the 500,000 places where it fits, 400,000
    // letters match before the "b" doesn't, which makes 2 * 10^11 comparisons. A short pattern in
    // an equally long text works, see "abc" in the texts above.
    const Value nearly = std::string(400'000, 'a') + "b";
    // SubStringX may start right at the end of the text, at 3, but not at 4. Two times highest is
    // there because their sum doesn't fit into 32 bits and would wrap to -2, which looks like a
    // valid end. Of the two nested lists one is too deep, with 100 levels, and the other too wide,
    // with 10^20 ends. Messages show only 100 characters, as some inputs are huge.
    for (const auto& [node, inputs] : std::initializer_list<std::pair<std::string_view, std::vector<Value>>>{
             {"GraphNodeStringSubStringX", {abc, 4}},
             {"GraphNodeStringSubStringX", {abc, -1}},
             {"GraphNodeStringSubStringXY", {abc, 1, 3}},
             {"GraphNodeStringSubStringXY", {abc, 1, -1}},
             {"GraphNodeStringSubStringXY", {abc, highest, highest}},
             {"GraphNodeStringReplace", {abc, Text(""), abc}},
             {"GraphNodeStringReplace", {abc, absent, abc}},
             {"GraphNodeStringIndexOf", {abc, absent}},
             {"GraphNodeStringToUpper", {absent}},
             {"GraphNodeStringSplit", {absent, abc}},
             {"GraphNodeStringConcat", {std::string(600'000, 'a'), std::string(600'000, 'a')}},
             // These would take all memory, or minutes.
             {"GraphNodeStringReplace", {many, Text("a"), many}},
             {"GraphNodeStringReplace", {many, nearly, abc}},
             {"GraphNodeStringContains", {many, nearly}},
             {"GraphNodeStringIndexOf", {many, nearly}},
             {"GraphNodeStringSplit", {many, nearly}},
             {"GraphNodeArrayAdd", {absent, Nest(100, 1)}},
             {"GraphNodeArrayAdd", {absent, Nest(20, 10)}},
         })
        EXPECT_THROW(Calculate(node, inputs), std::runtime_error) << node << testing::PrintToString(inputs).substr(0, 100);
}

// Parts are passed on as they are: a colour may exceed 1, and a quaternion without inputs is four
// zeros, not the identity.
TEST(CalculationNodes, ValuesAreMadeAndSplit)
{
    // The touch holds positions with two parts, the node gives them with three, so z must come out
    // as 0.
    const Touch touch{.fingerId = 3, .position = {4, 5}, .phase = TouchPhase::Moved, .deltaPosition = {6, 7}, .deltaTime = 0.5f};
    // The expected angles are taken from the quaternion itself, since the way through it needn't
    // give back exactly 90.
    const Quaternion down = Quaternion::Euler(90, 0, 0);
    Expect({
        {"GraphNodeMakeVector2", {1.f, 2.f}, {Vector2(1, 2)}},
        {"GraphNodeMakeVector3", {1.f, 2.f, 3.f}, {Vector3(1, 2, 3)}},
        {"GraphNodeMakeVector4", {1.f, 2.f, 3.f, 4.f}, {Vector4(1, 2, 3, 4)}},
        {"GraphNodeMakeQuaternion", {}, {Quaternion(0, 0, 0, 0)}},
        {"GraphNodeMakeColor", {2.f, 0.5f, 0.25f, 1.f}, {Color(2, 0.5f, 0.25f, 1)}},
        {"GraphNodeSplitVector2", {Vector2(1, 2)}, {1.f, 2.f}},
        {"GraphNodeSplitVector3", {Vector3(1, 2, 3)}, {1.f, 2.f, 3.f}},
        {"GraphNodeSplitVector4", {Vector4(1, 2, 3, 4)}, {1.f, 2.f, 3.f, 4.f}},
        {"GraphNodeSplitQuaternion", {down}, {down.x, down.y, down.z, down.w, down.GetEuler()}},
        {"GraphNodeSplitColor", {Color(1, 2, 3, 4)}, {1.f, 2.f, 3.f, 4.f}},
        {"GraphNodeSplitTouch", {touch}, {3, TouchPhase::Moved, Vector3(4, 5, 0), Vector3(6, 7, 0), 0.5f}},
    });
    // The fifth output holds the angles. A tiny negative angle must stay one and not turn into
    // nearly 360, which would make a resting object seem to have gone round once.
    const Value almostNone = Calculate("GraphNodeSplitQuaternion", {Quaternion::Euler(-0.003f, 0, 0)})[4];
    EXPECT_NEAR(almostNone.As<Vector3>().x, -0.003f, 1e-4f) << "Not 360.";
}

/// The parts of an object, by the names of the outputs.
std::vector<Value> Split(TestGraph& test, std::string_view node, const Value& whole, std::initializer_list<std::string_view> parts)
{
    // Adds one more node to the graph of the caller, so a test can split several objects in one
    // graph. Begin then runs again for the nodes of earlier calls too, whose values have been
    // copied out by then.
    GraphNode& split = test.Add(node, {{"IN", whole}});
    test.Begin();
    std::vector<Value> values;
    for (const std::string_view part : parts)
        values.push_back(split.FindOutputConnector(part)->GetValue());
    return values;
}

// Parent and child differ in position and scale, so that local and world values can't be mistaken
// for each other.
TEST(CalculationNodes, ObjectsAreSplit)
{
    TestGraph test;
    SceneObject& parent = SceneObject::Create("Parent");
    SceneObject& object = SceneObject::Create("Object", &parent.GetTransform());
    Transform& transform = object.GetTransform();
    // With the scale below, the child at (1, 2, 3) comes to stand at (10 + 2 * 1, 2 * 2, 2 * 3) =
    // (12, 4, 6) in the world.
    parent.GetTransform().SetLocalPosition({10, 0, 0});
    parent.GetTransform().SetLocalScale({2, 2, 2});
    transform.SetLocalPosition({1, 2, 3});
    transform.SetLocalRotation(Quaternion::Euler(0, 270, 0));
    // The body sits on the parent and the collider on the child, so the collider has to find its
    // body further up.
    Rigidbody& body = parent.AddComponent<Rigidbody>();
    body.SetMass(5);
    body.SetIsKinematic(true);
    Collider& collider = object.AddComponent<BoxCollider>();
    collider.SetIsTrigger(true);
    // The other collider is missing on purpose: its output must be absent and not a Ref to nothing
    // that differs from it.
    const ContactPoint contact{{1, 2, 3}, {0, 1, 0}, -0.1f, &collider, nullptr};

    EXPECT_EQ(Split(test, "GraphNodeSplitTransform", Ref<Transform>(&transform), {"PAR", "CC", "LP", "WP", "LS", "WS"}),
              (std::vector<Value>{Ref<Transform>(&parent.GetTransform()), 0, Vector3(1, 2, 3), Vector3(12, 4, 6), Vector3(1, 1, 1),
                                  Vector3(2, 2, 2)}));
    // Angles come out of a quaternion and are compared with a tolerance. The parent isn't turned,
    // so local and world angles agree.
    const auto angles = Split(test, "GraphNodeSplitTransform", Ref<Transform>(&transform), {"LE", "WE"});
    EXPECT_TRUE(IsNear(angles[0].As<Vector3>().y, 270)) << testing::PrintToString(angles);
    EXPECT_EQ(angles[0], angles[1]);
    const auto children = Split(test, "GraphNodeSplitTransform", Ref<Transform>(&parent.GetTransform()), {"CL", "PAR"});
    EXPECT_EQ(*children[0].As<Array<Ref<Transform>>>(), std::vector{Ref<Transform>(&transform)});
    EXPECT_EQ(children[1], absent);
    EXPECT_EQ(Split(test, "GraphNodeSplitCollider", Ref<Collider>(&collider), {"ARB", "BOU", "ENA", "ITR"}),
              (std::vector<Value>{Ref<Rigidbody>(&body), collider.GetBounds(), true, true}));
    EXPECT_EQ(Split(test, "GraphNodeSplitRigidbody", Ref<Rigidbody>(&body), {"POS", "MAS", "KIN", "GRV"}),
              (std::vector<Value>{Vector3(10, 0, 0), 5.f, true, true}));
    EXPECT_EQ(Split(test, "GraphNodeSplitContactPoint", contact, {"NOR", "OCO", "POC", "SEP", "TCO"}),
              (std::vector<Value>{Vector3(0, 1, 0), absent, Vector3(1, 2, 3), -0.1f, Ref<Collider>(&collider)}));

    // Switching off the parent makes the child inactive in the hierarchy, while its own switch
    // stays on.
    parent.SetActive(false);
    EXPECT_EQ(Split(test, "GraphNodeSplitGameObject", Ref<SceneObject>(&object), {"TRN", "ACH", "ACS"}),
              (std::vector<Value>{Ref<Transform>(&transform), false, true}));
    // A missing object can be split as well: its parts are absent, and its flags false.
    EXPECT_EQ(Split(test, "GraphNodeSplitGameObject", absent, {"TRN", "ACS"}), (std::vector<Value>{absent, false}));
}

} // namespace

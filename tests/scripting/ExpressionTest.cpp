/*
 * Checks the language of criteria, from single results to compiled criteria, captured targets and
 * parameters that providers publish. ExpressionEvaluator takes a text and a context together,
 * while DynamicExpressionEval is built once and reads the context's current values at each
 * Evaluate. ExprEvaluator is given no context and reads what ExprManager knows. The precedence is
 * unusual, so the first table pins it down row by row, with a reason that is printed if the row
 * fails.
 */
#include "engine/Log.h"
#include "engine/World.h"
#include "scripting/expressions/ExprManager.h"
#include "scripting/expressions/ExpressionContext.h"

namespace
{

constexpr float Infinity = std::numeric_limits<float>::infinity();

struct Case {
    std::string_view expression;
    float result;
    std::string_view reason;
};

std::int64_t CardCount(const std::string& name)
{
    return name == "`rifle" ? 1 : 0;
}

} // namespace

TEST(ExpressionTest, ResultsAreThoseOfTheGamesLanguage)
{
    // Results are compared exactly. By the rules in the rows, 5-2+1 is 5-(2+1) = 2 and 2^7%4 is
    // 2^(7%4) = 2^3 = 8. 16777217 is 2^24 + 1, which a float can't hold.
    const Case cases[] = {
        {"7-2", 5, ""},
        {"3-1-1", 3, "operators of one kind group to the right"},
        {"(3-1)-1", 1, ""},
        {"8/4/2", 4, ""},
        {"2^3^2", 512, ""},
        {"5-2+1", 2, "+ binds tighter than -"},
        {"6/2*3", 1, "* binds tighter than /"},
        {"2*3/2", 3, ""},
        {"2*3^2", 18, ""},
        {"2^7%4", 8, "% binds tighter than ^"},
        {"0-5%3", -2, "the remainder has the sign of the left side"},
        {"1+2>1", 2, "a comparison binds tighter than arithmetic"},
        {"(1+1)==2", 1, ""},
        {"2<3==1", 0, "== binds tighter than <: 2 < (3 == 1)"},
        {"3 < = 4", 1, "spaces may part a pair"},
        {"1>=1&&0>=1", 1, "&& binds tighter than comparisons: 1 >= ((1 && 0) >= 1)"},
        {"(1>=1)&&(0>=1)", 0, ""},
        {"3!=3", 0, ""},
        {"3.4", 1, "a point is !="},
        {"5#5", 1, "the short form of >="},
        {"2&&1", 0, "only exactly 1 is true"},
        {"1||5", 1, ""},
        {"0||0", 0, ""},
        {"0&&1||1", 0, "|| binds tighter than &&"},
        {"1 0", 10, "spaces don't part operands"},
        {"\n\tlevel >=\n\t3\n", 1, "other white space may stand around operands"},
        {"1,000", 1000, ""},
        {"7/2", 3.5, "whole numbers divide like all others"},
        {"5/0", Infinity, "no error"},
        {"16777217", 16777216, "all values are floats"},
        {"(1)(2)", 2, "the last of two operands counts"},
        {"(1)(2)+3", 5, ""},
        {"level>=3", 1, ""},
        {"level-debt", 8, "a negative value is a value like any other"},
        {"unknown>=1", 0, "an unknown name is 0"},
        {"`rifle", 1, "unless the context's owner knows it"},
        {"level unknown", 3, "what follows a name in an operand is ignored"},
    };
    // CardCount is the owner's answer for names without a value, so `rifle gives 1 and unknown
    // gives 0.
    ExpressionContext context(Bind(&CardCount));
    context.SetParameterValue("level", 3);
    context.SetParameterValue("debt", -5);
    for (const auto& [expression, result, reason] : cases)
        EXPECT_EQ(ExpressionEvaluator::Evaluate(expression, context), result) << expression << ": " << reason;
}

TEST(ExpressionTest, WhatCantBeEvaluatedIsLoggedAndFalse)
{
    // A parser that recursed without a limit would run out of stack at this depth. What is
    // expected is a logged error.
    const std::string nested = std::string(100000, '(') + "1" + std::string(100000, ')');
    // The second text of a pair is a part of the message that must be logged.
    const std::pair<std::string_view, std::string_view> cases[] = {
        {"-5%3", "operand"}, {"5+", "operand"}, {"5++5", "operand"},   {"()", "operand"},       {" ", "operand"},
        {"(1+2", "paren"},   {"1+2)", "paren"}, {nested, "parenthes"}, {"x>1", "number: 'x'"},  {"1E5", "number: '1E5'"},
        {"!1", "number"},    {"2'!", "number"}, {"\xff", "number"},    {"3level", "number: '3"}};
    ExpressionContext context;
    for (const auto& [expression, message] : cases) {
        // A new capture for each row keeps the count to this one expression, and it must still be
        // 1 after the second evaluation.
        const LogCapture log;
        EXPECT_EQ(ExpressionEvaluator::Evaluate(expression, context), 0);
        EXPECT_TRUE(log.Has(message, LogLevel::Error)) << expression.substr(0, 20);
        EXPECT_EQ(ExpressionEvaluator::Evaluate(expression, context), 0);
        EXPECT_EQ(log.Count(LogLevel::Error), 1) << "not at each evaluation";
    }
    EXPECT_EQ(ExpressionEvaluator::Evaluate("", context), 0);
}

TEST(ExpressionTest, ALongListOfCriteriaEvaluates)
{
    std::string criteria = "(1>=1)";
    // The terms are many but not nested, so this must not fail as the deep parentheses do.
    for (int i = 0; i < 1000; ++i)
        criteria += "&&(1>=1)";
    ExpressionContext context;
    EXPECT_EQ(ExpressionEvaluator::Evaluate(criteria, context), 1);
    // One false term at the far end shows that the evaluation gets there.
    EXPECT_EQ(ExpressionEvaluator::Evaluate(criteria + "&&(0>=1)", context), 0);
}

TEST(ExpressionTest, ACompiledCriterionReadsTheCurrentParameters)
{
    ExpressionContext context;
    DynamicExpressionEval criterion("(kills>=5)&&(misses<3)", context);
    // Compiling has made both names known to the context with the value 0, so kills>=5 is false at
    // first.
    EXPECT_EQ(context.ParameterKeys(), (std::vector<std::string>{"kills", "misses"}));
    EXPECT_EQ(criterion.Evaluate(), 0);

    // Values set from here on go when the map is popped. kills 5 with misses 0 gives 1, misses 3
    // then fails misses<3, and the pop brings kills back to 0.
    context.PushParameterMap();
    context.SetParameterValue("kills", 5);
    EXPECT_EQ(criterion.Evaluate(), 1);
    context.SetParameterValue("misses", 3);
    EXPECT_EQ(criterion.Evaluate(), 0);
    context.PopParameterMap();
    EXPECT_EQ(context.TryGetParameterValue("kills"), 0);

    context.Clear();
    // Clear forgets the name itself, which is why there is no value now instead of 0.
    EXPECT_EQ(context.TryGetParameterValue("kills"), std::nullopt);
    EXPECT_EQ(criterion.Evaluate(), 0);
    // A broken text throws from the constructor here, whereas ExpressionEvaluator logs it and
    // gives 0.
    EXPECT_THROW(DynamicExpressionEval("kills>=", context), std::invalid_argument);
}

TEST(ExpressionTest, ACapturedNameTellsItsTarget)
{
    // An entry is a name and a key, parted by a colon. The key then asks for the number which that
    // name is compared with, and an entry without a colon is passed over.
    const std::vector<std::string> captures = {"car_kills:cars", "kills:all", "malformed", "time:time"};
    // 9999 means that no target was found. With level at 4, 2*level is 8. In kills+time>=4 the
    // comparison takes time alone, so time has the target 4 and kills has none.
    struct {
        std::string_view expression, key;
        float target;
    } const cases[] = {
        {"kills>=10", "all", 10},       {"(kills>=10)&&(car_kills>=3)", "cars", 3},
        {"kills>=(2*level)", "all", 8}, {"10<=kills", "all", 9999},
        {"kills+time>=4", "all", 9999}, {"kills+time>=4", "time", 4},
        {"kills>=10", "cars", 9999},    {"kills>=3||kills>=10", "all", 3},
    };
    ExpressionContext context;
    context.SetParameterValue("level", 4);
    for (const auto& [expression, key, target] : cases)
        EXPECT_EQ(DynamicExpressionEval(expression, context, captures).PRValue(key), target) << expression << ", " << key;
}

namespace
{

struct Weather : IExprParameterProvider {
    // The value grows by one with each call, so wind tells how often the provider has been asked.
    void SetParameters() override { ExprManager::SetParameterValue(*this, "wind", ++frames); }
    float frames = 0;
};

} // namespace

TEST(ExpressionTest, ProvidersPublishParameters)
{
    World::Reset();
    float health = 2;
    ExprEvaluator isWell("health>=3"), isStormy("wind>1"), isBroken("wind>");
    {
        Weather weather;
        ExprManager::RegisterParameterProvider(weather);
        // The link reads and writes the variable itself, so a change to health counts at the next
        // evaluation without being published.
        ExprManager::LinkParameter(weather, "health", Bind([&](float value) { health = value; }), Bind([&] { return health; }));
        EXPECT_EQ(isWell.Evaluate(), 0);
        health = 4.5;
        EXPECT_EQ(isWell.Evaluate(), 1);

        EXPECT_EQ(isStormy.Evaluate(), 0);
        const LogCapture log;
        // It is taken while health is 4.5. No frame has run yet, so wind hasn't been published and
        // is reported.
        const ExprParameterSnapshot snapshot({"health", "wind"});
        EXPECT_TRUE(log.Has("Failed to find parameter wind"));
        // After one frame wind is 1, which isn't above 1. The second makes it 2.
        World::Frame(1);
        World::Frame(1);
        EXPECT_EQ(isStormy.Evaluate(), 1);
        EXPECT_EQ(isBroken.Evaluate(), 0);
        EXPECT_EQ(isBroken.Evaluate(), 0);
        EXPECT_TRUE(log.Has("ExprEvaluator exception: wind> :"));
        EXPECT_EQ(log.Count(LogLevel::Error), 2);

        ExprManager::SetParameterValue(weather, "health", 1);
        EXPECT_EQ(health, 1);
        snapshot.Apply();
        EXPECT_EQ(health, 4.5);
    }
    // The parameters have gone with the provider at the end of its scope.
    EXPECT_EQ(ExprManager::GetParameterValue("health"), std::nullopt);
    EXPECT_EQ(isStormy.Evaluate(), 0);
    // A frame must not call the provider that has ended.
    World::Frame(1);
}

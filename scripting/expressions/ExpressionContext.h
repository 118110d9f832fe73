// ExpressionContext.h: the named whole numbers that expressions read, and the evaluation of expressions over them.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Callback.h"
#include "engine/Map.h"
#include "scripting/expressions/Expression.h"

/// Maps of parameters on a stack; the top one is current. To look ahead: push a copy, set the values to test, evaluate, pop.
class ExpressionContext final : public ExpressionVariables
{
public:
    /// Answers for a name that the current map lacks.
    using Matcher = Callback<std::int64_t(const std::string& name)>;

    /// Without a matcher an unknown name is 0.
    explicit ExpressionContext(Matcher customMatchEval = {}) : customMatchEval(std::move(customMatchEval)) {}

    std::optional<std::int64_t> TryGetParameterValue(std::string_view parameter) const;
    /// 0 when the current map lacks it.
    std::int64_t GetParameterValue(std::string_view parameter) const { return TryGetParameterValue(parameter).value_or(0); }
    void SetParameterValue(std::string_view parameter, std::int64_t value);
    /// Adds the parameter as 0 if the current map lacks it.
    void ForceValidateKey(std::string_view parameter);
    std::vector<std::string> ParameterKeys() const;

    void PushParameterMap();
    void PopParameterMap();
    /// Empties the current map alone.
    void Clear() { maps[current].clear(); }

    /// A stamp by which the owner knows whether the parameters are up to date.
    void InvalidateVersion() { ++dataVersion; }
    void InvalidateVersion(std::int32_t version) { dataVersion = version; }
    bool CheckVersion(std::int32_t version) const { return dataVersion == version; }

    int NumberOf(std::string_view name) override;
    float ValueOf(int number) override;

private:
    friend struct ExpressionEvaluator;

    /// Numbers are given once and for all maps, so that a compiled expression finds its parameters without their names.
    Map<std::string, int> numbers;
    std::vector<std::string> names;
    std::vector<std::vector<std::optional<std::int64_t>>> maps{1}; ///< those above the current one only keep their memory
    std::size_t current = 0;
    Matcher customMatchEval;
    std::int32_t dataVersion = 0;
    Map<std::string, Expression> compiled;
};

struct ExpressionEvaluator {
    /// 0 for an empty expression, and for one that can't be evaluated, which is logged the first time.
    static float Evaluate(std::string_view expression, ExpressionContext& context);
    /// The names in order, each as often as it stands there. All are parameters of the context's current map afterwards.
    static std::vector<std::string> ExtractParameters(std::string_view expression, ExpressionContext& context);
};

/// A criterion, compiled for the context that it reads whenever it is evaluated. The context must live as long.
class DynamicExpressionEval
{
public:
    /// A capture is a text "names:access key"; each name of the expression that occurs in it is captured under the key.
    /// Throws std::invalid_argument for an expression that can't be evaluated.
    DynamicExpressionEval(std::string_view expression, ExpressionContext& context, const std::vector<std::string>& captures = {});

    /// 1 means true.
    float Evaluate() const { return compiled.Evaluate(*context); }
    /// What the name captured under the key is compared with, as of now: 10 in "kills>=10". 9999 if there is none.
    float PRValue(std::string_view accessKey) const;

private:
    ExpressionContext* context;
    Expression compiled;
    Expression::Targets targets; ///< by access key
};

// ExprManager.h: named real numbers of the whole program, and expressions over them.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Callback.h"
#include "scripting/expressions/Expression.h"

/// Its parameters go when it ends.
class IExprParameterProvider
{
public:
    virtual ~IExprParameterProvider();
    /// Called in every frame, to publish the current values.
    virtual void SetParameters() = 0;
};

class ExprManager
{
public:
    static void RegisterParameterProvider(IExprParameterProvider& provider);
    /// Deletes its parameters, too.
    static void DeRegisterParameterProvider(IExprParameterProvider& provider);

    /// Adds the parameter if it is new, and registers the provider if need be.
    static void SetParameterValue(IExprParameterProvider& provider, const std::string& parameter, float value);
    /// A parameter that is kept elsewhere. Without a getter it reads as it was last set; without a setter only this copy is set.
    static void LinkParameter(IExprParameterProvider& provider, const std::string& parameter, Callback<void(float)> setter,
                              Callback<float()> getter);
    static void DeleteParameter(IExprParameterProvider& provider, const std::string& parameter);
    static std::optional<float> GetParameterValue(std::string_view parameter);

private:
    friend class ExprEvaluator;
    friend class ExprParameterSnapshot;

    static ExpressionVariables& GetVariables();
    static void SetValue(const std::string& parameter, float value);
};

/// An expression that reads the parameters whenever it is evaluated. Those that don't exist are 0.
class ExprEvaluator
{
public:
    explicit ExprEvaluator(std::string expression) : text(std::move(expression)) {}

    /// 0 for an expression that can't be evaluated, which is logged the first time.
    float Evaluate();

private:
    std::string text;
    std::optional<Expression> compiled;
};

/// Keeps the values of some parameters, to write them back later.
class ExprParameterSnapshot
{
public:
    explicit ExprParameterSnapshot(std::vector<std::string> parameters) : parameters(std::move(parameters)) { Take(); }

    /// Ends with a line in the log at the first parameter that doesn't exist.
    void Take();
    void Apply() const;

private:
    std::vector<std::string> parameters;
    std::vector<float> values;
};

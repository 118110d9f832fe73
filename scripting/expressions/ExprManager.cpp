/*
 * Keeps the program's parameters in one table, where a name leads to a number and the number to a
 * slot. Providers are called once a frame to publish their values, or link a parameter to
 * callbacks. Expressions are compiled once against the table and then read the slots by number, so
 * numbers must never be reused or moved. Snapshots read values by name and write them back through
 * the same path as providers.
 */
#include "scripting/expressions/ExprManager.h"

#include "engine/GlobalState.h"
#include "engine/Log.h"
#include "engine/Map.h"
#include "engine/World.h"

namespace
{

struct Parameter {
    float value = 0;
    Callback<void(float)> setter = {};
    Callback<float()> getter = {};
};

/// A parameter keeps its number when it is deleted, so that expressions find it again.
struct Parameters final : ExpressionVariables {
    int NumberOf(std::string_view name) override
    {
        // The next number is the size of the slots, so names and slots have to grow together. A
        // new slot stays empty until someone sets it, which lets an expression be compiled before
        // its parameter exists; until then it reads 0.
        const auto [number, isNew] = numbers.try_emplace(name, static_cast<int>(all.size()));
        if (isNew)
            all.emplace_back();
        return number->second;
    }
    float ValueOf(int number) override { return Get(static_cast<std::size_t>(number)).value_or(0); }

    std::optional<float> Get(std::size_t number)
    {
        if (number >= all.size() || !all[number])
            return {};
        // Copied before the call, because a getter that adds parameters may move the slots.
        const Callback<float()> getter = all[number]->getter;
        return getter ? getter() : all[number]->value;
    }

    Map<std::string, int> numbers;
    std::vector<std::optional<Parameter>> all;
};

Global<Parameters> parameters;
/// With the names that each has published.
Global<Map<IExprParameterProvider*, std::vector<std::string>>> providers;

void UpdateProviders()
{
    // Goes over a copy, since SetParameters may register or end providers. The test skips those
    // that ended earlier in this loop.
    for (const auto& [provider, names] : Map(*providers))
        if (providers->contains(provider))
            provider->SetParameters();
}

void Publish(IExprParameterProvider& provider, const std::string& name)
{
    // Has to come first, as at() needs the provider's entry.
    ExprManager::RegisterParameterProvider(provider);
    auto& names = providers->at(&provider);
    if (std::ranges::find(names, name) == names.end())
        names.push_back(name);
}

} // namespace

IExprParameterProvider::~IExprParameterProvider()
{
    ExprManager::DeRegisterParameterProvider(*this);
}

void ExprManager::RegisterParameterProvider(IExprParameterProvider& provider)
{
    // A provider that is already registered keeps its list of names. The frame part is added once,
    // by the first provider, at the end of "Update".
    providers->try_emplace(&provider);
    if (!World::GetFrameLoop().Find("ExpressionParameters"))
        World::GetFrameLoop().Find("Update")->parts.push_back({.name = "ExpressionParameters", .update = Bind(&UpdateProviders)});
}

void ExprManager::DeRegisterParameterProvider(IExprParameterProvider& provider)
{
    if (const auto* names = providers->TryGet(&provider))
        for (const std::string& name : std::vector(*names))
            DeleteParameter(provider, name);
    providers->erase(&provider);
}

void ExprManager::SetParameterValue(IExprParameterProvider& provider, const std::string& parameter, float value)
{
    Publish(provider, parameter);
    SetValue(parameter, value);
}

void ExprManager::SetValue(const std::string& parameter, float value)
{
    // NumberOf may enlarge the slots, but it runs before the index is applied, so the reference is
    // to the slot in its final place.
    auto& existing = parameters->all[parameters->NumberOf(parameter)];
    if (!existing)
        existing.emplace();
    existing->value = value;
    // The setter comes last and as a copy: it may add parameters, after which the reference above
    // would no longer hold.
    if (const auto setter = existing->setter)
        setter(value);
}

void ExprManager::LinkParameter(IExprParameterProvider& provider, const std::string& parameter, Callback<void(float)> setter,
                                Callback<float()> getter)
{
    Publish(provider, parameter);
    // Replaces the whole slot, with its old value and callbacks, but the number stays, so compiled
    // expressions read the new link.
    parameters->all[parameters->NumberOf(parameter)] = Parameter{0, std::move(setter), std::move(getter)};
}

void ExprManager::DeleteParameter(IExprParameterProvider& provider, const std::string& parameter)
{
    if (auto* names = providers->TryGet(&provider))
        std::erase(*names, parameter);
    parameters->all[parameters->NumberOf(parameter)].reset();
}

std::optional<float> ExprManager::GetParameterValue(std::string_view parameter)
{
    // Looks the name up without NumberOf, so that asking for an unknown parameter doesn't add it.
    const int* const number = parameters->numbers.TryGet(parameter);
    return number ? parameters->Get(static_cast<std::size_t>(*number)) : std::nullopt;
}

ExpressionVariables& ExprManager::GetVariables()
{
    return *parameters;
}

float ExprEvaluator::Evaluate()
{
    try {
        if (!compiled) {
            // An empty expression is put in place first. If Compile throws, that one stays, and
            // the faulty text isn't compiled again at each call.
            compiled.emplace();
            compiled = Expression::Compile(text, ExprManager::GetVariables());
        }
        return compiled->Evaluate(ExprManager::GetVariables());
    } catch (const std::exception& error) {
        Log::Error(fmt::format("ExprEvaluator exception: {} :{}", text, error.what()));
        return 0;
    }
}

void ExprParameterSnapshot::Take()
{
    values.clear();
    // This is the member with the names, not the table above.
    for (const std::string& parameter : parameters) {
        const auto value = ExprManager::GetParameterValue(parameter);
        if (!value) {
            Log::Error(fmt::format("ExprParameterSnapshot: Failed to find parameter {}", parameter));
            // The values then end before the gap: of a, b and c with b missing, only a is kept.
            // Each value still has the position of its name, on which Apply relies.
            return;
        }
        values.push_back(*value);
    }
}

void ExprParameterSnapshot::Apply() const
{
    // Runs over the values, which may be fewer than the names. A parameter deleted since Take is
    // created again, though no provider lists it.
    for (std::size_t i = 0; i < values.size(); ++i)
        ExprManager::SetValue(parameters[i], values[i]);
}

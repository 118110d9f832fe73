// NamedVariable.h: typed values that any code can find by name, follow, and modify without changing them.
#pragma once

#include <string>
#include <string_view>

#include "engine/Callback.h"
#include "engine/Reflect.h"

/// One with a name can be found until it ends, unless another of its type had the name first.
class NamedVariableBase
{
public:
    NamedVariableBase(const NamedVariableBase&) = delete;
    NamedVariableBase& operator=(const NamedVariableBase&) = delete;

    const std::string& GetName() const { return name; }
    const reflect::Type& GetVariableType() const { return variableType; }

protected:
    NamedVariableBase(std::string name, const reflect::Type& variableType);
    virtual ~NamedVariableBase();

private:
    const std::string name;
    const reflect::Type& variableType;
};

template<class T>
class NamedVariableType : public NamedVariableBase
{
public:
    using ValueType = T;
    using ChangedNotification = Callback<void(const std::string& name, T newValue, T oldValue)>;

    virtual T GetValue() const = 0;
    /// Tells the listeners if the value changes.
    virtual void SetValue(T newValue) = 0;

    /// A listener that is there already moves to the end.
    void RegisterChangedNotification(const ChangedNotification& listener)
    {
        changed.Remove(listener);
        changed.Add(listener);
    }
    void RemoveChangedNotification(const ChangedNotification& listener) { changed.Remove(listener); }

protected:
    explicit NamedVariableType(std::string name) : NamedVariableBase(std::move(name), *reflect::TypeOf<T>()) {}

    /// The listeners get a copy of the name: one of them may end the variable.
    void TellListeners(T newValue, T oldValue) const { changed(std::string(GetName()), std::move(newValue), std::move(oldValue)); }

private:
    Event<void(const std::string&, T, T)> changed;
};

/// Keeps its value itself.
template<class T>
class NamedVariable : public NamedVariableType<T>
{
public:
    explicit NamedVariable(std::string name = {}, T value = {}) : NamedVariableType<T>(std::move(name)), value(std::move(value)) {}

    T GetValue() const override { return value; }
    void SetValue(T newValue) override
    {
        if (newValue == value)
            return;
        const T oldValue = std::exchange(value, newValue);
        this->TellListeners(std::move(newValue), oldValue);
    }

private:
    T value;
};

/// Publishes a value that is kept elsewhere. Without a setter it can't be changed, without a getter it reads as T().
template<class T>
class NamedVariableRef : public NamedVariableType<T>
{
public:
    using Setter = Callback<void(T value)>;
    using Getter = Callback<T()>;

    NamedVariableRef(std::string name, Setter setter, Getter getter)
        : NamedVariableType<T>(std::move(name)), setter(std::move(setter)), getter(std::move(getter))
    {
    }

    T GetValue() const override { return getter ? getter() : T(); }
    void SetValue(T newValue) override
    {
        const T oldValue = GetValue();
        if (!setter || newValue == oldValue)
            return;
        setter(std::move(newValue));
        this->TellListeners(GetValue(), oldValue);
    }

private:
    Setter setter;
    Getter getter;
};

/// Gets the variable's name and value, and returns what the value would be if there were no other modifier.
template<class T>
using NamedVariableModifier = Callback<T(const std::string& name, T value)>;

template<class T>
class IProcessedNamedVariable
{
public:
    virtual void RemoveModifier(const NamedVariableModifier<T>& modifier) = 0;

protected:
    ~IProcessedNamedVariable() = default;
};

/// A NamedVariable or NamedVariableRef of numbers with modifiers. Each makes its difference to the value, so their order doesn't matter.
template<class Variable>
class ProcessedNamedVariable : public Variable, public IProcessedNamedVariable<typename Variable::ValueType>
{
    using T = typename Variable::ValueType;

public:
    using Variable::Variable;

    /// A modifier counts once, however often it is registered.
    void RegisterModifier(const NamedVariableModifier<T>& modifier)
    {
        modifiers.Remove(modifier);
        modifiers.Add(modifier);
    }
    void RemoveModifier(const NamedVariableModifier<T>& modifier) override { modifiers.Remove(modifier); }

    T GetProcessedValue() const
    {
        const T value = this->GetValue();
        T processed = value;
        for (const T modified : modifiers.AskAll(this->GetName(), value))
            processed += modified - value;
        return processed;
    }

private:
    Event<T(const std::string&, T)> modifiers;
};

using ProcessedNamedVariableInt = ProcessedNamedVariable<NamedVariable<std::int32_t>>;
using ProcessedNamedVariableFloat = ProcessedNamedVariable<NamedVariable<float>>;
using ProcessedNamedVariableRefInt = ProcessedNamedVariable<NamedVariableRef<std::int32_t>>;
using ProcessedNamedVariableRefFloat = ProcessedNamedVariable<NamedVariableRef<float>>;

class NamedVariableManager
{
public:
    /// Null if no variable of that value type has the name. Throws std::bad_cast if it is of another class.
    template<class Variable>
    static Variable* Get(std::string_view name)
    {
        NamedVariableBase* const variable = Find(*reflect::TypeOf<typename Variable::ValueType>(), name);
        return variable ? &dynamic_cast<Variable&>(*variable) : nullptr;
    }

    /// Takes the modifier from all registered variables.
    template<class T>
    static void RemoveModifier(const NamedVariableModifier<T>& modifier)
    {
        for (NamedVariableBase* const variable : GetAll())
            if (auto* const processed = dynamic_cast<IProcessedNamedVariable<T>*>(variable))
                processed->RemoveModifier(modifier);
    }

private:
    static NamedVariableBase* Find(const reflect::Type& type, std::string_view name);
    static std::vector<NamedVariableBase*> GetAll();
};

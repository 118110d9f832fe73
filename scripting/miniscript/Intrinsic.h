// Intrinsic.h: the functions that scripts have without defining them.
#pragma once

#include <memory>
#include <span>
#include <string>
#include <variant>
#include <vector>

#include "engine/Task.h"
#include "scripting/miniscript/ScriptObjects.h"

class Interpreter;

/// A value that belongs to no script yet: null, a number or a text.
using ScriptScalar = std::variant<std::monostate, double, std::string>;

/// One call of an intrinsic function, as the function sees it.
class IntrinsicCall
{
public:
    Interpreter& interpreter;
    ScriptHeap& heap;
    const struct Intrinsic& intrinsic;
    std::span<const ScriptValue> arguments; ///< as many as there are parameters
    ScriptValue partialResult;              ///< what the function left when it was asked before; unset the first time

    bool isWaiting = false;
    bool isForLoop = false; ///< The result is a list that a loop walks through, and nobody else sees.

    /// For a function that isn't finished: it is asked again in the script's next step, with this partial result.
    ScriptValue Wait(ScriptValue partial = 1)
    {
        isWaiting = true;
        return partial;
    }
    /// Runs the task, and the script waits until it has ended. The function makes a task each time it is asked; only the first runs.
    ScriptValue WaitFor(Task<> task);

    // An argument as what the function needs. Throws ScriptError if it is something else; null counts as 0.
    double Number(std::size_t argument) const;
    /// NaN counts as 0, and a number out of range as the nearest that fits.
    std::int64_t Integer(std::size_t argument) const;
    /// A ScriptString, ScriptList or ScriptMap.
    template<class T>
    T& Get(std::size_t argument) const
    {
        if (T* const object = arguments[argument].As<T>())
            return *object;
        RefuseArgument(argument);
    }
    [[noreturn]] void RefuseArgument(std::size_t argument) const;
};

struct Intrinsic {
    struct Parameter {
        std::string name;
        ScriptScalar defaultValue = {};
    };

    std::string name;
    std::vector<Parameter> parameters;
    ScriptValue (*function)(IntrinsicCall& call);
    /// The types of which it is a method. Its first parameter is then "self".
    std::vector<ScriptType> methodOf = {};

    using List = std::vector<std::shared_ptr<const Intrinsic>>;
    /// By number. Null where a number belongs to a function that nobody registered.
    static List All();
};

/// A static variable of this type, in any module, gives a function to all scripts:
///     const IntrinsicRegistration openShop({"openShop", {{"shelf"}}, [](IntrinsicCall& call) {
///         return call.WaitFor(Shop::Open(call.Number(0)));
///     }});
class IntrinsicRegistration
{
public:
    explicit IntrinsicRegistration(Intrinsic intrinsic);
    ~IntrinsicRegistration();
    IntrinsicRegistration(const IntrinsicRegistration&) = delete;
    IntrinsicRegistration& operator=(const IntrinsicRegistration&) = delete;

private:
    const std::shared_ptr<const Intrinsic> intrinsic;
};

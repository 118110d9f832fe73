/*
 * Gathers the functions that scripts can call by number or name, and gives each call the means to
 * read its arguments and to wait. Static registrations enter themselves in a shared list and leave
 * it when they are destroyed. All puts the standard functions first, then those with a fixed
 * number, then the rest; an interpreter keeps the list it got when it was made.
 */
#include "scripting/miniscript/Intrinsic.h"

#include <algorithm>

#include "engine/NumberText.h"
#include "engine/World.h"
#include "scripting/miniscript/Interpreter.h"
#include "scripting/miniscript/ScriptOperations.h"
#include "scripting/miniscript/StandardIntrinsics.h"

namespace
{

/// The game's functions that have a number behind the standard ones. Stored scripts know the numbers: append new ones.
constexpr std::string_view Numbered[] = {
    "processEvent",     "callHostMethod", "debug",      "hostValue",  "enumValue",
    "requestOffer",     "requestGacha",   "queueOffer", "queueGacha", "registerInterstitialOfferOnTransition",
    "registerOfferSpot"};

const Intrinsic::List& Standard()
{
    static const Intrinsic::List standard = [] {
        Intrinsic::List list;
        // The order of the groups, and that within them, decides the functions' numbers.
        for (auto&& group : {IntrinsicsOfNumbers(), IntrinsicsOfSequences(), IntrinsicsOfPrograms()})
            for (const Intrinsic& intrinsic : group)
                list.push_back(std::make_shared<const Intrinsic>(intrinsic));
        return list;
    }();
    return standard;
}

/// A function, because static variables of other files use it while the program starts and ends.
Intrinsic::List& Registered()
{
    static Intrinsic::List registered;
    return registered;
}

std::shared_ptr<const Intrinsic> Find(const Intrinsic::List& list, std::string_view name)
{
    const auto found = std::ranges::find(list, name, [](const auto& intrinsic) { return std::string_view(intrinsic->name); });
    return found == list.end() ? nullptr : *found;
}

} // namespace

ScriptValue IntrinsicCall::WaitFor(Task<> task)
{
    // Wait leaves 1 as the partial result, so only the first call finds it unset and starts its
    // task. Later calls just ask whether that one still runs, and give null once it has ended.
    if (partialResult.IsUnset())
        interpreter.awaited = World::StartTask(std::move(task));
    return interpreter.awaited.IsRunning() ? Wait() : ScriptValue();
}

double IntrinsicCall::Number(std::size_t argument) const
{
    const ScriptValue value = arguments[argument];
    if (!value.IsNumber() && !value.IsNull())
        RefuseArgument(argument);
    return value.IsNumber() ? value.AsNumber() : 0;
}

std::int64_t IntrinsicCall::Integer(std::size_t argument) const
{
    return ToInteger<std::int64_t>(Number(argument));
}

void IntrinsicCall::RefuseArgument(std::size_t argument) const
{
    throw ScriptError(fmt::format("The argument {} of {} can't be {}", intrinsic.parameters[argument].name, intrinsic.name,
                                  ShortText(arguments[argument])));
}

Intrinsic::List Intrinsic::All()
{
    List all = Standard();
    // An unregistered name leaves a null entry, so the names after it keep their numbers.
    for (const std::string_view name : Numbered)
        all.push_back(Find(Registered(), name));
    // These follow in the order of registration, so their numbers can differ between programs and
    // aren't fit for storing.
    for (const auto& intrinsic : Registered())
        if (std::ranges::find(Numbered, intrinsic->name) == std::end(Numbered))
            all.push_back(intrinsic);
    return all;
}

IntrinsicRegistration::IntrinsicRegistration(Intrinsic intrinsic) : intrinsic(std::make_shared<const Intrinsic>(std::move(intrinsic)))
{
    // The parameter of the same name has been moved from, hence "this". Thrown while a static
    // variable is made, the error ends the program at its start.
    if (Find(Standard(), this->intrinsic->name) || Find(Registered(), this->intrinsic->name))
        throw std::logic_error("There are two intrinsic functions called " + this->intrinsic->name);
    Registered().push_back(this->intrinsic);
}

IntrinsicRegistration::~IntrinsicRegistration()
{
    // Compares pointers, so just this entry goes. Interpreters that hold the function in their own
    // list keep it alive.
    std::erase(Registered(), intrinsic);
}

#include "scripting/miniscript/Intrinsic.h"

#include "core/NumberText.h"
#include "scripting/miniscript/ScriptOperations.h"
#include "scripting/miniscript/StandardIntrinsics.h"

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

const Intrinsic::List& Intrinsic::All()
{
    if (registered->empty())
        for (const auto& group : {IntrinsicsOfNumbers(), IntrinsicsOfSequences(), IntrinsicsOfPrograms()})
            for (const Intrinsic& intrinsic : group)
                registered->push_back(std::make_shared<const Intrinsic>(intrinsic));
    return registered;
}

void Intrinsic::Register(Intrinsic intrinsic)
{
    for (const auto& other : All())
        if (other->name == intrinsic.name)
            throw std::logic_error("There are two intrinsic functions called " + intrinsic.name);
    registered->push_back(std::make_shared<const Intrinsic>(std::move(intrinsic)));
}

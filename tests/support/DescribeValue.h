// DescribeValue.h: writes down all that reflection knows of a value, so that tests can find out what has changed.
#pragma once

#include "engine/Reflect.h"

// Turns a value into text by way of its reflected type, so that two descriptions can be compared.
// Plain kinds are converted directly; classes and containers call DescribeValue again for each
// field or element. Kinds that no branch handles give an empty text.
inline bool IsPlainValue(const reflect::Type& type)
{
    constexpr std::array plain{reflect::Kind::Bool,  reflect::Kind::Integer, reflect::Kind::Enum,
                               reflect::Kind::Float, reflect::Kind::Double,  reflect::Kind::String};
    return std::ranges::find(plain, type.kind) != plain.end();
}

inline std::string DescribeValue(const reflect::Type& type, void* value)
{
    if (IsPlainValue(type))
        return reflect::Convert(reflect::Value::CopyOf(type, value), *reflect::TypeOf<std::string>()).As<std::string>();
    // Objects aren't followed, so a change inside one doesn't show, and objects that refer to each
    // other can't cause endless recursion.
    if (type.kind == reflect::Kind::Object)
        return type.elements->getObject(value) ? "object" : "null";
    std::string text;
    if (type.kind == reflect::Kind::Class)
        for (const reflect::Field* field : type.AllFields())
            text += fmt::format("{}: {}, ", field->name, DescribeValue(*field->type, field->In(value)));
    else if (type.kind == reflect::Kind::List || type.kind == reflect::Kind::Optional || type.kind == reflect::Kind::Map)
        type.elements->ForEach(value,
                               [&](const void* /*key*/, void* element) { text += DescribeValue(*type.elements->value, element) + "; "; });
    return text;
}

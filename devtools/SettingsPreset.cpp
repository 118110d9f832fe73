#include "devtools/SettingsPreset.h"

#include "engine/Log.h"
#include "engine/NumberText.h"

namespace
{

bool IsWanted(const reflect::Field& field, std::span<const std::string> names)
{
    using enum reflect::Kind;
    const reflect::Type& type = *field.type;
    const bool isInt = type.kind == Integer && type.isSigned && type.size == sizeof(std::int32_t);
    return field.isPublic && (names.empty() || std::ranges::find(names, field.name) != names.end()) &&
           (isInt || type.kind == Enum || type.kind == String || type.kind == Bool || type.kind == Float);
}

/// Nothing if the text makes no sense. An enumeration may also be given by its number.
reflect::Value Parse(const std::string& text, const reflect::Type& type)
{
    const auto number = type.kind == reflect::Kind::Enum ? FromText<std::int64_t>(text) : std::nullopt;
    if (!number)
        return reflect::Convert(text, type);
    return type.FindEnumerator(*number) ? reflect::Convert(*number, type) : reflect::Value();
}

} // namespace

void SettingsPreset::Read(const reflect::Type& type, const void* object, std::span<const std::string> names)
{
    settings.emplace();
    for (const reflect::Field* field : type.AllFields())
        if (IsWanted(*field, names)) {
            const auto value = reflect::Value::CopyOf(*field->type, field->In(object));
            settings->push_back({std::string(field->name), reflect::Convert(value, *reflect::TypeOf<std::string>()).As<std::string>()});
        }
}

void SettingsPreset::Write(const reflect::Type& type, void* object, std::span<const std::string> names) const
{
    if (!settings)
        return;
    for (const auto& [key, text] : *settings) {
        const reflect::Field* field = type.FindField(key);
        if (!field || field->name != key || !IsWanted(*field, names))
            continue;
        const reflect::Value value = Parse(text, *field->type);
        if (value.GetType())
            field->type->lifetime.assign(field->In(object), value.Data());
        else
            Log::Warning(fmt::format("The preset {} has no sensible {}: {}", name, key, text));
    }
}

#include "devtools/SettingsPreset.described.h"

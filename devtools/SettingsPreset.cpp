/*
 * Copies fields between a record and a list of named texts by way of reflection. Read turns each
 * wanted field into text, and Write looks the field up by its key and converts the text back. Both
 * ask IsWanted, so a field that can't be read into a preset can't be written from one either.
 */
#include "devtools/SettingsPreset.h"

#include "engine/Log.h"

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
        // A field counts only if its name is spelled exactly like the key. The names are checked
        // again here because a preset may come from a file with other keys.
        if (!field || field->name != key || !IsWanted(*field, names))
            continue;
        const reflect::Value value = reflect::Convert(text, *field->type);
        // A failed conversion gives a value without a type, and the field keeps what it had.
        if (value.GetType())
            field->type->lifetime.assign(field->In(object), value.Data());
        else
            Log::Warning(fmt::format("The preset {} has no sensible {}: {}", name, key, text));
    }
}

#include "devtools/SettingsPreset.described.h"

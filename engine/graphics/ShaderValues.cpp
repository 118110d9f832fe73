/*
 * Gives each property name a small number and keeps shader values in a list that is searched by
 * it. Setters go through Demand, which adds an entry on first use, while getters go through Get,
 * which falls back to one shared default and leaves the list as it is. The table of names is
 * shared by the whole program, so ids made from the same text are equal wherever they were made.
 */
#include "engine/graphics/ShaderValues.h"

#include "engine/graphics/Texture.h"

namespace
{

struct PropertyNames {
    std::unordered_map<std::string, int> numbers;
    // Points at the keys of the map. These stay where they are when an unordered_map grows, so the
    // pointers hold as long as no entry is erased.
    std::vector<const std::string*> names;
};

PropertyNames& GetPropertyNames()
{
    // Built on first use, so that ids which are themselves static can be made before main starts.
    static PropertyNames names;
    return names;
}

} // namespace

PropertyId::PropertyId(std::string_view name)
{
    PropertyNames& known = GetPropertyNames();
    // A new name gets the count of names so far: the first is 0, the third different one 2. For a
    // known name, the map keeps its entry and the old number is used.
    const auto [entry, isNew] = known.numbers.try_emplace(std::string(name), int(known.names.size()));
    if (isNew)
        known.names.push_back(&entry->first);
    number = entry->second;
}

const std::string& PropertyId::GetName() const
{
    return *GetPropertyNames().names[number];
}

void ShaderValues::SetTexture(PropertyId property, Texture* value)
{
    Demand(property).texture = value;
}

void ShaderValues::SetTextureScale(PropertyId property, Vector2 scale)
{
    Vector4& value = Demand(property).scaleOffset;
    value = {scale.x, scale.y, value.z, value.w};
}

void ShaderValues::SetTextureOffset(PropertyId property, Vector2 offset)
{
    // An entry that Demand has just added has a scale of 1, so setting the offset alone still
    // shows the whole texture.
    Vector4& value = Demand(property).scaleOffset;
    value = {value.x, value.y, offset.x, offset.y};
}

Color ShaderValues::GetColor(PropertyId property) const
{
    const Vector4 value = GetVector(property);
    return {value.x, value.y, value.z, value.w};
}

Texture* ShaderValues::GetTexture(PropertyId property) const
{
    return Get(property).texture;
}

Vector2 ShaderValues::GetTextureScale(PropertyId property) const
{
    const Vector4 value = Get(property).scaleOffset;
    return {value.x, value.y};
}

Vector2 ShaderValues::GetTextureOffset(PropertyId property) const
{
    const Vector4 value = Get(property).scaleOffset;
    return {value.z, value.w};
}

const ShaderValues::Value* ShaderValues::Find(PropertyId property) const
{
    const auto found = std::ranges::find(values, property, &Value::property);
    return found == values.end() ? nullptr : &*found;
}

const ShaderValues::Value& ShaderValues::Get(PropertyId property) const
{
    static const Value unset{.property = ""};
    const Value* value = Find(property);
    return value ? *value : unset;
}

ShaderValues::Value& ShaderValues::Demand(PropertyId property)
{
    const auto found = std::ranges::find(values, property, &Value::property);
    // Adding can move the whole list in memory: a reference or pointer to a value holds only until
    // another property is set for the first time.
    return found == values.end() ? values.emplace_back(Value{.property = property}) : *found;
}

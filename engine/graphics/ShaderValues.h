// ShaderValues.h: the numbers, colours and textures that shaders are given.
#pragma once

#include "engine/Math.h"
#include "engine/Ref.h"

class Texture;

/// The name of a shader property, such as "_MainTex". Making one from a text looks it up; where speed matters, keep it.
class PropertyId
{
public:
    PropertyId(std::string_view name);
    PropertyId(const char* name) : PropertyId(std::string_view(name)) {}

    const std::string& GetName() const;
    /// The same all through a run, but not in the next one.
    int GetNumber() const { return number; }
    bool operator==(const PropertyId&) const = default;

private:
    int number;
};

/// Values by property. What was never set reads as 0 or null. There are never many, so they are searched one by one.
class ShaderValues
{
public:
    struct Value {
        PropertyId property;
        Vector4 number = {}; ///< a single number is in x
        Ref<Texture> texture = {};
        Vector4 scaleOffset = {1, 1, 0, 0}; ///< how much of the texture is shown (x, y), and from where on (z, w)
    };

    void SetFloat(PropertyId property, float value) { Demand(property).number = {value, 0, 0, 0}; }
    void SetInt(PropertyId property, int value) { SetFloat(property, float(value)); }
    void SetVector(PropertyId property, Vector4 value) { Demand(property).number = value; }
    void SetColor(PropertyId property, Color value) { SetVector(property, {value.r, value.g, value.b, value.a}); }
    void SetTexture(PropertyId property, Texture* value);
    void SetTextureScale(PropertyId property, Vector2 scale);
    void SetTextureOffset(PropertyId property, Vector2 offset);

    float GetFloat(PropertyId property) const { return Get(property).number.x; }
    int GetInt(PropertyId property) const { return int(GetFloat(property)); }
    Vector4 GetVector(PropertyId property) const { return Get(property).number; }
    Color GetColor(PropertyId property) const;
    Texture* GetTexture(PropertyId property) const;
    Vector2 GetTextureScale(PropertyId property) const;
    Vector2 GetTextureOffset(PropertyId property) const;

    const Value* Find(PropertyId property) const;
    bool IsEmpty() const { return values.empty(); }
    void Clear() { values.clear(); }

private:
    const Value& Get(PropertyId property) const;
    Value& Demand(PropertyId property);

    std::vector<Value> values;
};

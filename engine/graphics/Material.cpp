/*
 * Joins a shader with values, keywords, left out passes and a queue. SetShader fills in what the
 * shader declares and no value covers yet, and FromJson then overwrites those with the values of
 * the file. The shader may be null, which HasProperty and GetQueue allow for, but ReadProperty
 * needs one.
 */
#include "engine/graphics/Material.h"

#include "engine/Assets.h"
#include "engine/Json.h"
#include "engine/NearNames.h"
#include "engine/graphics/Texture.h"

Material::Material(Shader& shader)
{
    SetName(std::string(shader.GetName()));
    SetShader(&shader);
}

// Object starts afresh instead of being copied, so the name is set by hand. A new field has to be
// added both here and in CopyFrom.
Material::Material(const Material& original)
    : Object(), ShaderValues(original), shader(original.shader), keywords(original.keywords), disabledPasses(original.disabledPasses),
      queue(original.queue)
{
    SetName(original.GetName());
}

void Material::CopyFrom(const Material& original)
{
    ShaderValues::operator=(original);
    shader = original.shader;
    keywords = original.keywords;
    disabledPasses = original.disabledPasses;
    queue = original.queue;
}

void Material::SetShader(Shader* newShader)
{
    shader = newShader;
    if (!newShader)
        return;
    for (const ShaderProperty& property : newShader->GetProperties()) {
        // Values that were set before the shader came, or under another one, win over its
        // defaults.
        if (!Find(property.id))
            SetVector(property.id, property.value);
    }
}

bool Material::HasProperty(PropertyId property) const
{
    const Shader* current = shader;
    return current && current->HasProperty(property);
}

void Material::SetKeyword(std::string_view keyword, bool on)
{
    const auto found = std::ranges::find(keywords, keyword);
    if (found != keywords.end() && !on)
        keywords.erase(found);
    else if (found == keywords.end() && on)
        keywords.emplace_back(keyword);
}

void Material::SetPassEnabled(std::string_view pass, bool on)
{
    // Erasing first keeps a name from being listed twice, however often a pass is switched off.
    std::erase(disabledPasses, pass);
    if (!on)
        disabledPasses.emplace_back(pass);
}

int Material::GetQueue() const
{
    const Shader* current = shader;
    // A queue that was set wins even if it is 0; without a shader the answer is 0.
    return queue.value_or(current ? current->GetDefinition().queue : 0);
}

void Material::FromJson(const JsonValue& json)
{
    // The shader comes before the loop, wherever it stands in the file, because ReadProperty looks
    // up the name and kind of each value in it.
    const auto shaderName = json["shader"].As<std::string>();
    SetShader(Shader::Find(shaderName));
    if (!shader)
        throw std::runtime_error(fmt::format("there is no shader \"{}\"", shaderName));
    for (const auto& [key, value] : *json.TryGet<JsonValue::Members>()) {
        if (key == "queue")
            queue = value.As<int>();
        else if (key == "keywords")
            keywords = value.As<std::vector<std::string>>();
        else if (key != "shader")
            ReadProperty(key, value);
    }
}

void Material::ReadProperty(const std::string& property, const JsonValue& json)
{
    const auto properties = shader->GetProperties();
    const auto found = std::ranges::find(properties, property, [](const ShaderProperty& each) { return each.id.GetName(); });
    if (found == properties.end()) {
        std::vector<std::string> names;
        for (const ShaderProperty& each : properties)
            names.emplace_back(each.id.GetName());
        throw std::runtime_error(
            fmt::format("the shader \"{}\" has no property {}{}", shader->GetName(), property, ListNearNames(property, std::move(names))));
    }
    switch (found->kind) {
    case ShaderProperty::Kind::Texture:
        SetTexture(found->id, Assets::Load<Texture>(json.As<std::string>()));
        break;
    case ShaderProperty::Kind::Float:
        SetFloat(found->id, json.As<float>());
        break;
    default:
        Vector4 value{0, 0, 0, 1}; // Colours may leave out that they are opaque.
        // So [0.6, 0.4, 0.2] becomes 0.6, 0.4, 0.2, 1.
        json.Read(*reflect::TypeOf<Vector4>(), &value, {.handWritten = true});
        SetVector(found->id, value);
    }
}

#include "engine/graphics/Material.described.h"

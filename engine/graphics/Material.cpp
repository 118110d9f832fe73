#include "engine/graphics/Material.h"

#include "engine/graphics/Texture.h"

Material::Material(Shader& shader)
{
    SetName(std::string(shader.GetName()));
    SetShader(&shader);
}

Material::Material(const Material& original)
    : Object(), ShaderValues(original), shader(original.shader), keywords(original.keywords), queue(original.queue)
{
    SetName(original.GetName());
}

void Material::SetShader(Shader* newShader)
{
    shader = newShader;
    if (!newShader)
        return;
    for (const ShaderProperty& property : newShader->GetProperties()) {
        if (!Find(property.id))
            SetVector(property.id, property.value);
    }
}

bool Material::HasProperty(PropertyId property) const
{
    const Shader* current = shader;
    return current && current->HasProperty(property);
}

int Material::GetQueue() const
{
    const Shader* current = shader;
    return queue.value_or(current ? current->GetDefinition().queue : 0);
}

#include "engine/graphics/Material.described.h"

#include "engine/graphics/ShaderVariantCollection.h"

#include "engine/Log.h"
#include "engine/graphics/Shader.h"
#include "engine/graphics/ShaderProgram.h"
#include "engine/graphics/Window.h"

void ShaderVariantCollection::WarmUp() const
{
    if (!Window::IsOpen())
        return;
    for (const Variant& variant : variants) {
        const Shader* shader = Shader::Find(variant.shader);
        if (!shader) {
            Log::Warning(fmt::format("{} names a shader \"{}\" that doesn't exist.", GetName(), variant.shader));
            continue;
        }
        const ShaderDefinition& definition = shader->GetDefinition();
        for (std::size_t pass = 0; pass < definition.passes.size(); ++pass)
            ShaderProgram::Get(definition, pass, shader->GetKeywordBits(variant.keywords));
    }
}

#include "engine/graphics/ShaderVariantCollection.described.h"

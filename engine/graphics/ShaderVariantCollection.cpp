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
        for (std::size_t pass = 0; pass < definition.passes.size(); ++pass) {
            // Light maps are for what never moves. What no light reaches has no bones either.
            constexpr unsigned all = ShaderProgram::Bones | ShaderProgram::Lamps | ShaderProgram::Shadows;
            for (unsigned needs = 0; needs <= (definition.isLit ? all : 0); ++needs)
                ShaderProgram::Get(definition, pass, shader->GetKeywordBits(variant.keywords), needs);
        }
    }
}

#include "engine/graphics/ShaderVariantCollection.described.h"

/*
 * Asks ShaderProgram for the programs that the listed variants will need, so that they are ready
 * before the first drawing. The programs themselves are not used here: the calls matter for what
 * they leave behind. Each variant is spread over the passes of its shader and over the kinds of
 * light that the shader can meet.
 */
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
        // An unknown name costs only its own variant; the others are still warmed up.
        if (!shader) {
            Log::Warning(fmt::format("{} names a shader \"{}\" that doesn't exist.", GetName(), variant.shader));
            continue;
        }
        const ShaderDefinition& definition = shader->GetDefinition();
        const bool bends = std::ranges::find(variant.keywords, "BONES") != variant.keywords.end();
        for (std::size_t pass = 0; pass < definition.passes.size(); ++pass) {
            for (const unsigned light : {0u, unsigned(ShaderProgram::Lamps), unsigned(ShaderProgram::Shadows),
                                         unsigned(ShaderProgram::Lamps | ShaderProgram::Shadows)}) {
                // A lit shader with two passes asks for eight programs here, an unlit one for two.
                if (light == 0 || definition.isLit)
                    ShaderProgram::Get(definition, pass, shader->GetKeywordBits(variant.keywords),
                                       light | (bends ? ShaderProgram::Bones : 0u));
            }
        }
    }
}

#include "engine/graphics/ShaderVariantCollection.described.h"

/*
 * Finds shaders by name among registrations that static variables link into a list, and works out
 * which keywords are on. A Shader is made at the first search for its name and then reused; it
 * points to the definition inside its registration, which must therefore outlive it.
 * GetKeywordBits joins the global keywords with those passed in.
 */
#include "engine/graphics/Shader.h"

#include "engine/World.h"
#include "engine/graphics/Texture.h"

namespace
{

// Constant initialisation sets this before the constructors of static variables in other modules
// run; a later one would lose what they had linked.
constinit ShaderRegistration* registrations = nullptr;
Global<std::vector<std::string>> globalKeywords;

} // namespace

ShaderRegistration::ShaderRegistration(ShaderDefinition definition)
    : definition(std::move(definition)), next(std::exchange(registrations, this))
{
}

Shader* Shader::Find(std::string_view name)
{
    for (ShaderRegistration* registration = registrations; registration; registration = registration->next) {
        if (registration->definition.name != name)
            continue;
        if (!registration->shader)
            registration->shader = &World::CreateAsset<Shader>(registration->definition);
        return registration->shader;
    }
    return nullptr;
}

Shader::Shader(const ShaderDefinition& definition) : definition(&definition)
{
    SetName(std::string(definition.name));
}

bool Shader::HasProperty(PropertyId property) const
{
    return std::ranges::find(definition->properties, property, &ShaderProperty::id) != definition->properties.end();
}

unsigned Shader::GetKeywordBits(std::span<const std::string> keywords) const
{
    const std::vector<std::string>& global = globalKeywords;
    unsigned bits = 0;
    for (std::size_t i = 0; i < definition->keywords.size(); ++i) {
        const std::string_view keyword = definition->keywords[i];
        // With the keywords {A, B, C}, of which B and C are on, the bits are 2 + 4 = 6.
        if (std::ranges::find(keywords, keyword) != keywords.end() || std::ranges::find(global, keyword) != global.end())
            bits |= 1u << i;
    }
    return bits;
}

void Shader::SetGlobalKeyword(std::string_view keyword, bool on)
{
    // Erased first, so that the list holds a keyword once at most.
    std::erase(*globalKeywords, keyword);
    if (on)
        globalKeywords->emplace_back(keyword);
}

Shader::AlphaMeaning Shader::GetAlphaMeaning()
{
    const auto isOn = [](std::string_view keyword) { return std::ranges::find(*globalKeywords, keyword) != globalKeywords->end(); };
    // Heat wins where both are on.
    return isOn("HEAT_ON") ? AlphaMeaning::Heat : isOn("DOF_ON") ? AlphaMeaning::Focus : AlphaMeaning::Coverage;
}

#include "engine/graphics/Shader.described.h"

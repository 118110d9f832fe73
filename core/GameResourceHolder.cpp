/*
 * Answers each lookup by scanning the public lists anew, so a change to a list counts at once;
 * keyed lists are searched from the back, shaders from the front by their own names.
 */
#include "core/GameResourceHolder.h"

#include "engine/graphics/Shader.h"
#include "engine/graphics/ShaderVariantCollection.h"

namespace
{

// The result points into the vector, so it is good only until that list changes. Null means that
// no pair has the key.
template<class Pair>
const Pair* FindLast(const std::vector<Pair>& pairs, std::string_view key)
{
    const auto found = std::find_if(pairs.rbegin(), pairs.rend(), [key](const Pair& pair) { return pair.key == key; });
    return found == pairs.rend() ? nullptr : &*found;
}

} // namespace

Shader* GameResourceHolder::GetReferencedShader(std::string_view name) const
{
    // Empty entries are passed over, since they have no shader to ask for a name.
    const auto found = std::ranges::find_if(shaderReferences, [name](const Shader* shader) { return shader && shader->GetName() == name; });
    return found == shaderReferences.end() ? nullptr : found->Get();
}

ShaderVariantCollection* GameResourceHolder::GetShaderVariantCollection(std::string_view key) const
{
    const ObjectKeyValuePair* pair = FindLast(shaderVariantCollections, key);
    if (!pair)
        throw std::out_of_range(fmt::format("There are no shader variants \"{}\".", key));
    return CastTo<ShaderVariantCollection>(pair->value);
}

SceneObject* GameResourceHolder::GetReferencedVFXPrefab(std::string_view key) const
{
    const AssetKeyValuePair* pair = FindLast(vfxPrefabReferences, key);
    return pair ? pair->value.Get() : nullptr;
}

#include "core/GameResourceHolder.described.h"

/*
 * Shows a copy of a material asset on the bound images. LoadFromPath hands the object loader a
 * callback, which makes the copy once the asset is there and passes it to PictureImages, which
 * destroys it later. Bind has to come first, as it sets the images and the shader that the
 * callback uses.
 */
#include "ui/widgets/pictures/XUIImageLoader.h"

#include "content/AssetRef.h"
#include "core/StringHelper.h"
#include "engine/Log.h"
#include "engine/World.h"
#include "engine/graphics/Material.h"

namespace
{

Material& MakeMaterial(const Material& original, Shader* shader)
{
    // A plain copy keeps everything. With another shader only textures go over, matched by
    // property id; other values stay as the new material has them.
    if (!shader)
        return World::CreateAsset<Material>(original);
    auto& material = World::CreateAsset<Material>(*shader);
    if (const Shader* own = original.GetShader())
        for (const ShaderProperty& property : own->GetProperties())
            if (Texture* texture = property.kind == ShaderProperty::Kind::Texture ? original.GetTexture(property.id) : nullptr)
                material.SetTexture(property.id, texture);
    return material;
}

} // namespace

std::string XUIImageLoader::AddEnding(const std::string& path)
{
    constexpr std::string_view ending = ".json";
    // "Wood" becomes "Wood.json", while "Wood.JSON" stays. Empty stays empty, which the loader
    // skips.
    return path.empty() || StringHelper::ToLower(path).ends_with(ending) ? path : path + std::string(ending);
}

void XUIImageLoader::Bind(const std::vector<UIImage*>& newImages, bool handleImageVisibility, Shader* shader)
{
    CleanUp();
    images->Bind(newImages, handleImageVisibility);
    shaderOverride = shader;
}

void XUIImageLoader::LoadFromPath(const std::string& path, Callback<void()> onLoaded, const std::string& fallbackPath)
{
    const std::string fullPath = AddEnding(path);
    // Before CleanUp, so that asking again keeps the picture; onLoaded isn't called then.
    if (loader.HasPath(fullPath))
        return;
    CleanUp();
    const auto show = [shader = shaderOverride, onLoaded = std::move(onLoaded)](PictureImages& self, AssetRef& asset) {
        const auto* original = asset.GetAsset<Material>();
        if (!original) {
            Log::Error(fmt::format("Material Asset is Null! {}", asset.RequestedPath()));
            return;
        }
        self.Show(MakeMaterial(*original, shader));
        if (onLoaded)
            onLoaded();
    };
    loader.LoadFromPath(fullPath, ::Bind(images.get(), show), AddEnding(fallbackPath));
}

void XUIImageLoader::CleanUp()
{
    images->CleanUp();
    loader.CleanUp();
}

/*
 * Keeps the sprites of each atlas and loads and unloads its material at SD and HD. The active
 * level follows the interface's definition, and GetMaterial loads on demand, at once or through a
 * pack that may still be opening. Whatever shows sprites holds copies of the material, so
 * RenewUsers has to run before a material is unloaded and after one has arrived. Sprites and the
 * UVs of both levels belong together by index, and the lookup by name is built from the sprites
 * and cleared whenever they change.
 */
#include "ui/render/UIAtlas.h"

#include "core/ContentAsset.h"
#include "engine/Assets.h"
#include "engine/World.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Texture.h"
#include "ui/framework/drawing/IAtlas.h"
#include "ui/framework/root/UIManager.h"

namespace
{

Global<std::vector<Ref<UIAtlas>>> atlases; ///< with dead ones

/// Halves go to the even side.
int ToPixels(float length)
{
    return int(std::nearbyint(length));
}

/// Those that show sprites hold copies of the material. They take new ones when they are drawn again, which is in the next frame.
void RenewUsers()
{
    for (IAtlas* user : World::FindAllLoaded<IAtlas>())
        user->ReleaseAtlasReferences();
}

// Takes the pointer by value, so that the asset stays alive while the task waits.
Task<> RenewUsersAfter(std::shared_ptr<ContentAsset> loading)
{
    co_await loading;
    RenewUsers();
}

// From the part in the texture to the sprite as shown: 32 by 16, mirrored horizontally, gives 64
// by 16.
Size Mirror(const SpriteInfo& info, Size half)
{
    return {info.mirrorHorizontally ? 2 * half.width : half.width, info.mirrorVertically ? 2 * half.height : half.height};
}

} // namespace

Material* UIAtlasLevel::GetMaterial(DeployType deploy, bool load)
{
    const std::string& path = deploy == DeployType::AssetBundle ? materialAssetPath : materialResourcePath;
    // Starts only one load: a material or an open pack from an earlier call is used again.
    if (!material && !materialAssetRef && load && !locked && !path.empty()) {
        if (deploy == DeployType::AssetBundle)
            materialAssetRef = ContentAsset::load(path);
        // Without a pack, which is also the case if load gave none, the path is loaded directly.
        if (!materialAssetRef)
            material = Assets::Load<Material>(path);
        else if (materialAssetRef->KeepWaiting())
            World::StartTask(RenewUsersAfter(materialAssetRef));
    }
    // Also done when load is false, so a pack that was opened earlier can still deliver its
    // material.
    if (!material && materialAssetRef)
        material = CastTo<Material>(materialAssetRef->Asset());
    return material;
}

void UIAtlasLevel::ForceUnloadMaterial(bool lock)
{
    if (!material && !materialAssetRef)
        return;
    locked = lock;
    // Comes before anything is destroyed, while the users' references are still valid.
    RenewUsers();
    if (materialAssetRef) {
        material = nullptr;
        std::exchange(materialAssetRef, nullptr)->UnloadAsset(); // Last, as this atlas may end by it.
        return;
    }
    // The texture is reached through the material, so it goes first.
    if (Texture* texture = material->GetTexture("_MainTex"))
        World::DestroyImmediate(texture);
    World::DestroyImmediate(material);
    material = nullptr;
}

void UIAtlasLevel::ForceLoadMaterial(DeployType deploy)
{
    locked = false;
    GetMaterial(deploy, true);
    // If the pack is still opening, this finds no material yet, and the task begun by GetMaterial
    // renews the users once more.
    RenewUsers();
}

UIAtlas::UIAtlas()
{
    // Dead entries are removed only here. Until the next atlas is made they stay in the list, so
    // whoever walks through it has to test each one.
    std::erase_if(*atlases, [](const Ref<UIAtlas>& atlas) { return !atlas; });
    atlases->push_back(this);
}

void UIAtlas::LetGo()
{
    // Gives back only packs. The pointer is cleared before the pack is unloaded, so it can't be
    // given back twice.
    for (UIAtlasLevel* level : {&lodInfoSD, &lodInfoHD})
        if (level->materialAssetRef && !World::IsResetting())
            std::exchange(level->materialAssetRef, nullptr)->UnloadAsset();
}

UIAtlas* UIAtlas::FindWithSprite(std::string_view spriteName)
{
    const auto found =
        std::ranges::find_if(*atlases, [&](const Ref<UIAtlas>& atlas) { return atlas && atlas->ContainsSprite(spriteName); });
    return found != atlases->end() ? found->Get() : nullptr;
}

void UIAtlas::UnloadAll()
{
    for (const Ref<UIAtlas>& atlas : *atlases) {
        // Unloading with false leaves the level unlocked, so the next GetMaterial that may load
        // brings it back.
        if (atlas)
            atlas->lodInfoSD.ForceUnloadMaterial(false);
        if (atlas) // It may have ended with the pack of that material.
            atlas->lodInfoHD.ForceUnloadMaterial(false);
    }
}

UIAtlasLevel& UIAtlas::GetActiveLOD()
{
    return UIManager::GetDefinition() == UIDefinition::HD ? lodInfoHD : lodInfoSD;
}

Texture* UIAtlas::GetActiveTexture()
{
    static const PropertyId mainTexture = "_MainTex";
    // May start loading the material, so even a question about sizes can do that.
    const Material* material = GetActiveMaterial(true);
    return material ? material->GetTexture(mainTexture) : nullptr;
}

std::vector<std::string> UIAtlas::GetSpriteNames() const
{
    std::vector<std::string> names;
    for (const SpriteInfo& sprite : sprites)
        names.push_back(sprite.name);
    std::ranges::stable_sort(names);
    return names;
}

int UIAtlas::GetSpriteIndex(std::string_view name)
{
    if (name.empty())
        return -1;
    // Later sprites overwrite earlier ones of the same name: with A, B, A the index of A is 2.
    if (lookup.empty())
        for (int i = 0; i < GetSpriteCount(); ++i)
            lookup[sprites[std::size_t(i)].name] = i;
    const auto found = lookup.find(name);
    return found != lookup.end() ? found->second : -1;
}

const SpriteInfo* UIAtlas::GetSpriteInfo(int index) const
{
    return index >= 0 && index < GetSpriteCount() ? &sprites[std::size_t(index)] : nullptr;
}

const SpriteUVs* UIAtlas::GetSpriteUVs(int index)
{
    // Checked against the level's own list, which can be shorter than the sprites. An index with a
    // SpriteInfo may therefore have no UVs.
    const std::vector<SpriteUVs>& all = GetActiveLOD().spriteUVs;
    return index >= 0 && index < int(all.size()) ? &all[std::size_t(index)] : nullptr;
}

void UIAtlas::SetSpriteInfo(int index, SpriteInfo info)
{
    sprites.at(std::size_t(index)) = std::move(info);
    // The new info may have another name.
    lookup.clear();
}

void UIAtlas::AddNewSprite(std::string name)
{
    for (UIAtlasLevel* level : {&lodInfoSD, &lodInfoHD}) {
        // Fills up a level that has too few UVs, so that the new entry gets the sprite's index:
        // with 3 sprites and 1 entry, two default ones are added and the new one is at 3. This
        // needs the old count, so the sprite itself is added afterwards.
        level->spriteUVs.resize(sprites.size());
        level->spriteUVs.emplace_back();
    }
    sprites.push_back({.name = std::move(name)});
    lookup.clear();
    spritesAdded->Broadcast("spritesAdded");
}

void UIAtlas::OnAfterDeserialize()
{
    lookup.clear();
    spritesAdded->Broadcast("spritesAdded");
}

void UIAtlas::DeleteSprite(std::string_view name)
{
    const auto found = std::ranges::find(sprites, name, &SpriteInfo::name);
    if (found == sprites.end())
        return;
    const auto index = found - sprites.begin();
    // Takes the entry from both levels, or all later sprites would get their neighbour's UVs.
    // Their indices fall by one, so an index kept from before is no longer right.
    for (UIAtlasLevel* level : {&lodInfoSD, &lodInfoHD})
        if (index < std::ssize(level->spriteUVs))
            level->spriteUVs.erase(level->spriteUVs.begin() + index);
    sprites.erase(found);
    lookup.clear();
}

// Not rounded, so that callers can mirror it or take parts of it first and round once at the end.
Size UIAtlas::GetExactSize(const SpriteUVs& uvs)
{
    const Texture* texture = GetActiveTexture();
    return texture ? Size{uvs.GetWidth() * float(texture->GetWidth()), uvs.GetHeight() * float(texture->GetHeight())} : Size{};
}

RectOffset UIAtlas::GetBorderSizeInPixels(const SpriteInfo& info, const SpriteUVs& uvs)
{
    // Borders are parts of the mirrored size: a half of 32 pixels makes 64, and a borderLeft of
    // 0.25 is 16 pixels.
    const Size size = Mirror(info, GetExactSize(uvs));
    return {ToPixels(size.width * info.borderLeft), ToPixels(size.width * info.borderRight), ToPixels(size.height * info.borderTop),
            ToPixels(size.height * info.borderBottom)};
}

RectOffset UIAtlas::GetInnerMarginSizeInPixels(const SpriteInfo& info, const SpriteUVs& uvs)
{
    const Size size = GetExactSize(uvs);
    return {ToPixels(size.width * info.innerMarginLeft), ToPixels(size.width * info.innerMarginRight),
            ToPixels(size.height * info.innerMarginTop), ToPixels(size.height * info.innerMarginBottom)};
}

Size UIAtlas::GetSizeInPixels(const SpriteUVs& uvs)
{
    const Size size = GetExactSize(uvs);
    return {std::nearbyint(size.width), std::nearbyint(size.height)};
}

Size UIAtlas::GetSizeInPixels(const SpriteInfo& info, const SpriteUVs& uvs)
{
    // Doubled before it is rounded: a half of 10.5 pixels gives 21, while rounding first would
    // give 20.
    const Size size = Mirror(info, GetExactSize(uvs));
    return {std::nearbyint(size.width), std::nearbyint(size.height)};
}

#include "ui/render/UIAtlas.described.h"

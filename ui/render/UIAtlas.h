// UIAtlas.h: many small pictures, the sprites, in one texture, so that all that shows them can be drawn at once.
#pragma once

#include "engine/Callback.h"
#include "engine/GlobalState.h"
#include "engine/Map.h"
#include "engine/Object.h"
#include "ui/framework/element/Size.h"

class ContentAsset;
class Material;
class Texture;

/// Where the materials of an atlas are.
enum class DeployType : std::int32_t {
    Resource,   ///< in the package, or in a pack that is open anyway
    AssetBundle ///< in a pack, which is opened for them
};

enum class SpriteType : std::int32_t {
    Quad, ///< its whole rectangle is drawn
    Tight ///< it has a mesh that leaves out empty parts
};

/// What is the same at SD and HD. Borders and margins are parts of the sprite's width or height.
struct SpriteInfo {
    REFLECTED(SpriteInfo)

    std::string name;
    bool mirrorHorizontally = false; ///< the texture holds its left half
    bool mirrorVertically = false;   ///< the texture holds its upper half
    float borderLeft = 0;            ///< what keeps its size when the sprite is stretched
    float borderRight = 0;
    float borderTop = 0;
    float borderBottom = 0;
    float innerMarginLeft = 0; ///< what stays free around the content of a frame
    float innerMarginRight = 0;
    float innerMarginTop = 0;
    float innerMarginBottom = 0;
    SpriteType spriteType = SpriteType::Quad;
};

/// Where a sprite lies in the texture: from 0 to 1, from the upper left corner.
struct SpriteUVs {
    REFLECTED(SpriteUVs)

    float left = 0;
    float right = 1;
    float top = 0;
    float bottom = 1;
    // The mesh of a tight sprite.
    std::vector<Vector3> vertices; ///< in hundredths of its rectangle
    std::vector<Vector2> uvs;
    std::vector<std::int32_t> indices;

    float GetWidth() const { return right - left; }
    float GetHeight() const { return bottom - top; }
};

/// An atlas at SD or at HD.
struct UIAtlasLevel {
    REFLECTED(UIAtlasLevel)

    std::string materialResourcePath; ///< for DeployType::Resource
    std::string materialAssetPath;    ///< for DeployType::AssetBundle
    std::vector<SpriteUVs> spriteUVs; ///< in the order of the atlas's sprites

    TRANSIENT Ref<Material> material;
    TRANSIENT std::shared_ptr<ContentAsset> materialAssetRef; ///< keeps the material's pack open
    TRANSIENT bool locked = false;                            ///< only ForceLoadMaterial loads it again

    /// Null if it isn't loaded, is locked, or can't be loaded. Also while its pack opens: then every IAtlas is drawn again.
    Material* GetMaterial(DeployType deploy, bool load);
    /// Ends the material and its texture, or gives them back to their pack. Every IAtlas lets go of them before. Does nothing if there is
    /// none. Atlases end, too, if they are in that pack and nobody else uses it.
    void ForceUnloadMaterial(bool lock);
    void ForceLoadMaterial(DeployType deploy);
};

/// The asset:  {"class": "UIAtlas", "sprites": [{"name": "Panel", "borderLeft": 0.25}],
///              "lodInfoSD": {"materialResourcePath": "materials/Atlas.json", "spriteUVs": [{"right": 0.5}]}}
/// Pointers to its entries are valid until sprites are added or deleted.
class UIAtlas final : public Object
{
    REFLECTED_OBJECT(UIAtlas)

public:
    UIAtlas();

    /// The first of all loaded atlases that has the sprite, or null.
    static UIAtlas* FindWithSprite(std::string_view spriteName);
    /// An atlas has sprites that it hadn't before, as when it was loaded.
    static inline Global<Event<void()>> spritesAdded;
    /// Frees the memory of all atlases. Each is loaded again when it's needed.
    static void UnloadAll();

    /// That of the interface's definition.
    UIAtlasLevel& GetActiveLOD();
    UIAtlasLevel& GetLODInfoSD() { return lodInfoSD; }
    UIAtlasLevel& GetLODInfoHD() { return lodInfoHD; }

    // The material of the active level.

    Material* GetActiveMaterial(bool load) { return GetActiveLOD().GetMaterial(assetDeployType, load); }
    /// Null without a material.
    Texture* GetActiveTexture();
    /// From now on there is none, until ForceLoadMaterial.
    void ForceUnloadMaterial() { GetActiveLOD().ForceUnloadMaterial(true); }
    void ForceLoadMaterial() { GetActiveLOD().ForceLoadMaterial(assetDeployType); }

    int GetSpriteCount() const { return int(sprites.size()); }
    std::vector<std::string> GetSpriteNames() const; ///< sorted
    /// -1 if there is none. Of several with that name, the last one.
    int GetSpriteIndex(std::string_view name);
    bool ContainsSprite(std::string_view name) { return GetSpriteIndex(name) >= 0; }
    /// These give null for what isn't there.
    const SpriteInfo* GetSpriteInfo(int index) const;
    const SpriteInfo* GetNamedSpriteInfo(std::string_view name) { return GetSpriteInfo(GetSpriteIndex(name)); }
    const SpriteUVs* GetSpriteUVs(int index);
    const SpriteUVs* GetNamedSpriteUVs(std::string_view name) { return GetSpriteUVs(GetSpriteIndex(name)); }

    /// Throws std::out_of_range if there is no such sprite.
    void SetSpriteInfo(int index, SpriteInfo info);
    /// Covers the whole texture at first.
    void AddNewSprite(std::string name);
    void OnAfterDeserialize();
    /// The first of that name.
    void DeleteSprite(std::string_view name);

    // In pixels of the active texture. All are 0 without one.

    RectOffset GetBorderSizeInPixels(const SpriteInfo& info, const SpriteUVs& uvs);
    RectOffset GetInnerMarginSizeInPixels(const SpriteInfo& info, const SpriteUVs& uvs);
    /// As it lies in the texture.
    Size GetSizeInPixels(const SpriteUVs& uvs);
    /// As it's shown, with its mirrored half.
    Size GetSizeInPixels(const SpriteInfo& info, const SpriteUVs& uvs);

private:
    void LetGo() override;
    Size GetExactSize(const SpriteUVs& uvs);

    STORED DeployType assetDeployType = DeployType::Resource;
    STORED std::vector<SpriteInfo> sprites;
    STORED UIAtlasLevel lodInfoSD;
    STORED UIAtlasLevel lodInfoHD;
    Map<std::string, int> lookup; ///< empty until it's needed
};

/// The asset that stands for one sprite.
class UIAtlasSprite final : public Object
{
    REFLECTED_OBJECT(UIAtlasSprite)

public:
    Ref<UIAtlas> atlas;
    std::string spriteName;
};

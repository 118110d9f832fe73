// CharacterSkinInstance.h: how a figure looks: its parts, and what shines around it.
#pragma once

#include <vector>

#include "content/game/GameAsset.h"
#include "core/ObjectPool.h"
#include "engine/Component.h"
#include "engine/Math.h"
#include "engine/graphics/Renderer.h"

class CharacterAvatarRoot;
class DRCM;
class SkinnedMeshRenderer;

/// One that a figure consists of, such as "Head".
struct CharacterSkinPart {
    REFLECTED(CharacterSkinPart)

    std::string name;
    Ref<SceneObject> object;
    std::vector<Ref<Renderer>> renderers; ///< with that of a prop which hangs on a bone, but without what other parts hide
};

/// How a renderer is when nobody has changed it yet.
struct CharacterSkinRenderer {
    REFLECTED(CharacterSkinRenderer)

    Ref<SkinnedMeshRenderer> renderer;
    std::optional<Bounds> localBounds;
    bool updateWhenOffscreen = false;
    Renderer::ShadowCastingMode shadowCastingMode = Renderer::ShadowCastingMode::On;
    bool receiveShadows = true;
    std::vector<Ref<Material>> materials;
};

/// On the root of the skin. A copy of a whole figure is complete, too, but has materials of its own. It returns to its pool as new.
class CharacterSkinInstance : public Component, public IGameAssetInstance, public IPoolRecycleable
{
    REFLECTED_OBJECT(CharacterSkinInstance)

public:
    static constexpr const char* outlinePass = "Always"; ///< of the materials' shader

    std::string fid; ///< of the skin, or of several with "+" between them

    /// Takes up what is there below it by now.
    void OnAdded(std::string skinID);

    SceneObject& GetRoot() const override { return GetSceneObject(); }
    /// Null if it has none.
    CharacterAvatarRoot* AvatarRoot() const { return avatarRoot; }
    Animator* GetAnimator() const override;
    const std::vector<Ref<DRCM>>& DRCMs() const { return drcms; }
    /// Those of its skins, one renderer after the other. Each figure has its own, which are made when somebody first asks.
    const std::vector<Ref<Material>>& Materials() override;
    const std::vector<Ref<Renderer>>& Renderers() override { return interfaceRenderers; }
    /// The largest comes first.
    const std::vector<Ref<SkinnedMeshRenderer>>& SkinnedMeshRenderers() const { return myRenderers; }
    /// The largest one, or null.
    SkinnedMeshRenderer* GetFirstSkinnedMeshRenderer() const;
    std::vector<std::string> BodyPartIDs() const;
    std::string PooledInstanceName() const override;

    /// By the numbers of CharacterManager.
    static int BoneID(std::string_view boneName);
    /// Null if the figure has no such bone.
    Transform* BoneTransform(int boneID) const;

    void Show(bool show) override;
    /// Only parts of those names, such as "Head".
    void Show(bool show, const std::vector<std::string>& parts);
    void SetSkinBounds(const Bounds& bounds) override;
    /// Also moves while no camera sees it.
    void SetSkinUpdateOffscreen(bool update) override;
    void SetShadowCastReceive(bool cast, bool receive) override;
    void EnableWaveMaterials(bool enable);
    /// Where menus show it, relative to other figures.
    Vector3 ResolveViewerOffset() const;

    // ---- Whoever shows one of these sets its colour first. Its brain lets them fade, once in a frame

    TRANSIENT Color outlineColor;
    TRANSIENT Color flashColor;
    /// For a moment, unless it is shown again.
    void ShowOutline(bool show);
    void ShowFlash(bool show);
    void FadeOutlineColour();
    void FadeFlashColour();

    void PoolObject_OnDestroy() override;

private:
    CharacterSkinPart MakePart(class SkinMaterialIndexer& part) const;

    STORED Ref<CharacterAvatarRoot> avatarRoot;
    STORED std::vector<Ref<SkinnedMeshRenderer>> myRenderers;
    STORED std::vector<Ref<Renderer>> interfaceRenderers; ///< the same in the order of the hierarchy
    STORED std::vector<CharacterSkinRenderer> asNew;      ///< the same again
    STORED std::vector<CharacterSkinPart> parts;
    STORED std::vector<Ref<DRCM>> drcms;

    std::vector<Ref<Material>> materials; ///< empty until somebody asks
    bool outlineOn = false;
    int outlineFrames = 0; ///< since it was last shown
    bool flashOn = false;
    int flashFrames = 0;
};

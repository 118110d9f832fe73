// CharacterSkinInstance.h: how a figure looks: its parts, and what shines around it.
#pragma once

#include <vector>

#include "engine/Component.h"
#include "engine/Math.h"

class Animator;
class DRCM;
class Material;
class SkinnedMeshRenderer;

/// On the root of the skin.
class CharacterSkinInstance : public Component
{
    REFLECTED_OBJECT(CharacterSkinInstance)

public:
    TRANSIENT std::string fid; ///< of the skin, or of several with "+" between them

    /// Null if it has none.
    Animator* GetAnimator();
    const std::vector<Ref<DRCM>>& DRCMs() const { return drcms; }
    const std::vector<Ref<Material>>& Materials() const { return materials; }
    /// The largest one, or null.
    SkinnedMeshRenderer* GetFirstSkinnedMeshRenderer() const;

    void Show(bool show);
    /// Only parts of those names, such as "Head".
    void Show(bool show, const std::vector<std::string>& parts);
    /// Also moves while no camera sees it.
    void SetSkinUpdateOffscreen(bool update);

    // ---- Whoever shows one of these sets its colour first. Its brain lets them fade, once in a frame

    TRANSIENT Color outlineColor;
    TRANSIENT Color flashColor;
    /// For a moment, unless it is shown again.
    void ShowOutline(bool show);
    void ShowFlash(bool show);
    void FadeOutlineColour();
    void FadeFlashColour();

private:
    std::vector<Ref<DRCM>> drcms;
    std::vector<Ref<Material>> materials;
};

#include "world/characters/CharacterSkinInstance.h"

#include "engine/graphics/Material.h"
#include "world/characters/DRCM.h"

Animator* CharacterSkinInstance::GetAnimator()
{
    return nullptr;
}

SkinnedMeshRenderer* CharacterSkinInstance::GetFirstSkinnedMeshRenderer() const
{
    return nullptr;
}

void CharacterSkinInstance::Show(bool /*show*/) {}
void CharacterSkinInstance::Show(bool /*show*/, const std::vector<std::string>& /*parts*/) {}
void CharacterSkinInstance::SetSkinUpdateOffscreen(bool /*update*/) {}
void CharacterSkinInstance::ShowOutline(bool /*show*/) {}
void CharacterSkinInstance::ShowFlash(bool /*show*/) {}
void CharacterSkinInstance::FadeOutlineColour() {}
void CharacterSkinInstance::FadeFlashColour() {}

#include "world/characters/CharacterSkinInstance.described.h"

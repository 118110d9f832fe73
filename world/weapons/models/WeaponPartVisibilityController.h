// WeaponPartVisibilityController.h: parts of a weapon that look otherwise while the camera follows its shot.
#pragma once

#include <vector>

#include "engine/Component.h"

class Renderer;
class WeaponController;

class WeaponPartVisibilityController final : public Component
{
    REFLECTED_OBJECT(WeaponPartVisibilityController)

public:
    bool mustBeKillWeapon = true;              ///< only for a shot of this weapon
    std::vector<Ref<SceneObject>> killCamShow; ///< seen only then, with all below them
    std::vector<Ref<SceneObject>> killCamHide; ///< seen only at other times

    void WhenEnabled() override;
    void EachFrameLate() override;

private:
    std::vector<Ref<Renderer>> killCamShowRend;
    std::vector<Ref<Renderer>> killCamHideRend;
    Ref<WeaponController> weapon; ///< null until it is needed
};

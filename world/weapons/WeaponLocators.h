// WeaponLocators.h: marks that authors put on the models of weapons.
#pragma once

#include "engine/Component.h"

/// The skin of the weapon covers what this object draws.
class WeaponSkinTarget final : public Component
{
    REFLECTED_OBJECT(WeaponSkinTarget)
};

/// From here menus look at the weapon. The object's name says when: "Camera_card", "Camera_body" or "Camera_reward".
class WeaponViewLocator final : public Component
{
    REFLECTED_OBJECT(WeaponViewLocator)
};

#include "world/weapons/WeaponStats.h"

std::shared_ptr<WeaponStats> WeaponStats::FromProfileWeapon(std::string_view /*weaponBaseID*/, std::string_view /*overrideProjectileID*/)
{
    return {};
}

float WeaponStats::ConvertOpticalZoomToFOV(float /*defaultFOV*/, float /*opticalZoom*/)
{
    return 0;
}

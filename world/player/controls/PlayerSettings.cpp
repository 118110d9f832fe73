/*
 * Copies the tuning numbers from MetaConsts into the player's settings once, and turns a player's
 * option into a sensitivity. Until then the defaults of the header hold; the pinch thresholds and
 * the drift of the aim are not among the copied ones.
 */
#include "world/player/controls/PlayerSettings.h"

#include "engine/Math.h"
#include "tuning/MetaConsts.h"

float ControlSensitivity::At(float option) const
{
    // Two straight lines that meet at mid, which need not lie halfway. With 0.16, 1 and 1.5,
    // option 0.25 gives Lerp(0.16, 1, 0.5) = 0.58, and 0.75 gives Lerp(1, 1.5, 0.5) = 1.25.
    return option < 0.5f ? Lerp(min, mid, option * 2) : Lerp(mid, max, option * 2 - 1);
}

void PlayerSettings::Initialise()
{
    if (initialised)
        return;
    // The constants must be loaded before the first call, as numbers that come later are not taken
    // over.
    initialised = true;
    const MetaConsts& consts = *MetaConstsManager::metaConsts;
    baseFOV = consts.playerSettings_baseFOV;
    aimTouchDamping = consts.playerSettings_aimTouchDamping;
    aimTouch = {consts.playerSettings_aimSensitivityMin, consts.playerSettings_aimSensitivityMid, consts.playerSettings_aimSensitivityMax};
    aimMouse = {consts.playerSettings_aimSensitivityMouseMin, consts.playerSettings_aimSensitivityMouseMid,
                consts.playerSettings_aimSensitivityMouseMax};
    pinchZoomPhone = {consts.playerSettings_pinchZoomSensitivityMin, consts.playerSettings_pinchZoomSensitivityMid,
                      consts.playerSettings_pinchZoomSensitivityMax};
    pinchZoomPad = {consts.playerSettings_pinchZoomSensitivityPadMin, consts.playerSettings_pinchZoomSensitivityPadMid,
                    consts.playerSettings_pinchZoomSensitivityPadMax};
    sightsZoomBlendTime = consts.playerSettings_sightsZoomBlendTime;
    sightsZoomTargetBlendTime = consts.playerSettings_sightsZoomTargetBlendTime;
    weaponDamageOutOfRangeScalar = consts.playerSettings_weaponDamageOutOfRangeScalar;
}

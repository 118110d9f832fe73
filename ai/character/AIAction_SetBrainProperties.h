// AIAction_SetBrainProperties.h: what a text says about a figure as a whole: "brain:weaponType=rifle:status=Asleep".
#pragma once

#include "ai/brain/AIAction.h"

/// Stands first in a text, as it may exchange the figure's animator controller, and leaves at once.
class AIAction_SetBrainProperties final : public AIAction
{
    REFLECTED_OBJECT(AIAction_SetBrainProperties)

public:
    // See BrainOverrides.
    std::string weaponID;
    std::string weaponKey;
    std::string weaponType;
    std::string weaponSkinID;
    std::string bulletSkinID;
    std::string tagID;
    std::string animSet;
    bool weaponEx = false;
    bool canWeaponSwitch = true;
    bool friendlyWarning = false;
    int aimDirection = -1;
    int aimClamp = -1;

    std::string status; ///< an AIStatus by name. Where all are alerted, only who sleeps isn't
    bool canTag = true;
    bool isEnemy = true;
    bool brainActive = true;
    bool hasPathBrain = true;
    int layer = 10;
    float stairSpeed = 1;
    float scale = 1;
    bool hud = true;       ///< the HUD marks it
    float hudYOffset = 0;  ///< of the mark, in metres
    bool cutscene = false; ///< its materials are those of cutscenes
    int spawnAnim = -1;    ///< the number of the animation by which it appears; below 0 for none
    std::string remapBrainAudio;
    std::string audio; ///< the same, and goes before that

    // Only kept.
    std::string overrideWeapon;
    std::string animSetNew;
    std::string enemyType;
    float health = -1;

    void InitialiseAction() override;
    void PostCharacterSetup() override;

private:
    void AlertWithAll();
    void AttachHUD();
    void SetupCutsceneMaterials();
};

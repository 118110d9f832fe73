// XUIPanelMissionSelectMission.h: the numbers of a mission: its place, its weapon, what it costs, and what there is to win.
#pragma once

#include "missions/data/BossStrandHelper.h"
#include "ui/framework/lookup/Widget.h"
#include "ui/framework/motion/XUIAlphaState.h"

class MissionInstance;
class UIImage;
class UITextBlock;
class XUIImageSourceHelper;
class XUIPanelMissionObjective;

class XUIPanelMissionSelectMission final : public Widget
{
    REFLECTED_OBJECT(XUIPanelMissionSelectMission)

public:
    /// The index counts from 0.
    void Populate(int missionIndex, int missionCount, const MissionInstance& mission);
    /// So that it can take the other one's place while that changes. It shows no hidden target.
    void PopulateFrom(const XUIPanelMissionSelectMission& donor);
    /// It shows with the product of both.
    void SetAlphaValue(float value);
    void SetAlphaMultipler(float value);

    Ref<UITextBlock> uiTextBlockTitle;
    Ref<UITextBlock> uiTextBlockWeaponType;
    Ref<XUIImageSourceHelper> imageHiddenTarget; ///< shows once the player has found the one that a live event hides there
    Ref<UIImage> uiImageEnergy;
    Ref<UITextBlock> uiTextBlockEnergyValue;
    Ref<XUIPanelMissionObjective> objectiveUI;

    void EachFrame() override;

protected:
    void WhenBound() override { alphaState.Capture(GetSceneObject()); }

private:
    void ShowCost();

    TRANSIENT std::shared_ptr<const MissionInstance> shownMission; ///< null before the first one
    int shownIndex = 0, shownCount = 0;
    XUIAlphaState alphaState;
    float alphaValue = 1, alphaMultipler = 1;
    std::int64_t missionCost = 0;  ///< in energy
    std::int64_t shownTweaks = -1; ///< the version for which the cost is shown
};

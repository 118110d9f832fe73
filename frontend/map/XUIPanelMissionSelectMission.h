// XUIPanelMissionSelectMission.h: the numbers of a mission: its place, its weapon, what it costs, and what there is to win.
#pragma once

#include "missions/data/BossStrandHelper.h"
#include "ui/framework/lookup/Widget.h"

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

    Ref<UITextBlock> uiTextBlockTitle;
    Ref<UITextBlock> uiTextBlockWeaponType;
    Ref<XUIImageSourceHelper> imageHiddenTarget; ///< shows once the player has found the one that a live event hides there
    Ref<UIImage> uiImageEnergy;
    Ref<UITextBlock> uiTextBlockEnergyValue;
    Ref<XUIPanelMissionObjective> objectiveUI;

    void EachFrame() override;

private:
    void ShowCost();

    std::int64_t missionCost = 0;  ///< in energy
    std::int64_t shownTweaks = -1; ///< the version for which the cost is shown
};

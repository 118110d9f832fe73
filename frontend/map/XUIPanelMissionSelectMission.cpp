/*
 * Fills a panel with a mission's place in its list, weapon type, first objective, hidden target
 * and energy cost. Populate keeps what it was given, so that PopulateFrom can run it again on a
 * second panel. The cost is drawn apart from the rest: ShowCost runs at the end of Populate, and
 * again from EachFrame when the live tweaks have another cache version.
 */
#include "frontend/map/XUIPanelMissionSelectMission.h"

#include "cards/EnergyCost.h"
#include "frontend/events/EventMissionManager.h"
#include "frontend/map/XUIPanelMissionObjective.h"
#include "missions/data/MetaMissionData.h"
#include "missions/data/MissionWeaponSpec.h"
#include "missions/play/MissionInstance.h"
#include "tuning/LiveTweaksManager.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/pictures/XUIImageSourceHelper.h"

void XUIPanelMissionSelectMission::Populate(int missionIndex, int missionCount, const MissionInstance& mission)
{
    shownIndex = missionIndex;
    shownCount = missionCount;
    // The panel holds a shared pointer from BeginAnew instead of the reference, because
    // PopulateFrom may read the mission long after this call.
    shownMission = std::static_pointer_cast<MissionInstance>(mission.BeginAnew());
    const MetaMissionData& data = *mission.GetMissionData();
    const std::string weaponType = data.resolvedRecommendedSpec ? data.resolvedRecommendedSpec->type : "";
    // The index is raised by one for display: index 0 of 12 shows as "1/12".
    uiTextBlockTitle->SetText(fmt::format("{}/{}", FormatNumber(missionIndex + 1), FormatNumber(missionCount)));
    uiTextBlockWeaponType->SetText(TextManager::Msg(weaponType.empty() ? "TX_LOADOUT_CampaignLoadout" : "TX_WeaponType_" + weaponType));

    const std::string objective = mission.objectives.ResolvedObjectiveText(0, false);
    objectiveUI->Populate(objective.empty() ? TextManager::Msg("TX_MISSION_Objective_ComingSoon") : objective, data.GetObjectiveRewards(0),
                          data.GetObjectiveState(0));

    const HiddenTarget target = FindHiddenTarget(mission.missionHash + ":" + mission.stageHash);
    // Emptied and collapsed first, so that a panel used again doesn't keep the picture of the
    // mission before. The event is read only if the target was collected.
    imageHiddenTarget->CleanUp();
    imageHiddenTarget->GetImage()->SetVisibility(UIElement::VisibilityType::Collapsed);
    if (target.isCollected)
        imageHiddenTarget->Show(target.event->GetTrackedCommodityAtlasSprite(false), "XUIPanelMissionSelectMission:HiddenTargetImage");

    const std::optional<CardAmount> cost = FindEnergyCost(data.costsb);
    // A mission without an energy cost counts as 0 and gets the default energy icon.
    missionCost = cost ? cost->count : 0;
    uiImageEnergy->SetAtlasSprite(cost ? fmt::format("MET_{}", cost->friendlyID) : "MET_commodityEnergy");
    ShowCost();
}

void XUIPanelMissionSelectMission::PopulateFrom(const XUIPanelMissionSelectMission& donor)
{
    if (donor.shownMission)
        Populate(donor.shownIndex, donor.shownCount, *donor.shownMission);
    // This has to follow Populate, which may just have shown the target's picture.
    imageHiddenTarget->CleanUp();
    imageHiddenTarget->GetImage()->SetVisibility(UIElement::VisibilityType::Collapsed);
    SetAlphaValue(donor.alphaValue);
    SetAlphaMultipler(donor.alphaMultipler);
    GetSceneObject().SetActive(donor.GetSceneObject().IsActiveSelf());
}

void XUIPanelMissionSelectMission::SetAlphaValue(float value)
{
    // The exchange stores the new value and returns the old one, so alphaState is touched only on
    // a change. A value of 0.5 with a multiplier of 0.5 shows as 0.25.
    if (std::exchange(alphaValue, value) != value)
        alphaState.SetAlpha(alphaValue * alphaMultipler);
}

void XUIPanelMissionSelectMission::SetAlphaMultipler(float value)
{
    if (std::exchange(alphaMultipler, value) != value)
        alphaState.SetAlpha(alphaValue * alphaMultipler);
}

void XUIPanelMissionSelectMission::EachFrame()
{
    if (shownTweaks != LiveTweaksManager::Instance()->GetCacheVersion())
        ShowCost();
}

void XUIPanelMissionSelectMission::ShowCost()
{
    const LiveTweaksManager& tweaks = *LiveTweaksManager::Instance();
    shownTweaks = tweaks.GetCacheVersion();
    // The free text only covers the number: missionCost stays as it is, and comes back once the
    // tweak ends.
    uiTextBlockEnergyValue->SetText(tweaks.GetActiveNoEnergyCost_Campaign() ? TextManager::Msg("TX_GENERIC_FREE")
                                                                            : FormatNumber(missionCost));
}

#include "frontend/map/XUIPanelMissionSelectMission.described.h"

#include "frontend/map/XUIPanelMissionSelectRegionLocked.h"

#include "frontend/map/ModalDialog_RegionCardUnlocks.h"
#include "tuning/MetaConsts.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/XUIButtonHelper.h"

using enum UIElement::VisibilityType;

void XUIPanelMissionSelectRegionLocked::Show(const std::string& regionID, int regionIndex)
{
    const auto getRegion = [](int number) { return TextManager::Msg("TX_MISSION_Region", {{"<VALUE>", FormatNumber(number)}}); };
    const auto getText = [&](const std::string& key) {
        return TextManager::Msg(key, {{"<PREVREGION>", getRegion(regionIndex)},
                                      {"<REGION>", getRegion(regionIndex + 1)},
                                      {"<LOCATION>", TextManager::Msg(fmt::format("TX_MISSION_{}_Location", regionID))}});
    };
    const MetaConsts& consts = *MetaConstsManager::metaConsts;
    const std::string story = fmt::format("TX_MISSION_RegionLocked_Zone{}_Prompt", regionIndex);
    const bool hasStory = TextManager::GetHasMessage(story);
    uiTextBlockStory->SetText(hasStory ? getText(story) : "");
    uiTextBlockStory->SetVisibility(hasStory ? Visible : Collapsed);
    uiTextBlockPrompt->SetText(getText(consts.uiMissionMaxPlayableRegion < regionIndex ? "TX_MISSION_ComingSoon_Prompt"
                                       : consts.exp19Data.Value() == "open"            ? "TX_MISSION_RegionLocked_PromptOpen"
                                                                                       : "TX_MISSION_RegionLocked_Prompt"));
    buttonPerks->SetVisibility(ModalDialog_RegionCardUnlocks::GetRegionLockedCards(regionIndex).IsEmpty() ? Collapsed : Visible);
    buttonPerks->WhenClicked(Bind([regionIndex] { ModalDialog_RegionCardUnlocks::Show(regionIndex); }));
    GetSceneObject().RequireComponent<UIElement>().SetVisibility(Visible);
}

void XUIPanelMissionSelectRegionLocked::Hide()
{
    GetSceneObject().RequireComponent<UIElement>().SetVisibility(Hidden);
}

#include "frontend/map/XUIPanelMissionSelectRegionLocked.described.h"

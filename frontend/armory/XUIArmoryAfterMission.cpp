#include "frontend/armory/XUIArmoryAfterMission.h"

#include "cards/kinds/WeaponCardDefinition.h"
#include "frontend/armory/MenuMode_Armory.h"
#include "frontend/missionflow/NewRegion.h"
#include "missions/LessonServices.h"
#include "ui/framework/element/UIElement.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/XUIButtonHelper.h"

void XUIArmoryAfterMission::WhenBound()
{
    uiButtonPostMissionUpgrade->WhenClicked(Bind(&OnClickUpgrade));
    uiButtonPostMissionArmory->WhenClicked(Bind(&OnClickArmory));
    uiButtonPostMissionMissions->WhenClicked(Bind(&LeaveForMap));
}

void XUIArmoryAfterMission::Fill(const ArmoryView& /*view*/)
{
    using enum UIElement::VisibilityType;
    const bool knowsArmory = (*LessonServices::isLessonDone)("showArmoryButtons");
    uiButtonPostMissionUpgrade->EnableButton(knowsArmory);
    uiButtonPostMissionArmory->EnableButton(knowsArmory);
    uiElementPostMissionUpgradePrompt->SetVisibility(FindPartToUpgrade().empty() ? Collapsed : Visible);
    uiTextBlockPostMissionUpgradePrompt->SetText(TextManager::Msg("TX_WEAPON_UpgradePrompt"));
}

std::string XUIArmoryAfterMission::FindPartToUpgrade()
{
    const MenuMode_Armory& screen = GetScreen();
    return screen.GetRequest().ending == ArmoryRequest::Ending::Lost && screen.GetView().isOwned ? screen.FindLackingPart() : "";
}

void XUIArmoryAfterMission::OnClickUpgrade()
{
    const std::string part = FindPartToUpgrade();
    OnClickArmory();
    GetScreen().ShowPart(part);
}

void XUIArmoryAfterMission::OnClickArmory()
{
    GetScreen().ShowWeapon(GetScreen().GetView().weapon->friendlyID);
}

#include "frontend/armory/XUIArmoryAfterMission.described.h"

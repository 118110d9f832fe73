#include "frontend/pvp/XUIPanelPvPMini.h"

#include "engine/World.h"
#include "frontend/pvp/VisitLobby.h"
#include "missions/LessonServices.h"
#include "missions/schedule/PVPMatchDefinition.h"
#include "pvp/PVPManager.h"
#include "tuning/MetaConsts.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/XUINotifyIcon.h"

void XUIPanelPvPMini::WhenBound()
{
    GetSceneObject().RequireComponent<XUIButtonHelper>().WhenClicked(Bind([] { World::StartTask(VisitLobby()); }));
    GetSceneObject().GetComponentInChildren<XUINotifyIcon>(true)->Hide(true);
    uiTextBlockTitle->SetText(TextManager::Msg("TX_PVP_Map"));
}

MapTile XUIPanelPvPMini::GetTile() const
{
    return {.sprite = "Match", .colour = {0.69f, 0.16f, 0.23f, 1}, .text = TextManager::Msg("TX_PVP_Map")};
}

bool XUIPanelPvPMini::IsAvailable() const
{
    return MetaConstsManager::metaConsts->pvpEnabled && (*LessonServices::isLessonDone)("pvpUnlock") &&
           PVPManager::Instance()->ScheduledMatch1v1();
}

void XUIPanelPvPMini::DoUpdate()
{
    const auto match = PVPManager::Instance()->ScheduledMatch1v1();
    if (match && std::exchange(shown, match->friendlyID) != match->friendlyID)
        uiTextBlockText->SetText(match->ResolvedModeTitle());
}

#include "frontend/pvp/XUIPanelPvPMini.described.h"

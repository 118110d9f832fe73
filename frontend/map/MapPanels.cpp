/*
 * Stamps the moment by which a map panel can tell that nothing has changed, and explains what a
 * lesson still locks. ExplainLock takes its text from GetUnlockString, where an empty one means
 * that there is no lock to tell of.
 */
#include "frontend/map/MapPanels.h"

#include "engine/Time.h"
#include "flow/LessonServices.h"
#include "frontend/map/MapColumn.h"
#include "player/ProfileManager.h"
#include "ui/shell/dialogs/ModalDialog_ToolTip.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"

MapMoment MapMoment::GetNow()
{
    // The cast drops the fraction: 12.3 and 12.9 both give 12, so such moments differ only if
    // cards or lessons have changed.
    return {static_cast<std::int64_t>(Time::unscaledTime), ProfileManager::CardsVersion(), *LessonServices::version};
}

std::string GetUnlockString(std::string_view lesson, std::string_view mode)
{
    const int missions = (*LessonServices::missionsUntilLesson)(lesson);
    // Less than 1 means open. For 1 the singular key is taken, from 2 on the plural.
    return missions < 1 ? ""
                        : TextManager::Msg(missions == 1 ? "TX_MAP_UnlockInNMission" : "TX_MAP_UnlockInNMissions",
                                           {{"<VALUE>", FormatNumber(missions)}, {"<MODE>", TextManager::Msg(mode)}});
}

void XUIMapMiniPanel::ExplainLock(std::string_view lesson, std::string_view mode)
{
    const auto* column = GetSceneObject().GetComponentInParent<XUIMapColumn>();
    const std::string text = GetUnlockString(lesson, mode);
    if (column && !text.empty())
        ModalDialog_ToolTip::Show({.uiFocus = column->FindElement(*this),
                                   .texts = {text},
                                   .layout = ModalDialog_ToolTip::Layout::RightItem,
                                   .reclaimSpriteColumn = true,
                                   .fader = ModalDialog_ToolTip::FaderType::Standard});
}

#include "frontend/map/MapPanels.described.h"

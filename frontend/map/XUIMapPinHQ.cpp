/*
 * Fills the XUIMapPin beside it as the entry to the headquarters and decides what a tap does.
 * Populate clears that pin and sets it up again, locked and grey until the lesson "hqUnlock" is
 * done. A tap then opens the loadout or tells how to unlock it.
 */
#include "frontend/map/XUIMapPinHQ.h"

#include <algorithm>
#include <array>

#include "cards/CardUIStateManager.h"
#include "flow/LessonServices.h"
#include "frontend/map/MenuMode_Map.h"
#include "frontend/map/XUIMapPin.h"
#include "player/CardStore.h"
#include "ui/shell/dialogs/ModalDialog_ToolTip.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/XUINotifyIcon.h"

namespace
{

bool IsOpen()
{
    return (*LessonServices::isLessonDone)("hqUnlock");
}

} // namespace

bool XUIMapPinHQ::IsAvailable()
{
    constexpr std::array hidingKeys{"hideAllButCampaign", "hideArmory", "hideHQ"};
    // A value under a single one of these keys is enough to keep the pin off the map.
    return std::ranges::all_of(hidingKeys, [](const char* key) { return (*LessonServices::lessonValue)(key).empty(); });
}

void XUIMapPinHQ::Populate()
{
    XUIMapPin& pin = GetPin();
    // Has to come first, as it would wipe the title and the lock set below.
    pin.HideAll();
    pin.ShowCompleted(false);
    pin.ShowTitle(TextManager::Msg("TX_MISSION_Mode_HQ"));
    pin.ShowLock(!IsOpen());
    pin.ShowGrayedOut(!IsOpen());
    pin.button->SetEventHandler(Bind<&XUIMapPinHQ::OnClick>(this));
    pin.button->InstallEventHandlers();
    // Otherwise the icon stays hidden, as HideAll left it.
    if (IsOpen() && (*LessonServices::lessonValue)("hideNotifications").empty())
        pin.notifyIcon->TrackCards(std::string(CardUIStateManager::specialMissionType_All), std::string(CardStore::PerkCardType),
                                   std::string(CardStore::SquadCardType));
}

void XUIMapPinHQ::OnClick(UIControl& control)
{
    // Asked again at the tap, so a lesson done since Populate counts.
    if (IsOpen()) {
        MenuMode_Map::GetInstance()->OpenLoadout();
        return;
    }
    // Without a text there is no tooltip, and the tap does nothing.
    if (const std::string text = GetUnlockString("hqUnlock", "TX_MISSION_Mode_HQ"); !text.empty())
        ModalDialog_ToolTip::Show({.uiFocus = &control,
                                   .texts = {text},
                                   .layout = ModalDialog_ToolTip::Layout::AboveItem,
                                   .fader = ModalDialog_ToolTip::FaderType::Standard});
}

XUIMapPin& XUIMapPinHQ::GetPin() const
{
    return GetSceneObject().RequireComponent<XUIMapPin>();
}

#include "frontend/map/XUIMapPinHQ.described.h"

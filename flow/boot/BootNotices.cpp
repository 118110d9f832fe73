/*
 * Tells the player about a slow device, coming maintenance or an outage, in dialogs made from
 * translated texts. Each method checks its condition first and ends without a dialog if it doesn't
 * hold. Missing tweak data counts as nothing to tell.
 */
#include "flow/boot/BootNotices.h"

#include "core/StringHelper.h"
#include "engine/Log.h"
#include "engine/platform/Application.h"
#include "engine/platform/Device.h"
#include "player/MaintenanceSchedule.h"
#include "player/ServerDialog.h"
#include "server/BootTweaks.h"
#include "ui/text/TextManager.h"
#include "ui/text/TimeFormats.h"

Task<> BootNotices::TestDevicePerformance()
{
    const BootTweak* tweak = BootTweaks::BootTweakData();
    // The model must equal an entry exactly; there is no matching by prefix or family.
    if (tweak && std::ranges::count(tweak->lowPerfDevices_iOS, Device::GetModel()) > 0)
        co_await AskPlayer(TextManager::Msg("TX_HDR_LowPerfDevice"), TextManager::Msg("TX_MSG_LowPerfDevice"),
                           {TextManager::Msg("TX_BTN_LowPerfDevice")});
}

Task<> BootNotices::ServerMaintenanceCheck()
{
    if (MaintenanceSchedule::InServerMaintenanceNotifyPeriod())
        co_await MaintenanceSchedule::ShowServerPreMaintenanceDialog(true);
}

Task<> BootNotices::ShowOutage()
{
    const BootTweak* tweak = BootTweaks::BootTweakData();
    if (!tweak || tweak->errTimeAnd == 0)
        co_return;
    const std::string address = tweak->errUrlAnd;
    const std::string title = TextManager::Msg("SRVERR_TITLE_ServerMaintainance");
    // Counted in seconds, and 0 means no outage. Formatted once before the loop, so the dialog
    // repeats the same time however often it returns.
    const std::string time = FormatTimeShort(std::chrono::seconds(tweak->errTimeAnd));
    // The text may hold a backslash and an n as two characters, which become a real line break
    // here.
    const std::string text = TextManager::Msg("SRVERR_BODY_ServerMaintainance", {{"<TIME>", time}, {"\\n", "\n"}});
    for (;;) {
        co_await AskPlayer(title, text, {TextManager::Msg("SRVERR_BTN_ServerMaintainance")});
        Log::Error(fmt::format("{}: {} {}", title, text, address));
        Application::OpenAddress(address);
    }
}

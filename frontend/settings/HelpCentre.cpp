#include "frontend/settings/HelpCentre.h"

#include <fmt/chrono.h>

#include "core/Hashes.h"
#include "engine/NumberText.h"
#include "engine/Time.h"
#include "engine/platform/Device.h"
#include "engine/web/WebRequest.h"
#include "platform/OptionsHelpers.h"
#include "player/Profile.h"
#include "player/ProfileManager.h"
#include "tuning/MetaConsts.h"
#include "ui/text/LanguageManager.h"
#include "ui/text/TextManager.h"
#include "ui/text/TextTokens.h"

std::string GetHelpCentreAddress()
{
    std::string address = MetaConstsManager::metaConsts->optionsURL_ZenDeskReport;
    const std::chrono::sys_seconds now{std::chrono::seconds(Time::UnixMilliseconds() / 1000)};
    for (const auto& [token, value] : {
             std::pair("<DEVICETYPE>", Device::GetModel() + "||"), // Phones also tell their device and hardware.
             std::pair("<LANGUAGE>", TextManager::GetLanguage()), std::pair("<OSVERSION>", Device::GetOperatingSystem()),
             std::pair("<PLAYERID>", ProfileManager::Instance()->GetProfile().adminID),
             std::pair("<UTCTIME>", fmt::format("{:%Y-%m-%d %H:%M:%S}", now)), std::pair("<VERSION>", OptionsHelpers::GetVersionText()),
             std::pair("<EXTERNAL>", OptionsHelpers::GetExternalProviderText()),
             std::pair("<COUNTRY>", LanguageManager::Instance()->SystemCountryCode()),
             std::pair("<PLATFORM>", std::string("Android")), // As servers take this client for one.
         })
        ReplaceAll(address, token, WebRequest::Escape(value));
    // By this value the page knows that nobody has changed the rest. It's that of the address with the token still in it.
    ReplaceAll(address, "<HASH>", ToText(static_cast<std::uint32_t>(StringHelper::GetHashCode(address))));
    return address;
}

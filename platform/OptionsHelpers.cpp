/*
 * Builds short one-line texts from the profile, the versions and the device's levels, reading them
 * anew at each call and keeping nothing.
 */
#include "platform/OptionsHelpers.h"

#include <fmt/format.h>

#include "platform/DeviceSettings.h"
#include "player/Profile.h"
#include "player/ProfileManager.h"
#include "server/BundleVersion.h"
#include "server/GameServer.h"
#include "server/GlobalVersion.h"

std::string OptionsHelpers::GetPlayerIDText()
{
    const ProfileManager& player = *ProfileManager::Instance();
    const std::string& id = player.GetProfile().adminID;
    // The invite ID appears only for a player with that permit.
    return ProfileManager::CheckPermit(MetaUserPermitIndex::ShowInviteID) ? fmt::format("{} (IID:{})", id, player.InviteID()) : id;
}

std::string OptionsHelpers::GetVersionText()
{
    const DeviceSettings& device = *DeviceSettings::Instance();
    // The last two numbers have nothing between them, so they can be told apart only while each
    // level is a single digit.
    return fmt::format("{}-{}-{}:{}{}", bundleVersion, GlobalVersion::Version,
                       GameServer::IsProduction() ? "P" : GameServer::ServerShortName(), device.DeviceCapsMemLevel(),
                       device.DeviceCapsPerfLevel());
}

std::string OptionsHelpers::GetExternalProviderText()
{
    return fmt::format("A:{}", ProfileManager::Instance()->Commodity("commodityIAPsBought"));
}

/*
 * Describes cartels and their members in text, and reads which crowns a member still has.
 * CrownsMask parses the text of the crowns at each call against the server's time, so a crown
 * vanishes from the mask once it has expired, without a new message.
 */
#include "player/MetaCartel.h"

#include "core/EnumHelper.h"
#include "engine/NumberText.h"
#include "server/ServerClock.h"

std::string MetaCartel::ToString() const
{
    return fmt::format("Cartel {} \"{}\"\nmotto \"{}\"\nmessage \"{}\"\nfor {}, {} trophies and level {} at least\n"
                       "{} members, {} trophies, score {}, league {}, VIP token {}, halo until {}\nicon {}, languages {}",
                       internalID.Text(), name.text, motto.text, motd.text, EnumHelper::EnumName(access), minTrophies, minLevel, numMembers,
                       trophies, score, iconLeagueCartel, maxVIPToken, haloCartel.SendString(), icon, languages);
}

// At 1750000000, "3:1700000000&5:1800000000" gives only bit 5, which is 32.
std::uint64_t MetaCartelMember::CrownsMask() const
{
    const std::int64_t now = UnixTimeSeconds(ServerClock::GetServerTime());
    std::uint64_t mask = 0;
    for (std::string_view rest = crowns.text; !rest.empty();) {
        const std::string_view entry = rest.substr(0, rest.find('&'));
        // Takes away the entry and its '&'; the last entry has none, hence the limit.
        rest.remove_prefix(std::min(entry.size() + 1, rest.size()));
        const std::size_t end = entry.find(':');
        if (end == entry.npos)
            continue;
        const auto index = FromText<std::int32_t>(entry.substr(0, end));
        const auto expiry = FromText<std::int64_t>(entry.substr(end + 1));
        // An entry with an unreadable number is left out, and so is one that ends right now. The
        // mask of 63 keeps the shift within 64 bits, so 67 would set bit 3.
        if (index && expiry && *expiry > now)
            mask |= std::uint64_t(1) << (*index & 63);
    }
    return mask;
}

std::string MetaCartelMember::ToString() const
{
    return fmt::format("{} \"{}\", {}\njoined {}, last active {}\nlevel {}, {} trophies, league {}, role {}", profileID.Text(), name.text,
                       EnumHelper::EnumName(rank), joined.SendString(), lastActive.SendString(), level, trophies, league, role);
}

#include "player/MetaCartel.described.h"

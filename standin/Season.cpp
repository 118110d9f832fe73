/*
 * Picks the first season in ChallengeSeason.JSON that has no fault and contains the server's
 * present time. The moment it begins belongs to it, the moment it ends doesn't.
 */
#include "standin/Season.h"

#include "engine/Json.h"
#include "standin/DataFolder.h"
#include "standin/StandIn.h"

std::optional<ChallengeSeason> FindSeason(const StandIn& server)
{
    constexpr const char* file = "ChallengeSeason.JSON";

    const DateTime now = server.GetTime();
    // Without the file there is simply no season.
    const std::string json = server.ReadDataFile(server.GetData(), file).value_or("[]");
    for (ChallengeSeason& each : FromJson<std::vector<ChallengeSeason>>(json, {.file = file}))
        if (each.FindFault().empty() && each.GetDate() <= now && now < each.GetEnd())
            return std::move(each);
    return std::nullopt;
}

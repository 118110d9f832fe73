// What the player reads of his objectives.
#include "engine/NumberText.h"
#include "missions/data/MetaMissionData.h"
#include "missions/play/MissionInstance.h"
#include "ui/text/TextManager.h"

// Both functions take their texts from small codes in the mission data and fill them from the live
// counts. The objective text names a criterion and a value of the pass expression, while the fail
// text pairs criteria with text keys. Neither changes any count.
std::string MissionInstance::ResolvedObjectiveText(int objective, bool withTally) const
{
    const std::string& source = missionData->GetObjectiveText(objective);
    const auto& pass = objectives.at(static_cast<std::size_t>(objective)).pass;
    if (source.empty() || !pass)
        return {};
    // With "enemyKills:n|TX_Kill", a value of 5 for n and 2 kills so far, target becomes "5" and
    // tally "(2/5)".
    const std::string_view count = std::string_view(source).substr(0, source.find('|')); // "enemyKills:n"
    const std::size_t colon = count.find(':');
    std::string target = "????????", tally = "???? / ????";
    if (colon != count.npos) {
        target = ToText(pass->PRValue(count.substr(colon + 1)));
        tally = fmt::format("({}/{})", criteria.GetParameterValue(count.substr(0, colon)), target);
    }
    // Without a bar rfind gives npos, and adding 1 wraps to 0, so the whole source is the key.
    return TextManager::Msg(source.substr(source.rfind('|') + 1),
                            {{"<ObjTarget>", target}, {"<ObjTally>", withTally ? tally : std::string()}});
}

std::string MissionInstance::ObjectiveFailText(int objective) const
{
    const std::string source = missionData->GetObjectiveFailText(objective);
    if (source.find_first_of(":|") == source.npos)
        return source;
    for (std::string_view rest = source; !rest.empty();) { // "playerSniped:TX_Sniped|exit:TX_Escaped"
        const std::string_view part = rest.substr(0, rest.find('|'));
        const std::size_t colon = part.find(':');
        if (colon != part.npos && criteria.GetParameterValue(part.substr(0, colon)) > 0)
            return std::string(part.substr(colon + 1));
        // The last part has no bar behind it, so the length is capped to keep from cutting past
        // the end.
        rest.remove_prefix(std::min(part.size() + 1, rest.size()));
    }
    return MetaMissionData().objective1FailText; // The list itself is no text.
}

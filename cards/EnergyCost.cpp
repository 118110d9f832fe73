/*
 * Finds the first cost whose id before the colon is an energy, and has CardAmount read that whole
 * entry; later ones aren't tried.
 */
#include "cards/EnergyCost.h"

#include "player/MetaCard.h"

std::optional<CardAmount> FindEnergyCost(const std::vector<std::string>& costs)
{
    for (const std::string_view cost : costs)
        if (const std::size_t colon = cost.find(':'); colon != cost.npos && MetaCard::IsEnergy(cost.substr(0, colon)))
            return CardAmount::Read(cost);
    return {};
}

/*
 * Loads the table of consumables, to be searched by commodity, and builds the description that the
 * player reads.
 */
#include "cards/Consumables.h"

#include "player/ProfileManager.h"
#include "ui/text/TextManager.h"
#include "ui/text/TimeFormats.h"

const DataTable<ConsumableDefinition> ConsumableManager::consumableDefs(ProfileManager::idBoot4, "Consumables.JSON",
                                                                        &ConsumableDefinition::commodityID);

std::string ConsumableDefinition::GetResolvedDescription() const
{
    std::string text = TextManager::Msg(txtDescription);
    // The time is worked out at each call, so a text that is kept doesn't count down. With none
    // left, the description stands without a second line.
    const auto left = miscCardID.empty() ? ServerTime::Span::zero() : ProfileManager::Instance()->GetMiscCardTimeSpan(miscCardID);
    if (left > ServerTime::Span::zero())
        text += "\n" + FormatTimeLong(std::chrono::duration_cast<std::chrono::milliseconds>(left));
    return text;
}

#include "cards/Consumables.described.h"

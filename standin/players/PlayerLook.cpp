/*
 * Gathers what is shown of a player from his cards, then writes it as members of a JSON record.
 * The constructor does all the reckoning, so Write needs neither player nor catalogue.
 */
#include "standin/players/PlayerLook.h"

#include "cards/CardCatalogue.h"
#include "cards/HeroExperience.h"
#include "cards/kinds/HeroCardDefinition.h"
#include "standin/players/ServerPlayer.h"
#include "ui/widgets/players/ProfileIconManager.h"

PlayerLook::PlayerLook(const ServerPlayer& player, const CardCatalogue& catalogue)
{
    SharedCards cards;
    for (const MetaCard& card : player.cards) {
        cards.push_back(std::make_shared<MetaCard>(card));
        // Of several hero cards the last sets the level, while of the weapons the first one stays.
        if (const auto* hero = catalogue.Find<HeroCardDefinition>(card.fID))
            level = hero->level;
        else if (weapon.empty() && card.fID.starts_with("weapon"))
            weapon = card.fID;
    }
    xp = player.GetAmount("commodityXP");
    // Needs the level that the loop has found.
    totalXP = GetTotalXP(level, xp, catalogue);
    league = static_cast<std::int32_t>(player.GetAmount("miscLeagueLevel"));
    const auto squad = std::ranges::find(player.cards, "equipSquadArena", &MetaCard::fID);
    // A player without that squad passes null. The copies in cards must be complete by now.
    headPack = ProfileIconManager::BuildCodex(squad == player.cards.end() ? nullptr : &*squad, cards, catalogue);
}

void PlayerLook::Write(JsonMembers& record) const
{
    record["League"] = league;
    record["HeadPack"] = headPack;
    record["Weapon"] = weapon;
    record["Level"] = level;
    record["XP"] = totalXP;
}

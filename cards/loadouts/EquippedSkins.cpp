/*
 * Finds and changes the skins that the player has attached to his cards. A weapon's skin is
 * attached to the weapon's own card, while bullets are attached to a loadout card chosen by
 * mission type, at the place that "rifle" has among the visible mission types. Reading goes from
 * that holder to the attached id, then to the player's card and its definition, and a gap on the
 * way gives null or an empty text. Changing sends the whole list of ids back to the server.
 */
#include "cards/loadouts/EquippedSkins.h"

#include "cards/CardDefinitionManager.h"
#include "cards/kinds/BulletSkinCardDefinition.h"
#include "cards/loadouts/LoadoutCards.h"
#include "player/CardRequests.h"
#include "player/ProfileManager.h"
#include "tuning/MetaConsts.h"

namespace
{

/// The place of the skin among what is attached: that of rifles. Nothing if there are none.
std::optional<std::size_t> FindSlot()
{
    // The place depends on the order of this list in the tuning data, so reading and changing must
    // both go through here.
    const std::vector<std::string>& types = MetaConstsManager::metaConsts->uiMissionGridVisibleTypes;
    const auto rifle = std::ranges::find(types, "rifle");
    return rifle == types.end() ? std::nullopt : std::optional(static_cast<std::size_t>(rifle - types.begin()));
}

} // namespace

std::string GetEquippedWeaponSkinForWeapon(std::string_view weapon)
{
    const ProfileManager& player = *ProfileManager::Instance();
    const SharedCard card = player.FindCard(weapon);
    // The first id attached to a weapon is its skin.
    const SharedCard skin = card && !card->assignedIIDs.empty() ? player.FindCard(card->assignedIIDs.front()) : nullptr;
    return skin ? skin->fID : "";
}

std::string_view GetEquipBulletSkinCardName(std::string_view missionType)
{
    return GetLoadoutCardName(missionType, ProfileManager::BulletSkinType);
}

SharedCard GetEquippedBulletSkinCard(std::string_view missionType)
{
    const SharedCard holder = GetLoadoutCard(missionType, ProfileManager::BulletSkinType);
    const std::optional<std::size_t> slot = FindSlot();
    // The holder may have fewer ids than there are types, so the place is checked before it is
    // used.
    return holder && slot && *slot < holder->assignedIIDs.size() ? ProfileManager::Instance()->FindCard(holder->assignedIIDs[*slot])
                                                                 : nullptr;
}

std::string GetEquippedBulletSkinCardFID(std::string_view missionType)
{
    const SharedCard card = GetEquippedBulletSkinCard(missionType);
    return card ? card->fID : "";
}

std::string GetEquippedBulletSkinProjectileID(std::string_view missionType)
{
    const auto* skin = CardDefinitionManager::CardDefinition<BulletSkinCardDefinition>(GetEquippedBulletSkinCardFID(missionType));
    return skin ? skin->projectileID : "";
}

Task<bool> EquipBulletSkinCardAsync(std::string missionType, std::string bsCardFID)
{
    const SharedCard skin = ProfileManager::Instance()->FindCard(bsCardFID);
    // ChangeBullets takes a null skin as a wish to clear the place, so a card that the player
    // doesn't have must be turned away here.
    if (!skin)
        co_return false;
    co_return co_await ChangeBullets(missionType, skin) == Outcome::Done;
}

Task<Outcome> ChangeBullets(std::string missionType, SharedCard skin)
{
    // The holder is itself a card, which the player may not have yet, so this can wait for a
    // purchase.
    const SharedCard holder = co_await GetOrBuyCard(std::string(GetEquipBulletSkinCardName(missionType)));
    const std::optional<std::size_t> slot = FindSlot();
    if (!holder || !slot)
        co_return Outcome::Failed;
    std::vector<MetaID> ids = holder->assignedIIDs;
    // Starts from the ids already there, so the other places keep theirs. The resize fills missing
    // places with empty ids, cuts off those beyond the types, and makes the index below valid.
    ids.resize(MetaConstsManager::metaConsts->uiMissionGridVisibleTypes.size(), MetaID::Empty());
    ids[*slot] = skin ? skin->iID : MetaID::Empty();
    const Outcome outcome = (co_await Replied(RequestAttachIIDs(holder->iID, ids))).outcome;
    if (outcome == Outcome::Failed)
        Log::Error("RequestAttachIIDs : True");
    co_return outcome;
}

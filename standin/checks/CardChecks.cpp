/*
 * Goes through the whole card catalogue and checks that what a card refers to exists: other cards,
 * purchases, gachas, buffs, texts and sprites. CheckCard sets the file and id for the reports,
 * does what concerns every card, then hands over to the checks of its kind. Cards that can be
 * upgraded also go through CheckStep, which looks at their place in the chain of ranks and levels.
 */
#include "cards/CardFiles.h"
#include "cards/CardNames.h"
#include "cards/ThemeManager.h"
#include "cards/VIPManager.h"
#include "cards/buffs/BuffDefinition.h"
#include "cards/kinds/BulletSkinCardDefinition.h"
#include "cards/kinds/MiscCardDefinition.h"
#include "cards/kinds/PerkCardDefinition.h"
#include "cards/kinds/SquadCardDefinition.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "cards/kinds/WeaponSkinCardDefinition.h"
#include "standin/CardRules.h"
#include "standin/ContentCheck.h"
#include "standin/DataTimes.h"

namespace
{

// Returns null for a card of another kind. The reflected type has to be asked first, since
// static_cast itself checks nothing.
template<class T>
const T* As(const CardDefinition& definition)
{
    return definition.GetType().IsA(*reflect::TypeOf<T>()) ? static_cast<const T*>(&definition) : nullptr;
}

/// Some things are only sold by an offer, whose type is the id of the purchase.
void ExpectSale(ContentMistakes& mistakes, const std::string& purchase)
{
    const std::filesystem::path shop = mistakes.folder.parent_path() / "server/Shop.json";
    const bool isOnSale = std::ranges::count(mistakes.content.purchases, purchase, &PurchaseItem::id) > 0;
    // The shop file is read only if the purchase isn't among the known ones and the file exists.
    // An offer found there is the one case in which ExpectPurchase is skipped.
    if (isOnSale || !std::filesystem::exists(shop) || !ReadWithTimes<ServerShop>(shop, {}).offers.TryGet(purchase))
        mistakes.ExpectPurchase("purchaseID", purchase);
}

// Needs mistakes.id to be the friendlyID of this step, as CheckCard has set it. A chain "rifle" at
// rank 2 and level 3 must be called "rifle_2_3".
void CheckStep(ContentMistakes& mistakes, const EquippableBaseCardDefinition& step)
{
    const EquippableBaseCardDefinition* next = step.GetNext();
    // Such a card has no baseID, and the next one names it as its base. It is excused from the
    // rule for names and from having bases itself.
    const bool isOnlyBase = step.baseID.empty() && next && next->GetBaseDef() == &step; // Of what all steps have in common.
    if (!isOnlyBase && mistakes.id != fmt::format("{}_{}_{}", step.GetChainName(), step.rank, step.level))
        mistakes.Report("friendlyID", "it isn't made of name, rank and level");
    // Pairs compare the rank first, so rank 2 level 1 may follow rank 1 level 10. The same rank
    // and level again is no step up, which also catches a card that leads to itself.
    if (next && std::pair(next->rank, next->level) <= std::pair(step.rank, step.level))
        mistakes.Report("levelUpID", fmt::format("{} is no step up", next->friendlyID));
    // Only a change of rank needs a cost here; a further level within the same rank doesn't.
    if (next && next->rank > step.rank && !step.CanBeUpgraded())
        mistakes.Report("levelUpCost", "the next rank has no cost");
    if (!isOnlyBase && (!step.GetBaseDef() || !step.GetRankBaseDef()))
        mistakes.Report("baseID", "from there no chain leads through the beginning of this rank");
    mistakes.ExpectPurchase("purchaseID", step.purchaseID);
    mistakes.ExpectGacha("gachaID", step.gachaID);
}

void CheckPerk(ContentMistakes& mistakes, const PerkCardDefinition& perk)
{
    mistakes.ExpectText(fmt::format("TX_Perk_{}_Desc", perk.GetChainName()));
    mistakes.ExpectText(perk.GetModeKey());
    // Mission types without a theme have no hint, so no text is asked for.
    if (const auto theme = ThemeManager::GetFirstThemeFromMissionTypes(perk.missionTypes); theme != ThemeManager::Theme::Unknown)
        mistakes.ExpectText(ThemeManager::GetTextKey_PerkFullScreenCardHint(theme));
    // Only the first affinity goes into the text key. The test for an empty list must stay, as
    // front() needs an element.
    if (!perk.playerAffinity.empty())
        mistakes.ExpectText("TX_LOADOUT_Affinity_" + perk.playerAffinity.front());
    mistakes.ExpectBuffs("buffs", perk.buffs);
}

void CheckCrown(ContentMistakes& mistakes, const MiscCardDefinition& card)
{
    constexpr std::string_view crown = "miscCrown_";
    if (card.sortIndex == 0 || !card.friendlyID.starts_with(crown))
        return; // It isn't in the list of crowns.
    // "miscCrown_12" leaves "12", which asks for the sprite "MET_Icon_Crown_12".
    const std::string number = card.friendlyID.substr(crown.size());
    mistakes.ExpectText(fmt::format("TX_PLAYERCROWN_{}_ToolTip", number));
    mistakes.ExpectSprite("friendlyID", "MET_Icon_Crown_" + number);
}

void CheckCard(ContentMistakes& mistakes, const CardDefinition& definition)
{
    mistakes.file = GetFileOf(definition);
    mistakes.id = definition.friendlyID;
    if (definition.cardType.empty())
        mistakes.Report("cardType", "it has none");
    mistakes.ExpectCards("levelUpCost", definition.levelUpCost, true);
    // A reward may be the name of a gacha; whatever isn't one has to pass as a card.
    for (const std::string& reward : definition.levelUpReward) // Chests have packs in them.
        if (std::ranges::count(mistakes.content.gachas, reward, &GachaManager::SSGachaInfo::name) == 0)
            mistakes.ExpectCards("levelUpReward", {reward}, true);
    mistakes.ExpectCard("produceFID", "card", definition.produceFID);
    const auto* misc = As<MiscCardDefinition>(definition);
    // Only a misc card without an icon goes without a name. For every other kind misc is null, and
    // the text is required.
    if (!misc || !misc->cardIcon.empty()) // Others are never shown.
        mistakes.ExpectText(GetNameKey(definition));
    if (definition.friendlyID == VIPManager::subscriptionCard)
        mistakes.ExpectText(VIPManager::GetVersionedUITextKey(GetNameKey(definition)));
    // Stands apart from the chain below, so that a card gets both this check and the one of its
    // own kind.
    if (const auto* equippable = As<EquippableBaseCardDefinition>(definition))
        CheckStep(mistakes, *equippable);
    // The first kind that fits wins, and the later ones aren't tried.
    if (const auto* perk = As<PerkCardDefinition>(definition)) {
        CheckPerk(mistakes, *perk);
    } else if (const auto* member = As<SquadCardDefinition>(definition)) {
        mistakes.ExpectText(fmt::format("TX_Squad_{}_Desc", member->GetChainName()));
        mistakes.ExpectBuffs("skills", member->skills);
        mistakes.ExpectCard<WeaponCardDefinition>("weapon", "weapon", member->weapon);
    } else if (const auto* weapon = As<WeaponCardDefinition>(definition)) {
        mistakes.ExpectBuffs("buffs", weapon->buffs);
        mistakes.Expect(mistakes.Read<WeaponLevelBuff>("WeaponLevelBuffs.JSON"), "levelBuffID", "level buff", weapon->levelBuffID,
                        &WeaponLevelBuff::weaponBuffID);
        mistakes.ExpectCard<WeaponCardDefinition>("dualWieldID", "weapon", weapon->dualWieldID);
        ExpectSale(mistakes, weapon->purchaseID);
        mistakes.ExpectPurchase("purchaseID2", weapon->purchaseID2);
    } else if (const auto* bulletSkin = As<BulletSkinCardDefinition>(definition)) {
        mistakes.ExpectPurchase("purchaseID", bulletSkin->purchaseID);
    } else if (const auto* weaponSkin = As<WeaponSkinCardDefinition>(definition)) {
        ExpectSale(mistakes, weaponSkin->purchaseID);
    } else if (misc) {
        CheckCrown(mistakes, *misc);
        mistakes.ExpectPurchase("purchaseID", misc->purchaseID);
        // A time to open marks a card that has to contain something; without one, an empty reward
        // list is fine.
        if (misc->levelUpTime > 0 && misc->levelUpReward.empty())
            mistakes.Report("levelUpReward", "it opens, but there is nothing in it");
    }
}

// Runs over the catalogue instead of the records of one file, which is why CheckCard asks for the
// file of each card.
const ContentCheck cards([](ContentMistakes& mistakes) {
    for (const CardDefinition* definition : mistakes.content.catalogue.GetAll())
        CheckCard(mistakes, *definition);
});

} // namespace

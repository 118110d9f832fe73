#include "standin/CardContent.h"

#include "cards/CardFiles.h"
#include "cards/CardNames.h"
#include "cards/Consumables.h"
#include "cards/StarBarManager.h"
#include "cards/VIPManager.h"
#include "cards/buffs/BuffDefinition.h"
#include "cards/kinds/BulletSkinCardDefinition.h"
#include "cards/kinds/MiscCardDefinition.h"
#include "cards/kinds/PerkCardDefinition.h"
#include "cards/kinds/SquadCardDefinition.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "cards/kinds/WeaponSkinCardDefinition.h"
#include "cards/loadouts/MissionLoadouts.h"
#include "engine/Json.h"
#include "player/CardAmount.h"

namespace
{

/// As without records if there is no such file.
template<class T>
T ReadHandWritten(const std::filesystem::path& path)
{
    return std::filesystem::exists(path) ? FromJsonFile<T>(path, {.handWritten = true}) : T();
}

/// What the files name, and whether it is there.
class References
{
public:
    References(const CardContent& content, const std::filesystem::path& folder) : content(content), folder(folder)
    {
        for (const BuffDefinition& buff : buffs = ReadHandWritten<std::vector<BuffDefinition>>(folder / "BuffDefinitions.JSON"))
            buffIDs.insert(buff.friendlyID);
        for (const auto& buff : levelBuffs = ReadHandWritten<std::vector<WeaponLevelBuff>>(folder / "WeaponLevelBuffs.JSON"))
            levelBuffIDs.insert(buff.weaponBuffID);
        consumables = ReadHandWritten<std::vector<ConsumableDefinition>>(folder / "Consumables.JSON");
        loadouts = ReadHandWritten<std::vector<MissionLoadoutData>>(folder / "Loadouts.JSON");
        benefits = ReadHandWritten<std::vector<VIPManager::SSVIPData>>(folder / "VIP.JSON");
        texts = ReadHandWritten<Map<std::string, std::string>>(folder / "LocalisedText_en.JSON");
    }

    std::vector<std::string> Check()
    {
        for (const CardDefinition* definition : content.catalogue.GetAll()) {
            file = GetFileOf(*definition);
            CheckCard(*definition);
        }
        CheckShop();
        CheckBuffs();
        CheckLoadouts();
        return std::move(mistakes);
    }

private:
    void Report(const char* field, std::string_view what) { mistakes.push_back(fmt::format("{}: {}: {}: {}", file, id, field, what)); }
    /// Nothing is wrong with a name that isn't there.
    void Expect(bool exists, const char* field, const char* kind, std::string_view name)
    {
        if (!exists && !name.empty())
            Report(field, fmt::format("there is no {} {}", kind, name));
    }
    void ExpectText(const std::string& key) { Expect(texts.contains(key), "name", "text", key); }
    void ExpectPurchase(const char* field, std::string_view name)
    {
        Expect(std::ranges::count(content.purchases, name, &PurchaseItem::id) > 0, field, "purchase item", name);
    }
    void ExpectGacha(const char* field, std::string_view name)
    {
        Expect(std::ranges::count(content.gachas, name, &GachaManager::SSGachaInfo::name) > 0, field, "pack", name);
    }
    /// With an amount or, if it may be, without.
    void ExpectCards(const char* field, const std::vector<std::string>& cards, bool needsAmount)
    {
        for (const std::string& card : cards) {
            const std::size_t colon = card.find(':');
            if (colon == card.npos ? needsAmount : !CardAmount::Read(card))
                Report(field, fmt::format("{} is no amount", card));
            else
                Expect(content.catalogue.Find(std::string_view(card).substr(0, colon)), field, "card", card);
        }
    }
    void ExpectBuffs(const char* field, const std::vector<std::string>& names)
    {
        for (const std::string& name : names)
            Expect(buffIDs.contains(std::string_view(name).substr(0, name.find(':'))), field, "buff", name);
    }

    template<class T>
    static const T* As(const CardDefinition& definition)
    {
        return definition.GetType().IsA(*reflect::TypeOf<T>()) ? static_cast<const T*>(&definition) : nullptr;
    }

    void CheckCard(const CardDefinition& definition)
    {
        id = definition.friendlyID;
        if (definition.cardType.empty())
            Report("cardType", "it has none");
        ExpectCards("levelUpCost", definition.levelUpCost, true);
        ExpectCards("levelUpReward", definition.levelUpReward, true);
        Expect(content.catalogue.Find(definition.produceFID), "produceFID", "card", definition.produceFID);
        const auto* misc = As<MiscCardDefinition>(definition);
        if (!misc || !misc->cardIcon.empty()) // Others are never shown.
            ExpectText(GetNameKey(definition));
        if (const auto* equippable = As<EquippableBaseCardDefinition>(definition))
            CheckStep(*equippable);
        if (const auto* perk = As<PerkCardDefinition>(definition)) {
            ExpectText(fmt::format("TX_Perk_{}_Desc", perk->GetChainName()));
            ExpectBuffs("buffs", perk->buffs);
        } else if (const auto* member = As<SquadCardDefinition>(definition)) {
            ExpectText(fmt::format("TX_Squad_{}_Desc", member->GetChainName()));
            ExpectBuffs("skills", member->skills);
            Expect(content.catalogue.Find<WeaponCardDefinition>(member->weapon), "weapon", "weapon", member->weapon);
        } else if (const auto* weapon = As<WeaponCardDefinition>(definition)) {
            ExpectBuffs("buffs", weapon->buffs);
            Expect(levelBuffIDs.contains(weapon->levelBuffID), "levelBuffID", "level buff", weapon->levelBuffID);
            Expect(content.catalogue.Find<WeaponCardDefinition>(weapon->dualWieldID), "dualWieldID", "weapon", weapon->dualWieldID);
            ExpectPurchase("purchaseID", weapon->purchaseID);
            ExpectPurchase("purchaseID2", weapon->purchaseID2);
        } else if (const auto* bulletSkin = As<BulletSkinCardDefinition>(definition)) {
            ExpectPurchase("purchaseID", bulletSkin->purchaseID);
        } else if (const auto* weaponSkin = As<WeaponSkinCardDefinition>(definition)) {
            ExpectPurchase("purchaseID", weaponSkin->purchaseID);
        } else if (misc) {
            ExpectPurchase("purchaseID", misc->purchaseID);
            if (misc->levelUpTime > 0 && misc->levelUpReward.empty())
                Report("levelUpReward", "it opens, but there is nothing in it");
        }
    }

    void CheckStep(const EquippableBaseCardDefinition& step)
    {
        if (id != fmt::format("{}_{}_{}", step.GetChainName(), step.rank, step.level))
            Report("friendlyID", "it isn't made of name, rank and level");
        const EquippableBaseCardDefinition* next = step.GetNext();
        if (next && std::pair(next->rank, next->level) <= std::pair(step.rank, step.level))
            Report("levelUpID", fmt::format("{} is no step up", next->friendlyID));
        if (next && next->rank > step.rank && !step.CanBeUpgraded())
            Report("levelUpCost", "the next rank has no cost");
        if (!step.GetBaseDef() || !step.GetRankBaseDef())
            Report("baseID", "from there no chain leads through the beginning of this rank");
        ExpectPurchase("purchaseID", step.purchaseID);
        ExpectGacha("gachaID", step.gachaID);
    }

    void CheckShop()
    {
        file = "Purchase.JSON";
        for (const PurchaseItem& item : content.purchases) {
            id = item.id;
            ExpectCards("costs", item.costs, true);
            for (const std::string& card : item.items)
                if (std::ranges::count(content.gachas, card, &GachaManager::SSGachaInfo::name) == 0)
                    ExpectCards("items", {card}, false);
        }
        file = "Gacha.JSON";
        for (const GachaManager::SSGachaInfo& gacha : content.gachas) {
            id = gacha.name;
            ExpectText("TX_Gacha_" + id);
            Expect(std::ranges::count(content.decks, gacha.deckOverride, &GachaManager::GachaDeck::name) > 0, "override", "deck",
                   gacha.deckOverride);
            for (const std::string& commodity : gacha.commodities)
                if (const auto item = GachaManager::CommodityItem::Build(commodity))
                    Expect(content.catalogue.Find(item->type), "commodities", "card", item->type);
                else
                    Report("commodities", fmt::format("{} is no amount", commodity));
        }
        file = "GachaDecks.JSON";
        for (const GachaManager::GachaDeck& deck : content.decks) {
            id = deck.name;
            ExpectCards("regions", deck.GetCards(std::numeric_limits<std::int64_t>::max()), false);
        }
        file = "Consumables.JSON";
        for (const ConsumableDefinition& consumable : consumables) {
            id = consumable.friendlyID;
            Expect(content.catalogue.Find(consumable.commodityID), "commodityID", "card", consumable.commodityID);
            Expect(content.catalogue.Find(consumable.miscCardID), "miscCardID", "card", consumable.miscCardID);
            ExpectText(consumable.txtID);
            ExpectText(consumable.txtDescription);
        }
    }

    void CheckBuffs()
    {
        file = "BuffDefinitions.JSON";
        for (const BuffDefinition& buff : buffs) {
            id = buff.friendlyID;
            ExpectText(buff.desc);
            if (buff.effects.size() != buff.modifyStats.size())
                Report("effects", "there must be one for each stat");
        }
        file = "WeaponLevelBuffs.JSON";
        for (const WeaponLevelBuff& buff : levelBuffs) {
            id = buff.weaponBuffID;
            ExpectBuffs("buffType", {buff.buffType});
            if (buff.weaponLevels.size() != buff.buffValues.size())
                Report("buffValues", "there must be one for each level");
        }
    }

    void CheckLoadouts()
    {
        file = "Loadouts.JSON";
        for (const MissionLoadoutData& loadout : loadouts) {
            id = loadout.loadoutID;
            for (const std::string& card : {loadout.equipWepName, loadout.equipCrewName, loadout.equipPerkName, loadout.equipBSkinName})
                Expect(content.catalogue.Find<MiscEquipCardDefinition>(card), "equip", "card", card);
        }
        for (const char* bar : {"StarBar.JSON", "FriendBar.JSON", "ZombBar.JSON"}) {
            file = bar;
            for (const auto& point : ReadHandWritten<StarBarManager::Rewards>(folder / bar)) {
                id = fmt::format("{}:{}", point.region, point.index);
                ExpectCards("rewards", point.rewards, false);
                Expect(point.cardPack.empty() || point.HasRewardPack(), "cardPack", "look", point.cardPack);
            }
        }
        file = "VIP.JSON";
        for (const VIPManager::SSVIPData& group : benefits) {
            id = group.vipID;
            ExpectCards("signUpRewards", group.signUpRewards, false);
        }
    }

    const CardContent& content;
    const std::filesystem::path& folder;
    std::vector<BuffDefinition> buffs;
    std::vector<WeaponLevelBuff> levelBuffs;
    std::vector<ConsumableDefinition> consumables;
    std::vector<MissionLoadoutData> loadouts;
    std::vector<VIPManager::SSVIPData> benefits;
    Set<std::string> buffIDs;
    Set<std::string> levelBuffIDs;
    Map<std::string, std::string> texts;

    std::string_view file;
    std::string id; ///< of the record that is being checked
    std::vector<std::string> mistakes;
};

} // namespace

CardContent::CardContent(const std::filesystem::path& data) : folder(data)
{
    for (const CardFile& file : cardFiles)
        if (std::filesystem::exists(data / file.name))
            file.addHandWritten(data / file.name, catalogue);
    cutLinks = catalogue.Link();
    purchases = ReadHandWritten<std::vector<PurchaseItem>>(data / "Purchase.JSON");
    gachas = ReadHandWritten<std::vector<GachaManager::SSGachaInfo>>(data / "Gacha.JSON");
    decks = ReadHandWritten<std::vector<GachaManager::GachaDeck>>(data / "GachaDecks.JSON");
}

std::vector<std::string> CardContent::FindMistakes() const
{
    std::vector<std::string> mistakes = References(*this, folder).Check();
    mistakes.insert(mistakes.begin(), cutLinks.begin(), cutLinks.end());
    return mistakes;
}

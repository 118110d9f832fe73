#include "standin/CardRules.h"

#include "engine/Files.h"
#include "engine/Json.h"
#include "engine/NumberText.h"
#include "server/GlobalVersion.h"
#include "standin/StandIn.h"

namespace
{

/// As without a file if there is none.
template<class T>
T ReadFile(const std::filesystem::path& path)
{
    const std::optional<std::string> text = Files::Read(path);
    return text ? FromJson<T>(*text, {.file = path}) : T();
}

struct Amount {
    std::string_view friendlyID;
    std::int64_t count = 1;
};

Amount ReadAmount(std::string_view text)
{
    const std::size_t colon = text.find(':');
    if (colon == text.npos)
        return {text};
    return {text.substr(0, colon), FromText<std::int32_t>(text.substr(colon + 1)).value()};
}

} // namespace

CardRules::CardRules(const ServerMessage& message, ServerPlayer& player)
    : player(player), now(message.server.GetTime()), shop(ReadFile<ServerShop>(message.server.GetContent() / "server/Shop.json"))
{
    const std::filesystem::path data = message.server.GetContent() / "data";
    for (const auto& file : std::filesystem::directory_iterator(data)) {
        const std::string name = file.path().filename();
        if (name.ends_with("Cards.JSON") || name.starts_with("SniperWeapon"))
            for (const ServerCard& card : ReadFile<std::vector<ServerCard>>(file))
                definitions.try_emplace(card.friendlyID, card);
    }
    purchases = ReadFile<std::vector<ServerPurchase>>(data / "Purchase.JSON");
    consts = ReadFile<MetaConsts>(data / GlobalVersion::TweakFileName());
    for (MetaCard& card : player.cards)
        if (card.ValidTimeTillUpgrade() && card.levelUpTime->Time() <= now)
            Upgrade(card);
}

const ServerCard* CardRules::FindDefinition(std::string_view friendlyID) const
{
    return definitions.TryGet(friendlyID);
}

const ServerPurchase& CardRules::FindPurchase(std::string_view id) const
{
    const auto purchase = std::ranges::find(purchases, id, &ServerPurchase::id);
    if (purchase == purchases.end() || purchase->costs.empty())
        throw ServerRefusal("GracefulFail:This isn't for sale");
    return *purchase;
}

MetaCard& CardRules::Find(const MetaID& id)
{
    const auto card = std::ranges::find(player.cards, id, &MetaCard::iID);
    if (card == player.cards.end())
        throw ServerRefusal("GracefulFail:The player has no such card");
    return *card;
}

void CardRules::Remove(const MetaID& id)
{
    std::erase_if(player.cards, [&](const MetaCard& card) { return card.iID == id; });
}

void CardRules::Pay(std::string_view cost, std::int64_t times)
{
    const auto [friendlyID, count] = ReadAmount(cost);
    MetaCard& money = player.GetCard(friendlyID);
    if (times <= 0 || count < 0 || money.value < count * times)
        throw ServerRefusal("GracefulFail:Too dear");
    money.value -= count * times;
}

void CardRules::Give(std::string_view reward, std::int64_t times)
{
    const auto [friendlyID, count] = ReadAmount(reward);
    const ServerCard* definition = FindDefinition(friendlyID);
    if (definition && definition->cardType == "misc") { // Such as chests, of which each has a time of its own.
        for (std::int64_t k = 0; k < count * times; ++k)
            player.cards.push_back({.fID = std::string(friendlyID), .iID = MetaID(MakeServerId())});
        return;
    }
    const bool isCounted = friendlyID.starts_with("commodity");
    const bool isNew = std::ranges::find(player.cards, friendlyID, &MetaCard::fID) == player.cards.end();
    player.GetCard(friendlyID).value += count * times - (isNew && !isCounted); // Of other cards the value counts the spare ones.
}

void CardRules::BeginUpgrade(MetaCard& card, bool immediate)
{
    const ServerCard* definition = FindDefinition(card.fID);
    if (!definition || definition->levelUpID.empty() || card.ValidTimeTillUpgrade())
        throw ServerRefusal("GracefulFail:There is no upgrade now");
    const MetaID id = card.iID;
    for (const std::string& cost : definition->levelUpCost)
        Pay(cost);
    MetaCard& upgraded = Find(id); // Paying may have moved it.
    const std::int32_t seconds = immediate ? 0 : GetUpgradeTime(upgraded);
    if (seconds > 0)
        upgraded.levelUpTime = ServerTime(now + std::chrono::seconds(seconds));
    else
        Upgrade(upgraded);
}

void CardRules::FinishUpgrade(MetaCard& card)
{
    if (!card.ValidTimeTillUpgrade())
        return; // Its time is over, and it was ended with the others.
    const std::int64_t seconds = std::chrono::ceil<std::chrono::seconds>(card.levelUpTime->Time() - now).count();
    const float price = std::ceil(MetaConstsManager::PieceWiseLinear(seconds, consts.timeToHard));
    if (price < 0)
        throw ServerRefusal("GracefulFail:This takes its time");
    const MetaID id = card.iID;
    if (seconds >= consts.freeUpgradeTime)
        Pay("commodityHard", ToInteger(price));
    Upgrade(Find(id));
}

void CardRules::Upgrade(MetaCard& card) const
{
    card.levelUpTime.reset();
    const ServerCard* definition = FindDefinition(card.fID);
    if (!definition)
        return;
    const ServerCard* next = FindDefinition(definition->levelUpID);
    const bool isPart = definition->cardType == "wpart";
    if (isPart)
        ++card.value;
    if (next && (!isPart || definition->level + card.value >= next->level)) {
        card.fID = next->friendlyID;
        if (isPart)
            card.value = 0;
    }
    card.rewards.insert(card.rewards.end(), definition->levelUpReward.begin(), definition->levelUpReward.end());
}

std::int32_t CardRules::GetUpgradeTime(const MetaCard& card) const
{
    const ServerCard* definition = FindDefinition(card.fID);
    const ServerCard* weapon = definition ? FindDefinition(definition->baseWeaponID) : nullptr;
    if (!weapon)
        return definition ? definition->levelUpTime : 0;
    const auto level = static_cast<std::size_t>(definition->level + card.value);
    return level < weapon->deliveryTimes.size() ? weapon->deliveryTimes[level] : 0;
}

#include "standin/CardRules.described.h"

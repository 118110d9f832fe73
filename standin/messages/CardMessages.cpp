// What players do with their cards.
#include "cards/kinds/HeroCardDefinition.h"
#include "standin/CardRules.h"
#include "standin/ShopNotes.h"
#include "standin/StandIn.h"
#include "standin/messages/ArenaPot.h"
#include "standin/messages/PlayerEvents.h"

namespace
{

// Carries out what a player asks for his cards: using up, opening, attaching and upgrading them,
// and taking supply drops. The handlers find cards through CardRules by the ids in the message,
// and leave most of the work to it. Upgrades are also told to the listeners for CardUpgraded,
// after the upgrade has gone through.
const MessageRegistration consume("Consume", [](ServerMessage& message) {
    CardRules rules(message);
    MetaCard& card = rules.Find(message.u.at(0));
    // Comes before the check of the count, which thus sees the card's value as Collect leaves it.
    rules.Collect(card);
    const std::int32_t count = message.i.at(0);
    if (!card.fID.starts_with("commodity")) // What others count is no stock: a perk has its copies there, a chest its place.
        throw Declined("This can't be used up");
    // A negative count would add to the stock. With a value of 5, a count of 5 leaves 0 and a
    // count of 6 is declined.
    if (count < 0 || card.value < count)
        throw Declined("The player hasn't so many");
    card.value -= count;
});
const MessageRegistration consumeToken("ConsumeToken", [](ServerMessage& message) {
    CardRules rules(message);
    for (const MetaID& id : message.u) {
        // The pot is filled first: if it's full, FillArenaPot throws and the token isn't used.
        if (rules.Find(id).fID == "commodityPotFill")
            FillArenaPot(message);
        rules.UseToken(id);
    }
});

/// Nothing can be sold but chests, for what is in them.
const MessageRegistration sell("SellCards", [](ServerMessage& message) {
    CardRules rules(message);
    for (const MetaID& id : message.u)
        rules.OpenChest(id);
});
const MessageRegistration collect("CollectRewards", [](ServerMessage& message) {
    CardRules rules(message);
    for (const MetaID& id : message.u)
        rules.CollectRewards(id);
});

const MessageRegistration attach("AssignIIDs", [](ServerMessage& message) {
    // The first id is the holder, and those after it get attached. at() throws on an empty list,
    // so subspan(1) stays in range.
    const MetaID& holder = message.u.at(0);
    CardRules(message).Attach(holder, std::span(message.u).subspan(1));
});

const MessageRegistration levelUp("LevelUp", [](ServerMessage& message) {
    CardRules rules(message);
    const std::string friendlyID = rules.Find(message.u.at(0)).fID;
    const bool isHero = dynamic_cast<const HeroCardDefinition*>(rules.GetCatalogue().Find(friendlyID));
    rules.Upgrade(message.u.at(0), message.i.at(1), message.i.at(0) != 0);
    // The advert's note is asked for only if the card is a hero, so other upgrades leave it alone.
    // The loop gives a second time what the message has as rewards by now. It walks a copy, as the
    // list must not change under it while Give runs.
    if (isHero && AdvertNotes::Take(message, &AdvertNotes::isLevelDoubled))
        for (const auto& pack : std::vector(message.rewards))
            for (const std::string& reward : pack)
                rules.Give(reward);
    if (!friendlyID.starts_with("miscChest")) // Those are only unlocked.
        PlayerEventRegistration::TellAll(PlayerEvent::CardUpgraded, message);
});
const MessageRegistration startLevelUp("StartLevelUp", [](ServerMessage& message) {
    CardRules rules(message);
    const MetaID part = rules.GetPart(message.s.at(0)).iID;
    rules.Upgrade(part, 1, message.i.at(0) != 0);
    PlayerEventRegistration::TellAll(PlayerEvent::CardUpgraded, message);
});
const MessageRegistration finishLevelUp("FinishLevelUp", [](ServerMessage& message) {
    CardRules rules(message);
    rules.FinishUpgrade(rules.Find(message.u.at(0)));
});
const MessageRegistration levelUpByOthers("LevelUpSpecific", [](ServerMessage& message) {
    CardRules rules(message);
    const MetaID& upgraded = message.u.at(0);
    // The other ids are the cards given up for the upgrade. They are gone before Upgrade runs.
    for (const MetaID& id : std::span(message.u).subspan(1)) {
        rules.Find(id);
        rules.Remove(id);
    }
    rules.Upgrade(upgraded, 1, message.i.at(0) != 0);
    PlayerEventRegistration::TellAll(PlayerEvent::CardUpgraded, message);
});

/// The card has the waiting drops in its numbers: 1 is a normal one, 2 an epic one, 0 none.
const MessageRegistration updateLootDrop("UpdateLootDrop", [](ServerMessage& message) {
    constexpr std::int64_t dropsUntilEpic = 5;

    CardRules rules(message);
    const std::int32_t index = message.i.at(0);
    const ServerTime now(message.server.GetTime());
    MetaCard& card = message.player.GetCard("miscSupplyDrop");
    std::vector<std::int64_t>& drops = card.genericIntA;
    // There are two places. A new list is filled with zeros, which mean empty, and at() below
    // throws for an index of 2 or more.
    drops.resize(2);
    // A negative index asks for a new drop to be laid down, any other opens the one at that place.
    if (index < 0) {
        const auto place = std::ranges::find(drops, 0);
        const std::chrono::seconds wait(rules.GetConsts().lootDropTime);
        // No error, just no new drop: both places are taken, or the wait since the last one isn't
        // over. Without a last time there is no wait.
        if (place == drops.end() || (card.lastCollectTime && now.Time() - card.lastCollectTime->Time() < wait))
            return;
        // The value counts down to the next epic drop. From 5, four normal ones bring it to 1, and
        // the fifth brings it to 0, is epic and sets it back to 5.
        const bool isEpic = --card.value <= 0;
        card.value = isEpic ? dropsUntilEpic : card.value;
        card.lastCollectTime = now;
        *place = isEpic ? 2 : 1;
        return;
    }
    // The place is emptied as it is read, so asking again for the same drop finds 0 and is
    // declined.
    const std::int64_t kind = std::exchange(drops.at(static_cast<std::size_t>(index)), 0);
    if (kind == 0)
        throw Declined("There is nothing");
    for (const std::string& reward : rules.GetShop().supplyDrops.at(static_cast<std::size_t>(kind - 1)))
        rules.Give(reward);
});

} // namespace

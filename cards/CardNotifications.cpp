// What cards tell the player while he is away.
#include "cards/ArenaRewardPot.h"
#include "cards/CardDefinitionManager.h"
#include "cards/VIPManager.h"
#include "cards/kinds/WeaponPartCardDefinition.h"
#include "platform/NotificationConsent.h"
#include "platform/ZubNotificationManager.h"
#include "platform/ZubNotificationTask.h"
#include "player/ProfileManager.h"
#include "server/ServerClock.h"
#include "tuning/MetaConsts.h"
#include "ui/text/TextManager.h"

using namespace std::chrono;
using Order = ZubNotificationTask::Order;

namespace
{

using Days = duration<double, days::period>;

double ToSeconds(ServerTime::Span span)
{
    return duration<double>(span).count();
}

// Passes ids of texts, the title's being derived from the body's, whereas weaponParts below passes
// finished texts.
void Schedule(ZubNotificationManager& manager, std::string_view userID, const std::string& body, std::string_view context,
              std::int32_t priority, double secondsFromNow)
{
    manager.ScheduleLocalNotification({.userID = std::string(userID),
                                       .titleText = ZubNotificationTask::GetTitleTextID(body),
                                       .bodyText = body,
                                       .userInfo = {{"CO", std::string(context)}},
                                       .quietTimePriority = priority},
                                      secondsFromNow);
}

// ---- Energy

/// Nothing if it is full, or never will be.
std::optional<Days> GetTimeUntilFull(std::string_view commodity)
{
    // Fills up in two stretches, first at the boosted rate and then at the usual one. Say 6 are
    // missing at 12 a day, and a boost of 2 has 3 hours left: it brings 3 in that eighth of a day,
    // the other 3 take a quarter, and the result is 0.375 days.
    const ProfileManager& player = *ProfileManager::Instance();
    const CardDefinition* definition = CardDefinitionManager::CardDefinition(commodity);
    const SharedCard card = player.FindCard(commodity);
    if (!definition || !card)
        return std::nullopt;
    const double rate = VIPManager::GetAdjustedProduceRate(*definition);
    double missing = double(definition->produceCap) - player.CommodityProduction(commodity);
    // Leaves out what is full already and keeps the divisions below from a rate of zero.
    if (missing <= 0 || rate <= 0)
        return std::nullopt;
    Days time(0);
    const std::int64_t now = UnixTimeSeconds(ServerClock::GetServerTime());
    // Ends are in Unix seconds, like now. The first boost in the list that hasn't ended is the one
    // that counts.
    const auto boost = std::ranges::find_if(card->pBValues, [now](const MetaCardProductionBoost& each) { return each.end > now; });
    if (boost != card->pBValues.end() && boost->multiplier > 0) {
        const double boosted = rate * boost->multiplier;
        // Whichever comes first: full at the boosted rate, or the end of the boost.
        time = std::min(Days(missing / boosted), Days(duration<double>(double(boost->end) - double(now))));
        missing -= time.count() * boosted;
    }
    // If the boost lasts long enough, nothing is missing here. The maximum catches a rounding
    // error that would leave slightly less than zero.
    return time + Days(std::max(missing, 0.0) / rate);
}

const ZubNotificationTask energy(Order::Energy, PushNotifType::EnergyAlerts, [](ZubNotificationManager& manager) {
    // The commodity also serves as the userID, which keeps the kinds of energy apart. The time is
    // turned from days into seconds: 0.375 days become 32400.
    for (const auto& [commodity, body] :
         {std::pair("commodityEnergy", "TX_NOTIF_EnergyRestored"), std::pair("commodityPvPEnergy", "TX_NOTIF_PvPEnergyRestored"),
          std::pair("commodityEventEnergy", "TX_NOTIF_EventEnergyRestored")})
        if (const auto time = GetTimeUntilFull(commodity))
            Schedule(manager, commodity, body, "Energy_Recovered", MetaConstsManager::metaConsts->qtNotifPriorityEnergy,
                     duration<double>(*time).count());
});

// ---- Chests

/// Of "miscChest_2_0", which is still locked, the "2". Empty for other cards.
std::string_view GetLockedChestKind(std::string_view friendlyID)
{
    constexpr std::string_view start = "miscChest_", end = "_0";

    // The length matters, as start and end could share an underscore: "miscChest_0" passes both
    // other tests, but its 11 characters are fewer than the 12 needed, and the subtraction below
    // would wrap around.
    if (!friendlyID.starts_with(start) || !friendlyID.ends_with(end) || friendlyID.size() < start.size() + end.size())
        return {};
    const std::string_view kind = friendlyID.substr(start.size(), friendlyID.size() - start.size() - end.size());
    // Only a single part may stand between the two, so "miscChest_2_1_0" is refused.
    return kind.find('_') != kind.npos ? std::string_view() : kind;
}

const ZubNotificationTask chests(Order::PvPChest, PushNotifType::RewardAlerts, [](ZubNotificationManager& manager) {
    constexpr float soon = 4; // In hours.

    const MetaConsts& consts = *MetaConstsManager::metaConsts;
    // Gathered over all locked chests, as the reminder after the loop depends on the whole set.
    bool isWaiting = false, isUnlocking = false;
    for (const SharedCard& card : ProfileManager::Instance()->MiscCards()) {
        const std::string_view kind = GetLockedChestKind(card->fID);
        if (kind.empty())
            continue;
        (card->ValidTimeTillUpgrade() ? isUnlocking : isWaiting) = true;
        // A chest of kind "2" gets the body "TX_NOTIF_PvPChest2Unlocked_Body".
        if (card->ValidTimeTillUpgrade())
            Schedule(manager, "PvPChest-Ready", fmt::format("TX_NOTIF_PvPChest{}Unlocked_Body", kind), "REWARD_PvPChestReady",
                     consts.qtNotifPriorityPvPChestReady, ToSeconds(card->TimeTillUpgrade()));
    }
    // The reminder is for a player who has locked chests and none of them unlocking; one that is
    // being unlocked is enough to hold it back.
    if (!isWaiting || isUnlocking)
        return;
    // A delay of up to four hours is kept as it is; only a longer one goes through
    // GetIdealSecondsFromNow.
    const double delay = consts.pvpChestForgotNotifHours * 3600.0;
    Schedule(manager, "PvPChest-Waiting", "TX_NOTIF_PvPChestToUnlock_Body", "REWARD_ForgotToUnlockPvPChest",
             consts.qtNotifPriorityPvPChestForgot,
             consts.pvpChestForgotNotifHours > soon ? ZubNotificationTask::GetIdealSecondsFromNow(delay, 12, 14) : delay);
});

// ---- Parts of weapons

const ZubNotificationTask weaponParts(Order::WeaponPart, PushNotifType::CraftingAlerts, [](ZubNotificationManager& manager) {
    constexpr std::string_view body = "TX_NOTIF_WPartUpgraded_Body";

    // Depends on the body's id alone, so it is found once for all parts.
    const std::string title = ZubNotificationTask::GetTitleTextID(body);
    for (const SharedCard& card : ProfileManager::Instance()->WeaponPartCards()) {
        const auto* part = CardDefinitionManager::CardDefinition<WeaponPartCardDefinition>(card->fID);
        // Passes over cards without a definition of a weapon part, which is needed for the text,
        // and upgrades with less than ten seconds to go.
        if (!part || card->TimeTillUpgrade() < seconds(10))
            continue;
        // The body names the part and its weapon, so the texts are put together here in the
        // player's language, and textLocalised marks them as finished.
        manager.ScheduleLocalNotification(
            {.userID = "WPart-Ready",
             .titleText = title.empty() ? "" : TextManager::MsgPlatform(title),
             .bodyText = TextManager::Msg(body, {{"<PART>", TextManager::Msg("TX_WeaponPart_" + part->wpart)},
                                                 {"<WEAPON>", TextManager::Msg("TX_WeaponName_" + part->baseWeaponID)}}),
             .userInfo = {{"CO", "UPGRADE_WPartReady"}},
             .quietTimePriority = MetaConstsManager::metaConsts->qtNotifPriorityWeaponUpgrade,
             .textLocalised = true},
            ToSeconds(card->TimeTillUpgrade()));
    }
});

// ---- The arena

const ZubNotificationTask arenaPot(Order::ArenaCash, PushNotifType::RewardAlerts, [](ZubNotificationManager& manager) {
    const std::optional<ServerTime> time = ArenaRewardPot::GetTimeTilPotFull();
    // A pot without a time, or with one that has passed, gives no notification.
    if (time && time->IsInTheFuture())
        Schedule(manager, "PotFull", "TX_NOTIF_ArenaPotFull_Body", "ARENA_CashPotFull",
                 MetaConstsManager::metaConsts->qtNotifPriorityArenaPotFull, ToSeconds(time->SpanToServer()));
});

} // namespace

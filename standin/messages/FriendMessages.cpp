// Friends, what they send each other, and the links by which they bring others into the game.
#include "standin/messages/FriendMessages.h"

#include "cards/StarBarManager.h"
#include "cards/kinds/HeroCardDefinition.h"
#include "player/CardAmount.h"
#include "player/FriendRequests.h"
#include "player/PostRequests.h"
#include "standin/CardRules.h"
#include "standin/Post.h"
#include "standin/StandIn.h"
#include "standin/players/PlayerLook.h"
#include "standin/players/ServerCartel.h"

using namespace std::chrono;

namespace
{

// Handles what players do about friends: asking and accepting, presents, links that bring in
// newcomers, and rewards for these. A message makes one FriendRules, which changes the records;
// for the messages that change friends, Tell then sends the whole list back. Two players share one
// FriendPair, and the FriendNotes of both name the other. These must agree, because several
// methods look up the pair for a name in the notes and throw if there is none. So pairs are added
// only by Get and taken away only by Remove, on both sides at once. Made-up players answer when
// somebody fetches his list.
constexpr std::int32_t maxCandidates = 100;

/// For one message.
class FriendRules
{
public:
    // The time is read once, so whatever one message does carries the same second. The player is
    // known here by his public id, as in the records.
    explicit FriendRules(ServerMessage& message)
        : message(message), rules(message), own(message.player.publicID), now(UnixTimeSeconds(message.server.GetTime()))
    {
    }

    // If the other has asked first and that request still counts, this makes them friends at once,
    // without an Accept.
    void Ask(const std::string& other);
    void Accept(const std::string& other);
    // Also turns down or takes back a request, since it needs only a pair, not a friendship.
    void Remove(const std::string& other);
    void Exchange(const std::string& other);
    void ExchangeWithAll();
    void Reset();
    void StoreLink(const std::string& code);
    void UseLink();
    void CollectReward(std::int32_t index);

    /// What has happened since he last looked: made-up players answer then.
    void LetMadeUpAnswer();
    /// All that there is.
    void Tell();
    std::vector<MetaFriendCandidate> FindCandidates(std::int32_t count);

private:
    FriendNotes& GetNotes(const std::string& player) { return message.records.Get<FriendNotes>(player); }
    // Puts the smaller id first, so that both players come to the same record: "b" and "a" give
    // "a+b", whoever of them sends the message.
    static std::string GetName(const std::string& one, const std::string& other)
    {
        return fmt::format("{}+{}", std::min(one, other), std::max(one, other));
    }
    /// Nothing if these have nothing to do with each other.
    std::optional<FriendPair> Find(const std::string& other) const { return message.records.Find<FriendPair>(GetName(own, other)); }
    /// A new one if there is none.
    FriendPair& Get(const std::string& other) { return Get(own, other); }
    // May add to the notes of both players, so whoever goes through a list of others while calling
    // it needs a copy of that list.
    FriendPair& Get(const std::string& one, const std::string& other);
    /// Throws a ServerRefusal if they aren't friends.
    FriendPair& GetFriends(const std::string& other);

    const ServerPlayer& FindPlayer(const std::string& publicID) const;
    // A request that is too old stays in the record, but no longer counts. The timeout is in
    // minutes: with 60, one asked at second 1000 is pending up to 4599 and over at 4600.
    bool IsPending(const FriendPair& pair) const
    {
        return !pair.asker.empty() && now - pair.asked < std::int64_t(rules.GetConsts().friendsRequestTimeout) * 60;
    }
    /// Those by link come on top.
    bool HasPlace();
    std::int32_t GetSendsLeft();
    // Counts from this side's last present to this one friend, apart from the limit per day. Who
    // has never sent has 0 here, which is long enough ago.
    bool CanSend(const FriendSide& side) const { return now - side.sent >= std::int64_t(rules.GetConsts().friendsPingMinutes) * 60; }
    void Connect(FriendPair& pair);
    void Signal(const std::string& player);
    /// What presents from friends bring that player.
    CardAmount GetWorth(const ServerPlayer& player, std::int64_t count) const;
    void Take(FriendPair& pair);
    void Send(FriendPair& pair);
    bool HasReachedLevel(std::int32_t level) const;
    // Takes a copy of the pair, as Own and Other can't be called on a constant one.
    MetaCashFriend Describe(const std::string& other, FriendPair pair) const;

    ServerMessage& message;
    CardRules rules;
    const std::string own;
    const std::int64_t now;
};

FriendPair& FriendRules::Get(const std::string& one, const std::string& other)
{
    auto& pair = message.records.Get<FriendPair>(GetName(one, other));
    // A record without a first player has just been made. The names are filled in and both notes
    // extended together, so a second call for the same pair adds nothing twice.
    if (pair.sides[0].player.empty()) {
        pair.sides[0].player = one;
        pair.sides[1].player = other;
        GetNotes(one).others.push_back(other);
        GetNotes(other).others.push_back(one);
    }
    return pair;
}

FriendPair& FriendRules::GetFriends(const std::string& other)
{
    // Looks with Find first, because Get would make a pair, and a refusal would then leave two
    // strangers in each other's notes.
    const std::optional<FriendPair> pair = Find(other);
    if (!pair || !pair->AreFriends())
        throw Declined("They aren't friends");
    return Get(other);
}

const ServerPlayer& FriendRules::FindPlayer(const std::string& publicID) const
{
    // Has to come before the next line, which uses what it finds without looking whether there is
    // anything.
    message.CheckPlayer(publicID);
    return *message.server.GetPlayers().FindPublic(publicID);
}

bool FriendRules::HasPlace()
{
    // Requests of his own take a place while they are pending, or he could ask more players than
    // he may have. Those from others take none until he accepts. With 18 friends by game and 2
    // open requests, a limit of 20 is reached.
    const auto count = std::ranges::count_if(GetNotes(own).others, [this](const std::string& other) {
        const FriendPair pair = Find(other).value();
        return pair.isGame || (IsPending(pair) && pair.asker == own);
    });
    return count < rules.GetConsts().friendsMaxCount_Game;
}

/// The game of that player fetches his friends again.
void FriendRules::Signal(const std::string& player)
{
    SendPost(message, player, {.msgType = MetaMessageType::MsgTypeCashFriendSignal});
}

// Nobody waits for an answer any more once they are friends, so the asker goes. Friendship by
// link, if there is one, stays beside this.
void FriendRules::Connect(FriendPair& pair)
{
    pair.isGame = true;
    pair.asker.clear();
}

// ---- Becoming friends

void FriendRules::Ask(const std::string& other)
{
    // Called for its check alone, so that no pair is made with an id that belongs to nobody.
    FindPlayer(other);
    const std::optional<FriendPair> known = Find(other);
    // Only his own open request stands in the way. One that has run out can be made again, and one
    // from the other is answered below.
    if (other == own || (known && (known->AreFriends() || (IsPending(*known) && known->asker == own))))
        throw Declined("The player can't ask him");
    if (!HasPlace())
        throw Declined("The player has too many friends");
    FriendPair& pair = Get(other);
    if (IsPending(pair)) { // Both have asked each other at the same time.
        Connect(pair);
    } else {
        // Also overwrites a request that has run out, whichever of them had made it.
        pair.asker = own;
        pair.asked = now;
    }
    Signal(other);
}

void FriendRules::Accept(const std::string& other)
{
    // The asker must be the other one, or a player could accept his own request and become a
    // friend without being asked.
    const std::optional<FriendPair> known = Find(other);
    if (!known || !IsPending(*known) || known->asker != other)
        throw Declined("Nobody has asked for that");
    if (!HasPlace())
        throw Declined("The player has too many friends");
    Connect(Get(other));
    Signal(other);
}

/// What either hasn't taken yet waits in his post box from now on.
void FriendRules::Remove(const std::string& other)
{
    // A copy, which still holds both sides after the record has gone. The presents are posted from
    // it first, since their number is kept nowhere else.
    const std::optional<FriendPair> pair = Find(other);
    if (!pair)
        throw Declined("They aren't friends");
    // Each side is paid by his own worth: the same number of presents can bring the two different
    // amounts.
    for (const FriendSide& side : pair->sides)
        if (const CardAmount worth = GetWorth(FindPlayer(side.player), side.waiting); worth.count > 0)
            SendPost(message, side.player,
                     {.msgType = MetaMessageType::MsgTypeNewCard,
                      .strs = {{"TX_FRIENDS_LastGift_Title"}, {"TX_FRIENDS_LastGift_Message"}, {}},
                      .rewards = {worth.ToText()},
                      .flags = std::int32_t(MetaMessage::InBoxGroup::Rewards)});
    // The record and both names go together. A name left in either list would make Tell throw for
    // that player from then on.
    message.records.Remove<FriendPair>(GetName(own, other));
    std::erase(GetNotes(own).others, other);
    std::erase(GetNotes(other).others, own);
    Signal(other);
}

void FriendRules::Reset()
{
    // Goes through a copy, since Remove erases from the very list.
    for (const std::string& other : std::vector(GetNotes(own).others))
        Remove(other);
    // Clears the counts and hasBegun as well, so the next CFInfoQ lets a made-up player ask him
    // again.
    GetNotes(own) = {};
}

// ---- Presents

std::int32_t FriendRules::GetSendsLeft()
{
    constexpr std::int64_t day = 86400;
    FriendNotes& notes = GetNotes(own);
    // Days are whole days since 1970, not 24 hours from the last present: second 86399 is on day 0
    // and 86400 on day 1, so the count starts anew after one second. This writes to the notes, and
    // must run before Send, which would otherwise count on from an earlier day.
    if (notes.lastSend / day != now / day)
        notes.sendCount = 0;
    return rules.GetConsts().friendsSendPerDay - notes.sendCount;
}

CardAmount FriendRules::GetWorth(const ServerPlayer& player, std::int64_t count) const
{
    const MetaConsts& consts = rules.GetConsts();
    const auto& values = consts.friendsCommodityPerRegion;
    // An amount below 0 is taken as the first region, as it would become a huge index when made
    // unsigned.
    const auto region = static_cast<std::size_t>(std::max<std::int64_t>(player.GetAmount("commoditySniperRgn"), 0));
    // Regions past the end of the table get its last value. With values 10, 20 and 30, two
    // presents for a player in region 5 bring 2 * 30 = 60; an empty table brings 0.
    const std::int64_t value = consts.friendsGiveFriendPoints ? consts.friendsCreditsPerPing
                               : values.empty()               ? 0
                                                              : values[std::min(region, values.size() - 1)];
    return {consts.friendsGiveFriendPoints ? "commodityCrystals" : "commodityCash", count * value};
}

void FriendRules::Take(FriendPair& pair)
{
    // Sets the waiting presents to 0 while reading them, so they can't be paid twice. They are
    // worth what his region gives now, not when they were sent.
    const CardAmount worth = GetWorth(message.player, std::exchange(pair.Own(own).waiting, 0));
    if (worth.count > 0)
        message.player.GetCard(worth.friendlyID).value += worth.count;
}

// Checks nothing itself: CanSend and GetSendsLeft have to be asked before. The present only waits
// on the other side, and is turned into an amount when that player takes it.
void FriendRules::Send(FriendPair& pair)
{
    FriendNotes& notes = GetNotes(own);
    ++notes.sendCount;
    notes.lastSend = now;
    pair.Own(own).sent = now;
    FriendSide& other = pair.Other(own);
    ++other.waiting;
    Signal(other.player);
}

void FriendRules::Exchange(const std::string& other)
{
    // The checks stand before Take, so a refusal leaves his waiting presents where they are.
    FriendPair& pair = GetFriends(other);
    if (!CanSend(pair.Own(own)))
        throw Declined("He has just had one");
    if (GetSendsLeft() <= 0)
        throw Declined("That's all for today");
    Take(pair);
    Send(pair);
}

void FriendRules::ExchangeWithAll()
{
    bool hasDone = false;
    for (const std::string& other : std::vector(GetNotes(own).others)) {
        FriendPair& pair = Get(other);
        if (!pair.AreFriends())
            continue;
        // Asked anew for each friend, since every Send uses up one of the day. With 2 left and 3
        // friends who are due, the first two get one, and from the third he only takes.
        const bool canSend = CanSend(pair.Own(own)) && GetSendsLeft() > 0;
        // Has to be found out before Take, which sets the waiting presents to 0.
        hasDone |= canSend || pair.Own(own).waiting > 0;
        Take(pair);
        if (canSend)
            Send(pair);
    }
    if (!hasDone)
        throw Declined("There is nothing to take, and nobody to send to");
}

// ---- Links

void FriendRules::StoreLink(const std::string& code)
{
    const auto& players = message.server.GetPlayers().GetAll();
    const auto inviter = std::ranges::find_if(players, [&](const auto& entry) {
        return !code.empty() && entry.second.publicID != own && entry.second.GetText("InviteID") == code;
    });
    // A player can have one inviter only, and keeps him: with InviterID set, any further code is
    // refused. His own code doesn't count either.
    if (inviter == players.end() || !message.player.GetText("InviterID").empty())
        throw Declined("The link isn't valid");
    // Stands before the limits, as UseLink goes by this text and not by the pair. So both can
    // still get their rewards when there is no place for a friendship.
    message.player.profile["InviterID"] = code;
    const std::string other = inviter->second.publicID;
    const auto countLinks = [this](const std::string& player) {
        return std::ranges::count_if(GetNotes(player).others, [&](const std::string& each) {
            return message.records.Find<FriendPair>(GetName(player, each)).value().isLink;
        });
    };
    const std::int32_t most = rules.GetConsts().friendsMaxCount_Link;
    if (countLinks(own) >= most || countLinks(other) >= most)
        return; // It counts all the same.
    FriendPair& pair = Get(other);
    // An open request between the two is settled by this too. If they were friends by game
    // already, they are now both.
    pair.isLink = true;
    pair.asker.clear();
    Signal(other);
}

/// Also if he only has the experience for it, and is about to take the level.
bool FriendRules::HasReachedLevel(std::int32_t level) const
{
    const HeroCardDefinition* hero = nullptr;
    // Goes on to the end, so with several hero cards the last one counts.
    for (const MetaCard& card : message.player.cards)
        if (const auto* reached = rules.GetCatalogue().Find<HeroCardDefinition>(card.fID))
            hero = reached;
    std::int64_t xp = message.player.GetAmount("commodityXP");
    // The experience is spent step by step, as if he took each level. From level 3 to 5 at costs
    // of 100 and 150 he needs 250: with 240, 140 are left after the first step, and the second
    // fails.
    while (hero && hero->level < level && hero->GetNext()) {
        const std::optional<CardAmount> cost = CardAmount::ReadFirst(hero->levelUpCost);
        if (!cost || xp < cost->count)
            return false;
        xp -= cost->count;
        hero = static_cast<const HeroCardDefinition*>(hero->GetNext());
    }
    // False without a hero card, and also if the levels end before the one that is asked for.
    return hero && hero->level >= level;
}

void FriendRules::UseLink()
{
    const MetaConsts& consts = rules.GetConsts();
    const std::string code = message.player.GetText("InviterID");
    const JsonValue* used = message.player.profile.TryGet("InviteUsed");
    if (code.empty() || (used && used->As<bool>()) || !HasReachedLevel(consts.friendsUseInvitePoint))
        throw Declined("The player has come by no link, or not far enough");
    // Marks the link as used for good, so that neither side is rewarded twice for one newcomer.
    message.player.profile["InviteUsed"] = true;
    for (const std::string& reward : consts.rewardForRedeem)
        rules.Give(reward);
    // Only the code is stored, so the inviter is looked up by it. If nobody has it any more, the
    // newcomer keeps his own reward and nothing else happens.
    for (const auto& [id, player] : message.server.GetPlayers().GetAll())
        if (player.publicID != own && player.GetText("InviteID") == code) {
            // This number, not the number of friends, opens the rewards of CollectReward.
            ++GetNotes(player.publicID).installs;
            SendPost(message, player.publicID,
                     {.msgType = MetaMessageType::MsgTypeNewCard,
                      .strs = {{"TX_FRIENDS_LinkReward_Title"}, {"TX_FRIENDS_LinkReward_Message"}, {}},
                      .rewards = consts.rewardForInvite,
                      .flags = std::int32_t(MetaMessage::InBoxGroup::Rewards)});
            Signal(player.publicID);
            break;
        }
}

void FriendRules::CollectReward(std::int32_t index)
{
    const auto rewards = FromJsonFile<std::vector<StarBarManager::RegionRewardInfo>>(message.server.GetContent() / "data/FriendBar.JSON");
    const auto reward = std::ranges::find(rewards, index, &StarBarManager::RegionRewardInfo::index);
    // The range keeps the shift below within the 64 bits of the number that holds the marks.
    if (reward == rewards.end() || index < 0 || index > 63 || reward->stars > GetNotes(own).installs)
        throw Declined("The player hasn't brought so many friends");
    std::int64_t& collected = message.player.GetCard("miscFriendBar").genericI;
    // One bit for each reward: index 3 is 8. If 5 is stored, those of index 0 and 2 have been
    // collected.
    const std::int64_t bit = std::int64_t(1) << index;
    if (collected & bit)
        throw Declined("The player has it already");
    collected |= bit;
    for (const std::string& each : reward->rewards)
        rules.Give(each);
}

// ---- What he sees

void FriendRules::LetMadeUpAnswer()
{
    FriendNotes& notes = GetNotes(own);
    // Happens once, even if no made-up player is found. The candidates come with the nearest level
    // first, so that one asks him; he still has to accept it himself.
    if (!std::exchange(notes.hasBegun, true))
        for (const MetaFriendCandidate& each : FindCandidates(maxCandidates))
            if (FindPlayer(each.profileID.Text()).madeUpPace > 0) {
                FriendPair& pair = Get(each.profileID.Text());
                pair.asker = each.profileID.Text();
                pair.asked = now;
                break;
            }
    for (const std::string& other : std::vector(notes.others)) {
        if (FindPlayer(other).madeUpPace <= 0)
            continue;
        FriendPair& pair = Get(other);
        // Only what the player has asked is accepted here.
        if (IsPending(pair) && pair.asker == own)
            Connect(pair);
        // However many presents the made-up player has waiting, he sends one back: 3 become 0, and
        // the player gets 1. That one doesn't touch the made-up player's count for the day.
        if (pair.AreFriends() && std::exchange(pair.Other(own).waiting, 0) > 0) {
            pair.Other(own).sent = now;
            ++pair.Own(own).waiting;
        }
    }
}

MetaCashFriend FriendRules::Describe(const std::string& other, FriendPair pair) const
{
    const ServerPlayer& player = FindPlayer(other);
    const PlayerLook look(player, rules.GetCatalogue());
    const ServerCartel cartel = ServerCartel::Find(message, player.GetText("CartelUID")).value_or(ServerCartel());
    // Turns the 0 that stands for never into no time at all, rather than the start of 1970.
    const auto at = [](std::int64_t second) { return second > 0 ? std::optional(ServerTime::FromSeconds(second)) : std::nullopt; };
    const bool isInvited = pair.asker == own, isRequested = pair.asker == other;
    return {.gConnected = pair.isGame,
            .lConnected = pair.isLink,
            .internalID = MetaID(GetName(own, other)),
            .profileID = MetaID(other),
            .name = MetaUTF8String::Decode(player.GetText("Name")),
            .cartelUID = MetaID(cartel.id),
            .cartelName = {cartel.name},
            .icon = cartel.icon,
            .trophies = player.GetAmount("commodityTrophy"),
            .invited = isInvited,
            .invitedTime = at(isInvited ? pair.asked : 0),
            .requested = isRequested,
            .requestedTime = at(isRequested ? pair.asked : 0),
            .sendTime = at(pair.Own(own).sent),
            .counter = pair.AreFriends(),
            .commodity = pair.Own(own).waiting,
            .league = look.league,
            .level = look.level,
            .xp = look.totalXP};
}

void FriendRules::Tell()
{
    const FriendNotes& notes = GetNotes(own);
    MetaCashFriends all{.installs = notes.installs, .sendCount = notes.sendCount};
    if (notes.lastSend > 0)
        all.sendPeriod = ServerTime::FromSeconds(notes.lastSend);
    for (const std::string& other : notes.others)
        all.cashFriends.push_back(Describe(other, Find(other).value()));
    message.AddLine(MetaMessageResponseID::ResponseCashFriend, "CashFriendData", JsonValue::Parse(ToJson(all), "friends"));
}

/// The nearest levels first.
std::vector<MetaFriendCandidate> FriendRules::FindCandidates(std::int32_t count)
{
    const std::int32_t level = PlayerLook(message.player, rules.GetCatalogue()).level;
    std::vector<MetaFriendCandidate> candidates;
    for (const auto& [id, player] : message.server.GetPlayers().GetAll()) {
        // Requests that have run out don't keep a player off the list.
        const std::optional<FriendPair> pair = Find(player.publicID);
        if (player.publicID == own || (pair && (pair->AreFriends() || IsPending(*pair))))
            continue;
        const PlayerLook look(player, rules.GetCatalogue());
        const ServerCartel cartel = ServerCartel::Find(message, player.GetText("CartelUID")).value_or(ServerCartel());
        candidates.push_back({.profileID = MetaID(player.publicID),
                              .name = MetaUTF8String::Decode(player.GetText("Name")),
                              .cartelUID = MetaID(cartel.id),
                              .cartelName = {cartel.name},
                              .icon = cartel.icon,
                              .league = look.league,
                              .level = look.level,
                              .xp = look.totalXP});
    }
    // Players equally far away stay in the order in which they were found. For level 10, the
    // levels 14, 9 and 12 become 9, 12, 14.
    std::ranges::stable_sort(candidates, {}, [level](const MetaFriendCandidate& each) { return std::abs(each.level - level); });
    candidates.resize(std::min(candidates.size(), static_cast<std::size_t>(count)));
    return candidates;
}

// ---- The messages

/// Does it, and tells what has become of his friends.
template<auto action>
void HandleOther(ServerMessage& message)
{
    // If the action throws, Tell isn't reached, and no list goes out.
    FriendRules rules(message);
    (rules.*action)(message.u.at(0).Text());
    rules.Tell();
}

template<auto action>
void Handle(ServerMessage& message)
{
    FriendRules rules(message);
    (rules.*action)();
    rules.Tell();
}

const MessageRegistration info("CFInfoQ", &Handle<&FriendRules::LetMadeUpAnswer>);
const MessageRegistration ask("CFRequest", &HandleOther<&FriendRules::Ask>);
const MessageRegistration accept("CFAccept", &HandleOther<&FriendRules::Accept>);
const MessageRegistration remove("CFRemove", &HandleOther<&FriendRules::Remove>);
const MessageRegistration exchange("CFAction", &HandleOther<&FriendRules::Exchange>);
const MessageRegistration exchangeWithAll("CFActionAll", &Handle<&FriendRules::ExchangeWithAll>);
const MessageRegistration useLink("CFUseLink", &Handle<&FriendRules::UseLink>);
const MessageRegistration reset("DebugCFReset", [](ServerMessage& message) {
    if (!message.server.IsTester(message.player))
        throw Declined("Only testers can do that");
    Handle<&FriendRules::Reset>(message);
});

const MessageRegistration createLink("CFCreateLinkQ", [](ServerMessage& message) { message.Reply({message.player.GetText("InviteID")}); });
const MessageRegistration storeLink("CFStoreLink", [](ServerMessage& message) {
    FriendRules rules(message);
    rules.StoreLink(message.s.at(0));
    rules.Tell();
});
// The count is checked here because FindCandidates turns it into an unsigned size, where one below
// 0 would cut off nothing.
const MessageRegistration findCandidates("FindFriendCandidates", [](ServerMessage& message) {
    const std::int32_t count = message.i.at(0);
    if (count < 1 || count > maxCandidates)
        throw Declined(fmt::format("There are at most {} candidates", maxCandidates));
    message.ReplyRecord(FriendRules(message).FindCandidates(count));
});
const MessageRegistration collect("FriendBarReward", [](ServerMessage& message) { FriendRules(message).CollectReward(message.i.at(0)); });

} // namespace

#include "standin/messages/FriendMessages.described.h"

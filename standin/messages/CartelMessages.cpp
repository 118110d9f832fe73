// What players see of cartels, and how they come in and leave.
#include <random>

#include "core/Hashes.h"
#include "core/StringHelper.h"
#include "engine/NumberText.h"
#include "frontend/cartels/CartelHelpers.h"
#include "player/PlayerNames.h"
#include "player/ProfileManager.h"
#include "standin/CardRules.h"
#include "standin/Post.h"
#include "standin/StandIn.h"
#include "standin/messages/ChatMessages.h"
#include "standin/messages/EventMessages.h"
#include "standin/players/PlayerLook.h"
#include "standin/players/ServerCartel.h"

namespace
{

// Shows cartels and their members to the game, and lets players search, join, found, change and
// leave them. Reading handlers work on copies from ServerCartel::Find, while those that change
// something take a reference from ServerCartel::Get. Membership stands in two places, the player's
// "CartelUID" and the cartel's members, and they have to agree. What a member may do depends on
// his rank, which CheckPermit looks up in the constants. Made-up residents count as members, but
// are no players that can be fetched with GetOther.
constexpr std::int32_t maxFound = 50;

// Gives a copy, so changes to it are lost. Use GetOwnCartel or ServerCartel::Get to change a
// cartel.
ServerCartel FindCartel(const ServerMessage& message, const MetaID& id)
{
    std::optional<ServerCartel> cartel = ServerCartel::Find(message, id.Text());
    if (!cartel)
        throw Declined("NoSuchCartel");
    return *std::move(cartel);
}

JsonValue Write(const ServerMessage& message, const ServerCartel& cartel)
{
    // Summed anew at each call, over players and residents alike, so there is no stored total to
    // keep up to date.
    std::int64_t trophies = 0;
    for (const ServerPlayer* player : cartel.GetPlayers(message))
        trophies += player->GetAmount("commodityTrophy");
    for (const ServerPlayer& player : cartel.GetResidents())
        trophies += player.GetAmount("commodityTrophy");
    return JsonValue::Members{
        {"InternalID", cartel.id},
        {"Name", MetaUTF8String::Encode(cartel.name)},
        {"Motto", MetaUTF8String::Encode(cartel.motto)},
        {"Icon", cartel.icon},
        {"Languages", cartel.languages},
        {"Access", static_cast<int>(cartel.access)},
        {"NumMembers", cartel.CountMembers(message)},
        {"Trophies", trophies},
        {"MinTrophies", cartel.minTrophies},
    };
}

/// "3:1700000000&5:1800000000": the numbers of his crowns, and when they end.
std::string WriteCrowns(const ServerPlayer& player)
{
    constexpr std::string_view crown = "miscCrown_";
    std::string crowns;
    // The rest of the id must be a number: "miscCrown_3" is written as 3, while
    // "miscCrown_GoldPass" is left out, as is a crown without a time.
    for (const MetaCard& card : player.cards)
        if (card.fID.starts_with(crown) && !card.timeStamps.empty())
            if (const auto number = FromText<std::int32_t>(std::string_view(card.fID).substr(crown.size())))
                crowns += fmt::format("{}{}:{}", crowns.empty() ? "" : "&", *number, UnixTimeSeconds(card.timeStamps.front().Time()));
    return crowns;
}

/// Made-up players look in now and then: some of them are always there.
ServerTime GetLastActive(const ServerMessage& message, const ServerPlayer& player, const ServerCartelMember& member)
{
    // A pace of 0 marks a real player, whose stored time is told as it is.
    if (player.madeUpPace == 0)
        return member.lastActive;
    // From 0 to 99 minutes, and the same for a player at every call, as it comes from his id. The
    // cast to unsigned keeps a negative hash from giving a negative remainder.
    const std::chrono::minutes away(static_cast<std::uint32_t>(StringHelper::GetHashCode(player.publicID)) % 100);
    // The minutes are squared, which spreads the players out: 0 is there right now, 7 was there 49
    // minutes ago, and 99 was there 9801 minutes ago, nearly a week.
    return ServerTime(message.server.GetTime() - away * away.count());
}

JsonValue Write(const ServerMessage& message, const CardRules& rules, const ServerCartel& cartel, const ServerPlayer& player)
{
    const ServerCartelMember membership = cartel.GetMember(player.publicID);
    // Who has no such entry in his profile is sent with 0.
    const JsonValue* role = player.profile.TryGet("NGC4826");
    JsonValue::Members member{
        {"Name", player.GetText("Name")},
        {"Rank", static_cast<int>(membership.rank)},
        {"InternalID", player.publicID},
        {"ProfileID", player.publicID},
        {"NGC4826", role ? *role : JsonValue(0)},
        {"VIPSub", player.Has("miscSub2") ? 1 : 0},
        {"MadeUp", cartel.IsResident(player.publicID)},
        {"Trophies", player.GetAmount("commodityTrophy")},
        {"GearPoints", player.GetAmount(ProfileManager::commoditySquadPointsS)},
        {"WeaponPoints", player.GetAmount(ProfileManager::commodityWeaponPointsS)},
        {"PerkPoints", player.GetAmount(ProfileManager::commodityPerkPointsS)},
        {"CartelPoints", player.GetAmount("commodityClanPoints")},
        {"ArenaHeroPoints", player.GetAmount("commodityArenaHero")},
        {"Crowns", MetaUTF8String::Encode(WriteCrowns(player))},
    };
    const PlayerLook look(player, rules.GetCatalogue());
    look.Write(member);
    member["XP"] = look.xp;
    membership.joined.ToJson(member["Joined"]);
    GetLastActive(message, player, membership).ToJson(member["LastActive"]);
    return member;
}

// ---- What the game asks for to show a cartel

const MessageRegistration getCartel("CartelDataQ", [](ServerMessage& message) {
    message.AddLine(MetaMessageResponseID::ResponseCartel, "CartelData", Write(message, FindCartel(message, message.u.at(0))));
});
const MessageRegistration getMembers("CartelMembers", [](ServerMessage& message) {
    const ServerCartel cartel = FindCartel(message, message.u.at(0));
    // Made once for all the members, and handed to Write for each.
    const CardRules rules(message);
    JsonValue::List members;
    for (const ServerPlayer* player : cartel.GetPlayers(message))
        members.push_back(Write(message, rules, cartel, *player));
    for (const ServerPlayer& player : cartel.GetResidents())
        members.push_back(Write(message, rules, cartel, player));
    message.AddLine(MetaMessageResponseID::ResponseCartelMembers, "Members", std::move(members));
});
const MessageRegistration getCartelCards("CartelCardsQ", [](ServerMessage& message) {
    JsonValue::List carriers;
    RaiseStandings(message, message.player); // He may be one of its members.
    for (const MetaCard& card : GetCartelCards(message, FindCartel(message, message.u.at(0))))
        carriers.push_back(WrapCard(card));
    message.AddRecord(MetaMessageResponseID::ResponseCartelCards, JsonValue(std::move(carriers)));
});

/// Nothing for who is in no cartel.
void ReplyMember(ServerMessage& message)
{
    if (const std::optional<ServerCartel> cartel = ServerCartel::Find(message, message.player.GetText("CartelUID")))
        message.ReplyRecord(Write(message, CardRules(message), *cartel, message.player));
}
const MessageRegistration getMember("CartelMemberQ", &ReplyMember);
/// Also tells the others that he is there.
const MessageRegistration updateMember("CartelMemberUpdate", [](ServerMessage& message) {
    // Find is asked first, so that Get isn't called for who is in no cartel. He goes on to
    // ReplyMember, which adds nothing for him.
    if (const std::string& id = message.player.GetText("CartelUID"); ServerCartel::Find(message, id)) {
        ServerCartel& cartel = ServerCartel::Get(message, id);
        // A copy, which has to be stored again below. The whole entry is written back, so his rank
        // and the time he joined stay as they were.
        ServerCartelMember member = cartel.GetMember(message.player.publicID);
        member.lastActive = ServerTime(message.server.GetTime());
        cartel.members[message.player.publicID] = member;
    }
    ReplyMember(message);
});

/// One that the player has written.
std::string ReadText(const ServerMessage& message, std::size_t index)
{
    // A text that isn't there and one that can't be decoded end alike, as Declined rather than as
    // another exception.
    try {
        return MetaUTF8String::Decode(message.s.at(index)).text;
    } catch (const std::exception&) {
        throw Declined("There is no text");
    }
}

// ---- Looking for one

void ReplyCartels(ServerMessage& message, const std::vector<ServerCartel>& cartels, std::int32_t count)
{
    // Checked before the cast below, where a negative number would turn into a huge one.
    if (count < 0 || count > maxFound)
        throw Declined(fmt::format("At most {} cartels are found at once", maxFound));
    JsonValue::List found;
    // The first ones are taken in the order given, so callers have to sort beforehand. If 20 are
    // asked for and 7 are found, 7 are sent.
    for (const ServerCartel& cartel : std::span(cartels).first(std::min(cartels.size(), static_cast<std::size_t>(count))))
        found.push_back(Write(message, cartel));
    message.AddLine(MetaMessageResponseID::ResponseCartelOverview, "Cartels", std::move(found));
}

/// Where nobody else plays, they let in who asks, as soon as he looks again.
void AnswerRequest(ServerMessage& message)
{
    const auto request = message.records.Find<ServerCartelRequest>(message.player.publicID);
    const auto cartel = request ? ServerCartel::Find(message, request->cartel) : std::nullopt;
    // One real player among the members is enough to leave the request waiting, since the answer
    // is then his.
    if (!cartel || std::ranges::any_of(cartel->GetPlayers(message), [](const ServerPlayer* each) { return each->madeUpPace == 0; }))
        return;
    // Removed before the checks below, so a request also lapses if the cartel is full or the
    // player has joined another by now.
    message.records.Remove<ServerCartelRequest>(message.player.publicID);
    const std::int32_t capacity = CardRules(message).GetConsts().cartelMaxMembers;
    if (!MetaID(message.player.GetText("CartelUID")).Valid() && std::cmp_less(cartel->CountMembers(message), capacity))
        ServerCartel::Join(message, cartel->id, true);
}

const MessageRegistration findRandom("RandomCartels", [](ServerMessage& message) {
    // Comes first, so that the list below already counts him if he has just been let in.
    AnswerRequest(message);
    std::vector<ServerCartel> cartels = ServerCartel::GetAll(message);
    // The order is random within both groups, as the partition below is stable. If 10 are asked
    // for and 4 can be joined, those 4 lead and 6 others follow.
    std::ranges::shuffle(cartels, std::random_device());
    const std::int32_t capacity = CardRules(message).GetConsts().cartelMaxMembers;
    const std::int64_t trophies = message.player.GetAmount("commodityTrophy");
    std::ranges::stable_partition(cartels, [&](const ServerCartel& each) { // Those that he can join come first.
        return each.access != MetaCartelAccess::InviteOnly && each.minTrophies <= trophies &&
               std::cmp_less(each.CountMembers(message), capacity);
    });
    ReplyCartels(message, cartels, message.i.at(0));
});
const MessageRegistration search("CartelSearch2", [](ServerMessage& message) {
    const std::string name = StringHelper::ToLower(ReadText(message, 0));
    std::vector<ServerCartel> cartels = ServerCartel::GetAll(message);
    // Any part of the name will do, and case doesn't matter, as both sides are made lower case. An
    // empty text is found in every name and so keeps all cartels.
    std::erase_if(cartels, [&](const ServerCartel& each) { return StringHelper::ToLower(each.name).find(name) == std::string::npos; });
    ReplyCartels(message, cartels, message.i.at(0));
});

// ---- Coming and going

const MessageRegistration join("JoinCartel", [](ServerMessage& message) { ServerCartel::Join(message, message.u.at(0).Text(), false); });
const MessageRegistration leave("LeaveCartel", [](ServerMessage& message) {
    // A copy, as the id is still needed after Remove has worked on the player.
    const std::string id = message.player.GetText("CartelUID");
    ServerCartel::Remove(message, id, message.player);
    // The cartel may have gone with its last member, and then there is no room to tell.
    if (ServerCartel::Find(message, id))
        TellCartelRoom(message, id, message.player, "TX_CARTELMESSAGE_LeaveCartel");
});
const MessageRegistration ask("CartelChatRequestJoin", [](ServerMessage& message) {
    const ServerCartel cartel = FindCartel(message, message.u.at(0));
    if (MetaID(message.player.GetText("CartelUID")).Valid())
        throw Declined("AlreadyInCartel");
    if (message.player.GetAmount("commodityTrophy") < cartel.minTrophies)
        throw Declined("Not enough trophies");
    const std::string text = ReadText(message, 0);
    // Counted in code points, not bytes: an "ä" is one, though it takes two bytes in UTF-8.
    if (std::cmp_greater(StringHelper::ConvertToUtf32(text).size(), CardRules(message).GetConsts().chatMaxMessageLength))
        throw Declined("The text is too long");
    // Kept by the player's id, so he has one request at a time, and asking a second cartel
    // replaces the first. AnswerRequest reads it when he next looks for cartels.
    message.records.Get<ServerCartelRequest>(message.player.publicID).cartel = cartel.id;
    AskCartelRoom(message, cartel.id, text);
});

// ---- What members may do

using Permit = MetaCartelPermitIndex;

ServerCartel& GetOwnCartel(ServerMessage& message)
{
    return ServerCartel::Get(message, message.player.GetText("CartelUID"));
}

/// Whether the sender's rank allows it.
void CheckPermit(const ServerMessage& message, const MetaConsts& consts, const ServerCartel& cartel, Permit permit)
{
    // The order has to match the numbers of MetaCartelRank, which serve as index: leader first,
    // member last.
    const std::array ranks{&consts.cartelLeaderPermit, &consts.cartelCoLeaderPermit, &consts.cartelElderPermit, &consts.cartelMemberPermit};
    const auto rank = static_cast<std::size_t>(cartel.GetMember(message.player.publicID).rank);
    const auto index = static_cast<std::size_t>(permit);
    // A rank past the four lists, such as a banished one, may do nothing, and a list too short for
    // the permit counts as a no.
    if (rank >= ranks.size() || index >= ranks[rank]->size() || !(*ranks[rank])[index])
        throw Declined("NotAllowed");
}

/// What the leader of a cartel writes, checked.
std::string ReadText(const ServerMessage& message, std::size_t index, std::int32_t maxLength)
{
    std::string text = ReadText(message, index);
    // The length is that of the whole text, with the spaces around it: ten letters and two spaces
    // are twelve. Only the test for emptiness looks at the trimmed text.
    const std::size_t length = StringHelper::ConvertToUtf32(text).size();
    if (TrimWhiteSpace(text).empty() || std::cmp_greater(length, maxLength))
        throw Declined("The text is empty or too long");
    return text;
}

/// The last text and the numbers of both messages.
void ReadDetails(const ServerMessage& message, const MetaConsts& consts, ServerCartel& cartel)
{
    // Founding sends name, motto and languages, changing sends motto and languages, so the last
    // text fits both. back() needs a text to be there. Both callers have read one before, which
    // throws if there is none.
    const auto languages = FromText<std::int64_t>(message.s.back());
    const std::int32_t icon = message.i.at(0), access = message.i.at(1), minTrophies = message.i.at(2);
    // The icon packs six numbers of five bits, the lowest first. For example 34 is 1 * 32 + 2, so
    // part(0) is 2 and part(1) is 1.
    const auto part = [icon](int number) { return icon >> (number * 5) & 31; };
    const auto colourCount = static_cast<std::int32_t>(consts.cartelIconColours.size());
    // The shift is 0 just for numbers that use no bit above the thirty, which also rules out
    // negative ones. The first four parts choose colours, the fifth a background and the sixth a
    // foreground, and all must exist in the constants.
    const bool isEmblem = icon >> 30 == 0 && std::max({part(0), part(1), part(2), part(3)}) < colourCount &&
                          part(4) < consts.cartelIconBackgroundCount && part(5) < consts.cartelIconForegroundCount;
    if (!languages || !isEmblem || access < 0 || access > 1 || minTrophies < consts.cartelCreateMinPlayerTrophy ||
        minTrophies > consts.cartelCreateMaxPlayerTrophy)
        throw Declined("There can be no such cartel");
    // Nothing is written to the cartel until all the numbers have passed.
    cartel.languages = *languages;
    cartel.icon = icon;
    cartel.access = static_cast<MetaCartelAccess>(access);
    cartel.minTrophies = minTrophies;
}

const MessageRegistration found("CreateCartel4", [](ServerMessage& message) {
    if (MetaID(message.player.GetText("CartelUID")).Valid())
        throw Declined("AlreadyInCartel");
    CardRules rules(message);
    const MetaConsts& consts = rules.GetConsts();
    const ServerTime now(message.server.GetTime());
    // Texts and details are read and checked before the player pays, so a bad name, motto or icon
    // costs him nothing.
    ServerCartel cartel{.id = MakeServerId(),
                        .name = ReadText(message, 0, consts.cartelMaxNameLength),
                        .motto = ReadText(message, 1, consts.cartelMaxMottoLength)};
    if (!IsOneLine(cartel.name))
        throw Declined("This can't be a name");
    ReadDetails(message, consts, cartel);
    cartel.members[message.player.publicID] = {.rank = MetaCartelRank::Leader, .joined = now, .lastActive = now};
    // No price in the constants means that founding is free, and Pay isn't called.
    if (!consts.cartelCostToCreate2.empty())
        rules.Pay(consts.cartelCostToCreate2);
    // From here on he belongs to it. The profile and the record go together: an id without a
    // stored cartel would lead nowhere.
    message.player.profile["CartelUID"] = cartel.id;
    message.records.Remove<ServerCartelRequest>(message.player.publicID);
    message.records.Get<ServerCartel>(cartel.id) = cartel;
});

const MessageRegistration change("ChangeCartelDetails4", [](ServerMessage& message) {
    const CardRules rules(message);
    const MetaConsts& consts = rules.GetConsts();
    ServerCartel& cartel = GetOwnCartel(message);
    // Kept to see what has changed, as the stored cartel itself is written to below.
    const ServerCartel before = cartel;
    cartel.motto = ReadText(message, 0, consts.cartelMaxMottoLength);
    ReadDetails(message, consts, cartel);
    // Permits are needed just for what differs. Who may change the icon alone can send the other
    // details along unchanged. Access and the trophies needed share one permit.
    for (const auto& [hasChanged, permit] :
         {std::pair(cartel.motto != before.motto, Permit::ChangeCartelDescription),
          std::pair(cartel.icon != before.icon, Permit::ChangeCartelIcon),
          std::pair(cartel.access != before.access || cartel.minTrophies != before.minTrophies, Permit::ChangeCartelAccess),
          std::pair(cartel.languages != before.languages, Permit::ChangeCartelLanguage)})
        if (hasChanged)
            CheckPermit(message, consts, cartel, permit);
});

/// What the sender needs for it. Nothing if there is no such way.
std::optional<Permit> FindPermit(MetaCartelRank from, MetaCartelRank to)
{
    using enum MetaCartelRank;
    // Steps that aren't listed don't exist. A member can't become co-leader at once but has to be
    // an elder first, a co-leader can't drop straight to member, and nothing leads away from
    // leader.
    static constexpr std::tuple<MetaCartelRank, MetaCartelRank, Permit> ways[] = {
        {CoLeader, Leader, Permit::PromoteToLeader},  {Elder, Leader, Permit::PromoteToLeader},   {Member, Leader, Permit::PromoteToLeader},
        {Elder, CoLeader, Permit::PromoteToCoLeader}, {Member, Elder, Permit::PromoteToElder},    {CoLeader, Elder, Permit::DemoteToElder},
        {Elder, Member, Permit::DemoteToMember},      {CoLeader, Banished, Permit::KickCoLeader}, {Elder, Banished, Permit::KickElder},
        {Member, Banished, Permit::KickMember}};
    for (const auto& [before, after, permit] : ways)
        if (before == from && after == to)
            return permit;
    return std::nullopt;
}

/// Who makes another the leader becomes co-leader himself.
const MessageRegistration changeRank("ChangeCartelMemberRank", [](ServerMessage& message) {
    const std::string target = message.u.at(0).Text();
    // This may be any number. One that is no rank finds no way in FindPermit and is declined.
    const auto rank = static_cast<MetaCartelRank>(message.i.at(0));
    ServerCartel& cartel = GetOwnCartel(message);
    // Who is made up has no player to fetch, so player stays null for him, and the steps that need
    // one are skipped.
    const bool isResident = cartel.IsResident(target) && cartel.members.contains(target);
    ServerPlayer* player = isResident ? nullptr : &message.GetOther(message.u[0]);
    // Nobody changes his own rank here, and a real player has to be in the sender's cartel.
    if (target == message.player.publicID || (player && player->GetText("CartelUID") != cartel.id))
        throw Declined("NotAllowed");
    ServerCartelMember member = cartel.GetMember(target);
    const std::optional<Permit> permit = FindPermit(member.rank, rank);
    if (!permit)
        throw Declined("NotAllowed");
    CheckPermit(message, CardRules(message).GetConsts(), cartel, *permit);
    // A real player leaves through Remove, like one who goes by himself. For a resident it's
    // enough to erase his entry.
    if (rank == MetaCartelRank::Banished) {
        if (player) {
            ServerCartel::Remove(message, cartel.id, *player);
            TellCartelRoom(message, cartel.id, *player, "TX_CARTELMESSAGE_PlayerKicked");
        } else
            cartel.members.erase(target);
        return;
    }
    // Higher ranks have smaller numbers, so going from member to elder is a promotion. This has to
    // be worked out before the old rank is overwritten.
    const bool isPromoted = rank < member.rank;
    member.rank = rank;
    cartel.members[target] = member;
    if (player)
        TellCartelRoom(message, cartel.id, *player, isPromoted ? "TX_CARTELMESSAGE_Promoted" : "TX_CARTELMESSAGE_Demoted");
    if (rank == MetaCartelRank::Leader) {
        // The sender's rank changes last, since CheckPermit above judges him by the one he had.
        ServerCartelMember own = cartel.GetMember(message.player.publicID);
        own.rank = MetaCartelRank::CoLeader;
        cartel.members[message.player.publicID] = own;
    }
});

/// It waits in his post box.
const MessageRegistration invite("CartelInviteMember", [](ServerMessage& message) {
    const ServerCartel& cartel = GetOwnCartel(message);
    CheckPermit(message, CardRules(message).GetConsts(), cartel, Permit::Invite);
    SendPost(message, message.u.at(0).Text(),
             {.msgType = MetaMessageType::MsgTypeCartelInvite, .strs = {{cartel.name}, {cartel.id}, {message.player.publicID}}});
});

// ---- What our own people do

ServerCartel& GetAsStaff(ServerMessage& message)
{
    ::CheckPermit(message, CardRules(message).GetConsts(), MetaUserPermitIndex::RenameProfile);
    // Gives a reference to the stored cartel, so what the two handlers below assign is kept.
    return ServerCartel::Get(message, message.u.at(0).Text());
}
/// Without a new name the server chooses one.
const MessageRegistration replaceName("AdminReplaceCartelName", [](ServerMessage& message) {
    // The first ReadText lets an empty text through, which the one with a length would decline. An
    // id that begins with "ab12" then gives the name "Cartel ab12".
    ServerCartel& cartel = GetAsStaff(message);
    cartel.name = ReadText(message, 0).empty() ? "Cartel " + cartel.id.substr(0, 4)
                                               : ReadText(message, 0, CardRules(message).GetConsts().cartelMaxNameLength_Zub);
});
const MessageRegistration replaceMotto("AdminReplaceCartelMotto", [](ServerMessage& message) {
    // The right side of an assignment is evaluated first, so a bad text is declined before the
    // permit is checked. The motto is written only if both pass.
    GetAsStaff(message).motto = ReadText(message, 0, CardRules(message).GetConsts().cartelMaxMottoLength);
});

} // namespace

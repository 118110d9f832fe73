/*
 * Creates a player's identity and looks after the parts of his record that need more than plain
 * storage. Begin builds on BecomeNew, then completes the cards, the name and the numbers for
 * experiments.
 */
#include "standin/ServerPlayer.h"

#include <random>

#include "server/MetaUTF8String.h"
#include "server/ServerTime.h"
#include "standin/MessageRegistration.h"

std::string MakeServerId()
{
    // Four numbers of eight hexadecimal digits each make 32 digits.
    std::random_device random;
    return fmt::format("{:08x}{:08x}{:08x}{:08x}", random(), random(), random(), random());
}

void ServerPlayer::BecomeNew(std::string newID)
{
    id = std::move(newID);
    // A new secret and session keep whoever knew the old ones from passing for this player.
    secret = MakeServerId();
    session = MakeServerId();
    profile["InviteID"] = id.substr(0, 8);
    profile["AdminID"] = id.substr(0, 8);
}

void ServerPlayer::Begin(std::string newID, DateTime now)
{
    BecomeNew(std::move(newID));
    for (MetaCard& card : cards)
        if (!card.iID.Valid())
            card.iID = MetaID(MakeServerId());
    profile["Name"] = MetaUTF8String::Encode(profile["Name"].As<std::string>());
    ServerTime(now).ToJson(profile["FirstLogin"]);
    std::random_device random;
    JsonValue::List numbers; // From 0 to 100: by them experiments tell players apart.
    // The factor maps 32 random bits to 0 up to just below 100: 2^31 gives 50.
    for (int i = 0; i < 4; ++i)
        numbers.push_back(random() * (100 * 0x1p-32));
    profile["ABRnds"] = std::move(numbers);
}

void ServerPlayer::RefuseIfBanned(DateTime now) const
{
    // The ban is over in the very second it names, and 0 means none. Nine zeros behind the seconds
    // make nanoseconds.
    if (bannedUntil > UnixTimeSeconds(now))
        throw ServerRefusal(fmt::format("Profile blocked:{}:{}000000000", id.substr(0, 8), bannedUntil));
}

MetaCard& ServerPlayer::GetCard(std::string_view friendlyId)
{
    const auto card = std::ranges::find(cards, friendlyId, &MetaCard::fID);
    // Adding a card may move all others in memory, so a reference from an earlier call mustn't be
    // used after this one.
    return card != cards.end() ? *card : cards.emplace_back(MetaCard{.fID = std::string(friendlyId), .iID = MetaID(MakeServerId())});
}

#include "standin/ServerPlayer.described.h"

#include "standin/ServerPlayer.h"

#include <random>

#include "standin/MessageRegistration.h"

std::string MakeServerId()
{
    std::random_device random;
    return fmt::format("{:08x}{:08x}{:08x}{:08x}", random(), random(), random(), random());
}

void ServerPlayer::RefuseIfBanned(DateTime now) const
{
    if (bannedUntil > UnixTimeSeconds(now))
        throw ServerRefusal(fmt::format("Profile blocked:{}:{}000000000", id.substr(0, 8), bannedUntil));
}

MetaCard& ServerPlayer::GetCard(std::string_view friendlyId)
{
    const auto card = std::ranges::find(cards, friendlyId, &MetaCard::fID);
    return card != cards.end() ? *card : cards.emplace_back(MetaCard{.fID = std::string(friendlyId), .iID = MetaID(MakeServerId())});
}

#include "standin/ServerPlayer.described.h"

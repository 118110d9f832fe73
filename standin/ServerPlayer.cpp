#include "standin/ServerPlayer.h"

#include <random>

std::string MakeServerId()
{
    std::random_device random;
    return fmt::format("{:08x}{:08x}{:08x}{:08x}", random(), random(), random(), random());
}

MetaCard& ServerPlayer::GetCard(std::string_view friendlyId)
{
    const auto card = std::ranges::find(cards, friendlyId, &MetaCard::fID);
    return card != cards.end() ? *card : cards.emplace_back(MetaCard{.fID = std::string(friendlyId), .iID = MetaID(MakeServerId())});
}

#include "standin/ServerPlayer.described.h"

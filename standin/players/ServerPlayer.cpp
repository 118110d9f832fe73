/*
 * Gives players their ids and secrets, and finds or makes their cards by friendly id. Begin builds
 * on BecomeNew to turn a description from a file into a player who can log in. GetAmount and Has
 * just look, while GetCard adds the card that is missing.
 */
#include "standin/players/ServerPlayer.h"

#include <random>

#include "server/MetaUTF8String.h"
#include "server/ServerTime.h"
#include "standin/MessageRegistration.h"

namespace
{

/// Any from 0 to 100.
double MakePercentage()
{
    // The device gives 0 to 2^32 - 1, so 2^31 becomes 50, and the largest stays just below 100.
    return std::random_device()() * (100 * 0x1p-32);
}

/// Servers write such ids as numbers, which become texts of ten signs. All have some that the game must not take for something else.
MetaID MakeNumberedId()
{
    std::random_device random;
    std::string id = MetaID::FromNumber(random()).Text();
    // The first half stays and five signs replace the rest, so a text of ten keeps its length.
    return MetaID(id.replace(id.size() / 2, id.npos, ":=|,/"));
}

} // namespace

std::string MakeServerId()
{
    std::random_device random;
    return fmt::format("{:08x}{:08x}{:08x}{:08x}", random(), random(), random(), random());
}

JsonValue WrapCard(const MetaCard& card)
{
    return JsonValue::Members{{"IID", card.iID.Text()}, {"J", ZubJson::ToJson(card, ZubJson::JsonLib::MapperJson)}};
}

void ServerPlayer::BecomeNew(std::string newID)
{
    id = std::move(newID);
    secret = MakeServerId();
    session = MakeServerId();
    publicID = MakeNumberedId().Text();
    const std::string code = MakeServerId().substr(0, 8); // People type it.
    profile["InviteID"] = code;
    profile["AdminID"] = code;
}

void ServerPlayer::Begin(std::string newID, DateTime now)
{
    // BecomeNew overwrites the public id, so the known one is put aside and restored after it.
    const std::string known = publicID;
    BecomeNew(std::move(newID));
    publicID = known.empty() ? publicID : known;
    for (MetaCard& card : cards)
        if (!card.iID.Valid())
            card.iID = MakeNumberedId();
    // Encodes in place, so Begin must run once for a player; a second run would encode the encoded
    // name.
    profile["Name"] = MetaUTF8String::Encode(profile["Name"].As<std::string>());
    ServerTime(now).ToJson(profile["FirstLogin"]);
    JsonValue::List numbers; // By them experiments tell players apart.
    for (int i = 0; i < 4; ++i)
        numbers.push_back(MakePercentage());
    profile["ABRnds"] = std::move(numbers);
    ChooseSample();
    // Compared with an empty player, all the money he starts with counts as received.
    CountReceived({});
}

void ServerPlayer::CountReceived(const ServerPlayer& before)
{
    constexpr std::pair<const char*, const char*> counters[] = {
        {"commodityCash", "commodityGCash"}, {"commodityHard", "commodityGHard"}, {"commodityCrystals", "commodityGCrystals"}};
    for (const auto& [money, counter] : counters) {
        const std::int64_t had = before.GetAmount(money), has = GetAmount(money);
        // A missing counter starts from what he had. If he goes from 100 to 150, it begins at 100
        // and ends at 150; a counter that stood at 500 becomes 550. Spending lowers none.
        if (!Has(counter) && has > 0)
            GetCard(counter).value = had;
        if (has > had)
            GetCard(counter).value += has - had;
    }
}

void ServerPlayer::ChooseSample()
{
    profile["Random2"] = MakePercentage();
}

void ServerPlayer::RefuseIfBanned(DateTime now) const
{
    // Nine zeros behind the seconds make nanoseconds; done as text, this can't overflow. In the
    // second when the ban ends he is let in again.
    if (bannedUntil > UnixTimeSeconds(now))
        throw ServerRefusal(fmt::format("Profile blocked:{}:{}000000000", GetText("AdminID"), bannedUntil));
}

std::string ServerPlayer::GetText(std::string_view member) const
{
    const JsonValue* value = profile.TryGet(member);
    const auto* text = value ? value->TryGet<std::string>() : nullptr;
    return text ? *text : "";
}

std::int64_t ServerPlayer::GetAmount(std::string_view friendlyId) const
{
    const auto card = std::ranges::find(cards, friendlyId, &MetaCard::fID);
    return card == cards.end() ? 0 : card->value;
}

bool ServerPlayer::Has(std::string_view friendlyId) const
{
    return std::ranges::count(cards, friendlyId, &MetaCard::fID) > 0;
}

MetaCard& ServerPlayer::GetCard(std::string_view friendlyId)
{
    const auto card = std::ranges::find(cards, friendlyId, &MetaCard::fID);
    // The reference holds until another card is added, which may move the whole vector.
    return card != cards.end() ? *card : cards.emplace_back(MetaCard{.fID = std::string(friendlyId), .iID = MakeNumberedId()});
}

#include "standin/players/ServerPlayer.described.h"

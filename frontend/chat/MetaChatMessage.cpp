/*
 * Reads a chat message whose sender is told in different places: requests have him in their
 * strings, other kinds in fields and in the packed bits of memberFlags. The accessors hide this by
 * going through Text(), which accepts an index beyond the end, and ToNumber(), which makes 0 of
 * what is no number.
 */
#include "frontend/chat/MetaChatMessage.h"

#include "engine/NumberText.h"

using enum MetaChatType;

namespace
{

/// Whose sender is in the strings.
bool IsRequest(MetaChatType type)
{
    return type == CartelJoinRequest || type == CartelRequestCards;
}

template<class T>
T ToNumber(const std::string& text)
{
    return FromText<T>(text).value_or(0);
}

} // namespace

const std::string& MetaChatMessage::Text(std::size_t index) const
{
    // Static, as a reference to it is returned.
    static const std::string none;
    return index < strs.size() ? strs[index].text : none;
}

std::string MetaChatMessage::SenderName() const
{
    return IsRequest(msgType) ? Text(0) : name.text;
}

MetaID MetaChatMessage::SenderID() const
{
    return IsRequest(msgType) ? MetaID(Text(2)) : msgType == AdminChat ? MetaID() : profileID;
}

std::int32_t MetaChatMessage::SenderXP() const
{
    return IsRequest(msgType) ? ToNumber<std::int32_t>(Text(4)) : xp;
}

MetaCartelRank MetaChatMessage::Rank() const
{
    return static_cast<MetaCartelRank>(msgType == CartelRequestCards ? ToNumber<std::int32_t>(Text(3)) : Bits(2, 4));
}

std::int32_t MetaChatMessage::RoleCode() const
{
    constexpr std::int32_t staff = 5148, moderator = 6307, helper = 8514;
    return IsZubMember() ? staff : IsChatModerator() ? moderator : UserRole() == MetaChatUserRole::Player ? 0 : helper;
}

std::int64_t MetaChatMessage::Trophies() const
{
    return IsRecruiting() ? ToNumber<std::int64_t>(Text(1)) : 0;
}

std::vector<std::string> MetaChatMessage::CardRequests() const
{
    std::vector<std::string> cards;
    // The strings before the fifth index tell of the sender, so six strings hold one card.
    for (std::size_t i = 5; msgType == CartelRequestCards && i < strs.size(); ++i)
        cards.push_back(strs[i].text);
    return cards;
}

std::int32_t MetaChatMessage::PackFlags(MetaCartelRank rank, std::int32_t league, MetaChatUserRole role, bool isVIP)
{
    // The reverse of Bits(), so both must agree on places. Rank 3 and league 5 give 12 + 320 =
    // 332, and 332 >> 6 is 5 again. Higher bits are cut off: league 256 becomes 0.
    const auto bits = [](auto value, int first, int count) { return (std::uint32_t(value) & ((1U << count) - 1)) << first; };
    return static_cast<std::int32_t>(bits(rank, 2, 4) | bits(league, 6, 8) | bits(role, 14, 4) | bits(isVIP, 29, 1));
}

std::string MetaPrivateChatRoom::Key() const
{
    // The order of the ids counts: type 0 with A and B gives "0-A-B", with B and A another key.
    return uids.size() < 2 ? "" : fmt::format("{}-{}-{}", static_cast<int>(roomType), uids[0].Text(), uids[1].Text());
}

#include "frontend/chat/MetaChatMessage.described.h"

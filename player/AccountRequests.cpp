/*
 * Turns each call into a message with the name of the request and up to three lists: texts in s,
 * numbers in i, ids in u. The values carry no names there, so their order within a list is part of
 * what client and server agree on and mustn't change on one side alone. SendRequest passes the
 * message and the listener on and gives back a handle. Where a typed record is wanted,
 * SendRecordRequest does it, except in RequestPeekProfile, which reads the answer itself because
 * it has cards to unpack.
 */
#include "player/AccountRequests.h"

using Texts = CardMessage::Texts;
using Numbers = CardMessage::Numbers;
using Ids = CardMessage::Ids;
using Listener = RequestHandle::Listener;

namespace
{

// Used for names, mottos and the texts of a shout. Codes, rewards, client data and the ids of
// devices or accounts go out as they are.
std::string Written(std::string_view text)
{
    return MetaUTF8String::Encode(text);
}

} // namespace

std::shared_ptr<RequestHandle> RequestProfileRename(std::string_view name, Listener listener)
{
    return SendRequest("ProfileRename", {.s = Texts{Written(name)}}, std::move(listener));
}

std::shared_ptr<RequestHandle> RequestProfileRenameCost(std::string_view name, Listener listener)
{
    // Encoded just as in RequestProfileRename, so that the cost is asked for the very name that
    // would be sent there.
    return SendRequest("ProfileRenameCost", {.s = Texts{Written(name)}}, std::move(listener));
}

std::shared_ptr<RequestHandle> RequestProfileLanguageChange(std::int64_t language, Listener listener)
{
    // The mask has 64 bits and travels as decimal text. Bits 0 and 33 together make "8589934593",
    // which wouldn't fit into a number of 32 bits.
    return SendRequest("ProfileLanguageChange", {.s = Texts{std::to_string(language)}}, std::move(listener));
}

std::shared_ptr<RequestHandle> RequestProfileNotAvailable(bool notAvailable, Listener listener)
{
    // The flag becomes 1 or 0 in the list of numbers.
    return SendRequest("ProfileNotAvailable", {.i = Numbers{notAvailable}}, std::move(listener));
}

std::shared_ptr<RequestHandle> RequestGetCards(Listener listener)
{
    return SendRequest("GetCards", {}, std::move(listener));
}

RecordRequest<MetaProfilePeek> RequestPeekProfile(const MetaID& profileID, Listener listener)
{
    // Made before sending, because the reader below has to fill it. The reader holds a share of
    // it, so it stays alive until the answer is read even if the caller drops his.
    const auto handle = std::make_shared<RecordRequest<MetaProfilePeek>::element_type>("ProfilePeek", std::move(listener));
    const auto read = [handle](const JsonValue& line) {
        handle->returnParam = ReadRecord<std::optional<MetaProfilePeek>>(line);
        // Without a record in the line there is nothing to unpack, and returnParam stays empty.
        // RequestVerifyCode reads the same type but skips this step.
        if (handle->returnParam)
            handle->returnParam->UnpackCards();
    };
    SendRequest(handle, {.u = Ids{profileID}}, {.line = Bind(read)});
    return handle;
}

std::shared_ptr<RequestHandle> RequestSetClientData(Texts data, Listener listener)
{
    return SendRequest("SetClientData", {.s = std::move(data)}, std::move(listener));
}

std::shared_ptr<RequestHandle> RequestSetClientDataIndex(const std::optional<std::vector<ClientDataIndex>>& index, Texts data,
                                                         Listener listener)
{
    CardMessage message{.s = std::move(data)};
    // Without an index the list of numbers stays unset, which differs from an index that is there
    // but empty. Tutorial and UAC become 0 and 2, and the caller must give two texts in the same
    // order.
    if (index)
        std::ranges::transform(*index, std::back_inserter(message.i.emplace()), [](ClientDataIndex place) { return std::int32_t(place); });
    return SendRequest("SetClientData2", std::move(message), std::move(listener));
}

std::shared_ptr<RequestHandle> RequestRedeemInvite(std::string inviteCode, Listener listener)
{
    return SendRequest("RedeemInvite", {.s = Texts{std::move(inviteCode)}}, std::move(listener));
}

std::shared_ptr<RequestHandle> RequestClearServerMessage(std::int32_t index, std::string message, Listener listener)
{
    return SendRequest("ClearServerMsg", {.s = Texts{std::move(message)}, .i = Numbers{index}}, std::move(listener));
}

std::shared_ptr<RequestHandle> RequestRegisterNotificationsFB(std::int32_t notifFlags, std::string notifPushID, std::string timeZoneID,
                                                              std::int32_t utcOffset, Listener listener)
{
    // The push id comes before the time zone, and the flags before the offset. Two hours ahead of
    // UTC are sent as 120.
    return SendRequest("RegisterNotificationsFB",
                       {.s = Texts{std::move(notifPushID), std::move(timeZoneID)}, .i = Numbers{notifFlags, utcOffset}},
                       std::move(listener));
}

RecordRequest<MetaTransferCode> RequestGenerateCode(Listener listener)
{
    return SendRecordRequest<MetaTransferCode>("GenerateCode", {}, std::move(listener));
}

RecordRequest<MetaProfilePeek> RequestVerifyCode(std::string code, std::string accountID, std::string provider, Listener listener)
{
    // The same three texts in the same order as in RequestTransferProfile, so a code can be looked
    // at first and then used with the same arguments.
    return SendRecordRequest<MetaProfilePeek>("VerifyCode", {.s = Texts{std::move(code), std::move(accountID), std::move(provider)}},
                                              std::move(listener));
}

RecordRequest<MetaTransferCode> RequestTransferProfile(std::string code, std::string accountID, std::string provider, Listener listener)
{
    // The result is a MetaTransferCode, as from RequestGenerateCode, and not the profile that
    // RequestVerifyCode shows.
    return SendRecordRequest<MetaTransferCode>("TransferProfile", {.s = Texts{std::move(code), std::move(accountID), std::move(provider)}},
                                               std::move(listener));
}

std::shared_ptr<RequestHandle> RequestBanProfile(const MetaID& uid, std::int32_t banType, std::int32_t duration, Listener listener)
{
    // The list of texts is set here though it is empty, while the other requests without texts
    // leave it out. Three days without chat are sent as the numbers 1 and 3.
    return SendRequest("BanProfile", {.s = Texts(), .i = Numbers{banType, duration}, .u = Ids{uid}}, std::move(listener));
}

std::shared_ptr<RequestHandle> RequestAdminUnban(const std::vector<MetaBannedUser>& users, Listener listener)
{
    Numbers banTypes;
    Ids ids;
    // The two lists run in parallel: the ban type at a position belongs to the id at the same
    // position. A type 0 ban of A and a type 1 ban of B give 0, 1 and A, B. Both lists have to
    // grow together, and without users both are sent empty.
    for (const MetaBannedUser& user : users) {
        banTypes.push_back(user.banType);
        ids.push_back(user.profileID);
    }
    return SendRequest("AdminUnban", {.i = std::move(banTypes), .u = std::move(ids)}, std::move(listener));
}

RecordRequest<std::vector<MetaBannedUser>> RequestAdminRecentBans(Listener listener)
{
    // The records have the type that RequestAdminUnban takes, so entries of the answer can be
    // handed to it unchanged.
    return SendRecordRequest<std::vector<MetaBannedUser>>("AdminRecentBansQ", {}, std::move(listener));
}

RecordRequest<std::vector<MetaAdminUser>> RequestAdminGetAdmins(Listener listener)
{
    return SendRecordRequest<std::vector<MetaAdminUser>>("AdminGetAdminsQ", {}, std::move(listener));
}

std::shared_ptr<RequestHandle> RequestAdminRenameBan(const MetaID& uid, std::int32_t state, Listener listener)
{
    // The state goes out unaltered, so the caller has to keep to 1 or 0. The same holds for
    // RequestAdminRemoteLog.
    return SendRequest("AdminRenameBan", {.i = Numbers{state}, .u = Ids{uid}}, std::move(listener));
}

std::shared_ptr<RequestHandle> RequestAdminRemoteLog(const MetaID& uid, std::int32_t state, Listener listener)
{
    return SendRequest("AdminRemoteLog", {.i = Numbers{state}, .u = Ids{uid}}, std::move(listener));
}

std::shared_ptr<RequestHandle> RequestAdminChangePlayerRole(const MetaID& uid, MetaChatUserRole role, Listener listener)
{
    // The role travels as its number, 3 for ChatModerator, so the enumerators mustn't be
    // renumbered.
    return SendRequest("AdminChangePlayerRole", {.i = Numbers{std::int32_t(role)}, .u = Ids{uid}}, std::move(listener));
}

std::shared_ptr<RequestHandle> RequestAdminReplaceProfileName(const MetaID& uid, std::string_view newName, Listener listener)
{
    // Encoded like a name that the player chooses himself, so both reach the server in the same
    // form.
    return SendRequest("AdminReplaceProfileName", {.s = Texts{Written(newName)}, .u = Ids{uid}}, std::move(listener));
}

std::shared_ptr<RequestHandle> RequestAdminReplaceCartelName(const MetaID& uid, std::string_view newName, Listener listener)
{
    return SendRequest("AdminReplaceCartelName", {.s = Texts{Written(newName)}, .u = Ids{uid}}, std::move(listener));
}

std::shared_ptr<RequestHandle> RequestAdminReplaceCartelMotto(const MetaID& uid, std::string_view newMotto, Listener listener)
{
    return SendRequest("AdminReplaceCartelMotto", {.s = Texts{Written(newMotto)}, .u = Ids{uid}}, std::move(listener));
}

std::shared_ptr<RequestHandle> RequestGiftOtherUser(const MetaID& uid, std::string reward, Listener listener)
{
    // CardAmount::ToText writes a reward in the form expected here.
    return SendRequest("GiftOtherUser", {.s = Texts{std::move(reward)}, .u = Ids{uid}}, std::move(listener));
}

std::shared_ptr<RequestHandle> RequestShoutEveryone(std::string_view titleText, std::string_view bodyText, std::string_view buttonText,
                                                    std::string_view address, Listener listener)
{
    // The order is title, body, button, address. An empty text still takes its place, so those
    // after it don't shift.
    return SendRequest("ShoutEveryone", {.s = Texts{Written(titleText), Written(bodyText), Written(buttonText), Written(address)}},
                       std::move(listener));
}

// AccountRequests.h: what the game asks of its server about the player's own profile, and what our own people may do with those of others.
#pragma once

#include "player/MetaProfiles.h"
#include "server/RequestHandle.h"

/// Places for texts that mean something to the client alone.
enum class ClientDataIndex : std::int32_t { Tutorial = 0, Analytics = 1, UAC = 2 };

enum class MetaChatUserRole : std::int32_t {
    Player = 0,
    ZubMember = 1,
    CustomerSupport = 2,
    ChatModerator = 3,
    GameAdmin = 4,
    ZubHelper = 5
};

/// The first name is free, another one costs what MetaConsts::renameCost says.
std::shared_ptr<RequestHandle> RequestProfileRename(std::string_view name, RequestHandle::Listener listener = {});
std::shared_ptr<RequestHandle> RequestProfileRenameCost(std::string_view name, RequestHandle::Listener listener = {});
/// One bit for each language.
std::shared_ptr<RequestHandle> RequestProfileLanguageChange(std::int64_t language, RequestHandle::Listener listener = {});
std::shared_ptr<RequestHandle> RequestProfileNotAvailable(bool notAvailable, RequestHandle::Listener listener = {});
/// All cards anew.
std::shared_ptr<RequestHandle> RequestGetCards(RequestHandle::Listener listener = {});
/// What everybody may see of that player, with his cards.
RecordRequest<MetaProfilePeek> RequestPeekProfile(const MetaID& profileID, RequestHandle::Listener listener = {});

/// Older clients had no numbers for the places.
std::shared_ptr<RequestHandle> RequestSetClientData(CardMessage::Texts data, RequestHandle::Listener listener = {});
/// Each text goes to the place of the same position.
std::shared_ptr<RequestHandle> RequestSetClientDataIndex(const std::optional<std::vector<ClientDataIndex>>& index, CardMessage::Texts data,
                                                         RequestHandle::Listener listener = {});

/// The code is that of the friend who invited the player.
std::shared_ptr<RequestHandle> RequestRedeemInvite(std::string inviteCode, RequestHandle::Listener listener = {});
std::shared_ptr<RequestHandle> RequestClearServerMessage(std::int32_t index, std::string message, RequestHandle::Listener listener = {});
/// The flags have one bit for each kind of notification; the offset is that of the local time from UTC, in minutes.
std::shared_ptr<RequestHandle> RequestRegisterNotificationsFB(std::int32_t notifFlags, std::string notifPushID, std::string timeZoneID,
                                                              std::int32_t utcOffset, RequestHandle::Listener listener = {});

/// A code by which another device can get this profile.
RecordRequest<MetaTransferCode> RequestGenerateCode(RequestHandle::Listener listener = {});
/// Whose profile it is; the cards stay in their carriers. The account is that of the platform's game services, if the player has one.
RecordRequest<MetaProfilePeek> RequestVerifyCode(std::string code, std::string accountID, std::string provider,
                                                 RequestHandle::Listener listener = {});
/// Brings it onto this device.
RecordRequest<MetaTransferCode> RequestTransferProfile(std::string code, std::string accountID, std::string provider,
                                                       RequestHandle::Listener listener = {});

// ---- For our own people. The server checks their roles.

/// Type 0 bans the profile, type 1 bans the player from the chat; the duration is in days.
std::shared_ptr<RequestHandle> RequestBanProfile(const MetaID& uid, std::int32_t banType, std::int32_t duration,
                                                 RequestHandle::Listener listener = {});
std::shared_ptr<RequestHandle> RequestAdminUnban(const std::vector<MetaBannedUser>& users, RequestHandle::Listener listener = {});
RecordRequest<std::vector<MetaBannedUser>> RequestAdminRecentBans(RequestHandle::Listener listener = {});
RecordRequest<std::vector<MetaAdminUser>> RequestAdminGetAdmins(RequestHandle::Listener listener = {});
/// Whether the player may not change his name, and whether his log is sent to us: 1 or 0.
std::shared_ptr<RequestHandle> RequestAdminRenameBan(const MetaID& uid, std::int32_t state, RequestHandle::Listener listener = {});
std::shared_ptr<RequestHandle> RequestAdminRemoteLog(const MetaID& uid, std::int32_t state, RequestHandle::Listener listener = {});
std::shared_ptr<RequestHandle> RequestAdminChangePlayerRole(const MetaID& uid, MetaChatUserRole role,
                                                            RequestHandle::Listener listener = {});
std::shared_ptr<RequestHandle> RequestAdminReplaceProfileName(const MetaID& uid, std::string_view newName,
                                                              RequestHandle::Listener listener = {});
std::shared_ptr<RequestHandle> RequestAdminReplaceCartelName(const MetaID& uid, std::string_view newName,
                                                             RequestHandle::Listener listener = {});
std::shared_ptr<RequestHandle> RequestAdminReplaceCartelMotto(const MetaID& uid, std::string_view newMotto,
                                                              RequestHandle::Listener listener = {});
/// The reward is a friendly id with an amount, such as "commodityCash:100".
std::shared_ptr<RequestHandle> RequestGiftOtherUser(const MetaID& uid, std::string reward, RequestHandle::Listener listener = {});
/// A message to all players, whose button opens the address.
std::shared_ptr<RequestHandle> RequestShoutEveryone(std::string_view titleText, std::string_view bodyText, std::string_view buttonText,
                                                    std::string_view address, RequestHandle::Listener listener = {});

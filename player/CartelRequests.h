// CartelRequests.h: what the game asks of its server about a cartel and its members. Each request brings its own answer.
#pragma once

#include "player/MetaCartel.h"
#include "server/RequestHandle.h"

RecordRequest<MetaCartel> RequestCartelData(const MetaID& cartel, RequestHandle::Listener listener = {});
RecordRequest<std::vector<MetaCartelMember>> RequestCartelMembers(const MetaID& cartel, RequestHandle::Listener listener = {});
/// What belongs to all members, such as "miscCrown_ClnRecruit".
RecordRequest<std::vector<MetaCard>> RequestCartelCards(const MetaID& cartel, RequestHandle::Listener listener = {});

/// The player's own membership.
RecordRequest<MetaCartelMember> RequestCartelMember(RequestHandle::Listener listener = {});
/// The player's own membership. The others see from then on that he is there, and how far he has come.
RecordRequest<MetaCartelMember> RequestCartelMemberUpdate(RequestHandle::Listener listener = {});
/// What the boot has got for that, until it's taken by who keeps the cartels.
inline Global<std::optional<MetaCartelMember>> bootCartelMember;
/// The others see that he has gone.
std::shared_ptr<RequestHandle> RequestCartelMemberOffline(RequestHandle::Listener listener = {});

// ---- Of the player's cartel. No screen offers these yet

/// Asks for single messages of its chat.
std::shared_ptr<RequestHandle> RequestCartelUpdateChat(std::vector<MetaID> messages, RequestHandle::Listener listener = {});
/// Its message of the day.
std::shared_ptr<RequestHandle> RequestCartelMotdPut(std::string_view text, RequestHandle::Listener listener = {});
/// Gives it those cards.
std::shared_ptr<RequestHandle> RequestCartelDonate(std::vector<std::string> friendlyIDs, RequestHandle::Listener listener = {});

// PostRequests.h: the messages in a player's post box: invitations, rewards, texts and news; and what he does with them.
//
// Replies change the InboxStore, before the request is complete.
#pragma once

#include <optional>
#include <vector>

#include "server/MetaID.h"
#include "server/MetaUTF8String.h"
#include "server/RequestHandle.h"
#include "server/ServerTime.h"

enum class MetaMessageType : std::int32_t {
    MsgType_FREE = 0,
    MsgType_FREE2 = 1,
    MsgTypeCartelInvite = 2,
    MsgTypeCartelJoinAccept = 3, ///< the cartel has taken the player who asked for it, or, for the next one, hasn't
    MsgTypeCartelJoinDeny = 4,
    MsgTypeRequestedCard = 5, ///< that he had asked for
    MsgTypeAdvertCard = 6,
    MsgTypeCashFriendSignal = 7, ///< something has changed among his friends
    MsgTypeNewCard = 8,
    MsgTypeNewText = 9, ///< also an article of the news
    MsgTypeForceAnalytics = 11,
    MsgTypeRemoveCard = 12
};

struct MetaMessage {
    REFLECTED(MetaMessage)

    /// Numbers of bits, and masks for them.
    enum class Flag : std::int32_t {
        InboxGroupNumBits = 4,
        InboxGroupMask = 0xF,
        AutoActionBit = 4,
        AutoActionMask = 0x10,
        KeepUntilExpireDate = 9,
        KeepUntilExpireDateMask = 0x200,
        FlagsPersistAfterAction = 12,
        FlagsPersistAfterActionMask = 0x1000
    };
    /// Where the player finds it.
    enum class InBoxGroup : std::int32_t {
        Default = 0,
        Rewards = 1,
        News = 2,
        Chat = 3, ///< it becomes a line there
        IAP = 4,
        NewsFiller = 5, ///< shown while there are no news
        TotalGroups = 6
    };

    KEY("InternalID") MetaID internalID;
    KEY("TimeStamp") ServerTime timeStamp;
    KEY("OpenedDate") ServerTime openedDate; ///< not later than timeStamp until he has read it
    KEY("ExpireDate") std::optional<ServerTime> expireDate;
    KEY("ClaimDate") std::optional<ServerTime> claimDate; ///< before which he can't have the reward
    KEY("MsgType") MetaMessageType msgType = MetaMessageType::MsgType_FREE;
    /// Of the three about cartels the cartel's name, its id, and the profile of who has decided. Of cards that come by themselves the
    /// card. Of a new card title, text and the card to show. Of a text title, text, button, link, and the addresses of two pictures.
    KEY("Strs") std::vector<MetaUTF8String> strs;
    KEY("Rewards") std::vector<std::string> rewards;
    KEY("Flags") std::int32_t flags = 0;
    KEY("Criteria") std::optional<MetaUTF8String> criteria; ///< an expression: who doesn't meet it never sees the message

    bool Has(Flag mask) const { return (flags & std::int32_t(mask)) != 0; }
    /// Also one that this game doesn't know.
    InBoxGroup InboxGroup() const { return static_cast<InBoxGroup>(flags & std::int32_t(Flag::InboxGroupMask)); }
    bool AutoAction() const { return Has(Flag::AutoActionMask); } ///< the game does at once what the message asks for
    bool KeepUntilExpireDate() const { return Has(Flag::KeepUntilExpireDateMask); }
    bool PersistAfterAction() const { return Has(Flag::FlagsPersistAfterActionMask); }
    bool IsRead() const { return openedDate > timeStamp; }
    bool HasExpired() const { return expireDate && expireDate->IsInThePast(); }

    /// One of `strs`, or "".
    const std::string& Text(std::size_t index) const;
    // These throw std::logic_error for messages of a kind that has no such thing.
    const std::string& CartelName() const;
    MetaID ProfileID() const; ///< of who has decided about the player
    const std::string& Card() const;
    [[noreturn]] void ProfileName() const;
    /// By its friendly id; "" if there is none to show.
    std::string PreviewCard() const;

    /// For the log.
    std::string ToString() const;
};

/// How many messages there are that aren't over.
std::shared_ptr<RequestHandleOf<std::int32_t>> RequestPostBoxNum();
/// All of them.
std::shared_ptr<RequestHandle> RequestPostBox(RequestHandle::Listener listener = {});
/// Those that were written to everybody.
std::shared_ptr<RequestHandle> RequestGlobalPost(RequestHandle::Listener listener = {});
/// Does what the messages are about: collects their rewards, joins the cartel, or is done with them. All of them, or none.
std::shared_ptr<RequestHandle> RequestActionPost(CardMessage::Ids ids, RequestHandle::Listener listener = {});
/// Deletes them.
std::shared_ptr<RequestHandle> RequestDismissPost(CardMessage::Ids ids, RequestHandle::Listener listener = {});
std::shared_ptr<RequestHandle> RequestReadPost(CardMessage::Ids ids, RequestHandle::Listener listener = {});

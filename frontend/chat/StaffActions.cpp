/*
 * Offers staff the actions their permits allow on a player, a chat message or a room, and carries
 * them out. ListPlayerActions builds the part about the player, both for the player menu and for
 * ListStaffMenu, which adds what concerns the message, its cartel and its room. Most actions run
 * the same way: ask for a text or a confirmation, send the request through Await, and pass the
 * outcome to Report. Permits are tested while the menus are built, so the actions themselves
 * mostly rely on that. An empty text means that he has changed his mind and nothing is sent.
 */
#include "frontend/chat/StaffActions.h"

#include "engine/World.h"
#include "frontend/cards/Obtain.h"
#include "frontend/chat/ChatRooms.h"
#include "frontend/chat/ChatRules.h"
#include "frontend/chat/ModalDialog_PlayerDetails.h"
#include "frontend/social/PlayerMenu.h"
#include "player/ProfileManager.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"
#include "ui/shell/dialogs/ModalDialog_GenericEnterText.h"
#include "ui/text/TextManager.h"

using enum MetaUserPermitIndex;
using Option = ModalDialog_PopupMenu::Option;

namespace
{

// The values go to the server as numbers in RequestBanProfile, so they must not be renumbered.
enum class BanType : std::int32_t { Profile = 0, Chat = 1 };

constexpr std::int32_t moderator = 6307; ///< may only ban those who just play

bool May(MetaUserPermitIndex permit)
{
    return ProfileManager::CheckPermit(permit);
}

/// While the player waits.
Task<Outcome> Await(std::shared_ptr<RequestHandle> request)
{
    // The wait ends with this task, so it's over before a caller shows the result.
    const UIHelper::ServerWaitScope wait(-1);
    co_return (co_await Replied(request)).outcome;
}

/// What has become of it. Of errors he is told anyway.
Task<> Report(std::string title, Outcome outcome)
{
    if (outcome == Outcome::Declined)
        TellThatDeclined();
    else if (outcome == Outcome::Done)
        co_await ModalDialog_GenericConfirmation::Tell(std::move(title), "TX_CHAT_StaffDone_Prompt");
}

/// Empty if he doesn't want to. The texts may be keys.
Task<std::string> AskForText(const char* title, const char* prompt, int maxLength, bool adminEditText)
{
    return ModalDialog_GenericEnterText::Ask({.titleText = TextManager::Msg(title),
                                              .promptText = TextManager::Msg(prompt),
                                              .maxLength = maxLength,
                                              .adminEditText = adminEditText});
}

/// A question mark leaves the choice to the server.
std::string GetNewName(const std::string& typed)
{
    // "?" becomes an empty name in the request. Callers must test the typed text for being empty
    // first, or giving up would look the same as leaving it to the server.
    return typed == "?" ? "" : typed;
}

Task<> RenamePlayer(MetaID player)
{
    const std::string name = co_await AskForText("TX_CHAT_RenamePlayer_Title", "TX_CHAT_RenamePlayer_Prompt",
                                                 MetaConstsManager::metaConsts->playerMaxNameLengthAdmin, false);
    // The inner request is finished before Report starts, as its outcome is an argument.
    if (!name.empty())
        co_await Report("TX_CHAT_RenamePlayer_Title", co_await Await(RequestAdminReplaceProfileName(player, GetNewName(name))));
}

Task<> RenameCartel(MetaID cartel)
{
    const std::string name = co_await AskForText("TX_CHAT_RenameCartel_Title", "TX_CHAT_RenameCartel_Prompt",
                                                 MetaConstsManager::metaConsts->cartelMaxNameLength_Zub, true);
    if (!name.empty())
        co_await Report("TX_CHAT_RenameCartel_Title", co_await Await(RequestAdminReplaceCartelName(cartel, GetNewName(name))));
}

Task<> ReplaceMotto(MetaID cartel)
{
    const std::string motto = co_await AskForText("TX_CHAT_ChangeCartelMotto_Title", "TX_CHAT_ChangeCartelMotto_Prompt",
                                                  MetaConstsManager::metaConsts->cartelMaxMottoLength, true);
    // No GetNewName here: a "?" is sent as the motto itself.
    if (!motto.empty())
        co_await Report("TX_CHAT_ChangeCartelMotto_Title", co_await Await(RequestAdminReplaceCartelMotto(cartel, motto)));
}

/// Makes him a moderator, or takes that from him.
Task<> MakeModerator(MetaID player, bool isPromotion)
{
    // All texts hang on this key: a promotion asks with "TX_CHAT_PromoteChatMod_Prompt" and ends
    // with "TX_CHAT_PromoteChatModDone_Prompt". A new key needs the whole set.
    const std::string key = isPromotion ? "TX_CHAT_PromoteChatMod" : "TX_CHAT_DemoteChatMod";
    if (!co_await ModalDialog_GenericConfirmation::Ask({.title = key + "_Title",
                                                        .prompts = {key + "_Prompt"},
                                                        .positivePrompt = key + "_ButtonText",
                                                        .negativePrompt = "TX_GENERIC_CANCEL",
                                                        .fader = DialogBasePayload::FaderType::Dark}))
        co_return;
    const MetaChatUserRole role = isPromotion ? MetaChatUserRole::ChatModerator : MetaChatUserRole::Player;
    const Outcome outcome = co_await Await(RequestAdminChangePlayerRole(player, role));
    // Report would show its general text, but this has its own for each direction.
    if (outcome == Outcome::Done)
        co_await ModalDialog_GenericConfirmation::Tell(key + "_Title", key + "Done_Prompt");
    else if (outcome == Outcome::Declined)
        TellThatDeclined();
}

Task<> DeleteMessage(std::shared_ptr<ChatRoom> room, MetaID message)
{
    Outcome outcome = Outcome::Failed;
    {
        const UIHelper::ServerWaitScope wait(-1);
        outcome = co_await room->Delete(message);
    }
    // Only a message that has really been deleted makes it worth loading the room again.
    if (outcome == Outcome::Done)
        co_await ChatRooms::Instance()->Refresh(room);
    else if (outcome == Outcome::Declined)
        TellThatDeclined();
}

/// Into the room in which cartels look for members.
Task<> WriteIntoRecruitRoom(std::shared_ptr<ChatRoom> room)
{
    const std::string text = co_await AskForText("Post Chat Message", "Post chat message into recruitment chat room.",
                                                 MetaConstsManager::metaConsts->chatMaxMessageLength_Zub, false);
    if (text.empty())
        co_return;
    const Outcome outcome =
        co_await Await(SendRequest("AdminChatPutRecruitRoom", {.s = WriteChatLine(text), .u = CardMessage::Ids{room->GetID()}}));
    // Refreshed whatever the outcome, and before Report, whose notice would otherwise hold it up
    // until it's closed.
    co_await ChatRooms::Instance()->Refresh(room);
    co_await Report("TX_CHAT_PopupMenu_PostChatMsg", outcome);
}

/// What concerns the player himself. The element is where further menus open.
std::vector<Option> ListPlayerActions(const PlayerMenuSubject& who, const Ref<UIElement>& element, bool canBan)
{
    std::vector<Option> options;
    const auto add = [&](const char* text, auto action) {
        // The actions run after this function has returned, so they must capture copies and not
        // refer to who.
        options.push_back({.text = TextManager::Msg(text), .action = Bind(std::move(action))});
    };
    // An empty list also hides the staff option in the player menu, which tests for that.
    if (!who.player.Valid())
        return options;
    const auto& profiles = *ProfileManager::Instance();
    // A moderator reaches only role 0: for him another moderator gives false and a plain player
    // true. With any other role of his own it's true for everyone.
    const bool isWithinReach = who.role == 0 || profiles.GetProfile().role != moderator;
    if (May(RenameProfile))
        add("TX_CHAT_PopupMenu_RenamePlayer", [player = who.player] { World::StartTask(RenamePlayer(player)); });
    // Either ban permit is enough to see this; BanPlayer then leaves out the profile bans if he
    // lacks ProfileBan. Nobody can ban himself.
    if (canBan && who.player != profiles.GetAnalID() && (May(ProfileBan) || May(ChatBan)) && isWithinReach)
        add("TX_CHAT_PopupMenu_Ban",
            [player = who.player, name = who.name, element] { World::StartTask(BanPlayer(player, name, element)); });
    // Promotion is for role 0 and demotion for moderators, so at most one of the two shows, and
    // neither for other roles.
    if (May(MetaUserPermitIndex::ChangeRole) && who.role == 0)
        add("TX_CHAT_PopupMenu_PromoteChatMod", [player = who.player] { World::StartTask(MakeModerator(player, true)); });
    if (May(MetaUserPermitIndex::ChangeRole) && who.role == moderator)
        add("TX_CHAT_PopupMenu_DemoteChatMod", [player = who.player] { World::StartTask(MakeModerator(player, false)); });
    return options;
}

// ---- In the menu about a player

const PlayerMenuOption staff(
    PlayerMenuOption::Place::Staff, "TX_CHAT_PopupMenu_AdminMenu",
    [](const PlayerMenuSubject& who) { return who.staffPlace && !ListPlayerActions(who, who.staffPlace, true).empty(); },
    [](PlayerMenuSubject subject) {
        // Held here because the list is built anew on opening, from the permits as they are then.
        const PlayerMenuSubject who = std::move(subject);
        if (who.staffPlace) // The row may be gone by then.
            ModalDialog_PopupMenu::Show({.uiFocus = who.staffPlace,
                                         .title = TextManager::Msg("TX_CHAT_PopupMenu_AdminMenu"),
                                         .optionList = ListPlayerActions(who, who.staffPlace, true),
                                         .layout = ModalDialog_PopupMenu::Layout::RightItem});
    });

const PlayerMenuOption details(
    PlayerMenuOption::Place::Details, "TX_CHAT_PopupMenu_InternalDetails",
    [](const PlayerMenuSubject& who) { return who.player.Valid() && May(ShowInternalDetails); },
    [](PlayerMenuSubject who) { World::StartTask(ModalDialog_PlayerDetails::Present(std::move(who.player))); });

const PlayerMenuOption gift(
    PlayerMenuOption::Place::Gift, "TX_CHAT_PopupMenu_GiftPlayer",
    [](const PlayerMenuSubject& who) { return who.player.Valid() && May(Gift); },
    [](PlayerMenuSubject who) { World::StartTask(GiveGift(std::move(who.player))); });

} // namespace

Task<> GiveGift(MetaID player)
{
    constexpr int maxLength = 128;
    const std::string reward = co_await AskForText("TX_CHAT_PopupMenu_GiftPlayer", "TX_CHAT_GiftPlayer_Prompt", maxLength, false);
    // Success isn't reported, only a refusal. The request isn't sent at all for an empty text.
    if (!reward.empty() && co_await Await(RequestGiftOtherUser(player, reward)) == Outcome::Declined)
        co_await ModalDialog_GenericConfirmation::Tell("TX_CHAT_GiftPlayerFail_Title", "TX_CHAT_GiftPlayerFail_Prompt");
}

Task<> BanPlayer(MetaID player, std::string name, Ref<UIElement> element)
{
    struct Ban {
        const char* text;
        BanType type;
        std::int32_t days;
    };
    // The chat bans must come first. Without ProfileBan only they are listed, and the chosen index
    // is still used on this whole array: index 1 is three days of chat ban in both cases. A
    // profile ban placed before them would shift the choice to another ban.
    static constexpr std::array bans{
        Ban{"TX_CHAT_PopupMenu_ChatBan1", BanType::Chat, 1},    Ban{"TX_CHAT_PopupMenu_ChatBan3", BanType::Chat, 3},
        Ban{"TX_CHAT_PopupMenu_ChatBan7", BanType::Chat, 7},    Ban{"TX_CHAT_PopupMenu_ProfBan1", BanType::Profile, 1},
        Ban{"TX_CHAT_PopupMenu_ProfBan3", BanType::Profile, 3}, Ban{"TX_CHAT_PopupMenu_ProfBan7", BanType::Profile, 7}};
    std::vector<Option> options;
    for (const Ban& ban : bans)
        if (ban.type == BanType::Chat || May(ProfileBan))
            options.push_back({.text = TextManager::Msg(ban.text)});
    const auto chosen = co_await ModalDialog_PopupMenu::Choose({.uiFocus = element,
                                                                .title = UITextBlock::EscapeTags(name, true),
                                                                .optionList = std::move(options),
                                                                .layout = ModalDialog_PopupMenu::Layout::RightItem});
    // Closing the menu leaves chosen empty, and then the confirmation isn't asked either.
    if (!chosen || !co_await ModalDialog_GenericConfirmation::Ask({.title = "TX_CHAT_BAN_Title",
                                                                   .prompts = {"TX_CHAT_BAN_Prompt"},
                                                                   .playerTexts = {{"<NAME>", name}},
                                                                   .positivePrompt = "TX_CHAT_BAN_ButtonText",
                                                                   .negativePrompt = "TX_GENERIC_CANCEL",
                                                                   .fader = DialogBasePayload::FaderType::Dark}))
        co_return;
    const Ban& ban = bans.at(*chosen);
    co_await Report("TX_CHAT_BAN_Title", co_await Await(RequestBanProfile(player, static_cast<std::int32_t>(ban.type), ban.days)));
}

Task<> TakeSnapshot(std::shared_ptr<ChatRoom> room)
{
    // The title is used twice, for the question and for the report at the end.
    const char* title = room->GetKind() == ChatRoom::Kind::Cartel   ? "TX_CHAT_SnapshotCartelChat_Title"
                        : room->GetKind() == ChatRoom::Kind::Global ? "TX_CHAT_SnapshotGlobalChat_Title"
                                                                    : "TX_CHAT_SnapshotPrivateChat_Title";
    const std::string name =
        co_await AskForText(title, "TX_CHAT_SnapshotChatRoomName_Prompt", MetaConstsManager::metaConsts->chatMaxSnapshotNameLength, false);
    if (name.empty())
        co_return;
    Outcome outcome = Outcome::Failed;
    {
        // Room calls don't go through Await, so they need a wait of their own, which ends before
        // Report.
        const UIHelper::ServerWaitScope wait(-1);
        outcome = co_await room->Snapshot(name);
    }
    co_await Report(title, outcome);
}

// The options depend on whose message it is, what kind it is and which room it stands in. A sender
// without a valid ID gets no player actions, but his message can still be deleted.
std::vector<Option> ListStaffMenu(const std::shared_ptr<ChatRoom>& room, const MetaChatMessage& message, UIElement& element)
{
    std::vector<Option> options;
    const auto add = [&](const char* text, auto action) {
        options.push_back({.text = TextManager::Msg(text), .action = Bind(std::move(action))});
    };
    const MetaID player = message.SenderID();
    const bool isOwn = player == ProfileManager::Instance()->GetAnalID();
    // Join requests and admin messages aren't talk: for them the ban and both cartel actions are
    // left out, while renaming the player remains.
    const bool isTalk = message.msgType != MetaChatType::CartelJoinRequest && message.msgType != MetaChatType::AdminChat;
    if (!isOwn && player.Valid()) {
        // This replaces the list, so it has to come before the first add.
        options = ListPlayerActions({.player = player, .name = message.SenderName(), .role = message.RoleCode()}, &element, isTalk);
        if (May(RenameProfile) && isTalk && message.cartelID.Valid()) {
            add("TX_CHAT_PopupMenu_ChangeMotto", [id = message.cartelID] { World::StartTask(ReplaceMotto(id)); });
            add("TX_CHAT_PopupMenu_RenameCartel", [id = message.cartelID] { World::StartTask(RenameCartel(id)); });
        }
    }
    if (May(DeleteChatMsg))
        add("TX_CHAT_PopupMenu_DeleteChatMsg", [room, id = message.internalID] { World::StartTask(DeleteMessage(room, id)); });
    // On his own message he gets at most the deletion; the room actions below are offered on those
    // of others.
    if (isOwn)
        return options;
    if (May(ChatInRecruitRoom) && room->GetKind() == ChatRoom::Kind::Global && MetaConstsManager::metaConsts->chatGlobalRoomType == 2)
        add("TX_CHAT_PopupMenu_PostChatMsg", [room] { World::StartTask(WriteIntoRecruitRoom(room)); });
    // Private rooms are left out here, so their snapshot title isn't reached from this menu.
    if (May(SnapshotChat) && room->GetKind() != ChatRoom::Kind::Private)
        add("TX_CHAT_PopupMenu_SnapshotChatRoom", [room] { World::StartTask(TakeSnapshot(room)); });
    return options;
}

/*
 * Fills the post page of the social fold-out and keeps it up to date. PopulateAsync shows the list
 * once, and Update shows it again when the store's version or the server's second is another.
 * ShowMessages gathers the messages of groupList, sorts them and hands them to the rows, which
 * RefreshColours goes over later. newMessages remembers what was unseen when it was first shown,
 * so a row keeps its mark after MarkAsSeen, until Shutdown.
 */
#include "frontend/social/inbox/XUIPanelSocialFoldout_Inbox.h"

#include "engine/World.h"
#include "flow/menus/MenuController.h"
#include "frontend/social/Inbox.h"
#include "frontend/social/foldout/MenuOverlay_SocialFoldout.h"
#include "frontend/social/inbox/XUIPanelInboxItem.h"
#include "frontend/social/news/LockedModes.h"
#include "server/ServerClock.h"
#include "ui/framework/lookup/UIPrefabContainer.h"
#include "ui/framework/panels/UIPanel.h"
#include "ui/render/UIColourContainers.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/Colours.h"
#include "ui/text/TextManager.h"

using Group = MetaMessage::InBoxGroup;

namespace
{

const SocialTab tab(SocialPage::Inbox,
                    {.title = "TX_INBOX_Messages_TabTitle", .sprite = "Inbox", .count = [] {
                         // The manager is asked when somebody wants the count, not while this
                         // constant is built at the start. 2 unseen in Default and 1 in Rewards
                         // give an alert of 3.
                         const InboxManager& inbox = *InboxManager::Instance();
                         return UINotifyCounts{.alert = inbox.GetUnseenCount(Group::Default) + inbox.GetUnseenCount(Group::Rewards)};
                     }});

struct ShownMessage {
    const MetaMessage* message;
    MessageLook look;
};

} // namespace

Task<> XUIPanelSocialFoldout_Inbox::PopulateAsync()
{
    ShowMessages();
    RefreshColours();
    co_return;
}

/// What has come since the last look appears beside what is there.
void XUIPanelSocialFoldout_Inbox::OnGainFocus()
{
    MarkAsSeen();
    World::StartTask(InboxManager::Instance()->Refresh());
}

void XUIPanelSocialFoldout_Inbox::Update()
{
    // Rows have a time and a countdown, so the same version still needs new texts once a second.
    const std::int64_t second = UnixTimeSeconds(ServerClock::GetServerTime());
    if (shownVersion == inboxStore->GetVersion() && shownSecond == second)
        return;
    // This comes before MarkAsSeen because it asks IsUnseen: the other way round, a message that
    // has just come could miss its mark as new.
    ShowMessages();
    MarkAsSeen();
}

void XUIPanelSocialFoldout_Inbox::MarkAsSeen() const
{
    for (const Group group : groupList)
        InboxManager::Instance()->MarkAsSeen(group);
}

void XUIPanelSocialFoldout_Inbox::ShowMessages()
{
    shownVersion = inboxStore->GetVersion();
    shownSecond = UnixTimeSeconds(ServerClock::GetServerTime());
    const InboxManager& inbox = *InboxManager::Instance();
    std::vector<ShownMessage> shown;
    for (const Group group : groupList)
        for (const MetaMessage& message : inbox.GetMessages(group)) {
            std::optional<MessageLook> look = IsShown(message) ? MessageLook::Of(message) : std::nullopt;
            if (!look)
                continue;
            shown.push_back({&message, std::move(*look)});
            // The list is built again and again, so the count keeps an ID from being noted twice.
            if (inbox.IsUnseen(message) && std::ranges::count(newMessages, message.internalID) == 0)
                newMessages.push_back(message.internalID);
        }
    // Newest first. With equal times the order of groupList stays: Default before Rewards.
    std::ranges::stable_sort(shown, std::ranges::greater(), [](const ShownMessage& each) { return each.message->timeStamp; });

    rows.Show<XUIPanelInboxItem>(
        shown, *uiStackPanelMessages, *MenuController::uiPrefabs()->prefabInboxItem,
        [](const ShownMessage& each) { return each.message->internalID.Text(); },
        [this](XUIPanelInboxItem& row, const ShownMessage& each) {
            row.onFollowLink = Bind<&XUIPanelSocialFoldout_Inbox::FollowLink>(this);
            row.Populate(*each.message, each.look, std::ranges::count(newMessages, each.message->internalID) > 0);
        });
    uiTextBlockEmpty->SetVisibility(shown.empty() ? UIElement::VisibilityType::Visible : UIElement::VisibilityType::Collapsed);
}

void XUIPanelSocialFoldout_Inbox::FollowLink(const MetaMessage& message, UIControl& button)
{
    // If the target is locked, the fold-out stays open. Otherwise it makes room for where the link
    // leads.
    links.Init(TextManager::Msg(message.Text(3)), &button, Bind([](LinkResponse response) {
                   if (!TellIfLocked(response))
                       MenuOverlay_SocialFoldout::HideChatWindow();
               }));
}

void XUIPanelSocialFoldout_Inbox::RefreshColours()
{
    for (std::size_t i = 0; i < rows.GetCount(); ++i)
        rows.GetRow<XUIPanelInboxItem>(i).RefreshColours();
    if (const UIColourContainerChat* scheme = GetChatColourScheme())
        uiTextBlockEmpty->SetFontColour(scheme->colourWindowText);
}

void XUIPanelSocialFoldout_Inbox::Shutdown()
{
    newMessages.clear();
    // Back to the value from before the first filling, so the old list isn't taken for a current
    // one.
    shownVersion = -1;
    links.OnLeaveUI();
}

#include "frontend/social/inbox/XUIPanelSocialFoldout_Inbox.described.h"

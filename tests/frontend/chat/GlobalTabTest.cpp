/*
 * Checks that the tab of the global chat follows the kind of room in the tuning, and that its
 * count follows the inbox. Neither test needs the program or a server, just an emptied world, the
 * constants and the inbox store.
 */
#include <gtest/gtest.h>

#include "engine/World.h"
#include "frontend/social/foldout/SocialTab.h"
#include "player/InboxStore.h"
#include "server/ServerClock.h"
#include "tuning/MetaConsts.h"

namespace
{

TEST(GlobalTabTest, BelongsToTheRoomThatThereIs)
{
    World::Reset();
    MetaConsts& consts = *MetaConstsManager::metaConsts;
    const auto getTitle = [&](std::int32_t room) {
        consts.chatGlobalRoomType = room;
        // Looked up anew for each value, since there may be no tab at all and Find then returns
        // null. That is so for 0 and for the unknown 3.
        const SocialTab* tab = SocialTab::Find(SocialPage::Global);
        return std::string(tab ? tab->GetSetup().title : "none");
    };
    EXPECT_EQ(getTitle(0), "none");
    EXPECT_EQ(getTitle(1), "TX_CHAT_Global_TabTitle_v2");
    EXPECT_EQ(getTitle(2), "TX_CHAT_Recruit_TabTitle");
    EXPECT_EQ(getTitle(3), "none");
}

TEST(GlobalTabTest, TellsThatTheGameHasSomethingToSayThere)
{
    World::Reset();
    MetaConsts& consts = *MetaConstsManager::metaConsts;
    consts.chatGlobalRoomType = 1;
    consts.inboxUnreadMessageLifetime = 7;
    const SocialTab& tab = *SocialTab::Find(SocialPage::Global);
    EXPECT_EQ(tab.Count().GetTotal(), 0);
    // The flag puts the notice into the chat's group of the inbox. No chat room is involved, so
    // the alert has to come from the store.
    inboxStore->AddMessage({.internalID = MetaID("notice"),
                            .timeStamp = ServerTime(ServerClock::GetServerTime()),
                            .msgType = MetaMessageType::MsgTypeNewText,
                            .flags = static_cast<std::int32_t>(MetaMessage::InBoxGroup::Chat)});
    EXPECT_EQ(tab.Count().alertState, 1);
    // Draining empties the group, and the count has to follow without being told.
    inboxStore->DrainMessages(MetaMessage::InBoxGroup::Chat);
    EXPECT_EQ(tab.Count().GetTotal(), 0) << "He has looked.";
}

} // namespace

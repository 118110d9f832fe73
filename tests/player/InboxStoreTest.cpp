/*
 * Checks the store of inbox messages: each one is in a single group, and a complete fetch decides
 * which of them remain. Messages are added one by one, and EndFetch then drops what the fetch
 * didn't bring.
 */
#include "player/InboxStore.h"

#include <gtest/gtest.h>

namespace
{

using Group = MetaMessage::InBoxGroup;

// The flags carry the number of the group, and the text becomes the message's first string.
MetaMessage Make(const char* id, int group, const char* text = "")
{
    return {.internalID = MetaID(id), .strs = {{text}}, .flags = group};
}

std::string List(const InboxStore& store, Group group)
{
    std::string list;
    for (const MetaMessage& message : store.GetMessages(group))
        list += message.internalID.Text() + message.Text(0) + " ";
    return list;
}

} // namespace

TEST(InboxStoreTest, AMessageIsInOnePlace)
{
    InboxStore store;
    for (const char* id : {"a", "b", "c"})
        store.AddMessage(Make(id, 0));
    // The same ID in the same group replaces the message and keeps its place between "a" and "c".
    store.AddMessage(Make("b", 0, "!"));
    EXPECT_EQ(List(store, Group::Default), "a b! c ");
    store.AddMessage(Make("b", 2));
    EXPECT_EQ(List(store, Group::Default), "a c ") << "It has moved.";
    EXPECT_EQ(List(store, Group::News), "b ");
    // No group has the number 9. The message goes to the default group, and asking for group 9
    // itself gives nothing.
    store.AddMessage(Make("d", 9));
    EXPECT_EQ(List(store, Group::Default), "a c d ");
    EXPECT_EQ(List(store, static_cast<Group>(9)), "");
    store.RemoveMessage(MetaID("b"));
    EXPECT_EQ(List(store, Group::News), "");
}

TEST(InboxStoreTest, AFetchTellsWhatIsGone)
{
    const DateTime now{std::chrono::hours(500'000)};
    InboxStore store;
    // Only EndFetch removes what is missing, so all messages of a fetch have to be added before
    // it.
    const auto fetch = [&](std::initializer_list<MetaMessage> messages) {
        for (const MetaMessage& message : messages)
            store.AddMessage(message);
        store.EndFetch();
    };
    MetaMessage old = Make("old", 0);
    // A message that expires exactly now is no longer valid, so "a" and "talk" make two.
    old.expireDate = ServerTime(now);
    fetch({Make("a", 0), Make("talk", 3), old});
    EXPECT_EQ(store.CountValid(now), 2);
    // Draining hands a chat message out only once. It still counts as held, or the next fetch
    // would make it look new.
    EXPECT_EQ(store.DrainMessages(Group::Chat).size(), 1U);
    EXPECT_EQ(store.CountValid(now), 2) << "The server still has it.";
    fetch({Make("b", 0), Make("talk", 3)});
    EXPECT_EQ(List(store, Group::Default), "b ");
    EXPECT_TRUE(store.DrainMessages(Group::Chat).empty()) << "It was there before.";
    // "talk" is missing this time and is forgotten, so only "b" counts.
    fetch({Make("b", 0)});
    EXPECT_EQ(store.CountValid(now), 1);
}

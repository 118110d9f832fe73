/*
 * Sends made-up match data through JSON and back and checks what survives, then feeds broken texts
 * to the readers. A player's data travels in three separate parts, which the search result holds
 * as text and the profile offers again as typed values. Some values lose precision on the way, so
 * the expected results differ from the input in places. Unsound input must give no value at all,
 * rather than a half-filled one.
 */
#include "engine/Json.h"
#include "engine/World.h"
#include "player/ProfileManager.h"
#include "pvp/lobby/MetaPvP.h"

TEST(MatchClientData, ComesBackAsItWasSent)
{
    World::Reset();
    PVPClientData player{
        .assetIDs = {"head", "skPropMedal1"}, .name = {"Zoë"}, .buffs = {.decoyTime = 10}, .weaponID = "rifle", .health = 5};
    // 17 is 16 + 1, so its lowest four bits leave 1, the number expected in the replica key below.
    player.SetBotID(17); // Four bits are sent.
    PVPClientData2 scope;
    scope.AddScopeOver(1, 2, {0.126f, -1, 3});
    // The odd 123 milliseconds show that the time isn't cut to whole seconds.
    const DateTime ready(std::chrono::milliseconds(1'700'000'000'123));
    scope.AddMatchSync(ready);
    PVPClientData3 taunts = PVPClientData3::Make();
    taunts.AddTaunts({{7, 1, ready}});

    MetaPvPSearch search;
    search.profiles = {{.data = player.ToJson(), .data2 = scope.ToJson(), .data3 = taunts.ToJson()}, {}};
    search = FromJson<MetaPvPSearch>(ToJson(search));
    const MetaPvPProfile& profile = search.profiles[0];
    EXPECT_EQ(profile.ClientName(), "Zoë");
    EXPECT_EQ(profile.ReplicaKey(), (ReplicaKey{MetaID(), 1}));
    EXPECT_TRUE(profile.ClientHasMedals());
    // No bullet skin was set above, so the default must come back.
    EXPECT_EQ(profile.ClientBulletSkinIDWithDefault(), "bltskinDefault");
    EXPECT_EQ(profile.Buffs().decoyTime, 10);
    EXPECT_EQ(profile.MatchSyncTime(), ready);
    ASSERT_TRUE(profile.clientData2 && profile.clientData3);
    // 0.126 returns as 0.13, so offsets are kept to hundredths.
    EXPECT_EQ(profile.clientData2->FindScopeOver(1, 2), (Vector3{0.13f, -1, 3}));
    EXPECT_FALSE(profile.clientData2->FindScopeOver(1, 3));
    EXPECT_EQ(profile.clientData3->GetTaunts().at(0).id, 7);
    EXPECT_EQ(PvPShotData::Unpack(PvPShotData{1, 2, 250}.Pack()).damage, 250);
}

TEST(MatchClientData, WhatIsNotSoundCountsAsNone)
{
    // The cases cover text that isn't a JSON object, lists of unequal length, an index of 2 or -1
    // where 2 is passed to Read, a number too large for a float, and times that are no number, too
    // large or negative.
    for (const char* text :
         {"", "[]", "{", R"({"si":[1],"sr":[],"sx":[1],"sy":[1],"sz":[1]})", R"({"si":[2],"sr":[1],"sx":[1],"sy":[1],"sz":[1]})",
          R"({"si":[-1],"sr":[1],"sx":[1],"sy":[1],"sz":[1]})", R"({"si":[1],"sr":[1],"sx":[1e99],"sy":[1],"sz":[1]})", R"({"st":"soon"})",
          R"({"st":"9223372036854775807"})", R"({"st":"-1"})"})
        EXPECT_FALSE(PVPClientData2::Read(text, 2)) << text;
    for (const char* text : {R"({"i":[1],"r":[1],"t":[]})", R"({"i":[1],"r":[2],"t":[5]})",
                             R"({"i":[1],"r":[1],"t":[9223372036854775807]})", R"({"f":[0],"p":[1],"a":[1],"b":[]})"})
        EXPECT_FALSE(PVPClientData3::Read(text, 2)) << text;
    for (const char* text : {R"({"b":{"d":-1}})", R"({"h":-5})"})
        EXPECT_FALSE(PVPClientData::Read(text)) << text;
    // An empty object is sound: leaving fields out is allowed, and only wrong contents are
    // refused.
    EXPECT_TRUE(PVPClientData2::Read("{}", 2));
    EXPECT_EQ(PVPClientData::Read(R"({"n":"no Base85 ~~"})").value().name.text, "") << "A name costs only itself.";
}

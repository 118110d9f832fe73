/*
 * Drives the analytics hub as a logged-in player and compares what it hands to its client with
 * exact names and JSON text, using a recorder in the client's place. The fixture boots the player
 * and begins the session, then each test calls the hub and reads the recorder. Some calls send an
 * event at once; others only add to counters, taunts or the mission table, which stay in shared
 * state until a later call tells them, so the order of calls within a test matters. Sampling rates
 * take effect through InitSamplingRates, which has to follow each change to their list.
 */
#include "analytics/AnalyticsDataManager.h"
#include "cards/CardDefinitionManager.h"
#include "cards/kinds/CommodityCardDefinition.h"
#include "core/FlowAnalytics.h"
#include "player/ProfileManager.h"
#include "player/ServerBoot.h"
#include "server/ServerErrors.h"
#include "tests/support/AnalyticsRecorder.h"
#include "tests/support/StandInTest.h"
#include "tuning/MetaConsts.h"

namespace
{

using Hub = AnalyticsDataManager;

/// A player whose session has begun.
class EventsTest : public StandInTest
{
protected:
    // The recorder goes in first, so that nothing the session sends at its beginning can miss it.
    // The boot has to end before OnProfileReady begins the session.
    EventsTest()
    {
        recorder = AnalyticsRecorder::Install();
        MetaConstsManager::isLoaded = true;
        Await(World::StartTask(ServerBoot::BootServer({})));
        Await(World::StartTask(hub.OnProfileReady(0)));
        // RewardsAreToldByTheirKind passes these two ids as commodities; the perks that it passes
        // are in no catalogue.
        CardCatalogue catalogue;
        for (const char* id : {"commodityCash", "commodityHard"}) {
            CommodityCardDefinition definition;
            definition.friendlyID = id;
            catalogue.Add(definition);
        }
        CardDefinitionManager::SetCatalogue(std::move(catalogue));
        // AnalyticsBenchmark uses Onboarding as the event that is sampled out, so here it is set
        // to 100 for its case below to arrive. The list has to be filled before InitSamplingRates
        // runs.
        MetaConstsManager::metaConsts->analyticsEventSampling = {"Onboarding:100:*"};
        SessionData::InitSamplingRates();
    }

    /// The last event without its sampling rate.
    std::string Last() const
    {
        // Calling back() on an empty container is undefined, and a test may ask before anything
        // was sent.
        if (recorder->events.empty())
            return "";
        // This is a copy, so erasing the rate leaves the recorder's own event whole for a later
        // Find.
        auto [name, event] = recorder->events.back();
        event.erase("sampling_rate");
        return name + " " + JsonValue(event).ToText();
    }

    // Bound before the constructor's body runs, which already calls it; the recorder stays null
    // until that body installs it.
    Hub& hub = *Hub::Instance();
    std::shared_ptr<AnalyticsRecorder> recorder;
};

} // namespace

/// Our reports read these names and values.
TEST_F(EventsTest, TellWhatOurReportsExpect)
{
    // One reward table is told in two parts: cash stays in reward_dic, while the weapons become
    // pairs in reward, in the order of their names, so weaponA comes first though it was given
    // last. A count of 0 is kept.
    const Hub::ReceivedItem item{.reward = EventTable{{"weaponB", 1}, {"cash", 5}, {"weaponA", 0}}, .reason = "r", .context = "c"};
    const std::string received =
        R"("reward_dic":{"cash":5},"reward":[["weaponA",0],["weaponB",1]],"ad_boosted":false,"reason":"r","context":"c")";
    // Each call is paired with the whole event it has to send, so a renamed, missing or reordered
    // field fails. Many fields that a call leaves unset are still told, as zero or empty text.
    // Times are shortened: 1.2345 becomes 1.234, and 1.125, which binary holds exactly, becomes
    // 1.12 and not 1.13. LogTutorialStarted sends tutorial_complete as well, so only the step's
    // name tells a start from an end.
    const std::pair<std::function<void()>, std::string> cases[] = {
        {[&] {
             // The currency's name makes the key, so gold becomes gold_used. The third part of the
             // offer's id is told again as offer_amount: "o;k;7" gives 7, while "o;k" in a later
             // case gives 0. The id itself is sent uncut.
             hub.LogCurrencySpent(
                 {.purchase = "perkUpgrade", .currencyUsed = {{"gold", 5}}, .goldBoost = 0.5f, .itemRank = 2, .offerId = "o;k;7"});
         },
         R"(currency_spent {"purchase":"perkUpgrade","gold_used":5,"quantity_purchased":0,"context":"","weapon_id":"","part_id":"","perk_id":"",)"
         R"("gear_id":"","time_upgrade":0,"time_skipped":0,"perk_points":0,"gold_slot":0,"gold_level":0,"gold_boost":0.5,"item_rank":2,)"
         R"("item_level":0,"offer_id":"o;k;7","offer_amount":7})"},
        {[&] { hub.LogStoreInteraction({.timeSpent = 1.2345, .outcome = {"no_purchase"}, .storeType = "s"}); },
         R"(store_interaction {"context":"","time_spent":1.234,"outcome":["no_purchase"],"store_type":"s"})"},
        {[&] { hub.LogTopStripTap("chest"); }, R"(top_strip_tap {"type":"chest"})"},
        {[&] { hub.LogOfferShow({.offerType = "t", .offerId = "o;k"}); },
         R"(offer_shown {"offer_type":"t","offer_id":"o;k","offer_amount":0,"context":""})"},
        {[&] { hub.LogOfferPopup({.offerType = "t", .outcome = "x", .reward = EventTable()}); },
         R"(offer_popup {"offer_type":"t","offer_id":"","offer_amount":0,"outcome":"x","reward_dic":{},"reward":[],"context":""})"},
        {[&] { hub.LogOfferDeclined("t", "x"); }, R"(offer_denied {"offer_type":"t","outcome":"x"})"},
        {[&] { hub.LogReceiveItem(item); }, "receive_item {" + received + "}"},
        {[&] { hub.LogReceiveItemDailyReward(item, 3, 40); }, "receive_item {" + received + R"(,"index":3,"time_after":40})"},
        {[&] { hub.LogReceiveItemStarBar(item, 1, 2); }, "receive_item {" + received + R"(,"region":1,"index":2})"},
        {[&] { hub.LogReceiveItemRaidBoss({.raidCode = "b", .level = 2, .visible = true, .location = RaidBossDiscoveryLocation::pvp}); },
         R"(receive_item {"reward_dic":{"raiddiscovery":3,"raidvisibility":1,"raidlevel":2,"raidslot":0,"raidtime":0},)"
         R"("reward":[["raidcode","b"]],"context":""})"},
        {[&] { hub.LogReceiveItemPvp({.currencyUsed = {{"cash", 1}}, .timeSkipped = 9}); },
         R"(receive_item_pvp {"context":"","time_skipped":9,"cash_used":1})"},
        {[&] { hub.LogSupplyDrop({.supplyType = "epic", .supplyQueued = 2, .timeAfter = 1.5f, .supplyNumber = 3}); },
         R"(supply_drop {"supply_number":3,"supply_type":"epic","supply_queued":2,"time_after":1.5,"context":""})"},
        {[&] { hub.LogOutOfResource({.resourceType = "r", .outcome = "shop", .needed = 2, .had = 1}); },
         R"(out_of_resource {"resource_type":"r","outcome":"shop","resource_needed":2.0,"resource_had":1.0,"context":""})"},
        {[&] { hub.LogOutOfEnergy({.energyType = "e", .outcome = {"a"}, .needed = 2}); },
         R"(out_of_energy {"energy_type":"e","energy_needed":2.0,"energy_had":0.0,"outcome":["a"],"context":""})"},
        {[&] { hub.LogCantAffordUpgrade("u", 5); }, R"(cant_afford_upgrade {"upgrade_id":"u","cash_shortfall":5})"},
        {[&] { hub.LogCantAffordOutcome("shop"); }, R"(cant_afford_outcome {"outcome":"shop"})"},
        {[&] { hub.LogMissionStart(EventTable{{"mission_type", "rifle"}}); }, R"(mission_start_single {"mission_type":"rifle"})"},
        {[&] { hub.LogTutorialComplete("s"); }, R"(tutorial_complete {"step_name":"s"})"},
        {[&] { hub.LogTutorialStarted("start_s"); }, R"(tutorial_complete {"step_name":"start_s"})"},
        {[&] { hub.LogOnboarding("pulse", "a", "map"); }, R"(onboarding {"type":"pulse","action":"a","stage":"map","context":""})"},
        {[&] { hub.LogPVPMatchMaking("1v1", "cancel", 3); }, R"(pvp_match_making {"type":"1v1","info":"cancel","time_taken":3})"},
        {[&] { hub.LogChallengeRewardMet({.pointsThreshold = 1, .reward = "a", .rewardVip = "b", .season = "c"}); },
         R"(challenge_reward_met {"points_threshold":1,"reward":"a","reward_VIP":"b","season":"c"})"},
        {[&] { hub.LogChallengeComplete({"a", "b", 1, 2, 3, 4, 5}); },
         R"(challenge_complete {"challenge_set":"a","challenge":"b","challenge_points_received":1,"total_challenge_points":2,"trigger_value":3,)"
         R"("day_of_season":4,"time_elapsed":5})"},
        {[&] { hub.LogShowRegionDownloadUI("r"); }, R"(show_region_download_ui {"region_id":"r"})"},
        {[&] { hub.LogShowNewRegionUnlocked("r"); }, R"(show_new_region_unlocked {"region_id":"r"})"},
        {[&] { hub.LogRegionDownloadFailed("r", "e"); }, R"(region_download_failed {"region_id":"r","exception":"e"})"},
        {[&] { hub.LogRegionDownloadSuccess("r"); }, R"(region_download_success {"region_id":"r"})"},
        {[&] { hub.LogPinTouchAfterRegionDownload("r", "pvp"); }, R"(region_download_pin_touch {"region_id":"r","mission_type":"pvp"})"},
        {[&] { hub.LogDlcEvent({.state = "end2", .message = "p", .nonPatch = true, .time = 2}); },
         R"(zub_dlc_event {"state":"end2","msg":"p","non_patch":true,"time":2.0,"extra":""})"},
        {[&] { hub.LogFirstLaunch(true); }, "first_launch {}"},
        {[&] { hub.LogPlatformSignUp("Post Boot"); }, R"(platform_sign_up {"context":"Post Boot"})"},
        {[&] { hub.LogDeviceLinked("d"); }, R"(device_linked {"context":"d"})"},
        {[&] { hub.LogPreDeviceLinked(); }, "pre_device_linked {}"},
        {[&] { Hub::LogBlockedDevice(); }, "zub_blocked_device {}"},
        {[&] { Hub::LogBlockedProfile("id"); }, "zub_blocked_profile {}"},
        {[&] { hub.LogAdEvent("z"); }, R"(ad_event {"zoneId":"z"})"},
        {[&] { hub.LogSocialEvent({.eventType = "friendLinkCreate", .giftSent = "l"}); },
         R"(social_event {"event_type":"friendLinkCreate","sender_fb_id":"","gift_sent":"l"})"},
        {[&] { hub.LogClanChange({.oldClanId = "a", .action = "leave", .membershipDuration = 5}); },
         R"(clan_change {"clan_id_old":"a","clan_id_new":"","action":"leave","action_user_id":"","membership_duration":5})"},
        {[&] { hub.LogGdprPopupShown(); }, "gdpr_popup_shown {}"},
        {[&] { hub.LogGdprPopupAccepted(2, 1.125); }, R"(gdpr_popup_accepted {"terms_of_service_opened":2,"time_taken":1.12})"},
        {[&] { hub.LogRateGame("good", "c"); }, R"(rate_game {"outcome":"good","context":"c"})"},
        {[&] { hub.LogFeedbackEvent("m"); }, R"(zub_feedback_event {"msg":"m"})"},
    };
    // A call that sends nothing leaves the event of the case before it in Last(), whose text is
    // different, so silence fails too.
    for (const auto& [report, expected] : cases) {
        report();
        EXPECT_EQ(Last(), expected);
    }
    // Reads what the LogBlockedProfile case left behind; a later case that sets another user id
    // would break this.
    EXPECT_EQ(recorder->userIds.back(), "id") << "A blocked player is known by his id.";
}

// BuildRewardTable reads entries of the form "id:amount" and adds up those with the same id.
TEST_F(EventsTest, RewardsAreToldByTheirKind)
{
    // Cash is 100 + 50 = 150. A perk without an amount starts at 0, as perkB does, but adds 1 to
    // one that is already there, so perkA is 2 + 1 = 3. A commodity without an amount adds no
    // entry, so the last table is empty. The order counts as well, as texts are compared: cash
    // comes after the perks though it was given first.
    const std::pair<std::vector<std::string>, std::string> cases[] = {
        {{"commodityCash:100", "perkA:2", "commodityCash:50", "perkA", "perkB", "commodityHard"}, R"({"perkA":3,"perkB":0,"cash":150})"},
        {{"commodityHard:1"}, R"({"gold":1})"},
        {{"commodityHard"}, "{}"},
    };
    for (const auto& [rewards, table] : cases)
        EXPECT_EQ(JsonValue(Hub::BuildRewardTable(rewards).value()).ToText(), table);
    // No rewards give no table at all, unlike a list whose entries come to nothing, which gives an
    // empty one.
    EXPECT_FALSE(Hub::BuildRewardTable({}));
    EXPECT_FALSE(Hub::BuildRewardLevelTable({}));
}

// missionCompleteDic is static and filled by others before the completion is logged, so whatever
// stayed in it would turn up in the next mission's event.
TEST_F(EventsTest, AMissionTellsItsTimeAndLeavesNothingToTheNext)
{
    // An empty table sends no start event.
    hub.LogMissionStart({});
    EXPECT_EQ(recorder->Find("mission_start_single"), nullptr);
    // The one frame of 3 seconds passes while the world is paused, so it has to count as
    // background time and not as playing time.
    World::SetPaused(true);
    World::Frame(3);
    World::SetPaused(false);
    (*Hub::missionCompleteDic)["win"] = true;
    // Adds the times to what the table holds, sends it and empties it: one pause gives bg_c 1 and
    // bg_t 3.0, and time_d stays 0.0, as no unpaused frame ran since the start.
    hub.LogMissionCompletePvp();
    const EventTable event = *recorder->Find("mission_complete_pvp");
    EXPECT_EQ(*event.TryGet("win"), JsonValue(true));
    EXPECT_EQ(*event.TryGet("bg_c"), JsonValue(1));
    EXPECT_EQ(*event.TryGet("bg_t"), JsonValue(3.0));
    EXPECT_EQ(*event.TryGet("time_d"), JsonValue(0.0));
    EXPECT_TRUE(Hub::missionCompleteDic->empty());

    // Replaces the fixture's list, so that this event is never sent.
    MetaConstsManager::metaConsts->analyticsEventSampling = {"MissionCompleteSingle:0:*"};
    SessionData::InitSamplingRates();
    (*Hub::missionCompleteDic)["win"] = true;
    // The table has to be emptied even when sampling drops the event, or "win" would leak into the
    // next mission.
    hub.LogMissionCompleteSingle();
    EXPECT_EQ(recorder->Find("mission_complete_single"), nullptr);
    EXPECT_TRUE(Hub::missionCompleteDic->empty());
}

// Game flow events may be logged before there is a session; they are held back and keep their
// order.
TEST_F(EventsTest, WhatCameBeforeTheSessionIsToldLater)
{
    // Puts the hub back to where it has no session, which the fixture had begun.
    hub.OnScheduleRestart({});
    for (const char* data : {"a", "b"})
        hub.LogGameFlow({.type = "boot", .data = data, .time = "00:01:00"});
    EXPECT_EQ(recorder->Find("zub_game_flow"), nullptr);
    Await(World::StartTask(hub.OnProfileReady(0)));
    hub.LogGameFlow({.type = "menu", .data = "c", .time = "00:02:00", .period = "00:01:00"});
    // Reads event_data from each recorded event, so no other kind of event may be sent in this
    // test. The sign shows got_profile as it was when the event was logged: a and b keep "-"
    // though they go out once the profile is there.
    std::string told;
    for (const auto& [name, event] : recorder->events)
        told += event.TryGet("event_data")->As<std::string>() + (event.TryGet("got_profile")->As<bool>() ? "+ " : "- ");
    EXPECT_EQ(told, "a- b- c+ ");
    EXPECT_EQ(
        Last(),
        R"(zub_game_flow {"event_type":"menu","event_data":"c","event_time":"00:02:00","event_period":"00:01:00","got_profile":true})");
}

// These calls add to the session's counters, which are told together in session_account when the
// profile changes.
TEST_F(EventsTest, TheSessionCountsTheRest)
{
    // Each direction is counted apart: map to armory twice, armory to map once.
    for (const auto& [from, to] : {std::pair{"map", "armory"}, {"armory", "map"}, {"map", "armory"}})
        hub.LogModeChange(from, to);
    // An ad without a network's name isn't counted, so ads_seen holds "net" alone.
    hub.LogAdSeen("net");
    hub.LogAdSeen("");
    // The flag of the latest opening decides where a click is counted: "a" goes to
    // newsfeed_clicked_auto and "b" to newsfeed_clicked. Of the two openings, newsfeed_opened
    // counts one.
    hub.LogNewsFeed_Opened(true);
    hub.LogNewsFeed_Clicked("a");
    hub.LogNewsFeed_Opened(false);
    hub.LogNewsFeed_Clicked("b");
    // No ad was watched yet, so the count is 0; after LogAdWatchedEvent the next return tells 1
    // and that ad's context.
    hub.LogAdReturnedEvent("none");
    EXPECT_EQ(*recorder->Find("ad_returned")->TryGet("count"), JsonValue(0));
    hub.LogAdWatchedEvent(true, "shop");
    hub.LogAdReturnedEvent("seen");
    EXPECT_EQ(*recorder->Find("ad_returned")->TryGet("context"), JsonValue("shop"));
    // Find has to give the latest event of a name here, as the earlier ad_returned had a count of
    // 0.
    EXPECT_EQ(*recorder->Find("ad_returned")->TryGet("count"), JsonValue(1));
    // Without a taunt no event is sent, not even an empty one.
    hub.LogPVPTaunts();
    EXPECT_EQ(recorder->Find("pvp_taunts"), nullptr);
    hub.TrackTaunt("ha");
    hub.TrackTaunt("ha");
    hub.LogPVPTaunts();
    EXPECT_EQ(Last(), R"(pvp_taunts {"data":{"ha":2}})");
    hub.TrackTaunt("ho");
    hub.LogPVPTaunts();
    EXPECT_EQ(Last(), R"(pvp_taunts {"data":{"ho":1}})") << "Each is told once.";

    // Ends the count and sends the session's summary, so it has to come after all that is to be
    // counted.
    hub.OnProfileChanging();
    const EventTable session = *recorder->Find("session_account");
    // Some counters are told as pairs in the order of their names, others as a table, and a report
    // has to read each in its own form.
    const std::pair<const char*, const char*> expected[] = {{"mode_changes", R"([["armory_map",1],["map_armory",2]])"},
                                                            {"ads_seen", R"({"net":1})"},
                                                            {"newsfeed_opened", "1"},
                                                            {"newsfeed_clicked_auto", R"([["a",1]])"},
                                                            {"newsfeed_clicked", R"([["b",1]])"}};
    for (const auto& [key, value] : expected)
        EXPECT_EQ(session.TryGet(key)->ToText(), value) << key;
}

// The static setters may be called at any moment; UpdateGlobalProps gathers their values, and
// those of the profile, into the session's user.
TEST_F(EventsTest, PropertiesFollowThePlayer)
{
    // Gathers first and then returns a copy, so each check sees what was set just before it and a
    // later read can't change an earlier result.
    const auto read = [&] {
        hub.Session().UpdateGlobalProps();
        return hub.Session().user;
    };
    // This flag alone names nothing. The second value keeps it and adds two more bits, which gives
    // the whole list, in the order of the names and with commas but no spaces.
    Hub::UpdateNotifyFlags(0x2000'0000, "token");
    EXPECT_EQ(read().notifAllowed, "");
    Hub::UpdateNotifyFlags(0x6100'0000, "token");
    EXPECT_EQ(read().notifAllowed, "AdHocAlerts,ClanAlerts,ComebackAlerts,CraftingAlerts,EnergyAlerts,FriendAlerts,OfferAlerts,Opted Out,"
                                   "PMAlerts,QuietTime,RewardAlerts");
    Hub::SetLastTutorial("start_a");
    Hub::MemWarnsUpdate(5);
    const UserProperties user = read();
    EXPECT_EQ(user.pushId, "token");
    EXPECT_EQ(user.lastTutorialStep, "start_a");
    EXPECT_EQ(user.memWarnsSize, 5);
    EXPECT_EQ(user.currentCash, ProfileManager::Instance()->Cash());
    EXPECT_EQ(user.userName, ProfileManager::Instance()->GetPlayerName());
    EXPECT_EQ(user.goldSpent, user.goldReceived - user.currentGold);
    EXPECT_EQ(user.daysSinceFirstGame, 0);
}

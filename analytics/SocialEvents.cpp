/*
 * Reports advertisements, news, friends, cartels and questions to the player, in two ways. Some
 * methods hand SendEvent a function that fills the table of a single event. Others only raise
 * counts or append lists in sessionData, which LogSessionAccount sends together. Advertisement and
 * xpromo counts force a save of the session after each change, while those for news, inbox and
 * ticker don't.
 */
#include "analytics/AnalyticsDataManager.h"
#include "analytics/ZubAdjustManager.h"
#include "analytics/ZubFirebaseManager.h"
#include "engine/NumberText.h"

// ---- Advertisements

void AnalyticsDataManager::LogAdEvent(const std::string& zoneId)
{
    // The function refers to the caller's arguments, so it must run before this call returns and
    // not be kept for later.
    SendEvent(EventIndexes::AdEvent, "ad_event", [&](EventTable& event) { event["zoneId"] = zoneId; });
}

void AnalyticsDataManager::LogAdWatchedEvent(bool didStart, const std::string& context)
{
    // Set outside the function, so LogAdReturnedEvent finds it even if this event isn't filled.
    adContext = context;
    SendEvent(EventIndexes::AdWatched, "ad_watched", [&](EventTable& event) {
        event["did_start"] = didStart;
        event["context"] = adContext;
        // Raised inside the function, so adCount moves only when the event is really filled.
        event["count"] = ++adCount;
        event["session_time"] = sessionData->user.sessionTime;
        event["in_app_time"] = sessionData->user.inAppTime;
    });
}

void AnalyticsDataManager::LogAdReturnedEvent(const std::string& outcome)
{
    SendEvent(EventIndexes::AdReturned, "ad_returned", [&](EventTable& event) {
        event["outcome"] = outcome;
        // Context and count come from the last LogAdWatchedEvent, which must be called first. The
        // count isn't raised here, so both events of one advertisement can bear the same number.
        event["context"] = adContext;
        event["count"] = adCount;
        event["session_time"] = sessionData->user.sessionTime;
        event["in_app_time"] = sessionData->user.inAppTime;
    });
}

void AnalyticsDataManager::Count(TypeCounter& counter, std::string_view id)
{
    counter.Add(id);
    // Saved after the change, so that a session cut off later can still tell of it. An empty id
    // adds nothing, but the save is asked for all the same.
    ForceSessionSave();
}

void AnalyticsDataManager::LogAdRequested(std::string_view network)
{
    Count(sessionData->adsRequested2, network);
}

void AnalyticsDataManager::LogAdStarted(std::string_view network)
{
    Count(sessionData->adsStarted2, network);
}

void AnalyticsDataManager::LogAdSeen(std::string_view network)
{
    Count(sessionData->adsSeen2, network);
}

void AnalyticsDataManager::LogAdClicked(std::string_view network)
{
    Count(sessionData->adsClicked2, network);
}

void AnalyticsDataManager::LogAdUnfilled(std::string_view network)
{
    Count(sessionData->adsUnfilled2, network);
}

void AnalyticsDataManager::LogAdSeenWhy(std::string_view zone)
{
    Count(sessionData->adsSeenWhy2, zone);
}

void AnalyticsDataManager::LogXpromoMap(const std::vector<std::string>& shown)
{
    if (!SafeToLog())
        return;
    // Each showing adds a whole list, so the event carries a list of lists in the order of the
    // calls.
    sessionData->xpromoMap2.push_back(shown);
    ForceSessionSave();
}

void AnalyticsDataManager::LogXpromoPopup(const std::vector<std::string>& shown)
{
    if (!SafeToLog())
        return;
    sessionData->xpromoPopup2.push_back(shown);
    ForceSessionSave();
}

void AnalyticsDataManager::LogXpromoFollowed(const std::string& followed)
{
    if (!SafeToLog())
        return;
    // Only the latest is kept: a second call in the session replaces the first.
    sessionData->xpromoFollowed2 = followed;
    ForceSessionSave();
}

// ---- News and messages

void AnalyticsDataManager::LogNewsFeed_Opened(bool automatic)
{
    if (!SafeToLog())
        return;
    // Clicks and follows look at this flag to pick their counter, so an opening must be logged
    // before them. An automatic opening and two clicks on one article give newsfeedOpenedAuto 1
    // more and that article 2 more in newsfeedClickedAuto.
    sessionData->newsfeedAuto = automatic;
    ++(automatic ? sessionData->newsfeedOpenedAuto : sessionData->newsfeedOpenedManual);
}

void AnalyticsDataManager::LogNewsFeed_Clicked(std::string_view articleId)
{
    if (SafeToLog())
        (sessionData->newsfeedAuto ? sessionData->newsfeedClickedAuto : sessionData->newsfeedClickedManual).Add(articleId);
}

void AnalyticsDataManager::LogNewsFeed_Followed(std::string_view articleId)
{
    if (SafeToLog())
        (sessionData->newsfeedAuto ? sessionData->newsfeedFollowedAuto : sessionData->newsfeedFollowedManual).Add(articleId);
}

void AnalyticsDataManager::LogInbox_Clicked(std::string_view actionId)
{
    if (SafeToLog())
        sessionData->inboxClicked.Add(actionId);
}

void AnalyticsDataManager::LogTicker_Clicked(std::string_view tickerId)
{
    if (SafeToLog())
        sessionData->tickerClicked.Add(tickerId);
}

// ---- Friends and cartels

void AnalyticsDataManager::LogSocialEvent(const SocialEvent& social)
{
    SendEvent(EventIndexes::SocialEvent, "social_event", [&](EventTable& event) {
        event["event_type"] = social.eventType;
        // Without targets the key is left out, while an empty list is sent as an empty list.
        if (social.targetIds)
            event["target_fb_id"] = JsonValue::List(social.targetIds->begin(), social.targetIds->end());
        event["sender_fb_id"] = social.senderId;
        event["gift_sent"] = social.giftSent;
    });
}

void AnalyticsDataManager::LogClanChange(const ClanChange& change)
{
    Log::Info(fmt::format("[clan] a={} o={} n={} u={} d={}", change.action, change.oldClanId, change.newClanId, change.actingUserId,
                          change.membershipDuration));
    SendEvent(EventIndexes::ClanChange, "clan_change", [&](EventTable& event) {
        event["clan_id_old"] = change.oldClanId;
        event["clan_id_new"] = change.newClanId;
        event["action"] = change.action;
        event["action_user_id"] = change.actingUserId;
        event["membership_duration"] = change.membershipDuration;
    });
    // Adjust and Firebase hear only of joins, whatever became of the event above.
    if (change.action != "join")
        return;
    ZubAdjustManager::LogEvent(ZubAdjustManager::EventInds::JoinClan);
    ZubFirebaseManager::LogJoinClan(change.newClanId);
}

// ---- Questions to the player

void AnalyticsDataManager::LogGdprPopupShown()
{
    SendEvent(EventIndexes::GdprPopupShown, "gdpr_popup_shown", [](EventTable&) {});
}

void AnalyticsDataManager::LogGdprPopupAccepted(std::int32_t termsViews, double seconds)
{
    SendEvent(EventIndexes::GdprPopupAccepted, "gdpr_popup_accepted", [&](EventTable& event) {
        event["terms_of_service_opened"] = termsViews;
        // Two decimals are kept, so 3.14159 goes out as 3.14.
        event["time_taken"] = RoundHalfToEven(seconds, 2);
    });
}

void AnalyticsDataManager::LogRateGame(const std::string& outcome, const std::string& context)
{
    SendEvent(EventIndexes::RateGame, "rate_game", [&](EventTable& event) {
        event["outcome"] = outcome;
        event["context"] = context;
    });
}

void AnalyticsDataManager::LogFeedbackEvent(const std::string& message)
{
    SendEvent(EventIndexes::FeedbackEvent, "zub_feedback_event", [&](EventTable& event) { event["msg"] = message; });
}

// SessionData.h: one stretch of play by one player. What it counts goes out when it ends.
#pragma once

#include <optional>

#include "analytics/EventIndexes.h"
#include "analytics/UserProperties.h"
#include "analytics/ZubAmplitude.h"
#include "core/UnixTime.h"
#include "engine/Map.h"

/// How often each thing happened, by its id.
class TypeCounter
{
    REFLECTED(TypeCounter)

public:
    /// Nothing happens for an empty id.
    void Add(std::string_view id);
    void Clear() { d.clear(); }
    const Map<std::string, std::int32_t>& Data() const { return d; }

private:
    STORED Map<std::string, std::int32_t> d;
};

/// What the server keeps for us of all the player's sessions, on whatever device.
struct MyClientDataSession {
    REFLECTED(MyClientDataSession)

    std::int64_t totalSessionCount = 0;
    double totalSessionDuration = 0; ///< in seconds, of sessions that have ended
    DateTime sessionDate{};          ///< of the first session on the last day that he played
    std::int64_t daysPlayed = 0;

    /// For a session that begins now, after one that took so many seconds.
    static MyClientDataSession ReadFromProfile(double lastDuration);
    std::string ToText() const;
};

/// Stored as JSON while it runs, so that one which was cut off is told later.
class SessionData
{
    REFLECTED(SessionData)

public:
    UserProperties user;
    bool IsStarted() const { return !user.userId.empty(); }
    /// What the service has got last. Nothing: all are to be sent.
    TRANSIENT std::optional<UserProperties> sent;

    DateTime startTime{};
    DateTime endTime{};    ///< of the last frame that counted
    double duration = 0;   ///< in seconds, without the time in the background
    std::string notifType; ///< of the notification that opened the game
    std::string notifContext;
    std::int64_t activeDay = 0;                 ///< how many days he has played on
    Map<std::string, std::int32_t> modeChanges; ///< by "map_armory"

    // ---- What SocialEvents.cpp counts

    TypeCounter adsRequested2, adsStarted2, adsSeen2, adsClicked2, adsUnfilled2, adsSeenWhy2;
    std::vector<std::vector<std::string>> xpromoMap2, xpromoPopup2;
    std::string xpromoFollowed2;
    bool newsfeedAuto = false; ///< the news weren't opened by the player
    std::int32_t newsfeedOpenedAuto = 0;
    std::int32_t newsfeedOpenedManual = 0;
    TypeCounter newsfeedClickedAuto, newsfeedClickedManual, newsfeedFollowedAuto, newsfeedFollowedManual, inboxClicked, tickerClicked;

    /// The program ended before the session did, which is now told as it was.
    TRANSIENT bool isLoaded = false;

    /// Sends what was counted.
    void LogSessionAccount();

    /// Who takes part in which of the server's experiments.
    void BuildExperiments();

    /// Whether this player reports that kind of event. Clears eventProps and, if he does, notes there by which rate he was chosen.
    bool CanLogEvent(EventIndexes kind) const;
    /// Sends the event with eventProps, which are empty afterwards. What has changed of the player goes before it.
    void DoLogEvent(std::string_view name);

    /// What the event under way tells. It is filled and sent within one call.
    static inline Global<EventTable> eventProps;

    /// Asks all sources. Nothing happens before there is a player, or while a stored session is sent.
    void UpdateGlobalProps();
    /// Asks them, and sends what has changed.
    void LogGlobalProps();

    /// What the server says: by kind, the share of the players who report it, in per cent. Nothing before the first session.
    static void InitSamplingRates();
};

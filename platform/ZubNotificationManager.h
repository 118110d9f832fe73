// ZubNotificationManager.h: hands the game's notifications to the system when the player leaves, and takes them back when he returns.
#pragma once

#include <deque>
#include <map>
#include <string>
#include <vector>

#include "core/IGameFlow.h"
#include "core/Singletons.h"
#include "engine/Map.h"
#include "platform/QuietTimes.h"

struct ZubNotifData {
    /// What becomes of it in the quiet times.
    enum class QuietTimeRule {
        Reschedule, ///< it comes later, if it is among the two most important ones of that night
        Remove,
        Ignore
    };

    std::string userID;
    std::string titleText; ///< a key, like the next, unless textLocalised. Empty for that of the game
    std::string bodyText;
    /// Comes back when the player opens it. "CO" is what it is about, for analytics, and with "NO_DISPATCH": "1" nobody hears of it.
    Map<std::string, std::string> userInfo;
    std::int32_t quietTimePriority = 0;
    QuietTimeRule quietTimeRule = QuietTimeRule::Reschedule;
    bool textLocalised = false;
};

class ZubNotificationManager : public MonoSingletonAuto<ZubNotificationManager>, public IGameFlow
{
    REFLECTED_OBJECT(ZubNotificationManager)

public:
    /// The system gets it when the player leaves. Returns a number for CancelNotification, or -1 if it isn't accepted: because it is past,
    /// more than two years ahead, or in a quiet time when it mustn't be, or because the player wants none.
    int ScheduleLocalNotification(ZubNotifData notification, DateTime time);
    int ScheduleLocalNotification(ZubNotifData notification, double secondsFromNow);
    void CancelNotification(int id);
    void CancelAllNotifications();

    /// From then on nobody hears of notifications that the player opens, until they may come again. They wait, or are forgotten.
    void StopNotificationDispatch(bool killIncomingNotifications);
    void ResumeNotificationDispatch();

    void WhenStarted() override;
    void EachFrame() override;
    void WhenPaused(bool paused) override;
    void WhenQuitting() override;
    Task<> OnProfileReady(int bootCount) override;

    struct Pending {
        int id = 0;
        ZubNotifData data;
        DateTime time;
    };

private:
    void Schedule();
    void PutOffThoseInQuietTimes();
    void HandOver(const Pending& notification);
    void TakeOpened();

    using Payload = Map<std::string, std::string>;

    std::vector<Pending> pending;
    std::map<int, int> systemIDs; ///< those by which the system knows what it got, by ours
    int nextID = 0;
    std::deque<Payload> received; ///< of notifications that the player has opened
    bool isDispatchHeld = false;
    bool killIncoming = false;
    bool isSuspended = false;
};

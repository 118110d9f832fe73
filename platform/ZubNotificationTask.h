// ZubNotificationTask.h: what the game tells the player while he is away. Each feature has a task for it, beside its own code:
//
//     const ZubNotificationTask task(ZubNotificationTask::Order::Comeback, PushNotifType::ComebackAlerts, [](auto& manager) {
//         manager.ScheduleLocalNotification({.userID = "Back", .bodyText = "TX_NOTIF_Back_Body", .userInfo = {{"CO", "BACK"}}}, 3600);
//     });
//
// It is asked whenever he leaves the game, if he wants notifications of that kind.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

class ZubNotificationManager;

class ZubNotificationTask
{
public:
    enum class Order { Energy, PvPChest, LootDrop, WeaponPart, DailyLogin, Comeback, ArenaCash };
    using Schedule = void (*)(ZubNotificationManager& manager);

    /// The kind is a bit of PushNotifType.
    ZubNotificationTask(Order order, std::int32_t kind, Schedule schedule);

    static void ScheduleAll(ZubNotificationManager& manager);

    /// Of a text "…_Body" that of the title. Empty if the server wants no titles, or there is none.
    static std::string GetTitleTextID(std::string_view bodyID);
    /// If it is more than an hour away, and not between those hours of a day where the player is, the next time when the first one begins.
    /// From now, in seconds.
    static double GetIdealSecondsFromNow(double seconds, int minHour, int maxHour);

private:
    /// Static variables add to it before main() begins, in any order.
    static std::vector<const ZubNotificationTask*>& GetAll();

    const Order order;
    const std::int32_t kind;
    const Schedule schedule;
};

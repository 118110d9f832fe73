#include "engine/platform/Notifications.h"

#include "engine/Log.h"

namespace
{

Global<std::vector<Notification>> all;
Global<int> lastId = 0;

} // namespace

int Notifications::Schedule(Notification notification)
{
    notification.id = ++*lastId;
    Log::Info(fmt::format("Notification {} in {} seconds: {}", notification.id,
                          std::chrono::round<std::chrono::seconds>(notification.time - std::chrono::system_clock::now()).count(),
                          notification.title));
    const auto later = std::ranges::upper_bound(*all, notification.time, {}, &Notification::time);
    all->insert(later, std::move(notification));
    return lastId;
}

void Notifications::Cancel(int id)
{
    if (std::erase_if(*all, [id](const Notification& notification) { return notification.id == id; }))
        Log::Info(fmt::format("Notification {} is cancelled", id));
}

void Notifications::CancelAll()
{
    all->clear();
    Log::Info("All notifications are cancelled");
}

std::vector<Notification> Notifications::GetScheduled()
{
    std::vector<Notification> scheduled = *all;
    std::erase_if(scheduled,
                  [now = std::chrono::system_clock::now()](const Notification& notification) { return notification.time <= now; });
    return scheduled;
}

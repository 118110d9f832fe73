/*
 * Passes a message's data on as an event, with "remote" and "MISC" standing in for missing keys,
 * and hands out the service only while the server's setting allows it.
 */
#include "platform/PushMessages.h"

#include "platform/PlatformEvents.h"
#include "tuning/MetaConsts.h"

void IPushMessages::Receive(const std::map<std::string, std::string>& data)
{
    if (data.empty())
        return;
    const auto find = [&](const char* key, const char* otherwise) { return data.contains(key) ? data.at(key) : otherwise; };
    PlatformEvents::notificationOpened->Broadcast("PlatformEvents::notificationOpened", find("TYPE", "remote"), find("CO", "MISC"));
}

IPushMessages* IPushMessages::Find()
{
    return MetaConstsManager::metaConsts->enableFBaseNotif ? service->get() : nullptr;
}

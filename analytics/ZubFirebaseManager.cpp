/*
 * Passes the user's id, custom keys and joined clans to the crash report client, and lets it
 * follow the log through a sink. Calls go through ConsentGate and are dropped if no client is set.
 */
#include "analytics/ZubFirebaseManager.h"

#include "analytics/ConsentGate.h"
#include "engine/Log.h"

namespace
{

// Owns one registration with the log. A copy would remove the same sink twice, so copying is
// forbidden.
struct LogHook {
    explicit LogHook(std::shared_ptr<CrashReportClient> client)
        : sink(Log::AddSink([client = std::move(client)](LogLevel, std::string_view line) { client->AddLogLine(line); }))
    {
    }
    ~LogHook() { Log::RemoveSink(sink); }
    LogHook(const LogHook&) = delete;
    LogHook& operator=(const LogHook&) = delete;
    int sink;
};

Global<std::shared_ptr<LogHook>> hook;

} // namespace

void ZubFirebaseManager::Init()
{
    if (!*client || *hook)
        return;
    // The sink exists only once the gate runs this, so lines logged earlier don't reach the
    // client.
    ConsentGate::Send([receiver = *client] { hook = std::make_shared<LogHook>(receiver); });
}

void ZubFirebaseManager::SetUserId(const std::string& id)
{
    if (*client)
        ConsentGate::Send([receiver = *client, id] { receiver->SetUserId(id); });
}

void ZubFirebaseManager::SetCustomKey(const std::string& key, const std::string& value)
{
    if (*client)
        ConsentGate::Send([receiver = *client, key, value] { receiver->SetCustomKey(key, value); });
}

void ZubFirebaseManager::LogJoinClan(const std::string& clanId)
{
    if (*client)
        ConsentGate::Send([receiver = *client, clanId] { receiver->LogJoinGroup(clanId); });
}

// ZubFirebaseManager.h: the service that collects crash reports, with the last lines of the log before each.
#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/GlobalState.h"

/// What knows how to speak with the service. Nobody implements it here, so there are no reports.
class CrashReportClient
{
public:
    virtual ~CrashReportClient() = default;
    virtual void SetUserId(const std::string& id) = 0;
    virtual void SetCustomKey(const std::string& key, const std::string& value) = 0;
    /// Any thread may call it.
    virtual void AddLogLine(std::string_view line) = 0;
    virtual void LogJoinGroup(const std::string& groupId) = 0;
};

/// Its push messages are platform/PushMessages.h.
class ZubFirebaseManager
{
public:
    /// From now on the client gets the log, until the program ends. Nothing happens without a client, or after the first time.
    static void Init();
    static void SetUserId(const std::string& id);
    static void SetCustomKey(const std::string& key, const std::string& value);
    static void LogJoinClan(const std::string& clanId);

    static inline Global<std::shared_ptr<CrashReportClient>> client;
};

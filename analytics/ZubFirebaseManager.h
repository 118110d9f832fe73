// ZubFirebaseManager.h: the service that collects crash reports.
#pragma once

#include <string>

class ZubFirebaseManager
{
public:
    static void LogJoinClan(const std::string& clanId);
};

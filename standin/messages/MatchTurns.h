// MatchTurns.h: which match of a schedule is on.
#pragma once

#include <optional>

#include "core/UnixTime.h"
#include "engine/Json.h"
#include "missions/schedule/MatchDefinition.h"
#include "standin/DataFolder.h"
#include "standin/MessageRegistration.h"
#include "standin/StandIn.h"

/// Of a data file, such as a schedule or the matches that it names. None if there is no such file.
template<class Record>
std::vector<Record> ReadRecords(const ServerMessage& message, const char* file)
{
    const std::optional<std::string> json = message.server.GetData().Read(file);
    return json ? FromJson<std::vector<Record>>(*json) : std::vector<Record>();
}

struct MatchTurn {
    std::string matchFID;
    DateTime start;
};

/// Those that begin first take turns from then on. Nothing before that.
std::optional<MatchTurn> FindMatchTurn(std::vector<MatchScheduleItem> items, DateTime now);

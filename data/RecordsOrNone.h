// RecordsOrNone.h: the records of a data file without which the game can go on.
#pragma once

#include "data/ZubJson.h"
#include "engine/Log.h"

/// None if the file is damaged, which only its log tells: one bad list on the server must not keep all players out. See
/// ZubJson::ToRecords, which throws instead.
template<class Record>
std::vector<Record> RecordsOrNone(std::string_view json, std::string_view file, std::vector<std::string>* leftOut = nullptr)
{
    try {
        return ZubJson::ToRecords<Record>(json, file, leftOut);
    } catch (const JsonError& error) {
        Log::Warning(error.what());
        return {};
    }
}

#include "server/CardMessage.h"

#include "data/ZubJson.h"

void ReadRecord(const JsonValue& line, const reflect::Type& type, void* record)
{
    const auto* text = line["D"].TryGet<std::string>();
    if (!text)
        throw JsonError("A line of a reply has no record.");
    ZubJson::ToObject(*text, type, record, ZubJson::JsonLib::MapperJson);
}

#include "server/CardMessage.described.h"

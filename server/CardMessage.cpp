/*
 * Writes requests as one JSON object and reads the records that replies carry as JSON inside a
 * text.
 */
#include "server/CardMessage.h"

#include "data/ZubJson.h"

std::string WriteRequest(const CardMessage& message, const CardMessageHeader& header)
{
    std::string text = ZubJson::ToJson(header, ZubJson::JsonLib::MapperJson);
    if (message.s || message.i || message.u) {
        std::string arguments = ZubJson::ToJson(message, ZubJson::JsonLib::MapperJson);
        // Joins two objects into one: {"i":[3]} and {"n":1} become {"i":[3], and "n":1}. With no
        // argument set there would be nothing before the comma.
        arguments.back() = ',';
        text.replace(0, 1, arguments);
    }
    return text;
}

void ReadRecord(const JsonValue& line, const reflect::Type& type, void* record)
{
    const auto* text = line["D"].TryGet<std::string>();
    if (!text)
        throw JsonError("A line of a reply has no record.");
    ZubJson::ToObject(*text, type, record, ZubJson::JsonLib::MapperJson);
}

#include "server/CardMessage.described.h"

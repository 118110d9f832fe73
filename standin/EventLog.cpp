/*
 * Writes the events of a JSON batch into the log, each id once, and answers whether the batch
 * could be read.
 */
#include "standin/EventLog.h"

#include "engine/Json.h"
#include "engine/Log.h"

bool EventLog::Take(std::string_view batch)
{
    const std::lock_guard lock(mutex);
    try {
        const JsonValue json = JsonValue::Parse(batch);
        for (const JsonValue& item : json["items"].As<std::vector<JsonValue>>()) {
            if (!known.contains(item["id"].As<std::string>())) {
                Log::Info(fmt::format("[event] {} of {}: {}", item["name"].As<std::string>(), item["user"].As<std::string>(),
                                      item["properties"].ToText()));
                // Comes after the line is written: an item that throws stays unknown, while those
                // before it aren't logged again at the next try.
                known.insert(item["id"].As<std::string>());
            }
        }
        return true;
    } catch (const JsonError&) {
        Log::Exception("EventLog");
        return false;
    }
}

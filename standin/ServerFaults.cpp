/*
 * Decides for each message whether it is to fail, by a list that people may edit while the server
 * runs. Both public methods take the lock and read the file anew first, so a change counts from
 * the next call on. The counters live in the list itself and start again whenever it is replaced.
 */
#include "standin/ServerFaults.h"

#include "engine/Files.h"
#include "engine/Json.h"
#include "engine/Log.h"

ServerFault ServerFaults::Take(std::string_view message, std::string_view address)
{
    const std::lock_guard lock(mutex);
    ReadAnew();
    // The search also counts: each fitting fault before the one that strikes notes one more
    // message, those behind it don't. With every = 10, nine pass and the tenth is hit.
    const auto fault = std::ranges::find_if(list.faults, [&](ServerFault& each) {
        const bool fits = (each.message.empty() || each.message == message) && address.find(each.path) != address.npos;
        return fits && ++each.passed >= each.every;
    });
    if (fault == list.faults.end())
        return {};
    fault->passed = 0;
    // Copied first, because erasing the fault ends its life. With times = 1 it strikes once and
    // goes, while 0 is never counted down.
    ServerFault taken = *fault;
    if (fault->times > 0 && --fault->times == 0)
        list.faults.erase(fault);
    return taken;
}

std::chrono::seconds ServerFaults::GetTimeAhead()
{
    const std::lock_guard lock(mutex);
    ReadAnew();
    return std::chrono::seconds(list.secondsAhead);
}

void ServerFaults::ReadAnew()
{
    std::error_code missing;
    const auto time = std::filesystem::last_write_time(file, missing);
    std::string newText = Files::Read(file).value_or("");
    if (time == lastWrite && newText == text)
        return;
    // Remembered even if the text turns out to be damaged, so that the error is logged once and
    // not at each message.
    lastWrite = time;
    text = std::move(newText);
    try {
        list = text.empty() ? ServerFaultList() : FromJson<ServerFaultList>(text, {.file = file, .handWritten = true});
    } catch (const JsonError&) {
        Log::Exception("ServerFaults"); // Those from before stay.
    }
}

#include "standin/ServerFaults.described.h"

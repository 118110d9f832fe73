/*
 * Sends each line to the console and to the registered sinks, all under one mutex. The console
 * gets a thinned stream, in which repeated lines are counted and summed up, and gets nothing while
 * a LogCapture lives. Sinks get each line at once, without prefix. LogCapture is itself a sink
 * that also raises the count of captures.
 */
#include "engine/Log.h"

#include <atomic>
#include <cstdio>
#include <mutex>

#include "engine/ErrorPlace.h"
#include "engine/Reflect.h"
#include "engine/Time.h"

namespace
{

// The other fields are read and changed only while the mutex is held.
struct Output {
    std::recursive_mutex mutex; ///< a sink may log itself
    std::map<int, Log::Sink> sinks;
    int lastSink = 0;
    int captures = 0;
    std::map<std::string, int> repeats; ///< how often each line of the current second came again
    double nextSecond = 0;
};

/// Never destructed: static variables may log while they end.
Output& GetOutput()
{
    static Output& output = *new Output;
    return output;
}

void WriteToConsole(const std::string& text)
{
    std::fwrite(text.data(), 1, text.size(), stderr);
}

/// What goes wrong in every frame is written once a second, so that the other lines can be found. Sinks get all.
bool IsRepeated(Output& output, const std::string& text)
{
    if (std::atomic_ref(Time::frameCount).load(std::memory_order_relaxed) == 0)
        return false; // A tool, which has no frames.
    // The second ends only when another line is logged, so a summary may come late. A line logged
    // 61 times is printed once, then as "(60 times)". The second condition notices a clock that
    // went back.
    if (const double now = Time::RealtimeSinceStart();
        now >= output.nextSecond || now < output.nextSecond - 1) { // Tests begin the time anew.
        output.nextSecond = now + 1;
        // Lines that didn't come again are forgotten and will be printed in full next time. Those
        // that did stay with count 0, so they remain held back.
        std::erase_if(output.repeats, [](const auto& line) { return line.second == 0; });
        for (auto& [line, count] : output.repeats)
            WriteToConsole(fmt::format("({} times) {}", std::exchange(count, 0), line));
    }
    const auto [line, isNew] = output.repeats.try_emplace(text, 0);
    line->second += !isNew;
    return !isNew;
}

} // namespace

void Log::Info(std::string_view line)
{
    Write(LogLevel::Info, line);
}

void Log::Warning(std::string_view line)
{
    Write(LogLevel::Warning, line);
}

void Log::Error(std::string_view line)
{
    Write(LogLevel::Error, line);
}

void Log::Exception(std::string_view who)
{
    try {
        // Throws the current exception again to learn its type. Outside a catch this would end the
        // program.
        throw;
    } catch (const std::exception& exception) {
        Error(fmt::format("{}: {}{}", who, exception.what(), DescribePlace(exception)));
    } catch (...) {
        Error(fmt::format("{}: an unknown exception", who));
    }
}

void Log::Write(LogLevel level, std::string_view line)
{
    Output& output = GetOutput();
    const std::lock_guard lock(output.mutex);
    if (output.captures == 0) {
        // In the order of LogLevel, whose value is the index.
        constexpr std::string_view prefixes[] = {"", "Warning: ", "Error: "};
        const std::string text = fmt::format("{}{}\n", prefixes[static_cast<int>(level)], line);
        if (!IsRepeated(output, text))
            WriteToConsole(text);
    }
    // Because of the copy, a sink removed by an earlier one still gets this line.
    for (const auto& [number, sink] : std::map(output.sinks)) // A sink may remove itself.
        sink(level, line);
}

int Log::AddSink(Sink sink)
{
    Output& output = GetOutput();
    const std::lock_guard lock(output.mutex);
    output.sinks.emplace(++output.lastSink, std::move(sink));
    return output.lastSink;
}

void Log::RemoveSink(int number)
{
    Output& output = GetOutput();
    const std::lock_guard lock(output.mutex);
    output.sinks.erase(number);
}

// The sink appends to lines, which is declared before it and therefore exists already.
LogCapture::LogCapture()
    : sink(Log::AddSink([this](LogLevel level, std::string_view line) { lines.emplace_back(level, std::string(line)); }))
{
    const std::lock_guard lock(GetOutput().mutex);
    ++GetOutput().captures;
}

LogCapture::~LogCapture()
{
    // The sink goes first, so that no thread can reach lines while they are destructed.
    Log::RemoveSink(sink);
    const std::lock_guard lock(GetOutput().mutex);
    --GetOutput().captures;
}

bool LogCapture::Has(std::string_view text, LogLevel atLeast) const
{
    return std::ranges::any_of(lines,
                               [&](const auto& line) { return line.first >= atLeast && line.second.find(text) != std::string::npos; });
}

std::size_t LogCapture::Count(LogLevel level) const
{
    return std::ranges::count(lines, level, &std::pair<LogLevel, std::string>::first);
}

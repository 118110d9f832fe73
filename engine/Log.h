// Log.h: what the program tells its developers.
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

enum class LogLevel { Info, Warning, Error };

/// Any thread may log. Lines go to the standard error stream and to every sink.
class Log
{
public:
    static void Info(std::string_view line);
    static void Warning(std::string_view line);
    static void Error(std::string_view line);
    /// Within a catch: who failed, what the exception says, and in lines below it where it was thrown.
    static void Exception(std::string_view who);

    /// The sink is called on the thread that logs, one line at a time. It returns a number for RemoveSink.
    using Sink = std::function<void(LogLevel, std::string_view line)>;
    static int AddSink(Sink sink);
    static void RemoveSink(int number);

private:
    static void Write(LogLevel level, std::string_view line);
};

/// Collects the lines logged while it lives and keeps them off the console: for tests that expect a message.
class LogCapture
{
public:
    LogCapture();
    ~LogCapture();
    LogCapture(const LogCapture&) = delete;
    LogCapture& operator=(const LogCapture&) = delete;

    /// Whether a line of at least that level contains the text.
    bool Has(std::string_view text, LogLevel atLeast = LogLevel::Info) const;
    std::size_t Count(LogLevel level) const;

    std::vector<std::pair<LogLevel, std::string>> lines;

private:
    int sink;
};

// Utils.h: small services that belong to nothing else.
#pragma once

#include <cstdint>
#include <filesystem>
#include <fstream>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "engine/GlobalState.h"

namespace Zub::Utils
{

/// In units of 2^20 bytes, with two decimals.
std::string SizeAsMb(std::uint32_t bytes);
/// With two decimals, without a sign.
std::string AsPercent(int part, int whole);

/// The arguments of a command line, which blanks, tabs, commas and the extra delimiters separate. Quotes around an argument keep its
/// delimiters. Empty arguments are dropped; preserveEmptyStrings keeps those in quotes, as two quotes.
std::vector<std::string> SplitArgString(std::string commandLine, std::string_view extraDelimiters = {}, bool preserveEmptyStrings = false);
/// ASCII letters, digits and underscores, with no digit first. The empty text is valid, too.
bool IsValidIdentifier(std::string_view text);
/// Without slashes and double quotes.
bool IsValidString(std::string_view text);

/// Logs once how long something took: when it is told to, or at its end.
class DebugTimeSpan
{
public:
    /// Looked at when a span begins.
    static inline Global<bool> enableLogging = true;

    explicit DebugTimeSpan(std::string info, bool alwaysLog = false);
    ~DebugTimeSpan() { Log(); }
    DebugTimeSpan(const DebugTimeSpan&) = delete;
    DebugTimeSpan& operator=(const DebugTimeSpan&) = delete;

    void Log();
    /// For a line of one's own, in place of Log: "[01 : 02 : 500] - Login", in minutes, seconds and milliseconds.
    std::string LogText();

private:
    std::string info;
    double begin;
    bool isLogged;
};

class ZubException : public std::runtime_error
{
public:
    using std::runtime_error::runtime_error;
};

/// A text file that is read or written by lines and knows where it is. A file that can't be opened throws std::ios_base::failure.
class DwoStream
{
public:
    int LineNum() const { return lineNum; }
    /// Throws a ZubException that names the file and the line.
    [[noreturn]] void Error(std::string_view message) const;

protected:
    DwoStream(const std::filesystem::path& fileName, std::ios_base::openmode mode);

    std::fstream stream;
    int lineNum = 0;

private:
    std::string fileName;
};
class DwoStreamReader : public DwoStream
{
public:
    explicit DwoStreamReader(const std::filesystem::path& fileName) : DwoStream(fileName, std::ios_base::in) {}
    /// Nothing at the end.
    std::optional<std::string> ReadLine();
};
class DwoStreamWriter : public DwoStream
{
public:
    explicit DwoStreamWriter(const std::filesystem::path& fileName) : DwoStream(fileName, std::ios_base::out) {}
    void WriteLine(std::string_view line);
};

} // namespace Zub::Utils

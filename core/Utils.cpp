/*
 * Formats sizes and shares, splits and checks texts, times spans of work, and reads or writes
 * files by lines. The functions stand alone, while the classes carry state. A span notes its start
 * and a flag, which LogText sets so that the destructor doesn't log again. The line streams share
 * a base that opens the file and a count that grows with each call, from which Error takes the
 * line it names.
 */
#include "core/Utils.h"

#include <ranges>

#include "core/StringHelper.h"
#include "engine/Log.h"
#include "engine/Time.h"

namespace Zub::Utils
{

namespace
{

std::string WithTwoDecimals(double value)
{
    return fmt::format("{:.2f}", std::round(value * 100) / 100); // Halves go away from zero.
}

} // namespace

std::string SizeAsMb(std::uint32_t bytes)
{
    // 1572864 bytes give 1.50.
    return WithTwoDecimals(bytes * 0x1p-20);
}

std::string AsPercent(int part, int whole)
{
    return WithTwoDecimals(double(part) / whole * 100);
}

// Works in two passes: delimiters and the quotes around arguments are overwritten with line
// breaks, then the text is split at these and empty parts are dropped. So a "b, c" d gives three
// arguments, the second being b, c without its quotes.
std::vector<std::string> SplitArgString(std::string commandLine, std::string_view extraDelimiters, bool preserveEmptyStrings)
{
    constexpr std::string_view emptyMark = "~!~";
    // Has to come before the scan, which would turn both quotes into separators and so lose the
    // empty argument.
    if (preserveEmptyStrings)
        StringHelper::ReplaceAll(commandLine, "\"\"", emptyMark);

    const auto isDelimiter = [extraDelimiters](char c) {
        return c == ' ' || c == '\t' || c == ',' || extraDelimiters.find(c) != extraDelimiters.npos;
    };
    constexpr char separator = '\n';
    std::size_t opening = commandLine.npos; // The quote before the argument, while inside of one.
    // Counts from the opening quote on. Only an even one before a delimiter or the end closes the
    // argument, so the doubled quotes in "a ""b"", c" leave it whole. Without a closing quote, the
    // rest of the text is one argument that keeps its opening quote.
    int quotes = 0;
    bool atStart = true;
    for (std::size_t i = 0; i < commandLine.size(); ++i) {
        char& c = commandLine[i];
        if (opening == commandLine.npos) {
            if (c == '"' && atStart) {
                opening = i;
                quotes = 1;
            } else if ((atStart = isDelimiter(c))) {
                c = separator;
            }
        } else if (c == '"' && ++quotes % 2 == 0 && (i + 1 == commandLine.size() || isDelimiter(commandLine[i + 1]))) {
            commandLine[std::exchange(opening, commandLine.npos)] = c = separator;
            atStart = true;
        }
    }

    std::vector<std::string> arguments;
    for (const auto part : std::views::split(commandLine, separator))
        if (!part.empty())
            arguments.emplace_back(part.begin(), part.end());
    if (preserveEmptyStrings)
        std::ranges::replace(arguments, emptyMark, "\"\"");
    return arguments;
}

bool IsValidIdentifier(std::string_view text)
{
    const auto isDigit = [](char c) { return c >= '0' && c <= '9'; };
    const auto isLetter = [](char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || c == '_'; };
    return text.empty() || (!isDigit(text[0]) && std::ranges::all_of(text, [&](char c) { return isLetter(c) || isDigit(c); }));
}

bool IsValidString(std::string_view text)
{
    return text.find_first_of("/\"") == text.npos;
}

// With logging off, isLogged starts as true, which silences both Log and the destructor.
DebugTimeSpan::DebugTimeSpan(std::string info, bool alwaysLog)
    : info(std::move(info)), begin(Time::RealtimeSinceStart()), isLogged(!alwaysLog && !enableLogging)
{
}

void DebugTimeSpan::Log()
{
    if (!isLogged)
        ::Log::Info(LogText());
}

std::string DebugTimeSpan::LogText()
{
    isLogged = true;
    const auto milliseconds = static_cast<std::int64_t>((Time::RealtimeSinceStart() - begin) * 1000);
    return fmt::format("[{:02} : {:02} : {:03}] - {}", milliseconds / 60000, milliseconds / 1000 % 60, milliseconds % 1000, info);
}

DwoStream::DwoStream(const std::filesystem::path& fileName, std::ios_base::openmode mode) : fileName(fileName.string())
{
    // Set before opening, so that a failure to open throws. eofbit is left out because the end of
    // a file is no error.
    stream.exceptions(std::ios_base::badbit | std::ios_base::failbit);
    stream.open(fileName, mode | std::ios_base::binary);
}

void DwoStream::Error(std::string_view message) const
{
    throw ZubException(fmt::format("File: {}\nLine: {}\n\n{}", fileName, lineNum, message));
}

std::optional<std::string> DwoStreamReader::ReadLine()
{
    ++lineNum;
    // eof() is asked first: after a last line without a line break, peek would set failbit and
    // throw. The peek itself keeps a final line break from yielding one more, empty line.
    if (stream.eof() || stream.peek() == std::char_traits<char>::eof())
        return {};
    std::string line;
    std::getline(stream, line);
    if (line.ends_with('\r'))
        line.pop_back();
    return line;
}

void DwoStreamWriter::WriteLine(std::string_view line)
{
    ++lineNum;
    stream << line << '\n' << std::flush; // An error at the end would come too late to be told.
}

} // namespace Zub::Utils

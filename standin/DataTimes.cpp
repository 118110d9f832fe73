/*
 * Copies a text and replaces placeholders such as "<hour-3h>", quotes included, by the moments
 * they stand for. WorkOutTimes finds them one after another; FindTurn moves the start to the
 * present turn if there is a period, ReadDistance gives the offset and Write the value.
 */
#include "standin/DataTimes.h"

#include <regex>

#include "server/ServerTime.h"

namespace
{

std::chrono::minutes ReadDistance(const std::string& number, std::string_view unit)
{
    // Empty if the placeholder has no offset.
    const std::int32_t count = number.empty() ? 0 : std::stoi(number);
    if (unit == "d")
        return std::chrono::days(count);
    if (unit == "h")
        return std::chrono::hours(count);
    return std::chrono::minutes(count);
}

std::string Write(std::string_view kind, DateTime moment)
{
    const auto day = std::chrono::floor<std::chrono::days>(moment);
    const auto second = std::chrono::floor<std::chrono::seconds>(moment - day);
    // At 15:30:20 the hour is 15 and the second 55820, both without quotes.
    if (kind == "hour")
        return std::to_string(std::chrono::floor<std::chrono::hours>(second).count());
    if (kind == "second")
        return std::to_string(second.count());
    if (kind == "time")
        return fmt::format("\"{}000000000\"", UnixTimeSeconds(moment));
    const std::chrono::year_month_day date(day);
    return fmt::format("\"{:04}-{:02}-{:02}\"", int(date.year()), unsigned(date.month()), unsigned(date.day()));
}

/// The last moment until now that follows the start by a multiple of the period.
DateTime FindTurn(DateTime start, DateTime now, std::chrono::minutes period)
{
    // A period like "%0d" would divide by zero below.
    if (period <= std::chrono::minutes::zero())
        return start;
    const auto passed = std::chrono::floor<std::chrono::minutes>(now - start);
    // Division rounds towards zero, so a moment before the start needs one turn less: a day before
    // it, with a period of 7 days, -1440 / 10080 is 0 and becomes -1.
    const std::int64_t turns = passed / period - (passed < std::chrono::minutes::zero() && passed % period != std::chrono::minutes::zero());
    return start + turns * period;
}

} // namespace

std::string WorkOutTimes(std::string_view text, DateTime start, DateTime now)
{
    static const std::regex pattern(R"re("<(date|hour|second|time)(?:%(\d{1,5})([dhm]))?(?:([+-]\d{1,5})([dhm]))?>")re");
    std::string result;
    for (;;) {
        const std::size_t begin = std::min(text.find("\"<"), text.size());
        result += text.substr(0, begin);
        text.remove_prefix(begin);
        if (text.empty())
            return result;
        std::cmatch match;
        // Only a match right here counts; one further on would swallow the text before it.
        const bool isTime = std::regex_search(text.begin(), text.end(), match, pattern, std::regex_constants::match_continuous);
        if (isTime) {
            // Ten days after the start, "<date%7d+2d>" counts from day 7 and gives day 9.
            const DateTime from = match[2].matched ? FindTurn(start, now, ReadDistance(match[2], match[3].str())) : start;
            result += Write(match[1].str(), from + ReadDistance(match[4], match[5].str()));
        } else {
            result += text.front();
        }
        text.remove_prefix(isTime ? static_cast<std::size_t>(match.length()) : 1);
    }
}

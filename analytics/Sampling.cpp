/*
 * Decides which events a player reports and which experiments he joins. InitSamplingRates has to
 * run first: it turns the server's entries into a percentage for each kind of event, and
 * CanLogEvent weighs the player's userSamplingAssignment against it. BuildExperiments works apart
 * from that: TakesPart filters by country and dates, ChooseGroup picks a group, and the results
 * land in user, from where LogGlobalProps sends them.
 */
#include <ranges>

#include <fmt/ranges.h>

#include "analytics/AnalyticsDataManager.h"
#include "core/StringHelper.h"
#include "engine/NumberText.h"
#include "player/ProfileManager.h"
#include "tuning/MetaConsts.h"
#include "tuning/MetaExperiments.h"
#include "ui/text/LanguageManager.h"

namespace
{

// Event kinds index the array unchecked, so the value of each EventIndexes enumerator must stay
// below this.
constexpr std::size_t kindCount = 50;
Global<std::optional<std::array<std::int32_t, kindCount>>> eventSamplingRates;

bool IsMeant(std::string_view target)
{
    return target == "*" || StringHelper::EqualsIgnoreCase(target, LanguageManager::Instance()->SystemCountryCode()) ||
           target == ProfileManager::Instance()->InviteID();
}

/// Experiments that began earlier tell players apart by whole numbers, and their players must stay where they are.
constexpr auto firstWithFractions = std::chrono::sys_days(std::chrono::year(2019) / 8 / 8);

/// Nothing if the experiment is damaged.
std::optional<std::size_t> ChooseGroup(const MetaExperiments& experiment, const std::vector<std::int64_t>& slots)
{
    const std::size_t count = experiment.groupNames.size();
    const auto index = static_cast<std::size_t>(experiment.randomIndex);
    if (count == 0 || experiment.randomIndex < 0 || index >= slots.size())
        return std::nullopt;
    if (experiment.startDT.Time() >= firstWithFractions) {
        const float random = ProfileManager::Instance()->Random(index);
        // With 4 groups a random of 50 gives 2. A random of 100 would give 4, past the end, and
        // the clamp makes it 3.
        return std::clamp<std::int64_t>(ToInteger(random * static_cast<float>(count) / 100), 0, static_cast<std::int64_t>(count) - 1);
    }
    // Three groups have the limits 33 and 66: slot 32 falls in group 0, slot 33 in group 1, and 66
    // or more in the last, which takes what the division leaves over.
    for (std::size_t group = 0; group + 1 < count; ++group) {
        if (slots[index] < static_cast<std::int64_t>((group + 1) * 100 / count))
            return group;
    }
    return count - 1;
}

bool TakesPart(const MetaExperiments& experiment, const std::string& country)
{
    const DateTime now = AnalyticsDataManager::GetServerTime();
    const DateTime firstLogin = ProfileManager::Instance()->FirstLogin();
    const auto isWithin = [&](DateTime time) { return time >= experiment.startDT.Time() && time <= experiment.endDT.Time(); };
    if (!experiment.testCountries.empty() && std::ranges::count(experiment.testCountries, country) == 0)
        return false;
    // Outside its dates an experiment goes on only if it persists and winningIndex is still
    // negative.
    if (!isWithin(now) && (!experiment.persist || experiment.winningIndex >= 0))
        return false;
    return !experiment.newOnly || isWithin(firstLogin);
}

} // namespace

void SessionData::InitSamplingRates()
{
    auto& rates = eventSamplingRates->emplace();
    rates.fill(100);
    rates[static_cast<std::size_t>(EventIndexes::Onboarding)] = 0;
    for (const std::string& entry : MetaConstsManager::metaConsts->analyticsEventSampling) { // "ReceiveItem:50:GB:US"
        const std::vector<std::string_view> parts = StringHelper::Split(entry, ":");
        const reflect::Enumerator* kind = parts.size() >= 3 ? reflect::TypeOf<EventIndexes>()->FindEnumerator(parts.front()) : nullptr;
        // The sample entry gives 50 to players in GB or US. A later match for the same kind
        // replaces an earlier one, and a rate that can't be read becomes 0, which silences that
        // kind.
        if (kind && std::any_of(parts.begin() + 2, parts.end(), &IsMeant))
            rates[static_cast<std::size_t>(kind->value)] = FromText<std::int32_t>(parts[1]).value_or(0);
    }
}

bool SessionData::CanLogEvent(EventIndexes kind) const
{
    eventProps->clear();
    if (!*eventSamplingRates)
        return false;
    const std::int32_t rate = (**eventSamplingRates)[static_cast<std::size_t>(kind)];
    // Assignments run from 0 to 99, so a rate of 50 admits 0 to 49, 100 admits everybody and 0
    // nobody.
    if (user.userSamplingAssignment >= rate)
        return false;
    (*eventProps)["sampling_rate"] = rate;
    return true;
}

void SessionData::BuildExperiments()
{
    user.experimentNames.clear();
    user.experimentGroups.clear();
    user.experimentList.clear();
    const std::string& installCountry = ProfileManager::Instance()->InstallCountry();
    const std::string country = installCountry.empty() ? LanguageManager::Instance()->SystemCountryCode() : installCountry;
    for (const MetaExperiments& experiment : *MetaExperimentsManager::experiments) {
        if (!TakesPart(experiment, country))
            continue;
        // Needs experimentSamplingAssignment to be filled already: while it is empty, no
        // experiment gets a group.
        const std::optional<std::size_t> group = ChooseGroup(experiment, user.experimentSamplingAssignment);
        if (!group) {
            AnalyticsDataManager::LogError(fmt::format("The experiment {} has no group for this player.", experiment.experimentName));
            continue;
        }
        user.experimentNames.push_back(experiment.experimentName);
        user.experimentGroups.push_back(experiment.groupNames[*group]);
        user.experimentList.push_back(experiment.experimentName + ":" + experiment.groupNames[*group]);
    }
    AnalyticsDataManager::LogInfo(fmt::format("Experiments: {}", fmt::join(user.experimentList, ",")));
}

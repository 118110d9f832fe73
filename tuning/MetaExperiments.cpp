/*
 * Turns the JSON list of experiments into one shared table and works out which variant a player
 * has. LoadData requests the file, and Load replaces the table with the entries whose dates are
 * valid. FindField then gives the experiment for a constant, whose index methods turn the player's
 * random number into a variant.
 */
#include "tuning/MetaExperiments.h"

#include "data/DataFileProvider.h"
#include "data/ZubJson.h"
#include "engine/Log.h"
#include "engine/NumberText.h"
#include "player/ProfileManager.h"

namespace
{

constexpr const char* fileName = "Experiments.JSON";

/// By the player's random number, from 0 to 100.
std::int32_t CalcIndex(std::int32_t length, std::int32_t randomIndex)
{
    const float random = ProfileManager::Instance()->Random(static_cast<std::size_t>(randomIndex));
    // With 3 variants, 50 gives floor(1.5) = 1, while 100 gives 3, which the clamp lowers to 2.
    // The length must be at least 1, or the clamp's bounds would cross.
    return std::clamp(ToInteger(std::floor(random * static_cast<float>(length) / 100)), 0, length - 1);
}

void Load(std::string_view json)
{
    std::vector<MetaExperiments> experiments = ZubJson::ToRecords<MetaExperiments>(json, fileName);
    // Both times are filled in before the table is replaced, because the index methods compare the
    // first login with them.
    std::erase_if(experiments, [](MetaExperiments& experiment) {
        const auto start = SafeExtractServerTime(experiment.startDate, experiment.startHour);
        const auto end = SafeExtractServerTime(experiment.endDate, experiment.endHour);
        if (!start || !end) {
            Log::Warning(fmt::format("{}: {} is left out, since it has no such day.", fileName, experiment.experimentName));
            return true;
        }
        experiment.startDT = *start;
        experiment.endDT = *end;
        return false;
    });
    MetaExperimentsManager::experiments = std::move(experiments);
}

} // namespace

std::int32_t MetaExperiments::GetIndexDuring(std::int32_t length) const
{
    const bool takesPart = !newOnly || ProfileManager::Instance()->FirstLogin() >= startDT.Time();
    return takesPart ? CalcIndex(length, randomIndex) : 0;
}

std::int32_t MetaExperiments::GetIndexAfter(std::int32_t length) const
{
    const DateTime firstLogin = ProfileManager::Instance()->FirstLogin();
    if (persist && (!newOnly || (firstLogin > startDT.Time() && firstLogin < endDT.Time())))
        return CalcIndex(length, randomIndex);
    // An index outside the variants, such as 3 of 3, also falls back to the first.
    return winningIndex >= 0 && winningIndex < length ? winningIndex : 0;
}

void MetaExperimentsManager::LoadData(IDataFileProvider& provider)
{
    provider.RequestDataFile2(fileName, Bind(&Load));
}

const MetaExperiments* MetaExperimentsManager::FindField(std::string_view field)
{
    const auto names = [&](const MetaExperiments& experiment) { return std::ranges::count(experiment.testVariables, field) > 0; };
    const auto found = std::ranges::find_if(experiments->rbegin(), experiments->rend(), names); // The last one counts.
    if (found == experiments->rend())
        return nullptr;
    const std::vector<std::string>& countries = found->testCountries;
    const bool isHere = countries.empty() || std::ranges::count(countries, ProfileManager::Instance()->InstallCountry()) > 0;
    // The country is checked only after the search, so a last match for other countries gives null
    // even if an earlier experiment would fit.
    return isHere ? &*found : nullptr;
}

#include "tuning/MetaExperiments.described.h"

/*
 * Records how score, kills and deaths grow during a play, and turns such recordings into curves
 * that are looked up by mission and final score. LogScore collects the entries; Finalise has to
 * come before WriteToFile, as the ranges and the normalising rest on the final values it sets. The
 * build step gathers the recordings into one file, with the entries packed as strings and the
 * ranges worked out for each mission. Read unpacks and normalises them, so what a lookup gives are
 * fractions and no longer counts.
 */
#include "missions/play/arena/MissionScoringProfile.h"

#include <algorithm>
#include <cstdlib>
#include <ctime>
#include <numeric>

#include <fmt/chrono.h>

#include "engine/Files.h"
#include "engine/Json.h"
#include "engine/Log.h"
#include "engine/Map.h"
#include "engine/NumberText.h"

// ---- Recording

MissionScoringProfile MissionScoringProfile::Initialise(std::string region, std::string mission, std::string stage)
{
    const char* user = std::getenv("USER"); // NOLINT(concurrency-mt-unsafe)
    // A null pointer must not reach the string's constructor, so a missing variable becomes an
    // empty name.
    return {.username = user ? user : "",
            .dateTime = fmt::format("{:%Y%m%d_%H%M}", fmt::localtime(std::time(nullptr))),
            .region = std::move(region),
            .mission = std::move(mission),
            .stage = std::move(stage)};
}

void MissionScoringProfile::LogScore(float time, int score, int kills, int deaths, bool forceAdd)
{
    constexpr float minTimeBetweenScoringEntries = 1;

    // Both maxima are taken before anything can return, so maxTime goes on growing while the
    // entries themselves are dropped as unchanged.
    maxTime = std::max(maxTime, time);
    maxScore = std::max(maxScore, score);
    const ScoringEntry entry{time, static_cast<float>(score), static_cast<float>(kills), static_cast<float>(deaths)};
    if (!scoringEntries.empty()) {
        ScoringEntry& last = scoringEntries.back();
        if (!forceAdd && last.score == entry.score && last.kills == entry.kills && last.deaths == entry.deaths)
            return;
        // A forced entry replaces a young one, too. The time moves along with it: if an entry at
        // 10.0 is replaced at 10.4, a change at 11.2 is only 0.8 seconds later and replaces it
        // again.
        if (time - last.time < minTimeBetweenScoringEntries) {
            last = entry;
            return;
        }
    }
    scoringEntries.push_back(entry);
}

void MissionScoringProfile::Finalise(float time, int score, int kills, int deaths)
{
    // Forced, so that the curve reaches the end of the play even if nothing has changed since the
    // last entry.
    LogScore(time, score, kills, deaths, true);
    finalScore = score;
    finalKills = kills;
    finalDeaths = deaths;
}

std::string MissionScoringProfile::GetOutputFilename() const
{
    return fmt::format("score_{}_{}.json", GetMissionID(), dateTime);
}

void MissionScoringProfile::WriteToFile(const std::filesystem::path& folder) const
{
    std::filesystem::create_directories(folder);
    Files::Replace(folder / GetOutputFilename(), ToJson(*this));
}

// ---- Reading

void MissionScoringProfile::Normalise()
{
    // Below these, the curve would only be a few large steps.
    constexpr int linearThresholdScore = 10, linearThresholdKills = 2, linearThresholdDeaths = 3;

    for (ScoringEntry& entry : scoringEntries) {
        // Has to come before the values, which may take over the normalised time. A play without
        // any length keeps its times, as there is nothing to divide by.
        if (maxTime != 0)
            entry.time /= maxTime;
        const auto normalise = [&](float& value, int end, int threshold) {
            // With a final score of 2000, an entry of 500 becomes 0.25; with a single kill at the
            // end, the kills just follow the time. The threshold also keeps a final value of 0
            // from becoming the divisor. If the score was higher on the way than at the end, the
            // curve goes above 1: 2500 gives 1.25.
            value = end < threshold ? entry.time : value / static_cast<float>(end);
        };
        normalise(entry.score, finalScore, linearThresholdScore);
        normalise(entry.kills, finalKills, linearThresholdKills);
        normalise(entry.deaths, finalDeaths, linearThresholdDeaths);
    }
}

void MissionScoringProfile::ConvertScoringEntriesToStrings()
{
    // Keeps the strings of an earlier call, which would otherwise be wiped by a second one.
    if (scoringEntries.empty())
        return;
    seStrings.clear();
    // Meant for entries that still hold counts. After Normalise, a fraction such as 0.25 would not
    // survive ToInteger.
    for (const ScoringEntry& entry : scoringEntries)
        seStrings.push_back(
            fmt::format("{:.2f},{},{},{}", entry.time, ToInteger(entry.score), ToInteger(entry.kills), ToInteger(entry.deaths)));
    scoringEntries.clear();
}

void MissionScoringProfile::ConvertScoringEntriesFromStrings()
{
    if (seStrings.empty())
        return;
    scoringEntries.clear();
    for (const std::string& text : seStrings) {
        std::vector<float> numbers;
        // Stops at a fifth number, which is enough to tell that the text has too many.
        // "12.50,1500,3,0" ends after the fourth, where no comma is left. What can't be read as a
        // number counts as 0.
        for (std::string_view rest = text; numbers.size() <= 4;) {
            const std::size_t comma = rest.find(',');
            numbers.push_back(FromText<float>(rest.substr(0, comma)).value_or(0));
            if (comma == rest.npos)
                break;
            rest.remove_prefix(comma + 1);
        }
        scoringEntries.push_back(numbers.size() == 4 ? ScoringEntry{numbers[0], numbers[1], numbers[2], numbers[3]} : ScoringEntry());
    }
    seStrings.clear();
}

const ScoringEntry* MissionScoringProfile::GetScoringEntryAtTime(float time) const
{
    if (scoringEntries.empty())
        return nullptr;
    const auto next = std::ranges::upper_bound(scoringEntries, time, {}, &ScoringEntry::time);
    // With entries at 0.1 and 0.5, a time of 0.05 gives the first and 0.9 the second. The pointer
    // leads into the vector and lasts only as long as that isn't changed.
    return next == scoringEntries.begin() ? &*next : &*std::prev(next);
}

// ---- The profiles of a mission

void MissionScoringProfileGroup::InitRanges()
{
    // GetProfileByScore uses the index of a range for the profile, so both lists must keep this
    // same order.
    std::ranges::stable_sort(profiles, {}, &MissionScoringProfile::finalScore);
    ranges.clear();
    for (const MissionScoringProfile& profile : profiles) {
        // The border lies halfway between two neighbours: final scores of 100 and 200 give the
        // ranges 0 to 150 and 150 to the largest integer.
        const int border = ranges.empty() ? 0 : std::midpoint(ranges.back().score, profile.finalScore);
        if (!ranges.empty())
            ranges.back().maxScore = border;
        ranges.push_back({.score = profile.finalScore, .minScore = border, .maxScore = std::numeric_limits<std::int32_t>::max()});
    }
}

const MissionScoringProfile* MissionScoringProfileGroup::GetProfileByScore(int score) const
{
    // A border belongs to two ranges, and the first one wins: 150 goes to the profile with 100. A
    // negative score finds none, as the first range begins at 0.
    const auto range = std::ranges::find_if(ranges, [&](const auto& each) { return each.minScore <= score && score <= each.maxScore; });
    const auto index = static_cast<std::size_t>(range - ranges.begin());
    // The ranges come from the data file and aren't worked out again on reading, so there might be
    // more of them than profiles.
    return range != ranges.end() && index < profiles.size() ? &profiles[index] : nullptr;
}

// ---- All profiles

MissionScoringProfileManager MissionScoringProfileManager::Read(std::string_view json)
{
    MissionScoringProfileManager manager;
    try {
        manager = FromJson<MissionScoringProfileManager>(json);
    } catch (const JsonError&) {
        Log::Exception("The score profiles"); // The arena can do without them.
        return {};
    }
    for (MissionScoringProfileGroup& group : manager.profileGroups)
        for (MissionScoringProfile& profile : group.profiles) {
            // First the strings, as Normalise works on the entries and would find none.
            profile.ConvertScoringEntriesFromStrings();
            profile.Normalise();
        }
    return manager;
}

const MissionScoringProfile* MissionScoringProfileManager::GetScoringProfile(std::string_view missionID, int score) const
{
    // A group has no ID of its own and goes by its first profile, so the empty ones have to be
    // skipped before front() is called.
    const auto group = std::ranges::find_if(
        profileGroups, [&](const auto& each) { return !each.profiles.empty() && each.profiles.front().GetMissionID() == missionID; });
    return group == profileGroups.end() ? nullptr : group->GetProfileByScore(score);
}

std::filesystem::path MissionScoringProfileManager::BuildConcatenatedScoreProfilesJSON(const std::filesystem::path& recordings,
                                                                                       const std::filesystem::path& output)
{
    std::vector<std::filesystem::path> files;
    for (const auto& file : std::filesystem::recursive_directory_iterator(recordings))
        if (file.path().extension() == ".json")
            files.push_back(file.path());
    std::ranges::sort(files); // So that the same recordings make the same file everywhere.

    Map<std::string, MissionScoringProfileGroup> groups;
    for (const std::filesystem::path& file : files) {
        try {
            auto profile = FromJsonFile<MissionScoringProfile>(file);
            // The counts are stored as they were recorded; only Read makes fractions of them.
            profile.ConvertScoringEntriesToStrings();
            groups[profile.GetMissionID()].profiles.push_back(std::move(profile));
        } catch (const JsonError&) {
            Log::Exception(file.string()); // The others are worth having.
        }
    }
    MissionScoringProfileManager manager;
    std::string summary;
    for (auto& [mission, group] : groups) {
        group.InitRanges();
        // After InitRanges, so the list goes by final score, and before the group is moved into
        // the manager, which leaves nothing to list.
        for (const MissionScoringProfile& profile : group.profiles)
            summary += fmt::format("{}/{}/{}: {} {} {}\n", profile.region, profile.mission, profile.stage, profile.finalScore,
                                   profile.finalKills, profile.finalDeaths);
        manager.profileGroups.push_back(std::move(group));
    }
    std::filesystem::create_directories(output);
    Files::Replace(output / "AllScoreProfiles.json", ToJson(manager));
    // Ends in .txt, so the next build doesn't take it for a recording.
    Files::Replace(recordings / "FakeScoreInfo.txt", summary);
    return output / "AllScoreProfiles.json";
}

#include "missions/play/arena/MissionScoringProfile.described.h"

/*
 * Turns a score into a place on a road of tiles. MakeMilestones pairs scores with lengths,
 * GetTrackPoint interpolates between the two around the score, and GetTileFill cuts the result
 * into single tiles.
 */
#include "frontend/challenges/ChallengeTrack.h"

#include <algorithm>
#include <vector>

namespace
{

/// Between two of them the road fills evenly.
struct Milestone {
    float score;
    float tiles;
};

std::vector<Milestone> MakeMilestones(std::span<const int> thresholds, TrackTiles tiles)
{
    std::vector<Milestone> road{{0, 0}};
    const auto count = static_cast<float>(thresholds.size());
    // Thresholds 100 and 200 give (100, 0.5), (200, 1.5) and (200, 2): reaching the last one fills
    // its tile at once.
    if (tiles == TrackTiles::Rewards) {
        for (std::size_t i = 0; i < thresholds.size(); ++i)
            road.push_back({float(thresholds[i]), float(i) + 0.5f});
        road.push_back({float(thresholds.back()), count});
        return road;
    }
    const auto last = static_cast<float>(thresholds.back());
    // Half the last step. For 100 and 200 it's 50, so the road runs through (25, 1), (100, 2.5)
    // and (200, 4.5) and ends at (225, 5).
    const float lastStep = (last - (thresholds.size() < 2 ? 0 : float(thresholds[thresholds.size() - 2]))) / 2;
    road.push_back({float(thresholds.front()) / 4, 1});
    for (std::size_t i = 0; i < thresholds.size(); ++i)
        road.push_back({float(thresholds[i]), 2 * float(i) + 2.5f});
    road.push_back({last + lastStep / 2, 2 * count + 1});
    return road;
}

} // namespace

std::size_t CountTiles(std::size_t thresholds, TrackTiles tiles)
{
    return tiles == TrackTiles::Rewards ? thresholds : 2 * thresholds + 2;
}

TrackPoint GetTrackPoint(std::span<const int> thresholds, float score, TrackTiles tiles)
{
    constexpr float leastWay = 0.25f; ///< so that the vehicle is seen

    if (thresholds.empty())
        return {};
    TrackPoint point;
    point.reached =
        static_cast<int>(std::ranges::upper_bound(thresholds, score, {}, [](int each) { return float(each); }) - thresholds.begin()) - 1;
    const std::vector<Milestone> road = MakeMilestones(thresholds, tiles);
    // The first milestone above the score, so the divisor below is never zero, even where two
    // share a score. In the Rewards example, 150 gives 0.5 + 50 / 100 * 1 = 1.
    const auto next = std::ranges::upper_bound(road, score, {}, &Milestone::score);
    if (next == road.end())
        point.filled = road.back().tiles;
    else if (next != road.begin())
        point.filled = std::prev(next)->tiles +
                       (score - std::prev(next)->score) / (next->score - std::prev(next)->score) * (next->tiles - std::prev(next)->tiles);
    point.vehicle = std::max(point.filled, leastWay);
    point.view = std::min(point.filled, static_cast<float>(CountTiles(thresholds.size(), tiles)));
    return point;
}

float GetTileFill(const TrackPoint& point, std::size_t tile)
{
    // With 1.5 filled, tile 0 gives 1, tile 1 gives 0.5 and tile 2 gives 0.
    return std::clamp(point.filled - static_cast<float>(tile), 0.f, 1.f);
}

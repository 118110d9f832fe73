// ChallengeTrack.h: where a score lies on the season's road, which has a tile for each reward.
#pragma once

#include <span>

/// Lengths are in tiles, from the beginning of the road.
struct TrackPoint {
    float filled = 0;
    int reached = -1;  ///< the last threshold that the score has reached; -1 for none
    float vehicle = 0; ///< where its front is: it never leaves the road
    float view = 0;    ///< what is to be in the middle of the picture
};

/// How the tiles lie between the thresholds, each of which is in the middle of its own.
enum class TrackTiles {
    Rewards, ///< there are no others
    Gaps     ///< there is one before the first threshold, one between two, and one after the last
};

/// The thresholds rise. Without any the road is empty.
TrackPoint GetTrackPoint(std::span<const int> thresholds, float score, TrackTiles tiles = TrackTiles::Rewards);
std::size_t CountTiles(std::size_t thresholds, TrackTiles tiles);
/// How much of that tile is filled, from 0 to 1.
float GetTileFill(const TrackPoint& point, std::size_t tile);

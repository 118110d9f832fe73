// ServerProbe.h: asks every half minute whether the game server can be reached, and what time it is there.
#pragma once

#include <cstdint>
#include <memory>

#include "server/ServerTime.h"

enum class MetaConnectivity : std::int32_t {
    Undefined = 0, ///< not known yet
    Unreachable = 1,
    Wrong = 2, ///< something else answers, such as the sign-in page of a hotel's network
    OK = 3
};

/// What two clocks said at the same time. At first the earliest moment.
struct ProbedClocks {
    DateTime local = ServerTime().Time(); ///< the device's, in UTC, when it asked
    DateTime server = ServerTime().Time();
};

class ServerProbe
{
public:
    ServerProbe();
    ~ServerProbe();

    /// Each frame.
    void Update();
    MetaConnectivity GetConnectivity() const { return connectivity; }

    /// Of the last good answer.
    const ProbedClocks& GetClocks() const { return clocks; }

    /// Forgets what it knows, and asks again: in the next frame, or a while after the last question if that has failed.
    void RetryConnectivity();
    /// The next answer that takes less than that many seconds sets the clock. Usually that does only the quickest so far, which tells
    /// the time best.
    void RetryTimeSync(std::int32_t seconds) { bestTime = seconds; }

private:
    void Receive(double roundTrip);

    std::unique_ptr<class WebRequest> request; ///< null between two questions
    MetaConnectivity connectivity;
    ProbedClocks clocks;
    DateTime localStart{};
    int failures = 0; ///< since the last good answer
    double nextStart;
    double start = 0;
    double bestTime;
};

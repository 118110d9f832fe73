// StandInTest.h: a game that talks to the stand-in server, for tests of what asks for more than a reply or two.
#pragma once

#include <optional>

#include "standin/StandIn.h"
#include "tests/support/AwaitThat.h"
#include "tests/support/TemporaryFolder.h"

/// Whatever day it is, the server's clock begins at the same moment, and goes on with the game's: only frames let time pass. Both have
/// folders of their own. The server has the new player of the sample, and the data files that the test writes.
class StandInTest : public testing::Test
{
protected:
    StandInTest();

    /// A Wednesday in the midst of a season of challenges, so that no day, week, month or season ends during a test.
    static constexpr DateTime beginning = std::chrono::sys_days(std::chrono::December / 23 / 2026) + std::chrono::hours(12);

    /// The game talks to this one, as it does from the beginning.
    void UseServer() const;
    /// From now on the server has all that ./play's has. Its files are links: Files::Replace takes the place of one, and writing into one
    /// would change the sample.
    void UseSample() const;
    void WriteDataFile(const std::string& name, std::string_view content) const;
    /// As the text file that ServerFaults reads.
    void SetFaults(std::string_view json) const;
    /// At the same address.
    void RestartServer();

    static inline bool isServerLate = false; ///< because the last faults say so

    const TemporaryPersistentFolder folder; ///< the game's
    const TemporaryFolder serverFolder;
    std::optional<StandIn> server;
};

// PatchProgress.h: how far a run of the patcher is. Each byte counts once when it arrives, once unpacked and once applied.
#pragma once

#include <cstdint>

#include "engine/Callback.h"

/// All in bytes.
struct ProgressBar {
    std::int64_t current = 0;
    std::int64_t total = 0;
    std::int32_t lastFrameCount = -1; ///< in which it was last reported
};

struct PatchProgress {
    using Report = Callback<void(std::string_view name, float progress)>;

    /// Reports the progress of all, once in a frame for each bar, and when one is complete.
    void Update(ProgressBar PatchProgress::* bar, std::int64_t bytes, const Report& report);
    /// From 0 to 1, and 0 if there is nothing to do.
    float Get() const;

    ProgressBar download;
    ProgressBar unpack;
    ProgressBar patch;
};

/*
 * Adds bytes to one of three bars and reports the share that all three have reached together.
 */
#include "content/patch/PatchProgress.h"

#include "engine/Time.h"

void PatchProgress::Update(ProgressBar PatchProgress::* bar, std::int64_t bytes, const Report& report)
{
    ProgressBar& updated = this->*bar;
    updated.current += bytes;
    // A full bar is reported even if it had its turn in this frame, or else the end could go
    // unseen.
    if (updated.lastFrameCount == Time::frameCount && updated.current != updated.total)
        return;
    updated.lastFrameCount = Time::frameCount;
    if (report)
        report("Apply", Get());
}

float PatchProgress::Get() const
{
    const std::int64_t total = download.total + unpack.total + patch.total;
    const std::int64_t current = download.current + unpack.current + patch.current;
    return total == 0 ? 0 : static_cast<float>(static_cast<double>(current) / static_cast<double>(total));
}

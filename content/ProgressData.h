// ProgressData.h: how far downloads are, as a bar shows it.
#pragma once

#include <vector>

#include "core/IProgress.h"
#include "engine/Map.h"

/// What is displayed rises to what is reported by the whole bar in a second, and never falls.
class ProgressData final : public IProgress
{
public:
    /// Once in each frame in which it shows.
    void Update();

    void SetContextWeight(std::string_view context, float weight) override;
    void AddProgressGroup(std::string_view context, std::string_view group) override;
    void SetGroupDataSize(std::string_view group, std::int64_t bytes) override;
    void SetProgress(std::string_view group, float progress) override;

    bool ProgressComplete() const override;
    bool ProgressTargetComplete() const override;
    /// Throws std::out_of_range for unknown contexts.
    Completion ProgressComplete(std::span<const std::string> contexts) const override;
    void OnUserCancel() override {}
    void ForceComplete(bool value) override { forceComplete = value; }

    /// As displayed: of everything, or of a context. 0 for an unknown one.
    float ProgressCurrent() const { return progressCurrent; }
    float ProgressCurrent(const std::string& context) const;
    float ProgressContextWeight(const std::string& context) const;

    struct Sizes {
        std::int64_t total = 0;
        std::int64_t done = 0;
    };
    /// In bytes, of the groups whose size is known.
    Sizes DisplaySizes() const;

private:
    struct Context {
        std::vector<std::string> groups;
        float target = 0;
        float current = 0;
    };

    Map<std::string, Context> contexts;
    Map<std::string, float> weights;
    Map<std::string, std::int64_t> groupSizes;
    Map<std::string, float> groupProgress;
    float progressTarget = 0;
    float progressCurrent = 0;
    bool forceComplete = false;
};

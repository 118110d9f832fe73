// IProgress.h: whom loaders and downloads tell how far they are, such as the boot screen's bar.
#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

/// Progress is that of groups, such as one for each content pack. Groups belong to contexts, such as "DLC" for all downloads.
class IProgress
{
public:
    struct Completion {
        bool target = false;    ///< all is loaded
        bool displayed = false; ///< and the player has seen the bar reach its end
    };

    virtual ~IProgress() = default;

    /// The context's part of the whole, from 0 to 1. A context that has none counts fully.
    virtual void SetContextWeight(std::string_view context, float weight) = 0;
    /// An empty group only makes the context known.
    virtual void AddProgressGroup(std::string_view context, std::string_view group) = 0;
    virtual void SetGroupDataSize(std::string_view group, std::int64_t bytes) = 0;
    /// From 0 to 1. It never goes back, and unknown groups are ignored.
    virtual void SetProgress(std::string_view group, float progress) = 0;

    /// Of everything, as the player sees it and as it is.
    virtual bool ProgressComplete() const = 0;
    virtual bool ProgressTargetComplete() const = 0;
    /// Of some contexts, which must be known.
    virtual Completion ProgressComplete(std::span<const std::string> contexts) const = 0;

    /// The player has cancelled the work, or it failed before it began.
    virtual void OnUserCancel() = 0;
    /// Whether everything counts as complete, however far it is.
    virtual void ForceComplete(bool value) = 0;
};

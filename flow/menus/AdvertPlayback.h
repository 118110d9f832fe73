// AdvertPlayback.h: shows adverts in the menus, which meanwhile wait unseen.
//
//     if (co_await AdvertPlayback::PlayUIAdMovie(zone) == AdvertResult::Success)
//         co_await ClaimReward();
#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "engine/Ref.h"
#include "engine/Task.h"

class SceneObject;

enum class AdvertResult : std::int32_t { Success = 0, Failure = 1, QuantityBlocked = 2, Skipped = 3 };

/// A place in the game that has an advert. Whoever knows the networks implements it.
class AdvertZone : public std::enable_shared_from_this<AdvertZone>
{
public:
    virtual ~AdvertZone() = default;
    /// Nothing if the player can see one now.
    virtual std::optional<AdvertResult> WhyNot() const = 0;
    /// Shows it over everything else, until the player has seen or left it.
    virtual Task<AdvertResult> Show() = 0;
};

class AdvertPlayback
{
public:
    /// The roots are objects that are hidden, too. Without a zone it fails at once.
    static Task<AdvertResult> PlayUIAdMovie(std::shared_ptr<AdvertZone> zone, std::vector<Ref<SceneObject>> currentRoots = {});
};

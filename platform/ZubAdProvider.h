// ZubAdProvider.h: an advert network of the device. ZubAdManager talks to it for the whole game.
#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "engine/Callback.h"
#include "engine/GlobalState.h"
#include "engine/Task.h"

/// A placement is a spot for adverts by the name that the network gave it, such as "energy2".
enum class ZubPlacementState : std::int32_t {
    Ready = 0,
    NotAvailable = 1, ///< it was never loaded
    Disabled = 2,
    Waiting = 3, ///< it's being loaded
    NoFill = 4   ///< nobody advertises there now
};

class ZubAdProvider : public std::enable_shared_from_this<ZubAdProvider>
{
public:
    virtual ~ZubAdProvider() = default;

    /// By which analytics know it.
    virtual std::string GetName() const = 0;
    /// Once, before anything else. The id is that under which the network knows the game, and may be empty. Adverts are loaded one by one
    /// as they are asked for, or else as the network likes.
    virtual void Initialize(const std::string& gameID, bool loadsOnRequest) = 0;
    /// Whether the player has agreed that it learns of him.
    virtual void SetConsent(bool isGranted) = 0;
    virtual void SetDebug(bool isEnabled) = 0;

    virtual ZubPlacementState CheckPlacementState(const std::string& placement) const = 0;
    virtual void Load(const std::string& placement) = 0;
    /// Declined if the player leaves it early. It calls back when it covers the screen. The network's server tells ours whom it was shown
    /// to, by the last text, which may be empty.
    virtual Task<Outcome> Show(std::string placement, std::string player, Callback<void()> whenBegun) = 0;

    /// Null where there is none. Set before the game boots.
    static inline Global<std::shared_ptr<ZubAdProvider>> service;
};

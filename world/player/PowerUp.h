// PowerUp.h: what a player can switch on for a few seconds: a scanner, a supercharged weapon, or slow motion.
//
// The HUD has a button for each, which owns its time: it calls OnUse when the player wants it, OnRunning in each frame, and OnStop.
#pragma once

#include <memory>
#include <string_view>

#include "world/player/PowerUpType.h"

enum class Controls : std::int32_t;

/// What a power-up needs of its button. It's a component.
class PowerUpButton
{
public:
    virtual ~PowerUpButton() = default;

    /// All of its time is left, and runs from now on or once somebody says so.
    virtual void SetTimer(bool startNow) = 0;
    virtual bool HasTimer() const = 0;
    /// From a use to its end.
    virtual bool InUse() const = 0;
    /// Counts one use, of those that the mission allows.
    virtual void IncUsed() = 0;
    /// Begins the effect.
    virtual void OnStart() = 0;
    /// Ends the use, whether its time runs or not.
    virtual void Abort() = 0;
    /// Shows anew how many the player has.
    virtual void Refresh() = 0;

    bool hidden = false;        ///< whatever the HUD shows otherwise
    bool forceQuantity = false; ///< the next use is a present, and takes no card
};

class PowerUp
{
public:
    struct Facts {
        PowerUpType type;
        std::string_view commodity;   ///< the friendly id of the card of which each use takes one
        std::string_view displayName; ///< the key of a text
        std::string_view timeBarIcon; ///< a sprite
        Controls control;
        std::string_view lesson;   ///< that explains it
        std::string_view hudEvent; ///< what a lesson may wait for
    };

    /// Null for other types.
    static std::unique_ptr<PowerUp> Create(PowerUpType type);
    virtual ~PowerUp() = default;

    const Facts& GetFacts() const { return facts; }
    /// In real seconds.
    virtual float GetDuration() const = 0;
    /// The player's figure has the gadget or the gun for it.
    virtual bool HasMeans() const = 0;

    /// False if he can't use it now, which changes nothing.
    virtual bool OnUse(PowerUpButton& button) = 0;
    /// False if it has begun already.
    virtual bool OnStart();
    /// False ends it at once.
    virtual bool OnRunning() { return true; }
    /// False if it hadn't begun.
    virtual bool OnStop();
    /// Forgets that it was used, which ends no effect.
    void Reset() { used = started = false; }

    // While the player storms a room. These return whether they hide the button, or put it back as it was.
    virtual bool OnBreach(PowerUpButton& /*button*/) { return false; }
    virtual bool OnBreachEnd(PowerUpButton& /*button*/) { return false; }

    /// Takes one of the player's cards, and begins the effect. The time runs from now on or later.
    void Consume(PowerUpButton& button, bool startNow) const;

protected:
    explicit PowerUp(const Facts& facts) : facts(facts) {}

    /// It's in use, or a lesson wants something else of the player.
    bool IsRefused() const;
    void Hide(PowerUpButton& button);
    void ShowAgain(PowerUpButton& button) const { button.hidden = wasHidden; }

    bool used = false;

private:
    const Facts& facts;
    bool started = false;
    bool wasHidden = false;
};

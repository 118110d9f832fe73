// WeaponAnims.h: how the parts of a weapon's model move as its carrier fires and reloads.
//
// Below the weapon lie objects that each show one movement by a timeline: see WeaponController::SetWeaponAnims. Below these, a
// WeaponAnimSource moves the WeaponAnimTarget of the same name, which is the part of the model.
#pragma once

#include <string>

#include "engine/Callback.h"
#include "engine/Component.h"
#include "timeline/TimelineCallbacks.h"
#include "world/weapons/WeaponAnimTypeID.h"

class Animator;

/// One movement, beside its timeline. It belongs to the weapon above it.
class WeaponAnimRoot final : public Component
{
    REFLECTED_OBJECT(WeaponAnimRoot)

public:
    WeaponAnimTypeID animTypeID = WeaponAnimTypeID::None;

    /// Null if there is none.
    TimelineController* GetTimeline();
    // These do nothing without a timeline.

    /// In seconds. It stays there, and no longer plays by itself.
    void SetAnimTime(float time);
    /// With forceUpdate it shows at once.
    void PlayAnimRange(std::string_view range, bool forceUpdate);
    using EventHandler = Callback<TimelineEventCallbackData::ReturnType(const TimelineEventCallbackData&)>;
    /// In place of all others that listen.
    void SetCallBackDelegate(const EventHandler& handler);

private:
    Ref<TimelineController> timeline;
};

/// A part that moves.
class WeaponAnimPart : public Component
{
    REFLECTED_OBJECT(WeaponAnimPart)

public:
    enum class WeaponAnimComponentID : std::int32_t {
        None = 0,
        Magazine = 1,
        MagazineRound = 2,
        Bolt = 3,
        BoltHandle = 4,
        ChargeHandle = 5,
        Round01 = 6,
        Round02 = 7,
        Round03 = 8,
        Round04 = 9,
        Round05 = 10,
        Round06 = 11,
        Round07 = 12,
        Round08 = 13,
        Round09 = 14,
        Round10 = 15,
        Slider = 16,
        Hammer = 17,
        Barrel = 18,
        DustCover = 19
    };

    WeaponAnimComponentID animComponentID = WeaponAnimComponentID::None;
    std::string animComponentName; ///< in place of the id's name. Case doesn't matter

    std::string_view GetPartName() const;
};

/// Lies on the part itself.
class WeaponAnimTarget final : public WeaponAnimPart
{
    REFLECTED_OBJECT(WeaponAnimTarget)
};

/// Has the part follow it: both stand alike to what they hang at.
class WeaponAnimSource final : public WeaponAnimPart
{
    REFLECTED_OBJECT(WeaponAnimSource)

public:
    void WhenEnabled() override { isSearched = false; }
    void EachFrameLate() override;

private:
    Transform* FindTarget() const;

    Ref<Transform> animTarget; ///< null if the weapon has none
    bool isSearched = false;
};

/// Tells an animator of the weapon or its scope what is done with it.
class WeaponAnimator final : public Component
{
    REFLECTED_OBJECT(WeaponAnimator)

public:
    Ref<Animator> animator; ///< without it nothing happens

    void StartReload() { Set("bReloading", true); }
    void StopReload() { Set("bReloading", false); }
    void StartSuperCharge() { Set("bSuperCharged", true); }
    void StopSuperCharge() { Set("bSuperCharged", false); }
    void SetSpeed(float speed);

private:
    void Set(std::string_view parameter, bool value);
};

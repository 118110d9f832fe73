// SMk_Base.h: what a scenario stores about a marker of its level. Each kind of marker has a record of its own.
#pragma once

#include <memory>
#include <string>

#include "engine/Math.h"
#include "engine/Ref.h"

class MarkUp;

/// Belongs to the scenario. The marker and what it has placed share it, always as TRANSIENT: a template's copy must not have its own.
/// A class needs REFLECTED_OBJECT.
class SMk_Base : public std::enable_shared_from_this<SMk_Base>
{
    REFLECTED(SMk_Base)

public:
    virtual ~SMk_Base() = default;
    const reflect::Type& GetType() const { return GetActualType(); }

    /// The marker in the level, or null.
    MarkUp* MarkUpVal() const;
    /// Makes this the marker's record, too.
    void SetMarkUpVal(MarkUp* marker);
    /// Stores where the marker is now.
    void UpdateMarkupTransforms();

    /// Once its marker is there, while the level is built. Switches the marker off if it doesn't start active.
    virtual void PrepFromLoad();
    /// Once all records have their markers.
    virtual void PostScenarioSetup();

    std::string markupID; ///< the marker's name, by which all look for it
    Vector3 markUpPos;
    Vector3 markupRot; ///< Euler angles in degrees
    // What the next four mean depends on the kind and on who reads them. Below 0 for nothing.
    float radius = -1;
    float radius2 = -1;
    float value1 = -1;
    float value2 = -1;
    Color dbgColor = Color::white;
    bool startActive = true;

private:
    virtual const reflect::Type& GetActualType() const { return reflectedType; }

    TRANSIENT Ref<MarkUp> markUpVal;
};

/// Only a place that others know by name.
class SMk_Empty final : public SMk_Base
{
    REFLECTED_OBJECT(SMk_Empty)

public:
    float markUpRotY = 0; ///< in degrees
};

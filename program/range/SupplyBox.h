// SupplyBox.h: where the player buys slow motions, and uses them up. What he has changes at the game server.
#pragma once

#include <string>

#include "engine/Component.h"
#include "program/range/Hittable.h"

/// A shot at it asks for its service, once at a time. The label stands above it.
class SupplyBox : public Component, public Hittable
{
    REFLECTED_OBJECT(SupplyBox)

public:
    std::string label;    ///< the key of its text
    std::string purchase; ///< the id of what it sells; or else
    std::string uses;     ///< the friendly id of the card of which it takes one

    void WhenEnabled() override;
    void WhenDisabled() override;
    bool Hit() override;

private:
    Task<> Serve();
    void DrawLabel();

    bool isBusy = false;
};

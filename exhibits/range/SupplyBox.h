// SupplyBox.h: where the player buys slow motions, and uses them up. What he has changes at the game server.
#pragma once

#include <string>

#include "engine/Component.h"
#include "exhibits/range/Hittable.h"
#include "ui/render/text/UITextBlock.h"

/// A shot at it asks for its service, once at a time.
class SupplyBox : public Component, public Hittable
{
    REFLECTED_OBJECT(SupplyBox)

public:
    std::string label;    ///< the key of its text
    std::string purchase; ///< the id of what it sells; or else
    std::string uses;     ///< the friendly id of the card of which it takes one

    Ref<UITextBlock> text; ///< shows the label above the box

    void EachFrame() override;
    bool Hit(const Ray& line) override;

private:
    Task<> Serve();

    bool isBusy = false;
};

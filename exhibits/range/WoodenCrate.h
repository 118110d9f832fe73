// WoodenCrate.h: something that a shot tips over.
#pragma once

#include "engine/Component.h"
#include "exhibits/range/Hittable.h"

class WoodenCrate final : public Component, public Hittable
{
    REFLECTED_OBJECT(WoodenCrate)

public:
    bool Hit(const Ray& line) override;
};

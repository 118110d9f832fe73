// Hittable.h: what a shot can hit.
#pragma once

class Hittable
{
public:
    /// False if it doesn't count.
    virtual bool Hit() = 0;

protected:
    ~Hittable() = default;
};

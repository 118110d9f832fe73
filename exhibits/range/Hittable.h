// Hittable.h: what a shot can hit.
#pragma once

struct Ray;

class Hittable
{
public:
    /// By a shot along that line. False if it doesn't count.
    virtual bool Hit(const Ray& line) = 0;

protected:
    ~Hittable() = default;
};

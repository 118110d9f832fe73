// IHealthCarrier.h: what shots can kill or break.
#pragma once

class IHealthCarrier
{
public:
    virtual ~IHealthCarrier() = default;

    /// Shots that are only tried out keep its health under this number.
    virtual int GetID() const = 0;
    virtual float GetHealth() const = 0;
};

// ArrivalAction.h: writes down at which waypoints its figure arrives.
#pragma once

#include "ai/brain/AIAction.h"

/// In texts "testarrivals".
class ArrivalAction final : public AIAction
{
    REFLECTED_OBJECT(ArrivalAction)

public:
    void HandlePathArriveAt(SMk_Waypoint& waypoint, SMk_Waypoint* next) override;

    TRANSIENT std::string arrivals; ///< their names
};

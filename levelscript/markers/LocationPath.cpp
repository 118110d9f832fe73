/*
 * Hands the waypoints on as plain pointers in their order; the list keeps ownership, and empty
 * entries stay null.
 */
#include "levelscript/markers/LocationPath.h"

ScratchList<SMk_Base*> LocationPath::GetNodes() const
{
    ScratchList<SMk_Base*> nodes;
    for (const auto& location : waypointList)
        nodes.push_back(location.get());
    return nodes;
}

#include "levelscript/markers/LocationPath.described.h"

/*
 * Appends the markupID of each waypoint at which the figure arrives, in order and without anything
 * between them.
 */
#include "tests/support/ArrivalAction.h"

#include "levelscript/markers/WayPointPath.h"

static const AIActionRegistration<ArrivalAction> registration("testarrivals");

void ArrivalAction::HandlePathArriveAt(SMk_Waypoint& waypoint, SMk_Waypoint* /*next*/)
{
    arrivals += waypoint.markupID;
}

#include "tests/support/ArrivalAction.described.h"

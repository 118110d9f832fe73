// RangeVisit.h: the way from the menus to the shooting range, and back.
#pragma once

/// The range is the level of a session then, and the back key pauses it.
void VisitRange();

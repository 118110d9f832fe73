// LockedModes.h: a link has led to matches or the arena, which aren't open to the player yet.
#pragma once

#include "ui/shell/links/LinkTarget.h"

/// Tells him so. False if nothing was locked.
bool TellIfLocked(LinkResponse response);

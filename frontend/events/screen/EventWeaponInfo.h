// EventWeaponInfo.h: tells the player, line by line, what his weapon is worth in an event.
#pragma once

#include <string>

#include "frontend/events/EventItem.h"

/// The damage of a hit on a raid boss. Without a type it's that of rifles.
std::string GetWeaponRaidBossInfo(const EventItem& event, const std::string& weaponType);
/// The medals of a mission. Empty if there is no such difficulty.
std::string GetWeaponKillCoinsInfo(const EventItem& event, int difficulty);

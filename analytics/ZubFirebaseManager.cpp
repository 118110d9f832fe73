#include "analytics/ZubFirebaseManager.h"

void ZubFirebaseManager::LogJoinClan(const std::string& /*clanId*/) {}

#include "frontend/missionflow/BossUnlock.h"

bool CheckBossUnlock()
{
    return false;
}

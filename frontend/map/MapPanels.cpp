#include "frontend/map/MapPanels.h"

#include "engine/Time.h"
#include "missions/LessonServices.h"
#include "player/ProfileManager.h"

MapMoment MapMoment::GetNow()
{
    return {static_cast<std::int64_t>(Time::unscaledTime), ProfileManager::CardsVersion(), *LessonServices::version};
}

#include "frontend/map/MapPanels.described.h"

#include "frontend/map/XUIPanelMapDetails_Campaign.h"

#include "frontend/map/MenuMode_Map.h"

void XUIPanelMapDetails_Campaign::OpenStrand(const std::string& setID)
{
    MenuMode_Map::GetInstance()->ShowDetails(*this, {.pin = setID});
}

void XUIPanelMapDetails_Campaign::OpenFirst(bool /*isNewRegion*/) {}

#include "frontend/map/XUIPanelMapDetails_Campaign.described.h"

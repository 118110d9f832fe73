// XUIPanelMapDetails_Campaign.h: the missions of a strand, one at a time, with a button that begins it.
#pragma once

#include <string>

#include "frontend/map/MapPanels.h"

class XUIPanelMapDetails_Campaign final : public XUIMapDetails
{
    REFLECTED_OBJECT(XUIPanelMapDetails_Campaign)

public:
    /// The player has touched the pin of that set.
    void OpenStrand(const std::string& setID);
    /// A region is shown: opens what he will want to play next, if anything. In a new region it's not what he played last.
    void OpenFirst(bool isNewRegion);
};

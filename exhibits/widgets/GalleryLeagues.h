// GalleryLeagues.h: the page of the gallery with leagues, as strips of three looks and as rows of the ladder.
#pragma once

#include "ui/widgets/pages/XUIPanelPageBase.h"

class XUIPanelLeagueItem;
class XUIPanelPlayerLeague;

class GalleryPageLeagues final : public XUIPanelPageBase
{
    REFLECTED_OBJECT(GalleryPageLeagues)

public:
    Task<> PopulateAsync() override;

    std::vector<Ref<XUIPanelPlayerLeague>> strips;
    std::vector<Ref<XUIPanelLeagueItem>> rows; ///< from the highest on
};

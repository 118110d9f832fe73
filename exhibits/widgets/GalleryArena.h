// GalleryArena.h: the page of the gallery with those lines of the arena that stand on no screen.
#pragma once

#include "ui/widgets/pages/XUIPanelPageBase.h"

class UIStackPanel;
class XUIPanelArenaResultsEntryItem;
class XUIPanelArenaWinningStreak;

class GalleryPageArena final : public XUIPanelPageBase
{
    REFLECTED_OBJECT(GalleryPageArena)

public:
    Task<> PopulateAsync() override;

    std::vector<Ref<XUIPanelArenaResultsEntryItem>> results;
    Ref<XUIPanelArenaWinningStreak> winningStreakUI;
    Ref<UIStackPanel> uiStackPanelLeft;
    Ref<UIStackPanel> uiStackPanelRight;
};

// GalleryBoards.h: the page of the gallery with places on leaderboards, and what they bring.
#pragma once

#include "ui/widgets/pages/XUIPanelPageBase.h"

class UIStackPanel;

class GalleryPageBoards final : public XUIPanelPageBase
{
    REFLECTED_OBJECT(GalleryPageBoards)

public:
    Task<> PopulateAsync() override;

    Ref<UIStackPanel> players;
    Ref<UIStackPanel> cartels;
    Ref<UIStackPanel> rewards;
};

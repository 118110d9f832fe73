// GalleryEvents.h: the page of the gallery with what shows live events, but stands on no screen yet.
#pragma once

#include "ui/widgets/pages/XUIPanelPageBase.h"

class UIStackPanel;
class XUIPanelCartelChest;
class XUIPanelTypeE;

class GalleryPageEvents final : public XUIPanelPageBase
{
    REFLECTED_OBJECT(GalleryPageEvents)

public:
    Task<> PopulateAsync() override;

    Ref<XUIPanelTypeE> panel;
    Ref<UIStackPanel> uiStackPanelLevels; ///< of a chest
    Ref<XUIPanelCartelChest> chest;
};

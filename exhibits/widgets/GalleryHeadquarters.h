// GalleryHeadquarters.h: the page of the gallery with what leads to all that the player has.
#pragma once

#include "ui/widgets/pages/XUIPanelPageBase.h"

class XUIPanelMapDetails_HQ;

class GalleryPageHeadquarters final : public XUIPanelPageBase
{
    REFLECTED_OBJECT(GalleryPageHeadquarters)

public:
    Task<> PopulateAsync() override;

    Ref<XUIPanelMapDetails_HQ> panel;
};

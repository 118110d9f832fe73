// GalleryThumbnails.h: the page of the gallery with each kind of card as a thumbnail, in all of its states.
#pragma once

#include "ui/widgets/pages/XUIPanelPageBase.h"

class UIStackPanel;

class GalleryPageThumbnails final : public XUIPanelPageBase
{
    REFLECTED_OBJECT(GalleryPageThumbnails)

public:
    Task<> PopulateAsync() override;

    Ref<UIStackPanel> uiStackPanelKinds;
    Ref<UIStackPanel> uiStackPanelStates;
    Ref<UIStackPanel> uiStackPanelSquares;

private:
    void ShowKinds() const;
    void ShowStates() const;
    void ShowSquares() const;

    bool isFilled = false;
};

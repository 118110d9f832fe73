// GalleryLargeCards.h: the page of the gallery with cards in full size, one of them from behind, and what can stand beside them.
#pragma once

#include "ui/widgets/pages/XUIPanelPageBase.h"

class XUICardInfoTypeA;
class XUIFullScreenCard;
class XUISalesInfoSpecialty;

class GalleryPageLargeCards final : public XUIPanelPageBase
{
    REFLECTED_OBJECT(GalleryPageLargeCards)

public:
    Task<> PopulateAsync() override;

    std::vector<Ref<XUIFullScreenCard>> cards;
    std::vector<Ref<XUICardInfoTypeA>> captions;
    std::vector<Ref<XUISalesInfoSpecialty>> specialties;
};

// GalleryChallenges.h: the page of the gallery with panels that lead to the season's challenges.
#pragma once

#include "ui/widgets/pages/XUIPanelPageBase.h"

class XUIPanelChallenge;

class GalleryPageChallenges final : public XUIPanelPageBase
{
    REFLECTED_OBJECT(GalleryPageChallenges)

public:
    Task<> PopulateAsync() override;

    std::vector<Ref<XUIPanelChallenge>> panels;
};

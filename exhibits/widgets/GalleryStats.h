// GalleryStats.h: the page of the gallery with what cards give, in rows, and the supply drops.
#pragma once

#include "ui/widgets/pages/XUIPanelPageBase.h"

class XUIPanelGearPerkStatSlider;
class XUIPanelLootDropMini;
class XUIPanelUpgradeGearPerkCardStat;

class GalleryPageStats final : public XUIPanelPageBase
{
    REFLECTED_OBJECT(GalleryPageStats)

public:
    Task<> PopulateAsync() override;

    std::vector<Ref<XUIPanelGearPerkStatSlider>> columns;
    Ref<XUIPanelLootDropMini> lootDrops;
    std::vector<Ref<XUIPanelUpgradeGearPerkCardStat>> gear; ///< whether it's armoured, and what it lets him say
};

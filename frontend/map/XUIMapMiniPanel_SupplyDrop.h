// XUIMapMiniPanel_SupplyDrop.h: tells on the map when the next supply drop comes. A tap leads to it in the shop.
#pragma once

#include "frontend/map/MapPanels.h"

/// Beside an XUIPanelLootDropMini.
class XUIMapMiniPanel_SupplyDrop final : public XUIMapMiniPanel
{
    REFLECTED_OBJECT(XUIMapMiniPanel_SupplyDrop)

public:
    MapPlace GetPlace() const override { return MapPlace::SupplyDrop; }
    bool IsAvailable() const override;
    void Populate() override;
    void DoUpdate() override;
};

// XUISelectedSquad.h: a squad member in full, whose figure walks onto a stage.
#pragma once

#include "frontend/loadout/XUILoadoutDetails.h"

class FigureStage;

class XUISelectedSquad final : public XUILoadoutDetails
{
    REFLECTED_OBJECT(XUISelectedSquad)

public:
    Ref<FigureStage> figure;
    Ref<UITextBlock> uiTextBlockStatsAdditional; ///< what an upgrade adds to the squad's points

protected:
    void ShowFace(const EquippableBaseCardDefinition& base) override;
    std::string Describe(const EquippableBaseCardDefinition& step, int slot) const override;
    void HideFace() override;
    void FillMore(const CardProgress& state) override;
    void ChooseStats(XUIPanelGearPerkStatSlider::Setup& setup) const override;
};

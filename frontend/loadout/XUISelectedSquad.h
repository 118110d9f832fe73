// XUISelectedSquad.h: a squad member in full. He walks onto a stage, where the player can turn and enlarge him.
#pragma once

#include "frontend/loadout/FigureView.h"
#include "frontend/loadout/XUILoadoutDetails.h"

class Camera;
class SpawnViewer;
struct ManagedCharacter;

class XUISelectedSquad final : public XUILoadoutDetails
{
    REFLECTED_OBJECT(XUISelectedSquad)

public:
    /// Whether he can be seen: the player waits until then. Whoever can't be loaded never is.
    bool IsFigureShown() const;
    const FigureView& GetView() const { return view; }

    Ref<SceneObject> stage; ///< with the next two; only there while he is
    Ref<SpawnViewer> spawnViewer;
    Ref<Camera> cameraCharacter;
    Ref<UITextBlock> uiTextBlockStatsAdditional; ///< what an upgrade adds to the squad's points

    void EachFrame() override;

protected:
    void ShowFace(const EquippableBaseCardDefinition& base) override;
    void HideFace() override;
    void FillMore(const CardProgress& state) override;
    void ChooseStats(XUIPanelGearPerkStatSlider::Setup& setup) const override;

private:
    Task<> LoadFigure(ManagedCharacter figure);
    void PlaceFigure();

    FigureView view;
    TaskHandle figureLoad;
};

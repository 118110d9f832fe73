// XUIPanelNewWeaponRequired.h: a weapon that the player could get, with its model to turn about, and what it's good for.
#pragma once

#include <optional>

#include "frontend/rewards/CardModel.h"
#include "frontend/rewards/ModelOrbit.h"
#include "frontend/rewards/StagePlace.h"
#include "ui/framework/lookup/Widget.h"

class Camera;
class CardMotionSway;
class UIBorder;
class UITextBlock;
class XUIButtonHelper;
class XUISalesInfoSpecialty;

class XUIPanelNewWeaponRequired final : public Widget
{
    REFLECTED_OBJECT(XUIPanelNewWeaponRequired)

public:
    struct Look {
        float normalisedScale = 1; ///< how wide the panel is in parts of the widest one: in a narrow one the weapon is smaller
        Vector2 aside = {};        ///< see ModelOrbit::aside
    };
    /// By its friendly id. Without such a weapon the panel stays empty.
    void Populate(std::string_view weaponID, Look look, Callback<void()> onClickView);
    void CleanUp();

    Ref<SceneObject> uiElementContent; ///< all of it
    Ref<UIBorder> uiBorderZone;        ///< the regions that it's for
    Ref<UITextBlock> uiTextBlockZone;
    Ref<UITextBlock> uiTextBlockTitle;
    Ref<UITextBlock> uiTextBlockType;
    std::vector<Ref<XUISalesInfoSpecialty>> benefits;
    Ref<SceneObject> goPremiumHighlight;
    Ref<UITextBlock> uiTextBlockPrice; ///< nothing is bought here
    Ref<XUIButtonHelper> buttonView;
    Ref<UIElement> uiElementViewport; ///< where a finger turns the weapon
    Ref<SceneObject> goStage;         ///< the 3D scene, with the next two
    Ref<CardMotionSway> tfPositioner; ///< where the weapon is. Premium ones sway
    Ref<Camera> uiViewportCamera;

    void EachFrameLate() override;
    void WhenDestroyed() override { CleanUp(); }

private:
    void OnLoaded(SceneObject* model, SceneObject* second);

    Look look;
    std::optional<StagePlace> place; ///< while it shows a weapon
    std::optional<ModelOrbit> orbit; ///< once that has loaded
    CardModel weapon;
};

// ModalDialog_FullScreenCard.h: the player looks at a card in full size, with the numbers behind it.
//
//     CardPreview::Show({.card = metaCard});
#pragma once

#include "frontend/cards/CardPreview.h"
#include "ui/shell/dialogs/ModalDialogPrefabBase.h"

class UIStackPanel;
class UIViewport3D;
class XUIFullScreenCard;
class XUIPanelGearPerkStatSlider;
class XUISalesInfoStat;
struct CardLook;
struct WeaponCardDefinition;

class ModalDialog_FullScreenCard final : public ModalDialogPrefabBase
{
    REFLECTED_OBJECT(ModalDialog_FullScreenCard)

public:
    using Payload = CardPreview;

    Ref<SceneObject> goCardParent; ///< has the card, and stands before the viewport's camera
    Ref<UIViewport3D> uiViewport3DCard;
    Ref<UIElement> uiElementCardRarity;
    Ref<UITextBlock> uiTextBlockCardRarity;
    Ref<UIElement> uiElementCardHint; ///< where it's of use
    Ref<UITextBlock> uiTextBlockCardHint;
    Ref<UIElement> uiElementCardDescription; ///< of what can be used up
    Ref<UITextBlock> uiTextBlockCardDescription;
    Ref<UIElement> uiElementCardGearDetails; ///< of weapons and skins
    Ref<UIStackPanel> uiStackPanelCardGearDetails;
    Ref<UIElement> uiElementCardStats; ///< of perks and squad members
    Ref<XUIPanelGearPerkStatSlider> cardStatsUI;
    Ref<UIElement> uiElementRatingsType; ///< whether the numbers are today's or the highest
    Ref<UITextBlock> uiTextBlockRatingsType;

    // How far the card is from the camera on screens of these shapes, in metres. Between them it goes by the shape.
    float cardWorldZ_aspect4_3 = 3;
    float cardWorldZ_aspect16_9 = 2.2f;
    float cardWorldZ_aspect37_18 = 2;

    TRANSIENT Payload payload;

    void EachFrame() override;

protected:
    void WhenBound() override;
    void Populate() override;
    void OnHideComplete() override;
    void OnAndroidBackButton() override { HideI(); }

private:
    void ShowHint() const;
    void ShowDetails(const CardLook& look) const;
    void ShowWeapon(const WeaponCardDefinition& weapon) const;
    XUISalesInfoStat& AddRow() const;
    /// Not if it's 0.
    void AddStatistic(const std::string& name, const std::string& value) const;
    void PlaceCard() const;

    Ref<XUIFullScreenCard> cardFullScreen;
};

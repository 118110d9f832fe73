// XUICardInfoTypeA.h: the caption of a reward that is shown as a picture or in 3D.
//
//     caption->Populate("perkCalm_1_0:3");
#pragma once

#include "ui/framework/element/UIElement.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/Widget.h"

struct CardLook;
struct FriendlyIDData;
struct WeaponCardDefinition;
class UIBorder;
class XUIPanelWeaponInfo;

/// Of a commodity it tells the amount, of a weapon its name, type and regions, of other cards the name and how many there are.
class XUICardInfoTypeA final : public Widget
{
    REFLECTED_OBJECT(XUICardInfoTypeA)

public:
    /// What is unknown shows an empty caption.
    void Populate(const std::string& cardID) const;
    /// The text takes the place of the count, unless it's empty.
    void Populate(const FriendlyIDData& cardData, const std::string& alternativeCardCount = {}) const;
    /// It shows only if the caption does.
    void PopulateAsText(const std::string& textMain, const std::string& textSub) const;

    void Show() const { GetUI().SetVisibility(UIElement::VisibilityType::Visible); }
    void Hide() const { GetUI().SetVisibility(UIElement::VisibilityType::Hidden); }
    void Collapse() const { GetUI().SetVisibility(UIElement::VisibilityType::Collapsed); }
    UIElement& GetUI() const { return GetSceneObject().RequireComponent<UIElement>(); }

    Ref<UIElement> uiElementCard; ///< this one, or one of the next three, has the caption
    Ref<UIElement> uiElementCommodity;
    MARKED(SafeUIAttribute) Ref<XUIPanelWeaponInfo> weaponInfo;
    MARKED(SafeUIAttribute) Ref<UIElement> uiElementWeapon; ///< for a template without that panel

    Ref<UITextBlock> uiTextBlockCardName;
    MARKED(SafeUIAttribute) Ref<UIImage> uiImageCardCount;
    Ref<UITextBlock> uiTextBlockCardCount;
    Ref<UITextBlock> uiTextBlockCommodity;
    // Within uiElementWeapon, which needs them all.
    MARKED(SafeUIAttribute) Ref<UITextBlock> uiTextBlockWeaponName;
    MARKED(SafeUIAttribute) Ref<UITextBlock> uiTextBlockWeaponType;
    MARKED(SafeUIAttribute) Ref<UITextBlock> uiTextBlockWeaponRegion;
    MARKED(SafeUIAttribute) Ref<UIBorder> uiBorderWeaponRegion;

private:
    /// Null for none.
    void ShowOnly(const UIElement* shown) const;
    UIElement* GetWeaponElement() const;
    void ShowWeapon(const WeaponCardDefinition& weapon) const;
    void ShowCard(const CardLook& look, const std::string& count) const;
};

// XUIMiniCardV.h: the square thumbnails of the player's perks and squad, with name, stars and progress, and a button that takes them along.
#pragma once

#include "frontend/cards/XUICardThumbnail.h"

class XUIButtonHelper;
class XUIPanelCardProgressBar;
class XUIPanelCardStars;
struct EquippableBaseCardDefinition;

/// Of perks. What is neither a perk nor a squad member changes nothing.
class XUIMiniCardV : public XUICardThumbnail
{
    REFLECTED_OBJECT(XUIMiniCardV)

public:
    static XUIMiniCardV& Create(Transform& parent, bool autoLoadImage = true);

    // ---- Sizes, in layout units

    static constexpr float defaultCardWidth = 300;
    static constexpr float defaultCardHeight = 300;
    static constexpr float GetCardHeight(float width) { return defaultCardHeight * width / defaultCardWidth; }
    static constexpr float GetCardWidth(float height) { return defaultCardWidth * height / defaultCardHeight; }
    /// The height stays.
    void SetSizeFromWidth(float width) const override { GetUIElement().SetWidth(width); }
    void SetSizeFromHeight(float height) const;

    // ---- What it shows

    void Populate(const CardLook& look, bool showMax) override;
    using XUICardThumbnail::Populate;
    void Populate(const FriendlyIDData& cardData);

    void ShowNew(bool show) override;
    void ShowLocked(bool isLocked) const;
    void ShowName(const std::string& name) const;
    void ShowCardProgress(const CardProgress& progress) const;
    /// One star less than the rank.
    void ShowRank(int rankLevel) const;
    void HideRank() const;
    /// Where the card is of use.
    void ShowStateImage(const std::string& sprite, Color colour) const;
    /// In place of that, that the next step can be bought.
    void ShowStateImageUpgrade(bool show) const;
    /// Until it's filled again.
    void SetGreyedOut(bool grey);

    // ---- Its button, which it needn't have

    using EquipAction = Callback<void(const SharedCard& card)>;
    /// An empty text is the usual one, as for the next one.
    void ShowEquip(const EquipAction& onClick, const std::string& buttonText = {});
    /// It can't be pressed.
    void ShowEquipped(const std::string& buttonText = {});
    void HideEquip();

    // ---- Of its card. Null if that is neither a perk nor a squad member.

    const EquippableBaseCardDefinition* GetCardDef() const;

    Ref<UIBorder> uiBorderCardBackground;
    Ref<XUIPanelCardStars> starsUI;
    Ref<UIElement> uiGridNew;
    MARKED(SafeUIAttribute) Ref<UITextBlock> uiTextBlockNoCardImage; ///< these three: only of perks
    MARKED(SafeUIAttribute) Ref<UIImage> uiImageState;
    MARKED(SafeUIAttribute) Ref<UIImage> uiImageStateUpgrade;
    Ref<UIImage> uiImageLocked;
    Ref<UITextBlock> uiTextBlockName;
    Ref<XUIPanelCardProgressBar> cardProgressBarUI;
    MARKED(SafeUIAttribute) Ref<XUIButtonHelper> buttonEquip;

protected:
    void WhenBound() override;

private:
    void SetStateImage(const std::string& sprite, Color colour) const;
    void ShowButton(const std::string& text, bool isEnabled);
    void Equip();

    EquipAction onClickEquip;
    Color colourCardImage = Color::white; ///< while it isn't grey, as the next one
    Color colourGround = Color::white;
};

/// Of squad members, without a sign that tells where they are of use.
class XUIMiniCardV2 final : public XUIMiniCardV
{
    REFLECTED_OBJECT(XUIMiniCardV2)

public:
    static XUIMiniCardV2& Create(Transform& parent, bool autoLoadImage = true);
};

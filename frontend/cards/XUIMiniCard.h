// XUIMiniCard.h: the thumbnail of rewards, prizes and offers, which can show any kind of card.
//
//     XUIMiniCard& card = XUIMiniCard::Create(list->GetTransform());
//     card.SetSizeFromWidth(110);
//     card.Populate(FriendlyIDData("perkCalm_1_0:2"));
//     card.EnablePreviewOnClick(XUIMiniCard::DisplayFlags::None);
#pragma once

#include "frontend/cards/XUICardThumbnail.h"

class UIGradient;
class UIGrid;

/// What fills it decides on all that it shows; what is to be different is set afterwards.
class XUIMiniCard final : public XUICardThumbnail
{
    REFLECTED_OBJECT(XUIMiniCard)

public:
    static XUIMiniCard& Create(Transform& parent, bool autoLoadImage = true);

    // ---- Sizes, in layout units

    static constexpr float defaultCardWidth = 200;
    static constexpr float defaultCardHeight = 244;
    static constexpr float GetCardHeight(float width) { return defaultCardHeight * width / defaultCardWidth; }
    static constexpr float GetCardWidth(float height) { return defaultCardWidth * height / defaultCardHeight; }
    void SetSizeFromWidth(float width) const override;
    void SetSizeFromHeight(float height) const { SetSizeFromWidth(GetCardWidth(height)); }

    // ---- What it shows

    /// What is unknown, or has no face, is a mystery.
    void Populate(const CardLook& look, bool showMax) override;
    using XUICardThumbnail::Populate;
    /// With the count. It's a promise: what the player has already isn't called new.
    void Populate(const FriendlyIDData& cardData)
    {
        Populate(CardLook::Of(cardData), true);
        HideNew();
    }
    struct CustomCardData {
        std::string icon; ///< the path of a material
        std::string value;
        std::string count;
    };
    void PopulateCustom(const CustomCardData& data);
    void PopulateAsRarityCard(CardRarity rarity, const std::string& cardCountAsText);
    void PopulateAsMystery();
    void PopulateAsEmpty();
    /// A mystery stands on a ground of its own.
    void PopulateAsText(const std::string& text, bool useMysteryText);
    void PopulateAsImage(const std::string& atlasSprite, const std::string& overlayText = {}, Color spriteColour = Color::white,
                         bool disableShowAsGreyedOut = false);
    void SetupAsIcon(const std::string& sprite, float width, const Action& onClick) override;

    // ---- Its badges

    void ShowNew(bool show) override;
    void ShowExclusive();
    void ShowOwned();
    void ShowEquipped(bool show) const;
    void HideEquipped() const { ShowEquipped(false); }
    void ShowCount(std::int64_t count, bool asCommodity) const;
    void ShowCount(const std::string& text) const;
    void HideCount() const;
    /// Of a perk or a squad member.
    void ShowRank() const;
    void HideIconRank() const;
    std::int32_t GetCardRank() const { return cardRank; } ///< -1 for other cards
    void ShowXP(const CardProgress& progress);
    void HideXP() const;

    /// A band over the picture, in place of the progress. An empty text changes nothing.
    void ShowOverlay(const std::string& text) const;
    void ShowOverlay(const std::string& text, Color backgroundColour) const;
    void HideOverlay() const;
    void ShowAsGetNow();
    void ShowAsComingSoon();
    void ShowAsOwned();
    void ShowAsLocked();
    /// Regions count from 0.
    void ShowAsRegionLocked(std::int32_t minRegion);

    void ShowGlow(Color colour) const;
    void HideGlow() const;
    void ShowFooter() const { ShowFooter(true); }
    void HideFooter() const { ShowFooter(false); }
    void ShowImageText(const std::string& text) const { ShowTexts(text, ""); }
    void ShowImageMysteryText(const std::string& text) const { ShowTexts("", text); }
    void HideImageText() const { ShowTexts("", ""); }
    /// In place of the card's.
    void ShowMysteryImage(bool show) const;
    void HideMysteryImage() const { ShowMysteryImage(false); }

    void SetRarityColour(Color colour);
    /// Until it's filled again.
    void SetGreyedOut(bool grey);

    MARKED(SafeUIAttribute) Ref<SceneObject> goXPProgressFull; ///< shows while the next step can be bought
    MARKED(SafeUIAttribute) Ref<UIGradient> uiGradientRarity;
    MARKED(SafeUIAttribute) Ref<UIBorder> uiBorderEdge; ///< as wide as the card's size needs it
    Ref<UIBorder> uiBorderCardBackground;
    MARKED(SafeUIAttribute) Ref<UIBorder> uiBorderXPBarBG;
    MARKED(SafeUIAttribute) Ref<UIBorder> uiBorderOverlayBackground;
    MARKED(SafeUIAttribute) Ref<UIBorder> uiBorderMysteryBackground;
    MARKED(SafeUIAttribute) Ref<UIGrid> uiGridXP;
    MARKED(SafeUIAttribute) Ref<UIGrid> uiGridNew;
    MARKED(SafeUIAttribute) Ref<UITextBlock> uiTextBlockNew; ///< its template has the text for new cards
    Ref<UIGrid> uiGridPopulated;
    MARKED(SafeUIAttribute) Ref<UIGrid> uiGridEquipped;
    MARKED(SafeUIAttribute) Ref<UIGrid> uiGridRank;
    MARKED(SafeUIAttribute) Ref<UIGrid> uiGridCount;
    Ref<UIGrid> uiGridFooter;
    MARKED(SafeUIAttribute) Ref<UIGrid> uiGridOverlay;
    Ref<UIImage> uiImageCardGlow;
    Ref<UIGrid> uiGridImageClipper;                       ///< over the three rows of the card, or the first two while the footer shows
    MARKED(SafeUIAttribute) Ref<UIGrid> uiGridXPProgress; ///< two columns: the filled part and the rest
    MARKED(SafeUIAttribute) Ref<UIBorder> uiBorderXPProgress;
    MARKED(SafeUIAttribute) Ref<UIImage> uiImageXPState;
    MARKED(SafeUIAttribute) Ref<UIImage> uiImageRank;
    MARKED(SafeUIAttribute) Ref<UIImage> uiImageMystery;
    MARKED(SafeUIAttribute) Ref<UITextBlock> uiTextBlockOverlay;
    MARKED(SafeUIAttribute) Ref<UITextBlock> uiTextBlockXP;
    MARKED(SafeUIAttribute) Ref<UITextBlock> uiTextBlockRank;
    MARKED(SafeUIAttribute) Ref<UITextBlock> uiTextBlockMystery;
    MARKED(SafeUIAttribute) Ref<UITextBlock> uiTextBlockCard;
    Ref<UITextBlock> uiTextBlockCount;

protected:
    void WhenBound() override;

private:
    /// What a fill decides on.
    struct Face {
        SharedCard card = {};
        std::string picture = {};
        std::string sprite = {}; ///< in place of the picture
        Color spriteColour = Color::white;
        bool isWeapon = false; ///< its picture lies across the card, and may stick out
        bool isMystery = false;
        std::string text = {};
        std::string mysteryText = {};
        std::string overlay = {};
        const CardProgress* progress = nullptr;
        bool isNew = false;
        CardRarity rarity = CardRarity::Common;
        std::optional<Color> rarityColour = {}; ///< in place of that of the rarity
        Color background;
        bool canBeGreyed = true;
    };
    /// As they are while the card isn't grey.
    struct Colours {
        Color xpBackground, xpForeground, genericForeground, cardBackground, picture, rarity1, rarity2, cardCount;
        bool operator==(const Colours&) const = default;
    };

    void Show(const Face& face);
    void ShowPicture(const Face& face);
    void ApplyScale() const;
    void ApplyColours();
    void ShowGradient(Color colour1, Color colour2);
    void ShowTexts(const std::string& text, const std::string& mysteryText) const;
    void ShowNewBadge(const std::string& key, Color colour) const;
    void ShowAs(const std::string& text);
    void ShowAsLocked(const std::string& text);
    void ShowFooter(bool show) const;

    std::int32_t cardRank = -1;
    bool isWeapon = false;
    bool disableShowAsGreyedOut = false;
    bool isGreyed = false;
    Colours colours;
    std::pair<Color, Color> shownGradient;
    RectOffset defaultBorderEdge; ///< at the default size
    std::string newKey;
    Color newColour;
};

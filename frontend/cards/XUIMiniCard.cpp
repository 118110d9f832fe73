/*
 * Shows a card as a small tile, with its picture, texts, progress and badges. The Populate methods
 * describe what they want as a Face and hand it to Show, which resets the whole tile, so counts,
 * ranks and other extras have to be set after it. The unchanged colours are kept in one place, and
 * ApplyColours derives from them what is seen, grey or not. WhenBound first reads the template's
 * own colours, badge text and border, because later calls overwrite them.
 */
#include "frontend/cards/XUIMiniCard.h"

#include "cards/CardUIStateManager.h"
#include "core/EnumHelper.h"
#include "engine/Gradient.h"
#include "flow/menus/MenuController.h"
#include "frontend/cards/XUIPanelCardProgress.h"
#include "player/MetaCard.h"
#include "ui/framework/lookup/UIPrefabContainer.h"
#include "ui/framework/panels/UIGrid.h"
#include "ui/render/UIAtlas.h"
#include "ui/render/UIBorder.h"
#include "ui/render/UIGradient.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/Colours.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/options/GridShares.h"

using VisibilityType = UIElement::VisibilityType;

namespace
{

constexpr Color colourTextMystery = detail::Rgb(0xFFFFFF, 128);
constexpr Color colourCardBkgndDefault = detail::Rgb(0x182635, 254);
constexpr Color colourCardBkgndMystery = detail::Rgb(0x1E242E, 254);
constexpr Color colourCardBkgndCommodity = detail::Rgb(0x021330, 254);
constexpr Color colourCardRarityCommodity = detail::Rgb(0xE0E0E0, 254);
constexpr Color colourOverlayBkgndDefault = detail::Rgb(0x1C3344, 254);
constexpr Color colourGreyCardImage{0.6f, 0.6f, 0.6f, 1};
constexpr Color colourGreyCardGround = detail::Rgb(0x55678A);
constexpr Color colourGreyGenericForeground = detail::Rgb(0x444444);
constexpr Color colourOwned{0.5f, 0.5f, 0.5f, 1};

/// Hidden ones keep nothing running.
void ShowBadge(UIElement* badge, bool show)
{
    SafeUI::SetVisibility(badge, show ? VisibilityType::Visible : VisibilityType::Hidden);
    SafeUI::SetActive(badge, show);
}

// White stands in where a template lacks the border.
Color GetColour(const UIBorder* border)
{
    return border ? border->GetVertexColour() : Color::white;
}

// The message key is built from the name of the enum's value, so a new rarity needs a text with a
// matching key. Unknown gives an empty text, which leaves the letter hidden.
std::string GetRarityLetter(CardRarity rarity)
{
    return rarity == CardRarity::Unknown ? ""
                                         : TextManager::Msg(fmt::format("TX_MINICARD_RarityBadge_{}_Letter", EnumHelper::EnumName(rarity)));
}

} // namespace

// The flag is set before the caller gets the card, so it holds for the first fill.
XUIMiniCard& XUIMiniCard::Create(Transform& parent, bool autoLoadImage)
{
    auto& card = Make<XUIMiniCard>(*MenuController::uiPrefabs()->prefabMiniCard, parent);
    card.autoLoadImage = autoLoadImage;
    return card;
}

void XUIMiniCard::WhenBound()
{
    XUICardThumbnail::WhenBound();
    if (uiTextBlockRank)
        uiTextBlockRank->SetTextManagerMessage("");
    // ShowExclusive and ShowOwned write other texts and colours into this badge. ShowNew needs the
    // template's own to put them back.
    if (uiTextBlockNew) {
        newKey = uiTextBlockNew->GetTextManagerMessage();
        newColour = GetColour(CastTo<UIBorder>(uiTextBlockNew->GetParent()));
    }
    if (uiBorderEdge)
        defaultBorderEdge = uiBorderEdge->GetBorder();
    // The scaler holds the unscaled edge. The first card to bind with it stores the edge there and
    // marks it as initialised. If it's marked already, the border may have been scaled by then, so
    // the edge is taken from the scaler instead.
    if (uiBorderScaler && !std::exchange(uiBorderScaler->initialised, true))
        uiBorderScaler->defaultBorderEdge = defaultBorderEdge;
    else if (uiBorderScaler)
        defaultBorderEdge = uiBorderScaler->defaultBorderEdge;
    // What ApplyColours later writes into these elements is read here first. A template without a
    // rank text gets white for it.
    colours.xpBackground = GetColour(uiBorderXPBarBG);
    colours.xpForeground = GetColour(uiBorderXPProgress);
    colours.genericForeground = uiTextBlockRank ? uiTextBlockRank->GetFontColour() : Color::white;
    colours.cardCount = uiTextBlockCount->GetFontColour();

    // The badges start out hidden, whatever the template shows.
    HideIconRank();
    HideOverlay();
    HideXP();
    HideImageText();
    HideNew();
    HideMysteryImage();
    HideEquipped();
    HideCount();
    HideGlow();
}

// Set the size before filling the card: Show fits the border's edge to the size that it finds, as
// in SetupAsIcon.
void XUIMiniCard::SetSizeFromWidth(float width) const
{
    GetUIElement().SetWidth(width);
    GetUIElement().SetHeight(GetCardHeight(width));
}

// ---- What it shows

void XUIMiniCard::Populate(const CardLook& look, bool showMax)
{
    using enum CardLook::Kind;

    if (look.kind == AnyOfRarity) {
        PopulateAsRarityCard(look.rarity, look.countAsString);
        return;
    }
    // With neither a known card nor a rarity it's a question mark. A count is still added below.
    if (look.kind == Unknown || look.kind == Other) {
        PopulateAsMystery();
    } else {
        // A commodity shows its value as the overlay and has a fixed colour in place of that of
        // its rarity. It isn't marked as new, and neither is the kind Misc. The card is
        // dereferenced here, so looks of the kinds that get this far must have one.
        const bool isCommodity = look.kind == Commodity;
        Show({.card = look.card,
              .picture = look.picture,
              .isWeapon = look.kind == Weapon,
              .overlay = isCommodity ? FormatNumber(look.card->value) : "",
              .progress = look.HasProgress() ? &look.progress : nullptr,
              .isNew = !isCommodity && look.kind != Misc && CardUIStateManager::Instance()->GetIsNewCard(*look.card),
              .rarity = look.rarity,
              .rarityColour = isCommodity ? std::optional(colourCardRarityCommodity) : std::nullopt,
              .background = isCommodity || look.kind == Misc ? colourCardBkgndCommodity : colourCardBkgndDefault});
        // This has to follow Show, which sets the rank back to -1. Cards without progress keep
        // that value and count as having their highest stats.
        cardRank = look.HasProgress() ? look.progress.rank : -1;
        showMaxStats = showMax || !look.HasProgress();
    }
    cardCount = look.count;
    cardCountAsString = look.countAsString;
    // Show has hidden the count, so an empty text leaves it hidden.
    if (const std::string text = look.GetCountText(); !text.empty())
        ShowCount(text);
}

void XUIMiniCard::PopulateCustom(const CustomCardData& data)
{
    Show({.picture = data.icon, .overlay = data.value, .rarityColour = colourCardRarityCommodity, .background = colourCardBkgndCommodity});
    ShowCount(data.count);
}

void XUIMiniCard::PopulateAsRarityCard(CardRarity rarity, const std::string& cardCountAsText)
{
    // The rarity's letter takes the place of a picture. Such a card can't be greyed: SetGreyedOut
    // returns at once.
    Show({.mysteryText = GetRarityLetter(rarity), .rarity = rarity, .background = colourCardBkgndDefault, .canBeGreyed = false});
    ShowCount(TextManager::Msg("TX_MINICARD_Count", {{"<VALUE>", cardCountAsText}}));
}

void XUIMiniCard::PopulateAsMystery()
{
    PopulateAsText(TextManager::Msg("TX_MINICARD_Mystery_QuestionMark"), true);
    HideFooter();
}

void XUIMiniCard::PopulateAsEmpty()
{
    PopulateAsText(TextManager::Msg("TX_MINICARD_Mystery_Empty"), false);
    HideFooter();
}

// The text goes either to the middle of the mystery face or to the card's own text. ShowTexts
// sorts out which of them the template has.
void XUIMiniCard::PopulateAsText(const std::string& text, bool useMysteryText)
{
    Show({.isMystery = true,
          .text = useMysteryText ? "" : text,
          .mysteryText = useMysteryText ? text : "",
          .background = colourCardBkgndMystery});
    // ApplyColours doesn't touch this text, so its colour is set here.
    SafeUI::SetColour(uiTextBlockCard, colourTextMystery);
}

// The picture comes from an atlas by the name of its sprite, not from a path as for cards.
void XUIMiniCard::PopulateAsImage(const std::string& atlasSprite, const std::string& overlayText, Color spriteColour, bool disableGreyedOut)
{
    Show({.sprite = atlasSprite,
          .spriteColour = spriteColour,
          .overlay = overlayText,
          .background = colourCardBkgndCommodity,
          .canBeGreyed = !disableGreyedOut});
    HideFooter();
}

void XUIMiniCard::SetupAsIcon(const std::string& sprite, float width, const Action& onClick)
{
    autoLoadImage = false;
    // The size comes first, because filling the card scales the border to it.
    SetSizeFromWidth(width);
    PopulateAsImage(sprite, "", UIPalette::cGyM, true);
    EnableClick(onClick, false);
}

// A fill starts from a clean state: not greyed, without a rank, and with the badges hidden that
// the face doesn't ask for. Callers who want the card grey have to say so again afterwards.
void XUIMiniCard::Show(const Face& face)
{
    Forget(face.card);
    cardRank = -1;
    cardRarity = face.rarity;
    disableShowAsGreyedOut = !face.canBeGreyed;
    isGreyed = false;
    isWeapon = face.isWeapon;

    uiGridPopulated->SetVisibility(VisibilityType::Visible);
    ShowPicture(face);
    ShowMysteryImage(face.isMystery);
    ShowTexts(face.text, face.mysteryText);
    // The progress comes before the overlay, since ShowOverlay hides it. If a face has both, the
    // overlay is what is seen.
    if (face.progress)
        ShowXP(*face.progress);
    else
        HideXP();
    if (face.overlay.empty())
        HideOverlay();
    else
        ShowOverlay(face.overlay);
    ShowNew(face.isNew);
    HideIconRank();
    HideEquipped();
    HideCount();
    HideGlow();

    colours.picture = face.spriteColour;
    colours.cardBackground = face.background;
    // One fixed colour makes the gradient flat. Otherwise the rarity gives two, the second through
    // the pointer.
    if (face.rarityColour)
        colours.rarity1 = colours.rarity2 = *face.rarityColour;
    else
        colours.rarity1 = GetRarityColour(face.rarity, &colours.rarity2);
    // The colours come last, when the face and ShowXP have written theirs.
    ApplyColours();
    ApplyScale();
}

// A sprite is shown whole in the centre, and a usual picture fills the area from the top. A weapon
// is turned by 45 degrees and lies in the middle row, while the others span three rows from the
// first.
void XUIMiniCard::ShowPicture(const Face& face)
{
    UIImage& image = *uiImageCard;
    const bool isSprite = !face.sprite.empty();
    SetPicture(face.picture);
    image.SetStretch(isSprite ? UIContent::Stretch::Uniform : face.isWeapon ? UIContent::Stretch::Fill : UIContent::Stretch::UniformToFill);
    image.SetVerticalAlignment(isSprite || face.isWeapon ? UIElement::VerticalAlignmentType::Center
                                                         : UIElement::VerticalAlignmentType::Top);
    // SetPicture has run by now, with an empty path for a sprite, so the type and visibility set
    // here are the ones that stay.
    if (isSprite) {
        image.SetType(UIImage::ImageType::Atlas);
        image.SetAtlas(UIAtlas::FindWithSprite(face.sprite));
        image.SetAtlasSprite(face.sprite);
        image.SetVisibility(VisibilityType::Visible);
    }
    // A turned weapon may reach beyond its area and would lose its ends if it were clipped.
    if (UIElement* clipper = image.GetParent())
        clipper->SetClipContents(!face.isWeapon);
    image.SetRow(face.isWeapon ? 1 : 0);
    image.SetRowSpan(face.isWeapon ? 1 : 3);
    image.SetAngle(face.isWeapon ? -45 : 0);
}

// Starts from the template's edge and not from the present one, so that repeated calls don't add
// up. Width and height scale their own sides. Rounding is to the nearest whole number, and halves
// go to the even one by default: at half the width, an edge of 5 gives 2.5 and becomes 2. Without
// a set size, which is NaN, the border stays as it is.
void XUIMiniCard::ApplyScale() const
{
    const float width = GetUIElement().GetWidth(), height = GetUIElement().GetHeight();
    if (!uiBorderEdge || std::isnan(width) || std::isnan(height))
        return;
    const float across = width / defaultCardWidth, down = height / defaultCardHeight;
    const auto scale = [](auto size, float factor) { return decltype(size)(std::nearbyint(float(size) * factor)); };
    uiBorderEdge->SetBorder({.left = scale(defaultBorderEdge.left, across),
                             .right = scale(defaultBorderEdge.right, across),
                             .top = scale(defaultBorderEdge.top, down),
                             .bottom = scale(defaultBorderEdge.bottom, down)});
}

// ---- Its colours

void XUIMiniCard::SetRarityColour(Color colour)
{
    // On a greyed card this shows once the grey is taken away, since grey cards have a ground
    // colour of their own.
    colours.rarity1 = colours.rarity2 = colour;
    ApplyColours();
}

// Has no effect if the last fill ruled it out, as for rarity cards. The kept colours aren't
// changed, so false brings them back.
void XUIMiniCard::SetGreyedOut(bool grey)
{
    if (disableShowAsGreyedOut)
        return;
    isGreyed = grey;
    ApplyColours();
}

void XUIMiniCard::ApplyColours()
{
    // Works on a copy, so that the grey doesn't replace the kept colours. A weapon's picture stays
    // white in grey, and others are darkened to 0.6. The count keeps its hue at half the
    // brightness.
    Colours shown = colours;
    if (isGreyed)
        shown = {.xpBackground = SetToGrey(colours.xpBackground),
                 .xpForeground = SetToGrey(colours.xpForeground),
                 .genericForeground = colourGreyGenericForeground,
                 .cardBackground = SetToGrey(colours.cardBackground),
                 .picture = isWeapon ? Color::white : colourGreyCardImage,
                 .rarity1 = colourGreyCardGround,
                 .rarity2 = colourGreyCardGround,
                 .cardCount = ScaleValue(colours.cardCount, 0.5f)};
    SetPictureColour(shown.picture);
    uiBorderCardBackground->SetVertexColour(shown.cardBackground);
    SafeUI::SetColour(uiImageRank, shown.genericForeground);
    SafeUI::SetColour(uiTextBlockRank, shown.genericForeground);
    SafeUI::SetColour(uiTextBlockMystery, shown.genericForeground);
    SafeUI::SetColour(uiBorderXPBarBG, shown.xpBackground);
    SafeUI::SetColour(uiBorderXPProgress, shown.xpForeground);
    uiTextBlockCount->SetFontColour(shown.cardCount);
    ShowGradient(shown.rarity1, shown.rarity2);
}

// ApplyColours comes here after small changes too, so the gradient is set anew only if one of its
// colours differs. The second colour is at the start, the first one at the end.
void XUIMiniCard::ShowGradient(Color colour1, Color colour2)
{
    if (!uiGradientRarity || shownGradient == std::pair(colour1, colour2))
        return;
    shownGradient = {colour1, colour2};
    uiGradientRarity->SetGradient1({.colorKeys = {{colour2, 0}, {colour1, 1}}});
}

// ---- Its badges

void XUIMiniCard::ShowNew(bool show)
{
    if (show)
        ShowNewBadge(newKey, newColour);
    else
        ShowBadge(uiGridNew, false);
}

void XUIMiniCard::ShowExclusive()
{
    ShowNewBadge("TX_GENERIC_EXCLUSIVE", newColour);
}

void XUIMiniCard::ShowOwned()
{
    ShowNewBadge("TX_GENERIC_OWNED", colourOwned);
}

// New, Exclusive and Owned share this badge, so the last call decides what it says.
void XUIMiniCard::ShowNewBadge(const std::string& key, Color colour) const
{
    if (uiTextBlockNew) {
        uiTextBlockNew->SetTextManagerMessage(key);
        SafeUI::SetColour(CastTo<UIBorder>(uiTextBlockNew->GetParent()), colour);
    }
    ShowBadge(uiGridNew, true);
}

void XUIMiniCard::ShowEquipped(bool show) const
{
    SafeUI::SetVisibility(uiGridEquipped, show ? VisibilityType::Visible : VisibilityType::Hidden);
}

void XUIMiniCard::ShowCount(std::int64_t count, bool asCommodity) const
{
    ShowCount(TextManager::Msg(asCommodity ? "TX_MINICARD_CommodityCount" : "TX_MINICARD_Count", {{"<VALUE>", FormatNumber(count)}}));
}

void XUIMiniCard::ShowCount(const std::string& text) const
{
    uiTextBlockCount->SetText(text);
    SafeUI::SetVisibility(uiGridCount, VisibilityType::Visible);
}

void XUIMiniCard::HideCount() const
{
    SafeUI::SetVisibility(uiGridCount, VisibilityType::Collapsed);
}

// Prints the rank that Populate has stored, which is a real one only for cards with progress. The
// number replaces the icon if the template has both. If not, the badge appears as the template
// made it.
void XUIMiniCard::ShowRank() const
{
    if (!GetMetaCard())
        return;
    if (uiTextBlockRank && uiImageRank) {
        uiTextBlockRank->SetText(std::to_string(cardRank));
        uiTextBlockRank->SetVisibility(VisibilityType::Visible);
        uiImageRank->SetVisibility(VisibilityType::Collapsed);
    }
    SafeUI::SetVisibility(uiGridRank, VisibilityType::Visible);
}

void XUIMiniCard::HideIconRank() const
{
    SafeUI::SetVisibility(uiGridRank, VisibilityType::Hidden);
}

// Needs the bar, its filled part and the text, and does nothing if one is missing.
void XUIMiniCard::ShowXP(const CardProgress& progress)
{
    constexpr float smallestShare = 0.01f; ///< of the bar

    if (!uiGridXP || !uiGridXPProgress || !uiTextBlockXP)
        return;
    const bool isMaxed = progress.GetIsMaxed();
    // The bar shows at least 1 percent, so that it doesn't look broken at the start: a share of 0
    // or 0.004 becomes 0.01. At the highest level it's full.
    SetShare(uiGridXPProgress, isMaxed ? 1 : std::max(GetShare(float(progress.level), float(progress.maxLevel)), smallestShare));
    // The colour is kept in either case, but put on the bar only if the card isn't grey. Otherwise
    // it appears when the grey goes.
    colours.xpForeground = progress.GetIsReady() ? UIPalette::cCpMax : UIPalette::cCp;
    if (!isGreyed)
        SafeUI::SetColour(uiBorderXPProgress, colours.xpForeground);
    if (goXPProgressFull)
        goXPProgressFull->SetActive(progress.GetIsReady());
    uiTextBlockXP->SetText(isMaxed ? TextManager::Msg("TX_MINICARD_MaxLevel")
                                   : fmt::format("{}/{}", FormatNumber(progress.level), FormatNumber(progress.maxLevel)));
    uiTextBlockXP->SetVisibility(VisibilityType::Visible);
    ShowStateIcon(uiImageXPState, progress.state);
    ShowBadge(uiGridXP, true);
}

void XUIMiniCard::HideXP() const
{
    ShowBadge(uiGridXP, false);
}

void XUIMiniCard::ShowOverlay(const std::string& text) const
{
    // An empty text changes nothing. It doesn't remove an overlay that is there.
    if (!text.empty())
        ShowOverlay(text, colourOverlayBkgndDefault);
}

// Takes the place of the progress. HideOverlay doesn't bring that back, so ShowXP has to be called
// again.
void XUIMiniCard::ShowOverlay(const std::string& text, Color backgroundColour) const
{
    SafeUI::SetColour(uiBorderOverlayBackground, backgroundColour);
    SafeUI::SetText(uiTextBlockOverlay, text);
    ShowBadge(uiGridOverlay, true);
    HideXP();
}

void XUIMiniCard::HideOverlay() const
{
    ShowBadge(uiGridOverlay, false);
}

void XUIMiniCard::ShowAsGetNow()
{
    ShowAs(TextManager::Msg("TX_MINICARD_Mystery_GetNow"));
}

void XUIMiniCard::ShowAsComingSoon()
{
    ShowAs(TextManager::Msg("TX_MINICARD_Mystery_ComingSoon"));
}

void XUIMiniCard::ShowAsOwned()
{
    ShowAs(TextManager::Msg("TX_MINICARD_Mystery_Owned"));
}

// The rank and the new badge make way for the text, which uses the usual background.
void XUIMiniCard::ShowAs(const std::string& text)
{
    HideIconRank();
    HideNew();
    ShowOverlay(text);
}

void XUIMiniCard::ShowAsLocked()
{
    ShowAsLocked(TextManager::Msg("TX_MINICARD_Mystery_Locked"));
}

void XUIMiniCard::ShowAsRegionLocked(std::int32_t minRegion)
{
    // Regions are counted from 0 here but from 1 for players, so 4 is shown as 5.
    ShowAsLocked(TextManager::Msg("TX_MINICARD_Mystery_RegionLocked", {{"<VALUE>", FormatNumber(minRegion + 1)}}));
}

void XUIMiniCard::ShowAsLocked(const std::string& text)
{
    HideIconRank();
    HideNew();
    ShowOverlay(text, SetToGrey(colourOverlayBkgndDefault));
    // The kept colours themselves are changed, unlike in SetGreyedOut. The card therefore stays
    // this way until its rarity colours are set again, for example by the next fill.
    colours.rarity1 = SetToGrey(colours.rarity1);
    colours.rarity2 = SetToGrey(colours.rarity2);
    ApplyColours();
}

void XUIMiniCard::ShowGlow(Color colour) const
{
    uiImageCardGlow->SetVertexColour(colour);
    ShowBadge(uiImageCardGlow, true);
}

void XUIMiniCard::HideGlow() const
{
    uiImageCardGlow->SetVisibility(VisibilityType::Collapsed);
    SafeUI::SetActive(uiImageCardGlow, false);
}

void XUIMiniCard::ShowFooter(bool show) const
{
    uiGridFooter->SetVisibility(show ? VisibilityType::Visible : VisibilityType::Collapsed);
    // Without the footer the picture's area takes over its row, which makes three rows instead of
    // two.
    uiGridImageClipper->SetRowSpan(show ? 2 : 3);
}

void XUIMiniCard::ShowTexts(const std::string& text, const std::string& mysteryText) const
{
    // A template may have one of the two texts, which then shows both.
    const std::string& ofCard = uiTextBlockMystery || mysteryText.empty() ? text : mysteryText;
    // With just one of the blocks, a text meant for the missing one moves over. If there's no
    // mystery block, a mystery text of ? goes to the card's text. If both texts are given, the one
    // that moves over wins.
    const std::string& ofMystery = uiTextBlockCard || text.empty() ? mysteryText : text;
    const auto show = [](UITextBlock* block, const std::string& shown) {
        SafeUI::SetText(block, shown);
        SafeUI::SetVisibility(block, shown.empty() ? VisibilityType::Hidden : VisibilityType::Visible);
    };
    show(uiTextBlockCard, ofCard);
    show(uiTextBlockMystery, ofMystery);
    // The background needs its own block as well as a text, so it stays hidden if the text has
    // moved to the card's block.
    SafeUI::SetVisibility(uiBorderMysteryBackground,
                          uiTextBlockMystery && !ofMystery.empty() ? VisibilityType::Visible : VisibilityType::Hidden);
}

// The two pictures exclude each other, so the card's own is switched off while the mystery one is
// on.
void XUIMiniCard::ShowMysteryImage(bool show) const
{
    SafeUI::SetActive(uiImageMystery, show);
    SafeUI::SetActive(uiImageCard, !show);
}

#include "frontend/cards/XUIMiniCard.described.h"

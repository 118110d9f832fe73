// XUIFullScreenCard.h: the face of a card in full size, which stands in a 3D scene and can be turned.
//
//     card->Populate(metaCard, XUIFullScreenCard::Usage::Loadout);
//     card->ShowEquipped(isEquipped);
#pragma once

#include "frontend/cards/CardLook.h"
#include "frontend/cards/CardPreview.h"
#include "timeline/TimelineCallbacks.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/Widget.h"
#include "ui/widgets/pictures/XUIImageLoader.h"

class Camera;
class XUIPanelCardStars;

/// What fills it decides on all that it shows; what is to be different is set afterwards.
class XUIFullScreenCard final : public Widget
{
    REFLECTED_OBJECT(XUIFullScreenCard)

public:
    /// Where it's shown. That decides whether a fill is heard, and which part of the timeline for its rarity plays.
    enum class Usage : std::int32_t { Unknown = 0, Loadout = 1, Reward = 2, Offer = 3 };

    /// From the middle of the view to where the card seems to be in the middle, in metres.
    static constexpr Vector3 offsetToVisibleCentre{0, -0.044f, -0.21f};
    /// How far from its camera it's to stand in this window, if that is known for windows of three shapes. The last one is for wider ones,
    /// too.
    static float ChooseDistance(float at4_3, float at16_9, float at37_18);

    // ---- What it shows

    /// A card of which nothing is known, or which has no face, leaves it empty. Perks, squad members and gear tell how many are promised.
    void Populate(const CardLook& look, Usage newUsage);
    void Populate(const SharedCard& card, Usage newUsage) { Populate(CardLook::Of(card), newUsage); }
    void Populate(const std::string& friendlyID, Usage newUsage) { Populate(CardLook::Of(friendlyID), newUsage); }
    void Populate(const FriendlyIDData& cardData, Usage newUsage) { Populate(CardLook::Of(cardData), newUsage); }

    void ShowName(const std::string& name) const;
    void HideName() const { ShowName(""); }
    /// The line below the name. Each part may be empty.
    void ShowNumberAndType(const std::string& number, const std::string& type, const std::string& typeAtlasSprite) const;
    void HideNumberAndType() const;
    /// By its colour.
    void ShowCard(CardRarity rarity) const;
    /// The path of a material. A weapon may stick out of its frame.
    void ShowCardImage(const std::string& image, bool isWeapon);
    void HideCardImage() { ShowCardImage("", false); }
    /// One less than the rank.
    void ShowStars(int rank) const;
    void HideStars() const;

    // ---- Its badges. It's either counted or equipped.

    /// 0 changes nothing.
    void ShowCount(std::int64_t value) const;
    /// Takes the place of the line below the name, unless the text is empty.
    void ShowCount(const std::string& count) const;
    void HideCount() const;
    void ShowEquipped() const { ShowEquipped(true); }
    void ShowEquipped(bool isEquipped) const;
    void HideEquipped() const { ShowEquipped(false); }
    void ShowRank(int rank, int maxRank) const;
    void HideRank() const;

    // ---- Motion. Templates needn't have any.

    void PlayRaritySequence(CardRarity rarity) const;
    /// Calls back when the card is off, which may be the thumbnail: at once if nothing moves.
    void PlayEquippedSequence(const Callback<void()>& onComplete, bool forMiniCard);
    void ResetEquippedSequence();
    /// What owners turn.
    SceneObject& GetRotateObject() const { return goCardRotate ? *goCardRotate : GetSceneObject(); }

    /// Nothing without a card.
    void ShowPreview(CardPreview::DisplayFlags displayFlags) const;
    SharedCard GetMetaCard() const { return metaCard; }
    /// Whether its picture is still to come.
    bool IsLoading() const { return imageLoader.GetIsLoading(); }
    void SetActive(bool active) const { GetSceneObject().SetActive(active); }
    /// Lets go of the picture.
    void CleanUp();
    /// The card goes without what it shows in 3D.
    void DisableLoadAndRenderModel() const;

    void EachFrame() override { FollowDefinition(); }
    void WhenDestroyed() override { CleanUp(); }

    MARKED(SafeUIAttribute) Ref<SceneObject> goCardRotate;
    Ref<UITextBlock> uiTextBlockName;
    Ref<UIElement> uiElementCardType; ///< the line with the next three
    Ref<UITextBlock> uiTextBlockNumber;
    Ref<UITextBlock> uiTextBlockType;
    Ref<UIImage> uiImageType;
    Ref<UIBorder> uiBorderRarity;
    MARKED(SafeUIAttribute) Ref<UIElement> uiElementCardImageClipper;
    Ref<UIImage> uiImageCardImage;
    Ref<UIImage> uiImageCardImageWeapon; ///< lies across the card
    Ref<XUIPanelCardStars> starsUI;
    Ref<UIElement> uiElementCount;
    Ref<UITextBlock> uiTextBlockCount;
    Ref<UIElement> uiElementEquipped;
    MARKED(SafeUIAttribute) Ref<UIElement> uiElementRank;
    MARKED(SafeUIAttribute) Ref<UIImage> uiImageRank;
    MARKED(SafeUIAttribute) Ref<UITextBlock> uiTextBlockRank;
    MARKED(SafeUIAttribute) Ref<UITextBlock> uiTextBlockRankShadow;
    MARKED(SafeUIAttribute) Ref<TimelineController> timelineWeaponCommon;
    MARKED(SafeUIAttribute) Ref<TimelineController> timelineWeaponRare;
    MARKED(SafeUIAttribute) Ref<TimelineController> timelineWeaponEpic;
    MARKED(SafeUIAttribute) Ref<TimelineController> timelineWeaponLegendary;
    MARKED(SafeUIAttribute) Ref<TimelineController> timelineWeaponMythical;
    MARKED(SafeUIAttribute) Ref<TimelineController> timelineEquipped;
    MARKED(SafeUIAttribute) Ref<Camera> uiViewport3DCamera; ///< shows what the card has in 3D

protected:
    void WhenBound() override;

private:
    /// In HD its roots need twice as many units for the same size in the world.
    void FollowDefinition();
    TimelineEventCallbackData::ReturnType OnEquippedEvent(const TimelineEventCallbackData& event);

    float definitionScalar = 1; ///< for which its roots have their sizes
    Usage usage = Usage::Unknown;
    SharedCard metaCard;
    std::int64_t cardCount = 0; ///< these two: for the preview
    std::string cardCountAsString;
    XUIImageLoader imageLoader;
    std::string shownImage; ///< its path, and where it is
    Ref<UIImage> shownIn;
    Callback<void()> equippedSequenceActionOnEnd;
    bool equippedSequenceForMinicard = false;
};

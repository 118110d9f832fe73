// GalleryCards.h: the page of the gallery with a thousand cards in three groups.
#pragma once

#include "ui/widgets/cards/XUIGroupedCardList.h"
#include "ui/widgets/cards/XUIMiniCardBase.h"
#include "ui/widgets/cards/XUIObjectDragAndDrop.h"
#include "ui/widgets/pages/XUIPanelPageBase.h"
#include "ui/widgets/pictures/XUIImageLoader.h"

// Declares a card widget and the page that uses it in three roles: as items of the grouped list,
// as slots that hold chosen cards, and as the ghost that follows a drag. The page owns the list
// and must pass on Update and Shutdown to it, while cards answer the list through the overrides of
// their base.
class UITextBlock;

/// Shows cards like "Harbour_12", with the material of that name.
class GalleryCard final : public XUIMiniCardBase
{
    REFLECTED_OBJECT(GalleryCard)

public:
    void Setup(const std::string& friendlyID, float width, const Actions& actions) override;
    void Setup(const SharedCard& card, float width, const Actions& actions) override;
    void SetupAsIcon(const std::string& sprite, float width, const Action& onClick) override;
    void Populate(const SharedCard& card, bool showMax) override;
    SharedCard GetMetaCard() const override { return metaCard; }
    void LoadImage() override;
    bool GetIsImageLoading() const override { return imageLoader.GetIsLoading(); }
    void DestroyImage() override { imageLoader.CleanUp(); }
    void BeginFadeIn(float duration, const Callback<void()>& onEnd) override;
    void WhenDestroyed() override { CleanUp(); }

    Ref<UIImage> uiImageCard;
    Ref<UITextBlock> uiTextBlockName;
    Ref<UITextBlock> uiTextBlockValue;

private:
    void Connect(float width, const Actions& actions) const;
    void Show(const std::string& friendlyID, const std::string& value);

    // Null for an empty slot or a card set up from a bare ID; PutIntoSlot and Drag depend on that.
    SharedCard metaCard;
    // Path set by Show and read by LoadImage; empty when there is no picture to load.
    std::string picture;
    XUIImageLoader imageLoader;
};

class GalleryPageCards final : public XUIPanelPageBase
{
    REFLECTED_OBJECT(GalleryPageCards)

public:
    Task<> PopulateAsync() override;
    void Update() override { cards.Update(); }
    void OnLoseFocus() override;
    void Shutdown() override;

    Ref<UIScrollViewer> uiScrollViewer;
    Ref<UIStackPanel> uiStackPanel;
    // At least two are needed, since PopulateAsync hands the first two to each group.
    std::vector<Ref<GalleryCard>> slots;
    Ref<UITextBlock> uiTextBlockTouched;
    Ref<GalleryCard> ghost;

    TRANSIENT XUIGroupedCardList cards;

private:
    void Touch(const XUIGroupedCardListBase::UIActionPayload& payload);
    void Drag(const XUIGroupedCardListBase::UIActionPayload& payload);
    void MoveGhost(Vector2 position) const;
    /// Null empties the slot.
    void PutIntoSlot(std::size_t slot, const SharedCard& card);

    // Set by the first PopulateAsync and never reset, so the page is filled once in its life.
    bool isFilled = false;
};

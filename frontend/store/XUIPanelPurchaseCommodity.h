// XUIPanelPurchaseCommodity.h: a tile of the shop that sells one of the server's offers, such as cash or power-ups.
//
//     auto& tile = XUIPanelPurchaseCommodity::Create(layout->GetTransform());
//     tile.Populate(type, *offer, Bind<&Page::OnPurchase>(this));
#pragma once

#include "player/MetaOffers.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/Widget.h"
#include "ui/widgets/pictures/XUIImageLoader.h"

class XUIButtonHelper;
class XUIPurchaseButton;

/// After a sale or a purchase it shows the next offer of its type by itself, or goes if there is none. Hidden tiles are collapsed.
class XUIPanelPurchaseCommodity final : public Widget
{
    REFLECTED_OBJECT(XUIPanelPurchaseCommodity)

public:
    static XUIPanelPurchaseCommodity& Create(Transform& parent);
    /// With room for what the player's cartel gets.
    static XUIPanelPurchaseCommodity& CreateForGift(Transform& parent);

    /// The callback comes whenever the player has bought it, and has seen what he got.
    void Populate(const std::string& offerType, const MetaOffer& offer, Callback<void()> onPurchase = {});
    // For an advert.
    void PopulateFreeCash(Callback<void()> onPurchase = {});
    void PopulateFreeGold(Callback<void()> onPurchase = {});

    UIElement& GetUI() const { return GetSceneObject().RequireComponent<UIElement>(); }
    bool IsShown() const { return GetUI().GetVisibility() == UIElement::VisibilityType::Visible; }
    /// It has come, or gone.
    TRANSIENT Event<void()> onChange;

    Ref<XUIButtonHelper> buttonPanel; ///< all of it does what the purchase button does
    Ref<XUIPurchaseButton> buttonPurchase;
    Ref<UIElement> uiElementBanner;
    Ref<UITextBlock> uiTextBlockBanner;
    Ref<UITextBlock> uiTextBlockName;
    Ref<UITextBlock> uiTextBlockCount;
    MARKED(SafeUIAttribute) Ref<UITextBlock> uiTextBlockFree; ///< shows beside it if an advert pays
    Ref<UIImage> uiImageMain;
    MARKED(SafeUIAttribute) Ref<UIImage> uiImageExtra; ///< the same picture, or another one behind it
    Ref<UITextBlock> uiTextBlockInfo1;
    Ref<UITextBlock> uiTextBlockInfo2;

    void EachFrame() override;

protected:
    void WhenBound() override;

private:
    void Show();
    void ShowAmount();
    void ShowPictures();
    void ShowGifts();
    void ShowBanner(const std::string& text);
    void ShowClock();
    std::string_view GetMeta(std::string_view key) const;
    bool IsOnSale() const { return offer.endTime && !GetMeta("std").empty(); }
    /// Only two offers are: no advert brings any other.
    bool IsForAdvert() const;

    Task<> Buy();
    /// What the server offers in its place now. If it doesn't say, this one stays.
    Task<> Renew();

    std::string type; ///< empty for what an advert brings
    MetaOffer offer;
    Callback<void()> onPurchase;
    std::optional<std::int64_t> shownSeconds; ///< until the sale ends
    double nextTry = 0;                       ///< in unscaled time, to find out what comes after it
    bool isBusy = false;
    XUIImageLoader imageLoader;
    XUIImageLoader imageExtraLoader;
};

// XUIPanelPurchaseCardPack.h: sells a pack of cards, or lets the player open the supply drops that wait for him.
//
//     auto& panel = XUIPanelPurchaseCardPack::Create(list->GetTransform());
//     panel.Populate(pack, Bind<&Page::OnPurchase>(this));
#pragma once

#include "cards/CardEventManager.h"
#include "engine/Callback.h"
#include "frontend/rewards/CardModel.h"
#include "frontend/rewards/StagePlace.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/Widget.h"

class UIBorder;
class UIImage;
class UIViewport3D;
class XUIButtonHelper;
class XUIPurchaseButton;
struct PurchaseItem;

/// Its model loads when the player first sees the panel, and is only drawn while he does.
class XUIPanelPurchaseCardPack final : public Widget
{
    REFLECTED_OBJECT(XUIPanelPurchaseCardPack)

public:
    static XUIPanelPurchaseCardPack& Create(Transform& parent);
    /// The callback comes whenever the player has bought one, and has seen what was in it.
    void Populate(CardEventManager::EventDetails newPack, Callback<void()> whenBought = {}, const std::string& additionalText = {});
    const std::string& GetPackID() const { return pack.eventItem.friendlyID; }
    UIElement& GetUI() const { return GetSceneObject().RequireComponent<UIElement>(); }

    Ref<XUIPurchaseButton> buttonPurchase;
    MARKED(SafeUIAttribute) Ref<XUIButtonHelper> buttonInfo; ///< what can be in it
    MARKED(SafeUIAttribute) Ref<UIImage> uiImagePack;        ///< for packs without a model
    MARKED(SafeUIAttribute) Ref<UIBorder> uiBorderRarity;    ///< the ground of the picture
    MARKED(SafeUIAttribute) Ref<UITextBlock> uiTextBlockRarity;
    MARKED(SafeUIAttribute) Ref<UITextBlock> uiTextBlockPackType;
    MARKED(SafeUIAttribute) Ref<UITextBlock> uiTextBlockPackInfo;
    MARKED(SafeUIAttribute) Ref<UITextBlock> uiTextBlockCardCount;
    MARKED(SafeUIAttribute) Ref<UITextBlock> uiTextBlockAdditionalInfo;
    // A template has all three, or shows no models.
    MARKED(SafeUIAttribute) Ref<SceneObject> goStage; ///< the 3D scene, with the next one and the viewport's camera
    MARKED(SafeUIAttribute) Ref<Transform> positionerCardPack;
    MARKED(SafeUIAttribute) Ref<UIViewport3D> uiViewport3DCardPack;

    void EachFrame() override;
    void EachFrameLate() override;
    void WhenDestroyed() override { CleanUp(); }

protected:
    void WhenBound() override;

private:
    /// All that a panel of supply drops depends on.
    struct Drops {
        bool isActive = false; ///< the server has told of them
        bool isEpic = false;   ///< the next one is
        std::int32_t waiting = 0;
        std::int64_t untilEpic = 0;
        std::int64_t seconds = 0; ///< until the next one comes
        bool operator==(const Drops&) const = default;
    };

    std::string_view GetMeta(std::string_view key) const;
    bool IsSupplyDrop() const;
    /// What the next purchase buys. Null if it's not for sale.
    const PurchaseItem* ChoosePurchase(std::int64_t* untilGuaranteed = nullptr) const;
    void Show();
    void ShowRarity() const;
    /// Whether he can have it.
    bool ShowPrice(const PurchaseItem* purchase) const;
    void CleanUp();
    bool IsInView() const;
    void FollowView();
    void PlaceModel(SceneObject* model, SceneObject* second);
    void ShowDrops(const Drops& drops);
    void ShowPrizes() const;
    void OnClickPurchase();
    Task<> Buy();
    Task<> Collect();

    CardEventManager::EventDetails pack;
    Callback<void()> onPurchase;
    std::optional<Drops> shownDrops;
    std::int32_t cardsVersion = -1; ///< for which the price is shown
    bool isBusy = false;
    bool isModelDue = false; ///< it has one, which isn't asked for yet
    CardModel cardModel;
    std::optional<StagePlace> place; ///< while it has its model
};

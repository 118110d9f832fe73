// ModalDialog_MissingEnergy.h: every way to more energy, for who lacks some to begin a mission or match. GetEnergy opens it.
#pragma once

#include "frontend/store/AdManager.h"
#include "frontend/store/Energy.h"
#include "ui/shell/dialogs/ModalDialogPrefabBase.h"

class Material;
class UIImage;
class XUIPurchaseButton;

/// While it's open energy grows, and so may what is free change: it shows what holds now.
class ModalDialog_MissingEnergy final : public ModalDialogPrefabBase
{
    REFLECTED_OBJECT(ModalDialog_MissingEnergy)

public:
    struct Payload {
        EnergyUse use = EnergyUse::Unknown;
        std::string commodity; ///< "commodityEnergy"
        std::int32_t cost = 0; ///< of the start, without tweaks; 0 to look at the energy alone
    };
    /// With so much the player begins: less than the cost if he has chosen so. Nothing if he doesn't.
    using Answer = std::optional<std::int32_t>;
    static constexpr bool isSingle = true;

    static Task<Answer> Ask(Payload payload);
    static bool IsShowing() { return FindOpen<ModalDialog_MissingEnergy>() != nullptr; }

    Ref<UITextBlock> uiTextBlockHeaderEnergyPrompt; ///< what he has, and how much there is room for
    Ref<UITextBlock> uiTextBlockInfoEnergy;         ///< what the start costs
    Ref<UIImage> uiImageWaitEnergy;                 ///< fills again and again while it grows
    Ref<UITextBlock> uiTextBlockWait;
    Ref<UITextBlock> uiTextBlockWaitTimer;
    Ref<XUIButtonHelper> buttonWait;
    Ref<UIElement> uiElementPvP;
    Ref<UITextBlock> uiTextBlockPvP;
    // A sign for each point of the stake that he can afford. The first has a faint one behind it, or a word in its place if it's free.
    Ref<UIImage> uiImagePvPCost1;
    Ref<UIImage> uiImagePvPCost1Ghost;
    Ref<UITextBlock> uiTextBlockPvPCost1Free;
    Ref<UIImage> uiImagePvPCost2;
    Ref<UIImage> uiImagePvPCost3;
    Ref<XUIButtonHelper> buttonPvP;
    // Only one of these two is there.
    Ref<UIElement> uiElementAdvert;
    Ref<UITextBlock> uiTextBlockAdvert;
    Ref<XUIPurchaseButton> buttonAdvert;
    Ref<UIElement> uiElementBuySingle;
    Ref<UITextBlock> uiTextBlockBuySingle;
    Ref<XUIPurchaseButton> buttonBuySingle;
    Ref<UITextBlock> uiTextBlockBuyRefill;
    Ref<XUIPurchaseButton> buttonBuyRefill;
    Ref<UIElement> uiElementVIP;
    Ref<UITextBlock> uiTextBlockVIP;
    Ref<XUIButtonHelper> buttonGoVIP;
    // What follows the kind of energy: by its sprite, by one of the three materials, and by its colour.
    std::vector<Ref<UIImage>> uiBatteryImages;
    std::vector<Ref<UIImage>> uiLargeBatteryImages;
    std::vector<Ref<UIElement>> uiColouredElements;
    Ref<Material> largeIconMaterial_Energy;
    Ref<Material> largeIconMaterial_EventEnergy;
    Ref<Material> largeIconMaterial_PvPEnergy;
    TRANSIENT Payload payload;
    TRANSIENT Answer answer;

    void EachFrame() override;

protected:
    Layers GetLayer() const override { return Layers::ZubUI_Overlay; }
    void WhenBound() override;
    void Populate() override;
    void OnHideComplete() override;
    void OnAndroidBackButton() override { HideI(); }

private:
    /// All that its texts and buttons depend on.
    struct State {
        std::int32_t owned = 0;    ///< whole points
        std::int32_t capacity = 0; ///< that time fills
        std::int32_t needed = 0;   ///< for the start, as it is now; 0 for none
        std::int64_t seconds = 0;  ///< until the next point
        std::int64_t vipVersion = 0;
        std::int32_t stake = 0;        ///< the highest that he could play a match for
        bool isFirstPointFree = false; ///< of a stake

        bool IsFull() const { return owned >= capacity; }
        bool operator==(const State&) const = default;
    };
    State GetState() const;
    void ShowKind() const;
    void Show(const State& state);
    void ShowStake(const State& state) const;
    void ShowVIP();
    bool HasEnough(const State& state) const { return payload.cost > 0 ? state.owned >= state.needed : state.IsFull(); }

    /// He has come by enough: either he begins, or he is told that there is no room for more.
    Task<> TellOfEnough();
    void Begin(std::int32_t cost);
    void PlayForLess();
    Task<> Watch();
    Task<> Buy(bool isRefill);

    std::optional<State> shown;
    bool isBusy = false;    ///< a purchase or an advert goes on
    bool hasEnough = false; ///< of which he has been told
    float ownedAtFirst = 0; ///< for analytics, as the next
    std::vector<std::string> actions;
};

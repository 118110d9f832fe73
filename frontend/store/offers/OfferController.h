// OfferController.h: an offer on the screen, in the layout that the server has chosen for it. It stands on the layout's UIRoot, whose
// bindings name its parts:
//
//     | PURCHASE  | an XUIPurchaseButton                                    |
//     | CANCEL    | an XUIButtonHelper that declines                        |
//     | OFFER     | an XUIButtonHelper that shows the offer in a dialog     |
//     | TIMEPANEL | shows while the offer has an end, in "TextBlock: Time"  |
//
// Any of them may be missing.
#pragma once

#include "frontend/rewards/StagePlace.h"
#include "frontend/store/offers/OfferItemData.h"
#include "ui/framework/root/UIRoot.h"

class SpawnViewer;
class UITextBlock;
class XUIButtonHelper;
class XUIPurchaseButton;

class OfferController : public Component
{
    REFLECTED_OBJECT(OfferController)

public:
    struct Figure {
        std::string skin;
        std::string weapon;
        std::string animation;
    };

    /// Where it stands. Each place has its own layout, skin and texts.
    enum class ControllerType : std::int32_t {
        Fullscreen = 0,
        Panel = 1,  ///< a page of the shop
        Button = 2, ///< a small banner
        Offer = 3   ///< a dialog
    };

    /// Makes the offer's layout within the element. Null if it can't be had, or if the element is gone by then.
    static Task<Ref<OfferController>> CreateDynamicUI(ControllerType type, OfferItemData offer, Ref<UIElement> owner);
    /// The two halves of that. A layout whose top has no controller is none.
    static Task<Ref<SceneObject>> LoadLayout(ControllerType type, OfferItemData offer);
    static OfferController& Attach(SceneObject& layout, const OfferItemData& offer, UIElement& owner);

    /// To be called once. What is hidden is filled when it's first shown.
    void Populate(OfferItemData offer);
    const OfferItemData& GetData() const { return data; }
    ControllerType GetControllerType() const { return type; }
    UIRoot* GetUIRoot() const { return root; }

    /// Elements of the screen around it, in place of its own. Before Populate.
    void InstallButtonProxies(XUIPurchaseButton* purchase, XUIButtonHelper* cancel, UIElement* time);
    /// What its buttons do.
    void Expand();
    void Cancel();
    void Purchase();

    TRANSIENT Callback<void()> onExpand;
    TRANSIENT Callback<void()> onPurchase; ///< he has bought it, here or in the dialog, and has seen what he got
    TRANSIENT Callback<void()> onClose;    ///< he is done with it: he has declined it, or bought what is there only once

    ControllerType type = ControllerType::Fullscreen;
    float miniCardHeight = 86; ///< of rewards, in layout units
    float timerCycle = 6;      ///< seconds for which one of several rewards shows

    void WhenCreated() override;
    void WhenStarted() override;
    void WhenEnabled() override;
    void WhenDisabled() override;
    void WhenDestroyed() override;
    void EachFrame() override;
    void EachFrameLate() override;

protected:
    /// Finds its parts, and fills them.
    virtual void PopulateCommon();
    // What differs by its place.
    virtual void PopulateFullscreen();
    virtual void PopulatePanel() {}
    virtual void PopulateButton() {}
    virtual void PopulateOffer();

    /// Null if there is none.
    template<class T>
    T* Find(std::string_view binding) const
    {
        return root ? root->GetFirstBinding<T>(binding) : nullptr;
    }
    bool IsInDialog() const { return type == ControllerType::Offer || type == ControllerType::Fullscreen; }

    // ---- The figure beside it

    /// As long as this is active.
    void ShowFigure(const Figure& newFigure);

private:
    void Fill();
    void ShowPrice();
    void ShowUnavailable(const char* text);
    void ShowTime();
    void WhenOfferGone(const std::string& id);
    void ReportPopup(const std::string& outcome, const Component* button) const;
    Task<> LoadFigure();
    static Task<> ShowDialog(OfferItemData offer, Callback<void()> onPurchase);
    static Task<> Buy(OfferItemData offer, std::string context, Ref<OfferController> self);

    Ref<UIRoot> root;
    Ref<XUIButtonHelper> buttonOffer;
    Ref<XUIButtonHelper> buttonCancel;
    Ref<XUIPurchaseButton> buttonPurchase;
    Ref<UIElement> timePanel;
    Ref<UITextBlock> uiTextBlockEndTime;
    Ref<SpawnViewer> spawnViewer;
    OfferItemData data;
    std::int64_t shownSeconds = -1; ///< until its end
    bool isFilled = false;
    bool isOver = false;
    TaskHandle expanding; ///< until the dialog is closed
    TaskHandle buying;
    TaskHandle figureLoad;
    std::optional<Figure> figure;
    std::string figureID; ///< empty while it isn't there
    std::optional<StagePlace> place;
};

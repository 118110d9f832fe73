// ModalDialog_NewItem.h: shows the player what he has got, one after the other: weapons and bullets to turn about, perks, squad members and
// skins as cards. A further copy of a weapon counts up what copies bring.
//
//     co_await ModalDialog_NewItem::Present({.cardList = {card}, .showEquipButton = true});
#pragma once

#include "frontend/rewards/CardModel.h"
#include "frontend/rewards/ModelOrbit.h"
#include "player/CardStore.h"
#include "ui/shell/dialogs/ModalDialogPrefabBase.h"
#include "ui/widgets/XUIAudioHelper.h"

class TimelineController;
class UIBorder;
class UIButton;
class UIImage;
class XUIFullScreenCard;
class XUIPanelWeaponDuplicate;

class ModalDialog_NewItem final : public ModalDialogPrefabBase
{
    REFLECTED_OBJECT(ModalDialog_NewItem)

public:
    struct Payload {
        SharedCards cardList;            ///< the player's own. Cards of other kinds are left out
        bool showEquipButton = false;    ///< for weapons and bullets
        std::string missionType = {};    ///< for which they are equipped. Empty for that of the mission being played, or the campaign
        Callback<void()> onVisible = {}; ///< when it covers everything, or at once if there is nothing to show
        bool blockClose = false;         ///< it stays, without taking touches, until ForceRemove
        Callback<void()> onAllSeen = {}; ///< with blockClose, when it would else have gone
    };
    using Answer = bool; ///< whether the player has seen all of them
    /// Ends when it's gone.
    static Task<bool> Present(Payload payload);
    static bool IsActive() { return FindOpen<ModalDialog_NewItem>() != nullptr; }
    /// It's gone at once.
    static void ForceRemove();

    Ref<UITextBlock> uiTextBlockTitle;
    Ref<UIElement> uiElementInfo; ///< the next ones, above or below the model
    Ref<UITextBlock> uiTextBlockInfoHeader;
    Ref<UITextBlock> uiTextBlockInfoFooter;
    Ref<UIElement> uiElementWeaponRarityNonPremium; ///< one of these two is the ground of the text below
    Ref<UIElement> uiElementWeaponRarityPremium;
    Ref<UITextBlock> uiTextBlockWeaponRarity; ///< the regions that a weapon is for
    Ref<UIImage> uiImageWeaponRarity;         ///< of bullets
    Ref<UIBorder> uiBorderWeaponLevel;
    Ref<UITextBlock> uiTextBlockWeaponLevel;
    Ref<TimelineController> timelineControllerWeaponLevel; ///< with the ranges "Default" and "Animate"
    Ref<UIElement> uiElementAction;
    Ref<UIElement> uiElementActionTag;
    Ref<UITextBlock> uiTextBlockActionTag;
    Ref<XUIButtonHelper> buttonAction;
    Ref<UIButton> uiButtonDismiss; ///< all of the screen: a tap leads on, a drag turns the model
    Ref<SceneObject> goStage;      ///< the 3D scene, with the next two
    Ref<SceneObject> transform3DModelPositioner;
    Ref<Camera> uiViewportCamera;
    Ref<XUIFullScreenCard> cardUI;
    // What shines behind the item, when it comes and when it gets better.
    Ref<TimelineController> mainTimelineController;
    Ref<TimelineController> upgradeTimelineController;
    Ref<TimelineController> boostUnlockTimelineController;
    Ref<XUIPanelWeaponDuplicate> weaponDuplicateProgressUI;
    // How far the camera of models stands to the right and above: see ModelOrbit::aside.
    float offsetRight = 0;
    float offsetUp = 0;

    TRANSIENT Payload payload;
    TRANSIENT Answer answer = false;

    void EachFrame() override;
    void WhenDestroyed() override { Clear(); }

protected:
    void WhenBound() override;
    void Populate() override;
    void OnShowStart() override;
    void OnShowComplete() override;
    void OnHideComplete() override;
    void OnAndroidBackButton() override { ShowNextCard(); }

private:
    /// What happens with a further copy.
    enum class WeaponDuplicateAnimState : std::uint8_t {
        Disabled,
        SlideUpPanel,  ///< the panel comes
        IncreaseBar,   ///< its bar fills
        ShowNewLevel,  ///< the number of copies changes
        ShowNewReward, ///< they have brought something, which the player collects
        CollectReward,
        Finished
    };
    using AnimState = WeaponDuplicateAnimState;
    struct Texts {
        std::string title;
        std::string header;
        std::string footer;
    };
    struct Pose {
        Vector3 position;
        Quaternion rotation;
        float fieldOfView;
    };

    SharedCard GetCard() const { return payload.cardList[visibleCardIndex]; }
    void PresentCard();
    void ShowNextCard();
    void Clear();
    void ShowTexts(const Texts& texts, UIElement::VerticalAlignmentType place) const;
    void ShowCardFace(const Texts& texts);
    void ShowWeapon();
    void ShowBulletSkin();
    void OnWeaponLoaded(SceneObject* model, SceneObject* second);
    void OnBulletLoaded(SceneObject* model);
    void StartViewer(const SceneObject& model);
    void UpdateViewer();

    void ShowAction(const std::string& text, XUIAudioHelper::SFX sound, const std::string& tag, Layers layer, int zIndex) const;
    void HideAction() const;
    void OfferToEquip() const;
    void OnClickAction();
    void OnDismiss();
    Task<> Equip();

    void StartWeaponDuplicate();
    void Queue(AnimState state, float delay = 0);
    void UpdateWeaponDuplicate();
    void Enter(AnimState state);
    void EnterNewLevel();
    void EnterCollect();
    /// Whether the touch has hastened a further copy, and so does nothing else.
    bool UseTouch();

    std::size_t visibleCardIndex = 0;
    CardModel cardModel;
    std::optional<ModelOrbit> orbit; ///< while there is a model to turn
    ModelOrbit::View modelView;      ///< in the stage, which moves when the window changes its size
    Pose cardPose;                   ///< from which cards are seen
    Ref<SceneObject> vfxPrefabInstance;
    bool isModelDue = false;

    AnimState weaponDuplicateAnimState = AnimState::Disabled;
    std::optional<AnimState> nextWeaponDuplicateAnimState;
    float nextWeaponDuplicateAnimStateDelay = 0; ///< in seconds
    std::vector<std::int32_t> newBoosts;         ///< the numbers of copies that have brought something, as far as he hasn't collected it
};

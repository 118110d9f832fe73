// ModalDialog_NewWeaponRequired.h: tells the player that his weapon can't be made good enough, and shows him up to two others that are.
//
//     using Dialog = ModalDialog_NewWeaponRequired;
//     const Dialog::Answer answer = co_await Dialog::Ask({.weaponType = "rifle", .statID = WeaponStatID::Damage, .statValue = 250,
//                                                         .left = {"weaponRifleHeavy"}, .right = {"weaponRifleThunder"}});
#pragma once

#include "ui/shell/dialogs/ModalDialogPrefabBase.h"

struct OfferItemData;
class UIGrid;
class XUIPanelNewWeaponRequired;
enum class WeaponStatID : std::int32_t;

/// It sells nothing: the answer only says which one he wants to look at.
class ModalDialog_NewWeaponRequired final : public ModalDialogPrefabBase
{
    REFLECTED_OBJECT(ModalDialog_NewWeaponRequired)

public:
    static constexpr bool isSingle = true;

    enum class CustomStatID : std::int32_t {
        None = 0,  ///< it's a stat of the weapon
        Region = 1 ///< it isn't for that region
    };
    struct Offer {
        std::string weaponID = {}; ///< empty for none
        float splitRatio = 1;      ///< how wide it is beside the other one
    };
    struct Payload {
        std::string weaponType;
        WeaponStatID statID{}; ///< that falls short
        CustomStatID customStatID = CustomStatID::None;
        float statValue = 0; ///< what is required, or the region's number, which counts from 1
        Offer left = {};
        Offer right = {};
    };
    enum class Answer { None, Left, Right };
    static Task<Answer> Ask(Payload payload);
    static bool IsActive() { return FindOpen<ModalDialog_NewWeaponRequired>() != nullptr; }
    /// It's gone at once.
    static void ForceRemove();
    /// That of the weapon which the server wants players to choose. Null while there is no dialog.
    static UIElement* GetShowButton();

    std::string_view GetTutorialState() const override { return "newWeapon"; }

    Ref<UIGrid> uiGridDialog;
    Ref<UITextBlock> uiTextBlockPrompt;  ///< in a row that is as high as it needs
    Ref<UIGrid> uiGridWeaponPanelLayout; ///< the weapons are in its first and its third column
    Ref<XUIPanelNewWeaponRequired> weaponPanelLeft;
    Ref<XUIPanelNewWeaponRequired> weaponPanelRight;
    Ref<XUIButtonHelper> buttonCancel;

    /// First shows him the offer. When he is done with it, that side is his answer.
    void PresentOffer(OfferItemData offer, Answer side);

    TRANSIENT Payload payload;
    TRANSIENT Answer answer = Answer::None;

protected:
    void WhenBound() override;
    void Populate() override;
    void OnHideComplete() override;
    void OnAndroidBackButton() override { HideI(); }

private:
    void ShowTexts() const;
    void Close(Answer value);
    Task<> SellFirst(OfferItemData offer, Answer side);

    TaskHandle requestingOffer;
};

/*
 * Shows up to two weapons side by side and reports which of them the player picked. Ask opens the
 * prefab with its payload, and Populate fills in the texts, the column widths and both weapon
 * panels. A pick comes either straight from a panel's callback or through PresentOffer, which runs
 * an offer first; both end in Close, which stores the answer and hides the dialog. Cancel and the
 * back button hide it without Close, so the answer stays None.
 */
#include "frontend/map/ModalDialog_NewWeaponRequired.h"

#include <cmath>

#include "cards/WeaponStatValues.h"
#include "core/EnumHelper.h"
#include "flow/LessonServices.h"
#include "frontend/map/XUIPanelNewWeaponRequired.h"
#include "frontend/store/offers/DynamicOfferManager.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/lookup/UIPrefabContainer.h"
#include "ui/framework/panels/UIGrid.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/text/UIPalette.h"
#include "ui/widgets/XUIAudioHelper.h"
#include "ui/widgets/XUIButtonHelper.h"

namespace
{

/// The camera stands so that the long ones of each type are all in view: see ModelOrbit::aside.
struct Framing {
    std::string_view weaponType;
    Vector2 left;
    Vector2 right;
};
// One row per weapon type, with a separate shift for the left and the right panel: an automatic
// gets {0.28, -0.05} on the left but {0.18, 0} on the right.
constexpr std::array framings{Framing{"rifle", {0.12f, 0}, {0.04f, 0}}, Framing{"shotgun", {0.06f, 0}, {0.08f, 0}},
                              Framing{"automatic", {0.28f, -0.05f}, {0.18f, 0}}};

Framing FindFraming(std::string_view weaponType)
{
    // The type must match exactly. One that isn't in the table gets a default Framing, so the
    // dialog still opens for it.
    const auto* found = std::ranges::find(framings, weaponType, &Framing::weaponType);
    return found == framings.end() ? Framing() : *found;
}

} // namespace

Task<ModalDialog_NewWeaponRequired::Answer> ModalDialog_NewWeaponRequired::Ask(Payload payload)
{
    return Await<ModalDialog_NewWeaponRequired>(
        &UIPrefabContainer::prefabDialogNewWeaponRequired, std::move(payload),
        {.fader = DialogBasePayload::FaderType::Dark, .delayBeforePossibleClosing = 0.4f, .ignoreBackgroundClick = true});
}

void ModalDialog_NewWeaponRequired::ForceRemove()
{
    if (auto* dialog = FindOpen<ModalDialog_NewWeaponRequired>())
        dialog->ForceRemoveI();
}

UIElement* ModalDialog_NewWeaponRequired::GetShowButton()
{
    const auto* dialog = FindOpen<ModalDialog_NewWeaponRequired>();
    if (!dialog)
        return nullptr;
    // The setting picks the side: with newWeaponPremiumFirst it is the button of the right panel,
    // otherwise that of the left.
    const bool isRight = MetaConstsManager::metaConsts->newWeaponPremiumFirst;
    return (isRight ? dialog->weaponPanelRight : dialog->weaponPanelLeft)->buttonView->GetUI();
}

void ModalDialog_NewWeaponRequired::WhenBound()
{
    buttonCancel->WhenClicked(Bind<&ModalDialog_NewWeaponRequired::HideI>(this));
}

void ModalDialog_NewWeaponRequired::Populate()
{
    ShowTexts();
    if (!(*LessonServices::lessonValue)("buyWeapon").empty()) { // The lesson's message needs room, and says what the prompt would.
        uiGridDialog->SetHeight(450);
        uiGridDialog->SetMargin({.top = -160});
        uiTextBlockPrompt->SetVisibility(UIElement::VisibilityType::Collapsed);
    }
    // This is a copy of the definitions, so the new widths count only once they are handed back
    // below. The grid needs at least three columns, as at() throws otherwise; the middle one keeps
    // its width.
    std::vector<UIGridColumn> columns = uiGridWeaponPanelLayout->GetColumnDefinitions();
    columns.at(0).width.value = payload.left.splitRatio;
    columns.at(2).width.value = payload.right.splitRatio;
    uiGridWeaponPanelLayout->SetColumnDefinitions(columns);

    // The wider side is drawn at scale 1 and the other in proportion: ratios of 2 and 1 give 1 and
    // 0.5, equal ones give 1 and 1. The larger ratio must be above 0, as both are divided by it.
    const float widest = std::max(payload.left.splitRatio, payload.right.splitRatio);
    const Framing framing = FindFraming(payload.weaponType);
    weaponPanelLeft->Populate(payload.left.weaponID, {.normalisedScale = payload.left.splitRatio / widest, .aside = framing.left},
                              Bind(this, [](ModalDialog_NewWeaponRequired& self) { self.Close(Answer::Left); }));
    weaponPanelRight->Populate(payload.right.weaponID, {.normalisedScale = payload.right.splitRatio / widest, .aside = framing.right},
                               Bind(this, [](ModalDialog_NewWeaponRequired& self) { self.Close(Answer::Right); }));
    XUIAudioHelper::Play(XUIAudioHelper::SFX::Weapon_UpgradeWarning);
}

void ModalDialog_NewWeaponRequired::ShowTexts() const
{
    // For a region, statValue holds its number as a float, so it is rounded and shown as a plain
    // whole number, 2.0 as "2". Otherwise the format depends on the stat.
    const bool isRegion = payload.customStatID == CustomStatID::Region;
    const std::string value =
        isRegion ? FormatNumber(std::llround(payload.statValue)) : FormatStatValue(payload.statID, payload.statValue, true, true);
    // Each text gets the same three placeholders, whether it uses them or not. The keys are put
    // together from the payload, so "rifle" looks up "TX_WeaponType_rifle"; a new type or stat
    // needs a text under such a key.
    const auto getText = [&](const char* key) {
        return UIPalette::Expand(
            TextManager::Msg(key, {{"<STATVALUE>", value},
                                   {"<STATNAME>", TextManager::Msg(fmt::format("TX_WeaponStat_{}", EnumHelper::EnumName(payload.statID)))},
                                   {"<TYPE>", TextManager::Msg("TX_WeaponType_" + payload.weaponType)}}));
    };
    SafeUI::SetText(uiTextBlockHeaderTitle,
                    getText(isRegion ? "TX_DIALOG_NewWeaponRequired_Title_Change" : "TX_DIALOG_NewWeaponRequired_Title"));
    uiTextBlockPrompt->SetText(
        getText(isRegion ? "TX_WEAPONCRITERIA_PromptMain_Region_Required" : "TX_WEAPONCRITERIA_PromptMain_Required"));
}

void ModalDialog_NewWeaponRequired::OnHideComplete()
{
    // Either panel may be missing here. Both are cleaned up before the base class finishes the
    // hiding.
    for (XUIPanelNewWeaponRequired* panel : {weaponPanelLeft.Get(), weaponPanelRight.Get()})
        if (panel)
            panel->CleanUp();
    ModalDialogPrefabBase::OnHideComplete();
}

void ModalDialog_NewWeaponRequired::Close(Answer value)
{
    // A choice made while the dialog is busy is dropped, so it can't replace an answer that was
    // given before.
    if (IsBusy())
        return;
    // Stored before the hiding starts, so that the answer is there by the time the dialog is gone.
    answer = value;
    HideI();
}

void ModalDialog_NewWeaponRequired::PresentOffer(OfferItemData offer, Answer side)
{
    // Only one offer runs at a time. Another request is ignored until the routine has ended, and
    // its offer isn't queued.
    if (!requestingOffer.IsRunning())
        requestingOffer = StartRoutine(SellFirst(std::move(offer), side));
}

Task<> ModalDialog_NewWeaponRequired::SellFirst(OfferItemData offer, Answer side)
{
    // Nothing is read from the offer's outcome: whether he bought or not, the side becomes his
    // answer, unless the dialog is busy by then.
    co_await DynamicOfferManager::Instance()->PresentOffer(std::move(offer));
    Close(side);
}

#include "frontend/map/ModalDialog_NewWeaponRequired.described.h"

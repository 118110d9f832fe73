/*
 * Lists the kinds of notification that the server offers as toggles and saves the player's choice
 * as one set of bits. Populate makes a row for each kind on offer and keeps the profile's flags as
 * they were; toggling compares GetFlags with them to decide whether the update button is enabled.
 * A click on it sends the flags through Save, which closes the dialog once the server has agreed.
 */
#include "frontend/settings/ModalDialog_Notifications.h"

#include "engine/World.h"
#include "flow/menus/MenuController.h"
#include "platform/NotificationConsent.h"
#include "player/Profile.h"
#include "player/ProfileManager.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/lookup/UIPrefabContainer.h"
#include "ui/framework/panels/UIStackPanel.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/options/XUIOptionPanelToggle.h"

using namespace PushNotifType;

void ModalDialog_Notifications::Open()
{
    Show<ModalDialog_Notifications>(&UIPrefabContainer::prefabDialogNotifications, {}, {.fader = DialogBasePayload::FaderType::Dark});
}

void ModalDialog_Notifications::WhenBound()
{
    buttonCancel->WhenClicked(Bind<&ModalDialog_Notifications::HideI>(this));
    buttonUpdate->WhenClicked(Bind<&ModalDialog_Notifications::OnClickUpdate>(this));
}

void ModalDialog_Notifications::Populate()
{
    const MetaConsts& consts = *MetaConstsManager::metaConsts;
    // The bits of the kinds mean refusal: a set bit shows its row as off, a clear one as on.
    initialFlags = ProfileManager::Instance()->GetProfile().pushNotifs;
    for (const std::int32_t kind : consts.serverNotifsUIOrder) {
        // Kinds from 0 to 30 pass, if they have a text. This keeps the shift below within a
        // positive 32-bit number: kind 3 gives bit 8, while 31 would reach the sign bit.
        if (kind < 0 || kind >= std::int32_t(std::min<std::size_t>(consts.serverNotifsText.size(), 31)))
            continue;
        const std::int32_t bit = 1 << kind;
        const std::string& key = consts.serverNotifsText[std::size_t(kind)];
        if (!(consts.serverNotifsEnabled & bit) || key.empty())
            continue;
        auto& row =
            Widget::Make<XUIOptionPanelToggle>(*MenuController::uiPrefabs()->prefabOptionPanelToggle, uiStackPanelList->GetTransform());
        row.Populate(TextManager::Msg(key), !(initialFlags & bit), Bind<&ModalDialog_Notifications::OnToggle>(this));
        row.UserData_Int = bit;
        row.InstallEventHandlers();
        itemList.emplace_back(&row);
    }
    buttonUpdate->DisableButton();
}

std::int32_t ModalDialog_Notifications::GetFlags() const
{
    // With no earlier choice the server's defaults are the base, without the bits of AlertsMask
    // and with GamePermission. The rows then overwrite their own bits, so the base decides for
    // kinds that have no row.
    std::int32_t flags = initialFlags ? initialFlags : (MetaConstsManager::metaConsts->defaultNotifFlags & ~AlertsMask) | GamePermission;
    flags |= DevicePermission;
    for (const Ref<XUIOptionPanelToggle>& row : itemList) // What the server doesn't offer now stays as he chose it.
        flags = row->GetActiveState() ? flags & ~row->UserData_Int : flags | row->UserData_Int;
    return flags;
}

void ModalDialog_Notifications::OnToggle(bool /*isOn*/)
{
    buttonUpdate->EnableButton(GetFlags() != initialFlags);
}

void ModalDialog_Notifications::OnClickUpdate()
{
    // He may have agreed to notifications since.
    const std::int32_t current = ProfileManager::Instance()->GetProfile().pushNotifs;
    // Permission bits are taken from the profile as it is now, not as it was when the dialog was
    // filled, so an older copy can't clear them. If nothing differs, the server isn't asked.
    const std::int32_t flags = GetFlags() | (current & (GamePermission | DevicePermission));
    if (flags == current)
        HideI();
    else
        World::StartTask(Save(this, flags));
}

/// If the server hasn't agreed, the dialog stays, so that he can try again.
Task<> ModalDialog_Notifications::Save(Ref<ModalDialog_Notifications> dialog, std::int32_t flags)
{
    // The inner block ends the wait scope before the dialog is hidden. The reference is tested
    // after the answer, because the dialog may be gone by then.
    Outcome outcome = Outcome::Failed;
    {
        const UIHelper::ServerWaitScope wait;
        outcome = co_await NotificationConsent::SaveServerProfileNotifFlags(flags);
    }
    if (outcome == Outcome::Done && dialog)
        dialog->HideI();
}

#include "frontend/settings/ModalDialog_Notifications.described.h"

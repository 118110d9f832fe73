/*
 * Offers a player who is short of cash two ways on, the shop or the arena, and follows the chosen
 * one only once the dialog has gone. A click or the back button ends in Choose, which logs the
 * outcome, stores the way as a callback and starts to hide the dialog; OnHideComplete then calls
 * it. An optional callback in the payload may change the dialog before it's shown and in each
 * frame.
 */
#include "frontend/arena/ModalDialog_ArenaPrompt.h"

#include "analytics/AnalyticsDataManager.h"
#include "cards/MissionWords.h"
#include "engine/World.h"
#include "flow/menus/MenuController.h"
#include "frontend/arena/ArenaWay.h"
#include "ui/framework/lookup/UIPrefabContainer.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/ShopServices.h"
#include "ui/text/TextManager.h"
#include "ui/text/UIPalette.h"
#include "ui/widgets/XUIButtonHelper.h"

ModalDialog_ArenaPrompt* ModalDialog_ArenaPrompt::ShowArenaPrompt(std::string_view missionType)
{
    const bool isForMatch = missionType == MissionWords::pvpMissionType;
    return Show<ModalDialog_ArenaPrompt>(&UIPrefabContainer::prefabDialogArenaPrompt,
                                         {.title = "TX_WEAPON_InsufficientCash",
                                          .prompt = isForMatch ? "TX_WEAPON_InsufficientCash_DescPVP" : "TX_WEAPON_InsufficientCash_Desc"},
                                         {.fader = DialogBasePayload::FaderType::Dark, .delayBeforePossibleClosing = 0.4f});
}

void ModalDialog_ArenaPrompt::ForceRemove()
{
    // The way is emptied before the removal, so that one chosen just before isn't followed if
    // OnHideComplete still runs.
    if (auto* dialog = FindOpen<ModalDialog_ArenaPrompt>()) {
        dialog->chosen = {};
        dialog->ForceRemoveI();
    }
}

void ModalDialog_ArenaPrompt::WhenBound()
{
    buttonShop->WhenClicked(Bind(this, [](ModalDialog_ArenaPrompt& self) {
        self.Choose("shop", Bind([] { World::StartTask(ShopServices::openSmallShop(StoreType::Cash, "")); }));
    }));
    buttonArena->WhenClicked(Bind(this, [](ModalDialog_ArenaPrompt& self) {
        self.Choose("arena", Bind([] {
                        MenuController::ResetModeStack(); // The way back leads to the map.
                        OpenArena();
                    }));
    }));
}

void ModalDialog_ArenaPrompt::Populate()
{
    SafeUI::SetText(uiTextBlockHeaderTitle, TextManager::Msg(payload.title));
    uiTextBlockPrompt->SetRichTextFormat(payload.allowRichTextPrompt);
    SetPrompt(payload.allowRichTextPrompt ? UIPalette::Expand(TextManager::Msg(payload.prompt)) : TextManager::Msg(payload.prompt));
    if (payload.onUpdate)
        payload.onUpdate(*this);
}

void ModalDialog_ArenaPrompt::SetPrompt(const std::string& text)
{
    uiTextBlockPrompt->SetText(text);
}

void ModalDialog_ArenaPrompt::EachFrame()
{
    ModalDialogPrefabBase::EachFrame();
    if (payload.onUpdate)
        payload.onUpdate(*this);
}

void ModalDialog_ArenaPrompt::Choose(const char* outcome, Callback<void()> way)
{
    // A choice made while the dialog is busy is dropped: it neither logs a second outcome nor
    // replaces the way already stored.
    if (IsBusy())
        return;
    if (AnalyticsDataManager* hub = AnalyticsDataManager::NullableInstance())
        hub->LogCantAffordOutcome(outcome);
    chosen = std::move(way);
    HideI();
}

void ModalDialog_ArenaPrompt::OnHideComplete()
{
    // The way is moved to a local and called last, so nothing here touches the dialog's members
    // after the base has finished with it. An empty one, as after "cancelled", leads nowhere.
    const Callback<void()> way = std::exchange(chosen, {});
    ModalDialogPrefabBase::OnHideComplete();
    if (way)
        way();
}

#include "frontend/arena/ModalDialog_ArenaPrompt.described.h"

/*
 * Runs a modal dialog that shows a raid boss's name, level and picture, and answers whether the
 * player fights it now. Ask hands the payload over and waits; Populate fills the dialog from it.
 * The answer starts as false and OnBattleNow turns it true, so the later button and the Android
 * back button hide the dialog with a no.
 */
#include "frontend/raids/ModalDialog_RaidBossDiscovered.h"

#include "ui/framework/lookup/UIPrefabContainer.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/XUIButtonHelper.h"

Task<bool> ModalDialog_RaidBossDiscovered::Ask(Payload payload)
{
    return Await<ModalDialog_RaidBossDiscovered>(&UIPrefabContainer::prefabDialogRaidBossDiscovered, std::move(payload),
                                                 {.fader = DialogBasePayload::FaderType::Dark, .ignoreBackgroundClick = true});
}

void ModalDialog_RaidBossDiscovered::ShowPortrait(XUIImageLoader& loader, const std::string& icon)
{
    constexpr const char* fallback = "Assets/Content/Base/Interface/BossSnapshots/Materials/Level0_Fallback01_dialog_mat";

    if (icon.empty())
        loader.CleanUp();
    else
        loader.LoadFromPath(icon, {}, fallback);
}

void ModalDialog_RaidBossDiscovered::WhenBound()
{
    imageLoaderPortrait.Bind(uiImageBoss, true);
    buttonBattleNow->WhenClicked(Bind<&ModalDialog_RaidBossDiscovered::OnBattleNow>(this));
    buttonBattleLater->WhenClicked(Bind<&ModalDialog_RaidBossDiscovered::HideI>(this));
}

void ModalDialog_RaidBossDiscovered::Populate()
{
    uiTextBlockBossName->SetText(payload.name);
    // Levels count from 0 in the data and from 1 on screen: level 4 reads 5.
    uiTextBlockBossLevel->SetText(TextManager::Msg("TX_DIALOG_RaidBoss_Level", {{"<VALUE>", FormatNumber(payload.level + 1)}}));
    ShowPortrait(imageLoaderPortrait, payload.icon);
}

void ModalDialog_RaidBossDiscovered::OnBattleNow()
{
    if (IsBusy())
        return;
    // Set before HideI, so that the answer stands by the time the dialog goes.
    answer = true;
    HideI();
}

void ModalDialog_RaidBossDiscovered::OnHideComplete()
{
    imageLoaderPortrait.CleanUp();
    ModalDialogPrefabBase::OnHideComplete();
}

#include "frontend/raids/ModalDialog_RaidBossDiscovered.described.h"

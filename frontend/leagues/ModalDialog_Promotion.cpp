/*
 * Shows the shields of the old and the new league, with a title and an animation for the way up or
 * down. Present checks both places and waits for the dialog; Populate and OnShowComplete then read
 * them from the payload.
 */
#include "frontend/leagues/ModalDialog_Promotion.h"

#include "cards/LeagueManager.h"
#include "timeline/TimelineController.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/UIPrefabContainer.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/XUIButtonHelper.h"

Task<> ModalDialog_Promotion::Present(std::int32_t leagueOld, std::int32_t leagueNew)
{
    // Populate dereferences both leagues without a test, so neither may be null here.
    if (LeagueManager::GetAt(leagueOld) && LeagueManager::GetAt(leagueNew))
        co_await Await<ModalDialog_Promotion>(&UIPrefabContainer::prefabDialogPromotion, {.leagueOld = leagueOld, .leagueNew = leagueNew},
                                              {.fader = DialogBasePayload::FaderType::Dark});
}

void ModalDialog_Promotion::WhenBound()
{
    uiButtonClose->WhenClicked(Bind<&ModalDialog_Promotion::HideI>(this));
}

void ModalDialog_Promotion::Populate()
{
    // Places rise with the ladder: from 3 to 4 is a promotion, from 4 to 3 a demotion.
    const bool isPromotion = payload.leagueNew > payload.leagueOld;
    uiTextBlockTitle->SetText(TextManager::Msg(isPromotion ? "TX_DIALOG_Promotion_Title_Promotion" : "TX_DIALOG_Promotion_Title_Demotion"));
    const LeagueItem& league = *LeagueManager::GetAt(payload.leagueNew);
    uiTextBlockLeague->SetText(league.GetName());
    for (const auto& [image, index] : {std::pair(uiImageOldLeagueIcon, payload.leagueOld), {uiImageNewLeagueIcon, payload.leagueNew}}) {
        const std::string shield = LeagueManager::GetAt(index)->GetIconAtlasSprite();
        SafeUI::SetSprite(image, shield);
    }
}

void ModalDialog_Promotion::OnShowComplete()
{
    ModalDialogPrefabBase::OnShowComplete();
    // Played only once the dialog is fully shown, and chosen by the same comparison as the title.
    timelineController->PlayRange(payload.leagueNew > payload.leagueOld ? "Promotion" : "Demotion", true);
}

#include "frontend/leagues/ModalDialog_Promotion.described.h"

/*
 * Shows one cartel by watching the cache: Populate starts a fetch and returns, and EachFrame fills
 * the page as soon as the cache holds another object than the one on display. cartelIID says which
 * cartel is wanted and cartelData what has come of it; in between, the details are transparent and
 * the action button is hidden. A timer has the data fetched again once it has grown old, and
 * playerCartelChanged brings the buttons up to date and can hasten that fetch. Joining and leaving
 * run in a static task, which can outlast the view.
 */
#include "frontend/cartels/view/XUICartelView.h"

#include "engine/Time.h"
#include "engine/World.h"
#include "frontend/cartels/CartelDataManager.h"
#include "frontend/cartels/CartelHelpers.h"
#include "frontend/cartels/CartelMembership.h"
#include "frontend/cartels/XUICartelIcon.h"
#include "frontend/cartels/search/XUIPanelCartelInfo.h"
#include "frontend/cartels/view/XUICartelMembers.h"
#include "player/ProfileManager.h"
#include "server/ServerDataManager.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/input/OSKHelper.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/NamesAndIcons.h"
#include "ui/shell/SocialServices.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/text/UIPalette.h"
#include "ui/widgets/XUIButtonHelper.h"

using enum UIElement::VisibilityType;

namespace
{

/// "24 of 30 members", and how many of them are there, as far as that concerns the player.
std::string GetMembersText(const CartelData& cartel)
{
    const std::string text =
        TextManager::Msg("TX_CARTEL_Info_MembershipExpanded2", {{"<VALUE>", FormatNumber(cartel.cartel.numMembers)},
                                                                {"<MAX>", FormatNumber(MetaConstsManager::metaConsts->cartelMaxMembers)}});
    // The IDs are compared only while the player's own cartel is valid. Members of this cartel and
    // staff also get the online count, everybody else the plain text.
    const bool isOwn = CartelHelpers::GetIsPlayerCartelValid() && cartel.cartel.internalID == CartelHelpers::GetPlayerCartelID();
    if (!isOwn && !ProfileManager::Instance()->GetProfile().IsStaff())
        return UIPalette::Expand(text);
    return UIPalette::Expand(fmt::format(
        "{} {}", text, TextManager::Msg("TX_CARTEL_Info_MembershipOnline", {{"<VALUE>", FormatNumber(cartel.GetOnlineCount())}})));
}

} // namespace

void XUICartelView::WhenBound()
{
    buttonAction->WhenClicked(Bind<&XUICartelView::OnClickAction>(this));
    // Neither callback is tested here, because ShowButtons collapses the button of one that isn't
    // set.
    buttonEdit->WhenClicked(Bind(this, [](XUICartelView& self) { self.onEdit(); }));
    buttonSearch->WhenClicked(Bind(this, [](XUICartelView& self) { self.onSearch(); }));
}

void XUICartelView::WhenEnabled()
{
    SocialServices::playerCartelChanged->Add(Bind<&XUICartelView::OnCartelChanged>(this));
}

void XUICartelView::WhenDisabled()
{
    SocialServices::playerCartelChanged->Remove(Bind<&XUICartelView::OnCartelChanged>(this));
}

void XUICartelView::Populate(const MetaID& cartel, bool wantsLimitedPlays, std::string wantedColumn)
{
    // Clear drops cartelData, so that EachFrame takes even the same cartel for a new one and fills
    // the members again with the new column and plays. The ID has to be set before Refresh, which
    // reads it.
    Clear();
    cartelIID = cartel;
    showLimitedPlays = wantsLimitedPlays;
    firstColumn = std::move(wantedColumn);
    Refresh(true); // Its members may have won and lost since.
}

void XUICartelView::Show()
{
    GetSceneObject().SetActive(true);
}

void XUICartelView::Hide()
{
    Clear();
    // Without a valid ID EachFrame returns at once, so neither the cache nor the timer can bring
    // the page back to life.
    cartelIID = {};
    GetSceneObject().SetActive(false);
}

void XUICartelView::Clear()
{
    // This comes before ShowButtons, which judges by cartelData what to hide.
    cartelData = nullptr;
    cartelIcon->CleanUp();
    membersUI->Clear();
    SetDetailsAlpha(0);
    ShowButtons();
}

UIElement* XUICartelView::GetActionButton() const
{
    return cartelData ? buttonAction->GetUI() : nullptr;
}

// ---- What it shows

void XUICartelView::EachFrame()
{
    if (!cartelIID.Valid())
        return;
    // Pointers are compared, not contents: a fetch that puts a new object into the cache is what
    // counts as a change. If the cache has lost the cartel, the old data stays on display.
    if (const CartelPtr cartel = CartelDataManager::Instance()->GetCached(cartelIID); cartel && cartel != cartelData)
        ShowCartel(cartel);
    constexpr float fadeIn = 0.3f; // in seconds
    // A frame of 1/60 s adds about 0.056, so the fade takes some 18 frames. ShowCartel leaves
    // alpha alone, so data that is merely renewed doesn't fade in again.
    if (cartelData && alpha < 1)
        SetDetailsAlpha(std::min(1.f, alpha + Time::unscaledDelta / fadeIn));
    // What is due waits until nothing else goes on.
    timeUntilRefresh -= Time::unscaledDelta;
    // The timer runs on below zero, so a refresh that is held up comes in the first frame in which
    // all of this holds. With a cache lifetime of zero there are no refreshes by time; otherwise
    // the margin alone would cause one about every second.
    if (timeUntilRefresh <= 0 && CartelDataManager::GetCacheLifetime() > ServerTime::Span::zero() && membersUI->IsComplete() &&
        !UIHelper::IsWaitingForServer() && !OSKHelper::Instance()->GetIsActive() && ServerDataManager::Instance()->RequestsInQueue() == 0 &&
        !UIRoot::IsModalActive())
        Refresh();
}

void XUICartelView::OnCartelChanged()
{
    ShowButtons();
    // What was known of cartels may have been forgotten, as the player isn't a member any more.
    if (cartelIID.Valid() && !CartelDataManager::Instance()->GetCached(cartelIID))
        Refresh();
    else if (cartelIID.Valid() && CartelDataManager::Instance()->IsOld(cartelIID)) // Somebody has come in.
        timeUntilRefresh = 0;
}

void XUICartelView::Refresh(bool anew)
{
    constexpr double margin = 1; // So that it's old by then.
    // With a lifetime of 60 seconds the next request is due after 61. It counts from the request
    // and not from the reply, so a fetch that fails isn't repeated in each frame.
    timeUntilRefresh = std::chrono::duration<double>(CartelDataManager::GetCacheLifetime()).count() + margin;
    World::StartTask(CartelDataManager::Instance()->Fetch(cartelIID, anew));
}

void XUICartelView::ShowCartel(const CartelPtr& cartel)
{
    // ShowDetails and ShowButtons both read cartelData, the former without a test for null.
    cartelData = cartel;
    ShowDetails();
    ShowButtons();
    membersUI->Populate(cartel, showLimitedPlays, firstColumn);
}

void XUICartelView::ShowDetails() const
{
    const MetaCartel& cartel = cartelData->cartel;
    cartelIcon->Show(cartel.icon);
    uiTextBlockName->SetText(UITextBlock::EscapeTags(cartel.name.text, true));
    uiTextBlockMotto->SetText(UITextBlock::EscapeTags(cartel.motto.text, true));
    uiImageType->SetAtlasSprite(GetCartelAccessSprite(cartel.access));
    uiTextBlockType->SetText(TextManager::Msg(std::string(GetCartelAccessibilityAsManagedText(cartel.access))));
    // Only a cartel open to anyone gets the colour of a gain; every other kind of access gets that
    // of a loss.
    const Color typeColour = cartel.access == MetaCartelAccess::AnyoneCanJoin ? UIPalette::cGain : UIPalette::cLoss;
    SafeUI::SetRGBGeneric(uiImageType, typeColour);
    SafeUI::SetRGBGeneric(uiTextBlockType, typeColour);
    uiTextBlockMinTrophies->SetText(TextManager::Msg("TX_CARTEL_Info_MinTrophies", {{"<VALUE>", FormatNumber(cartel.minTrophies)}}));
    uiElementMinTrophies->SetVisibility(cartel.minTrophies > 0 ? Visible : Collapsed);
    uiTextBlockLanguages->SetText(CartelHelpers::GetResolvedSingleLanguageName(cartel.languages));
    uiTextBlockMembers->SetText(GetMembersText(*cartelData));
}

void XUICartelView::SetDetailsAlpha(float newAlpha)
{
    alpha = newAlpha;
    cartelIcon->SetAlpha(alpha);
    // A detail that is missing from this list would be visible before its cartel has come, with
    // whatever it showed last.
    for (UIElement* element : std::initializer_list<UIElement*>{uiTextBlockName, uiTextBlockMotto, uiImageType, uiTextBlockType,
                                                                uiImageMinTrophies, uiTextBlockMinTrophies, uiImageLanguages,
                                                                uiTextBlockLanguages, uiImageMembers, uiTextBlockMembers})
        SafeUI::SetAlphaGeneric(element, alpha);
}

void XUICartelView::ShowButtons()
{
    const CartelPtr own = CartelDataManager::Instance()->GetCachedPlayerCartel();
    // Until the data has come no cartel counts as the player's own, even if the ID matches.
    const bool isOwn = cartelData && CartelHelpers::GetIsPlayerCartelValid() && cartelIID == CartelHelpers::GetPlayerCartelID();
    // The callbacks are looked at only when this runs, so they should be set before Populate;
    // otherwise the buttons appear at the next change.
    buttonEdit->SetVisibility(onEdit && isOwn && CartelHelpers::GetCanEditCartel(own.get()) ? Visible : Collapsed);
    buttonSearch->SetVisibility(onSearch && cartelData ? Visible : Collapsed);
    buttonAction->SetVisibility(cartelData ? Visible : Hidden);
    if (!cartelData)
        return;
    // The player's own cartel can be left at any time, so that button is enabled without asking
    // GetCartelJoinButton, which needs the data tested for above.
    const CartelJoinButton button = isOwn ? CartelJoinButton{"TX_CARTEL_Info_LeaveButton", true} : GetCartelJoinButton(cartelData->cartel);
    buttonAction->SetBorderSprite(isOwn ? "Button_Red" : "Button_Orange", false);
    buttonAction->SetManagedText(button.text);
    buttonAction->EnableButton(button.isEnabled);
}

// ---- What the player does

void XUICartelView::OnClickAction()
{
    World::StartTask(Act(this, cartelIID)); // He may be led to another screen.
}

// Static and with parameters by value, so that the coroutine keeps its own copies: Populate may
// choose another cartel meanwhile without changing which one is joined or left. The view is tested
// after the wait, as it may be gone by then.
Task<> XUICartelView::Act(Ref<XUICartelView> view, MetaID cartel)
{
    if (CartelHelpers::GetIsPlayerCartelValid() && cartel == CartelHelpers::GetPlayerCartelID())
        co_await LeaveCartel();
    else
        co_await JoinCartel(cartel);
    if (view)
        view->ShowButtons();
}

#include "frontend/cartels/view/XUICartelView.described.h"

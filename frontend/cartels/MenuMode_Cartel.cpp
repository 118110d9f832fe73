/*
 * Runs the cartel screen as a stack of steps, each a page with the cartel it concerns. Calls from
 * elsewhere, the pages' own buttons and the way back pass their step through Check, which puts the
 * search in place of a page the player may not see, and then to Open, which hides the other pages,
 * fills and shows the wanted one, and pushes the step. The last step is also kept as the menu's
 * request for this screen, so that Begin can start there on the next visit.
 */
#include "frontend/cartels/MenuMode_Cartel.h"

#include "flow/boot/GameFlowController.h"
#include "flow/menus/MenuController.h"
#include "flow/menus/MenuModeType.h"
#include "frontend/cartels/CartelDataManager.h"
#include "frontend/cartels/CartelHelpers.h"
#include "frontend/cartels/CartelOverviews.h"
#include "frontend/cartels/edit/XUICartelEdit.h"
#include "frontend/cartels/search/XUICartelSearch.h"
#include "frontend/cartels/view/XUICartelView.h"
#include "frontend/social/foldout/MenuOverlay_SocialFoldout.h"
#include "frontend/tutorial/TutorialManager.h"
#include "tuning/MetaConsts.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"
#include "ui/shell/lessons/TutorialTarget.h"
#include "ui/shell/strip/MenuOverlay_TopStrip.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/XUIButtonHelper.h"

namespace
{

const MenuModeRegistration<MenuMode_Cartel> registration(MenuModes::cartel);

TutorialPlace FindCartelList(const TutorialTarget::Request& /*request*/)
{
    if (MenuOverlay_SocialFoldout::GetPage() != SocialPage::None)
        return {}; // Its page stands before the screen.
    const auto* screen = MenuController::GetMode() == MenuModes::cartel ? MenuController::RawLogicMode<MenuMode_Cartel>() : nullptr;
    return screen ? screen->GetCartelList() : TutorialPlace();
}
const TutorialTarget joinClan("joinClan", &FindCartelList);
const TutorialTarget clanList("clanList", &FindCartelList);

} // namespace

// ---- The ways here

void MenuMode_Cartel::ShowForCartel(const MetaID& cartel, bool forceRefresh, bool clearStack)
{
    Show({PageID::View, cartel}, forceRefresh, clearStack);
}

void MenuMode_Cartel::ShowForCreate(bool forceRefresh, bool clearStack)
{
    Show({PageID::Create, {}}, forceRefresh, clearStack);
}

void MenuMode_Cartel::Show(const Step& wanted, bool forceRefresh, bool clearStack)
{
    // From another screen the step travels unchecked as the request of the transition; Begin
    // checks and opens it.
    if (MenuController::GetMode() != MenuModes::cartel) {
        MenuController::TransitionToMode(MenuModes::cartel, wanted);
        return;
    }
    auto* screen = MenuController::RawLogicMode<MenuMode_Cartel>();
    if (!screen)
        return;
    // Only the view depends on the cartel: the views of A and of B differ, while two searches are
    // the same whatever cartel they carry.
    const bool isSame = screen->activePage == wanted.page && (wanted.page != PageID::View || screen->activeCartel == wanted.cartel);
    if (isSame && !forceRefresh)
        return;
    // With the stack emptied before Open pushes, the new page is its only entry, and the way back
    // leaves the screen.
    if (clearStack)
        screen->ResetPageStack();
    screen->Open(Check(wanted));
}

MenuMode_Cartel::Step MenuMode_Cartel::Check(Step step)
{
    const CartelPtr own = CartelDataManager::Instance()->GetCachedPlayerCartel();
    // Founding needs a player without a valid cartel, editing needs his own cartel and the right
    // to change it. An Unknown page, as in a default Step, matches nothing and becomes the search.
    const bool canShow = step.page == PageID::Create ? !CartelHelpers::GetIsPlayerCartelValid()
                         : step.page == PageID::Edit
                             ? step.cartel == CartelHelpers::GetPlayerCartelID() && CartelHelpers::GetCanEditCartel(own.get())
                         : step.page == PageID::View ? step.cartel.Valid()
                                                     : step.page == PageID::Search;
    // Only the page is replaced; the step still carries its cartel.
    if (!canShow)
        step.page = PageID::Search;
    return step;
}

// ---- Its life

std::vector<std::string> MenuMode_Cartel::DoEnumerateAssets() const
{
    return {"Assets/Interface/ModePrefabs/PF_MenuScene_Cartel.prefab"};
}

void MenuMode_Cartel::Awake()
{
    MenuMode::Awake();
    elements.uiSearch->Setup(true, Bind(this, [](MenuMode_Cartel& self) { self.ShowPage(PageID::Create); }));
    elements.uiView->onEdit = Bind(this, [](MenuMode_Cartel& self) { self.ShowPage(PageID::Edit); });
    elements.uiView->onSearch = Bind(this, [](MenuMode_Cartel& self) { self.ShowPage(PageID::Search); });
}

void MenuMode_Cartel::Begin(int prevMode)
{
    MenuMode::Begin(prevMode);
    ResetPageStack();
    // Only while that lesson's key is set and no cartels have been found yet does
    // CanBeginTransitionIn wait for the search.
    awaitsCartels = TutorialManager::Instance()->IsKeySet("joinClan") && GetCartelOverviews().empty();
    GameFlowController::ShowDefaultCamera(false);
    MenuController::HideBackgroundImage();
    if (MenuOverlay_TopStrip* strip = MenuOverlay_TopStrip::GetInstance()) {
        strip->SetupView(MenuOverlay_TopStrip::View::Overview);
        strip->Show();
        strip->ShowBackButton(TextManager::Msg("TX_TOPSTRIP_Back"), Bind(this, [](MenuMode_Cartel& self, UIControl&) { self.GoBack(); }));
    }
    Open(Check(MenuController::RequestOf<Step>()));
}

bool MenuMode_Cartel::CanBeginTransitionIn()
{
    return !awaitsCartels || !elements.uiSearch->IsSearching();
}

void MenuMode_Cartel::End(int nextMode)
{
    LeavePages();
    MenuMode::End(nextMode);
}

void MenuMode_Cartel::Shutdown()
{
    LeavePages();
    MenuMode::Shutdown();
}

void MenuMode_Cartel::LeavePages()
{
    // With Unknown, GetCartelList names no place while the pages are hidden.
    activePage = PageID::Unknown;
    if (elements.uiCreateOrEdit)
        elements.uiCreateOrEdit->Hide();
    if (elements.uiSearch)
        elements.uiSearch->Hide();
    if (elements.uiView)
        elements.uiView->Hide();
}

std::string_view MenuMode_Cartel::GetTutorialState() const
{
    return activePage == PageID::View ? "cartelView" : activePage == PageID::Create ? "cartelCreate" : "cartel";
}

TutorialPlace MenuMode_Cartel::GetCartelList() const
{
    // While he founds a cartel no list is in sight, so the lesson points to the way back instead.
    if (activePage == PageID::Create) {
        const MenuOverlay_TopStrip* strip = MenuOverlay_TopStrip::GetInstance();
        return {strip ? strip->GetBackButton() : nullptr};
    }
    if (activePage == PageID::Search)
        return {elements.uiSearch->GetCartelListButton(), FocusOrientation::BottomRightCorner2};
    if (activePage == PageID::View)
        return {elements.uiView->GetActionButton(), FocusOrientation::LeftBottom};
    return {};
}

// ---- Its pages

void MenuMode_Cartel::ShowPage(PageID page)
{
    // Editing concerns the player's own cartel, and Check refuses it for another; the other pages
    // keep the cartel of the last step.
    const Step step{page, page == PageID::Edit ? CartelHelpers::GetPlayerCartelID() : activeCartel};
    if (page == activePage)
        return;
    // A refused edit is explained by a dialog and the present page stays, where Open would have
    // led to the search.
    if (page == PageID::Edit && Check(step).page != page) {
        ModalDialog_GenericConfirmation::ShowOneButtonPositive({.title = "TX_CARTEL_EditBlocked_Title",
                                                                .prompts = {"TX_CARTEL_EditBlocked_Message"},
                                                                .positivePrompt = "TX_CARTEL_EditBlocked_ButtonText",
                                                                .fader = DialogBasePayload::FaderType::Dark});
        return;
    }
    Open(Check(step));
}

void MenuMode_Cartel::Open(const Step& step)
{
    // One after the other, as they share the keyboard.
    if (step.page != PageID::Create && step.page != PageID::Edit)
        elements.uiCreateOrEdit->Hide();
    if (step.page != PageID::Search)
        elements.uiSearch->Hide();
    if (step.page != PageID::View)
        elements.uiView->Hide();
    activePage = step.page;
    activeCartel = step.cartel;
    switch (step.page) {
    case PageID::Create:
        elements.uiCreateOrEdit->PopulateForNewCartel(MetaConstsManager::metaConsts->cartelCostToCreate2);
        elements.uiCreateOrEdit->Show();
        break;
    case PageID::Edit:
        // Check has run before each call of Open, and has asked GetCanEditCartel about this same
        // cached cartel.
        elements.uiCreateOrEdit->PopulateForEditing(*CartelDataManager::Instance()->GetCachedPlayerCartel());
        elements.uiCreateOrEdit->Show();
        break;
    case PageID::View:
        elements.uiView->Populate(step.cartel, false);
        elements.uiView->Show();
        break;
    default: // The way back from the search never leads to an earlier one.
        // With View A, Search, View B on the stack, a new search cuts it to View A and is pushed
        // below, so back leads to A. Without an earlier search, find gives the end and nothing is
        // erased.
        pageStack.erase(std::ranges::find(pageStack, PageID::Search, &Step::page), pageStack.end());
        elements.uiSearch->Populate(XUICartelSearch::InitialPopulate::Existing);
        elements.uiSearch->Show();
        break;
    }
    pageStack.push_back(step);
    MenuController::RequestOf<Step>() = step; // He comes back to it.
}

void MenuMode_Cartel::GoBack()
{
    // With one entry there is nothing behind the present page, so back leaves the screen.
    if (pageStack.size() < 2) {
        MenuController::TransitionToPreviousMode();
        return;
    }
    pageStack.pop_back();
    // A copy, as its entry is popped too and Open pushes it again. From Search, View A both go,
    // and Search returns as the only entry. Check runs anew, as what was allowed then, such as
    // founding, may not be now.
    const Step previous = pageStack.back();
    pageStack.pop_back();
    Open(Check(previous));
}

#include "frontend/cartels/MenuMode_Cartel.described.h"

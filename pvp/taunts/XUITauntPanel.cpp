/*
 * Builds the taunt menu and turns clicks and keys into actions. Populate fills the rows from the
 * definitions, adds the controls for opening, closing and muting, and gives the icons their keys.
 * Clicks and keys both end in Press, which sends a taunt through TauntManager or works a control,
 * then opens or closes the panel. Either the button or the panel is visible, and the touch region
 * follows whichever it is.
 */
#include "pvp/taunts/XUITauntPanel.h"

#include "data/DataTable.h"
#include "flow/LessonServices.h"
#include "flow/menus/MenuController.h"
#include "platform/SettingsManager.h"
#include "pvp/PVPManager.h"
#include "pvp/match/PVPMatch.h"
#include "pvp/taunts/PVPTauntDefinition.h"
#include "pvp/taunts/PVPUIAssets.h"
#include "pvp/taunts/TauntManager.h"
#include "pvp/taunts/XUITauntIcon.h"
#include "ui/framework/controls/UIScrollViewer.h"
#include "ui/framework/panels/UIStackPanel.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/hud/GameHUDManager.h"
#include "ui/hud/XUIControlTip.h"
#include "ui/render/UIBorder.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "world/player/controls/PlatformInputManager.h"

using enum UIElement::VisibilityType;

namespace
{

/// Not in lessons, nor in a match that stands in for a mission.
bool AreTauntsAllowed()
{
    const PVPMatch* match = PVPManager::Instance()->SessionMatch().get();
    return PVPManager::TauntsEnabled() && (*LessonServices::lessonValue)("hideEmotes").empty() &&
           !(match && match->PVPSearch()->type == MetaPvPType::CampaignBot);
}

} // namespace

// To be called once for a panel, since it appends to the icons and the control tips and registers
// a provider.
void XUITauntPanel::Populate()
{
    const bool usesTouch = PlatformInputManager::Instance()->UsingTouchControls();
    const bool isFlipped = SettingsManager::Instance()->GetFlipControls();
    region.emplace(uiElementPanelRoot);
    AddControl(showID, "TauntLaugh", *uiElementButtonRoot).SetPlayAlways(true);
    const auto addControls = [&] {
        AddControl(muteID, "TauntsOff", *uiStackPanelMid).ShowMute(TauntManager::Instance()->IsMuted());
        AddControl(hideID, "Close", *uiStackPanelLower);
    };
    // The mute and close controls come first in their rows, or last if the controls are flipped,
    // so they stay on the side to which the panel is aligned.
    if (!isFlipped)
        addControls();
    AddTaunts(usesTouch);
    if (isFlipped)
        addControls();
    uiBorderBackground->SetVisibility(usesTouch ? Visible : Hidden); // Otherwise the rows may be longer.
    if (auto* viewer = CastTo<UIScrollViewer>(uiStackPanelUpper->GetParent())) {
        using Scrolling = UIScrollViewer::ScrollBarVisibilityType;
        constexpr std::size_t mostWithoutScrolling = 4;
        // The children are counted here, so this must come after AddTaunts. Five pictures can
        // scroll, four can't.
        viewer->SetHorizontalScrollBarVisibility(uiStackPanelUpper->GetChildren().size() > mostWithoutScrolling ? Scrolling::Hidden
                                                                                                                : Scrolling::Disabled);
        viewer->SetClipContents(usesTouch);
    }
    if (!usesTouch) {
        constexpr float smaller = 0.9f;
        uiElementPanelRoot->SetWidth(NAN);
        for (UIElement* root : {&*uiElementPanelRoot, &*uiElementButtonRoot}) {
            // The pivot is on the side of the alignment, so that edge stays in place when the size
            // goes down to 0.9.
            root->SetPivot({isFlipped ? 1.f : 0.f, 1});
            root->SetScale({smaller, smaller});
        }
    }
    // Goes through the icons, so all of them must have been added by now.
    BindControlTips();
    PlatformInputManager::Instance()->AddControlTipProvider(Bind<&XUITauntPanel::GetControlTips>(this));
    Show(true);
}

void XUITauntPanel::AddTaunts(bool usesTouch)
{
    const int textsInRow = usesTouch ? 3 : 30;
    int texts = 0;
    for (const PVPTauntDefinition& definition : PVPTauntDefinition::all.GetAll()) {
        const bool isText = definition.IsTextIcon();
        // Once both rows are full, further texts are skipped, but the loop goes on because
        // pictures may follow.
        if (definition.locked || (isText && texts >= 2 * textsInRow))
            continue;
        // With touch, texts 0 to 2 go to the middle row and 3 to 5 to the lower one. Pictures
        // don't advance the count.
        UIStackPanel& row = !isText ? *uiStackPanelUpper : texts++ < textsInRow ? *uiStackPanelMid : *uiStackPanelLower;
        XUITauntIcon& icon =
            PVPUIAssets::Instance()->InstantiateTauntIcon(isText ? PVPTauntDefinition::textIcon : definition.tauntIcon, row.GetTransform());
        icon.Bind(definition);
        Add(icon, row);
    }
}

XUITauntIcon& XUITauntPanel::AddControl(int id, const char* sprite, UIElement& row)
{
    XUITauntIcon& icon = PVPUIAssets::Instance()->InstantiateTauntIcon(id == showID ? "tauntPicture" : "tauntButton", row.GetTransform());
    icon.Bind(id, sprite);
    Add(icon, row);
    return icon;
}

void XUITauntPanel::Add(XUITauntIcon& icon, UIElement& row)
{
    row.AddChild(&icon.GetUI());
    // The number is copied here, so the icon must be bound before it is added.
    icon.xuiButton->WhenClicked(Bind(this, [id = icon.TauntID()](XUITauntPanel& self) { self.Press(id); }));
    icons.emplace_back(&icon);
}

void XUITauntPanel::Press(int id)
{
    TauntManager& taunts = *TauntManager::Instance();
    // Taunts count from 0 and the controls are negative, so one number tells them apart.
    if (id >= 0)
        taunts.Send(id);
    if (id == muteID) {
        taunts.SetMuted(!taunts.IsMuted());
        for (XUITauntIcon* icon : icons)
            if (icon->TauntID() == muteID)
                icon->ShowMute(taunts.IsMuted());
    }
    // Any press except that of the opening button closes the panel, including a taunt or the mute.
    ShowTauntPanel(id == showID);
}

void XUITauntPanel::Show(bool show)
{
    using enum UIElement::HorizontalAlignmentType;
    const auto side = SettingsManager::Instance()->GetFlipControls() ? Right : Left;
    for (UIElement* element :
         std::initializer_list<UIElement*>{uiElementButtonRoot, uiElementPanelRoot, uiStackPanelUpper, uiStackPanelMid, uiStackPanelLower})
        if (element)
            element->SetHorizontalAlignment(side);
    // This makes the button visible, so hiding it has to come afterwards.
    ShowTauntPanel(false);
    if (!show || !AreTauntsAllowed())
        uiElementButtonRoot->SetVisibility(Hidden);
}

void XUITauntPanel::ShowTauntPanel(bool open)
{
    isOpen = open;
    uiElementPanelRoot->SetVisibility(open ? Visible : Hidden);
    uiElementButtonRoot->SetVisibility(open ? Hidden : Visible);
    if (region)
        region->SetUIElement(open ? uiElementPanelRoot : uiElementButtonRoot);
}

void XUITauntPanel::EnableButtons(bool enable)
{
    for (XUITauntIcon* icon : icons)
        icon->xuiButton->EnableButton(enable);
}

// ---- By keys

void XUITauntPanel::BindControlTips()
{
    // Returns the present control and moves on to the following one, which relies on the numbered
    // controls having consecutive values.
    const auto next = [](Controls& control) { return std::exchange(control, static_cast<Controls>(static_cast<int>(control) + 1)); };
    Controls picture = Controls::TauntIcon1, text = Controls::TauntText1;
    for (XUITauntIcon* icon : icons) {
        const PVPTauntDefinition* definition = PVPTauntDefinition::all.Find(icon->TauntID());
        const bool isText = definition && definition->IsTextIcon();
        // Pictures and texts have ten keys each, and later ones can only be clicked. An icon
        // without a tip uses up no key, because it is skipped before next is called.
        if (!icon->controlTip || (definition && (isText ? text > Controls::TauntText10 : picture > Controls::TauntIcon10)))
            continue;
        const Controls control = definition                  ? next(isText ? text : picture)
                                 : icon->TauntID() == muteID ? Controls::TauntMute
                                                             : Controls::TauntMenu;
        PlatformInputManager::AddControlTip(controlTips, icon->controlTip, control, icon->xuiButton, icon->TauntID());
    }
}

void XUITauntPanel::EachFrame()
{
    // False for both states after Show has hidden the button, so keys do nothing then either.
    const bool isShown = (isOpen ? uiElementPanelRoot : uiElementButtonRoot)->GetVisibility() == Visible;
    if (region) {
        const bool areInputsOff = MenuController::GetMode() == MenuModes::inGame && !GameHUDManager::Instance()->IsHUDVisible();
        isShown && !areInputsOff ? region->Enable() : region->Disable();
        region->Update();
    }
    if (!isShown || UIRoot::IsModalActive())
        return;
    for (const XUIControlTip* tip : controlTips) {
        // Closed, the shared key can only open, and open, it can only close. The keys of the
        // taunts and of the mute work in both states.
        if (tip->GetUserID() == (isOpen ? showID : hideID) || !tip->IsControlPressed()) // These two have the same key.
            continue;
        XUIAudioHelper::Play(tip->GetLinkToButton()->clickSFX);
        Press(tip->GetUserID());
        // One press a frame. Without this return the shared key would open the panel, and the tip
        // of the closing control, further on in the list, would close it at once.
        return;
    }
}

void XUITauntPanel::WhenDestroyed()
{
    // The input manager may already be gone when the panel is destroyed, hence the nullable
    // access.
    if (PlatformInputManager* input = PlatformInputManager::NullableInstance())
        input->RemoveControlTipProvider(Bind<&XUITauntPanel::GetControlTips>(this));
}

#include "pvp/taunts/XUITauntPanel.described.h"

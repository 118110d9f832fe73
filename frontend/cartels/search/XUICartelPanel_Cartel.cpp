/*
 * Shows one found cartel as a row and answers touches on it. Populate copies the cartel into the
 * row, and both click handlers later act on that copy. What depends on the player is drawn apart
 * in ShowPlayersPlace, which can run again at any time without new data. Joining is a task of its
 * own that refreshes the row once it's through.
 */
#include "frontend/cartels/search/XUICartelPanel_Cartel.h"

#include "engine/World.h"
#include "frontend/cartels/CartelHelpers.h"
#include "frontend/cartels/CartelMembership.h"
#include "frontend/cartels/CartelRowLook.h"
#include "frontend/cartels/MenuMode_Cartel.h"
#include "frontend/cartels/search/XUIPanelCartelInfo.h"
#include "frontend/social/foldout/MenuOverlay_SocialFoldout.h"
#include "ui/render/UIBorder.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/XUIButtonHelper.h"

using enum UIElement::VisibilityType;

void XUICartelPanel_Cartel::WhenBound()
{
    buttonPanel->WhenClicked(Bind<&XUICartelPanel_Cartel::OnClickPanel>(this));
    buttonJoin->WhenClicked(Bind<&XUICartelPanel_Cartel::OnClickJoin>(this));
}

void XUICartelPanel_Cartel::Populate(const MetaCartel& cartel, bool showJoinButton, bool useAlternativeColours)
{
    cartelData = cartel;
    showsJoinButton = showJoinButton;
    ColourCartelRow(*uiBorderBackground, useAlternativeColours);
    cartelInfoUI->Populate(cartel);
    uiTextBlockMotto->SetText(UITextBlock::EscapeTags(cartel.motto.text, true));
    ShowPlayersPlace();
}

void XUICartelPanel_Cartel::ShowPlayersPlace()
{
    // The player's ID counts only while he is in a cartel, so the first test has to stay in front.
    const bool isOwn = CartelHelpers::GetIsPlayerCartelValid() && cartelData.internalID == CartelHelpers::GetPlayerCartelID();
    uiElementSelected->SetVisibility(isOwn ? Visible : Hidden);
    buttonJoin->SetVisibility(showsJoinButton ? Visible : Collapsed);
    const CartelJoinButton button = GetCartelJoinButton(cartelData);
    buttonJoin->SetManagedText(button.text);
    buttonJoin->EnableButton(button.isEnabled);
}

void XUICartelPanel_Cartel::OnClickPanel()
{
    if (!cartelData.internalID.Valid())
        return;
    MenuOverlay_SocialFoldout::HideChatWindow();
    MenuMode_Cartel::ShowForCartel(cartelData.internalID);
}

void XUICartelPanel_Cartel::OnClickJoin()
{
    if (cartelData.internalID.Valid())
        World::StartTask(Join(this, cartelData.internalID)); // He may be led to another screen, where the row isn't.
}

// Static, with the row as a Ref and the ID by value: the row may be gone, or show another cartel,
// before the join is answered.
Task<> XUICartelPanel_Cartel::Join(Ref<XUICartelPanel_Cartel> row, MetaID cartel)
{
    co_await JoinCartel(cartel);
    // Runs whatever came of the join, and draws from the cartel that the row holds by now.
    if (row)
        row->ShowPlayersPlace();
}

#include "frontend/cartels/search/XUICartelPanel_Cartel.described.h"

/*
 * Puts a cartel view into the dialog for profiles: Show hands the payload on and keeps the
 * caller's action, which the close button calls without hiding anything itself.
 */
#include "frontend/cartels/view/XUIProfileView_Cartel.h"

#include "frontend/cartels/view/XUICartelView.h"
#include "ui/widgets/XUIButtonHelper.h"

void XUIProfileView_Cartel::WhenBound()
{
    buttonClose->WhenClicked(Bind(this, [](XUIProfileView_Cartel& self) {
        // A copy is called, since the action may lead to the member being replaced or destroyed
        // while it still runs.
        if (const Callback<void()> action = self.onClosedAction)
            action();
    }));
}

void XUIProfileView_Cartel::Show(const Payload& payload, Callback<void()> onClosed)
{
    onClosedAction = std::move(onClosed);
    uiView->Populate(payload.cartelID, payload.showLimitedPlays, payload.firstColumn);
    uiView->Show();
    GetSceneObject().RequireComponent<UIElement>().SetVisibility(UIElement::VisibilityType::Visible);
}

void XUIProfileView_Cartel::Hide()
{
    uiView->Hide();
    GetSceneObject().RequireComponent<UIElement>().SetVisibility(UIElement::VisibilityType::Hidden);
}

#include "frontend/cartels/view/XUIProfileView_Cartel.described.h"

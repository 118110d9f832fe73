// XUIProfileView_Cartel.h: what the dialog for profiles shows of a cartel.
#pragma once

#include "engine/Callback.h"
#include "server/MetaID.h"
#include "ui/framework/lookup/Widget.h"

class XUIButtonHelper;
class XUICartelView;

/// Its template is sample/templates/cartels/ProfileView.json.
class XUIProfileView_Cartel final : public Widget
{
    REFLECTED_OBJECT(XUIProfileView_Cartel)

public:
    struct Payload {
        MetaID cartelID;
        bool showLimitedPlays = false; ///< these two: see XUICartelView
        std::string firstColumn = {};
    };
    /// The action closes the dialog.
    void Show(const Payload& payload, Callback<void()> onClosed);
    void Hide();

    Ref<XUIButtonHelper> buttonClose;
    Ref<XUICartelView> uiView;

protected:
    void WhenBound() override;

private:
    TRANSIENT Callback<void()> onClosedAction;
};

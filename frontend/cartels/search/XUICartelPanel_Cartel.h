// XUICartelPanel_Cartel.h: a cartel among those that the player has found. A touch leads to it.
#pragma once

#include "player/MetaCartel.h"
#include "ui/framework/lookup/Widget.h"

class UIBorder;
class UIElement;
class UITextBlock;
class XUIButtonHelper;
class XUIPanelCartelInfo;

/// Its template is UIPrefabContainer::prefabCartelInfoPanel.
class XUICartelPanel_Cartel final : public Widget
{
    REFLECTED_OBJECT(XUICartelPanel_Cartel)

public:
    void Populate(const MetaCartel& cartel, bool showJoinButton, bool useAlternativeColours);
    /// Again, after the player has come into a cartel, left one or asked for one.
    void ShowPlayersPlace();

    Ref<UIElement> uiElementSelected; ///< around the player's own
    Ref<UIBorder> uiBorderBackground;
    Ref<XUIPanelCartelInfo> cartelInfoUI;
    Ref<UITextBlock> uiTextBlockMotto;
    Ref<XUIButtonHelper> buttonPanel;
    Ref<XUIButtonHelper> buttonJoin;

protected:
    void WhenBound() override;

private:
    void OnClickPanel();
    void OnClickJoin();
    static Task<> Join(Ref<XUICartelPanel_Cartel> row, MetaID cartel);

    MetaCartel cartelData;
    bool showsJoinButton = false;
};

// XUIPanelSocialFoldout_Cartel.h: the page of the social fold-out on which the player talks with his cartel, or looks for one.
#pragma once

#include "ui/widgets/pages/XUIPanelPageBase.h"

class UIElement;
class UITextBlock;
class XUIButtonHelper;
class XUICartelIcon;
class XUICartelSearch;
class XUIChatWindow;
class XUIPanelCartelChest;

/// It changes by itself when he comes into a cartel, or isn't in it any more.
class XUIPanelSocialFoldout_Cartel final : public XUIPanelPageBase
{
    REFLECTED_OBJECT(XUIPanelSocialFoldout_Cartel)

public:
    Task<> PopulateAsync() override;
    void OnGainFocus() override;
    void OnLoseFocus() override;
    void Update() override;
    void RefreshColours() override;
    void Shutdown() override;

    // For lessons. The second one is null if no cartel is listed.
    UIElement* GetCreateButton() const;
    UIElement* GetJoinButton() const;

    Ref<UIElement> uiElementJoined;
    Ref<XUICartelIcon> cartelIconUI;
    Ref<UITextBlock> uiTextBlockCartelName;
    Ref<UITextBlock> uiTextBlockCartelMotto;
    Ref<UITextBlock> uiTextBlockCartelMembers;
    Ref<XUIPanelCartelChest> chest; ///< while there is such an event
    Ref<XUIButtonHelper> buttonInfo;
    Ref<XUIButtonHelper> buttonMessage; ///< to some of the members
    Ref<XUIChatWindow> chatWindowUI;
    Ref<XUICartelSearch> searchUI;

protected:
    void WhenBound() override;

private:
    void Refresh();
    void ShowDetails();

    std::shared_ptr<const struct CartelData> shown; ///< null until it's known
    bool hasShown = false;                          ///< the search, or a room
};

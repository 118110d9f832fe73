// XUIPanelSettings.h: the pages of the player's options, and the buttons that choose among them. ModalDialog_Options shows it.
#pragma once

#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/Widget.h"

class Page_Community;
class Page_Controls;
class Page_Keys;
class Page_Privacy;
class Page_Settings;
class Page_Support;
class SettingsPage;
class XUIButtonSecondaryA;

/// A template has the pages that its dialog wants, each with a button.
class XUIPanelSettings final : public Widget
{
    REFLECTED_OBJECT(XUIPanelSettings)

public:
    /// Fills all pages, and shows the one with the settings.
    void Populate();
    void ShowPage(const SettingsPage& page);

    Ref<Page_Settings> pageSettings;
    Ref<XUIButtonSecondaryA> buttonSettings;
    MARKED(SafeUIAttribute) Ref<Page_Controls> pageControls;
    MARKED(SafeUIAttribute) Ref<XUIButtonSecondaryA> buttonControls;
    MARKED(SafeUIAttribute) Ref<Page_Keys> pageKeys;
    MARKED(SafeUIAttribute) Ref<XUIButtonSecondaryA> buttonKeys;
    MARKED(SafeUIAttribute) Ref<Page_Privacy> pagePrivacy;
    MARKED(SafeUIAttribute) Ref<XUIButtonSecondaryA> buttonPrivacy;
    MARKED(SafeUIAttribute) Ref<Page_Community> pageCommunity;
    MARKED(SafeUIAttribute) Ref<XUIButtonSecondaryA> buttonCommunity;
    MARKED(SafeUIAttribute) Ref<Page_Support> pageSupport;
    MARKED(SafeUIAttribute) Ref<XUIButtonSecondaryA> buttonSupport;

protected:
    void WhenBound() override;

private:
    struct Tab {
        Ref<SettingsPage> page;
        Ref<XUIButtonSecondaryA> button;
    };
    std::vector<Tab> tabs; ///< those that there are
};

// Page_Support.h: the page of the options for who needs help, and for what our lawyers want players to find.
#pragma once

#include "frontend/settings/SettingsPage.h"

/// The server's constants have the addresses. What has none isn't there.
class Page_Support final : public SettingsPage
{
    REFLECTED_OBJECT(Page_Support)

public:
    void Populate() override;

    MARKED(SafeUIAttribute) Ref<XUIOptionPanelButton> optionHelpCentre;
    MARKED(SafeUIAttribute) Ref<XUIOptionPanelButton> optionFAQs;
    MARKED(SafeUIAttribute) Ref<XUIOptionPanelButton> optionTermsOfService;
    MARKED(SafeUIAttribute) Ref<XUIOptionPanelButton> optionPrivacyPolicy;
    MARKED(SafeUIAttribute) Ref<XUIOptionPanelButton> optionLegalNotices;
    MARKED(SafeUIAttribute) Ref<XUIOptionPanelButton> optionSubscriptionLink; ///< for players who hear of VIPs
    MARKED(SafeUIAttribute) Ref<XUIOptionPanelButton> optionAdNetworkPartners;

protected:
    void ShowRows() override;

private:
    struct Link {
        XUIOptionPanelButton* row;
        std::string (*getAddress)();
    };
    std::vector<Link> GetLinks() const;
};

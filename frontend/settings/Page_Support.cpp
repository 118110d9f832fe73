/*
 * Pairs each row of the page with a function that yields its address. Populate gives a row the
 * click that opens this address, and ShowRows hides the row while the address is empty. The
 * functions run anew at each show and each click, so a change of the constants, the region or the
 * VIP state counts without another Populate.
 */
#include "frontend/settings/Page_Support.h"

#include "cards/VIPManager.h"
#include "engine/platform/Application.h"
#include "frontend/settings/HelpCentre.h"
#include "server/BootTweaks.h"
#include "tuning/MetaConsts.h"
#include "ui/text/LanguageManager.h"
#include "ui/text/TextTokens.h"
#include "ui/widgets/options/XUIOptionPanelButton.h"

namespace
{

/// Another one for who is no VIP.
std::string GetSubscriptionAddress()
{
    const VIPManager& manager = *VIPManager::Instance();
    const MetaConsts& consts = *MetaConstsManager::metaConsts;
    // The empty address makes ShowRows hide the row.
    if (!manager.GetIsEnabled())
        return "";
    std::string address = manager.GetIsVIP() ? consts.optionsURL_SubsActive_Android : consts.optionsURL_SubsInactive_Android;
    // A VIP's address gets his card in place of the token. For others the token just goes, so that
    // it can't reach the browser.
    ReplaceAll(address, "<SUBID>", manager.GetIsVIP() ? VIPManager::subscriptionCard : "");
    return address;
}

} // namespace

std::vector<Page_Support::Link> Page_Support::GetLinks() const
{
    // Only the lowest bit of the mask counts here: 5 (binary 101) lets the help centre show, 6
    // (binary 110) hides it.
    constexpr int helpCentreBit = 1;
    return {
        {optionHelpCentre,
         [] { return MetaConstsManager::metaConsts->optionsHAS_VisibilityMask & helpCentreBit ? GetHelpCentreAddress() : std::string(); }},
        {optionFAQs, [] { return MetaConstsManager::metaConsts->optionsURL_FAQs; }},
        {optionTermsOfService, [] { return BootTweaks::GetTermsURLFromRegion(LanguageManager::GetSystemRegion()); }},
        {optionPrivacyPolicy, [] { return BootTweaks::GetPrivacyURLFromRegion(LanguageManager::GetSystemRegion()); }},
        {optionLegalNotices, [] { return MetaConstsManager::metaConsts->optionsURL_Legal; }},
        {optionSubscriptionLink, &GetSubscriptionAddress},
        {optionAdNetworkPartners, [] { return MetaConstsManager::metaConsts->optionsURL_AdNetworkPartners; }}};
}

void Page_Support::Populate()
{
    for (const Link& link : GetLinks())
        if (link.row)
            link.row->Populate(Bind([getAddress = link.getAddress] { Application::OpenAddress(getAddress()); }));
}

void Page_Support::ShowRows()
{
    for (const Link& link : GetLinks())
        Show(link.row, !link.getAddress().empty());
}

#include "frontend/settings/Page_Support.described.h"

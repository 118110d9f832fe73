/*
 * Fills the rows that lead out of the game to forums, news and social networks, and to the dialog
 * about the linked account. The addresses come from the server's constants: Populate ties the rows
 * to them, and ShowRows hides those for which there is none. Both use GetNetworks, so the ribbon
 * and its visibility follow the same rule.
 */
#include "frontend/settings/Page_Community.h"

#include "engine/World.h"
#include "engine/platform/Application.h"
#include "flow/LessonServices.h"
#include "tuning/MetaConsts.h"
#include "ui/shell/ProfileLinkedStatusHelper.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/options/XUIOptionPanelButton.h"
#include "ui/widgets/options/XUIOptionPanelButtonRibbon.h"

namespace
{

/// Those that have an address. The sprite's name ends with that of the network, and the button's value is the address.
std::vector<XUIOptionPanelButtonRibbon::Entry> GetNetworks()
{
    const MetaConsts& consts = *MetaConstsManager::metaConsts;
    // Any non-empty lesson value for this key blanks the Facebook address, and the test for empty
    // addresses below then drops the entry. The other networks don't depend on it.
    const bool isLesson = !(*LessonServices::lessonValue)("hideTopStrip").empty();
    std::vector<XUIOptionPanelButtonRibbon::Entry> entries;
    for (const auto& [name, address] :
         {std::pair("Community", consts.optionsURL_Dev), std::pair("Facebook", isLesson ? "" : consts.optionsURL_Facebook),
          std::pair("Instagram", consts.optionsURL_Instagram), std::pair("Mobcrush", consts.optionsURL_Mobcrush),
          std::pair("Reddit", consts.optionsURL_Reddit), std::pair("Twitch", consts.optionsURL_Twitch),
          std::pair("Twitter", consts.optionsURL_Twitter), std::pair("YouTube", consts.optionsURL_YouTube)})
        if (!address.empty())
            entries.push_back({fmt::format("MET_Social_{}", name), address});
    return entries;
}

} // namespace

void Page_Community::Populate()
{
    // The address is read at the click, not copied here, so later constants take effect without
    // filling the row again.
    Fill(optionForums, Bind([] { Application::OpenAddress(MetaConstsManager::metaConsts->optionsURL_Forums); }));
    Fill(optionNewsAndUpdates, Bind([] { Application::OpenAddress(MetaConstsManager::metaConsts->optionsURL_Updates); }));
    Fill(optionGameCenterGoogle, TextManager::Msg("TX_OPTION_GooglePlay_Prompt"),
         Bind([] { World::StartTask(ProfileLinkedStatusHelper::ShowLinkedStatusDialog()); }));
    // Unlike the calls to Fill, this one goes straight through the reference, so a page without
    // the row needs the test.
    if (optionGameCenterGoogle)
        optionGameCenterGoogle->PopulateIcon("Icon_GooglePlay");
    Fill(optionSocialRibbon, GetNetworks(), Bind([](const std::string& address) { Application::OpenAddress(address); }));
}

void Page_Community::ShowRows()
{
    const MetaConsts& consts = *MetaConstsManager::metaConsts;
    Show(optionForums, !consts.optionsURL_Forums.empty());
    Show(optionNewsAndUpdates, !consts.optionsURL_Updates.empty());
    // An empty ribbon is hidden as a whole; one network with an address is enough to show it.
    Show(optionSocialRibbon, !GetNetworks().empty());
}

#include "frontend/settings/Page_Community.described.h"

// SocialTargets.cpp: what lessons point at around the social fold-out, and the links that lead into it. Pages add the targets within them.
#include "core/MenuModes.h"
#include "frontend/social/foldout/MenuOverlay_SocialFoldout.h"
#include "frontend/social/foldout/XUIPanelSocialFoldout_Menu.h"
#include "ui/shell/lessons/TutorialTarget.h"
#include "ui/shell/links/LinkTarget.h"
#include "ui/widgets/XUIButtonHelper.h"

namespace
{

/// The tab in the strip's corner. Null if the fold-out isn't as asked for, or if there is no tab.
UIElement* FindTab(bool isOpen)
{
    const MenuOverlay_SocialFoldout* foldout = MenuOverlay_SocialFoldout::GetInstance();
    UIElement* tab = foldout && MenuOverlay_SocialFoldout::IsOpen() == isOpen ? foldout->buttonChat->GetUI() : nullptr;
    return tab && tab->GetVisibility() == UIElement::VisibilityType::Visible ? tab : nullptr;
}

const TutorialTarget closeChat("closeChat", [](const TutorialTarget::Request&) -> TutorialPlace {
    return {FindTab(true), FocusOrientation::BottomLeftMiddle};
});

/// In the open fold-out the way to the cartels' page. What the player touches there, the page knows.
TutorialPlace FindCartelTab()
{
    if (!MenuOverlay_SocialFoldout::IsOpen() || MenuOverlay_SocialFoldout::GetPage() == SocialPage::Cartel)
        return {};
    return {MenuOverlay_SocialFoldout::GetInstance()->menuUI->GetTab(SocialPage::Cartel), FocusOrientation::BottomLeft, true};
}

const TutorialTarget sideTab("sideTab", [](const TutorialTarget::Request&) -> TutorialPlace {
    return MenuOverlay_SocialFoldout::IsOpen() ? FindCartelTab() : TutorialPlace{FindTab(false), FocusOrientation::BottomLeftMiddle};
});

const TutorialTarget joinClan("joinClan", [](const TutorialTarget::Request&) -> TutorialPlace {
    if (!MenuOverlay_SocialFoldout::IsOpen()) // On the cartels' own screen he is there already.
        return {currentMenuMode == MenuModes::cartel ? nullptr : FindTab(false), FocusOrientation::BottomLeftMiddle};
    return FindCartelTab();
});

const TutorialTarget clanList("clanList", [](const TutorialTarget::Request&) -> TutorialPlace {
    return MenuOverlay_SocialFoldout::GetPage() == SocialPage::None ? TutorialPlace() : FindCartelTab();
});

/// "GOTO:CHAT:INBOX"
const LinkTarget chat("CHAT", [](const Link& link) -> std::optional<LinkWay> {
    static constexpr std::pair<std::string_view, SocialPage> pages[] = {
        {"CLAN", SocialPage::Cartel}, {"GLOBAL", SocialPage::Global}, {"PRIVATE", SocialPage::Private}, {"INBOX", SocialPage::Inbox}};
    const auto* found = std::ranges::find(pages, link.GetPage(), &std::pair<std::string_view, SocialPage>::first);
    if (found == std::end(pages) || !SocialTab::Find(found->second) || !MenuOverlay_SocialFoldout::GetInstance())
        return std::nullopt;
    LinkWay way{.atOnce = Bind([page = found->second] { MenuOverlay_SocialFoldout::ShowChatWindow(page); })};
    if (MenuOverlay_SocialFoldout::IsOpen())
        way.response.reset(); // Whoever has the link is perhaps one of its pages.
    return way;
});

} // namespace

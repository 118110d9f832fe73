/*
 * Keeps the list of places that links can lead to, and changes screens for them. Targets register
 * on construction; Find asks those with the right word, whose ways can then use CanGoTo and GoTo.
 */
#include "ui/shell/links/LinkTarget.h"

#include "flow/menus/MenuController.h"

LinkTarget::LinkTarget(std::string_view word, FindWay findWay, Authors authors) : word(word), findWay(findWay), authors(authors)
{
    GetList().push_back(this);
}

LinkTarget::~LinkTarget()
{
    std::erase(GetList(), this);
}

std::vector<const LinkTarget*>& LinkTarget::GetList()
{
    // Made on first use, so static targets of other files can register in whatever order they are
    // initialised.
    static std::vector<const LinkTarget*> list;
    return list;
}

std::optional<LinkWay> LinkTarget::Find(std::string_view word, const Link& link, Authors author)
{
    for (const LinkTarget* target : GetList()) {
        if (target->word != word || (author == Authors::Everybody && target->authors == Authors::Server))
            continue;
        if (std::optional<LinkWay> way = target->findWay(link))
            return way;
    }
    return std::nullopt;
}

bool LinkTarget::Exists(std::string_view word)
{
    return std::ranges::count(GetList(), word, &LinkTarget::word) > 0;
}

bool LinkTarget::CanGoTo(MenuModes mode)
{
    return MenuController::IsRegistered(mode) && MenuController::IsChangeAllowed(mode);
}

void LinkTarget::GoTo(const std::vector<MenuModes>& way, std::any request)
{
    // Checked before anything is reset, so a refusal leaves the present screens as they are.
    if (way.empty() || !CanGoTo(way.back()))
        return;
    MenuController::Instance()->gamePlayGameSession = nullptr;
    MenuController::ResetModeStack();
    // The way {map, armory, leaderboard} pushes armory alone and then changes to leaderboard.
    for (const MenuModes mode : std::span(way).first(way.size() - 1))
        if (mode != MenuModes::map) // Every way begins there.
            MenuController::PushMode(mode);
    MenuController::TransitionToMode(way.back(), std::move(request));
}

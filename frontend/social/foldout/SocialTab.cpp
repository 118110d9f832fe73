/*
 * Keeps a list of the living SocialTab objects, which enter it when constructed and leave it when
 * destroyed, and finds the one that stands for a page at the moment. A version number tells the
 * fold-out that its badges are out of date.
 */
#include "frontend/social/foldout/SocialTab.h"

#include <ranges>

#include "engine/GlobalState.h"
#include "flow/LessonServices.h"

namespace
{

std::vector<const SocialTab*>& GetList()
{
    // Made on first use, because tabs are static variables of other files, whose order of
    // construction isn't fixed.
    static std::vector<const SocialTab*> list;
    return list;
}

Global<int> countVersion = 0;

/// Whether a lesson keeps the player from talking to others.
bool IsHidden(SocialPage page)
{
    using enum SocialPage;
    return (page == Cartel || page == SocialPage::Global || page == Private || page == Inbox) &&
           !(*LessonServices::lessonValue)("hideChat").empty();
}

} // namespace

SocialTab::SocialTab(SocialPage page, const Setup& setup) : page(page), setup(setup)
{
    GetList().push_back(this);
}

SocialTab::~SocialTab()
{
    std::erase(GetList(), this);
}

const SocialTab* SocialTab::Find(SocialPage page)
{
    // A newer tab whose isShown says no gives way to an older one, but a lesson's hideChat hides
    // the page whichever tab is found.
    for (const SocialTab* tab : GetList() | std::views::reverse)
        if (tab->page == page && (!tab->setup.isShown || tab->setup.isShown()))
            return IsHidden(page) ? nullptr : tab;
    return nullptr;
}

void SocialTab::Recount()
{
    ++*countVersion;
}

int SocialTab::GetCountVersion()
{
    return countVersion;
}

#include "frontend/social/foldout/SocialTab.described.h"

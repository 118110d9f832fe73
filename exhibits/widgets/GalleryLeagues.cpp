/*
 * Shows sample trophy counts in strips and fills the ladder rows from the last league downwards.
 */
#include "exhibits/widgets/GalleryLeagues.h"

#include "cards/LeagueManager.h"
#include "frontend/leagues/LeagueRows.h"
#include "frontend/leagues/XUIPanelPlayerLeague.h"

Task<> GalleryPageLeagues::PopulateAsync()
{
    constexpr std::array<std::int64_t, 4> trophies{250, 1195, 3400, 40};
    // The checked access throws if the page has more than four strips.
    for (std::size_t i = 0; i < strips.size(); ++i)
        strips[i]->ShowTrophies(trophies.at(i));
    // With 10 leagues, row 0 takes index 9 and row 1 index 8. A row without a league stays
    // unpopulated.
    for (std::size_t i = 0; i < rows.size(); ++i)
        if (const LeagueItem* league = LeagueManager::GetAt(LeagueManager::GetCount() - 1 - std::int64_t(i)))
            rows[i]->Populate(*league, i == 2, league->min + 200);
    co_return;
}

#include "exhibits/widgets/GalleryLeagues.described.h"

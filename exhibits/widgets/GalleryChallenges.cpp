/*
 * Populates each challenge panel that the page holds, in order and without waiting for anything.
 */
#include "exhibits/widgets/GalleryChallenges.h"

#include "frontend/challenges/XUIPanelChallenge.h"

Task<> GalleryPageChallenges::PopulateAsync()
{
    for (const XUIPanelChallenge* panel : panels)
        panel->Populate();
    // Nothing is awaited above, so this statement is what makes the function a coroutine.
    co_return;
}

#include "exhibits/widgets/GalleryChallenges.described.h"

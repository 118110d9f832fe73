/*
 * Replaces each card of the profile in place by its unwrapped form.
 */
#include "player/MetaProfiles.h"

void MetaProfilePeek::UnpackCards()
{
    for (MetaCard& card : cards)
        card = card.Unwrap();
}

#include "player/MetaProfiles.described.h"

/*
 * Replaces each card of the profile by its unwrapped form, in place.
 */
#include "server/MetaProfiles.h"

void MetaProfilePeek::UnpackCards()
{
    for (MetaCard& card : cards)
        card = card.Unwrap();
}

#include "server/MetaProfiles.described.h"

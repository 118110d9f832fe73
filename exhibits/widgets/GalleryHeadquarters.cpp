/*
 * Shows the headquarters panel and then marks its rifle entry as selected, all without waiting.
 */
#include "exhibits/widgets/GalleryHeadquarters.h"

#include "frontend/loadout/XUIPanelMapDetails_HQ.h"
#include "frontend/loadout/XUIPanelMapDetails_HQItem.h"

Task<> GalleryPageHeadquarters::PopulateAsync()
{
    panel->Show();
    panel->rifleUI->SetSelected(true);
    co_return;
}

#include "exhibits/widgets/GalleryHeadquarters.described.h"

/*
 * Sets an update delay on the top strip's player panel when constructed and removes it when
 * destroyed, doing neither if no strip was there at construction.
 */
#include "frontend/cards/ExperienceHold.h"

#include "ui/shell/NamesAndIcons.h"
#include "ui/shell/strip/MenuOverlay_TopStrip.h"
#include "ui/widgets/players/XUIPanelPlayerInfo.h"

ExperienceHold::ExperienceHold()
{
    if (const MenuOverlay_TopStrip* strip = MenuOverlay_TopStrip::GetInstance())
        counter = strip->playerInfoUI;
    if (counter)
        counter->SetUpdateDelay(GetEffectCollectUpdateDelay("commodityXP"));
}

ExperienceHold::~ExperienceHold()
{
    if (counter)
        counter->RemoveUpdateDelay();
}

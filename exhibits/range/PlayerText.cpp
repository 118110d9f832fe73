/*
 * Writes the player's name, cash and one commodity into the text block anew in each frame, so
 * changes show without any event. Without a valid profile the text stays as it was.
 */
#include "exhibits/range/PlayerText.h"

#include "engine/SceneObject.h"
#include "player/ProfileManager.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"

void PlayerText::EachFrame()
{
    if (!ProfileManager::ProfileValid())
        return;
    const ProfileManager& player = *ProfileManager::Instance();
    // The name is escaped so that tags in it don't act as markup.
    GetSceneObject().RequireComponent<UITextBlock>().SetText(
        TextManager::Msg("TX_RANGE_Player", {{"<CASH>", FormatNumber(player.Cash())},
                                             {"<COUNT>", FormatNumber(player.Commodity("commoditySlowMo"))},
                                             {"<NAME>", UITextBlock::EscapeTags(player.GetPlayerName(), true)}}));
}

#include "exhibits/range/PlayerText.described.h"

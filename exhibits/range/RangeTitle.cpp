/*
 * Waits frame by frame until the title's message is there, then has the typer beside it write that
 * text from the start.
 */
#include "exhibits/range/RangeTitle.h"

#include "engine/SceneObject.h"
#include "ui/render/text/UITextTyper.h"
#include "ui/text/TextManager.h"

void RangeTitle::WhenStarted()
{
    StartRoutine(ShowName());
}

Task<> RangeTitle::ShowName()
{
    while (!TextManager::GetHasMessage("TX_RANGE_Title")) // Those that the program begins with lack it.
        co_await NextFrame{};
    GetSceneObject().RequireComponent<UITextTyper>().RestartWithText(TextManager::Msg("TX_RANGE_Title"));
}

#include "exhibits/range/RangeTitle.described.h"

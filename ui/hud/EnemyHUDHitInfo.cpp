/*
 * Shows the messages a hit has earned in a panel that stays at the hit's place in the world. Init
 * rewinds the panel and blanks its lines, so it must come before SetHitMessage, as it does in
 * DisplayScoreMessages. EachFrameLate then projects the place anew in each frame, and gives the
 * panel back early when the final kill shot begins.
 */
#include "ui/hud/EnemyHUDHitInfo.h"

#include "core/ObjectPoolManager.h"
#include "engine/graphics/Camera.h"
#include "timeline/TimelineController.h"
#include "timeline/TimelineThread.h"
#include "ui/framework/root/UIManager.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/hud/GameHUDManager.h"
#include "ui/render/UIMeshSpawner.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/UIPalette.h"
#include "world/player/PlayerController.h"
#include "world/weapons/HitInfo.h"

using enum UIElement::VisibilityType;

void EnemyHUDHitInfo::Init(Vector3 position)
{
    worldPos = position;
    // A panel from the pool may have played already, so its timeline goes back to the start and no
    // old line stays visible.
    GetSceneObject().RequireComponent<TimelineController>().SetLocalTime(0);
    for (UITextBlock* line : uiTextBlockScreenName)
        line->SetVisibility(Collapsed);
    for (TimelineThread* thread : timelineThreads)
        thread->SetIsHidden(true);
}

void EnemyHUDHitInfo::Init(const HitInfo& hit)
{
    Init(hit.hitPoint);
}

void EnemyHUDHitInfo::SetHitMessage(int line, std::string_view message, Color colour)
{
    // A line needs both a text block and a thread, so the shorter list sets the limit. Messages
    // beyond it are dropped here.
    if (line < 0 || line >= std::ssize(uiTextBlockScreenName) || line >= std::ssize(timelineThreads))
        return;
    UITextBlock& block = *uiTextBlockScreenName[std::size_t(line)];
    block.SetVisibility(message.empty() ? Hidden : Visible);
    timelineThreads[std::size_t(line)]->SetIsHidden(message.empty());
    if (message.empty())
        return;
    block.SetText(UIPalette::Expand(message));
    block.SetFontColour(colour);
}

void EnemyHUDHitInfo::DisplayScoreMessages(Vector3 position, std::span<const ScoreMessageHandler::Message> messages)
{
    Init(position);
    int line = 0;
    for (const ScoreMessageHandler::Message& message : messages)
        if (const std::string text = message.GetText("<s1.2>"); !text.empty())
            SetHitMessage(line++, text, message.GetColour());
}

void EnemyHUDHitInfo::EachFrameLate()
{
    if (*PlayerController::finalKillShotActive) {
        ObjectPoolManager::Destroy(&GetSceneObject());
        // The object has just been given back, so nothing of it may be used after this.
        return;
    }
    const Camera* camera = *UIMeshSpawner::gameCamera;
    if (!camera)
        return;
    const Vector3 point = constrainToScreen ? GameHUDManager::ConstrainPointToFrustum(*camera, worldPos, 0) : worldPos;
    Vector3 place = GameHUDManager::WorldToHUD(*camera, point);
    if (constrainToScreen) {
        const Size screen = UIManager::GetAspectCorrectReferenceSize();
        // Capped by the shorter side of the screen, so that neither clamp gets a lower bound above
        // its upper one. A panel 900 wide on 1000 by 600 gives 300: x stays within 300 to 700, y
        // at -300.
        const float half = std::min(uiRoot->GetRenderSize().width, std::min(screen.width, screen.height)) / 2;
        place.x = std::clamp(place.x, half, screen.width - half);
        place.y = std::clamp(place.y, half - screen.height, -half);
    }
    uiRoot->GetTransform().SetLocalPosition(place);
}

#include "ui/hud/EnemyHUDHitInfo.described.h"

#include "ui/hud/EnemyHUDHitInfo.h"

#include "core/ObjectPoolManager.h"
#include "engine/graphics/Camera.h"
#include "timeline/TimelineController.h"
#include "ui/framework/root/UIManager.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/hud/GameHUDManager.h"
#include "ui/render/UIMeshSpawner.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/UIPalette.h"
#include "world/player/PlayerController.h"

using enum UIElement::VisibilityType;

void EnemyHUDHitInfo::DisplayScoreMessages(Vector3 position, std::span<const ScoreMessageHandler::Message> messages)
{
    worldPos = position;
    GetSceneObject().RequireComponent<TimelineController>().SetLocalTime(0);
    for (UITextBlock* line : uiTextBlockScreenName)
        line->SetVisibility(Collapsed);
    auto line = uiTextBlockScreenName.begin();
    for (const ScoreMessageHandler::Message& message : messages) {
        const std::string text = message.GetText("<s1.2>");
        if (text.empty())
            continue;
        if (line == uiTextBlockScreenName.end())
            return;
        (*line)->SetText(UIPalette::Expand(text));
        (*line)->SetFontColour(message.GetColour());
        (*line++)->SetVisibility(Visible);
    }
}

void EnemyHUDHitInfo::EachFrameLate()
{
    if (*PlayerController::finalKillShotActive) {
        ObjectPoolManager::Destroy(&GetSceneObject());
        return;
    }
    const Camera* camera = *UIMeshSpawner::gameCamera;
    if (!camera)
        return;
    Vector3 place = GameHUDManager::WorldToHUD(*camera, worldPos);
    if (constrainToScreen) {
        const Size screen = UIManager::GetAspectCorrectReferenceSize();
        const float half = std::min(uiRoot->GetRenderSize().width, std::min(screen.width, screen.height)) / 2;
        place.x = std::clamp(place.x, half, screen.width - half);
        place.y = std::clamp(place.y, half - screen.height, -half);
    }
    uiRoot->GetTransform().SetLocalPosition(place);
}

#include "ui/hud/EnemyHUDHitInfo.described.h"

/*
 * Turns earned points into text in the scene, in two separate ways. AddMessage queues a message
 * with its delay; Update counts that delay down and hands the message to Spawn, which passes it to
 * the current text spawner. CreateEnemyHUDHitInfo bypasses the queue and fills a pooled panel at
 * once.
 */
#include "ui/hud/ScoreMessageHandler.h"

#include <array>

#include "core/ObjectPoolManager.h"
#include "core/SceneManager.h"
#include "engine/Time.h"
#include "flow/menus/MenuController.h"
#include "missions/data/MissionManager.h"
#include "missions/play/MissionInstance.h"
#include "ui/framework/lookup/UIPrefabContainer.h"
#include "ui/hud/EnemyHUDHitInfo.h"
#include "ui/render/text/UITextSpawner.h"
#include "ui/text/TextManager.h"
#include "world/player/PlayerController.h"

std::string ScoreMessageHandler::Message::GetText(std::string_view pointsFormat) const
{
    // Indexed by MsgType, so the order has to match the enum; at() throws for a value beyond the
    // list.
    static constexpr std::array<std::string_view, 10> names = {"",          "Kill", "HeadShot", "OneShotKill", "FastKill", "LongDistance",
                                                               "MultiKill", "Perk", "Agent",    "PerkBooster"};
    if (type == MsgType::Raw)
        return text;
    // Apart from Raw, only a kill can bring its own reason; for the other types the text is
    // ignored.
    const bool isOwn = type == MsgType::Kill && !text.empty();
    const std::string reason = isOwn ? text : TextManager::Msg(fmt::format("TX_INGAME_Score_{}", names.at(std::size_t(type))));
    // 50 points end in "+50", while a negative number brings its own sign and 0 has none.
    return reason.empty() ? "" : fmt::format("{} {}{}{}", reason, pointsFormat, points > 0 ? "+" : "", points);
}

Color ScoreMessageHandler::Message::GetColour() const
{
    return type == MsgType::Raw ? colour : Color::white;
}

void ScoreMessageHandler::AddMessage(Vector3 position, Message message)
{
    waiting.push_back({.position = position, .message = std::move(message)});
}

void ScoreMessageHandler::CreateEnemyHUDHitInfo(Vector3 position, std::span<const Message> messages)
{
    const MissionInstance* mission = MissionManager::Current();
    if (!mission)
        return;
    const UIPrefabContainer& originals = *MenuController::uiPrefabs();
    const SceneObject* original = mission->IsArena() ? originals.prefabGameEnemyHUDHitInfoNew : originals.prefabGameEnemyHUDHitInfo;
    SceneObject* panel = ObjectPoolManager::Instantiate(original);
    if (!panel)
        return;
    Zub::SceneManager::AddToPartition(*panel, PartitionID::DynamicHUD);
    panel->RequireComponent<EnemyHUDHitInfo>().DisplayScoreMessages(position, messages);
}

void ScoreMessageHandler::Update()
{
    // This runs in each frame while the flag holds, so messages added meanwhile are dropped as
    // well.
    if (*PlayerController::finalKillShotActive) {
        Clear();
        if (UITextSpawner* spawner = UITextSpawner::GetCurrent())
            spawner->ClearAllParticles();
        return;
    }
    for (Waiting& each : waiting)
        if ((each.message.time -= Time::delta) <= 0)
            Spawn(each);
    // The same test as in the loop, so what was just spawned leaves in this call and can't show
    // twice. It leaves even if there was no spawner.
    std::erase_if(waiting, [](const Waiting& each) { return each.message.time <= 0; });
}

void ScoreMessageHandler::Spawn(const Waiting& shown)
{
    static const auto makeCurve = [](std::initializer_list<std::pair<float, float>> keys) {
        AnimationCurve curve;
        for (const auto& [time, value] : keys)
            curve.AddKey(time, value);
        return curve;
    };
    // Both curves are built once, at the first call. Each size is 0.75 times the alpha at the same
    // time, such as 0.75 * 0.5 = 0.375 at the end, so a text shrinks as it fades.
    static const AnimationCurve size = makeCurve({{0, 0}, {0.2f, 0.75f}, {0.7f, 0.5625f}, {1, 0.375f}});
    static const AnimationCurve alpha = makeCurve({{0, 0}, {0.2f, 1}, {0.7f, 0.75f}, {1, 0.5f}});

    UITextSpawner* spawner = UITextSpawner::GetCurrent();
    const Message& message = shown.message;
    if (std::string text = message.GetText(); spawner && !text.empty())
        spawner->SpawnText({.position = shown.position,
                            .size = size,
                            .direction = {0, 0.18f, 0},
                            .defaultColour = message.GetColour(),
                            .alpha = alpha,
                            .lifeTime = 1,
                            .scaleMul = message.scale,
                            .zBias = message.depthBias,
                            .text = std::move(text)});
}

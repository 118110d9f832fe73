// How spawn controllers keep figures alive.
#include <algorithm>
#include <numeric>

#include "core/Collections.h"
#include "engine/SceneObject.h"
#include "engine/Time.h"
#include "levelscript/markers/MarkUp.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "levelscript/messages/Messager.h"
#include "missions/scenario/ScenarioManager.h"
#include "tuning/MetaConsts.h"

// ---- Lots

void SMk_SpawnController::Lot::Reset(std::size_t count)
{
    // Every index from 0 to count - 1 goes in once, so each entry is drawn once before a new round
    // begins.
    order.resize(count);
    std::iota(order.begin(), order.end(), 0);
    Shuffle(order);
    next = 0;
}

void SMk_SpawnController::Lot::Mix()
{
    // Draw comes here after handing out the final entry, so the back one is what was drawn last.
    // It must be read before the shuffle moves it.
    const std::size_t last = order.empty() ? 0 : order.back();
    Shuffle(order);
    // The same entry never comes twice running if there are others. After 1 was drawn last, a
    // shuffle to 1, 2, 0 starts at 2, and 1 sits out that round.
    next = order.size() > 1 && order.front() == last ? 1 : 0;
}

std::size_t SMk_SpawnController::Lot::Draw()
{
    // Throws on an empty lot, so Spawn checks the matching node list before it draws.
    const std::size_t drawn = order.at(next);
    if (++next == order.size())
        Mix();
    return drawn;
}

// ---- Its life

void SMk_SpawnController::PrepFromLoad()
{
    ScenarioManager* scenario = ScenarioManager::Instance();
    spawnNodes.clear();
    // Names and delays belong together by index, so the shorter list sets the end. A negative
    // delay leaves its spawn point out.
    for (std::size_t i = 0; scenario && i < std::min(spawnNodeNames.size(), spawnDelays.size()); ++i)
        if (const auto spawn = scenario->FindSpawnByMarkupID(spawnNodeNames[i]); spawn && spawnDelays[i] >= 0)
            spawnNodes.push_back({spawn, spawnDelays[i]});
    // Spawn uses the drawn number as an index into spawnNodes, so the lot has to be reset whenever
    // that list changes.
    spawnLot.Reset(spawnNodes.size());
    positionNodes.clear();
    if (scenario && !randomPositionWildcard.empty())
        for (MarkUp* position : scenario->GetEmptyMarkupsByName(randomPositionWildcard, true))
            positionNodes.emplace_back(position);
    positionLot.Reset(positionNodes.size());
    Init();
    deathCount = 0;
    isDeactivated = expired = false;
    SMk_Base::PrepFromLoad();
}

void SMk_SpawnController::Init()
{
    activeSpawns = totalSpawnCount = 0;
    respawnTimer = 0;
}

void SMk_SpawnController::DeactivateSpawns()
{
    autoRespawn = false;
    isDeactivated = true;
    // Points that were last ordered by another controller keep their pending spawns.
    for (const Node& node : spawnNodes)
        if (const auto spawn = node.spawn.lock(); spawn && spawn->spawnController.get() == this)
            spawn->CancelDelayed();
}

int SMk_SpawnController::CountActiveSpawns() const
{
    int count = 0;
    // The larger of both numbers counts, not their sum: a point with 2 active and 1 pending adds
    // 2.
    for (const Node& node : spawnNodes)
        if (const auto spawn = node.spawn.lock())
            count += std::max(spawn->NumberActiveBrains(), spawn->NumberPendingSpawns());
    return count;
}

void SMk_SpawnController::SMk_Update()
{
    const MarkUp* marker = MarkUpVal();
    if (expired || !marker || !marker->IsActiveAndEnabled())
        return;
    const int before = std::exchange(activeSpawns, CountActiveSpawns());
    // A totalSpawns of 0 or less sets no limit.
    if (isDeactivated || (totalSpawns > 0 && totalSpawnCount >= totalSpawns)) {
        // With the total reached, it normally takes a fall from some figures to none between two
        // updates. A deactivated controller expires as soon as none are left.
        if (activeSpawns == 0 && (before != 0 || isDeactivated || MetaConstsManager::metaConsts->spawnControllerCheck == 1)) {
            expired = true;
            Send("EXPIRE");
        }
    } else if (activeSpawns < targetSpawnCount) {
        // Time only adds up while figures are lacking, and one update orders one figure at most.
        respawnTimer += Time::delta;
        if (respawnTimer >= respawnDelay)
            Spawn();
    }
}

bool SMk_SpawnController::Spawn()
{
    // Reset before the checks, so a failed attempt also waits a whole respawnDelay for the next
    // one.
    respawnTimer = 0;
    if (isDeactivated || activeSpawns >= targetSpawnCount || spawnNodes.empty())
        return false;
    const Node& node = spawnNodes[spawnLot.Draw()];
    const auto spawn = node.spawn.lock();
    if (!spawn)
        return false;
    MarkUp* marker = spawn->MarkUpVal();
    // Positions have a lot of their own, so point and position pair up differently from round to
    // round. If the position is gone, the marker stays where it stands.
    const MarkUp* position = positionNodes.empty() ? nullptr : positionNodes[positionLot.Draw()].Get();
    if (marker && position) {
        marker->GetTransform().SetPosition(position->GetTransform().GetPosition());
        marker->GetTransform().SetRotation(position->GetTransform().GetRotation());
    }
    const auto self = std::static_pointer_cast<SMk_SpawnController>(shared_from_this());
    ++totalSpawnCount; // Who comes at once is told of at once, by that number.
    const bool isOrdered = node.delay > 0 ? spawn->SpawnDelayed(node.delay, self) : spawn->Spawn(self, "");
    // A refused order gives its number back: 4 went up to 5 and is 4 again, so the total only
    // counts accepted ones.
    if (!isOrdered)
        --totalSpawnCount;
    return isOrdered;
}

// ---- What its spawn points tell

void SMk_SpawnController::Send(std::string_view message) const
{
    if (const MarkUp* marker = MarkUpVal())
        Messager::Get(marker->GetSceneObject()).MessageSend(message);
}

void SMk_SpawnController::SpawnCompleted()
{
    Send(fmt::format("COUNT@{}", totalSpawnCount));
    onSpawn.Broadcast("onSpawn");
}

void SMk_SpawnController::RegisterDeath()
{
    // Raised before it is formatted, so the first death is DEATH@1.
    Send(fmt::format("DEATH@{}", ++deathCount));
}

void SMk_SpawnController::RegisterRemoval()
{
    if (countRemovals)
        RegisterDeath();
}

/*
 * Brings figures into a level at a marker, keeps track of them and takes them away again.
 * PrepFromLoad has to run first, as it sets the limit and the counters that Spawn and SMk_Update
 * rely on. An order goes through Spawn, DoSpawn and SetUp, while delayed orders, respawns and
 * removals wait for SMk_Update. The living are held in spawnedBrains, the dead as well in
 * allBrains, and cachedBrain is the newest, which GetFigures and so ParentTo and MoveTo work on.
 * The cards of the deck are read once and give both the ids to spawn and the weapons and equipment
 * to load.
 */
#include "levelscript/markers/SMk_Spawn.h"

#include <algorithm>

#include "ai/brain/AIBrain.h"
#include "ai/brain/AIBrainManager.h"
#include "ai/brain/BehaviourText.h"
#include "ai/character/AIAction_SetBrainProperties.h"
#include "cards/kinds/SquadCardDefinition.h"
#include "core/Collections.h"
#include "core/Helper.h"
#include "core/Layers.h"
#include "core/ObjectPoolManager.h"
#include "core/SceneManager.h"
#include "engine/Log.h"
#include "engine/Time.h"
#include "levelscript/cutscenes/CutsceneManager.h"
#include "levelscript/markers/MarkUp.h"
#include "levelscript/markers/MarkUpManager.h"
#include "levelscript/messages/LevelObjects.h"
#include "levelscript/messages/Messager.h"
#include "missions/EventServices.h"
#include "missions/scenario/ScenarioManager.h"
#include "timeline/TimelineController.h"
#include "ui/hud/EnemyTagManager.h"
#include "world/characters/CharController.h"
#include "world/characters/EnemyCard.h"
#include "world/characters/EnemyDefinition.h"
#include "world/characters/EnemyManager.h"
#include "world/weapons/models/WeaponFactory.h"

namespace
{

/// The line that begins with that id and a colon, without both. Nothing if there is none.
std::optional<std::string> FindLineFor(std::string_view enemyID, std::string_view lines)
{
    // The cast is needed because std::isalnum is undefined for negative char values.
    const auto isPartOfId = [](char c) { return std::isalnum(static_cast<unsigned char>(c)) || c == '_'; };
    const std::string head = fmt::format("{}:", enemyID);
    while (!lines.empty()) {
        // Without a further line break find gives npos, and the minimum turns that into the rest
        // of the text.
        const std::size_t end = std::min(lines.find('\n'), lines.size());
        std::string line(lines.substr(0, end));
        lines.remove_prefix(std::min(end + 1, lines.size()));
        // The id may stand further on in the line, as long as it isn't the tail of a longer one.
        // For "guard", the line "elite_guard:a" is passed over because of the "_", while
        // "+guard:b" gives "+ b": what stands before the id is kept.
        for (std::size_t at = line.find(head); at != std::string::npos; at = line.find(head, at + 1))
            if (at == 0 || !isPartOfId(line[at - 1]))
                return line.replace(at, head.size(), " ");
    }
    return std::nullopt;
}

// "patrol" becomes "PRESET:patrol". Empty text stays empty, and text that has "PRESET:" anywhere
// in it is left as it is.
std::string AsPreset(const std::string& behaviour)
{
    return behaviour.empty() || behaviour.find("PRESET:") != std::string::npos ? behaviour : "PRESET:" + behaviour;
}

// Takes the text by value because it edits it: "a#+b" becomes two lines, "a" and "b". Each
// matching item in each expanded choice adds an object of its own, so several choices can give
// several results.
std::vector<std::shared_ptr<AIAction_SetBrainProperties>> FindBrainProperties(std::string text)
{
    std::erase(text, '+');
    std::ranges::replace(text, '#', '\n');
    std::vector<std::shared_ptr<AIAction_SetBrainProperties>> found;
    std::vector<std::string> mistakes; // The brain will tell them.
    for (const std::string& choice : Behaviour::Expand(text, mistakes))
        for (const Behaviour::Item& item : Behaviour(choice).items)
            if (item.type == reflect::TypeOf<AIAction_SetBrainProperties>()) {
                found.push_back(std::make_shared<AIAction_SetBrainProperties>());
                item.SetFields(*found.back());
            }
    return found;
}

} // namespace

// ---- While the level is built

void SMk_Spawn::PrepFromLoad()
{
    // FindLineFor splits at line breaks, so the "#" of the stored text has to go before the first
    // figure comes.
    std::ranges::replace(aiOverride, '#', '\n');
    // Single allows one figure and Continual any number. Count leaves the stored spawnCount in
    // force.
    if (spawnType != SMk_SpawnType::Count)
        spawnCount = spawnType == SMk_SpawnType::Single ? 1 : -1;
    spawned = 0;
    // Below 1 no respawn is due; SMk_Update counts down from 1 or more.
    reSpawnDelay = -1;
    spawnDelay = 0;
    removesBrains = false;
    SMk_Base::PrepFromLoad();
}

void SMk_Spawn::PostScenarioSetup()
{
    PrecalcReachableCover();
    if (!envprop.empty())
        PlaceProp();
}

void SMk_Spawn::PrecalcReachableCover()
{
    // Returns before the list is cleared, so without markers or a graph the previous covers stay.
    auto* markers = MarkUpManager::Instance();
    if (!markers || !NavigationGraph::GetActive())
        return;
    reachableCover.clear();
    for (MarkUp* cover : markers->GetMarkupLists_Reachable(MarkUp::CoverPoint, markUpPos))
        reachableCover.emplace_back(cover);
}

void SMk_Spawn::PlaceProp()
{
    envpropObj = EnemyManager::Instance()->InstantiateProp(envprop, true);
    if (!envpropObj)
        return;
    Transform& transform = envpropObj->GetTransform();
    if (const MarkUp* marker = MarkUpVal())
        transform.SetParent(marker->GetTransform().GetParent()); // So that it shows with the level.
    // Placed after the parent is set, so that changing the parent can't move it off the marker.
    transform.SetPosition(markUpPos);
    transform.SetRotation(Quaternion::Euler(markupRot));
    envpropTimeline = envpropObj->GetComponentInChildren<TimelineController>(true);
}

void SMk_Spawn::ActivateSpawnNodeProp(std::string_view rangeToPlay)
{
    if (envpropTimeline)
        envpropTimeline->PlayRange(rangeToPlay);
}

// ---- Figures come

void SMk_Spawn::CreateSpawnNode()
{
    // EventServices is asked only if there is an id; a point without one isn't held back.
    const bool isHidden = !hiddenTargetID.empty() && !EventServices::canSpawnHiddenTarget(hiddenTargetID);
    if (autoSpawn && !isHidden)
        Spawn(nullptr, "");
}

bool SMk_Spawn::Spawn(std::shared_ptr<SMk_SpawnController> controller, std::string_view overrideEnemyID)
{
    const auto orderedBy = std::move(controller); // What hears of the figure may have another one ordered.
    // While a delay runs, spawnController belongs to that order. Were it replaced by null here,
    // SMk_Update would skip the countdown and the awaited figure wouldn't come.
    if (spawnDelay <= 0)                          // Otherwise the one that waits for the next figure stays.
        spawnController = orderedBy;
    // With a spawnCount of 1, the first call finds 0 and passes, and the next finds 1 and is
    // refused. Below 0 there is no limit.
    if (spawnCount >= 0 && spawned >= spawnCount)
        return false;
    // A deck may list several ids, but one call brings just the first of them.
    const std::vector<std::string> ids = overrideEnemyID.empty() ? GetEnemyIDs() : std::vector{std::string(overrideEnemyID)};
    const Ref<AIBrain> brain = ids.empty() || ids.front().empty() ? nullptr : DoSpawn(ids.front());
    if (!brain)
        return false;
    // Counted before the controller hears of it, so that an order given from within SpawnCompleted
    // already meets the right number. A failed attempt doesn't count.
    ++spawned;
    if (orderedBy)
        orderedBy->SpawnCompleted();
    // Asked again because the controller's listeners have run in between and may have had the
    // figure removed.
    if (brain)
        brain->OnSpawned();
    if (const MarkUp* marker = MarkUpVal())
        Messager::Get(marker->GetSceneObject()).MessageSend("SPAWNED");
    // The result is ignored: if the object is missing or inactive, the figure stays where it came.
    if (moveType == SMk_MoveType::ParentTo && !pathID.empty())
        ParentTo(pathID, true, false, false);
    ActivateSpawnNodeProp("Activate");
    return true;
}

AIBrain* SMk_Spawn::DoSpawn(std::string_view enemyID)
{
    cachedBrain = nullptr;
    const MarkUp* marker = MarkUpVal();
    if (!marker)
        return nullptr;
    const Transform& place = marker->GetTransform();
    SceneObject* figure = EnemyManager::Instance()->InstantiateEnemy(enemyID, variantKey, place.GetPosition(), place.GetRotation());
    if (!figure)
        return nullptr;
    try {
        // Inside the try, so that a failure in the behaviour's text or in the setup costs this one
        // figure. It is destroyed, and Spawn gets null.
        SetUp(*figure, GetBehaviour(enemyID));
    } catch (...) {
        Log::Exception(fmt::format("The {} of the spawn point \"{}\"", enemyID, markupID));
        ObjectPoolManager::Destroy(figure);
        return nullptr;
    }
    // Drops brains that are gone or now belong to another point, so that the list doesn't keep
    // growing at a point without a limit.
    std::erase_if(allBrains, [this](const Ref<AIBrain>& each) { return !HasMade(each); });
    allBrains.push_back(cachedBrain);
    spawnedBrains.push_back(cachedBrain);
    return cachedBrain;
}

void SMk_Spawn::SetUp(SceneObject& figure, std::string_view behaviour)
{
    // shared_from_this requires that the point is owned by a shared_ptr.
    AIBrain* brain = AIBrainManager::Instance()->CreateBrain(std::static_pointer_cast<SMk_Spawn>(shared_from_this()), figure, behaviour);
    // Has to be set before ParentTo below, which finds the figure through GetBrain. Otherwise that
    // could pick an older one from the manager's list.
    cachedBrain = brain;
    MarkUpVal()->markupObject = &figure;
    const auto* pooled = parentGO ? parentGO->GetComponent<PoolObject>() : nullptr;
    if (pooled && pooled->IsAvailable())
        parentGO = nullptr; // A vehicle that has gone.
    // This overload resets by default, so the newcomer moves to the parent's origin instead of
    // staying at the marker.
    if (parentGO)
        ParentTo(parentGO->GetTransform(), *parentGO);
    else
        Zub::SceneManager::AddToPartition(figure, PartitionID::Spawned);

    constexpr int puppetLayer = static_cast<int>(Layers::PuppetCollision);
    Helper::SetLayer(figure, brain->LayerHint(), puppetLayer, true);
    // Comes after the helper, so the figure's own object ends up on the puppet layer whatever the
    // brain's hint says.
    figure.SetLayer(puppetLayer);
    figure.SetName(fmt::format("{}_{} TIME:{}", markupID, figure.GetName(), Time::frameCount));

    if (CharController* character = brain->OwnerChar())
        character->PostSpawn();
    EnemyTagManager::Instance()->RegisterEnemy(*this);
    brain->PostCharacterSetup();
    brain->hiddenTargetID = hiddenTargetID;
    // Comes last, so that spawnActive is read after PostCharacterSetup has run.
    figure.SetActive(brain->spawnActive);
}

// A line of aiOverride that names the id goes first, then the definition's text as a preset.
// Without either the result is empty.
std::string SMk_Spawn::GetBehaviour(std::string_view enemyID) const
{
    if (auto line = FindLineFor(enemyID, aiOverride))
        return *line;
    const auto definition = EnemyManager::Instance()->GetEnemyDefinition(enemyID);
    return definition ? AsPreset(definition->aiString) : "";
}

// Needs a delay above 0 and a controller, since SMk_Update counts down under just these
// conditions. A second order is refused and leaves the first one's controller in place.
bool SMk_Spawn::SpawnDelayed(float delay, std::shared_ptr<SMk_SpawnController> controller)
{
    if (spawnDelay > 0)
        return false;
    spawnDelay = delay;
    spawnController = std::move(controller);
    return true;
}

void SMk_Spawn::SMk_Update()
{
    // One update does one of three things: it removes, counts down a controller's delay, or counts
    // down a respawn. The flag is cleared first, so a request made during the removal holds for
    // the next update.
    if (std::exchange(removesBrains, false)) {
        // Walks a copy, newest first, because BrainRemoved takes entries out of spawnedBrains.
        const std::vector<Ref<AIBrain>> removed = spawnedBrains;
        for (auto brain = removed.rbegin(); brain != removed.rend(); ++brain)
            if (*brain)
                (*brain)->RemoveBrainAndRagdoll();
    } else if (spawnController) {
        // With 0.05 left and frames of 0.03, the first leaves 0.02 and the second -0.01, which
        // spawns. Being no longer above 0, the delay can't fire twice.
        if (spawnDelay > 0 && (spawnDelay -= Time::delta) <= 0)
            Spawn(spawnController, "");
    } else if (reSpawnDelay >= 1 && --reSpawnDelay == 0) {
        // The countdown now rests at 0, so this happens once for each BrainRemoved that asked for
        // it. A point with a controller doesn't get here.
        Spawn(nullptr, "");
    }
}

// ---- Who is there

bool SMk_Spawn::HasMade(const AIBrain* brain) const
{
    return brain && brain->MarkUpSpawner().get() == this;
}

AIBrain* SMk_Spawn::GetBrain() const
{
    // The cache is trusted only while its brain still belongs to this point. If not, the first
    // match in the manager's list takes its place, or null.
    if (!HasMade(cachedBrain)) {
        const auto& brains = AIBrainManager::Instance()->BrainList();
        const auto found = std::ranges::find_if(brains, [this](const Ref<AIBrain>& brain) { return HasMade(brain); });
        cachedBrain = found == brains.end() ? nullptr : *found;
    }
    return cachedBrain;
}

AIBrain* SMk_Spawn::GetFirstSpawnedBrain() const
{
    // The list is in order of arrival, so this is the oldest that hasn't been taken out.
    return spawnedBrains.empty() ? nullptr : spawnedBrains.front().Get();
}

AIBrain* SMk_Spawn::GetLastSpawnedBrain() const
{
    return spawnedBrains.empty() ? nullptr : spawnedBrains.back().Get();
}

bool SMk_Spawn::IsDead()
{
    // Death takes a brain out of spawnedBrains but not out of the cache, which is why the dead can
    // still be asked here.
    const AIBrain* brain = GetBrain();
    return brain && brain->IsDead();
}

int SMk_Spawn::NumberActiveBrains()
{
    return static_cast<int>(
        std::ranges::count_if(spawnedBrains, [](const Ref<AIBrain>& brain) { return brain && brain->GetSceneObject().IsActive(); }));
}

bool SMk_Spawn::IsBuddy() const
{
    return spawnDeckID == "deckSetNPCBuddies";
}

std::vector<SceneObject*> SMk_Spawn::GetAllFigures() const
{
    std::vector<SceneObject*> figures;
    // HasMade leaves out brains that have since gone to another point, so that their figures
    // aren't touched.
    for (AIBrain* brain : allBrains)
        if (HasMade(brain))
            figures.push_back(&brain->GetSceneObject());
    return figures;
}

std::vector<SceneObject*> SMk_Spawn::GetFigures() const
{
    const AIBrain* brain = GetBrain(); // The marker's object may have come back from its pool at another point.
    return brain ? std::vector{&brain->GetSceneObject()} : std::vector<SceneObject*>();
}

bool SMk_Spawn::ParentTo(std::string_view parentName, bool reset, bool allowAttachToInactive, bool reparentToActiveCutscene)
{
    const std::vector<SceneObject*> figures = GetFigures();
    ScenarioManager* scenario = ScenarioManager::Instance();
    SceneObject* parent = nullptr;
    if (reparentToActiveCutscene && scenario)
        parent = Helper::FindInChildren(scenario->GetActiveCutscene(), parentName);
    // Also the fallback if the active cutscene has no object of that name.
    if (!parent)
        parent = LevelObjects::Find(parentName);
    // Checked before anything is changed, so a refusal leaves figures and parentGO as they were.
    if (figures.empty() || !parent || (!parent->IsActive() && !allowAttachToInactive))
        return false;
    if (CutsceneManager* films = CutsceneManager::Instance())
        films->ReparentLookAts(parent->GetTransform());
    ParentTo(parent->GetTransform(), *parent, reset);
    return true;
}

void SMk_Spawn::ParentTo(Transform& parent, SceneObject& parentObject, bool reset)
{
    // GetFigures is virtual: for a player point this attaches all its figures, not just the
    // newest.
    const std::vector<SceneObject*> figures = GetFigures();
    for (const SceneObject* figure : figures) {
        figure->GetTransform().SetParent(&parent, true); // Its size stays, whatever the parent's scale.
        if (!reset)
            continue;
        figure->GetTransform().SetLocalPosition({});
        figure->GetTransform().SetLocalRotation({});
    }
    // Remembered for SetUp, which attaches later figures to it too. Without a figure now, nothing
    // is remembered.
    if (!figures.empty())
        parentGO = &parentObject;
}

bool SMk_Spawn::MoveTo(const Transform& target)
{
    const std::vector<SceneObject*> figures = GetFigures();
    for (const SceneObject* figure : figures) {
        figure->GetTransform().SetPosition(target.GetPosition());
        figure->GetTransform().SetRotation(target.GetRotation());
    }
    return !figures.empty();
}

// ---- Figures go

void SMk_Spawn::RemoveSpawnedBrains()
{
    // SMk_Update does the work, so spawnedBrains doesn't change under the caller. DestroySpawnNode
    // withdraws the request.
    removesBrains = true;
}

void SMk_Spawn::BrainRemoved(AIBrain& brain, bool autoRespawn)
{
    // Due in the next update that has neither a removal nor a controller. Spawn still applies the
    // limit: a Single point that has had its figure refuses.
    if (autoRespawn)
        reSpawnDelay = 1;
    if (cachedBrain == &brain)
        cachedBrain = nullptr;
    NotifySpawnNodeOfDeath(brain);
}

void SMk_Spawn::NotifySpawnNodeOfDeath(AIBrain& brain)
{
    // Sweeps out entries whose brain is gone as well. allBrains keeps the dead one, so that
    // DestroySpawnNode can still find the body.
    std::erase_if(spawnedBrains, [&brain](const Ref<AIBrain>& each) { return !each || each == &brain; });
}

void SMk_Spawn::HandleDeath()
{
    // The local copy keeps the controller alive during the call, even if a new order replaces
    // spawnController meanwhile.
    if (const auto controller = spawnController)
        controller->RegisterDeath();
}

void SMk_Spawn::HandleTriggeredRemoval()
{
    if (const auto controller = spawnController)
        controller->RegisterRemoval();
}

void SMk_Spawn::DestroySpawnNode()
{
    if (envpropObj)
        ObjectPoolManager::Destroy(envpropObj);
    // Relies on allBrains, so the lists may be cleared only after this loop.
    for (SceneObject* figure : GetAllFigures())
        if (!ObjectPoolManager::Destroy(figure))
            figure->SetActive(false); // Without a pool it lives on until the frame is drawn.
    allBrains.clear();
    if (MarkUp* marker = MarkUpVal())
        marker->markupObject = nullptr;
    spawnedBrains.clear();
    cachedBrain = nullptr;
    // The orders are dropped with the figures, but spawned keeps its count until PrepFromLoad.
    spawnController = nullptr;
    spawnDelay = 0;
    reSpawnDelay = -1;
    removesBrains = false; // Whoever comes next stays.
    parentGO = nullptr;
    reachableCover.clear();
}

// ---- What its figures need

const std::vector<std::shared_ptr<const EnemyCard>>& SMk_Spawn::ResolvedEnemyCards()
{
    // A flag of its own, because an empty list is a valid result and would otherwise be looked up
    // again. Changing the deck or card id after the first call has no effect.
    if (!std::exchange(hasResolvedEnemyCards, true)) {
        const auto decks = EnemyManager::Instance()->GetTokenizedImportEnemyDeck(spawnDeckID, "enemy", 0);
        if (const auto* lines = decks.TryGet(spawnCardID))
            for (const std::string& line : *lines)
                resolvedEnemyCards.push_back(std::make_shared<const EnemyCard>(line));
    }
    return resolvedEnemyCards;
}

std::vector<std::string> SMk_Spawn::GetEnemyIDs()
{
    std::vector<std::string> ids;
    for (const auto& card : ResolvedEnemyCards())
        ids.push_back(card->name);
    return ids;
}

void SMk_Spawn::AddBehaviour(std::string_view text)
{
    // The "+" marks text that adds to the preset. An empty override becomes "+brain:audio=guard",
    // whereas an existing one without "+" gets a space and goes on replacing the preset.
    aiOverride += aiOverride.empty() ? '+' : ' ';
    aiOverride += text;
}

void SMk_Spawn::ApplyDeckAISupplements()
{
    // Appends anew on each call, so a second one doubles the text. In a modifier ">" stands for
    // ":", so "brain>audio=a" is added as "brain:audio=a".
    for (const auto& card : ResolvedEnemyCards()) {
        if (!card->aiModifier.empty()) {
            std::string behaviour = card->aiModifier;
            std::ranges::replace(behaviour, '>', ':');
            AddBehaviour(behaviour);
        }
        if (!card->audio.empty())
            AddBehaviour("brain:audio=" + card->audio);
    }
}

std::string SMk_Spawn::GetCardTypeAudioString()
{
    return ResolvedEnemyCards().size() == 1 ? ResolvedEnemyCards().front()->aiType : "";
}

std::vector<std::shared_ptr<AIAction_SetBrainProperties>> SMk_Spawn::GetSpawnPointBrainPropertiesList() const
{
    std::string text = AsPreset(aiPreset);
    // With the preset "guard", the override "+brain:audio=a" gives "PRESET:guard +brain:audio=a".
    // Without a "+" the override stands alone and the preset is dropped.
    if (!aiOverride.empty())
        text = aiOverride.find('+') != std::string::npos ? text + " " + aiOverride : aiOverride;
    return FindBrainProperties(aiOverridePrefix + " " + text);
}

std::shared_ptr<AIAction_SetBrainProperties> SMk_Spawn::GetSpawnPointBrainProperties() const
{
    // Looks at aiOverride alone, without preset or prefix, and takes the first match.
    const auto properties = FindBrainProperties(aiOverride);
    return properties.empty() ? nullptr : properties.front();
}

std::vector<std::string> SMk_Spawn::GetAIOverrideWeaponList()
{
    std::vector<std::string> weapons;
    // Several choices may name the same weapon, hence AddUnique.
    for (const auto& properties : GetSpawnPointBrainPropertiesList())
        if (!properties->weaponID.empty())
            AddUnique(weapons, properties->weaponID);
    return weapons;
}

std::vector<std::string> SMk_Spawn::GetAIOverrideBulletSkinList()
{
    std::vector<std::string> skins;
    for (const auto& properties : GetSpawnPointBrainPropertiesList())
        if (!properties->bulletSkinID.empty())
            AddUnique(skins, properties->bulletSkinID);
    return skins;
}

std::vector<std::string> SMk_Spawn::GetEnemyWeaponList()
{
    std::vector<std::string> weapons;
    for (const auto& card : ResolvedEnemyCards())
        AddUnique(weapons, card->weaponIDs);
    // The cards' weapons come first, then those that the behaviour text brings in.
    AddUnique(weapons, GetAIOverrideWeaponList());
    return weapons;
}

std::vector<std::string> SMk_Spawn::GetEnemyEquipmentList()
{
    std::vector<std::string> equipment;
    for (const auto& card : ResolvedEnemyCards())
        AddUnique(equipment, card->GetEquipmentID());
    AddUnique(equipment, {eqp, envprop});
    // Cards without equipment and an unset eqp or envprop leave an empty id, which is taken out
    // here once for all of them.
    std::erase(equipment, "");
    return equipment;
}

std::vector<SMk_Spawn::WeaponIDKey> SMk_Spawn::GetWeaponIDKeys()
{
    constexpr const char* owner = "scenario";
    std::vector<WeaponIDKey> keys;
    // A weapon for which no asset key can be made is left out, so the result may be shorter than
    // the weapon list.
    for (const std::string& weapon : GetEnemyWeaponList())
        if (std::string asset = WeaponFactory::EncodeAssetKey(weapon, owner); !asset.empty())
            keys.push_back({weapon, owner, std::move(asset)});
    return keys;
}

#include "levelscript/markers/SMk_Spawn.described.h"

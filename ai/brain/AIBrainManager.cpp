/*
 * Gives figures their brains and keeps a list of brains to search. CreateBrain sets one up in
 * fixed steps: in OnCreateBrain the spawn point's wishes and the given text become one or more
 * choices, which are decoded and get the spawn point's path, and one of them goes to
 * InitialiseActions. That asks GetBehaviour, which parses a text once and keeps the result.
 * AddBrain and RemoveBrain maintain brainList, which the search for the nearest and the kills go
 * through. The kills work on copies, as a brain may leave the list when it ends.
 */
#include "ai/brain/AIBrainManager.h"

#include "ai/bosses/AIAction_SuicideBomber.h"
#include "ai/brain/AIBrain.h"
#include "ai/brain/BehaviourText.h"
#include "ai/character/BrainMarker.h"
#include "ai/combat/AIAction_Attack.h"
#include "core/Rand.h"
#include "core/StringHelper.h"
#include "engine/input/Input.h"
#include "engine/physics/Collider.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "world/characters/CharController.h"
#include "world/weapons/HitInfo.h"
#include "world/weapons/Shell.h"

namespace
{

/// Actions that follow a path by its name. The first that a behaviour has gets the marker's.
constexpr std::array<std::string_view, 3> pathTokens{"enemypatrol", "pathvehicle", "dronemove"};

/// The text behind that token each time that it stands at the beginning of an action.
template<class Visit>
void ForEachToken(std::string& text, std::string_view token, Visit visit)
{
    // Visits whole tokens only: "enemypatrol:speed=2" gives 11, the index of the colon, while
    // "enemypatrol2" gives nothing. The visitor may insert text there, since the search reads the
    // text anew each time.
    for (std::size_t at = text.find(token); at != std::string::npos; at = text.find(token, at + 1)) {
        const std::size_t end = at + token.size();
        if ((at == 0 || text[at - 1] == ' ') && (end == text.size() || text[end] == ' ' || text[end] == ':'))
            visit(end);
    }
}

void SetPath(std::vector<std::string>& behaviours, std::string_view path)
{
    std::set<std::string_view> tokens;
    for (std::string& behaviour : behaviours) {
        // The first goes by the order of pathTokens, not of the text: "dronemove pathvehicle"
        // yields pathvehicle. A token that one choice yields then gets the path in all choices
        // that have it.
        const auto found = std::ranges::find_if(pathTokens, [&](std::string_view token) {
            bool hasIt = false;
            ForEachToken(behaviour, token, [&](std::size_t /*end*/) { hasIt = true; });
            return hasIt;
        });
        if (found != pathTokens.end())
            tokens.insert(*found);
    }
    for (std::string& behaviour : behaviours)
        for (const std::string_view token : tokens)
            ForEachToken(behaviour, token,
                         [&](std::size_t end) { behaviour.insert(end, fmt::format(":pathName={}", Behaviour::Escape(path))); });
}

std::string_view Trim(std::string_view text)
{
    constexpr std::string_view whiteSpace = " \t\r\n\v\f";
    // Of mere white space nothing is left: min turns npos into the length, and below, npos + 1 is
    // 0, which suits the empty rest.
    text.remove_prefix(std::min(text.find_first_not_of(whiteSpace), text.size()));
    return text.substr(0, text.find_last_not_of(whiteSpace) + 1);
}

std::string AsPreset(std::string_view text)
{
    // The mark may stand anywhere in the text. Without it, "guard" becomes "PRESET:guard".
    return text.find("PRESET:") != std::string_view::npos ? std::string(text) : fmt::format("PRESET:{}", text);
}

/// What the spawn point, which may be null, makes of the figure's behaviour.
std::string ChooseBehaviour(const SMk_Spawn* spawn, std::string_view behaviour)
{
    const std::string base = AsPreset(spawn && !spawn->aiPreset.empty() ? std::string_view(spawn->aiPreset) : behaviour);
    const std::string_view change = spawn ? std::string_view(spawn->aiOverride) : "";
    if (change.empty())
        return base;
    // Added to the base: "PRESET:guard" and "+dronemove" give "PRESET:guard dronemove". An
    // override of one line without the plus replaces the base.
    if (change.starts_with('+'))
        return fmt::format("{} {}", base, change.substr(1));
    if (change.find('\n') != std::string_view::npos)
        return std::string(behaviour); // The spawn point has chosen one of the lines already.
    return AsPreset(change);
}

/// Living enemies and others whose figures are in the level.
bool IsThere(const AIBrain* brain)
{
    return brain && brain->GetSceneObject().IsActive() && !brain->IsDead();
}

} // namespace

AIBrain* AIBrainManager::CreateBrain(std::shared_ptr<SMk_Spawn> spawn, SceneObject& figure, std::string_view behaviour)
{
    auto* brain = figure.GetComponent<AIBrain>();
    if (brain)
        brain->DestroyBrainBits();
    else
        brain = &figure.AddComponent<AIBrain>();
    brain->StartUpBrain();
    brain->OnCreateBrain(std::move(spawn), behaviour);
    // Goes to the actions, so it must come after OnCreateBrain has made them.
    brain->PostWeaponAdd();
    return brain;
}

void AIBrain::OnCreateBrain(std::shared_ptr<SMk_Spawn> spawn, std::string_view behaviour)
{
    marker->spawner = std::move(spawn);
    if (marker->spawner)
        replicaKey = marker->spawner->replicaKey;
    std::vector<std::string> choices{ChooseBehaviour(marker->spawner.get(), behaviour)};
    AIBrainManager::Instance()->DecodeAIStrings(choices, GetName());
    if (marker->spawner) {
        marker->spawner->pathID = Trim(marker->spawner->pathID);
        // Comes after decoding, as one text may have become several and each of them needs the
        // path.
        if (!marker->spawner->pathID.empty())
            SetPath(choices, marker->spawner->pathID);
    }
    hasHitAction = false;
    // A single choice uses up no random number.
    InitialiseActions(choices.size() == 1 ? choices[0] : choices[Rand::RandomInt(static_cast<std::int32_t>(choices.size()))]);
}

bool AIBrainManager::SetActionParameters(AIBrain& brain, std::string_view behaviour)
{
    bool hasAll = true;
    for (const Behaviour::Item& item : GetBehaviour(behaviour).items) {
        AIAction* action = brain.FindAction(*item.type);
        if (action)
            item.SetFields(*action);
        // The loop goes on after a missing action, so the others still get their fields. The
        // result only tells that one was missing.
        hasAll = hasAll && action;
    }
    return hasAll;
}

void AIBrainManager::DecodeAIStrings(std::vector<std::string>& behaviours, std::string_view source)
{
    std::vector<std::string> decoded;
    for (const std::string& behaviour : behaviours) {
        std::vector<std::string> mistakes;
        std::ranges::move(Behaviour::Expand(behaviour, mistakes), std::back_inserter(decoded));
        Report(source, mistakes);
    }
    behaviours = std::move(decoded);
}

const Behaviour& AIBrainManager::GetBehaviour(std::string_view text)
{
    if (const auto* known = knownBehaviours.TryGet(text))
        return **known;
    const auto made = std::make_shared<const Behaviour>(text);
    Report(text, made->mistakes);
    // The map shares the object, so the reference outlives the local pointer and stays good when
    // more texts are added, as happens if an action sets another behaviour during
    // InitialiseActions.
    knownBehaviours.try_emplace(std::string(text), made);
    return *made;
}

void AIBrainManager::Report(std::string_view text, const std::vector<std::string>& mistakes)
{
    for (const std::string& mistake : mistakes) {
        std::string line = fmt::format("Behaviour of {}: {}.", text.substr(0, 200), mistake.substr(0, 200));
        // The same line is logged only once, however many brains use the text.
        if (reported.insert(line).second)
            Log::Error(line);
    }
}

void AIBrainManager::AddBrain(AIBrain& brain)
{
    if (std::ranges::find(brainList, &brain, [](const Ref<AIBrain>& each) { return each.Get(); }) == brainList.end())
        brainList.emplace_back(&brain);
}

void AIBrainManager::RemoveBrain(const AIBrain& brain)
{
    // Also clears out references whose brains are gone.
    std::erase_if(brainList, [&](const Ref<AIBrain>& each) { return !each || each.Get() == &brain; });
}

bool AIBrainManager::IsBrainTargetingChar(const AIBrain& brain, const CharController& target)
{
    const auto* attack = brain.FindActionOfKind<AIAction_Attack>();
    if (attack && attack->ActionWeight() > 0 && attack->targetChar.Get() == &target)
        return true;
    constexpr float near = 25; // In metres, from where the bomb is to go off, whoever stands there.
    const auto* bomber = brain.FindActionOfKind<AIAction_SuicideBomber>();
    return bomber && bomber->ActionWeight() > 0 && bomber->DistanceToTargetPosition() < near;
}

AIBrainManager::Nearest AIBrainManager::FindNearestEnemy(Vector3 from, Vector3 direction, const AIBrain* ignore,
                                                         const CharController* targeting, bool facing, bool ignoreHeight)
{
    // About 1.8e19, whose square still fits in a float. It stays as the distance if no brain is
    // found.
    Nearest nearest{.distance = std::sqrt(std::numeric_limits<float>::max())};
    for (AIBrain* brain : brainList) {
        if (!IsThere(brain) || brain == ignore || !brain->OwnerChar())
            continue;
        Vector3 way = brain->GetTransform().GetPosition() - from;
        if (ignoreHeight)
            way.y = 0;
        const float distance = Length(way);
        // A positive dot product means less than 90 degrees off: from the origin with direction
        // (0, 0, 1), a brain at (1, 0, 5) counts and a nearer one at (0, 0, -2) doesn't.
        if (distance < nearest.distance && (!facing || Dot(way, direction) > 0) && (!targeting || IsBrainTargetingChar(*brain, *targeting)))
            nearest = {.brain = brain, .distance = distance};
    }
    return nearest;
}

void AIBrainManager::KillAllEnemiesTargetingChar(const CharController& target)
{
    // Goes through a copy, because a brain that ends is taken out of brainList by RemoveBrain.
    for (const Ref<AIBrain>& brain : std::vector(brainList))
        if (IsThere(brain) && brain->OwnerChar() && IsBrainTargetingChar(*brain, target))
            brain->InstantDestroy();
}

void AIBrainManager::KillAllEnemies(bool allowBossKill)
{
    const auto isSpared = [&](const AIBrain& brain) {
        if (!allowBossKill &&
            (StringHelper::Contains(brain.GetName(), "boss", StringComparison::OrdinalIgnoreCase) || brain.FindAIAction("raidbosshit")))
            return true;
        return Input::IsHeld(KeyCode::LeftControl) && brain.FindAIAction("breachreact");
    };
    // Gathered before the first hit, as hits may change brainList, and held by Ref, which tells
    // whether a brain has gone meanwhile.
    std::vector<Ref<AIBrain>> victims;
    for (AIBrain* brain : brainList)
        if (IsThere(brain) && brain->IsEnemy(true, true) && !isSpared(*brain))
            victims.emplace_back(brain);
    const auto shell = victims.empty() ? nullptr : ShellManager::Instance()->CreateShell(nullptr, HitTestType::Normal, true);
    if (!shell)
        return;
    shell->DummyInit("");
    shell->HitInfoExecute(DamageType::Normal, 1'000'000, nullptr, [&](HitInfo& hit) {
        for (const Ref<AIBrain>& brain : victims) {
            if (!brain)
                continue;
            CharController* figure = brain->OwnerChar();
            const Transform* head = figure ? figure->GetHead() : nullptr;
            hit.hitPoint = brain->GetTransform().GetPosition();
            // One hit serves all victims in turn, so this is set to null for a figure without a
            // head, or the last victim's collider would remain.
            hit.receivingCollider = head ? head->GetSceneObject().GetComponent<Collider>() : nullptr;
            brain->HitBrain(hit);
            // HitBrain may remove the brain, so the reference is tested again. One that survives
            // the hit isn't counted as killed.
            if (brain && brain->IsDead())
                shell->AddBrainKilled(*brain, hit);
        }
    });
    shell->DummyRelease();
}

#include "ai/brain/AIBrainManager.described.h"

#include "ai/brain/AIBrain.h"
#include "ai/hits/AIAction_EnergyShield.h"
#include "core/SceneManager.h"
#include "engine/SceneObject.h"
#include "engine/Time.h"
#include "levelscript/markers/MarkUp.h"
#include "levelscript/messages/CommandValues.h"
#include "levelscript/messages/MessagerAction_Figure.h"
#include "missions/scenario/ScenarioManager.h"
#include "world/characters/animation/AnimationConstants.h"
#include "world/player/PlayerController.h"

namespace
{

constexpr float atOnce = -1; ///< in place of the rate at which limits change

template<class Call>
void ForEachPlayer(Call call)
{
    for (PlayerController* player : PlayerController::GetActivePlayers())
        if (player)
            call(*player);
}

/// Leads the player's view, and moves him.
class MessagerAction_Player final : public MessagerAction_Figure
{
    REFLECTED_OBJECT(MessagerAction_Player)

public:
    /// Holds the first player's view for so many seconds. Then nothing limits it any more, whoever has done so.
    void LookForward(float rate, float seconds)
    {
        lookForwardHoldTime = seconds;
        if (PlayerController* player = GetPoint() ? PlayerController::GetActivePlayer() : nullptr)
            player->SetAimAngleLimits(0, 0, rate);
    }

    /// In the next frame in which the marker is active.
    void AttachSoon(std::string_view node) { reparentTo = node; }

    /// To the first marker of that name, with his weapon raised.
    void GoTo(std::string_view name)
    {
        AIBrain* brain = GetFigure();
        Animator* animator = GetAnimator();
        ScenarioManager* scenario = ScenarioManager::Instance();
        if (!animator || !scenario)
            return;
        Zub::SceneManager::AddToPartition(brain->GetSceneObject(), PartitionID::Spawned);
        animator->SetFlag(AnimationConstants::animTR_Aim);
        const std::vector<MarkUp*> places = scenario->GetEmptyMarkupsByName(name, false);
        if (places.empty())
            return;
        brain->GetTransform().SetPosition(places.front()->GetTransform().GetPosition());
        brain->GetTransform().SetRotation(places.front()->GetTransform().GetRotation());
    }

    void EachFrame() override
    {
        if (!reparentTo.empty() && GetPoint())
            AttachToFilm(std::exchange(reparentTo, ""));
        if (lookForwardHoldTime <= 0)
            return;
        lookForwardHoldTime -= Time::delta;
        if (lookForwardHoldTime <= 0 && GetPoint())
            ForEachPlayer([](PlayerController& player) { player.ClearAimAngleLimits(atOnce); });
    }

private:
    std::string reparentTo; ///< an object of the film, or empty
    float lookForwardHoldTime = -1;
};
DESCRIBE(MessagerAction_Player, MessagerAction_Figure){};

using Player = MessagerAction_Player;

// ---- Limits of his view, in degrees

void LimitYaw(std::string_view parameters)
{
    const CommandValues values(parameters);
    const std::string_view first = values.Text(0);
    const bool isReset = first == "RESET";
    if (isReset || (first == "OFF" && values.GetCount() == 1)) {
        const float rate = isReset ? values.Number(1, atOnce) : atOnce;
        ForEachPlayer([=](PlayerController& player) {
            player.ClearAimAngleLimits(rate);
            if (isReset)
                player.ClearPitchAngleLimits(rate);
        });
        return;
    }
    const float maximum = values.Number(values.GetCount() > 1 ? 1 : 0);
    const float minimum = values.GetCount() > 1 ? values.Number(0) : -maximum;
    const float rate = values.Number(2, atOnce);
    ForEachPlayer([=](PlayerController& player) { player.SetAimAngleLimits(minimum, maximum, rate); });
}

void LimitPitch(std::string_view parameters)
{
    const CommandValues values(parameters);
    if (values.Text(0) == "OFF" && values.GetCount() == 1) {
        ForEachPlayer([](PlayerController& player) { player.ClearPitchAngleLimits(atOnce); });
        return;
    }
    const float maximum = values.Number(values.GetCount() > 1 ? 1 : 0);
    const float minimum = values.GetCount() > 1 ? values.Number(0) : -maximum;
    const float rate = values.Number(2, 1);
    ForEachPlayer([=](PlayerController& player) { player.SetPitchAngleLimits(minimum, maximum, rate); });
}

// ---- What he has

void UseGadget(std::string_view parameters)
{
    PlayerController* player = PlayerController::GetActivePlayer();
    for (const std::string_view value : CommandValues(parameters))
        if (const auto pair = CommandValues::SplitPair(value); player && pair && pair->first == "type" && pair->second == "memzapper")
            player->RequestWeaponUI("weaponGadgetMemzapgear", true);
}

void SetShield(std::string_view parameters)
{
    bool active = false;
    float health = -1; // Stays as it is.
    for (const std::string_view value : CommandValues(parameters))
        if (const auto pair = CommandValues::SplitPair(value); pair && pair->first == "active")
            active = ReadTruth(pair->second);
        else if (pair && pair->first == "health")
            health = ReadNumber(pair->second);
    PlayerController* player = PlayerController::GetActivePlayer();
    const AIBrain* brain = player ? player->GetAIBrain() : nullptr;
    auto* shield = brain ? brain->FindAction<AIAction_EnergyShield>() : nullptr;
    if (!shield)
        return;
    shield->SetShieldActive(active);
    if (health >= 0)
        shield->SetShieldHealth(health);
}

const MessagerKeyword<Player>
    keyword("PLAYER",
            {
                // "30" lets him look 30 degrees to each side, "-20,50" so far to the left and right, and "-20,50,0.1" narrows it gently.
                // "OFF" ends that, and "RESET" also ends what the commands with V do.
                {"AIMCLAMP", [](Player&, std::string_view parameters, SceneObject&) { LimitYaw(parameters); }},
                // The same, and he looks ahead.
                {"AIMCLAMPCENTRE",
                 [](Player&, std::string_view parameters, SceneObject&) {
                     LimitYaw(parameters);
                     ForEachPlayer([](PlayerController& player) { player.CentreYawAngle(); });
                 }},
                // "10", "-5,20" and "OFF" do the same up and down.
                {"AIMCLAMPV", [](Player&, std::string_view parameters, SceneObject&) { LimitPitch(parameters); }},
                // The same, and he looks ahead.
                {"AIMCLAMPVCENTRE",
                 [](Player&, std::string_view parameters, SceneObject&) {
                     LimitPitch(parameters);
                     ForEachPlayer([](PlayerController& player) { player.CentrePitchAngle(); });
                 }},
                // "0.1,2" gently turns his view ahead, and lets go of it after two seconds.
                {"LOOKFORWARD",
                 [](Player& player, std::string_view parameters, SceneObject&) {
                     const CommandValues values(parameters);
                     player.LookForward(values.Number(0, 0.1f), values.Number(1, 0.25f));
                 }},
                // "false" hides him, and "true" shows him again.
                {"ACTIVE",
                 [](Player&, std::string_view parameters, SceneObject&) {
                     const bool active = ReadTruth(parameters);
                     ForEachPlayer([=](PlayerController& player) { player.GetSceneObject().SetActive(active); });
                 }},
                // "trAim": sets that trigger of his controller.
                {"ANIMTRIGGER", [](Player& player, std::string_view trigger, SceneObject&) { player.SetTrigger(trigger); }},
                // His clip for the end of a film.
                {"PLAYOUTRO",
                 [](Player& player, std::string_view, SceneObject&) {
                     if (Animator* animator = player.GetAnimator())
                         animator->SetFlag(AnimationConstants::animTR_Cutscene_Outro);
                 }},
                // "Roof": he goes to the first empty marker of that name, with his weapon raised.
                {"RETRIGGER", [](Player& player, std::string_view name, SceneObject&) { player.GoTo(name); }},
                // "Chair": he goes to that object of the level's film, moves with it, and takes part in the film.
                {"CSATTACH", [](Player& player, std::string_view node, SceneObject&) { player.AttachSoon(node); }},
                // "Chair": he goes to that object of the film at whose marker the link begins.
                {"CSPOSITION", [](Player& player, std::string_view node, SceneObject& source) { player.MoveToFilm(node, source); }},
                // Does nothing, but old scripts have it.
                {"CSREGISTER", [](Player&, std::string_view, SceneObject&) {}},
                // Does nothing, but old scripts have it.
                {"EXITCUTSCENE", [](Player&, std::string_view, SceneObject&) {}},
                // "type:memzapper": he takes that device in his hands. There is no other.
                {"USEGADGET", [](Player&, std::string_view parameters, SceneObject&) { UseGadget(parameters); }},
                // "active:true,health:100": he has an energy shield, if his figure can have one.
                {"SHIELD", [](Player&, std::string_view parameters, SceneObject&) { SetShield(parameters); }},
            });

} // namespace

// Matches as they are played: figures, cameras and shots, from the first round to the last.
#include "ai/brain/AIBrain.h"
#include "ai/brain/AIBrainManager.h"
#include "core/Layers.h"
#include "core/Rand.h"
#include "engine/Log.h"
#include "engine/graphics/Camera.h"
#include "engine/input/Input.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "flow/sessions/GameSession.h"
#include "flow/sessions/GameSessionController.h"
#include "frontend/tutorial/LessonPrompts.h"
#include "frontend/tutorial/MenuOverlay_Tutorial.h"
#include "frontend/tutorial/TutorialManager.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "levelscript/messages/Messager.h"
#include "levelscript/messages/MessagerAction_Level.h"
#include "missions/play/MissionInstance.h"
#include "missions/scenario/ScenarioData.h"
#include "missions/scenario/ScenarioManager.h"
#include "missions/schedule/PVPMatchDefinition.h"
#include "pvp/hud/EnemyHUDMissTag.h"
#include "pvp/hud/MatchHUD.h"
#include "pvp/hud/MatchHeat.h"
#include "pvp/level/MatchEffects.h"
#include "pvp/level/MatchLevel.h"
#include "pvp/lobby/SeatLook.h"
#include "pvp/replicas/ReplicaManager.h"
#include "pvp/taunts/PVPTauntDefinition.h"
#include "pvp/taunts/TauntManager.h"
#include "server/ServerClock.h"
#include "tests/levelscript/messages/NotingAction.h"
#include "tests/pvp/MatchVisit.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/framework/root/UIManager.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/hud/GameHUDManager.h"
#include "ui/hud/MenuMode_InGame.h"
#include "ui/hud/XUIInGameThermalButton.h"
#include "ui/render/UIImage.h"
#include "vfx/look/PostProcess.h"
#include "world/characters/CharController.h"
#include "world/player/PlayerController.h"
#include "world/player/cameras/CameraManager.h"
#include "world/weapons/WeaponController.h"

using enum UIElement::VisibilityType;

namespace
{

// Plays in the real level with a simulated hand. BeginMatch() opens the lobby against a planned
// player and leaves entering to the test, while BeginWithBot() goes straight into the level. After
// either of them, AwaitRound() has to succeed before figures are used.
class MatchPlayTest : public MatchVisit
{
protected:
    static PlayerController* GetPlayer() { return PlayerController::GetActivePlayer(); }
    // Returns null while the opponent has no figure in the level. His figure is looked up again at
    // each call, so no caller depends on one from an earlier round.
    static AIBrain* GetOpponent()
    {
        const IPVPReplica* shown = ReplicaManager::Instance()->ReplicaInterface(GetMatch()->OpponentKey());
        return shown ? shown->Brain() : nullptr;
    }
    /// As if his device had told something else, until the server answers again.
    static MetaPvPProfile& ChangeOpponent()
    {
        auto& search = const_cast<MetaPvPSearch&>(*GetMatch()->PVPSearch());
        // The result isn't checked, so this needs a match that the opponent has already joined.
        return *std::ranges::find_if(search.profiles, [](const MetaPvPProfile& profile) { return !profile.IsMe(); });
    }
    static void ExpectNoWeaponOnTheGround()
    {
        // A weapon counts as lying on the ground if it is active and in the layer for weapon
        // collisions.
        for (const WeaponController* weapon : World::FindAllLoaded<WeaponController>())
            EXPECT_FALSE(weapon->GetSceneObject().IsActive() && weapon->GetSceneObject().GetLayer() == int(Layers::WeaponCollision));
    }
    /// As a hand would: he turns until the line of sight meets the opponent, and fires. From the hip it may take several shots.
    bool ShootOpponent(Vector3 fromHead = {}, float limit = 60)
    {
        return Wait(
            [&] {
                PlayerController* player = GetPlayer();
                const AIBrain* opponent = GetOpponent();
                // There is no ray while either figure is missing, as between two rounds. The hand
                // then waits instead of turning.
                const std::optional<Ray> ray = player && opponent ? player->GetAimRay() : std::nullopt;
                // The round may have ended through the very shot that is asked about, so the
                // answer is still whether it was fired.
                if (!ray || !GetMatch()->MatchPlayModeActive())
                    return GetMatch()->RoundLocalKillShotFired();
                // Both directions become angles, with the pitch in x and the yaw in y. The wanted
                // one starts at the ray's origin, so that it fits the line that the player really
                // aims along.
                const Vector3 wanted = Quaternion::LookRotation(opponent->OwnerChar()->GetHeadPos() + fromHead - ray->origin).GetEuler();
                const Vector3 seen = Quaternion::LookRotation(ray->direction).GetEuler();
                // DeltaAngle() takes the short way round: from 350 to 10 degrees it gives 20, not
                // -340.
                const float yaw = DeltaAngle(seen.y, wanted.y), pitch = DeltaAngle(seen.x, wanted.x);
                Transform* turned = player->GetYawRotationObject();
                // Yaw turns the player's object and pitch is part of his aim, so the two are
                // corrected separately.
                turned->SetLocalRotation(turned->GetLocalRotation() * Quaternion::Euler(0, yaw, 0));
                player->SetInitialAimPitch(player->GetAimAngles().second + pitch);
                // The angles were measured before this frame's turn, so the first frame turns and
                // a later one fires. A sum of 0.13 degrees is about 14 centimetres at a distance
                // of 60 metres.
                if (std::abs(yaw) + std::abs(pitch) < 0.13f)
                    Press(KeyCode::Mouse0);
                return GetMatch()->RoundLocalKillShotFired();
            },
            limit);
    }
    /// Wherever the two may stand, no wall is between them.
    static void ExpectSight()
    {
        constexpr Vector3 head{0, 1.6f, 0};
        constexpr float figure = 1; // In metres, around each of them.
        const auto& points = World::FindObject<ScenarioManager>()->playerSpawners;
        for (const auto& from : points)
            for (const auto& to : points) {
                const Vector3 way = to->markUpPos - from->markUpPos;
                const Vector3 direction = Normalize(way);
                // Only pairs from different teams matter. The ray begins one metre from the first
                // head and ends one metre before the second: points 40 metres apart are checked
                // over 38 metres, so that a figure itself isn't taken for a wall.
                if (from->teamID != to->teamID)
                    EXPECT_FALSE(Physics::Cast({from->markUpPos + head + direction * figure, direction}, Length(way) - 2 * figure))
                        << from->markupID << " doesn't see " << to->markupID;
            }
    }
    /// Shots from the hip scatter; these go where he looks.
    void LookThroughScope()
    {
        // The time left is negative after the intro, so this waits until the round is more than
        // two seconds old.
        Wait([] { return GetMatch()->Times().GetSecondsLeft(MatchTime::IntroEnd) < -2; }, 5);
        Input::Send(WheelTurn{1});
        EXPECT_TRUE(Wait([] { return GetPlayer()->GetWeapon()->IsScopeOverlayVisible(); }, 3));
    }
    /// The opponent's shot arrives.
    static void Hurt(MetaPvPShot shot)
    {
        // The seats are filled in here, so a test gives only the kind of shot and its data. The
        // shot goes straight to the player's replica and doesn't pass through the server.
        shot.shooterSeat = GetMatch()->PVPSearch()->OpponentSeat();
        shot.targetSeat = GetMatch()->PVPSearch()->MySeat();
        ReplicaManager::Instance()->ReplicaInterface(GetMatch()->MyKey())->OnDeserializeShotsReceived(std::span(&shot, 1));
    }
    // Two counts are equal if all four numbers are, so anything left behind shows when matches are
    // compared.
    struct Count {
        std::size_t figures, players, cameras, objects;
        bool operator==(const Count&) const = default;
        friend void PrintTo(const Count& count, std::ostream* out)
        {
            *out << fmt::format("{} figures, {} players, {} cameras, {} objects", count.figures, count.players, count.cameras,
                                count.objects);
        }
    };
    static Count CountObjects()
    {
        return {World::FindAllLoaded<AIBrain>().size(), World::FindAllLoaded<PlayerController>().size(),
                World::FindAllLoaded<Camera>().size(), World::FindAllLoaded<Transform>().size()};
    }
    /// Through the lobby, on the map.
    void BeginMatch(const char* plan, const char* match = "yardStandard")
    {
        // The order matters: the plan is given to the server after its restart, and the game
        // starts after both. An ASSERT that fails in here leaves this method but not the test, so
        // tests check their next step themselves.
        GiveEnergy();
        RestartServer();
        Plan(plan);
        Start();
        ASSERT_TRUE(AwaitMenu() && AwaitMode(MenuModes::map));
        ASSERT_TRUE(OpenLobby(match));
    }
    void BeginWithBot(const char* match)
    {
        Start();
        ASSERT_TRUE(AwaitMenu() && AwaitMode(MenuModes::map));
        Run(1);
        const auto definition = PVPManager::Instance()->GetPVPMatchDefinition(match);
        const auto session = std::make_shared<GameSession>(
            MissionInstance(definition->missionRegion, definition->missionUID, definition->missionStage), definition);
        // The match has to exist before the session leads into the level, so the task is awaited
        // first.
        Await(World::StartTask([](std::shared_ptr<GameSession> begun) -> Task<> {
            EXPECT_EQ(co_await PVPManager::Instance()->StartAliasedPVPMatch(begun), Outcome::Done);
        }(session)));
        GameSessionController::SetNextSession(session);
        MenuController::TransitionToMode(MenuModes::inGame);
    }
    /// The second one is lost.
    void PlayRounds()
    {
        // Collects where the opponent has stood. At the end three different places are expected,
        // so none may come twice in three rounds.
        std::set<int> places;
        for (int round = 1; round <= 3; ++round) {
            SCOPED_TRACE(fmt::format("round {}", round));
            ASSERT_TRUE(AwaitRound(round));
            ASSERT_TRUE(GetPlayer() && GetOpponent());
            EXPECT_EQ(PlayerController::GetActivePlayers().size(), 1u);
            EXPECT_EQ(GetPlayer()->GetAIBrain()->NormalisedHealth(), 1);
            // The argument true includes inactive parts, so a part that is shown later has to be
            // in the right layer as well.
            for (const Collider* part : GetPlayer()->GetWeapon()->GetSceneObject().GetComponentsInChildren<Collider>(true))
                EXPECT_EQ(part->GetSceneObject().GetLayer(), GetPlayer()->GetWeapon()->GetSceneObject().GetLayer()) << part->GetName();
            EXPECT_GT(Distance(GetPlayer()->GetHeadPos(), GetOpponent()->OwnerChar()->GetHeadPos()), 30);
            places.insert(MatchLevel::Instance()->GetPlace(GetMatch()->OpponentKey()).value());
            // Compares the pitch of the real line of sight with the one that the aim claims, and
            // allows one degree between them.
            EXPECT_NEAR(Quaternion::LookRotation(GetPlayer()->GetAimRay()->direction).GetEuler().x, GetPlayer()->GetAimAngles().second, 1)
                << "He looks as his place has it, not to the floor.";
            // In the second round the player doesn't fire and waits until he has lost it. The plan
            // has to let the opponent hit him within ten seconds.
            if (round != 2)
                EXPECT_TRUE(ShootOpponent());
            else
                EXPECT_TRUE(Wait([] { return !GetMatch()->MatchPlayModeActive(); }, 10));
        }
        EXPECT_EQ(places.size(), 3u);
    }
};

TEST_F(MatchPlayTest, TenMatchesLeaveNothingBehind)
{
    // The list has one entry for each round. The 3 lets her win the second one, as PlayRounds()
    // expects, and the zeros leave the others to the player.
    BeginMatch(R"({"players": ["madeupAda"], "killsAfter": [0, 3, 0], "missesEvery": 1, "buffs": {"d": 2}})");
    std::vector<Count> counts;
    for (int match = 1; match <= 10; ++match) {
        SCOPED_TRACE(fmt::format("match {}", match));
        ASSERT_TRUE(EnterMatch());
        PlayRounds();
        ASSERT_EQ(Finish(0), "Victory");
        Run(1);
        counts.push_back(CountObjects());
        // The first two matches are compared with themselves, and the third to the tenth with the
        // second. For the fifth, min(4, 1) picks index 1.
        EXPECT_EQ(counts.back(), counts[std::min<std::size_t>(match - 1, 1)]); // The first one fills the pools.
    }
}

TEST_F(MatchPlayTest, TheLastKillCameraShowsWhoHasFallen)
{
    BeginMatch(R"({"players": ["madeupAda"], "killsAfter": [0]})");
    ASSERT_TRUE(EnterMatch());
    for (int round = 1; round <= 2; ++round) {
        SCOPED_TRACE(fmt::format("round {}", round));
        ASSERT_TRUE(AwaitRound(round));
        ExpectNoWeaponOnTheGround();
        GetOpponent()->OwnerChar()->DropWeapons({}); // By a shot that the server doesn't count.
        // His own game has him dead while the server still counts him as alive. The figure has to
        // stand up again within a second, and the weapon he dropped has to be gone.
        GetOpponent()->SetHealth(0);
        ASSERT_TRUE(Wait([] { return !GetOpponent()->IsDead(); }, 1));
        ExpectNoWeaponOnTheGround();
        ASSERT_TRUE(ShootOpponent());
    }
    ASSERT_TRUE(Wait([] { return GetOpponent()->IsDead(); }, 20));
    // Lets the film of the last shot run for a while, so that the checks fall into its middle.
    Pass(2.5f);
    EXPECT_TRUE(CameraManager::Instance()->CameraShowing(CameraManager::cameraProjectile));
    EXPECT_TRUE(GetOpponent()->IsDead()) << "Only his second figure is left.";
}

TEST_F(MatchPlayTest, ThePlayerIsSeenInFilms)
{
    BeginMatch(R"({"players": ["madeupAda"], "killsAfter": [1]})");
    // Asks whether the player's own body is drawn, which depends on whether he looks through its
    // eyes or is looked at.
    const auto isSeen = [] { return ReplicaManager::Instance()->ReplicaInterface(GetMatch()->MyKey())->Brain()->IsRendering(); };
    const auto isFilmed = [] { return GetMatch() && GetMatch()->IsInMode(PVPMatch::matchMode_missionIntro); };
    ASSERT_TRUE(EnterMatch() && AwaitRound(1));
    EXPECT_FALSE(isSeen()) << "His body would be before his eyes.";
    // The first round is lost without a shot of his, and the intro of the second one shows both
    // figures.
    ASSERT_TRUE(Wait(isFilmed, 30));
    EXPECT_TRUE(isSeen());
    ASSERT_TRUE(AwaitRound(2));
    EXPECT_FALSE(isSeen());

    ASSERT_TRUE(Wait([] { return GetMatch()->IsInMode(PVPMatch::matchMode_missionMatchEnd); }, 30));
    const auto isShotShown = [] { return CameraManager::Instance()->CameraShowing(CameraManager::cameraProjectile); };
    // Frames of 0.2 seconds are far longer than usual. The camera has to show the shot within 30
    // of them, which is six seconds.
    for (int frame = 0; frame < 30 && !isShotShown(); ++frame)
        World::Frame(0.2f); // On a slow device.
    EXPECT_TRUE(isShotShown());
    EXPECT_TRUE(isSeen());
}

TEST_F(MatchPlayTest, WhatTheOtherDeviceTellsIsNoCommand)
{
    BeginMatch(R"({"players": ["madeupAda"], "killsAfter": [0]})");
    ASSERT_TRUE(EnterMatch() && AwaitRound(1));
    MetaPvPProfile& other = ChangeOpponent();
    // The part with an unknown name and the two joined by a plus are left out of the result. The
    // head is kept, and a body is there although none was named.
    other.clientData->assetIDs = {"noSuchPart", "skPropCrown1+skPropCrown2", "squadRandall_Head"};
    EXPECT_EQ(GetSkinParts(other), (std::vector<std::string>{"squadMila_Body", "squadRandall_Head"}));
    auto& search = const_cast<MetaPvPSearch&>(*GetMatch()->PVPSearch());
    // Multiplying these two would overflow, so the number of places must not be worked out from
    // them. Two players still have to get two entries.
    search.numTeams = search.numMembers = std::numeric_limits<std::int32_t>::max();
    // Such an ID ends up in a text of commands separated by spaces, where the rest of it would act
    // as a command of its own. The checks below expect the plain weaponRifle instead, and no word
    // about health.
    other.clientData->weaponID = "weaponRifleR1 set:health=9999";
    other.clientData->weaponSkinID = other.clientData->bulletSkinID = "x set:health=9999";
    ScenarioData& scenario = *World::FindObject<ScenarioManager>()->GetLoadedScenarioData();
    const MatchPlaces places = ConditionForPVP(scenario, *GetMatch());
    EXPECT_EQ(places.size(), 2u);
    int numPoints = 0;
    for (const auto& point : scenario.playerMarkups)
        if (point->teamID == other.team) {
            ++numPoints;
            EXPECT_EQ(point->aiOverride.find("health"), std::string::npos) << point->aiOverride;
            EXPECT_TRUE(point->aiOverride.ends_with(" brain:weaponID=weaponRifle hit:fallForward=TRUE ")) << point->aiOverride;
        }
    // The places kept for the opponent have to be as many as the points of his team, so none is
    // lost or added.
    EXPECT_EQ(numPoints, std::ssize(places.at(GetMatch()->OpponentKey())));
}

TEST_F(MatchPlayTest, OnlySoManyTauntsWait)
{
    BeginMatch(R"({"players": ["madeupAda"], "killsAfter": [0]})");
    ASSERT_TRUE(EnterMatch() && AwaitRound(1));
    TauntManager& taunts = *TauntManager::Instance();
    const auto send = [&] {
        // The first taunt has an ID that doesn't appear in the expected list. The other nine
        // follow with times an hour apart, so most of them lie far in the future.
        std::vector<PVPTauntEvent> sent{{.id = 999, .idx = GetMatch()->PVPSearch()->MySeat(), .time = ServerClock::GetServerTime()}};
        for (int id = 0; id < 9; ++id)
            sent.push_back({.id = id, .idx = sent[0].idx, .time = sent[0].time + std::chrono::hours(id)});
        MetaPvPProfile& other = ChangeOpponent();
        other.clientData3 = PVPClientData3::Make();
        other.clientData3->sequence += 1000; // Each call has a higher one.
        other.clientData3->AddTaunts(sent);
        // The event is raised by hand, as if a reply of the server had brought the change.
        GetMatch()->lobbyChanged(*GetMatch());
    };
    std::vector<int> shown;
    // Returns false so that Wait() lasts its full time. A taunt is noted when it differs from the
    // last one, and not again in each frame.
    const auto watch = [&] {
        const TauntManager::DisplayTaunt* taunt = taunts.GetCurrent(GetMatch()->OpponentKey());
        if (taunt && (shown.empty() || shown.back() != taunt->definition->tauntID))
            shown.push_back(taunt->definition->tauntID);
        return false;
    };
    send();
    Wait(watch, 12);
    // Of the nine taunts the first six are shown in their order; 6, 7 and 8 are dropped. Neither
    // the unknown ID nor the late times hold them up.
    EXPECT_EQ(shown, (std::vector{0, 1, 2, 3, 4, 5}));
    shown.clear();
    taunts.SetMuted(true);
    send();
    Wait(watch, 2);
    EXPECT_TRUE(shown.empty());

    Press(KeyCode::Alpha2); // Keys work while the panel is closed.
    const TauntManager::DisplayTaunt* own = taunts.GetCurrent(GetMatch()->MyKey());
    // Keys count from 1 and taunts from 0, so key 2 shows taunt 1. It shows although the opponent
    // is still muted.
    EXPECT_TRUE(own && own->definition->tauntID == 1);
    Press(KeyCode::M);
    EXPECT_FALSE(taunts.IsMuted());
}

TEST_F(MatchPlayTest, ABotIsStillThisGamesOwnAfterAnError)
{
    const LogCapture log;
    BeginWithBot("yardStandard");
    ASSERT_TRUE(AwaitRound(1));
    const std::vector<std::string> bots = GetMatch()->GetBotUIDs();
    EXPECT_EQ(bots.size(), 1u);
    ExpectSight();
    ASSERT_TRUE(Interrupt());
    // If the IDs were lost or others in their place, the game would no longer know that it has to
    // play the bot itself.
    EXPECT_EQ(GetMatch()->GetBotUIDs(), bots);
    for (int round = 1; round <= 2; ++round) {
        ASSERT_TRUE(AwaitRound(round));
        EXPECT_TRUE(ShootOpponent());
    }
    // The match may already be gone when it is asked about, which counts as its end.
    EXPECT_TRUE(Wait([] { return !GetMatch() || GetMatch()->MatchWon(); }, 20));
}

TEST_F(MatchPlayTest, WhereOnlyTheHeadCountsNothingElseKills)
{
    const LogCapture log;
    BeginWithBot("isletHeadshot");
    ASSERT_TRUE(AwaitRound(1));
    ExpectSight();
    LookThroughScope();
    // Aims half a metre below the head for three seconds. None of these shots may count as a kill,
    // and the next line makes sure that he still stands.
    EXPECT_FALSE(ShootOpponent({0, -0.5f, 0}, 3));
    EXPECT_FALSE(GetOpponent()->IsDead());
    EXPECT_TRUE(ShootOpponent({0, 0.1f, 0})); // Below it's his neck.
}

TEST_F(MatchPlayTest, ArmourKeepsABulletOff)
{
    const LogCapture log;
    BeginWithBot("yardArmour");
    ASSERT_TRUE(AwaitRound(1));
    LookThroughScope();
    // The body is aimed at through the scope, so that what fails here is due to the armour and not
    // to scatter.
    EXPECT_FALSE(ShootOpponent({0, -0.4f, 0}, 3));
    EXPECT_TRUE(ShootOpponent({0, 0.1f, 0})) << "The head has none.";
}

TEST_F(MatchPlayTest, HeatLeadsToTheOpponentForAsLongAsTheRifleAllows)
{
    BeginMatch(R"({"players": ["madeupAda"], "killsAfter": [4, 0]})", "yardThermal");
    ASSERT_TRUE(EnterMatch());
    GameHUDManager& hud = *GameHUDManager::Instance();
    // The view counts as thermal if the main camera has an effect that is active and of that type.
    const auto showsHeat = [] {
        const auto* effect = PlayerController::GetMainCamera()->GetSceneObject().GetComponent<PostProcess>();
        return effect && effect->IsActiveAndEnabled() && effect->postProcessType == PostProcess::PostProcessType::Thermal;
    };
    ASSERT_TRUE(Wait([&] { return hud.IsHUDVisible() && hud.GetHUDThermalVisible(); }, 2));
    EXPECT_EQ(hud.GetThermalTime(), 5);
    Pass(1.5f);
    Press(KeyCode::T);
    EXPECT_TRUE(Wait(showsHeat, 1));

    ASSERT_TRUE(Wait([] { return !GetMatch()->MatchPlayModeActive(); }, 10)) << "He loses the round with it.";
    EXPECT_FALSE(showsHeat());
    // The rest of the five seconds is noted between the rounds. It has to be above 0 and below 5,
    // as some of it was used.
    const float left = hud.GetThermalTime();
    EXPECT_TRUE(left > 0 && left < 5) << left;
    ASSERT_TRUE(AwaitRound(2));
    Pass(2);
    EXPECT_FALSE(showsHeat());
    // The second round neither fills the time up again nor uses any of it while the view is off.
    EXPECT_EQ(hud.GetThermalTime(), left);
    const auto touch = [] { Touch(MenuMode_InGame::Get()->Elements().buttonThermal->GetSceneObject()); };
    touch();
    EXPECT_TRUE(Wait(showsHeat, 1));
    // Less than five seconds are left, so six are enough for the view to end by itself. After that
    // another touch must not bring it back.
    EXPECT_TRUE(Wait([&] { return !showsHeat(); }, 6));
    EXPECT_LE(hud.GetThermalTime(), 0);
    touch();
    EXPECT_FALSE(Wait(showsHeat, 1));

    ASSERT_TRUE(Interrupt());
    EXPECT_TRUE(Wait([&] { return hud.GetHUDThermalVisible(); }, 2));
}

TEST_F(MatchPlayTest, LessonsGoOnInAMatch)
{
    BeginWithBot("yardThermal");
    ASSERT_TRUE(AwaitRound(1));
    Pass(1);
    GameHUDManager& hud = *GameHUDManager::Instance();
    MessagerAction_Level& level = *World::FindObject<MessagerAction_Level>();
    Messager& script = Messager::Get(level.GetSceneObject());
    // Ties the commands to a message and sends it at once, then gives the script a moment to act.
    const auto run = [&](const char* message, const char* commands) {
        script.SetTriggerMessage(fmt::format("ON:{}->{}", message, commands), &level.GetSceneObject());
        script.MessageSend(message);
        Pass(0.2f);
    };
    TutorialManager::enableTutorial = true;
    script.SetTriggerMessage("NOTE:THERMAL NOTE:BOT1", nullptr);

    run("HIDE", "TUTORIAL:HIDE,THERMAL");
    EXPECT_FALSE(TutorialTarget::Find("thermal").element);
    run("TEACH", "TUTORIAL:SHOW,THERMAL|TUTORIAL:ONTHERMAL,true|TUTORIAL:ONBOT1,true");
    EXPECT_TRUE(TutorialTarget::Find("thermal").element);
    // Nothing may be noted before the key is pressed, or the next check could pass without it.
    EXPECT_EQ(NotingAction::Take(), "");
    Press(KeyCode::T);
    Pass(0.2f);
    EXPECT_EQ(NotingAction::Take(), "Receiver:THERMAL ");
    TutorialManager::Instance()->RegisterAliasedKeys("pvpBot=1");
    Pass(0.2f);
    EXPECT_EQ(NotingAction::Take(), "Receiver:BOT1 ");

    // What is said of the arrow shows with it, and only in the first round. Nothing is said between two rounds.
    const MenuOverlay_Tutorial& overlay = *MenuOverlay_Tutorial::GetInstance();
    const auto say = [](std::vector<std::string> targets) {
        LessonPrompts::Instance()->SetMissionPrompt(TutorialPrompt{.message = "Look.", .targets = std::move(targets)});
    };
    const auto isSaid = [&] { return overlay.IsMessageShown(); };
    const auto turnAway = [] { GetPlayer()->GetYawRotationObject()->SetLocalRotation(Quaternion::Euler(0, 70, 0)); };
    turnAway();
    say({"pvpDir"});
    EXPECT_TRUE(Wait(isSaid, 15));
    EXPECT_TRUE(Wait([&] { return !isSaid(); }, 2));
    // Ends the first round, so that what follows can be checked between two rounds and in the
    // second.
    GetMatch()->ReplicateShot(GetMatch()->MyKey(), GetMatch()->OpponentKey(), MetaPvPShotType::Kill, {.damage = 255});
    ASSERT_TRUE(Wait([] { return GetMatch()->IsInMode(PVPMatch::matchMode_missionWaitRoundEnd); }, 10));
    say({});
    // Stops at whichever comes first, the prompt or the play. The next line then shows that it was
    // the play, so nothing was said in between.
    Wait([&] { return isSaid() || GetMatch()->MatchPlayModeActive(); }, 30);
    EXPECT_TRUE(GetMatch()->MatchPlayModeActive());
    EXPECT_TRUE(Wait(isSaid, 2) && hud.IsHUDVisible());
    turnAway();
    say({"pvpDir"});
    Pass(0.2f);
    // The view is turned away as in the first round, where the same prompt appeared. In the second
    // it has to stay away for ten seconds.
    EXPECT_FALSE(Wait(isSaid, 10));
}

TEST_F(MatchPlayTest, NobodyStandsThereWithEmptyHands)
{
    BeginMatch(R"({"players": ["madeupAda"], "killsAfter": [0]})", "yardTrucks");
    Run(0.5f);
    Touch("Button: Action Right");
    // Without a pistol the button has to lead to a dialog. The wait for the server has to be over
    // too, so that its own window isn't taken for one.
    EXPECT_TRUE(AwaitThat([] { return UIRoot::IsModalActive() && !UIHelper::IsWaitingForServer(); }));
    EXPECT_FALSE(GetMatch());
}

/// New players have no pistol.
TEST_F(MatchPlayTest, InVehiclesHealthCounts)
{
    const LogCapture log;
    // The pistol is given before the match begins; without it the lobby wouldn't let him in.
    Give(R"({"fID": "weaponPistol"})");
    BeginMatch(R"({"players": ["madeupAda"], "killsAfter": [0]})", "yardTrucks");
    ASSERT_TRUE(EnterMatch() && AwaitRound(1));
    EXPECT_TRUE(Wait( // He stands on one that drives, and aims at the player.
        [] {
            const Transform& weapon = GetOpponent()->GetWeapon()->GetTransform();
            return AngleBetween(weapon.GetForward(), GetPlayer()->GetHeadPos() - weapon.GetPosition()) < 5;
        },
        5));
    // Neither of them walks, so a metre within the next second has to come from the vehicles.
    const Vector3 place = GetPlayer()->GetHeadPos(), opposite = GetOpponent()->OwnerChar()->GetHeadPos();
    Pass(1);
    EXPECT_GT(Distance(GetPlayer()->GetHeadPos(), place), 1);
    EXPECT_GT(Distance(GetOpponent()->OwnerChar()->GetHeadPos(), opposite), 1);
    const MatchHUD& hud = *MatchHUD::Get();
    const int mine = GetMatch()->PVPSearch()->MySeat();
    // The bars are ordered by seat and not by who is the player, so his own is found by MySeat()
    // and the other one by 1 - mine.
    const auto getBar = [&](int seat) { return hud.uiImagesPvPHealth[static_cast<std::size_t>(seat)]->GetFillAmount(); };
    const float health = GetPlayer()->GetAIBrain()->GetHealth();
    EXPECT_EQ(health, GetMatch()->MyProfile()->Health());
    Hurt({.data = PvPShotData{.damage = 200}.Pack(), .type = MetaPvPShotType::Hit});
    EXPECT_EQ(GetPlayer()->GetAIBrain()->GetHealth(), health - 200);
    Pass(0.1f);
    // The bar shows the share that is left: a full health of 1000, for example, would give (1000 -
    // 200) / 1000 = 0.8.
    EXPECT_NEAR(getBar(mine), (health - 200) / health, 0.01);
    EXPECT_EQ(getBar(1 - mine), 1);
    // Up to 20 tries of two seconds each, until a shot has hit. ShootOpponent() has to return
    // false, as a hit takes health here but doesn't kill.
    for (int i = 0; i < 20 && getBar(1 - mine) == 1; ++i) // There may be something between them.
        EXPECT_FALSE(ShootOpponent({}, 2));
    EXPECT_LT(getBar(1 - mine), 1);
    EXPECT_GT(getBar(1 - mine), 0.3);
    Pass(1);
    // Adds up the damage that the player's hits have reported, to compare it with what his game
    // took from the opponent's figure. The tolerance of 2 leaves room for rounding.
    int told = 0;
    for (const MetaPvPShot& shot : GetMatch()->PVPSearch()->shots)
        if (shot.shooterSeat == mine && shot.type == MetaPvPShotType::Hit)
            told += shot.GetData().damage;
    EXPECT_NEAR(told, GetMatch()->OpponentProfile1v1()->Health() - GetOpponent()->GetHealth(), 2) << "His own game takes off as much.";
    GetMatch()->ReplicateShot(GetMatch()->MyKey(), GetMatch()->OpponentKey(), MetaPvPShotType::Kill, {.damage = 255});
    EXPECT_TRUE(AwaitRound(2));
    // A new round gives both their full health back, in the figures as well as in the bars.
    EXPECT_EQ(GetPlayer()->GetAIBrain()->GetHealth(), health);
    EXPECT_EQ(getBar(1 - mine), 1);
    ASSERT_TRUE(Interrupt());
    EXPECT_TRUE(Wait([] { return MatchHUD::Get()->uiElementPvPHealth->GetIsVisibleInHierarchy(); }, 2));
}

TEST_F(MatchPlayTest, ThePlayerIsToldSoonThatTheOtherOneIsGone)
{
    BeginMatch(R"({"players": ["madeupAda"], "killsAfter": [0], "silentAfter": 12})");
    ASSERT_TRUE(EnterMatch() && AwaitRound(1));
    const UIElement& news = *MatchHUD::Get()->uiElementPvPNotify;
    EXPECT_FALSE(news.GetIsVisibleInHierarchy());
    // The notice has to come well before the match is decided, so the win is awaited separately
    // below.
    ASSERT_TRUE(Wait([&] { return news.GetIsVisibleInHierarchy(); }, 18));
    const std::string text = MatchHUD::Get()->uiTextBlockPvPNotify->GetText();
    EXPECT_TRUE(text.find("Ada") != text.npos && text.find("25") != text.npos) << text;
    EXPECT_TRUE(Wait([] { return GetMatch()->MatchWon(); }, 27));
}

TEST_F(MatchPlayTest, WhereTheOpponentIsTheHUDTells)
{
    BeginMatch(R"({"players": ["madeupAda"], "killsAfter": [0]})");
    ASSERT_TRUE(EnterMatch() && AwaitRound(1));
    const MatchHeat& heat = *MatchHUD::Get()->heat;
    using Side = MatchHeat::Side;
    // The turns add up: 70 degrees to the right leave the opponent on the left, and -140 more make
    // -70, which leaves him on the right.
    for (const auto& [turn, side] : {std::pair(70.f, Side::Left), {-140.f, Side::Right}}) {
        SCOPED_TRACE(turn);
        Transform* turned = GetPlayer()->GetYawRotationObject();
        turned->SetLocalRotation(turned->GetLocalRotation() * Quaternion::Euler(0, turn, 0));
        EXPECT_TRUE(Wait([&] { return heat.uiImagesDirection[static_cast<std::size_t>(side)]->GetVisibility() == Visible; }, 6));
    }

    // Who has missed him is marked on his side, also from behind.
    const auto equip = [] { // Each reply of the server takes it away.
        // Changes the game's own copy of the profile. It is used right before the checks that need
        // it, with no frame in between in which a reply could arrive.
        const_cast<MetaPvPProfile*>(GetMatch()->MyProfile())->clientData->buffs = {.missTagTime = 3, .laserGlowDistance = 2};
    };
    const Transform& eye = PlayerController::GetMainCamera()->GetTransform();
    const float middle = UIManager::GetAspectCorrectReferenceSize().width / 2;
    // Positions relative to the eye: x is the side and z is in front or behind. All four corners
    // are tried, since a point behind the viewer is easily mirrored to the wrong side.
    for (const Vector3 from : {Vector3{-20, 0, 30}, {20, 0, 30}, {-20, 0, -30}, {20, 0, -30}}) {
        SCOPED_TRACE(fmt::format("{} {}", from.x, from.z));
        EnemyHUDMissTag::Show(eye.GetPosition() + eye.GetRotation() * from, 0.5f);
        Pass(0.1f);
        const auto* tag = World::FindObject<EnemyHUDMissTag>();
        ASSERT_TRUE(tag);
        EXPECT_EQ(tag->uiRoot->GetTransform().GetLocalPosition().x < middle, from.x < 0);
        // The old mark has to be gone before the next one is made, or FindObject() could return it
        // in place of the new one.
        EXPECT_TRUE(Wait([] { return !World::FindObject<EnemyHUDMissTag>(); }, 1));
    }
    equip();
    Hurt({.type = MetaPvPShotType::Miss});
    EXPECT_TRUE(World::FindObject<EnemyHUDMissTag>());

    IPVPReplica& body = *ReplicaManager::Instance()->ReplicaInterface(GetMatch()->MyKey());
    const int other = GetMatch()->PVPSearch()->OpponentSeat();
    // The offset of 3 lies beyond the laserGlowDistance of 2 that was set above, so no beam
    // appears. The offset of 1 below is within it.
    body.OnDeserializeScopeOver(other, {3, 0, 0}, *GetMatch());
    EXPECT_FALSE(World::FindObject<PVPPerkLaser>()) << "It has passed too far away.";
    body.OnDeserializeScopeOver(other, {1, 0, 0}, *GetMatch());
    EXPECT_TRUE(World::FindObject<PVPPerkLaser>());
    EXPECT_TRUE(Wait([] { return !World::FindObject<PVPPerkLaser>(); }, 6));
}

TEST(MatchPlacesTest, EachPlaceComesOnceBeforeAnyComesAgain)
{
    const std::vector places{3, 4, 7, 9, 11};
    std::set<std::vector<int>> orders;
    // Goes through 50 seeds, as an order that is right for one seed might be wrong for another.
    for (std::uint64_t seed = 0; seed < 50; ++seed) {
        std::vector<int> order;
        for (int round = 1; round <= 10; ++round)
            order.push_back(GetPlaceOfRound(places, seed, round));
        EXPECT_EQ(std::set(order.begin(), order.begin() + 5).size(), 5u) << seed;
        // Rounds 6 to 10 repeat the order of rounds 1 to 5, so with five places round 6 has the
        // same one as round 1.
        EXPECT_TRUE(std::equal(order.begin(), order.begin() + 5, order.begin() + 5)) << seed;
        orders.insert(order);
    }
    // At least five different orders have to come out of the 50 seeds, so the seed has to have a
    // real effect.
    EXPECT_GT(orders.size(), 4u);
}

} // namespace

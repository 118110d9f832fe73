// MadeUpMission.h: a mission whose server and scenario do as the test says, and which notes what is asked of it.
#pragma once

#include "engine/World.h"
#include "flow/sessions/SessionMission.h"
#include "flow/sessions/SessionScenario.h"
#include "server/RequestHandle.h"
#include "server/ServerDataManager.h"

/// What all copies of the mission share.
struct MissionScript {
    // The fields down to scorecardPlace are what the mission answers when it is asked about
    // itself. A test may change them between two questions, as nothing is copied out of the script
    // beforehand.
    std::string type = "rifle";
    std::string level;
    bool isPVP = false;
    bool canPause = true;
    std::string storyFail;
    std::string minimumWeapon;
    // In an arena mission, place 0 counts as won and place 1 as lost.
    int scorecardPlace = 0;

    // Compared with the names of the requests: data, start, won, lost and scores. With "answered"
    // the mission throws an exception instead. Other steps can't be made to fail this way.
    std::string failingStep; ///< what ends in an error
    // Concerns the request "start" alone, which then ends as a graceful fail rather than as an
    // error.
    bool refusesStart = false;

    std::string steps; ///< in their order, each followed by ", "
    // Counted apart from the steps, since updates come with the frames and would make the string
    // depend on their number.
    int updates = 0;
};

class MadeUpScenario final : public SessionScenario, public std::enable_shared_from_this<MadeUpScenario>
{
public:
    MadeUpScenario(std::shared_ptr<MissionScript> script, bool startScenario) : script(std::move(script)), startScenario(startScenario) {}

    std::shared_ptr<RequestHandleOf<ScenarioLoadStatus>> RequestLoadScenarioData(std::uint32_t /*assetFlags*/) override
    {
        return Answer<RequestHandleOf<ScenarioLoadStatus>>(*script, "data");
    }
    void ConditionForPVE(const std::string& missionType, const std::string& variantKey) override
    {
        // Notes what it is given, so "rifle in coast" shows that the mission's type and region
        // have arrived here.
        script->steps += missionType + " in " + variantKey + ", ";
    }
    std::shared_ptr<ZubYieldInstructionOf<bool>> LoadScenarioAssets(std::uint32_t /*assetFlags*/, int /*maxAssetsPerEnemy*/,
                                                                    const std::string& /*variantKey*/) override
    {
        // Unlike the requests, it starts no task that answers later and can't be made to fail by
        // the script.
        script->steps += "assets, ";
        return std::make_shared<ZubYieldInstructionOf<bool>>("assets");
    }
    void ProcessEnableSets() override { script->steps += "sets, "; }
    // Tells what MakeScenario was given, so a session that loads first and begins later can be
    // told from one that starts at once.
    bool StartScenario() const override { return startScenario; }
    void WarmUpObjectPools(int maxAssetsPerEnemy, const std::string& /*variantKey*/) override
    {
        script->steps += fmt::format("pools of {}, ", maxAssetsPerEnemy);
    }
    Task<> UnloadScenarioAssets() override
    {
        script->steps += "unload, ";
        // Makes the function a coroutine, although it has nothing to wait for.
        co_return;
    }

    /// It arrives two frames later.
    template<class Handle>
    static std::shared_ptr<Handle> Answer(MissionScript& script, const std::string& step)
    {
        // Noted when the request is made, not when it is answered. The steps thus show the order
        // of asking, even if other steps come in before the answer.
        script.steps += step + ", ";
        const auto handle = std::make_shared<Handle>(step);
        // The lambda captures nothing and takes all it needs as parameters. A coroutine keeps
        // copies of its parameters, whereas captures would belong to the lambda, which is gone at
        // the end of this statement while the task still waits for its frames.
        World::StartTask([](std::shared_ptr<Handle> request, bool fails, bool refuses) -> Task<> {
            co_await NextFrame{};
            co_await NextFrame{};
            // The error has to be set before the handler runs, so that whoever reacts to the
            // answer can find its type. If a step both fails and is refused, the failure counts.
            if (fails || refuses)
                ServerDataManager::Instance()->SetServerError(fails ? ServerErrorType::MalformedData : ServerErrorType::GracefulFail, "");
            // A refusal is passed on as no failure here; just the server error tells it from a
            // success.
            request->ResponseHandler(fails);
            // Clears the error right after the answer, or it would be taken for that of the next
            // request.
            ServerDataManager::Instance()->ClearServerError();
        }(handle, step == script.failingStep, step == "start" && script.refusesStart));
        return handle;
    }

private:
    std::shared_ptr<MissionScript> script;
    bool startScenario;
};

class MadeUpMission final : public SessionMission
{
public:
    // The region shows up in the steps as "coast".
    explicit MadeUpMission(std::shared_ptr<MissionScript> script) : script(std::move(script)) { regionHash = "coast"; }

    // Keeps the script but none of the state that the mission has gathered, such as being marked
    // as started or ending.
    std::shared_ptr<SessionMission> BeginAnew() const override { return std::make_shared<MadeUpMission>(script); }
    std::shared_ptr<SessionScenario> MakeScenario(bool startScenario, bool /*mergeAssets*/) const override
    {
        // The scenario gets the same script, so its steps and those of the mission stand in one
        // string.
        return std::make_shared<MadeUpScenario>(script, startScenario);
    }
    std::string MissionLocation() const override { return script->level; }
    std::string MissionType() const override { return script->type; }
    bool IsPVP() const override { return script->isPVP; }
    bool CanPauseMissionType() const override { return script->canPause; }
    std::vector<std::string> ResolvedExtraContentPacks() const override { return {"bridge", "common"}; }
    std::string FlowAnalyticsKey() const override { return "MISSION_coast"; }

    std::shared_ptr<RequestHandle> RequestStartMission() override { return MadeUpScenario::Answer<RequestHandle>(*script, "start"); }
    void UpdateMission() override { ++script->updates; }
    std::shared_ptr<RequestHandle> RequestEndMission(bool win) override
    {
        // The result picks the step's name, so a script can let a lost mission fail and a won one
        // pass.
        return MadeUpScenario::Answer<RequestHandle>(*script, win ? "won" : "lost");
    }
    void OnEndMissionAnswered(bool /*win*/) override
    {
        // Noted before the fault, so the steps show that the answer had arrived.
        script->steps += "answered, ";
        if (script->failingStep == "answered")
            throw std::runtime_error("a fault");
    }
    std::shared_ptr<RequestHandle> RequestMissionEndScores() override { return MadeUpScenario::Answer<RequestHandle>(*script, "scores"); }
    void OnMissionCompleteFinished() override { script->steps += "finished, "; }

    std::string GetStoryFail() const override { return script->storyFail; }
    std::string MinimumWeaponType() const override { return script->minimumWeapon; }
    int UpdateMissionScorecard() override { return script->scorecardPlace; }

private:
    std::shared_ptr<MissionScript> script;
};

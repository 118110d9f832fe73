/*
 * Loads adverts through the ZubAdProvider that is registered and shows them. Initialize takes up
 * the provider, StartLoad keeps the placements and SetConsent the player's answer; whichever of
 * the last two comes later sets the loading going. Show waits in turn for the load, the beginning
 * and the end, and then loads the placement again.
 */
#include "platform/ZubAdManager.h"

#include <array>

#include "data/ZubPluginSettings.h"
#include "engine/Log.h"
#include "engine/platform/Device.h"

namespace
{

constexpr double patience = 10; ///< in seconds, until an advert must have begun

/// Whether the placement isn't being loaded any more.
Task<bool> AwaitLoad(std::shared_ptr<ZubAdProvider> provider, std::string placement)
{
    for (double waited = 0; waited < patience; waited += 0.1) {
        const ZubPlacementState state = provider->CheckPlacementState(placement);
        // NotAvailable counts as still on its way, like Waiting. NoFill and Disabled end the wait
        // early, and the check below then gives false.
        if (state != ZubPlacementState::Waiting && state != ZubPlacementState::NotAvailable)
            break;
        co_await RealSeconds{0.1};
    }
    co_return provider->CheckPlacementState(placement) == ZubPlacementState::Ready;
}

/// Ends an advert that still runs when nobody waits for it any more.
struct RunningAdvert {
    ResultHandle<Outcome> task;

    ~RunningAdvert() { task.Stop(); }
};

} // namespace

void ZubAdManager::Initialize(bool onRequest)
{
    loadsOnRequest = onRequest;
    provider = *ZubAdProvider::service;
    // Forgotten so that the states under the new network are logged afresh.
    loggedStates.clear();
    if (provider)
        provider->Initialize(ZubPluginSettings::Instance().vantorAdsAndroidGameID, loadsOnRequest);
    else
        Log::Info("ZubAdManager: there is no advert network");
}

void ZubAdManager::SetConsent(bool isGranted)
{
    // A no is an answer, too, and starts the loading as a yes does. Later answers only reach the
    // provider.
    const bool isFirst = !consent;
    consent = isGranted;
    if (provider)
        provider->SetConsent(isGranted);
    if (isFirst)
        loading = StartRoutine(LoadAll());
}

void ZubAdManager::SetDebug(bool isEnabled)
{
    if (provider)
        provider->SetDebug(isEnabled);
}

// ---- Loading

void ZubAdManager::StartLoad(std::vector<std::string> early, std::vector<std::string> late)
{
    earlyPlacements = std::move(early);
    latePlacements.clear();
    // With "a" early and "a", "b", "b" late, only one "b" is left here, so no placement is loaded
    // twice in a round.
    for (std::string& placement : late)
        if (std::ranges::count(earlyPlacements, placement) + std::ranges::count(latePlacements, placement) == 0)
            latePlacements.push_back(std::move(placement));
    if (!consent)
        return; // It begins with his answer.
    // Otherwise a routine still under way would go on with the former list.
    loading.Stop();
    loading = StartRoutine(LoadAll());
}

Task<> ZubAdManager::LoadAll()
{
    for (const std::string& placement : earlyPlacements)
        Load(placement);
    // Goes through a copy, because StartLoad can replace the list while this waits for the end of
    // a frame.
    for (const std::string& placement : std::vector<std::string>(latePlacements)) {
        co_await EndOfFrame{};
        Load(placement);
    }
}

void ZubAdManager::Load(const std::string& placement) const
{
    // Asks whether there is an answer, not whether it is yes.
    if (provider && loadsOnRequest && consent)
        provider->Load(placement);
}

ZubPlacementState ZubAdManager::GetPlacementState(const std::string& placement)
{
    if (!provider)
        return ZubPlacementState::Disabled;
    const ZubPlacementState state = provider->CheckPlacementState(placement);
    if (const ZubPlacementState* const logged = loggedStates.TryGet(placement); !logged || *logged != state) {
        // Indexed by the state's number, so the order must be that of ZubPlacementState.
        constexpr std::array names{"Ready", "NotAvailable", "Disabled", "Waiting", "NoFill"};
        Log::Info(fmt::format("ZubAdManager: {} is {} in {}", placement, names.at(static_cast<std::size_t>(state)), Device::GetCountry()));
        loggedStates[placement] = state;
    }
    return state;
}

// ---- Showing

Task<Outcome> ZubAdManager::Show(std::string placement, std::string player)
{
    // Its own share keeps the provider alive through the waits, even if Initialize puts another in
    // its place.
    const std::shared_ptr<ZubAdProvider> network = provider;
    if (!network || !consent)
        co_return Outcome::Failed;
    if (network->CheckPlacementState(placement) != ZubPlacementState::Ready) {
        Load(placement);
        if (!co_await AwaitLoad(network, placement)) {
            Log::Info(fmt::format("ZubAdManager: there is no advert for {}", placement));
            co_return Outcome::Failed;
        }
    }
    // Shared with the callback, which may outlast this coroutine.
    const auto hasBegun = std::make_shared<bool>(false);
    // The player is named to the network only if he has agreed; otherwise the text is empty.
    const RunningAdvert advert{
        World::StartTask(network->Show(placement, *consent ? std::move(player) : "", Bind([hasBegun] { *hasBegun = true; })))};
    // Limits only the time until the advert begins. Once it has, it may run as long as it likes,
    // and a task that ends before that ends the loop as well.
    for (double waited = 0; advert.task.IsRunning() && !*hasBegun; waited += 0.1) {
        if (waited >= patience) {
            Log::Error(fmt::format("ZubAdManager: the advert for {} didn't begin", placement));
            co_return Outcome::Failed;
        }
        co_await RealSeconds{0.1};
    }
    const Outcome outcome = co_await advert.task;
    if (outcome == Outcome::Failed)
        Log::Error(fmt::format("ZubAdManager: the advert for {} could not be shown", placement));
    Load(placement); // For the next time.
    co_return outcome;
}

#include "platform/ZubAdManager.described.h"

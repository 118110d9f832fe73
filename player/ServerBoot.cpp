/*
 * Runs the boot as a chain of awaited steps, in which true means failure and ends the chain.
 * BootServer wraps it: it sets logInStatus before and after, and turns an exception into a failed
 * boot. OpenSession asks for the server's status and the file hashes, has LoadGroups bring the
 * data files, logs in, then requests the profile and, for a player in a cartel, the member's data.
 */
#include "player/ServerBoot.h"

#include "core/Utils.h"
#include "data/DataFileManager.h"
#include "engine/Log.h"
#include "player/CartelRequests.h"
#include "player/LoginHandler.h"
#include "player/ProfileManager.h"
#include "server/ServerDataManager.h"
#include "server/ServerFileList.h"

using Zub::Utils::DebugTimeSpan;

namespace
{

/// The log tells how long it took, unless it failed.
Task<bool> AwaitStep(std::string name, std::shared_ptr<IDataFileRequest> request)
{
    DebugTimeSpan time("[SDATA] " + name);
    co_await request;
    const bool hasFailed = request->AckResponse();
    if (hasFailed)
        time.LogText(); // In place of the line in the log.
    co_return hasFailed;
}

} // namespace

Task<bool> ServerBoot::BootServer(Options options)
{
    ProfileManager::Instance()->logInStatus = ProfileManager::LogInStatus::InProgress;
    // True from the start: an exception in OpenSession skips the assignment below, and the boot
    // must still end as Failed.
    bool hasFailed = true;
    try {
        hasFailed = co_await OpenSession(std::move(options));
    } catch (const std::exception& problem) {
        ServerDataManager::Instance()->SetServerError(ServerErrorType::MalformedData, problem.what());
        // An exception leaves no request to acknowledge, so this one is made for it and takes the
        // same way through ResponseHandler and AckResponse as a failed login.
        RequestHandle request("Boot");
        request.ResponseHandler(true);
        request.AckResponse();
    }
    ProfileManager::Instance()->logInStatus = hasFailed ? ProfileManager::LogInStatus::Failed : ProfileManager::LogInStatus::Ended;
    co_return hasFailed;
}

Task<bool> ServerBoot::OpenSession(Options options)
{
    // The hashes are requested only if the status came through, since || stops at the first
    // failure.
    if (co_await AwaitStep("RequestServerStatus", RequestServerStatus()) ||
        co_await AwaitStep("DataFileHashes", ServerFileList::RequestRawDataFileHashes()))
        co_return true;
    if (co_await LoadGroups(options))
        co_return true;
    {
        DebugTimeSpan time("[SDATA] LogIn");
        // Login gives a plain result instead of a request, so AwaitStep doesn't fit. The handle
        // takes the result, where true is a failure, and acknowledges it.
        RequestHandle login("LogIn");
        login.ResponseHandler(co_await LoginHandler::Get().Login());
        if (login.AckResponse()) {
            time.LogText();
            co_return true;
        }
    }
    const bool rejoinPvP = options.canRejoinPvP && options.canRejoinPvP();
    const auto profile = RequestProfile2(rejoinPvP);
    if (co_await AwaitStep("Request Profile", profile))
        co_return true;
    CheckAccepted(*profile);
    // For a player without a cartel the boot ends here, and that counts as success.
    if (!ProfileManager::Instance()->GetProfile().cartelUID.Valid())
        co_return false;
    const auto member = RequestCartelMemberUpdate();
    const bool hasFailed = co_await AwaitStep("Request Cartel Member Update", member);
    *bootCartelMember = member->returnParam;
    co_return hasFailed;
}

/// One after the other, as each may need what those before have brought. The first one knows the player's languages, and so which files all
/// others have: at a first start these come together.
Task<bool> ServerBoot::LoadGroups(Options options)
{
    const std::vector<std::string> groups = ProfileManager::Instance()->bootFileGroups;
    std::vector<std::unique_ptr<IDataFileProvider>> providers;
    for (std::size_t i = 0; i < groups.size(); ++i) {
        // With groups A, B, C and D, A is finalised alone. Then the files of B, C and D are listed
        // and fetched together with laterFiles, before B is finalised.
        if (i == 1) {
            std::vector<std::string> files = options.laterFiles ? options.laterFiles() : std::vector<std::string>();
            for (std::size_t next = i; next < groups.size(); ++next)
                std::ranges::move(providers.emplace_back(ResolveDataFileProvider(groups[next]))->GetFilenames(), std::back_inserter(files));
            co_await ServerFileList::FetchMissing(std::move(files));
        }
        // The list of providers starts with the second group, so groups[1] takes providers[0] and
        // groups[3] takes providers[2]. Each is moved out, as its turn comes once.
        const auto provider = i == 0 ? ResolveDataFileProvider(groups[i]) : std::move(providers[i - 1]);
        const bool hasFailed = co_await AwaitStep("LoadGameSpecificBootFiles " + groups[i], provider->Finalize());
        if (options.groupLoaded)
            options.groupLoaded(groups[i]);
        if (hasFailed)
            co_return true;
    }
    co_return false;
}

std::unique_ptr<IDataFileProvider> ServerBoot::ResolveDataFileProvider(std::string_view group)
{
    auto provider = DataFileManager::Instance()->CreateDataFileProvider(group);
    requestFiles(group, *provider);
    return provider;
}

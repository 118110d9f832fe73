// ContentApplySession.h: how all parts of the game get the content packs that they need.
//
//     const auto session = ContentApplySession::OpenContentApplySession(version, {"common", "island"});
//     if (session && !session->PacksToUpdate().empty()) {
//         co_await session->EnumeratePackSizes(); // And perhaps the player is asked.
//         if (!session->Error())
//             co_await session->UpdatePatches(progress);
//     }
//     if (session && !session->Error())
//         session->BindContent(packs, false);
#pragma once

#include "content/ApplySession.h"

class IProgress;
class RequestHandle;

/// What is told of downloads to those who count them.
struct PatchReport {
    std::string state;    ///< "begin2", "end2" or "error2"
    std::string message;  ///< the packs, joined by "+", and perhaps an error
    bool isWhole = false; ///< at least one was downloaded as a whole
    float seconds = 0;    ///< which it took
};

/// Knows from the server's constants and the settings of this build where the patches are, and which.
class ContentApplySession final : public ApplySession
{
public:
    /// Whether this build patches its content at all.
    static inline Global<bool> patchContent = false;
    static inline Global<Event<void(const PatchReport& report)>> patchReported;

    /// Null if it doesn't. The first argument is the version of the program. Throws std::invalid_argument if the constants make no sense.
    static std::shared_ptr<ContentApplySession> OpenContentApplySession(const std::string& appID, const std::vector<std::string>& packIDs);
    using ApplySession::ApplySession;

    bool ContentPackDeployed(const std::string& packID) const;
    /// Those of the packs that aren't there, and then those that are too old.
    std::vector<std::string> ContentPacksToUpdate(const std::vector<std::string>& content) const;
    bool ContentPacksValid(const std::vector<std::string>& packs) const { return ContentPacksToUpdate(packs).empty(); }

    /// Patches the packs that need it, once EnumeratePackSizes has run. The progress, which may be missing, is that of the context "DLC".
    Task<> UpdatePatches(std::shared_ptr<IProgress> progress);
    /// From now on the game's assets are those of these packs: name all that it is to have, as far as they are there and new enough.
    void BindContent(const std::vector<std::string>& packIDs, bool local) const;
    /// The same beside all that were ever bound. Those that are bound now stay even if they are old, as others use them.
    void BindContentBesides(const std::vector<std::string>& packIDs) const;
    /// As BindContentBesides, unless the game's assets have all of them now. A boot leaves out those that aren't among AllContentPacks.
    void BindMissingContent(const std::vector<std::string>& packIDs) const;
    /// Fetches the list of all assets and their packs. It belongs to the pack "cadr", which must be in this session.
    std::shared_ptr<RequestHandle> BindContentAddresses();

private:
    bool RequiresUpdate(const std::string& packID) const;
    Task<> LoadAddresses(std::shared_ptr<RequestHandle> handle) const;
};

// RemoteContentManager.h: pictures that the game gets from the content server when it needs them.
//
//     remote.RegisterRemoteAsset(id, address);
//     remote.LoadRemoteTexture(id, Bind(this, [id](Offer& self, bool errorOccurred) { ... GetRemoteTexture(id) ... }));
//     ...
//     remote.ReleaseRemoteTexture(id, false); // Once for each load, also for those that failed.
#pragma once

#include "core/Singletons.h"
#include "engine/Map.h"

class Texture2D;

/// All who load from one address share the texture. Beside the pictures the server has lists of their hashes, one for each context, which
/// the constant contentContexts names; a copy on the device counts as long as its hash is the same.
class RemoteContentManager final : public MonoSingletonAuto<RemoteContentManager>
{
    REFLECTED_OBJECT(RemoteContentManager)

public:
    using LoadCallback = Callback<void(bool errorOccurred)>;
    using ContentHashes = std::unordered_map<std::int32_t, std::string>; ///< by the hash of the path in lower case

    /// The first address that an id gets stays.
    void RegisterRemoteAsset(const std::string& id, const std::string& url);
    bool HasRemoteAsset(const std::string& id) const { return remoteContentMap.contains(id); }
    const std::string& GetAddress(const std::string& id) const { return remoteContentMap.at(id); }
    /// The callback is called within the call if the texture is there, or if the id is unknown.
    void LoadRemoteTexture(const std::string& id, LoadCallback callback);
    /// Null if there is none, or no longer.
    Texture2D* GetRemoteTexture(const std::string& id) const;
    /// What nobody uses any more is kept for as long as the server's constants say. It goes at once if that is asked for.
    void ReleaseRemoteTexture(const std::string& id, bool immediate);
    /// Those who wait for the id are told of an error, or only the one with that callback. The download ends if nobody else waits for it.
    void CancelDownload(const std::string& id, const LoadCallback& callback = {});
    /// Lets go of all that nobody uses.
    void Flush();

    /// Pairs of a key in hexadecimal digits and a hash. Throws std::runtime_error if it's something else.
    static ContentHashes BuildContentHashMap(std::string_view json);
    /// The hashes of the address's context, which are fetched once. Null if it has none, or if they can't be had now.
    Task<std::shared_ptr<const ContentHashes>> LoadContentHashes(std::string url);
    /// A picture as the device keeps it, by the list of hashes in its folder or the nearest one above. Nothing, with an error in the log,
    /// if none has it.
    static std::optional<std::string> ConditionContentFile(std::string_view bytes, const std::string& filename);

    void WhenCreated() override;
    void WhenDestroyed() override;
    void EachFrame() override;

private:
    struct Waiting {
        std::string id;
        LoadCallback callback;
        bool isCancelled = false;
    };
    struct RemoteContentReference {
        Ref<Texture2D> content;
        int count = 0;
        float releaseTimeout = 0; ///< game time in seconds that it's kept when nobody uses it; 0 for ever
        std::vector<Waiting> waiting;
        bool isLoading = false;
    };

    RemoteContentReference* FindReference(const std::string& id);
    Task<> Load(std::string url);
    Task<Ref<Texture2D>> LoadTexture(std::string url);
    Task<std::optional<std::string>> Download(std::string url);
    /// Tells those who have cancelled. True if nobody waits any more.
    bool EndCancelled(const std::string& url);
    static void Tell(const std::vector<Waiting>& waiting, bool errorOccurred);
    static Task<std::shared_ptr<const ContentHashes>> RequestHashes(std::string address);
    void ReleaseUnused(float seconds);
    void WhenSkinReleased(const std::string& id) { ReleaseRemoteTexture(id, false); }

    std::unordered_map<std::string, std::string> remoteContentMap;                                     ///< addresses by id
    Map<std::string, RemoteContentReference> remoteTextureMap;                                         ///< by address
    std::unordered_map<std::string, ResultHandle<std::shared_ptr<const ContentHashes>>> contentHashes; ///< by context
};

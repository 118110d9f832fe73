/*
 * Loads pictures from the server, shares them between users and frees them when unused. Ids lead
 * to addresses, and each address has one reference with its texture, use count and waiting
 * callbacks. LoadRemoteTexture counts a use and starts Load, which gets the list of hashes, tries
 * the local cache under the picture's hash, and downloads if that fails. Ids have to be registered
 * first, and each counted use needs a ReleaseRemoteTexture. EachFrame runs down the timeouts of
 * unused textures.
 */
#include "content/RemoteContentManager.h"

#include "core/Hashes.h"
#include "core/StringHelper.h"
#include "data/LocalStorageManager.h"
#include "data/ZubJson.h"
#include "engine/Files.h"
#include "engine/InBackground.h"
#include "engine/NumberText.h"
#include "engine/Time.h"
#include "engine/graphics/Image.h"
#include "engine/graphics/Texture.h"
#include "engine/web/WebRequest.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/root/UIManager.h"

namespace
{

// Above 0 on purpose, as ReleaseUnused passes over timeouts of 0.
constexpr float immediately = 0.000001f; ///< seconds

/// A part of the server's addresses, and where the hashes of what lies below it are.
struct Context {
    std::string id;
    std::string fragment;
    std::size_t place; ///< of the last occurrence in the address
};

// The first entry that matches wins. With "/news/:/News/" and "host/News/a.png", place is 4:
// LoadTexture looks up "news/a.png" and the hashes come from "host/News/Hashes.JSON". Ids must be
// lower case to match, and lowering must keep the length, as place is also used on the original
// address.
std::optional<Context> FindContext(const std::string& url)
{
    const std::string address = StringHelper::ToLower(url);
    for (const std::string& entry : MetaConstsManager::metaConsts->contentContexts) {
        const std::size_t colon = entry.find(':');
        const std::string id = entry.substr(0, colon);
        if (const std::size_t place = address.rfind(id); !id.empty() && colon != entry.npos && place != address.npos)
            return Context{id, entry.substr(colon + 1), place};
    }
    return std::nullopt;
}

std::string DescribeError(const WebRequest& request)
{
    return fmt::format("WWW ERROR : {} [URL:{}] rc:{}", request.GetError(), request.GetAddress(), request.GetResponseCode());
}

Task<Ref<Texture2D>> MakeTexture(std::string file)
{
    const Image image = co_await InBackground([file = std::move(file)] { return Image::Decode(file); });
    auto& texture = World::CreateAsset<Texture2D>(image);
    texture.SetWrap(Texture::Wrap::Clamp);
    co_return &texture;
}

} // namespace

void RemoteContentManager::WhenCreated()
{
    UIManager::remoteTextureReleased->Add(Bind<&RemoteContentManager::WhenSkinReleased>(this));
}

void RemoteContentManager::WhenDestroyed()
{
    // Has to bind the same method and object as WhenCreated, or the event would keep calling a
    // destroyed manager.
    UIManager::remoteTextureReleased->Remove(Bind<&RemoteContentManager::WhenSkinReleased>(this));
}

void RemoteContentManager::EachFrame()
{
    ReleaseUnused(Time::delta);
}

// The first address of an id stays. Two ids with one address share its reference, and so its
// texture and count.
void RemoteContentManager::RegisterRemoteAsset(const std::string& id, const std::string& url)
{
    if (remoteContentMap.emplace(id, url).second)
        remoteTextureMap.try_emplace(url);
}

RemoteContentManager::RemoteContentReference* RemoteContentManager::FindReference(const std::string& id)
{
    const auto address = remoteContentMap.find(id);
    return address == remoteContentMap.end() ? nullptr : remoteTextureMap.TryGet(address->second);
}

Texture2D* RemoteContentManager::GetRemoteTexture(const std::string& id) const
{
    const auto* reference = const_cast<RemoteContentManager*>(this)->FindReference(id);
    return reference ? reference->content.Get() : nullptr;
}

// The callback gets true on failure, and may run before this returns. A known id is counted even
// if its load fails or is cancelled later, so it must still be released. Each request also starts
// the timeout afresh.
void RemoteContentManager::LoadRemoteTexture(const std::string& id, LoadCallback callback)
{
    RemoteContentReference* reference = FindReference(id);
    if (!reference) {
        callback(true);
        return;
    }
    reference->releaseTimeout = MetaConstsManager::metaConsts->dynamicOfferRemoteContentCacheTimeout;
    ++reference->count;
    if (reference->content) {
        callback(false);
        return;
    }
    // Queued before Load starts, because Download aborts when it finds nobody waiting. Later
    // callers join the queue, and isLoading keeps them from starting a second load.
    reference->waiting.push_back({id, std::move(callback)});
    if (!std::exchange(reference->isLoading, true))
        StartRoutine(Load(remoteContentMap.at(id)));
}

Task<> RemoteContentManager::Load(std::string url)
{
    Ref<Texture2D> texture;
    try {
        texture = co_await LoadTexture(url);
    } catch (const std::exception&) {
        Log::Exception(url);
    }
    // Those cancelled since the last check are told of an error, even if the texture did arrive.
    EndCancelled(url);
    RemoteContentReference& reference = remoteTextureMap.at(url);
    reference.isLoading = false;
    reference.content = texture;
    // The state is final and the queue emptied before anyone is told, since a callback may load or
    // release the same picture.
    const std::vector<Waiting> waiting = std::exchange(reference.waiting, {});
    if (texture && !waiting.empty())
        texture->SetName(waiting.front().id);
    Tell(waiting, !texture);
}

// Returns null or throws on failure; Load treats both alike.
Task<Ref<Texture2D>> RemoteContentManager::LoadTexture(std::string url)
{
    const std::shared_ptr<const ContentHashes> hashes = co_await LoadContentHashes(url);
    const std::optional<Context> context = FindContext(url);
    if (!hashes || !context)
        co_return nullptr;
    // Drops the first character of the context's id, such as its slash, since the keys are hashes
    // of paths without it.
    const std::string path = StringHelper::ToLower(url).substr(context->place + 1);
    const std::int32_t key = StringHelper::GetHashCode(path);
    const auto hash = hashes->find(key);
    if (hash == hashes->end()) {
        Log::Error(fmt::format("[RC] Failed to find hash for {} {:08x} {}", path, static_cast<std::uint32_t>(key), url));
        co_return nullptr;
    }
    const std::string imageHash = hash->second;
    if (const auto copy = LocalStorageManager::Instance()->ReadCacheFile(url, imageHash).first) {
        try {
            // Awaited inside the try, so that a copy that can't be decoded leads on to the
            // download.
            co_return co_await MakeTexture(*copy);
        } catch (const std::exception&) {
            Log::Exception(url); // It may be damaged only here.
        }
    }
    const std::optional<std::string> file = co_await Download(url);
    if (!file)
        co_return nullptr;
    // Decoded before it is stored, so a file that makes this throw never reaches the cache.
    const Ref<Texture2D> texture = co_await MakeTexture(*file);
    LocalStorageManager::Instance()->WriteCacheFile(url, imageHash, *file); // If that fails, the next run downloads it again.
    co_return texture;
}

Task<std::optional<std::string>> RemoteContentManager::Download(std::string url)
{
    WebRequest request(url);
    request.Send();
    while (!request.IsDone()) {
        // Checked in each frame, so one user's cancelling stops the download only when no other
        // waits. After Abort no frame is awaited: the loop relies on the request being done at
        // once.
        if (EndCancelled(url))
            request.Abort();
        else
            co_await NextFrame{};
    }
    if (request.IsNetworkError() || request.IsHttpError()) {
        Log::Error(DescribeError(request));
        co_return std::nullopt;
    }
    co_return request.GetBody();
}

// Only marks the entries; EndCancelled tells their callbacks later. Without a callback, all
// entries of the id are meant, while other ids of the same address go on waiting. The use count
// stays as it is.
void RemoteContentManager::CancelDownload(const std::string& id, const LoadCallback& callback)
{
    if (RemoteContentReference* reference = FindReference(id))
        for (Waiting& each : reference->waiting)
            each.isCancelled |= each.id == id && (!callback || each.callback == callback);
}

// Tells the cancelled and returns whether nobody else waits. If B of A, B and C is cancelled, B
// hears of an error, A and C stay in order, and the result is false.
bool RemoteContentManager::EndCancelled(const std::string& url)
{
    std::vector<Waiting>& waiting = remoteTextureMap.at(url).waiting;
    const auto cancelled = std::stable_partition(waiting.begin(), waiting.end(), [](const Waiting& each) { return !each.isCancelled; });
    // Copied and erased before the calls, as a callback may add to the queue and move its
    // elements.
    const std::vector<Waiting> told(cancelled, waiting.end());
    waiting.erase(cancelled, waiting.end());
    const bool isOver = waiting.empty();
    Tell(told, true);
    return isOver;
}

void RemoteContentManager::Tell(const std::vector<Waiting>& waiting, bool errorOccurred)
{
    for (const Waiting& each : waiting) {
        // Caught one by one, so that a callback that throws doesn't keep the others from hearing.
        try {
            each.callback(errorOccurred);
        } catch (const std::exception&) {
            Log::Exception(each.id);
        }
    }
}

void RemoteContentManager::ReleaseRemoteTexture(const std::string& id, bool immediate)
{
    RemoteContentReference* reference = FindReference(id);
    if (!reference)
        return;
    // Stops at 0, so a release too many can't eat up a later use. Unless it is immediate, the
    // texture stays for the rest of its timeout and can be used again without loading.
    reference->count = std::max(0, reference->count - 1);
    if (immediate && reference->count == 0) {
        reference->releaseTimeout = immediately;
        ReleaseUnused(Time::delta);
    }
}

// Textures in use stay. An unused one that is still loading has no content yet, and goes soon
// after it arrives.
void RemoteContentManager::Flush()
{
    for (auto& [url, reference] : remoteTextureMap)
        if (reference.count == 0)
            reference.releaseTimeout = immediately;
    ReleaseUnused(Time::delta);
}

// A timeout of 30 seconds lasts 60 passes of 0.5. One that was 0 from the start never runs out
// here, so its texture stays until Flush or an immediate release.
void RemoteContentManager::ReleaseUnused(float seconds)
{
    for (auto& [url, reference] : remoteTextureMap) {
        if (reference.count > 0 || !reference.content || reference.releaseTimeout <= 0)
            continue;
        reference.releaseTimeout = std::max(0.f, reference.releaseTimeout - seconds);
        // Content is emptied along with it, so nobody is handed the destroyed texture and the next
        // request loads anew.
        if (reference.releaseTimeout == 0)
            World::Destroy(std::exchange(reference.content, nullptr));
    }
}

// The list is flat: key, hash, key, hash. If a key comes twice, the later hash wins.
RemoteContentManager::ContentHashes RemoteContentManager::BuildContentHashMap(std::string_view json)
{
    const auto texts = ZubJson::ToObject<std::vector<std::string>>(json, ZubJson::JsonLib::MapperJson);
    if (texts.size() % 2 != 0)
        throw std::runtime_error("A list of hashes ends within a pair.");
    ContentHashes hashes;
    for (std::size_t i = 0; i < texts.size(); i += 2) {
        constexpr const char* space = " \t\r\n";
        // For " 1F\n" first is 1 and the last other character is at 2, which leaves the 2
        // characters "1F". In a blank text, npos is cut to the size, as substr would throw beyond
        // it.
        const std::size_t first = std::min(texts[i].find_first_not_of(space), texts[i].size());
        const auto key = FromHexText(texts[i].substr(first, texts[i].find_last_not_of(space) + 1 - first));
        if (!key)
            throw std::runtime_error(fmt::format("\"{}\" is no key of a hash.", texts[i]));
        // Signed, to match what GetHashCode gives.
        hashes[static_cast<std::int32_t>(*key)] = texts[i + 1];
    }
    return hashes;
}

// Keeps one request for each context, which callers share while it runs and after it succeeds. The
// id alone is the key, so all addresses of a context are taken to have their hashes in the same
// place.
Task<std::shared_ptr<const RemoteContentManager::ContentHashes>> RemoteContentManager::LoadContentHashes(std::string url)
{
    const std::optional<Context> context = FindContext(url);
    if (!context)
        co_return nullptr;
    auto& request = contentHashes[context->id];
    const auto* known = request.GetResult();
    // A finished request without hashes has failed, and is made again for the next caller.
    if (!request.IsRunning() && (!known || !*known))
        request = StartRoutine(RequestHashes(fmt::format("{}{}Hashes.JSON", url.substr(0, context->place), context->fragment)));
    co_return co_await ResultHandle(request);
}

Task<std::shared_ptr<const RemoteContentManager::ContentHashes>> RemoteContentManager::RequestHashes(std::string address)
{
    const auto request = std::make_shared<WebRequest>(address);
    request->Send();
    co_await request;
    if (request->IsNetworkError() || request->IsHttpError()) {
        Log::Error("[RC] " + DescribeError(*request));
        // Null in place of an exception marks the failure, which LoadContentHashes checks for.
        co_return nullptr;
    }
    try {
        co_return std::make_shared<const ContentHashes>(BuildContentHashMap(request->GetBody()));
    } catch (const std::exception&) {
        Log::Exception(address);
        co_return nullptr;
    }
}

// Puts the file's hash in front of its bytes. It searches the file's folder and then each one
// above for lists of hashes, and the first match wins. A list that can't be parsed ends the search
// with nullopt.
std::optional<std::string> RemoteContentManager::ConditionContentFile(std::string_view bytes, const std::string& filename)
{
    try {
        std::string name = filename;
        std::ranges::replace(name, '\\', '/');
        std::vector<std::int32_t> keys; // Of the last part of the path, of the last two, and so on.
        // For "a/b/c.png" the keys are those of "c.png", "b/c.png" and, added below, the whole
        // name, since it isn't known at which folder the paths in a list begin. Stopping at slash
        // 0 keeps slash - 1 from wrapping.
        for (std::size_t slash = name.rfind('/'); slash != name.npos && slash > 0; slash = name.rfind('/', slash - 1))
            keys.push_back(StringHelper::GetHashCode(StringHelper::ToLower(std::string_view(name).substr(slash + 1))));
        keys.push_back(StringHelper::GetHashCode(StringHelper::ToLower(name)));

        for (auto folder = std::filesystem::path(name).parent_path(); std::filesystem::is_directory(folder);
             folder = folder.parent_path()) {
            for (const auto& entry : std::filesystem::directory_iterator(folder)) {
                if (StringHelper::ToLower(entry.path().string()).find("hashes.json") == std::string::npos || !entry.is_regular_file())
                    continue;
                const ContentHashes hashes = BuildContentHashMap(Files::Read(entry.path()).value_or(""));
                for (const std::int32_t key : keys)
                    if (const auto found = hashes.find(key); found != hashes.end())
                        return found->second + std::string(bytes);
            }
            // The topmost folder is its own parent, and the loop would never end there.
            if (folder == folder.parent_path())
                break;
        }
    } catch (const std::exception&) {
        Log::Exception(filename);
    }
    Log::Error("Failed to condition data for file " + filename);
    return std::nullopt;
}

#include "content/RemoteContentManager.described.h"

#include "frontend/store/offers/OfferLayouts.h"

#include "content/PictureAddress.h"
#include "content/RemoteContentManager.h"
#include "core/StringHelper.h"
#include "engine/Map.h"
#include "engine/SceneObject.h"
#include "engine/World.h"
#include "engine/graphics/Texture.h"
#include "sceneio/layouts/XSceneDeserializer.h"
#include "ui/framework/root/UIManager.h"
#include "ui/framework/root/UIRoot.h"

namespace
{

Global<Map<std::string, Ref<SceneObject>>> keptLayouts; ///< by GetKey, outside every scene
Global<int> clearCount = 0;                             ///< how often these were given back

std::string GetKey(std::string_view layout, std::string_view skin)
{
    return fmt::format("{}:{}", layout, skin);
}

class LayoutHolder
{
public:
    LayoutHolder() : object(&SceneObject::Create("Layout")) { object->SetActive(false); }
    ~LayoutHolder() { World::DestroyImmediate(object); }
    LayoutHolder(const LayoutHolder&) = delete;
    LayoutHolder& operator=(const LayoutHolder&) = delete;

    SceneObject& operator*() const { return *object; }

private:
    const Ref<SceneObject> object;
};

Task<Ref<SceneObject>> Load(std::string layout, std::string skin)
{
    const LayoutHolder holder;
    const int begun = clearCount;
    auto& deserializer = (*holder).AddComponent<SceneDeserializer>();
    deserializer.SetLayoutID(layout);
    deserializer.SetOverrideSkin(skin);
    const Ref<SceneObject> loaded = co_await deserializer.Deserialize(std::make_shared<XSceneDeserializer>());
    if (begun != clearCount)
        SceneDeserializer::DestroyCachedLayout(); // Who has left the shop meanwhile wants none to be kept.
    else if (const std::string key = GetKey(layout, skin); !keptLayouts->TryGet(key))
        (*keptLayouts)[key] = &World::CopyTemplate(*loaded);
    loaded->GetTransform().SetParent(nullptr, false);
    co_return loaded;
}

/// Outside every scene until somebody takes it.
Task<Ref<SceneObject>> Copy(Ref<SceneObject> original)
{
    const Ref<SceneObject> copy = &World::CopyTemplate(*original);
    const Ref<UIRoot> root = copy->GetComponentInChildren<UIRoot>(true);
    if (root->GetSkin().empty())
        co_return copy;
    try {
        co_await std::make_shared<XSceneDeserializer>()->LoadSkin(root);
    } catch (...) {
        World::DestroyImmediate(copy);
        throw;
    }
    co_return copy;
}

// ---- The pictures of skins

/// They lie in the folder that the skin names, and in twice the size for HD.
std::string GetPath(const UISkin& skin, std::string picture)
{
    constexpr std::string_view prefix = "server/data/res/"; // The folder as those see it who make skins.
    std::string folder = skin.content;
    if (const std::size_t at = StringHelper::ToLower(folder).find(prefix); at != folder.npos)
        folder.erase(at, prefix.size());
    for (const std::string_view ending : {".png", ".jpg"})
        if (UIManager::GetDefinition() == UIDefinition::HD && picture.ends_with(ending))
            picture.insert(picture.size() - ending.size(), "@2x");
    return fmt::format("{}/{}", folder, picture);
}

Zub::Promise<Ref<Texture>> LoadPicture(const UISkin& skin, UISkin::UIStyle& style)
{
    const std::string address = GetPictureAddress(GetPath(skin, style.texture));
    if (address.empty())
        return Zub::Promise<Ref<Texture>>::Resolved(nullptr);
    const std::string id = skin.ContentID(style);
    const Zub::Promise<Ref<Texture>> promise;
    RemoteContentManager& pictures = *RemoteContentManager::Instance();
    pictures.RegisterRemoteAsset(id, address);
    // The picture may be known since the window had another size.
    style.pixelsPerUnit = pictures.GetAddress(id).find("@2x.") != std::string::npos ? 2 : 1;
    pictures.LoadRemoteTexture(id, Bind([id, promise](bool /*errorOccurred*/) {
                                   promise.Resolve(RemoteContentManager::Instance()->GetRemoteTexture(id)); // Null if it can't be had.
                               }));
    return promise;
}

/// Drops the layout if nobody has taken it.
struct MadeLayout {
    MadeLayout() = default;
    ~MadeLayout()
    {
        if (!World::IsResetting())
            DropOfferLayout(layout);
    }
    MadeLayout(const MadeLayout&) = delete;
    MadeLayout& operator=(const MadeLayout&) = delete;

    Ref<SceneObject> layout;
};

Task<> Make(std::string layout, std::string skin, std::shared_ptr<MadeLayout> made)
{
    try {
        const Ref<SceneObject>* kept = keptLayouts->TryGet(GetKey(layout, skin));
        made->layout = kept && *kept ? co_await Copy(*kept) : co_await Load(layout, skin);
    } catch (const Zub::PromiseRejection&) { // The log tells why.
    } catch (...) {
        Log::Exception(fmt::format("The layout \"{}\" can't be shown", layout));
    }
}
const HookFiller pictures(XSceneDeserializer::loadRemoteTexture, &LoadPicture);

} // namespace

Task<Ref<SceneObject>> MakeOfferLayout(std::string layout, std::string skin)
{
    const auto made = std::make_shared<MadeLayout>();
    co_await World::StartTask(Make(std::move(layout), std::move(skin), made)); // It ends in good order, also if nobody waits any more.
    co_return std::exchange(made->layout, nullptr);
}

void DropOfferLayout(SceneObject* layout)
{
    if (!layout)
        return;
    // A root gives its skins back when it ends, but only if it has been active.
    std::shared_ptr<UISkin> skin = UIManager::GetSkin(layout->GetComponentInChildren<UIRoot>(true)->GetSkin());
    for (; skin; skin = UIManager::GetSkin(skin->derivedFrom))
        UIManager::ReleaseSkin(*skin);
    World::DestroyImmediate(layout);
}

void ClearOfferLayouts()
{
    ++*clearCount;
    for (const auto& [name, layout] : std::exchange(*keptLayouts, {}))
        World::DestroyImmediate(layout);
    SceneDeserializer::DestroyCachedLayout();
}

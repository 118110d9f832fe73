#include "exhibits/interface/OfferBanner.h"

#include "content/RemoteContentManager.h"
#include "engine/SceneObject.h"
#include "engine/graphics/Texture.h"
#include "sceneio/layouts/XSceneDeserializer.h"
#include "tuning/MetaConsts.h"
#include "ui/render/UISkin.h"

namespace
{

/// The pictures of skins lie on the content server, in the folder that the skin names.
Zub::Promise<Ref<Texture>> LoadPicture(const UISkin& skin, const UISkin::UIStyle& style)
{
    const std::string id = skin.ContentID(style);
    const Zub::Promise<Ref<Texture>> promise;
    RemoteContentManager& pictures = *RemoteContentManager::Instance();
    pictures.RegisterRemoteAsset(id,
                                 fmt::format("{}{}/{}", MetaConstsManager::metaConsts->cdnRootURLArray[0], skin.content, style.texture));
    pictures.LoadRemoteTexture(id, Bind([id, promise](bool /*errorOccurred*/) {
                                   promise.Resolve(RemoteContentManager::Instance()->GetRemoteTexture(id)); // Null if it can't be had.
                               }));
    return promise;
}

} // namespace

void OfferBanner::WhenStarted()
{
    if (MetaConstsManager::metaConsts->cdnRootURLArray.empty())
        return;
    XSceneDeserializer::loadRemoteTexture = Bind(&LoadPicture);
    auto& deserializer = GetSceneObject().AddComponent<SceneDeserializer>();
    deserializer.SetLayoutID(layout);
    deserializer.Deserialize(std::make_shared<XSceneDeserializer>()).Done(Bind<&OfferBanner::Show>(this), Bind([](int /*error*/) {
                                                                          })); // The log tells why.
}

void OfferBanner::Show(const Ref<SceneObject>& offer)
{
    offer->SetActive(true);
}

#include "exhibits/interface/OfferBanner.described.h"

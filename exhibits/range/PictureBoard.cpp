#include "exhibits/range/PictureBoard.h"

#include "content/RemoteContentManager.h"
#include "engine/SceneObject.h"
#include "engine/graphics/Renderer.h"
#include "engine/graphics/Texture.h"
#include "tuning/MetaConsts.h"

void PictureBoard::WhenStarted()
{
    const std::vector<std::string>& servers = MetaConstsManager::metaConsts->cdnRootURLArray;
    if (servers.empty())
        return;
    RemoteContentManager::Instance()->RegisterRemoteAsset(picture, servers[0] + picture);
    RemoteContentManager::Instance()->LoadRemoteTexture(picture, Bind<&PictureBoard::Show>(this));
}

void PictureBoard::Show(bool errorOccurred)
{
    if (!errorOccurred)
        GetSceneObject().RequireComponent<Renderer>().ownValues.SetTexture("_MainTex",
                                                                           RemoteContentManager::Instance()->GetRemoteTexture(picture));
}

void PictureBoard::WhenDestroyed()
{
    if (RemoteContentManager* pictures = RemoteContentManager::NullableInstance())
        pictures->ReleaseRemoteTexture(picture, false);
}

#include "exhibits/range/PictureBoard.described.h"

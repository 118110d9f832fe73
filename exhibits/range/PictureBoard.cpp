/*
 * Asks the content manager for a picture by its path, and puts it on the renderer once it has
 * come. The manager keeps the texture under that path, which is registered with its address before
 * loading and released when the board goes.
 */
#include "exhibits/range/PictureBoard.h"

#include "content/PictureAddress.h"
#include "content/RemoteContentManager.h"
#include "engine/SceneObject.h"
#include "engine/graphics/Renderer.h"
#include "engine/graphics/Texture.h"

void PictureBoard::WhenStarted()
{
    const std::string address = GetPictureAddress(picture);
    if (address.empty())
        return;
    RemoteContentManager::Instance()->RegisterRemoteAsset(picture, address);
    RemoteContentManager::Instance()->LoadRemoteTexture(picture, Bind<&PictureBoard::Show>(this));
}

void PictureBoard::Show(bool errorOccurred)
{
    // After an error the material stays as it is.
    if (!errorOccurred)
        GetSceneObject().RequireComponent<Renderer>().ownValues.SetTexture("_MainTex",
                                                                           RemoteContentManager::Instance()->GetRemoteTexture(picture));
}

void PictureBoard::WhenDestroyed()
{
    // The manager may be gone before the board when the program ends.
    if (RemoteContentManager* pictures = RemoteContentManager::NullableInstance())
        pictures->ReleaseRemoteTexture(picture, false);
}

#include "exhibits/range/PictureBoard.described.h"

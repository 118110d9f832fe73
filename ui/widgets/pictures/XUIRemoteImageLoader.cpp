/*
 * Fetches a picture by its path on the server and shows it on one image. LoadRemoteImage registers
 * an address under an ID made of prefix and name, and the callback looks the texture up by that ID
 * and puts it into a new material. CleanUp undoes this, and runs before each new Bind or load.
 */
#include "ui/widgets/pictures/XUIRemoteImageLoader.h"

#include "content/PictureAddress.h"
#include "content/RemoteContentManager.h"
#include "core/StringHelper.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Texture.h"
#include "ui/framework/root/UIManager.h"

namespace
{

void Show(PictureImages& images, const std::string& id)
{
    Texture2D* texture = RemoteContentManager::Instance()->GetRemoteTexture(id);
    constexpr int sizeOfNone = 8; // Such a picture says that there is none.
    if (!texture || !images.GetImage() || (texture->GetWidth() == sizeOfNone && texture->GetHeight() == sizeOfNone))
        return;
    // The image has its own material back at this point, so the copy has its shader and values and
    // differs in the texture.
    const Material* original = images.GetImage()->GetImageMaterial();
    auto& material =
        original ? World::CreateAsset<Material>(*original) : World::CreateAsset<Material>(*Shader::Find("Zub/GUI/Transparent"));
    material.SetTexture("_MainTex", texture);
    images.Show(material);
}

} // namespace

void XUIRemoteImageLoader::Bind(UIImage* image, const std::string& prefix, bool handleImageVisibility)
{
    CleanUp();
    images->Bind({image}, handleImageVisibility);
    contentPrefix = prefix;
}

void XUIRemoteImageLoader::LoadRemoteImage(const std::string& path)
{
    CleanUp();
    if (!images->GetImage() || contentPrefix.empty() || path.empty())
        return;
    std::string name = path;
    if (UIManager::GetDefinition() == UIDefinition::HD) {
        StringHelper::ReplaceAll(name, ".png", "@2x.png");
        StringHelper::ReplaceAll(name, ".jpg", "@2x.jpg");
    }
    const std::string address = GetPictureAddress(name);
    if (address.empty())
        return;
    remoteContentID = fmt::format("{}:{}", contentPrefix, name);
    onLoaded = ::Bind(images.get(), [id = remoteContentID](PictureImages& self, bool errorOccurred) {
        if (!errorOccurred)
            ::Show(self, id);
    });
    RemoteContentManager& remote = *RemoteContentManager::Instance();
    remote.RegisterRemoteAsset(remoteContentID, address);
    remote.LoadRemoteTexture(remoteContentID, onLoaded);
}

void XUIRemoteImageLoader::CleanUp()
{
    // The material that uses the texture goes before the texture is released.
    images->CleanUp();
    const std::string id = std::exchange(remoteContentID, {});
    RemoteContentManager* remote = RemoteContentManager::NullableInstance();
    if (id.empty() || !remote)
        return;
    remote->CancelDownload(id, onLoaded);
    remote->ReleaseRemoteTexture(id, false);
}

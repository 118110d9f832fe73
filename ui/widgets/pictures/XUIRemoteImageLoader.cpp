#include "ui/widgets/pictures/XUIRemoteImageLoader.h"

#include "content/RemoteContentManager.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Texture.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/root/UIManager.h"

namespace
{

void ReplaceAll(std::string& text, std::string_view part, std::string_view other)
{
    for (std::size_t place = text.find(part); place != text.npos; place = text.find(part, place + other.size()))
        text.replace(place, part.size(), other);
}

/// Always on the server, whatever the path is: exactly one slash stands between them.
std::string GetAddress(std::string server, std::string path)
{
    std::erase(server, '@'); // Marks where packs put their names.
    server.erase(server.find_last_not_of('/') + 1);
    path.insert(0, "/");
    while (path.find("//") != path.npos)
        ReplaceAll(path, "//", "/");
    ReplaceAll(path, "/Res/News/", "/News/");
    return server + path;
}

void Show(PictureImages& images, const std::string& id)
{
    Texture2D* texture = RemoteContentManager::Instance()->GetRemoteTexture(id);
    constexpr int sizeOfNone = 8; // Such a picture says that there is none.
    if (!texture || !images.GetImage() || (texture->GetWidth() == sizeOfNone && texture->GetHeight() == sizeOfNone))
        return;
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
    const std::vector<std::string>& servers = MetaConstsManager::metaConsts->cdnRootURLArray;
    if (!images->GetImage() || contentPrefix.empty() || path.empty() || servers.empty())
        return;
    std::string name = path;
    if (UIManager::GetDefinition() == UIDefinition::HD) {
        ReplaceAll(name, ".png", "@2x.png");
        ReplaceAll(name, ".jpg", "@2x.jpg");
    }
    remoteContentID = fmt::format("{}:{}", contentPrefix, name);
    onLoaded = ::Bind(images.get(), [id = remoteContentID](PictureImages& self, bool errorOccurred) {
        if (!errorOccurred)
            ::Show(self, id);
    });
    RemoteContentManager& remote = *RemoteContentManager::Instance();
    remote.RegisterRemoteAsset(remoteContentID, GetAddress(servers.front(), name));
    remote.LoadRemoteTexture(remoteContentID, onLoaded);
}

void XUIRemoteImageLoader::CleanUp()
{
    images->CleanUp();
    const std::string id = std::exchange(remoteContentID, {});
    RemoteContentManager* remote = RemoteContentManager::NullableInstance();
    if (id.empty() || !remote)
        return;
    remote->CancelDownload(id, onLoaded);
    remote->ReleaseRemoteTexture(id, false);
}

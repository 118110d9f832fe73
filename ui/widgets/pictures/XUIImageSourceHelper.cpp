/*
 * Sorts a text into one of three sources and shows it on the image beside it: a material asset, a
 * sprite of an atlas, or a picture of the server. Each way first cleans up both loaders, so that
 * neither a late load nor an old picture gets in the way of the new one.
 */
#include "ui/widgets/pictures/XUIImageSourceHelper.h"

#include "core/StringHelper.h"
#include "engine/graphics/Material.h"
#include "ui/render/UIAtlas.h"

using ImageType = UIImage::ImageType;

void XUIImageSourceHelper::Show(const std::string& spriteOrPath, const std::string& cdnContext)
{
    if (spriteOrPath.empty())
        return;
    // The ending goes first, so a material stays one even with a context. With one,
    // "events/Poster.png" comes from the server and "gold" is a sprite.
    if (StringHelper::ToLower(spriteOrPath).ends_with(".json"))
        ShowFromMaterial(spriteOrPath);
    else if (cdnContext.empty() || spriteOrPath.find_first_of("/.") == spriteOrPath.npos)
        ShowSprite(spriteOrPath);
    else
        ShowFromCDN(spriteOrPath, cdnContext);
}

bool XUIImageSourceHelper::Prepare()
{
    // Has to precede the new material, or the loaders would take it for somebody else's and not
    // restore the image.
    CleanUp();
    UIImage* image = GetImage();
    if (!image)
        return false;
    image->SetType(ImageType::Material);
    image->SetImageMaterial(defaultMaterial);
    return true;
}

void XUIImageSourceHelper::ShowFromMaterial(const std::string& path)
{
    if (!Prepare())
        return;
    imageLoader.Bind(GetImage(), true);
    imageLoader.LoadFromPath(path);
}

void XUIImageSourceHelper::ShowFromCDN(const std::string& path, const std::string& context)
{
    if (!Prepare())
        return;
    remoteImageLoader.Bind(GetImage(), context, true);
    remoteImageLoader.LoadRemoteImage(path);
}

void XUIImageSourceHelper::ShowSprite(const std::string& sprite)
{
    CleanUp();
    UIImage* image = GetImage();
    if (!image)
        return;
    UIAtlas* atlas = UIAtlas::FindWithSprite(sprite);
    image->SetType(ImageType::Atlas);
    image->SetImageMaterial(nullptr);
    image->SetAtlas(atlas ? atlas : defaultAtlas.Get());
    image->SetAtlasSprite(sprite);
    // The loaders may have left the image hidden.
    image->SetVisibility(UIElement::VisibilityType::Visible);
}

void XUIImageSourceHelper::CleanUp()
{
    imageLoader.CleanUp();
    remoteImageLoader.CleanUp();
}

#include "ui/widgets/pictures/XUIImageSourceHelper.described.h"

// XUIImageSourceHelper.h: lets an image show whatever a record of the server names.
#pragma once

#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/Widget.h"
#include "ui/widgets/pictures/XUIImageLoader.h"
#include "ui/widgets/pictures/XUIRemoteImageLoader.h"

class UIAtlas;

/// Stands beside a UIImage.
class XUIImageSourceHelper final : public Widget
{
    REFLECTED_OBJECT(XUIImageSourceHelper)

public:
    /// "materials/Wood.json" is a material. Without a context, and for names without "/" and ".", it is a sprite; all else is a picture of
    /// the content server. The context is any name for what the picture is for. Nothing happens for an empty text.
    void Show(const std::string& spriteOrPath, const std::string& cdnContext);
    void ShowFromMaterial(const std::string& path);
    void ShowFromCDN(const std::string& path, const std::string& context);
    void ShowSprite(const std::string& sprite);
    void CleanUp();
    UIImage* GetImage() const { return GetSceneObject().GetComponent<UIImage>(); }

    MARKED(SafeUIAttribute) Ref<UIAtlas> defaultAtlas;     ///< for a sprite that no loaded atlas has
    MARKED(SafeUIAttribute) Ref<Material> defaultMaterial; ///< pictures of the server are drawn with its shader and values

    void WhenDestroyed() override { CleanUp(); }

private:
    /// False if there is no image.
    bool Prepare();

    XUIImageLoader imageLoader;
    XUIRemoteImageLoader remoteImageLoader;
};

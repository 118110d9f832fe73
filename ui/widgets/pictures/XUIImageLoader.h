// XUIImageLoader.h: shows a picture of the content packs, such as that of a card.
//
//     XUIImageLoader imageLoader; // A field of the widget.
//     ...
//     imageLoader.Bind(uiImageBody, true);
//     imageLoader.LoadFromPath(card.image);
#pragma once

#include "ui/widgets/pictures/PictureImages.h"
#include "ui/widgets/pictures/XUIObjectLoader.h"

class Shader;

/// The images get a material of their own, a copy of the loaded one. They look as before when this is cleaned up or destroyed.
class XUIImageLoader final
{
public:
    /// With their visibility, the images are hidden while there is no picture. With a shader, that one draws the picture's textures.
    void Bind(const std::vector<UIImage*>& images, bool handleImageVisibility, Shader* shader = nullptr);
    void Bind(UIImage* image, bool handleImageVisibility, Shader* shader = nullptr)
    {
        Bind(std::vector{image}, handleImageVisibility, shader);
    }

    /// Paths of materials, with or without their ending. See XUIObjectLoader. An empty one shows none.
    void LoadFromPath(const std::string& path, Callback<void()> onLoaded = {}, const std::string& fallbackPath = {});
    /// The path as packs have it.
    static std::string AddEnding(const std::string& path);
    bool GetIsLoading() const { return loader.GetIsLoading(); }
    bool GetIsLoaded() const { return loader.GetIsLoaded(); }
    /// That of the images, which may be changed. Null while there is no picture.
    Material* GetMaterial() const { return images->GetMaterial(); }
    void CleanUp();

private:
    std::shared_ptr<PictureImages> images = std::make_shared<PictureImages>();
    Ref<Shader> shaderOverride;
    XUIObjectLoader loader;
};

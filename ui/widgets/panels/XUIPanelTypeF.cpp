/*
 * Shows pictures side by side by giving each its own loader and grid column. WhenBound makes the
 * loaders and starts with every column at zero width; ShowImageFromMaterial then widens one column
 * at a time. Until WhenBound has run there are no loaders, so each index is refused.
 */
#include "ui/widgets/panels/XUIPanelTypeF.h"

#include "engine/Tween.h"
#include "ui/framework/panels/UIGrid.h"
#include "ui/render/UIImage.h"

void XUIPanelTypeF::WhenBound()
{
    XUIPanelNotifying::WhenBound();
    imageLoaders = std::vector<XUIImageLoader>(uiImagesMain.size());
    for (std::size_t i = 0; i < imageLoaders.size(); ++i)
        imageLoaders[i].Bind(uiImagesMain[i], true);
    HideAllImages();
}

void XUIPanelTypeF::SetTitle(const std::string& text)
{
    SafeUI::SetText(uiTextBlockTitle, text);
}

void XUIPanelTypeF::HideAllImages()
{
    for (std::size_t i = 0; i < imageLoaders.size(); ++i) {
        imageLoaders[i].CleanUp();
        uiImagesMain[i]->SetVisibility(UIElement::VisibilityType::Collapsed);
    }
    // The columns are made anew, as many as there are loaders, so an index that passes HasImage is
    // valid for the columns too.
    uiGridImagesLayout->SetColumnDefinitions(std::vector<UIGridColumn>(imageLoaders.size(), {.width = {UIGridUnitType::Star, 0}}));
}

void XUIPanelTypeF::ShowImageFromMaterial(int index, const std::string& path)
{
    if (!HasImage(index) || path.empty())
        return;
    XUIImageLoader& loader = imageLoaders[std::size_t(index)];
    loader.LoadFromPath(path);
    auto columns = uiGridImagesLayout->GetColumnDefinitions();
    // Equal weights share the width: with pictures 0 and 2 of three shown, the weights are 1, 0, 1
    // and each gets half. One that fails at once gets 0.
    columns[std::size_t(index)].width.value = loader.GetIsLoading() || loader.GetIsLoaded() ? 1 : 0;
    uiGridImagesLayout->SetColumnDefinitions(columns);
}

void XUIPanelTypeF::ShowImageFromMaterial(int index, const std::string& path, UIElement::HorizontalAlignmentType horizontalAlignment,
                                          UIElement::VerticalAlignmentType verticalAlignment, UIContent::Stretch stretch)
{
    if (!HasImage(index) || path.empty())
        return;
    UIImage& image = *uiImagesMain[std::size_t(index)];
    image.SetHorizontalAlignment(horizontalAlignment);
    image.SetVerticalAlignment(verticalAlignment);
    image.SetStretch(stretch);
    ShowImageFromMaterial(index, path);
}

void XUIPanelTypeF::CleanUp()
{
    Tween::Cancel(GetSceneObject());
    // The columns keep their widths, unlike in HideAllImages.
    for (XUIImageLoader& loader : imageLoaders)
        loader.CleanUp();
}

#include "ui/widgets/panels/XUIPanelTypeF.described.h"

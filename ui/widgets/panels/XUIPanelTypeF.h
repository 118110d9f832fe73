// XUIPanelTypeF.h: a panel with a title and a strip of pictures, which share its width.
#pragma once

#include "ui/framework/element/UIContent.h"
#include "ui/widgets/panels/XUIPanelNotifying.h"
#include "ui/widgets/pictures/XUIImageLoader.h"

class UIGrid;

class XUIPanelTypeF final : public XUIPanelNotifying
{
    REFLECTED_OBJECT(XUIPanelTypeF)

public:
    void SetTitle(const std::string& text);

    /// None of them takes any width.
    void HideAllImages();
    /// The path of a material, with or without its ending. Nothing happens if there is no such picture, or no place for it.
    void ShowImageFromMaterial(int index, const std::string& path);
    void ShowImageFromMaterial(int index, const std::string& path, UIElement::HorizontalAlignmentType horizontalAlignment,
                               UIElement::VerticalAlignmentType verticalAlignment, UIContent::Stretch stretch);
    /// Gives the pictures back.
    void CleanUp();

    MARKED(SafeUIAttribute) Ref<UITextBlock> uiTextBlockTitle;
    Ref<UIGrid> uiGridImagesLayout;
    std::vector<Ref<UIImage>> uiImagesMain; ///< one in each column

    void WhenDestroyed() override { CleanUp(); }

protected:
    void WhenBound() override;

private:
    bool HasImage(int index) const { return index >= 0 && std::size_t(index) < imageLoaders.size(); }

    std::vector<XUIImageLoader> imageLoaders; ///< one for each picture
};

// OfferControllerGrid.h: an offer of many things. The first ones stand in frames, the others are small cards. Its layout also binds
//
//     | TEXTINFO, TEXTNAME, TEXTRANK                         | what the figure says, and who it is           |
//     | MAINITEM, SUBITEM1, SUBITEM2                         | frames with a "TextBlock" for the name        |
//     | MAINITEMICON, SUBITEM1ICON, SUBITEM2ICON             | UIImages for the pictures                     |
//     | MAINITEMBUTTON, SUBITEM1BUTTON, SUBITEM2BUTTON       | XUIButtonHelpers that tell more of the thing  |
//     | MINICARDS                                            | a UIUniformGrid                               |
#pragma once

#include "frontend/store/offers/OfferControllerGeneric.h"
#include "ui/widgets/pictures/XUIImageLoader.h"

class UIUniformGrid;

class OfferControllerGrid : public OfferControllerGeneric
{
    REFLECTED_OBJECT(OfferControllerGrid)

public:
    void EachFrame() override;
    void WhenDestroyed() override;

protected:
    void PopulateCommon() override;

private:
    static constexpr std::size_t itemCount = 3;

    void ShowItem(std::size_t index, const std::string& binding);
    void FitMiniCards();
    static void Explain(const std::string& reward);

    std::array<XUIImageLoader, itemCount> imageLoaders;
    Ref<UIUniformGrid> gridMiniCards;
    std::size_t frames = 0;    ///< that the layout has
    bool fixMiniCards = false; ///< until the grid has its size
};

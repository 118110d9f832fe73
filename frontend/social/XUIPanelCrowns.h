// XUIPanelCrowns.h: the crowns that a player wears, in a row beside his name. A tap explains them.
#pragma once

#include "ui/framework/lookup/UIElementCollection.h"
#include "ui/shell/dialogs/DialogPlace.h"
#include "ui/widgets/players/XUIPanelPlayerInfo.h"

class XUIButtonHelper;

class XUIPanelCrowns final : public Widget, public ICrowns, public IUIEventHandlers
{
    REFLECTED_OBJECT(XUIPanelCrowns)

public:
    void ShowCrowns(const std::vector<CrownItem>& crowns) override { Populate(crowns, DialogLayout::RightItem); }
    /// The layout is that of the explanation. It listens if there are any.
    void Populate(std::vector<CrownItem> crowns, DialogLayout tipLayout);
    void Hide() { Populate({}, toolTipLayout); }

    void InstallEventHandlers() override;
    void RemoveEventHandlers() override;

    MARKED(SafeUIAttribute) Ref<XUIButtonHelper> button;
    std::vector<Ref<UIImage>> imageSlots; ///< as many as can be seen at once

    // In layout units. Crowns that would need more overlap.
    std::int32_t widthCrown = 30;
    std::int32_t widthMaximum = 90;

protected:
    void WhenBound() override;

private:
    void OnClickCrowns();

    std::vector<CrownItem> crownData;
    DialogLayout toolTipLayout = DialogLayout::LeftItem;
};

// XUICartelPanel_Member.h: a member in the list of a cartel.
#pragma once

#include "frontend/cartels/CartelData.h"
#include "ui/framework/lookup/Widget.h"

class MemberColumn;
class UIBorder;
class UIElement;
class UIImage;
class UITextBlock;
class XUIButtonHelper;
class XUIPanelPlayerInfo;
class XUIProfileIcon;

/// Its template is UIPrefabContainer::prefabCartelPlayerItem.
class XUICartelPanel_Member final : public Widget
{
    REFLECTED_OBJECT(XUICartelPanel_Member)

public:
    /// Plays take the place of his trophies if there are any to show.
    void Populate(const CartelPtr& cartel, const MetaCartelMember& member, std::optional<std::int64_t> plays);
    /// What changes when the list is sorted in another way. Positions count from 1.
    void PopulateColumn(std::int32_t position, const MemberColumn& column, std::int64_t value);

    Ref<UIElement> uiElementSelected; ///< around the player's own
    Ref<UIBorder> uiBorderBackground;
    Ref<UITextBlock> uiTextBlockPosition;
    Ref<XUIProfileIcon> profileIconUI;
    Ref<XUIPanelPlayerInfo> infoUI;
    Ref<UIImage> uiImageTrophies;
    Ref<UITextBlock> uiTextBlockTrophies;
    Ref<UIImage> uiImagePoints;
    Ref<UITextBlock> uiTextBlockPoints;
    Ref<XUIButtonHelper> buttonMenu;
    Ref<XUIButtonHelper> buttonName; ///< lies over the rest of the row, and does the same

protected:
    void WhenBound() override;

private:
    void OnClickMenu();

    CartelPtr cartel;
    MetaCartelMember memberData;
};

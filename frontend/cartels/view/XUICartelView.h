// XUICartelView.h: a cartel with all that one sees of it: its emblem, who can join, and its members. It's a page of the cartels' screen,
// and a part of the dialog that shows profiles.
//
//     uiView->Populate(cartel.internalID, false);
//     uiView->Show();
#pragma once

#include "engine/Callback.h"
#include "frontend/cartels/CartelData.h"
#include "ui/framework/lookup/Widget.h"

class UIElement;
class UIImage;
class UITextBlock;
class XUIButtonHelper;
class XUICartelIcon;
class XUICartelMembers;

/// Its template is sample/templates/cartels/View.json. While it shows, it follows what the game knows of the cartel, and has that fetched
/// anew when it opens, and now and then.
class XUICartelView final : public Widget
{
    REFLECTED_OBJECT(XUICartelView)

public:
    /// With showLimitedPlays the members have their plays in place of their trophies, if an event of the cartel has any.
    /// For the column see XUICartelMembers.
    void Populate(const MetaID& cartel, bool showLimitedPlays, std::string firstColumn = {});
    void Show();
    void Hide();
    bool GetShowLimitedPlays() const { return showLimitedPlays; }
    /// By which the player joins or leaves. Null while there is nothing to see.
    UIElement* GetActionButton() const;

    // Where the player can go from here. Without these it has no such buttons.
    TRANSIENT Callback<void()> onEdit;
    TRANSIENT Callback<void()> onSearch;

    Ref<XUICartelIcon> cartelIcon;
    Ref<UITextBlock> uiTextBlockName;
    Ref<UITextBlock> uiTextBlockMotto;
    Ref<UIImage> uiImageType;
    Ref<UITextBlock> uiTextBlockType;
    Ref<UIElement> uiElementMinTrophies;
    Ref<UIImage> uiImageMinTrophies;
    Ref<UITextBlock> uiTextBlockMinTrophies;
    Ref<UIImage> uiImageLanguages;
    Ref<UITextBlock> uiTextBlockLanguages;
    Ref<UIImage> uiImageMembers;
    Ref<UITextBlock> uiTextBlockMembers;
    Ref<XUIButtonHelper> buttonAction;
    Ref<XUIButtonHelper> buttonEdit;
    Ref<XUIButtonHelper> buttonSearch;
    Ref<XUICartelMembers> membersUI;

    void WhenEnabled() override;
    void WhenDisabled() override;
    void EachFrame() override;

protected:
    void WhenBound() override;

private:
    void Clear();
    void ShowCartel(const CartelPtr& cartel);
    void ShowDetails() const;
    void ShowButtons();
    void SetDetailsAlpha(float newAlpha);
    void Refresh(bool anew = false);
    void OnCartelChanged();
    void OnClickAction();
    static Task<> Act(Ref<XUICartelView> view, MetaID cartel);

    MetaID cartelIID;
    CartelPtr cartelData; ///< null until it has come
    bool showLimitedPlays = false;
    std::string firstColumn;
    float alpha = 0;             ///< of the details, which fade in
    double timeUntilRefresh = 0; ///< in seconds
};

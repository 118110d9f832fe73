// XUIPanelArenaMini.h: tells on the map what is in the arena's pot. A tap opens the details, or tells when the arena opens.
#pragma once

#include "frontend/map/MapPanels.h"
#include "server/ServerTime.h"

class UIElement;
class UITextBlock;

class XUIPanelArenaMini final : public XUIMapMiniPanel
{
    REFLECTED_OBJECT(XUIPanelArenaMini)

public:
    MapPlace GetPlace() const override { return MapPlace::Arena; }
    MapTile GetTile() const override;
    /// From the lesson on that lets the player see what there will be.
    bool IsAvailable() const override;
    void Populate() override;
    void DoUpdate() override;
    std::string GetPinName() const override { return "arena"; }
    bool ReopenDetails() override;
    void ShowHighlighted(bool highlighted) override;

    Ref<UITextBlock> uiTextBlockTitle;
    Ref<UITextBlock> uiTextBlockText;
    Ref<UIElement> uiElementSelected;

protected:
    void WhenBound() override;

private:
    /// The player can play there now.
    static bool HasMatch();
    void OnClick();

    bool hasMatch = false; ///< as it shows
    std::int32_t cardsVersion = -1;
    std::optional<ServerTime> potTimeOfNextTopUp;
};

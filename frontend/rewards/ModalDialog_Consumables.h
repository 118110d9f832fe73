// ModalDialog_Consumables.h: the player's tokens, such as one that brings more cash for an hour. He looks at them, and uses one.
#pragma once

#include "cards/Consumables.h"
#include "server/ServerTime.h"
#include "ui/shell/dialogs/ModalDialogPrefabBase.h"
#include "ui/shell/links/CustomLinkHandler.h"

class UIStackPanel;
class XUIMiniCard;

class ModalDialog_Consumables final : public ModalDialogPrefabBase
{
    REFLECTED_OBJECT(ModalDialog_Consumables)

public:
    struct Payload {
    };
    static void Open();
    static bool IsOpen() { return FindOpen<ModalDialog_Consumables>() != nullptr; }

    Ref<UIStackPanel> uiStackPanelItems;
    Ref<UITextBlock> uiTextBlockName; ///< these: of the selected one
    Ref<UITextBlock> uiTextBlockInfo;
    Ref<UIElement> uiElementItemActive;
    Ref<XUIButtonHelper> buttonUse;
    Ref<XUIButtonHelper> buttonInfo;
    TRANSIENT Payload payload;

    void EachFrame() override;

protected:
    void WhenBound() override;
    void Populate() override;
    void OnHideComplete() override;
    void OnAndroidBackButton() override { HideI(); }

private:
    struct Token {
        ConsumableDefinition definition;
        Ref<XUIMiniCard> card;
        std::int64_t count = -1; ///< these two: as it's shown
        bool isActive = false;
    };

    void AddCard(const ConsumableDefinition& definition);
    void Select(std::size_t index);
    /// If something has changed since.
    void ShowState(Token& token) const;
    void SetFrameColour(const Token& token) const;
    void ShowSelected();
    void ShowInfo();

    /// What its definition wants, step by step, until one fails.
    Task<> Use(ConsumableDefinition definition);
    void FollowLink(const std::string& link);

    std::vector<Token> tokens;
    std::size_t selected = 0;
    CustomLinkHandler links; ///< followed when it has closed
};

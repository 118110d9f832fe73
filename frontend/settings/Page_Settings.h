// Page_Settings.h: the page of the options about the game as a whole: its language, its sounds, notifications and the like.
#pragma once

#include "frontend/settings/SettingsPage.h"

class Page_Settings final : public SettingsPage
{
    REFLECTED_OBJECT(Page_Settings)

public:
    void Populate() override;
    /// Asks whether the game is to begin anew in the language that the player has chosen, if that is another one.
    void CheckForLanguageChange() const;

    MARKED(SafeUIAttribute) Ref<XUIOptionPanelCyclic> optionLanguage;
    MARKED(SafeUIAttribute) Ref<XUIOptionPanelButton> optionDownload;
    MARKED(SafeUIAttribute) Ref<XUIOptionPanelToggle> optionMusic;
    MARKED(SafeUIAttribute) Ref<XUIOptionPanelToggle> optionSFX;
    MARKED(SafeUIAttribute) Ref<XUIOptionPanelButton> optionNotifications;
    MARKED(SafeUIAttribute) Ref<XUIOptionPanelButton> optionChatMutes;
    MARKED(SafeUIAttribute) Ref<XUIOptionPanelButton> optionUnban;
    MARKED(SafeUIAttribute) Ref<XUIOptionPanelCyclic> optionGoldSpendLimit;
    MARKED(SafeUIAttribute) Ref<XUIOptionPanelToggle> optionOutOfOffice;

protected:
    void ShowRows() override;

private:
    void PopulateLanguages();
    void PopulateSpendLimit();
    void PopulateOutOfOffice();
    void OnClickDownload();
    void OnChangeOutOfOffice(bool isOut);
    Task<> Download();
    static Task<> SaveOutOfOffice(Ref<Page_Settings> page, bool isOut);
};

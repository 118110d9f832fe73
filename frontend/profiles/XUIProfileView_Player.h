// XUIProfileView_Player.h: what the dialog for profiles shows of a player: how far he has come, and what he takes along to each type of
// mission.
#pragma once

#include "cards/ProfileCardsHelper.h"
#include "engine/Callback.h"
#include "player/MetaProfiles.h"
#include "ui/framework/lookup/Widget.h"
#include "ui/widgets/panels/ListedRows.h"

class FigureStage;
class UIElement;
class UIPanel;
class UITextBlock;
class XUIButtonHelper;
class XUIButtonSecondaryA;
class XUIMiniCard;
class XUIPanelGearPerkStatSlider;
class XUIPanelPlayerInfo;

/// Its template is sample/templates/profiles/Player.json.
class XUIProfileView_Player final : public Widget
{
    REFLECTED_OBJECT(XUIProfileView_Player)

public:
    struct Payload {
        std::shared_ptr<const MetaProfilePeek> profile;
        bool profileIsPlayer = false; ///< it's his own
        LoadoutPanelType dataType = LoadoutPanelType::Campaign;
        ThemeManager::Theme theme = ThemeManager::Theme::Unknown; ///< only of events
        std::string weaponFID;                                    ///< that the figure has in the arena. Empty for his own
    };
    /// The action closes the dialog.
    void Show(Payload newPayload, Callback<void()> onClosed);
    void Hide();

    const FigureStage& GetFigure() const { return *figure; }

    Ref<XUIButtonHelper> buttonClose;
    Ref<XUIButtonHelper> buttonMenu; ///< the player gets another name
    Ref<XUIButtonHelper> buttonCartel;
    Ref<UITextBlock> uiTextBlockTitle;
    Ref<XUIPanelPlayerInfo> playerInfoUI;
    // Numbers that explain themselves.
    Ref<XUIButtonHelper> buttonTrophies;
    Ref<XUIButtonHelper> buttonWeaponPoints;
    Ref<XUIButtonHelper> buttonGearPoints;
    Ref<XUIButtonHelper> buttonPerkPoints;
    // They take turns with their parts of all.
    std::vector<Ref<UITextBlock>> uiTextBlockArenaResults; ///< won, lost
    std::vector<Ref<UITextBlock>> uiTextBlockPvPResults;   ///< won, lost, drawn, left
    Ref<UIElement> uiElementCrowns;
    Ref<UIPanel> uiGridCrownLayout;
    Ref<SceneObject> prefabCrown; ///< an XUIButtonHelper

    std::vector<Ref<XUIButtonSecondaryA>> buttonViews; ///< eight, see `views`
    Ref<XUIPanelGearPerkStatSlider> squadBuffsPlayer;
    Ref<XUIPanelGearPerkStatSlider> squadBuffsPartner;
    std::vector<Ref<XUIMiniCard>> perkCards;
    std::vector<Ref<XUIMiniCard>> weaponCards;
    Ref<FigureStage> figure;

    void EachFrame() override;

protected:
    void WhenBound() override;

private:
    void ShowPlayer();
    void ShowPoints();
    void ShowCrowns();
    void ShowResults() const;

    void ShowView(LoadoutPanelType newDataType, ThemeManager::Theme newTheme);
    void ShowSquad(const SharedCards& squad) const;
    void ShowPerks(const SharedCards& assigned) const;
    void ShowWeapons(const SharedCards& assigned) const;
    void ShowFigure(std::string_view missionType, const SharedCards& weapons);

    void Rename();
    void ViewCartel();
    void Explain(XUIButtonHelper& button, const char* key, std::int64_t value) const;

    Payload payload;
    Callback<void()> onClosedAction;
    ProfileCardsHelper cards;
    LoadoutPanelType dataType = LoadoutPanelType::Campaign;
    ThemeManager::Theme theme = ThemeManager::Theme::Unknown;
    ListedRows crowns;
    bool showsPercentages = false;
    float toggleTimer = 0; ///< in seconds of real time
};

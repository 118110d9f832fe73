// ModalDialog_ProfileView.h: whatever everybody may see of a player, or of a cartel.
//
//     World::StartTask(ModalDialog_ProfileView::ShowPlayer(friendID));
//
// Profiles lie on each other: that of a member on that of his cartel. The button closes the top one, the back key all.
#pragma once

#include <variant>

#include "frontend/cartels/view/XUIProfileView_Cartel.h"
#include "frontend/profiles/XUIProfileView_Player.h"
#include "ui/shell/dialogs/ModalDialogPrefabBase.h"

class ModalDialog_ProfileView final : public ModalDialogPrefabBase
{
    REFLECTED_OBJECT(ModalDialog_ProfileView)

public:
    // ---- Both end when the player has closed it; at once, if it lies on another, or if there is nothing to see

    /// By the id under which analytics know him. The weapon is the one that he has in the arena.
    static Task<> ShowPlayer(MetaID player, LoadoutPanelType view = LoadoutPanelType::PvP,
                             ThemeManager::Theme theme = ThemeManager::Theme::Unknown, std::string weapon = {});
    /// For the others see XUICartelView.
    static Task<> ShowCartel(MetaID cartel, bool showLimitedPlays = false, std::string firstColumn = {});

    /// Only our own people see what these look like. The role is that of MetaProfilePeek.
    static bool GetCanViewPlayer(std::int32_t role);

    using View = std::variant<XUIProfileView_Player::Payload, XUIProfileView_Cartel::Payload>;
    struct Payload {
        View view;
    };
    struct Answer {
    };

    Ref<XUIProfileView_Player> playerUI;
    Ref<XUIProfileView_Cartel> cartelUI;

    TRANSIENT Payload payload;
    TRANSIENT Answer answer;

protected:
    void Populate() override;
    void OnShowComplete() override;
    void OnPreHide() override;
    void OnHideComplete() override;
    void OnAndroidBackButton() override { HideI(); }

private:
    static Task<> Open(View view);
    void ShowTop();
    void Pop();

    std::vector<View> views; ///< the shown one is the last
    bool isLeaving = false;
};

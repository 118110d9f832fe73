// PlayerMenu.h: what can be done with a player or cartel in a list, such as looking at his profile. Each feature registers what it can do,
// a static variable beside its code, and each list only opens the menu:
//
//     const PlayerMenuOption message(PlayerMenuOption::Place::Message, "TX_CHAT_PopupMenu_Message",
//                                    [](const PlayerMenuSubject& who) { return ProfileManager::Instance()->CanDirectPM(); },
//                                    [](PlayerMenuSubject who) { World::StartTask(WriteTo(std::move(who.player))); });
//
//     row.buttonMenu->SetVisibility(HasPlayerMenu(who));
//     ShowPlayerMenu(who, *row.buttonMenu->GetUI(), row);
#pragma once

#include "cards/ProfileCardsHelper.h"
#include "cards/ThemeManager.h"
#include "server/MetaID.h"
#include "ui/shell/dialogs/ModalDialog_PopupMenu.h"

/// Whom the menu is about. By value, as the row may show somebody else by the time he chooses.
struct PlayerMenuSubject {
    MetaID player = {}; ///< the id under which analytics know him. None for a cartel
    MetaID cartel = {}; ///< that of the player, if he is in one
    std::string name = {};
    std::int32_t role = 0; ///< as PlayerProfile has it: 0 for those who only play
    /// What his profile shows first.
    LoadoutPanelType view = LoadoutPanelType::PvP;
    ThemeManager::Theme theme = ThemeManager::Theme::Unknown;
    bool isMadeUp = false; ///< he can only be looked at
    /// The player's own row has a menu, too: he can look at his profile there.
    bool canBeHimself = false;
    /// Not where the list has a way of its own to that, with limits of its own.
    bool canBeInvitedToCartel = true;
    bool canSeeCartel = true; ///< not where the list is that of its members
    /// Where the menu of our own people opens. Without it the list has none, and they can do nothing about themselves.
    Ref<UIElement> staffPlace = {};
};

class PlayerMenuOption
{
public:
    /// In this order.
    enum class Place { Invite, ViewProfile, ViewCartel, Message, InviteToCartel, Details, Gift, Staff };
    /// For players, it's only asked about others than the player himself, but see canBeHimself and staffPlace.
    using IsOffered = bool (*)(const PlayerMenuSubject& who);
    using Choose = void (*)(PlayerMenuSubject who);

    /// The text is a key.
    PlayerMenuOption(Place place, const char* text, IsOffered isOffered, Choose choose);
    ~PlayerMenuOption();
    PlayerMenuOption(const PlayerMenuOption&) = delete;

private:
    friend std::vector<ModalDialog_PopupMenu::Option> ListPlayerMenu(const PlayerMenuSubject& who);
    static std::vector<const PlayerMenuOption*>& GetList();

    const Place place;
    const char* const text;
    const IsOffered isOffered;
    const Choose choose;
};

/// What the menu has for him.
std::vector<ModalDialog_PopupMenu::Option> ListPlayerMenu(const PlayerMenuSubject& who);
/// Whether it has anything. Without, lists hide the button.
bool HasPlayerMenu(const PlayerMenuSubject& who);
/// Beside the button, with the row lit. What that list has of its own comes first. Nothing happens if there is nothing to choose.
void ShowPlayerMenu(const PlayerMenuSubject& who, UIElement& button, UIElement& row, std::vector<ModalDialog_PopupMenu::Option> more = {});

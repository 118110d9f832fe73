/*
 * Gathers the options that features register and makes a popup menu of those that suit one player
 * or cartel. The options add themselves to a shared list, sorted by place, and ListPlayerMenu
 * filters it. HasPlayerMenu asks the same function, so a button and its menu follow the same
 * rules.
 */
#include "frontend/social/PlayerMenu.h"

#include "player/ProfileManager.h"
#include "ui/text/TextManager.h"

PlayerMenuOption::PlayerMenuOption(Place place, const char* text, IsOffered isOffered, Choose choose)
    : place(place), text(text), isOffered(isOffered), choose(choose)
{
    auto& list = GetList();
    // Goes behind those of the same place: with places 1, 3, 3, 5, another 3 becomes the fourth.
    list.insert(std::ranges::upper_bound(list, place, {}, &PlayerMenuOption::place), this);
}

PlayerMenuOption::~PlayerMenuOption()
{
    std::erase(GetList(), this);
}

std::vector<const PlayerMenuOption*>& PlayerMenuOption::GetList()
{
    // Made at the first call, since options are static variables of several files, whose order of
    // initialisation isn't fixed.
    static std::vector<const PlayerMenuOption*> list;
    return list;
}

std::vector<ModalDialog_PopupMenu::Option> ListPlayerMenu(const PlayerMenuSubject& who)
{
    std::vector<ModalDialog_PopupMenu::Option> options;
    // Without a valid id, as for a cartel, the row doesn't count as his own.
    const bool isHimself = who.player.Valid() && who.player == ProfileManager::Instance()->GetAnalID();
    const auto isForHimself = [&](const PlayerMenuOption& option) {
        using enum PlayerMenuOption::Place;
        const bool isForStaff = option.place == Details || option.place == Gift || option.place == Staff;
        // On his own row, the profile needs canBeHimself alone, and the options for staff need
        // staffPlace as well.
        return who.canBeHimself && (option.place == ViewProfile || (isForStaff && who.staffPlace));
    };
    const auto isForMadeUp = [](const PlayerMenuOption& option) {
        return option.place == PlayerMenuOption::Place::ViewProfile || option.place == PlayerMenuOption::Place::ViewCartel;
    };
    for (const PlayerMenuOption* option : PlayerMenuOption::GetList())
        if ((!isHimself || isForHimself(*option)) && (!who.isMadeUp || isForMadeUp(*option)) && option->isOffered(who))
            options.push_back({.text = TextManager::Msg(option->text), .action = Bind([who, choose = option->choose] { choose(who); })});
    return options;
}

bool HasPlayerMenu(const PlayerMenuSubject& who)
{
    return !ListPlayerMenu(who).empty();
}

void ShowPlayerMenu(const PlayerMenuSubject& who, UIElement& button, UIElement& row, std::vector<ModalDialog_PopupMenu::Option> more)
{
    std::ranges::move(ListPlayerMenu(who), std::back_inserter(more));
    ModalDialog_PopupMenu::Show(
        {.uiFocus = &button, .optionList = std::move(more), .layout = ModalDialog_PopupMenu::Layout::RightItem, .uiFadeAround = &row});
}

/*
 * Shows a row for each muted player and lifts the mutes of those switched off, all in one call of
 * RemoveMutes().
 */
#include "frontend/chat/ModalDialog_ChatMutes.h"

#include "frontend/chat/ChatMutes.h"
#include "ui/framework/lookup/UIPrefabContainer.h"

void ModalDialog_ChatMutes::Open()
{
    if (GetIsMuteSystemEnabled())
        Show<ModalDialog_ChatMutes>(&UIPrefabContainer::prefabDialogChatMutes, {}, {.fader = DialogBasePayload::FaderType::Dark});
}

void ModalDialog_ChatMutes::Populate()
{
    for (const auto& [player, name] : GetMutes()) {
        // End() gets positions and looks them up here, so each Add() needs its id at the same
        // place.
        players.push_back(player);
        Add(name, player);
    }
}

Task<Outcome> ModalDialog_ChatMutes::End(std::vector<std::size_t> switchedOff)
{
    std::vector<MetaID> ended;
    for (const std::size_t index : switchedOff)
        ended.push_back(players.at(index));
    co_return co_await RemoveMutes(std::move(ended));
}

#include "frontend/chat/ModalDialog_ChatMutes.described.h"

// CardList.h: the player's cards, what he can buy, what he takes along and what developers do to him, as rows to touch.
#pragma once

#include "exhibits/cards/CardEntries.h"
#include "exhibits/interface/PushButton.h"
#include "ui/render/text/UITextBlock.h"

/// Asks the server for what its row offers, once at a time.
class CardButton final : public PushButton
{
    REFLECTED_OBJECT(CardButton)

public:
    TRANSIENT std::function<std::shared_ptr<RequestHandle>()> request; ///< null if there is nothing to be had

protected:
    void Push() override;

private:
    Task<> Send();

    MetaID busySession; ///< whose request is on its way. Another session never hears the answer
};

enum class CardListContent : std::int32_t { Own, Shop, Loadout, Tests };

/// Fills the panel beside it with copies of a template, which has texts "Name", "Details" and "Action" and a CardButton. They are up to
/// date within half a second, since delivery times count down.
class CardList final : public Component
{
    REFLECTED_OBJECT(CardList)

public:
    Ref<SceneObject> row;
    Ref<UITextBlock> title; ///< of the list
    CardListContent content = CardListContent::Own;

    void EachFrame() override;

private:
    void Show(std::size_t index, const CardEntry& entry);

    std::vector<Ref<SceneObject>> rows;
    std::int32_t version = -1; ///< of the cards that are shown
    float untilNext = 0;
};

// CardListTest.h: what the tests of lists show.
#pragma once

#include "ui/framework/element/UIElement.h"
#include "ui/widgets/cards/XUIMiniCardBase.h"

/// A small card whose picture loads until the test says otherwise.
class TestCard final : public XUIMiniCardBase
{
    REFLECTED_OBJECT(TestCard)

public:
    static inline bool loadsAtOnce = true;

    void Setup(const std::string& /*friendlyID*/, float width, const Actions& newActions) override
    {
        Setup(SharedCard(), width, newActions);
    }
    void Setup(const SharedCard& newCard, float width, const Actions& newActions) override
    {
        card = newCard;
        actions = newActions;
        GetUIElement().SetWidth(width);
        GetUIElement().SetHeight(width);
    }
    void Populate(const SharedCard& newCard, bool /*showMax*/) override { card = newCard; }
    SharedCard GetMetaCard() const override { return card; }
    void LoadImage() override { hasAsked = true; }
    bool GetIsImageLoading() const override { return !loadsAtOnce; }

    SharedCard card;
    TRANSIENT Actions actions;
    bool hasAsked = false;
};

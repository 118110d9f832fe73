// XUIEventBonuses.h: what a play of an event can bring at most, and why.
#pragma once

#include <optional>
#include <string>

#include "engine/Callback.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/Widget.h"

class XUIButtonHelper;

class XUIEventBonuses final : public Widget
{
    REFLECTED_OBJECT(XUIEventBonuses)

public:
    struct Bonuses {
        std::string title;
        std::int64_t total = 0;
        std::string base; ///< the name of what it begins with
        std::string baseSprite;
        std::int64_t baseValue = 0;
        std::optional<std::int64_t> weapon; ///< nothing if it begins with that
        std::int64_t squad = 0;
        std::int64_t perks = 0;
        std::optional<std::int64_t> energy;   ///< nothing where none is staked
        std::optional<std::int64_t> overkill; ///< nothing while it isn't on

        bool operator==(const Bonuses&) const = default;
    };
    void Show(const Bonuses& bonuses);

    enum class Number { Damage, Limit, Weapon, Squad, Perks };
    /// The player taps a number: how it comes about, or how he gets more of it. Gets the button.
    TRANSIENT Callback<void(Number, XUIButtonHelper&)> onClick;

    Ref<UITextBlock> uiTextBlockTitle;
    Ref<UITextBlock> uiTextBlockTotal;
    Ref<UIImage> uiImageBase;
    Ref<UITextBlock> uiTextBlockBasePrompt;
    Ref<UITextBlock> uiTextBlockBase;
    Ref<UIElement> uiElementWeapon;
    Ref<UITextBlock> uiTextBlockWeapon;
    Ref<UITextBlock> uiTextBlockSquad;
    Ref<UITextBlock> uiTextBlockPerks;
    Ref<UIElement> uiElementEnergy;
    Ref<UITextBlock> uiTextBlockEnergy;
    Ref<UITextBlock> uiTextBlockOverkill;

    // ---- They lie over the numbers. A template has those that it wants; only the first one is ever shown

    MARKED(SafeUIAttribute) Ref<XUIButtonHelper> buttonDamage; ///< over the total, if it begins with the weapon,
    MARKED(SafeUIAttribute) Ref<XUIButtonHelper> buttonLimit;  ///< and if it doesn't
    MARKED(SafeUIAttribute) Ref<XUIButtonHelper> buttonWeapon;
    MARKED(SafeUIAttribute) Ref<XUIButtonHelper> buttonSquad;
    MARKED(SafeUIAttribute) Ref<XUIButtonHelper> buttonPerks;

protected:
    void WhenBound() override;
};

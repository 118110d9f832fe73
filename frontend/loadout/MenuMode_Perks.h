// MenuMode_Perks.h: the screen for perks: all that the player has, and those that he could have for the missions for which he has come.
#pragma once

#include "frontend/loadout/LoadoutScreen.h"
#include "frontend/loadout/XUILoadoutDetails.h"
#include "ui/widgets/pictures/XUIImageLoader.h"

class UIImage;
struct PerkCardDefinition;

/// A perk in full.
class XUISelectedPerk final : public XUILoadoutDetails
{
    REFLECTED_OBJECT(XUISelectedPerk)

public:
    Ref<UIImage> uiImageMain;
    Ref<UITextBlock> uiTextBlockAffinity; ///< whom it suits
    Ref<UITextBlock> uiTextBlockMode;     ///< in which missions it works

protected:
    void WhenBound() override;
    void ShowFace(const EquippableBaseCardDefinition& base) override;
    std::string Describe(const EquippableBaseCardDefinition& step, int slot) const override;
    void HideFace() override { imageLoader.CleanUp(); }

private:
    XUIImageLoader imageLoader;
};

class MenuMode_Perks final : public LoadoutScreen
{
public:
    MenuMode_Perks();

    std::string_view GetTutorialState() const override;

protected:
    std::vector<std::string> DoEnumerateAssets() const override;
    XUILoadoutCards::Settings DescribeCards() override;
    std::vector<std::string> GetHint(const EquippableBaseCardDefinition& base) const override;

private:
    /// Any are, if he only looks at them.
    bool IsForThese(const PerkCardDefinition& base) const;
    std::string FindGroup(const EquippableBaseCardDefinition& base, bool isOwned) const;
    std::string FindOtherUse(const EquippableBaseCardDefinition& base) const;
};

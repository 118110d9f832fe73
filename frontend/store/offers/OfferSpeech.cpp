/*
 * Turns the tagged text of an offer into the figure, name, rank and words shown beside it. The
 * offer's meta gives the first skin and weapon, tags override them, and the tuning constants fill
 * in for a plain figure. The tags are taken out of one working copy in turn, so what remains at
 * the end is the speech.
 */
#include "frontend/store/offers/OfferSpeech.h"

#include "core/StringHelper.h"
#include "tuning/MetaConsts.h"
#include "ui/text/TextManager.h"
#include "ui/text/TextTokens.h"

namespace
{

std::string GetText(const std::string& key)
{
    return key.empty() ? std::string() : TextManager::TokenisedMsg(key);
}

} // namespace

OfferSpeech OfferSpeech::Read(const OfferItemData& offer)
{
    const MetaConsts& consts = *MetaConstsManager::metaConsts;
    const OfferMeta& meta = offer.meta;
    OfferSpeech speech{.figure = {meta.offerCharacterSkin, meta.offerCharacterWeapon, ""}};
    std::string text = offer.OfferText();
    const auto take = [&text](std::string_view tag) {
        std::string value;
        ExtractToken(tag, text, value);
        return value;
    };
    speech.name = GetText(take("NAME:"));
    speech.rank = GetText(take("RANK:"));
    for (const char* unused : {"SPAWN:", "ENEMY:", "WEAPONSKIN:"}) // Stories have them.
        take(unused);
    for (const auto& [tag, field] :
         {std::pair("WEAPON:", &OfferController::Figure::weapon), std::pair("SKIN:", &OfferController::Figure::skin),
          std::pair("ANIM:", &OfferController::Figure::animation)})
        if (std::string value = take(tag); !value.empty())
            speech.figure.*field = std::move(value);
    // For these skins the animation is replaced too, even if a tag named one.
    const bool isUsual = speech.figure.skin.empty() || speech.figure.skin == "Girl" || speech.figure.skin == "skGirl";
    if (isUsual)
        speech.figure.skin = consts.onboardingCharSkin;
    if (isUsual || speech.figure.animation.empty())
        speech.figure.animation = consts.onboardingCharAnim;

    text = TextManager::TokenisedMsg(text);
    // Leading breaks go first, or the cut would leave nothing: "<BR>Hi<BR>Bye" becomes "Hi".
    // Without a break, min turns npos into the length, as erase would throw for npos.
    for (const std::string_view pause : {"<BR>", "<br>"}) {
        while (text.starts_with(pause))
            text.erase(0, pause.size());
        text.erase(std::min(text.find(pause), text.size()));
    }
    speech.text = std::move(text);
    return speech;
}

/*
 * Keeps a flag for whether the player holds the subscription card and answers from it which
 * benefits he has. EachFrame renews the flag once the cards have changed. The getters for benefits
 * go through FindBenefits, which picks the record of the player's group from vipData, and turn a
 * missing record into zero, false or an empty result. So benefits follow the cards only as of the
 * last EachFrame, while ValidateVIPCard asks the profile directly.
 */
#include "cards/VIPManager.h"

#include "cards/CardDefinition.h"
#include "data/BootFiles.h"
#include "data/DataFileProvider.h"
#include "data/ZubJson.h"
#include "platform/PushTopics.h"
#include "player/ProfileManager.h"
#include "tuning/MetaConsts.h"
#include "ui/text/TextManager.h"
#include "ui/text/TimeFormats.h"

namespace
{

const ServiceRegistration<VIPManager> service;
// Looks at the cards themselves, so the answer needs neither an instance of the manager nor an
// earlier EachFrame.
const HookFiller isVIP(PushTopics::isVIP, [] { return VIPManager::ValidateVIPCard(); });
const BootFiles files(ProfileManager::idBoot4, &VIPManager::LoadData);

constexpr std::string_view hardCurrencyCard = "miscSubHard";

} // namespace

void VIPManager::LoadData(IDataFileProvider& provider)
{
    provider.RequestDataFile2("VIP.JSON",
                              Bind([](const std::string& json) { VIPManager::vipData = ZubJson::ToRecords<SSVIPData>(json, "VIP.JSON"); }));
}

const VIPManager::SSVIPData* VIPManager::FindData(const std::vector<SSVIPData>& data, std::string_view group)
{
    // The search runs from the back, so of two records with the same vipID the later one wins.
    const auto last = std::find_if(data.rbegin(), data.rend(), [&](const SSVIPData& each) { return each.vipID == group; });
    if (last != data.rend())
        return &*last;
    // A file with a single record has no second one, so an unmatched group then gets null.
    return data.size() > 1 ? &data[1] : nullptr;
}

bool VIPManager::GetIsEnabled() const
{
    const MetaConsts& consts = *MetaConstsManager::metaConsts;
    // This comes before the experiment and the switches: a subscriber still sees his subscription
    // when his group is "control".
    if (isVIP)
        return true;
    if (consts.exp20Data.Value() == "control")
        return false;
    return consts.uiVIPEnabled || (consts.uiVIPEnabledZubOnly && ProfileManager::Instance()->GetProfile().IsStaff());
}

bool VIPManager::ValidateVIPCard()
{
    return ProfileManager::Instance()->HasCard(subscriptionCard);
}

bool VIPManager::ValidateVIPCard(const SharedCards& cards)
{
    return std::ranges::any_of(cards, [](const SharedCard& card) { return card->fID == subscriptionCard; });
}

std::string VIPManager::GetTimeLeft()
{
    const SharedCard card = ProfileManager::Instance()->FindCard(subscriptionCard);
    if (!card || card->timeStamps.empty() || !card->timeStamps.front().IsInTheFuture())
        return "";
    // Rounds up, so a rest of less than a millisecond doesn't shrink to zero.
    return FormatTimeLong(std::chrono::ceil<std::chrono::milliseconds>(card->timeStamps.front().SpanToServer()));
}

const VIPManager::SSVIPData* VIPManager::FindBenefits(bool preview) const
{
    // A preview lifts only the condition of being a VIP. The group still picks the record, and
    // null remains possible.
    return isVIP || preview ? FindData(*vipData, MetaConstsManager::metaConsts->exp20Data.Value()) : nullptr;
}

std::optional<VIPManager::VIPSetup> VIPManager::GetVIPSetup(bool preview) const
{
    const SSVIPData* data = FindBenefits(preview);
    if (!data)
        return std::nullopt;
    // Since isVIP is needed too, includesGold stays false in a preview for someone who is no VIP.
    return VIPSetup{*data, isVIP && ProfileManager::Instance()->HasCard(hardCurrencyCard)};
}

float VIPManager::GetEnergyRecharge(bool preview) const
{
    const SSVIPData* data = FindBenefits(preview);
    return data ? data->energyRechargeInc : 0;
}

float VIPManager::GetCampaignCashInc(bool preview) const
{
    const SSVIPData* data = FindBenefits(preview);
    return data ? data->campaignCashInc : 0;
}

float VIPManager::GetWeaponUpgradeInc(bool preview) const
{
    const SSVIPData* data = FindBenefits(preview);
    return data ? data->weaponUpgradeInc : 0;
}

bool VIPManager::GetVIPWeapons(bool preview) const
{
    const SSVIPData* data = FindBenefits(preview);
    return data && data->vipGuns;
}

bool VIPManager::GetFourthPerkSlot(bool preview) const
{
    const SSVIPData* data = FindBenefits(preview);
    return data && data->perkSlot;
}

std::vector<std::string> VIPManager::GetSignUpRewards(bool preview) const
{
    const SSVIPData* data = FindBenefits(preview);
    return data ? data->signUpRewards : std::vector<std::string>();
}

std::vector<std::string> VIPManager::GetOfferList()
{
    const std::string& type = MetaConstsManager::metaConsts->vipOfferID_Default;
    // An unset constant gives an empty list, not a list with one empty type.
    return type.empty() ? std::vector<std::string>() : std::vector{type};
}

float VIPManager::GetAdjustedProduceRate(const CardDefinition& cardDef)
{
    const bool isEnergy = MetaCard::IsEnergy(cardDef.friendlyID);
    const float increase = isEnergy && ValidInstance() ? Instance()->GetEnergyRecharge(false) : 0;
    // With an increase of 20, a rate of 50 becomes 50 * 1.2 = 60. Cards other than energy, and a
    // missing manager, leave the rate as it is.
    return increase > 0 ? cardDef.produceRate * (1 + increase / 100) : cardDef.produceRate;
}

std::string VIPManager::GetVersionedUIText(std::string_view textKey)
{
    return TextManager::Msg(GetVersionedUITextKey(textKey));
}

void VIPManager::EachFrame()
{
    // Comparing versions keeps the search for the card out of frames in which nothing changed.
    if (!ProfileManager::ProfileValid() || cardsVersion == ProfileManager::CardsVersion())
        return;
    cardsVersion = ProfileManager::CardsVersion();
    const bool isNow = ValidateVIPCard();
    // Stores the new state and compares it with the old in one step. As the flag starts as false,
    // a player without a subscription causes no change at the start.
    if (std::exchange(isVIP, isNow) == isNow)
        return;
    Log::Info(fmt::format("#### VIPManager - Change in active state - now {}", isNow ? "True" : "False"));
    IncreaseCacheVersion();
    PushTopics::Sync();
}

#include "cards/VIPManager.described.h"

/*
 * Lets scripts decide what the player is offered, in two ways that end in the same dialogs. For a
 * spot, the registered script runs and leaves a choice by queueOffer or queueGacha, and
 * ShowOfferSpot shows that choice once the script has ended. For a way between two screens, the
 * best matching script runs in an interpreter that is kept, and calls requestOffer or
 * requestGacha, which show something while the script is running. The functions at the end are
 * what scripts call; the hooks after them tie the transitions to ScreenSteps.
 */
#include "frontend/store/offers/InterstitialOfferManager.h"

#include "core/StringHelper.h"
#include "flow/menus/ScreenSteps.h"
#include "frontend/store/offers/DynamicOfferManager.h"
#include "frontend/store/packs/ModalDialog_CardPack.h"
#include "frontend/store/vip/ModalDialog_PurchaseVIP.h"
#include "frontend/tutorial/TutorialManager.h"
#include "scripting/miniscript/Interpreter.h"
#include "scripting/miniscript/MiniScriptManager.h"
#include "tuning/MetaConsts.h"

namespace
{

// A value that has no enumerator gives an empty text.
std::string GetModeName(MenuModes mode)
{
    const reflect::Enumerator* enumerator = reflect::TypeOf<MenuModes>()->FindEnumerator(static_cast<std::int64_t>(mode));
    return enumerator ? std::string(enumerator->name) : std::string();
}

/// Of "MenuController.MenuModes.map", too.
std::optional<MenuModes> FindMode(std::string_view name)
{
    // "MenuController.MenuModes.map" is looked up as "map". Without a dot, rfind gives npos, and
    // npos + 1 wraps to 0, so the whole name is used.
    const reflect::Enumerator* mode = reflect::TypeOf<MenuModes>()->FindEnumerator(name.substr(name.rfind('.') + 1));
    return mode ? std::optional(static_cast<MenuModes>(mode->value)) : std::nullopt;
}

} // namespace

// ---- Spots

Task<> InterstitialOfferManager::ShowOfferSpot(std::string spot, Map<std::string, std::string> globals)
{
    const Ref<InterstitialOfferManager> self = Instance();
    // A choice left from before must not be shown if the script queues nothing this time.
    self->choices.erase(spot);
    const std::string* script = self->spotScripts.TryGet(spot);
    if (!script || !*TutorialManager::enableTutorial)
        co_return;
    ScriptGlobals values;
    for (auto& [name, value] : globals)
        values[name] = std::move(value);
    co_await MiniScriptManager::Instance()->RunMiniScriptAsync(*script, std::move(values));
    const Choice* found = self->choices.TryGet(spot);
    if (!found)
        co_return;
    // Copied, because the next line destroys what found points to.
    const Choice choice = *found;
    self->choices.erase(spot);
    // Each Queue function replaces the whole Choice, so an empty offer means that the pack counts.
    if (choice.offer)
        co_await ShowOffer(*choice.offer);
    else
        co_await ShowGacha(choice.pack);
}

Task<> InterstitialOfferManager::ShowAfterMatch(MenuModes screen, std::string spot)
{
    // The spot's script only runs after the VIP dialog has closed, so the two never cover each
    // other.
    if (ModalDialog_PurchaseVIP::GetAutoShowVIP(screen, screen, true))
        co_await ModalDialog_PurchaseVIP::Open(false);
    co_await ShowOfferSpot(std::move(spot));
}

void InterstitialOfferManager::RegisterScriptToOfferSpot(const std::string& spot, const std::string& script)
{
    // Overwrites an earlier script, unlike RegisterScriptToTransition, which keeps the first.
    spotScripts[spot] = script;
}

void InterstitialOfferManager::QueueOffer(const std::string& spot, OfferData offer)
{
    // With the variant "b", "Starter" becomes "StarterB"; with "control", in capitals or not, it
    // stays "Starter". This applies to queued offers only: requestOffer passes its type on
    // unchanged.
    if (offer.type == "Starter")
        if (const std::string& variant = MetaConstsManager::metaConsts->expm02Data; !StringHelper::EqualsIgnoreCase(variant, "control"))
            offer.type += StringHelper::ToUpper(variant);
    choices[spot] = {.offer = std::move(offer)};
}

void InterstitialOfferManager::QueueGacha(const std::string& spot, const std::string& pack)
{
    // Leaves offer empty, which is how ShowOfferSpot recognizes a pack.
    choices[spot] = {.pack = pack};
}

// ---- Between screens

void InterstitialOfferManager::RegisterScriptToTransition(const std::string& script, MenuModes from, MenuModes to)
{
    // A script that registers the same way again adds nothing.
    if (std::ranges::none_of(transitions, [&](const Transition& each) { return each.from == from && each.to == to; }))
        transitions.push_back({.from = from, .to = to, .script = script});
}

const InterstitialOfferManager::Transition* InterstitialOfferManager::FindTransition(MenuModes from, MenuModes to) const
{
    using enum MenuModes;
    // From the most exact to the most general. For map to another screen, an entry "any to that
    // screen" wins over "map to any", whichever was registered first.
    for (const auto& [first, second] : {std::pair(from, to), std::pair(any, to), std::pair(from, any), std::pair(any, any)})
        for (const Transition& each : transitions)
            if (each.from == first && each.to == second)
                return &each;
    return nullptr;
}

Task<> InterstitialOfferManager::RequestOffer(MenuModes from, MenuModes to)
{
    const Transition* transition = FindTransition(from, to);
    if (!transition)
        co_return;
    // Copied, because a script may register more transitions during the waits below, and the
    // vector would then move its elements.
    const std::string path = transition->script;
    std::shared_ptr<Interpreter> script = interpreters[path];
    // The right side is done first, so the map is only looked up again after the wait, and no
    // reference into it is held meanwhile.
    if (!script) // If it can't be had, it's tried again the next time.
        script = interpreters[path] = co_await MiniScriptManager::Instance()->LoadMiniScriptAsync(path);
    // The script sees the names of both screens, so one registered for "any" can still tell them
    // apart.
    co_await MiniScriptManager::ExecuteAsync(script, {{"prevMode", GetModeName(from)}, {"nextMode", GetModeName(to)}});
}

// ---- Showing

Task<> InterstitialOfferManager::ShowOffer(OfferData offer)
{
    const Ref<DynamicOfferManager> offers = DynamicOfferManager::Instance();
    // The manager's rules may refuse, and then this ends without showing anything.
    if (auto data = co_await offers->RequestOffer(offer.type, offer.skip))
        co_await offers->PresentOffer(std::move(*data));
}

Task<> InterstitialOfferManager::ShowGacha(std::string id)
{
    if (auto pack = CardEventManager::Instance()->Find(id))
        co_await ModalDialog_CardPack::Sell(std::move(*pack));
}

// ---- The functions of scripts

namespace
{

/// Nothing for what is no text.
std::optional<std::string> GetText(const IntrinsicCall& call, std::size_t argument)
{
    // A number isn't turned into text; it counts as missing.
    const auto* text = call.arguments[argument].As<ScriptString>();
    return text ? std::optional<std::string>(text->text) : std::nullopt;
}

// Anything but a number counts as false, so a rule is only skipped if the script says so with a
// number other than 0.
bool GetFlag(const IntrinsicCall& call, std::size_t argument)
{
    const ScriptValue value = call.arguments[argument];
    return value.IsNumber() && value.AsNumber() != 0;
}

/// The three flags, from that argument on.
OfferSkip GetSkip(const IntrinsicCall& call, std::size_t argument)
{
    return {.coolDown = GetFlag(call, argument), .tutorial = GetFlag(call, argument + 1), .repeatCount = GetFlag(call, argument + 2)};
}

ScriptValue RequestOffer(IntrinsicCall& call)
{
    // The task covers asking and showing, unlike queueOffer, which only stores the choice and
    // returns.
    return call.WaitFor(InterstitialOfferManager::ShowOffer({GetText(call, 0).value_or(""), GetSkip(call, 1)}));
}

ScriptValue RequestGacha(IntrinsicCall& call)
{
    return call.WaitFor(InterstitialOfferManager::ShowGacha(GetText(call, 0).value_or("")));
}

ScriptValue QueueOffer(IntrinsicCall& call)
{
    const auto spot = GetText(call, 0);
    // Without both texts nothing is queued, and the script goes on. The flags begin at 2 here,
    // after the spot and the type.
    if (const auto type = GetText(call, 1); type && spot)
        InterstitialOfferManager::Instance()->QueueOffer(*spot, {*type, GetSkip(call, 2)});
    return {};
}

ScriptValue QueueGacha(IntrinsicCall& call)
{
    const auto spot = GetText(call, 0);
    if (const auto pack = GetText(call, 1); pack && spot)
        InterstitialOfferManager::Instance()->QueueGacha(*spot, *pack);
    return {};
}

ScriptValue RegisterTransition(IntrinsicCall& call)
{
    const auto script = GetText(call, 0), from = GetText(call, 1), to = GetText(call, 2);
    const auto fromMode = from ? FindMode(*from) : std::nullopt, toMode = to ? FindMode(*to) : std::nullopt;
    // A name that is no mode drops the registration without an error.
    if (script && fromMode && toMode)
        InterstitialOfferManager::Instance()->RegisterScriptToTransition(*script, *fromMode, *toMode);
    return {};
}

ScriptValue RegisterSpot(IntrinsicCall& call)
{
    const auto spot = GetText(call, 0);
    if (const auto script = GetText(call, 1); script && spot)
        InterstitialOfferManager::Instance()->RegisterScriptToOfferSpot(*spot, *script);
    return {};
}

// The order of the parameters must match the indices that the functions read: skipCooldown is at 1
// in requestOffer, but at 2 in queueOffer.
const IntrinsicRegistration intrinsics[] = {
    IntrinsicRegistration({"requestOffer", {{"offerType"}, {"skipCooldown"}, {"skipTutorial"}, {"skipRepeat"}}, RequestOffer}),
    IntrinsicRegistration({"requestGacha", {{"gacha"}}, RequestGacha}),
    IntrinsicRegistration({"queueOffer", {{"ctx"}, {"offerID"}, {"skipCooldown"}, {"skipTutorial"}, {"skipRepeat"}}, QueueOffer}),
    IntrinsicRegistration({"queueGacha", {{"ctx"}, {"offerID"}}, QueueGacha}),
    IntrinsicRegistration({"registerInterstitialOfferOnTransition", {{"scriptPath"}, {"fromMode"}, {"toMode"}}, RegisterTransition}),
    IntrinsicRegistration({"registerOfferSpot", {{"spotID"}, {"scriptPath"}}, RegisterSpot}),
};

const ServiceRegistration<InterstitialOfferManager> service;
// RequestOffer itself doesn't look at enableTutorial, so the check belongs here, with the question
// whether there is a script for the way.
const HookFiller<InterstitialOfferManager> scriptedOffer[]{
    {ScreenSteps::scriptedOffer.isDue, [](const InterstitialOfferManager& self, MenuModes from,
                                          MenuModes to) { return *TutorialManager::enableTutorial && self.FindTransition(from, to); }},
    {ScreenSteps::scriptedOffer.show, &InterstitialOfferManager::RequestOffer},
};

} // namespace

#include "frontend/store/offers/InterstitialOfferManager.described.h"

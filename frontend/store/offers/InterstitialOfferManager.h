// InterstitialOfferManager.h: scripts choose what the player is offered between two screens, and at certain spots within one.
//
//     co_await InterstitialOfferManager::ShowOfferSpot("startMission", {{"region", "RegionMDE"}});
//
// sample/scripts/RegisterInterstitialOffers.mini tells which script is asked when. Who wants to come to the menus at once is asked nothing:
// see TutorialManager::enableTutorial.
#pragma once

#include "cards/CardEventManager.h"
#include "core/MenuModes.h"
#include "frontend/store/offers/OfferRules.h"

class Interpreter;

class InterstitialOfferManager final : public MonoSingletonAuto<InterstitialOfferManager>
{
    REFLECTED_OBJECT(InterstitialOfferManager)

public:
    /// The spot's script chooses, and the player sees it, if there is something. Ends when he is done with it. The script finds the globals
    /// as variables.
    static Task<> ShowOfferSpot(std::string spot, Map<std::string, std::string> globals = {});
    /// On that screen, after a match: once a day the player is offered to be a VIP, and then the spot has its turn.
    static Task<> ShowAfterMatch(MenuModes screen, std::string spot);
    /// Shows what the script of the way from one screen to another chooses.
    Task<> RequestOffer(MenuModes from, MenuModes to);

    // ---- What scripts say

    struct OfferData {
        std::string type;
        OfferSkip skip = {};
    };
    struct Transition {
        MenuModes from = MenuModes::any;
        MenuModes to = MenuModes::any;
        std::string script;
    };
    /// Null if there is none for this way.
    const Transition* FindTransition(MenuModes from, MenuModes to) const;
    /// "any" stands for each screen. The first script for a way counts.
    void RegisterScriptToTransition(const std::string& script, MenuModes from, MenuModes to);
    /// The last one counts.
    void RegisterScriptToOfferSpot(const std::string& spot, const std::string& script);
    // One of both at most for each spot: the last one.
    void QueueOffer(const std::string& spot, OfferData offer);
    void QueueGacha(const std::string& spot, const std::string& pack);

    /// By the pack's id or that of its purchase. Ends at once if it has no turn.
    static Task<> ShowGacha(std::string id);
    /// Asks for an offer, and shows it.
    static Task<> ShowOffer(OfferData offer);

private:
    struct Choice {
        std::optional<OfferData> offer;
        std::string pack; ///< if there is no offer
    };

    std::vector<Transition> transitions;
    Map<std::string, std::shared_ptr<Interpreter>> interpreters; ///< of their scripts, whose variables stay from one way to the next
    Map<std::string, std::string> spotScripts;
    Map<std::string, Choice> choices; ///< by spot
};

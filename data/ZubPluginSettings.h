// ZubPluginSettings.h: under which names and keys this game is known to the services that it may use.
#pragma once

#include <string>

#include "engine/Reflect.h"

/// All are empty unless the package's "ZubPluginSettings.json" tells them. Whoever has the game can read that file: no secret belongs
/// there.
struct ZubPluginSettings {
    REFLECTED(ZubPluginSettings)

    /// Read when it is first asked for.
    static const ZubPluginSettings& Instance();

    // ---- Analytics

    std::string keenSandboxProjectID;
    std::string keenSandboxProjectWriteKey;
    std::string keenProductionProjectID;
    std::string keenProductionProjectWriteKey;
    std::string flurryAndroidAPIKey;
    std::string flurryIosAPIKey;
    std::string amplitudeAPIKeyDev;
    std::string amplitudeAPIKeyProd;

    // ---- Adverts

    std::string vantorAdsAndroidGameID;
    std::string vantorAdsIosGameID;
    std::string fanAndroidPlacementID;
    std::string fanIosPlacementID;
    std::string adColonyAndroidAppID;
    std::string adColonyAndroidZoneID;
    std::string adColonyIosAppID;
    std::string adColonyIosZoneID;
    std::string adColonySandboxAppID;
    std::string adColonySandboxZoneID;
    std::string chartboostAndroidAppID;
    std::string chartboostIosAppID;
    std::string vungleAndroidGameID;
    std::string vungleIosGameID;
    std::string leadboltAndroidGameID;
    std::string leadboltIosGameID;
    std::string fuseAndroidZoneID;
    std::string fuseIosZoneID;
    std::string fyberAndroidAppID;
    std::string fyberIOSAppID;
    std::string fyberStagingAndroidAppID;
    std::string fyberStagingIOSAppID;

    // ---- Players

    std::string twitterKey;
    std::string facebookDisplayName;
    std::string zendeskUrl; ///< of the help desk
    std::string zendeskApplicationId;
    std::string zendeskOauthClientId;
    std::string iosUniversalLink;

    // ---- Stores

    std::string steamAppID;
    std::string steamDepotID;
    std::string steamBundleIdentifier = "com.dwo.*";
};

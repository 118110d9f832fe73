// DataCollection.h: a few events that the game's publisher wants of each player, some with names and e-mail addresses.
#pragma once

#include "core/IGameFlow.h"
#include "core/Singletons.h"
#include "engine/Json.h"

/// Without the settings "dataCollectionAddress", which ends in a slash, and "dataCollectionKey" nothing is collected. Reports wait in an
/// encrypted file until the service has them. Those with a name or an e-mail address are never made of a minor.
class DataCollection final : public MonoSingletonAuto<DataCollection>, public IGameFlow
{
    REFLECTED_OBJECT(DataCollection)

public:
    /// What isn't known is empty.
    struct Person {
        std::string email = {};
        std::string firstName = {};
        std::string lastName = {};
    };

    void TrackSessionStart();
    /// Each attribution is told once, after the login if it comes before that.
    void TrackAppInstall(const std::string& attribution);
    /// By the rules of the player's country.
    void TrackUserAge(int age);
    void TrackIsMinor(bool isMinor);
    /// Also makes his record in the consent service.
    void TrackFacebookConnected(const Person& person);
    void TrackSweepstakesEntry(const Person& person, const std::string& sweepsId, std::int32_t quantity);
    /// Each step is told once.
    void TrackFtueProgress(std::int32_t step);
    void TrackMarketingOptIn(bool optIn, const Person& person);
    /// Throws std::invalid_argument if one of the fields is among those that each report has.
    void TrackCustomPayload(const JsonMembers& fields);

    struct OperatingSystem {
        std::string name;
        std::string version;
        bool operator==(const OperatingSystem&) const = default;
    };
    /// Of a system's own description: "ANDROID" and "10". A description that names none of the known systems is the name.
    static OperatingSystem ReadOperatingSystem(const std::string& description);

    void EachFrame() override;
    Task<> OnProfileReady(int bootCount) override;

    /// Beyond that the latest are lost.
    static constexpr std::size_t mostWaiting = 500;

private:
    struct Report {
        REFLECTED(Report)
        std::string service; ///< the end of its address
        std::string envelope;
    };

    /// Fields that are empty are left out.
    void Track(std::string_view eventName, const JsonMembers& fields, std::string_view service = "userdb");
    JsonMembers MakeStandardFields(std::string_view eventName) const;
    Task<> PostAll();
    void Load();
    void Save() const;

    std::string playerId; ///< empty: nothing is collected
    std::string earlyAttribution;
    std::vector<Report> reports;
    bool isLoaded = false;
    TaskHandle posting;
    double nextPost = 0; ///< in seconds since the start
};

// LoginRequests.h: what the game says to its server when it boots. What the replies tell goes to the ProfileManager.
#pragma once

#include "server/RequestHandle.h"

/// How a login names the device, and the player's account with the platform's game services; texts are empty where there is none.
struct LoginIDs {
    std::string accountID;
    std::string provider; ///< a code for those services, or "A" for none
    std::string deviceID;
    std::string provider2;
};

/// Tells which version of the game this is, on what device.
std::shared_ptr<RequestHandle> RequestServerStatus();
/// For the profile that the device holds.
std::shared_ptr<RequestHandle> RequestLogIn2(const LoginIDs& ids);
/// A new profile, or the one that the account belongs to. Its identity is on the device before the request completes, unless it
/// can't be saved yet: see UnsavedIdentity.h.
std::shared_ptr<RequestHandle> RequestCreateProfile2(const LoginIDs& ids);
/// How the profile and the account belong together.
std::shared_ptr<RequestHandle> RequestQueryGameCentre2(const LoginIDs& ids, RequestHandle::Listener listener = {});

/// All that the server knows of the player. It may go on with a match that a crash has cut off.
std::shared_ptr<RequestHandle> RequestProfile2(bool rejoinPvP, RequestHandle::Listener listener = {});
std::shared_ptr<RequestHandle> RequestProfile(RequestHandle::Listener listener = {});
/// The constants that may change in a running game.
std::shared_ptr<RequestHandle> RequestHotTweak(RequestHandle::Listener listener = {});
/// Throws std::runtime_error if the server has declined. All else can go on without what was asked for, but nobody can play without being
/// somebody.
void CheckAccepted(const RequestHandle& request);

/// As older servers know it: now the probe tells the time, see ServerProbe.
std::shared_ptr<RequestHandle> RequestServerTime(RequestHandle::Listener listener = {});

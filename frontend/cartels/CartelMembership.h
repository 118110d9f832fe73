// CartelMembership.h: how the player comes into a cartel and leaves it: with all questions, refusals and what follows.
//
//     World::StartTask(JoinCartel(cartel.internalID));
//
// Whoever shows his cartel hears of changes by SocialServices::playerCartelChanged, also if somebody has thrown him out or let him in.
#pragma once

#include <memory>

#include "engine/Task.h"
#include "server/MetaID.h"

class RequestHandle;
struct MetaCartel;
struct MetaCartelMember;

// Each of these shows the wait sign, and leads the player to where he sees what has become of it. Only one goes on at a time: the others
// are declined.

/// Asks a closed cartel to let him in, which is Done once it has got that. He waits for its answer then.
Task<Outcome> JoinCartel(MetaID cartel);
/// He is asked whether he wants to.
Task<Outcome> LeaveCartel();
/// For a request of another kind that makes him a member, such as the answer to an invitation.
Task<Outcome> AwaitJoin(std::shared_ptr<RequestHandle> request);

/// A button by which he joins.
struct CartelJoinButton {
    const char* text; ///< the key
    bool isEnabled;   ///< not while he is in a cartel, or waits for the answer of this one
};
CartelJoinButton GetCartelJoinButton(const MetaCartel& cartel);
/// The cartel that he has asked to let him in has answered, or he doesn't want to any more.
void ForgetCartelJoinRequest();

/// The way back leads to no event of the cartel in which he was.
void LeaveEvents();

/// How long he has been in it.
std::int64_t GetMembershipSeconds(const MetaCartelMember& member);

/// Keeps the player's cartel in one state while a request may change it, so that nobody takes that for the work of others.
class OwnCartelChange
{
public:
    /// Throws std::logic_error while there is another one.
    OwnCartelChange();
    ~OwnCartelChange();
    OwnCartelChange(const OwnCartelChange&) = delete;

    /// The server has done it. Without this, a cartel that has changed meanwhile was changed by others.
    static void SetDone();
    static int CountDone();

    static bool IsUnderWay();
};

// ServerErrors.h: why the game server, or the way to it, failed.
#pragma once

#include <cstdint>
#include <string>

/// Their names are parts of the keys of the texts that players see.
enum class ServerErrorType : std::int32_t {
    None = 0,
    NetworkError = 1,
    ServerRefused = 2,
    TimeOut = 3,
    UserCancel = 4,
    MultipleActiveLogIns = 5,
    ForcedUpdate = 6, ///< the message is the address of the new version's page
    MalformedData = 7,
    ServerMaintenance = 8, ///< the message is the server's time at which it ends
    KickedFromCartel = 9,
    DataUpdate = 10,
    ProfileError4 = 11,
    ProfileError5 = 12,
    ProfileError7 = 13,
    AppStoreError = 14,
    ChatRoomDeleted = 15,
    ProfileBlocked = 16, ///< the message is "id", "id:until" or "id:until:reason", with a time of the server
    DeviceUnsupported = 17,
    NoConnection = 18,
    Portal = 19,        ///< something else answers in the server's place, such as the sign-in page of a hotel
    GracefulFail = 20,  ///< the server declined a request, and all else goes on
    BeingAttacked = 21, ///< the message is the server's time at which it ends
    Flush = 22,         ///< the request was never sent, since an earlier one had failed for good
    ForceNewProfile = 23,
};

/// Whether only one request has failed, and all else goes on.
constexpr bool IsDecline(ServerErrorType type)
{
    return type == ServerErrorType::GracefulFail || type == ServerErrorType::ChatRoomDeleted;
}

/// Why the game leaves its menus and boots again.
struct RestartReason {
    ServerErrorType serverError = ServerErrorType::None;
    std::string errorData = {};
};

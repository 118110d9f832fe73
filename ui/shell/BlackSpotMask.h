// BlackSpotMask.h: the features that players with a black spot don't have, as bits of MetaConsts::uiBlackSpotMask.
#pragma once

#include <cstdint>

inline constexpr std::int32_t bsMaskNone = 0;
inline constexpr std::int32_t bsMaskTopStrip = 1; ///< their experience isn't shown
inline constexpr std::int32_t bsMaskCartelMember = 2;
inline constexpr std::int32_t bsMaskChatGlobal = 4;
inline constexpr std::int32_t bsMaskChatCartel = 8;
inline constexpr std::int32_t bsMaskFriends = 16;
inline constexpr std::int32_t bsMaskChatPrivate = 32;
inline constexpr std::int32_t bsMaskCartelEdit = 64;

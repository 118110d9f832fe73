// Hardware.h: well-known devices, with which others are compared.
#pragma once

#include <cstdint>

// Gives well-known devices a speed level by position: a device's number less one picks its digit
// from a string in Hardware.cpp. The enumerators and the digits must therefore keep the same order
// and count.
class Hardware
{
public:
    // Starts at 1 because the lookup subtracts one: iPhone4S is 3, so it reads the digit at index
    // 2.
    enum class iDevice : std::uint8_t {
        iPhone3GS = 1,
        iPhone4,
        iPhone4S,
        iPhone5,
        iPhone5C,
        iPhone5S,
        iPhone6,
        iPhone6Plus,
        iPhoneSE1,
        iPhone6S,
        iPhone6SPlus,
        iPhone7,
        iPhone7Plus,
        iPhone8,
        iPhone8Plus,
        iPhoneX,
        iPhoneXS,
        iPhoneXSMax,
        iPhoneXR,
        iPhone11,
        iPhone11Pro,
        iPhone11ProMax,
        iPad1,
        iPad2,
        iPad3,
        iPad4,
        iPad5,
        iPad6,
        iPad7,
        iPadAir1,
        iPadAir2,
        iPadPro1,
        iPadPro2,
        iPadPro3,
        iPadPro10Inch1,
        iPadPro10Inch2,
        iPadPro11Inch,
        iPadMini1,
        iPadMini2,
        iPadMini3,
        iPadMini4,
        iPodTouch3,
        iPodTouch4,
        iPodTouch5,
        iPodTouch6,
        iPodTouch7
    };

    /// How fast it is, from 0 to 9.
    static int DeviceCapsPerfLevel(iDevice device);
};

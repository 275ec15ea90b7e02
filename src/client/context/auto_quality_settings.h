#pragma once

#include <string>

#include "engine/core/enum.h"

namespace Vornholt::Game::Client {

/// Chooses the quality level, once per process, and tells what the device is.
struct AutoQualitySettings {
    CLASS_ENUM(DeviceType, int32_t, IPad1, IPad2, IPad3, IPad4, IPadMini, IPadMini2, IPhoneOldGeneration,
               IPhoneNewGeneration, Unknown);
    CLASS_ENUM(DeviceOS, int32_t, IOS6, IOS7, Unknown);

    static inline bool QualityLevelWasAdjusted = false;
    /// The engine's level before the choice.
    static inline int StartupQualityLevel = -1;
    static inline int ChosenQualityLevel = 7;

    static void AdjustQualityLevelIfNecessary();
    static bool IsStrongDevice();
    /// Logs all that the system says of itself, and answers the same text.
    static std::string logDeviceInfo();

    static DeviceType GetDeviceType();
    static DeviceOS GetDeviceOS();
};

}  // namespace Vornholt::Game::Client

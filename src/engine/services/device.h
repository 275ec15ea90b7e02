#pragma once

#include <string>
#include <vector>

#include "engine/core/enum.h"

#include "engine/core/fields.h"

namespace Engine {

ENUM(RuntimePlatform, int32_t, Windows, Linux, MacOSX, IOS, Android);

ENUM(SystemLanguage, int32_t, Afrikaans, Arabic, Basque, Belarusian, Bulgarian, Catalan, Chinese, Czech, Danish, Dutch,
     English, Estonian, Faroese, Finnish, French, German, Greek, Hebrew, Hungarian, Icelandic, Indonesian, Italian,
     Japanese, Korean, Latvian, Lithuanian, Norwegian, Polish, Portuguese, Romanian, Russian, SerboCroatian, Slovak,
     Slovenian, Spanish, Swedish, Thai, Turkish, Ukrainian, Vietnamese, ChineseSimplified, ChineseTraditional, Unknown);

/// What hardware and system say of themselves. The graphics part is filled in when the window opens.
struct SystemInfo {
    std::string deviceModel, deviceName, deviceType = "Desktop", deviceUniqueIdentifier;
    int32_t graphicsDeviceID = 0;
    std::string graphicsDeviceName, graphicsDeviceType = "Null", graphicsDeviceVendor;
    int32_t graphicsDeviceVendorID = 0;
    std::string graphicsDeviceVersion;
    int32_t graphicsMemorySize = 0;  // megabytes
    bool graphicsMultiThreaded = false;
    int32_t graphicsShaderLevel = 0, maxTextureSize = 0;
    std::string npotSupport = "None", operatingSystem;
    int32_t processorCount = 0;
    std::string processorType;
    int32_t supportedRenderTargetCount = 0;
    bool supports3DTextures = false, supportsComputeShaders = false, supportsImageEffects = false;
    bool supportsInstancing = false, supportsRenderTextures = false, supportsShadows = false;
    int32_t supportsStencil = 0, systemMemorySize = 0;  // megabytes

    /// In the order in which reports list them.
    static void Fields(auto&& f) {
        using S = SystemInfo;
        f(Member<&S::deviceModel>);
        f(Member<&S::deviceName>);
        f(Member<&S::deviceType>);
        f(Member<&S::deviceUniqueIdentifier>);
        f(Member<&S::graphicsDeviceID>);
        f(Member<&S::graphicsDeviceName>);
        f(Member<&S::graphicsDeviceType>);
        f(Member<&S::graphicsDeviceVendor>);
        f(Member<&S::graphicsDeviceVendorID>);
        f(Member<&S::graphicsDeviceVersion>);
        f(Member<&S::graphicsMemorySize>);
        f(Member<&S::graphicsMultiThreaded>);
        f(Member<&S::graphicsShaderLevel>);
        f(Member<&S::maxTextureSize>);
        f(Member<&S::npotSupport>);
        f(Member<&S::operatingSystem>);
        f(Member<&S::processorCount>);
        f(Member<&S::processorType>);
        f(Member<&S::supportedRenderTargetCount>);
        f(Member<&S::supports3DTextures>);
        f(Member<&S::supportsComputeShaders>);
        f(Member<&S::supportsImageEffects>);
        f(Member<&S::supportsInstancing>);
        f(Member<&S::supportsRenderTextures>);
        f(Member<&S::supportsShadows>);
        f(Member<&S::supportsStencil>);
        f(Member<&S::systemMemorySize>);
    }
};

/// The machine and how this process was started. Read from the system at first use; tests and developer settings write
/// what they need.
struct Device {
    RuntimePlatform Platform = RuntimePlatform::Linux;
    bool RunsInEditor = false;
    SystemLanguage Language = SystemLanguage::Unknown;
    std::string UserName, HostName;
    SystemInfo System;

    std::vector<std::string> Arguments;  // the program's name first
    std::string PersistentDataFolder;    // what is written here survives updates
    /// The folder of the resources, wherever the program was started.
    std::string ShippedFilesFolder;

    static Device& Current();
};

}  // namespace Engine

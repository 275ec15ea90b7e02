#pragma once

#include <string>
#include <vector>

#include "engine/core/enum.h"

namespace Engine {

ENUM(RuntimePlatform, int32_t, Windows, Linux, MacOSX, IOS, Android);

ENUM(SystemLanguage, int32_t, Afrikaans, Arabic, Basque, Belarusian, Bulgarian, Catalan, Chinese, Czech, Danish, Dutch,
     English, Estonian, Faroese, Finnish, French, German, Greek, Hebrew, Hungarian, Icelandic, Indonesian, Italian,
     Japanese, Korean, Latvian, Lithuanian, Norwegian, Polish, Portuguese, Romanian, Russian, SerboCroatian, Slovak,
     Slovenian, Spanish, Swedish, Thai, Turkish, Ukrainian, Vietnamese, ChineseSimplified, ChineseTraditional, Unknown);

/// What hardware and system say of themselves. The graphics part is filled in by whoever opens a window.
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
        f("deviceModel", &S::deviceModel);
        f("deviceName", &S::deviceName);
        f("deviceType", &S::deviceType);
        f("deviceUniqueIdentifier", &S::deviceUniqueIdentifier);
        f("graphicsDeviceID", &S::graphicsDeviceID);
        f("graphicsDeviceName", &S::graphicsDeviceName);
        f("graphicsDeviceType", &S::graphicsDeviceType);
        f("graphicsDeviceVendor", &S::graphicsDeviceVendor);
        f("graphicsDeviceVendorID", &S::graphicsDeviceVendorID);
        f("graphicsDeviceVersion", &S::graphicsDeviceVersion);
        f("graphicsMemorySize", &S::graphicsMemorySize);
        f("graphicsMultiThreaded", &S::graphicsMultiThreaded);
        f("graphicsShaderLevel", &S::graphicsShaderLevel);
        f("maxTextureSize", &S::maxTextureSize);
        f("npotSupport", &S::npotSupport);
        f("operatingSystem", &S::operatingSystem);
        f("processorCount", &S::processorCount);
        f("processorType", &S::processorType);
        f("supportedRenderTargetCount", &S::supportedRenderTargetCount);
        f("supports3DTextures", &S::supports3DTextures);
        f("supportsComputeShaders", &S::supportsComputeShaders);
        f("supportsImageEffects", &S::supportsImageEffects);
        f("supportsInstancing", &S::supportsInstancing);
        f("supportsRenderTextures", &S::supportsRenderTextures);
        f("supportsShadows", &S::supportsShadows);
        f("supportsStencil", &S::supportsStencil);
        f("systemMemorySize", &S::systemMemorySize);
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
    std::string ShippedFilesFolder = "assets";

    static Device& Current();
};

}  // namespace Engine

#include "client/context/auto_quality_settings.h"

#include <algorithm>

#include "client/context/client_configuration.h"
#include "engine/core/field_table.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/render/quality.h"
#include "engine/services/device.h"

namespace Vornholt::Game::Client {

namespace {

const Logger qualityLog = Logger::Get("AutoQualitySettings");

constexpr std::string_view slowGraphicsChips[] = {
    "MALI-55",   "MALI-200",  "MALI-300",  "MALI-400",        "MALI-450",        "MALI-T604",      "MALI-T658",
    "MALI-T622", "MALI-T624", "MALI-T628", "ADRENO (TM) 225", "ADRENO (TM) 306", "ADRENO (TM) 320"};

using enum AutoQualitySettings::DeviceType;
/// Model names, each between blanks.
constexpr std::pair<AutoQualitySettings::DeviceType, std::string_view> deviceModels[] = {
    {IPad1, " iPad1 "},
    {IPad2, " iPad2 iPad2,1 iPad2,2 iPad2,3 iPad2,4 "},
    {IPadMini, " iPad2,5 iPad2,6 iPad2,7 "},
    {IPad3, " iPad3 iPad3,1 iPad3,2 iPad3,3 "},
    {IPad4, " iPad3,4 iPad3,5 iPad3,6 "},
    {IPadMini2, " iPad4,4 iPad4,5 iPad4,6 "},
    {IPhoneOldGeneration, " iPhone1,1 iPhone1,2 iPhone2,1 iPhone3,1 iPhone3,2 iPhone3,3 "},
    {IPhoneNewGeneration, " iPhone4,1 iPhone5,1 iPhone5,2 iPhone5,3 iPhone5,4 iPhone6,1 iPhone6,2 "},
    {IPhoneNewGeneration, " iPhone7,1 iPhone7,2 iPhone8,1 iPhone8,2 "},
};

const Engine::SystemInfo& System() { return Engine::Device::Current().System; }

}  // namespace

void AutoQualitySettings::AdjustQualityLevelIfNecessary() {
    using Levels = Core::CommonStatics;
    if (std::exchange(QualityLevelWasAdjusted, true)) return;
    StartupQualityLevel = Engine::Quality::Level();
    qualityLog.Info(Engine::Format("Current quality level: {0}", StartupQualityLevel));

    auto level = Configuration().FixQualityLevel;
    if (level == Levels::None) level = IsStrongDevice() ? Levels::ClientFantastic : Levels::ClientFastest;
    ChosenQualityLevel = static_cast<int>(level);
    if (ChosenQualityLevel == StartupQualityLevel) return;
    qualityLog.Info(Engine::Format("Setting quality level to: {0}", ChosenQualityLevel));
    Engine::Quality::SetLevel(ChosenQualityLevel);
}

bool AutoQualitySettings::IsStrongDevice() {
    if (Engine::ToUpper(System().graphicsDeviceVersion).find("OPENGL ES 3.") == std::string::npos) return false;
    if (std::ranges::count(slowGraphicsChips, Engine::ToUpper(System().graphicsDeviceName)) > 0) return false;
    qualityLog.Debug("Found a strong android device !");
    return true;
}

std::string AutoQualitySettings::logDeviceInfo() {
    const std::string rule = std::string(36, '-') + '\n';
    std::string text = "SystemInfo device Information block:\n" + rule;
    for (const Engine::Field& field : Engine::FieldTable::Of<Engine::SystemInfo>()) {
        text.append(field.Name).append(": ");
        const void* value = field.In(&System());
        if (field.Value->Kind == Engine::ValueKind::Bool) {
            text += Engine::ToText(*static_cast<const bool*>(value));
        } else {
            field.Value->Print(value, text);
        }
        text += '\n';
    }
    text += rule;
    qualityLog.Info(text);
    return text;
}

AutoQualitySettings::DeviceType AutoQualitySettings::GetDeviceType() {
    for (const auto& [type, models] : deviceModels)
        if (models.find(' ' + System().deviceModel + ' ') != models.npos) return type;
    return DeviceType::Unknown;
}

AutoQualitySettings::DeviceOS AutoQualitySettings::GetDeviceOS() {
    if (System().operatingSystem.starts_with("iPhone OS 6")) return DeviceOS::IOS6;
    return System().operatingSystem.starts_with("iPhone OS 7") ? DeviceOS::IOS7 : DeviceOS::Unknown;
}

}  // namespace Vornholt::Game::Client

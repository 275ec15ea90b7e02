/*
 * Offers lookups that turn a profile or tank level into an icon, a title or another level, and
 * repeats their names in the UI namespace for the view models.
 */
#pragma once

#include <cstdint>
#include <string>

#include "engine/core/ref.h"

namespace Engine {
class Sprite;
}

// What belongs to a level of the player's profile or of a tank. Levels count from 0.
namespace Vornholt::Game::Client {

// For display only: level 0 is shown as 1. The functions below take the raw level.
constexpr int32_t MakeProfileLevelDisplayValue(int32_t profileLevel) { return profileLevel + 1; }
bool IsThresholdLevel(int32_t profileLevel);
Engine::Ref<Engine::Sprite> GetProfileLevelIcon(int32_t profileLevel);
std::string GetProfileLevelTitle(int32_t profileLevel);
std::string GetProfileLevelTitleShort(int32_t profileLevel);
// 0 until the server data is there.
int32_t ItemCustomizationProfileLevelRequirement();

// Null if no icons are configured; a level outside the list gets the nearest icon.
Engine::Ref<Engine::Sprite> GetTankLevelIcon(int32_t tankLevel);
// Counts from 0 and needs the server data.
int32_t TechLevelFromTankLevel(int32_t tankLevel);
int32_t DroneLevelFromTankLevel(int32_t tankLevel);

}  // namespace Vornholt::Game::Client

namespace Vornholt::UI {
using Game::Client::DroneLevelFromTankLevel;
using Game::Client::GetProfileLevelIcon;
using Game::Client::GetProfileLevelTitle;
using Game::Client::GetProfileLevelTitleShort;
using Game::Client::GetTankLevelIcon;
using Game::Client::IsThresholdLevel;
using Game::Client::ItemCustomizationProfileLevelRequirement;
using Game::Client::MakeProfileLevelDisplayValue;
using Game::Client::TechLevelFromTankLevel;
}  // namespace Vornholt::UI

#include <thread>

#include "client/context/audio_controller.h"
#include "client/context/auto_quality_settings.h"
#include "client/context/base_client_main.h"
#include "client/context/client_statics.h"
#include "client/context/context_fixture.h"
#include "client/context/create_tank_purchase_service.h"
#include "client/context/data_context_service_impl.h"
#include "client/context/flags.h"
#include "client/context/levels.h"
#include "client/context/service_locator.h"
#include "client/context/user_tank.h"
#include "engine/core/engine_log.h"
#include "engine/render/quality.h"
#include "engine/render/sprite.h"
#include "engine/services/device.h"
#include "engine/ui/rectangle.h"
#include "game/core/console_log.h"
#include "game/core/items/item_configuration_specification.h"
#include "game/core/items/permanent_modifier_specification.h"
#include "game/core/loading/shared_resources.h"
#include "protocol/lobby/acquisitions.h"
#include "protocol/lobby/connection.h"
#include "protocol/lobby/garage.h"
#include "protocol/lobby/profile.h"
#include "protocol/lobby/shop.h"
#include "protocol/lobby/tanks.h"

namespace Vornholt::Game::Client {

using ClientContextTest = ContextTest;

TEST_F(ClientContextTest, LimitsTheFrameRateOnlyWhenAsked) {
    const struct {
        int32_t configured;
        bool limit;
        int32_t expected;
    } cases[] = {{-1, true, 30}, {60, true, 30}, {24, true, 24}, {-1, false, -1}, {60, false, 60}};
    for (const auto& [configured, limit, expected] : cases) {
        configuration.TargetFps = configured;
        context.EnableFpsLimit = limit;
        EXPECT_EQ(context.TargetFps(), expected) << configured;
    }
}

TEST_F(ClientContextTest, FindsTheTechLevelOfATankLevel) {
    EXPECT_EQ(TechLevelFromTankLevel(7), 0) << "without requirements";
    data.GlobalServerData->ComponentTankLevelRequirements = {1, 5, 10};
    for (const auto& [tankLevel, techLevel] : {std::pair{0, 0}, {4, 0}, {5, 1}, {9, 1}, {10, 2}, {15, 2}})
        EXPECT_EQ(TechLevelFromTankLevel(tankLevel), techLevel) << tankLevel;
}

TEST_F(ClientContextTest, TakesTheLevelForCustomizingItemsFromTheLobby) {
    data.GlobalServerData->ItemCustomizationProfileLevelRequirement = 4;
    EXPECT_EQ(ItemCustomizationProfileLevelRequirement(), 4);
    data.GlobalServerData.Take();
    EXPECT_EQ(ItemCustomizationProfileLevelRequirement(), 0);
}

TEST_F(ClientContextTest, AnAnswerIsStoredBeforeItsListenersHearItAndMayChangeMeanwhile) {
    std::vector<int32_t> heard;
    const auto first = data.ProfileLevel.Subscribe([&](const auto& level) {
        EXPECT_EQ(level, data.ProfileLevel.Latest());
        data.ProfileLevel.Take();
    });
    const auto second = data.ProfileLevel.Subscribe([&](const auto& level) { heard.push_back(level->Level); });
    const auto level = std::make_shared<FromLobby::ProfileLevel>();
    level->Level = 3;
    data.ProfileLevel.Set(level);
    EXPECT_THAT(heard, testing::ElementsAre(3));
    EXPECT_FALSE(data.ProfileLevel);
}

TEST_F(ClientContextTest, ASceneGoesOnWithoutATankPurchaseService) {
    std::string logged;
    const auto listening =
        Engine::EngineLog::Subscribe([&](const std::string& text, const auto&, auto) { logged += text; });
    SceneObject::Create()->AddComponent<CreateTankPurchaseService>();
    Step();
    EXPECT_THAT(logged, testing::HasSubstr("Unknown Tank Purchase Service Type detected."));
}

TEST_F(ClientContextTest, HasPicturesForAllLevelsAndCountries) {
    EXPECT_EQ(GetFlagForLanguageCode("EN")->Name, GetPlayerFlag("GB")->Name);
    EXPECT_NE(GetPlayerFlag("gb"), configuration.FallbackFlag);
    EXPECT_EQ(GetPlayerFlag("xx"), configuration.FallbackFlag);
    EXPECT_EQ(GetPlayerFlag(""), configuration.FallbackFlag);
    EXPECT_EQ(GetTankLevelIcon(-1), configuration.TankLevelIcons.front());
    EXPECT_EQ(GetTankLevelIcon(99), configuration.TankLevelIcons.back());
    EXPECT_EQ(GetProfileLevelTitle(4), "Corporal");
    EXPECT_EQ(GetProfileLevelTitle(1'000'000), "General");
}

TEST(DisplayThrottle, ShowsEveryNthBeginningWithTheFirst) {
    DisplayThrottle throttle;
    std::string shown;
    for (const int32_t every : {3, 3, 0, 3, 3}) {
        throttle.Every = every;
        shown += throttle.ShowNext() ? 'x' : '.';
    }
    EXPECT_EQ(shown, "x...x");
}

TEST_F(ClientContextTest, MarksWhatATankCanUpgradeWhicheverPartTheLobbyTellsLast) {
    const auto badges = [&](const char* upgrade) {
        return context.NotificationManager.GetNotifications(std::string("Tanks/Tank024/Upgrades/") + upgrade);
    };
    const auto tellLevel = [&](int32_t level) {
        const auto tanks = std::make_shared<FromLobby::UserTanks>();
        tanks->Tanks = {{.TankId = "Tank024", .TankLevel = level, .IsOwned = true}};
        tanks->Tanks[0].AbilityLevels = {4, Common::AbilityLevelIndex::AbilityLevel00};
        tanks->Tanks[0].AbilityLevels[1] = Common::AbilityLevelIndex::AbilityLevel03;
        data.HandleUserTanks(tanks);
    };
    data.UserDrones.Set(std::make_shared<FromLobby::UserDrones>());
    tellLevel(15);
    EXPECT_EQ(badges("RewardDesign"), 0) << "it is no news";
    tellLevel(14);
    tellLevel(15);
    EXPECT_EQ(badges("RewardDesign"), 1);
    EXPECT_EQ(badges("Ability1"), 0);

    auto& rules = *(data.GlobalServerData->AbilityPointsConfig = std::make_shared<FromLobby::AbilityPointsConfig>());
    rules.AbilityPointsPerLevel = 1;
    rules.SkillLevelUpCost.assign(4, {{1, 2, 3}});
    rules.DroneLevelUpThresholds = {15};
    data.GlobalServerData.Raise();
    EXPECT_EQ(badges("Ability1"), 1);
    EXPECT_EQ(badges("Ability2"), 0) << "it is at its highest level";
    EXPECT_EQ(badges("ModuleSlot"), 1) << "of a drone that was never changed";

    data.UserDrones->Drones = {{.TankId = "Tank024", .Module1Id = "Module001"}};
    data.UserDrones.Raise();
    EXPECT_EQ(badges("ModuleSlot"), 0) << "the one open slot is filled";

    data.UserTanks->Tanks[0].AbilityLevels.resize(5);
    data.UserTanks.Raise();
    EXPECT_EQ(badges("Ability1"), 0) << "the rules have no cost for one of its skills";

    data.UserTanks->Tanks[0].AbilityLevels.resize(4);
    for (const bool isFree : {true, false}) {
        data.UserTanks->Tanks[0].IsOwned = false;
        const auto roster = std::make_shared<FromLobby::FreeTankRoster>();
        if (isFree) roster->TankIds = {"Tank024"};
        data.FreeTankRoster.Set(roster);
        EXPECT_EQ(badges("Ability1"), isFree) << "he cannot change a tank that is locked";
        EXPECT_EQ(badges("RewardDesign"), isFree) << "nor look at its design";
    }
}

TEST_F(ClientContextTest, RoundsPremiumTimeUpInItsLargestUnit) {
    constexpr double hour = 3600, day = 24 * hour;
    const Engine::DateTime now = Engine::DateTime::FromDate(2030, 1, 1);
    Engine::Clock::SetUtc(now);
    const std::pair<double, const char*> cases[] = {
        {400 * day, "2y"}, {365 * day, "365d"}, {36 * hour, "2d"}, {day, "24h"}, {hour, "60m"}, {30, "1m"}, {0, "0d"}};
    for (const auto& [seconds, text] : cases) {
        data.AccountInformation->PremiumExpirationDate = {now.AddSeconds(seconds)};
        EXPECT_EQ(context.DataServices().GetPremiumTimeString(), text);
    }
}

TEST_F(ClientContextTest, DataServicesAnswerNothingForUnknownIds) {
    DataContextServiceImpl& services = *ServiceLocatorSingleton::GetService<DataContextServiceImpl>();
    EXPECT_NE(services.GetTankNameId("Tank001"), "");
    EXPECT_EQ(services.GetModuleStringResources("Module999").Title, "");
    EXPECT_EQ(services.GetSkillSpecification("Tank999", 0), nullptr);
    EXPECT_EQ(services.GetTankNameId("Tank999"), "");
}

TEST_F(ClientContextTest, TellsWhatThePlayerOwnsAndCanBuy) {
    data.UserAcquisitionClientData->CraftingComponents = {{"ComponentTier01Variant03", 2},
                                                          {"ComponentTier02Variant01", 5}};
    EXPECT_THAT(context.DataServices().GetComponentInventory(),
                testing::ElementsAre(std::pair(Common::ComponentId::ComponentTier01Variant03, 2)));

    data.UserAcquisitionClientData->Supplys = {{.SupplyId = "Left", .Stock = 1}, {.SupplyId = "UsedUp"}};
    for (const auto& [chosen, kept] : {std::pair{"Left", "Left"}, {"UsedUp", ""}}) {
        CachedPrefs::Lobby::MostRecentSelectedSupply.Set(chosen);
        context.UpdateConsumableSelection();
        EXPECT_EQ(CachedPrefs::Lobby::MostRecentSelectedSupply(), kept);
    }

    data.ShopData.Set(std::make_shared<FromLobby::ShopData>());
    auto& offers = data.ShopData->OfferData;
    offers.resize(3);
    offers[0].ShopCategory = offers[2].ShopCategory = Common::ShopCategory::Premium;
    EXPECT_EQ(context.DataServices().GetShopOffers(Common::ShopCategory::Premium).size(), 2u);

    FromLobby::UserRecommendation recommendation;
    recommendation.Slot2UpgradeId = "Second";
    EXPECT_THAT(UpgradeRecommendation(recommendation).UpgradeIds, testing::ElementsAre("", "Second", "", "", "", ""));
}

TEST_F(ClientContextTest, MakesTheItemThatTheLobbyNames) {
    const std::string& id = context.SharedResources()->DefaultItemConfigurationsIds.at(0);
    EXPECT_EQ(GetItemConfig({.UpgradeId = id})->Id, id);
    const std::string& component = context.SharedResources()->ComponentIds.at(0);
    const auto customized = GetItemConfig({.UpgradeId = id, .ComponentId = component});
    EXPECT_EQ(customized->Levels.at(0).ComponentSpecification->Id, component);
    EXPECT_EQ(GetItemConfig({.UpgradeId = "Unknown"}), nullptr);
}

TEST_F(ClientContextTest, MeasuresAnElementWithAllBelowIt) {
    SceneObject *container = SceneObject::Create(), *element = SceneObject::Create({}, container);
    Engine::Rectangle::Of(*container);
    for (SceneObject* part : {element, SceneObject::Create({}, element)}) {
        Engine::Rectangle& rectangle = Engine::Rectangle::Of(*part);
        rectangle.SetAnchors({0.5f, 0.5f}, {0.5f, 0.5f});
        rectangle.SetSizeDelta({20, 10});
        rectangle.SetAnchoredPosition({30, 0});
    }
    const Engine::Rect covered = ToRect(*element, *container);
    EXPECT_EQ(std::tuple(covered.X, covered.Y, covered.Width, covered.Height), std::tuple(20, -5, 50, 10));
}

TEST_F(ClientContextTest, ColoursTeamsAsThePlayerSeesThem) {
    using enum Common::Team;
    EXPECT_EQ(ClientStatics::GetTeamColor(Team01), configuration.NoTeamColor) << "to a spectator";
    EXPECT_EQ(ClientStatics::GetTeamColor(TeamAI), configuration.AIColor);
    EXPECT_EQ(ClientStatics::GetTeamColor(Team01, TeamNeutral), configuration.OtherTeamColor);
    context.PlayerTeam = Team02;
    EXPECT_EQ(ClientStatics::GetTeamColor(Team02), configuration.MyTeamColor);
    EXPECT_EQ(ClientStatics::GetTeamColorMapObjects(Team01), configuration.OtherTeamColorMapObjects);
}

TEST(ClientStatics, WritesNamesAndColours) {
    EXPECT_EQ(ClientStatics::ShrinkSuffix("a.b.c"), "a<color=#AAAAAA><size=18>.b</size></color>");
    EXPECT_EQ(ClientStatics::ShrinkSuffix("Rook"), "Rook");
    EXPECT_EQ(ClientStatics::ShrinkSuffix("<size=99>.<b>"),
              "<\u2060size=99><color=#AAAAAA><size=18>.<\u2060b></size></color>");
    EXPECT_EQ(ExtractNamePrefixAndClearIfGuest("GUEST.7"), "");
    EXPECT_EQ(ExtractNamePrefixAndClearIfGuest("Rook.7"), "Rook");
    EXPECT_EQ(AddColorTags("x", {1, 0.5f, 0}), "<color=#FF7F00FF>x</color>");
    EXPECT_EQ(ToTankRole(Core::UnitSpecification::Role::Titan), Common::TankRole::Titan);
    EXPECT_EQ(ToTankRole(Core::UnitSpecification::Role(99)), Common::TankRole::Any);
}

TEST(AutoQualitySettings, KnowsPhonesByTheirWholeModelName) {
    using Settings = AutoQualitySettings;
    Engine::SystemInfo& system = Engine::Device::Current().System;
    const Engine::SystemInfo real = system;
    const std::pair<const char*, Settings::DeviceType> cases[] = {{"iPad2", Settings::DeviceType::IPad2},
                                                                  {"iPad2,5", Settings::DeviceType::IPadMini},
                                                                  {"iPad2,55", Settings::DeviceType::Unknown},
                                                                  {"", Settings::DeviceType::Unknown}};
    for (const auto& [model, type] : cases) {
        system.deviceModel = model;
        EXPECT_EQ(Settings::GetDeviceType(), type) << model;
    }
    system.operatingSystem = "iPhone OS 7.1";
    EXPECT_EQ(Settings::GetDeviceOS(), Settings::DeviceOS::IOS7);
    system = real;
}

TEST(AutoQualitySettings, CountsADeviceAsStrongByItsInterfaceAndWholeName) {
    Engine::SystemInfo& system = Engine::Device::Current().System;
    const Engine::SystemInfo real = system;
    const struct {
        const char *version, *chip;
        bool strong;
    } cases[] = {{"OpenGL ES 3.2", "Mali-T628", false},
                 {"OpenGL ES 3.2", "Mali-T628 MP6", true},
                 {"OpenGL ES 2.0", "Anything", false}};
    for (const auto& [version, chip, strong] : cases) {
        system.graphicsDeviceVersion = version;
        system.graphicsDeviceName = chip;
        EXPECT_EQ(AutoQualitySettings::IsStrongDevice(), strong) << chip;
    }
    EXPECT_THAT(AutoQualitySettings::logDeviceInfo(), testing::HasSubstr("\ngraphicsDeviceName: Anything\n"));
    system = real;
}

TEST_F(ClientContextTest, ChoosesTheQualityLevelOnceByTheDeviceUnlessItIsFixed) {
    using Levels = Core::CommonStatics;
    const struct {
        Levels::QualitySettingsLevel fixed;
        const char* graphics;
        int level;
    } cases[] = {
        {Levels::None, "OpenGL ES 3.0", 8}, {Levels::None, "OpenGL ES 2.0", 7}, {Levels::ClientFantastic, "", 8}};
    for (const auto& [fixed, graphics, level] : cases) {
        configuration.FixQualityLevel = fixed;
        Engine::Device::Current().System.graphicsDeviceVersion = graphics;
        AutoQualitySettings::QualityLevelWasAdjusted = false;
        AutoQualitySettings::AdjustQualityLevelIfNecessary();
        configuration.FixQualityLevel = Levels::Server;
        AutoQualitySettings::AdjustQualityLevelIfNecessary();
        EXPECT_EQ(Engine::Quality::Level(), level) << graphics;
        EXPECT_EQ(EnableMusic(), level == 8);
    }
}

TEST_F(ClientContextTest, ForwardsTheWarningOfAnotherThreadFromTheMainThread) {
    SceneObject::Create()->AddComponent<ClientMain>();
    Step();
    std::thread([] { Engine::EngineLog::Write(Engine::EngineLogType::Warning, "odd"); }).join();
    EXPECT_TRUE(lobby->Sent.empty());
    Step();
    EXPECT_EQ(lobby->Take<ToLobby::LogMessage>().size(), 1u);
}

TEST_F(ClientContextTest, ForwardsAHundredWarningsToTheLobbyAndThenSaysSo) {
    SceneObject::Create()->AddComponent<ClientMain>();
    Step();
    context.CountSentLogMessages = 99;
    Engine::EngineLog::Write(Engine::EngineLogType::Log, "harmless");
    for (int i = 0; i < 3; ++i) Engine::EngineLog::Write(Engine::EngineLogType::Warning, "odd", "here");

    const auto sent = lobby->Take<ToLobby::LogMessage>();
    ASSERT_EQ(sent.size(), 2u);
    EXPECT_EQ(sent[0].Message, "GAMECLIENTLOG: Warning - odd; Trace: here");
    EXPECT_THAT(*sent[1].Message, testing::HasSubstr("sending no more"));
    EXPECT_THAT(Core::ConsoleLog::Text(), testing::HasSubstr("harmless")) << "the console has all";
}

}  // namespace Vornholt::Game::Client

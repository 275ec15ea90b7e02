/*
 * Brings a running match into the states that HUD tests need, working on both of its ends. Taps
 * and key presses go through the player, while damage, hull points, skills and drones are set
 * directly on the server's objects. Waits join the two: after a change on one end, several steps
 * hold until the other end shows it. EnterChangedMatch comes first, since the other steps rely on
 * a host, tanks and a started match.
 */
#include "hud_fixture.h"

#include <ranges>

#include "client/context/client_context.h"
#include "engine/input/input.h"
#include "engine/render/draw_list.h"
#include "engine/ui/canvas.h"
#include "engine/ui/text.h"
#include "game/core/items/item_configuration_specification.h"
#include "game/core/items/permanent_modifier_specification.h"
#include "game/core/loading/i_resource_loader.h"
#include "game/server/server_context.h"
#include "game/server/server_map_player.h"
#include "lobby/connection/lobby_connection.h"
#include "protocol/match/server_to_client/skills.h"
#include "protocol/match/server_to_client/tank_setup.h"
#include "ui/hud/combi_health_bar.h"
#include "ui/hud/drone_selection.h"

namespace Vornholt::UI {

void HudFixture::EnterChangedMatch(int32_t teamSize, const std::function<void(MatchSetup&)>& change) {
    player.Lobby().Settings().TeamSize = teamSize;
    player.RequestMatch();
    auto& server = Game::Server::ServerContext::Current();
    // A copy, so the change leaves the setup that the server held before untouched. It has to be
    // in place before the waits below let the match go on.
    const auto setup = std::make_shared<MatchSetup>(Engine::Require(server.BeginMatch));
    change(*setup);
    server.SetMatch(setup);
    // Set by hand from the changed setup, because the change may have picked another mode.
    ClientContext::Current().PlayMode = setup->PlayMode;
    player.WaitUntil([] { return Game::Client::ClientMapMain::FindService() && Match().PlayerTank(); }, 60, "his tank");
    player.WaitUntil([] { return ClientContext::Current().Phase > Common::ServerMapState::WaitingForPlayers; }, 200,
                     "the others");
    player.WaitForOwnTank();
    Host().StartMatch();
    MakePeace();
}

void HudFixture::Open(std::string_view button) {
    player.Tap("MenuButton");
    player.Wait(0.6f);
    player.Tap(button);
    player.Wait(0.6f);
}

void HudFixture::ChooseControls(ControlType type) {
    // Without this, the menu would be opened for a choice already made.
    if (CachedPrefs::Controls::ControlType() == type) return;
    Open("SettingsButton");
    player.Tap(Engine::Format("{0}Control", type));
    player.Tap("SettingsCloseButton");
}

// The tap flips the toggle, so autobuy has to be on at the call. Waiting for the server's tank to
// have it off comes before the loop, or autobuy could refill what the loop gives back.
void HudFixture::TurnAutobuyOff() {
    player.Tap("ShopButton");
    player.Tap("AutobuyToggle");
    player.Tap("ShopCloseButton");
    player.WaitUntil([] { return !HostTank().AutobuyShopItems; });
    for (const auto* bought : HostTank().Inventory().GetOwnedItems()) HostTank().BuySellItem(bought->Id, 0, false);
}

void HudFixture::GetKilled() {
    const Game::Server::Cause cause{.Source = Host().FindMapObject(HostEnemy().InstanceId()), .Show = true};
    // Two hits from the same source: 123 first, then 100,000 to finish the tank.
    for (const float amount : {123.f, 100'000.f})
        HostTank().AddDamage(cause, {.Amount = amount, .Type = Common::DamageType::Pure});
    // Asks the client's tank, so the death has arrived there when this returns.
    player.WaitUntil([] { return !Tank().IsAlive(); });
}

void HudFixture::Win() { DestroyPowerSource(HostEnemy().Team()); }

void HudFixture::Lose() { DestroyPowerSource(Tank().Team()); }

// The team given is the one that loses its power source: Win passes the enemy's, Lose the player's
// own. The leave button then shows that the client has seen the end.
void HudFixture::DestroyPowerSource(Common::Team team) {
    for (const auto& target : Host().DestructibleObjects()) {
        if (target->SpecificationId() == "PowerSource" && target->Team() == team) target->SetHullPoints(0);
    }
    player.WaitFor("LeaveMatchButton", 20);
}

void HudFixture::OfferDrones(const std::vector<std::string>& names) {
    // Compares raw tank pointers. The host's tank must belong to a connected player.
    auto& owner = **std::ranges::find(Host().ConnectedPlayers(), &HostTank(), [](auto* p) { return p->Tank.get(); });
    // The configuration is copied and swapped rather than edited, so other holders of the old one
    // keep their drone.
    auto configuration = std::make_shared<FromServer::TankConfiguration>(*owner.Configuration);
    configuration->DroneModelId.clear();
    owner.Configuration = configuration;
    owner.DroneAlreadySelected = false;
    std::vector<std::string> modules;
    for (const auto* module : Match().Map().Modules() | std::views::take(2)) modules.push_back(module->Id);
    std::vector<DroneSelection::Drone> offer;
    owner.BeginMatchEntry.AvailableDrones.clear();
    for (const std::string& name : names) {
        // Server and screen get the same entries. Two names give two entries on each side, both
        // with the map's first two modules, or fewer if it has fewer.
        owner.BeginMatchEntry.AvailableDrones.push_back({name, {}, modules});
        offer.push_back({name, {}, modules});
    }
    DroneSelection::Current().Open(offer);
    player.Wait(0.2f);
}

void HudFixture::GiveSkill(const std::string& skillId) {
    HostTank().Skills().at(0).Replace(Host().Map().GetSkillSpecification(skillId), 0);
    using Message = FromServer::SetSkillSlotSkill;
    // The line above changes the server's slot alone; this message tells the owner's client of the
    // skill.
    HostTank().SendToOwner(
        std::make_shared<Message>(HostTank().InstanceId(), Message::Type::TankSkills, 0, skillId, 0));
    HostTank().SetEnergyPoints(HostTank().MaxEnergyPoints());
}

CombiHealthBar& HudFixture::HealthBarOf(const Game::Client::ClientTank& tank) {
    return Engine::Require(tank.UnitObject()->GetComponentInChildren<CombiHealthBar>());
}

// A HUD still fading, at 0.5 say, counts as not visible.
bool HudFixture::IsHudVisible() { return HudManager::Current().Hud->Alpha() == 1; }

size_t HudFixture::DrawCalls() {
    size_t onScreen = 0, inWorld = 0;
    for (const Engine::DrawList* list : Engine::DrawList::Shown()) {
        if (!list->Space) onScreen += list->Batches.size();
        // The largest list stands for all in the world, as they share batches. Screen lists of 3
        // and 4 with world lists of 2, 2 and 5 give 7 + 5 = 12.
        if (list->Space) inWorld = std::max(inWorld, list->Batches.size());
    }
    return onScreen + inWorld;
}

std::string HudFixture::WordsOn(const SceneObject& object) {
    std::vector<std::string> words;
    for (const auto* text : object.GetComponentsInChildren<Engine::Text>()) words.push_back(text->Content());
    return Engine::Join(" ", words);
}

int32_t HudFixture::SentToLobby(Net::MessageType type) {
    const auto& sent = dynamic_cast<Game::Client::LobbyConnection&>(*ClientContext::Current().Lobby()).SentMessages();
    // A type not sent yet has no entry and counts as 0.
    return sent.contains(type) ? sent.at(type) : 0;
}

// Both fields go into the name, as the test framework needs a different one for each parameter.
std::string HandsFixture::NameOf(const testing::TestParamInfo<Hands>& test) {
    return Engine::Format("{0}By{1}", test.param.Controls, test.param.UsesKeysAndMouse ? "KeysAndMouse" : "Fingers");
}

int HandsFixture::Pointer() { return HasKeys() ? Engine::Input::Mouse : 1; }

// Unlike the overload for a pixel, this returns right after the release, without a pause.
void HandsFixture::Click(std::string_view name) {
    player.Press(name, Pointer());
    player.Release(Pointer());
}

void HandsFixture::Click(Vector2 pixel) {
    player.PressAt(pixel, Pointer());
    player.Release(Pointer());
    player.Wait(0.4f);  // no second one follows
}

void HandsFixture::Use(std::string_view button, std::string_view key) {
    // Fingers wait for the button to appear and click its place. That overload pauses for 0.4
    // itself, so both ways end alike; with keys, the button is not looked for.
    if (!HasKeys()) return Click(player.PlaceOf(player.WaitFor(button)));
    player.PressKey(key);
    player.Wait(0.4f);
}

}  // namespace Vornholt::UI

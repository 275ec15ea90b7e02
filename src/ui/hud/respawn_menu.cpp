/*
 * Opens, refreshes and closes the menu of the dead tank, and turns its combat history into lines
 * of text. A death records its tick and opens the menu after a delay; a reconnect that finds the
 * tank dead opens it at once. From then on OnFrame updates the texts while Buttons is active, and
 * closes everything when the tank lives again. The dimming runs apart from this, on every frame,
 * so the light can return after the menu has closed.
 */
#include "ui/hud/respawn_menu.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <utility>

#include "client/context/client_context.h"
#include "client/context/client_statics.h"
#include "engine/animation/animation_operation.h"
#include "engine/core/field_table.h"
#include "engine/core/time.h"
#include "engine/math/scalar.h"
#include "engine/render/light.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/text.h"
#include "nls/english_names.h"
#include "nls/static_string_resource.h"
#include "protocol/match/client_to_server/instance_messages.h"
#include "protocol/match/server_to_client/death_recap.h"
#include "ui/hud/game_time_display.h"
#include "ui/hud/hud_context.h"
#include "ui/widgets/scene_singleton.h"

namespace Vornholt::UI {

namespace {

using Game::Client::AddColorTags;
using Recap = FromServer::DeathRecap;

static_assert(Engine::Registered<RespawnMenu>);
const Engine::AnimationOperation respawnMenuOperations[] = {{"Buyback", &RespawnMenu::Buyback},
                                                            {"ToggleDeathRecap", &RespawnMenu::ToggleDeathRecap},
                                                            {"CloseTimerBox", &RespawnMenu::CloseTimerBox}};

constexpr float secondsBeforeOpening = 3, secondsOfDusk = 0.5f;

/// The server names a tank by its player, and all else by its object: "Middle Tower Team01".
std::string SourceName(const std::string& name) {
    // The first destructible object with this name and a specification name wins; one whose
    // specification name is empty is passed over. A name that matches no such object goes on to
    // the localization below, as a player's does.
    for (const auto& object : MatchClient().MapObjects()) {
        const auto* source = dynamic_cast<const Game::Client::ClientDestructibleObject*>(object.get());
        if (source && source->Name() == name && !source->SpecificationName().empty())
            return source->SpecificationName();
    }
    return NLS::LocalizePlayerName(NLS::LocalizeName(name));
}

/// None for a kind of entry that players are not shown.
std::optional<std::string> Describe(const Recap::DeathRecapEntry& entry) {
    const auto line = [&](const NLS::StaticString& format, float amount, const Color& color) {
        // The space before the skill is added together with it, so an entry without a skill gives
        // an empty text, with neither a gap nor empty colour tags.
        const std::string skill = NLS::LocalizeName(entry.SourceSkill.value_or(""));
        return format(AddColorTags(SourceName(entry.SourceName.value_or("")),
                                   Game::Client::ClientStatics::GetTeamColor(entry.SourceTeam)),
                      skill.empty() ? skill : " " + AddColorTags(skill, Game::Client::NamedColors::Yellow),
                      AddColorTags(std::to_string(Engine::ToInt(std::abs(amount))), color));
    };
    const auto& colors = Configuration();
    // The kind of an entry shows only in its dynamic type, which picks both the sentence and the
    // colour of the number.
    if (const auto* damage = dynamic_cast<const Recap::DeathRecapDamageEntry*>(&entry)) {
        // Damage of any type other than Ability takes the basic colour.
        const bool isAbility = damage->DamageType == Common::DamageType::Ability;
        return line(StaticStringResource::RespawnMenuDeathRecapDamage, damage->Amount,
                    isAbility ? colors.AbilityDamageColor : colors.BasicDamageColor);
    }
    if (const auto* repair = dynamic_cast<const Recap::DeathRecapRepairEntry*>(&entry)) {
        return line(StaticStringResource::RespawnMenuDeathRecapRepair, repair->Amount, colors.HealColor);
    }
    if (const auto* discharge = dynamic_cast<const Recap::DeathRecapDischargeEntry*>(&entry)) {
        return line(StaticStringResource::RespawnMenuDeathRecapDischarge, discharge->Amount, colors.EnergyColor);
    }
    if (const auto* recharge = dynamic_cast<const Recap::DeathRecapRechargeEntry*>(&entry)) {
        return line(StaticStringResource::RespawnMenuDeathRecapRecharge, recharge->Amount, colors.EnergyColor);
    }
    return {};
}

std::string SecondsText(uint32_t tick) { return CountdownText(SecondsUntil(tick)); }

}  // namespace

RespawnMenu& RespawnMenu::Current() {
    return RequireSceneSingleton(FindSceneSingleton<RespawnMenu>("RespawnMenu"), "No RespawnMenu found");
}

void RespawnMenu::OnStart() {
    ClientBehaviour::OnStart();
    // Covers a tank that is already dead when the player returns, for which no OnDeath may come
    // any more. The tank is looked up at that moment, as there may be none.
    return_ = ClientMapService().OnReconnectFinished.Subscribe([this](auto&) {
        if (FindPlayerTank() && FindPlayerTank()->IsDead()) Open();
    });
}

void RespawnMenu::OnPlayerTankCreated() {
    death_ = RequirePlayerTank().OnDeath.Subscribe([this](auto&) {
        // Taken at the death and not when the menu opens, so the bar already counts the three
        // seconds of delay.
        deathTick_ = ClientMapService().EstimatedTick();
        StartRoutine(OpenDelayed());
    });
}

Engine::Routine RespawnMenu::OpenDelayed() {
    co_await Engine::Seconds(secondsBeforeOpening);
    // The tank may be alive again by now. That needs no test here, because Open runs OnFrame,
    // which closes the menu at once for a living tank.
    Open();
}

void RespawnMenu::Open() {
    // Zero means that no death is on record.
    if (deathTick_ == 0) deathTick_ = ClientMapService().EstimatedTick();  // it died while the player was away
    TimerBox->SetActive(true);
    // OnFrame takes Buttons for the sign that the menu is open, so it must be active before the
    // call below.
    Buttons->SetActive(true);
    DeathRecapBox->SetActive(false);
    // Fills in the texts right away, so that the values of the last death do not show.
    OnFrame();
}

void RespawnMenu::Close() {
    // Without this, a later opening after a reconnect would measure its waiting time from the old
    // death.
    deathTick_ = 0;
    for (const auto& part : {TimerBox, DeathRecapBox, Buttons}) part->SetActive(false);
}

/// Dims the sun and the weapons. What a dead player can still use stays lit.
void RespawnMenu::Darken(bool isDark) {
    // The share of the full change that falls to this frame: 0.05 seconds out of 0.5 moves `dusk_`
    // by 0.1.
    const float step = Engine::Time::FrameTime() / secondsOfDusk;
    // The clamp holds the value at either end, so once it is fully dark or fully light nothing
    // changes and the line below returns.
    const float before = std::exchange(dusk_, std::clamp(dusk_ + (isDark ? step : -step), 0.f, 1.f));
    if (dusk_ == before) return;  // developers fade the weapons, too
    // Full dusk leaves the weapons an alpha of 0.3, half of it 0.65.
    Weapons->SetAlpha(1 - 0.7f * dusk_);
    if (Engine::Light* sun = Engine::Light::Sun()) sun->Dusk = 0.78f * dusk_;
}

void RespawnMenu::OnFrame() {
    const ClientTank* tank = FindPlayerTank();
    // Stands before the early returns, so the light also comes back when the menu is closed, the
    // tank is gone or the match has left its playing phase.
    Darken(tank && tank->IsDead() && ClientContext::Current().Phase == Common::ServerMapState::InMatch);
    if (!tank || !Buttons->ActiveSelf()) return;
    if (tank->IsAlive()) return Close();
    RespawnText->SetContent(StaticStringResource::RespawnMenuCountdown(SecondsText(tank->RespawnTick())));
    const float waited = ClientMapService().GetDeltaTimeSeconds(deathTick_);
    // Waited time as a share of the whole: 10 seconds gone and 30 to come give 10 / 40, a quarter.
    // The whole is computed anew each frame, so a changed respawn tick is taken in.
    RespawnFill->SetFillAmount(waited / (waited + SecondsUntil(tank->RespawnTick())));
    ShowBuyback(*tank);
}

void RespawnMenu::ShowBuyback(const ClientTank& tank) {
    // At the very tick at which the cooldown ends, the buyback is on offer again.
    const bool isCoolingDown = ClientMapService().EstimatedTick() < tank.BuybackCooldowntick();
    BuybackButton->Object()->SetActive(!isCoolingDown);
    BuybackButton2->SetActive(isCoolingDown);
    if (isCoolingDown) {
        BuybackButton2Text->SetContent(
            StaticStringResource::RespawnMenuBuybackCooldown(SecondsText(tank.BuybackCooldowntick())));
    } else {
        BuybackButtonText->SetContent(StaticStringResource::RespawnMenuBuybackCost(tank.BuybackCost()));
        BuybackButton->SetInteractable(tank.Credits() >= static_cast<float>(tank.BuybackCost()));
    }
}

// Only asks the server. The menu stays open until OnFrame finds the tank alive.
void RespawnMenu::Buyback() { SendForPlayerTank(ToServer::Buyback()); }

// Buttons stays active, so the menu still counts as open and goes on updating. The next Open
// brings the box back.
void RespawnMenu::CloseTimerBox() { TimerBox->SetActive(false); }

void RespawnMenu::ToggleDeathRecap() {
    DeathRecapBox->SetActive(!DeathRecapBox->ActiveSelf());
    // Also started when the box was just hidden; ScrollLog finds the view inactive then and does
    // nothing.
    StartRoutine(ScrollLog());
}

void RespawnMenu::SetDeathRecap(const Recap& recap) {
    const auto& history = recap.CombatHistory;
    std::vector<std::string> lines;
    // Starts at the last DeathRecapLineLimit entries: 50 with a limit of 20 start at 30, while 5
    // give -15, which is raised to 0. The signed size makes that negative step possible. The limit
    // counts entries, so those skipped below leave fewer lines.
    for (auto i = std::max<ptrdiff_t>(std::ssize(history) - DeathRecapLineLimit, 0); i < std::ssize(history); ++i) {
        const auto& entry = history[static_cast<size_t>(i)];
        // A null entry is skipped just like a kind that players are not shown.
        const std::optional<std::string> words = entry ? Describe(*entry) : std::nullopt;
        if (!words) continue;
        const std::string time = GameTimeDisplay::FormatGameTime(GameTimeDisplay::GetGameTime(entry->Timestamp));
        lines.push_back(Engine::Format("[{0}] {1}", time, words));
    }
    DeathRecapText->SetContent(Engine::Join("\n", lines));
    StartRoutine(ScrollLog());
}

Engine::Routine RespawnMenu::ScrollLog() {
    // The text or the box was changed in this frame; the position is set only after the frame has
    // dealt with that.
    co_await Engine::EndOfFrame();
    if (DeathRecap && DeathRecap->IsActive()) DeathRecap->SetNormalizedPosition({0, 0});
}

}  // namespace Vornholt::UI

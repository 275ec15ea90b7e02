/*
 * Adds to a unit what concerns its player: the connection, credits, buyback, score and which input
 * is blocked at present. The values are read through const queries, while AsTank leads from a more
 * general object to this view.
 */
#pragma once

#include "game/core/objects/i_unit.h"
#include "net/common/tank.h"

namespace Vornholt::Game::Core {

/// Belongs to a player or to the bot that sits in for one.
struct ITank : virtual IUnit {
    virtual bool PlayerIsConnected() const = 0;
    virtual bool IsBot() const = 0;
    virtual float Credits() const = 0;
    virtual float AccumulatedCredits() const = 0;
    virtual const std::string& TankId() const = 0;
    virtual const std::string& PlayerCountryCode() const = 0;
    virtual Common::TankRole TankRole() const = 0;
    virtual uint32_t BuybackCooldowntick() const = 0;
    virtual uint32_t BuybackCost() const = 0;
    virtual int32_t Level() const = 0;
    virtual int32_t Kills() const = 0;
    virtual int32_t Deaths() const = 0;
    virtual int32_t Assists() const = 0;

    virtual bool AccessoriesDisabled() const = 0;
    virtual bool InterruptAccessories() const = 0;
    virtual bool MovementUserInputDisabled() const = 0;
    virtual bool AttackUserInputDisabled() const = 0;

    // Final, so a class that implements ITank cannot answer with another object.
    ITank* AsTank() final { return this; }
};

}  // namespace Vornholt::Game::Core

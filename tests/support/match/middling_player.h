#pragma once

#include "support/match/scripted_person.h"

namespace Vornholt::Game::Server {

/// A person who knows what the first tutorial teaches, and no more: he follows his crawlers, shoots what is near, uses
/// his skills, drives home to repair, and buys what the shop recommends. He dodges nothing.
class MiddlingPlayer : public ScriptedPerson {
public:
    using ScriptedPerson::ScriptedPerson;

    /// To be called every `ThoughtTicks`.
    void Think();

    /// He has skipped the tutorial: he shoots at towers first, buys nothing, and drives home when it is too late.
    bool IsClumsy = false;

private:
    bool isRepairing_ = false;
    uint32_t thoughts_ = 0;
};

}  // namespace Vornholt::Game::Server

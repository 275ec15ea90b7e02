#pragma once

#include "net/common/combat.h"
#include "net/common/team.h"
#include "protocol/match/server_to_client/base_message.h"

namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient {

/// What happened to the player's tank before it was destroyed, oldest first.
struct DeathRecap : BaseMessage {
    struct DeathRecapDamageEntry;
    struct DeathRecapRepairEntry;
    struct DeathRecapRechargeEntry;
    struct DeathRecapDischargeEntry;
    struct DeathRecapAddModifier;

    struct DeathRecapEntry {
        /// Seconds since the current phase began; 0 for what happened before.
        float Timestamp = 0;
        /// The player's name if there is one, else the object's; empty without a source.
        Text SourceName;
        /// TeamInvalid without a source.
        Common::Team SourceTeam{};
        /// The skill's name as players read it, in the server's language.
        Text SourceSkill;

        virtual ~DeathRecapEntry() = default;

        static void Fields(auto&& f) {
            f(100, Net::Subtype<DeathRecapDamageEntry>);
            f(101, Net::Subtype<DeathRecapRepairEntry>);
            f(102, Net::Subtype<DeathRecapRechargeEntry>);
            f(103, Net::Subtype<DeathRecapDischargeEntry>);
            f(104, Net::Subtype<DeathRecapAddModifier>);
            f(1, Member<&DeathRecapEntry::Timestamp>);
            f(2, Member<&DeathRecapEntry::SourceName>);
            f(3, Member<&DeathRecapEntry::SourceTeam>);
            f(4, Member<&DeathRecapEntry::SourceSkill>);
        }
        std::string ToString() const;

    protected:
        // Every entry is of one of the five kinds.
        DeathRecapEntry() = default;
    };

    struct DeathRecapDamageEntry : DeathRecapEntry {
        float Amount = 0;
        Common::DamageType DamageType{};
        bool IsCritical = false;
        bool IsAutoAttack = false;

        static void Fields(auto&& f) {
            f(Engine::Extends<DeathRecapDamageEntry, DeathRecapEntry>);
            f(10, Member<&DeathRecapDamageEntry::Amount>);
            f(11, Member<&DeathRecapDamageEntry::DamageType>);
            f(12, Member<&DeathRecapDamageEntry::IsCritical>);
            f(13, Member<&DeathRecapDamageEntry::IsAutoAttack>);
        }
    };

    /// Hull points.
    struct DeathRecapRepairEntry : DeathRecapEntry {
        float Amount = 0;

        static void Fields(auto&& f) {
            f(Engine::Extends<DeathRecapRepairEntry, DeathRecapEntry>);
            f(10, Member<&DeathRecapRepairEntry::Amount>);
        }
    };

    /// Energy that the tank got.
    struct DeathRecapRechargeEntry : DeathRecapEntry {
        float Amount = 0;

        static void Fields(auto&& f) {
            f(Engine::Extends<DeathRecapRechargeEntry, DeathRecapEntry>);
            f(10, Member<&DeathRecapRechargeEntry::Amount>);
        }
    };

    /// Energy that the tank lost.
    struct DeathRecapDischargeEntry : DeathRecapEntry {
        float Amount = 0;

        static void Fields(auto&& f) {
            f(Engine::Extends<DeathRecapDischargeEntry, DeathRecapEntry>);
            f(10, Member<&DeathRecapDischargeEntry::Amount>);
        }
    };

    /// Nobody sends it, and clients do not show it.
    struct DeathRecapAddModifier : DeathRecapEntry {
        Text ModifierName;

        static void Fields(auto&& f) {
            f(Engine::Extends<DeathRecapAddModifier, DeathRecapEntry>);
            f(10, Member<&DeathRecapAddModifier::ModifierName>);
        }
    };

    std::vector<std::shared_ptr<DeathRecapEntry>> CombatHistory;

    static void Fields(auto&& f) { f(1, Member<&DeathRecap::CombatHistory>); }
    std::string ToString() const override;
};

}  // namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient

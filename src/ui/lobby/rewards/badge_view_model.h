#pragma once

#include <span>

#include "client/context/generic_view_model.h"
#include "client/context/lobby_messages.h"
#include "protocol/lobby/match_result.h"
#include "ui/widgets/badge_type.h"

namespace Engine {
class Sprite;
}

namespace Vornholt::UI {

using MatchReward::BadgeType;

/// The badge that one of a match's rewards earns; `None` for one that earns none.
BadgeType BadgeFor(const FromLobby::MatchRewardEntry& entry, std::span<const FromLobby::MatchRewardEntry> allEntries);

/// A distinction that the player has earned in a match.
class BadgeViewModel final : public GenericViewModel {
public:
    BadgeType RewardType = BadgeType::None;
    int32_t BPPoints = 0, XPPoints = 0;
    bool Selected = false;
    Command ClickCommand;

    std::string RewardTitle() const;
    /// With the points that it has brought.
    std::string RewardDescription() const;
    Ref<Engine::Sprite> RewardIcon() const;
    /// Higher ones are listed first.
    int32_t RewardSortValue() const;

    static void Fields(auto&& f) {
        using Self = BadgeViewModel;
        f(Extends<Self, GenericViewModel>);
        f(Member<&Self::BPPoints>);
        f(Member<&Self::XPPoints>);
        f(Member<&Self::Selected>);
        f(Member<&Self::ClickCommand>);
        f(Member<&Self::RewardTitle>);
        f(Member<&Self::RewardDescription>);
        f(Member<&Self::RewardIcon>);
    }
};

}  // namespace Vornholt::UI

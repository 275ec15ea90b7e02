#pragma once

#include <vector>

#include "client/context/lobby_messages.h"
#include "engine/core/fields.h"
#include "engine/math/color.h"
#include "game/core/engine_names.h"
#include "ui/framework/abstract_list_item.h"
#include "ui/framework/abstract_pop_up.h"

namespace Engine {
class Image;
class Sprite;
class Text;
}  // namespace Engine

// Rewards of a profile level as components that are filled by hand. No scene has them: the lobby shows the pop-up
// `PlayerLevelUp`.
namespace Vornholt::UI {

struct ProfileRewardPopUp final : AbstractPopUp {
    Ref<SceneObject> Background;
    Ref<Engine::Text> CongratulationsText;

    /// Fails when no scene has the object "ProfileRewardPopUp".
    static ProfileRewardPopUp& Current();

    void Show() override;
    void Hide() override;
    void FillPopUp(const FromLobby::ProfileRewards& rewards);

    static void Fields(auto&& f) {
        f(Member<&ProfileRewardPopUp::Background>);
        f(Member<&ProfileRewardPopUp::CongratulationsText>);
    }
};

struct ProfileRewardListItem final : AbstractListItem {
    void SetSelected(bool) override {}
    void PopulateUI(const std::any&) override {}

    static void Fields(auto&&) {}
};

struct RewardSlot final : Component {
    Ref<Engine::Image> Border, Label;
    std::vector<Ref<Engine::Image>> Arrows;
    Ref<SceneObject> CollectedBox;
    Color ActiveColor, DisabledColor;
    Ref<Engine::Sprite> ActiveLabel, DisabledLabel, ActiveArrow, DisabledArrow;

    void SetActive(bool active);
    void SetCollected(bool collected);
    /// A slot shows nothing of its reward.
    void PopulateUI() {}

    static void Fields(auto&& f) {
        f(Member<&RewardSlot::Border>);
        f(Member<&RewardSlot::Label>);
        f(Member<&RewardSlot::Arrows>);
        f(Member<&RewardSlot::CollectedBox>);
        f(Member<&RewardSlot::ActiveColor>);
        f(Member<&RewardSlot::DisabledColor>);
        f(Member<&RewardSlot::ActiveLabel>);
        f(Member<&RewardSlot::DisabledLabel>);
        f(Member<&RewardSlot::ActiveArrow>);
        f(Member<&RewardSlot::DisabledArrow>);
    }
};

}  // namespace Vornholt::UI

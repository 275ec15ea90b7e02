#pragma once

#include <vector>

#include "client/context/server_settings.h"
#include "engine/core/component.h"
#include "ui/hud/hud_names.h"

namespace Vornholt::UI {

class AttackButton;
class SkillButton;

/// Places the buttons for the control type, and shows those of items only while they have a skill. It lies on the
/// object "SkillButtons".
class SkillButtonManager final : public Component {
public:
    Ref<SkillButton> Accessory1Button, Accessory2Button, SupplyButton;
    Ref<UI::AttackButton> AttackButton;
    /// The lists are equally long: each button has its place in the other two, with the same anchors.
    std::vector<Ref<SceneObject>> Buttons, ThumbPositions, TouchPositions;

    static SkillButtonManager& Current();
    static bool IsInstantiated();

    void SetControlMode(Game::Client::ControlType controlType);

    void OnStart() override;
    void OnFrame() override;

    static void Fields(auto&& f) {
        f(Member<&SkillButtonManager::Accessory1Button>);
        f(Member<&SkillButtonManager::Accessory2Button>);
        f(Member<&SkillButtonManager::SupplyButton>);
        f(Member<&SkillButtonManager::AttackButton>);
        f(Member<&SkillButtonManager::Buttons>);
        f(Member<&SkillButtonManager::ThumbPositions>);
        f(Member<&SkillButtonManager::TouchPositions>);
    }
};

}  // namespace Vornholt::UI

#pragma once

#include <memory>

#include "engine/core/component.h"
#include "ui/hud/hud_names.h"

namespace Vornholt::UI {

/// The icon of one map object on the minimap.
class Ping final : public Component {
public:
    Ref<Engine::Image> Background, TankIcon, Icon;
    /// For objects whose record has no icon for the minimap.
    Ref<Engine::Sprite> DefaultIcon;

    void SetTarget(std::shared_ptr<ClientMapObject> target, const Ref<Engine::Sprite>& icon);
    void OnFrame() override;

    static void Fields(auto&& f) {
        f(Member<&Ping::Background>);
        f(Member<&Ping::TankIcon>);
        f(Member<&Ping::Icon>);
        f(Member<&Ping::DefaultIcon>);
    }

private:
    void ShowControlPoint(const Game::Client::ClientControlPoint& point);

    std::shared_ptr<ClientMapObject> target_;
    bool showsHull_ = false;
};

}  // namespace Vornholt::UI

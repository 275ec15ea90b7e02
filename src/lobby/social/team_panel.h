#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/core/component.h"
#include "engine/core/event.h"
#include "engine/core/fields.h"
#include "game/core/engine_names.h"

namespace Engine {
class Image;
class Sprite;
class Text;
}  // namespace Engine

// An overlay with the other members of the player's group. It is idle until it is given a social service.
namespace Vornholt::Game::Client {

class SocialServiceClientContext;

struct TeamPanelPortrait final : Component {
    Ref<Engine::Text> username;
    Ref<Engine::Image> tankIcon, readyIcon;

    const std::string& Username() const;
    void SetUsername(const std::string& name);
    void SetTankIcon(const Ref<Engine::Sprite>& icon);
    void ShowReadyIcon(bool show);

    static void Fields(auto&& f) {
        f(Member<&TeamPanelPortrait::username>);
        f(Member<&TeamPanelPortrait::tankIcon>);
        f(Member<&TeamPanelPortrait::readyIcon>);
    }
};

class TeamPanel final : public Component {
public:
    std::vector<Ref<TeamPanelPortrait>> teamMembers;
    Ref<Engine::Sprite> noTankSprite;

    /// `noTankSprite` for an id that names no tank.
    Ref<Engine::Sprite> GetTankIcon(std::string_view tankId) const;
    /// The service must outlive the panel; null lets go of it.
    void SetSocialService(SocialServiceClientContext* service);
    void OnDestroy() override { SetSocialService(nullptr); }

    static void Fields(auto&& f) {
        f(Member<&TeamPanel::teamMembers>);
        f(Member<&TeamPanel::noTankSprite>);
    }

private:
    void UpdateGroupMembers();

    SocialServiceClientContext* socialService_ = nullptr;
    Engine::Subscription groupChanged_, userChanged_;
};

/// Shows a copy of the panel while the player is in a group.
class TeamPanelWatchDog final : public Component {
public:
    Ref<TeamPanel> teamPanelTemplate;
    Ref<SceneObject> teamPanelSpawn;

    void SetSocialService(SocialServiceClientContext* service);
    void OnFixedStep() override { UpdateTeamPanel(); }
    void OnDestroy() override { SetSocialService(nullptr); }

    static void Fields(auto&& f) {
        f(Member<&TeamPanelWatchDog::teamPanelTemplate>);
        f(Member<&TeamPanelWatchDog::teamPanelSpawn>);
    }

private:
    void UpdateTeamPanel();

    SocialServiceClientContext* socialService_ = nullptr;
    Engine::Subscription groupChanged_;
    Ref<SceneObject> teamPanel_;
};

}  // namespace Vornholt::Game::Client

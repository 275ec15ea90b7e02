#pragma once

#include <memory>
#include <vector>

#include "game/client/client_behaviour.h"
#include "ui/hud/hud_names.h"
#include "ui/widgets/i_hud.h"

namespace Vornholt::UI {

class SkillButtonManager;
class SystemMessageHandler;
class View;
struct MatchPlayerData;

/// The root of the HUD, on the object "HudManager": the stack of pop-ups, the channeling bar, the questions before a
/// player leaves, and the end of the match.
class HudManager final : public Game::Client::ClientBehaviour, public IHud {
public:
    Ref<Engine::CanvasGroup> Hud;
    Ref<SceneObject> TooltipContainer, HighlightContainer, WorldSpaceContainer;
    Ref<SceneObject> MatchStatsPopUp, MatchSummaryPopUp, MatchProfilePopUp, AttributesPopUp;
    Ref<View> SettingsScreen;  // inactive while it is closed
    Ref<SystemMessageHandler> SystemMessages;
    Ref<UI::SkillButtonManager> SkillButtonManager;
    Ref<Engine::Slider> ChannelingBar;
    Ref<Engine::Text> ChannelingText;
    Ref<Game::Client::TrackUnitController> TrackUnitController;

    /// Whom the profile pop-up shows.
    std::shared_ptr<const MatchPlayerData> CurrentProfileMatchPlayerData;

    static HudManager& Current();

    /// The pop-up below stays as it is; the same one may stand on the stack twice.
    void OpenPopUp(SceneObject& popUp, bool hideHud = true) override;
    void ClosePopUp(const SceneObject& popUp) override;
    void CloseLastPopUp();
    /// Closes the last pop-up unless it waits for an answer.
    void CloseLastPopUpUnlessModal();
    void CloseAllPopUps();
    /// Null when none is open.
    SceneObject* CurrentPopUp() const;
    /// Keys and the pad neither fight nor drive while something lies over the battlefield: a pop-up of the stack, the
    /// settings, or what `ShowPopUp` shows.
    bool TakesKeys() const;
    /// A hidden HUD still takes touches.
    void HideHud(bool hide);

    void OpenMatchStatsPopUp();
    void OpenAttributesPopUp();
    void OpenMatchProfilePopUp(std::shared_ptr<const MatchPlayerData> playerData);
    void OpenNewSettingsScreen();
    void ShowSurrenderPopUp();
    void OnSkipTutorial();
    void OnFinishTutorial();

    /// Moves the camera to the focus, if there is one, and opens the summary a few seconds later.
    void PlayEndMatch(SceneObject* focusPosition);

    SceneObject* TooltipParent() const override;
    std::optional<float> PlayerHullPoints() const override;

    void OnStart() override;
    void OnFrame() override;
    void OnPlayerTankCreated() override;

    static void Fields(auto&& f) {
        f(Member<&HudManager::Hud>);
        f(Member<&HudManager::TooltipContainer>);
        f(Member<&HudManager::HighlightContainer>);
        f(Member<&HudManager::WorldSpaceContainer>);
        f(Member<&HudManager::MatchStatsPopUp>);
        f(Member<&HudManager::MatchSummaryPopUp>);
        f(Member<&HudManager::MatchProfilePopUp>);
        f(Member<&HudManager::AttributesPopUp>);
        f(Member<&HudManager::SettingsScreen>);
        f(Member<&HudManager::SystemMessages>);
        f(Member<&HudManager::SkillButtonManager>);
        f(Member<&HudManager::ChannelingBar>);
        f(Member<&HudManager::ChannelingText>);
        f(Member<&HudManager::TrackUnitController>);
    }

private:
    /// `ShowPopUp` shows a question, which lies over all the rest.
    static bool IsAsking();
    void CloseSettingsScreen();
    void ShowChanneling();
    Engine::Routine EndMatch(Ref<SceneObject> focusPosition);

    std::vector<Ref<SceneObject>> popUpStack_;
};

}  // namespace Vornholt::UI

#include "client/developer/dev_panel.h"
#include "engine/animation/animation_operation.h"
#include "engine/core/field_table.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/text.h"
#include "game/core/console_log.h"

namespace Vornholt {

using Common::DevelopmentRights;
using Game::Core::ConsoleLog;

/// Shows the end of the log on the screen, to accounts that may see it.
class Console final : public Component {
public:
    bool Hidden = true;
    Ref<SceneObject> ConsoleContainer;
    Ref<Engine::Text> txtConsole;
    Ref<Engine::ScrollView> scrollRect;

    void ToggleLogDisplay() { scrollRect->Object()->SetActive(!scrollRect->Object()->ActiveSelf()); }
    void Current_DevelopmentRightsChanged(DevelopmentRights rights) {
        if (!ConsoleContainer) return;
        ConsoleContainer->SetActive(Common::DevelopmentRightsExtension::Contains(rights, DevelopmentRights::EnableLog));
    }

    void OnWake() override {
        Current_DevelopmentRightsChanged(DevelopmentRightsOfAccount());
        if (scrollRect) scrollRect->Object()->SetActive(!Hidden);
    }
    void OnFixedStep() override {
        if (!scrollRect || !scrollRect->Object()->IsActive() || shownEntries_ == ConsoleLog::CountEntries()) return;
        shownEntries_ = ConsoleLog::CountEntries();
        txtConsole->SetContent(ConsoleLog::Text());
        StartRoutine(MoveToBottom());
    }

    static void Fields(auto&& f) {
        f(Member<&Console::Hidden>);
        f(Member<&Console::ConsoleContainer>);
        f(Member<&Console::txtConsole>);
        f(Member<&Console::scrollRect>);
    }

private:
    /// Only then the text has its new height.
    Engine::Routine MoveToBottom() {
        co_await Engine::EndOfFrame();
        if (scrollRect) scrollRect->SetNormalizedPosition({0, 0});
    }

    uint64_t shownEntries_ = 0;
};

namespace {
static_assert(Engine::Registered<Console>);
const Engine::AnimationOperation toggleLogDisplay("ToggleLogDisplay", &Console::ToggleLogDisplay);
}  // namespace

}  // namespace Vornholt

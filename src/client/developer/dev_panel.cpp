#include "client/developer/dev_panel.h"

#include <cctype>

#include "client/context/data_context.h"
#include "client/context/i_lobby.h"
#include "engine/core/require.h"
#include "engine/ui/button.h"
#include "engine/ui/text.h"
#include "protocol/lobby/social.h"

namespace Vornholt {

namespace {

/// "WipeTanks" reads "Wipe tanks".
std::string LabelOf(std::string_view name) {
    std::string label;
    for (const char letter : name) {
        if (!label.empty() && std::isupper(letter) && !std::isupper(label.back())) label += ' ';
        label += letter;
    }
    return label;
}

}  // namespace

void DevPanel::AddButton(std::string_view name, std::function<void()> run, SceneObject& parent) {
    SceneObject* button = Engine::Instantiate(*ButtonTemplate, &parent);
    button->SetName(name);
    Engine::Require(button->GetComponentInChildren<Engine::Text>(Engine::Include::Inactive)).SetContent(LabelOf(name));
    clicks_.push_back(Engine::Require(button->GetComponent<Engine::Button>()).Click.Subscribe(std::move(run)));
}

void DevPanel::ReportSelf() {
    ToLobby::ReportNameViolation report;
    report.ReportedName = Game::Client::Data().FullUsername();
    Game::Client::SendToLobby(report);
}

}  // namespace Vornholt

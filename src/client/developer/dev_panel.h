#pragma once

#include <vector>

#include "client/context/data_context.h"
#include "engine/core/component.h"
#include "engine/core/event.h"
#include "engine/core/scene_object.h"
#include "game/core/engine_names.h"
#include "protocol/lobby/account_information.h"

namespace Vornholt {

/// What the lobby allows this account; nothing before the lobby has told it.
inline Common::DevelopmentRights DevelopmentRightsOfAccount() {
    const auto& server = Game::Client::Data().GlobalServerData;
    return server ? server->DevelopmentRights : Common::DevelopmentRights::None;
}

/// A panel with a button for each operation of a table. The buttons are named and labelled after the operations.
class DevPanel : public Component {
public:
    Ref<SceneObject> ButtonTemplate, ButtonParent;

    static void Fields(auto&& f) {
        f(Member<&DevPanel::ButtonTemplate>);
        f(Member<&DevPanel::ButtonParent>);
    }

protected:
    template <class Panel>
    struct Operation {
        const char* Name;
        void (*Run)(Panel& panel);
    };

    template <class Panel>
    void AddButtons(const std::vector<Operation<Panel>>& operations) {
        for (const auto& [name, run] : operations) AddButton(name, [this, run] { run(static_cast<Panel&>(*this)); });
    }
    void AddButton(std::string_view name, std::function<void()> run) { AddButton(name, std::move(run), *ButtonParent); }
    void AddButton(std::string_view name, std::function<void()> run, SceneObject& parent);
    /// To both panels.
    static void ReportSelf();

private:
    std::vector<Engine::Subscription> clicks_;
};

}  // namespace Vornholt

// Two components that fit a scene to a phone. Only layouts name them.

#include "client/context/client_context.h"
#include "engine/core/field_table.h"
#include "engine/core/log.h"
#include "engine/core/loop.h"
#include "engine/input/input.h"
#include "engine/services/device.h"
#include "engine/services/phone.h"
#include "nls/static_string_resource.h"
#include "ui/framework/message_pop_ups.h"
#include "ui/framework/screen_table.h"

namespace Vornholt::UI {

namespace {

/// The game fills the screen, and the keyboard lies over it without moving it.
struct UISetup final : Component {
    void OnStart() override {
        constexpr int adjustNothing = 48;
        const Engine::Device& device = Engine::Device::Current();
        Engine::PhoneServices& phone = Engine::PhoneServices::Current();
        if (device.Platform == Engine::RuntimePlatform::Android) {
            Engine::Guarded([&] { phone.SetSoftInputMode(adjustNothing); });
        }
        if (!device.RunsInEditor) phone.EnableImmersiveMode();
    }
};

/// The back key goes back one screen where a button does: the shell's, or the screen's own. On the main screen it asks
/// whether to quit.
struct AndroidBackButtonHandler final : Component {
    void OnFrame() override {
        if (!Engine::Input::WasPressed("Escape") || IsHeldByTutorial()) return;
        IScreenSwitcher* switcher = ClientContext::Current().ScreenSwitcher;
        const auto screen = switcher ? switcher->CurrentScreen() : nullptr;
        if (!screen) return;
        if (screen->ScreenId() == ScreenId::MainScreen) {
            AskToQuit();
        } else if (screen->CanBeLeft()) {
            switcher->Back();
        }
    }

    static bool IsHeldByTutorial() {
        const ClientContext& context = ClientContext::Current();
        const bool running[] = {context.PlayerLevel2TutorialRunning, context.TankLevel2TutorialRunning,
                                context.PlayerLevel4TutorialRunning, context.TankLevel6TutorialRunning};
        if (std::ranges::count(running, true) == 0) return false;
        Logger::Get("AndroidBackButtonHandler")
            .Warn(Engine::Format("Discarding back button event because Tutorial is active: \n "
                                 "PlayerLevel2TutorialRunning {0}, TankLevel2TutorialRunning {1}, "
                                 "PlayerLevel4TutorialRunning {2}, TankLevel6TutorialRunning {3}",
                                 running[0], running[1], running[2], running[3]));
        return true;
    }

    static void AskToQuit() {
        namespace Texts = StaticStringResource;
        ShowPopUp(std::make_shared<GenericMessagePopUpViewModel>(
            Texts::ExitAppHeader(), Texts::ExitAppContent(), Texts::GenericPopUpPositiveButtonOK(),
            [](auto&) { Engine::Loop::Quit(); }, Texts::GenericPopUpNegativeButtonCancel(),
            GenericMessagePopUpViewModel::ClosePopUp));
    }
};

static_assert(Engine::Registered<UISetup, AndroidBackButtonHandler>);

}  // namespace

}  // namespace Vornholt::UI

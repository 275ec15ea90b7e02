/*
 * Maps ids to factories and turns them into commands that open screens and pop-ups. FindWith joins
 * a factory with its arguments into a Maker, which a command calls when it executes, so each
 * opening makes a new view model. Only then are the screen switcher and the pop-up manager taken
 * from the client context.
 */
#include "ui/framework/screen_table.h"

#include <stdexcept>

#include "client/context/client_context.h"
#include "engine/core/text.h"
#include "ui/framework/one_time_pop_up_manager.h"

namespace Vornholt::UI {

using Game::Client::ClientContext;

template <class Id, class Product>
auto ViewModelTable<Id, Product>::Factories() -> std::map<Id, Factory>& {
    // Built at first use, so entries that are global objects can add themselves at program start
    // in whatever order they are constructed.
    static std::map<Id, Factory> factories;
    return factories;
}

template <class Id, class Product>
bool ViewModelTable<Id, Product>::Has(Id id) {
    return Factories().contains(id);
}

template <class Id, class Product>
void ViewModelTable<Id, Product>::Add(Id id, Factory factory) {
    if (!Factories().emplace(id, factory).second)
        throw std::logic_error(Engine::Format("There are two view models for {0}", id));
}

template <class Id, class Product>
void ViewModelTable<Id, Product>::Remove(Id id) {
    Factories().erase(id);
}

template <class Id, class Product>
auto ViewModelTable<Id, Product>::FindWith(Id id, std::any arguments) -> Maker {
    const auto found = Factories().find(id);
    if (found == Factories().end()) return {};
    // The tuple types must be identical: a const char* for an entry that takes std::string throws
    // here, before the factory's any_cast would.
    if (found->second.Arguments != arguments.type())
        throw std::logic_error(Engine::Format("{0} is opened with other arguments than its entry takes", id));
    // Factory and arguments are held by value, so the maker can be called repeatedly.
    return [make = found->second.Make, arguments = std::move(arguments)] { return make(arguments); };
}

template class ViewModelTable<ScreenId, IScreenViewModel>;
template class ViewModelTable<PopUpId, IPopUpViewModel>;

bool OpenScreenCommand::CanExecute() {
    const IScreenSwitcher* switcher = ClientContext::Current().ScreenSwitcher;
    // No switcher and no current screen both count as unable to execute.
    const auto current = switcher ? switcher->CurrentScreen() : nullptr;
    return make_ && current && current->ScreenId() != id_;
}

void OpenScreenCommand::Execute() {
    // The button of the old screen lives for another frame: a double tap must not stack the new one twice.
    if (OpenScreenCommand::CanExecute()) ClientContext::Current().ScreenSwitcher->SwitchToScreen(make_());
}

Command OpenPopUp(PopUpTable::Maker make) {
    if (!make) return std::make_shared<NotAvailableCommand>();
    return std::make_shared<GenericCommand>([make = std::move(make)] { ShowPopUp(make()); });
}

void ShowPopUp(std::shared_ptr<IPopUpViewModel> popUp) {
    auto& installed = ClientContext::Current().PopUpManager;
    if (!installed) installed = std::make_shared<OneTimePopUpMananger>();
    // This copy keeps the manager alive during the call, because a pop-up that closes meanwhile
    // can clear the context's reference.
    const std::shared_ptr<IPopUpManager> manager = installed;
    manager->ShowPopUp(std::move(popUp));
}

void CloseScreenCommand::Execute() {
    if (IScreenSwitcher* switcher = ClientContext::Current().ScreenSwitcher) switcher->Back();
}

Command OpenProfileCommand(const std::string& playerName) {
    const bool isOwn = playerName == Data().FullUsername();
    return isOwn ? OpenScreen(ScreenId::ProfileScreen, playerName) : OpenProfilePopupCommand(playerName);
}

Command OpenProfilePopupCommand(const std::string& playerName) { return OpenPopUp(PopUpId::PlayerProfile, playerName); }

}  // namespace Vornholt::UI

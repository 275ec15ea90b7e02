#pragma once

#include <any>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <tuple>
#include <typeindex>

#include "client/context/navigation.h"
#include "engine/core/type.h"

// Screens and pop-ups open each other by id, without knowing each other's classes.
//
//     // In its source file, with the arguments of its constructor. This registers the class as well.
//     static_assert(ScreenEntry<ProfileScreenViewModel, std::string>);
//     // anywhere, with arguments of exactly those types
//     Command ProfileCommand() const { return OpenScreen(ScreenId::ProfileScreen, playerName); }
//
// An id without entry gives a command that cannot execute; a `HideControl` on that command hides its button. Other
// arguments than the entry takes fail where the command is made.
namespace Vornholt::UI {

template <class Id, class Product>
class ViewModelTable {
public:
    using Maker = std::function<std::shared_ptr<Product>()>;

    /// The id can be opened as long as its entry lives. A second entry for the same id throws.
    template <class ViewModel, class... Arguments>
    class Entry {
    public:
        Entry() {
            Add(ViewModel::Id, {typeid(std::tuple<Arguments...>), [](const std::any& arguments) {
                                    return std::apply(MakeShared<ViewModel, Arguments...>,
                                                      std::any_cast<const std::tuple<Arguments...>&>(arguments));
                                }});
        }
        Entry(const Entry&) = delete;
        ~Entry() { Remove(ViewModel::Id); }

    private:
        Engine::Register<ViewModel> registered_;
    };

    static bool Has(Id id);

    /// Makes a view model each time it is called; empty for an id without entry.
    template <class... Arguments>
    static Maker Find(Id id, Arguments... arguments) {
        return FindWith(id, std::tuple<Arguments...>(std::move(arguments)...));
    }
    /// Null for an id without entry.
    template <class... Arguments>
    static std::shared_ptr<Product> Make(Id id, Arguments... arguments) {
        const Maker make = Find(id, std::move(arguments)...);
        return make ? make() : nullptr;
    }

private:
    struct Factory {
        std::type_index Arguments;
        std::shared_ptr<Product> (*Make)(const std::any& arguments);
    };
    template <class ViewModel, class... Arguments>
    static std::shared_ptr<Product> MakeShared(const Arguments&... arguments) {
        return std::make_shared<ViewModel>(arguments...);
    }
    static std::map<Id, Factory>& Factories();
    static void Add(Id id, Factory factory);
    static void Remove(Id id);
    static Maker FindWith(Id id, std::any arguments);
};

using ScreenTable = ViewModelTable<ScreenId, IScreenViewModel>;
using PopUpTable = ViewModelTable<PopUpId, IPopUpViewModel>;

namespace Detail {
template <class Table, class ViewModel, class... Arguments>
inline const typename Table::template Entry<ViewModel, Arguments...> entry;
}

/// Whoever asks makes the compiler emit the object that enters the view model when the program starts.
template <class ViewModel, class... Arguments>
constexpr bool ScreenEntry = (static_cast<void>(&Detail::entry<ScreenTable, ViewModel, Arguments...>), true);
template <class ViewModel, class... Arguments>
constexpr bool PopUpEntry = (static_cast<void>(&Detail::entry<PopUpTable, ViewModel, Arguments...>), true);

/// Makes its screen when it executes. It cannot while a screen of that kind is shown, or none.
class OpenScreenCommand : public ICommand {
public:
    OpenScreenCommand(ScreenId id, ScreenTable::Maker make) : id_(id), make_(std::move(make)) {}

    bool CanExecute() override;
    void Execute() override;

private:
    ScreenId id_;
    ScreenTable::Maker make_;
};

template <class... Arguments>
Command OpenScreen(ScreenId id, Arguments... arguments) {
    return std::make_shared<OpenScreenCommand>(id, ScreenTable::Find(id, std::move(arguments)...));
}

Command OpenPopUp(PopUpTable::Maker make);
template <class... Arguments>
Command OpenPopUp(PopUpId id, Arguments... arguments) {
    return OpenPopUp(PopUpTable::Find(id, std::move(arguments)...));
}

/// Through the manager in force. Where there is none, as in a match, it is shown on the canvas "ClientCanvas".
void ShowPopUp(std::shared_ptr<IPopUpViewModel> popUp);

/// Goes back one screen.
struct CloseScreenCommand final : ICommand {
    void Execute() override;
};

/// The player's own name opens his profile screen, another one the pop-up. The entries take the full name.
Command OpenProfileCommand(const std::string& playerName);
Command OpenProfilePopupCommand(const std::string& playerName);

}  // namespace Vornholt::UI

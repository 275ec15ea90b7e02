#pragma once

#include <optional>

#include "client/context/navigation.h"
#include "engine/core/field_table.h"
#include "engine/math/vector.h"
#include "engine/render/sprite.h"
#include "net/common/shop.h"
#include "nls/nls_adapter.h"

// View models with a property of every kind.
namespace Vornholt::UI {

struct Pilot final : GenericViewModel {
    explicit Pilot(std::string name = {}) : Name(std::move(name)) {}

    std::string Name;
    bool IsReady = false;
    Command ReadyCommand() {
        return MakeCommand([this] {
            IsReady = true;
            NotifyViewModelChanged();
        });
    }

    static void Fields(auto&& f) {
        f(Extends<Pilot, GenericViewModel>);
        f(Member<&Pilot::Name>);
        f(Member<&Pilot::IsReady>);
        f(Member<&Pilot::ReadyCommand>);
    }
};

struct Squad final : Screen<ScreenId::ExampleA> {
    std::string Title() const override { return NLS::Localize("ui.filter.all"); }

    std::vector<std::shared_ptr<Pilot>> Pilots;
    std::shared_ptr<Pilot> Leader;
    std::optional<std::string> Motto;
    int32_t Credits = 0;
    float Volume = 0;
    bool IsOpen = false;
    Ref<Engine::Sprite> Emblem;
    Common::FilterAttribute Filter = Common::FilterAttribute::None;
    Vector2 Scrolled{0, 1};
    int Leaves = 0, PageWrites = 0;

    int32_t Page() const { return page_; }
    void SetPage(int32_t page) {
        page_ = page;
        ++PageWrites;
        NotifyViewModelChanged();
    }
    Command LeaveCommand() {
        return MakeCommand([this] { ++Leaves; }, [this] { return IsOpen; });
    }

    static void Fields(auto&& f) {
        f(Extends<Squad, IScreenViewModel>);
        f(Member<&Squad::Pilots>);
        f(Member<&Squad::Leader>);
        f(Member<&Squad::Motto>);
        f(Member<&Squad::Credits>);
        f(Member<&Squad::Volume>);
        f(Member<&Squad::IsOpen>);
        f(Member<&Squad::Emblem>);
        f(Member<&Squad::Filter>);
        f(Member<&Squad::Scrolled>);
        f(Member<&Squad::Page>, &Squad::SetPage);
        f(Member<&Squad::LeaveCommand>);
    }

private:
    int32_t page_ = 0;
};

inline const Engine::Register<Pilot, Squad> squadRegistered;

inline std::vector<std::shared_ptr<Pilot>> PilotsNamed(std::initializer_list<const char*> names) {
    std::vector<std::shared_ptr<Pilot>> pilots;
    for (const char* name : names) pilots.push_back(std::make_shared<Pilot>(name));
    return pilots;
}

}  // namespace Vornholt::UI

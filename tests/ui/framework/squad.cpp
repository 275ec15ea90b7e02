#include "ui/framework/squad.h"

#include "engine/core/field_table.h"
#include "nls/nls_adapter.h"

namespace Vornholt::UI {

namespace {
const Engine::Register<Pilot, Squad> registered;
}

std::string Squad::Title() const { return NLS::Localize("ui.filter.all"); }

std::vector<std::shared_ptr<Pilot>> PilotsNamed(std::initializer_list<const char*> names) {
    std::vector<std::shared_ptr<Pilot>> pilots;
    for (const char* name : names) pilots.push_back(std::make_shared<Pilot>(name));
    return pilots;
}

}  // namespace Vornholt::UI

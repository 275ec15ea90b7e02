#include "ui/lobby/tutorials/guided_tutorials.h"

#include <gmock/gmock.h>

#include "client/context/client_context.h"
#include "client/context/data_context_service_impl.h"
#include "engine/assets/resources.h"
#include "engine/test_world.h"
#include "game/core/loading/shared_resources.h"

namespace Vornholt::UI {

using Engine::Resources;

class TutorialsTest : public Engine::TestWorld {
protected:
    ~TutorialsTest() override { ClientContext::Reset(); }
};

/// Rows of lists take their names from their view models.
constexpr struct {
    const char *Name, *Row;
} namedRows[] = {
    {"^.+EntryWorldObject$", "UserInterface/Garage/Tank"},
    {"^MaterialExtractorWorldObject$", "UserInterface/Workshop/Item"},
    {"^DroneSlot[0-9]WorldObject$", "UserInterface/Garage/DroneSlot"},
    {"^InstallModule[0-9]Button$", "UserInterface/Garage/ModuleSlot"},
    {"^(Positive|Negative)(Armor|AttackDamage|CooldownReduction|HullPoints|HullRepair)$",
     "UserInterface/Garage/ModuleAttribute"},
};

bool IsInSomeLayout(const std::string& name) {
    const auto contains = [](const std::string& file, const std::string& words) {
        return Resources::Store().ReadAuthored(file).Text.find(words) != std::string::npos;
    };
    for (const std::string& file : Resources::Store().Ids("UserInterface/"))
        if (contains(file, "name=\"" + name + "\"")) return true;
    return std::ranges::any_of(namedRows, [&](const auto& row) {
        return testing::Value(name, testing::ContainsRegex(row.Name)) && contains(row.Row, "RenameWorldObjectControl");
    });
}

TEST_F(TutorialsTest, WhatTheGuidedTutorialsPointAtIsInTheLayouts) {
    ClientContext& context = ClientContext::Current();
    for (const std::string& id : context.SharedResources()->TankIds)
        for (const std::string& target : TargetsOfGuidedTutorials(*context.DataServices().GetTankSpecification(id)))
            EXPECT_TRUE(IsInSomeLayout(target)) << target << " for " << id;
}

}  // namespace Vornholt::UI

/*
 * Checks the asset store, the path finding and the type descriptions against the real assets. The
 * store's own check has to come back without findings, a cart has to reach its goal in a loaded
 * scene, and listing the fields of a type must not throw.
 */
#include <gmock/gmock.h>

#include "engine/assets/resources.h"
#include "engine/core/scene_object.h"
#include "engine/core/type.h"
#include "engine/navigation/navigation.h"
#include "engine/physics/character_controller.h"
#include "engine/test_world.h"

namespace Engine {

class AssetsTest : public TestWorld {};

TEST_F(AssetsTest, EveryFileCanBeReadAndEveryReferenceLeadsSomewhere) {
    EXPECT_THAT(Resources::Store().Check(), testing::IsEmpty());
}

TEST_F(AssetsTest, ACartFindsItsWayRoundTheWall) {
    Scenes::Load("TestYard");
    Step();
    SceneObject& cart = *SceneObject::Find("Cart");
    const Vector3 goal = SceneObject::Find("Goal")->Position();
    std::vector<Vector3> way;
    ASSERT_TRUE(Navigation::Path(cart.Position(), goal, Navigation::AreaMask("default"), way));
    EXPECT_GT(way.size(), 2u);

    int steps = 0;
    for (const Vector3& corner : way) {
        while (Distance(cart.Position().Flat(), corner.Flat()) > 0.2f && ++steps < 500) {
            const Vector3 ahead = MoveTowards(cart.Position().Flat(), corner.Flat(), 0.2f) - cart.Position().Flat();
            // The cart moves at most 0.2 a step, and subtracting Up presses it to the ground. The
            // count of steps runs on over all corners, so 500 limits the whole way.
            cart.GetComponent<CharacterController>()->Move(ahead - Vector3::Up);
            Step();
        }
    }
    EXPECT_LT(steps, 500);
    EXPECT_LT(Distance(cart.Position(), goal), 0.5f);
}

TEST_F(AssetsTest, NoClassListsAFieldTwice) {
    for (const Type* type : Type::All()) EXPECT_NO_THROW(type->Fields()) << type->Name;
}

}  // namespace Engine

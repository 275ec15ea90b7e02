/*
 * Follows objects from a template through the pool and back: taken, changed, given back and taken
 * again. Template writes the XML to a file and loads it, and the pool hands out copies of the
 * result. Objects at rest are children of root_, so the tests read the pool's content from there.
 * Giving back goes through WorldObjectDisconnector, PoolDestroy or the pool itself, and all three
 * have to leave the object fit for its next use.
 */
#include <gmock/gmock.h>

#include "engine/audio/audio_source.h"
#include "engine/core/scene_object.h"
#include "engine/physics/collider.h"
#include "engine/render/particle_system.h"
#include "game/core/files_world.h"
#include "game/core/pool/poolable_world_object.h"
#include "game/core/pool/world_object_pool_manager.h"

namespace Vornholt::Game::Core {

namespace {

class WorldObjectPoolTest : public FilesWorld {
protected:
    SceneObject& Template(const std::string& text) {
        Write({{"Spark.xml", "<template>" + text + "</template>"}});
        return *Engine::Resources::Load<SceneObject>("Spark");
    }
    SceneObject* Take(SceneObject& spark) { return pool_.GetFreeObject(spark, {1, 2, 3}, {}); }

    SceneObject* const root_ = SceneObject::Create("Pool");
    // Takes root_ in its constructor, so it has to be declared after it.
    WorldObjectPoolManager pool_{root_};
};

}  // namespace

TEST_F(WorldObjectPoolTest, ReusesWhatCameBackAsNew) {
    SceneObject& spark = Template(R"(
        <object name="Spark" scale="2 2 2">
          <PoolableWorldObject SaveChildTransforms="true" ParticleSystems="#smoke" delayedDestructionTime="0.05"/>
          <object name="smoke" position="0 1 0"><ParticleSystem/></object>
        </object>)");
    pool_.PreloadObject(spark);
    SceneObject* first = root_->Children().at(0);
    EXPECT_FALSE(first->IsActive());

    ASSERT_EQ(Take(spark), first);
    EXPECT_EQ(first->Parent(), nullptr);
    EXPECT_EQ(first->Position(), Vector3(1, 2, 3));
    // The only copy at rest is out already, so the pool has to make another.
    EXPECT_NE(Take(spark), first);

    SceneObject* smoke = first->FindChild("smoke");
    // Changes what a user might change, on the object and on its child, to show that the next take
    // undoes both.
    first->SetLocalScale({5, 5, 5});
    smoke->SetLocalPosition({9, 9, 9});
    WorldObjectDisconnector::Disconnect(first);
    EXPECT_FALSE(smoke->GetComponent<Engine::ParticleSystem>()->Emission);
    EXPECT_TRUE(first->IsActive()) << "the smoke that is in the air lives on";
    // Emission stops at once, but the object goes home only after its delay of 0.05; the four
    // steps have to outlast that.
    Step(4);
    EXPECT_EQ(first->Parent(), root_);

    ASSERT_EQ(Take(spark), first);
    EXPECT_EQ(first->LocalScale(), Vector3(2, 2, 2));
    EXPECT_EQ(smoke->LocalPosition(), Vector3(0, 1, 0));
    EXPECT_TRUE(smoke->GetComponent<Engine::ParticleSystem>()->Emission);
}

TEST_F(WorldObjectPoolTest, MakesSilentObjectsForAServer) {
    SceneObject& spark = Template("<object><AudioSource/><object name='fuse'><AudioSource/></object></object>");
    EXPECT_TRUE(Take(spark)->GetComponent<Engine::AudioSource>());
    // The first copy was not given back, so the next take makes a new one, and the source on its
    // child has to go as well.
    pool_.RemoveAudioSources = true;
    EXPECT_THAT(Take(spark)->GetComponentsInChildren<Engine::AudioSource>(), testing::IsEmpty());
}

TEST_F(WorldObjectPoolTest, WhatIsGivenBackTwiceIsTakenOnce) {
    SceneObject& spark = Template("<object/>");
    SceneObject* object = Take(spark);
    // If the second return were counted, the two takes below would hand the same object to two
    // users.
    for (int i = 0; i < 2; ++i) WorldObjectDisconnector::Disconnect(object);
    EXPECT_EQ(object->Parent(), root_);
    EXPECT_EQ(Take(spark), object);
    EXPECT_NE(Take(spark), object);
}

TEST_F(WorldObjectPoolTest, KeepsNoMoreThanAllowed) {
    SceneObject& spark = Template("<object/>");
    pool_.MaxPoolElements = 1;
    SceneObject* objects[] = {Take(spark), Take(spark), Take(spark)};
    for (SceneObject* object : objects) pool_.ReturnObject(&spark, object);
    // The one that came back first is dropped; the others stay in the order of their return.
    EXPECT_THAT(root_->Children(), testing::ElementsAre(objects[1], objects[2]));
    Engine::Destroy(objects[1]);
    EXPECT_EQ(Take(spark), objects[2]) << "one that was destroyed meanwhile is skipped";
}

TEST_F(WorldObjectPoolTest, WhatIsPooledInsideGoesHomeByItself) {
    SceneObject& spark = Template(R"(
        <object><PoolableWorldObject DestroyAllComponents="true"/><object name="own"><PoolableWorldObject/></object></object>)");
    // inner comes from the pool and hangs below outer, while "own" is part of the template. When
    // outer is given back, inner has to leave it and go home first, but "own" stays where it is.
    SceneObject *outer = Take(spark), *inner = pool_.GetFreeObject(spark, outer);
    inner->AddComponent<Engine::SphereCollider>();
    outer->GetComponent<PoolableWorldObject>()->PoolDestroy();
    EXPECT_THAT(root_->Children(), testing::ElementsAre(inner, outer));
    EXPECT_TRUE(outer->FindChild("own"));
    // The collider was added after the take and must not reach the next user.
    EXPECT_EQ(inner->Components().size(), 1u);

    SceneObject* late = nullptr;
    {
        WorldObjectPoolManager shortLived;
        late = shortLived.GetFreeObject(spark, {}, {});
    }
    // The object is destroyed by the next call, so the check goes through a Ref; the raw pointer
    // would dangle.
    const Engine::Ref<SceneObject> handle = late;
    WorldObjectDisconnector::Disconnect(late);
    EXPECT_FALSE(handle) << "without its pool it is destroyed";
}

}  // namespace Vornholt::Game::Core

#include <gmock/gmock.h>

#include "client_fixture.h"
#include "engine/render/texture.h"
#include "engine/ui/image.h"
#include "game/client/health_bar_rendered_segments.h"

namespace Vornholt::Game::Client {
namespace {

using testing::ElementsAre;
using PresentationTest = ClientFixture;

TEST_F(PresentationTest, SegmentsOfAHealthBarAreMarkedUpToItsValue) {
    SceneObject* bar = Engine::Instantiate(Authored<SceneObject>(R"(<template><object name="Bar">
        <Rectangle/><RawImage/><HealthBarRenderedSegments SegmentsRawImage="#Bar"/></object></template>)"));
    auto& segments = *bar->GetComponent<HealthBarRenderedSegments>();
    const auto marks = [&] {
        std::vector<int> found;
        for (int x = 0; const Engine::Pixel& pixel : segments.SegmentsRawImage->Texture()->Pixels()) {
            if (pixel.A) found.push_back(x);
            ++x;
        }
        return found;
    };
    segments.CalculateRenderedSegments(1000, 100, true, 5);
    EXPECT_THAT(marks(), ElementsAre(12, 25, 38, 51, 63, 64, 65, 76, 89, 102, 115, 127));
    segments.UpdateRenderedSegments(550, 100, false, 5);
    segments.UpdateRenderedSegments(1001, 100, false, 5);
    EXPECT_THAT(marks(), ElementsAre(12, 25, 38, 51, 64));
}

}  // namespace
}  // namespace Vornholt::Game::Client

#include "ui/widgets/list_view.h"

#include "engine/core/field_table.h"
#include "ui/framework/abstract_list_item.h"
#include "ui/framework/layout_world.h"

namespace Vornholt::UI {

/// Shows a `const int*`, with a star while it is selected.
class NumberRow final : public AbstractListItem {
public:
    void PopulateUI(const std::any& data) override { number_ = *std::any_cast<const int*>(data); }
    void SetSelected(bool selected) override { selected_ = selected; }
    void OnFrame() override {
        Object()->GetComponent<Engine::Text>()->SetContent(std::to_string(number_) + (selected_ ? "*" : ""));
    }

    static void Fields(auto&&) {}

private:
    int number_ = 0;
    bool selected_ = false;
};

namespace {

static_assert(Engine::Registered<NumberRow>);
using testing::ElementsAre;
using ListViewTest = LayoutWorld;

TEST_F(ListViewTest, SelectsFiltersAndShrinks) {
    AddTemplate("Test/Row",
                R"(<object name="Row"><Rectangle Size="200 40"/><Text TakesHits="true"/><NumberRow/></object>)");
    Show(R"(<object name="List"><Rectangle Size="200 300"/><VerticalLayout/>
              <ListView ListItemObjectTemplate="Test/Row" ListElementCacheSize="2"/></object>)");
    auto& list = The<ListView>("List");
    std::vector<int> reported;
    const auto selections = list.OnItemSelected.Subscribe([&](int index) { reported.push_back(index); });
    const auto rows = [&] {
        Step();
        Step();
        return WordsOn(Named("List"));
    };
    static const int numbers[] = {1, 2, 3, 4};

    list.SetObjects({&numbers[0], &numbers[1], &numbers[2], &numbers[3]});
    EXPECT_THAT(rows(), ElementsAre("1", "2", "3", "4"));
    Tap(MiddleOf(*Named("List").Children().at(2)));
    EXPECT_THAT(rows(), ElementsAre("1", "2", "3*", "4"));
    list.FilterObjects([](const ListObject& object) { return *std::any_cast<const int*>(object.Data) % 2 == 0; });
    EXPECT_THAT(rows(), ElementsAre("2*", "4"));
    list.SetSelectedItem({});
    EXPECT_THAT(rows(), ElementsAre("2", "4"));
    EXPECT_THAT(reported, ElementsAre(2, 0, -1));
    list.SetObjects({});
    EXPECT_THAT(rows(), testing::IsEmpty());
}

}  // namespace

}  // namespace Vornholt::UI

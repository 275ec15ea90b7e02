#pragma once

#include <vector>

#include "engine/core/fields.h"
#include "game/core/modifiers/modifier_entries.h"
#include "ui/framework/abstract_list_item.h"

namespace Engine {
class Image;
class Text;
}  // namespace Engine

namespace Vornholt::UI {

struct AttributeChange {
    Game::Core::AttributeType Type{};
    std::vector<float> Values;  // one for each level
    int32_t CurrentLevel = 0;
};

/// Shows a `const AttributeChange*`: one attribute at four levels. It ignores anything else.
class AttributeListItem final : public AbstractListItem {
public:
    Ref<Engine::Image> Icon;
    Ref<Engine::Text> Label;
    std::vector<Ref<Engine::Text>> Values;

    void PopulateUI(const std::any& data) override;
    void SetSelected(bool) override {}

    static void Fields(auto&& f) {
        f(Engine::Member<&AttributeListItem::Icon>);
        f(Engine::Member<&AttributeListItem::Label>);
        f(Engine::Member<&AttributeListItem::Values>);
    }
};

}  // namespace Vornholt::UI

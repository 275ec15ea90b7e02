#pragma once

#include "ui/framework/view.h"

namespace Engine {
class Text;
struct Field;
}  // namespace Engine

namespace Vornholt::UI {

/// Shows any view model without a layout: its properties as lines of text, its commands as buttons.
class AutomaticView final : public View {
public:
    Ref<Engine::Text> Heading;
    Ref<SceneObject> Values, Commands;  // the parents of lines and buttons
    Ref<SceneObject> ValueTemplate, CommandTemplate;

    static void Fields(auto&& f) {
        f(Extends<AutomaticView, View>);
        f(Member<&AutomaticView::Heading>);
        f(Member<&AutomaticView::Values>);
        f(Member<&AutomaticView::Commands>);
        f(Member<&AutomaticView::ValueTemplate>);
        f(Member<&AutomaticView::CommandTemplate>);
    }

private:
    void CreateBindings() override;
    void AddField(const Engine::Field& field);
    Ref<Engine::Text> AddLine();
};

}  // namespace Vornholt::UI

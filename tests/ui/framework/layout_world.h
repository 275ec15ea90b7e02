#pragma once

#include <gmock/gmock.h>

#include "client/context/client_context.h"
#include "engine/assets/resources.h"
#include "engine/core/require.h"
#include "engine/ui/text.h"
#include "engine/ui/ui_world.h"
#include "nls/nls_adapter.h"
#include "ui/framework/view.h"

namespace Vornholt::UI {

/// A canvas on which a test shows layouts of its own, made of the game's parts.
class LayoutWorld : public Engine::UiWorld {
protected:
    LayoutWorld() { NLS::NLSAdapter::LocalizationManager().SetPrimaryLanguageCode("en"); }
    ~LayoutWorld() override {
        Engine::Loop::Reset();
        ClientContext::Reset();
        NLS::NLSAdapter::LocalizationManager().SetPrimaryLanguageCode("en");
    }

    /// Another file for the layout to name.
    void AddTemplate(const std::string& id, const std::string& object) {
        files_->Add(id, "<template><include file='UserInterface/Styles'/>" + object + "</template>");
    }
    template <class T>
    const T* AddRecord(const std::string& id, const std::string& text) {
        files_->Add(id, text);
        return static_cast<const T*>(files_->Find(id, Engine::TargetClassOf<T>).Pointer);
    }

    /// Takes what stands inside a full-size root with a `View`.
    SceneObject& Show(const std::string& inside, const BindingSource& context = {}) {
        const std::string id = "Test/Layout" + std::to_string(++layouts_);
        AddTemplate(id, "<object name='Root'><Rectangle style='fill'/><View/>" + inside + "</object>");
        const auto* layout = static_cast<SceneObject*>(files_->Find(id, Engine::TargetClassOf<SceneObject>).Pointer);
        SceneObject& root = *Instantiate(*layout, Canvas->Object());
        View::Show(root, context);
        Step();
        return root;
    }

    SceneObject& Named(std::string_view name) const { return Engine::Require(Canvas->Object()->FindDescendant(name)); }
    template <class T>
    T& The(std::string_view name) const {
        return Engine::Require(Named(name).GetComponentInChildren<T>(Engine::Include::Inactive));
    }
    /// All that can be read at and below an object.
    static std::vector<std::string> WordsOn(const SceneObject& object) {
        std::vector<std::string> words;
        for (const auto* text : object.GetComponentsInChildren<Engine::Text>()) words.push_back(text->Content());
        return words;
    }

    static Vector2 MiddleOf(SceneObject& object) {
        const auto corners = Engine::Rectangle::Of(object).WorldCorners();
        return {(corners[0].X + corners[2].X) / 2, (corners[0].Y + corners[2].Y) / 2};
    }
    void Click(std::string_view name) const { Tap(MiddleOf(Named(name))); }

private:
    class Files final : public Engine::AssetStore {
    public:
        Files() : AssetStore(Engine::Resources::Store().shared_from_this()) {}

        void Add(const std::string& id, const std::string& text) {
            texts_[id + ".xml"] = text;
            AddFile(id + ".xml");
        }
        std::string Read(const std::string& path) const override { return texts_.at(path); }

    private:
        std::map<std::string, std::string> texts_;
    };

    const std::shared_ptr<Files> files_ = std::make_shared<Files>();
    int layouts_ = 0;
};

}  // namespace Vornholt::UI

/*
 * Walks the object tree of a template or a scene together with the data context that its views set
 * up, and checks bindings, text ids and button sounds on the way. MistakesIn starts at the roots,
 * CheckObject settles the context for one object and its children, CheckComponent tests the
 * bindings of a component, and CheckTemplatesOf goes on into the templates that it refers to.
 * Resolve turns a dotted path into a type, and Report stores each mistake with its place. The id,
 * the visited pairs and the mistakes are state of one run, so runs on the same object must follow
 * each other.
 */
#include "content/assets/layout_check.h"

#include <regex>

#include "engine/assets/asset_error.h"
#include "engine/assets/reader.h"
#include "engine/core/text.h"
#include "engine/ui/button.h"
#include "nls/nls_adapter.h"
#include "nls/nls_text.h"
#include "ui/framework/input_controls.h"
#include "ui/framework/layout_controls.h"
#include "ui/framework/list_controls.h"
#include "ui/framework/pointer_sounds.h"

namespace Vornholt::UI {

using Engine::Format;
using Engine::ListType;
using Engine::ValueKind;
using Engine::ValueType;

namespace {

// Takes off one layer, so that a path goes on through an optional value and a binding is compared
// with the type inside it.
const ValueType& WithoutOptional(const ValueType& type) {
    return type.Kind == ValueKind::Optional ? static_cast<const Engine::OptionalType&>(type).Element : type;
}

}  // namespace

// Scenes are built as live objects, checked and destroyed again; a template is looked up in the
// store and stays there. An id that is neither yields an empty set.
std::set<std::string> LayoutCheck::MistakesIn(const std::string& id) {
    id_ = id;
    // The pairs hold addresses. Objects of a scene are gone after its run, and new ones at the
    // same addresses would otherwise count as checked.
    visited_.clear();
    try {
        if (store_.ReadAuthored(id).Text.find("<scene") != std::string::npos) {
            std::unique_ptr<Engine::LoadedFile> file;
            const std::vector<SceneObject*> roots = ReadScene(store_, id, file);
            for (const SceneObject* root : roots) CheckObject(*root, {}, nullptr);
            for (SceneObject* root : roots) DestroyNow(root);
        } else if (const void* root = store_.Find(id, Engine::TargetClassOf<SceneObject>).Pointer) {
            CheckObject(*static_cast<const SceneObject*>(root), {}, nullptr);
        }
    } catch (const Engine::AssetError&) {
        // The check of all files tells these.
    }
    // Leaves the member empty for the next run, and still returns what was found before an asset
    // error ended the walk.
    return std::exchange(mistakes_, {});
}

// A record type brings its own fields, while other types are looked up by name. An unregistered
// one keeps its name for messages but has null fields, which tells the callers not to judge its
// properties.
LayoutCheck::Model LayoutCheck::ModelOf(const ValueType& type) {
    if (type.Kind == ValueKind::Record) return {&static_cast<const Engine::RecordType&>(type).Fields(), type.Name};
    const Engine::Type* named = Engine::Type::Find(type.Name);
    return {named ? &named->Fields() : nullptr, type.Name};
}

/// `given` is the context that a list hands to the views on the root of its entry.
void LayoutCheck::CheckObject(const SceneObject& object, Model inherited, const Model* given) {
    // The context is part of the key because one template can be used under several classes and
    // has to be checked under each. Meeting the same pair again ends the recursion, as when a
    // list's template contains that list.
    if (!visited_.emplace(&object, given ? given->Fields : inherited.Fields).second) return;
    const auto* first = object.GetComponent<View>();
    // A given context wins; without a view, or with a ViewControl as the first one, the parent's
    // context goes on. Another kind of view starts with an unknown context until its Model names a
    // class.
    Model below = given ? *given : !first || dynamic_cast<const ViewControl*>(first) ? inherited : Model();
    if (first && !first->Model.empty()) {
        const Engine::Type* type = Engine::Type::Find(first->Model);
        // An unregistered class is told once here. Its null fields then keep the bindings below it
        // from being reported as well.
        if (!type) Report(first->Model, "no class " + first->Model + " is registered");
        below = {type ? &type->Fields() : nullptr, first->Model};
    }
    // Controls beside a view share its context only where both were given it: on the root of a layout.
    const Model beside = given || !object.Parent() ? below : inherited;
    // A template that is a button may leave its sound to those that use it.
    if (object.Parent() && object.GetComponent<Engine::Button>() && !object.GetComponent<ClickOnPointerDown>() &&
        !object.GetComponent<ButtonControl>() && !object.GetComponent<BuyButtonControl>()) {
        Report(object.Name(), "the button " + object.Name() + " needs a <ClickOnPointerDown/>, or a " +
                                  "<NoClickOnPointerDown/> where code plays its sound");
    }
    // Below the root, a view with Model A inside context B binds against A itself, while a control
    // beside it on the same object still binds against B.
    for (const Component* component : object.Components())
        CheckComponent(*component, component == first ? below : beside);
    for (const SceneObject* child : object.Children()) CheckObject(*child, below, nullptr);
}

void LayoutCheck::CheckComponent(const Component& component, Model model) {
    // Texts need no data context, so they are looked up before the test for a known class. The
    // empty default makes a missing text come back empty.
    if (const auto* text = dynamic_cast<const NLS::NLSText*>(&component); text && !text->ResourceId().empty()) {
        if (NLS::NLSAdapter::LocalizationManager().GetLocalizedStringWithDefault(text->ResourceId(), "").empty()) {
            Report(text->ResourceId(), "there is no text \"" + text->ResourceId() + '"');
        }
    }
    // Also leaves out the templates below, since their context would come from this one.
    if (!model.Fields) return;
    for (const Engine::Field& field : component.GetType().Fields()) {
        const auto* bound = dynamic_cast<const BoundValueType*>(field.Value);
        if (!bound) continue;
        // The cast to void yields the start of the whole object, which can differ from the address
        // of its Component base.
        const auto& binding =
            *static_cast<const BindingSpecification*>(field.In(dynamic_cast<const void*>(&component)));
        if (binding.Type() != BindingSpecification::BindingType::Reflection) continue;
        // Text is the attribute as the file has it and serves to find the line; Operand is the
        // path that is followed.
        const ValueType* property = Resolve(binding.Text(), binding.Operand(), model);
        if (property && !bound->Accepts(*property)) {
            Report(binding.Text(),
                   Format("{0}.{1} cannot take {2}, which is a {3}{4}", component.GetType().Name, field.Name,
                          binding.Operand(), property->Kind == ValueKind::List ? "list of " : "", property->Name));
        }
    }
    CheckTemplatesOf(component, model);
}

void LayoutCheck::CheckTemplatesOf(const Component& component, Model model) {
    if (const auto* choice = dynamic_cast<const SwitchControl*>(&component)) {
        for (const Ref<SceneObject>& option : choice->Options) {
            // Handing over the context as given lets a plain view on the option's root keep it
            // instead of starting with an unknown one.
            if (option) CheckObject(*option, model, &model);
        }
    }
    const auto* list = dynamic_cast<const ListControl*>(&component);
    if (!list || !list->ItemTemplate || list->Elements.Operand().empty()) return;
    // A path that leads nowhere may be reported here a second time; the set keeps equal mistakes
    // once.
    const ValueType* elements = Resolve(list->Elements.Text(), list->Elements.Operand(), model);
    if (!elements || elements->Kind != ValueKind::List) return;
    const Model element = ModelOf(static_cast<const ListType&>(*elements).Element);
    CheckObject(*list->ItemTemplate, model, &element);
    if (!list->ItemTemplate->GetComponent<View>()) {
        Report(list->Elements.Text(), "the root of the entries of " + list->Elements.Text() + " needs a <View>");
    }
}

// Each name is looked up in the type that the names before it led to, and the first one in the
// model. With "Entries.0.Title", Entries gives a list, 0 its element type, and Title is sought
// among the fields of that element.
const ValueType* LayoutCheck::Resolve(const std::string& attribute, std::string_view path, Model model) {
    const ValueType* type = nullptr;
    // Runs once even for an empty path, so the type is set whenever the loop ends. For
    // "TitleString.Length", begin goes from 0 to 12 and then to 19, past the size of 18.
    for (size_t begin = 0; begin <= path.size();) {
        const std::string_view name = path.substr(begin, path.find('.', begin) - begin);
        begin += name.size() + 1;
        const bool isIndex = !name.empty() && name.find_first_not_of("0123456789") == name.npos;
        if (type && type->Kind == ValueKind::List && (isIndex || name == "Count")) {
            type = isIndex ? &static_cast<const ListType&>(*type).Element : &Engine::ValueTypeOf<int32_t>();
        } else {
            // Relies on the order of ValueKind: kinds from Record on count as objects with
            // properties. A simpler kind gets a model without fields, so a further name is
            // reported against the name of its type.
            const bool isObject = !type || type->Kind >= ValueKind::Record;
            if (type) model = isObject ? ModelOf(*type) : Model{nullptr, type->Name};
            // Nothing can be said about an object of unknown class, so the path ends without a
            // report.
            if (isObject && !model.Fields) return nullptr;
            const Engine::Field* field = model.Fields ? model.Fields->Find(name) : nullptr;
            if (!field) return Report(attribute, Format("{0} has no property {1}", model.Name, name)), nullptr;
            type = field->Value;
        }
        type = &WithoutOptional(*type);
    }
    return type;
}

// Searching for the value with its equals sign and quotes keeps Titel from matching inside a
// longer value. If no file has it, the id of the layout stands in for the place.
void LayoutCheck::Report(std::string_view attribute, const std::string& mistake) {
    std::set<std::string> searched;
    const std::string place = PlaceOf(id_, Format("=\"{0}\"", attribute), searched);
    mistakes_.insert((place.empty() ? id_ : place) + ": " + mistake);
}

// Depth first: the file itself, then the assets named in it, in order of appearance. The searched
// set stops files that refer to each other from being read in circles.
std::string LayoutCheck::PlaceOf(const std::string& id, const std::string& quoted,
                                 std::set<std::string>& searched) const {
    if (!searched.insert(id).second) return {};
    const auto [path, text] = store_.ReadAuthored(id);
    if (const size_t found = text.find(quoted); found != text.npos) {
        return Format("{0}:{1}", path, 1 + std::ranges::count(text.substr(0, found), '\n'));
    }
    // Words joined by slashes, such as Test/Row in an ItemTemplate attribute; a single word is not
    // taken for an id.
    static const std::regex assetId(R"(\w+(/\w+)+)");
    for (std::sregex_iterator used(text.begin(), text.end(), assetId), end; used != end; ++used) {
        if (std::string place = PlaceOf(used->str(), quoted, searched); !place.empty()) return place;
    }
    return {};
}

}  // namespace Vornholt::UI

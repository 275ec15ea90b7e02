/*
 * Builds scene objects, components and records from one XML file. Run drives it: the chosen method
 * walks the elements and creates what they name, references wait in pending_ until Resolve, and
 * OnLoaded comes last. Mistakes gather in files_, so that one pass can tell several, and Run turns
 * them into a single AssetError. Objects without a parent stand in trees_, while file_, a
 * reference to the caller's pointer, takes the records, templates and outermost ids. A reader
 * serves for one Run, since the results are moved out of it.
 */
#include "engine/assets/file_reader.h"

#include <algorithm>

#include "engine/assets/asset_error.h"
#include "engine/assets/asset_store.h"
#include "engine/core/field_table.h"
#include "engine/core/layers.h"
#include "engine/core/scene_object.h"
#include "engine/core/scene_object_access.h"

namespace Engine {

namespace {

// Cuts the first part off and moves `path` behind the slash: "lamp/bulb" gives "lamp" and leaves
// "bulb". Without a slash the whole is taken and an empty path remains.
std::string_view TakePart(std::string_view& path) {
    const std::string_view part = path.substr(0, path.find('/'));
    path.remove_prefix(std::min(part.size() + 1, path.size()));
    return part;
}

/// Scenes are no assets, nor are parts of other files and what belongs to another format.
bool IsAsset(const Element& root) {
    return root.Name() != "scene" && root.Name() != "part" && !root.Node.attribute("xmlns");
}

template <class T, auto Set>
bool SetPlace(SceneObject& object, std::string_view text) {
    T value;
    if (!ValueTypeOf<T>().Parse(text, &value)) return false;
    (object.*Set)(value);
    return true;
}

const struct {
    std::string_view Name;
    bool (*Set)(SceneObject& object, std::string_view text);
} objectAttributes[] = {
    {"name", [](SceneObject& object, std::string_view text) { return object.SetName(text), true; }},
    {"tag", [](SceneObject& object, std::string_view text) { return object.SetTag(text), true; }},
    {"layer",
     [](SceneObject& object, std::string_view text) {
         const std::optional<int> layer = Layers::Find(text);
         if (layer) object.SetLayer(*layer);
         return layer.has_value();
     }},
    {"active", SetPlace<bool, &SceneObject::SetActive>},
    {"position", SetPlace<Vector3, &SceneObject::SetLocalPosition>},
    {"rotation", SetPlace<Quaternion, &SceneObject::SetLocalRotation>},
    {"scale", SetPlace<Vector3, &SceneObject::SetLocalScale>},
};

}  // namespace

// ---- Files ----

void FileReader::ReadAsset() {
    const Element root = files_.Open(id_);
    if (!root.Node || !IsAsset(root)) return;
    if (root.Name() == "template") {
        const Element object = files_.OpenTemplate(id_, {});
        if (object.Node) file_->Main = ReadObject(object, nullptr, true);
    } else {
        file_->Main = ReadRecord(root);
    }
}

void FileReader::ReadScene() {
    const Element root = files_.Open(id_);
    // A wrong root is reported, but its children are still read, so that their mistakes are told
    // in the same pass.
    if (root.Node && root.Name() != "scene") files_.Report(root, "this is no <scene>");
    for (const Element& child : files_.Children(root)) {
        if (child.Name() == "object") {
            ReadObject(child, nullptr, false);
        } else {
            files_.Report(child, "a scene holds objects, no <" + std::string(child.Name()) + ">");
        }
    }
}

void FileReader::Check() {
    const Element root = files_.Open(id_);
    // A parameter without a value has to be filled in by the file that uses this one. Only direct
    // children of the root are looked at.
    const auto needsValue = [](pugi::xml_node node) {
        return node.name() == std::string_view("parameter") && !node.attribute("value");
    };
    if (root.Node.find_child(needsValue)) return;  // of use only within other files
    root.Name() == "scene" ? ReadScene() : ReadAsset();
}

// The order matters: Resolve needs the ids and names of the whole file, and OnLoaded comes after
// it. EndlessFile breaks off the reading and skips Resolve, yet the mistakes found so far still
// count below. With mistakes the caller's pointer ends up null and AssetError is thrown.
std::vector<SceneObject*> FileReader::Run(void (FileReader::*read)()) {
    try {
        (this->*read)();
        Resolve();
    } catch (const EndlessFile&) {
    }
    // ReadRecord enters a record only after its fields are read, so inner records come before
    // those that hold them. The first failure ends the loop, and after mistakes in the file it
    // does not start.
    for (const auto& [record, element] : records_) {
        if (!files_.Mistakes.empty()) break;
        try {
            record->OnLoaded();
        } catch (const std::exception& failure) {
            files_.Report(element, failure.what());
        }
    }
    if (files_.Mistakes.empty()) {
        std::erase_if(trees_, [](const SceneObject* tree) { return tree->IsTemplate(); });
        return std::move(trees_);
    }
    for (SceneObject* tree : trees_) DestroyNow(tree);
    file_ = nullptr;
    throw AssetError(std::move(files_.Mistakes));
}

// ---- Objects and components ----

SceneObject* FileReader::ReadObject(const Element& element, SceneObject* parent, bool isTemplate) {
    // A template is read first, with the same parent, and the element is then laid over the object
    // that came of it; a template that uses another goes down the same way. If the template gives
    // no node, a plain object is made instead, so that the rest of the element is still read.
    const std::string_view used = files_.Attribute(element, "template");
    const Element source = used.empty() ? Element() : files_.OpenTemplate(used, element);
    SceneObject* object;
    std::vector<Component*> inherited;
    if (source.Node) {
        object = ReadObject(source, parent, isTemplate);
        inherited = object->Components();
    } else if (parent) {
        object = SceneObject::Create({}, parent);
    } else {
        object = isTemplate ? SceneObjectAccess::CreateTemplate({}) : SceneObjectAccess::CreateDetached({});
        trees_.push_back(object);
        if (isTemplate) file_->Templates.push_back(object);
    }
    AddId(element, *object);
    ReadInto(*object, element, source, inherited);
    return object;
}

/// `inherited` are the components that a template brought: each is changed once instead of added again.
void FileReader::ReadInto(SceneObject& object, const Element& element, const Element& source,
                          std::vector<Component*>& inherited) {
    // Styles come first, so that the element's own attributes override theirs. They get an empty
    // source, so an attribute that is a parameter of the template is excused only on the element
    // itself.
    for (const Element& style : files_.Styles(element)) ReadInto(object, style, {}, inherited);
    for (const pugi::xml_attribute attribute : element.Node.attributes()) {
        const std::string_view name = attribute.name();
        if (element.IsOwnName(name)) continue;
        const auto known =
            std::ranges::find(objectAttributes, name, &std::remove_cvref_t<decltype(*objectAttributes)>::Name);
        if (known != std::end(objectAttributes)) {
            const std::string_view text = files_.Expand(element, attribute.value());
            if (!known->Set(object, text)) files_.Report(element, std::string(name) + " cannot be " + Quoted(text));
        } else if (name != "id" && name != "style" && name != "template" &&
                   !(source.Names && source.Names->Parameters.contains(name))) {
            files_.Report(element, "an object has no " + std::string(name));
        }
    }
    for (const Element& child : files_.Children(element)) {
        if (child.Name() == "object") {
            ReadObject(child, &object, object.IsTemplate());
        } else {
            ReadComponent(child, object, inherited);
        }
    }
}

Component* FileReader::ReadComponent(const Element& element, SceneObject& object, std::vector<Component*>& inherited) {
    const Type* type = FindClass(element);
    if (!type) return nullptr;
    // Compares the address of the Type, so a derived class is no match. With one such component
    // from the template and two elements of its class, the first element changes it and strikes it
    // from the list, and the second adds a new one.
    const auto own = std::ranges::find(inherited, type, [](const Component* c) { return &c->GetType(); });
    Component* component;
    if (own != inherited.end()) {
        component = *own;
        inherited.erase(own);
    } else {
        const auto& others = object.Components();
        // Looks only at components already on the object, which makes the order of the elements
        // matter. The component is still added after the report, so that its fields are read too.
        if (type->Required && std::ranges::none_of(others, type->Required->Cast)) {
            files_.Report(element, std::string(type->Name) + " must stand after a " +
                                       std::string(type->Required->Name) + " on its object");
        }
        try {
            component = object.AddComponent(*type);
        } catch (const std::invalid_argument& failure) {
            files_.Report(element, failure.what());
            return nullptr;
        }
    }
    AddId(element, *component);
    // object_ is the object whose component is being read. Reading can nest when a field holds
    // further objects, so the outer one is put back afterwards.
    SceneObject* outer = std::exchange(object_, &object);
    ReadFields(element, {dynamic_cast<void*>(component), &type->Fields(), type->Name});
    object_ = outer;
    return component;
}

// ---- Records ----

const Type* FileReader::FindType(std::string_view name) {
    const size_t dot = name.find('.');
    if (dot == name.npos) return Type::Find(name);
    return Type::Find(std::string(name.substr(0, dot)).append("::").append(name.substr(dot + 1)));
}

const Type* FileReader::FindClass(const Element& element) {
    const Type* type = FindType(element.Name());
    if (!type) files_.Report(element, "there is no class " + std::string(element.Name()) + ", or several of that name");
    return type;
}

void FileReader::AddId(const Element& element, Referable& named) {
    const std::string_view id = files_.Attribute(element, "id");
    if (id.empty()) return;
    // emplace keeps the first holder of an id, so a repeated one is reported and changes nothing.
    // Ids in Names without an Outer also go to file_->Ids, which outlasts the reader.
    if (!element.Names->Ids.emplace(id, &named).second) files_.Report(element, "the id " + Quoted(id) + " is taken");
    if (!element.Names->Outer) file_->Ids.emplace(id, &named);
}

void FileReader::NameRecord(const Element& element, Asset& record, std::string_view className) {
    AddId(element, record);
    const std::string_view id = files_.Attribute(element, "id");
    record.AssetName = id_;
    // The root record bears the id of the file alone. In the file "items/lamp", a Light inside of
    // it with the id "glow" becomes "items/lamp#glow", and without an id "items/lamp#Light".
    if (element.Node.parent().type() != pugi::node_document) {
        record.AssetName.append("#").append(id.empty() ? className : id);
    }
}

Asset* FileReader::ReadRecord(const Element& element) {
    const Type* type = FindClass(element);
    if (!type) return nullptr;
    std::unique_ptr<Referable> created(type->New ? type->New() : nullptr);
    auto* record = dynamic_cast<Asset*>(created.get());
    if (!record) {
        files_.Report(element, std::string(type->Name) + " is no record that can be created");
        return nullptr;
    }
    created.release();
    file_->Records.emplace_back(record);
    NameRecord(element, *record, type->Name);
    ReadFields(element, {dynamic_cast<void*>(record), &type->Fields(), type->Name});
    records_.emplace_back(record, element);
    return record;
}

// ---- References ----

void FileReader::Resolve() {
    for (const Pending& pending : pending_) {
        if (!pending.Type) continue;
        if (pending.Accessor) {
            pending.Accessor->Change(pending.Reference, [&](void* reference) { Resolve(pending, reference); });
        } else {
            Resolve(pending, pending.Reference);
        }
    }
}

void FileReader::Resolve(const Pending& pending, void* reference) {
    const ReferenceType& type = *pending.Type;
    if (!pending.Text.starts_with('#')) {
        // The text up to '#' names the asset, the rest a part of it: for "items/lamp#glow" the
        // store is asked for "items/lamp". If it has none, the type may still make an asset out of
        // the text. That one goes to file_->Records but not to records_, so Run calls no OnLoaded
        // for it.
        if (!store_.Contains(pending.Text.substr(0, pending.Text.find('#')))) {
            if (Asset* made = type.MakeFrom(pending.Text)) {
                made->AssetName = pending.Text;
                file_->Records.emplace_back(made);
                type.Set(reference, made);
                return;
            }
            files_.Report(pending.Where, "there is no asset " + Quoted(pending.Text));
        } else if (isThorough_ && !Leads(pending.Text, type)) {
            files_.Report(pending.Where, Quoted(pending.Text) + " is no " + std::string(type.Name));
        } else {
            type.SetLate(reference, store_.FindLate(pending.Text, type.Target));
        }
        return;
    }
    Referable* found = FindNamed(pending);
    if (!found) {
        files_.Report(pending.Where, "nothing here is named " + Quoted(pending.Text));
    } else if (!type.Set(reference, Fitting(found, type.Target).Target)) {
        files_.Report(pending.Where, Quoted(pending.Text) + " is no " + std::string(type.Name));
    }
}

bool FileReader::Leads(std::string_view reference, const ReferenceType& type) {
    try {
        return store_.Find(reference, type.Target).Target;
    } catch (const AssetError&) {
        return true;  // those mistakes are told with their own file
    }
}

/// Ids first, then the names of objects, the nearest ones around the place before those farther away.
Referable* FileReader::FindNamed(const Pending& pending) const {
    // For "#lamp/bulb" the search is for "lamp", and "bulb" is then sought inside what was found.
    // The first hit decides: if FindPart fails in it, null is answered and no wider search
    // follows.
    std::string_view rest = pending.Text.substr(1);
    const std::string_view first = TakePart(rest);
    for (const Names* names = pending.Where.Names; names; names = names->Outer) {
        const auto found = names->Ids.find(first);
        if (found != names->Ids.end()) return FindPart(found->second, rest);
    }
    for (SceneObject* around = pending.Object; around; around = around->Parent()) {
        if (around->Name() == first) return FindPart(around, rest);
        if (SceneObject* found = around->FindDescendant(first)) return FindPart(found, rest);
    }
    for (SceneObject* tree : trees_) {
        if (tree->Name() == first) return FindPart(tree, rest);
        if (SceneObject* found = tree->FindDescendant(first)) return FindPart(found, rest);
    }
    return nullptr;
}

// ---- What others use ----

LoadedFile::~LoadedFile() {
    for (SceneObject* root : Templates) DestroyNow(root);
}

Referable* FindPart(Referable* whole, std::string_view path) {
    // Each round goes one step down: a direct child, else a descendant, else a component whose
    // class has that name. Only objects have parts, so a path that goes on behind a component
    // gives null.
    while (whole && !path.empty()) {
        const std::string_view name = TakePart(path);
        auto* object = dynamic_cast<SceneObject*>(whole);
        whole = nullptr;
        if (!object) break;
        whole = object->FindChild(name);
        if (!whole) whole = object->FindDescendant(name);
        for (Component* component : object->Components()) {
            if (!whole && component->GetType().Name == name) whole = component;
        }
    }
    return whole;
}

LateTarget::Result Fitting(Referable* found, const TargetClass& wanted) {
    // The thing itself is preferred. For an object its first fitting component is taken, so a
    // reference to a component may name the object.
    if (void* pointer = wanted.Cast(found)) return {found, pointer};
    if (const auto* object = dynamic_cast<SceneObject*>(found)) {
        for (Component* component : object->Components()) {
            if (void* pointer = wanted.Cast(component)) return {component, pointer};
        }
    }
    return {};
}

void ReadAsset(AssetStore& store, std::string_view id, std::unique_ptr<LoadedFile>& file) {
    FileReader(store, id, file, false).Run(&FileReader::ReadAsset);
}

std::vector<SceneObject*> ReadScene(AssetStore& store, std::string_view id, std::unique_ptr<LoadedFile>& file) {
    return FileReader(store, id, file, false).Run(&FileReader::ReadScene);
}

void CheckFile(AssetStore& store, std::string_view id) {
    std::unique_ptr<LoadedFile> file;
    // Run answers by value, so the vector does not depend on the temporary reader. The trees are
    // destroyed before `file`, whose records they may refer to.
    for (SceneObject* tree : FileReader(store, id, file, true).Run(&FileReader::Check)) DestroyNow(tree);
}

}  // namespace Engine

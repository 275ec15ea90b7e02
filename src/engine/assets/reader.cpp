/*
 * Reads an XML file into objects with components and into records, whose fields are found by name
 * in a FieldTable. ReadFields and ReadChildren pair attributes and child elements with fields;
 * ReadText, ReadValue, ReadList, ReadPointer and ReadReference then call each other according to
 * the ValueKind. References wait in pending_ with the address to write to, and Resolve sets them
 * when the whole file stands, so a value that holds one must not move in between. Mistakes are
 * collected while reading goes on, and Run throws them together as AssetError. ReadAsset,
 * ReadScene and CheckFile at the end are the way in.
 */
#include "engine/assets/reader.h"

#include <algorithm>

#include "engine/assets/asset_error.h"
#include "engine/assets/asset_store.h"
#include "engine/assets/authored_files.h"
#include "engine/core/field_table.h"
#include "engine/core/scene_object.h"
#include "engine/core/scene_object_access.h"
#include "engine/physics/layers.h"  // only the table of names

namespace Engine {

namespace {

std::string Quoted(std::string_view text) { return '"' + std::string(text) + '"'; }

/// "Server.ScanUnits" is the class ScanUnits of a namespace Server.
const Type* FindType(std::string_view name) {
    const size_t dot = name.find('.');
    if (dot == name.npos) return Type::Find(name);
    return Type::Find(std::string(name.substr(0, dot)).append("::").append(name.substr(dot + 1)));
}

// Takes the part before the first slash and leaves the rest in `path`. std::min matters for the
// last part: "bulb" has 4 characters, and without it 5 would be removed from the view.
std::string_view TakePart(std::string_view& path) {
    const std::string_view part = path.substr(0, path.find('/'));
    path.remove_prefix(std::min(part.size() + 1, path.size()));
    return part;
}

/// Scenes are no assets, nor are parts of other files and what belongs to another format.
bool IsAsset(const Element& root) {
    return root.Name() != "scene" && root.Name() != "part" && !root.Node.attribute("xmlns");
}

/// Whether the whole value can be written as text, without references.
bool IsText(const ValueType& type) {
    switch (type.Kind) {
        case ValueKind::Optional:
            return IsText(static_cast<const OptionalType&>(type).Element);
        case ValueKind::List:
            return IsText(static_cast<const ListType&>(type).Element);
        default:
            // Rests on the order of ValueKind: kinds before Optional count as plain text. The
            // place where a new kind is inserted therefore decides whether SetField lets a
            // property of that kind be set.
            return type.Kind < ValueKind::Optional;
    }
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

// Good for one file and one Run, which moves trees_ and the mistakes out. file_ refers to the
// caller's pointer and id_ is only a view, so what both stand for must outlive the reader.
class Reader {
public:
    Reader(AssetStore& store, std::string_view id, std::unique_ptr<LoadedFile>& file, bool isThorough)
        : store_(store), id_(id), isThorough_(isThorough), files_(store), file_(file) {
        file_ = std::make_unique<LoadedFile>();
    }

    /// One of the three below, then what remains to be done when all is there. Answers the objects for a scene.
    std::vector<SceneObject*> Run(void (Reader::*read)());
    void ReadAsset();
    void ReadScene();
    void Check();

private:
    /// A record or component whose fields are being read.
    struct Target {
        void* Start;
        const FieldTable* Fields;
        std::string_view ClassName;
    };
    /// A reference that can be resolved once everything is there.
    struct Pending {
        const ReferenceType* Type;
        void* Reference;
        const Property* Accessor;  // when it is a property: then `Reference` is the object that has it
        std::string_view Text;
        Element Where;
        SceneObject* Object;  // names are looked up around it
    };

    SceneObject* ReadObject(const Element& element, SceneObject* parent, bool isTemplate);
    void ReadObjectAttributes(const Element& element, SceneObject& object, const Element& source);
    Component* ReadComponent(const Element& element, SceneObject& object, std::vector<Component*>& inherited);
    Asset* ReadRecord(const Element& element);

    void ReadFields(const Element& element, const Target& target);
    void ReadChildren(const Element& element, const Target& target);
    const Field* ListFor(const Element& child, const Target& target);
    /// Lets `read` set the field's value, be it a member or a property.
    void SetField(const Field& field, const Target& target, const Element& element, auto&& read);

    void ReadText(const ValueType& type, void* value, std::string_view text, const Element& element,
                  std::string_view name);
    void ReadValue(const ValueType& type, void* value, const Element& element);
    void ReadList(const ListType& type, void* list, const std::vector<Element>& elements);
    void ReadPointer(const PointerType& type, void* pointer, const Element& element);
    void ReadOwned(const PointerType& type, void* pointer, const Element& element);
    static bool Create(const PointerType& type, void* pointer, std::string_view className);
    void ReadReference(const ReferenceType& type, void* reference, const std::vector<Element>& records);
    Referable* ReadReferred(const Element& element);

    const Type* FindClass(const Element& element);
    void AddId(const Element& element, Referable& named);
    void NameRecord(const Element& element, Asset& record, std::string_view className);

    void Resolve();
    void Resolve(const Pending& pending, void* reference);
    bool Leads(std::string_view reference, const ReferenceType& type);
    Referable* FindNamed(const Pending& pending) const;

    AssetStore& store_;
    const std::string_view id_;
    const bool isThorough_;
    AuthoredFiles files_;
    std::unique_ptr<LoadedFile>& file_;
    std::vector<SceneObject*> trees_;
    std::vector<Pending> pending_;
    std::vector<std::pair<Asset*, Element>> records_;
    SceneObject* object_ = nullptr;  // whose component is being read
};

// ---- Files ----

void Reader::ReadAsset() {
    const Element root = files_.Open(id_);
    if (!root.Node || !IsAsset(root)) return;
    if (root.Name() == "template") {
        const Element object = files_.OpenTemplate(id_, {{}, nullptr, root.Names});
        if (object.Node) file_->Main = ReadObject(object, nullptr, true);
    } else {
        file_->Main = ReadRecord(root);
    }
}

void Reader::ReadScene() {
    const Element root = files_.Open(id_);
    if (root.Node && root.Name() != "scene") files_.Report(root, "this is no <scene>");
    for (const Element& child : files_.Children(root)) {
        if (child.Name() == "object") {
            ReadObject(child, nullptr, false);
        } else {
            files_.Report(child, "a scene holds objects, no <" + std::string(child.Name()) + ">");
        }
    }
}

void Reader::Check() {
    const Element root = files_.Open(id_);
    // Such a file cannot be read by itself, as its text would lack the value that the using file
    // gives.
    const auto needsValue = [](pugi::xml_node node) {
        return node.name() == std::string_view("parameter") && !node.attribute("value");
    };
    if (root.Node.find_child(needsValue)) return;  // of use only within other files
    root.Name() == "scene" ? ReadScene() : ReadAsset();
}

// First everything is created, then references are set, and then the records are told. EndlessFile
// leaves out the second step, but what was reported before it still decides between the two
// endings: the roots for the caller, or AssetError and an empty file pointer.
std::vector<SceneObject*> Reader::Run(void (Reader::*read)()) {
    try {
        (this->*read)();
        Resolve();
    } catch (const EndlessFile&) {
    }
    // Records held in the fields of another come earlier in the list, because ReadRecord and
    // ReadOwned enter a record after reading its fields. A record can thus count on OnLoaded
    // having run for those inside of it.
    for (const auto& [record, element] : records_) {
        if (!files_.Mistakes.empty()) break;
        try {
            record->OnLoaded();
        } catch (const std::exception& failure) {
            files_.Report(element, failure.what());
        }
    }
    if (files_.Mistakes.empty()) {
        // Templates belong to the file, whose destructor destroys them, so the caller is given
        // only the other roots.
        std::erase_if(trees_, [](const SceneObject* tree) { return tree->IsTemplate(); });
        return std::move(trees_);
    }
    for (SceneObject* tree : trees_) DestroyNow(tree);
    file_ = nullptr;
    throw AssetError(std::move(files_.Mistakes));
}

// ---- Objects and components ----

SceneObject* Reader::ReadObject(const Element& element, SceneObject* parent, bool isTemplate) {
    SceneObject* object;
    std::vector<Component*> inherited;
    Element source;
    if (const std::string_view used = files_.Attribute(element, "template"); !used.empty()) {
        source = files_.OpenTemplate(used, element);
        if (!source.Node) return parent;
        // The template's own element is read with the same parent and makes the object. The
        // attributes and children of `element` are applied afterwards, so what they say wins over
        // the template.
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
    // Styles first, so that the element's own attributes, set next, override them. Only the
    // attributes of a style are used for an object. Its source is empty, since parameters for the
    // template are given by the element.
    for (const Element& style : files_.Styles(element)) ReadObjectAttributes(style, *object, {});
    ReadObjectAttributes(element, *object, source);
    for (const Element& child : files_.Children(element)) {
        if (child.Name() == "object") {
            ReadObject(child, object, isTemplate);
        } else {
            ReadComponent(child, *object, inherited);
        }
    }
    return object;
}

void Reader::ReadObjectAttributes(const Element& element, SceneObject& object, const Element& source) {
    for (const pugi::xml_attribute attribute : element.Node.attributes()) {
        const std::string_view name = attribute.name();
        const auto known =
            std::ranges::find(objectAttributes, name, &std::remove_cvref_t<decltype(*objectAttributes)>::Name);
        if (known != std::end(objectAttributes)) {
            const std::string_view text = files_.Expand(element, attribute.value());
            if (!known->Set(object, text)) {
                files_.Report(element, std::string(name) + " cannot be " + Quoted(text));
            }
        } else if (name != "id" && name != "style" && name != "template" &&
                   !(source.Names && source.Names->Parameters.contains(name))) {
            files_.Report(element, "an object has no " + std::string(name));
        }
    }
}

Component* Reader::ReadComponent(const Element& element, SceneObject& object, std::vector<Component*>& inherited) {
    const Type* type = FindClass(element);
    if (!type) return nullptr;
    // What the template brought is changed, each component once.
    const auto own = std::ranges::find(inherited, type, [](const Component* c) { return &c->GetType(); });
    Component* component;
    // Suppose the template brought one component of this class and the element names the class
    // twice: the first child changes the inherited one and removes it from the list, the second
    // finds none left and adds another component.
    if (own != inherited.end()) {
        component = *own;
        inherited.erase(own);
    } else {
        const auto& others = object.Components();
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
    // ReadText and ReadReferred use object_ as the object around the field. A field can hold an
    // object element whose components come through here in turn, so the outer object has to be put
    // back at the end.
    SceneObject* outer = std::exchange(object_, &object);
    ReadFields(element, {dynamic_cast<void*>(component), &type->Fields(), type->Name});
    object_ = outer;
    return component;
}

// ---- Records ----

const Type* Reader::FindClass(const Element& element) {
    const Type* type = FindType(element.Name());
    if (!type) files_.Report(element, "there is no class " + std::string(element.Name()) + ", or several of that name");
    return type;
}

void Reader::AddId(const Element& element, Referable& named) {
    const std::string_view id = files_.Attribute(element, "id");
    if (id.empty()) return;
    // The first holder keeps a repeated id. An id is unique only within its Names, so the same one
    // may stand in a template and in the file that uses it; only those without an Outer are also
    // entered in file_->Ids.
    if (!element.Names->Ids.emplace(id, &named).second) files_.Report(element, "the id " + Quoted(id) + " is taken");
    if (!element.Names->Outer) file_->Ids.emplace(id, &named);
}

void Reader::NameRecord(const Element& element, Asset& record, std::string_view className) {
    AddId(element, record);
    const std::string_view id = files_.Attribute(element, "id");
    record.AssetName = id_;
    // Only a record inside another element needs more than the file's id. In "items/lamp" one with
    // the id "glow" is named "items/lamp#glow"; without an id its class takes that place, as in
    // "items/lamp#Light", and two of one class then share a name.
    if (element.Node.parent().type() != pugi::node_document) {
        record.AssetName.append("#").append(id.empty() ? className : id);
    }
}

Asset* Reader::ReadRecord(const Element& element) {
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

// ---- Fields ----

void Reader::SetField(const Field& field, const Target& target, const Element& element, auto&& read) {
    void* place = field.In(target.Start);
    if (!field.Accessor) {
        read(place);
        return;
    }
    // A property hands out a copy, so only values that leave no address inside of it can be set:
    // text, or a single reference, whose entry in pending_ is redirected below.
    if (field.Accessor->IsReadOnly || (field.Value->Kind != ValueKind::Reference && !IsText(*field.Value))) {
        files_.Report(element, std::string(field.Name) + " cannot be set by a file");
        return;
    }
    const size_t known = pending_.size();
    try {
        field.Accessor->Change(place, [&](void* value) {
            read(value);
            // The value is a copy that is gone by the time when references are resolved.
            for (size_t i = known; i < pending_.size(); ++i) {
                // Only entries added by this `read` are looked at. The changed entry names the
                // object and its property, and Resolve then goes through Change once more to write
                // the reference.
                if (pending_[i].Reference == value) {
                    pending_[i].Reference = place;
                    pending_[i].Accessor = field.Accessor.get();
                }
            }
        });
    } catch (const std::exception& failure) {
        files_.Report(element, std::string(field.Name) + ": " + failure.what());
    }
}

void Reader::ReadFields(const Element& element, const Target& target) {
    // The order decides: styles, then attributes, then children, and a later value replaces an
    // earlier one. Styles go through this method themselves, so a style may use further styles,
    // and its `name` is excused below.
    for (const Element& style : files_.Styles(element)) ReadFields(style, target);

    for (const pugi::xml_attribute attribute : element.Node.attributes()) {
        const std::string_view name = attribute.name();
        if (const Field* field = target.Fields->Find(name)) {
            SetField(*field, target, element, [&](void* value) {
                ReadText(*field->Value, value, files_.Expand(element, attribute.value()), element, name);
            });
        } else if (name != "id" && name != "style" && !(name == "name" && element.Name() == "style")) {
            files_.Report(element, std::string(target.ClassName) + " has no field " + std::string(name));
        }
    }
    ReadChildren(element, target);
}

void Reader::ReadChildren(const Element& element, const Target& target) {
    if (!element.Node.first_child()) return;
    std::vector<std::pair<const Field*, std::vector<Element>>> lists;  // elements that stand without their field
    for (const Element& child : files_.Children(element)) {
        if (const Field* field = target.Fields->Find(child.Name())) {
            SetField(*field, target, child, [&](void* value) { ReadValue(*field->Value, value, child); });
        } else if (const Field* list = ListFor(child, target)) {
            auto found = std::ranges::find(lists, list, [](const auto& entry) { return entry.first; });
            if (found == lists.end()) found = lists.insert(lists.end(), {list, {}});
            found->second.push_back(child);
        } else {
            files_.Report(child, std::string(target.ClassName) + " has no field " + std::string(child.Name()));
        }
    }
    // Filled only after all children were seen, since ReadList empties a list before it fills it:
    // of three loose elements, set one by one, just the last would remain. For the same reason
    // they replace what a style or the field's own element brought.
    for (const auto& [field, elements] : lists) {
        SetField(*field, target, element, [&, field = field, &elements = elements](void* list) {
            ReadList(static_cast<const ListType&>(*field->Value), list, elements);
        });
    }
}

/// The list whose elements are of the class that the child names.
const Field* Reader::ListFor(const Element& child, const Target& target) {
    // Goes through the list fields in their order and takes the first that fits, either because
    // its element type has the child's name or because the class that the child names can be cast
    // to what the list's references or pointers lead to. Null means that no list fits.
    const Type* type = FindType(child.Name());
    for (const Field& field : *target.Fields) {
        if (field.Value->Kind != ValueKind::List) continue;
        const ValueType& element = static_cast<const ListType&>(*field.Value).Element;
        if (element.Name == child.Name()) return &field;
        const TargetClass* base = element.Kind == ValueKind::Reference
                                      ? &static_cast<const ReferenceType&>(element).Target
                                  : element.Kind == ValueKind::Pointer ? static_cast<const PointerType&>(element).Target
                                                                       : nullptr;
        if (!base || !type || !type->New) continue;
        // Cast works on an instance, so one is made for the test and deleted at once. Constructors
        // of such classes therefore run more often than records are kept, and must leave nothing
        // behind.
        if (base->Cast(std::unique_ptr<Referable>(type->New()).get())) return &field;
    }
    return nullptr;
}

void Reader::ReadText(const ValueType& type, void* value, std::string_view text, const Element& element,
                      std::string_view name) {
    if (type.Kind == ValueKind::Reference) {
        const auto& reference = static_cast<const ReferenceType&>(type);
        // Empty text clears the reference at once. Other text waits for Resolve, as the name may
        // stand farther down in the file; `value` and the view `text` must both stay valid until
        // then.
        if (text.empty()) {
            reference.Clear(value);
        } else {
            pending_.push_back({&reference, value, nullptr, text, element, object_});
        }
    } else if (type.Kind == ValueKind::List) {
        const auto& list = static_cast<const ListType&>(type);
        std::vector<std::string_view> parts;
        // The parts are collected first, so that the list gets its final size in one go. If it
        // grew while its elements are read, the addresses that pending references keep could
        // become invalid. The first empty part ends the list.
        for (std::string_view part = list.TakeElement(text); !part.empty(); part = list.TakeElement(text)) {
            parts.push_back(part);
        }
        list.Resize(value, 0);
        list.Resize(value, parts.size());
        for (size_t i = 0; i < parts.size(); ++i) ReadText(list.Element, list.At(value, i), parts[i], element, name);
    } else if (type.Kind == ValueKind::Optional) {
        const auto& optional = static_cast<const OptionalType&>(type);
        ReadText(optional.Element, optional.Emplace(value), text, element, name);
    } else if (type.Kind == ValueKind::Record || type.Kind == ValueKind::Pointer) {
        files_.Report(element, std::string(name) + " is a record and needs an element of its own");
    } else if (!type.Parse(text, value)) {
        std::string mistake = std::string(name) + ": " + Quoted(text) + " is no " + std::string(type.Name);
        if (type.Kind == ValueKind::Enum || type.Kind == ValueKind::Flags) {
            // The choices are added for an enum or flags, as in: mode: "fats" is no Mode (fast,
            // slow). The separator opens the bracket before the first name and is a comma from the
            // second on.
            std::string_view separator = " (";
            for (const EnumMember& member : static_cast<const IntegerType&>(type).Members) {
                mistake.append(separator).append(member.Name);
                separator = ", ";
            }
            mistake += ')';
        }
        files_.Report(element, mistake);
    }
}

/// The element is that of the field, or an <item> of a list.
void Reader::ReadValue(const ValueType& type, void* value, const Element& element) {
    const auto text = [&] { ReadText(type, value, files_.Content(element), element, element.Name()); };
    switch (type.Kind) {
        case ValueKind::Record: {
            const auto& record = static_cast<const RecordType&>(type);
            ReadFields(element, {value, &record.Fields(), record.Name});
            break;
        }
        case ValueKind::Pointer:
            ReadPointer(static_cast<const PointerType&>(type), value, element);
            break;
        case ValueKind::Optional: {
            const auto& optional = static_cast<const OptionalType&>(type);
            ReadValue(optional.Element, optional.Emplace(value), element);
            break;
        }
        case ValueKind::List:
        case ValueKind::Reference: {
            // Without child elements the content is text, such as a name for a reference or the
            // parts of a list. Otherwise the children are the elements of the list, or the chain
            // of records for the reference.
            const std::vector<Element> children = files_.Children(element);
            if (children.empty()) {
                text();
            } else if (type.Kind == ValueKind::List) {
                ReadList(static_cast<const ListType&>(type), value, children);
            } else {
                ReadReference(static_cast<const ReferenceType&>(type), value, children);
            }
            break;
        }
        case ValueKind::Curve:
            if (element.Node.attribute("keys")) {
                ReadText(type, value, files_.Attribute(element, "keys"), element, element.Name());
                break;
            }
            [[fallthrough]];
        default:
            text();
    }
}

void Reader::ReadList(const ListType& type, void* list, const std::vector<Element>& elements) {
    type.Resize(list, 0);
    type.Resize(list, elements.size());  // at once: references remember where they stand
    for (size_t i = 0; i < elements.size(); ++i) {
        const Element& element = elements[i];
        void* value = type.At(list, i);
        if (element.Name() == "item") {
            // An <item> without content and attributes keeps the value that Resize gave it, so a
            // list can have empty places.
            if (element.Node.first_child() || element.Node.first_attribute()) ReadValue(type.Element, value, element);
        } else if (type.Element.Kind == ValueKind::Reference) {
            // Passed as a list of one, because each element fills its own place here. The elements
            // are not linked to each other, as they would be in a single reference field.
            ReadReference(static_cast<const ReferenceType&>(type.Element), value, {element});
        } else if (type.Element.Kind == ValueKind::Pointer) {
            const auto& pointer = static_cast<const PointerType&>(type.Element);
            if (Create(pointer, value, element.Name())) {
                ReadOwned(pointer, value, element);
            } else {
                files_.Report(element, std::string(element.Name()) + " is no " + std::string(pointer.Name));
            }
        } else if (element.Name() == type.Element.Name) {
            ReadValue(type.Element, value, element);
        } else {
            files_.Report(element, "a " + std::string(type.Element.Name) + " or <item> is expected here");
        }
    }
}

bool Reader::Create(const PointerType& type, void* pointer, std::string_view className) {
    // A class found by that name is tried first, then the name of the pointer's own type, for
    // which Create needs no class. If both fail the answer is false, and reporting is left to the
    // caller.
    const Type* named = FindType(className);
    return (named && type.Create(pointer, named)) || (className == type.Name && type.Create(pointer));
}

/// The fields stand in the element itself, or in one inside of it that names the class.
void Reader::ReadPointer(const PointerType& type, void* pointer, const Element& element) {
    if (!element.Node.first_attribute()) {
        // Without attributes a single child may tell the class: a shape element that holds just a
        // Circle element makes a Circle, provided that Create accepts the name. If it does not,
        // the child is read as a field of the pointer's own class.
        const std::vector<Element> children = files_.Children(element);
        if (children.size() == 1 && Create(type, pointer, children[0].Name())) {
            ReadOwned(type, pointer, children[0]);
            return;
        }
    }
    if (type.Create(pointer)) {
        ReadOwned(type, pointer, element);
    } else {
        files_.Report(element, "an element inside must tell which " + std::string(type.Name) + " it is");
    }
}

void Reader::ReadOwned(const PointerType& type, void* pointer, const Element& element) {
    // The pointer keeps what it owns, so an asset held this way does not go to file_->Records. It
    // still gets its name here and, after its fields are read, a place in records_ for OnLoaded.
    const RecordView record = type.Get(pointer);
    auto* asset = dynamic_cast<Asset*>(type.AsReferable(pointer));
    if (asset) NameRecord(element, *asset, record.ClassName);
    ReadFields(element, {record.Record, record.Fields, record.ClassName});
    if (asset) records_.emplace_back(asset, element);
}

/// One record, or several that follow each other.
void Reader::ReadReference(const ReferenceType& type, void* reference, const std::vector<Element>& elements) {
    // Builds a chain: of A, B and C, A is set into the field itself, B into the field of A that is
    // marked LinksList, and C into that of B. linkType and reference tell where the next one goes;
    // when linkType is null, a further element is reported.
    const ReferenceType* linkType = &type;
    for (const Element& element : elements) {
        if (!linkType) {
            files_.Report(element, "what stands before " + std::string(element.Name()) + " leads to nothing more");
            return;
        }
        if (element.Name() == "item") {
            ReadText(*linkType, reference, files_.Content(element), element, "item");
            // What the text leads to is not known before Resolve, so nothing can be linked to it
            // and the chain ends.
            linkType = nullptr;
            continue;
        }
        Referable* made = ReadReferred(element);
        if (!made) return;
        if (!linkType->Set(reference, made)) {
            files_.Report(element, std::string(element.Name()) + " is no " + std::string(linkType->Name));
            return;
        }
        linkType = nullptr;
        const Type* made_type = Type::Find(typeid(*made));
        if (!made_type) continue;
        for (const Field& field : made_type->Fields()) {
            // The next element is written straight into this place and not through SetField, so a
            // field marked LinksList must be a plain member of the kind Reference. If a class
            // marks several, the last one counts.
            if (!field.LinksList) continue;
            linkType = static_cast<const ReferenceType*>(field.Value);
            reference = field.In(dynamic_cast<void*>(made));
        }
    }
}

/// Makes what a reference holds in place of a name: a template, another component of the object, or a record.
Referable* Reader::ReadReferred(const Element& element) {
    // Without a parent and as a template, so the object is held by the file and is not among the
    // roots given to the caller.
    if (element.Name() == "object") return ReadObject(element, nullptr, true);
    const Type* type = FindClass(element);
    if (!type) return nullptr;
    std::vector<Component*> none;
    // The empty list means that a component from a template is not changed here; a new one is
    // added to the object being read. Outside of an object a component class goes on to
    // ReadRecord, which refuses what is no Asset.
    if (type->IsComponent && object_) return ReadComponent(element, *object_, none);
    return ReadRecord(element);
}

// ---- References ----

void Reader::Resolve() {
    for (const Pending& pending : pending_) {
        if (pending.Accessor) {
            pending.Accessor->Change(pending.Reference, [&](void* reference) { Resolve(pending, reference); });
        } else {
            Resolve(pending, pending.Reference);
        }
    }
}

void Reader::Resolve(const Pending& pending, void* reference) {
    const ReferenceType& type = *pending.Type;
    if (!pending.Text.starts_with('#')) {
        // Whatever follows '#' is cut off for this test: "items/lamp#glow" asks the store for
        // "items/lamp" only. Whether the part exists and fits is tested here just for CheckFile,
        // which sets isThorough_.
        if (!store_.Contains(pending.Text.substr(0, pending.Text.find('#')))) {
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

bool Reader::Leads(std::string_view reference, const ReferenceType& type) {
    try {
        return store_.Find(reference, type.Target).Target;
    } catch (const AssetError&) {
        return true;  // those mistakes are told with their own file
    }
}

/// Ids first, then the names of objects, the nearest ones around the place before those farther away.
Referable* Reader::FindNamed(const Pending& pending) const {
    // "#lamp/bulb" is split into "lamp", which is searched for, and "bulb", which FindPart follows
    // from there. The first match for "lamp" is final, even if it has no "bulb" and the answer is
    // null.
    std::string_view rest = pending.Text.substr(1);
    const std::string_view first = TakePart(rest);
    for (const Names* names = pending.Where.Names; names; names = names->Outer) {
        const auto found = names->Ids.find(first);
        if (found != names->Ids.end()) return FindPart(found->second, rest);
    }
    // At each level the object's own name is tried before its descendants, and only then its
    // parent. A deep descendant of a near object thus wins over a farther ancestor of the same
    // name. Other roots of the file are left to the loop over trees_.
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

}  // namespace

LoadedFile::~LoadedFile() {
    for (SceneObject* root : Templates) DestroyNow(root);
}

Referable* FindPart(Referable* whole, std::string_view path) {
    // With the path "post/Light", the first round finds the object "post" and the second a child
    // or descendant "Light" or, if there is none, the first component of that class. Anything but
    // an object ends the walk with null while parts remain; an empty path answers `whole` itself.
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
    // A direct match comes first, even for an object. Otherwise its components are tried in their
    // order, and the first that can be cast is answered together with the cast pointer. An empty
    // result means that nothing fits.
    if (void* pointer = wanted.Cast(found)) return {found, pointer};
    if (const auto* object = dynamic_cast<SceneObject*>(found)) {
        for (Component* component : object->Components()) {
            if (void* pointer = wanted.Cast(component)) return {component, pointer};
        }
    }
    return {};
}

void ReadAsset(AssetStore& store, std::string_view id, std::unique_ptr<LoadedFile>& file) {
    // The answer of Run can be dropped: roots made while reading an asset are templates, and these
    // stay with `file`.
    Reader(store, id, file, false).Run(&Reader::ReadAsset);
}

std::vector<SceneObject*> ReadScene(AssetStore& store, std::string_view id, std::unique_ptr<LoadedFile>& file) {
    // `file` has to be kept as long as the objects, since it holds the records and templates that
    // they may refer to.
    return Reader(store, id, file, false).Run(&Reader::ReadScene);
}

void CheckFile(AssetStore& store, std::string_view id) {
    std::unique_ptr<LoadedFile> file;
    // Nothing is kept: the trees go first and `file` after them, at the end of the function. If
    // there are mistakes, Run throws and the loop is not entered.
    for (SceneObject* tree : Reader(store, id, file, true).Run(&Reader::Check)) DestroyNow(tree);
}

}  // namespace Engine

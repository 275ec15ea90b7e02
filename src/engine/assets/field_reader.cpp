/*
 * Writes the elements of an authored file into records, guided by the field tables of their
 * classes. ReadFields takes styles, attributes and children in this order, SetField finds the
 * place of a value, and ReadText or ReadValue fill it by its kind, coming back to ReadFields for
 * nested records. References by name are only noted in pending_ with the address they belong to,
 * and are resolved later; so whatever moves or replaces a value must call Forget first, or correct
 * the address as SetField does.
 */
#include <algorithm>

#include "engine/assets/file_reader.h"
#include "engine/core/field_table.h"
#include "engine/core/scene_object.h"

namespace Engine {

namespace {

/// Whether the whole value can be written as text, without references.
bool IsText(const ValueType& type) {
    switch (type.Kind) {
        case ValueKind::Optional:
            return IsText(static_cast<const OptionalType&>(type).Element);
        case ValueKind::List:
            return IsText(static_cast<const ListType&>(type).Element);
        default:
            // Rests on the order of ValueKind: whatever stands before Optional is taken as text,
            // so a kind that can hold references must come after it.
            return type.Kind < ValueKind::Optional;
    }
}

/// Whether a list can hold records of this class.
bool Takes(const ValueType& element, std::string_view className, const Type* type) {
    if (element.Name == className) return true;
    const TargetClass* base = element.Kind == ValueKind::Reference ? &static_cast<const ReferenceType&>(element).Target
                              : element.Kind == ValueKind::Pointer ? static_cast<const PointerType&>(element).Target
                                                                   : nullptr;
    // Whether a class fits is tried on an object made for the question and dropped at once; a type
    // without New does not pass this test.
    return base && type && type->New && base->Cast(std::unique_ptr<Referable>(type->New()).get());
}

/// The list of a record that an element belongs to when it stands there without its field.
const Field* ListFor(const FieldTable& fields, std::string_view className, const Type* type) {
    for (const Field& field : fields) {
        if (field.Value->Kind != ValueKind::List) continue;
        // The first list that fits wins, so the order of fields decides when two could hold the
        // class.
        if (Takes(static_cast<const ListType&>(*field.Value).Element, className, type)) return &field;
    }
    return nullptr;
}

}  // namespace

void FileReader::SetField(const Field& field, const RecordView& target, const Element& element, auto&& read) {
    void* place = field.In(target.Record);
    if (!field.Accessor) {
        read(place);
        return;
    }
    // Change lends a value only for the time of the call. An address inside of it would dangle
    // afterwards, and only a reference that is the whole value can be led back to its place; a
    // list or record with references is therefore refused.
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
                if (pending_[i].Reference == value) {
                    pending_[i].Reference = place;
                    pending_[i].Accessor = field.Accessor.get();
                }
            }
        });
    } catch (const std::exception& failure) {
        // A setter that throws becomes a mistake of this element, and reading goes on. EndlessFile
        // is no std::exception and passes through.
        files_.Report(element, std::string(field.Name) + ": " + failure.what());
    }
}

void FileReader::ReadFields(const Element& element, const RecordView& target) {
    // What is written last wins: with style="a b" the fields of b win over those of a, and the
    // element's own attributes and children win over both. Styles of a style come first in the
    // same way.
    for (const Element& style : files_.Styles(element)) ReadFields(style, target);

    for (const pugi::xml_attribute attribute : element.Node.attributes()) {
        const std::string_view name = attribute.name();
        if (element.IsOwnName(name)) continue;
        if (const Field* field = target.Fields->Find(name)) {
            SetField(*field, target, element, [&](void* value) {
                ReadText(*field->Value, value, files_.Expand(element, attribute.value()), element, name);
            });
        } else if (name != "id" && name != "style") {
            files_.Report(element, std::string(target.ClassName) + " has no field " + std::string(name));
        }
    }
    ReadChildren(element, target);
}

void FileReader::ReadChildren(const Element& element, const RecordView& target) {
    if (!element.Node.first_child()) return;
    std::vector<std::pair<const Field*, std::vector<Element>>> lists;  // elements that stand without their field
    for (const Element& child : files_.Children(element)) {
        if (const Field* field = target.Fields->Find(child.Name())) {
            SetField(*field, target, child, [&](void* value) { ReadValue(*field->Value, value, child); });
        } else if (const Field* list = ListFor(*target.Fields, child.Name(), FindType(child.Name()))) {
            // Gathered and read in one go, since ReadList empties the list each time: of three
            // loose elements read singly only the last would remain. For the same reason they
            // replace a list that stands there by its own name.
            auto found = std::ranges::find(lists, list, [](const auto& entry) { return entry.first; });
            if (found == lists.end()) found = lists.insert(lists.end(), {list, {}});
            found->second.push_back(child);
        } else {
            files_.Report(child, std::string(target.ClassName) + " has no field " + std::string(child.Name()));
        }
    }
    for (const auto& [field, elements] : lists) {
        SetField(*field, target, element, [&, field = field, &elements = elements](void* list) {
            ReadList(static_cast<const ListType&>(*field->Value), list, elements);
        });
    }
}

void FileReader::ReadText(const ValueType& type, void* value, std::string_view text, const Element& element,
                          std::string_view name) {
    if (type.Kind == ValueKind::Reference) {
        const auto& reference = static_cast<const ReferenceType&>(type);
        if (text.empty()) {
            reference.Clear(value);
        } else {
            // The address is kept, not the value, so it must stay put until names are resolved.
            // The current object_ goes along, because it may have changed by then.
            pending_.push_back({&reference, value, nullptr, text, element, object_});
        }
    } else if (type.Kind == ValueKind::List) {
        const auto& list = static_cast<const ListType&>(type);
        std::vector<std::string_view> parts;
        for (std::string_view part = list.TakeElement(text); !part.empty(); part = list.TakeElement(text)) {
            parts.push_back(part);
        }
        // Old elements are forgotten while they still exist. Then the list gets its full size at
        // once, as growing step by step could move elements whose addresses are already in
        // pending_.
        Forget(list, value);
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
            // Gives, for example, Side: "up" is no Direction (Left, Right).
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
void FileReader::ReadValue(const ValueType& type, void* value, const Element& element) {
    const auto text = [&] { ReadText(type, value, files_.Content(element), element, element.Name()); };
    switch (type.Kind) {
        case ValueKind::Record: {
            const auto& record = static_cast<const RecordType&>(type);
            // No Forget here: the record stays in place, and fields that the element leaves out
            // keep what a style gave them.
            ReadFields(element, {value, &record.Fields(), record.Name});
            break;
        }
        case ValueKind::Pointer:
            Forget(type, value);
            ReadPointer(static_cast<const PointerType&>(type), value, element);
            break;
        case ValueKind::Optional: {
            const auto& optional = static_cast<const OptionalType&>(type);
            Forget(type, value);
            ReadValue(optional.Element, optional.Emplace(value), element);
            break;
        }
        case ValueKind::List:
        case ValueKind::Reference: {
            const std::vector<Element> children = files_.Children(element);
            // Without child elements the text counts: a name for a reference, or parts that the
            // list's TakeElement cuts.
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

/// A style or a template may have given the value before. What is noted for later must not point into it once it goes.
void FileReader::Forget(const ValueType& type, const void* value) {
    // Follows the value into lists, optionals, records and pointers, so it must run while the
    // value is still whole. Addresses are compared as they are: a reference noted at another place
    // is not touched.
    const auto forgetFields = [this](const FieldTable& fields, const void* record) {
        for (const Field& field : fields) {
            if (!field.Accessor) Forget(*field.Value, field.In(record));
        }
    };
    if (type.Kind == ValueKind::Reference) {
        std::erase_if(pending_, [&](const Pending& pending) { return pending.Reference == value; });
    } else if (type.Kind == ValueKind::List) {
        const auto& list = static_cast<const ListType&>(type);
        for (size_t i = 0; i < list.Size(value); ++i) Forget(list.Element, list.At(value, i));
    } else if (type.Kind == ValueKind::Optional) {
        const auto& optional = static_cast<const OptionalType&>(type);
        if (const void* held = optional.Get(value)) Forget(optional.Element, held);
    } else if (type.Kind == ValueKind::Record) {
        forgetFields(static_cast<const RecordType&>(type).Fields(), value);
    } else if (type.Kind == ValueKind::Pointer) {
        const auto& pointer = static_cast<const PointerType&>(type);
        const RecordView held = pointer.Get(value);
        if (!held.Record) return;
        forgetFields(*held.Fields, held.Record);
        // The owned record itself was noted by ReadOwned, and that note must go as well.
        std::erase_if(records_, [&](const auto& record) { return record.first == pointer.AsReferable(value); });
    }
}

void FileReader::ReadList(const ListType& type, void* list, const std::vector<Element>& elements) {
    Forget(type, list);
    type.Resize(list, 0);
    type.Resize(list, elements.size());  // at once: references remember where they stand
    for (size_t i = 0; i < elements.size(); ++i) {
        const Element& element = elements[i];
        void* value = type.At(list, i);
        if (element.Name() == "item") {
            // An item without content or attributes leaves the element as Resize made it.
            if (element.Node.first_child() || element.Node.first_attribute()) ReadValue(type.Element, value, element);
        } else if (type.Element.Kind == ValueKind::Reference) {
            ReadReference(static_cast<const ReferenceType&>(type.Element), value, {element});
        } else if (type.Element.Kind == ValueKind::Pointer) {
            // For pointers the element's name chooses the class; for records it must be the list's
            // own class.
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

bool FileReader::Create(const PointerType& type, void* pointer, std::string_view className) {
    const Type* named = FindType(className);
    // The second half lets the pointer's own class be named even when FindType does not know it.
    return (named && type.Create(pointer, named)) || (className == type.Name && type.Create(pointer));
}

/// The fields stand in the element itself, or in one inside of it that names the class.
void FileReader::ReadPointer(const PointerType& type, void* pointer, const Element& element) {
    // Attributes can only be fields, so an element that has some is the record itself. A lone
    // child is tried as a class name first and as a field only if Create refuses, so a class name
    // wins over an equal field name.
    if (!element.Node.first_attribute()) {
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

void FileReader::ReadOwned(const PointerType& type, void* pointer, const Element& element) {
    const RecordView record = type.Get(pointer);
    auto* asset = dynamic_cast<Asset*>(type.AsReferable(pointer));
    if (asset) NameRecord(element, *asset, record.ClassName);
    ReadFields(element, record);
    // Added after its fields, so records owned inside come before the one that holds them.
    if (asset) records_.emplace_back(asset, element);
}

/// One record, or several that lead to each other.
void FileReader::ReadReference(const ReferenceType& type, void* reference, const std::vector<Element>& elements) {
    // A name that a style gave the same field is resolved later, and would win.
    for (Pending& pending : pending_) {
        // Nulling the type cancels the entry and leaves the others at their index.
        if (pending.Reference == reference && !pending.Accessor) pending.Type = nullptr;
    }
    // expected and reference move along the chain. For elements A, B and C the reference leads to
    // A, then the field marked LinksList in A leads to B, and that in B to C. Where a class has no
    // such field, expected stays null and a further element is a mistake.
    const ReferenceType* expected = &type;
    for (const Element& element : elements) {
        if (!expected) {
            files_.Report(element, "the element before this one has no field, such as NextTask, that could lead to it");
            return;
        }
        if (element.Name() == "item") {
            ReadText(*expected, reference, files_.Content(element), element, "item");
            // Only a name is known here, not the record, so nothing can be linked after it.
            expected = nullptr;
            continue;
        }
        Referable* made = ReadReferred(element);
        if (!made) return;
        if (!expected->Set(reference, made)) {
            files_.Report(element, std::string(element.Name()) + " is no " + std::string(expected->Name));
            return;
        }
        expected = nullptr;
        const Type* ownClass = Type::Find(typeid(*made));
        if (!ownClass) continue;
        for (const Field& field : ownClass->Fields()) {
            if (!field.LinksList) continue;
            expected = static_cast<const ReferenceType*>(field.Value);
            // Fields count from the start of the whole object, which dynamic_cast to a void
            // pointer finds wherever the Referable part lies.
            reference = field.In(dynamic_cast<void*>(made));
        }
    }
}

/// Makes what a reference holds in place of a name: a template, another component of the object, or a record.
Referable* FileReader::ReadReferred(const Element& element) {
    if (element.Name() == "object") return ReadObject(element, nullptr, true);
    const Type* type = FindClass(element);
    if (!type) return nullptr;
    std::vector<Component*> none;
    // A component belongs to the object being read; outside of any object it is read like other
    // records.
    if (type->IsComponent && object_) return ReadComponent(element, *object_, none);
    return ReadRecord(element);
}

}  // namespace Engine

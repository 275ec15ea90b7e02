#pragma once

#include <memory>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/assets/authored_files.h"
#include "engine/assets/reader.h"
#include "engine/core/value_type.h"

namespace Engine {

class Component;
class Property;
class SceneObject;
struct Type;
struct Field;

/// Reads one file, once. Files, objects and references are in file_reader.cpp, the fields of records and components in
/// field_reader.cpp.
class FileReader {
public:
    FileReader(AssetStore& store, std::string_view id, std::unique_ptr<LoadedFile>& file, bool isThorough)
        : store_(store), id_(id), isThorough_(isThorough), files_(store), file_(file) {
        file_ = std::make_unique<LoadedFile>();
    }

    /// One of the three below, then what remains to be done when all is there. Answers the objects for a scene.
    std::vector<SceneObject*> Run(void (FileReader::*read)());
    void ReadAsset();
    void ReadScene();
    void Check();

private:
    /// A reference that can be resolved once everything is there.
    struct Pending {
        const ReferenceType* Type;  // null once something else was written into the field
        void* Reference;
        const Property* Accessor;  // when it is a property: then `Reference` is the object that has it
        std::string_view Text;
        Element Where;
        SceneObject* Object;  // names are looked up around it
    };

    SceneObject* ReadObject(const Element& element, SceneObject* parent, bool isTemplate);
    void ReadInto(SceneObject& object, const Element& element, const Element& source,
                  std::vector<Component*>& inherited);
    Component* ReadComponent(const Element& element, SceneObject& object, std::vector<Component*>& inherited);
    Asset* ReadRecord(const Element& element);

    void ReadFields(const Element& element, const RecordView& target);
    void ReadChildren(const Element& element, const RecordView& target);
    /// Lets `read` set the field's value, be it a member or a property.
    void SetField(const Field& field, const RecordView& target, const Element& element, auto&& read);

    void ReadText(const ValueType& type, void* value, std::string_view text, const Element& element,
                  std::string_view name);
    void ReadValue(const ValueType& type, void* value, const Element& element);
    void Forget(const ValueType& type, const void* value);
    void ReadList(const ListType& type, void* list, const std::vector<Element>& elements);
    void ReadPointer(const PointerType& type, void* pointer, const Element& element);
    void ReadOwned(const PointerType& type, void* pointer, const Element& element);
    static bool Create(const PointerType& type, void* pointer, std::string_view className);
    void ReadReference(const ReferenceType& type, void* reference, const std::vector<Element>& records);
    Referable* ReadReferred(const Element& element);

    /// "Server.ScanUnits" is the class ScanUnits of a namespace Server.
    static const Type* FindType(std::string_view name);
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

}  // namespace Engine

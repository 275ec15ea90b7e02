/*
 * Describes the fields of a class as a table and uses it to find, print and copy them. A field is
 * reached either by its offset or through an accessor. Type::Fields builds the table on first use
 * and keeps it. For copies, FieldCopy::Add copies the fields of one object at a time, and Finish
 * then redirects references between the copied objects, so it must come after the last Add.
 */
#include "engine/core/field_table.h"

#include <algorithm>
#include <cctype>
#include <stdexcept>

#include "engine/core/asset.h"

namespace Engine {

// ---- Tables ----

std::string Detail::MemberNameIn(const char* signature) {
    // A signature ending in "&Player::speed_]" gives "Speed": the bracket and everything up to the
    // last colon go, then the final underscore, and the first letter is raised. Without the
    // underscore the name stays as written.
    std::string_view name = signature;
    if (!name.ends_with(']')) return signature;  // a name as it stands
    name.remove_suffix(1);
    name.remove_prefix(name.rfind(':') + 1);
    if (!name.ends_with('_')) return std::string(name);
    return char(std::toupper(name.front())) + std::string(name.substr(1, name.size() - 2));
}

const FieldTable& Type::Fields() const {
    if (!List && HasFields) throw std::logic_error(std::string(Name) + " has fields but is not registered");
    if (!CachedFields) {
        CachedFields = List ? new FieldTable(List) : new FieldTable;  // for as long as the program runs
    }
    return *CachedFields;
}

const Field* FieldTable::Find(std::string_view name) const {
    const auto found = std::ranges::find(fields_, name, &Field::Name);
    return found == fields_.end() ? nullptr : &*found;
}

void FieldTable::Add(const char* label, const ValueType& type, ptrdiff_t offset, bool linksList) {
    Append({Detail::MemberNameIn(label), &type, offset, nullptr, linksList});
}

// Accessor fields start at offset 0, the object itself; AddBase later moves them to where the base
// lies.
void FieldTable::Add(const char* label, const ValueType& type, std::unique_ptr<const Property> accessor) {
    Append({Detail::MemberNameIn(label), &type, 0, std::move(accessor), false});
}

void FieldTable::Append(Field field) {
    for (const Field& known : fields_) {
        // The type must match too, since a struct and its first member share an offset. Accessors
        // are exempt because they all start at 0.
        const bool isSameMember =
            !known.Accessor && !field.Accessor && known.Offset == field.Offset && known.Value == field.Value;
        if (known.Name == field.Name || isSameMember) {
            throw std::logic_error("The field " + field.Name + " is already listed as " + known.Name);
        }
    }
    fields_.push_back(std::move(field));
}

// A field at 8 in a base at 16 ends up at 24. Base fields skip the check in Append, but fields
// appended later are compared with them.
void FieldTable::AddBase(const FieldTable& base, ptrdiff_t offset) {
    for (Field field : base) {
        field.Offset += offset;
        fields_.push_back(std::move(field));
    }
}

void FieldTable::Print(const void* object, std::string& text) const {
    text += '{';
    for (const Field& field : fields_) {
        if (&field != &fields_.front()) text += ", ";
        text.append(field.Name).append(": ");
        field.Read(object, [&](const void* value) { field.Value->Print(value, text); });
    }
    text += '}';
}

// An unregistered class gets an empty table and its raw type name instead of a failure. The empty
// table is static because the view keeps a pointer to it.
RecordView Detail::View(void* record, const std::type_info& ownClass) {
    const Type* type = Type::Find(ownClass);
    static const FieldTable noFields;
    if (!type) return {record, &noFields, ownClass.name()};
    return {record, &type->Fields(), type->Name};
}

// ---- Copies ----

void FieldCopy::Add(const Referable& original, Referable& copy, const Type& type) {
    Add(original, copy);
    // The casts to void give the start of the complete object, whichever base the reference names;
    // the offsets count from there.
    CopyFields(type.Fields(), dynamic_cast<const void*>(&original), dynamic_cast<void*>(&copy));
}

// Plain fields are copied in place, writable properties through their accessor, and read-only ones
// are left out.
void FieldCopy::CopyFields(const FieldTable& fields, const void* from, void* to) {
    for (const Field& field : fields) {
        if (!field.Accessor) {
            field.Value->Copy(field.In(from), field.In(to), *this);
        } else if (!field.Accessor->IsReadOnly) {
            field.Read(from, [&](const void* value) { field.Accessor->Write(field.In(to), value); });
        }
    }
}

void FieldCopy::Finish() {
    // Collected before the sort, so that OnLoaded runs in the order of the copies and not by
    // address.
    std::vector<Asset*> records;
    for (const auto& [original, copy] : copies_) {
        if (auto* record = dynamic_cast<Asset*>(copy)) records.push_back(record);
    }
    // Sorted by the original's address for the binary search below.
    std::ranges::sort(copies_);
    for (const auto& [type, reference] : references_) {
        const Referable* target = type->Get(reference);
        const auto found =
            std::ranges::lower_bound(copies_, target, {}, &std::pair<const Referable*, Referable*>::first);
        // A reference to an object outside the copied set stays as it is, and so does a null one.
        if (target && found != copies_.end() && found->first == target) type->Set(reference, found->second);
    }
    // Runs once every reference is redirected, so a record sees the copies and not the originals.
    for (Asset* record : records) record->OnLoaded();
    copies_.clear();
    references_.clear();
}

}  // namespace Engine

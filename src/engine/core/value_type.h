#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>

#include "engine/core/enum.h"

namespace Engine {

class FieldCopy;
class FieldTable;
class LateTarget;
class Referable;
struct Type;
struct Asset;
struct TargetClass;

enum class ValueKind : uint8_t {
    Bool,
    Integer,    // any size: IntegerType
    Enum,       // IntegerType
    Flags,      // IntegerType
    Float,      // float, double
    Text,       // std::string
    Numbers,    // vectors, rotations, colours
    Curve,      // also gradients
    Date,       // DateTime
    Optional,   // std::optional: OptionalType
    List,       // std::vector: ListType
    Record,     // a class with a field list, held in place: RecordType
    Pointer,    // Owned, std::shared_ptr, plain pointers: PointerType
    Reference,  // Ref: ReferenceType
};

/// What generic code can do with the values of one C++ type. All fields of that type share it; get it from `Field`, or
/// with `ValueTypeOf<T>()` of field_table.h. Values are passed as pointers to where they stand.
class ValueType {
public:
    const ValueKind Kind;
    const std::string_view Name;  // "float", "Team", "SkillSpecification"; of lists and pointers what they hold

    /// False when the text is no such value, which is then unspecified. Records, pointers and references cannot be read
    /// without the file around them.
    virtual bool Parse(std::string_view text, void* value) const;
    /// Appends what `Parse` reads; for the rest what tells a person most.
    virtual void Print(const void* value, std::string& text) const = 0;
    virtual void Copy(const void* from, void* to, FieldCopy& copy) const = 0;

protected:
    constexpr ValueType(ValueKind kind, std::string_view name) : Kind(kind), Name(name) {}
    ~ValueType() = default;
};

class IntegerType final : public ValueType {
public:
    const std::span<const EnumMember> Members;  // of enums and flags

    template <class T>
    constexpr IntegerType(ValueKind kind, std::string_view name, std::type_identity<T>,
                          std::span<const EnumMember> members = {})
        : ValueType(kind, name), Members(members), size_(sizeof(T)), signed_(std::is_signed_v<T>) {}

    int64_t Get(const void* value) const;
    /// False when the number does not fit the type.
    bool Set(void* value, int64_t number) const;

    bool Parse(std::string_view text, void* value) const override;
    void Print(const void* value, std::string& text) const override;
    void Copy(const void* from, void* to, FieldCopy& copy) const override;

private:
    const uint8_t size_;
    const bool signed_;
};

class OptionalType : public ValueType {
public:
    const ValueType& Element;

    /// Null when there is none.
    virtual const void* Get(const void* optional) const = 0;
    /// Puts in a new value.
    virtual void* Emplace(void* optional) const = 0;
    virtual void Reset(void* optional) const = 0;

    bool Parse(std::string_view text, void* value) const final;
    void Print(const void* value, std::string& text) const final;
    void Copy(const void* from, void* to, FieldCopy& copy) const final;

protected:
    explicit OptionalType(const ValueType& element) : ValueType(ValueKind::Optional, element.Name), Element(element) {}
    ~OptionalType() = default;
};

class ListType : public ValueType {
public:
    const ValueType& Element;

    virtual size_t Size(const void* list) const = 0;
    virtual void Resize(void* list, size_t size) const = 0;
    virtual void* At(void* list, size_t index) const = 0;
    const void* At(const void* list, size_t index) const { return At(const_cast<void*>(list), index); }

    /// Takes the first element off the text. Numbers, names and references stand apart by blanks; vectors, colours and
    /// curves, which hold blanks themselves, by semicolons.
    std::string_view TakeElement(std::string_view& text) const;

    bool Parse(std::string_view text, void* value) const final;
    void Print(const void* value, std::string& text) const final;
    void Copy(const void* from, void* to, FieldCopy& copy) const final;

protected:
    explicit ListType(const ValueType& element) : ValueType(ValueKind::List, element.Name), Element(element) {}
    ~ListType() = default;
};

class RecordType final : public ValueType {
public:
    constexpr RecordType(std::string_view name, const FieldTable& (*fields)())
        : ValueType(ValueKind::Record, name), fields_(fields) {}

    const FieldTable& Fields() const { return fields_(); }

    void Print(const void* value, std::string& text) const override;
    void Copy(const void* from, void* to, FieldCopy& copy) const override;

private:
    const FieldTable& (*const fields_)();
};

/// A record with the fields of its own class, which may be derived from the one that the pointer names.
struct RecordView {
    void* Record = nullptr;
    const FieldTable* Fields = nullptr;
    std::string_view ClassName;
};

class PointerType : public ValueType {
public:
    /// Copies of a std::shared_ptr share the record; one that is owned is copied with its owner.
    const bool IsShared;
    const TargetClass* const Target;  // null for a class that is not made for references

    /// Empty when there is none.
    virtual RecordView Get(const void* pointer) const = 0;
    /// Puts in a new record, of the pointer's own class when none is given. False when that class is abstract or no
    /// such class.
    virtual bool Create(void* pointer, const Type* type = nullptr) const = 0;
    virtual void Clear(void* pointer) const = 0;
    /// Null when none, or when the class is not made for references.
    virtual Referable* AsReferable(const void* pointer) const = 0;
    /// What keeps the record of a std::shared_ptr alive; null for other pointers. With `AsReferable` it makes a
    /// `std::shared_ptr<Referable>`, which can be cast.
    virtual std::shared_ptr<const void> Share(const void* pointer) const = 0;
    /// False, and nothing changed, when the target is of another class or the pointer owns its record alone.
    virtual bool Set(void* pointer, const std::shared_ptr<Referable>& target) const = 0;

    void Print(const void* value, std::string& text) const final;

protected:
    PointerType(std::string_view name, bool isShared, const TargetClass* target)
        : ValueType(ValueKind::Pointer, name), IsShared(isShared), Target(target) {}
    ~PointerType() = default;
    void CopyOwned(const void* from, void* to, FieldCopy& copy) const;
};

class ReferenceType final : public ValueType {
public:
    using MakeFromText = Asset* (*)(std::string_view text);

    const TargetClass& Target;

    /// `makeFrom` is null where no text stands for a record.
    constexpr ReferenceType(std::string_view name, const TargetClass& target, MakeFromText makeFrom)
        : ValueType(ValueKind::Reference, name), Target(target), makeFrom_(makeFrom) {}

    /// Null when there is none, or when it is late: asking loads nothing.
    Referable* Get(const void* reference) const;
    /// The target as the reference itself would answer it: a late one is loaded.
    Referable* Load(const void* reference) const;
    /// False, and nothing changed, when the target is of another class.
    bool Set(void* reference, Referable* target) const;
    void SetLate(void* reference, std::unique_ptr<LateTarget> target) const;
    void Clear(void* reference) const;
    /// A new record that a text stands for where no asset has that name, such as a variable for "2.5". Null when none.
    Asset* MakeFrom(std::string_view text) const { return makeFrom_ ? makeFrom_(text) : nullptr; }

    void Print(const void* value, std::string& text) const override;
    void Copy(const void* from, void* to, FieldCopy& copy) const override;

private:
    const MakeFromText makeFrom_;
};

}  // namespace Engine

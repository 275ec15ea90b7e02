#pragma once

#include <bit>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/fields.h"
#include "engine/core/ref.h"
#include "engine/core/type.h"
#include "engine/core/value_type.h"

// The table made from a class's field list: what the asset reader, copies of templates, JSON, data binding and dumps
// walk. The source file that registers a class includes it, headers have no need to.
namespace Engine {

struct Color;
struct Curve;
struct DateTime;
struct Gradient;
struct Quaternion;
struct Rect;
struct Vector2;
struct Vector3;

/// A property of a view model: read and written through its functions.
class Property {
public:
    const bool IsReadOnly;

    virtual ~Property() = default;
    virtual void Read(const void* object, const std::function<void(const void* value)>& use) const = 0;
    virtual void Write(void* object, const void* value) const = 0;
    /// Reads it, lets `change` work on the value, and writes it back.
    virtual void Change(void* object, const std::function<void(void* value)>& change) const = 0;

protected:
    explicit Property(bool isReadOnly) : IsReadOnly(isReadOnly) {}
};

struct Field {
    std::string Name;
    const ValueType* Value;
    ptrdiff_t Offset;                          // from the start of the object; for a property to the class that has it
    std::shared_ptr<const Property> Accessor;  // null for a member
    bool LinksList = false;                    // see fields.h

    /// Where a member stands in its object.
    void* In(void* object) const { return static_cast<char*>(object) + Offset; }
    const void* In(const void* object) const { return static_cast<const char*>(object) + Offset; }

    /// For members and properties alike. The value may be gone after the call.
    void Read(const void* object, const std::function<void(const void* value)>& use) const {
        Accessor ? Accessor->Read(In(object), use) : use(In(object));
    }
};

/// All fields of a class, those of its bases first.
class FieldTable {
public:
    /// For a class known at compile time. `Type::Fields` gives the same for one that has a name or an object.
    template <class T>
    static const FieldTable& Of();

    FieldTable() = default;
    explicit FieldTable(Type::ListFields list) { list(*this); }

    std::vector<Field>::const_iterator begin() const { return fields_.begin(); }
    std::vector<Field>::const_iterator end() const { return fields_.end(); }
    /// Null when there is none.
    const Field* Find(std::string_view name) const;

    /// The label is the field's name, or the signature of a `NamedMember`. Fails on a name or a member listed before.
    void Add(const char* label, const ValueType& type, ptrdiff_t offset, bool linksList = false);
    void Add(const char* label, const ValueType& type, std::unique_ptr<const Property> accessor);
    void AddBase(const FieldTable& base, ptrdiff_t offset);

    /// For logs: "{Name: value, …}"
    void Print(const void* object, std::string& text) const;

private:
    void Append(Field field);

    std::vector<Field> fields_;
};

/// Copies objects field by field. References among the originals, and into the records that they own, come to point
/// among the copies; assets and everything else stay shared.
///
///     FieldCopy copy;
///     for (…) copy.Add(*object, *itsCopy);                          // references may lead to it
///     for (…) copy.Add(*component, *itsCopy, component->GetType());  // the same, and copies its fields
///     copy.Finish();
class FieldCopy {
public:
    void Add(const Referable& original, Referable& copy) { copies_.push_back({&original, &copy}); }
    void Add(const Referable& original, Referable& copy, const Type& type);
    void Finish();

    // For value types:
    void CopyFields(const FieldTable& fields, const void* from, void* to);
    void AddReference(const ReferenceType& type, void* reference) { references_.push_back({&type, reference}); }

private:
    std::vector<std::pair<const Referable*, Referable*>> copies_;
    std::vector<std::pair<const ReferenceType*, void*>> references_;
};

template <class T>
class FieldLister;

/// The description of a C++ type. A type of a layer's own gets one by specialising it.
template <class V>
const ValueType& ValueTypeOf();

// clang-format off
template <> const ValueType& ValueTypeOf<bool>();
template <> const ValueType& ValueTypeOf<int8_t>();
template <> const ValueType& ValueTypeOf<uint8_t>();
template <> const ValueType& ValueTypeOf<int16_t>();
template <> const ValueType& ValueTypeOf<uint16_t>();
template <> const ValueType& ValueTypeOf<int32_t>();
template <> const ValueType& ValueTypeOf<uint32_t>();
template <> const ValueType& ValueTypeOf<int64_t>();
template <> const ValueType& ValueTypeOf<uint64_t>();
template <> const ValueType& ValueTypeOf<float>();
template <> const ValueType& ValueTypeOf<double>();
template <> const ValueType& ValueTypeOf<std::string>();
template <> const ValueType& ValueTypeOf<Vector2>();
template <> const ValueType& ValueTypeOf<Vector3>();
template <> const ValueType& ValueTypeOf<Rect>();
template <> const ValueType& ValueTypeOf<Quaternion>();
template <> const ValueType& ValueTypeOf<Color>();
template <> const ValueType& ValueTypeOf<Curve>();
template <> const ValueType& ValueTypeOf<Gradient>();
template <> const ValueType& ValueTypeOf<DateTime>();
// clang-format on

namespace Detail {

template <class T>
constexpr std::string_view ClassName() {
    return LastPart(QualifiedName<std::remove_const_t<T>>());
}

/// The fields of a polymorphic record, by its own class; none when that class is not registered.
RecordView View(void* record, const std::type_info& ownClass);

template <class V>
struct Describe {
    static_assert(!std::is_enum_v<V>, "declare the enum with ENUM or FLAGS of engine/core/enum.h");
    static_assert(
        requires(FieldLister<V> lister) { V::Fields(lister); }, "fields of this type need a field list in it");

    static const ValueType& Get() {
        static constexpr RecordType type(ClassName<V>(), &FieldTable::Of<V>);
        return type;
    }
};

template <ListedEnum E>
struct Describe<E> {
    static const ValueType& Get() {
        static constexpr IntegerType type(FlagEnum<E> ? ValueKind::Flags : ValueKind::Enum, ClassName<E>(),
                                          std::type_identity<std::underlying_type_t<E>>(), MembersOf<E>);
        return type;
    }
};

template <class V>
struct Describe<std::optional<V>> {
    struct Of final : OptionalType {
        Of() : OptionalType(ValueTypeOf<V>()) {}
        static std::optional<V>& At(const void* p) { return *static_cast<std::optional<V>*>(const_cast<void*>(p)); }

        const void* Get(const void* optional) const override { return At(optional) ? &*At(optional) : nullptr; }
        void* Emplace(void* optional) const override { return &At(optional).emplace(); }
        void Reset(void* optional) const override { At(optional).reset(); }
    };
    static const ValueType& Get() {
        static const Of type;
        return type;
    }
};

template <class V>
struct Describe<std::vector<V>> {
    static_assert(!std::is_same_v<V, bool>, "a std::vector<bool> has no elements in memory: use uint8_t");

    struct Of final : ListType {
        Of() : ListType(ValueTypeOf<V>()) {}
        static std::vector<V>& In(const void* p) { return *static_cast<std::vector<V>*>(const_cast<void*>(p)); }

        size_t Size(const void* list) const override { return In(list).size(); }
        void Resize(void* list, size_t size) const override { In(list).resize(size); }
        void* At(void* list, size_t index) const override { return &In(list)[index]; }
    };
    static const ValueType& Get() {
        static const Of type;
        return type;
    }
};

template <class T>
constexpr const TargetClass* TargetOf() {
    if constexpr (std::is_base_of_v<Referable, T>) return &TargetClassOf<T>;
    return nullptr;
}

template <class T, class Pointer>
struct DescribePointer {
    using Record = std::remove_const_t<T>;
    static constexpr bool IsOwning = !std::is_pointer_v<Pointer>;
    static constexpr bool IsCounted = std::is_same_v<Pointer, std::shared_ptr<T>>;

    struct Of final : PointerType {
        Of() : PointerType(ClassName<T>(), std::is_copy_constructible_v<Pointer>, TargetOf<Record>()) {}
        static Pointer& In(const void* p) { return *static_cast<Pointer*>(const_cast<void*>(p)); }

        static Record* RecordAt(const void* p) { return const_cast<Record*>(std::to_address(In(p))); }

        RecordView Get(const void* pointer) const override {
            Record* record = RecordAt(pointer);
            if (!record) return {};
            if constexpr (std::is_polymorphic_v<Record>) {
                return View(dynamic_cast<void*>(record), typeid(*record));
            } else {
                return {record, &FieldTable::Of<Record>(), ClassName<Record>()};
            }
        }
        bool Create([[maybe_unused]] void* pointer, [[maybe_unused]] const Type* type) const override {
            if constexpr (IsOwning && std::is_base_of_v<Referable, Record>) {
                if (type) {
                    std::unique_ptr<Referable> created(type->New ? type->New() : nullptr);
                    auto* record = dynamic_cast<Record*>(created.get());
                    if (!record) return false;
                    created.release();
                    In(pointer) = Pointer(record);
                    return true;
                }
            }
            if constexpr (IsOwning && std::is_default_constructible_v<Record>) {
                if (!type) In(pointer) = Pointer(new Record);
                return !type;
            }
            return false;
        }
        void Clear(void* pointer) const override { In(pointer) = nullptr; }
        void Copy(const void* from, void* to, FieldCopy& copy) const override {
            if constexpr (std::is_copy_constructible_v<Pointer>) {
                In(to) = In(from);
            } else {
                CopyOwned(from, to, copy);
            }
        }
        Referable* AsReferable(const void* pointer) const override {
            if constexpr (std::is_polymorphic_v<Record>) return dynamic_cast<Referable*>(RecordAt(pointer));
            return nullptr;
        }
        std::shared_ptr<const void> Share(const void* pointer) const override {
            if constexpr (IsCounted) return In(pointer);
            return nullptr;
        }
        bool Set([[maybe_unused]] void* pointer, const std::shared_ptr<Referable>& target) const override {
            if constexpr (std::is_polymorphic_v<Record> && std::is_copy_constructible_v<Pointer>) {
                auto* record = dynamic_cast<Record*>(target.get());
                if (!record) return false;
                if constexpr (IsCounted) {
                    In(pointer) = Pointer(target, record);
                } else {
                    In(pointer) = record;
                }
                return true;
            }
            return false;
        }
    };
    static const ValueType& Get() {
        static const Of type;
        return type;
    }
};
template <class T>
struct Describe<std::unique_ptr<T>> : DescribePointer<T, std::unique_ptr<T>> {};
template <class T>
struct Describe<std::shared_ptr<T>> : DescribePointer<T, std::shared_ptr<T>> {};
template <class T>
struct Describe<T*> : DescribePointer<T, T*> {};

template <class T>
constexpr ReferenceType::MakeFromText MakerFromText() {
    if constexpr (requires { T::MakeFrom(std::string_view()); })
        return [](std::string_view text) -> Asset* { return T::MakeFrom(text); };
    return nullptr;
}

template <class T>
struct Describe<Ref<T>> {
    static_assert(sizeof(Ref<T>) == sizeof(AnyRef));

    static const ValueType& Get() {
        static constexpr ReferenceType type(ClassName<T>(), TargetClassOf<std::remove_const_t<T>>, MakerFromText<T>());
        return type;
    }
};

template <class T, class V, class Getter, class Setter>
struct PropertyOf final : Property {
    Getter Get;
    Setter Set;

    PropertyOf(Getter get, Setter set) : Property(std::is_null_pointer_v<Setter>), Get(get), Set(set) {}

    void Read(const void* object, const std::function<void(const void*)>& use) const override {
        const V& value = (static_cast<T*>(const_cast<void*>(object))->*Get)();
        use(&value);
    }
    void Write(void* object, const void* value) const override {
        if constexpr (!std::is_null_pointer_v<Setter>) {
            (static_cast<T*>(object)->*Set)(*static_cast<const V*>(value));
        }
    }
    void Change(void* object, const std::function<void(void*)>& change) const override {
        V value = (static_cast<T*>(object)->*Get)();
        change(&value);
        Write(object, &value);
    }
};

}  // namespace Detail

template <class V>
const ValueType& ValueTypeOf() {
    return Detail::Describe<V>::Get();
}

/// The visitor that fills the table of T. It takes T's own members only.
template <class T>
class FieldLister {
public:
    explicit FieldLister(FieldTable& table) : table_(table) {}

    template <class V, std::same_as<T> Owner>
    requires(!std::is_function_v<V>) void operator()(const char* name, V Owner::*member) const {
        table_.Add(name, ValueTypeOf<V>(), OffsetOf(member));
    }
    template <class V, std::same_as<T> Owner>
    void operator()(const char* name, V Owner::*member, LinksListTag) const {
        table_.Add(name, ValueTypeOf<V>(), OffsetOf(member), true);
    }

    template <class Function, std::same_as<T> Owner, class Setter = std::nullptr_t>
    requires std::is_function_v<Function>
    void operator()(const char* name, Function Owner::*getter, Setter setter = nullptr) const {
        using V = std::remove_cvref_t<std::invoke_result_t<Function Owner::*, Owner&>>;
        table_.Add(name, ValueTypeOf<V>(),
                   std::make_unique<Detail::PropertyOf<T, V, Function Owner::*, Setter>>(getter, setter));
    }

    template <class Pointer, class... Options>
    void operator()(NamedMember<Pointer> member, Options... options) const {
        (*this)(member.Signature, member.Target, options...);
    }

    // Numbers, and what follows the member, are the wire's.
    template <class Pointer>
    void operator()(int, NamedMember<Pointer> member) const {
        (*this)(member.Signature, member.Target);
    }
    template <class V, std::same_as<T> Owner>
    void operator()(int, const char* name, V Owner::*member, const auto&...) const {
        (*this)(name, member);
    }
    void operator()(int, const auto&) const {}

    template <std::same_as<T> Owner, class Base>
    void operator()(ExtendsTag<Owner, Base>) const {
        // What stands at the start of Base, seen as a member of T, tells where Base begins in T.
        table_.AddBase(FieldTable::Of<Base>(), OffsetOf<char>(std::bit_cast<char Base::*>(ptrdiff_t{0})));
    }

private:
    /// A pointer to a data member is its distance from the start of the object.
    template <class V>
    static ptrdiff_t OffsetOf(V T::*member) {
        return std::bit_cast<ptrdiff_t>(member);
    }

    FieldTable& table_;
};

template <class T>
void Detail::ListFieldsOf(FieldTable& table) {
    if constexpr (requires(FieldLister<T> lister) { T::Fields(lister); }) T::Fields(FieldLister<T>(table));
}

template <class T>
const FieldTable& FieldTable::Of() {
    static const FieldTable table(&Detail::ListFieldsOf<T>);
    return table;
}

}  // namespace Engine

/*
 * Follows a dotted path through described objects to read or assign a value. Reading recurses: a
 * name is taken off the path, its field hands the value to a callback, and the rest is followed
 * from there, so a value is good only inside the callback that receives it. Writing follows the
 * path up to the last dot and sets the final field on the owner found there. An absent object on
 * the way gives an absent value when reading, but throws when writing.
 */
#include "ui/framework/property_path.h"

#include <charconv>
#include <stdexcept>

#include "engine/core/field_table.h"
#include "engine/core/text.h"
#include "engine/math/vector.h"

namespace Vornholt::UI {

using Engine::RecordView;
using Engine::ValueKind;
using Engine::ValueType;

namespace {

/// Takes the first name off a path; the dot behind it stays.
std::string_view TakeName(std::string_view& path) {
    // "Items.3.Name" gives "Items" and leaves ".3.Name". Without a dot, find returns npos, so the
    // whole path is the name and nothing is left.
    const std::string_view name = path.substr(0, path.find('.'));
    path.remove_prefix(name.size());
    return name;
}

/// `holder` keeps the record alive.
RecordView RecordOf(const BoundValue& value, BindingSource& holder) {
    if (value.Type->Kind == ValueKind::Record) {
        const auto& type = static_cast<const Engine::RecordType&>(*value.Type);
        return {const_cast<void*>(value.Value), &type.Fields(), type.Name};
    }
    // A type that is neither a record nor bindable gets a view without fields, so the next name
    // fails in FieldOf, with this type in the message.
    if (!BoundType<BindingSource>::Accepts(*value.Type)) return {const_cast<void*>(value.Value), {}, value.Type->Name};
    holder = BindingSource(*value.Type, value.Value);
    return holder.Record();
}

}  // namespace

void PropertyPath::Read(const BindingSource& source, const Use& use) const {
    const BindingSource alive = source;  // using the value may replace the source
    Follow(alive.Record(), text_, use);
}

void PropertyPath::Follow(const RecordView& record, std::string_view rest, const Use& use) const {
    // Absence ends the path before the next name is looked up, so a wrong name behind an absent
    // object does not throw.
    if (!record.Record) return use({});
    const Engine::Field& field = FieldOf(record, TakeName(rest));
    field.Read(record.Record, [&](const void* value) { Follow(BoundValue{field.Value, value}, rest, use); });
}

/// `rest` is empty or begins with a dot.
void PropertyPath::Follow(const BoundValue& value, std::string_view rest, const Use& use) const {
    if (!value.Value) return use({});
    // Optionals are unwrapped before the test for the end of the path, so they use up no name and
    // `use` sees the element's type.
    if (value.Type->Kind == ValueKind::Optional) {
        const auto& optional = static_cast<const Engine::OptionalType&>(*value.Type);
        return Follow(BoundValue{&optional.Element, optional.Get(value.Value)}, rest, use);
    }
    if (rest.empty()) return use(value);
    rest.remove_prefix(1);
    if (value.Type->Kind != ValueKind::List) {
        // Has to live until the nested Follow returns, since the record may belong to it.
        BindingSource holder;
        return Follow(RecordOf(value, holder), rest, use);
    }

    const auto& list = static_cast<const Engine::ListType&>(*value.Type);
    const auto count = static_cast<int32_t>(list.Size(value.Value));
    const std::string_view name = TakeName(rest);
    // The count is a local variable, so its address must not be kept after `use` returns.
    if (name == "Count") return Follow(BoundValue{&Engine::ValueTypeOf<int32_t>(), &count}, rest, use);
    int32_t index = -1;
    // The whole name must be a number: "3x" stops early and "-1" is negative, so both throw. An
    // empty name or a number too large for int32_t leaves index at -1 and throws too.
    if (std::from_chars(name.begin(), name.end(), index).ptr != name.end() || index < 0) Fail("property", "List");
    // With three elements, index 2 gives the last one and 3 gives an absent value, not an error.
    Follow(BoundValue{&list.Element, index < count ? list.At(value.Value, size_t(index)) : nullptr}, rest, use);
}

const Engine::Field& PropertyPath::FieldOf(const RecordView& record, std::string_view name) const {
    const Engine::Field* field = record.Fields ? record.Fields->Find(name) : nullptr;
    if (!field) Fail("property", record.ClassName);
    return *field;
}

void PropertyPath::Fail(std::string_view what, std::string_view className) const {
    throw std::invalid_argument(
        Engine::Format("The given path '{0}' does not map to a {1} on type {2}.", text_, what, className));
}

// ---- Writing back ----

bool PropertyPath::Write(const BindingSource& source,
                         const std::function<void(const ValueType&, void*)>& assign) const {
    if (!source) return false;
    bool isPlain = false;
    const size_t dot = text_.rfind('.');
    const auto writeInto = [&](const RecordView& record) {
        if (!record.Record)
            throw std::invalid_argument("The given path '" + text_ + "' leads through an absent object.");
        // For "Player.Name" this takes "Name". Without a dot, npos + 1 wraps to 0 and the whole
        // text is the field's name.
        const Engine::Field& field = FieldOf(record, std::string_view(text_).substr(dot + 1));
        const auto change = [&](void* value) { assign(*field.Value, value); };
        isPlain = !field.Accessor;
        // Without an accessor the member is changed in place and the result is true; otherwise the
        // change runs through the accessor and the result is false.
        if (isPlain) return change(field.In(record.Record));
        if (field.Accessor->IsReadOnly) Fail("setable property", record.ClassName);
        field.Accessor->Change(field.In(record.Record), change);
    };

    BindingSource holder = source;  // a setter may replace the source
    if (dot == text_.npos) {
        writeInto(holder.Record());
        return isPlain;
    }
    Follow(holder.Record(), std::string_view(text_).substr(0, dot), [&](const BoundValue& owner) {
        BindingSource ownerHolder;
        // An absent owner is passed on as an empty record, so that writeInto throws instead of
        // dropping the write silently.
        writeInto(owner.Value ? RecordOf(owner, ownerHolder) : RecordView());
    });
    return isPlain;
}

template <class T>
bool PropertyPath::Write(const BindingSource& source, const T& value) const {
    // It has to be a std::function of this signature: a bare lambda would match this template
    // better than the private overload and call it again.
    const std::function assign = [&](const ValueType& property, void* place) {
        // Checked before Emplace, so that a mismatch leaves an optional untouched.
        if (!BoundType<T>::Accepts(property)) Fail("property of the widget's value", property.Name);
        const ValueType* type = &property;
        if (type->Kind == ValueKind::Optional) {
            const auto& optional = static_cast<const Engine::OptionalType&>(property);
            place = optional.Emplace(place);
            type = &optional.Element;
        }
        if constexpr (std::is_same_v<T, int32_t>) {
            static_cast<const Engine::IntegerType&>(*type).Set(place, value);
        } else {
            *static_cast<T*>(place) = value;
        }
    };
    return Write(source, assign);
}

// The template's body is visible only here, so a type that callers write needs its own line, or
// linking fails.
template bool PropertyPath::Write(const BindingSource&, const bool&) const;
template bool PropertyPath::Write(const BindingSource&, const int32_t&) const;
template bool PropertyPath::Write(const BindingSource&, const float&) const;
template bool PropertyPath::Write(const BindingSource&, const std::string&) const;
template bool PropertyPath::Write(const BindingSource&, const Vector2&) const;

}  // namespace Vornholt::UI

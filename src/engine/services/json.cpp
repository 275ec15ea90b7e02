/*
 * Turns records into JSON text and back, guided by their field tables. Write and WriteFields call
 * each other down through lists, records and pointers and build a JSON value, which ToJson prints;
 * Read and ReadFields walk parsed JSON in the same way and store straight into the record. A value
 * of the wrong kind makes Read return false, and the nearest ReadFields turns that into an
 * exception that names the field. What was stored before the exception stays in the record.
 */
#include "engine/services/json.h"

#include <charconv>
#include <nlohmann/json.hpp>
#include <stdexcept>

namespace Engine {

namespace {

using Json = nlohmann::ordered_json;

Json Write(const ValueType& type, const void* value);

// The ordered JSON type keeps the members in the order of the field table.
Json WriteFields(const FieldTable& fields, const void* record) {
    Json object = Json::object();
    for (const Field& field : fields)
        field.Read(record, [&](const void* value) { object[std::string(field.Name)] = Write(*field.Value, value); });
    return object;
}

template <class T>
const T& As(const ValueType& type) {
    return static_cast<const T&>(type);
}

/// Texts may be absent, everything else then is null.
Json WriteOptional(const OptionalType& type, const void* optional) {
    if (const void* value = type.Get(optional)) return Write(type.Element, value);
    return type.Element.Kind == ValueKind::Text ? Json("") : Json();
}

Json Write(const ValueType& type, const void* value) {
    std::string text;
    switch (type.Kind) {
        case ValueKind::Bool:
            return *static_cast<const bool*>(value);
        case ValueKind::Integer:
        case ValueKind::Enum:
        case ValueKind::Flags:
            return As<IntegerType>(type).Get(value);
        case ValueKind::Float: {
            // Through its own text, since the next double would show digits that the float never had.
            type.Print(value, text);
            double number = 0;
            // Widened directly, 0.1f would become 0.10000000149011612; read from the text "0.1" it
            // is written as 0.1.
            std::from_chars(text.data(), text.data() + text.size(), number);
            return number;
        }
        case ValueKind::Optional:
            return WriteOptional(As<OptionalType>(type), value);
        case ValueKind::List: {
            const auto& list = As<ListType>(type);
            // Made an array explicitly, so that an empty list is written as [] and not as null.
            Json array = Json::array();
            for (size_t i = 0; i < list.Size(value); ++i) array.push_back(Write(list.Element, list.At(value, i)));
            return array;
        }
        case ValueKind::Record:
            return WriteFields(As<RecordType>(type).Fields(), value);
        case ValueKind::Pointer: {
            const RecordView record = As<PointerType>(type).Get(value);
            // A pointer to nothing becomes null, which ReadFields later passes over.
            return record.Record ? WriteFields(*record.Fields, record.Record) : Json();
        }
        // Kinds without a case of their own are written as strings in their printed form; Read
        // hands such strings to Parse.
        default:
            type.Print(value, text);
            return text;
    }
}

bool Read(const Json& json, const ValueType& type, void* value);

void ReadFields(const Json& object, const FieldTable& fields, void* record) {
    for (const Field& field : fields) {
        const auto member = object.find(std::string(field.Name));
        // Absent and null members leave the field as it is, so null does not clear an optional
        // that holds a value. Fields with an accessor are not read back, and members unknown to
        // the table are ignored.
        if (member == object.end() || member->is_null() || field.Accessor) continue;
        if (!Read(*member, *field.Value, field.In(record)))
            throw std::runtime_error("\"" + std::string(field.Name) + "\" should hold " +
                                     std::string(field.Value->Name) + ", not " +
                                     member->dump(-1, ' ', true, Json::error_handler_t::replace));
    }
}

bool ReadInteger(const Json& json, const IntegerType& type, void* value) {
    // The number must be written as an integer: 1.0 is refused, as the parser makes it a
    // floating-point number. Set has the last word on the value.
    return json.is_number_integer() && type.Set(value, json.get<int64_t>());
}

/// False when the value is of another kind.
bool Read(const Json& json, const ValueType& type, void* value) {
    switch (type.Kind) {
        case ValueKind::Bool:
            if (json.is_boolean()) *static_cast<bool*>(value) = json.get<bool>();
            return json.is_boolean();
        case ValueKind::Integer:
        case ValueKind::Enum:
        case ValueKind::Flags:
            return ReadInteger(json, As<IntegerType>(type), value);
        case ValueKind::Float:
            // Goes through the number's text, as in writing; integers such as 3 are accepted too.
            return json.is_number() && type.Parse(json.dump(), value);
        case ValueKind::Optional:
            // The element is created before its kind is checked, so the optional has been filled
            // even when this returns false.
            return Read(json, As<OptionalType>(type).Element, As<OptionalType>(type).Emplace(value));
        case ValueKind::List: {
            if (!json.is_array()) return false;
            const auto& list = As<ListType>(type);
            // Emptied first, so that old elements do not shine through where the JSON has null or
            // leaves members out.
            list.Resize(value, 0);
            list.Resize(value, json.size());
            // A null keeps its place: [1, null, 3] gives three elements, the middle one as Resize
            // made it.
            for (size_t i = 0; i < json.size(); ++i)
                if (!json[i].is_null() && !Read(json[i], list.Element, list.At(value, i))) return false;
            return true;
        }
        case ValueKind::Record:
            if (json.is_object()) ReadFields(json, As<RecordType>(type).Fields(), value);
            return json.is_object();
        case ValueKind::Pointer: {
            const auto& pointer = As<PointerType>(type);
            // The kind is checked first, so JSON that is no object does not replace what the
            // pointer holds.
            if (!json.is_object() || !pointer.Create(value)) return false;
            const RecordView record = pointer.Get(value);
            ReadFields(json, *record.Fields, record.Record);
            return true;
        }
        case ValueKind::Text:
            if (json.is_string()) *static_cast<std::string*>(value) = json.get<std::string>();
            return json.is_string();
        default:
            return json.is_string() && type.Parse(json.get_ref<const std::string&>(), value);
    }
}

}  // namespace

std::string ToJson(const void* record, const FieldTable& fields) {
    // Texts come from anywhere: broken ones are mended, not refused.
    return WriteFields(fields, record).dump(-1, ' ', false, Json::error_handler_t::replace);
}

void FromJson(std::string_view text, void* record, const FieldTable& fields) {
    // Called while the text is being parsed, so one that is nested too deeply fails before the
    // whole value is built. Returning true keeps the value; malformed text makes parse itself
    // throw.
    const Json json = Json::parse(text, [](int depth, Json::parse_event_t, Json&) {
        constexpr int maxDepth = 100;  // copying and reading a value recurse
        if (depth > maxDepth) throw std::runtime_error("The JSON text is nested too deeply.");
        return true;
    });
    // Valid JSON such as [1] or 5 is refused here, because fields are looked up by name.
    if (!json.is_object()) throw std::runtime_error("The text is no JSON object.");
    ReadFields(json, fields, record);
}

}  // namespace Engine

#include "engine/core/value_type.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstring>
#include <vector>

#include "engine/core/asset.h"
#include "engine/core/component.h"
#include "engine/core/field_table.h"
#include "engine/core/scene_object.h"
#include "engine/core/time.h"
#include "engine/math/curve.h"
#include "engine/math/geometry.h"
#include "engine/math/hex_color.h"
#include "engine/math/quaternion.h"

namespace Engine {

namespace {

constexpr std::string_view blanks = " \t\r\n";

/// Takes what stands before the next blank, or before the next separator.
std::string_view Take(std::string_view& text, std::string_view separators) {
    text.remove_prefix(std::min(text.find_first_not_of(blanks), text.size()));
    const size_t end = std::min(text.find_first_of(separators), text.size());
    std::string_view taken = text.substr(0, end);
    text.remove_prefix(std::min(end + 1, text.size()));
    text.remove_prefix(std::min(text.find_first_not_of(blanks), text.size()));
    taken.remove_suffix(taken.size() - (taken.find_last_not_of(blanks) + 1));
    return taken;
}

std::string_view Trim(std::string_view text) { return Take(text, {}); }

template <class T>
bool ParseNumber(std::string_view text, T& value) {
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    return error == std::errc() && end == text.data() + text.size();
}

template <class T>
void PrintNumber(T value, std::string& text) {
    char buffer[40];
    text.append(buffer, std::to_chars(buffer, std::end(buffer), value).ptr);
}

/// The numbers in a text, at most `size`; -1 when there are more or one is none.
int ParseNumbers(std::string_view text, float* numbers, int size) {
    int count = 0;
    for (text = Trim(text); !text.empty(); ++count) {
        if (count == size || !ParseNumber(Take(text, blanks), numbers[count])) return -1;
    }
    return count;
}

void PrintNumbers(const float* numbers, int size, std::string& text) {
    for (int i = 0; i < size; ++i) {
        if (i > 0) text += ' ';
        PrintNumber(numbers[i], text);
    }
}

/// "#rrggbb", "#rrggbbaa", or three or four numbers from 0 to 1.
bool ParseColor(std::string_view text, Color& color) {
    if (!text.starts_with('#')) {
        float numbers[4] = {0, 0, 0, 1};
        if (ParseNumbers(text, numbers, 4) < 3) return false;
        color = {numbers[0], numbers[1], numbers[2], numbers[3]};
        return true;
    }
    const std::optional<Color> parsed = ParseHexColor(text);
    if (parsed) color = *parsed;
    return parsed.has_value();
}

/// For types that are copied by assignment.
template <class T>
class Plain final : public ValueType {
public:
    using ParseText = bool (*)(std::string_view text, T& value);
    using PrintValue = void (*)(const T& value, std::string& text);

    Plain(ValueKind kind, std::string_view name, ParseText parse, PrintValue print)
        : ValueType(kind, name), parse_(parse), print_(print) {}

    bool Parse(std::string_view text, void* value) const override { return parse_(text, *static_cast<T*>(value)); }
    void Print(const void* value, std::string& text) const override { print_(*static_cast<const T*>(value), text); }
    void Copy(const void* from, void* to, FieldCopy&) const override {
        *static_cast<T*>(to) = *static_cast<const T*>(from);
    }

private:
    const ParseText parse_;
    const PrintValue print_;
};

template <class T>
Plain<T> VectorOf(std::string_view name) {
    constexpr int size = sizeof(T) / sizeof(float);
    return {ValueKind::Numbers, name,
            [](std::string_view text, T& value) { return ParseNumbers(text, &value.X, size) == size; },
            [](const T& value, std::string& text) { PrintNumbers(&value.X, size, text); }};
}

/// Three numbers are degrees about x, y and z; four the rotation itself.
bool ParseRotation(std::string_view text, Quaternion& rotation) {
    float numbers[4];
    const int count = ParseNumbers(text, numbers, 4);
    if (count == 3) rotation = Quaternion::Euler(numbers[0], numbers[1], numbers[2]);
    if (count == 4) rotation = {numbers[0], numbers[1], numbers[2], numbers[3]};
    return count >= 3;
}

/// "0 0; 1 5": time and value of each key, with straight lines between them, or also the two tangents.
bool ParseCurve(std::string_view text, Curve& curve) {
    curve.Keys.clear();
    std::vector<bool> isStraight;
    for (text = Trim(text); !text.empty();) {
        float key[4] = {};
        const int count = ParseNumbers(Take(text, ";"), key, 4);
        if (count != 2 && count != 4) return false;
        if (!curve.Keys.empty() && !(key[0] > curve.Keys.back().Time)) return false;
        curve.Keys.push_back({key[0], key[1], key[2], key[3]});
        isStraight.push_back(count == 2);
    }
    for (size_t i = 0; i + 1 < curve.Keys.size(); ++i) {
        Curve::Key &from = curve.Keys[i], &to = curve.Keys[i + 1];
        const float slope = (to.Value - from.Value) / (to.Time - from.Time);
        if (isStraight[i]) from.OutTangent = slope;
        if (isStraight[i + 1]) to.InTangent = slope;
    }
    return true;
}

void PrintCurve(const Curve& curve, std::string& text) {
    for (const Curve::Key& key : curve.Keys) {
        if (&key != &curve.Keys.front()) text += "; ";
        PrintNumbers(&key.Time, 4, text);
    }
}

/// "0 #ff0000; 1 #0000ff; 0 1; 1 0": times with a colour, then times with an alpha. A colour with alpha gives both.
bool ParseGradient(std::string_view text, Gradient& gradient) {
    gradient = {};
    for (text = Trim(text); !text.empty();) {
        std::string_view key = Take(text, ";");
        float time = 0, alpha = 0;
        if (!ParseNumber(Take(key, blanks), time)) return false;
        if (ParseNumber(key, alpha)) {
            gradient.Alphas.push_back({time, alpha});
            continue;
        }
        Color color;
        if (!ParseColor(key, color)) return false;
        if (key.size() == 9) gradient.Alphas.push_back({time, color.A});
        gradient.Colors.push_back({time, color});
    }
    return std::ranges::is_sorted(gradient.Colors, {}, &Gradient::ColorKey::Time) &&
           std::ranges::is_sorted(gradient.Alphas, {}, &Gradient::AlphaKey::Time);
}

void PrintGradient(const Gradient& gradient, std::string& text) {
    std::string_view separator;
    for (const auto& [time, color] : gradient.Colors) {
        const float key[] = {time, color.R, color.G, color.B};
        text += separator;
        PrintNumbers(key, 4, text);
        separator = "; ";
    }
    for (const auto& [time, alpha] : gradient.Alphas) {
        const float key[] = {time, alpha};
        text += separator;
        PrintNumbers(key, 2, text);
        separator = "; ";
    }
}

template <class T>
const ValueType& Integer(std::string_view name) {
    static const IntegerType type(ValueKind::Integer, name, std::type_identity<T>());
    return type;
}

template <class T>
const ValueType& Float(std::string_view name) {
    static const Plain<T> type(
        ValueKind::Float, name, [](std::string_view text, T& value) { return ParseNumber(Trim(text), value); },
        [](const T& value, std::string& text) { PrintNumber(value, text); });
    return type;
}

/// Whether one element of a list is written with blanks.
bool HoldsBlanks(const ValueType& type) {
    switch (type.Kind) {
        case ValueKind::Flags:
        case ValueKind::Numbers:
        case ValueKind::Curve:
        case ValueKind::List:
            return true;
        case ValueKind::Optional:
            return HoldsBlanks(static_cast<const OptionalType&>(type).Element);
        default:
            return false;
    }
}

}  // namespace

template <>
const ValueType& ValueTypeOf<bool>() {
    static const Plain<bool> type(
        ValueKind::Bool, "bool",
        [](std::string_view text, bool& value) {
            value = Trim(text) == "true";
            return value || Trim(text) == "false";
        },
        [](const bool& value, std::string& text) { text += value ? "true" : "false"; });
    return type;
}

template <>
const ValueType& ValueTypeOf<std::string>() {
    static const Plain<std::string> type(
        ValueKind::Text, "text",
        [](std::string_view text, std::string& value) {
            value = text;
            return true;
        },
        [](const std::string& value, std::string& text) { text += value; });
    return type;
}

template <>
const ValueType& ValueTypeOf<Quaternion>() {
    static const Plain<Quaternion> type(
        ValueKind::Numbers, "Quaternion", ParseRotation,
        [](const Quaternion& value, std::string& text) { PrintNumbers(&value.X, 4, text); });
    return type;
}

template <>
const ValueType& ValueTypeOf<Color>() {
    static const Plain<Color> type(ValueKind::Numbers, "Color", ParseColor,
                                   [](const Color& value, std::string& text) { PrintNumbers(&value.R, 4, text); });
    return type;
}

template <>
const ValueType& ValueTypeOf<DateTime>() {
    static const Plain<DateTime> type(
        ValueKind::Date, "DateTime",
        [](std::string_view text, DateTime& value) { return ParseNumber(Trim(text), value.Ticks); },
        [](const DateTime& value, std::string& text) { text += std::to_string(value.Ticks); });
    return type;
}

template <>
const ValueType& ValueTypeOf<Vector2>() {
    static const Plain<Vector2> type = VectorOf<Vector2>("Vector2");
    return type;
}

template <>
const ValueType& ValueTypeOf<Vector3>() {
    static const Plain<Vector3> type = VectorOf<Vector3>("Vector3");
    return type;
}

template <>
const ValueType& ValueTypeOf<Rect>() {
    static const Plain<Rect> type = VectorOf<Rect>("Rect");
    return type;
}

template <>
const ValueType& ValueTypeOf<Curve>() {
    static const Plain<Curve> type(ValueKind::Curve, "Curve", ParseCurve, PrintCurve);
    return type;
}

template <>
const ValueType& ValueTypeOf<Gradient>() {
    static const Plain<Gradient> type(ValueKind::Curve, "Gradient", ParseGradient, PrintGradient);
    return type;
}

// clang-format off
template <> const ValueType& ValueTypeOf<int8_t>() { return Integer<int8_t>("int8"); }
template <> const ValueType& ValueTypeOf<uint8_t>() { return Integer<uint8_t>("uint8"); }
template <> const ValueType& ValueTypeOf<int16_t>() { return Integer<int16_t>("int16"); }
template <> const ValueType& ValueTypeOf<uint16_t>() { return Integer<uint16_t>("uint16"); }
template <> const ValueType& ValueTypeOf<int32_t>() { return Integer<int32_t>("int32"); }
template <> const ValueType& ValueTypeOf<uint32_t>() { return Integer<uint32_t>("uint32"); }
template <> const ValueType& ValueTypeOf<int64_t>() { return Integer<int64_t>("int64"); }
template <> const ValueType& ValueTypeOf<uint64_t>() { return Integer<uint64_t>("uint64"); }
template <> const ValueType& ValueTypeOf<float>() { return Float<float>("float"); }
template <> const ValueType& ValueTypeOf<double>() { return Float<double>("double"); }
// clang-format on

bool ValueType::Parse(std::string_view, void*) const { return false; }

// ---- Whole numbers, enums, flags ----

int64_t IntegerType::Get(const void* value) const {
    // The machine is little-endian: the low bytes come first.
    uint64_t bits = 0;
    std::memcpy(&bits, value, size_);
    const int unused = 64 - 8 * size_;
    return signed_ ? static_cast<int64_t>(bits << unused) >> unused : static_cast<int64_t>(bits);
}

bool IntegerType::Set(void* value, int64_t number) const {
    std::memcpy(value, &number, size_);
    return Get(value) == number;
}

bool IntegerType::Parse(std::string_view text, void* value) const {
    text = Trim(text);
    if (Members.empty()) {
        if (size_ == 8 && !signed_) return ParseNumber(text, *static_cast<uint64_t*>(value));
        int64_t number = 0;
        return ParseNumber(text, number) && Set(value, number);
    }
    int64_t number = 0;
    do {  // several names only for flags
        const auto member = std::ranges::find(Members, Take(text, blanks), &EnumMember::Name);
        if (member == Members.end()) return false;
        number |= member->Value;
    } while (!text.empty() && Kind == ValueKind::Flags);
    return text.empty() && Set(value, number);
}

void IntegerType::Print(const void* value, std::string& text) const {
    int64_t number = Get(value);
    const auto exact = std::ranges::find(Members, number, &EnumMember::Value);
    if (exact != Members.end()) {
        text += exact->Name;
        return;
    }
    if (Kind == ValueKind::Flags && number != 0) {
        for (const EnumMember& member : Members) {
            if (member.Value == 0 || (number & member.Value) != member.Value) continue;
            text.append(member.Name) += ' ';
            number &= ~member.Value;
        }
        if (number == 0) {
            text.pop_back();
            return;
        }
    }
    size_ == 8 && !signed_ ? PrintNumber(static_cast<uint64_t>(number), text) : PrintNumber(number, text);
}

void IntegerType::Copy(const void* from, void* to, FieldCopy&) const { std::memcpy(to, from, size_); }

// ---- What holds other values ----

bool OptionalType::Parse(std::string_view text, void* value) const { return Element.Parse(text, Emplace(value)); }

void OptionalType::Print(const void* value, std::string& text) const {
    const void* held = Get(value);
    held ? Element.Print(held, text) : void(text += "none");
}

void OptionalType::Copy(const void* from, void* to, FieldCopy& copy) const {
    const void* held = Get(from);
    held ? Element.Copy(held, Emplace(to), copy) : Reset(to);
}

std::string_view ListType::TakeElement(std::string_view& text) const {
    return Take(text, HoldsBlanks(Element) ? ";" : blanks);
}

bool ListType::Parse(std::string_view text, void* value) const {
    size_t size = 0;
    for (std::string_view rest = Trim(text); !rest.empty(); TakeElement(rest)) ++size;
    Resize(value, 0);
    Resize(value, size);
    text = Trim(text);
    for (size_t i = 0; i < size; ++i) {
        if (!Element.Parse(TakeElement(text), At(value, i))) return false;
    }
    return true;
}

void ListType::Print(const void* value, std::string& text) const {
    for (size_t i = 0; i < Size(value); ++i) {
        if (i > 0) text += HoldsBlanks(Element) ? "; " : " ";
        Element.Print(At(value, i), text);
    }
}

void ListType::Copy(const void* from, void* to, FieldCopy& copy) const {
    const size_t size = Size(from);
    Resize(to, size);
    for (size_t i = 0; i < size; ++i) Element.Copy(At(from, i), At(to, i), copy);
}

void RecordType::Print(const void* value, std::string& text) const { Fields().Print(value, text); }

void RecordType::Copy(const void* from, void* to, FieldCopy& copy) const { copy.CopyFields(Fields(), from, to); }

void PointerType::Print(const void* value, std::string& text) const {
    const RecordView record = Get(value);
    if (!record.Record) {
        text += "none";
    } else if (IsShared) {
        text += record.ClassName;  // shared objects may hold each other
    } else {
        text.append(record.ClassName) += ' ';
        record.Fields->Print(record.Record, text);
    }
}

void PointerType::CopyOwned(const void* from, void* to, FieldCopy& copy) const {
    const RecordView original = Get(from);
    if (!original.Record) {
        Clear(to);
        return;
    }
    const Referable* referable = AsReferable(from);
    Create(to, referable ? Type::Find(typeid(*referable)) : nullptr);
    if (referable) copy.Add(*referable, *AsReferable(to));
    if (auto* asset = dynamic_cast<const Asset*>(referable)) {
        dynamic_cast<Asset*>(AsReferable(to))->AssetName = asset->AssetName;
    }
    copy.CopyFields(*original.Fields, original.Record, Get(to).Record);
}

// Every `Ref` is an `AnyRef` and nothing more, whatever it leads to.
static AnyRef& ReferenceAt(const void* reference) { return *static_cast<AnyRef*>(const_cast<void*>(reference)); }

Referable* ReferenceType::Get(const void* reference) const {
    return ReferenceAt(reference).IsLate() ? nullptr : Load(reference);
}

Referable* ReferenceType::Load(const void* reference) const {
    const AnyRef& ref = ReferenceAt(reference);
    return ref ? ref.handle_->Target : nullptr;
}

bool ReferenceType::Set(void* reference, Referable* target) const {
    const void* pointer = Target.Cast(target);
    if (!pointer) return false;
    Clear(reference);
    ReferenceAt(reference).Lead(*target, pointer);
    return true;
}

void ReferenceType::SetLate(void* reference, std::unique_ptr<LateTarget> target) const {
    Clear(reference);
    ReferenceAt(reference).Lead(std::move(target));
}

void ReferenceType::Clear(void* reference) const { ReferenceAt(reference) = AnyRef(); }

void ReferenceType::Copy(const void* from, void* to, FieldCopy& copy) const {
    ReferenceAt(to) = ReferenceAt(from);
    copy.AddReference(*this, to);
}

void ReferenceType::Print(const void* value, std::string& text) const {
    const Referable* target = Get(value);
    if (const auto* asset = dynamic_cast<const Asset*>(target)) {
        text += asset->AssetName;
    } else if (const auto* object = dynamic_cast<const SceneObject*>(target)) {
        text += object->Name();
    } else if (const auto* component = dynamic_cast<const Component*>(target)) {
        text.append(component->Object() ? component->Object()->Name() : "").append("/");
        text += component->GetType().Name;
    } else {
        text += "none";
    }
}

}  // namespace Engine

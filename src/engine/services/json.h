#pragma once

#include <string>
#include <string_view>

#include "engine/core/field_table.h"

// Records as JSON objects, by their field lists: members in the order of the list, enums as numbers, absent texts
// empty.
namespace Engine {

std::string ToJson(const void* record, const FieldTable& fields);
void FromJson(std::string_view text, void* record, const FieldTable& fields);

template <class T>
std::string ToJson(const T& record) {
    return ToJson(&record, FieldTable::Of<T>());
}

/// Missing members and null keep what the record has, unknown ones are ignored. Throws for a text that is no object,
/// and at a member of the wrong kind; what stands before that member is set.
template <class T>
void FromJson(std::string_view text, T& record) {
    FromJson(text, &record, FieldTable::Of<T>());
}

}  // namespace Engine

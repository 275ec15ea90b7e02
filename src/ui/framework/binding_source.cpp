#include "ui/framework/binding_source.h"

#include "engine/core/type.h"

namespace Vornholt::UI {

using Engine::Referable;
using Engine::ValueKind;

BindingSource::BindingSource(const Referable* object)
    : referable_(const_cast<Referable*>(object)), isReferable_(object != nullptr) {
    if (!object) return;
    record_.Record = dynamic_cast<void*>(referable_.Get());
    if (const Engine::Type* type = Engine::Type::Find(typeid(*object))) {
        record_.Fields = &type->Fields();
        record_.ClassName = type->Name;
    } else {
        record_.ClassName = typeid(*object).name();  // for the message that it has no properties
    }
    if (const auto* viewModel = As<GenericViewModel>()) owner_ = viewModel->weak_from_this().lock();
}

BindingSource::BindingSource(const Engine::ValueType& type, const void* value) {
    if (type.Kind == ValueKind::Reference) {
        *this = BindingSource(static_cast<const Engine::ReferenceType&>(type).Load(value));
    } else if (type.Kind == ValueKind::Pointer) {
        const auto& pointer = static_cast<const Engine::PointerType&>(type);
        if (const Referable* object = pointer.AsReferable(value)) {
            *this = BindingSource(object);
        } else {
            record_ = pointer.Get(value);
        }
        if (!owner_) owner_ = pointer.Share(value);
    }
}

}  // namespace Vornholt::UI

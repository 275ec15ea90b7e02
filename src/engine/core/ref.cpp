/*
 * Makes and frees the shared handles behind references, and resolves a late one on first use by
 * swapping its handle for that of the object found.
 */
#include "engine/core/ref.h"

namespace Engine {

void Detail::Free(Handle* handle) {
    Release(handle->Found);
    delete handle;
}

Detail::Handle* Referable::MakeHandle(const Referable& target) {
    return target.handle_ = new Detail::Handle{const_cast<Referable*>(&target), 1, {}};
}

void AnyRef::Lead(std::unique_ptr<LateTarget> target) { handle_ = new Detail::Handle{nullptr, 1, std::move(target)}; }

void* AnyRef::Load() const {
    // The copy holds a count on the late handle, so that releasing `handle_` below cannot free
    // `late` while it is still read.
    const AnyRef keep = *this;
    Detail::Handle& late = *keep.handle_;
    if (!late.Searched) {
        const LateTarget::Result found = late.Late->Find();
        if (!late.Found && found.Target) Detail::Acquire(late.Found = Referable::HandleOf(*found.Target));
        late.Pointer = found.Pointer;
        late.Searched = true;
    }
    pointer_ = late.Pointer;
    Detail::Release(handle_);
    handle_ = late.Found;
    Detail::Acquire(handle_);
    return handle_ && handle_->Target ? pointer_ : nullptr;
}

}  // namespace Engine

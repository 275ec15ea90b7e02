#include "engine/physics/tick_of_work.h"

namespace Engine {

namespace {

const bool registered = [] {
    Compare<TickOfWork, &TickOfWork::Look, RawTickOfWork, &RawTickOfWork::Look>("500 sight rays");
    Compare<TickOfWork, &TickOfWork::Shoot, RawTickOfWork, &RawTickOfWork::Shoot>("50 sphere sweeps");
    Compare<TickOfWork, &TickOfWork::Drive, RawTickOfWork, &RawTickOfWork::Drive>("70 controller moves");
    return true;
}();

}  // namespace

}  // namespace Engine

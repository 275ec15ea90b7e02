#include "engine/physics/contacts.h"
#include "engine/physics/tick_of_work.h"

namespace Engine {

namespace {

struct TickOfContacts : TickOfWork {
    /// Units drive about, and each of the 20 areas looks who is inside.
    void Report() {
        Drive();
        Contacts::Step();
    }
};

const bool registered = [] {
    Compare<TickOfWork, &TickOfWork::Look, RawTickOfWork, &RawTickOfWork::Look>("500 sight rays");
    Compare<TickOfWork, &TickOfWork::Shoot, RawTickOfWork, &RawTickOfWork::Shoot>("50 sphere sweeps");
    Compare<TickOfWork, &TickOfWork::Drive, RawTickOfWork, &RawTickOfWork::Drive>("70 controller moves");
    return true;
}();
BENCHMARK(Repeat<TickOfContacts, &TickOfContacts::Report>)
    ->Name("70 controller moves and contacts")
    ->Unit(benchmark::kMicrosecond);

}  // namespace

}  // namespace Engine

/*
 * Lifts the soft limit of open descriptors to the hard one, which needs no privilege.
 */
#include "engine/services/descriptor_limit.h"

#include <sys/resource.h>

namespace Engine {

void RaiseDescriptorLimit() {
    rlimit limit{};
    if (getrlimit(RLIMIT_NOFILE, &limit) != 0) return;
    limit.rlim_cur = limit.rlim_max;
    setrlimit(RLIMIT_NOFILE, &limit);
}

}  // namespace Engine

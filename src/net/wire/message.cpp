#include "net/wire/message.h"

#include <cxxabi.h>

namespace Vornholt::Net {

std::string FullName(MessageType type) {
    int status = 0;
    const std::unique_ptr<char, void (*)(void*)> demangled(abi::__cxa_demangle(type->name(), nullptr, nullptr, &status),
                                                           std::free);
    std::string name;
    for (const char* at = status == 0 ? demangled.get() : type->name(); *at; ++at)
        if (*at != ':')
            name += *at;
        else if (at[1] == ':')
            name += '.';
    return name;
}

std::string ShortName(MessageType type) {
    const std::string name = FullName(type);
    return name.substr(name.rfind('.') + 1);
}

}  // namespace Vornholt::Net

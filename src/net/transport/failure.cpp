/*
 * Packs failures into exception pointers and reads them back. What such a pointer holds can only
 * be looked at by rethrowing it, so `KindOf`, `TextOf` and `FullTextOf` all go through `Inspect`,
 * which catches the exception again and passes it to the small function each of them supplies.
 */
#include "net/transport/failure.h"

#include "engine/core/engine_log.h"

namespace Vornholt::Net {

namespace {

/// What `read` makes of the failure's exception, `otherwise` where there is none or an unknown one.
template <class T>
T Inspect(const Failure& failure, T otherwise, T (*read)(const std::exception&)) {
    if (!failure) return otherwise;
    try {
        std::rethrow_exception(failure);
    } catch (const std::exception& exception) {
        return read(exception);
    } catch (...) {
        return otherwise;
    }
}

}  // namespace

Failure MakeFailure(FailureKind kind, const std::string& text, Failure inner) {
    return std::make_exception_ptr(NetworkException(kind, text, std::move(inner)));
}

FailureKind KindOf(const Failure& failure) {
    return Inspect<FailureKind>(failure, FailureKind::Other, [](const std::exception& exception) {
        // The pointer form of the cast yields null for a foreign exception instead of throwing.
        const auto* network = dynamic_cast<const NetworkException*>(&exception);
        return network ? network->Kind : FailureKind::Other;
    });
}

std::string TextOf(const Failure& failure) {
    return Inspect<std::string>(failure, "",
                                [](const std::exception& exception) { return std::string(exception.what()); });
}

std::string FullTextOf(const Failure& failure) {
    return Inspect<std::string>(failure, "", [](const std::exception& exception) {
        std::string text = Engine::Describe(exception);
        const auto* network = dynamic_cast<const NetworkException*>(&exception);
        // Recursive: a failure B that holds A gives B's description, the arrow, then A's.
        return network && network->Inner ? text + " ---> " + FullTextOf(network->Inner) : text;
    });
}

}  // namespace Vornholt::Net

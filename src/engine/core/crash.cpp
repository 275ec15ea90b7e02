#include <backtrace.h>

#include <csignal>
#include <cstdio>
#include <initializer_list>

// Every program prints its stack when it crashes. The sanitizers do so themselves.
#ifndef __SANITIZE_ADDRESS__
namespace Engine {

namespace {

void PrintStack(int signal) {
    std::fprintf(stderr, "Crashed with signal %d in:\n", signal);
    const auto ignoreError = [](void*, const char*, int) {};
    if (backtrace_state* state = backtrace_create_state(nullptr, 0, ignoreError, nullptr))
        backtrace_print(state, 1, stderr);
    std::raise(signal);  // the default action is back, and ends the process
}

[[maybe_unused]] const bool installed = [] {
    static char memory[1 << 18];  // a stack of its own, since the crash may be an overflow of the ordinary one
    const stack_t stack{.ss_sp = memory, .ss_flags = 0, .ss_size = sizeof memory};
    sigaltstack(&stack, nullptr);
    struct sigaction action {};
    action.sa_handler = PrintStack;
    action.sa_flags = static_cast<int>(SA_ONSTACK | SA_RESETHAND);
    for (const int signal : {SIGSEGV, SIGBUS, SIGFPE, SIGILL, SIGABRT}) sigaction(signal, &action, nullptr);
    return true;
}();

}  // namespace

}  // namespace Engine
#endif

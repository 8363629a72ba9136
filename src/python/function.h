// How a C++ operation becomes a Python function: convert the arguments, call, convert the result.
#pragma once

#include <exception>
#include <tuple>

#include "python/arguments.h"
#include "python/results.h"

namespace quirebox::python {

struct Function {
    const char* text;  ///< the docstring, which begins with the signature
    Signature signature;
    Object (*run)(const Signature& signature, const Slots& slots);
};

/// Calls `work` while other Python threads run.
template <class Work>
auto without_lock(Work work) {
    std::optional<decltype(work())> result;
    std::exception_ptr failure;
    PyThreadState* thread = PyEval_SaveThread();
    try {
        result = work();
    } catch (...) {
        failure = std::current_exception();
    }
    // Ends a daemon thread when the interpreter is gone, by unwinding: no destructor may do this.
    PyEval_RestoreThread(thread);
    if (failure) std::rethrow_exception(failure);
    return std::move(*result);
}

template <class Result, class... Arguments>
consteval std::size_t count_parameters(Result (*)(Arguments...)) {
    return sizeof...(Arguments);
}

template <class Result, class... Arguments, std::size_t... I>
Object run(Result (*operation)(Arguments...), const Signature& signature, const Slots& slots,
           std::index_sequence<I...>) {
    // Braces, since they fix the order: the first bad argument is the one that is reported.
    std::tuple<typename Holder<std::remove_cvref_t<Arguments>>::type...> arguments{
        read_argument<typename Holder<std::remove_cvref_t<Arguments>>::type>(signature.parameters[I], slots[I])...};
    [[maybe_unused]] const auto read_last = [](auto& argument, const Parameter& parameter) {
        if constexpr (requires { argument.read_last(parameter.name); }) argument.read_last(parameter.name);
    };
    (read_last(std::get<I>(arguments), signature.parameters[I]), ...);
    // What takes nothing has nothing to work through.
    if constexpr (sizeof...(Arguments) == 0) return to_python(operation());
    // What needs the environment reads it with the lock held, and gives back the rest of its work.
    else if constexpr (std::invocable<Result>) return to_python(without_lock(operation(std::get<I>(arguments)...)));
    else return to_python(without_lock([&] { return operation(std::get<I>(arguments)...); }));
}

template <auto operation>
consteval Function function(const char* text) {
    constexpr auto count = count_parameters(operation);
    const Signature signature(text);
    if (signature.size != count) throw "the signature and the operation differ in their number of parameters";
    return {text, signature, [](const Signature& signature, const Slots& slots) {
                return run(operation, signature, slots, std::make_index_sequence<count>{});
            }};
}

}  // namespace quirebox::python

#pragma once
// The base of exceptions that belong to normal play, for example because the server refuses a request. If such an
// exception ends a task, the log mentions it only if no other task waits: otherwise the waiting task handles it.

#include <stdexcept>

namespace engine {

struct ExpectedFailure : std::runtime_error {
    using std::runtime_error::runtime_error;
};

}  // namespace engine

/*
 * Passes the stored name and the arguments on; needs a non-empty CloudFunction.
 */
#include "online/cloud_function.h"

#include <nlohmann/json.hpp>

namespace game {

engine::Async<engine::Json> CloudFunction::CallAsync(engine::Json arguments) const {
    return functions_->Call(name_, std::move(arguments));
}

}  // namespace game

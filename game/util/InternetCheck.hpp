#pragma once

#include "engine/time/Routine.hpp"

#include <functional>
#include <string>

namespace Tools {

// Requests `url`, which must be unencrypted. Passes true to `callback` if the server answers with status 200 within
// five seconds, otherwise false. Stopping the routine early aborts the request.
engine::Routine CheckInternetConnection(std::function<void(bool)> callback, std::string url = "http://example.com/");

}  // namespace Tools

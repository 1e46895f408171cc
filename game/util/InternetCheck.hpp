#pragma once

#include "engine/time/Routine.hpp"

#include <functional>
#include <string>

namespace Tools {

// Calls back with whether the unencrypted web address answers with 200 within five seconds. Ending the routine early
// breaks the request off.
engine::Routine CheckInternetConnection(std::function<void(bool)> callback, std::string url = "http://example.com/");

}  // namespace Tools

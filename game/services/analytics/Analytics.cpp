#include "game/services/analytics/Analytics.hpp"

#include "engine/base/Registration.hpp"

COMPONENT(Analytics, engine::Behaviour);

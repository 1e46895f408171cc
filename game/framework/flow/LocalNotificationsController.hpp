#pragma once

#include "engine/scene/Behaviour.hpp"

// Notifications of the device. The game sends none; the boot scene holds the component.
class LocalNotificationsControllerBase : public engine::Behaviour {};
class LocalNotificationsController : public LocalNotificationsControllerBase {};

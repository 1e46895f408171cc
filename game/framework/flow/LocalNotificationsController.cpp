/*
 * Registers two notification components that add no behaviour of their own.
 */
#include "game/framework/flow/LocalNotificationsController.hpp"

#include "engine/base/Registration.hpp"

COMPONENT(LocalNotificationsControllerBase, engine::Behaviour);
COMPONENT(LocalNotificationsController, LocalNotificationsControllerBase);

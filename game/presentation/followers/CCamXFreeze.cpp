/*
 * Overwrites x after the camera's body stage; y and z stay as computed.
 */
#include "game/presentation/followers/CCamXFreeze.hpp"

#include "engine/base/Registration.hpp"

COMPONENT(CCamXFreeze, engine::VirtualCameraExtension);

void CCamXFreeze::afterBody(engine::CameraState& state) { state.position.x = m_XPosition; }

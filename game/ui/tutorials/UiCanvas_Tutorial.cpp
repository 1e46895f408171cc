#include "game/ui/tutorials/UiCanvas_Tutorial.hpp"

#include "engine/base/Registration.hpp"

COMPONENT(UiCanvas_Tutorial, GUIPanel);

#pragma once

#include "game/framework/core/ObjectGlobalInfoBase.hpp"

// On every object of the level that pools hand out.
class ObjectGlobalInfo : public ObjectGlobalInfoBase {};

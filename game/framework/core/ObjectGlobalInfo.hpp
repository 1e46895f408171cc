#pragma once

#include "game/framework/core/ObjectGlobalInfoBase.hpp"

// On every object of a level that comes from a pool.
class ObjectGlobalInfo : public ObjectGlobalInfoBase {};

#pragma once

#include "game/persistence/save/UserDataBase.hpp"

// The game's save values. From flag 320 on, the flags are stored ten slots further. Every access to a flag that does
// not exist is logged. Flags from 640 on would overwrite other values, but no flag has such a number.
class UserData : public UserDataBase {
protected:
  std::int32_t flagSlot(std::int32_t word) const override {
    return UserDataBase::flagSlot(word) + (word < 10 ? 0 : 10);
  }
  bool LogFlagError() const override { return true; }
};

#pragma once

#include "game/persistence/save/UserDataBase.hpp"

// The game's save-value store. Its flags skip ten slots, and each flag that doesn't exist is logged. Flags from 640 on
// would fall on other values: none has such a number.
class UserData : public UserDataBase {
protected:
  std::int32_t flagSlot(std::int32_t word) const override {
    return UserDataBase::flagSlot(word) + (word < 10 ? 0 : 10);
  }
  bool LogFlagError() const override { return true; }
};

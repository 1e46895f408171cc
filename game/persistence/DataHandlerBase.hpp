#pragma once

#include "engine/scene/Behaviour.hpp"
#include "game/persistence/UserDataBase.hpp"

#include <memory>

// Owns the save data and decides when it is written.
class DataHandlerBase : public engine::Behaviour {
public:
  static inline engine::Ref<DataHandlerBase> _instance;

  std::unique_ptr<UserDataBase> userDataBase;

  // Writes the save data when anything in it has changed.
  virtual void savePlayerData(bool applicationQuit,
      bool clearRuntimeStats,
      bool saveStats,
      bool asyncSave,
      bool sendToServer,
      bool disconnectNetwork) = 0;
};

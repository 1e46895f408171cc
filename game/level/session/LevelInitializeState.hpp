#pragma once

#include <cstdint>

// Milestones of a level's start-up. They are plain numbers, because others lie between them.
struct LevelInitializeState {
  enum : std::int32_t {
    NotStarted = 0,
    Started = 1,
    InstantiatingCharacter = 20,
    CharacterInstantiated = 30,
    PredefinedBlocksChecked = 500,
    MissionTemplatesLoaded = 1000,
    EnablingCharacter = 9000,  // the run clock goes
    Done = 10000,              // the run is under way
    JobsDone = 10005,
    CleanupStart = 10010,
    CleanupDone = 10020,
  };
};

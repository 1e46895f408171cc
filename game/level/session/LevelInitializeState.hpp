#pragma once

#include <cstdint>

// Milestones of a level's start-up. They are plain numbers, because the start-up also uses numbers between them.
struct LevelInitializeState {
  enum : std::int32_t {
    NotStarted = 0,
    Started = 1,
    InstantiatingCharacter = 20,
    CharacterInstantiated = 30,
    PredefinedBlocksChecked = 500,
    MissionTemplatesLoaded = 1000,
    EnablingCharacter = 9000,  // the run clock starts
    Done = 10000,              // the run has started
    JobsDone = 10005,
    CleanupStart = 10010,
    CleanupDone = 10020,
  };
};

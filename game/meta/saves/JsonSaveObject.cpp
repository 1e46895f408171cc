/*
 * Registers the progress records as config assets and loads a list of them in one go to repair
 * damaged ones. The repair relies on `JsonSaveObject::Load`, which restores or gives up stored
 * text in the preferences.
 */
#include "game/meta/saves/JsonSaveObject.hpp"

#include "engine/base/Registration.hpp"
#include "game/meta/saves/EventsPlayerProgress.hpp"
#include "game/meta/saves/GadgetPlayerProgression.hpp"
#include "game/meta/saves/PlayerCustomization.hpp"
#include "game/meta/saves/RaceRecordsPlayerProgress.hpp"
#include "game/meta/saves/ResourcesPlayerProgress.hpp"
#include "game/meta/saves/RotoTutorialProgress.hpp"
#include "game/meta/saves/SkinsPlayerProgress.hpp"
#include "game/meta/saves/StatsPlayerProgress.hpp"
#include "game/meta/saves/TimedChestPlayerProgress.hpp"
#include "game/meta/saves/TutorialPlayerProgress.hpp"
#include "game/meta/saves/VictoryRoadPlayerProgress.hpp"

namespace PlayerProgress {

ASSET(EventsPlayerProgress, engine::ConfigAsset);
ASSET(GadgetPlayerProgression, engine::ConfigAsset);
ASSET(PlayerCustomization, engine::ConfigAsset);
ASSET(RaceRecordsPlayerProgress, engine::ConfigAsset);
ASSET(ResourcesPlayerProgress, engine::ConfigAsset);
ASSET(RotoTutorialProgress, engine::ConfigAsset);
ASSET(SkinsPlayerProgress, engine::ConfigAsset);
ASSET(StatsPlayerProgress, engine::ConfigAsset);
ASSET(TimedChestPlayerProgress, engine::ConfigAsset);
ASSET(TutorialPlayerProgress, engine::ConfigAsset);
ASSET(VictoryRoadPlayerProgress, engine::ConfigAsset);

// Creates a temporary object of each type, in the order of the arguments, and loads it. The loaded
// values vanish with the object; only the effects of `Load` on the preferences remain.
template <class... Containers> static void loadEach() { (Containers().Load(), ...); }

void recoverDamaged() {
  // Only the types in this list are loaded. Registering a type above does not add it here.
  loadEach<GadgetPlayerProgression,
      PlayerCustomization,
      RaceRecordsPlayerProgress,
      ResourcesPlayerProgress,
      RotoTutorialProgress,
      SkinsPlayerProgress,
      StatsPlayerProgress,
      TimedChestPlayerProgress,
      TutorialPlayerProgress,
      VictoryRoadPlayerProgress>();
}

}  // namespace PlayerProgress

#pragma once

#include "engine/content/Asset.hpp"
#include "game/framework/core/GlobalTypes.hpp"
#include "game/persistence/save/SaveValues.hpp"
#include "game/ui/screens/GUIPANEL.hpp"

#include <cstdint>
#include <string>
#include <vector>

// The steps of the tutorial in the first run, and the tutorials of the menu. The asset is "XFiles/TutorialAsset".
class TutorialAsset : public engine::ConfigAsset {
public:
  struct TutorialState {
    std::int32_t tutorialId = 0;
    std::int32_t stepId = 0;
    bool tutorialEnd = false;
    GLOBALTYPE triggerType{};
    std::int32_t requiredCount = 0;
    FIELDS(tutorialId, stepId, tutorialEnd, triggerType, requiredCount)

    std::int32_t triggerCount = 0;  // not saved
  };
  struct MenuTutorial {
    IntValueFlag tutorialSaveValue{};  // set when the tutorial has been shown
    GUIPANEL neededPanel{};
    // An operation of the screen `neededPanel`, which must call TutorialSystem::OfferTargets.
    std::string methodToFetchTargets;
    std::int32_t otherActivePanelsCount = 0;  // below 0: any number
    bool cutoutOnly = false;
    bool forceFullParent = false;
    FIELDS(tutorialSaveValue, neededPanel, methodToFetchTargets, otherActivePanelsCount, cutoutOnly, forceFullParent)
  };

  std::vector<TutorialState> tutorialStates;
  std::vector<MenuTutorial> menuTutorials;
  FIELDS(tutorialStates, menuTutorials)

  void IncreaseTutorialCount(std::int32_t tutorialId, GLOBALTYPE trigger);
  // The number of completed steps with this trigger.
  std::int32_t TutorialDoneCount(std::int32_t tutorialId, GLOBALTYPE trigger) const;
  // Returns the first completed step with this trigger. If there is none, logs an error and returns an empty step.
  TutorialState FindTutorial(std::int32_t tutorialId, GLOBALTYPE trigger) const;
};

#pragma once

#include "engine/scene/Behaviour.hpp"
#include "game/meta/saves/TutorialPlayerProgress.hpp"
#include "game/ui/events/InputId.hpp"

#include <vector>

namespace engine {
class RectTransform;
}

// The finger and the texts of the menu's lessons. It stands in the menu scene, and takes no touches.
class Teacher : public engine::Behaviour {
public:
  struct TeachingText {
    TutorialType t{};
    engine::Ref<engine::SceneObject> o;
    std::int32_t id = 0;  // which text of that lesson
    // Of the finger, while the text shows.
    bool flipX = false;
    bool flipY = false;
    FIELDS(t, o, id, flipX, flipY)
  };

  static inline engine::Ref<Teacher> Instance;

  // --- whole steps of a lesson

  // Spotlight and finger on a control, its text, and no other event but its own.
  static void PointAt(
      engine::Ref<engine::RectTransform> control, Quennet::Input::ID event, TutorialType type, std::int32_t id = 0);
  // Takes all of that away; also outside the menu.
  static void Dismiss();
  // A step is kept but not seen, while something else comes first.
  static void SetWaiting(bool waiting);
  // Only one event gets through, or none: a dialog that opened now could not be closed.
  static bool IsHoldingInput();

  // --- which lesson is due

  static bool IsUpgradeGadgetTutorialActive();
  // … and the equipped gadget can be upgraded now.
  static bool IsUpgradeGadgetTutorial();
  // The skateboard is owned, and selecting it has still to be taught.
  static bool IsPlaySkateBoardTutorial();

  // --- its parts

  // It follows the target, and begins its gesture anew.
  void ShowFinger(engine::Ref<engine::Transform> target);
  void HideFinger();
  // Exactly the texts of this step.
  void Setup(TutorialType type, std::int32_t id);
  void HideText();

  void onCreate() override;
  void onFrame() override;

  FIELDS(finger, texts)

private:
  engine::Ref<engine::Transform> finger;
  std::vector<TeachingText> texts;
  engine::Ref<engine::Transform> _target;
};

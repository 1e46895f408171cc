#pragma once

#include "engine/scene/Behaviour.hpp"
#include "game/meta/saves/TutorialPlayerProgress.hpp"
#include "game/ui/events/InputId.hpp"

#include <vector>

namespace engine {
class RectTransform;
}

// The finger and the texts that guide the player through the tutorials of the menu. It is part of the menu scene, and
// ignores touches.
class Teacher : public engine::Behaviour {
public:
  struct TeachingText {
    TutorialType t{};
    engine::Ref<engine::SceneObject> o;
    std::int32_t id = 0;  // which text of the tutorial `t` this is
    // Whether the finger is mirrored while this text shows.
    bool flipX = false;
    bool flipY = false;
    FIELDS(t, o, id, flipX, flipY)
  };

  static inline engine::Ref<Teacher> Instance;

  // --- whole steps of a tutorial

  // Points the spotlight and the finger at `control`, shows text `id` of the tutorial `type`, and lets only `event`
  // through.
  static void PointAt(
      engine::Ref<engine::RectTransform> control, Quennet::Input::ID event, TutorialType type, std::int32_t id = 0);
  // Removes spotlight, finger and text, and lets all events through again. Also works outside the menu.
  static void Dismiss();
  // While `waiting` is set, the current step stays active but is not drawn, because something else comes first.
  static void SetWaiting(bool waiting);
  // True while at most one event gets through. A dialog that opened now could not be closed.
  static bool IsHoldingInput();

  // --- which tutorial is due

  static bool IsUpgradeGadgetTutorialActive();
  // True if, in addition, the equipped gadget can be upgraded now.
  static bool IsUpgradeGadgetTutorial();
  // True if the player owns the skateboard and has not learnt yet to select it.
  static bool IsPlaySkateBoardTutorial();

  // --- the finger and the texts

  // The finger follows `target`, and its animation starts from the beginning.
  void ShowFinger(engine::Ref<engine::Transform> target);
  void HideFinger();
  // Shows the texts of this step, and hides all others.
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

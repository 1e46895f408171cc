/*
 * Guides the player through a tutorial step with three parts: the spotlight of InvertMasker, the
 * finger and texts of the scene's Teacher, and the input filter of EventHandlerBase. `PointAt`
 * sets all three and `Dismiss` clears them. The spotlight and the Teacher may be absent, but the
 * event handler must exist. The queries read saved progress to tell which tutorial is due.
 */
#include "game/meta/screens/home/Teacher.hpp"

#include "engine/base/Registration.hpp"
#include "engine/ui/RectTransform.hpp"
#include "game/meta/progress/GadgetProgressModule.hpp"
#include "game/meta/progress/TutorialPlayerProgressModule.hpp"
#include "game/ui/events/EventHandlerBase.hpp"
#include "game/ui/tutorials/InvertMasker.hpp"

#include <algorithm>

COMPONENT(Teacher, engine::Behaviour);

void Teacher::onCreate() {
  Instance = this;
  HideFinger();
  HideText();
}

void Teacher::onFrame() {
  // Runs each frame so that the finger stays on a control that moves.
  if (_target) finger->setPosition(_target->position());
}

// --- whole steps of a tutorial

void Teacher::PointAt(
    engine::Ref<engine::RectTransform> control, Quennet::Input::ID event, TutorialType type, std::int32_t id) {
  if (InvertMasker::Instance) InvertMasker::Instance->SetTarget(control);
  if (Instance) {
    Instance->ShowFinger(control);
    Instance->Setup(type, id);
  }
  // Stands outside the checks above, so input is restricted even where there is no Teacher to draw
  // the step.
  EventHandlerBase::_instance->SetOnlyAllowInputId(event);
}

void Teacher::Dismiss() {
  if (InvertMasker::Instance) InvertMasker::Instance->ClearTarget();
  if (Instance) {
    Instance->HideFinger();
    Instance->HideText();
  }
  EventHandlerBase::_instance->ClearOnlyAllowInputId();
}

void Teacher::SetWaiting(bool waiting) {
  // Switches off the drawn objects but leaves the input filter alone, so `IsHoldingInput` still
  // returns true while waiting.
  if (InvertMasker::Instance) InvertMasker::Instance->object().setActive(!waiting);
  if (Instance) Instance->object().setActive(!waiting);
}

bool Teacher::IsHoldingInput() { return EventHandlerBase::_instance->onlyAllowInputId != Quennet::Input::ID::None; }

// --- which tutorial is due

bool Teacher::IsUpgradeGadgetTutorialActive() {
  return TutorialPlayerProgressModule::Instance()->IsActive(TutorialType::UpgradeGadget);
}

bool Teacher::IsUpgradeGadgetTutorial() {
  return IsUpgradeGadgetTutorialActive() && PlayerGadgetHelper::IsCanUpgradeEquipped();
}

bool Teacher::IsPlaySkateBoardTutorial() {
  return GadgetProgressModule::instance()->gadgetProgressions->value.GetIsOwn(GadgetConfigValue::SKATEBOARD_ID) &&
         TutorialPlayerProgressModule::Instance()->GetState(TutorialType::SelectSkateboard) != TutorialState::Completed;
}

// --- the finger and the texts

void Teacher::ShowFinger(engine::Ref<engine::Transform> target) {
  // The finger's animation restarts whenever its object is activated.
  HideFinger();
  // Must come after `HideFinger`, which clears `_target`.
  _target = target;
  finger->object().setActive(true);
  // Places the finger at once, so that it does not appear at its old position until the next
  // frame.
  onFrame();
}

void Teacher::HideFinger() {
  _target = {};
  finger->object().setActive(false);
}

void Teacher::Setup(TutorialType type, std::int32_t id) {
  const auto belongs = [=](const TeachingText& text) { return text.t == type && text.id == id; };
  // An object shows if at least one entry that uses it belongs to the step. Say ids 0 and 1 share
  // an object: for id 0 it must stay on, but judging each entry by itself would let the entry for
  // id 1 switch it off again.
  for (const TeachingText& text : texts) {
    // Several steps may share one text.
    text.o->setActive(
        std::ranges::any_of(texts, [&](const TeachingText& step) { return step.o == text.o && belongs(step); }));
    // If no entry matches, the finger keeps the mirroring of the previous step.
    if (belongs(text)) finger->setLocalScale({text.flipX ? -1.0f : 1.0f, text.flipY ? -1.0f : 1.0f, 1});
  }
}

void Teacher::HideText() {
  for (const TeachingText& text : texts) text.o->setActive(false);
}

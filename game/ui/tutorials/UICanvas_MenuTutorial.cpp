/*
 * Shows copies of menu buttons above a dark layer and turns a press on a copy into the event of
 * its original. For each target, init calls copyTarget, which stores the original's event in
 * targetInputIDs and gives the copy its index in that list instead. TutorialClicked uses the index
 * to find the event again, marks the tutorial as shown and sends the event. Meanwhile onFrame
 * closes the screen if the number of open panels is limited and no longer fits.
 */
#include "game/ui/tutorials/UICanvas_MenuTutorial.hpp"

#include "engine/base/Registration.hpp"
#include "engine/ui/Image.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/persistence/save/DataHandler.hpp"
#include "game/ui/events/EventHandlerBase.hpp"
#include "game/ui/events/InputListener.hpp"
#include "game/ui/screens/GUIPanels.hpp"
#include "game/util/Tools.hpp"

COMPONENT(UICanvas_MenuTutorial, GUIPanel);
OPERATION(UICanvas_MenuTutorial, TutorialClicked);

namespace {

template <class T> bool hasEnabled(const engine::Transform& place) {
  const engine::Ref<T> component = place.getComponent<T>();
  return component && component->enabled();
}

// The hand becomes a child of `layer`. As a child of a button that is a mask, parts of it would be hidden.
engine::Routine addPointingHand(engine::Ref<engine::Transform> holder, engine::Ref<engine::Transform> layer) {
  const AsyncLoadPtr load = ResLoad::LoadBundleAssetAsync<engine::Transform>(
      "Templates/Menu/Tutorial/Tutorial_Hand_Click-Here", ResLoad::TemplateExtension);
  holder->object().setActive(true);
  co_await loaded(load);
  // The screen may have been closed while the hand was loading, so the holder is checked again
  // after the wait. If the load failed, the tutorial simply has no hand.
  if (holder && load->transform())
    engine::instantiate(&load->transform()->object(), holder)->transform().setParent(layer, true);
}

}  // namespace

void UICanvas_MenuTutorial::init(const PanelArgs& args, const LinkedLoads&) {
  const auto targets = panelArg<TutorialSystem::Targets>(args, 1);
  // The count must match GetArgs. Empty targets are refused here because targets[0] is read below.
  if (args.size() != 5 || targets.empty()) {
    Log::WriteError("Invalid arguments for MenuTutorial canvas");
    return Close();
  }
  tutorialSaveValue = panelArg<IntValueFlag>(args, 0);
  const auto others = panelArg<std::int32_t>(args, 2);
  // This screen counts as open as well: 1 other panel gives 2 allowed ones. Every negative number
  // becomes -1, which turns off the check in onFrame.
  allowedPanelsOpen = others < 0 ? -1 : others + 1;
  cutoutOnly = panelArg<bool>(args, 3);
  forceFullParent = panelArg<bool>(args, 4);

  for (std::size_t i = 0; i < targets[0].size(); ++i) {
    // The list of hand anchors may be missing or shorter than the list of buttons. With three
    // buttons and one anchor, only the first button gets a hand.
    if (copyTarget(targets[0][i], targets.size() > 1 && i < targets[1].size() ? targets[1][i] : nullptr)) continue;
    Log::WriteError("Target for menu tutorial did not met the requirements. Closing tutorial.");
    // One bad target ends the whole tutorial. The flag is not set, so the tutorial can be started
    // again later.
    return Close();
  }
}

// Returns false if the target cannot be pressed.
bool UICanvas_MenuTutorial::copyTarget(
    engine::Ref<engine::Transform> target, engine::Ref<engine::Transform> handAnchor) {
  // The listener is required because its event is replaced below, and the image or hit area
  // because cutOut builds the hole from one of them.
  if (!target || !hasEnabled<InputListener>(*target) ||
      (!hasEnabled<engine::Image>(*target) && !hasEnabled<engine::HitArea>(*target)))
    return false;

  // The holder takes over the anchors, position and size of the target's parent, so that the copy,
  // with its unchanged local values, lies over the original.
  if (const auto parent = target->parent() ? target->parent()->getComponent<engine::RectTransform>() : nullptr)
    takePlaceOf(*parent);
  engine::SceneObject& copy = *engine::instantiate(&target->object(), parentForTutorialElements);
  // The anchor must be a direct child of the button. The copy has its children in the same order,
  // so the index finds the counterpart: an anchor at index 2 gives child 2 of the copy.
  if (handAnchor && handAnchor->parent() == target)
    startRoutine(addPointingHand(copy.transform().child(handAnchor->siblingIndex()), parentForTutorialElements));
  if (cutoutOnly) cutOut(copy);

  InputListener& listener = *copy.getComponent<InputListener>();
  // Taken before the push, so it equals the position of the new entry: "0" for the first target.
  // The original arguments must be saved before SetArgs replaces them.
  const std::string index = std::to_string(targetInputIDs.size());
  targetInputIDs.push_back({listener.arg2, listener.arg1});
  listener.SetArgs(index, Quennet::Input::ID::Button_MenuTutorial_Clicked);
  return true;
}

void UICanvas_MenuTutorial::takePlaceOf(const engine::RectTransform& parent) {
  engine::RectTransform& holder = *parentForTutorialElements;
  holder.setAnchorMin(forceFullParent ? engine::Vector2(0, 0) : parent.anchorMin());
  holder.setAnchorMax(forceFullParent ? engine::Vector2(1, 1) : parent.anchorMax());
  holder.setAnchoredPosition(parent.anchoredPosition());
  holder.setSizeDelta(parent.sizeDelta());
}

void UICanvas_MenuTutorial::cutOut(engine::SceneObject& copy) {
  // The mask takes its shape from an image. A button with only a hit area therefore gets a sliced
  // image, with an alpha of 1/255 so that it is practically invisible.
  if (!copy.getComponent<engine::Image>()) {
    engine::destroyNow(copy.getComponent<engine::HitArea>());
    engine::Image& shape = *copy.addComponent<engine::Image>();
    shape.setColor({1, 1, 1, 1 / 255.0f});
    shape.setSprite(cutoutSprite);
    shape.setMode(engine::Image::Mode::Sliced);
  }
  copy.addComponent<engine::Mask>();
  engine::RectTransform& darkening = *DarkeningImage->rectTransform();
  // As a child of the masked copy, the dark layer can be limited by OutsideMask to the area around
  // the button.
  darkening.setParent(&copy.transform(), false);
  darkening.setSize({5000, 5000});  // covers the whole screen, wherever the button is
  darkening.object().addComponent<engine::OutsideMask>();
  // Otherwise a tap on the dark area would press the button, which is its parent.
  DarkeningImage->setRaycastTarget(false);
}

void UICanvas_MenuTutorial::onFrame() {
  const std::int32_t open = GUIPanels::instance->activePanelCount();
  // The number of panels may change while this screen closes, so a closing screen is skipped and
  // does not log a mismatch.
  if (isClosing() || allowedPanelsOpen < 0 || open == allowedPanelsOpen) return;
  Log::WriteError("Mismatch between active panel count and allowed panels count for tutorial: " +
                  engine::nameOf(tutorialSaveValue) + ". Closing tutorial. Active panels count: " +
                  std::to_string(open) + ". Allowed count: " + std::to_string(allowedPanelsOpen));
  Close();
}

void UICanvas_MenuTutorial::TutorialClicked(const std::string& arg) {
  // Closes first, so that a bad argument cannot leave the player stuck behind the dark layer.
  Close();
  const std::optional<std::int32_t> index = Tools::parseInt(arg);
  if (!index) return Log::WriteError("Int.TryParse failed on TutorialClicked. Arg: " + arg);
  if (*index < 0 || *index >= std::ssize(targetInputIDs))
    return Log::WriteError("Invalid targetInputIndex: " + std::to_string(*index));
  // Set before the event is sent, so that TryShowMenuTutorial turns the same tutorial away if the
  // event leads to it again.
  DataHandler::instance->userData->setIntFlag(tutorialSaveValue, true);
  const TargetInput& input = targetInputIDs[static_cast<std::size_t>(*index)];
  EventHandlerBase::_instance->DefaultBehaviour(input.id, input.arg, &object());
}

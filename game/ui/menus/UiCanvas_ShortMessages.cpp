/*
 * Shows messages in a fixed set of labels, taking the next label for each message so that several
 * can be visible at once. Each label has its own fade routine at the same index in `routines`.
 */
#include "game/ui/menus/UiCanvas_ShortMessages.hpp"

#include "engine/base/Registration.hpp"
#include "engine/time/Routine.hpp"
#include "engine/time/Time.hpp"
#include "engine/ui/Label.hpp"

COMPONENT(UiCanvas_ShortMessages, engine::Behaviour);

void UiCanvas_ShortMessages::onCreate() {
  instance = this;
  for (const auto label : texts) label->object().setActive(false);
  routines.resize(texts.size());
}

void UiCanvas_ShortMessages::Show(std::string_view text) {
  if (!instance || instance->texts.empty()) return;
  // With three labels the order is 1, 2, 0, 1.
  const std::size_t next = ++instance->i % instance->texts.size();
  const engine::Ref<engine::Label> label = instance->texts[next];
  label->setText(text);
  label->transform().setAsLastSibling();
  // If the label still fades out an older message, that routine would go on lowering the alpha and
  // then hide the new text.
  instance->routines[next].kill();
  instance->routines[next] = instance->startRoutine(instance->fade(label));
}

engine::Routine UiCanvas_ShortMessages::fade(engine::Ref<engine::Label> label) {
  label->setAlpha(1);
  label->object().setActive(true);
  co_await engine::seconds(sustainInSeconds);
  // With a decay of 0.5 s, alpha is 0.5 after 0.25 s. A decay of 0 skips the loop, and so the
  // division.
  for (float passed = 0; passed < decayInSeconds; passed += engine::Time::frameTime()) {
    label->setAlpha(1 - passed / decayInSeconds);
    co_await engine::nextFrame;
  }
  label->object().setActive(false);
}

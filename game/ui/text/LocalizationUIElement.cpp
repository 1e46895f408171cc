/*
 * Connects the label of an object to a text id. refresh asks Loc for the text and remembers the
 * language it used, so an unforced call costs little while the language stays the same. The other
 * methods pass values to and from the label, and do without one: getters return a default, setters
 * do nothing.
 */
#include "game/ui/text/LocalizationUIElement.hpp"

#include "engine/base/Registration.hpp"
#include "engine/scene/Scenes.hpp"
#include "engine/ui/Label.hpp"
#include "game/ui/text/Loc.hpp"
#include "game/ui/text/TextIds.hpp"
#include "game/util/Tools.hpp"

using engine::Label;

COMPONENT(LocalizationUIElement, engine::Behaviour);

void LocalizationUIElement::refresh(bool force) {
  if (!Loc::instance || (!force && Loc::instance->loadedLang() == currentLang)) return;
  // Stored even if there is no id or label, so that later unforced calls return early.
  currentLang = Loc::instance->loadedLang();
  if (id == Loc::ID::loc_none) return;
  if (const auto label = getComponent<Label>()) label->setText(Loc::getString(id));
}

void LocalizationUIElement::refreshAll() {
  // Forced, because texts from the server can change while the language does not.
  for (const auto& element : engine::Scenes::findAll<LocalizationUIElement>()) element->refresh(true);
}

std::string LocalizationUIElement::text() const {
  const auto label = getComponent<Label>();
  return label ? label->text() : std::string();
}

void LocalizationUIElement::SetText(std::string_view text) {
  // Text set here lasts until the next refresh that finds an id.
  if (const auto label = getComponent<Label>())
    label->setText(isANumber ? Tools::AddNumberSpacing(text) : std::string(text));
}

float LocalizationUIElement::fontSize() const {
  const auto label = getComponent<Label>();
  return label ? label->size() : 0;
}

void LocalizationUIElement::setFontSize(float size) {
  if (const auto label = getComponent<Label>()) label->setSize(size);
}

engine::Alignment LocalizationUIElement::alignment() const {
  const auto label = getComponent<Label>();
  return label ? label->alignment() : engine::Alignment::Left;
}

void LocalizationUIElement::setAlignment(engine::Alignment alignment) {
  if (const auto label = getComponent<Label>()) label->setAlignment(alignment);
}

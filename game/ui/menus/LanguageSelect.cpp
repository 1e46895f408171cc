/*
 * Builds one button per language and passes a choice on to the settings. Buttons carry an index
 * from 0 while Loc counts loaded languages from 1, so each crossing between the two adds or
 * subtracts 1.
 */
#include "game/ui/menus/LanguageSelect.hpp"

#include "engine/base/Registration.hpp"
#include "engine/ui/Image.hpp"
#include "engine/ui/Label.hpp"
#include "game/framework/config/SettingsBase.hpp"
#include "game/framework/core/Log.hpp"
#include "game/ui/events/InputListener.hpp"
#include "game/ui/text/Loc.hpp"
#include "game/util/Tools.hpp"

COMPONENT(LanguageSelect, engine::Behaviour);

void LanguageSelect::onCreate() {
  if (!Loc::instance) return;
  for (std::int32_t language = 0; language < Loc::instance->languageCount(); ++language) {
    const auto button = engine::instantiate(SelectButtonTempalte, SelectButtonsHolder);
    // The third button carries "2", which `LanguageSelected` turns into language 3.
    button->getComponent<InputListener>()->SetArg1(std::to_string(language));
    button->transform().child(0)->getComponent<engine::Label>()->setText(
        Loc::instance->getLanguageNativeName(language + 1));
    button->setActive(true);
  }
  SetSelection();
}

void LanguageSelect::SetSelection() {
  // Relies on child i of the holder being the button of language i.
  const int selected = Loc::instance->loadedLang() - 1;
  for (int i = 0; i < SelectButtonsHolder->childCount(); ++i)
    SelectButtonsHolder->child(i)->getComponent<engine::Image>()->setSprite(
        i == selected ? SelectedImage : UnselectedImage);
}

void LanguageSelect::LanguageSelected(std::string arg) {
  const auto language = Tools::parseInt(arg);
  if (!language) {
    Log::WriteError("int.TryParse failed. Arg: " + arg);
    return;
  }
  // Choosing the loaded language again changes no setting, but the marks are still refreshed.
  if (*language + 1 != Loc::instance->loadedLang()) SettingsBase::_instance->langIndexChanged(*language + 1);
  SetSelection();
}

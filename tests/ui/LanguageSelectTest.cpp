/*
 * Shows that a choice in LanguageSelect takes effect at once: the list marks the new language, an
 * existing label is translated and the device setting is stored. The list is activated only after
 * its holder, template and sprite are set, and its buttons are then read back as text.
 */
#include "game/ui/menus/LanguageSelect.hpp"

#include "engine/ui/Image.hpp"
#include "engine/ui/Label.hpp"
#include "game/framework/config/SettingsBase.hpp"
#include "game/persistence/database/Database.hpp"
#include "game/ui/events/InputListener.hpp"
#include "game/ui/text/Loc.hpp"
#include "game/ui/text/LocalizationUIElement.hpp"
#include "game/ui/text/TextIds.hpp"
#include "tests/support/GameWorld.hpp"

#include <gtest/gtest.h>

TEST(LanguageSelect, ChangesTheLanguageAtOnce) {
  GameWorld world;
  ASSERT_TRUE(world.reachMenu());
  const auto label = engine::SceneObject::create("Settings")->addComponent<engine::Label>();
  label->object().addComponent<LocalizationUIElement>()->id = Loc::ID::txt_settings;

  const auto button = engine::SceneObject::create("Button");
  button->setActive(false);
  button->addComponent<engine::Image>();
  button->addComponent<InputListener>();
  engine::SceneObject::create("Name", &button->transform())->addComponent<engine::Label>();
  const auto object = engine::SceneObject::create("List");
  object->setActive(false);
  const auto list = object->addComponent<LanguageSelect>();
  list->SelectButtonsHolder = &engine::SceneObject::create("Buttons")->transform();
  list->SelectButtonTempalte = button;
  list->SelectedImage = engine::createAsset<engine::Sprite>();
  object->setActive(true);

  // Writes a button as its argument, its label and a star if its image has a sprite, so "0English*
  // " is button 0, selected. The label must be on the button's first child.
  const auto shown = [&] {
    std::string text;
    for (engine::Transform* child : list->SelectButtonsHolder->children()) {
      const bool selected = static_cast<bool>(child->getComponent<engine::Image>()->sprite());
      text += child->getComponent<InputListener>()->arg1 + child->child(0)->getComponent<engine::Label>()->text() +
              (selected ? "* " : " ");
    }
    return text;
  };
  EXPECT_EQ(shown(), "0English* 1Deutsch ");
  list->LanguageSelected("1");
  EXPECT_EQ(shown(), "0English 1Deutsch* ");
  EXPECT_EQ(label->text(), "Einstellungen");
  // The setting holds the English name, while the button shows the native one.
  EXPECT_EQ(SettingsBase::_instance->GetSettingDevice(Quennet::Database::KeyValueDevice::Lang), "German");

  list->LanguageSelected("Latin");
  EXPECT_TRUE(world.logged("int.TryParse failed. Arg: Latin"));
}

#include "engine/base/Registration.hpp"
#include "engine/ui/Controls.hpp"
#include "game/meta/screens/hero/DisplayNameField.hpp"
#include "game/ui/events/EventHandlerBase.hpp"
#include "game/ui/screens/GUIPanelBase.hpp"

// Asks for the player's name before a race. The race starts when this screen closes.
class UiCanvas_PlayerNameSetter : public GUIPanel {
public:
  void init(const PanelArgs&, const LinkedLoads&) override { editDisplayNameIn(*displayNameInputField); }
  void closing() override {
    EventHandlerBase::_instance->DefaultBehaviour(Quennet::Input::ID::Button_Menu_Multiplayer);
  }

  FIELDS(displayNameInputField)

private:
  engine::Ref<engine::InputField> displayNameInputField;
};

COMPONENT(UiCanvas_PlayerNameSetter, GUIPanel);

#include "game/ui/menus/UIController.hpp"

#include "engine/base/Registration.hpp"
#include "engine/ui/Label.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/flow/Main.hpp"
#include "game/framework/flow/RuntimeStatistics.hpp"
#include "game/meta/progress/PlayerProgressModule.hpp"
#include "game/ui/events/EventHandlerBase.hpp"
#include "game/util/Tools.hpp"
#include "game/util/scene/SceneTools.hpp"

#include <algorithm>

COMPONENT(UIController, engine::Behaviour);

namespace {

const PlayerProgress::ResourcesValue& saved() { return PlayerProgressModule::instance()->resources->value; }

// "1,234"
void show(engine::Ref<engine::Label> label, std::int32_t amount) {
  if (!label) return;
  std::string text = Tools::AddNumberSpacing(std::to_string(amount));
  std::ranges::replace(text, ' ', ',');
  label->setText(text);
}

}  // namespace

void UIController::onCreate() {
  if (instance) Log::WriteError("multiple instances of MenuController");
  instance = this;
  engine::keepAcrossScenes(&object());
  for (const auto canvas : {UIResourceCanvas, pauseUiCanvas})
    if (canvas) Tools::HandleSafeAreaForPanel(canvas, true);
  PauseButton->setActive(false);
  HideResources();
}

void UIController::SetGameplayItemsVisibility(bool visible) {
  PauseButton->setActive(visible);
  if (!visible) EventHandlerBase::_instance->BlockFrameEvents();
}

void UIController::SetResourcesActive(bool enable) {
  for (const auto counter : {likeCounter, coinCounter, gemCounter})
    if (counter) counter->setActive(enable);
}

void UIController::UpdateLikesText(std::int32_t offset) { show(likeText, saved().Likes() + offset); }
void UIController::UpdateCoinsText() { show(coinText, saved().coins()); }
void UIController::UpdateGemText() { show(gemText, saved().gems()); }
void UIController::UpdateEverything() { UpdateCoinsText(); }

void UIController::UpdateUI(UIUpdateType updateType, GUIPANEL panel, std::string_view) {
  if (updateType == UIUpdateType::GUIPanelActivation && panel != GUIPANEL::None) GUIPanelUpdate(panel);
}

void UIController::GUIPanelUpdate(GUIPANEL panel) {
  switch (panel) {
    case GUIPANEL::UiCanvas_Guides:
    case GUIPANEL::UiCanvas_MultiplayerLobby:
    case GUIPANEL::UiCanvas_GadgetSelect:
    case GUIPANEL::UiCanvas_VictoryRoad:
    case GUIPANEL::UiCanvas_Matchmaking:
      HideResources();
      SetGameplayItemsVisibility(false);
      break;
    case GUIPANEL::UiCanvas_Home:
      ShowResources();
      UpdateCoinsText();
      SetGameplayItemsVisibility(false);
      break;
    case GUIPANEL::UiCanvas_GamePlay:
      SetResourcesActive(Main::instance->RuntimeStatisticsValues->PlayMode() != PLAYMODE::multiplayer);
      SetGameplayItemsVisibility(true);
      break;
    default: break;  // they leave the bar as it is
  }
}

/*
 * Keeps the counters and the pause button in line with the open screen and the saved progress. A
 * screen change arrives through UpdateUI, which passes it to GUIPanelUpdate to choose what is
 * visible. The text methods read the saved amounts anew on each call and keep no copy, so they
 * must be called again after a change. The likes are special, because a caller can hold back a
 * part of them while they are still flying.
 */
#include "game/ui/menus/UIController.hpp"

#include "engine/base/Registration.hpp"
#include "engine/time/Time.hpp"
#include "engine/ui/Label.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/flow/Main.hpp"
#include "game/framework/flow/RuntimeStatistics.hpp"
#include "game/meta/progress/EventsGameModule.hpp"
#include "game/meta/progress/PlayerProgressModule.hpp"
#include "game/net/session/NetworkPacketHandler.hpp"
#include "game/ui/events/EventHandlerBase.hpp"
#include "game/ui/widgets/FadingGroup.hpp"
#include "game/util/scene/SceneTools.hpp"
#include "game/util/text/NumberText.hpp"

COMPONENT(UIController, engine::Behaviour);

namespace {

const PlayerProgress::ResourcesValue& saved() { return PlayerProgressModule::instance()->resources->value; }

void show(engine::Ref<engine::Label> label, std::int32_t amount) {
  if (label) label->setText(NumberText::grouped(amount));
}

}  // namespace

void UIController::onCreate() {
  if (instance) Log::WriteError("multiple instances of MenuController");
  instance = this;
  engine::keepAcrossScenes(&object());
  for (const auto canvas : {UIResourceCanvas, pauseUiCanvas})
    if (canvas) Tools::HandleSafeAreaForPanel(canvas, true);
}

void UIController::onStart() {
  if (ConnectedToServerText) ConnectedToServerText->object().setActive(false);
}

void UIController::SetGameplayItemsVisibility(bool visible) {
  PauseButton->SetVisible(visible);
  // Hiding the button also blocks frame events. Showing it does not lift that block here.
  if (!visible) EventHandlerBase::_instance->BlockFrameEvents();
}

void UIController::SetResourcesActive(bool enable) {
  for (const auto counter : {likeCounter, coinCounter, ticketCounter, gemCounter})
    if (counter) counter->SetVisible(enable);
}

// With 120 likes saved and 30 still flying, an offset of -30 shows 90.
void UIController::UpdateLikesText(std::int32_t offset) { show(likeText, saved().Likes() + offset); }
void UIController::UpdateCoinsText() { show(coinText, saved().coins()); }
void UIController::UpdateGemText() { show(gemText, saved().gems()); }

void UIController::UpdateTicketText() {
  if (ticketText) ticketText->setText(EventsGameModule::Instance()->TicketText());
}

// Likes are left out. The home screen writes them with its own offset, and a plain refresh from
// here would show the flying ones too early.
void UIController::UpdateEverything() {
  UpdateCoinsText();
  UpdateTicketText();
}

void UIController::PulseLike() {
  // Likes can arrive faster than a pulse ends. The old tween is stopped and the scale set anew,
  // from 1.5 down to 1 by default, so that pulses neither compete nor add up.
  pulse.cancel();
  LikeTransform->setLocalScale(engine::Vector3::one * startSize);
  pulse = engine::scaleTo(LikeTransform, engine::Vector3::one, duration, {.ease = TweenType, .overshoot = overshoot});
}

void UIController::SetExtraText(std::string_view text, float displayTime) {
  TimeUpdateConnectedToServerText = static_cast<float>(engine::Time::now()) + displayTime;
  if (!ConnectedToServerText) return;
  // A packet handler that does not exist yet counts as no connection.
  const bool connected = NetworkPacketHandler::instance && NetworkPacketHandler::instance->canSendPackets();
  ConnectedToServerText->setText((connected ? "Connected to server\n" : "No server connection\n") + std::string(text));
  ConnectedToServerText->object().setActive(true);
}

void UIController::UpdateUI(UIUpdateType updateType, GUIPANEL panel, std::string_view) {
  // Other kinds of update, and an activation without a panel, leave the bar as it is.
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
      UpdateEverything();
      SetGameplayItemsVisibility(false);
      break;
    case GUIPANEL::UiCanvas_GamePlay:
      // A multiplayer race hides the counters, while the pause button is shown in both cases.
      SetResourcesActive(Main::instance->RuntimeStatisticsValues->PlayMode() != PLAYMODE::multiplayer);
      SetGameplayItemsVisibility(true);
      break;
    default: break;  // the other screens do not change the bar
  }
}

#pragma once

#include "game/ui/screens/GUIPanelBase.hpp"

#include <cstdint>

namespace engine {
class Label;
}

// Counts runners while a race loads. Races use UiCanvas_Matchmaking; the level tells this one only when it is open.
class UiCanvas_MultiplayerLobby : public GUIPanel {
public:
  ENUM_IN_CLASS(
      LoadingStatus, std::int32_t, NotStarted, Started, PlayersLoaded, SiteLoaded, BlocksLoaded, SpeedUpStarted, Done)

  static PanelArgs GetArgs(std::int32_t opponentCount) { return {opponentCount}; }

  // Each step forward brings some more runners; one that is no step forward is ignored.
  void UpdateLoadingStatus(LoadingStatus newStatus);
  void RunnersLoading(std::int32_t total) { runnersTotalCount = total; }
  void StartAnimateClosing();
  bool LobbyFadeOutAnimationFinished() const { return animationFinished; }

  void init(const PanelArgs& args, const LinkedLoads& linkedLoads) override;
  void show() override;
  void closing() override;
  void onFrame() override;

  FIELDS(RunnersLoadedText, RunnersText)

private:
  void addSomeRunners();
  void showCount();
  engine::Routine animateClosing();

  engine::Ref<engine::Label> RunnersLoadedText, RunnersText;

  // Opponents.
  std::int32_t runnersTotalCount = 0;
  std::int32_t runnersLoaded = 0;
  std::int32_t loaded = 0;  // shown; follows by one a frame
  LoadingStatus loadingStatus{};
  bool closingAnimationBegan = false;
  bool animationFinished = false;
};

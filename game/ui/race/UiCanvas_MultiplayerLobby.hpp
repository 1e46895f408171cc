#pragma once

#include "game/ui/screens/GUIPanelBase.hpp"

#include <cstdint>

namespace engine {
class Label;
}

// Counts runners while a race loads. The game uses UiCanvas_Matchmaking instead; the level updates this screen only if
// it is open.
class UiCanvas_MultiplayerLobby : public GUIPanel {
public:
  ENUM_IN_CLASS(
      LoadingStatus, std::int32_t, NotStarted, Started, PlayersLoaded, SiteLoaded, BlocksLoaded, SpeedUpStarted, Done)

  static PanelArgs GetArgs(std::int32_t opponentCount) { return {opponentCount}; }

  // Each later status adds some runners. A status that is not later than the present one is ignored.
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

  // The following counts are without the player.
  std::int32_t runnersTotalCount = 0;
  std::int32_t runnersLoaded = 0;
  std::int32_t loaded = 0;  // the number on the screen; rises by one per frame
  LoadingStatus loadingStatus{};
  bool closingAnimationBegan = false;
  bool animationFinished = false;
};

#pragma once

#include "engine/time/Routine.hpp"
#include "game/ui/screens/GUIPanelBase.hpp"

#include <deque>
#include <optional>
#include <string>
#include <vector>

namespace Quennet::Base {

// The screen manager: opens, stacks and closes all screens. It stands on an object that outlives the scenes.
class GUIPanelsBase : public engine::Behaviour {
public:
  static inline engine::Ref<GUIPanelsBase> _instance;

  engine::Ref<engine::Transform> RuntimeUI;  // every screen and background becomes its child

  // Opens a screen some frames later; requests are served in their order. The result is the screen's id, or 0 for a
  // bad request.
  std::int32_t ShowGuiPanelAsync(GUIPANEL panel,
      PanelArgs args = {},
      engine::Ref<engine::Transform> linkedItem = {},
      LinkedLoads linkedLoads = {});
  // Opens it at once; none without a template, and then nothing else closes either.
  engine::Ref<GUIPanelBase> ShowGUIPanel(GUIPANEL panel, PanelArgs args = {});
  // The linked item is also the only argument.
  engine::Ref<GUIPanelBase> ShowGUIPanel(GUIPANEL panel, engine::Ref<engine::Transform> linkedItem);
  // Reads its template in the background, so that opening it at once costs no long frame. Held until the next call.
  void Preload(GUIPANEL panel);

  // The topmost one with this id or of this kind.
  void CloseGUIPanel(std::int32_t id, bool closeImmediate = false, bool destroyBackground = false);
  void CloseGUIPanel(GUIPANEL panel, bool closeImmediate = false, bool destroyBackground = false);
  // Makes room for a screen: closes all others or, when it is a dialog, only covers them and returns its template.
  // Without an asking screen all close that let themselves be closed.
  engine::Ref<engine::SceneObject> CloseAllGUIPanels(GUIPANEL panelAskingForClose, bool closeImmediate);

  // Lets all screens but those of one kind take presses or not, and shows or hides them if wanted.
  void SetGraphicsRaycaster(bool enable, GUIPANEL ignorePanel, bool changeVisibility);
  void SetRaycastEnabledForTopPanel(bool enable, bool alsoChangeVisibility);

  void UpdatelGUIPanelData(GUIPANEL panel, GUIPANELUPDATEACTION action);
  void UpdateAllGUIPanelsData(GUIPANELUPDATEACTION action);

  bool isPanelActive(GUIPANEL panel) const { return static_cast<bool>(GetInstance(panel)); }
  bool isPanelActive(std::int32_t id) const { return static_cast<bool>(GetInstance(id)); }
  // Also while it loads or waits for its turn.
  bool isPanelActiveOrLoading(GUIPANEL panel) const;
  bool isPanelActiveOrLoading(std::int32_t id) const;
  // The topmost open one, or none.
  engine::Ref<GUIPanelBase> GetInstance(GUIPANEL panel) const;
  engine::Ref<GUIPanelBase> GetInstance(std::int32_t id) const;
  // By its very class.
  template <class Screen> engine::Ref<Screen> GetInstance(std::optional<std::int32_t> id = std::nullopt) const {
    return engine::Ref<Screen>(static_cast<Screen*>(findByClass(engine::classInfo<Screen>(), id)));
  }
  engine::Ref<GUIPanelBase> GetLatestPanel() const;
  std::int32_t activePanelCount() const { return static_cast<std::int32_t>(panelsList.size()); }
  std::int32_t loadingPanelsCount() const;
  // "UiCanvas_Home, UiCanvas_Popup(loading), UiCanvas_Shop(queued)"
  std::string ActivePanelsDebug() const;

  void ResizeToSafeArea(engine::Ref<GUIPanelBase> screen, bool onlyMaxY);

  GUIPANEL ongoingPanelLoad = GUIPANEL::None;
  std::int32_t ongoingPanelLoadId = 0;
  GUIPANEL previousPanel = GUIPANEL::None;  // the last that was opened

  // For the screens: one that has closed goes …
  virtual void DestroyPanel(engine::Ref<GUIPanelBase> screen);
  // … and one that is gone, however that came, is no longer open.
  void forget(const GUIPanelBase& screen);

  void onCreate() override;

  FIELDS(RuntimeUI)

protected:
  // What the game adds when a screen has been loaded …
  virtual void LoadAndShowPanelAsync_HandlePanelInteraction(GUIPanelBase& screenTemplate, PanelInteraction interaction);
  // … made: the screen waits for the routine …
  virtual engine::RoutineHandle LoadAndShowPanelAsync_InstanceCreated(GUIPanelBase&) { return {}; }
  virtual void InstantiateElementTemplate_Instantiated(GUIPanelBase&) {}
  // … shown …
  virtual void PanelInstantiated_PanelShown(GUIPanelBase&) {}
  // … closed, or covered.
  virtual void ClosePanelImpl_HandlePanelInteraction(GUIPanelBase&) {}
  virtual void CloseAllGUIPanels_HandlePanelInteraction(GUIPanelBase&) {}

  std::vector<engine::Ref<GUIPanelBase>> panelsList;  // top last

private:
  struct QueuedPanel {
    GUIPANEL panel{};
    PanelArgs args;
    engine::Ref<engine::Transform> linkedItem;
    LinkedLoads linkedLoads;
    std::int32_t id = 0;
  };

  engine::Routine CheckQueuedPanels();
  engine::Routine LoadAndShowPanelAsync(QueuedPanel request);
  engine::Ref<GUIPanelBase> openNow(GUIPANEL panel, PanelArgs args, engine::Ref<engine::Transform> linkedItem);
  engine::Ref<GUIPanelBase> InstantiateElementTemplate(
      GUIPanelBase& screenTemplate, engine::Ref<engine::Transform> linkedItem);
  void PanelInstantiated(
      GUIPANEL panel, GUIPanelBase& screen, const PanelArgs& args, const LinkedLoads& linkedLoads, std::int32_t id);
  void makeRoomFor(GUIPanelBase& screenTemplate, bool closeImmediate);
  void close(engine::Ref<GUIPanelBase> screen, bool closeImmediate, bool destroyBackground);
  void ClosePanelImpl(engine::Ref<GUIPanelBase> screen, bool closeImmediate, bool destroyBackground);
  void closeAll(bool closeImmediate);
  static void setTakesInput(GUIPanelBase& screen, bool enable, bool changeVisibility);
  GUIPanelBase* findByClass(const engine::ClassInfo& type, std::optional<std::int32_t> id) const;

  std::deque<QueuedPanel> panelsToLoadQueue;
  std::shared_ptr<AsyncLoad> preloaded;
  std::int32_t panelInstanceIdCounter = 0;
};

}  // namespace Quennet::Base

using Quennet::Base::GUIPanelsBase;

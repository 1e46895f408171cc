#pragma once

#include "engine/time/Routine.hpp"
#include "game/ui/screens/GUIPanelBase.hpp"

#include <deque>
#include <optional>
#include <string>
#include <vector>

namespace Quennet::Base {

// Opens, stacks and closes all screens. Its object is kept when scenes change.
class GUIPanelsBase : public engine::Behaviour {
public:
  static inline engine::Ref<GUIPanelsBase> _instance;

  engine::Ref<engine::Transform> RuntimeUI;  // parent of all screens and backgrounds

  // Loads a screen in the background and opens it some frames later. Requests are handled in their order. Returns the
  // id of the screen, or 0 for an invalid request.
  std::int32_t ShowGuiPanelAsync(GUIPANEL panel,
      PanelArgs args = {},
      engine::Ref<engine::Transform> linkedItem = {},
      LinkedLoads linkedLoads = {});
  // Opens a screen at once. Without a template, returns null and closes no other screen.
  engine::Ref<GUIPanelBase> ShowGUIPanel(GUIPANEL panel, PanelArgs args = {});
  // `linkedItem` is also the only argument of the screen.
  engine::Ref<GUIPanelBase> ShowGUIPanel(GUIPANEL panel, engine::Ref<engine::Transform> linkedItem);
  // Loads the template in the background, so that ShowGUIPanel does not delay a frame later. It stays loaded until the
  // next call.
  void Preload(GUIPANEL panel);

  // Close the topmost screen with this id or type.
  void CloseGUIPanel(std::int32_t id, bool closeImmediate = false, bool destroyBackground = false);
  void CloseGUIPanel(GUIPANEL panel, bool closeImmediate = false, bool destroyBackground = false);
  // Prepares the opening of a screen: closes all others or, if it is a dialog, only disables them and returns its
  // template. With `None`, closes all screens whose CloseAction allows that.
  engine::Ref<engine::SceneObject> CloseAllGUIPanels(GUIPANEL panelAskingForClose, bool closeImmediate);

  // Enables or disables input for all screens except `ignorePanel`. `changeVisibility` also shows or hides them.
  void SetGraphicsRaycaster(bool enable, GUIPANEL ignorePanel, bool changeVisibility);
  void SetRaycastEnabledForTopPanel(bool enable, bool alsoChangeVisibility);

  void UpdatelGUIPanelData(GUIPANEL panel, GUIPANELUPDATEACTION action);
  void UpdateAllGUIPanelsData(GUIPANELUPDATEACTION action);

  bool isPanelActive(GUIPANEL panel) const { return static_cast<bool>(GetInstance(panel)); }
  bool isPanelActive(std::int32_t id) const { return static_cast<bool>(GetInstance(id)); }
  // Also true while the screen is loading, or waiting to be loaded.
  bool isPanelActiveOrLoading(GUIPANEL panel) const;
  bool isPanelActiveOrLoading(std::int32_t id) const;
  // Return the topmost open screen with this type or id, or null.
  engine::Ref<GUIPanelBase> GetInstance(GUIPANEL panel) const;
  engine::Ref<GUIPanelBase> GetInstance(std::int32_t id) const;
  // Returns the topmost open screen of exactly this class, or null.
  template <class Screen> engine::Ref<Screen> GetInstance(std::optional<std::int32_t> id = std::nullopt) const {
    return engine::Ref<Screen>(static_cast<Screen*>(findByClass(engine::classInfo<Screen>(), id)));
  }
  engine::Ref<GUIPanelBase> GetLatestPanel() const;
  std::int32_t activePanelCount() const { return static_cast<std::int32_t>(panelsList.size()); }
  std::int32_t loadingPanelsCount() const;
  // For example "UiCanvas_Home, UiCanvas_Popup(loading), UiCanvas_Shop(queued)".
  std::string ActivePanelsDebug() const;

  void ResizeToSafeArea(engine::Ref<GUIPanelBase> screen, bool onlyMaxY);

  GUIPANEL ongoingPanelLoad = GUIPANEL::None;
  std::int32_t ongoingPanelLoadId = 0;
  GUIPANEL previousPanel = GUIPANEL::None;  // the screen that was opened last

  // Called when a screen has closed: destroys it.
  virtual void DestroyPanel(engine::Ref<GUIPanelBase> screen);
  // Called when a screen is destroyed for any reason: removes it from the list of open screens.
  void forget(const GUIPanelBase& screen);

  void onCreate() override;

  FIELDS(RuntimeUI)

protected:
  // Called when the template of a screen has been loaded.
  virtual void LoadAndShowPanelAsync_HandlePanelInteraction(GUIPanelBase& screenTemplate, PanelInteraction interaction);
  // The next two are called when a screen has been instantiated. The screen waits for the returned routine.
  virtual engine::RoutineHandle LoadAndShowPanelAsync_InstanceCreated(GUIPanelBase&) { return {}; }
  virtual void InstantiateElementTemplate_Instantiated(GUIPanelBase&) {}
  // Called when a screen has been shown.
  virtual void PanelInstantiated_PanelShown(GUIPanelBase&) {}
  // The next two are called when a screen has closed, and when a dialog covers the other screens.
  virtual void ClosePanelImpl_HandlePanelInteraction(GUIPanelBase&) {}
  virtual void CloseAllGUIPanels_HandlePanelInteraction(GUIPanelBase&) {}

  std::vector<engine::Ref<GUIPanelBase>> panelsList;  // the topmost screen is the last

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

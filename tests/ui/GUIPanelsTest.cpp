/*
 * Drives GUIPanels through opening, covering, closing and resizing screens, using a small set of
 * JSON templates packed for the run. The fixture builds the objects that GUIPanels leans on, feeds
 * the load queue from that pack and steps the frames by hand. The templates of the screens carry a
 * NotingScreen, which adds what happens to it to one static string that tests drain and compare.
 * Errors are gathered as well, and TearDown fails on leftovers, so a test that provokes one must
 * take it.
 */
#include "game/ui/screens/GUIPanels.hpp"

#include "engine/base/Registration.hpp"
#include "engine/time/Scheduler.hpp"
#include "engine/ui/Canvas.hpp"
#include "engine/ui/Layout.hpp"
#include "engine/ui/Screen.hpp"
#include "game/framework/config/GeneralConfigsAsset.hpp"
#include "game/framework/config/SettingsBase.hpp"
#include "game/framework/flow/MainBase.hpp"
#include "game/framework/resources/ResLoadBase.hpp"
#include "game/ui/events/EventHandlerBase.hpp"
#include "game/ui/screens/UIPanelAnimatorHelper.hpp"
#include "tests/support/TestContent.hpp"
#include "tests/support/TestErrors.hpp"
#include "tests/support/TestWorld.hpp"

#include <gtest/gtest.h>

namespace {

// Notes what happens to it.
class NotingScreen : public GUIPanel {
public:
  // Static, so it outlasts the panel and can still tell of its destruction. It outlasts a test
  // too: drain it with take() before the steps whose events are compared.
  static inline std::string events;
  static std::string take() { return std::exchange(events, {}); }
  // Runs inside closing(), so a test can call back into GUIPanels in the middle of a close. Clear
  // it afterwards, since a lambda that captures the fixture would outlive it.
  static inline std::function<void(GUIPANEL)> onClosing;

  // The argument is appended without a space, so " first" is noted as "opened first". "broken"
  // throws before anything is noted.
  void init(const PanelArgs& args, const LinkedLoads&) override {
    if (panelArg<std::string>(args, 0) == "broken") throw std::runtime_error("no content");
    note("opened" + panelArg<std::string>(args, 0));
  }
  void closing() override {
    note("closing");
    if (onClosing) onClosing(panelType);
  }
  void destroyed() override { note("gone"); }

private:
  // Skips the nine characters of "UiCanvas_", so UiCanvas_Home is noted as "Home".
  void note(const std::string& event) { events += engine::nameOf(panelType).substr(9) + " " + event + "; "; }
};
COMPONENT(NotingScreen, GUIPanel);

class TestSettings : public SettingsBase {
protected:
  void saveDataLoaded_checkUserData(bool, bool) override {}
};
COMPONENT(TestSettings, SettingsBase);

// fields goes inside the NotingScreen object and gets its comma here; more follows that object's
// closing brace and must bring its own leading comma.
std::string screen(const std::string& fields, const std::string& more = "") {
  return R"({"name": "Screen", "components": [{"type": "RectTransform"}, {"type": "Canvas"},
      {"type": "GraphicRaycaster"}, {"type": "NotingScreen")" +
         (fields.empty() ? "" : ", " + fields) + "}" + more + "]}";
}

const std::string folder = "templates/menu/menu_panels/uicanvas_";
// UiCanvas_Guides has no entry, which is what makes its load fail below. The settings screen has
// the closing animation: CloseTrigger leads to Close, whose clip lasts 0.25 seconds, and then to
// Closed, which carries the state callback.
const TestContent::Files files = {
    {folder + "home.template", screen("")},
    {folder + "shop.template", screen("")},
    {folder + "gameplay.template", screen(R"("CloseAction": "DontClose")")},
    {folder + "quitmenu.template", screen(R"("dialogPanel": true)")},
    {folder + "popup.template", screen(R"("dialogPanel": true, "panelInteraction": "HideOthersWhileVisible")")},
    {folder + "settings.template",
        screen(R"("disableInputsWhenOpened": true)",
            R"(, {"type": "Animator", "controller": "close.controller", "updateMode": 1},
                {"type": "UIPanelAnimatorHelper", "animator": ".", "closeAnimations": [1]})")},
    {folder + "events.template", screen(R"("panelBackground": "UIBackground_Default")")},
    {folder + "skins.template", screen(R"("panelBackground": "UIBackground_Default", "dialogPanel": true)")},
    {"templates/menu/menu_backgrounds/uibackground_default.template", R"({"name": "Background"})"},
    {"close.clip", R"({"length": 0.25})"},
    {"close.controller", R"({
        "parameters": [["PanelAnimation", "Int"], ["CloseAnimation", "Int"], ["CloseTrigger"]],
        "layers": [{
          "states": [["Open"], ["Close", "close.clip"], ["Closed", null, 1, false, "", ["UiPanelAnimatorStateCallback"]]],
          "transitions": [["", "Close", [["CloseTrigger"]]], ["Close", "Closed", [], 1]]}]})"},
};

struct GUIPanelsTest : testing::Test {
  TestErrors errors;
  TestContent content;
  TestWorld world;
  AsyncLoadQueue resources{"bundleresources"};
  engine::Ref<GUIPanels> panels;

  void SetUp() override {
    const auto main = engine::SceneObject::create("Main");
    main->addComponent<MainBase>();
    main->addComponent<EventHandlerBase>();
    main->addComponent<ResLoadBase>()->GeneralConfigs = engine::createAsset<GeneralConfigsAsset>();
    // Expected again as inputPressDelay once a screen with disableInputsWhenOpened is shown.
    ResLoadBase::_instance->GeneralConfigs->uiSettings.MinimumPanelDisplayTime = 0.5f;
    resources.myBundle = engine::Archive::open(content.pack("resources", files));
    // A plain pointer to a fixture member, so TearDown has to clear it before the queue is
    // destroyed.
    ResLoadBase::asyncLoadQueue = &resources;

    const auto settings = engine::SceneObject::create("Settings");
    // Inactive until both assets are assigned, so that nothing run on activation finds them unset.
    settings->setActive(false);
    const auto assets = engine::createAsset<GeneralAssetsSettings>();
    assets->BundleResourcesPaths = {""};
    settings->addComponent<TestSettings>()->featuresAssetBase = engine::createAsset<FeatureOnOffAssetBase>();
    settings->getComponent<SettingsBase>()->generalAssetsSettings = assets;
    settings->setActive(true);

    const auto manager = engine::SceneObject::create("Screens");
    panels = manager->addComponent<GUIPanels>();
    panels->RuntimeUI = &manager->transform();
    frames(1);
  }
  void TearDown() override {
    EXPECT_EQ(errors.take(), "");
    ResLoadBase::asyncLoadQueue = nullptr;
  }

  void frames(int count) {
    for (int i = 0; i < count; ++i) {
      world.frames();
      ResLoadBase::_instance->EndOfFrameStep();
    }
  }
  // Until all that was asked for is open.
  void settle() {
    // The limit of 100 ends the wait if a load never finishes. The extra frame runs even when
    // nothing was loading.
    for (int i = 0; i < 100 && panels->loadingPanelsCount() > 0; ++i) frames(1);
    frames(1);
  }
  // A covered screen may be inactive or merely have its raycaster off, so both are checked. The
  // panel must have an instance, as it is dereferenced directly.
  bool takesInput(GUIPANEL panel) {
    const auto screen = panels->GetInstance(panel);
    return screen->object().activeInHierarchy() && screen->myGraphicRaycaster->enabled();
  }
};

}  // namespace

TEST_F(GUIPanelsTest, OpenInTheOrderOfTheRequests) {
  // Accepted requests are numbered from 1, and the number becomes the panel's id. Home loads while
  // QuitMenu waits its turn.
  EXPECT_EQ(panels->ShowGuiPanelAsync(GUIPANEL::UiCanvas_Home, {std::string(" first")}), 1);
  EXPECT_EQ(panels->ShowGuiPanelAsync(GUIPANEL::UiCanvas_QuitMenu), 2);
  EXPECT_EQ(EventHandlerBase::_instance->eventHandledThisFrame, 255);
  EXPECT_EQ(panels->ActivePanelsDebug(), "UiCanvas_Home(loading), UiCanvas_QuitMenu(queued)");
  EXPECT_TRUE(panels->isPanelActiveOrLoading(GUIPANEL::UiCanvas_QuitMenu));
  // A change of scenes empties this one.
  frames(1);
  // The requests must survive the loss of the scheduled work: both panels still open, in order.
  engine::Scheduler::shared().killAll();
  settle();
  EXPECT_EQ(NotingScreen::take(), "Home opened first; QuitMenu opened; ");
  EXPECT_EQ(panels->ActivePanelsDebug(), "UiCanvas_Home, UiCanvas_QuitMenu");
  EXPECT_EQ(panels->GetInstance<NotingScreen>()->id, 2);
  EXPECT_FALSE(panels->GetInstance<NotingScreen>(3));

  // Neither value names a panel, so both give 0 and an error.
  EXPECT_EQ(panels->ShowGuiPanelAsync(GUIPANEL::None), 0);
  EXPECT_EQ(panels->ShowGuiPanelAsync(GUIPANEL::COUNT), 0);
  EXPECT_EQ(errors.take(),
      "ShowGuiPanelAsync invalid panel 0 None\nShowGuiPanelAsync invalid panel " +
          std::to_string(engine::toInt(GUIPANEL::COUNT)) + " COUNT\n");
}

// Home loses its input under either dialog, but only Popup, with HideOthersWhileVisible,
// deactivates it as well. Both ways of opening must agree.
TEST_F(GUIPanelsTest, DialogsCoverTheOthers) {
  struct Case {
    GUIPANEL dialog;
    bool hides;
  };
  panels->ShowGUIPanel(GUIPANEL::UiCanvas_Home);
  for (const auto& [dialog, hides] : {Case{GUIPANEL::UiCanvas_QuitMenu, false}, Case{GUIPANEL::UiCanvas_Popup, true}})
    for (const bool async : {false, true}) {
      async ? void(panels->ShowGuiPanelAsync(dialog)) : void(panels->ShowGUIPanel(dialog));
      settle();
      EXPECT_FALSE(takesInput(GUIPANEL::UiCanvas_Home));
      EXPECT_EQ(panels->GetInstance(GUIPANEL::UiCanvas_Home)->object().activeSelf(), !hides);
      EXPECT_TRUE(takesInput(dialog));
      panels->CloseGUIPanel(dialog);
      // Checked without a frame in between: closing the dialog gives Home its input back at once.
      EXPECT_TRUE(takesInput(GUIPANEL::UiCanvas_Home));
    }
}

TEST_F(GUIPanelsTest, FullScreensReplaceTheOthers) {
  // DontClose keeps this one open under both full screens that follow.
  panels->ShowGUIPanel(GUIPANEL::UiCanvas_GamePlay);
  panels->ShowGUIPanel(GUIPANEL::UiCanvas_Home);
  panels->ShowGUIPanel(GUIPANEL::UiCanvas_QuitMenu);
  NotingScreen::take();

  // While they close, one closes another and opens a third.
  NotingScreen::onClosing = [&](GUIPANEL panel) {
    if (panel != GUIPANEL::UiCanvas_QuitMenu) return;
    panels->CloseGUIPanel(GUIPANEL::UiCanvas_Home);
    panels->ShowGUIPanel(GUIPANEL::UiCanvas_Popup);
  };
  // QuitMenu is closed first, and its hook closes Home and opens Popup before that close has
  // returned. Home must not be closed a second time, and Popup, opened during the sweep, must
  // stay.
  panels->ShowGUIPanel(GUIPANEL::UiCanvas_Shop);
  NotingScreen::onClosing = {};
  EXPECT_EQ(NotingScreen::take(), "QuitMenu closing; Home closing; Popup opened; Shop opened; ");
  EXPECT_EQ(panels->ActivePanelsDebug(), "UiCanvas_GamePlay, UiCanvas_Popup, UiCanvas_Shop");
  // Destruction waits for the next frame. Home, whose close was nested in QuitMenu's, goes first.
  frames(1);
  EXPECT_EQ(NotingScreen::take(), "Home gone; QuitMenu gone; ");
}

TEST_F(GUIPanelsTest, MissingTemplatesCloseNothing) {
  panels->ShowGUIPanel(GUIPANEL::UiCanvas_Home);
  // Home must keep its input, so a failed load may not close or cover what is open.
  EXPECT_FALSE(panels->ShowGUIPanel(GUIPANEL::UiCanvas_Guides));
  EXPECT_NE(errors.take().find("Panel load failed 5 UiCanvas_Guides"), std::string::npos);
  EXPECT_TRUE(takesInput(GUIPANEL::UiCanvas_Home));

  // The failed request must not block the queue: QuitMenu behind it still opens.
  panels->ShowGuiPanelAsync(GUIPANEL::UiCanvas_Guides);
  panels->ShowGuiPanelAsync(GUIPANEL::UiCanvas_QuitMenu);
  settle();
  EXPECT_NE(errors.take().find("Panel load failed 5 UiCanvas_Guides"), std::string::npos);
  EXPECT_EQ(panels->ActivePanelsDebug(), "UiCanvas_Home, UiCanvas_QuitMenu");
}

TEST_F(GUIPanelsTest, ScreensCloseWithTheirAnimation) {
  panels->ShowGUIPanel(GUIPANEL::UiCanvas_Settings);
  EXPECT_FLOAT_EQ(EventHandlerBase::_instance->inputPressDelay, 0.5f);
  frames(2);
  const auto settings = panels->GetLatestPanel();
  settings->Close();
  NotingScreen::take();
  // A closing screen stops counting as active at once, though its object lives until the animation
  // ends.
  EXPECT_EQ(panels->activePanelCount(), 0);
  frames(2);
  // The reference turns false once the object is destroyed, so it shows when the animation has
  // ended.
  ASSERT_TRUE(settings);
  EXPECT_TRUE(settings->isClosing());
  frames(3);
  EXPECT_FALSE(settings);
  EXPECT_EQ(NotingScreen::take(), "Settings gone; ");

  panels->ShowGUIPanel(GUIPANEL::UiCanvas_Settings);
  frames(2);
  // With true as the second argument the screen is gone after one frame, where the animated close
  // above took more than two.
  panels->CloseAllGUIPanels(GUIPANEL::None, true);
  frames(1);
  EXPECT_EQ(NotingScreen::take(), "Settings opened; Settings closing; Settings gone; ");

  panels->ShowGUIPanel(GUIPANEL::UiCanvas_Settings);
  frames(2);
  // Popup deactivates Settings, whose close then finishes within a frame instead of waiting for
  // the animation.
  panels->ShowGUIPanel(GUIPANEL::UiCanvas_Popup);
  panels->CloseGUIPanel(GUIPANEL::UiCanvas_Settings);
  frames(1);
  EXPECT_EQ(NotingScreen::take(), "Settings opened; Popup opened; Settings closing; Settings gone; ") << "while hidden";
}

TEST_F(GUIPanelsTest, BrokenScreensStayOpen) {
  panels->ShowGUIPanel(GUIPANEL::UiCanvas_Home, {std::string("broken")});
  // The exception from init is logged and the panel stays active. Only the start is compared, as a
  // stack trace follows.
  EXPECT_TRUE(errors.take().starts_with("GUIPanels error no content\nStackTrace: "));
  EXPECT_TRUE(panels->isPanelActive(GUIPANEL::UiCanvas_Home));
}

TEST_F(GUIPanelsTest, ScreensShareABackground) {
  const auto background = [&] { return panels->RuntimeUI->find("Background"); };
  panels->ShowGuiPanelAsync(GUIPANEL::UiCanvas_Events);
  settle();
  const auto first = background();
  ASSERT_TRUE(first);
  // Skins is a dialog, so Events stays open and two screens use one background. Closing Skins must
  // leave the very same object; closing Events, its last user, removes it.
  panels->ShowGuiPanelAsync(GUIPANEL::UiCanvas_Skins);
  settle();
  panels->CloseGUIPanel(GUIPANEL::UiCanvas_Skins);
  frames(1);
  EXPECT_EQ(background(), first);
  panels->CloseGUIPanel(GUIPANEL::UiCanvas_Events);
  frames(1);
  EXPECT_FALSE(background());
}

TEST_F(GUIPanelsTest, ContentFitsTheScreen) {
  struct Case {
    int width, height;
    engine::Vector2 content;
  };
  // As wide as a narrow screen, as high as a wide one.
  const Case cases[] = {{1080, 1920, {1080, 2160}}, {563, 1000, {500, 1000}}, {900, 1000, {500, 1000}}};
  const auto screen = panels->ShowGUIPanel(GUIPANEL::UiCanvas_Home);
  const auto content = engine::SceneObject::create("Content", &screen->transform());
  content->addComponent<engine::AspectRatioFitter>()->setAspectRatio(0.5f);
  const auto area = content->getComponent<engine::RectTransform>();
  const auto picture = engine::SceneObject::create("Picture", area);
  screen->ResizableContent = area;
  screen->ScaleWithScreenSizeChange = {&picture->transform()};
  for (const auto& [width, height, size] : cases) {
    engine::Screen::setResolution(width, height, false);
    frames(2);
    // Back to full stretch, so that a case does not start from the anchors left by the one before.
    area->setAnchorMin({0, 0});
    area->setAnchorMax({1, 1});
    panels->ResizeToSafeArea(screen, false);
    EXPECT_EQ(area->size(), size) << width;
    EXPECT_EQ(picture->transform().localScale(), engine::Vector3::one);
  }
}

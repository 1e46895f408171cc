#pragma once

#include "engine/base/Enum.hpp"
#include "engine/content/TextAsset.hpp"
#include "engine/scene/Behaviour.hpp"
#include "engine/scene/Scenes.hpp"

#include <array>
#include <cstdint>

namespace engine {
class Slider;
}

// Runs the start of the game, from the first frame until the menu is open, and shows a progress bar and a logo. Its
// object and the canvas with the bar are kept when the boot scene ends, and destroyed at the end of the start.
class LoadingBase : public engine::Behaviour {
public:
  // The phases of the start, in their order. Each name tells what has been completed.
  ENUM_IN_CLASS(LoadProgress,
      std::int32_t,
      Start,
      LoadDatabase1,
      LoadDatabase2,
      UserDataLoaded,
      TranslationsLoaded,
      AgeGateDone,
      AnalyticsStarted,
      ConnectedToServer,
      AssetBundlesLoaded,
      InitSceneLoadDone,
      InitSceneActivated,
      MainMenuActivated,
      Done)

  // Null when the start is over.
  static inline engine::Ref<LoadingBase> _instance;

  LoadProgress CurrentProgress = LoadProgress::Start;
  bool saveChanged = false;  // the save data was changed during the start
  engine::Ref<engine::Transform> MyMainCamera;

  virtual void DestroyLoadingCanvas();
  // The estimated time of a phase in milliseconds, and its part of the bar, from 0 to 1. Both are 0 for a value that is
  // not a phase.
  std::int32_t GetEstimateLoadTime(LoadProgress phase) { return loadInfo(phase).estimatedMillis; }
  float GetProgressIncrement(LoadProgress phase) { return loadInfo(phase).weight; }
  // True while more than two fingers touch the screen, which is a signal of developers.
  static bool CheckDebugWindowOnlyMode();

  FIELDS(LoadingSlider, logos, LicenseFileAndroid, LicenseFileiOS, printLoadTimes)

protected:
  struct LoadProgressInfo {
    std::int32_t estimatedMillis = 0;
    std::int32_t actualMillis = 0;
    float weight = 0;  // part of the bar, from 0 to 1
  };

  void _Awake();
  void _Start();
  void _Update();

  LoadProgressInfo& loadInfo(LoadProgress progress);
  // Must set only `estimatedMillis`.
  virtual void SetLoadInfoValues();
  virtual bool ForcedOnline() { return false; }  // if true, the start waits for the server
  virtual bool InitSceneAllDone() { return true; }
  virtual engine::RoutineHandle LoadingDone();
  virtual engine::Routine LoadUserSaveFromDatabase();
  virtual engine::Routine ApplySettingsFromDatabase();
  // Called before and after the operating system asks the player about tracking. This platform does not ask.
  virtual void OnPreAttPopup() {}
  virtual void OnAfterAttPopup() {}
  virtual void OnAttStatusSet() {}

  engine::Ref<engine::Transform> logos;  // has the ClipPlayer of the logo
  bool logoAnimationOngoing = false;

private:
  engine::Routine InitLoad();
  engine::Routine LoadTranslations();
  engine::Routine connect();
  engine::Routine logo_show();
  static bool startFirstRun();
  void LoadDone(LoadProgress progress);
  void UpdateLoadInfos();
  void PrintActualLoadTimes();
  void writeLicenseNotice();

  engine::Ref<engine::Slider> LoadingSlider;  // the parent of its parent must be the canvas
  engine::Asset<engine::TextAsset> LicenseFileAndroid;
  engine::Asset<engine::TextAsset> LicenseFileiOS;
  bool printLoadTimes = false;

  std::array<LoadProgressInfo, 12> loadInfos;
  float SliderValue = 0;             // position of the bar at the end of the last phase
  float currentProgressElapsed = 0;  // seconds since the end of the last phase
};

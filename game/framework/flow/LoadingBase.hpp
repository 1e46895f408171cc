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

// Leads through the start, from the first frame until the menu stands, while a bar and a logo are shown. Its object and
// the canvas with the bar outlive the boot scene and go when the start is over.
class LoadingBase : public engine::Behaviour {
public:
  // What is done, in this order.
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

  // None once the start is over.
  static inline engine::Ref<LoadingBase> _instance;

  LoadProgress CurrentProgress = LoadProgress::Start;
  bool saveChanged = false;  // the save data was changed during the start
  engine::Ref<engine::Transform> MyMainCamera;

  virtual void DestroyLoadingCanvas();
  // Milliseconds, and the share of the bar; 0 for what is no phase.
  std::int32_t GetEstimateLoadTime(LoadProgress phase) { return loadInfo(phase).estimatedMillis; }
  float GetProgressIncrement(LoadProgress phase) { return loadInfo(phase).weight; }
  // A developer's sign: more than two fingers are down.
  static bool CheckDebugWindowOnlyMode();

  FIELDS(LoadingSlider, logos, LicenseFileAndroid, LicenseFileiOS, printLoadTimes)

protected:
  struct LoadProgressInfo {
    std::int32_t estimatedMillis = 0;
    std::int32_t actualMillis = 0;
    float weight = 0;  // share of the bar
  };

  void _Awake();
  void _Start();
  void _Update();

  LoadProgressInfo& loadInfo(LoadProgress progress);
  // Only sets estimatedMillis.
  virtual void SetLoadInfoValues();
  virtual bool ForcedOnline() { return false; }  // the start waits for the server
  virtual bool InitSceneAllDone() { return true; }
  virtual engine::RoutineHandle LoadingDone();
  virtual engine::Routine LoadUserSaveFromDatabase();
  virtual engine::Routine ApplySettingsFromDatabase();
  // Around the system's question whether it may track; this platform asks none.
  virtual void OnPreAttPopup() {}
  virtual void OnAfterAttPopup() {}
  virtual void OnAttStatusSet() {}

  engine::Ref<engine::Transform> logos;  // with the player of their clip
  bool logoAnimationOngoing = false;

private:
  engine::Routine InitLoad();
  engine::Routine LoadTranslations();
  engine::Routine connect();
  engine::Routine logo_show();
  void LoadDone(LoadProgress progress);
  void UpdateLoadInfos();
  void PrintActualLoadTimes();
  void writeLicenseNotice();

  engine::Ref<engine::Slider> LoadingSlider;  // two levels below its canvas
  engine::Asset<engine::TextAsset> LicenseFileAndroid;
  engine::Asset<engine::TextAsset> LicenseFileiOS;
  bool printLoadTimes = false;

  std::array<LoadProgressInfo, 12> loadInfos;
  float SliderValue = 0;             // where the bar stood when the last phase was over
  float currentProgressElapsed = 0;  // seconds since then
};

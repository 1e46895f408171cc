#pragma once

#include "engine/base/Math.hpp"
#include "engine/content/Asset.hpp"
#include "engine/scene/Behaviour.hpp"

#include <memory>
#include <string>
#include <vector>

class AsyncLoad;
class MeshCombiner;
namespace engine {
class Dropdown;
class Label;
class Material;
class Slider;
class Toggle;
}  // namespace engine

// The developers' scene that shows models one beside the other, in a world that can be bent. It is on the camera.
class ModelPreviewSceneController : public engine::Behaviour {
public:
  static inline engine::Ref<ModelPreviewSceneController> Instance;

  struct TemplateInfo {
    std::string Path;  // without extension
    std::string Name;
    std::string ModifiedDate;  // sorts as a text
    std::string ExtraText;
    engine::Vector3 Position;                    // when only its list is shown
    float BoundsLeft = 0, BoundsRight = 0;       // from its origin; the left one negative
    std::int32_t CountTris = 0, CountVerts = 0;  // 0: they are counted
    FIELDS(Path, Name, ModifiedDate, ExtraText, Position, BoundsLeft, BoundsRight, CountTris, CountVerts)
  };
  struct ListInfo {
    std::string Name;
    std::vector<TemplateInfo> ListTemplates;
    FIELDS(Name, ListTemplates)
  };

  // From the menu into the scene, and back.
  static void Open();
  void Close();

  // --- what is shown; the models come over the next frames

  // In one row, the newest first.
  void SelectEverything();
  // -1: what the dropdown says.
  void SelectList(int index);
  // To the model with this index.
  void SliderValueChanged(float value);
  void ButtonLeft();
  void ButtonRight();
  // Models, their labels, the sphere and the button of the options.
  void ShowModels(bool show);

  // --- the view

  // Along the view, unless the camera would leave the room.
  void Zoom(float value);
  // Pans against a displacement in the world.
  void MoveCamera(const engine::Vector3& movedWorld);
  void ResetRotation();
  void ButtonClicked_Options();
  void OptionsChanged();

  // Makes it a block and merges its meshes, as the level would; once.
  void CombineAsBlock(engine::SceneObject& root);

  void onCreate() override { Instance = this; }
  void onStart() override;
  void onFrame() override;

  // clang-format off
  FIELDS(ListInfos, listDropdown, modelSlider, nameLabel, detailsLabel, fpsLabel, rotationSphere, optionsPanel,
         optionsButton, curvatureStrengthSlider, verticalCurvatureSlider, viewPointSlider, curvatureSpeedSlider,
         curveLengthSlider, autoRotationSlider, terrainToggle, Terrain, Terrain2, coinMaterial, meshCombiner,
         ZoomSensitivity, CurveStartMin, CurveStartMax, CurveStartSpeedH, CurveStartSpeedV,
         CurveHorizontalStrengthMult, MaxHorizontalStrength, CurveStrength, maxLoadsPerFrame)
  // clang-format on

private:
  // One of the selection.
  struct Model {
    const TemplateInfo* info = nullptr;
    engine::Vector3 InstantiatePos;
    std::shared_ptr<AsyncLoad> load;
    engine::Ref<engine::Transform> Instance;
  };

  void listenToControls();
  void select(std::vector<Model> models);
  void loadModels();
  void InstantiateTemplate(Model& model);
  void updateLabels();
  void turnModel();
  void bendWorld() const;
  void animateCoin();
  void countFrame();

  std::vector<ListInfo> ListInfos;
  engine::Ref<engine::Dropdown> listDropdown;
  engine::Ref<engine::Slider> modelSlider;
  engine::Ref<engine::Label> nameLabel, detailsLabel, fpsLabel;
  engine::Ref<engine::Transform> rotationSphere;  // InputActions knows it by its name, "RotationSphere"
  engine::Ref<engine::SceneObject> optionsPanel, optionsButton;
  engine::Ref<engine::Slider> curvatureStrengthSlider, verticalCurvatureSlider, viewPointSlider, curvatureSpeedSlider,
      curveLengthSlider, autoRotationSlider;
  engine::Ref<engine::Toggle> terrainToggle;
  engine::Ref<engine::Transform> Terrain, Terrain2;
  engine::Asset<engine::Material> coinMaterial;  // may be none
  engine::Ref<MeshCombiner> meshCombiner;

  float ZoomSensitivity = 0.5f;
  float CurveStartMin = -15, CurveStartMax = 5;
  float CurveStartSpeedH = 1, CurveStartSpeedV = 1.75f;
  float CurveHorizontalStrengthMult = 0.01f, MaxHorizontalStrength = 0.015f;
  float CurveStrength = 40;
  std::int32_t maxLoadsPerFrame = 5;

  // Those from indexLoading up to indexNeedLoad are on their way.
  std::vector<Model> ListNeedLoad;
  std::size_t indexLoading = 0, indexNeedLoad = 0;
  Model* ActiveTemplate = nullptr;
  engine::Ref<engine::Transform> HolderTransform;
  engine::Vector3 Terrain2DefaultPos, mainCameraPos;
  float CoinMaterialAnimationElapsed = 0;
  std::int32_t framesFps = 0;
  float elapsedFps = 0;
};

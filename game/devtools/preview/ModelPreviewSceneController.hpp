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

// Controls the developers' scene that shows models side by side, in a world that can be bent. Sits on the camera.
class ModelPreviewSceneController : public engine::Behaviour {
public:
  static inline engine::Ref<ModelPreviewSceneController> Instance;

  struct TemplateInfo {
    std::string Path;  // without extension
    std::string Name;
    std::string ModifiedDate;  // sorts as a text
    std::string ExtraText;
    engine::Vector3 Position;                    // used if only its list is shown
    float BoundsLeft = 0, BoundsRight = 0;       // relative to its origin; the left one is negative
    std::int32_t CountTris = 0, CountVerts = 0;  // 0: the scene counts them
    FIELDS(Path, Name, ModifiedDate, ExtraText, Position, BoundsLeft, BoundsRight, CountTris, CountVerts)
  };
  struct ListInfo {
    std::string Name;
    std::vector<TemplateInfo> ListTemplates;
    FIELDS(Name, ListTemplates)
  };

  // `Open` loads the scene from the menu, `Close` returns to the menu.
  static void Open();
  void Close();

  // --- the shown models, which are loaded over the next frames

  // Shows all models in one row, the newest first.
  void SelectEverything();
  // `index` -1 stands for the choice in the dropdown.
  void SelectList(int index);
  // Moves to the model with this index.
  void SliderValueChanged(float value);
  void ButtonLeft();
  void ButtonRight();
  // Shows or hides the models, their labels, the sphere and the options button.
  void ShowModels(bool show);

  // --- the view

  // Moves the camera along its view direction, unless it would leave the room.
  void Zoom(float value);
  // Moves the camera against a drag, which is given as a displacement in the world.
  void MoveCamera(const engine::Vector3& movedWorld);
  void ResetRotation();
  void ButtonClicked_Options();
  void OptionsChanged();

  // Turns the object into a block and merges its meshes, as the level does. Does nothing if that was done before.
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
  // One model of the selection.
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
  engine::Ref<engine::Transform> rotationSphere;  // InputActions finds it by its name, "RotationSphere"
  engine::Ref<engine::SceneObject> optionsPanel, optionsButton;
  engine::Ref<engine::Slider> curvatureStrengthSlider, verticalCurvatureSlider, viewPointSlider, curvatureSpeedSlider,
      curveLengthSlider, autoRotationSlider;
  engine::Ref<engine::Toggle> terrainToggle;
  engine::Ref<engine::Transform> Terrain, Terrain2;
  engine::Asset<engine::Material> coinMaterial;  // may be null
  engine::Ref<MeshCombiner> meshCombiner;

  float ZoomSensitivity = 0.5f;
  float CurveStartMin = -15, CurveStartMax = 5;
  float CurveStartSpeedH = 1, CurveStartSpeedV = 1.75f;
  float CurveHorizontalStrengthMult = 0.01f, MaxHorizontalStrength = 0.015f;
  float CurveStrength = 40;
  std::int32_t maxLoadsPerFrame = 5;

  // The models from `indexLoading` up to, but not including, `indexNeedLoad` are being loaded.
  std::vector<Model> ListNeedLoad;
  std::size_t indexLoading = 0, indexNeedLoad = 0;
  Model* ActiveTemplate = nullptr;
  engine::Ref<engine::Transform> HolderTransform;
  engine::Vector3 Terrain2DefaultPos, mainCameraPos;
  float CoinMaterialAnimationElapsed = 0;
  std::int32_t framesFps = 0;
  float elapsedFps = 0;
};

#pragma once

#include "engine/base/Math.hpp"
#include "engine/content/Asset.hpp"
#include "engine/scene/Behaviour.hpp"

namespace engine {
class Dropdown;
class InputField;
class Material;
class Mesh;
class Template;
}  // namespace engine

// Puts load on a device, in the model preview: many copies of a child of the builtin template "PerfTest", busy CPU
// time, vertices, and drawing to and reading from render textures. A bad number in a field is logged and starts
// nothing.
class PerformanceTests : public engine::Behaviour {
public:
  // Rows at even distances, or groups of ten rows at almost the same depth.
  ENUM_IN_CLASS(PerfTestPositionMode, std::int32_t, LinearSpaced, GroupedSameZPos)

  // Returns a place in a field of 10 by 140 m, which is filled row by row.
  static engine::Vector3 placeOfItem(int index, int countItems, int countColumns, PerfTestPositionMode mode);

  void TogglePerfTestVisible();
  // 0 ends the test, n starts the test with the n-th child.
  void OnValueChanged_perfTestIndex(int index);
  void OnValueChanged_gpuPressure();
  void OnClick_TogglePositioning();
  void OnClick_PerfTestCombineObjects();
  void OnClick_SetShaderLod();
  // Logs and shows the measured times.
  void OnClick_PerfTestRenderTexture();

  void onStart() override;
  void onFrame() override;
  void onDestroy() override;

  // clang-format off
  FIELDS(panel, testDropdown, itemCountField, columnCountField, cpuPressureField, gpuPressureField,
         renderTextureCountField, shaderLodField, cpuPressureMicros)
  // clang-format on

private:
  bool DoPerfTest(engine::SceneObject& item);
  void DestroyPerfTest();
  void PositionPerfTestInstances();
  void pressGpu();
  engine::Routine timeRenderTextures(int count);

  engine::Ref<engine::SceneObject> panel;
  engine::Ref<engine::Dropdown> testDropdown;
  engine::Ref<engine::InputField> itemCountField, columnCountField, cpuPressureField, gpuPressureField,
      renderTextureCountField, shaderLodField;
  std::int32_t cpuPressureMicros = 3000;  // busy time per frame; vertices are drawn only while this is above 0

  engine::Asset<engine::Template> perfTestTemplate;
  engine::Ref<engine::Transform> perfTestInstance;
  PerfTestPositionMode perfTestPositionMode{};
  std::int32_t perfTestCountColumns = 4;
  std::int32_t gpuPressureVerts = 0;
  engine::Asset<engine::Material> gpuPressureMaterial;
  engine::Asset<engine::Mesh> gpuPressureMesh;
  engine::RoutineHandle renderTextureTest;
};

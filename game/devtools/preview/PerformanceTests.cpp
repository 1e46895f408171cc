/*
 * Puts adjustable load on the device, with the numbers taken from text fields. A choice in the
 * dropdown first destroys the running test; DoPerfTest then checks the fields, sets the busy time
 * and creates the copies, which PositionPerfTestInstances lays out. In each frame onFrame draws
 * the extra triangles and spins until the busy time is used up. Merging the copies turns their
 * parent into a Block and fixes their places. Apart from this, a routine times drawing to render
 * textures and reading from them.
 */
#include "game/devtools/preview/PerformanceTests.hpp"

#include "engine/base/Random.hpp"
#include "engine/base/Registration.hpp"
#include "engine/content/Archive.hpp"
#include "engine/content/Template.hpp"
#include "engine/graphics/Camera.hpp"
#include "engine/graphics/Graphics.hpp"
#include "engine/graphics/Material.hpp"
#include "engine/graphics/Mesh.hpp"
#include "engine/graphics/Texture.hpp"
#include "engine/scene/SceneObject.hpp"
#include "engine/scene/Transform.hpp"
#include "engine/time/Routine.hpp"
#include "engine/ui/Controls.hpp"
#include "engine/ui/Screen.hpp"
#include "game/devtools/preview/ModelPreviewSceneController.hpp"
#include "game/devtools/preview/PreviewComponents.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/flow/MainBase.hpp"
#include "game/level/blocks/Block.hpp"
#include "game/util/Tools.hpp"
#include "game/util/text/StringExtensions.hpp"
#include "game/util/time/PerfCounter.hpp"

#include <limits>

using engine::Graphics;
using engine::Random;
using engine::Vector3;

COMPONENT(PerformanceTests, engine::Behaviour);
OPERATION(PerformanceTests, TogglePerfTestVisible);
OPERATION(PerformanceTests, OnClick_TogglePositioning);
OPERATION(PerformanceTests, OnClick_PerfTestCombineObjects);
OPERATION(PerformanceTests, OnClick_SetShaderLod);
OPERATION(PerformanceTests, OnClick_PerfTestRenderTexture);

namespace {

// Vertices in one draw call. The requested number is reached in whole multiples of this.
constexpr std::uint32_t pressureVertices = 30'000;

void reportBadField(const std::string& text) {
  Log::WriteError(text);
  ProtoDev_Info::showProtoDev_Info(text, 1);
}

std::optional<std::int32_t> numberIn(const engine::InputField& field) {
  const std::optional<std::int32_t> number = Tools::parseInt(field.text());
  if (!number) reportBadField("int parse failed " + stringExtensions::ToStringQuoted(field.text()));
  return number;
}

std::optional<std::int32_t> numberIn(const engine::InputField& field, const std::string& name, int least, int most) {
  const std::optional<std::int32_t> number = numberIn(field);
  // Passes on a failed parse without a second message, since the other overload has reported it.
  // Both limits are allowed values.
  if (!number || (*number >= least && *number <= most)) return number;
  reportBadField("bad " + name + " value " + std::to_string(*number));
  return std::nullopt;
}

engine::Asset<engine::Mesh> randomTriangles() {
  const auto mesh = engine::createAsset<engine::Mesh>();
  mesh->setName("gpuPressureMesh");
  for (std::uint32_t i = 0; i < pressureVertices; ++i) {
    mesh->vertices.push_back({Random::value(), Random::value(), Random::value()});
    // No vertex is shared, so the 30'000 vertices make 10'000 separate triangles.
    mesh->triangles.push_back(i);
  }
  mesh->recalculateBounds();
  mesh->upload(false);
  return mesh;
}

}  // namespace

void PerformanceTests::onStart() {
  // The first entry stands for no test. The first child therefore gets number 1, and the number in
  // each text equals its dropdown index.
  std::vector<std::string> tests{""};
  perfTestTemplate = engine::Builtin::load<engine::Template>("Templates/PerfTest");
  if (perfTestTemplate)
    for (const engine::Transform* const child : perfTestTemplate->root()->transform().children())
      tests.push_back(std::to_string(tests.size()) + " " + child->name());
  testDropdown->setOptions(std::move(tests));
  testDropdown->changed.listen(this, [this](int index) { OnValueChanged_perfTestIndex(index); });
  // Takes effect when editing ends, whereas the item, column and busy time fields are read when a
  // test starts.
  gpuPressureField->endEdit.listen(this, [this](std::string_view) { OnValueChanged_gpuPressure(); });
}

void PerformanceTests::onFrame() {
  if (cpuPressureMicros <= 0) return;
  // Started before the drawing, so the time spent on draw calls counts as busy time: of 3000 µs,
  // 800 µs of drawing leave 2200 µs for the loop.
  const PerfCounter stopwatch;
  if (gpuPressureVerts > 0) pressGpu();
  while (stopwatch.micros() < cpuPressureMicros) {}
}

// Resets the limit, because it applies to the whole game.
void PerformanceTests::onDestroy() { Graphics::setShaderDetailLimit(0); }

void PerformanceTests::TogglePerfTestVisible() {
  panel->setActive(!panel->activeSelf());
  // Reads the panel after the change above, so the models are shown when the panel is hidden and
  // the other way round.
  ModelPreviewSceneController::Instance->ShowModels(!panel->activeSelf());
}

// --- many copies

void PerformanceTests::OnValueChanged_perfTestIndex(int index) {
  DestroyPerfTest();
  Log::WriteDebug("OnValueChanged_perfTestIndex " + std::to_string(index - 1));
  // Entry 0 asks for child -1 and relies on getting null for it, which leaves the test ended.
  const auto item = perfTestTemplate ? perfTestTemplate->root()->transform().child(index - 1) : nullptr;
  if (item && !DoPerfTest(item->object())) DestroyPerfTest();
}

void PerformanceTests::DestroyPerfTest() {
  if (perfTestInstance) engine::destroy(perfTestInstance->object());
  perfTestInstance = {};
  // This also stops the extra triangles, because onFrame returns before it draws them.
  cpuPressureMicros = 0;
}

bool PerformanceTests::DoPerfTest(engine::SceneObject& item) {
  Log::WriteDebug("perf test " + item.name());
  // The three fields are read before the first test of a result, so each bad one is reported, and
  // a failure leaves the members unchanged.
  const auto items = numberIn(*itemCountField, "perfTestCountItems", 1, 100'000);
  // 0 and negative numbers are accepted and mean no busy time.
  const auto micros = numberIn(*cpuPressureField, "cpuPressureMicros", std::numeric_limits<int>::min(), 100'000);
  const auto columns = numberIn(*columnCountField, "perfTestCountColumns", 1, 100);
  if (!items || !micros || !columns) return false;

  cpuPressureMicros = *micros;
  perfTestCountColumns = *columns;
  perfTestInstance = engine::SceneObject::create("perf test")->transform();
  // In front of the camera, wherever that is in the row of models.
  perfTestInstance->setPosition({MainBase::ActiveCamera->transform().position().x, 0, 0});
  for (std::int32_t i = 0; i < *items; ++i) engine::instantiate(item, perfTestInstance);
  // Has to follow the loop, because the distance between rows depends on the number of copies.
  PositionPerfTestInstances();
  return true;
}

Vector3 PerformanceTests::placeOfItem(int index, int countItems, int countColumns, PerfTestPositionMode mode) {
  constexpr float width = 10, depth = 140;
  // There is one gap fewer than there are places: 4 columns in 10 m stand 3.33 m apart, from -5 to
  // 5. A single column or row gets step 0, which avoids a division by zero.
  const auto stepOf = [](float room, int count) { return count >= 2 ? room / static_cast<float>(count - 1) : 0; };
  // The number of rows is rounded up: 10 items in 4 columns make 3 rows, 70 m apart.
  const float rowStep = stepOf(depth, (countItems + countColumns - 1) / countColumns);
  const int row = index / countColumns;
  // With 41 rows the step is 3.5 m. Row 23 then lies at 80.5 if spaced evenly. In groups it lies
  // at 20 * 3.5 + 0.23 = 70.23, 1 cm behind row 22.
  const float z = mode == PerfTestPositionMode::LinearSpaced
                      ? static_cast<float>(row) * rowStep
                      : static_cast<float>(row) / 100 + static_cast<float>(row - row % 10) * rowStep;
  return {static_cast<float>(index % countColumns) * stepOf(width, countColumns) - width / 2, 0, z};
}

void PerformanceTests::PositionPerfTestInstances() {
  if (!perfTestInstance || perfTestInstance->getComponent<Block>()) return;  // merged ones stay where they are
  const int count = perfTestInstance->childCount();
  for (int i = 0; i < count; ++i)
    perfTestInstance->child(i)->setLocalPosition(placeOfItem(i, count, perfTestCountColumns, perfTestPositionMode));
}

void PerformanceTests::OnClick_TogglePositioning() {
  using enum PerfTestPositionMode;
  // The mode is kept for later tests, even if no copies exist now.
  perfTestPositionMode = perfTestPositionMode == LinearSpaced ? GroupedSameZPos : LinearSpaced;
  PositionPerfTestInstances();
}

void PerformanceTests::OnClick_PerfTestCombineObjects() {
  // Cannot be undone for these copies; the next choice in the dropdown creates separate ones.
  if (perfTestInstance) ModelPreviewSceneController::Instance->CombineAsBlock(perfTestInstance->object());
}

// --- the graphics device

void PerformanceTests::OnClick_SetShaderLod() {
  const std::optional<std::int32_t> level = Tools::parseInt(shaderLodField->text());
  if (!level) return reportBadField("int parse failed " + shaderLodField->text());
  // Stays in force when a test ends, until onDestroy resets it.
  Graphics::setShaderDetailLimit(*level);
}

void PerformanceTests::OnValueChanged_gpuPressure() {
  // Bad input keeps the previous number, and 0 or less switches the drawing off.
  gpuPressureVerts = numberIn(*gpuPressureField).value_or(gpuPressureVerts);
}

void PerformanceTests::pressGpu() {
  // Created on first use and kept for later frames, so building the mesh costs time just once.
  if (!gpuPressureMesh) {
    gpuPressureMesh = randomTriangles();
    gpuPressureMaterial = engine::Material::create("Unlit");
    gpuPressureMaterial->setColor(engine::Material::mainColor, engine::Color::black);
  }
  // 70'000 requested vertices take 3 draws, which is 90'000. The 64-bit counter cannot overflow
  // when the request is near the 32-bit limit.
  for (std::int64_t drawn = 0; drawn < gpuPressureVerts; drawn += pressureVertices) {
    const Vector3 position = MainBase::ActiveCamera->viewportToWorld({Random::range(0.1f, 0.9f), 0, 10});
    Graphics::drawMesh(gpuPressureMesh, engine::Matrix4::placement(position, {}, Vector3::one), gpuPressureMaterial);
  }
}

void PerformanceTests::OnClick_PerfTestRenderTexture() {
  const auto count = numberIn(*renderTextureCountField);
  // A click during a running test is ignored. A count of 0 or less creates no textures and reports
  // 0.
  if (count && !renderTextureTest.isRunning()) renderTextureTest = startRoutine(timeRenderTextures(*count));
}

// The real camera draws nothing during the test, so that the graphics device is idle.
engine::Routine PerformanceTests::timeRenderTextures(int count) {
  const engine::Ref<engine::Camera> real = MainBase::ActiveCamera;
  // A child of the real camera, so it looks from the same place in the same direction.
  const auto camera = engine::SceneObject::create("Test camera", real->transform())->addComponent<engine::Camera>();
  camera->setEnabled(false);
  camera->fieldOfView = real->fieldOfView;
  camera->nearPlane = real->nearPlane;
  camera->farPlane = real->farPlane;
  camera->backgroundColor = {0.1f, 0.1f, 0.1f, 0};
  // The test camera now holds the sole copy of the real mask, which is put back at the end.
  camera->cullingMask = std::exchange(real->cullingMask, 0);
  co_await engine::nextFrame;

  const int width = engine::Screen::width(), height = engine::Screen::height();
  std::vector<engine::Asset<engine::RenderTexture>> textures;
  for (int i = 0; i < count; ++i) {
    // A texture that cannot be created is logged and left out; the others are still measured.
    if (auto texture = engine::RenderTexture::create(width, height))
      textures.push_back(std::move(texture));
    else
      Log::WriteError("failed creating render texture");
  }
  co_await engine::realSeconds(1);

  std::int64_t allDrawing = 0, allReading = 0;
  for (engine::Asset<engine::RenderTexture>& texture : textures) {
    PerfCounter stopwatch;
    // Moves the texture out of the vector, so the one from the previous round is no longer held
    // here.
    camera->targetTexture = std::exchange(texture, {});
    camera->render();
    const std::int64_t drawing = stopwatch.micros();
    Graphics::setActiveTarget(camera->targetTexture);
    // The pixel can be returned only after the graphics device has finished drawing, so the read
    // time includes that wait.
    const engine::Color middle = Graphics::readPixel(width / 2, height / 2);
    const std::int64_t reading = stopwatch.micros() - drawing;
    Graphics::setActiveTarget({});
    Log::WriteDebug("render texture: draw " + std::to_string(drawing) + " µs, read " + std::to_string(reading) +
                    " µs, middle " + Tools::ReturnColorHexValue(middle));
    allDrawing += drawing;
    allReading += reading;
  }
  // Divided after summing, so short times are not lost: ten reads of 600 µs give 6 ms, not 0.
  ProtoDev_Info::showProtoDev_Info(std::to_string(textures.size()) + " textures: draw " +
                                       std::to_string(allDrawing / 1000) + " ms, read " +
                                       std::to_string(allReading / 1000) + " ms",
      4);
  // Must come before the test camera is destroyed, because the mask is read from it.
  real->cullingMask = camera->cullingMask;
  engine::destroy(camera->object());
}

/*
 * Lays models out in a row and moves the camera and the terrain from one to the next. Each
 * selection goes through select, which replaces the holder object and the queue ListNeedLoad;
 * loadModels then works off that queue over several frames and passes finished loads to
 * InstantiateTemplate. The slider index sets ActiveTemplate, a pointer into the queue, and the
 * labels and the rotation follow it. Every frame also writes the global shader values that bend
 * the world.
 */
#include "game/devtools/preview/ModelPreviewSceneController.hpp"

#include "engine/base/Registration.hpp"
#include "engine/graphics/Camera.hpp"
#include "engine/graphics/Graphics.hpp"
#include "engine/graphics/Material.hpp"
#include "engine/graphics/Mesh.hpp"
#include "engine/graphics/MeshRenderer.hpp"
#include "engine/graphics/SkinnedMeshRenderer.hpp"
#include "engine/scene/SceneObject.hpp"
#include "engine/scene/Transform.hpp"
#include "engine/time/Routine.hpp"
#include "engine/time/Time.hpp"
#include "engine/ui/Controls.hpp"
#include "engine/ui/Label.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/flow/Main.hpp"
#include "game/framework/resources/ResLoadBase.hpp"
#include "game/level/blocks/Block.hpp"
#include "game/level/blocks/BlockInfo.hpp"
#include "game/level/meshes/MeshCombiner.hpp"
#include "game/level/objects/LaneObject.hpp"
#include "game/level/objects/LevelTrigger.hpp"
#include "game/presentation/world/CurveController.hpp"
#include "game/ui/menus/UIController.hpp"
#include "game/ui/screens/GUIPanels.hpp"
#include "game/util/Tools.hpp"
#include "game/util/bytes/DataUtils.hpp"
#include "game/util/gameplay/Gval.hpp"
#include "game/util/scene/TransformExtensions.hpp"
#include "game/util/time/PerfCounter.hpp"

#include <algorithm>
#include <cmath>

using engine::Graphics;
using engine::Ref;
using engine::Transform;
using engine::Vector3;

COMPONENT(ModelPreviewSceneController, engine::Behaviour);
OPERATION(ModelPreviewSceneController, Close);
OPERATION(ModelPreviewSceneController, ButtonLeft);
OPERATION(ModelPreviewSceneController, ButtonRight);
OPERATION(ModelPreviewSceneController, ResetRotation);
OPERATION(ModelPreviewSceneController, ButtonClicked_Options);

namespace {

// Gap between neighbours in the row, and also how far the camera may go beyond the outer bounds of
// the first and last model.
constexpr float roomBesideModels = 5;

struct MeshCounts {
  std::int32_t triangles = 0, vertices = 0;

  void add(const engine::Asset<engine::Mesh>& mesh) {
    if (!mesh) return;
    vertices += mesh->vertexCount();
    // Three indices make one triangle, so a part with 36 indices adds 12.
    for (int part = 0; part < mesh->subMeshCount(); ++part)
      triangles += static_cast<std::int32_t>(mesh->part(part).indexCount / 3);
  }
};

// While the scene loads, the state is LoadingScreen, so another call of Open finds no MainMenu and
// does nothing.
engine::Routine enterPreview() {
  Main::instance->SetGameState(GAMESTATE::LoadingScreen);
  GUIPanels::instance->CloseAllGUIPanels(GUIPANEL::None, false);
  UIController::instance->HideResources();
  co_await MainBase::LoadScene("ModelPreview", false);
  Main::instance->SetGameState(GAMESTATE::ModelPreview);
}

}  // namespace

void ModelPreviewSceneController::Open() {
  if (Main::instance->gameState() == GAMESTATE::MainMenu) Main::instance->startRoutine(enterPreview());
}

void ModelPreviewSceneController::Close() {
  if (!Main::instance->menuIsLoading) Main::instance->loadMenu();
}

void ModelPreviewSceneController::onStart() {
  // Must be read before SelectEverything, which already moves Terrain2 through OptionsChanged.
  Terrain2DefaultPos = Terrain2->position();
  mainCameraPos = transform().position();
  MainBase::ActiveCamera = getComponent<engine::Camera>();
  CurveController::Reset();
  CurveController::SetEditorEditModeKeyword(false);
  if (Gval::playerTransform) Gval::playerTransform->setPosition(Gval::playerTransform->position() - Vector3(5, 0, 0));

  // "Everything" takes position 0, so ListInfos[i] stands at i + 1 in the dropdown. SelectList
  // subtracts that 1 again.
  std::vector<std::string> lists{"Everything"};
  for (const ListInfo& list : ListInfos) lists.push_back(list.Name);
  listDropdown->setOptions(std::move(lists));
  listenToControls();
  SelectEverything();
  for (const Ref<Transform> terrain : {Terrain, Terrain2}) CombineAsBlock(terrain->object());
}

void ModelPreviewSceneController::listenToControls() {
  listDropdown->changed.listen(this, [this](int) { SelectList(-1); });
  modelSlider->changed.listen(this, [this](float value) { SliderValueChanged(value); });
  viewPointSlider->changed.listen(this, [this](float) { OptionsChanged(); });
  terrainToggle->changed.listen(this, [this](bool) { OptionsChanged(); });
}

void ModelPreviewSceneController::onFrame() {
  // Runs before loadModels, so a model that is created in this frame is first turned in the next
  // one.
  turnModel();
  loadModels();
  bendWorld();
  animateCoin();
  countFrame();
}

void ModelPreviewSceneController::CombineAsBlock(engine::SceneObject& root) {
  // Static, because the blocks keep a pointer to it after this call has returned.
  static BlockTemplate neutral{.LaneCount = 3};
  // The Block doubles as the mark that the root is merged. PerformanceTests tests for it too,
  // before it moves its copies.
  if (root.getComponent<Block>()) return;
  Block& block = *root.addComponent<Block>();
  block.MyBlockTemplate = &neutral;
  block.MyTransform = root.transform();
  meshCombiner->CombineMeshes(block.CombineRequest());
}

// --- what is shown

void ModelPreviewSceneController::SelectEverything() {
  Log::WriteDebug("SelectEverything");
  // The entries point into ListInfos, which therefore must not change while a selection is in use.
  std::vector<Model> models;
  for (const ListInfo& list : ListInfos)
    for (const TemplateInfo& info : list.ListTemplates) models.push_back({&info});
  // The sort is stable, so models with the same date keep the order of their lists.
  std::ranges::stable_sort(models, std::greater(), [](const Model& model) { return model.info->ModifiedDate; });

  // x is where the next model's left edge goes, except that the first model has its origin at 0.
  // If the first has BoundsRight 2, x becomes 2 + 5 = 7. A second one with BoundsLeft -3 then gets
  // its origin at 10, and its left edge is at 7.
  float x = 0;
  for (Model& model : models) {
    if (&model != &models.front()) x -= model.info->BoundsLeft;
    model.InstantiatePos = {x, 0, 0};
    x += model.info->BoundsRight + roomBesideModels;
  }
  select(std::move(models));
}

void ModelPreviewSceneController::SelectList(int index) {
  Log::WriteDebug("SelectList " + std::to_string(index));
  if (index == -1) {
    if (listDropdown->value() == 0) return SelectEverything();
    index = listDropdown->value() - 1;
  }
  std::vector<Model> models;
  // An index outside the lists gives an empty selection, which still removes the models shown
  // before.
  if (index >= 0 && index < std::ssize(ListInfos))
    for (const TemplateInfo& info : ListInfos[index].ListTemplates) models.push_back({&info, info.Position});
  select(std::move(models));
}

void ModelPreviewSceneController::select(std::vector<Model> models) {
  // The copies of the previous selection are children of the holder and go with it.
  if (HolderTransform) engine::destroy(HolderTransform->object());
  HolderTransform = engine::SceneObject::create("holder")->transform();
  // Cleared because it points into the queue that the next line replaces. Until the next selection
  // the queue keeps its size, so new pointers into it stay valid.
  ActiveTemplate = nullptr;
  ListNeedLoad = std::move(models);
  indexLoading = indexNeedLoad = 0;
  modelSlider->setValueSilently(0);
  // The slider value is an index: 12 models give a maximum of 11, and an empty selection gives 0
  // instead of -1.
  modelSlider->setMax(std::max(0.0f, static_cast<float>(ListNeedLoad.size()) - 1));
  updateLabels();
  // The new holder does not have the z of the view point slider yet.
  OptionsChanged();
}

void ModelPreviewSceneController::loadModels() {
  constexpr std::size_t mostOnTheirWay = 5;
  constexpr std::int64_t mostMillis = 20;
  const PerfCounter clock;
  // Each pass starts at most one load and finishes at most one, in queue order, so a model that is
  // ready early waits for those before it. With 12 models and the default limit, the first frame
  // starts models 0 to 4 and returns if model 0 is not done. Once model 0 is finished, a later
  // frame may start model 5. The time is checked between passes, so one slow copy can exceed it.
  for (std::int32_t started = 0; clock.millis() < mostMillis;) {
    const bool starts =
        started < maxLoadsPerFrame && indexNeedLoad < std::min(ListNeedLoad.size(), indexLoading + mostOnTheirWay);
    if (starts) {
      Model& model = ListNeedLoad[indexNeedLoad++];
      model.load = ResLoadBase::LoadBundleAssetAsync<Transform>(model.info->Path, ResLoadBase::TemplateExtension);
      ++started;
    }
    // The first condition keeps an entry from being read before its load has started, and the
    // index from passing the end of the queue.
    if (indexLoading < indexNeedLoad && ListNeedLoad[indexLoading].load->isDone()) {
      InstantiateTemplate(ListNeedLoad[indexLoading++]);
      // Shows the first model as soon as it has been handled, unless the slider has chosen another
      // one in the meantime.
      if (!ActiveTemplate) SliderValueChanged(0);
    } else if (!starts) {
      return;
    }
  }
}

void ModelPreviewSceneController::InstantiateTemplate(Model& model) {
  const Ref<Transform> source = std::exchange(model.load, {})->transform();
  // Instance stays null in this case, as it is before loading, so code that uses it has to test
  // it.
  if (!source) return Log::WriteError("Preview template not found " + model.info->Path);
  // The holder's position is added because the view point slider may have shifted it in z.
  const engine::Placement place{HolderTransform->position() + model.InstantiatePos, {}};
  engine::SceneObject& copy = *engine::instantiate(source->object(), place, HolderTransform);
  model.Instance = copy.transform();
  for (const auto laneObject : copy.getComponentsInChildren<LaneObject>(true)) laneObject->setEnabled(false);
  for (const auto trigger : copy.getComponentsInChildren<LevelTrigger>(true)) trigger->setEnabled(false);
}

void ModelPreviewSceneController::SliderValueChanged(float value) {
  const std::int32_t index = engine::toInt32(value);
  // In an empty selection the slider stands at 0, but there is no model 0.
  if (index < 0 || index >= std::ssize(ListNeedLoad)) return;
  ActiveTemplate = &ListNeedLoad[index];
  for (const Ref<Transform> follower : {Ref(&transform()), Terrain, Terrain2})
    TransformExtensions::SetX(follower, ActiveTemplate->InstantiatePos.x);
  // turnModel copies the sphere's rotation to the model in each frame. Without this line the model
  // would jump to the rotation of the one shown before.
  if (ActiveTemplate->Instance) rotationSphere->setRotation(ActiveTemplate->Instance->rotation());
  updateLabels();
}

// The buttons only move the slider; its listener changes the model.
void ModelPreviewSceneController::ButtonLeft() { modelSlider->setValue(modelSlider->value() - 1); }
void ModelPreviewSceneController::ButtonRight() { modelSlider->setValue(modelSlider->value() + 1); }

void ModelPreviewSceneController::updateLabels() {
  if (!ActiveTemplate) {
    for (const auto label : {nameLabel, detailsLabel}) label->setText("");
    return;
  }
  const TemplateInfo& info = *ActiveTemplate->info;
  MeshCounts counts{info.CountTris, info.CountVerts};
  // Stored counts win. Without them the renderers of the copy are counted, and a mesh used by two
  // renderers counts twice. Until the copy exists, the label shows 0.
  if (info.CountTris == 0 && info.CountVerts == 0 && ActiveTemplate->Instance) {
    const engine::SceneObject& model = ActiveTemplate->Instance->object();
    for (const auto rigid : model.getComponentsInChildren<engine::MeshRenderer>()) counts.add(rigid->mesh());
    for (const auto skin : model.getComponentsInChildren<engine::SkinnedMeshRenderer>()) counts.add(skin->sharedMesh());
  }
  nameLabel->setText(info.Name + "\n" + (info.ExtraText.empty() ? "" : info.ExtraText + "\n"));
  detailsLabel->setText("Modified: " + info.ModifiedDate + "\nTris: " + std::to_string(counts.triangles) +
                        "\nVerts: " + std::to_string(counts.vertices) + "\n");
}

void ModelPreviewSceneController::ShowModels(bool show) {
  for (const auto shown : {optionsButton.get(),
           &HolderTransform->object(),
           &nameLabel->object(),
           &detailsLabel->object(),
           &rotationSphere->object()})
    shown->setActive(show);
  // Closed in both cases, so showing the models again does not bring the options back.
  optionsPanel->setActive(false);
}

// --- the view

void ModelPreviewSceneController::Zoom(float value) {
  const Vector3 position = transform().position() + transform().forward() * (value * ZoomSensitivity);
  // A step that would end outside the range is dropped as a whole, not shortened to the limit.
  if (position.z >= -70 && position.z <= 5) transform().setPosition(position);
}

void ModelPreviewSceneController::MoveCamera(const Vector3& movedWorld) {
  constexpr float speed = 100;
  // Limits the movement per axis: a frame of 0.02 s allows 2 units, however far the drag went.
  const float step = speed * MainBase::deltaTime;
  Vector3 position = transform().position();
  position.x -= engine::clamp(movedWorld.x, -step, step);
  position.z = engine::clamp(position.z - engine::clamp(movedWorld.z, -step, step), -100, 10);
  if (!ListNeedLoad.empty()) {
    // Takes the ends of the queue as the outermost models, so a list should be in order of x. A
    // first model at 0 with BoundsLeft -2 lets the camera go to -7.
    const Model &first = ListNeedLoad.front(), &last = ListNeedLoad.back();
    position.x = engine::clamp(position.x,
        first.InstantiatePos.x - std::abs(first.info->BoundsLeft) - roomBesideModels,
        last.InstantiatePos.x + std::abs(last.info->BoundsRight) + roomBesideModels);
  }
  transform().setPosition(position);
}

void ModelPreviewSceneController::ResetRotation() {
  rotationSphere->setRotation({});
  // x is kept, so the camera stays at the chosen model.
  transform().setPosition({transform().position().x, mainCameraPos.y, mainCameraPos.z});
}

void ModelPreviewSceneController::ButtonClicked_Options() { optionsPanel->setActive(!optionsPanel->activeSelf()); }

// Applies only these options. The other sliders are read in every frame.
void ModelPreviewSceneController::OptionsChanged() {
  const float viewPoint = viewPointSlider->value();
  TransformExtensions::SetZ(HolderTransform, viewPoint);
  TransformExtensions::SetZ(Terrain, viewPoint);
  // Added to the remembered z, because the present one already contains the last view point. A
  // view point of -10 and a default of 60 give 50.
  TransformExtensions::SetZ(Terrain2, viewPoint + Terrain2DefaultPos.z);
  for (const Ref<Transform> terrain : {Terrain, Terrain2}) terrain->object().setActive(terrainToggle->isOn());
}

void ModelPreviewSceneController::turnModel() {
  rotationSphere->setPosition(MainBase::ActiveCamera->viewportToWorld({0.8f, 0.1f, 2}));
  if (!ActiveTemplate || !ActiveTemplate->Instance) return;
  rotationSphere->rotate({0, MainBase::deltaTime * autoRotationSlider->value(), 0});
  // The sphere holds the rotation and the model copies it, so whatever else turns the sphere turns
  // the model as well.
  ActiveTemplate->Instance->setRotation(rotationSphere->rotation());
}

void ModelPreviewSceneController::bendWorld() const {
  // Goes from 1 to -1 and back.
  const auto swing = [this](float speed) {
    // The phase runs from 0 to 2: 0 gives 1, 0.5 gives 0, 1 gives -1 and 1.5 gives 0 again. One
    // cycle takes 2 / (speed * slider value) seconds.
    const double phase =
        std::fmod(engine::Time::time() * static_cast<double>(speed * curvatureSpeedSlider->value()), 2);
    return static_cast<float>(std::abs(1 - phase) * 2 - 1);
  };
  // The share comes from swing and goes down to -1, so the default range gives 5 at 1, -15 at 0
  // and -35 at -1.
  const auto startAt = [this](float share) { return CurveStartMin + (CurveStartMax - CurveStartMin) * share; };
  const auto set = [](std::initializer_list<std::string_view> names, float value) {
    for (const std::string_view name : names) Graphics::setGlobalFloat(Graphics::propertyId(name), value);
  };
  const float sideways = swing(CurveStartSpeedH), upwards = swing(CurveStartSpeedV);
  // With the slider at 1 this is 40. The horizontal value at full swing, 40 * 0.01 = 0.4, is then
  // cut to 0.015, while _VCurve1Strength gets the whole 40.
  const float strength = curvatureStrengthSlider->value() * CurveStrength;

  const Vector3 position = transform().position();
  // z is fixed, so zooming along z does not change this value.
  Graphics::setGlobalVector(Graphics::propertyId("_ViewPoint"), {position.x, position.y, -15, 1});
  set({"_ConstantHCurveStrength"},
      engine::clamp(strength * sideways * CurveHorizontalStrengthMult, -MaxHorizontalStrength, MaxHorizontalStrength));
  set({"_ConstantVCurveStrength"}, -verticalCurvatureSlider->value());
  set({"_Curve1Start", "_Curve2Start"}, startAt(sideways));
  set({"_VCurve1Start", "_VCurve2Start"}, startAt(upwards));
  set({"_Curve1Length", "_Curve2Length", "_VCurve1Length", "_VCurve2Length"}, curveLengthSlider->value());
  set({"_VCurve1Strength"}, strength);
  set({"_Curve1Strength", "_Curve2Strength", "_VCurve2Strength"}, 0);
}

void ModelPreviewSceneController::animateCoin() {
  constexpr float period = 1.075f;
  if (!coinMaterial) return;
  // Keeps the remainder at the wrap, so no time is lost: 1.07 + 0.02 continues at 0.015.
  CoinMaterialAnimationElapsed = std::fmod(CoinMaterialAnimationElapsed + MainBase::deltaTime, period);
  coinMaterial->setFloat(Graphics::propertyId("_AnimationElapsed"), CoinMaterialAnimationElapsed);
}

void ModelPreviewSceneController::countFrame() {
  ++framesFps;
  elapsedFps += engine::Time::unscaledFrameTime();
  if (elapsedFps < 1) return;
  // Divides by the time that really passed, which is rarely exactly 1 s: 61 frames in 1.01 s give
  // 60.4.
  fpsLabel->setText("FPS " + DataUtils::floatToString(static_cast<float>(framesFps) / elapsedFps, 1));
  framesFps = 0;
  elapsedFps = 0;
  updateLabels();  // a model that builds itself may have more vertices by now
}

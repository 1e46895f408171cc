#include "engine/app/Application.hpp"
#include "engine/scene/SceneObject.hpp"
#include "engine/ui/CanvasContents.hpp"
#include "engine/ui/Image.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Layout.hpp"

#include <benchmark/benchmark.h>

using namespace engine;

// What a frame costs to lay out and to turn into vertices, without the drawing. Limits: below 1 µs when nothing has
// changed, and below 50 µs when one thing moves or a text changes.

namespace {

// A menu of 50 buttons: panels in a column, each with a frame, an icon and two texts.
struct Menu {
  Menu() : application({.contentFolder = content(), .bootScene = "", .fixedFrameTime = 0.02f}) {
    const auto canvas = make(Ref<Transform>());
    canvas->addComponent<Canvas>();
    canvas->addComponent<GraphicRaycaster>();
    const auto column = make(canvas->transform());
    column->addComponent<VerticalLayout>();
    for (int i = 0; i < 50; ++i) {
      const auto button = make(column->transform());
      button->addComponent<Image>();
      make(button->transform())->addComponent<Image>();
      for (int k = 0; k < 2; ++k) {
        label = make(button->transform())->addComponent<Label>();
        label->setText("Some text");
      }
    }
    icon = label->transform().parent()->child(0)->getComponent<Image>();
  }
  static std::filesystem::path content() {
    return std::filesystem::read_symlink("/proc/self/exe").parent_path() / "content";
  }
  static Ref<SceneObject> make(Ref<Transform> parent) {
    const auto object = SceneObject::create("Part", parent);
    object->addComponent<RectTransform>();  // the canvas has no parent to take it from
    return object;
  }
  void frame() {
    layers.clear();
    CanvasContents::arrangeAll();
    CanvasContents::collectLayers(layers);
  }

  Application application;
  Ref<Label> label;
  Ref<Image> icon;
  std::vector<UiLayer> layers;
};

void steadyScreen(benchmark::State& state) {
  Menu menu;
  for (auto _ : state) menu.frame();
}
void movingIcon(benchmark::State& state) {
  Menu menu;
  float x = 0;
  for (auto _ : state) {
    menu.icon->rectTransform()->setAnchoredPosition({++x, 0});
    menu.frame();
  }
}
void changingText(benchmark::State& state) {
  Menu menu;
  int count = 0;
  for (auto _ : state) {
    menu.label->setText(std::to_string(++count));
    menu.frame();
  }
}

// Name tags over runners, outside of every canvas.
void movingWorldLabels(benchmark::State& state) {
  Menu menu;
  std::vector<Ref<Transform>> tags;
  for (int i = 0; i < 30; ++i) {
    const auto tag = SceneObject::create("Tag");
    tag->addComponent<Label>()->setText("A runner");
    tags.push_back(tag->transform());
  }
  float x = 0;
  for (auto _ : state) {
    ++x;
    for (const auto& tag : tags) tag->setPosition({x, 0, 0});
    menu.frame();
  }
}

BENCHMARK(steadyScreen);
BENCHMARK(movingIcon);
BENCHMARK(changingText);
BENCHMARK(movingWorldLabels);

}  // namespace

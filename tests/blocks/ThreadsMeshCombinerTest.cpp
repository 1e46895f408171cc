/*
 * Tests the merging of many meshes into few, which happens on a worker while the world goes on
 * with its frames. A test hangs parts under the block, calls start() and turns frames with
 * finishes() until the request is done, then looks at the copies that WatchingCombiner has kept.
 * The request is shared between test and combiner, so it can still be read after block or level
 * are gone. Both waiting helpers need start() first.
 */
#include "engine/base/Registration.hpp"
#include "engine/graphics/MeshRenderer.hpp"
#include "game/level/meshes/MeshCombinerOlvex.hpp"
#include "tests/support/TestWorld.hpp"

#include <gtest/gtest.h>

namespace {

using engine::Ref;
using engine::Vector3;

// The corners repeat as (0, 0), (1, 1), (2, 0), and each is used by one triangle only. The count
// should therefore be a multiple of 3.
engine::Asset<engine::Mesh> meshOfVertices(std::uint32_t count) {
  engine::MeshData data;
  for (std::uint32_t i = 0; i < count; ++i) {
    data.vertices.emplace_back(static_cast<float>(i % 3), static_cast<float>(i % 2), 0);
    data.triangles.push_back(i);
  }
  return new engine::Mesh(std::move(data));
}

// Looks at every merged mesh before its lists are given away.
class WatchingCombiner : public MeshCombinerOlvex {
public:
  std::vector<engine::MeshData> merged;
  void OutputDoneMeshDataSet(MeshCombineOutput& output, CombineGroupList&) override {
    // A copy, because the lists of the output do not stay with it.
    merged.push_back(*output.GeneratedMesh);
  }
};

// Has a say on the worker.
class PaintingCombiner : public WatchingCombiner {
public:
  // Set on creation and only read by the two functions for the worker, both const, so the threads
  // do not compete for it.
  void OnCreated() override { shade = 0.25f; }
  engine::Vector2 GetDefaultUv_Threaded(const MeshMerger::Result&, std::int32_t listIndex) const override {
    return {shade, static_cast<float>(listIndex)};
  }
  void OutputDone_Threaded(MeshMerger::Result& output) const override { output.mesh.vertices[0].y = shade; }

private:
  float shade = 0;
};

class ThreadsMeshCombiner : public testing::Test {
protected:
  Ref<engine::MeshRenderer> add(const engine::Asset<engine::Mesh>& mesh, const Vector3& position) {
    const auto object = engine::SceneObject::create("Part", block->transform());
    object->transform().setLocalPosition(position);
    const auto renderer = object->addComponent<engine::MeshRenderer>();
    renderer->setMesh(mesh);
    renderer->setSharedMaterial(paint);
    return renderer;
  }
  void start() { combiner->CombineMeshes(request = std::make_shared<CombineGroupList>(block->transform())); }
  // Between two frames the worker of a world with a fixed frame length is still running.
  void runUntilTheWorkerHasItAll(std::int32_t vertices) {
    for (int i = 0; i < 1000 && request->totalVertsAllGroups < vertices; ++i) world.frames();
    // Makes sure the test has caught the time in between: all vertices are counted, but the
    // request is still open.
    ASSERT_FALSE(request->Done());
  }
  bool finishes() {
    for (int i = 0; i < 1000 && !request->Done(); ++i) world.frames();
    return request->Done();
  }

  // Declared first and so destroyed last: the members below live in this world.
  TestWorld world;
  const engine::Asset<engine::Material> paint = engine::Material::create("Lit");
  Ref<engine::SceneObject> block = engine::SceneObject::create("Block");
  Ref<WatchingCombiner> combiner = engine::SceneObject::create("Level")->addComponent<WatchingCombiner>();
  std::shared_ptr<CombineGroupList> request;
};

}  // namespace

COMPONENT(WatchingCombiner, MeshCombinerOlvex);
COMPONENT(PaintingCombiner, WatchingCombiner);

TEST_F(ThreadsMeshCombiner, MergesInTheSpaceOfTheParentAndFillsWhatASourceLacks) {
  block->transform().setPosition({0, 0, 500});
  const auto coloured = meshOfVertices(3);
  coloured->colors.assign(3, {255, 0, 0});
  coloured->uv[0].assign(3, {0.5f, 0.5f});
  // The far part is added first, yet the near one leads in the merged mesh, so the order goes by
  // distance along z. The block itself is at 500, and the vertices still read 2 and 9.
  const auto far = add(coloured, {0, 0, 9}), near = add(meshOfVertices(3), {0, 0, 2});
  // Mirroring in x would turn the triangle's face away, which is why its indices come out reversed
  // as 5, 4, 3.
  far->transform().setLocalScale({-1, 1, 1});
  const auto tagged = add(coloured, {}), hidden = add(coloured, {});
  tagged->object().setTag("NoBatching");
  hidden->setEnabled(false);
  start();
  ASSERT_TRUE(finishes());

  ASSERT_EQ(combiner->merged.size(), 1u);
  const engine::MeshData& mesh = combiner->merged[0];
  EXPECT_EQ(mesh.vertices, (std::vector<Vector3>{{0, 0, 2}, {1, 1, 2}, {2, 0, 2}, {0, 0, 9}, {-1, 1, 9}, {-2, 0, 9}}));
  EXPECT_EQ(mesh.triangles, (std::vector<std::uint32_t>{0, 1, 2, 5, 4, 3}));
  // Vertex 0 is from the near part, which has no normals, colours or UVs and gets the defaults.
  // Vertex 3 is the first of the far part and keeps its own red.
  EXPECT_EQ(mesh.normals[0], Vector3::up);
  EXPECT_EQ(mesh.colors[2], engine::Color32());
  EXPECT_EQ(mesh.colors[3], engine::Color32(255, 0, 0));
  EXPECT_EQ(mesh.uv[0][0], engine::Vector2(-1, -1));
  EXPECT_FALSE(near->enabled() || far->enabled());
  EXPECT_TRUE(tagged->enabled());
}

TEST_F(ThreadsMeshCombiner, EachPartOfAMeshGoesToItsMaterialAndAFullMeshIsClosed) {
  const auto mesh = meshOfVertices(9003);
  mesh->subMeshes = {{0, 9000}, {9000, 3}};
  // paint is shared by the four parts, but copy() makes a new material for each. The large
  // sub-meshes therefore merge, three to 27000 vertices and the fourth in a new mesh, while the
  // small ones stay four meshes of 3 and not one of 12.
  for (int i = 0; i < 4; ++i) add(mesh, {})->setSharedMaterials({paint, paint->copy()});
  start();
  ASSERT_TRUE(finishes());

  std::vector<std::size_t> sizes;
  for (const engine::MeshData& merged : combiner->merged) sizes.push_back(merged.vertices.size());
  EXPECT_EQ(sizes, (std::vector<std::size_t>{27000, 9000, 3, 3, 3, 3}));
}

TEST_F(ThreadsMeshCombiner, ASubclassFillsGapsAndFinishesAMeshOnTheWorker) {
  combiner = engine::SceneObject::create("Painter")->addComponent<PaintingCombiner>();
  const auto bare = meshOfVertices(3), mapped = meshOfVertices(3);
  mapped->uv[1].assign(3, {0.5f, 0.5f});
  add(bare, {0, 0, 1});
  add(mapped, {0, 0, 2});
  add(bare, {0, 0, 3});
  start();
  ASSERT_TRUE(finishes());

  const engine::MeshData& mesh = combiner->merged.at(0);
  // The second value is the part's place in the merge. Vertices 0 to 2 are from part 0 and 6 to 8
  // from part 2, while 3 to 5 bring their own UVs.
  EXPECT_EQ(mesh.uv[1].at(0), engine::Vector2(0.25f, 0));
  EXPECT_EQ(mesh.uv[1].at(3), engine::Vector2(0.5f, 0.5f));
  EXPECT_EQ(mesh.uv[1].at(8), engine::Vector2(0.25f, 2));
  EXPECT_EQ(mesh.vertices[0].y, 0.25f);
}

TEST_F(ThreadsMeshCombiner, AnOutputIsFullByItsVerticesOrItsLength) {
  MeshMerger::Result output{.VertexCount = 19000};
  // 19000 + 999 stays below 20000, and one vertex more reaches it. With the long bounds a single
  // vertex is enough, so the length counts by itself.
  EXPECT_FALSE(combiner->BeginNewOutput_Threaded(output, 999));
  EXPECT_TRUE(combiner->BeginNewOutput_Threaded(output, 1000));
  output.mesh.bounds = {{0, 0, -50}, {0, 0, 50}};
  EXPECT_TRUE(combiner->BeginNewOutput_Threaded(output, 1));
}

TEST_F(ThreadsMeshCombiner, ARequestEndsWhenThereIsNothingOrTheWorkerFails) {
  start();
  EXPECT_TRUE(finishes());

  const auto broken = meshOfVertices(3);
  // Index 77 in a mesh of three vertices makes the worker fail. The request must end all the same,
  // with the source still visible and no merged object left under the block.
  broken->triangles[2] = 77;
  const auto renderer = add(broken, {});
  start();
  EXPECT_TRUE(finishes());
  EXPECT_TRUE(renderer->enabled());
  EXPECT_EQ(block->transform().childCount(), 1);
}

TEST_F(ThreadsMeshCombiner, TheBlockOrTheWholeLevelMayGoWhileItWorks) {
  // The order matters: the combiner has to survive the first pass, as it is created once for the
  // test and destroyed in the second.
  for (const bool wholeLevel : {false, true}) {
    block = engine::SceneObject::create("Block");
    const auto mesh = meshOfVertices(30000);
    for (int i = 0; i < 20; ++i) add(mesh, {});
    start();
    runUntilTheWorkerHasItAll(20 * 30000);
    // By now the worker has to live on its own copy of the vertices, so emptying the source must
    // not disturb it.
    mesh->vertices.clear();
    engine::destroyNow(block);
    if (wholeLevel) engine::destroyNow(combiner->object());
    EXPECT_TRUE(finishes());
    // The request ends, but without any output, as there is no block left to receive it.
    EXPECT_TRUE(request->listGroups[0].ListOutput.empty());
  }
}

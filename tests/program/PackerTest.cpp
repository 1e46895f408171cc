/*
 * Runs the packer as a program of its own on small content folders, and checks what it complains
 * about and which archives it leaves. The fixture gives each test one folder: write() puts source
 * files under content/, and pack() turns them into archives under packed/ and returns the printed
 * text. Tests of wrong content search that text for the file, the line and the message. The others
 * demand that it is empty before they open an archive, or load a mesh from it through an
 * Application.
 */
#include "engine/app/Application.hpp"
#include "engine/audio/AudioClip.hpp"
#include "engine/base/Files.hpp"
#include "engine/content/Archive.hpp"
#include "engine/content/ArchiveFile.hpp"
#include "engine/graphics/Mesh.hpp"
#include "tests/program/RunProgram.hpp"
#include "tests/support/ProgramFolder.hpp"
#include "tests/support/TestFolder.hpp"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <complex>
#include <filesystem>
#include <numbers>
#include <string>

namespace fs = std::filesystem;

namespace {

class Packer : public testing::Test {
protected:
  // The members below are initialized before this body runs, so write() can already use folder.
  // This one file is enough for pack() to succeed.
  Packer() { write("builtin/layers.json", R"({"Obstacle": 9})"); }

  // The first part of the path names the archive: builtin/a.template goes into packed/builtin.
  // Folders on the way are made as needed.
  void write(const std::string& path, std::string_view text) const {
    fs::create_directories((folder / "content" / path).parent_path());
    engine::replaceFile(folder / "content" / path, text);
  }
  // What it complains about; empty when all is well.
  std::string pack() const {
    const Outcome outcome = runProgram(programFolder() / "packer", {folder / "content", folder / "packed"});
    const std::string complaints = outcome.output + outcome.log;
    // Failure and complaint must come together: a text with exit code 0 fails the test, and so
    // does another code without a text.
    EXPECT_EQ(outcome.exitCode != 0, !complaints.empty()) << complaints;
    return complaints;
  }

  const TestFolder ownFolder;
  const fs::path& folder = ownFolder.path;
};

}  // namespace

TEST_F(Packer, WrongContentFailsWithFileAndLine) {
  ASSERT_EQ(pack(), "");
  const auto good = engine::ArchiveFile(folder / "packed/builtin").hash();
  const struct {
    std::string file, text, complaint;
  } cases[] = {
      {"a.template", "{\"name\": \"A\",\n}", "a.template:2: error: a member's name is expected"},
      {"a.template", "{\"nam\": \"A\"}", "a.template:1: error: \"nam\""},
      {"a.template",
          "{\n\"components\": [\n{\"type\": \"Hinge\"}]}",
          "a.template:3: error: \"type\": there is no component"},
      {"a.template", "{\"components\": [{\"type\": \"Animator\", \"sped\": 1}]}", "\"sped\""},
      {"a.template", "{\"components\": [{\"type\": \"Animator\", \"updateMode\": \"Sometimes\"}]}", "\"Sometimes\""},
      {"a.template",
          "{\"components\": [{\"type\": \"Animator\", \"controller\": \"b.controller\"}]}",
          "\"b.controller\""},
      {"a.template", "{\"template\": \"a.template\"}", "holds itself"},
      {"a.template", "{\"layer\": \"Obstacles\"}", "there is no layer"},
      {"a.scene",
          "{\"objects\": [{\"components\": [{\"type\": \"TimelinePlayer\", \"bindings\": [[\"x\", \"Nobody\"]]}]}]}",
          "\"Nobody\""},
      {"a.clip", "{\"events\": [{\"operation\": \"flyAway\"}]}", "\"flyAway\""},
      {"a.png", "no picture", "a.png: error"},
      {"a.template", "{\"rect\": [\"Middle\", 0, 0]}", "\"Middle\""},
      {"Menu/Menu_Panels/UiCanvas_Home.template", "{}", "UiCanvas_GamePlay has a class but no template"},
      {"a.list", "[\n{\"use\": \"b.shared\"}]", "a.list:2: error: \"use\": b.shared is no .shared file"},
      {"a.mesh.recipe", R"({"shape": "Prism", "outline": [[0, 0], [0, 1], [1, 0]]})", "against the clock"},
      {"a.mesh.recipe", R"({"slot": -1})", "slots count from 0"},
      {"a.png.recipe", R"({"layers": [{"fill": "Noise", "cell": 0}]})", "above 0"},
      {"a.exe", "", ".exe files"},
      {"a.png.recipe", "{\"layers\": [{\"fill\": \"Fog\"}]}", "a.png.recipe:1: error: \"fill\": unknown value \"Fog\""},
      {"a.template", "// a door\n{\"name\": \"A // b\",  // no \"comment\n\"nam\": 1}", "a.template:3: error: \"nam\""},
      {"translations.txt", "id\tEnglish\nid\tEnglish\nloc_none\t\ntxt_chess\tChests", "translations.txt:4: error"},
      {"a.list", "{\"each\": {\"x\": [1]},\n\"files\": {\"A{x}.asset\": {\"type\": \"Nothing\"}}}", "a.list:2: error"},
  };
  for (const auto& [file, text, complaint] : cases) {
    write("builtin/" + file, text);
    const std::string complaints = pack();
    EXPECT_NE(complaints.find(complaint), std::string::npos) << file << ": " << text << "\n" << complaints;
    // A failed run must leave the archive of the last good one as it was.
    EXPECT_EQ(engine::ArchiveFile(folder / "packed/builtin").hash(), good);
    // Otherwise this mistake would still fail the next run, and hide that the next one is
    // overlooked.
    fs::remove(folder / "content/builtin" / file);
  }
}

TEST_F(Packer, AGadgetThatWouldNotWorkFailsWithItsLine) {
  write("builtin/XFiles/Gadgets.asset", R"({"type": "GadgetData", "gadgetItems": [{"GadgetName": "A"}]})");
  // triggerAction chooses which values must equal the default: with RUN and defaultBoost 6, run 6
  // passes, but climb 6 alone leaves "run" different. CLIMB_WALLRUN takes in wallrun, so 5 against
  // 6 fails. An empty complaint marks the gadget that must pass.
  const struct {
    std::string gadget, complaint;
  } cases[] = {
      {R"("iD": "A", "triggerAction": "RUN", "defaultBoost": 6, "run": 6, "modifier": "CHARGE_SPEED_BOOST")", ""},
      {R"("iD": "B")", "B: XFiles/Gadgets.asset has no entry"},
      {R"("iD": "A", "modifier": "CHARGE_SPEEDBOOST")", R"(A: unknown "modifier" "CHARGE_SPEEDBOOST")"},
      {R"("iD": "A", "triggerAction": "RUN", "defaultBoost": 6, "climb": 6)", R"(A: "run" differs)"},
      {R"("iD": "A", "triggerAction": "CLIMB_WALLRUN", "defaultBoost": 6, "climb": 6, "wallrun": 5)",
          R"(A: "wallrun" differs)"},
      {R"("iD": "A", "triggerAction": "WALLRUN", "growthPerLevel": 1, "climbGrowth": 1)",
          R"(A: "wallrunGrowth" differs)"},
  };
  for (const auto& [gadget, complaint] : cases) {
    write("builtin/Meta/Gadgets.list",
        "{\"files\": {\"GadgetConfigAsset.asset\": {\"type\": \"GadgetConfigAsset\", \"values\": [\n{" + gadget +
            "}]}}}");
    const std::string complaints = pack();
    if (complaint.empty())
      EXPECT_EQ(complaints, "");
    else
      EXPECT_NE(complaints.find("Gadgets.list:2: error: " + complaint), std::string::npos) << complaints;
  }
}

TEST_F(Packer, ListsAndRecipesMakeFiles) {
  write("things/archive.json", R"({"prefix": "Assets/Things/"})");
  write("things/balls/many.list", R"({"rows": [{"name": "Easy"}, {"name": "Hard"}], "each": {"n": {"from": 1, "to": 2}},
      "files": {"{name}{n}.template": {"name": "{name}", "scale": "{n}", "children": [{"each": {"part": ["A", "B"]}, "element": {"name": "{part}{n}"}}]},
      "{name}{n}.png": {"width": 8, "height": 8}}})");
  write("things/box.mesh.recipe", R"({"shape": "Box"})");
  ASSERT_EQ(pack(), "");
  const engine::ArchiveFile archive(folder / "packed/things");
  std::string names;
  // Entry paths begin with the prefix from archive.json, here 14 characters. The expected list
  // also fixes their order and lower case.
  for (const auto& entry : archive.entries()) names += entry.path.substr(archive.prefix().size()) + ' ';
  EXPECT_EQ(names,
      "balls/easy1.png balls/easy1.template balls/easy2.png balls/easy2.template balls/hard1.png "
      "balls/hard1.template balls/hard2.png balls/hard2.template box.mesh ");
  const auto text = archive.read(archive.entries()[*archive.find("balls/Hard2.template")]);
  // One byte stands before the text, so the comparison starts at the second. A value that is just
  // "{n}" becomes the number 2, while "{part}{n}" becomes the text A2.
  EXPECT_EQ(std::string(text.begin(), text.end()).substr(1),
      R"({"name":"Hard","scale":2,"children":[{"name":"A2"},{"name":"B2"}]})");
}

TEST_F(Packer, CommentsAndTheLastLineBreakOfATextAreLeftOut) {
  write("things/archive.json", "// where they lie\n{\"prefix\": \"\"}");
  // Two of the // lie inside the string, one after an escaped quote that does not end it. Only the
  // // behind the closing brace starts a comment.
  write("things/a.template", "{\"name\": \"a//b\\\"//\"}// the end");
  write("things/names.txt", "Ann // Bob\nCy\n");
  ASSERT_EQ(pack(), "");
  const engine::ArchiveFile archive(folder / "packed/things");
  const auto packed = [&](std::string_view path) {
    const auto bytes = archive.read(archive.entries()[*archive.find(path)]);
    return std::string(bytes.begin(), bytes.end());
  };
  EXPECT_THAT(packed("a.template"), testing::EndsWith("{\"name\": \"a//b\\\"//\"}"));
  EXPECT_THAT(packed("names.txt"), testing::EndsWith("Ann // Bob\nCy"));
}

TEST_F(Packer, APatternWaitsForRowsThatItsListGives) {
  write("things/archive.json", R"({"prefix": ""})");
  // size comes from an earlier element of the list and limbs from the row, so the inner rows can
  // be filled in only when the row is known. L and R with size 2 give L2 and R2.
  write("things/a.list", R"([{"with": {"size": 2}}, {"rows": [{"limbs": [{"side": "L"}, {"side": "R"}]}],
      "files": {"a.template": {"children": [{"rows": "{limbs}", "element": {"name": "{side}{size}"}}]}}}])");
  ASSERT_EQ(pack(), "");
  const engine::ArchiveFile archive(folder / "packed/things");
  const auto text = archive.read(archive.entries().at(0));
  EXPECT_EQ(std::string(text.begin(), text.end()).substr(1), R"({"children":[{"name":"L2"},{"name":"R2"}]})");
}

TEST_F(Packer, GroupsOfSharedShapesArePlacedRepeatedAndMirroredWithTheirFacesOutward) {
  // The outline is an L with an area of 2 * 1 + 1 * 2 = 4. The list that uses it sets the depth to
  // 2.
  write("builtin/town/props.shared", R"([{"with": {"hook":
    {"shape": "Prism", "outline": [[0, 0], [2, 0], [2, 1], [1, 1], [1, 3], [0, 3]], "size": [1, 1, "{depth}"]}}}])");
  write("builtin/town/a.list",
      R"([{"with": {"depth": 2}}, {"use": "props.shared"}, {"files": {"../hooks.mesh": {"parts": [
    {"position": [5, 0, 0], "size": [1, 2, 1], "count": 2, "step": [0, 0, 10], "mirror": true, "parts": "{hook}"}]}}}])");
  ASSERT_EQ(pack(), "");
  engine::ApplicationSettings settings;
  settings.contentFolder = folder / "packed";
  settings.bootScene.clear();
  const engine::Application application(settings);
  const auto mesh = engine::Builtin::load<engine::Mesh>("hooks.mesh");
  ASSERT_TRUE(mesh);
  // The hook is 2 wide, 3 high and reaches from -1 to 1 in depth. At x = 5 it ends at 7 and its
  // mirror image at -7, the doubled height is 6, and the copy 10 further on ends at z = 11.
  EXPECT_EQ(mesh->bounds.min, engine::Vector3(-7, 0, -1));
  EXPECT_EQ(mesh->bounds.max, engine::Vector3(7, 6, 11));
  float volume = 0;
  for (std::size_t i = 0; i < mesh->triangles.size(); i += 3) {
    const auto corner = [&](std::size_t n) { return mesh->vertices[mesh->triangles[i + n]]; };
    // The order of the corners decides where this points. Mirroring alone would turn that order
    // round, so the mirrored copies need it reversed.
    const engine::Vector3 outward = (corner(1) - corner(0)).cross(corner(2) - corner(0));
    EXPECT_GT(outward.dot(mesh->normals[mesh->triangles[i]]), 0);
    // The signed volume of the tetrahedron between triangle and origin. Over closed shapes these
    // add up to the enclosed volume, positive only with faces outward: 4 * 2 * 2 = 16 for each of
    // the four hooks.
    volume += corner(0).dot(outward) / 6;
  }
  EXPECT_NEAR(volume, 4 * 16, 0.01f);
}

TEST_F(Packer, AWrongBlockPictureFailsWithItsLine) {
  const auto packBlock = [this](const std::string& id, const std::string& lane, const std::string& more = "") {
    write("builtin/a.blocks.asset.recipe",
        "{" + more +
            R"("legend": {"#": {"ObjectType": "Obstacle_H2", "AssetName": "wall", "joins": [1, 2]},
           "Z": {"ObjectType": "Obstacle_Zipline_Start", "AssetName": "rope"}, )"
            R"("F": {"ObjectType": "Obstacle_Trigger", "AssetName": "line", "finish": true}},
           "blocks": [{"id": ")" +
            id + "\", \"lanes\": [\"....\",\n\"" + lane + "\",\n\"....\"]}]}");
    return pack();
  };
  const std::string race = R"("race": true,)";
  // Each round expects the complaint about one template and then supplies it for the rounds and
  // cases that follow. joins [1, 2] needs wall-1 and wall-2, and the rope is needed although no
  // lane holds a Z.
  for (const std::string piece : {"H2/wall-1", "H2/wall-2", "Zipline_Start/rope", "Trigger/line"}) {
    EXPECT_THAT(packBlock("FINISH", "##.F", race), testing::HasSubstr("there is no template Obstacle_" + piece));
    write("builtin/Kit/Obstacle_" + piece + ".template", "{}");
  }
  EXPECT_EQ(packBlock("FINISH", "##.F", race), "");
  const struct {
    std::string id, lane, more, complaint;
  } cases[] = {
      {"A", "..q.", "", ":4: error: A: unknown character 'q'"},
      {"A", "...", "", ":4: error: A: this lane has 3 cells, the first 4"},
      {"A", "###.", "", ":4: error: A: there is no '#' of 3 cells"},
      {"A", ".Z..", "", ":4: error: A: a rope has no end"},
      {"FINISH", "..F.", "", ":4: error: FINISH: a finish line lies at least 15 m"},
      {"FINISH", "....", "", ":3: error: a FINISH block needs a finish line"},
      {"A", "....", race, ":1: error: a race needs a FINISH block"},
      {"A",
          "....",
          R"("scenery": {"roadside": [{"object": {"ObjectType": "Obstacle_H1", "AssetName": "flag"}}]},)",
          ":1: error: \"AssetName\": there is no template Obstacle_H1/flag"},
  };
  for (const auto& [id, lane, more, complaint] : cases) {
    const std::string complaints = packBlock(id, lane, more);
    EXPECT_NE(complaints.find("a.blocks.asset.recipe" + complaint), std::string::npos) << complaints;
  }

  // The last case left a wrong recipe here, which would add its own complaint to the next run.
  fs::remove(folder / "content/builtin/a.blocks.asset.recipe");
  write("builtin/BlockGroups.asset.recipe", R"({"type": "BlockGroupsAsset", "blockGroups": [
      {"GroupId": "one", "blocksName": ["A", "FINISH"]},
      {"GroupId": "two", "blocksName": ["FINISH", "A"]}]})");
  EXPECT_NE(pack().find("BlockGroups.asset.recipe:3: error: a race needs one FINISH block"), std::string::npos);
}

// Harmonics above half the sample rate would fold back to notes that nobody wrote.
TEST_F(Packer, SawAndSquareTonesHoldNothingButTheirHarmonics) {
  // The recipe text repeats this number, so both must change together. At 44100 samples a second,
  // for example, the 18th harmonic, 22266, would fold to 21834, just above the 17th at 21029.
  constexpr int note = 1237;  // hertz; its folded harmonics lie between the true ones
  write("things/archive.json", R"({"prefix": ""})");
  for (const std::string wave : {"Saw", "Square"})
    write(
        "things/" + wave + ".wav.recipe", R"({"length": 1, "tones": [[")" + wave + R"(", 0, 1, 1237, 0, 0.5, 0, 0]]})");
  ASSERT_EQ(pack(), "");
  const engine::ArchiveFile archive(folder / "packed/things");
  for (const engine::ArchiveFile::Entry& entry : archive.entries()) {
    const auto clip = engine::AudioClip::fromWave(archive.read(entry));
    const double count = static_cast<double>(clip->samples().size());
    // The power of the part at `frequency`, which fits into the second a whole number of times.
    const auto powerAt = [&](int frequency) {
      std::complex<double> sum;
      for (double angle = 0; const std::int16_t sample : clip->samples())
        sum += std::polar(static_cast<double>(sample), angle += 2 * std::numbers::pi * frequency / clip->sampleRate());
      // A sine of amplitude A gives a mean of size A / 2, so twice its square is A * A / 2, its
      // power as whole measures it.
      return 2 * std::norm(sum / count);
    };
    double whole = 0, harmonics = 0;
    for (const double sample : clip->samples()) whole += sample * sample / count;
    for (int frequency = note; frequency < clip->sampleRate() / 2; frequency += note) harmonics += powerAt(frequency);
    // A pure sine would have all its power at the note. An ideal saw has about 0.61 of it there,
    // an ideal square 0.81.
    EXPECT_LT(powerAt(note), 0.9 * whole) << entry.path << " has no overtones";
    EXPECT_GT(harmonics, 0.9999 * whole) << entry.path << " has false notes";
  }
}

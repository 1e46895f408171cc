/*
 * Checks what the registration macros make known about a class at run time: its fields, and
 * operations that can be called by name. Crane derives from Lever, so the tests see how both lists
 * are inherited. Operations get an array of arguments in which each parameter picks the member
 * that suits its type.
 */
#include "engine/base/Registration.hpp"
#include "engine/scene/SceneObject.hpp"
#include "tests/support/TestWorld.hpp"

#include <gtest/gtest.h>

using namespace engine;

namespace {

ENUM(Speed, std::uint8_t, Slow, Fast)

class Lever : public Behaviour {
public:
  void pull(int times) { pulled += times; }

  int pulled = 0;
  FIELDS(pulled)
};
COMPONENT(Lever, Behaviour);
OPERATION(Lever, pull);

class Crane : public Lever {
public:
  void lift(const std::string& what, Speed speed, float height, Ref<SceneObject> target) {
    done = what + " " + nameOf(speed) + " " + std::to_string(toInt(speed)) + " " + target->name();
    lifted_ = height;
  }

  std::string done;

private:
  float lifted_ = 0;
  FIELDS(lifted_)
};
COMPONENT(Crane, Lever);
OPERATION(Crane, lift);

}  // namespace

TEST(ClassInfo, KnowsTheFieldsOfTheBasesFirst) {
  std::string names;
  // The underscore at the end of lifted_ is not part of the registered name.
  for (const FieldInfo& field : ClassInfo::find("Crane")->record().fields) names.append(field.name).append(" ");
  EXPECT_EQ(names, "enabled pulled lifted ");
  EXPECT_EQ(ClassInfo::find("crane"), nullptr);
}

TEST(ClassInfo, CallsOperationsByName) {
  TestWorld world;
  const auto crane = SceneObject::create("load")->addComponent<Crane>();
  // The first argument carries both a text and a number: lift reads "box" from it, and pull,
  // called with the same array, reads 2.
  OperationArgument arguments[4];
  arguments[0].text = "box";
  arguments[0].integer = 2;
  arguments[1].integer = 1;
  arguments[2].number = 3;
  arguments[3].object = crane->object();
  const Operation* lift = crane->classInfo().findOperation("lift");
  ASSERT_TRUE(lift);
  EXPECT_EQ(lift->parameterCount, 4);
  EXPECT_EQ(lift->parameters[1], Operation::Parameter::Enumeration);
  lift->call(*crane, arguments);
  EXPECT_EQ(crane->done, "box Fast 1 load");
  // Found through the derived class. The other way round, Lever knows nothing of lift.
  crane->classInfo().findOperation("pull")->call(*crane, arguments);
  EXPECT_EQ(crane->pulled, 2);
  EXPECT_EQ(classInfo<Lever>().findOperation("lift"), nullptr);
}

/*
 * Moves a door in and out of a player's reach and checks when ContactLog hears of it. The log
 * appends the name of what was touched to a shared string, and after() returns what two frames
 * added. The steps build on each other, so their order matters.
 */
#include "engine/base/Registration.hpp"
#include "engine/physics/Collider.hpp"

#include "tests/support/TestWorld.hpp"

#include <gtest/gtest.h>

#include <string>

using namespace engine;

namespace {

std::string contacts;

class ContactLog : public Behaviour {
public:
  void onTrigger(Ref<Collider> other) override { contacts += other->name() + " "; }
};
COMPONENT(ContactLog, Behaviour);

std::string after(TestWorld& world, const std::function<void()>& change) {
  // The change comes before the clearing, so only what the frames tell is counted. Two frames show
  // a repeated call as "Door Door ".
  change();
  contacts.clear();
  world.frames(2);
  return contacts;
}

TEST(Contacts, AreToldOnceWhenTheyBegin) {
  TestWorld world;
  const auto player = SceneObject::create("Player");
  player->addComponent<SphereCollider>();
  // A second sphere on the same object: the door is still told once, and the spheres do not tell
  // of each other.
  player->addComponent<SphereCollider>()->setCenter({0, 0.1f, 0});
  const auto log = player->addComponent<ContactLog>();
  const auto door = SceneObject::create("Door");
  const auto doorBox = door->addComponent<BoxCollider>();
  const auto place = [&](float z) { door->transform().setPosition({0, 0, z}); };

  EXPECT_EQ(after(world, [&] { place(5); }), "");
  EXPECT_EQ(after(world, [&] { place(0.9f); }), "Door ");
  EXPECT_EQ(after(world, [&] { place(0.8f); }), "");
  EXPECT_EQ(after(world, [&] { doorBox->setEnabled(false); }), "");
  EXPECT_EQ(after(world, [&] { doorBox->setEnabled(true); }), "Door ");
  EXPECT_EQ(after(world, [&] { log->setEnabled(false), place(5); }), "");
  EXPECT_EQ(after(world, [&] { place(0); }), "");
  // The contact began while the log was off, so it is told now.
  EXPECT_EQ(after(world, [&] { log->setEnabled(true); }), "Door ");
}

}  // namespace

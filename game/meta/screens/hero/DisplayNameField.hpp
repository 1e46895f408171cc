#pragma once

namespace engine {
class InputField;
}

// Shows the player's name in this field and saves what is typed there. An empty one is refused.
void editDisplayNameIn(engine::InputField& field);

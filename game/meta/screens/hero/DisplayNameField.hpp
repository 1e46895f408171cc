#pragma once

namespace engine {
class InputField;
}

// Shows the player's name in `field` and saves what is typed there. If the field is left blank, the saved name returns.
void editDisplayNameIn(engine::InputField& field);

/*
 * Keeps the number in the engine's preferences, under one key that getter and setter share.
 */
#include "game/devtools/debug/AbTestOverrider.hpp"

#include "engine/content/Preferences.hpp"

static constexpr const char* key = "AB_TEST_OVERRIDE";

std::int32_t AbTestOverrider::Value() { return engine::Preferences::getInt(key, -1); }

void AbTestOverrider::SetValue(std::int32_t value) { engine::Preferences::setInt(key, value); }

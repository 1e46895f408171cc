#pragma once

#include "engine/content/Asset.hpp"
#include "engine/graphics/Shader.hpp"
#include "engine/time/Routine.hpp"

#include <string>
#include <vector>

namespace engine {
class Material;
class RenderTexture;
}  // namespace engine

// Shaders that must be ready before anything is drawn with them.
struct ShaderWarmup {
  struct ShaderInfo {
    engine::Asset<engine::Shader> Shader;
    std::vector<std::string> Keywords;
    FIELDS(Shader, Keywords)
  };

  std::vector<ShaderInfo> ShaderInfos;
  FIELDS(ShaderInfos)

  // Draws once with each shader, and once more with each of its keywords. Takes about 5 ms per frame.
  engine::Routine WarmupShaders() const { return warmUp(ShaderInfos); }
  // Draws once. `keyword` is used only in error messages.
  static void WarmupShader(const engine::Asset<engine::RenderTexture>& target,
      const engine::Material& material,
      const std::string& keyword = {});

private:
  static engine::Routine warmUp(std::vector<ShaderInfo> infos);
};

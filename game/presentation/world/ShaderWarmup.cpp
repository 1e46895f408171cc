#include "game/presentation/world/ShaderWarmup.hpp"

#include "engine/graphics/Graphics.hpp"
#include "engine/graphics/Material.hpp"
#include "engine/graphics/Mesh.hpp"
#include "engine/graphics/Texture.hpp"
#include "engine/time/Clocks.hpp"
#include "engine/time/Time.hpp"
#include "game/framework/core/Log.hpp"

using engine::Graphics;

static constexpr double secondsPerFrame = 0.005;

static void warmUpShader(const engine::Asset<engine::RenderTexture>& target,
    const engine::Asset<engine::Mesh>& mesh,
    const engine::Asset<engine::Shader>& shader,
    const std::string& keyword) {
  const std::string what = " keyword " + (keyword.empty() ? "null" : "'" + keyword + "'");
  if (!shader) {
    Log::WriteError("material with null shader" + what);
    return;
  }
  const auto material = engine::Material::create(shader);
  if (!keyword.empty()) material->enableKeyword(keyword);
  const auto previous = Graphics::activeTarget();
  Graphics::setActiveTarget(target);
  if (!Graphics::drawMeshNow(*mesh, engine::Matrix4(), engine::Matrix4(), *material))
    Log::WriteError("setPass call failed '" + shader->name() + "'" + what);
  Graphics::setActiveTarget(previous);
}

engine::Routine ShaderWarmup::warmUp(std::vector<ShaderInfo> infos) {
  if (infos.empty()) co_return;
  const auto target = engine::RenderTexture::create(8, 8, 32);
  if (!target) {
    Log::WriteError("Cannot create render texture");
    co_return;
  }
  const auto mesh = engine::Mesh::quad();
  double frameStart = engine::Time::now();
  for (ShaderInfo& info : infos) {
    info.Keywords.insert(info.Keywords.begin(), std::string());
    for (const std::string& keyword : info.Keywords) {
      warmUpShader(target, mesh, info.Shader, keyword);
      if (!engine::Clocks::isFixed() && engine::Time::now() - frameStart < secondsPerFrame) continue;
      co_await engine::nextFrame;
      frameStart = engine::Time::now();
    }
  }
}

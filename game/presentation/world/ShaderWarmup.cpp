/*
 * Draws a quad with each shader variant into an 8 by 8 target, so that the work of first use
 * happens here. warmUp() is a routine that owns its copy of the list and spreads the draws over
 * frames; WarmupShader() does a single draw and puts the former render target back.
 */
#include "game/presentation/world/ShaderWarmup.hpp"

#include "engine/graphics/Graphics.hpp"
#include "engine/graphics/Material.hpp"
#include "engine/graphics/Mesh.hpp"
#include "engine/graphics/Texture.hpp"
#include "engine/time/Clocks.hpp"
#include "engine/time/Time.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/resources/ResLoadBase.hpp"

using engine::Graphics;

static constexpr double secondsPerFrame = 0.005;

void ShaderWarmup::WarmupShader(
    const engine::Asset<engine::RenderTexture>& target, const engine::Material& material, const std::string& keyword) {
  const std::string what = "' keyword " + (keyword.empty() ? "null" : "'" + keyword + "'");
  if (!material.shader()) return Log::WriteError("material with null shader '" + material.name() + what);
  const auto previous = Graphics::activeTarget();
  Graphics::setActiveTarget(target);
  if (!Graphics::drawMeshNow(*engine::Mesh::quad(), engine::Matrix4(), engine::Matrix4(), material))
    Log::WriteError("setPass call failed '" + material.shader()->name() + what);
  Graphics::setActiveTarget(previous);
}

engine::Routine ShaderWarmup::warmUp(std::vector<ShaderInfo> infos) {
  if (infos.empty()) co_return;
  const auto target = engine::RenderTexture::create(8, 8, 32);
  if (!target) {
    Log::WriteError("Cannot create render texture");
    co_return;
  }
  double frameStart = engine::Time::now();
  for (ShaderInfo& info : infos) {
    // The empty keyword stands for the shader without keywords, so 2 keywords give 3 draws.
    info.Keywords.insert(info.Keywords.begin(), std::string());
    for (const std::string& keyword : info.Keywords) {
      // A new material for each draw keeps earlier keywords from staying enabled.
      const auto material = ResLoadBase::InstantiateMaterial(info.Shader);
      if (!keyword.empty()) material->enableKeyword(keyword);
      WarmupShader(target, *material, keyword);
      // With draws of 2 ms, the third passes 5 ms and ends the frame; with a fixed clock, every
      // draw does.
      if (!engine::Clocks::isFixed() && engine::Time::now() - frameStart < secondsPerFrame) continue;
      co_await engine::nextFrame;
      frameStart = engine::Time::now();
    }
  }
}

/*
 * Picks the GL program for a material and sends it the material's state and values. `bind` joins
 * the keywords of shader, material, global values and caller, strips those that make no
 * difference, and fetches the program for the resulting set, compiling it at first use. The
 * variables at the top remember what is bound, so that binding the same material and picture again
 * costs almost nothing; `forget` clears that memory. World data travel separately, through a
 * uniform buffer at binding point 0 that `link` connects to each program. `setFirstBone` writes to
 * the current program and so belongs after a successful `bind`.
 */
#include "engine/graphics/Programs.hpp"

#include "engine/base/Log.hpp"
#include "engine/graphics/GlobalValues.hpp"
#include "engine/graphics/GpuDevice.hpp"
#include "engine/graphics/Material.hpp"

#define GL_GLEXT_PROTOTYPES
#include <GL/glcorearb.h>

#include <memory>
#include <vector>

namespace engine {

namespace {

// A program that failed to link stays in the list with name 0, so the same keywords are not
// compiled again at each draw.
struct Program {
  struct Value {
    // Points into the list that `shaderProperties()` returns, so that list has to stay in place as
    // long as the programs.
    const ShaderProperty* property;
    GLint location;
    int unit;  // of a texture
  };
  std::uint32_t keywords = 0;
  GLuint name = 0;  // 0: could not be compiled
  std::vector<Value> values;
  // Location -1 means that the program does not use the value.
  GLint mainTextureArea = -1;
  GLint firstBone = -1;
};

// `current` points to one of these programs. The separate allocations keep its address valid when
// the vector grows.
std::vector<std::unique_ptr<Program>> programs;
GLuint worldBuffer = 0;

bool castingShadows = false;
bool severalSamples = false;

// What is bound at present.
const Program* current = nullptr;
// Compared by address alone: values changed after a bind are not sent by binding the same material
// and picture again, unless `forget` or a change of program comes between.
const Material* currentMaterial = nullptr;
const Texture* currentPicture = nullptr;

// Returns the shader even if it failed to compile. Linking then fails too, and `link` leaves the
// program's name at 0.
GLuint compile(GLenum stage, const std::string& source) {
  const GLuint shader = glCreateShader(stage);
  const char* text = source.c_str();
  glShaderSource(shader, 1, &text, nullptr);
  glCompileShader(shader);
  GLint done = 0;
  glGetShaderiv(shader, GL_COMPILE_STATUS, &done);
  if (!done) {
    char message[2048] = {};
    glGetShaderInfoLog(shader, sizeof message, nullptr, message);
    logError(std::string("A shader could not be compiled: ") + message);
  }
  return shader;
}

void link(Program& program) {
  const GLuint vertex = compile(GL_VERTEX_SHADER, vertexShaderSource(program.keywords));
  const GLuint fragment = compile(GL_FRAGMENT_SHADER, fragmentShaderSource(program.keywords));
  const GLuint name = glCreateProgram();
  glAttachShader(name, vertex);
  glAttachShader(name, fragment);
  glLinkProgram(name);
  // An attached shader is only marked here; GL frees it together with the program.
  glDeleteShader(vertex);
  glDeleteShader(fragment);
  GLint done = 0;
  glGetProgramiv(name, GL_LINK_STATUS, &done);
  if (!done) {
    glDeleteProgram(name);
    return;
  }
  program.name = name;
  // `glUniform1i` writes to the program in use, so this has to precede the assignments of texture
  // units below.
  glUseProgram(name);
  const GLuint world = glGetUniformBlockIndex(name, "World");
  if (world != GL_INVALID_INDEX) glUniformBlockBinding(name, world, 0);
  // Units go only to textures that the linked program really uses. If it uses a texture, a float
  // and another texture, they get 0, -1 and 1. Units 14 and 15 are taken by the shadow map and the
  // bones, so the count must stay below 14.
  int unit = 0;
  for (const ShaderProperty& property : shaderProperties()) {
    const GLint location = glGetUniformLocation(name, std::string(property.name).c_str());
    if (location < 0) continue;
    const bool isTexture = property.kind == ShaderProperty::Kind::Texture;
    if (isTexture) glUniform1i(location, unit);
    program.values.push_back({&property, location, isTexture ? unit++ : -1});
  }
  program.mainTextureArea = glGetUniformLocation(name, "mainTextureArea");
  program.firstBone = glGetUniformLocation(name, "firstBone");
  // GL ignores a write to location -1, so programs without bones or shadows need no check.
  glUniform1i(glGetUniformLocation(name, "boneRows"), boneTextureUnit);
  glUniform1i(glGetUniformLocation(name, "shadowMap"), shadowTextureUnit);
}

const Program& programFor(std::uint32_t keywords) {
  for (const auto& program : programs)
    if (program->keywords == keywords) return *program;
  programs.push_back(std::make_unique<Program>());
  // `link` builds the sources from the keywords, so they must be set first.
  programs.back()->keywords = keywords;
  link(*programs.back());
  return *programs.back();
}

std::uint32_t keywordsOf(const Shader& shader) {
  std::uint32_t keywords = (shader.lit ? bit(Keyword::Lit) : 0) | (shader.fog ? bit(Keyword::Fog) : 0) |
                           (shader.bend ? bit(Keyword::Bend) : 0) |
                           (shader.blend == Shader::Blend::Additive ? bit(Keyword::Additive) : 0);
  for (const std::string& keyword : shader.keywords) keywords |= keywordBit(keyword);
  // A limit of 0 or less means no limit. With a limit of 200, a shader of detail 300 loses the
  // keyword and one of detail 200 keeps it.
  const int limit = Graphics::shaderDetailLimit();
  if (limit > 0 && shader.detail > limit) keywords &= ~bit(Keyword::AnimatedObject);
  return keywords;
}

void setState(const Shader& shader, std::uint32_t keywords) {
  const auto set = [](GLenum state, bool on) { on ? glEnable(state) : glDisable(state); };
  set(GL_CULL_FACE, !shader.doubleSided);
  set(GL_DEPTH_TEST, shader.testsDepth || shader.writesDepth);
  // GL writes no depth while the depth test is off. A shader that writes depth without testing it
  // therefore keeps the test on, with a comparison that always passes.
  glDepthFunc(shader.testsDepth ? GL_LEQUAL : GL_ALWAYS);
  glDepthMask(shader.writesDepth);
  set(GL_SAMPLE_ALPHA_TO_COVERAGE, keywords & bit(Keyword::Dissolve) && severalSamples);
  set(GL_BLEND, shader.blend != Shader::Blend::Opaque);
  switch (shader.blend) {
    case Shader::Blend::Opaque: break;
    case Shader::Blend::Transparent:
      // Alpha has its own factors so that coverage adds up in the target: 0.5 drawn over 0.5 gives
      // 0.5 + 0.5 * 0.5 = 0.75. The color factors would give 0.5.
      glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
      break;
    // The alpha factors zero and one leave the target's alpha as it was, here and for Multiply.
    case Shader::Blend::Additive: glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE, GL_ZERO, GL_ONE); break;
    case Shader::Blend::Multiply: glBlendFuncSeparate(GL_DST_COLOR, GL_ZERO, GL_ZERO, GL_ONE); break;
  }
}

}  // namespace

// The only class that reads a material's values besides Material.
class MaterialBinder {
public:
  static std::uint32_t keywords(const Material& material) {
    // A negative number means that the bits are not yet worked out. Whatever changes the
    // material's keywords has to make it negative again, and bit 31 must stay free for this.
    if (material.keywordBits_ < 0) {
      std::uint32_t bits = 0;
      for (const std::string& keyword : material.keywords_) bits |= keywordBit(keyword);
      material.keywordBits_ = static_cast<std::int32_t>(bits);
    }
    return static_cast<std::uint32_t>(material.keywordBits_);
  }

  // Returns keywords that leave out the work for a texture or gloss that the material does not have. A software driver
  // pays for every line of a program in every pixel, even in hidden ones.
  static std::uint32_t savings(const Material& material, const Texture* picture) {
    constexpr std::int32_t gloss = Graphics::propertyId("_Gloss");
    const MaterialTexture* main = find(material.textures_, Material::mainTexture);
    const bool textured = picture || (main && main->texture) || GlobalValues::findTexture(Material::mainTexture);
    // A missing gloss does not count as zero, because `setValues` then takes it from the global
    // values or the property's default.
    const auto* ownGloss = find(material.floats_, gloss);
    return (textured ? 0 : bit(Keyword::Untextured)) | (ownGloss && ownGloss->value == 0 ? bit(Keyword::Matt) : 0);
  }

  // Expects the program to be in use. The material's own value wins over the global one, and the
  // property's `missing` value comes last.
  static void setValues(const Material& material, const Program& program, const Texture* picture) {
    if (program.mainTextureArea >= 0) {
      const MaterialTexture* main = find(material.textures_, Material::mainTexture);
      // The scale and offset belong to the material's own texture, so a replacing picture is shown
      // whole, with scale 1 and offset 0.
      if (main && !picture)
        glUniform4f(program.mainTextureArea, main->scale.x, main->scale.y, main->offset.x, main->offset.y);
      else
        glUniform4f(program.mainTextureArea, 1, 1, 0, 0);
    }
    for (const Program::Value& value : program.values) {
      const std::int32_t id = value.property->id;
      switch (value.property->kind) {
        case ShaderProperty::Kind::Texture: {
          const MaterialTexture* own = find(material.textures_, id);
          if (picture && id == Material::mainTexture)
            GpuTextures::bind(value.unit, picture, true);
          else if (own && own->texture)
            GpuTextures::bind(value.unit, own->texture.get(), own->clamp);
          else
            GpuTextures::bind(value.unit, GlobalValues::findTexture(id));
          break;
        }
        case ShaderProperty::Kind::Float: {
          const auto* own = find(material.floats_, id);
          const Vector4* global = GlobalValues::find(id);
          glUniform1f(value.location, own ? own->value : global ? global->x : value.property->missing.x);
          break;
        }
        case ShaderProperty::Kind::Vector: {
          Vector4 v = value.property->missing;
          if (const auto* color = find(material.colors_, id))
            v = {color->value.r, color->value.g, color->value.b, color->value.a};
          else if (const auto* vector = find(material.vectors_, id))
            v = vector->value;
          else if (const Vector4* global = GlobalValues::find(id))
            v = *global;
          glUniform4f(value.location, v.x, v.y, v.z, v.w);
          break;
        }
      }
    }
  }

private:
  template <class T> static const T* find(const std::vector<T>& list, std::int32_t property) {
    for (const T& entry : list)
      if (entry.property() == property) return &entry;
    return nullptr;
  }
};

bool Programs::bind(const Material& material, std::uint32_t extra, const Texture* picture) {
  static const Asset<Shader> lit = Shader::find("Lit");
  const Shader& shader = material.shader() ? *material.shader() : *lit;
  std::uint32_t keywords = keywordsOf(shader) | MaterialBinder::keywords(material) | GlobalValues::keywords() | extra;
  // The order of these steps matters: each reads bits that earlier ones may have removed or added.
  // Dropping bits without effect also lets more materials share a program.
  if (keywords & bit(Keyword::FlatWorld) || extra & bit(Keyword::Ui)) keywords &= ~bit(Keyword::Bend);
  if (!(keywords & bit(Keyword::Fog))) keywords &= ~bit(Keyword::ImageBasedFog);
  // It has done its work by removing Bend, and would otherwise lead to a second, equal program.
  keywords &= ~bit(Keyword::FlatWorld);
  keywords |= MaterialBinder::savings(material, picture);
  // Has to follow `savings`, which may add Matt, and precede the test of Shadowed below.
  if (!(keywords & bit(Keyword::Lit))) keywords &= ~(bit(Keyword::Shadowed) | bit(Keyword::Matt));
  if (keywords & bit(Keyword::Dissolve) && !severalSamples) keywords |= bit(Keyword::Dithered);
  if (keywords & bit(Keyword::Shadowed) && !severalSamples) keywords |= bit(Keyword::SharpShadow);
  // Just two keywords survive, so the shadow map needs at most four programs.
  if (castingShadows)
    keywords = (keywords & (bit(Keyword::Skinned) | bit(Keyword::Cutout))) | bit(Keyword::ShadowCaster);

  if (!current || current->keywords != keywords) {
    current = &programFor(keywords);
    // Uniform values are stored in each program, so another program needs the material's values
    // even if the material is the same.
    currentMaterial = nullptr;
    if (current->name) glUseProgram(current->name);
  }
  // The failed program stays current, so the next bind with the same keywords ends here without a
  // search.
  if (!current->name) return false;
  if (currentMaterial != &material || currentPicture != picture) {
    setState(shader, keywords);
    MaterialBinder::setValues(material, *current, picture);
    currentMaterial = &material;
    currentPicture = picture;
  }
  return true;
}

void Programs::setWorld(const WorldBlock& world) {
  // The buffer is made at the first call, when a GL context must exist. Replacing its whole
  // storage each time lets earlier draws keep the data they were issued with.
  if (worldBuffer == 0) glGenBuffers(1, &worldBuffer);
  glBindBuffer(GL_UNIFORM_BUFFER, worldBuffer);
  glBufferData(GL_UNIFORM_BUFFER, sizeof world, &world, GL_STREAM_DRAW);
  glBindBufferBase(GL_UNIFORM_BUFFER, 0, worldBuffer);
}

void Programs::setFirstBone(int bone) {
  if (current) glUniform1i(current->firstBone, bone);
}

// Keywords depend on this setting, as they do on the one in `setSamples`, so both make the next
// `bind` start afresh.
void Programs::setCastingShadows(bool casting) {
  castingShadows = casting;
  forget();
}

void Programs::setSamples(int samples) {
  severalSamples = samples > 1;
  forget();
}

// Changes nothing in GL; it only keeps the next `bind` from skipping steps.
void Programs::forget() {
  current = nullptr;
  currentMaterial = nullptr;
  currentPicture = nullptr;
}

}  // namespace engine

/*
 * Finds, loads and keeps the assets of open archives and of the builtin content. Loads of files
 * end in Contents::load, which makes an asset once per entry and loader and hands the loader a
 * ContentReferences, whose resolve may load further assets in turn. Background requests only read
 * files on other threads; the polling call to done() finishes them, because the shared lists and
 * maps have no lock and must stay on the main thread. openArchives holds weak pointers, so an
 * archive closes when its last owner lets go.
 */
#include "engine/content/Archive.hpp"

#include "engine/base/Log.hpp"
#include "engine/base/LowerCase.hpp"
#include "engine/content/AssetCircles.hpp"
#include "engine/content/AssetLoaders.hpp"
#include "engine/content/ContentFiles.hpp"
#include "engine/content/Template.hpp"
#include "engine/content/UnusedAssets.hpp"
#include "engine/time/Clocks.hpp"
#include "engine/time/Time.hpp"

#include <algorithm>
#include <future>

namespace engine {

namespace {

// The contents of all open archives, in the order in which they were opened.
std::vector<std::weak_ptr<Archive::Contents>>& openArchives() {
  static auto& archives = *new std::vector<std::weak_ptr<Archive::Contents>>;
  return archives;
}

template <class Work> auto inBackground(Work work) -> std::future<decltype(work())> {
  // A packaged_task cannot be copied; the shared pointer makes the lambda copyable. An exception
  // from `work` is kept in the future and thrown by get().
  auto task = std::make_shared<std::packaged_task<decltype(work())()>>(std::move(work));
  auto result = task->get_future();
  runInBackground([task] { (*task)(); });
  return result;
}

// Whether the main thread may use the result in this frame. With a fixed frame length it waits for the result.
template <class Result> bool isReady(const std::future<Result>& result, std::int32_t requestedIn) {
  // Even finished work counts as not ready in the frame of the request, so callers wait at least
  // one frame however fast the thread was.
  if (Time::frameCount() == requestedIn) return false;
  if (Clocks::isFixed()) result.wait();
  return result.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
}

std::string_view withoutFolderAndExtension(std::string_view path) {
  // Without a slash rfind gives npos, and npos + 1 is 0, so nothing is removed.
  // "ui/door.open.json" gives "door.open".
  path.remove_prefix(path.rfind('/') + 1);
  return path.substr(0, path.rfind('.'));
}

// Finds a builtin file by its path, or by its name without extension. For a name it is the first file that can be
// loaded as a `type`.
ContentFile findBuiltin(std::string_view name, const ClassInfo& type) {
  const auto& home = Archive::Contents::builtin();
  if (!home) return {};
  if (const auto entry = home->file->find(name); entry && AssetLoader::find(home->file->entries()[*entry].path, type))
    return {home, *entry};
  const auto& entries = home->file->entries();
  // For "Door" this looks from "door." on: "door.json" can match, while "door.fr.json" is skipped
  // for its second dot.
  const std::string beginning = lowerCase(name) + '.';
  auto at = std::lower_bound(
      entries.begin(), entries.end(), beginning, [](const auto& entry, const auto& path) { return entry.path < path; });
  for (; at != entries.end() && at->path.starts_with(beginning); ++at)
    if (at->path.find('.', beginning.size()) == std::string::npos && AssetLoader::find(at->path, type))
      return {home, static_cast<std::uint32_t>(at - entries.begin())};
  return {};
}

}  // namespace

// --- open archives

Archive::Contents::Contents(std::shared_ptr<const ArchiveFile> opened)
    : file(opened),
      ahead(std::make_shared<ReadAhead>(opened)) {
  for (const auto& entry : file->entries()) names.push_back(entry.path);
  // Only an archive with the manifest as its single file has a list. A damaged list throws here,
  // so the archive does not open.
  if (names.size() != 1 || names[0] != manifestPath) return;
  const auto bytes = file->read(file->entries()[0]);
  listed = readManifest({reinterpret_cast<const char*>(bytes.data()), bytes.size()});
}

Archive::Contents::~Contents() {
  std::vector<Asset<AssetObject>> assets;
  for (auto& [key, loaded] : assets_)
    if (loaded.asset) assets.push_back(std::move(loaded.asset));
  releaseAssets(std::move(assets));
}

std::shared_ptr<Archive::Contents>& Archive::Contents::builtin() {
  static auto& contents = *new std::shared_ptr<Contents>;
  return contents;
}

void Archive::Contents::openBuiltin(const std::filesystem::path& file) {
  builtin() = std::make_shared<Contents>(ArchiveFile::open(file));
}

Asset<AssetObject> Archive::Contents::load(std::uint32_t entry, const ClassInfo& type) {
  const std::string& path = names[entry];
  const AssetLoader* const loader = AssetLoader::find(path, type);
  if (!loader) return nullptr;
  // The entry exists before the loader runs. If a reference leads back to this asset, the nested
  // call finds it and returns what the loader has put into `made` so far, instead of loading
  // without end. The map must keep its elements in place, because nested loads add to it while
  // `made` is in use.
  const auto [known, isNew] = assets_.try_emplace({entry, loader});
  known->second.askedFor = true;
  Asset<AssetObject>& made = known->second.asset;
  if (isNew) {
    try {
      ContentReferences references(this);
      const ReadFile read = loader->readsBytes() ? ahead->take(entry) : ReadFile();
      loader->load({path, read.bytes, references, read.json, read.decoded}, made);
      if (made) {
        made->setName(withoutFolderAndExtension(path));
        made->setPath(path);
      }
    } catch (const std::exception& error) {
      ContentCheck::problem(path, error.what());
      // The empty entry stays in the map, so a later load returns null without reading the file
      // and reporting the problem again.
      made = nullptr;
    }
  }
  // The key holds the loader but not the type, so a known asset may be of another class than the
  // caller wants.
  return made && made->classInfo().derivesFrom(type) ? made : nullptr;
}

void Archive::Contents::unload(const std::unordered_set<const AssetObject*>& assets) {
  std::erase_if(assets_, [&](const auto& known) {
    if (!assets.contains(known.second.asset.get())) return false;
    const auto& [entry, loader] = known.first;
    if (loader->readsBytes()) ahead->allowAgain(entry);
    return true;
  });
}

void Archive::Contents::gather(std::vector<AssetObject*>& all, std::vector<AssetObject*>& askedFor) {
  for (auto& [key, loaded] : assets_) {
    if (!loaded.asset) continue;
    all.push_back(loaded.asset.get());
    // Clears the mark, so the next call reports only what was asked for after this one.
    if (std::exchange(loaded.askedFor, false)) askedFor.push_back(loaded.asset.get());
  }
}

std::size_t unloadUnusedAssets(Unloading which) {
  std::vector<std::shared_ptr<Archive::Contents>> homes;
  for (const auto& archive : openArchives())
    if (auto home = archive.lock()) homes.push_back(std::move(home));
  if (Archive::Contents::builtin()) homes.push_back(Archive::Contents::builtin());

  std::vector<AssetObject*> all, spared;
  // Gathers from all archives before deciding, because an asset may be in use only by one from
  // another archive.
  for (const auto& home : homes) home->gather(all, spared);
  if (which == Unloading::All) spared.clear();
  const std::vector<AssetObject*> unused = cutOffUnused(all, spared);
  // These pointers are only compared, never followed, since unload may free the assets.
  const std::unordered_set<const AssetObject*> going(unused.begin(), unused.end());
  for (const auto& home : homes) home->unload(going);
  return unused.size();
}

ContentFile ContentFile::find(std::string_view path, const ClassInfo& type, const Archive::Contents* first) {
  ContentFile found;
  for (const auto& archive : openArchives()) {
    const auto home = archive.lock();
    // Without `first` the archive opened earliest wins. If A, B and C all have the path and
    // `first` is C, A is found, B is skipped and C replaces A. Builtin content comes last, even if
    // `first` is the builtin archive.
    if (!home || (found && home.get() != first)) continue;
    const auto entry = home->file->find(path);
    if (entry && AssetLoader::find(home->names[*entry], type)) found = {home, *entry};
  }
  return found ? found : findBuiltin(path, type);
}

std::shared_ptr<Archive> Archive::open(const std::filesystem::path& file, const ContentHash* expected) {
  try {
    return adopt(ArchiveFile::open(file, expected));
  } catch (const std::exception& error) {
    logError(error.what());
    return nullptr;
  }
}

std::shared_ptr<Archive> Archive::adopt(std::shared_ptr<const ArchiveFile> file) {
  const std::shared_ptr<Archive> archive(new Archive);
  archive->contents_ = std::make_shared<Contents>(std::move(file));
  // Closing an archive leaves its expired pointer in the list until another archive is opened.
  std::erase_if(openArchives(), [](const auto& known) { return known.expired(); });
  openArchives().push_back(archive->contents_);
  return archive;
}

Archive::Archive() = default;
Archive::~Archive() = default;

bool Archive::isCached(std::string_view, const ContentHash&) { return true; }
const std::vector<Archive::Listed>& Archive::listed() const { return contents_->listed; }
const std::vector<std::string>& Archive::names() const { return contents_->names; }

Asset<AssetObject> Archive::load(std::string_view path, const ClassInfo& type) {
  const auto entry = contents_->file->find(path);
  return entry ? contents_->load(*entry, type) : nullptr;
}

Asset<AssetObject> Builtin::load(std::string_view name, const ClassInfo& type) {
  const ContentFile file = findBuiltin(name, type);
  return file ? file.home->load(file.entry, type) : nullptr;
}

void Builtin::unload(const Asset<AssetObject>& asset) {
  if (const auto& home = Archive::Contents::builtin(); home && asset) home->unload({asset.get()});
}

// --- in the background

struct ArchiveRequest::State {
  std::int32_t requestedIn = Time::frameCount();
  std::future<std::shared_ptr<const ArchiveFile>> file;
  std::shared_ptr<Archive> archive;
  bool done = false;
};

ArchiveRequest Archive::openAsync(const std::filesystem::path& file, const ContentHash* expected) {
  ArchiveRequest request;
  request.state_ = std::make_shared<ArchiveRequest::State>();
  // Copies the hash, because `expected` may be gone when the thread runs.
  const std::optional<ContentHash> hash = expected ? std::optional(*expected) : std::nullopt;
  request.state_->file = inBackground([file, hash]() -> std::shared_ptr<const ArchiveFile> {
    return ArchiveFile::open(file, hash ? &*hash : nullptr);
  });
  return request;
}

bool ArchiveRequest::done() const {
  if (!state_ || state_->done) return true;
  if (!isReady(state_->file, state_->requestedIn)) return false;
  // Set before get(), which may be called only once. After an exception the request counts as
  // done, with a null archive.
  state_->done = true;
  try {
    state_->archive = Archive::adopt(state_->file.get());
  } catch (const std::exception& error) {
    logError(error.what());
  }
  return true;
}
float ArchiveRequest::progress() const { return done() ? 1.0f : 0.0f; }
std::shared_ptr<Archive> ArchiveRequest::archive() const { return state_ && done() ? state_->archive : nullptr; }

struct AssetLoad::State {
  std::int32_t requestedIn = Time::frameCount();
  std::weak_ptr<Archive::Contents> home;  // a load whose archive is closed ends with null
  std::uint32_t entry = 0;
  const ClassInfo& type;
  std::future<void> read;
  Asset<AssetObject> asset;
  bool done = false;

  State(const ContentFile& file, const ClassInfo& wanted) : home(file.home), entry(file.entry), type(wanted) {
    // `read` stays invalid, which tells done() that there is nothing to load.
    if (!file) return;
    // `at` counts in the asset's own archive, so that one goes first; the others follow in the
    // order in which ContentFile::find looks through them. The work shares ownership of these
    // ReadAheads, so an archive may be closed meanwhile.
    std::vector<std::shared_ptr<ReadAhead>> archives = {file.home->ahead};
    for (const auto& open : openArchives())
      if (const auto other = open.lock(); other && other != file.home) archives.push_back(other->ahead);
    if (const auto& other = Archive::Contents::builtin(); other && other != file.home) archives.push_back(other->ahead);
    read = inBackground([archives, at = entry] { ReadAhead::follow(archives, at); });
  }
};

AssetLoad Archive::Contents::startLoad(const ContentFile& file, const ClassInfo& type) {
  AssetLoad load;
  load.state_ = std::make_shared<AssetLoad::State>(file, type);
  return load;
}
AssetLoad Archive::loadAsync(std::string_view path, const ClassInfo& type) {
  const auto entry = contents_->file->find(path);
  return Contents::startLoad(entry ? ContentFile{contents_, *entry} : ContentFile{}, type);
}
AssetLoad Builtin::loadAsync(std::string_view name, const ClassInfo& type) {
  return Archive::Contents::startLoad(findBuiltin(name, type), type);
}

bool AssetLoad::done() const {
  if (!state_ || state_->done) return true;
  State& state = *state_;
  if (!state.read.valid()) return state.done = Time::frameCount() != state.requestedIn;
  if (!isReady(state.read, state.requestedIn)) return false;
  state.done = true;
  // The thread has only read ahead. The asset is made here, or taken from the map if it has been
  // loaded meanwhile.
  if (const auto home = state.home.lock()) state.asset = home->load(state.entry, state.type);
  return true;
}
float AssetLoad::progress() const { return done() ? 1.0f : 0.0f; }
Asset<AssetObject> AssetLoad::asset() const { return state_ && done() ? state_->asset : nullptr; }

// --- references

Object* ContentReferences::resolve(std::string_view text, const ValueInfo& field) {
  const ClassInfo& wanted = field.target();
  const bool isAsset = field.kind == ValueKind::Asset;
  // A field that is no asset names a template and gets its root or a component found on it.
  const ClassInfo& type = isAsset ? wanted : classInfo<Template>();
  if (const ContentFile file = ContentFile::find(text, type, home_)) {
    const auto asset = file.home->load(file.entry, type);
    if (isAsset && asset) return asset.get();  // the archive keeps it
    if (const auto source = assetCast<Template>(asset); source && source->root()) {
      if (wanted.derivesFrom(classInfo<SceneObject>())) return source->root().get();
      if (Component* const component = source->root()->findComponent(wanted)) return component;
    }
  } else if (const AssetLoader* const named = isAsset ? AssetLoader::findNamed(wanted) : nullptr) {
    static auto& known = *new std::map<std::pair<std::string, const AssetLoader*>, Asset<AssetObject>>;
    Asset<AssetObject>& made = known[{std::string(text), named}];
    // No file was found for this name, so the loader makes the asset from the name alone. It is
    // kept for the whole program; after a failure the next call tries again.
    if (!made) named->load({text, {}, *this, {}, {}}, made);
    if (made) return made.get();
  }
  // Also reached if the file was found but did not load, or if its template lacks the wanted
  // component.
  const std::string problem = "there is no " + std::string(wanted.name) + " \"" + std::string(text) + "\"";
  if (ContentCheck::strict) throw std::runtime_error(problem);
  logWarning(problem);
  return nullptr;
}

const Archive::Contents* ContentReferences::homeOf(const AssetFile& file) {
  // Holds only for an AssetFile made with a ContentReferences, as in Contents::load and resolve.
  return static_cast<const ContentReferences&>(file.references).home_;
}

std::string ContentReferences::describe(const Object* target) {
  const auto* const asset = dynamic_cast<const AssetObject*>(target);
  return asset ? asset->path() : std::string();
}

}  // namespace engine

/*
 * Shares the reading of archive files between a background thread and the main thread. The
 * background side claims an unread entry, reads it without holding the lock and puts the result in
 * a map. `take` marks the entry as taken and hands out that result, or reads the file itself
 * without waiting for a read that is under way. A result that arrives after `take` is dropped, so
 * an entry may be read twice but is not left in the map.
 */
#include "engine/content/ReadAhead.hpp"

#include "engine/base/JsonDocument.hpp"
#include "engine/content/AssetLoaders.hpp"

#include <condition_variable>
#include <deque>
#include <thread>

namespace engine {

namespace {

ReadFile readNow(const ArchiveFile& archive, const ArchiveFile::Entry& entry) {
  ReadFile file;
  file.bytes = archive.read(entry);
  const std::string_view text(reinterpret_cast<const char*>(file.bytes.data()), file.bytes.size());
  const auto begin = text.find_first_not_of(" \t\r\n");
  // The first character that is not blank decides: only a text that begins with a brace is parsed
  // here.
  if (begin != std::string_view::npos && text[begin] == '{') {
    try {
      file.json = std::make_shared<JsonValue>(parseJson(text));
    } catch (const JsonError&) {
      // The loader reports what is wrong, or uses the text as it is.
    }
  } else if (const auto* const loader = AssetLoader::find(entry.path, classInfo<AssetObject>())) {
    file.decoded = loader->decode(file.bytes);
    // The raw bytes are dropped only after a successful decode. If `decode` returns null, they
    // stay for the loader.
    if (file.decoded) file.bytes = {};
  }
  return file;
}

template <class Visit> void visitTexts(const JsonValue& value, const Visit& visit) {
  if (value.kind == JsonValue::Kind::Text) visit(value.text);
  for (const JsonValue& item : value.items) visitTexts(item, visit);
}

class Worker {
public:
  void run(std::function<void()> task) {
    {
      const std::lock_guard lock(mutex_);
      tasks_.push_back(std::move(task));
    }
    wake_.notify_one();
  }

private:
  void work(const std::stop_token& stop) {
    while (true) {
      std::unique_lock lock(mutex_);
      // After a stop request this still returns true while tasks are queued, so they are finished
      // before the thread ends. A task must not throw, since that would end the program.
      if (!wake_.wait(lock, stop, [this] { return !tasks_.empty(); })) return;
      const auto task = std::move(tasks_.front());
      tasks_.pop_front();
      lock.unlock();
      task();
    }
  }

  std::mutex mutex_;
  std::condition_variable_any wake_;
  std::deque<std::function<void()>> tasks_;
  // Declared last: the thread starts after the members it uses exist, and is stopped and joined
  // before they are destroyed.
  std::jthread thread_{[this](const std::stop_token& stop) { work(stop); }};
};

}  // namespace

ReadAhead::ReadAhead(std::shared_ptr<const ArchiveFile> file)
    : file_(std::move(file)),
      states_(file_->entries().size()) {}

ReadFile ReadAhead::take(std::uint32_t entry) {
  {
    const std::lock_guard lock(mutex_);
    states_[entry] = State::Taken;
    // Extracting removes the entry from the map, so the result is handed out once.
    if (auto known = files_.extract(entry)) return std::move(known.mapped());
  }
  return readNow(*file_, file_->entries()[entry]);
}

void ReadAhead::allowAgain(std::uint32_t entry) {
  const std::lock_guard lock(mutex_);
  states_[entry] = State::Unread;
}

bool ReadAhead::claim(std::uint32_t entry) {
  const std::lock_guard lock(mutex_);
  if (states_[entry] != State::Unread) return false;
  states_[entry] = State::Reading;
  return true;
}

void ReadAhead::put(std::uint32_t entry, ReadFile file) {
  const std::lock_guard lock(mutex_);
  // The main thread may have taken the file meanwhile.
  if (states_[entry] == State::Reading) files_.emplace(entry, std::move(file));
}

void ReadAhead::follow(const std::vector<std::shared_ptr<ReadAhead>>& archives, std::uint32_t entry) {
  struct Place {
    ReadAhead* archive;
    std::uint32_t entry;
  };
  std::vector<Place> open = {{archives.front().get(), entry}};
  // A text may look like a reference without being one. This limit in bytes keeps files that nobody takes from filling
  // the memory.
  std::size_t budget = std::size_t{64} << 20;
  while (!open.empty()) {
    // A copy, because the visit below adds to `open` and may move its elements.
    const Place place = open.back();
    open.pop_back();
    const ArchiveFile::Entry& file = place.archive->file_->entries()[place.entry];
    // The size is checked before claiming, so a file that is too large stays unread. With 24 MiB
    // left, one of 30 MiB is skipped and one of 10 MiB is still read. A failed claim also ends
    // circular references.
    if (file.size > budget || !place.archive->claim(place.entry)) continue;
    budget -= file.size;
    try {
      ReadFile read = readNow(*place.archive->file_, file);
      if (read.json)
        visitTexts(*read.json, [&](const std::string& text) {
          if (text.find('.') == std::string::npos) return;
          if (const auto own = place.archive->file_->find(text)) return open.push_back({place.archive, *own});
          for (const auto& archive : archives)
            if (const auto other = archive->file_->find(text)) return open.push_back({archive.get(), *other});
        });
      place.archive->put(place.entry, std::move(read));
    } catch (const std::exception&) {
      // The file is read again when it is needed, and the damage is reported then.
    }
  }
}

void runInBackground(std::function<void()> task) {
  static Worker worker;
  worker.run(std::move(task));
}

}  // namespace engine

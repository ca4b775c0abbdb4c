#include "engine/Files.h"
#include "engine/Context.h"
#include "engine/Log.h"
#include "engine/StartOptions.h"
#include <algorithm>
#include <cerrno>
#include <chrono>
#include <cstdlib>
#include <cstring>
#include <fcntl.h>
#include <filesystem>
#include <fstream>
#include <unistd.h>

namespace fs = std::filesystem;

namespace {
constexpr std::string_view unfinishedMark = ".unfinished-";

struct DataFolder {
    fs::path path = State<StartOptions>().dataFolder;
    bool isTemporary = path.empty();

    DataFolder()
    {
        if (!isTemporary) {
            DeleteLeftovers();
            return;
        }
        std::string name = fs::temp_directory_path() / "quorvane-XXXXXX";
        path = mkdtemp(name.data()) ? name : "";
    }
    // Of programs that were killed while they wrote. Another one may be writing now.
    void DeleteLeftovers() const
    {
        std::error_code error;
        for (fs::recursive_directory_iterator file(path, error), end; !error && file != end; file.increment(error))
            if (std::error_code gone;
                file->path().filename().string().find(unfinishedMark) != std::string::npos
                && fs::file_time_type::clock::now() - file->last_write_time(gone) > std::chrono::hours(1))
                fs::remove(file->path(), gone);
    }
    ~DataFolder()
    {
        std::error_code error;
        if (isTemporary && !path.empty())
            fs::remove_all(path, error);
    }
};

bool Fail(std::string_view what, std::string_view name)
{
    const int reason = errno;
    Log::Error("[Files] Can't " + std::string(what) + " " + std::string(name) + ": " + std::strerror(reason));
    errno = reason;
    return false;
}

bool WriteAll(int file, std::string_view bytes)
{
    while (!bytes.empty()) {
        const ssize_t count = write(file, bytes.data(), bytes.size());
        if (count < 0 && errno != EINTR)
            return false;
        bytes.remove_prefix(static_cast<std::size_t>(std::max<ssize_t>(count, 0)));
    }
    return true;
}
}

std::string Files::Path(std::string_view name)
{
    const fs::path path = name;
    const bool leavesFolder = path.is_absolute() || std::find(path.begin(), path.end(), "..") != path.end() || name.find('\0') != name.npos;
    const fs::path& folder = State<DataFolder>().path;
    return leavesFolder || name.empty() || folder.empty() ? "" : (folder / path).string();
}

std::string Files::UsualFolder()
{
    const char* const data = std::getenv("XDG_DATA_HOME");
    const char* const home = std::getenv("HOME");
    return data && *data == '/' ? std::string(data) + "/quorvane" : std::string(home ? home : ".") + "/.local/share/quorvane";
}

std::optional<std::string> Files::Read(std::string_view name)
{
    const std::string path = Path(name);
    std::error_code error;
    if (!fs::is_regular_file(path, error))
        return std::nullopt;
    std::ifstream file(path, std::ios::binary);
    std::string bytes(fs::file_size(path, error), '\0');
    if (error || !file.read(bytes.data(), static_cast<std::streamsize>(bytes.size()))) {
        Fail("read", name);
        return std::nullopt;
    }
    return bytes;
}

bool Files::Write(std::string_view name, std::string_view bytes)
{
    const std::string path = Path(name);
    if (path.empty())
        errno = EPERM;
    return (!path.empty() && Replace(path, { &bytes, 1 })) || Fail("write", name);
}

bool Files::Overwrite(std::string_view name, std::string_view bytes)
{
    const int file = open(Path(name).c_str(), O_WRONLY | O_CLOEXEC);
    const bool isWritten = file >= 0 && WriteAll(file, bytes) && ftruncate(file, static_cast<off_t>(bytes.size())) == 0 && fsync(file) == 0;
    if (file >= 0)
        close(file);
    return isWritten || Fail("write", name);
}

bool Files::Replace(const std::string& path, std::span<const std::string_view> pieces)
{
    std::error_code error;
    fs::create_directories(fs::path(path).parent_path(), error);
    if (error) {
        errno = error.value();
        return false;
    }
    // A name of its own for each attempt: two programs may use one folder.
    std::string unfinished = path + std::string(unfinishedMark) + "XXXXXX";
    const int file = mkstemp(unfinished.data());
    if (file < 0)
        return false;
    bool isWritten = std::ranges::all_of(pieces, [file](std::string_view piece) { return WriteAll(file, piece); }) && fsync(file) == 0;
    isWritten = close(file) == 0 && isWritten && std::rename(unfinished.c_str(), path.c_str()) == 0;
    if (!isWritten) {
        const int reason = errno;
        std::remove(unfinished.c_str());
        errno = reason;
    }
    return isWritten;
}

bool Files::Delete(std::string_view name)
{
    std::error_code error;
    return fs::is_regular_file(Path(name), error) && fs::remove(Path(name), error);
}

std::vector<std::string> Files::List(std::string_view folder, std::string_view ending)
{
    std::vector<std::string> names;
    std::error_code error;
    for (const auto& entry : fs::directory_iterator(Path(folder), error))
        if (const std::string name = entry.path().filename(); name.ends_with(ending) && entry.is_regular_file(error))
            names.push_back(fs::path(folder) / name);
    std::sort(names.begin(), names.end());
    return names;
}

#include "engine/Zip.h"
#include <memory>
#include <stdexcept>
#include <zip.h>

namespace {
using Archive = std::unique_ptr<zip_t, decltype(&zip_discard)>;

Archive Open(zip_source_t* source, int flags)
{
    Archive archive(source ? zip_open_from_source(source, flags, nullptr) : nullptr, &zip_discard);
    if (!archive)
        zip_source_free(source);
    return archive;
}

bool ReadEntry(zip_t* archive, zip_uint64_t place, std::string& bytes)
{
    const std::unique_ptr<zip_file_t, decltype(&zip_fclose)> file(zip_fopen_index(archive, place, 0), &zip_fclose);
    // In pieces, because the length that an archive claims may be a lie.
    char piece[1 << 16];
    zip_int64_t count = file ? 0 : -1;
    while (file && (count = zip_fread(file.get(), piece, sizeof piece)) > 0)
        bytes.append(piece, static_cast<std::size_t>(count));
    return count == 0;
}
}

std::optional<std::vector<Zip::Entry>> Zip::Read(std::string_view bytes)
{
    const Archive archive = Open(zip_source_buffer_create(bytes.data(), bytes.size(), 0, nullptr), ZIP_RDONLY);
    if (!archive || bytes.empty())
        return std::nullopt;
    std::vector<Entry> entries;
    const zip_int64_t count = zip_get_num_entries(archive.get(), 0);
    for (zip_uint64_t place = 0; place < static_cast<zip_uint64_t>(count); place++) {
        const char* const name = zip_get_name(archive.get(), place, 0);
        if (!name)
            return std::nullopt;
        Entry entry{ name, {} };
        if (entry.name.ends_with('/')) // a folder
            continue;
        if (!ReadEntry(archive.get(), place, entry.bytes))
            return std::nullopt;
        entries.push_back(std::move(entry));
    }
    return entries;
}

std::string Zip::Write(const std::vector<Entry>& entries)
{
    zip_source_t* const target = zip_source_buffer_create(nullptr, 0, 0, nullptr);
    zip_source_keep(target); // outlives the archive
    const std::unique_ptr<zip_source_t, decltype(&zip_source_free)> kept(target, &zip_source_free);
    Archive archive = Open(target, ZIP_CREATE | ZIP_TRUNCATE);
    const auto check = [&](bool isGood) {
        if (!isGood)
            throw std::runtime_error("an archive can't be written: " + std::string(archive ? zip_strerror(archive.get()) : "no memory"));
    };
    check(static_cast<bool>(archive));
    for (const Entry& entry : entries) {
        const zip_int64_t place =
            zip_file_add(archive.get(), entry.name.c_str(), zip_source_buffer(archive.get(), entry.bytes.data(), entry.bytes.size(), 0), ZIP_FL_ENC_UTF_8);
        check(place >= 0);
        zip_file_set_mtime(archive.get(), static_cast<zip_uint64_t>(place), 0, 0);
    }
    check(zip_close(archive.get()) == 0);
    (void)archive.release(); // closing has freed it

    std::string bytes;
    zip_stat_t facts;
    if (zip_source_open(target) == 0 && zip_source_stat(target, &facts) == 0) {
        bytes.resize(facts.size);
        bytes.resize(static_cast<std::size_t>(std::max<zip_int64_t>(zip_source_read(target, bytes.data(), bytes.size()), 0)));
        zip_source_close(target);
    }
    return bytes;
}

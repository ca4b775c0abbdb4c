#include "start/GameDataCache.h"
#include "data/JsonUtils.h"
#include "data/MetaInfoManager.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/Parallel.h"
#include "engine/Zip.h"
#include "framework/ConfirmPopup.h"
#include "framework/InputBlockers.h"
#include "framework/SaveUtils.h"
#include "network/ConnectionScreens.h"
#include "network/NetworkAPI.h"
#include "network/OsCrypto.h"
#include <cerrno>
#include <fstream>
#include <sstream>
#include <stdexcept>
#include <system_error>

namespace {
using TableTexts = MetaInfoManager::TableTexts;
constexpr std::string_view folder = "GameData", checksumKey = "game_data_checksum", sumKey = "game_data_sum";

std::string TableOf(std::string_view path) // "GameData/ItemInfo.json": ItemInfo
{
    path.remove_prefix(path.find_last_of('/') + 1);
    return std::string(path.substr(0, path.find('.')));
}
std::string FileOf(const std::string& table) { return std::string(folder) + "/" + table + ".json"; }

// The archive's key is a part of its name: 32 letters behind the first four.
std::string KeyOf(const std::string& url)
{
    const std::string file = url.substr(url.find_last_of('/') + 1);
    constexpr std::size_t begin = 4, length = 32;
    if (file.size() < begin + length)
        throw std::runtime_error("The archive's name holds no key");
    return file.substr(begin, length);
}

// Of two tables with the same name the first one counts. One that can't be read must not replace a good one.
TableTexts UnZip(const std::string& bytes)
{
    const auto entries = Zip::Read(bytes);
    if (!entries || entries->empty())
        throw std::runtime_error("The downloaded file is no archive");
    TableTexts tables;
    for (const Zip::Entry& entry : *entries) {
        std::string_view text = entry.bytes;
        if (constexpr std::string_view byteOrderMark = "\xEF\xBB\xBF"; text.starts_with(byteOrderMark))
            text.remove_prefix(byteOrderMark.size());
        Json::Parse(text);
        tables.try_emplace(TableOf(entry.name), text);
    }
    return tables;
}

// Of all tables, so that stored ones which have lost or changed anything are known.
std::int64_t SumOf(const TableTexts& tables)
{
    std::size_t sum = tables.size();
    for (const auto& [table, text] : tables)
        sum += std::hash<std::string>()(table) * 31 ^ std::hash<std::string>()(text);
    return static_cast<std::int64_t>(sum);
}

// Until the last file is written there is no checksum, so a folder that is half written is never taken for a whole one.
Task<> SaveGameDataToFiles(const TableTexts& tables, const std::string& checksum)
{
    ServerSaveUtils::ForgetGameData();
    for (const std::string& file : Files::List(folder, ".json"))
        if (!tables.contains(TableOf(file)))
            Files::Delete(file);
    std::vector<std::pair<std::string, std::string_view>> files;
    for (const auto& [table, text] : tables)
        files.emplace_back(Files::Path(FileOf(table)), text);
    co_await InBackground([&] { // side by side: the disk takes its time for each
        std::atomic<int> failure = 0;
        Parallel(static_cast<int>(files.size()), [&](int i) {
            if (!Files::Replace(files[i].first, { &files[i].second, 1 }))
                failure = errno;
        });
        if (failure)
            throw std::system_error(failure, std::generic_category(), "The tables can't be written");
    });
    SaveUtils::Set(sumKey, SumOf(tables));
    SaveUtils::Set(checksumKey, checksum);
    SaveUtils::Save();
}

// Nothing unless they are as they were written.
TableTexts ReadGameData(const std::vector<std::string>& paths, std::int64_t sum)
{
    TableTexts tables;
    for (const std::string& path : paths) {
        std::ostringstream text;
        text << std::ifstream(path, std::ios::binary).rdbuf();
        tables.try_emplace(TableOf(path), std::move(text).str());
    }
    if (SumOf(tables) != sum)
        tables.clear();
    return tables;
}
}

void ServerSaveUtils::ForgetGameData()
{
    SaveUtils::DeleteKey(checksumKey);
    SaveUtils::Save();
}

Task<bool> ServerSaveUtils::OnSuccessGameDataInfo(NetworkReturnObject reply, std::function<void()> onTold)
{
    TableTexts tables;
    std::string trouble = "game data download failed";
    try {
        if (reply.isSuccess && reply.returnValue.IsObject()) {
            const std::string url = JsonUtils::GetString(reply.returnValue, "game_data_url");
            const std::string checksum = JsonUtils::GetString(reply.returnValue, "game_data_checksum");
            if (checksum == SaveUtils::Get(checksumKey, std::string())) {
                std::vector<std::string> paths;
                for (const std::string& file : Files::List(folder, ".json"))
                    paths.push_back(Files::Path(file));
                co_await InBackground([&, sum = SaveUtils::Get(sumKey, std::int64_t{})] { tables = ReadGameData(paths, sum); });
            }
            std::string archive;
            if (tables.empty())
                co_await Behind(&IndicatorUtils::Create, &IndicatorUtils::HideIndicator,
                    [&] { return NetworkAPI::DownloadGameData(url, [&](const std::string& body) { archive = body; }); });
            if (!archive.empty()) {
                TableTexts unpacked;
                co_await InBackground([&] { unpacked = UnZip(Ostrelle::OsCrypto::DecryptDataUseKey(archive, KeyOf(url))); });
                co_await SaveGameDataToFiles(unpacked, checksum);
                tables = std::move(unpacked);
            }
        }
    } catch (const std::exception& error) {
        Log::Error(std::string("[ServerSaveUtils] ") + error.what());
        if (const auto* failure = dynamic_cast<const std::system_error*>(&error); failure && failure->code() == std::errc::no_space_on_device)
            trouble = "save_diskFull";
    }
    const bool isThere = !tables.empty();
    if (isThere)
        MetaInfoManager::GameData() = std::move(tables);
    else
        ConfirmPopup::CreatePopup(
            trouble,
            [onTold] {
                if (onTold)
                    onTold();
            },
            {}, UIUtils::DEPTH_70)
            .Forget();
    co_return isThere;
}

Task<bool> ServerSaveUtils::RefreshGameData(std::function<void()> onTold)
{
    std::optional<NetworkReturnObject> description;
    co_await NetworkAPI::GetChartFiles([&](const NetworkReturnObject& reply) { description = reply; });
    const bool isTold = !description && IsEndTold(); // the connection is lost. An empty answer has told nobody
    co_return !isTold && co_await OnSuccessGameDataInfo(description.value_or(NetworkReturnObject()), std::move(onTold));
}

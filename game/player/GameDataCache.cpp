#include "player/GameDataCache.h"
#include "data/JsonUtils.h"
#include "data/MetaInfoManager.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/Zip.h"
#include "framework/ConfirmPopup.h"
#include "framework/SaveUtils.h"
#include "network/NetworkAPI.h"
#include "network/OsCrypto.h"
#include <stdexcept>

namespace {
constexpr std::string_view folder = "GameData", checksumKey = "game_data_checksum", countKey = "game_data_tables";

std::string TableName(std::string_view path) // "GameData/ItemInfo.json": ItemInfo
{
    path.remove_prefix(path.find_last_of('/') + 1);
    return std::string(path.substr(0, path.find('.')));
}

std::string FileName(const std::string& table) { return std::string(folder) + "/" + table + ".json"; }

// The key is part of the file's name: 32 letters behind the first four.
std::string KeyOf(const std::string& url)
{
    const std::string file = url.substr(url.find_last_of('/') + 1);
    constexpr std::size_t begin = 4, length = 32;
    if (file.size() < begin + length)
        throw std::runtime_error("The archive's name holds no key");
    return file.substr(begin, length);
}

// Until the last file is written the store counts as empty, so a half-written one is never taken for a whole one.
void Store(const std::string& url, const std::string& checksum, const std::string& body)
{
    const auto entries = Zip::Read(Ostrelle::OsCrypto::DecryptDataUseKey(body, KeyOf(url)));
    if (!entries || entries->empty())
        throw std::runtime_error("The downloaded file is no archive");
    MetaInfoManager::TableTexts tables;
    for (const Zip::Entry& entry : *entries) {
        Json::Parse(entry.bytes); // a broken table must not replace a good one
        tables.try_emplace(TableName(entry.name), entry.bytes);
    }
    GameDataCache::Forget();
    for (const std::string& file : Files::List(folder, ".json"))
        if (!tables.contains(TableName(file)))
            Files::Delete(file);
    for (const auto& [table, text] : tables)
        if (!Files::Write(FileName(table), text))
            throw std::runtime_error("The tables can't be written");
    SaveUtils::Set(countKey, static_cast<int>(tables.size()));
    SaveUtils::Set(checksumKey, checksum);
    SaveUtils::Save();
    MetaInfoManager::GameData() = std::move(tables);
}

// False when some are gone.
bool Load()
{
    MetaInfoManager::TableTexts tables;
    for (const std::string& file : Files::List(folder, ".json"))
        if (auto text = Files::Read(file))
            tables.try_emplace(TableName(file), std::move(*text));
    const bool isWhole = !tables.empty() && static_cast<int>(tables.size()) >= SaveUtils::Get(countKey, 1);
    if (isWhole)
        MetaInfoManager::GameData() = std::move(tables);
    return isWhole;
}
}

void GameDataCache::Forget()
{
    SaveUtils::DeleteKey(checksumKey);
    SaveUtils::Save();
}

Task<bool> GameDataCache::OnSuccessGameDataInfo(NetworkReturnObject description, std::function<void()> onTold)
{
    bool isThere = false;
    if (description.isSuccess && description.returnValue.IsObject()) {
        const std::string url = JsonUtils::GetString(description.returnValue, "game_data_url");
        const std::string checksum = JsonUtils::GetString(description.returnValue, "game_data_checksum");
        isThere = checksum == SaveUtils::Get(checksumKey, std::string()) && Load();
        if (!isThere)
            try {
                co_await NetworkAPI::DownloadGameData(url, [&](const std::string& body) {
                    Store(url, checksum, body);
                    isThere = true;
                });
            } catch (const std::exception& error) {
                Log::Error(std::string("[GameDataCache] ") + error.what());
            }
    }
    if (!isThere)
        ConfirmPopup::CreatePopup("game data download failed", [onTold] { if (onTold) onTold(); }, {}, UIUtils::DEPTH_70).Forget();
    co_return isThere;
}

#include "player/ServerInfo.h"
#include "data/JsonUtils.h"
#include "network/ServerUtils.h"

void RecordField::Read(const Json& row, std::string_view column, int& value) { value = JsonUtils::GetInt(row, column); }
void RecordField::Read(const Json& row, std::string_view column, std::int64_t& value) { value = JsonUtils::GetLong(row, column); }
void RecordField::Read(const Json& row, std::string_view column, double& value) { value = JsonUtils::GetDouble(row, column); }
void RecordField::Read(const Json& row, std::string_view column, bool& value) { value = JsonUtils::GetBool(row, column); }
void RecordField::Read(const Json& row, std::string_view column, std::string& value) { value = JsonUtils::GetString(row, column); }
void RecordField::Read(const Json& row, std::string_view column, Name& value) { value = JsonUtils::GetString(row, column); }
void RecordField::Read(const Json& row, std::string_view column, DateTime& value) { value = JsonUtils::GetDateTime(row, column); }
void RecordField::Read(const Json& row, std::string_view column, std::vector<std::string>& value) { value = JsonUtils::GetStringList(row, column); }
void RecordField::Read(const Json& row, std::string_view column, std::vector<int>& value) { value = JsonUtils::GetIntList(row, column); }

Json RecordField::Write(const std::vector<std::string>& value) { return ServerUtils::ComputeStringServerStringList(value); }
Json RecordField::Write(const std::vector<int>& value) { return ServerUtils::ComputeStringServerIntList(value); }

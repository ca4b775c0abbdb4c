#include "engine/Kind.h"
#include "engine/Format.h"
#include "engine/GameObject.h"
#include "engine/Log.h"
#include <algorithm>
#include <map>

static std::map<std::string_view, const ComponentKind*>& Registered()
{
    static std::map<std::string_view, const ComponentKind*> kinds;
    return kinds;
}

void ComponentKind::Register(const ComponentKind& kind)
{
    if (!Registered().emplace(kind.name, &kind).second)
        Log::Error("[ComponentKind] Two component classes are called " + std::string(kind.name));
}

const ComponentKind* ComponentKind::Find(std::string_view name)
{
    const auto found = Registered().find(name);
    return found == Registered().end() ? nullptr : found->second;
}

std::vector<const ComponentKind*> ComponentKind::All()
{
    std::vector<const ComponentKind*> all;
    for (const auto& [name, kind] : Registered())
        all.push_back(kind);
    return all;
}

const std::vector<FieldInfo>& ComponentKind::Fields() const
{
    if (!hasFields) {
        hasFields = true;
        fields = makeFields();
    }
    return fields;
}

const FieldInfo* ComponentKind::FindField(std::string_view name) const
{
    const auto found = std::find_if(Fields().rbegin(), Fields().rend(), [&](const FieldInfo& field) { return field.name == name; });
    return found == Fields().rend() ? nullptr : &*found;
}

const OperationInfo* ComponentKind::FindOperation(std::string_view name) const
{
    const auto found = std::find_if(operations.rbegin(), operations.rend(), [&](const OperationInfo& operation) { return operation.name == name; });
    return found == operations.rend() ? nullptr : &*found;
}

void EventBase::CallBound() const
{
    for (const auto present = boundCalls; const BoundCall& bound : present)
        if (bound.target)
            bound.operation->call(*bound.target, bound.argument);
}

GameObject* detail::CopyOf(GameObject* original) { return original && original->copy ? original->copy : original; }

Component* detail::CopyOf(Component* original) { return original && original->copy ? original->copy : original; }

Component* detail::AsComponent(GameObject& element, bool (*fits)(Component&))
{
    for (Component* component : element.Components())
        if (fits(*component))
            return component;
    return nullptr;
}

// --- texts of templates ----------------------------------------------------------------------------------------------

bool FromText(std::string_view text, bool& value)
{
    value = text == "true" || text == "1" || text == "yes";
    return value || text == "false" || text == "0" || text == "no";
}
bool FromText(std::string_view text, int& value) { return ReadNumber(text, value); }
bool FromText(std::string_view text, long long& value)
{
    std::int64_t number = 0;
    const bool isNumber = ReadNumber(text, number);
    value = number;
    return isNumber;
}
bool FromText(std::string_view text, float& value) { return ReadNumber(text, value); }
bool FromText(std::string_view text, double& value) { return ReadNumber(text, value); }
bool FromText(std::string_view text, std::string& value)
{
    value = text;
    return true;
}
bool FromText(std::string_view text, Name& value)
{
    value = text;
    return true;
}

bool FromText(std::string_view text, Vec2& value)
{
    float numbers[2];
    const int count = ReadNumbers(text, numbers, 2);
    value = { numbers[0], numbers[count == 2] };
    return count > 0;
}

bool FromText(std::string_view text, Vec3& value)
{
    float numbers[3] = {};
    const int count = ReadNumbers(text, numbers, 3);
    value = count == 1 ? Vec3{ numbers[0], numbers[0], numbers[0] } : Vec3{ numbers[0], numbers[1], numbers[2] };
    return count > 0;
}

bool FromText(std::string_view text, Color32& value)
{
    if ((text.size() != 7 && text.size() != 9) || text.front() != '#')
        return false;
    std::uint8_t parts[4] = { 0, 0, 0, 255 };
    for (std::size_t i = 0; i * 2 + 1 < text.size(); i++) {
        const char* digits = text.data() + 1 + i * 2;
        if (std::from_chars(digits, digits + 2, parts[i], 16).ptr != digits + 2)
            return false;
    }
    value = { parts[0], parts[1], parts[2], parts[3] };
    return true;
}

bool FromText(std::string_view text, Color& value)
{
    Color32 bytes;
    const bool isColor = FromText(text, bytes);
    if (isColor)
        value = bytes;
    return isColor;
}

#include "engine/FigureData.h"
#include "engine/JsonFile.h"
#include "engine/Kind.h"
#include "engine/Log.h"
#include <algorithm>

using namespace JsonFile;

// Turns the names of the files into numbers.
class FigureReader {
public:
    explicit FigureReader(FigureData& data) : data(data) {}

    bool Read()
    {
        const object figure = JsonFile::Read(data.path.Text() + "/figure.json");
        if (figure.empty())
            return false;
        const Name shared = Text(figure, "skeleton");
        const object skeleton = shared ? JsonFile::Read("figures/skeletons/" + shared.Text() + ".json") : object{};
        data.scale = Number(figure, "scale", 1);
        data.isLit = !data.path.Text().starts_with("figures/effects/");

        ReadBones(List(skeleton, "bones"));
        ReadBones(List(figure, "bones"));
        for (const auto& [bone, place] : Object(figure, "place"))
            if (const int at = Find(boneNames, Key(bone)); at >= 0 && place.is_object())
                Place(data.bones[at], place.as_object());
        for (const value& slot : List(figure, "order").empty() ? List(skeleton, "order") : List(figure, "order"))
            if (slot.is_object())
                ReadSlot(slot.as_object());

        for (const value& sheet : List(figure, "sheets"))
            ReadSheet(Name(Text(&sheet)));
        data.ownSheets = static_cast<int>(data.sheets.size());
        const object& styles = Object(figure, "styles");
        for (const auto& [skin, sheet] : Object(figure, "skins")) {
            data.skins[Key(skin)] = { static_cast<int>(data.sheets.size()), Text(styles, skin) };
            ReadSheet(Name(Text(&sheet)));
        }
        for (const value& skin : List(figure, "wear"))
            data.wear.push_back(Name(Text(&skin)));

        for (const object* file : { &skeleton, &figure })
            for (const auto& [name, clip] : Object(*file, "clips"))
                if (clip.is_object())
                    ReadClip(Key(name), clip.as_object());
        data.partCount = static_cast<int>(partNames.size());
        return true;
    }

private:
    static int Find(const std::vector<Name>& names, Name name)
    {
        const auto found = std::find(names.begin(), names.end(), name);
        return found == names.end() ? -1 : static_cast<int>(found - names.begin());
    }
    int PartNumber(Name name)
    {
        if (name.IsEmpty())
            return -1;
        if (const int known = Find(partNames, name); known >= 0)
            return known;
        partNames.push_back(name);
        return static_cast<int>(partNames.size()) - 1;
    }
    void Complain(const std::string& what) { Log::Error("[FigureData] " + data.path.Text() + ": " + what); }

    static void Place(FigureData::Bone& bone, const object& from)
    {
        bone.place = { Number(from, "x", bone.place.x), Number(from, "y", bone.place.y) };
        bone.angle = Number(from, "angle", bone.angle);
    }
    void ReadBones(const array& bones)
    {
        for (const value& value : bones)
            if (value.is_object()) {
                if (data.bones.size() == FigureData::most)
                    return Complain("too many bones");
                const object& from = value.as_object();
                FigureData::Bone& bone = data.bones.emplace_back();
                Place(bone, from);
                if (const Name parent = Text(from, "parent"); parent && (bone.parent = Find(boneNames, parent)) < 0)
                    Complain("the bone " + parent.Text() + " has to stand before its children");
                boneNames.push_back(Text(from, "name"));
            }
    }

    void ReadSlot(const object& from)
    {
        FigureData::Slot slot;
        const Name name = Text(from, "slot"), bone = Text(from, "bone");
        if ((slot.bone = Find(boneNames, bone)) < 0)
            return Complain("the slot " + name.Text() + " is at no bone called " + bone.Text());
        if (data.slots.size() == FigureData::most)
            return Complain("too many slots");
        slot.part = PartNumber(from.contains("part") ? Name(Text(from, "part")) : name);
        FromText(Text(from, "tint"), slot.tint);
        slot.isGlow = Text(from, "blend") == "add";
        slotNames.push_back(name);
        data.slots.push_back(slot);
    }

    void ReadSheet(Name name)
    {
        FigureData::Sheet& sheet = data.sheets.emplace_back();
        const std::string path = data.path.Text() + "/" + name.Text();
        sheet.picture = Assets::Load<Picture>(path);
        for (const auto& [part, from] : JsonFile::Read(path + ".json")) {
            if (!from.is_object())
                continue;
            const array &cell = List(from.as_object(), "cell"), &pivot = List(from.as_object(), "pivot");
            const Box box{ Number(cell, 0), Number(cell, 1), Number(cell, 2), Number(cell, 3) };
            sheet.parts.push_back({ PartNumber(Key(part)), { sheet.picture.get(), box, Vec2{ Number(pivot, 0), Number(pivot, 1) } - box.Min() } });
        }
    }

    FigureData::Track ReadTrack(FigureData::Track::Kind kind, int of, const value& from)
    {
        static constexpr std::pair<std::string_view, FigureData::Ease> eases[] = { { "linear", FigureData::Ease::Linear }, { "in", FigureData::Ease::In },
            { "out", FigureData::Ease::Out }, { "over", FigureData::Ease::Over }, { "hold", FigureData::Ease::Hold } };
        FigureData::Track track{ kind, of, static_cast<int>(data.keys.size()), 0 };
        const std::size_t count = kind == FigureData::Track::Angle || kind == FigureData::Track::Alpha ? 1 : 2;
        for (const value& entry : List(&from))
            if (entry.is_array()) {
                const array& key = entry.as_array();
                FigureData::Key& read = data.keys.emplace_back(Number(key, 0), FigureData::Ease::Both, Vec2{ Number(key, 1), count == 2 ? Number(key, 2) : 0 });
                if (key.size() > count + 1)
                    for (const auto& [name, ease] : eases)
                        if (Text(key, count + 1) == name)
                            read.ease = ease;
                track.count++;
            }
        return track;
    }

    void ReadClip(Name name, const object& from)
    {
        FigureData::Clip clip;
        clip.name = name;
        clip.length = std::max(0.001f, Number(from, "length"));
        clip.isLooping = Flag(from, "loop");
        for (const auto& [boneName, tracks] : Object(from, "bones")) {
            const int bone = Find(boneNames, Key(boneName));
            if (bone < 0 || !tracks.is_object())
                continue; // another figure of this skeleton has it
            for (const auto& [kind, label] : { std::pair(FigureData::Track::Angle, "angle"), { FigureData::Track::Move, "move" }, { FigureData::Track::Scale, "scale" } })
                if (const value* keys = tracks.as_object().if_contains(label))
                    if (const FigureData::Track track = ReadTrack(kind, bone, *keys); track.count)
                        clip.bones.push_back(track);
        }
        for (const auto& [slotName, tracks] : Object(from, "slots")) {
            const int slot = Find(slotNames, Key(slotName));
            if (slot < 0 || !tracks.is_object())
                continue;
            if (const value* keys = tracks.as_object().if_contains("alpha"))
                if (const FigureData::Track track = ReadTrack(FigureData::Track::Alpha, slot, *keys); track.count)
                    clip.alphas.push_back(track);
            for (const value& key : List(tracks.as_object(), "part"))
                if (key.is_array() && key.as_array().size() > 1)
                    clip.parts.push_back({ Number(key.as_array(), 0), slot, PartNumber(Text(key.as_array(), 1)) });
        }
        for (const value& value : List(from, "events"))
            if (value.is_array() && value.as_array().size() > 1) {
                const array& event = value.as_array();
                clip.events.push_back({ std::clamp(Number(event, 0), 0.0f, clip.length), Text(event, 1), Text(event, 2) });
            }
        data.clips.insert_or_assign(name, std::move(clip));
    }

    FigureData& data;
    std::vector<Name> boneNames, slotNames, partNames;
};

std::shared_ptr<FigureData> FigureData::Read(Name path)
{
    auto data = std::make_shared<FigureData>();
    data->path = path;
    return FigureReader(*data).Read() ? data : nullptr;
}

const FigureData::Clip* FigureData::Look::FindClip(Name name) const
{
    for (const auto& [known, clip] : clips)
        if (known == name)
            return clip;
    return nullptr;
}

std::shared_ptr<const FigureData::Look> FigureData::Wear(const std::vector<Name>& worn) const
{
    std::erase_if(looks, [](const Worn& known) { return known.look.expired(); });
    for (const Worn& known : looks)
        if (known.skins == worn)
            return known.look.lock();

    const auto look = std::make_shared<Look>();
    Name style;
    look->parts.resize(partCount);
    const auto put = [&](const Sheet& sheet) {
        for (const auto& [part, shown] : sheet.parts)
            look->parts[part] = shown;
    };
    for (int i = 0; i < ownSheets; i++)
        put(sheets[i]);
    for (const Name name : worn)
        if (const auto skin = skins.find(name); skin != skins.end()) {
            put(sheets[skin->second.sheet]);
            if (skin->second.style)
                style = skin->second.style;
        }
    for (const auto& [name, clip] : clips) {
        const auto own = style ? clips.find(name.Text() + "_" + style.Text()) : clips.end();
        look->clips.emplace_back(name, own == clips.end() ? &clip : &own->second);
    }
    looks.push_back({ worn, look });
    return look;
}

Vec2 FigureData::Value(const Track& track, float time) const
{
    const Key* key = &keys[track.first];
    const Key* const last = key + track.count - 1;
    while (key != last && key[1].time <= time)
        key++;
    if (key == last || time <= key->time)
        return key->value;
    float t = (time - key->time) / (key[1].time - key->time);
    const float rest = 1 - t;
    switch (key->ease) {
    case Ease::Both: t = t * t * (3 - 2 * t); break;
    case Ease::Linear: break;
    case Ease::In: t = t * t; break;
    case Ease::Out: t = 1 - rest * rest; break;
    case Ease::Over: t = 1 + rest * rest * (1.7f - 2.7f * rest); break;
    case Ease::Hold: return key->value;
    }
    return key->value + (key[1].value - key->value) * t;
}

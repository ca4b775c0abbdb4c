#include "engine/FigureData.h"
#include "engine/Content.h"
#include "engine/Context.h"
#include "engine/Json.h"
#include "engine/Kind.h"
#include "engine/Log.h"
#include <algorithm>
#include <map>

// Bones, poses and movements that many figures share. Reading those of a human takes longer than all that is his own.
static Json Skeleton(const std::string& name)
{
    struct Skeletons {
        std::map<std::string, Json> read;
    };
    const auto [skeleton, isNew] = State<Skeletons>().read.try_emplace(name);
    if (isNew)
        skeleton->second = Content::ReadJson("figures/skeletons/" + name + ".json");
    return skeleton->second;
}

// Turns the names of the files into numbers.
class FigureReader {
public:
    explicit FigureReader(FigureData& data) : data(data) {}

    bool Read()
    {
        const Json figure = Content::ReadJson(data.path.Text() + "/figure.json");
        if (figure.IsMissing())
            return false;
        const std::string& shared = figure["skeleton"].String();
        const Json skeleton = shared.empty() ? Json{} : Skeleton(shared);
        data.scale = figure["scale"].Float(1);
        data.isLit = !data.path.Text().starts_with("figures/effects/");

        ReadBones(skeleton["bones"]);
        ReadBones(figure["bones"]);
        for (const auto& [bone, place] : figure["place"].Members())
            if (const int at = Find(boneNames, bone); at >= 0)
                Place(data.bones[at], place);
        data.head = Find(boneNames, "head");
        for (const Json& slot : figure["order"] ? figure["order"].Items() : skeleton["order"].Items())
            ReadSlot(slot);

        for (const Json& sheet : figure["sheets"].Items())
            ReadSheet(sheet.String());
        data.ownSheets = static_cast<int>(data.sheets.size());
        for (const auto& [skin, sheet] : figure["skins"].Members()) {
            data.skins[skin] = { static_cast<int>(data.sheets.size()), figure["styles"][skin].String() };
            ReadSheet(sheet.String());
        }
        for (const Json& skin : figure["wear"].Items())
            data.wear.push_back(skin.String());

        for (const Json* file : { &skeleton, &figure })
            for (const auto& [name, clip] : (*file)["clips"].Members())
                ReadClip(name, clip);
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

    static void Place(FigureData::Bone& bone, const Json& from)
    {
        bone.place = { from["x"].Float(bone.place.x), from["y"].Float(bone.place.y) };
        bone.angle = from["angle"].Float(bone.angle);
    }
    void ReadBones(const Json& bones)
    {
        for (const Json& from : bones.Items()) {
            if (data.bones.size() == FigureData::most)
                return Complain("too many bones");
            FigureData::Bone& bone = data.bones.emplace_back();
            Place(bone, from);
            if (const std::string& parent = from["parent"].String(); !parent.empty() && (bone.parent = Find(boneNames, parent)) < 0)
                Complain("the bone " + parent + " has to stand before its children");
            boneNames.push_back(from["name"].String());
        }
    }

    void ReadSlot(const Json& from)
    {
        FigureData::Slot slot;
        const std::string &name = from["slot"].String(), &bone = from["bone"].String();
        if ((slot.bone = Find(boneNames, bone)) < 0)
            return Complain("the slot " + name + " is at no bone called " + bone);
        if (data.slots.size() == FigureData::most)
            return Complain("too many slots");
        slot.part = PartNumber(from["part"] ? from["part"].String() : name);
        FromText(from["tint"].String(), slot.tint);
        slot.isGlow = from["blend"].String() == "add";
        slotNames.push_back(name);
        data.slots.push_back(slot);
    }

    void ReadSheet(const std::string& name)
    {
        FigureData::Sheet& sheet = data.sheets.emplace_back();
        const std::string path = data.path.Text() + "/" + name;
        sheet.picture = Assets::Load<Picture>(path);
        const Json parts = Content::ReadJson(path + ".json");
        for (const auto& [part, from] : parts.Members()) {
            const Json &cell = from["cell"], &pivot = from["pivot"];
            const Box box{ cell[0].Float(), cell[1].Float(), cell[2].Float(), cell[3].Float() };
            sheet.parts.push_back({ PartNumber(part), { sheet.picture.get(), box, Vec2{ pivot[0].Float(), pivot[1].Float() } - box.Min() } });
        }
    }

    void ReadTrack(std::vector<FigureData::Track>& tracks, FigureData::Track::Kind kind, int of, const Json& from)
    {
        static constexpr std::pair<std::string_view, FigureData::Ease> eases[] = { { "linear", FigureData::Ease::Linear }, { "in", FigureData::Ease::In },
            { "out", FigureData::Ease::Out }, { "over", FigureData::Ease::Over }, { "hold", FigureData::Ease::Hold } };
        const bool isPair = kind == FigureData::Track::Move || kind == FigureData::Track::Scale;
        const int first = static_cast<int>(data.keys.size());
        for (const Json& key : from.Items()) {
            FigureData::Key& read = data.keys.emplace_back(key[0].Float(), FigureData::Ease::Both, Vec2{ key[1].Float(), isPair ? key[2].Float() : 0 });
            for (const auto& [name, ease] : eases)
                if (key[isPair ? 3 : 2].String() == name)
                    read.ease = ease;
        }
        if (const int count = static_cast<int>(data.keys.size()) - first)
            tracks.push_back({ kind, of, first, count });
    }

    void ReadClip(Name name, const Json& from)
    {
        FigureData::Clip clip;
        clip.name = name;
        clip.length = std::max(0.001f, from["length"].Float());
        clip.isLooping = from["loop"].Bool();
        for (const auto& [boneName, tracks] : from["bones"].Members())
            if (const int bone = Find(boneNames, boneName); bone >= 0) { // else another figure of this skeleton has it
                ReadTrack(clip.bones, FigureData::Track::Angle, bone, tracks["angle"]);
                ReadTrack(clip.bones, FigureData::Track::Move, bone, tracks["move"]);
                ReadTrack(clip.bones, FigureData::Track::Scale, bone, tracks["scale"]);
            }
        for (const auto& [slotName, tracks] : from["slots"].Members())
            if (const int slot = Find(slotNames, slotName); slot >= 0) {
                ReadTrack(clip.alphas, FigureData::Track::Alpha, slot, tracks["alpha"]);
                for (const Json& key : tracks["part"].Items())
                    clip.parts.push_back({ key[0].Float(), slot, PartNumber(key[1].String()) });
            }
        for (const Json& event : from["events"].Items())
            clip.events.push_back({ std::clamp(event[0].Float(), 0.0f, clip.length), event[1].String(), event[2].String() });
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

/*
 * Decides which clip a figure plays, by a table of states and changes that is read from JSON.
 * AnimationTable::Read gives states and parameters numbers and lets the changes refer to them; the
 * component keeps the current state and one value for each parameter. Run takes the first change
 * in the table's order that fits, resets the triggers it used and enters the target, whose name is
 * also the name of the clip. Load comes before any use of the table, since it fetches the table
 * when first needed and again when the figure's data is another.
 */
#include "engine/AnimationController.h"
#include "engine/Content.h"
#include "engine/Figure.h"
#include "engine/Json.h"
#include "engine/Log.h"
#include <algorithm>
#include <optional>

COMPONENT(AnimationController)

// --- the table -------------------------------------------------------------------------------------------------------

template<class T>
static int FindNamed(const std::vector<T>& list, Name name)
{
    // The place in the list is the number by which changes, conditions and values refer to an
    // entry; -1 means that there is none.
    const auto found = std::find_if(list.begin(), list.end(), [&](const T& one) { return one.name == name; });
    return found == list.end() ? -1 : static_cast<int>(found - list.begin());
}
int AnimationTable::FindState(Name name) const { return FindNamed(states, name); }
int AnimationTable::FindParameter(Name name) const { return FindNamed(parameters, name); }

// "Attack", "!Attack" or "AttackIndex = 0"; none for an unknown parameter.
static std::optional<AnimationTable::Condition> ReadCondition(const AnimationTable& table, std::string_view text)
{
    using Condition = AnimationTable::Condition;
    Condition condition{ 0, Condition::Is, 0 };
    // In "AttackIndex = 0" the sign is at 12: the value is read from the 0 behind it, and the name
    // is cut back to "AttackIndex" without the space.
    if (const std::size_t sign = text.find_first_of("<>="); sign != std::string_view::npos) {
        condition.kind = text[sign] == '<' ? Condition::Below : text[sign] == '>' ? Condition::Above : Condition::Equals;
        // With nothing behind the sign the search gives npos, for which substr would throw; min
        // makes it the end of the text.
        FromText(text.substr(std::min(text.size(), text.find_first_not_of(' ', sign + 1))), condition.value);
        text = text.substr(0, text.find_last_not_of(' ', sign - 1) + 1);
    } else if (text.starts_with('!')) {
        condition.kind = Condition::IsNot;
        text.remove_prefix(1);
    }
    condition.parameter = table.FindParameter(Name(text));
    return condition.parameter < 0 ? std::nullopt : std::optional(condition);
}

std::shared_ptr<AnimationTable> AnimationTable::Read(Name path)
{
    const std::string file = path.Text() + ".json";
    const Json from = Content::ReadJson(file);
    if (from.IsMissing())
        return nullptr;
    const auto table = std::make_shared<AnimationTable>();
    const auto stateNumber = [&](Name name) { // each that is mentioned is one
        if (const int known = table->FindState(name); known >= 0)
            return known;
        table->states.push_back({ name });
        return static_cast<int>(table->states.size()) - 1;
    };
    // Registered before all others, so the start state is number 0. Rebind and Run rely on that
    // when they enter 0.
    stateNumber(from["start"].String());
    // Has to stay the first parameter, since Run writes into values[0] whether the current clip
    // has ended.
    table->parameters.push_back({ "Ended", 0, false });
    for (const Json& trigger : from["triggers"].Items())
        table->parameters.push_back({ trigger.String(), 0, true });
    for (const auto& [name, start] : from["numbers"].Members())
        table->parameters.push_back({ name, start.Float(), false });

    for (const auto& [name, options] : from["states"].Members()) {
        // The reference holds only until another state is added, as push_back may move them all.
        // Nothing in this body adds one.
        AnimationTable::State& state = table->states[stateNumber(name)];
        state.speed = options["speed"].Float(1);
        state.track = static_cast<int>(options["track"].Integer());
        state.holds = options["holds"].Bool();
        if (options["loop"])
            state.loop = options["loop"].Bool() ? Figure::PlayOptions::Looping : Figure::PlayOptions::Once;
    }

    // A row is start states, target and conditions: "idle, run", "attack", "Attack" becomes two
    // changes that differ only in where they start. Their order in the file is their precedence.
    // Parameters must be complete by now, as conditions look them up by name.
    for (const Json& row : from["changes"].Items()) {
        Change change{ -1, stateNumber(row[1].String()), {} };
        std::string_view conditions = row[2].String();
        while (!conditions.empty()) { // "Attack, AttackIndex = 0"
            const std::string_view one = TakeName(conditions);
            const auto condition = ReadCondition(*table, one);
            if (!condition) {
                Log::Error("[AnimationTable] " + file + ": " + std::string(one) + " names neither a trigger nor a number");
                continue;
            }
            change.hasTrigger |= table->parameters[condition->parameter].isTrigger;
            change.conditions.push_back(*condition);
        }
        for (std::string_view starts = row[0].String(); !starts.empty();) {
            const Name start = TakeName(starts);
            change.from = start == "any" ? -1 : stateNumber(start);
            table->changes.push_back(change);
        }
    }
    return table;
}

// --- the component ---------------------------------------------------------------------------------------------------

void AnimationController::OnCreated()
{
    figure = Get<Figure>();
    if (figure)
        figure->controller = this;
}

// Again when the figure has become another one.
bool AnimationController::Load() const
{
    const Figure* of = figure ? figure : Get<Figure>();
    const FigureData* data = of ? of->Data() : nullptr;
    // The answer is remembered for each figure data, also when it was that there is no table, so a
    // missing file isn't looked for again in each frame.
    if (data == tableOf)
        return table != nullptr;
    tableOf = data;
    const auto last = std::exchange(table, nullptr);
    if (data) {
        // For a path such as figures/enemies/fox_blade this tries the figure's own states in that
        // folder, then those in figures/enemies that its neighbours share. A name in states goes
        // before both.
        const std::string& folder = data->path.Text();
        const Name own = folder + "/states", shared = folder.substr(0, folder.rfind('/')) + "/states";
        table = Assets::Load<AnimationTable>(states ? states : Content::ReadText(own.Text() + ".json") ? own : shared);
    }
    // If the new figure uses the same table, the values stay as they were set. With another table
    // they start afresh, one for each parameter, because the old places would mean something else.
    if (table && table != last) {
        values.clear();
        for (const auto& parameter : table->parameters)
            values.push_back(parameter.start);
    }
    current = -1; // the new one plays nothing yet
    return table != nullptr;
}

// An unknown name is ignored. A trigger that is set to anything but 0 stays set until a change
// uses it or Rebind resets it.
void AnimationController::SetFloat(Name parameter, float value)
{
    if (!Load())
        return;
    if (const int place = table->FindParameter(parameter); place >= 0)
        values[place] = value;
}

float AnimationController::GetFloat(Name parameter) const
{
    const int place = Load() ? table->FindParameter(parameter) : -1;
    return place < 0 ? 0 : values[place];
}

void AnimationController::Rebind()
{
    if (!Load())
        return;
    for (std::size_t i = 0; i < values.size(); i++)
        values[i] = table->parameters[i].start;
    Enter(0);
}

// Goes to a state directly, whatever the changes or holds say. False if there is no table, no such
// state or no clip for it.
bool AnimationController::Play(Name state, float share)
{
    const int number = Load() ? table->FindState(state) : -1;
    return number >= 0 && Enter(number, share);
}

// Without a current state the table isn't touched. Load sets current to -1 whenever it replaces
// the table, so the number always belongs to the present one.
Name AnimationController::Current() const { return current < 0 ? Name{} : table->states[current].name; }
float AnimationController::Share() const { return current < 0 || !figure ? 0 : figure->Share(table->states[current].track); }

bool AnimationController::Enter(int number, float share)
{
    const AnimationTable::State& state = table->states[number];
    // Without a clip of that name nothing changes: the old state stays current and its clip goes
    // on.
    if (!figure || !figure->HasClip(state.name))
        return false;
    current = number;
    Figure::PlayOptions options{ .track = state.track, .speed = state.speed, .share = share };
    options.loop = static_cast<decltype(options.loop)>(state.loop);
    return figure->Play(state.name, options);
}

bool AnimationController::Fits(const AnimationTable::Change& change) const
{
    // A change from "any" is barred while the current state holds. One that names its start isn't,
    // and needs only that state to be current.
    if (change.from < 0 ? table->states[current].holds : change.from != current)
        return false;
    if (change.to == current && !change.hasTrigger)
        return false; // what merely still holds doesn't start its clip again
    // A change without conditions fits at once, as all_of is true for an empty list.
    return std::all_of(change.conditions.begin(), change.conditions.end(), [&](const AnimationTable::Condition& condition) {
        const float value = values[condition.parameter];
        switch (condition.kind) {
        case AnimationTable::Condition::Is: return value != 0;
        case AnimationTable::Condition::IsNot: return value == 0;
        case AnimationTable::Condition::Above: return value > condition.value;
        case AnimationTable::Condition::Below: return value < condition.value;
        default: return value == condition.value;
        }
    });
}

void AnimationController::Run()
{
    // After a new table the start state is entered first. If it has no clip, the next Run tries
    // again.
    if (!Load() || (current < 0 && !Enter(0)))
        return;
    // From an attack over standing to running within one frame, but never round and round.
    for (int changes = 0; changes < 3; changes++) {
        // Asked again in each round, since the change before may have put another clip on another
        // track.
        values[0] = figure->HasEnded(table->states[current].track);
        const auto change = std::find_if(table->changes.begin(), table->changes.end(), [&](const auto& one) { return Fits(one); });
        if (change == table->changes.end())
            return;
        // Only the triggers that this change asked for are used up; others wait for a change of
        // their own. Without this an "Attack" from "any" would fit again in the next round and
        // start its clip anew.
        for (const AnimationTable::Condition& condition : change->conditions)
            if (table->parameters[condition.parameter].isTrigger)
                values[condition.parameter] = 0;
        if (!Enter(change->to))
            return;
    }
}

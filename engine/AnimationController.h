#pragma once
#include "engine/Asset.h"
#include "engine/GameObject.h"
#include <memory>
#include <vector>

class Figure;
class FigureData;

// Which states a body has, named like their clips, and what leads from one to another. A plain file beside the figure, or
// in the folder above for all figures there: states.json.
//
//     { "start": "idle_01",
//       "triggers": ["Attack", "Death"], "numbers": {"Speed": 0, "AttackIndex": 0},
//       "changes": [["any", "death_01", "Death"], ["any", "attack_01", "Attack, AttackIndex = 0"],
//                   ["attack_01, attack_02", "idle_01", "Ended"], ["idle_01", "run", "Speed > 0"]],
//       "states": {"death_01": {"holds": true}} }
//
// The first change that fits is made. "Ended": the clip has played once; without such a change the last picture stays. A
// state needs an entry only for `speed`, `loop`, `track`, or `holds`: "any" doesn't lead out of it.
class AnimationTable : public Asset {
public:
    static std::shared_ptr<AnimationTable> Read(Name path);

    struct State {
        Name name;
        float speed = 1;
        int track = 0;
        int loop = 0; // as in Figure::PlayOptions
        bool holds = false;
    };
    struct Condition {
        int parameter;
        enum { Is, IsNot, Above, Below, Equals } kind;
        float value;
    };
    struct Change {
        int from; // -1: any
        int to;
        std::vector<Condition> conditions;
        bool hasTrigger = false;
    };
    struct Parameter {
        Name name;
        float start;
        bool isTrigger;
    };

    int FindState(Name name) const;
    int FindParameter(Name name) const;

    std::vector<State> states;         // the first is the one to start in
    std::vector<Parameter> parameters; // the first is "Ended"
    std::vector<Change> changes;
};

// Leads the figure on its object through the states of its table. Entering a state plays its clip; entering it again starts
// the clip again. A trigger stays set until a change uses it or it is reset. Hiding and showing the object begins anew, like
// Rebind(). Switched off alone, the controller leaves the figure to direct calls.
class AnimationController : public Component {
public:
    void SetFloat(Name parameter, float value);
    float GetFloat(Name parameter) const;
    void SetTrigger(Name parameter) { SetFloat(parameter, 1); }
    void ResetTrigger(Name parameter) { SetFloat(parameter, 0); }

    void Rebind();                          // first state, first parameters
    bool Play(Name state, float share = 0); // at a share of its clip
    Name Current() const;
    float Share() const; // of its clip, 0 to 1

    void OnCreated() override;
    void OnEnabled() override { Rebind(); }
    FIELDS(Component, states)

private:
    friend class FigureStage;
    bool Load() const;
    void Run();
    bool Enter(int state, float share = 0);
    bool Fits(const AnimationTable::Change& change) const;

    Name states;                                 // another file than the one beside the figure
    mutable const FigureData* tableOf = nullptr; // the figure that the table was looked for
    mutable std::shared_ptr<AnimationTable> table;
    mutable std::vector<float> values; // of the parameters
    mutable int current = -1;
    Figure* figure = nullptr;
};

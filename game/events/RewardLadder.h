#pragma once
#include "data/MetaImageInfo.h"
#include "framework/ClaimDisplay.h"
#include "framework/EventName.h"
#include "player/ServerManager.h"

class BuyItemSlot;
class Image;
class Label;
class LockCover;

// A reward that waits so far along a way.
struct LadderStep {
    int id = 0; // by which its claim is noted
    double need = 0;
    ItemAmounts rewards;
};

// Rewards along a way that the player covers: minutes played, stages reached, mileage bought. Each is claimed once.
class RewardLadder {
public:
    struct Kind {
        std::vector<LadderStep> (*steps)();
        double (*reached)();
        bool (*isReceived)(int id);
        void (*receive)(int id); // notes the claim
        const char* saveReason;
        EventName change;                 // told after a claim
        bool (*isOpen)(int id) = nullptr; // what else a step asks for; null: nothing
    };
    explicit RewardLadder(Kind kind) : kind(kind) {}

    std::vector<LadderStep> GetSteps() const; // from the nearest on
    bool IsReceivedReward(const LadderStep& step) const { return kind.isReceived(step.id); }
    bool CanReceiveReward(const LadderStep& step) const;
    ClaimState GetState(const LadderStep& step) const;
    bool CanReceiveAny() const;
    bool IsAllReceived() const; // never of a ladder without steps

    void ReceiveReward(const LadderStep& step) const { Receive({ step }); }
    void ReceiveAll() const { Receive(GetSteps()); } // in one window, with one save

    struct Progress {
        double before = 0, after = 0; // shares of a step's part of the line: half the way from the step before, and half to the next
    };
    Progress GetHolderProgressValue(std::size_t place) const;

private:
    void Receive(const std::vector<LadderStep>& steps) const;
    Kind kind;
};

// Where a ladder notes its claims: a record for each step.
class LadderReceiveInfo : public ServerInfo {
public:
    int receiveLevel = 0;
    FIELDS(ServerInfo, receiveLevel)
};
template<class Self, class Record>
class LadderReceiveInfoManager : public ServerManager<Self, Record, &LadderReceiveInfo::receiveLevel> {
public:
    static bool IsReceived(int level) { return Self::Instance()->Find(level) != nullptr; }
    static void Receive(int level) { Self::Instance()->FindOrAdd(level); }
};

// A step's part of the line: the building block TrackLine.
class LadderLine : public Component {
public:
    void SetInfo(const RewardLadder& ladder, std::size_t place);
    FIELDS(Component, above, before, below, after)

private:
    Needed<GameObject> above, below;
    Needed<Image> before, after;
};

// A step with its rewards: the building block TrackRow. Its button claims all that can be.
class LadderSlot : public Component {
public:
    struct Texts {
        std::string need, amount, lock = {}; // "Reach stage", "3-16"; why it isn't open yet
    };
    void SetInfo(const RewardLadder& of, std::size_t place, const LadderStep& step, const Texts& texts);
    void Claim();
    FIELDS(Component, line, needText, amountText, itemSlots, _lockGbj)
    OPERATIONS(LadderSlot, Component, Claim)

private:
    Needed<LadderLine> line;
    Needed<Label> needText, amountText;
    std::vector<Ref<BuyItemSlot>> itemSlots; // as many rewards as there is room for
    Needed<LockCover> _lockGbj;
    const RewardLadder* ladder = nullptr;
};

#include "player/Deeds.h"
#include "engine/Context.h"
#include "engine/DeveloperCommand.h"
#include <algorithm>
#include <array>
#include <vector>

namespace {
struct Listed {
    DeedCounter counter;
    DeedTable::Count count;
    Name what;
    int goal;
};
using Lists = std::array<std::vector<Listed>, enumCount<Deed>>;
Lists& All()
{
    static Lists lists;
    return lists;
}

struct DeedReports {
    std::array<int, enumCount<Deed>> times{};
};

const DeveloperCommand deeds{ "deeds", "each deed, how often it was reported in this run, and who counts it as what",
    [](const Arguments&) {
        std::string text;
        for (const auto& [name, deed] : EnumValues<Deed>()) {
            const auto place = static_cast<std::size_t>(deed);
            text += std::string(name) + " " + std::to_string(State<DeedReports>().times[place]) + ":";
            for (const Listed& listed : All()[place])
                text += " " + EnumName(listed.counter) + " " + std::to_string(listed.goal) + (listed.what ? " (" + listed.what.Text() + ")" : "") + ",";
            text.back() = '\n';
        }
        return text;
    } };
}

DeedTable::DeedTable(DeedCounter counter, Count count, std::initializer_list<CountedDeed> deeds)
{
    for (const CountedDeed& counted : deeds) {
        auto& list = All()[static_cast<std::size_t>(counted.deed)];
        for (std::string_view what = counted.what;; what.remove_prefix(what.find(' ') + 1)) {
            const auto behind = std::ranges::upper_bound(list, counter, {}, &Listed::counter);
            list.insert(behind, { counter, count, std::string(what.substr(0, what.find(' '))), counted.goal });
            if (what.find(' ') == std::string_view::npos)
                break;
        }
    }
}

void Deeds::Report(Deed deed, Name what, double amount)
{
    const auto place = static_cast<std::size_t>(deed);
    State<DeedReports>().times[place]++;
    for (const Listed& listed : All()[place])
        if (!listed.what || listed.what == what)
            listed.count(listed.goal, what, amount);
}

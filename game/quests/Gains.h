#pragma once

enum class EquipType : int;
struct GuideStep;

// How many times stronger the hero would be after using all that he can pay there, by the formula of his strength. An estimate within a
// factor of two. What only brings goods, or what his strength doesn't tell, counts for little.
namespace Gains {
inline constexpr double nothing = 1, little = 1.03, some = 1.05, much = 1.15;

// --- growth
double Train(const GuideStep& step);
double Promote(const GuideStep& step);
double ChoosePerks(const GuideStep& step);
double Brew(const GuideStep& step);
double Offer(const GuideStep& step);
double GrowNeidan(const GuideStep& step);
double RaiseSpirits(const GuideStep& step);
double RaiseOrigins(const GuideStep& step);
double OfAltars(); // by all gifts that he holds
double RaiseAltars(const GuideStep& step);
double ReadOn(const GuideStep& step);
double TakeFromHideout(const GuideStep& step); // researches and levels that are done
double StartResearch(const GuideStep& step);
double RaiseBuildings(const GuideStep& step);
double DrawBlood(const GuideStep& step);
double ClaimLooks(const GuideStep& step); // titles, portraits and frames

// --- goods: by what he could do with them
double TakeGift(const GuideStep& step);
double DrawPieces(const GuideStep& step);
double Fight(const GuideStep& step); // in the dungeon that serves the quest
double FightElsewhere(const GuideStep& step);
double FightWithGuild(const GuideStep& step);
double TakeFort(const GuideStep& step);       // on the conquest map
double SweepElsewhere(const GuideStep& step); // which takes no longer than a gift
double Climb(const GuideStep& step);
bool IsHideoutReady(int minutes);
double Collect(const GuideStep& step); // from the hideout
double SweepForDrops(const GuideStep& step);
double OpenBoxes(const GuideStep& step);
double OpenFestivalBoxes(const GuideStep& step);
double TakeFestivalPoints(const GuideStep& step);
double SignInToGuild(const GuideStep& step); // which also pays for its drums
double TakeGuildMissions(const GuideStep& step);
double ExchangePoints(const GuideStep& step); // for tickets
double WatchForGoods(const GuideStep& step);  // adverts in the shop
double BuyInGuildShop(const GuideStep& step); // its coins are good for nothing else

// --- gear
double OfGear(EquipType type);          // merged, raised and worn
bool IsRaisedNow(EquipType type);       // unless he first draws what may take its place
double RollGear(const GuideStep& step); // its options
double MasterGear(const GuideStep& step);
double MakeArtifacts(const GuideStep& step);
double WearArtifacts(const GuideStep& step);
double TakeArtifactsApart(const GuideStep& step);
double RaiseArtifacts(const GuideStep& step);

// --- what fights beside him
double OfStrikes(double more); // of so much more; a common piece is worth 1
double TakeAlong(const GuideStep& step);
double WearSteles(const GuideStep& step);
double Awaken(const GuideStep& step);
double Fuse(const GuideStep& step);            // spares into a myth, which he wears then
double TakeSparesApart(const GuideStep& step); // which raises the others
double RaisePieces(const GuideStep& step);
double MasterPieces(const GuideStep& step);
double WatchAdverts(const GuideStep& step); // for the blessings that have run out, and a strong one that he never had
double PlayDrums(const GuideStep& step);    // the guild's that are silent
void RefuseGuardian();                      // he said no to the first one: nothing leads there until the game ends
double CallGuardian(const GuideStep& step);
double BlessGuardian(const GuideStep& step);
}

"""Plays the road with the numbers of content/tables: a sensible player who spends what he earns, ninety minutes at
first, then half an hour four times a day. Run it after every change of a curve, a price or a reward.

    python3 tools/content/balance.py        the first evening, the month, the checks
    python3 tools/content/balance.py 60     as many days
"""
import argparse
import bisect
import functools
import itertools
import math
import random
import sys
from collections import defaultdict
from pathlib import Path

from tablefile import read_folder

TABLES = read_folder(Path(__file__).resolve().parents[2] / 'content' / 'tables')

def rows(table, **values):
    return [row for row in TABLES[table] if all(row.get(column) == value for column, value in values.items())]

def numbers(cell):
    return [float(number) for number in str(cell).split(',')]

# ---- what the tables don't say ----------------------------------------------------------------------------

STAGES = 2000
KINDS = 'weapon armor ring wallet bell sword'.split()                 # as tickets and locks call them
SHARES = {'level_atkRate': 5, 'level_hpRate': 3, 'level_healRate': 1, 'level_criRate': 2, 'level_criDmgRate': 2, 'level_dmgRate': 20, 'level_hpAndHealRate': 20}
SKILL_POWER = [0.25, 0.3, 0.45, 0.5, 0.8, 1.2]                        # damage a second by rarity, in normal attacks
PASSIVE_POWER, PET_POWER = 0.09, 0.15                                 # of each that he wears, for each level
HERO_AHEAD = 30                                                       # levels that Hero passives begin with: he wears them from the second day on
PETS_AHEAD = 12                                                       # levels that rare pets are ahead: by the time he has three, some are
MORE_EXP = 1.5                         # than enemies bring, once he has adverts: boosts and events, as the played months show
BLESSED = 1.7                          # times attack and life by the adverts' blessings; after the first evening the worths below hold them
EARNED = ('item_dia', 4500, 450), ('item_ticket_weapon', 250, 10)     # an hour, on the first day and later: missions that repeat, first gifts
DAILY, NEWCOMER = 2600, 900            # diamonds a day: missions, attendance, guild, rankings and hideout; events of the first two weeks
WEAPONS = 100                          # tickets a day: attendance, guild, festival
HOURLY = 'altar blood research artifacts steles masteries options'.split() # these grow all day, by the road, the hideout and summons
ELSEWHERE = 1                          # turns that other summons get beside gear and skills; their worth stands below
# Systems without rules of their own here: a daily reward buys levels, which raise attack and life.
# The lock that opens one, its stats, then price and value of a level, the first reward, more for each stage.
STANDARD = ('10,5,0,0,FIX', '0,5,0,1,PER', 24, 5)
STELES = ('10,5,0,0,FIX', '40,0.7,0,1,PER_Q', 24, 5)                  # the first levels help most
BOOKS = ('10,5,0,0,FIX', '10,1.45,0,1,PER_Q', 10, 8)                  # more come with each stage than elsewhere, and for more and more slots
LATER = {
    'altar': ('CharacterTraining_Altar', 'atkRate_altar', 'hpRate_altar', ('1,0.04,0,0,FIX', '0,2,300,1,PER', 2.5, 0)),
    'passives': ('Tactics_PassiveSkill', '', 'hpAndHealRate_skill', ('90,18,0,0,FIX', '0,6,0,1,PER', 100, 10)),
    'pets': ('Tactics_Pet', '', 'hpAndHealRate_skill', ('60,12,0,0,FIX', '0,6,0,1,PER', 70, 7)),
    'blood': ('CharacterTraining_Blood', 'atkRate_blood', 'hpRate_blood', STANDARD),
    'research': ('MainUI_RightMenu_Ajito', 'dmgRateAll_research', 'hpAndHealRate_research', STANDARD),
    'artifacts': ('Equipment_Artifact', 'atkRate_artifact', 'hpRate_artifact', ('10,5,0,0,FIX', '0,10,0,1,PER', 30, 2)),
    'guardians': ('Tactics_Guardian', 'atkRate_guardianOption', 'hpRate_guardian', STANDARD),
    'neidan': ('CharacterTraining_Neidan', 'atkRate_neidan', 'hpRate_neidan', STANDARD),
    'offering': ('CharacterTraining_Offering', 'atkRate_offering', 'hpRate_offering', STANDARD),
    'steles': ('Tactics_Stele', 'dmgRateAll_tacticsOption', 'hpRate_tacticsOption', STELES),
    'alchemy': ('CharacterTraining_PurifyBlood', 'atkRate_alchemy', 'hpRate_alchemy', STANDARD),
    'origins': ('CharacterTraining_Origins', 'atkRate_origin', 'hpRate_origin', STANDARD),
    'spirits': ('CharacterTraining_Spirits', 'atkRate_spirit', 'hpRate_spirit', STANDARD),
    'second spirit': ('CharacterTraining_Spirits2', 'atkRate_spirit', 'hpRate_spirit', STANDARD),
    'masteries': ('Equipment_Mastery', 'dmgRateAll_skin', 'hpAndHealRateEquip_equipMastery', BOOKS),
    'options': ('Equipment_Mastery', 'atkRate_equipOption', 'hpRate_equipOption', BOOKS)}

# ---- the rules --------------------------------------------------------------------------------------------

def curve(text):
    """A level-scaled value, with its cap and its rounding."""
    start, growth, cap, digits, kind = text.split(',')
    start, growth, cap = float(start), float(growth), int(cap)
    unit, places = (0.01, int(digits) + 2) if kind.startswith('PER') else (1.0, int(digits))
    formula = {'': lambda n: start + n * growth, '_Q': lambda n: start * n ** growth if n else 0.0,
               '_Q2': lambda n: start * growth ** n}[kind[3:]]

    def value(level):
        v = formula(min(level, cap) if cap > 0 else level) * unit
        return v if v >= 1e16 else math.floor(v * 10 ** places + 0.5) / 10 ** places
    value = functools.cache(value)
    value.cap = cap
    return value

def stage_values(**which):
    """A curve of StageEnemyInfo over all stages."""
    steps = sorted(rows('StageEnemyInfo', **which), key=lambda row: row['stage'])
    starts = [row['stage'] for row in steps]
    values = [0.0]
    for stage in range(1, STAGES + 1):
        values.append((values[-1] or steps[0]['base_value']) * steps[bisect.bisect_right(starts, stage) - 1]['bottom'])
    return values

def level_table():
    step, total, table = curve(TABLES['PlayerInfo'][0]['expReinforceData']), 0.0, [0.0]
    for n in range(1, 300001):
        total += step(n)
        if n % 10 == 0:
            table.append(total)
    return table

def chapter(stage):
    return chapters[min((stage - 1) // 20, len(chapters) - 1)]

HP, ATK, EXP = (stage_values(stat_type=stat) for stat in ('hp', 'atk', 'exp'))
COIN, STONE = (stage_values(itemId=item) for item in ('item_gold', 'item_enhanceStone'))
STONE_CHANCE = rows('StageEnemyInfo', itemId='item_enhanceStone')[0]['dropRatio']
LEVELS = level_table()
chapters = [row for row in TABLES['StageGeneratorInfo'] for _ in range(row['chapterCount'])]
constants = TABLES['GameConstantInfo'][0]
BOX = rows('BoxInfo', dataId='item_goldBox')[0]['itemAmounts']          # a gold or stone box is worth so many kills
training = {row['dataId']: (row['statId'], curve(row['statReinforceData']), curve(row['priceReinforceData']))
            for row in TABLES['CharacterStatInfo']}
training_opens = max(row.get('needLevelMin', 0) for row in TABLES['CharacterStatInfo'])
gold = {name: training[name] for name in ('gold_atk', 'gold_hp', 'gold_healOnHit')}
points = {name: (*training[name][:2], share) for name, share in SHARES.items()}
points_needed = {row['dataId']: row.get('needLevelSum', 0) for row in TABLES['CharacterStatInfo']}
rank_stats = [list(zip(row['statIds'].split(','), numbers(row['statValues']))) if 'statIds' in row else [] for row in TABLES['PromotionInfo']]
rank_needs = [[row['clearAmount'] for row in rows('PromotionMissionInfo', promotionDataId=rank['dataId'], type=0)]
              for rank in TABLES['PromotionInfo']]                    # levels of attack and life, level of the hero
later = {name: (lock, attack, life, curve(price), curve(value), supply, more)
         for name, (lock, attack, life, (price, value, supply, more)) in LATER.items()}

pieces = {(KINDS[row['type']], row['id']): row for row in TABLES['EquipmentInfo']}
worn_value, owned_value, prices = (
    {piece: curve(row[column]) for piece, row in pieces.items()}
    for column in ('secondValueReinforceData', 'ownValueReinforceData', 'upgradePriceReinforceData'))
summons = {kind: rows('SummonEquipmentInfo', equip_type=number) for number, kind in enumerate(KINDS)}

skill_summon = rows('SummonTacticsInfo', tactics_type=0, pickupItemId=-1)[0]
skill_chances = dict(zip(numbers(skill_summon['rewardList']), numbers(skill_summon['ratioList'])))
skills = {row['id']: row for row in TABLES['SkillInfo'] if row['id'] in skill_chances}
skill_price, skill_cap, skill_copies = (curve(TABLES['SkillInfo'][0][column]) for column in
                                        ('levelUpPriceReinforceData', 'maxLevelReinforceData', 'requireAwakeAmount'))
skill_owned = {number: curve(row['ownParam01']) for number, row in skills.items()}

locks = defaultdict(list)
for row in TABLES['ContentsLockInfo']:
    locks[row['openCondition_guideQuest']].append(row['dataId'])
quests = [(row['questType'], row['clearAmount'], row['rewardItemId'], row['rewardItemAmount'], locks[row['id']])
          for row in TABLES['GuideQuestInfo']]
# The first tower pays a floor once, and who passes a stage can climb those of its strength.
tower = [(row['stageLevel'], row['rewardAmounts']) for row in rows('ContentsTowerInfo', towerType='Normal')]
# A daily dungeon: tickets when it opens, a few more each day; a stage higher each time, one for every ten of the road.
tickets = TABLES['DailyEnterTicketInfo'][0]
opens_dungeon = 'MainUIButton_Dungeon', 'Contents_Common_Dungeon_2', 'Contents_Common_Dungeon_3'
dungeons = {row['rewardItemIds']: (lock, row['rewardItemAmounts'], row['rewardItemLevelAddAmounts'])
            for row, lock in zip(TABLES['ContentsInfo'], opens_dungeon)}

# ---- the player -------------------------------------------------------------------------------------------

class Player:
    def __init__(self):
        self.dice = random.Random(1)
        self.clock, self.stage, self.kills, self.exp = 0.5, 1, 0.0, 0.0      # the hero stands after half a second
        self.has, self.open = defaultdict(float), set()
        self.trained, self.tempered, self.rank = dict.fromkeys(gold, 0), dict.fromkeys(points, 0), 0
        self.items, self.wears, self.summoned = {kind: {} for kind in KINDS}, {}, defaultdict(int)
        self.skills, self.tracks = {}, {name: [0, 0.0] for name in LATER}
        self.dungeons, self.floor, self.coming = {}, 0, {}
        self.quest, self.quest_ready, self.quest_kills, self.turn = 0, 0.0, 0.0, 0
        self.came, self.tried, self.beaten = 0.5, -1e9, False                # here since, last try, lost here
        self.log, self.waits, self.joys, self.online, self.days = [], [], [0.5], [0.0, 0.0], 0
        self.last_level = 1
        self.compute()

    @property
    def level(self):
        return bisect.bisect_right(LEVELS, self.exp)

    @property
    def has_adverts(self):
        return self.days > 0 or self.quest > 17

    def note(self, what, text):
        self.log.append((self.clock, self.stage, self.level, what, text))

    def compute(self):
        """Sums the stats as the game does: one name adds, different names multiply."""
        stats = defaultdict(float)
        for name, (stat, value, _) in gold.items():
            stats[stat] += value(self.trained[name])
        for name, (stat, value, _) in points.items():
            stats[stat] += value(self.tempered[name])
        perks = min(1, self.rank / 3.5)                                      # their points come with the first ranks
        stats.update(dmgRateAll_perk=perks, hpAndHealRate_perk=perks, dmgRateNormal_perk=perks / 5)
        for rank in range(self.rank + 1):
            for stat, value in rank_stats[rank]:
                stats[stat] += value
            for stat in 'atkRate_skin', 'hpRate_skin':                       # costumes, perks, titles, codex and collections come along
                stats[stat] += 0.12
        for kind, items in self.items.items():
            for item, (_, level) in items.items():
                stats[pieces[kind, item]['ownStatId']] += owned_value[kind, item](level)
            if kind in self.wears:
                worn = kind, self.wears[kind]
                stats[pieces[worn]['secondStatId']] += worn_value[worn](items[worn[1]][1])
        if min(self.trained.values()) >= training_opens:
            stats['dmgRateAll_Practice'] += training['gold_dmgRate'][1](self.trained['gold_atk'])
        for skill, (_, level, _) in self.skills.items():
            stats['dmgRateAll_skill'] += skill_owned[skill](level)
        for name, (_, attack, life, _, value, _, _) in later.items():
            stats[attack] += value(self.tracks[name][0])
            stats[life] += value(self.tracks[name][0])
            if life.startswith('hpRate'):                                    # each has a line for recovery beside it
                stats[life.replace('hp', 'heal')] += value(self.tracks[name][0])

        def product(*names):
            return math.prod(1 + value for stat, value in stats.items() if stat.startswith(names))

        def gain(name):
            return 1 + sum(value for stat, value in stats.items() if stat.startswith('gainBonusRate_' + name))
        self.gain_gold, self.gain_exp = gain('gold'), gain('exp')
        self.life = stats['hp'] * product('hpRate', 'hpAndHealRate')
        self.heal = min(stats['healOnHit'] * product('healRate', 'hpAndHealRate'), self.life * 0.04)
        critical = 1 + min(1, stats['criRate']) * stats['criDmgRate']
        self.hit = stats['atk'] * product('atkRate') * product('dmgRateAll') * critical
        self.to_boss, self.to_normal = product('dmgRateBoss'), product('dmgRateNormal')
        self.swing = 1 / 3 / min(5, 1 + stats['atkSpd']) + 0.03

        if self.has_adverts and not self.days:
            self.hit, self.life = self.hit * BLESSED, self.life * BLESSED

        def places(kind, first, last):
            return first - 1 + sum(f'Tactics_{kind}_Equip{n}' in self.open for n in range(first, last + 1))
        self.casts = sorted(self.skills, key=lambda s: (skills[s]['rarityType'], self.skills[s][1]), reverse=True)[:places('Skill', 4, 6)]
        self.cast = sum(SKILL_POWER[skills[s]['rarityType']] * (1 + 0.04 * (level - 1)) * (1 + 0.1 * awakening)
                        for s in self.casts for _, level, awakening in [self.skills[s]])
        passives, pets = self.tracks['passives'][0], self.tracks['pets'][0]
        ahead = HERO_AHEAD if passives > 6 else 0
        self.cast += places('PassiveSkill', 4, 6) * PASSIVE_POWER * (passives and passives + 5 + ahead) + places('Pet', 2, 4) * PET_POWER * (pets + (PETS_AHEAD if places('Pet', 2, 4) > 2 else 0))

    # The fight. kill_time is fitted to field.py, which moves hero and enemies about the field.
    def kill_time(self):
        hits = max(1, HP[self.stage] / (self.hit * self.to_normal * (1 + 0.6 * self.cast)))
        return 0.09 + hits * self.swing / 1.85

    def boss_time(self):
        return 0.5 + HP[self.stage] * chapter(self.stage)['bossHpMag'] / (self.hit * self.to_boss * (1 + self.cast)) * self.swing

    def lives(self):
        """How often his life lasts for the time of the boss fight; a blow every 2.4 s, a heal every ten hits."""
        hurt = ATK[self.stage] * chapter(self.stage)['bossAtkMag'] / 2.4 - self.heal / (10 * self.swing)
        return 99 if hurt <= 0 else self.life / hurt / min(30, self.boss_time())

    def wins(self):
        return self.boss_time() < 29 and self.lives() > 1

    def loot(self, kills):
        self.has['item_gold'] += kills * COIN[self.stage] * self.gain_gold
        self.has['item_enhanceStone'] += kills * STONE_CHANCE * STONE[self.stage]
        self.exp += kills * EXP[self.stage] * self.gain_exp * (MORE_EXP if self.has_adverts else 1)

    def fight_wave(self, seconds):
        kills = seconds / self.kill_time()
        self.clock += seconds
        self.kills += kills
        for item, first, later in EARNED:
            self.has[item] += seconds / 3600 * (later if self.days else first)
        self.loot(kills)
        if self.level > self.last_level:
            self.last_level = self.level
            self.joys.append(self.clock)

    def play(self, seconds):
        end, before = self.clock + seconds, self.kills
        while self.clock < end:
            self.spend()
            row = chapter(self.stage)
            if not self.wins() and self.clock - self.tried < 600:            # he knows it by now and trains
                self.fight_wave(30)
                continue
            for _ in range(6):                                               # the wave, with time to spend between
                self.fight_wave(row['requiredKillCount'] / 6 * self.kill_time())
                self.spend()
            if self.wins():
                self.clock += 1.1 + self.boss_time()
                self.loot(row['bossExpMag'])
                if self.stage == 1:
                    self.note('boss', 'the first boss falls')
                self.waits.append((self.clock, self.stage, self.clock - self.came))
                if self.beaten and self.waits[-1][2] > 240:
                    self.note('wall', f'stage {self.stage} broken after {self.waits[-1][2] / 60:.0f} minutes')
                self.joys.append(self.clock)
                self.clock += 2.6
                self.stage += 1
                while 'Contents_Challenge_Dungeon_Tower' in self.open and self.floor < len(tower) and tower[self.floor][0] < self.stage:
                    self.has['item_dia'] += tower[self.floor][1]
                    self.floor += 1
                self.came, self.tried, self.beaten = self.clock, -1e9, False
            else:
                if not self.beaten:
                    self.note('lost', f'the boss of stage {self.stage} ' + ('kills him' if self.lives() <= 1 else 'outlasts him'))
                self.clock += 33
                self.tried, self.beaten = self.clock, True
        self.online[0] += self.kills - before
        self.online[1] += seconds / 60

    def away(self, minutes):
        self.clock += minutes * 60
        self.loot(min(minutes, constants['offlineMaxMinute']) * constants['offlineMinutePerKill'])

    def clear_dungeons(self, locks, times, later_today=()):
        """The next stages of the daily dungeons that these locks open."""
        for name, (lock, *_, base, more) in (dungeons | later).items():
            if lock not in locks:
                continue
            start, done = self.dungeons.setdefault(name, [max(2, self.stage - 50), 0])
            amount = 0.0
            for _ in range(times):
                done = min(done + 1, max(1, (self.stage - start) // 10))
                amount += base + more * (done - 1)
            self.dungeons[name][1] = done
            if name == 'item_goldBox':
                self.has['item_gold'] += amount * BOX * COIN[self.stage] * self.gain_gold
            elif name == 'item_stoneBox':
                self.has['item_enhanceStone'] += amount * BOX * STONE_CHANCE * STONE[self.stage]
            elif name == 'item_skillPage':
                self.has['item_skillPage'] += amount
            elif name in later_today:
                self.coming[name] = amount
            else:
                self.tracks[name][1] += amount

    def new_day(self):
        self.days += 1
        self.clear_dungeons(self.open, tickets['dailyAmount'], HOURLY)

    def gather(self, share):
        """Of what comes with the hours."""
        for name, amount in self.coming.items():
            self.tracks[name][1] += share * amount
        self.has['item_dia'] += share * (DAILY + (NEWCOMER if self.days <= 14 else 0))
        self.has['item_ticket_weapon'] += share * WEAPONS

    # Growth.
    def take(self, kind, item, copies):
        if item in self.items[kind]:
            self.items[kind][item][0] += copies
        else:
            self.items[kind][item] = [copies - 1, 1]

    def summon(self, kind, count):
        if not self.summoned:
            self.note('summon', 'the first summon')
        if kind == 'activeSkill':
            for skill in self.dice.choices(list(skills), [skill_chances[skill] for skill in skills], k=count):
                copy = self.skills.setdefault(skill, [-1, 1, 0])             # spare copies, level, awakening
                copy[0] += 1
                while copy[2] < skills[skill]['maxAwakenLevel'] and copy[0] >= skill_copies(copy[2]):
                    copy[0] -= skill_copies(copy[2])
                    copy[2] += 1
            return
        ends = list(itertools.accumulate(row['requireLevelUpExp'] for row in summons[kind][:-1]))
        level = bisect.bisect_right(ends, self.summoned[kind])
        row = summons[kind][level]
        self.summoned[kind] += count
        for passed in summons[kind][level:bisect.bisect_right(ends, self.summoned[kind])]:
            self.has[passed['ticketId']] += passed['levelRewardItemAmount']
        items = self.items[kind]
        for item in self.dice.choices(list(map(int, numbers(row['rewardList']))), numbers(row['ratioList']), k=count):
            self.take(kind, item, 1)
        for item in range(1, 30):
            copies = pieces[kind, item]['requirePromotionAmount']
            made = items.get(item, [0])[0] // copies if 'promotionEquipmentId' in pieces[kind, item] else 0
            if made > 0:
                items[item][0] -= made * copies
                self.take(kind, item + 1, made)
        best, now = max(items), self.wears.get(kind)
        if now is None:
            self.wears[kind] = best
        elif best > now:                                  # he changes once his stones make the new one stronger
            level, stones = items[best][1], self.has['item_enhanceStone']
            while level < pieces[kind, best]['maxLevel'] and stones >= prices[kind, best](level):
                stones -= prices[kind, best](level)
                level += 1
            if worn_value[kind, best](level) > worn_value[kind, now](items[now][1]):
                self.wears[kind] = best

    def raise_gear(self):
        """Stones go to what he wears, the cheapest first, then to the best of the rest."""
        def low(kind, item):
            return self.items[kind][item][1] < pieces[kind, item]['maxLevel']
        while choice := ([(kind, item) for kind, item in self.wears.items() if low(kind, item)]
                         or [(kind, max(rest)) for kind, items in self.items.items() if (rest := [item for item in items if low(kind, item)])]):
            kind, item = min(choice, key=lambda piece: prices[piece](self.items[piece[0]][piece[1]][1]))
            piece = self.items[kind][item]
            for _ in range(5):
                price = prices[kind, item](piece[1])
                if price > self.has['item_enhanceStone']:
                    return
                self.has['item_enhanceStone'] -= price
                piece[1] += 1
                if not low(kind, item):
                    break

    def spend(self):
        has = self.has
        while True:                                       # gold: the cheapest, life first when the boss kills him
            care = 1.5 if self.lives() > 1.15 else 0.6
            name = min(gold, key=lambda n: gold[n][2](self.trained[n] + 1) * (1 if n == 'gold_atk' else care))
            price = gold[name][2](self.trained[name] + 1)
            if price > has['item_gold']:
                break
            for _ in range(max(1, int(has['item_gold'] / price / 20))):
                price = gold[name][2](self.trained[name] + 1)
                if price <= has['item_gold']:
                    has['item_gold'] -= price
                    self.trained[name] += 1
        free = self.level * 10 - sum(self.tempered.values())
        raised = {name: row for name, row in points.items() if sum(self.tempered.values()) >= points_needed[name]}
        shares = sum(share for *_, share in raised.values())
        for name, (_, value, share) in raised.items():
            more = int(free * share / shares)
            self.tempered[name] += min(more, value.cap - self.tempered[name]) if value.cap else more
        self.raise_gear()
        while self.casts:
            skill = self.skills[min(self.casts, key=lambda s: self.skills[s][1])]
            price = skill_price(skill[1])
            if price > has['item_skillPage'] or skill[1] >= skill_cap(skill[2]):
                break
            has['item_skillPage'] -= price
            skill[1] += 1
        for name, track in self.tracks.items():
            while track[1] >= later[name][3](track[0]):
                track[1] -= later[name][3](track[0])
                track[0] += 1
        kinds = [kind for kind in KINDS if 'Summon_Equip_' + kind.capitalize() in self.open] + ['activeSkill']
        if self.quest > 12:                               # tickets at once, diamonds in turn
            for kind in kinds:
                if has['item_ticket_' + kind] >= 10:
                    self.summon(kind, int(has.pop('item_ticket_' + kind)))
            others = ELSEWHERE if 'Tactics_Pet' in self.open else 0
            while has['item_dia'] >= 300:
                self.turn += 1
                has['item_dia'] -= 300
                if (turn := self.turn % (len(kinds) + others)) < len(kinds):
                    self.summon(kinds[turn], 10 if kinds[turn] == 'activeSkill' else 30)
        if self.rank < len(rank_stats) - 1:
            attack, life, level = rank_needs[self.rank]
            if self.trained['gold_atk'] >= attack and self.trained['gold_hp'] >= life and self.level >= level:
                self.rank += 1
                self.note('rank', f'promotion {self.rank}')
        self.follow_quest()
        self.compute()

    def follow_quest(self):
        if self.quest == len(quests) or self.clock < self.quest_ready:
            return
        kind, amount, item, reward, locks = quests[self.quest]
        reached = {'monsterKill': self.kills - self.quest_kills, 'atkUp_practice': self.trained['gold_atk'],
                   'hpUp_practice': self.trained['gold_hp'], 'drainUp_practice': self.trained['gold_healOnHit'],
                   'atkUp_training': self.tempered['level_atkRate'], 'levelUp': self.level,
                   'stageClear': amount if self.stage > amount else 0}.get(kind, amount)
        if reached < amount:
            return
        ticket = kind.replace('summon_', 'item_ticket_')
        if kind.startswith('summon_') and self.has[ticket] and kind[7:] in [*KINDS, 'activeSkill']:
            self.summon(kind[7:], int(self.has.pop(ticket)))
        self.quest += 1
        self.quest_ready, self.quest_kills = self.clock + 6, self.kills      # reading, tapping
        self.has[item] += reward
        self.joys.append(self.clock)
        self.open.update(locks)
        self.clear_dungeons(locks, tickets['firstSupplyAmount'] + tickets['dailyAmount'])
        if locks:
            self.note('opens', f'quest {self.quest} opens ' + ', '.join(locks))

    def __str__(self):
        item = self.wears.get('weapon', 0)
        return (f'stage {self.stage:3}  level {self.level:4}  hit {self.hit:7.1e}  life {self.life:7.1e}'
                f'  training {self.trained["gold_atk"]:5}  rank {self.rank:2}  weapon {item:2}'
                f'  kill {self.kill_time():.1f} s  boss {self.boss_time():2.0f} s')

def month(player, days, sessions, minutes, tell=False):
    for day in range(1, days + 1):
        before = player.stage
        player.new_day()
        for _ in range(sessions):
            player.away(1440 / sessions - minutes)
            player.gather(1 / sessions)
            player.play(minutes * 60)
        if tell and (day <= 7 or day % 5 == 0 or day == days):
            print(f'day {day:2}  +{player.stage - before:2}  {player}')
    return player

def longest(times, end):
    """The longest time between two of them, and when it began."""
    times = [t for t in times if t < end] + [end]
    return max((b - a, a) for a, b in zip(times, times[1:]))

def check(player):
    first = {what: clock for clock, _, _, what, _ in reversed(player.log)}
    opened = [clock for clock, _, _, what, _ in player.log if what == 'opens']
    wall = next(text for _, _, _, what, text in player.log if what == 'wall')
    kill = 0.5 + 0.2 + (math.ceil(HP[1] / 10) - 1) / 3 + 0.07
    reward, quiet, still = longest(player.joys, 300), longest(opened, 5400), max(player.waits, key=lambda w: w[2])
    offline = constants['offlineMinutePerKill'] * player.online[1] / player.online[0]
    passed = True
    for text, kept in [
            (f'first kill after {kill:.1f} s', kill <= 3),
            (f'at most {reward[0]:.0f} s without a level, a reward or a cleared stage in the first 5 minutes', reward[0] <= 10),
            (f'first boss falls after {first["boss"]:.0f} s, first summon after {first["summon"]:.0f} s', first['summon'] < 300),
            (f'first wall after {first["lost"] / 60:.0f} minutes, {wall}', 1000 < first['lost'] < 2400),
            (f'at most {quiet[0] / 60:.0f} minutes without new content, from minute {quiet[1] / 60:.0f}', quiet[0] <= 600),
            (f'longest standstill of the month {still[2] / 3600:.0f} h, at stage {still[1]}', still[2] <= 86400),
            (f'an hour away is worth {offline:.0%} of an hour played', 0.4 <= offline <= 0.6)]:
        print('ok  ' if kept else 'NO  ', text)
        passed &= kept
    return passed

def main(days):
    player = Player()
    for minute in (1, 2, 3, 5, 10, 15, 20, 25, 30, 40, 50, 60, 75, 90):
        player.play(minute * 60 - player.clock)
        print(f'{player.clock / 60:5.1f} min  {player}')                     # he finishes the stage that he is at
    print()
    for clock, stage, level, _, text in player.log:
        print(f'{clock / 60:5.1f} min  stage {stage:3}  level {level:3}  {text}')
    print()
    month(player, days, 4, 30, tell=True)
    print()
    passed = check(player)
    for name, sessions, minutes in (('twenty minutes once a day', 1, 20), ('an hour six times a day', 6, 60)):
        other = Player()
        other.play(5400)
        month(other, days, sessions, minutes)
        still = max(other.waits, key=lambda w: w[2])
        print(f'     {name}: stage {other.stage} after {days} days, longest standstill {still[2] / 3600:.0f} h')
    return passed

if __name__ == '__main__':
    options = argparse.ArgumentParser(description=__doc__, formatter_class=argparse.RawDescriptionHelpFormatter)
    options.add_argument('days', nargs='?', type=int, default=30)
    sys.exit(not main(options.parse_args().days))

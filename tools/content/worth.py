"""What each source of strength is worth: how much stronger a player gets for a tenth more of all that he has spent on it. Takes players of
month.py, who have noted what went where. In the running game each gets the goods, spends them there and nowhere else, as a plain player
does, and fights the dragon before and after. Build first: tools/build play

    python3 tools/content/month.py 30 DIR --keep 1,3,10
    python3 tools/content/worth.py DIR-1 DIR-3 DIR-10 DIR          a column for each; some minutes
    python3 tools/content/worth.py DIR --only 'pets|steles'        some sources, with what they do to damage, life, gold and experience

Strength is damage a second times the damage that he bears in half a minute, with the way to the next rank. What he has spent is measured in
the source's own goods, or in its part of them where several share one (diamonds, books): no price is set against another. A tenth more
stands for a tenth more of the time in which he has earned them. Gold and experience that come faster count as what they buy in training
and tempering.

Where luck decides, it is the mean of several tries, with its standard error: with --tries more it gets smaller.

* less than a fifth of what the same source brings on another day
- dead weight: less than a fifth of the day's middle
"""
import argparse
import json
import math
import re
import shutil
import sqlite3
import statistics
import sys
import tempfile
from concurrent.futures import ThreadPoolExecutor
from contextlib import closing
from datetime import datetime, timedelta
from pathlib import Path

from balance import TABLES, constants, curve, rank_needs, rank_stats
from month import MEMORY, Game

FACTOR = 5
MORE = 3                            # he gets as much again, of what comes in large steps three times; the table tells a tenth
FIGHTS, SECONDS = 30, 57            # against the dragon, for each figure
GROWTH = 'Training Tempering Perks Book Altar Blood Offering Alchemy Neidan Origins Spirit Tactics Guardians Equipment Mastery Artifacts'
GEAR = {'weapon': 'damage', 'armor': 'life', 'ring': 'damage', 'wallet': 'gold', 'bell': 'exp', 'sword': 'damage'} # and what each is for
VALUES = 'damage life gold exp'.split()
TACTICS = 'activeSkill passiveSkill companion stele'.split()
SUMMONS = ('User_SummonEquipmentInfo', 'equip_type', dict(enumerate(GEAR))), ('User_SummonTacticsInfo', 'tactics_type', dict(zip((0, 1, 2, 4), TACTICS)))

STONES = 'Equipment item_enhanceStone'
RANDOM = 'skills', 'passives', 'pets', 'steles', 'blood', 'options', 'spirits' # luck decides
STEPS = *GEAR, 'guardians'
HIDEOUT, VISITS = ('research', 'waiting'), 40                                # a research takes hours, so its goods come bit by bit

# What he has spent, as month.py notes it: the habit ("-" when the server answers first) and the thing; then the habits that use it up.
SOURCES = {
    'training': ('Training item_gold', 'Training'),
    'tempering': ('Tempering item_level', 'Tempering'),
    'equipment levels': (STONES, 'Equipment'),
    **{kind: (f'- item_ticket_{kind}', 'Summons Equipment') for kind in GEAR},
    'skills': ('- item_ticket_activeSkill Tactics item_skillPage', 'Summons Tactics'),
    'passives': ('- item_ticket_passiveSkill Tactics item_passivePage', 'Summons Tactics'),
    'pets': ('- item_ticket_companion Tactics item_petFood', 'Summons Tactics'),
    'steles': ('- item_ticket_stele Tactics item_stelePage', 'Summons Tactics'),
    'guardians': ('Guardians item_guardianStone', 'Guardians'),
    'artifacts': ('- item_ticket_artifact Artifacts Item_artifactShard', 'Artifacts'),
    'altar': (' '.join(f'Altar item_altar_{number}' for number in range(1, 9)), 'Altar'),
    'blood': ('- item_bloodStone', 'Blood'),
    'offering': ('Offering item_offeringEnhance', 'Offering'),
    'alchemy': ('Alchemy item_alchemyDrop', 'Alchemy'),
    'neidan': ('Neidan item_neidanHerb', 'Neidan'),
    'origins': ('Origins item_originStone', 'Origins'),
    'spirits': ('Spirit item_spiritDew', 'Spirit'),
    'equipment mastery': ('Mastery item_masteryBook', 'Mastery'),
    'tactics mastery': ('Tactics item_masteryBook', 'Tactics'),
    'options': ('- item_masteryBook', 'Blood'),
    'research': ('- item_research_point', 'Hideout'),
}
GOODS = sorted({thing for what, _ in SOURCES.values() for thing in what.split()[1::2]} | {'item_dia'})

class Trial(Game):
    """A copy of a player, with an empty purse."""
    def __init__(self, folder, copies, luck):
        copy = Path(tempfile.mkdtemp(dir=copies), 'player')
        shutil.copytree(folder, copy)
        self.notes = json.loads(Path(copy, 'spent.json').read_text())
        with closing(sqlite3.connect(Path(copy, 'server', 'game.db'))) as database:
            self.summoned = {f'item_ticket_{kind}': sum(exp for exp, in database.execute(
                "SELECT json_extract(r.data, '$.summon_exp') FROM player_rows r JOIN accounts a ON a.id = r.player WHERE a.user_id IS NOT NULL AND r.name = ? AND json_extract(r.data, ?) = ?",
                (table, '$.' + column, number))) for table, column, kinds in SUMMONS for number, kind in kinds.items()} # for tickets and diamonds alike
        super().__init__(copy, seed=luck)
        self.clock = 1                                                       # he has been here before
        self.enter()
        self.do('autoplay 1 Windows')
        self.ask('advance 60')
        for thing in GOODS:
            self.do(f'give {thing} -{self.do(f"give {thing}")}')
        self.do(f'autoplay 1 {GROWTH}')                                      # what costs nothing
        self.ask('advance 60')

    def do(self, command):
        answer = self.ask('do ' + command)
        if not answer['ok']:
            raise SystemExit(f'{command}: {answer}')
        return answer['answer']

    def live(self, habits):
        """A minute for each."""
        for habit in habits.split():
            self.do(f'autoplay 1 {habit}')
            self.ask('advance 62')

    def close(self):
        self.client.kill()
        self.client.wait()
        self.server.terminate()
        self.server.wait()

    def invested(self, what):
        """Since he began, by thing."""
        words = what.split()
        if what == 'Tempering item_level':
            points, step = self.notes[what], curve(TABLES['PlayerInfo'][0]['expReinforceData'])
            return {'item_exp': sum(step(point) for point in range(int(points)))}
        return {thing: self.summoned.get(thing) or self.notes.get(f'{habit} {thing}', 0) for habit, thing in zip(words[::2], words[1::2])}

    def give(self, thing, amount):
        rate = {'item_gold': 'GainBonusRateGold', 'item_exp': 'GainBonusRateExp'}.get(thing)
        self.do(f'give {thing} {amount / json.loads(self.do("stat"))[rate] if rate else math.ceil(amount / 10) * 10}')

    def to_next_rank(self, stats):
        """Levels and training also lead to ranks: what the next one will bring to damage and life, as far as he has come."""
        _, level, _, _, rank, *_ = map(float, self.do('standing').split())
        rank = int(rank)
        if rank + 1 == len(rank_stats):
            return [1, 1]
        trained = {row['statId']: row['statLevel'] for row in json.loads(self.do('record CharacterStatInfo')) if row['statType'] == 0}
        asked = zip((trained[1], trained[2], level), rank_needs[rank - 1], rank_needs[rank])
        isLast = rank + 2 == len(rank_stats)                                 # else what he has too much of serves the one after
        way = sum(((min(has, need) if isLast else has) - last) / (need - last) for has, last, need in asked) / 3
        return [((1 + stats[stat] + more) / (1 + stats[stat])) ** way for stat, more in rank_stats[rank + 1][:2]]

    def fight(self):
        """The dragon's minute, without critical blows: they are reckoned in. He can't hurt the hero."""
        stats = json.loads(self.do('stat'))
        critical, chance, factor = 0, 1, 1
        for tier in '1234':
            come = min(1, stats['CriRate' + tier])
            critical += chance * (1 - come) * factor
            chance *= come
            factor *= stats['CriDmgRate' + tier]
        critical += chance * factor
        self.do(f'stat criRate {-1 - stats.get("criRate", 0)}')
        self.do('stat defense 1e12')
        damage = blows = 0
        for luck in range(FIGHTS):
            self.do('contents 11')
            self.ask('advance 1')
            self.do(f'seed {luck}')
            self.ask(f'advance {SECONDS}')
            for row in json.loads(self.do('meter')):
                damage += row['damage'] * critical / SECONDS / FIGHTS
                blows += (row['attackMethod'] == 'NormalAttack') * row['uses'] / SECONDS / FIGHTS
        heal = min(stats['HealOnHit'] * stats['HealRate'], stats['MaxHp'] * constants['healCapPerMaxHP'])
        ranks = self.to_next_rank(stats)
        against = math.sqrt(stats['DmgRateNormal'] / stats['DmgRateBoss']) # half of them are no bosses
        life = (stats['MaxHp'] + 30 * blows / constants['healBasicAttackCount'] * heal) / (1 - stats['ReduceDmgRateFromDefense'])
        return {'damage': damage * against * ranks[0], 'life': life * ranks[1], 'gold': stats['GainBonusRateGold'], 'exp': stats['GainBonusRateExp']}

def provide(game, source, base, spent):
    """More of the goods that the source takes. Those of the hideout come bit by bit."""
    if 'new gear' in (source, base):
        for kind in GEAR:
            game.give(f'item_ticket_{kind}', MORE * game.summoned[f'item_ticket_{kind}'])
    if source not in HIDEOUT:
        for thing, amount in spent.items():
            game.give(thing, MORE * amount if source in STEPS else amount)
    if source in GEAR and base == 'equipment levels': # what one finds is raised before it is worn
        game.give('item_enhanceStone', sum(game.invested(STONES).values()))

def use_up(game, habits, goods):
    """A few visits, until nothing is spent any more. One habit at a time: who waits for the server does nothing else."""
    def held():
        return sum(float(game.do(f'give {thing}')) for thing in goods if thing != 'item_exp')
    for _ in range(10):
        before = held()
        game.live(habits)
        if held() > 0.99 * before:
            break

def wait_for_research(game, spent):
    for _ in range(VISITS):
        game.live('Hideout')
        game.do('server clock 4h')
        game.do(f'clock {datetime.fromisoformat(game.do("clock")) + timedelta(hours=4)}')
        for thing, amount in spent.items():
            game.do(f'give {thing} {amount / VISITS}')

def measure(folder, source, copies, luck=1, base=''):
    """How he fights once he has got more for the source. Without one he fights as he is, or after having waited."""
    game = Trial(folder, copies, luck)
    try:
        what, habits = SOURCES.get(source, ('', 'Windows'))
        spent = game.invested(what)
        if what and not any(spent.values()):
            return None
        provide(game, source, base, spent)
        if source in HIDEOUT:
            wait_for_research(game, spent)
        else:
            use_up(game, 'Summons Equipment' if 'new gear' in (source, base) else habits, spent)
        return game.fight()
    finally:
        game.close()
        shutil.rmtree(Path(game.folder).parent)

def compared_with(source, tries):
    """What he does instead, in each try. New gear is worth more to him who can raise it, and stones to him who finds new gear: each counts half
    with more of the other, half without."""
    if source not in SOURCES:
        return ['']
    if source in GEAR:
        return ['equipment levels', 'nothing']
    if source == 'equipment levels':
        return ['nothing', 'new gear']
    return ['waiting'] if source == 'research' else ['nothing'] * (tries if source in RANDOM else 1)

class Fights:
    """All that are needed to compare these sources, of each player."""
    def __init__(self, folders, sources, tries):
        self.bases = {source: compared_with(source, tries) for source in (*SOURCES, 'new gear', 'nothing', 'waiting')}
        needed = dict.fromkeys(['nothing', 'training', 'tempering'] + [run for source in sources for run in (*self.bases[source], source)])
        with tempfile.TemporaryDirectory(dir=MEMORY if MEMORY.is_dir() else None) as copies, ThreadPoolExecutor(3) as pool:
            begun = {(folder, source): [pool.submit(measure, folder, source, copies, luck, base) for luck, base in enumerate(self.bases[source], 1)]
                     for folder in folders for source in needed}
            self.results = {key: [run.result() for run in several] for key, several in begun.items()}

    def growth(self, folder, source, **weights):
        """The exponent of what he spends, in each try. The stones that one kind of gear takes from the others don't count."""
        counted = {value: weight for value, weight in weights.items() if value == GEAR.get(source, value)}
        step = math.log1p(MORE if source in STEPS else 1)
        return [sum(weight * math.log(after[value] / self.results[folder, base][0][value]) for value, weight in counted.items()) / step
                for after, base in zip(self.results[folder, source], self.bases[source])]

    def worth(self, folder, source):
        """In percent for a tenth more, and how unsure that is; none for what he doesn't know yet."""
        if not self.results[folder, source][0]:
            return None, 0
        gold, exp = (self.growth(folder, use, damage=1, life=1)[0] for use in ('training', 'tempering'))
        rates = self.growth(folder, source, damage=1, life=1, gold=gold, exp=exp)
        return percent(statistics.mean(rates)), percent(statistics.stdev(rates) / math.sqrt(len(rates)) if source in RANDOM else 0)

    def details(self, folder, source):
        return ' '.join(f'{value} {percent(statistics.mean(self.growth(folder, source, **{value: 1}))):.1f}%' for value in VALUES)

def percent(rate):
    return 100 * (1.1 ** rate - 1)

def mark(value, middle, most):
    return ' ' if value is None else '-' if FACTOR * value < middle else '*' if FACTOR * value < most else ' '

def main(folders, only, tries):
    sources = [source for source in SOURCES if re.search(only, source)]
    fights = Fights(folders, sources, tries)
    table = {source: [fights.worth(folder, source) for folder in folders] for source in sources}
    middles = [statistics.median([value for value, _ in day if value is not None] or [0]) for day in zip(*table.values())]
    print(f'{"":18}' + ''.join(f'{Path(folder).name:>15}' for folder in folders))
    isGood = True
    for source, row in table.items():
        most = max(value or 0 for value, _ in row)
        line = f'{source:18}'
        for (value, error), middle in zip(row, middles):
            sign = mark(value, middle, most)
            isGood &= sign == ' '
            line += ' ' * 15 if value is None else f'{value:8.1f}%{sign}' + (f' ±{error:<3.1f}' if error else ' ' * 5)
        if only:
            line += ''.join('   ' + fights.details(folder, source) for folder, (value, _) in zip(folders, row) if value is not None)
        print(line)
    return isGood

if __name__ == '__main__':
    options = argparse.ArgumentParser(description=__doc__, formatter_class=argparse.RawDescriptionHelpFormatter)
    options.add_argument('folders', nargs='+')
    options.add_argument('--only', default='')
    options.add_argument('--tries', type=int, default=6)
    chosen = options.parse_args()
    sys.exit(not main(chosen.folders, chosen.only, chosen.tries))

"""A newcomer plays by taps alone: he reads what comes up, claims what the quest line offers and taps where the pointer stands, at a
person's pace; else he watches the fight. He looks in again on the next two mornings. Prints how far that leads him, how much of the
fight he saw and what kept him from it, which quests took long, when nothing was new for long, what was offered unasked, and where the pointer was of no use.
With --judge also whether the pointer is right: after each defeat, and whenever it leads him away from the fight, copies of him try all that is open,
one thing each. Until he watches the fight again, it should have shown him something that makes him at least half as much stronger as the best of them.
Build first: tools/build play

    python3 tools/content/newcomer.py                        an evening of 95 minutes, and two mornings of 20
    python3 tools/content/newcomer.py 30 DIR                 as many minutes, with a picture before each tap in DIR
    python3 tools/content/newcomer.py --seed 5 --judge       another chance, and how often the pointer is right
    python3 tools/content/newcomer.py --judge --player DIR   a day of a player of month.py, who looks in twice for 25 minutes
    python3 tools/content/newcomer.py --seed 5 --curious     one who also opens the menus by himself
"""
import argparse
import datetime
import json
import re
import shutil
import statistics
import sys
import tempfile
import time
from collections import Counter
from pathlib import Path
from types import SimpleNamespace

import month

# Always there, or gone by themselves: they keep nobody from seeing the fight.
PARTS = {'MainUIButtonPopup', 'MainUI_TopInfoPopup', 'LiveNoticePopup', 'ToastPopup', 'ToastPopupWithImage', 'BattlePointToastPopup', 'AchievementNoticePopup',
         'BossAppearPopup', 'StageClearPopup', 'FadePopup', 'DontShowIndicatorPopup', 'IndicatorPopup', 'JoystickPopup'}
# While the game is busy they lie over everything.
CURTAINS = 'IndicatorPopup', 'FadePopup'
# Where he has a choice he takes what brings him on; all others he closes once he has read them.
CHOICES = {'ContentsClearPopup': 'Next stage', 'AttendancePopup': 'Claim', 'OfflineRewardPopup': 'Claim', 'EventsPopup': 'Claim'}
# What their buttons bring is no strength yet, or comes later.
BRINGING = ('ContentsPopup', 'ContentsElementTowerPopup', 'ContentsAbyssDetailPopup', 'ContentsClearPopup', 'SummonResultPopup', 'PerkInfoPopup',
            'OriginsPanelPopup', 'EventsPopup', 'EventCollectionPopup', 'GuildPopup', 'InventoryPopup', 'ShopPopup', 'AjitoPopup', 'AjitoBuildInfoPopup')
# Packages and adverts of them. He never asks for any.
OFFERS = {'SpecialShopPopup', 'ShopProductAlarmPopup'}

MENUS = 'training', 'tactics', 'equipment', 'dungeon', 'quest', 'shop'
HOLD = 0.6, 0.9                         # seconds, in parts: he looks up in between
PAUSE = 120                             # seconds of the fight after which the curious one opens the next

# What makes him stronger: the habits that use it, where he taps for it, and where the quest line leads for it.
USES = {
    'promotion': ('Promotion', 'PromotionPage', ''),
    'training': ('Training Promotion', 'TrainingPage', 'Practice'),           # it may lead to the next rank
    'tempering': ('Tempering', 'TemperingPage', 'Training'),
    'perks': ('Perks', 'PerkPage|PerkInfoPopup', ''),
    'codex': ('Book', 'BookPage', 'Book'),
    'altar': ('Altar', 'AltarPage', 'Altar'),
    'bloodline': ('Blood', 'BloodPage|ContentsOptionInfoPopup', 'Blood'),
    'offering': ('Offering', 'OfferingPage', ''),
    'alchemy': ('Alchemy', 'AlchemyPage', ''),
    'neidan': ('Neidan', 'NeidanPage', ''),
    'origins': ('Origins', 'Origins', ''),
    'spirits': ('Spirit', 'SpiritPage', ''),
    'guardian': ('Guardians', 'GuardianPage', ''),
    'tactics': ('Tactics', 'CollectionPage|StelePage|TacticsInfoPopup|TacticsBuildInfoPopup', 'ActiveSkill PassiveSkill Pet'),
    'gear': ('Equipment', 'EquipmentPage', 'Weapon Armor Ring'),
    'mastery': ('Mastery', 'MasteryPanel', ''),
    'artifacts': ('Artifacts', 'Artifact', 'Artifact Artifact_Inventory'),
}
# What brings goods, which only make him stronger where they are used.
SOURCES = {
    'summons': ('Summons', 'ShopPopup', 'Summon_Common Summon_Tactics'),
    'bag': ('Boxes', 'InventoryPopup', ''),
    'gifts': ('Missions Gifts Letters Events', 'EventsPopup|EventCollectionPopup|DailyTimeRewardPopup', ''),
    'guild': ('Guild', 'GuildPopup', ''),
    'hideout': ('Hideout', 'Ajito', 'Ajito'),
    'dungeons': ('Windows Dungeons', 'ContentsPopup', 'Dungeon_Normal Dungeon_Challenge'),
}
THINGS = USES | SOURCES
ROAD = 'monsterKill', 'stageClear', 'levelUp'                                # quests that only the fight serves
GOES_ON = re.compile('level.?up|reinforce|make|open|^button$', re.IGNORECASE)     # while it is held; elsewhere a touch is one deed
PATIENCE, CALM = 30, 5                  # seconds in which something should be shown, and without anything more once it was
FIGHTS = 6                              # for the mean of what chance brings

class Twin(month.Game):
    """A copy of the player who uses all that lies ready, one thing after the other. Each multiplies his strength, so that the order hardly matters."""
    def __init__(self, folder, seed):
        super().__init__(folder, seed)
        self.clock, self.helpers, self.strikes = 1, [], 0                    # he has been here before
        adFree = {'productType': 0, 'productId': 'Limited_Normal_skip_ad', 'buyCount': 1}
        self.operate('rows', 'last', 'User_ProductKeyInfo', json.dumps(adFree)) # a blessing that ends meanwhile would count for whatever comes next
        self.enter()
        self.live('Windows', 8)
        self.ask('do timescale 0')                                           # he would also grow by the fight

    def live(self, habits, seconds):
        diamonds = float(self.ask('do give item_dia 0')['answer'].split()[-1])
        self.ask(f'do give item_dia {-diamonds}')                            # which the pointer spends many at a time: here on gifts for the altars
        self.ask(f'do give item_ticket_alter {diamonds // 15 if diamonds >= 1950 else 0}')
        self.ask(f'do autoplay {(seconds - 1) / 60} {habits}')
        self.ask(f'advance {seconds}')

    def measure(self):
        """Combat points hardly hold what else strikes for him: that is counted in blows of his own, against the dragon."""
        helpers = [self.ask(f'do record {kind}{table}')['answer'] for kind in ('Skill', 'PassiveSkill', 'Pet', 'Guardian') for table in ('Info', 'EquipInfo')]
        if helpers != self.helpers:
            self.helpers = helpers
            damage, now = Counter(), self.ask('do clock')['answer']
            self.ask('do timescale 1')
            self.ask('do stat defense 1e12')
            for luck in range(FIGHTS):
                self.ask('do contents 11')
                self.ask('advance 1')
                self.ask(f'do seed {self.seed * FIGHTS + luck}')
                self.ask('advance 57')
                for row in json.loads(self.ask('do meter')['answer']):
                    damage[row['attackMethod']] += row['damage']
            self.ask(f'do seed {self.seed}')
            self.ask('do stat defense 0')
            strikes = damage.total() / damage['NormalAttack']
            if strikes > 1.15 * self.strikes:                                # less is chance
                self.strikes = strikes
            self.ask('do stage ' + self.ask('do standing')['answer'].split()[0])
            self.ask('advance 2')
            self.ask('do timescale 0')
            self.ask(f'do clock {now}')                                      # or his hideout would fill, and what adverts lend would end
        return float(self.ask('do standing')['answer'].split()[2]) * self.strikes

    def visit(self):
        """How many times stronger each thing makes him: goods by what they are used for, dungeons by what they bring more than as long on the road."""
        everything = ' '.join(habits for what, (habits, _, _) in USES.items() if what != 'bloodline') # which is luck
        later = [] if 'jito' in self.ask('do reddot')['answer'] else ['hideout'] # its researches go on while he measures himself
        gains, strength = {}, self.measure()
        for what, (habits, *_) in (USES | {'rest': (everything,), 'road': ('Windows',)} | SOURCES).items():
            if what in later:
                continue
            isFight = what in ('road', 'dungeons')
            self.ask(f'do timescale {int(isFight)}')
            self.live(habits, 120 if isFight else 12)
            self.ask('do timescale 0')
            if what not in USES:
                self.live(everything + ' Summons' * (what in SOURCES), 60 if what == 'summons' else 30)
            after = self.measure()
            gains[what], strength = after / strength, after
        gains['dungeons'] /= gains.pop('road')
        del gains['rest']                                                    # what one of them gave another
        return gains

    def close(self):
        self.client.kill()
        self.client.wait()
        self.server.terminate()
        self.server.wait()

class Newcomer(month.Game):
    def __init__(self, folder, pictures, seed=None, isCurious=False, isJudging=False):
        super().__init__(folder, seed)
        self.pictures = pictures and Path(pictures)
        self.isCurious, self.isJudging = isCurious, isJudging
        self.watching, self.menus = 0, 0                                     # since when, and how many he has opened by himself
        self.arrows, self.pointer = 0, []                                    # how often it came up in the fight, and where it stands
        self.getsOn, self.case, self.cases = False, None, []                 # getsOn: no boss has stopped him
        self.seconds, self.watched, self.faults = 0, 0, Counter()             # watched: of the fight, since the last row
        self.rows = []                                                       # every ten minutes: when, the stage, and that
        self.front, self.kept, self.opened = '', Counter(), Counter()        # from the fight in the first hour: by what, how long and how often
        self.offers, self.quests, self.begun = Counter(), [], 0              # by day; how long each took
        self.chosen, self.holds = '', set()                                  # holds: the buttons that had asked for another touch
        self.vain = Counter()                                                # taps at each place since something last came of it
        self.known, self.standing = set(), ()
        self.present, self.newest, self.power = (), 0, 0                     # what he has, and when the last of it came
        self.seen, self.dull = Counter(), []                                 # windows since then, and the times without news

    def windows(self):
        """What stands before the fight, from back to front."""
        found = [popup['class'] for popup in self.ask('popups')['popups'] if popup['depth'] >= 'depth30' and popup['class'] not in PARTS]
        if 'GainItemPopup' in found and self.ask('list GainItemPopup/line')['widgets']: # it passes by
            found.remove('GainItemPopup')
        return found

    def wait(self, seconds):
        front = (self.windows() or [''])[-1]
        self.watched += seconds * (not front)
        if front and self.seconds < 3600:
            self.kept[front] += seconds
            self.opened[front] += front != self.front
        if front not in ('', self.front):
            self.seen[front] += 1
        if front in OFFERS and front != self.front:
            self.offers[self.ask('do clock')['answer'][:10]] += 1
        self.front = front
        self.seconds += seconds
        self.ask(f'advance {seconds}')

    def heed(self, hinted=False):
        """New to him are a step of the quest, a stage of the road or of a dungeon, a rank, a piece, a title, and a tenth more strength by hints."""
        stage, _, strength, *owned = self.ask('do standing')['answer'].split()
        quest = self.ask('read questPanel/descText').get('text') or self.present[2:] and self.present[2] # a page covers it
        present = stage, owned, quest, self.ask('read ContentsClearPopup/VictoryScene/_stageNameText').get('text') or self.present[3:] and self.present[3]
        if present == self.present and not (hinted and float(strength) > 1.1 * self.power):
            return
        self.dull.append((self.seconds - self.newest, self.time(self.newest), stage, quest, self.seen))
        self.present, self.newest, self.power, self.seen = present, self.seconds, float(strength), Counter()

    def note(self, what):
        self.faults[what] += 1
        print(f'    {self.time()}  {what}', flush=True)

    def time(self, seconds=None):
        minutes, seconds = divmod(self.seconds if seconds is None else seconds, 60)
        return f'{minutes:3.0f}:{seconds:02.0f}'

    def find(self, window, text):
        """The middle of the button with this text, which is the last that is drawn."""
        found = [one for one in self.ask('list ' + window)['widgets'] if one['text'] == text and 'Button' in one['kind']]
        return found and (found[-1]['x'] + found[-1]['width'] / 2, found[-1]['y'] + found[-1]['height'] / 2)

    def follow(self, pointer):
        """A tap where the pointer stands. What had asked for more once he holds down from then on."""
        x, y, window, name = pointer
        before = self.state(window)
        if self.pictures:
            self.ask(f'picture {self.pictures / f"{self.seconds:05.0f}-{window}-{name}.png"}')
        isHolding = (window, name) in self.holds and GOES_ON.search(name) and not self.find(window, 'Claim')
        self.ask('sounds')
        for held in HOLD if isHolding else (0,):
            took = self.ask(f'tap {x} {y} {held}')['took']
            self.seconds += held
            if self.ask('do pointer')['answer'].split() != pointer:          # he sees it leave, and lets go
                break
        if any(curtain in took for curtain in CURTAINS):                     # it came in this moment
            return self.wait(0.5)
        if self.ask(f'read {name}').get('kind') == 'TextField':
            self.wait(3)
            self.ask(f'type {name} Hello!')
            self.ask('key enter')
        self.wait(0.5)
        if self.windows()[-1:] == ['YNPopup']:                               # he meant it
            self.ask('tap yesText')
            self.wait(0.5)
        if name not in took.split('/'):
            self.note(f'covered: {window} {name}, touched {took}')
        elif not self.changes(window, before):
            heard = any('Sfx_UI_Button' in sound['sound'] for sound in self.ask('sounds')['sounds'])
            self.note(f'nothing happens: {window} {name}, which {"heard" if heard else "did not hear"} the touch')
            print('        before', before, '\n        now', self.ask('popups')['popups'], self.ask('log')['lines'][-3:], flush=True)
        if self.ask('do pointer')['answer'].split() == pointer:              # it asks for more
            self.holds.add((window, name))
        self.remember_touch('boss' if name == '_repeatButton' else took)
        _, _, _, *owned = self.ask('do standing')['answer'].split()
        standing = owned, self.ask('do stat')['answer']
        self.heed(hinted=True)
        if standing != self.standing or window in BRINGING:
            self.standing = standing
            self.vain.clear()
        self.vain[window, name] += 1
        if self.vain[window, name] == 8:                                     # more than a page has tabs
            self.note(f'in a circle: {window} {name}')

    def changes(self, window, before):
        for _ in range(10):
            if self.state(window) != before:
                return True
            time.sleep(0.1)                                                  # the machine's own: time is quicker here than what loads a page
            self.wait(0.1)
        return False

    def state(self, window):
        return self.ask('do pointer')['answer'], self.windows(), [widget['text'] for widget in self.ask(f'list {window}')['widgets']]

    def watch(self, front, pointer, isCalled):
        """A case begins when a boss has beaten him, and when the pointer calls him away from the fight. It ends when he watches that again."""
        fight = json.loads(self.ask('do fight')['answer'])
        gotOn, self.getsOn = self.getsOn, fight['isBreak']
        isBeaten = gotOn and not self.getsOn
        if self.case:
            isAtFight = not front and not pointer and fight['type'] == 'Stage' and not self.ask('list questPanel/claimable')['widgets']
            isTrying = self.case.touched[-1:] == ['boss'] and self.present[0] == self.case.stage
            isLeftAlone = self.seconds > (self.watching + CALM if self.case.touched else self.case.since + PATIENCE)
            if isBeaten if isTrying else isAtFight and isLeftAlone:
                self.judge()
        if (isBeaten or isCalled) and not self.case:
            self.ask('do save')
            self.ask('advance 0.5')
            stage, _, strength, quest, *_ = self.ask('do standing')['answer'].split()
            place = tempfile.TemporaryDirectory(dir=Path(self.folder).parent)
            self.case = SimpleNamespace(isBeaten=isBeaten, since=self.seconds, stage=stage, strength=float(strength), quest=self.find_quest(quest),
                                        touched=[], place=place, folder=shutil.copytree(self.folder, Path(place.name, 'player')))

    def judge(self):
        """The pointer has served him well if he beats the boss, or if nothing else would have made him much stronger. What his quest asks for needn't."""
        case, self.case = self.case, None
        stage, _, strength, quest, *_ = self.ask('do standing')['answer'].split()
        asked = [thing for quest in (case.quest, self.find_quest(quest)) if quest['questType'] not in ROAD for thing in self.find_things(quest)]
        if case.touched and all(shown in asked for shown in case.touched):
            verdict, gains = 'quest', {}
        elif 'boss' in case.touched and stage != case.stage:
            verdict, gains = 'boss', {}
        else:
            visits = []
            for count in 1, 3:                                               # who seems to have been led wrong may only have had bad luck
                while len(visits) < count:
                    visits.append(self.send_twin(case, len(visits)))
                gains = {what: statistics.median(visit[what] for visit in visits) for what in visits[0]}
                gain = max([gains.get(shown, 1) for shown in case.touched] + [float(strength) / case.strength]) # a rank needs more than its page
                most = max(gains.values())
                isGood = most < (1.03 if set(case.touched) - {'boss'} else 1.2) or gain - 1 >= (most - 1) / 2
                if isGood:
                    break
            verdict = 'right' if isGood else 'WRONG'
        case.place.cleanup()
        shown = ' '.join(case.touched) or 'nothing'
        helpful = sorted(((gain, what) for what, gain in gains.items() if gain >= 1.03), reverse=True)
        self.cases.append((verdict, shown, *helpful[:1]))
        print(f'    {self.time(case.since)}  {case.stage:>4}  {"beaten" if case.isBeaten else "called"}  {verdict:5}  {shown}; '
              + ', '.join(f'{what} +{gain - 1:.0%}' for gain, what in helpful), flush=True)

    def find_quest(self, received):
        return month.balance.TABLES['GuideQuestInfo'][int(received)]

    def find_things(self, quest):
        return [what for what, (*_, links) in THINGS.items() if quest['questLink'] in links.split()]

    def remember_touch(self, took):
        thing = 'boss' if took == 'boss' else next((what for what, (_, place, _) in THINGS.items() if re.search(place, took)), '')
        if self.case and thing and thing not in self.case.touched:
            self.case.touched.append(thing)

    def send_twin(self, case, luck):
        with tempfile.TemporaryDirectory(dir=Path(self.folder).parent) as place:
            twin = Twin(shutil.copytree(case.folder, Path(place, 'player')), (self.seed or 0) + int(case.since) + luck)
            gains = twin.visit()
            twin.close()
            return gains

    def act(self):
        if any(popup['class'] == 'IndicatorPopup' for popup in self.ask('popups')['popups']):
            return self.wait(0.5)                                            # he sees that the game is busy
        self.heed()
        windows = self.windows()
        front = windows[-1] if windows else ''
        self.chosen = self.chosen if front in self.chosen else ''
        pointer = self.ask('do pointer')['answer'].split()
        isCalled = pointer and not self.pointer and not front
        self.arrows += bool(isCalled)
        if self.isJudging:
            self.watch(front, pointer, isCalled)
        self.pointer = pointer
        if front == 'TutorialDialogPopup':
            self.wait(2)
            self.remember_touch(self.ask('tap {} {}'.format(*pointer) if pointer else 'tap nextBtn')['took']) # what he speaks of is lit
        elif front == 'SleepPopup':                                          # he only watched
            self.wait(1)
            self.ask('tap 540 1640 0.7')
        elif pointer:
            self.wait(1)
            if self.ask('do pointer')['answer'].split() == pointer:          # he hasn't been interrupted
                self.follow(pointer)
        elif front:
            self.wait(1 if front in self.known else 2.5)                          # he reads it once
            self.known.add(front)
            if self.ask('do pointer')['answer']:
                return                                                       # it tells him where to go on
            page = front, [widget['text'] for widget in self.ask(f'list {front}')['widgets'] if not any(map(str.isdigit, widget['text']))]
            place = front in CHOICES and page != self.chosen and self.find(front, CHOICES[front]) # once more only where that changed something
            self.chosen = page
            self.ask('tap {} {}'.format(*place) if place else 'key back')
            self.wait(0.5)
        elif self.ask('list questPanel/claimable')['widgets']:
            self.wait(1)
            self.ask('tap questPanel')
            self.look()
        elif self.isCurious and self.seconds > self.watching + PAUSE:
            self.ask('tap ' + MENUS[self.menus % len(MENUS)])
            self.menus += 1
            self.wait(0.5)
        else:
            return self.wait(2)
        self.watching = self.seconds

    def look(self):
        known = int(self.quest)
        super().look()
        if self.quest > known:
            kind, amount = month.balance.quests[known][:2]
            self.quests.append((self.seconds - self.begun, f'quest {known + 1}, {kind} {amount}'))
            self.begun = self.seconds

    def visit(self, minutes):
        self.enter()
        if self.pictures:
            self.ask('size 360 640')
        self.case, self.getsOn, end = None, False, self.seconds + minutes * 60
        while self.seconds < end:
            begin = self.seconds
            until = min(end, (begin // 600 + 1) * 600)
            while self.seconds < until:
                self.act()
            self.look()
            seen, self.watched = self.watched, 0
            self.rows.append((self.seconds, self.stage, seen))
            print(f'{self.time()}  {self.stage:4.0f}  {self.level:5.0f}  {self.strength:8.1e}  {self.quest:5.0f}  {seen / (self.seconds - begin):8.0%}  {self.arrows:4}', flush=True)
        self.leave()

    def live(self, visits):
        """The hours before each, and its minutes."""
        print('  time  stage  level  strength  quest  at the fight  arrows')
        for hours, minutes in visits:
            if hours:
                self.away(hours * 60)
            else:
                self.set_clock(f'{datetime.date.today() + datetime.timedelta(days=1)} 19:00')
            self.visit(minutes)
        hour, evening = ([row for row in self.rows if row[0] < end] for end in (3660, 5460))
        print(f'\nStage {evening[-1][1]:.0f} after {evening[-1][0] / 60:.0f} minutes; '
              f'{sum(row[2] for row in hour) / hour[-1][0]:.0%} of the first hour at the fight; {self.arrows} arrows. Else he saw')
        for window, seconds in self.kept.most_common(12):
            print(f'{seconds / 60:5.1f} min  {self.opened[window]:3} x {window}')
        print('The longest quests')
        for seconds, what in sorted(self.quests, reverse=True)[:8]:
            print(f'{seconds / 60:5.1f} min  {what}')
        print('The longest times without anything new')
        for seconds, since, stage, quest, seen in sorted(self.dull, key=lambda dull: -dull[0])[:5]:
            print(f'{seconds / 60:5.1f} min  from {since.strip()} at stage {stage}, "{quest}": {", ".join(f"{count} x {window}" for window, count in seen.items()) or "the fight"}')
        if self.cases:
            verdicts = Counter(case[0] for case in self.cases)
            right, judged = verdicts['right'], verdicts['right'] + verdicts['WRONG']
            print(f'The pointer was right in {right} of {judged} cases ({right / max(1, judged):.0%}), served a quest in {verdicts["quest"]}, and led back to the boss in {verdicts["boss"]}')
        wrong = [(shown, best, gain) for verdict, shown, *most in self.cases if verdict == 'WRONG' for gain, best in most]
        for (shown, best), count in Counter(case[:2] for case in wrong).most_common():
            print(f'{count:5} x {shown} in place of {best}, up to +{max(gain for *case, gain in wrong if case == [shown, best]) - 1:.0%}')
        print('Offers that came by themselves: ' + ', '.join(f'{day}: {count}' for day, count in self.offers.items()))
        for fault, count in self.faults.most_common():
            print(f'{count:5} x {fault}')
        return not self.faults

if __name__ == '__main__':
    options = argparse.ArgumentParser(description=__doc__, formatter_class=argparse.RawDescriptionHelpFormatter)
    options.add_argument('minutes', nargs='?', type=int, default=95)
    options.add_argument('pictures', nargs='?')
    options.add_argument('--seed', type=int)
    options.add_argument('--curious', action='store_true')
    options.add_argument('--judge', action='store_true')
    options.add_argument('--player')
    chosen = options.parse_args()
    with tempfile.TemporaryDirectory(dir=month.MEMORY if month.MEMORY.is_dir() else None) as folder:
        if chosen.player:
            shutil.copytree(chosen.player, folder, dirs_exist_ok=True)
        player = Newcomer(folder, chosen.pictures, chosen.seed, chosen.curious, chosen.judge)
        sys.exit(not player.live([(12, 25), (5, 25)] if chosen.player else [(0, chosen.minutes), (12, 20), (24, 20)]))

"""A newcomer plays by taps alone: he reads what comes up, claims what the quest line offers and taps where the pointer stands, at a
person's pace; else he watches the fight. He looks in again on the next two mornings. Prints how far that leads him, how much of the
fight he saw and what kept him from it, which quests took long, when nothing was new for long, what was offered unasked, and where the pointer was of no use.
With --ready also what lay ready for how long: every few minutes a copy of him visits all that is open, and it counts what makes him a tenth stronger.
Build first: tools/build play

    python3 tools/content/newcomer.py                        an evening of 95 minutes, and two mornings of 20
    python3 tools/content/newcomer.py 30 DIR                 as many minutes, with a picture before each tap in DIR
    python3 tools/content/newcomer.py --seed 5 --ready       another chance, and what he leaves lying
    python3 tools/content/newcomer.py --seed 5 --curious     one who also opens the menus by himself
"""
import argparse
import datetime
import re
import shutil
import sys
import tempfile
import time
from collections import Counter
from pathlib import Path

import month

# Always there, or gone by themselves: they keep nobody from seeing the fight.
PARTS = {'MainUIButtonPopup', 'MainUI_TopInfoPopup', 'LiveNoticePopup', 'ToastPopup', 'ToastPopupWithImage', 'BattlePointToastPopup', 'AchievementNoticePopup',
         'BossAppearPopup', 'StageClearPopup', 'FadePopup', 'DontShowIndicatorPopup', 'IndicatorPopup', 'JoystickPopup'}
# While the game is busy they lie over everything.
CURTAINS = 'IndicatorPopup', 'FadePopup'
# Where he has a choice he takes what brings him on; all others he closes once he has read them.
CHOICES = {'ContentsClearPopup': 'Next stage', 'AttendancePopup': 'Claim', 'OfflineRewardPopup': 'Claim', 'EventsPopup': 'Claim'}
# What their buttons bring is no strength yet, or comes later.
BRINGING = 'ContentsPopup', 'SummonResultPopup', 'PerkInfoPopup', 'EventsPopup', 'InventoryPopup', 'ShopPopup'
# Packages and adverts of them. He never asks for any.
OFFERS = {'SpecialShopPopup', 'ShopProductAlarmPopup'}

MENUS = 'training', 'tactics', 'equipment', 'dungeon', 'quest', 'shop'
PAUSE = 120                             # seconds of the fight after which the curious one opens the next

# What one visit is, by the habits that make it; and what brings goods, which only make him stronger where they are used.
USES = {'promotion': 'Promotion', 'training': 'Training', 'tempering': 'Tempering', 'perks': 'Perks', 'codex': 'Book', 'altar': 'Altar', 'bloodline': 'Blood',
        'offering': 'Offering', 'alchemy': 'Alchemy', 'neidan': 'Neidan', 'tactics': 'Tactics', 'guardian': 'Guardians', 'gear': 'Equipment', 'mastery': 'Mastery', 'artifacts': 'Artifacts'}
# Where he taps for it, if that isn't the page of the same name.
PLACES = {'perks': 'PerkInfoPopup', 'codex': 'BookPage', 'bloodline': 'BloodPage', 'tactics': 'CollectionPage|StelePage|TacticsInfoPopup|TacticsBuildInfoPopup', 'gear': 'EquipmentPage',
          'mastery': 'MasteryPanel', 'artifacts': 'Artifact'}
SOURCES = {'bag': 'Boxes', 'gifts': 'Missions Gifts Letters Events', 'hideout': 'Hideout', 'summons': 'Summons'}
# What he does there uses up what had lain ready. Gold, points and tickets can be spent in other ways than his, which then seem to bring more.
EMPTYING = {'bag': 'useButton|claimAllButton', 'hideout': 'collectButton', 'training': '/TrainingPage.*/button', 'tempering': '/TemperingPage.*/button',
            'summons': 'ummonButton'}
GOES_ON = re.compile('level.?up|reinforce|make|^button$', re.IGNORECASE)     # while it is held; elsewhere a touch is one deed
SAMPLE = 120                            # seconds from one copy to the next, and twice as many where he only watches

class Twin(month.Game):
    """A copy of the player who uses all that lies ready, one thing after the other."""
    def __init__(self, folder, seed):
        super().__init__(folder, seed)
        self.clock = 1                                                       # he has been here before
        self.enter()
        self.live('Windows', 8)

    def live(self, habits, seconds):
        self.ask(f'do autoplay {(seconds - 1) / 60} {habits}')
        self.ask(f'advance {seconds}')
        return float(self.ask('do standing')['answer'].split()[2])

    def visit(self):
        """How many times stronger each thing makes him. In the fight he grows by himself: two minutes of it are set against those in dungeons."""
        uses = dict(USES)
        if not re.search('change_blood .* at once', self.ask('do advice')['answer']): # once it is drawn, a better one is luck
            del uses['bloodline']
        gains, strength, everything = {}, self.live('Windows', 1), ' '.join(uses.values())
        self.ask('do timescale 0')
        for what, habit in uses.items():
            after = self.live(habit, 12)
            gains[what], strength = after / strength, after
        strength = self.live(everything, 20)                                 # what one of them gave another
        self.ask(f'do give item_dia {-float(self.ask("do give item_dia 0")["answer"].split()[-1])}') # only quests lead him to spend them
        for what, habits in SOURCES.items():
            self.live(habits, 12)
            after = self.live(everything, 20)
            gains[what], strength = after / strength, after
        for habit in 'Windows', 'Dungeons':
            self.ask('do timescale 1')
            self.live(habit, 120)
            self.ask('do timescale 0')
            after = self.live(everything, 20)
            gains['dungeons'], strength = after / strength / gains.get('dungeons', 1), after
        return gains

    def close(self):
        self.client.kill()
        self.client.wait()
        self.server.terminate()
        self.server.wait()

class Newcomer(month.Game):
    def __init__(self, folder, pictures, seed=None, isCurious=False, isMeasured=False):
        super().__init__(folder, seed)
        self.pictures = pictures and Path(pictures)
        self.isCurious, self.isMeasured = isCurious, isMeasured
        self.watching, self.menus = 0, 0                                     # since when, and how many he has opened by himself
        self.arrows, self.pointer = 0, []                                    # how often it came up in the fight, and where it stands
        self.sampled, self.ready, self.unused = 0, {}, {}                    # since when each thing lies there; the longest times, and what it would have brought
        self.used = {}                                                       # since then: how many times stronger each has made him, and when last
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
        held = 1.5 if (window, name) in self.holds and GOES_ON.search(name) and not self.find(window, 'Claim') else 0
        self.ask('sounds')
        strength = float(self.ask('do standing')['answer'].split()[2])
        took = self.ask(f'tap {x} {y} {held}')['took']
        self.seconds += held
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
        _, _, now, *owned = self.ask('do standing')['answer'].split()
        for what in USES:
            if re.search(PLACES.get(what, what.title() + 'Page'), took):
                self.used[what] = self.used.get(what, (1,))[0] * float(now) / strength, self.seconds
        for what, button in EMPTYING.items():
            if re.search(button, took):
                self.used[what] = float('inf'), self.seconds
        standing = owned, self.ask('do stat')['answer']
        self.heed(hinted=True)
        if standing != self.standing or window in BRINGING:
            self.standing = standing
            self.vain.clear()
        self.vain[window, name] += 1
        if self.vain[window, name] == 6:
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

    def sample(self):
        """What lies ready now."""
        self.sampled = self.seconds
        self.ask('do save')
        self.ask('advance 0.5')
        with tempfile.TemporaryDirectory(dir=Path(self.folder).parent) as copy:
            twin = Twin(shutil.copytree(self.folder, Path(copy, 'player')), (self.seed or 0) + int(self.seconds)) # each has his own luck
            gains = twin.visit()
            twin.close()
        print(f'    {self.time()}  ' + ', '.join(f'{what} +{gain - 1:.0%}' for what, gain in gains.items() if gain >= 1.1), flush=True)
        for what in USES | SOURCES | gains:
            gain = gains.get(what, 1)
            since, last = self.ready.get(what, (self.seconds, 1))
            used, when = self.used.get(what, (1, 0))
            if gain < 1.1 or gain - 1 < (last - 1) / 2:                      # he has used most of it
                since = self.seconds
            elif used > 1.02 and used - 1 > (last - 1) / 2:                  # and then came this
                since = when
            self.ready[what] = since, gain
            self.unused[what] = max(self.unused.get(what, (0, 0, 0)), (self.seconds - since, since, gain))
        self.used.clear()

    def act(self):
        hasReturned = 10 < self.seconds - self.watching < 15                 # from what he was led to: what he has used there lies there no more
        if self.isMeasured and self.seconds > self.sampled + (SAMPLE if hasReturned else 2 * SAMPLE) and not self.windows():
            self.sample()
        if any(popup['class'] == 'IndicatorPopup' for popup in self.ask('popups')['popups']):
            return self.wait(0.5)                                            # he sees that the game is busy
        self.heed()
        windows = self.windows()
        front = windows[-1] if windows else ''
        self.chosen = self.chosen if front in self.chosen else ''
        pointer = self.ask('do pointer')['answer'].split()
        self.arrows += bool(pointer and not self.pointer and not front)
        self.pointer = pointer
        if front == 'TutorialDialogPopup':
            self.wait(2)
            self.ask('tap {} {}'.format(*pointer) if pointer else 'tap nextBtn') # what he speaks of is lit
        elif front == 'InventoryTacticsSelectPopup':                         # he takes what he likes
            self.wait(3)
            self.ask('tap itemSlotGenerator/Area')
            self.wait(1)
            self.ask('tap selectButton')
            self.wait(0.5)
        elif front == 'SleepPopup':                                          # he only watched
            self.wait(1)
            self.ask('tap 540 960 0.7')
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
        end = self.seconds + minutes * 60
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

    def live(self, minutes):
        tomorrow = datetime.date.today() + datetime.timedelta(days=1)
        self.set_clock(f'{tomorrow} 19:00')
        print('  time  stage  level  strength  quest  at the fight  arrows')
        self.visit(minutes)
        for morning in 1, 2:
            self.ready.clear()                                               # it lay there while he slept
            self.away(12 * 60 if morning == 1 else 24 * 60)
            self.visit(20)
        hour = [row for row in self.rows if row[0] < 3660]
        print(f'\nStage {max(row[1] for row in self.rows if row[0] < 5460):.0f} after {min(minutes, 90)} minutes; '
              f'{sum(row[2] for row in hour) / hour[-1][0]:.0%} of the first hour at the fight; {self.arrows} arrows. Else he saw')
        for window, seconds in self.kept.most_common(12):
            print(f'{seconds / 60:5.1f} min  {self.opened[window]:3} x {window}')
        print('The longest quests')
        for seconds, what in sorted(self.quests, reverse=True)[:8]:
            print(f'{seconds / 60:5.1f} min  {what}')
        print('The longest times without anything new')
        for seconds, since, stage, quest, seen in sorted(self.dull, key=lambda dull: -dull[0])[:5]:
            print(f'{seconds / 60:5.1f} min  from {since.strip()} at stage {stage}, "{quest}": {", ".join(f"{count} x {window}" for window, count in seen.items()) or "the fight"}')
        if self.unused:
            print('What made him a tenth stronger and lay ready for longest')
        for what, (seconds, since, gain) in sorted(self.unused.items(), key=lambda thing: -thing[1][0]):
            print(f'{seconds / 60:5.1f} min  from {self.time(since).strip()}: {what}, in the end +{gain - 1:.0%}')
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
    options.add_argument('--ready', action='store_true')
    chosen = options.parse_args()
    with tempfile.TemporaryDirectory(dir=month.MEMORY if month.MEMORY.is_dir() else None) as folder:
        sys.exit(not Newcomer(folder, chosen.pictures, chosen.seed, chosen.curious, chosen.ready).live(chosen.minutes))

"""Plays a month in the running game: a plain player (`do autoplay`) at the hours of balance.py, who comes back to a fresh start of the
program each time. Prints his diary, beside it what balance.py expects, every error line of the log, and what the server refused him. Build
first: tools/build play

    python3 tools/content/month.py                         thirty days
    python3 tools/content/month.py 7 DIR                   as many days; the player stays in DIR, with what he has spent
    python3 tools/content/month.py 30 DIR --keep 1,3,10    and as he was after these days in DIR-1, DIR-3, DIR-10
    python3 tools/content/month.py --visits 2x60 --seed 5  twice a day for an hour, and another chance
    PRESET=check python3 ...                               with another build, as that with sanitizers
"""
import argparse
import atexit
import json
import os
import re
import shutil
import subprocess
import sys
import tempfile
import time
from collections import Counter
from pathlib import Path

import balance

MEMORY = Path('/dev/shm') # the server waits for the disk at each save
BUILD = Path(__file__).resolve().parents[2] / 'build' / os.environ.get('PRESET', 'play')
# From the title to the first stage: a newcomer's way, and that of everybody else.
WAY_IN = 'yesText guestLoginButton termsOfUseToggle pippToggle confirmButton btn skipButton'.split()
WAY_BACK = 'backgroundButton cancelButton'.split()

class Game:
    """The game and its server. Times are minutes."""
    def __init__(self, folder, seed=None):
        self.folder, self.clock, self.errors = folder, 0, Counter()
        self.seed, self.spent = seed, Counter()                              # by habit and thing
        self.stage, self.reached, self.longest = 1, 0, 0                     # since when he is at this stage, and his longest wait today
        self.level = self.strength = self.quest = self.rank = self.pieces = self.titles = 0
        self.server = subprocess.Popen([BUILD / 'quorvane_server', '--port', '0', '--data', folder], stdout=subprocess.PIPE, text=True)
        atexit.register(self.server.terminate)
        self.url = self.server.stdout.readline().strip()

    def ask(self, line):
        self.client.stdin.write(line + '\n')
        self.client.stdin.flush()
        answer = self.client.stdout.readline()
        if not answer:
            raise SystemExit(f'The game ended at: {line}')
        return json.loads(answer)

    def enter(self):
        chance = [] if self.seed is None else ['--seed', str(self.seed + self.clock)]
        self.client = subprocess.Popen([BUILD / 'quorvane', '--drive', '--server', self.url, '--data', self.folder, *chance],
                                       stdin=subprocess.PIPE, stdout=subprocess.PIPE, text=True)
        for _ in range(200):
            if any(popup['class'] == 'MainUIPopup' for popup in self.ask('popups')['popups']):
                return
            for name in WAY_BACK if self.clock else WAY_IN:
                self.ask('tap ' + name)
            self.ask('advance 0.5')
        raise SystemExit('No way into the game: ' + ' | '.join(widget['text'] for widget in self.ask('list')['widgets'] if widget['text']))

    def play(self, minutes):
        self.enter()
        self.ask('do autoplay 1 Windows')                                    # he reads what greets him
        self.ask('advance 15')
        self.ask(f'do autoplay {minutes}')
        for _ in range(0, minutes, 5):
            self.ask('advance 300')
            self.clock += 5
            self.look()
        self.errors.update(line for line in self.ask('log')['lines'] if line.startswith('error'))
        for line in self.ask('do spent')['answer'].splitlines():
            what, amount = line.rsplit(' ', 1)
            self.spent[what] += float(amount)
        Path(self.folder, 'spent.json').write_text(json.dumps(self.spent, indent=1))
        self.leave()

    def leave(self):
        self.client.stdin.close()                                            # the last save goes out
        self.client.wait()

    def refusals(self):
        """Some only say no to a question: that he is in no guild, or that no reward waits."""
        logs = sorted(Path(self.folder, 'server').glob('log.txt*'))
        return Counter(re.sub(r', [0-9.]+ ms$', '', line.split(' ', 2)[2].strip()) for log in logs for line in open(log) if re.search(' (refused|failed)[ :]', line))

    def look(self):
        stage, self.level, self.strength, self.quest, self.rank, self.pieces, self.titles = map(float, self.ask('do standing')['answer'].split())
        self.longest = max(self.longest, self.clock - self.reached)
        if stage > self.stage:
            self.stage, self.reached = stage, self.clock

    def read_lessons(self):
        """What the bell keeper explains on each page: he has opened none, but whoever goes on with him shouldn't be taken for a newcomer."""
        for line in balance.TABLES['TutorialDialogInfo']:
            if 'guideQuestClearCondition' not in line:
                self.operate('rows', 'last', 'User_TutorialDialogInfo', json.dumps({'tutorialDialogId': line['id'], 'isClear': 1}))

    def away(self, minutes):
        self.set_clock(f'{minutes}m')
        self.clock += minutes

    def set_clock(self, to):
        self.operate('clock', *to.split())

    def operate(self, *command):
        port = self.url.split(':')[2].split('/')[0]
        subprocess.run([BUILD / 'quorvane_server', '--port', port, *command], check=True, stdout=subprocess.DEVNULL)

def main(days, folder, visits=4, minutes=30, seed=None, kept=()):
    began = time.monotonic()
    game, plan = Game(folder, seed), balance.Player()
    print('         stage (plan)   level (plan)   strength  quest  longest wait (plan)  new')
    for day in range(days + 1):
        known, planned, game.longest = int(game.quest), len(plan.waits), 0
        rank, pieces, titles = game.rank, game.pieces, game.titles
        if day == 0:
            game.play(90)
            plan.play(90 * 60)
            game.read_lessons()
        else:
            for _ in range(visits):
                game.away(1440 // visits - minutes)
                game.play(minutes)
            balance.month(plan, 1, visits, minutes)
        new = [f'{game.pieces - pieces:.0f} pieces'] if game.pieces > pieces else []
        new += [f'{game.titles - titles:.0f} titles'] if game.titles > titles else []
        new += [f'rank {game.rank:.0f}'] if game.rank > rank else []
        passed = balance.quests[known:int(game.quest)]
        new += [reward for _, _, reward, amount, _ in passed if amount == 1] + [lock for quest in passed for lock in quest[4]]
        expected = max((wait for _, _, wait in plan.waits[planned:]), default=0)
        print(f'day {day:2}   {game.stage:4.0f} ({plan.stage:4})  {game.level:5.0f} ({plan.level:5})  {game.strength:9.1e}  {game.quest:5.0f}'
              f'     {game.longest / 60:5.1f} h ({expected / 3600:4.1f} h)  {", ".join(new)}', flush=True)
        if day in kept:
            shutil.copytree(folder, f'{folder}-{day}', dirs_exist_ok=True)
    print(f'\n{(time.monotonic() - began) / 60:.1f} minutes')
    for line, count in (game.errors + game.refusals()).most_common():
        print(f'{count:5} x {line}')
    return not game.errors

if __name__ == '__main__':
    options = argparse.ArgumentParser(description=__doc__, formatter_class=argparse.RawDescriptionHelpFormatter)
    options.add_argument('days', nargs='?', type=int, default=30)
    options.add_argument('folder', nargs='?')
    options.add_argument('--visits', default='4x30')
    options.add_argument('--seed', type=int)
    options.add_argument('--keep', default='')
    chosen = options.parse_args()
    sys.exit(not main(chosen.days, chosen.folder or tempfile.mkdtemp(dir=MEMORY if MEMORY.is_dir() else None), *map(int, chosen.visits.split('x')),
                      chosen.seed, [int(day) for day in chosen.keep.split(',') if day]))

"""Opens the pages of the game by taps, as a player to whom all is open, and lists the worst frame of each: milliseconds of processor time
for the game and its drawing, without the graphics card's part. Once in a player's first run and once in the next, which finds its pictures
drawn; all of it twice, because chance makes a frame only dearer. Build first: tools/build play quorvane quorvane_server

    python3 benchmarks/pages.py [1080x2400]
"""
import argparse
import subprocess
import sys
import tempfile
import time
from pathlib import Path

ROOT = Path(__file__).resolve().parents[1]
sys.path.append(str(ROOT / 'tools/content'))
import month

MOST, ROUNDS = 16, 2 # milliseconds
WIDTH = 1080 # of a phone's screen, in the driver's units
ARROW = 60   # it lies over the end of a long row of tabs
LONGEST_PROLOGUE = 60 # seconds; a busy machine may need longer to draw ahead
MENU = 'ranking attendance guild ajito dailyTimeReward post inventory notice setting'.split()
OPENERS = ([f'BottomBar/{name}' for name in 'training tactics equipment dungeon quest shop'.split()] + [f'{name}Button' for name in MENU]
           + '_profileBtn _stagePopupBtn _buffInfo banner holderGbj'.split())
ALWAYS = {'MainUIPopup', 'MainUIButtonPopup', 'ToastPopup', 'FadePopup'}

class Look(month.Game):
    def run(self, size):
        self.worst, self.memory = {}, {}
        self.client = subprocess.Popen([month.BUILD / 'quorvane', '--drive', '--server', self.url, '--data', self.folder, '--size', size],
                                       stdin=subprocess.PIPE, stdout=subprocess.PIPE, text=True)
        self.ask('watch')
        while not any(popup['class'] == 'MainUIPopup' for popup in self.ask('popups')['popups']):
            for name in month.WAY_IN + month.WAY_BACK:
                if self.ask('tap ' + name)['ok']:
                    time.sleep(1) # as long as a player takes at least: in the first run a thread draws ahead meanwhile
            self.see('(the way in)')
        # He also sees the prologue, which takes no time here.
        end = time.monotonic() + LONGEST_PROLOGUE
        while self.draws_ahead() and time.monotonic() < end:
            time.sleep(0.1)
        for line in 'quest 149', 'give item_gold 1e20', 'stage 60', 'autoplay 1 Windows':
            self.ask('do ' + line)
        self.see('(the fight)', 61) # until nobody closes windows any more
        self.close_all()
        for opener in OPENERS:
            for _ in range(2):
                if self.popups():
                    continue
                if not self.ask('tap ' + opener)['ok']: # it lies in the menu
                    self.ask('tap menuButton')
                    self.ask('advance 0.5')
                    self.ask('tap ' + opener)
                self.see(opener) # who explains the page may close it in the end
            for popup in self.popups():
                self.visit_tabs(popup)
            self.close_all()
        self.client.stdin.close()
        self.client.wait()

    def draws_ahead(self):
        return any(name.read_text() == 'draws ahead\n' for name in Path(f'/proc/{self.client.pid}/task').glob('*/comm'))

    def popups(self):
        return [name for name in (popup['class'] for popup in self.ask('popups')['popups']) if name not in ALWAYS and not name.startswith('MainUI_')]

    def close_all(self):
        while self.popups():
            if not any(self.ask('tap ' + name)['ok'] for name in ('nextBtn', 'lit')):
                self.ask('key back')
            self.ask('advance 0.5')

    def see(self, page, seconds=0.5):
        self.ask(f'advance {seconds}')
        while self.ask('tap nextBtn')['ok']: # somebody explains the page
            self.ask('advance 0.5')
        stats = self.ask('stats')
        self.worst[page], self.memory[page] = max(self.worst.get(page, 0), stats['worst']), stats['memory'] - stats['textures']

    def tabs(self, popup, known):
        """Those that can be tapped now and weren't yet."""
        return [tab for tab in self.ask(f'list {popup}/')['widgets'] if tab['kind'] == 'UIButton' and tab['path'].endswith('Tab')
                and ARROW < tab['x'] + tab['width'] / 2 < WIDTH - ARROW and (tab['path'], tab['text']) not in known]

    def visit_tabs(self, popup):
        known = set()
        while True:
            while tabs := self.tabs(popup, known): # those on the page that it opened come first
                tab = tabs[0]
                known.add((tab['path'], tab['text']))
                self.ask(f"tap {tab['x'] + tab['width'] / 2} {tab['y'] + tab['height'] / 2}")
                self.see(f"{popup} {tab['text']}")
            if not self.ask(f'drag {popup}/strip -150 0')['ok']: # a long row of tabs, which rolls on
                return
            self.ask('advance 1')
            if not self.tabs(popup, known):
                return

def main(size):
    costs, memory = {}, [{}, {}] # of each page; of the first run and the next one
    for _ in range(ROUNDS):
        with tempfile.TemporaryDirectory(dir=month.MEMORY if month.MEMORY.is_dir() else None) as folder:
            look = Look(folder)
            for run in range(2):
                look.run(size)
                memory[run] = look.memory
                for page, worst in look.worst.items():
                    known = costs.setdefault(page, [None, None])
                    known[run] = worst if known[run] is None else min(known[run], worst)
            look.server.terminate()
            look.server.wait()
    print('first   next')
    for page, worst in sorted(costs.items(), key=lambda cost: -max(filter(None, cost[1]), default=0)):
        print(*(f'{"-" if one is None else one:>5} ' for one in worst), page)
    for run, name in enumerate(('first', 'next')):
        worst = [cost[run] for cost in costs.values() if cost[run] is not None]
        print(f"{name} run: {sum(one > MOST for one in worst)} of {len(worst)} pages above {MOST} ms; "
              f"{memory[run]['(the fight)']} MB in the fight, {max(memory[run].values())} MB at most, besides the textures")

if __name__ == '__main__':
    options = argparse.ArgumentParser(description=__doc__, formatter_class=argparse.RawDescriptionHelpFormatter)
    options.add_argument('size', nargs='?', default='1080x1920')
    main(options.parse_args().size)

"""Opens the pages of the game by taps, as a player to whom all is open, and lists the worst frame of each: milliseconds of processor time
for the game and its drawing, without the graphics card's part. Once in a player's first run, once in the next, which finds its pictures
drawn. Build first: tools/build play quorvane quorvane_server

    python3 benchmarks/pages.py [1080x2400]
"""
import subprocess
import sys
import tempfile
import time
from pathlib import Path

ROOT = Path(__file__).resolve().parents[1]
sys.path.append(str(ROOT / 'tools/content'))
import month

MOST = 16 # milliseconds
MENU = 'ranking attendance guild ajito dailyTimeReward post inventory notice setting'.split()
OPENERS = ([f'BottomBar/{name}' for name in 'training tactics equipment dungeon quest shop'.split()] + [f'{name}Button' for name in MENU]
           + '_profileBtn _stagePopupBtn _buffInfo banner holderGbj'.split())
PASSING = {'ToastPopup', 'FadePopup'}

class Look(month.Game):
    def __init__(self, folder, size):
        super().__init__(folder)
        self.size = size

    def run(self):
        self.worst, self.memory = {}, {}
        self.client = subprocess.Popen([month.BUILD / 'quorvane', '--drive', '--server', self.url, '--data', self.folder, '--size', self.size],
                                       stdin=subprocess.PIPE, stdout=subprocess.PIPE, text=True)
        self.ask('watch')
        while 'MainUIPopup' not in self.popups():
            for name in month.WAY_IN + month.WAY_BACK:
                self.ask('tap ' + name)
            self.see('(the way in)')
        self.wait_for_pictures()
        for line in 'quest 110', 'give item_gold 1e20', 'stage 60', 'autoplay 1 Windows':
            self.ask('do ' + line)
        self.see('(the fight)', 20)
        main = self.popups()
        for opener in OPENERS:
            self.ask('tap menuButton')
            self.ask('tap ' + opener)
            self.see(opener)
            for popup in self.popups() - main:
                self.visit_tabs(popup, set())
            while self.popups() - main:
                self.ask('key back')
                self.ask('advance 0.5')
        self.client.stdin.close()
        self.client.wait()
        return self.worst

    # In the first run they are drawn ahead while a player sees the prologue, which takes no time here.
    def wait_for_pictures(self):
        drawn, size = Path(self.folder) / 'pictures.drawn', -1
        while drawn.exists() and drawn.stat().st_size > size:
            size = drawn.stat().st_size
            time.sleep(5)

    def popups(self):
        return {popup['class'] for popup in self.ask('popups')['popups']} - PASSING

    def see(self, page, seconds=0.5):
        self.ask(f'advance {seconds}')
        while self.ask('tap nextBtn')['ok']: # somebody explains the page
            self.ask('advance 0.5')
        stats = self.ask('stats')
        self.worst[page], self.memory[page] = max(self.worst.get(page, 0), stats['worst']), stats['memory']

    def visit_tabs(self, popup, known):
        for tab in self.ask(f'list {popup}/')['widgets']:
            place = tab['path'], tab['x']
            if tab['kind'] != 'UIButton' or not tab['path'].endswith('Tab') or place in known:
                continue
            known.add(place)
            self.ask(f"tap {tab['x'] + tab['width'] / 2} {tab['y'] + tab['height'] / 2}")
            self.see(f"{popup} {tab['text']}")
            self.visit_tabs(popup, known) # those on its page

if __name__ == '__main__':
    with tempfile.TemporaryDirectory(dir=month.MEMORY if month.MEMORY.is_dir() else None) as folder:
        look = Look(folder, sys.argv[1] if len(sys.argv) > 1 else '1080x1920')
        runs = [(look.run(), look.memory) for _ in range(2)]
        look.server.terminate()
    (first, _), (later, _) = runs
    print('first run  later')
    for page in sorted(first.keys() | later.keys(), key=lambda page: -max(first.get(page, 0), later.get(page, 0))):
        print(f'{first.get(page, 0):9.1f} {later.get(page, 0):6.1f}  {page}')
    for worst, memory in runs:
        print(f"{len(worst)} pages, {sum(cost > MOST for cost in worst.values())} above {MOST} ms; {memory['(the fight)']} MB in the fight, {max(memory.values())} MB at most")

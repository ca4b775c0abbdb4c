"""Writes content/pictures/ahead.txt: the pictures that a newcomer meets, in this order, with their widths on a screen 1080 wide. The
game draws them ahead in its first run. To be run when pages or pictures have changed; it takes some minutes.

    python3 tools/pictures/ahead.py
"""
import json
import subprocess
import sys
import tempfile
from pathlib import Path

ROOT = Path(__file__).resolve().parents[2]
sys.path += [str(ROOT / 'tools/content'), str(ROOT / 'benchmarks')]
import pages
from month import WAY_IN

SCREENS = '1080 1920', '1080 2400' # a tall phone shows larger scenes
STAGES = range(2, 61, 2)           # of the first day

def shown(screen):
    game = subprocess.Popen([ROOT / 'play', '--drive'], stdin=subprocess.PIPE, stdout=subprocess.PIPE, text=True, cwd=ROOT)

    def ask(line):
        game.stdin.write(line + '\n')
        game.stdin.flush()
        answer = json.loads(game.stdout.readline())
        if not answer['ok'] and not line.startswith('tap'):
            raise SystemExit(f'{line}: {answer}')
        return answer

    def look(seconds):
        ask(f'advance {seconds}')
        ask('picture /dev/null')

    ask(f'size {screen}')
    ask('do shown')
    look(0.1)
    while not any(popup['class'] == 'MainUIPopup' for popup in ask('popups')['popups']):
        for name in WAY_IN:
            ask('tap ' + name)
        look(0.5)
    for _ in range(30):
        look(2)
    ask('do visit')
    for stage in STAGES:
        ask(f'do stage {stage}')
        look(3)
    ask('do quest 149') # all is open
    ask('do visit')
    lines = ask('do shown')['answer'].splitlines()
    game.stdin.close()
    game.wait()
    return lines

class Taps(pages.Look):
    """Pages look a little different to whoever comes by taps: buttons are pressed, and somebody explains."""
    def see(self, page, seconds=0.5):
        super().see(page, seconds)
        self.shown = self.ask('do shown')['answer'].splitlines()

def shown_by_taps(screen):
    with tempfile.TemporaryDirectory() as folder:
        taps = Taps(folder)
        taps.run(screen.replace(' ', 'x'))
        taps.server.terminate()
        taps.server.wait()
    return taps.shown

if __name__ == '__main__':
    lines = dict.fromkeys(line for show in (shown, shown_by_taps) for screen in SCREENS for line in show(screen))
    (ROOT / 'content/pictures/ahead.txt').write_text('\n'.join(lines) + '\n')
    print(len(lines), 'pictures')

"""play.py BUILD: however a game ends that ./play has started, its server hears the last save, ends with it and leaves the player's folder
to the next game. Another program stands in for the game: told to end, it asks the server once more."""
import os
import shutil
import signal
import subprocess
import sys
import tempfile
from pathlib import Path

GAME = f'''#!{sys.executable}
import signal, sys, urllib.request
def end(*_):
    print(urllib.request.urlopen(sys.argv[2] + 'ServerDB/CheckConnect.php').status, flush=True)
    sys.exit()
for number in signal.SIGINT, signal.SIGTERM, signal.SIGHUP:
    signal.signal(number, end)
print('plays', flush=True)
while True:
    signal.pause()
'''

def start(place, *options):
    return subprocess.Popen([place / 'play', *options], stdout=subprocess.PIPE, text=True, start_new_session=True, env=os.environ | {'TMPDIR': place / 'tmp'})

def main(build):
    with tempfile.TemporaryDirectory() as name:
        place = Path(name)
        for folder in 'tools', 'build/play', 'tmp':
            (place / folder).mkdir(parents=True)
        shutil.copy(Path(__file__).parents[1] / 'play', place)
        for tool in 'setup', 'build':                                       # all is there
            (place / 'tools' / tool).symlink_to(shutil.which('true'))
        (place / 'build/play/quorvane_server').symlink_to(Path(build, 'quorvane_server').resolve())
        game = place / 'build/play/quorvane'
        game.write_text(GAME)
        game.chmod(0o755)

        data = ['--data', place / 'player']
        for to, number, options, last in [
            (os.kill, signal.SIGKILL, data, ''),
            (os.killpg, signal.SIGINT, data, '200\n'),                      # as a terminal sends it to all
            (os.killpg, signal.SIGHUP, ['--drive'], '200\n'),
        ]:
            play = start(place, *options)
            try:
                assert play.stdout.readline() == 'plays\n', f'no start before {number.name}'
                to(play.pid, number)
                assert play.communicate(timeout=60)[0] == last, f'no last save after {number.name}'
            except BaseException:
                os.killpg(play.pid, signal.SIGKILL)
                raise
        assert not list((place / 'tmp').iterdir()), 'a driven run leaves its folder'

main(sys.argv[1])

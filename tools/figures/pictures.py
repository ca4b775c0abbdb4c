#!/usr/bin/env python3
"""Renders a strip of eight frames for every clip, and the staged fights, to build/figures/.

    pictures.py             everything
    pictures.py fox_blade   only what has this in its name

Needs chromium. The red time marks the frame of the event "hit".
"""
import functools, glob, http.server, json, os, subprocess, sys, tempfile, threading
from concurrent.futures import ThreadPoolExecutor

root = os.path.abspath(os.path.join(os.path.dirname(os.path.abspath(__file__)), '../..'))
figures, target = root + '/content/figures', root + '/build/figures'

class Quiet(http.server.SimpleHTTPRequestHandler):
    def log_message(self, *_): pass

def shoot(job):
    name, width, height, page = job
    with tempfile.TemporaryDirectory(ignore_cleanup_errors=True) as profile:
        subprocess.run(['chromium', '--headless', *(['--no-sandbox'] if os.getuid() == 0 else []), '--disable-gpu', '--no-first-run',
            '--disable-background-networking', '--hide-scrollbars', f'--user-data-dir={profile}',
            f'--window-size={width},{height}', '--virtual-time-budget=20000',
            f'--screenshot={target}/{name}.png', f'http://127.0.0.1:{port}/tools/figures/{page}'],
            stdout=subprocess.DEVNULL, stderr=subprocess.DEVNULL, timeout=120)
    return name

def jobs():
    for path in sorted(glob.glob(figures + '/**/figure.json', recursive=True)):
        folder = os.path.relpath(os.path.dirname(path), figures)
        figure = json.load(open(path))
        clips = figure.get('clips') or json.load(open(f"{figures}/skeletons/{figure['skeleton']}.json"))['clips']
        size = figure.get('scale', 1) * (1 if figure.get('skeleton') in ('human', 'spirit') else 1.2)
        width, height = round(340 * size), round(340 * size)
        more = f"&centre={round(width * (0.37 if figure.get('skeleton') in ('human', 'spirit') else 0.5))}"
        if folder.startswith('effects'): width, height, more = 320, 360, '&plain=1&centre=160&ground=280&zoom=0.75'
        for clip in clips:
            tall = height + (100 if clip == 'skill_01' else 0)
            yield (f"{folder.replace('/', '_')}_{clip}", width * 8, tall,
                   f'strip.html?figure={folder}&clips={clip}&cell={width}x{tall}{more}')
    for skin in ('reed spear', 'pine pine_axe', 'mist oar', 'guard great_sabre', 'crane crane_blade', 'tiger glaive', 'lotus lotus_blade', 'peak peak_blade',
                 'storm storm_blade', 'phoenix phoenix_blade', 'dragon dragon_glaive', 'night star_blade', 'antler antler_blade', 'scroll scroll_brush',
                 'wing wing_blade', 'wheel wheel_sword', 'tortoise serpent_blade', 'asura vajra_blade', 'aurora aurora_blade', 'legend legend_blade',
                 'plum plum_blade', 'foxfire fox_flame', 'rabbit pestle'):
        garment, weapon = skin.split()
        yield ('hero_wears_' + garment, 2720, 340, f'strip.html?figure=hero&clips=attack_01&cell=340x340&centre=125&wear={garment},weapon/{weapon}')
    for scene in json.load(open(root + '/tools/figures/scenes.json')): yield ('fight_' + scene, 1080, 1920, 'stage.html?scene=' + scene)
    for name in sorted(os.listdir(root + '/content/maps')):
        if os.path.isdir(f'{root}/content/maps/{name}'): yield ('map_' + name, 1080, 1920, f'stage.html?scene=road&map={name}&time=3')

server = http.server.ThreadingHTTPServer(('127.0.0.1', 0), functools.partial(Quiet, directory=root))
port = server.server_port
threading.Thread(target=server.serve_forever, daemon=True).start()
os.makedirs(target, exist_ok=True)
wanted = [job for job in jobs() if all(word in job[0] for word in sys.argv[1:])]
with ThreadPoolExecutor(6) as pool:
    for name in pool.map(shoot, wanted): print(name)

"""Swamp by night: dead trees, reeds, a sunken gate; fireflies and strips of fog."""
import random
from shapes import *

def sunken_gate(x, y, s):
    """Nobody has walked through it for a long time."""
    return place(x, y, s,
        path('M-92,30 L-88,-150 L-68,-150 L-68,30 Z M68,30 L68,-150 L88,-150 L92,30 Z', '#7B5350') +
        path('M-76,30 L-74,-150 L-68,-150 L-68,30 Z M80,30 L80,-150 L88,-150 L92,30 Z', '#5A3F46') +
        path('M-80,-112 L80,-112 L80,-98 L-80,-98 Z', '#7B5350') + path('M-12,-150 L14,-150 L12,-112 L-10,-112 Z', '#6A4A4B') +
        path('M-134,-172 C-90,-156 90,-156 134,-172 L128,-146 C90,-136 -90,-136 -128,-146 Z', '#7B5350') +
        path('M-128,-156 C-90,-144 90,-144 130,-156 L128,-146 C90,-136 -90,-136 -128,-146 Z', '#5A3F46') +
        path('M-140,-180 C-90,-162 90,-162 140,-180 L134,-168 C90,-152 -90,-152 -134,-168 Z', '#53695F') +
        path('M-100,-158 C-100,-140 -96,-128 -92,-122 C-90,-134 -84,-142 -82,-156 Z M40,-156 C42,-134 46,-124 52,-112 C54,-130 60,-140 62,-157 Z', '#53695F'), turn=-7)

def boat(x, y, s):
    return place(x, y, s,
        path('M-104,-20 C-70,-2 60,0 108,-34 C104,-6 84,14 60,18 L-62,18 C-84,12 -98,-2 -104,-20 Z', '#6B5648') +
        path('M-104,-20 C-70,-2 60,0 108,-34 L106,-24 C60,10 -70,8 -102,-12 Z', '#937860') +
        path('M10,18 C50,10 84,-4 106,-24 C102,-4 84,14 60,18 Z', '#503F3B') + line('M-40,-4 L-66,-78', '#7D6650', 7) + line('M-66,-78 C-60,-84 -50,-82 -48,-74', '#7D6650', 5), turn=5)

def mushrooms(x, y, s):
    """They give a little light of their own."""
    cap = lambda px, py, k: place(px, py, k, path('M-4,0 L-3,-20 L4,-20 L5,0 Z', '#C9D8B8') + path('M-20,-16 C-20,-36 20,-36 20,-16 C8,-12 -8,-12 -20,-16 Z', '#8FD9B6') + path('M4,-31 C14,-29 20,-24 20,-16 C14,-13 8,-13 4,-13 C10,-18 10,-26 4,-31 Z', '#5FAE96'))
    return place(x, y, s, circle(0, -18, 54, 'url(#glow)') + cap(-16, 0, 0.8) + cap(4, 2, 1.1) + cap(24, 2, 0.6))

def pad(x, y, s, flip=False):
    return place(x, y, s, path('M-60,2 C-50,-14 -8,-18 6,-16 L2,-2 L30,-13 C52,-10 62,-2 58,6 C40,20 -46,20 -60,2 Z', '#46695A') +
                 path('M-56,0 C-46,-12 -10,-15 3,-13 L0,-3 L28,-11 C46,-9 56,-3 54,2 C34,13 -40,13 -56,0 Z', '#5F8768'), flip)

def draw():
    r = random.Random(31)
    stars = ''.join(circle(r.uniform(0, 1080), r.uniform(0, 420), r.uniform(1.2, 2.8), '#DCEBD8', round(r.uniform(0.25, 0.7), 2)) for i in range(40))
    picture('maps/swamp/sky', 1080, 960,
        [linear('sky', (0, '#26363F'), (0.45, '#3F5A5C'), (0.85, '#6F8C80'), (1, '#6F8C80')),
         radial('halo', (0, '#F2F4CF', 0.75), (0.42, '#DDE8BE', 0.5), (0.46, '#C0D8B4', 0.28), (1, '#9FC0A6', 0))],
        rect(0, 0, 1080, 960, 'url(#sky)') + stars + circle(730, 330, 310, 'url(#halo)') + circle(730, 330, 128, '#EFF1CE') +
        path('M730,202 C806,206 858,264 858,330 C858,402 800,458 730,458 C782,432 810,384 808,328 C806,276 780,228 730,202 Z', '#CFDBB0') +
        path('M650,310 C660,294 690,294 698,310 C690,326 660,326 650,310 Z M706,392 C714,380 740,380 748,392 C738,404 714,404 706,392 Z M690,248 C696,240 712,240 718,248 C712,257 696,257 690,248 Z', '#DDE3B8') +
        cloud(640, 420, 1.7, '#5C7A74', 0.8) + cloud(900, 250, 1.2, '#4F6C69', 0.8) + cloud(200, 220, 1.5, '#3F5A5C', 0.9) + cloud(160, 520, 1.5, '#5F7E76', 0.7))

    width = 1620
    far = ''
    for i, (x, w, h) in enumerate([(130, 520, 130), (560, 620, 170), (1050, 540, 140), (1420, 500, 180)]):
        far += wrapped(width, x, w/2, lambda at: peak(at, w, h, 460, '#58756F', '#506C68', 80+i))
    for i, (x, h) in enumerate([(60, 240), (250, 300), (400, 210), (720, 280), (880, 220), (1180, 310), (1330, 230), (1540, 270)]):
        far += wrapped(width, x, h*0.6, lambda at: bare_tree(at, 410, h, '#4F6B67', '#4F6B67', 90+i, i % 2))
    picture('maps/swamp/far', width, 460, [linear('mist', (0, '#7E9A8A', 0), (0.8, '#7E9A8A', 0.95), (1, '#7E9A8A'))], far + rect(0, 220, width, 240, 'url(#mist)'))

    width = 2160
    gates = ''
    for i, (x, h, flip) in enumerate([(110, 380, 0), (980, 330, 1), (1240, 420, 0), (1980, 360, 1)]):
        gates += wrapped(width, x, h*0.6, lambda at: bare_tree(at, 452, h, '#3F5A55', '#354D4A', 101+i, flip, moss='#54736A'))
    gates += sunken_gate(560, 430, 1.15) + sunken_gate(1640, 440, 0.8)
    gates += rect(0, 440, width, 100, 'url(#water)')
    for x, y, w in [(560, 452, 120), (540, 470, 80), (1640, 458, 90), (130, 458, 60), (1240, 456, 70), (900, 474, 110), (1420, 478, 90), (340, 480, 100), (1960, 470, 80)]:
        gates += streak(x, y, w, '#A9C0A4', 0.5, 0.04)
    for x, s, flip in [(330, 0.7, 0), (760, 0.8, 1), (1130, 0.6, 0), (1440, 0.75, 1), (1850, 0.7, 0)]: gates += reeds(x, 462, s, '#4A6A5C', '#5D5648', flip)
    picture('maps/swamp/gates', width, 540, [linear('water', (0, '#6C8A7E'), (0.5, '#56756C'), (1, '#4A6862'))], gates)

    fog = ''.join(wrapped(1620, x, w, lambda at: place(at, y, 1, f'<g transform="scale({w/100:.2f} {h/100:.2f})">{circle(0, 0, 100, "url(#fog)")}</g>\n'))
                  for x, y, w, h in [(200, 90, 420, 60), (640, 130, 520, 54), (1060, 80, 380, 56), (1420, 130, 460, 60), (900, 60, 300, 40)])
    picture('maps/swamp/fog', 1620, 200, [radial('fog', (0, '#B9CDB6', 0.6), (0.5, '#B9CDB6', 0.32), (1, '#B9CDB6', 0))], fog, soft=True)

    near = below(rolling(width, 486, (12, 3), (8, 7, 1)), 570, '#5F7563')
    for i, (x, h, flip, lean) in enumerate([(230, 540, 0, 6), (1010, 470, 1, 4), (1540, 580, 0, -6), (2050, 420, 1, 8)]):
        near += wrapped(width, x, h*0.7, lambda at: bare_tree(at, 506, h, '#3A4B47', '#2B3B3A', 113+i, flip, moss='#5C7A66', lean=lean))
    near += boat(690, 500, 0.95) + mushrooms(420, 508, 1.0) + mushrooms(1280, 510, 1.2) + mushrooms(1820, 508, 0.9)
    near += ''.join(stone(x, 508, s, '#6F8276', '#556860', '#9DB29E') for x, s in [(520, 1.3), (1150, 1.0), (1700, 1.5)])
    for x, s, flip in [(90, 0.95, 0), (340, 0.8, 1), (860, 1.0, 1), (1180, 0.85, 0), (1400, 0.9, 1), (1900, 1.0, 0)]: near += reeds(x, 510, s, '#4C6650', '#7A5F45', flip)
    for i in range(24): near += tuft(r.uniform(40, width-40), r.uniform(504, 526), r.uniform(0.5, 0.95), '#566F53', '#7C9670')
    picture('maps/swamp/near', width, 570, [radial('glow', (0, '#A6F0CB', 0.5), (1, '#7FDDB8', 0))], near)

    width = 1440
    ground = rect(0, 0, width, 1120, 'url(#moss)')
    ground += below(rolling(width, 46, (8, 4), (5, 9)), 1120, 'url(#mud)')
    for i in range(34): ground += streak(r.uniform(170, width-170), r.uniform(90, 560), r.uniform(60, 150), r.choice(['#738569', '#86977C']), 0.55, 0.045)
    for i in range(30): ground += tuft(r.uniform(50, width-50), r.uniform(44, 62), r.uniform(0.5, 0.8), '#647B5D', '#879C75')
    ground += below(rolling(width, 632, (14, 3, 2), (8, 8)), 1120, '#5D7260') + below(rolling(width, 656, (14, 3, 2), (8, 8)), 1120, 'url(#water)')
    for i in range(30): ground += streak(r.uniform(130, width-130), r.uniform(700, 1090), r.uniform(50, 130), '#7FA398', 0.35, 0.04)
    for i in range(16):
        y = 700 + i*24; ground += pad(r.uniform(90, width-90), y, r.uniform(0.7, 1.0) * (0.3 + y/1300), r.random() < 0.5)
    for x, y, s, flip in [(160, 800, 1.1, 0), (700, 760, 1.0, 1), (1040, 900, 1.4, 0), (1310, 790, 1.1, 1), (420, 1010, 1.6, 0)]: ground += reeds(x, y, s, '#3F6153', '#7A5F45', flip)
    picture('maps/swamp/ground', width, 1120,
        [linear('moss', (0, '#6B8063'), (1, '#566B55')), linear('mud', (0, '#7C8E74'), (1, '#7C8E74')), linear('water', (0, '#42625F'), (0.4, '#314D4E'), (1, '#22383D'))], ground)
    width = 2160

    pool = lambda w, h, seed: patch(w, h, seed, '#86A69C', '#A3C0B2', '#5F735E', -7) + streak(-w*0.1, h*0.1, w*0.16, '#C4DAC8', 0.7, 0.05)
    grass = ('#677B62', '#6E8763', '#7D9670', '#55704F', '#8CA678')
    strip('maps/swamp/patches', 700, 300, [pool(660, 230, 2), pool(520, 180, 5) + pad(-90, 20, 0.6) + pad(70, -14, 0.5, True), lawn(660, 250, 7, *grass), lawn(560, 200, 9, *grass), patch(640, 210, 12, '#6F8168')])
    rock, blade = ('#71836F', '#586A5C', '#9DB195'), ('#5A7453', '#8CA678')
    log = path('M-62,12 L48,-10 C60,-10 62,10 52,12 L-56,32 C-68,32 -70,14 -62,12 Z', '#5F5648') + path('M-64,24 L56,2 C58,8 56,11 52,12 L-56,32 C-62,32 -64,28 -64,24 Z', '#48423C') + line('M-10,4 L-16,-22 L-28,-30', '#5F5648', 8) + line('M-44,14 L20,1', '#8A8270', 3)
    strip('maps/swamp/props', 160, 130, [tuft(0, 30, 1.1, *blade), tuft(-22, 26, 0.9, *blade) + tuft(26, 32, 0.7, *blade), reeds(0, 50, 0.62, '#557050', '#7F6348'), reeds(0, 46, 0.5, '#557050', '#7F6348', True), pebbles(1, *rock), pebbles(3, *rock),
        stone(0, 18, 1.5, *rock), mushrooms(0, 28, 1.0), mushrooms(0, 24, 0.75), log, tuft(0, 24, 0.7, *blade), pebbles(7, *rock)], radial('glow', (0, '#A6F0CB', 0.5), (1, '#7FDDB8', 0)))

    front = ''.join(reeds(x, 236, s, '#2F4C44', '#6A523E', flip) for x, s, flip in [(130, 1.2, 0), (230, 0.95, 1), (820, 1.3, 1), (1350, 1.1, 0), (1450, 1.3, 1), (1980, 1.1, 0)])
    picture('maps/swamp/front', width, 240, [], front)

    picture('maps/swamp/firefly', 48, 48, [radial('light', (0, '#FFFFE0'), (0.16, '#F6FF9C', 0.95), (0.3, '#C9EE6A', 0.4), (1, '#A6DD5C', 0))], circle(24, 24, 24, 'url(#light)'))
    write_map('swamp', '#DCEBDD', '#14231F', [
        dict(picture='sky', y=0, speed=0),
        dict(picture='far', y=330, speed=0.08),
        dict(picture='gates', y=330, speed=0.22),
        dict(picture='fog', y=660, speed=0.3, drift=14),
        dict(picture='near', y=324, speed=0.55),
        dict(picture='firefly', speed=0.55, count=16, band=[460, 880], size=[0.4, 0.8], move=[6, -5], waver=[60, 7], blink=3.3, blend='add'),
        dict(picture='ground', y=830, speed=1),
        dict(picture='patches', pieces=5, cell=[680, 360], share=0.85, size=[0.75, 1.2]),
        dict(picture='props', pieces=12, cell=[240, 200], share=0.5, size=[0.7, 1]),
        dict(picture='fog', y=1330, speed=1.1, drift=24, front=True, pulse=[0.6, 9]),
        dict(picture='front', y=1390, speed=1.2, front=True),
        dict(picture='firefly', speed=1.1, front=True, count=14, band=[760, 1750], size=[0.7, 1.3], move=[10, -8], waver=[70, 6], blink=2.7, blend='add')])

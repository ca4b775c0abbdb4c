"""Burning village: black roofs with glowing edges; flames, rising embers, leaning smoke."""
import random
from shapes import *

def house(x, y, s, wall, roof, roof_light, edge, flip=False, burnt=False):
    """A house seen against the fire. A burnt one has lost half of its roof."""
    windows = 'M-58,-12 L-58,-44 L-32,-44 L-32,-12 Z M-8,0 L-8,-50 L20,-50 L20,0 Z M40,-16 L40,-42 L62,-42 L62,-16 Z'
    out = path('M-84,0 L-84,-66 L84,-66 L84,0 Z', wall) + path(windows, 'url(#inside)')
    out += line('M-45,-44 L-45,-12 M-58,-28 L-32,-28 M51,-42 L51,-16 M40,-29 L62,-29 M6,-50 L6,0', wall, 4)
    if burnt:
        out += path('M-128,-58 C-96,-68 -74,-86 -60,-116 L-14,-116 L-22,-96 L-4,-88 L-18,-72 L6,-58 Z', roof) + line('M20,-62 L44,-112 M50,-62 L62,-96 M80,-62 L76,-84 M8,-96 L70,-86', roof, 7)
        out += line('M-124,-60 C-94,-70 -72,-88 -58,-116 L-15,-116 L-22,-96 L-4,-88 L-18,-72 L4,-60', edge, 4)
    else:
        out += path('M-128,-58 C-96,-68 -74,-86 -60,-116 L60,-116 C74,-86 96,-68 128,-58 C90,-52 -90,-52 -128,-58 Z', roof)
        out += path('M-60,-116 L-10,-116 C-20,-92 -34,-70 -52,-56 C-80,-55 -110,-56 -128,-58 C-96,-68 -74,-86 -60,-116 Z', roof_light)
        out += path('M-72,-124 C-40,-116 40,-116 72,-124 L66,-110 L-66,-110 Z', roof)
        out += line('M-72,-124 C-40,-116 40,-116 72,-124 M62,-108 C76,-84 96,-68 126,-59', edge, 4)
    return place(x, y, s, out, flip)

def tower(x, y, s, wall, edge):
    """The watchtower, with its bell still hanging."""
    return place(x, y, s,
        path('M-46,0 L-28,-230 L-18,-230 L-34,0 Z M46,0 L28,-230 L18,-230 L34,0 Z M-40,-70 L40,-70 L40,-60 L-40,-60 Z M-34,-150 L34,-150 L34,-140 L-34,-140 Z', wall) +
        line('M-38,-66 L32,-144 M38,-66 L-32,-144', wall, 6) +
        path('M-44,-228 L44,-228 L44,-216 L-44,-216 Z M-34,-268 L-27,-268 L-27,-226 L-34,-226 Z M34,-268 L27,-268 L27,-226 L34,-226 Z', wall) +
        path('M-12,-240 C-12,-258 12,-258 12,-240 L15,-232 L-15,-232 Z', '#8A5A34') +
        path('M-70,-262 C-44,-272 -26,-288 -16,-310 L16,-310 C26,-288 44,-272 70,-262 C40,-258 -40,-258 -70,-262 Z', wall) +
        line('M-16,-310 L16,-310 C26,-288 44,-272 68,-263', edge, 4))

def tongue(x, y, s, seed):
    """One flame in three tones."""
    r = random.Random(seed)
    def flame(k, lean): return (f'M{n(-30*k)},4 C{n(-40*k)},{n(-34*k)} {n(-12*k+lean*0.3)},{n(-50*k)} {n(-10*k+lean)},{n(-104*k)} C{n(14*k+lean*0.6)},{n(-74*k)} {n(12*k)},{n(-60*k)} '
                                f'{n(20*k)},{n(-44*k)} C{n(24*k)},{n(-54*k)} {n(24*k)},{n(-60*k)} {n(22*k+lean*0.5)},{n(-72*k)} C{n(44*k)},{n(-46*k)} {n(44*k)},{n(-14*k)} {n(30*k)},4 Z')
    lean = r.uniform(6, 34)
    return place(x, y, s, path(flame(1, lean), '#E2562E') + path(flame(0.7, lean*0.7), '#F78F36') + path(flame(0.4, lean*0.4), '#FFD777'), r.random() < 0.3)

def smoke(x, y, s, fill, opacity):
    """A column that the wind pushes to the right."""
    return place(x, y, s, path('M-20,0 C-40,-50 -16,-80 6,-100 C-16,-130 0,-176 40,-184 C36,-226 76,-254 112,-246 C124,-290 176,-310 214,-290 C250,-320 318,-306 324,-262 '
                               'C352,-232 330,-190 292,-190 C270,-166 226,-166 206,-182 C188,-146 144,-138 120,-150 C112,-112 82,-96 58,-104 C50,-66 40,-30 20,0 Z', fill, opacity))

def wheel(x, y, s):
    spokes = ' '.join(f'M0,0 L{n(40*math.cos(a))},{n(40*math.sin(a))}' for a in (i*math.pi/4 + 0.3 for i in range(8)))
    return place(x, y, s, f'<circle cx="0" cy="0" r="42" fill="none" stroke="#4A2B28" stroke-width="11"/>\n' + line(spokes, '#4A2B28', 6) + circle(0, 0, 10, '#5E3930') + line('M-36,-22 C-26,-36 -8,-44 10,-41', '#E58E4E', 3))

def rubble(x, y, s, flip=False):
    return place(x, y, s,
        path('M-60,8 L-44,-18 L-16,-12 L-4,-34 L22,-26 L30,-8 L56,-12 L64,8 Z', '#57383A') + path('M-4,-34 L22,-26 L30,-8 L56,-12 L64,8 L10,8 Z', '#43292F') +
        line('M-70,4 L30,-46 M-20,6 L60,-30', '#3B2327', 10) + line('M-66,-1 L28,-48', '#F08B45', 3), flip)

def draw():
    r = random.Random(41)
    picture('maps/burning_village/sky', 1080, 960,
        [linear('sky', (0, '#4B2836'), (0.3, '#6E3640'), (0.62, '#B95E4A'), (0.86, '#E8935E'), (1, '#E8935E')),
         radial('sun', (0, '#FFDDA0', 0.95), (0.3, '#FFC985', 0.85), (0.35, '#FBAE6E', 0.4), (1, '#F59A60', 0))],
        rect(0, 0, 1080, 960, 'url(#sky)') + circle(560, 500, 330, 'url(#sun)') +
        cloud(220, 210, 1.8, '#5A2E3A', 0.75) + cloud(860, 130, 1.4, '#5A2E3A', 0.75) + cloud(840, 360, 1.5, '#8A4542', 0.6) + cloud(160, 420, 1.2, '#A4544A', 0.55))

    width = 1620
    smokes = ''.join(wrapped(width, x, 400*s, lambda at: smoke(at, y, s, fill, o)) for x, y, s, fill, o in
                     [(120, 540, 1.3, '#4A2630', 0.5), (600, 560, 1.7, '#54303A', 0.42), (1090, 530, 1.15, '#4A2630', 0.5), (1380, 560, 1.45, '#54303A', 0.4)])
    picture('maps/burning_village/smoke', width, 560, [], smokes)

    hills = ''
    for i, (x, w, h) in enumerate([(200, 700, 190), (700, 560, 240), (1180, 760, 200), (1500, 460, 150)]):
        hills += wrapped(width, x, w/2, lambda at: peak(at, w, h, 380, 'url(#hill)', 'url(#hill_shade)', 120+i))
    for x, y, s, flip in [(70, 300, 0.42, 0), (180, 310, 0.5, 1), (300, 304, 0.4, 0), (860, 300, 0.46, 1), (980, 308, 0.55, 0), (1110, 302, 0.42, 1), (1390, 306, 0.5, 0)]:
        hills += house(x, y, s, '#6E3A3F', '#5C3039', '#6A373D', '#FFB066', flip)
    picture('maps/burning_village/hills', width, 380,
        [linear('hill', (0, '#8C4744'), (1, '#D8845A')), linear('hill_shade', (0, '#7A3D40'), (1, '#CF7C56')), linear('inside', (0, '#FFB35E'), (1, '#FFD68A')),
         linear('mist', (0, '#EE9C66', 0), (0.85, '#EE9C66', 0.9), (1, '#EE9C66'))],
        hills + rect(0, 200, width, 180, 'url(#mist)'))

    width = 2160
    spots = [(170, 1.2, 0, 0), (470, 0.95, 1, 1), (900, 1.25, 1, 0), (1190, 0.95, 0, 0), (1560, 1.2, 0, 1), (1990, 1.0, 1, 0)]
    near = below(rolling(width, 390, (12, 3), (8, 7, 1)), 480, '#7A4B42')
    near += tower(690, 414, 1.05, '#351E27', '#FF9D55') + tower(1780, 414, 0.9, '#351E27', '#FF9D55')
    for x, s, flip, burnt in spots: near += wrapped(width, x, 130*s, lambda at: house(at, 412, s, '#45272C', '#2C1922', '#3B222B', '#FF9D55', flip, burnt))
    near += rubble(330, 418, 0.8) + rubble(1050, 420, 0.9, True) + rubble(1400, 418, 1.0) + wheel(600, 392, 0.8) + wheel(1330, 394, 0.7)
    for x in (760, 1660): # what is left of a fence
        near += line(f'M{x},418 L{x+4},362 M{x+44},418 L{x+40},374 M{x+88},418 L{x+96},358', '#3B222A', 11) + line(f'M{x-14},384 L{x+108},378', '#4C2C30', 8)
    for i in range(16): near += tuft(r.uniform(40, width-40), r.uniform(414, 434), r.uniform(0.5, 0.85), '#5A3734', '#8E5A45')
    picture('maps/burning_village/near', width, 480, [linear('inside', (0, '#FF9A48'), (1, '#FFD27A'))], near)

    # Two drawings of the same fire take turns. Each flame stands on a roof, in a window or in the rubble.
    fires = []
    for x, s, flip, burnt in spots:
        for dx, dy, k in ([(-40, -104, 0.8), (36, -62, 1.0), (76, -50, 0.7)] if burnt else [(-34, -114, 0.7), (10, -116, 0.95), (50, -112, 0.6)]): fires.append((x + dx*s*(-1 if flip else 1), 412 + dy*s, k*s))
    fires += [(340, 404, 0.5), (1058, 404, 0.5), (1408, 402, 0.6), (690, 90, 0.5), (712, 92, 0.35), (1780, 134, 0.45)]
    for name, seed in [('fire_1', 500), ('fire_2', 700)]:
        flames = ''.join(wrapped(width, x, 60*s, lambda at: tongue(at, y, s * random.Random(seed+i).uniform(0.85, 1.2), seed+i)) for i, (x, y, s) in enumerate(fires))
        picture('maps/burning_village/' + name, width, 420, [], flames)

    width = 1440
    ground = rect(0, 0, width, 1120, 'url(#ground)')
    ground += below(rolling(width, 46, (8, 4), (5, 9)), 1120, 'url(#road)')
    for i in range(34): ground += streak(r.uniform(170, width-170), r.uniform(90, 560), r.uniform(60, 150), r.choice(['#9E785E', '#B38B70']), 0.55, 0.045)
    ground += below(rolling(width, 640, (14, 3, 2), (8, 8)), 1120, 'url(#burnt)')
    for i in range(6): # cracks that still glow
        x, y = 120 + i*232 + r.uniform(-50, 50), r.uniform(740, 1060); s = 0.6 + y/1300
        crack = 'M-90,6 L-52,-8 L-30,4 L4,-6 L34,8 L58,-4 L96,2 M-30,4 L-18,24 L8,30 M34,8 L48,26'
        flip = r.random() < 0.5
        ground += wrapped(width, x, 110*s, lambda at: place(at, y, s, line(crack, '#8E3A2A', 12) + line(crack, '#FF9A4C', 4), flip))
    for x, y, s, flip in [(260, 800, 1.2, 0), (860, 760, 1.0, 1), (1290, 860, 1.3, 0), (560, 980, 1.6, 1), (1120, 1020, 1.5, 0)]: ground += rubble(x, y, s, flip)
    for i in range(20):
        y = r.uniform(660, 1080); ground += tuft(r.uniform(50, width-50), y, 0.6 + y/1500, '#3E262A', '#6E443C')
    picture('maps/burning_village/ground', width, 1120,
        [linear('ground', (0, '#8A5F4E'), (1, '#6A463F')), linear('road', (0, '#A98268'), (1, '#A98268')), linear('burnt', (0, '#6D4840'), (0.5, '#4C3032'), (1, '#38222A'))], ground)
    width = 2160

    crack = 'M-150,10 L-88,-14 L-50,6 L6,-10 L58,14 L98,-6 L160,4 M-50,6 L-30,40 L14,50 M58,14 L80,44'
    embers = lambda seed, w, h: ''.join(circle(q.uniform(-w, w), q.uniform(-h, h), q.uniform(2, 4.5), q.choice(['#F2A35C', '#FFCF7A', '#6E5047'])) for q in [random.Random(seed)] for i in range(12))
    strip('maps/burning_village/patches', 700, 300, [patch(660, 250, 2, '#8A6453', '#755246', '#9A735D', 5) + embers(1, 200, 70), patch(540, 200, 5, '#8A6453', '#755246', '#9A735D', 5) + line(crack, '#7A3427', 13) + line(crack, '#FF9A4C', 4.5),
        patch(660, 220, 7, '#B8917A', '#C4A08A'), patch(580, 200, 9, '#B8917A', '#C4A08A') + embers(4, 180, 60), patch(640, 210, 12, '#9A745E')])
    rock, blade = ('#94705F', '#735249', '#D9A885'), ('#6B4640', '#9A6A50')
    jar = path('M-30,22 C-48,2 -38,-20 -20,-24 L-24,-34 L4,-36 L10,-22 L0,-8 L14,2 L6,24 Z', '#5E7FA8') + path('M-2,-22 L10,-22 L0,-8 L14,2 L6,24 L-12,24 C-2,8 -6,-8 -2,-22 Z', '#46628A') + path('M26,24 L34,8 L48,14 L46,26 Z', '#5E7FA8') + line('M-32,0 C-32,-8 -28,-14 -22,-17', '#B4CCE6', 4)
    fire = circle(0, 6, 56, 'url(#glow)') + line('M-34,26 L22,10 M34,26 L-20,12', '#43292F', 11) + tongue(0, 16, 0.55, 3)
    strip('maps/burning_village/props', 160, 130, [tuft(0, 30, 1.0, *blade), tuft(-22, 26, 0.8, *blade) + tuft(26, 32, 0.65, *blade), rubble(0, 28, 0.8), rubble(0, 24, 0.6, True), pebbles(1, *rock), pebbles(3, *rock),
        stone(0, 18, 1.4, *rock), embers(7, 50, 30), jar, fire, '<g transform="scale(1 0.55)">' + wheel(0, 8, 1.0) + '</g>\n', pebbles(7, *rock)], radial('glow', (0, '#FFB45A', 0.6), (1, '#FF8A3A', 0)))

    front = rubble(260, 200, 1.8) + wheel(860, 150, 1.6) + rubble(1450, 204, 2.0, True) + ''.join(tuft(x, 206, 2.4, '#33202A', '#5C383A') for x in (560, 1080, 1820, 2050))
    picture('maps/burning_village/front', width, 220, [], front)

    picture('maps/burning_village/ember', 24, 24, [radial('light', (0, '#FFF3B8'), (0.3, '#FFB04C'), (0.5, '#FF7A30', 0.5), (1, '#FF6A2A', 0))], circle(12, 12, 12, 'url(#light)'))
    write_map('burning_village', '#FFE6D2', '#3A1A18', [
        dict(picture='sky', y=0, speed=0),
        dict(picture='smoke', y=150, speed=0.06, drift=-9),
        dict(picture='hills', y=480, speed=0.2),
        dict(picture='fire_1', y=412, speed=0.55, pulse=[0, 0.46]),
        dict(picture='fire_2', y=412, speed=0.55, pulse=[0, 0.46, 0.5]),
        dict(picture='near', y=412, speed=0.55),
        dict(picture='ground', y=830, speed=1),
        dict(picture='patches', pieces=5, cell=[680, 360], share=0.85, size=[0.75, 1.2]),
        dict(picture='props', pieces=12, cell=[250, 200], share=0.5, size=[0.7, 1]),
        dict(picture='ember', speed=0.8, count=40, band=[200, 1300], size=[0.3, 0.8], move=[46, -110], waver=[36, 2.7], blink=1.9),
        dict(picture='front', y=1390, speed=1.2, front=True),
        dict(picture='ember', speed=1.2, front=True, count=16, band=[500, 1800], size=[0.8, 1.4], move=[50, -110], waver=[44, 2.3], blink=1.5)])

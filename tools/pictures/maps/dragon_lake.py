"""Dragon lake: the hills behind it are somebody asleep. One fights in water up to the ankles, and something long lies under it."""
import random
from shapes import *

STONE, STONE_SHADE, STONE_LIGHT = '#8C9A9E', '#6A7A84', '#C2CDCB'

def ridge(width, y, bumps, fill, shade, spikes):
    """The sleeper's back: humps with trees for a mane."""
    edge = rolling(width, y, *bumps, step=60)
    out = ''
    for x, b in edge[:-1]:
        out += path(f'M{x-30},{n(b+16)} C{x-10},{n(b-14)} {x+4},{n(b-40)} {x+30},{n(b-54)} C{x+24},{n(b-30)} {x+30},{n(b)} {x+40},{n(b+16)} Z', spikes)
    return out + below(edge, y + 330, fill) + path(' '.join(f'M{x+4},{n(b+34)} C{x+20},{n(b+26)} {x+44},{n(b+30)} {x+52},{n(b+52)} C{x+36},{n(b+44)} {x+18},{n(b+42)} {x+4},{n(b+34)} Z' for x, b in edge[:-1]), shade)

def sleeper(x, y, s):
    """His head lies on the shore; water runs out of his nostrils."""
    return place(x, y, s,
        path('M330,10 C322,-70 286,-150 210,-186 C180,-200 150,-196 120,-180 C70,-160 20,-132 -40,-124 C-100,-118 -170,-108 -206,-76 C-226,-56 -226,-20 -210,10 Z', '#7FA3A2') +
        path('M210,-186 C286,-150 322,-70 330,10 L230,10 C250,-70 250,-140 210,-186 Z', '#5F8589') +
        path('M150,-186 C170,-240 220,-284 300,-300 C270,-264 250,-230 242,-168 Z M96,-170 C104,-212 136,-250 190,-276 C176,-240 168,-214 172,-186 Z', '#B7C3B4') + path('M200,-186 C214,-230 250,-270 300,-300 C270,-264 250,-230 242,-168 Z', '#8FA19C') +
        path('M-216,-22 C-150,-14 -60,-20 40,-46 C60,-52 74,-50 80,-42 C40,-14 -80,10 -212,4 Z', '#5F8589') + line('M-214,-24 C-150,-14 -60,-20 40,-46 C60,-52 74,-50 84,-40', '#4A6C74', 7) +
        line('M44,-104 C66,-92 100,-92 122,-108', '#3F5F68', 9) + line('M30,-128 C56,-148 100,-150 134,-128', '#A9C7BF', 11) + path('M-196,-76 C-190,-92 -168,-96 -158,-84 C-166,-72 -186,-68 -196,-76 Z', '#3F5F68') +
        path('M-190,-74 C-196,-40 -198,-20 -200,14 L-170,14 C-172,-20 -172,-50 -166,-74 Z', 'url(#fall)') + line('M-60,-118 C-20,-112 20,-118 52,-132 M-120,-108 C-100,-102 -80,-102 -60,-106', '#A9C7BF', 6) +
        ''.join(path(f'M{a},{b} C{a+8},{b-20} {a+26},{b-34} {a+46},{b-36} C{a+36},{b-20} {a+34},{b-6} {a+36},{b+6} Z', '#B7C3B4') for a, b in ((222, -60), (240, -20), (206, -100)))) + \
        pine(x + 20*s, y - 128*s, 0.34*s, '#5C8A72', '#46705F', '#A4C9A0', '#6B5A50') + pine(x + 90*s, y - 166*s, 0.42*s, '#5C8A72', '#46705F', '#A4C9A0', '#6B5A50', True) + pine(x + 262*s, y - 130*s, 0.4*s, '#5C8A72', '#46705F', '#A4C9A0', '#6B5A50')

def spout(x, y, s, flip=False):
    """A stone post with a dragon's head, from which it always runs."""
    return place(x, y, s,
        path('M-26,6 L-20,-150 L24,-150 L30,6 Z', STONE) + path('M6,6 L8,-150 L24,-150 L30,6 Z', STONE_SHADE) + path('M-34,-150 L36,-150 L30,-168 L-28,-168 Z', STONE_LIGHT) +
        path('M-30,-166 C-34,-206 -10,-232 24,-230 C50,-228 78,-214 92,-194 L86,-178 L54,-176 C60,-168 70,-164 78,-162 C60,-150 30,-154 10,-164 Z', STONE) + path('M-30,-166 C-20,-180 10,-176 10,-164 Z M54,-176 L86,-178 L92,-194 C70,-190 50,-190 36,-180 Z', STONE_SHADE) +
        path('M-6,-224 C-20,-250 -44,-258 -62,-252 C-46,-242 -40,-226 -30,-204 Z', STONE_LIGHT) + circle(34, -206, 6, '#4F5F69') + line('M20,-220 C32,-226 46,-222 52,-214', STONE_LIGHT, 5) +
        path('M74,-176 C96,-166 104,-120 104,4 L82,4 C86,-110 84,-150 66,-164 Z', 'url(#fall)') + streak(94, 6, 44, '#EAF8F4', 0.9, 0.12), flip)

def jetty(x, y, s):
    """At its end hangs a bell, to wake nobody."""
    posts = ''.join(path(f'M{a-8},26 L{a-7},-44 L{a+7},-44 L{a+8},26 Z', '#6B5A54') for a in range(-190, 200, 76))
    return place(x, y, s, posts + path('M-214,-56 L214,-56 L210,-38 L-210,-38 Z', '#A68F7C') + path('M-212,-44 L212,-44 L210,-38 L-210,-38 Z', '#7F6A60') + line(' '.join(f'M{a},-56 L{a},-40' for a in range(-190, 210, 26)), '#8E7869', 3) +
        line('M150,-56 L150,-220 M190,-56 L190,-220', '#7F6A60', 10) + roof(150, -214, 40, '#8A5A58', '#6B444C', '#C58E80').replace('<path', '<path transform="translate(170 0)"') + path('M156,-196 C156,-216 184,-216 184,-196 L190,-160 L150,-160 Z', '#B99A5E') + path('M172,-210 C182,-208 184,-202 184,-196 L190,-160 L172,-160 Z', '#92774A') +
        line('M-214,-58 L-214,-100 M-130,-58 L-130,-100 M-46,-58 L-46,-100 M38,-58 L38,-100 M-214,-96 C-190,-84 -154,-84 -130,-96 C-106,-84 -70,-84 -46,-96 C-22,-84 14,-84 38,-96', '#7F6A60', 6))

def boat(x, y, s, flip=False):
    """Paper boats that people set out, with a light and a wish."""
    return place(x, y, s, circle(0, -30, 84, 'url(#lamp)') + path('M-52,-14 L52,-14 L34,10 L-34,10 Z', '#F0E4D2') + path('M10,-14 L52,-14 L34,10 L6,10 Z', '#C9B8AE') + path('M-24,-14 L0,-52 L24,-14 Z', '#FFF6E0') + path('M2,-14 L0,-52 L24,-14 Z', '#F3C99A') + streak(0, 14, 60, '#F6FFFA', 0.6, 0.08), flip)

def ripples(seed, count, colour, opacity):
    """Light on the water: arcs that join at the sides and end before the upper and the lower edge."""
    r = random.Random(seed); out = ''
    for i in range(count):
        x, y, w = r.uniform(130, 1310), r.uniform(14, 480), r.uniform(40, 120)
        out += path(f'M{n(x-w)},{n(y)} C{n(x-w*0.5)},{n(y-w*0.1)} {n(x+w*0.5)},{n(y-w*0.1)} {n(x+w)},{n(y+1)} C{n(x+w*0.5)},{n(y-w*0.04)} {n(x-w*0.5)},{n(y-w*0.04)} {n(x-w)},{n(y)} Z', colour, opacity)
    return out

def draw():
    r = random.Random(97)
    picture('maps/dragon_lake/sky', 1080, 960,
        [linear('sky', (0, '#7E9DB4'), (0.4, '#B9C6C6'), (0.72, '#F3D9C4'), (1, '#F3D9C4')), radial('sun', (0, '#FFFBEA'), (0.3, '#FFF3D6', 0.95), (0.34, '#FCE3C4', 0.5), (1, '#FCE3C4', 0))],
        rect(0, 0, 1080, 960, 'url(#sky)') + circle(250, 420, 300, 'url(#sun)') + cloud(780, 190, 1.8, '#DCE0DC', 0.75) + cloud(240, 130, 1.3, '#C4CFD2', 0.7) + cloud(560, 330, 1.3, '#F8E8D8', 0.8) + cloud(960, 420, 1.2, '#FBEBDC', 0.8))

    width = 2160
    far = ''
    for i, (x, w, h) in enumerate([(140, 300, 250), (430, 240, 170), (1080, 330, 230), (1400, 260, 300), (1900, 320, 220)]): far += wrapped(width, x, w/2, lambda at: peak(at, w, h, 420, '#A9BDBE', '#9CB1B5', 90+i))
    far += ridge(width, 210, ((44, 3), (16, 7, 1)), '#8FAFAE', '#A4C1BC', '#7FA09F')
    picture('maps/dragon_lake/hills', width, 460, [linear('mist', (0, '#E6DCCB', 0), (0.8, '#E6DCCB', 0.9), (1, '#E6DCCB'))], far + rect(0, 170, width, 290, 'url(#mist)'))

    # His head, and the open water that it lies in.
    lake = sleeper(620, 300, 0.92) + wrapped(width, 1720, 240, lambda at: place(at, 312, 1, path('M-230,0 C-200,-60 -120,-110 -30,-112 C60,-114 170,-70 220,0 Z', '#7FA3A2') + path('M40,-108 C110,-94 180,-50 220,0 L90,0 C110,-40 90,-80 40,-108 Z', '#5F8589') + ''.join(path(f'M{a},{b} C{a+6},{b-24} {a+24},{b-40} {a+48},{b-46} C{a+38},{b-26} {a+38},{b-8} {a+42},{b+8} Z', '#B7C3B4') for a, b in ((-160, -66), (-104, -94), (-40, -110), (26, -108), (90, -88), (148, -54)))))
    lake += rect(0, 298, width, 200, 'url(#water)')
    lake += path('M424,298 C430,330 520,352 640,350 C790,352 900,336 926,298 Z M1490,310 C1540,344 1880,344 1940,310 Z', '#7FA3A2', 0.4)
    for i in range(44): lake += streak(r.uniform(130, width-130), r.uniform(306, 420), r.uniform(40, 130), '#E9F3EC', round(r.uniform(0.3, 0.7), 2), 0.035)
    lake += streak(430, 306, 120, '#FFFFFF', 0.8, 0.06) + gate(1230, 326, 0.62, '#B56A5E', '#8A4C50', '#F0CDB4')
    picture('maps/dragon_lake/lake', width, 500, [linear('water', (0, '#D6DBD8'), (0.5, '#AFC4CC'), (1, '#9DB5C1')), linear('fall', (0, '#F4FCF8', 0.95), (1, '#E2F3EE', 0.85))], lake)

    near = rect(0, 230, width, 110, 'url(#shore)')
    near += spout(1080, 290, 0.95) + jetty(1560, 292, 1.0) + boat(620, 286, 0.75) + boat(900, 289, 0.55, True) + boat(1930, 288, 0.9, True) + boat(120, 288, 0.7)
    for x, s in ((1060, 1.5), (1144, 1.0), (1290, 1.3), (2010, 1.8), (2070, 1.2), (260, 1.4)): near += stone(x, 296, s, STONE, STONE_SHADE, STONE_LIGHT) + streak(x, 302 + s*2, 46*s, '#E4F2EC', 0.7, 0.07)
    for x, s, flip in ((1240, 0.8, 0), (1310, 0.65, 1), (200, 0.9, 0), (300, 0.75, 1), (2060, 0.9, 1)): near += reeds(x, 298, s, '#6F8F78', '#8A6B54', flip)
    picture('maps/dragon_lake/near', width, 340, [linear('shore', (0, '#9DB5C1', 0), (0.4, '#9DB5C1'), (1, '#A0B8C4')), linear('fall', (0, '#F4FCF8', 0.95), (1, '#E2F3EE', 0.8)), radial('lamp', (0, '#FFDFA8', 0.7), (1, '#FFC98A', 0))], near)

    width = 1440
    ground = rect(0, 0, width, 1120, '#A0B8C4') + rect(0, 0, width, 70, 'url(#shelf)')
    for i in range(26): ground += streak(r.uniform(180, width-180), r.uniform(90, 560), r.uniform(90, 170), r.choice(['#97B0BD', '#AAC1CB']), 0.6, 0.05)
    ground += below(rolling(width, 640, (14, 3, 2), (8, 8)), 1120, '#CBDCE1') + below(rolling(width, 652, (14, 3, 2), (8, 8)), 1120, 'url(#deep)')
    # What lies under it.
    coil = lambda k: smooth([(x, 860 + 76*math.sin(2*math.pi*x/720 + 0.6) + k) for x in range(-120, width + 121, 60)])
    ground += line(coil(0), '#35606E', 112) + line(coil(-26), '#42717C', 30) + ''.join(path(f'M{x-22},{n(y-44)} L{x+16},{n(y-86)} L{x+24},{n(y-40)} Z', '#35606E') for x, y in ((x, 860 + 76*math.sin(2*math.pi*x/720 + 0.6)) for x in range(0, width + 1, 80)))
    ground += line(' '.join(f'M{x-16},{n(y+4)} q16,18 32,0' for x, y in ((x, 850 + 76*math.sin(2*math.pi*x/720 + 0.6)) for x in range(20, width, 40))), '#4E808A', 4)
    ground += rect(0, 700, width, 420, 'url(#over)')
    for i in range(26): ground += streak(r.uniform(130, width-130), r.uniform(690, 1090), r.uniform(50, 130), '#A9D0CC', 0.35, 0.04)
    picture('maps/dragon_lake/ground', width, 1120, [linear('shelf', (0, '#A0B8C4'), (1, '#A0B8C4')), linear('deep', (0, '#6F9EA2'), (0.35, '#47788A'), (1, '#274A60')), linear('over', (0, '#3F7080', 0.2), (1, '#223F54', 0.85))], ground)
    for i in (1, 2): picture(f'maps/dragon_lake/ripple_{i}', width, 500, [], ripples(i, 44, '#E8F2F4', 0.5))

    # What lies on the field: sand banks, stepping stones, koi, deeper water, lily pads.
    width = 2160
    ring = lambda x, y, w: f'<ellipse cx="{n(x)}" cy="{n(y)}" rx="{n(w)}" ry="{n(w*0.3)}" fill="none" stroke="#DCE9ED" stroke-width="4" stroke-opacity="0.7"/>\n'
    step = lambda x, y, s: ring(x, y+8, 74*s) + place(x, y, s, path('M-58,4 C-54,-20 -20,-28 6,-27 C38,-26 60,-14 58,6 C40,24 -40,24 -58,4 Z', STONE_SHADE) + path('M-58,0 C-54,-24 -20,-32 6,-31 C38,-30 60,-18 58,0 C40,14 -40,14 -58,0 Z', '#A4B2B0') + line('M-36,-14 C-20,-22 4,-24 22,-21', '#D3DDD6', 4))
    steps = step(-190, 40, 1.0) + step(-66, -14, 0.9) + step(62, 26, 1.05) + step(196, -30, 0.85)
    def koi(x, y, s, turn, fill, spot):
        return place(x, y, s, path('M-50,0 C-30,-20 20,-22 46,-4 C52,0 52,4 46,6 C20,22 -30,18 -50,0 Z M-44,0 C-60,-6 -72,-20 -84,-20 C-78,-6 -78,6 -84,20 C-70,18 -58,8 -44,2 Z M4,-14 C0,-28 -12,-32 -20,-32 C-18,-24 -14,-18 -10,-12 Z M2,14 C-2,26 -12,32 -22,32 C-18,24 -16,18 -12,12 Z', fill) + path('M-30,-8 C-16,-16 0,-14 6,-4 C-4,6 -22,6 -30,-8 Z M20,-10 C30,-12 38,-8 42,-2 C34,4 24,0 20,-10 Z', spot), turn=turn)
    fish = patch(560, 190, 3, '#92ABB9') + koi(-100, -14, 1.0, -12, '#CDDCD4', '#C98A74') + koi(60, 30, 0.8, 18, '#D6B490', '#E9DCC8') + koi(150, -30, 0.65, -30, '#CDDCD4', '#6E8B92')
    sand = patch(600, 190, 7, '#CDC9AE', '#D9D6BC', '#C6D7DC', 9)
    pads = lambda spots: ''.join(ring(x, y+4, 66*s) + place(x, y, s, path('M-60,2 C-50,-16 -8,-20 6,-18 L2,-2 L30,-15 C52,-12 62,-2 58,6 C40,22 -46,22 -60,2 Z', '#6F9C7C') + path('M-56,-2 C-46,-14 -10,-17 3,-15 L0,-5 L28,-13 C46,-11 56,-5 54,0 C34,11 -40,11 -56,-2 Z', '#88B38C'), flip) for x, y, s, flip in spots)
    bloom = lambda x, y, s: place(x, y, s, path('M0,8 C-24,10 -40,-2 -44,-16 C-28,-16 -18,-10 -12,-4 C-18,-20 -14,-32 -10,-38 C-4,-32 -2,-28 0,-22 C2,-28 4,-32 10,-38 C14,-32 18,-20 12,-4 C18,-10 28,-16 44,-16 C40,-2 24,10 0,8 Z', '#F7EEE0') + path('M0,8 C-12,0 -12,-14 0,-26 C12,-14 12,0 0,8 Z', '#F2CFA8'))
    strip('maps/dragon_lake/patches', 660, 250, [steps, fish, sand + reeds(150, 40, 0.5, '#7F9C80', '#8A6B54') + pebbles(4, STONE, STONE_SHADE, STONE_LIGHT), pads([(-160, 10, 1.1, 0), (-20, -40, 0.8, 1), (40, 40, 1.2, 1), (190, -10, 0.9, 0)]) + bloom(54, 26, 0.9), patch(620, 200, 11, '#92ABB9', '#8AA4B3')])
    scale = path('M-30,14 C-34,-14 -10,-30 10,-28 C34,-24 40,0 28,18 C10,28 -16,28 -30,14 Z', '#5F9698') + path('M-20,10 C-22,-10 -6,-20 8,-20 C22,-16 28,0 20,12 C8,18 -10,18 -20,10 Z', '#8CC4BC') + line('M-12,0 C-8,-10 2,-14 12,-12', '#DDF6EA', 4)
    shell = path('M-28,16 C-34,-8 -14,-28 4,-28 C26,-26 36,-6 28,16 C12,26 -12,26 -28,16 Z', '#E3D3C0') + line('M0,20 L2,-26 M-14,20 L-14,-20 M14,20 L20,-18', '#B59F92', 4)
    strip('maps/dragon_lake/props', 160, 120, [pads([(0, 0, 0.8, 0)]), ring(0, 12, 50) + stone(0, 10, 1.3, STONE, STONE_SHADE, STONE_LIGHT), reeds(0, 50, 0.6, '#7F9C80', '#8A6B54'), ring(0, 14, 44) + place(0, 6, 0.8, bloom(0, 0, 1)), scale, shell, pads([(-22, -8, 0.55, 1), (30, 14, 0.6, 0)]), koi(10, 0, 0.6, -10, '#CDDCD4', '#C98A74'), ring(0, 0, 56) + ring(0, 0, 30), reeds(0, 46, 0.48, '#7F9C80', '#8A6B54', True), koi(6, 0, 0.55, 20, '#D6B490', '#E9DCC8')])

    front = ''.join(reeds(x, 236, s, '#3E6A68', '#7C5F50', flip) for x, s, flip in [(150, 1.2, 0), (250, 0.95, 1), (900, 1.25, 1), (1480, 1.1, 0), (1570, 1.3, 1), (2040, 1.0, 0)]) + boat(560, 214, 1.1) + boat(1240, 218, 0.9, True)
    picture('maps/dragon_lake/front', width, 240, [radial('lamp', (0, '#FFDFA8', 0.7), (1, '#FFC98A', 0))], front)

    picture('maps/dragon_lake/ring', 120, 44, [], '<ellipse cx="60" cy="22" rx="56" ry="18" fill="none" stroke="#EAF8F2" stroke-width="3"/>\n<ellipse cx="60" cy="22" rx="28" ry="9" fill="none" stroke="#EAF8F2" stroke-width="3"/>\n')
    fog = ''.join(wrapped(1620, x, w, lambda at: place(at, y, 1, f'<g transform="scale({w/100:.2f} {h/100:.2f})">{circle(0, 0, 100, "url(#fog)")}</g>\n')) for x, y, w, h in [(240, 80, 420, 54), (760, 110, 520, 50), (1240, 74, 440, 56)])
    picture('maps/dragon_lake/fog', 1620, 170, [radial('fog', (0, '#FBF1E2', 0.75), (0.5, '#FBF1E2', 0.4), (1, '#FBF1E2', 0))], fog, soft=True)
    write_map('dragon_lake', '#FFF8F0', '#24444E', [
        dict(picture='sky', y=0, speed=0),
        dict(picture='hills', y=290, speed=0.07),
        dict(picture='lake', y=404, speed=0.22),
        dict(picture='fog', y=610, speed=0.3, drift=11),
        dict(picture='near', y=546, speed=0.55),
        dict(picture='ground', y=830, speed=1),
        dict(picture='ripple_1', y=900, speed=1, drift=9, pulse=[0.1, 4]),
        dict(picture='ripple_2', y=900, speed=1, drift=-7, pulse=[0.1, 4, 0.5]),
        dict(picture='patches', pieces=5, cell=[720, 400], share=0.8, size=[0.8, 1.1]),
        dict(picture='props', pieces=11, cell=[260, 210], share=0.5, size=[0.75, 1.05]),
        dict(picture='ring', speed=1, count=12, band=[920, 1380], size=[0.5, 1.1], move=[0, 0], blink=2.2),
        dict(picture='front', y=1400, speed=1.2, front=True),
        dict(picture='fog', y=1350, speed=1.1, drift=20, front=True, pulse=[0.4, 9])])

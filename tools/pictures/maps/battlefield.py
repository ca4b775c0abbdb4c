"""Old battlefield: two armies' cloth still hangs there, but the silver grass has won; crows, and seeds in the wind."""
import random
from shapes import *

WOOD, WOOD_SHADE, WOOD_LIGHT = '#8A7668', '#665A58', '#B7A48E'
IRON, IRON_SHADE, IRON_LIGHT = '#8D9196', '#696F7A', '#C0C2C0'
RED, RED_SHADE, GREEN, GREEN_SHADE = '#A85F52', '#84494A', '#5F8478', '#48685F'

def plume(x, y, s, stalk, head, light, flip=False):
    """Silver grass, leaning with the wind."""
    out = line('M-8,4 C-10,-50 -2,-110 26,-160 M6,4 C10,-40 24,-80 56,-122 M-16,4 C-24,-36 -26,-70 -14,-112', stalk, 4) + path('M-20,4 C-30,-26 -52,-46 -70,-52 C-48,-28 -36,-12 -30,4 Z M12,4 C24,-24 52,-44 74,-46 C52,-26 36,-8 26,4 Z', stalk)
    for ax, ay, k, turn in ((24, -154, 1.0, 0), (54, -118, 0.85, 14), (-15, -106, 0.8, -12)):
        out += place(ax, ay, k, path('M0,10 C-12,-10 -8,-44 22,-70 C42,-82 62,-80 74,-70 C56,-66 46,-56 36,-42 C26,-22 14,-2 0,10 Z', head) + line('M4,0 C6,-24 20,-46 44,-62 M12,-8 C18,-26 28,-40 46,-52', light, 3), turn=turn)
    return place(x, y, s, out, flip)

def torn(x, y, s, fill, shade, sign, flip=False):
    """A banner on its pole, or what the years have left of it."""
    return place(x, y, s,
        path('M-7,6 L-5,-360 L5,-360 L8,6 Z', WOOD) + path('M1,6 L1,-360 L5,-360 L8,6 Z', WOOD_SHADE) + path('M-10,-358 L10,-358 L0,-392 Z', IRON_LIGHT) + line('M-4,-346 L112,-338', WOOD, 7) +
        path('M4,-340 L108,-334 C116,-290 104,-250 112,-206 L96,-226 L90,-176 L72,-212 L58,-150 L46,-198 L30,-130 L20,-176 L4,-160 Z', fill) + path('M70,-336 L108,-334 C116,-290 104,-250 112,-206 L96,-226 L90,-176 L72,-212 C82,-250 70,-300 70,-336 Z', shade) +
        path('M62,-232 L74,-246 L80,-224 Z', WOOD_SHADE) + sign, flip)

def spears(x, y, s, seed):
    """Where a line of them stood."""
    r = random.Random(seed); out = ''
    for i in range(5):
        a, b, lean = -100 + i*50, r.uniform(120, 220), r.uniform(-34, 34)
        out += line(f'M{n(a)},4 L{n(a+lean)},{n(-b)}', WOOD if i % 2 else WOOD_SHADE, 7)
        if r.random() < 0.7: out += place(a+lean, -b, 1, path('M-9,4 L9,4 C12,-14 6,-26 0,-40 C-6,-26 -12,-14 -9,4 Z', IRON_LIGHT) + path('M0,4 L9,4 C12,-14 6,-26 0,-40 Z', IRON), turn=math.degrees(math.atan2(lean, b)))
    return place(x, y, s, out)

def catapult(x, y, s, flip=False):
    """It would still throw, if anybody asked it."""
    wheel = lambda a, k: place(a, -38, k, f'<circle cx="0" cy="0" r="38" fill="none" stroke="{WOOD_SHADE}" stroke-width="11"/>\n' + line(' '.join(f'M0,0 L{n(36*math.cos(t))},{n(36*math.sin(t))}' for t in (i*math.pi/4 + 0.2 for i in range(8))), WOOD_SHADE, 6) + circle(0, 0, 9, IRON) + line('M-30,-20 C-22,-31 -8,-37 8,-35', WOOD_LIGHT, 3))
    return place(x, y, s,
        line('M-40,-60 L30,-230 M60,-60 L36,-230', WOOD_SHADE, 13) + path('M-170,-74 L150,-66 L150,-46 L-170,-52 Z', WOOD) + path('M-170,-62 L150,-54 L150,-46 L-170,-52 Z', WOOD_SHADE) +
        path('M-190,-96 L190,-318 L198,-304 L-182,-82 Z', WOOD) + line('M-186,-96 L190,-316', WOOD_LIGHT, 3) + path('M176,-336 C196,-352 232,-344 234,-318 C226,-300 196,-296 184,-306 Z', WOOD_SHADE) + line('M196,-320 L222,-322', IRON_LIGHT, 4) +
        path('M-212,-122 L-160,-110 L-172,-58 L-226,-72 Z', IRON) + path('M-186,-116 L-160,-110 L-172,-58 L-198,-65 Z', IRON_SHADE) + line('M-30,-66 L150,-282 M30,-226 L48,-226', '#A89884', 5) + wheel(-110, 1.0) + wheel(92, 1.0) +
        line('M18,-214 C60,-200 40,-160 66,-150 M-20,-74 C-30,-40 -10,-30 -24,0', '#8F9F72', 6) + path('M60,-160 C70,-170 84,-164 84,-152 C76,-142 62,-146 60,-160 Z M-2,-214 C8,-224 22,-218 20,-206 C10,-198 0,-204 -2,-214 Z', '#9DAE7C'), flip)

def stele(x, y, s):
    """Somebody comes each year and lights the lamp."""
    return place(x, y, s, path('M-64,4 L64,4 L54,-22 L-54,-22 Z', '#8E9196') + path('M12,4 L64,4 L54,-22 L14,-22 Z', '#6E737C') + path('M-40,-22 L-42,-196 C-34,-232 34,-232 42,-196 L40,-22 Z', '#A6A8A8') + path('M10,-22 L12,-222 C30,-218 40,-206 42,-196 L40,-22 Z', '#7F838B') +
                 line('M-18,-186 L-18,-50 M2,-186 L2,-50', '#70757D', 6).replace('stroke-linecap="round"', 'stroke-linecap="butt" stroke-dasharray="16 9"') + line('M-34,-60 L-35,-190', '#D2D2CC', 4) + path('M-44,-40 C-30,-52 -20,-40 -8,-46 C6,-52 20,-40 42,-48 L42,-22 L-42,-22 Z', '#8F9F72'))

def wall(width):
    """The fortress that it was about."""
    top = [(0, 150), (90, 150), (90, 120), (150, 120), (150, 150), (210, 150), (210, 120), (270, 120), (270, 150), (330, 150), (350, 190), (390, 200), (410, 260), (470, 280), (500, 330), (640, 340), (660, 290), (700, 270), (720, 200), (760, 180), (770, 120), (830, 120), (830, 150), (890, 150), (890, 120), (950, 120), (950, 150), (1010, 150), (1010, 120), (1070, 120), (1070, 150), (width, 150)]
    out = path(polygon(top + [(width, 420), (0, 420)]), '#8F8F98') + line('M20,200 L300,200 M60,250 L360,250 M10,300 L420,300 M780,200 L1600,200 M740,250 L1500,250 M720,300 L1600,300', '#7F808B', 4)
    out += path('M1180,420 L1190,60 L1400,60 L1410,420 Z', '#84848F') + path('M1310,420 L1310,60 L1400,60 L1410,420 Z', '#70717E') + path('M1120,70 C1160,60 1184,34 1196,4 L1394,4 C1406,34 1430,60 1470,70 C1430,78 1160,78 1120,70 Z', '#6A6C7C') + path('M1320,4 L1394,4 C1406,34 1430,60 1470,70 C1440,76 1390,77 1340,77 C1346,50 1340,26 1320,4 Z', '#595B6C')
    out += path('M1250,150 L1250,110 L1276,110 L1276,150 Z M1250,240 L1250,200 L1276,200 L1276,240 Z', '#F0D6AE') + path('M1220,4 L1250,-2 L1264,30 L1240,40 Z', '#B9A9A0')
    return out + path('M470,400 C500,350 560,340 580,356 C620,340 680,360 700,400 Z', '#7F7F88')

def crow(x, wing):
    tip = -34 * wing
    return place(x, 44, 1, path(f'M2,-2 C12,{n(tip*0.5)} 22,{n(tip*0.9)} 40,{n(tip)} C34,{n(tip*0.3)} 28,2 16,4 Z', '#4A4A58') + path('M-30,0 C-22,-10 6,-8 24,0 L40,-2 L38,8 L20,8 C4,12 -18,10 -30,0 Z', '#33333F') + path('M-40,2 L-28,-5 L-28,5 Z', '#8A8078') +
                 path(f'M-12,0 C-10,{n(tip*0.6)} 2,{n(tip)} 18,{n(tip*1.15)} C20,{n(tip*0.5)} 18,4 8,6 Z', '#3B3B48'))

def draw():
    r = random.Random(103)
    picture('maps/battlefield/sky', 1080, 960,
        [linear('sky', (0, '#5F6B84'), (0.35, '#8E93A2'), (0.62, '#D3BCA8'), (0.82, '#F2DDB8'), (1, '#F2DDB8')), radial('sun', (0, '#FFFDF0'), (0.34, '#FFF6DA', 0.95), (0.38, '#FCE8C0', 0.45), (1, '#FCE8C0', 0))],
        rect(0, 0, 1080, 960, 'url(#sky)') + circle(760, 500, 260, 'url(#sun)') + ''.join(streak(x, y, w, c, o, 0.07) for x, y, w, c, o in [(300, 150, 420, '#717B92', 0.8), (860, 96, 380, '#69748C', 0.8), (720, 240, 460, '#9C9CA8', 0.7), (160, 300, 330, '#A9A4AA', 0.7), (520, 400, 420, '#DCC8B4', 0.8), (980, 420, 300, '#D3BCA8', 0.9), (200, 480, 280, '#EAD6BE', 0.8)]))

    width = 1620
    far = ''.join(wrapped(width, x, w/2, lambda at: peak(at, w, h, 420, '#A7A3AA', '#9B98A2', 110+i)) for i, (x, w, h) in enumerate([(120, 420, 190), (560, 520, 250), (980, 380, 170), (1500, 360, 210)]))
    picture('maps/battlefield/fortress', width, 460, [linear('mist', (0, '#E3CFB2', 0), (0.85, '#E3CFB2', 0.9), (1, '#E3CFB2'))], far + wall(width) + rect(0, 180, width, 280, 'url(#mist)'))

    width = 2160
    seal = lambda c: f'<circle cx="52" cy="-268" r="24" fill="none" stroke="{c}" stroke-width="7"/>\n' + circle(52, -268, 8, c)
    peaks = lambda c: path('M26,-246 L44,-286 L54,-266 L62,-276 L80,-244 Z', c)
    near = below(rolling(width, 506, (14, 3), (8, 7, 1)), 590, '#A59B7C')
    for x, s, flip in ((60, 0.9, 0), (330, 0.75, 1), (700, 0.8, 0), (1260, 0.9, 1), (1500, 0.75, 0), (2060, 0.8, 1)): near += plume(x, 524, s, '#9A9270', '#D9CBB4', '#EFE6D2', flip)
    near += torn(250, 530, 0.92, RED, RED_SHADE, seal('#E3C9A2')) + catapult(780, 530, 0.95) + torn(1140, 532, 1.0, GREEN, GREEN_SHADE, peaks('#DCD8BC'), True) + spears(470, 530, 0.9, 3) + stele(1420, 532, 1.0) + stone_lamp(1520, 534, 0.8, '#A6A8A8', '#7F838B', '#70757D', '#5C616B', '#FFE6AE', 'url(#lamp)')
    near += torn(1790, 530, 0.8, GREEN, GREEN_SHADE, peaks('#DCD8BC')) + spears(1960, 530, 0.8, 8) + torn(1680, 532, 0.7, RED, RED_SHADE, seal('#E3C9A2'), True)
    near += ''.join(stone(x, 532, s, '#96959A', '#73757E', '#C2C0BC') for x, s in [(620, 1.0), (1010, 1.4), (1300, 1.0), (1870, 1.5), (130, 1.1)])
    for x, s, flip in ((160, 1.05, 1), (600, 0.9, 0), (930, 1.1, 1), (1030, 0.85, 0), (1330, 1.0, 0), (1600, 1.05, 1), (1890, 1.0, 0), (2110, 1.1, 0)): near += wrapped(width, x, 120*s, lambda at: plume(at, 540, s, '#8F8A66', '#E6DAC4', '#F8F1E0', flip))
    for i in range(26): near += tuft(r.uniform(40, width-40), r.uniform(530, 550), r.uniform(0.5, 0.95), '#94906A', '#C4BC92')
    picture('maps/battlefield/near', width, 590, [radial('lamp', (0, '#FFE2A4', 0.7), (1, '#FFCF84', 0))], near)

    width = 1440
    ground = rect(0, 0, width, 1120, '#A59B7C') + below(rolling(width, 46, (8, 4), (5, 9)), 1120, '#B3A98A')
    for i in range(34): ground += streak(r.uniform(170, width-170), r.uniform(90, 560), r.uniform(60, 150), r.choice(['#A89E80', '#BDB395']), 0.55, 0.045)
    for i in range(32): ground += tuft(r.uniform(50, width-50), r.uniform(44, 62), r.uniform(0.5, 0.8), '#9C966E', '#C6BE96')
    ground += below(rolling(width, 636, (14, 3, 2), (8, 8)), 1120, '#9A9270') + below(rolling(width, 660, (14, 3, 2), (8, 8)), 1120, 'url(#grass)')
    for y in sorted(r.uniform(720, 1100) for i in range(26)):
        k = 0.6 + (y-700)/900; tone = ('#77765A', '#B8AB92', '#D6CAB2') if y < 900 else ('#63644E', '#A0957F', '#C2B69E'); x, flip = r.uniform(100, width-100), r.random() < 0.3
        ground += plume(x, y, k, *tone, flip)
    picture('maps/battlefield/ground', width, 1120, [linear('grass', (0, '#8F8A68'), (0.5, '#74745A'), (1, '#55584A'))], ground)

    # What lies on the field: a cart track, a fallen banner, old holes with rain in them, grass.
    width = 2160
    grass = ('#9C9474', '#A5A078', '#B2AC84', '#8A8A62', '#CFC79C')
    pit = patch(480, 170, 3, '#978C72', '#8C8B92', '#C6BC9C', -9) + streak(-40, -10, 60, '#C3C6CC', 0.8, 0.07)
    fallen = path('M-250,34 L236,-44 L240,-34 L-246,46 Z', WOOD) + path('M236,-44 L270,-52 L240,-32 Z', IRON_LIGHT) + path('M-60,4 L190,-36 C196,0 180,20 188,58 L150,40 L120,70 L84,44 L50,76 L20,44 L-20,70 L-44,40 Z', '#A87468') + path('M-60,4 L-20,-3 C-16,20 -20,40 -20,70 L-44,40 Z', '#8A5C58') + place(70, 18, 0.9, f'<circle cx="0" cy="0" r="24" fill="none" stroke="#D9C0A0" stroke-width="7"/>\n' + circle(0, 0, 8, '#D9C0A0'))
    tracks = line('M-290,-26 C-150,-44 100,-14 290,-34 M-290,34 C-150,16 100,46 290,26', '#A0957A', 13) + line('M-286,-22 C-150,-40 100,-10 286,-30 M-286,38 C-150,20 100,50 286,30', '#C0B697', 3)
    strip('maps/battlefield/patches', 680, 260, [lawn(640, 230, 7, *grass), pit, fallen, tracks, lawn(520, 190, 12, *grass)])
    rock, blade = ('#96959A', '#73757E', '#C2C0BC'), ('#918C64', '#C8C096')
    helmet = path('M-36,18 C-42,-22 -14,-38 8,-34 C32,-30 44,-8 38,20 C16,28 -16,28 -36,18 Z', IRON) + path('M12,-34 C34,-28 44,-8 38,20 C30,23 22,25 14,25 C24,4 22,-18 12,-34 Z', IRON_SHADE) + path('M-50,18 C-20,30 24,30 52,20 L50,30 C20,40 -20,38 -48,28 Z', WOOD_SHADE) + path('M-2,-34 C-8,-52 8,-62 18,-58 C14,-50 12,-42 10,-34 Z', RED) + line('M-26,2 C-24,-12 -14,-22 -2,-25', IRON_LIGHT, 4)
    shield = '<g transform="rotate(-14) scale(1 0.62)">' + circle(2, 8, 48, WOOD_SHADE) + circle(0, 0, 48, '#7E9488') + f'<circle cx="0" cy="0" r="40" fill="none" stroke="#B9B394" stroke-width="6"/>\n' + circle(0, 0, 13, IRON_LIGHT) + line('M-30,-30 L-6,-8 L-14,10', WOOD_SHADE, 4) + '</g>\n'
    arrows = ''.join(place(a, 28, 1, line('M0,0 L12,-50', WOOD, 4) + path('M8,-40 L2,-58 L14,-66 L22,-50 Z', c), turn=t) for a, t, c in ((-26, -14, '#D9CFBC'), (0, 4, '#C58A78'), (26, 18, '#D9CFBC')))
    lily = line('M0,32 C2,10 -2,-6 0,-16', '#7E8A5E', 4) + line('M0,-16 C-16,-14 -28,-22 -26,-34 M0,-16 C-12,-24 -14,-36 -6,-42 M0,-16 C12,-24 16,-34 8,-42 M0,-16 C16,-14 28,-20 27,-32 M0,-16 C-10,-8 -22,-8 -28,-14 M0,-16 C10,-8 22,-6 28,-12', '#BF5F50', 4)
    blade_ = path('M-58,16 L22,-10 L28,-2 L-54,24 Z', IRON_LIGHT) + path('M-56,21 L25,-5 L28,-2 L-54,24 Z', IRON) + line('M16,-20 L32,6 M28,-8 L54,-17', WOOD_SHADE, 8)
    drum = path('M-34,-8 C-34,8 -32,20 -28,26 C-10,36 14,36 30,26 C34,18 36,6 36,-8 Z', '#9A6256') + '<ellipse cx="1" cy="-8" rx="35" ry="13" fill="#D9CBB0"/>\n' + path('M-8,-12 L14,-4 L6,-2 L-4,-6 Z', WOOD_SHADE) + line('M-33,4 C-14,14 16,14 35,4', '#D0AE74', 4)
    strip('maps/battlefield/props', 150, 130, [tuft(0, 30, 1.1, *blade), helmet, tuft(-20, 26, 0.9, *blade) + tuft(24, 32, 0.7, *blade), shield, arrows, lily, place(-18, 0, 0.9, lily) + place(18, 4, 1.05, lily), pebbles(1, *rock), blade_, stone(0, 20, 1.4, *rock), drum, plume(-16, 54, 0.5, '#9A9270', '#E0D3BC', '#F4ECDA')])

    front = ''.join(plume(x, 238, s, '#6C6C54', '#A79C86', '#CDC1AA', flip) for x, s, flip in [(120, 1.3, 0), (230, 1.0, 1), (560, 1.15, 0), (980, 1.35, 0), (1080, 1.05, 1), (1500, 1.2, 0), (1880, 1.35, 0), (1980, 1.0, 0)])
    picture('maps/battlefield/front', width, 240, [], front)

    picture('maps/battlefield/crow', 4*100, 90, [], crow(50, 1) + crow(150, 0.2) + crow(250, -0.7) + crow(350, 0.15))
    picture('maps/battlefield/seed', 30, 24, [], line('M3,21 L13,12', '#A79C86', 2) + path('M12,13 C10,4 18,0 28,3 C26,12 20,16 12,13 Z', '#FBF5E6', 0.85) + line('M13,12 L25,5', '#FFFFFF', 2))
    write_map('battlefield', '#FFF6EA', '#453C30', [
        dict(picture='sky', y=0, speed=0),
        dict(picture='fortress', y=400, speed=0.12),
        dict(picture='crow', speed=0.2, count=6, band=[300, 600], size=[0.35, 0.7], move=[-60, 0], waver=[14, 4], frames=[4, 0.7]),
        dict(picture='near', y=312, speed=0.55),
        dict(picture='ground', y=830, speed=1),
        dict(picture='patches', pieces=5, cell=[700, 380], share=0.85, size=[0.75, 1.15]),
        dict(picture='props', pieces=12, cell=[230, 195], share=0.52, size=[0.7, 1]),
        dict(picture='seed', speed=0.9, count=22, band=[300, 1380], size=[0.5, 1.1], move=[-95, 16], waver=[34, 3.7], spin=8),
        dict(picture='front', y=1400, speed=1.2, front=True),
        dict(picture='seed', speed=1.2, front=True, count=6, band=[700, 1700], size=[1.2, 1.7], move=[-110, 14], waver=[40, 3.1], spin=7)])
